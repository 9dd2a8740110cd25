/*
 * Computes how many bytes a value takes on the wire without writing it. A record's Describe calls
 * one member here for each of its fields, and each call adds to `size`. The encoding has to match
 * that of FieldWriter, so a change to one needs the same change in the other. FieldReader uses
 * Measure to limit the element count of a list.
 */
#pragma once

#include <cstdint>
#include <string>

#include "core/Text.h"
#include "protocol/ByteBuffer.h"
#include "protocol/UpdateEvent.h"
#include "protocol/codec/WireType.h"

namespace zandrel {

/// Adds up the bytes that fields take on the wire.
class FieldMeasurer {
public:
    explicit FieldMeasurer(int clientVersion) : version(clientVersion) {}

    template <class Value>
    static int Measure(const Value& value, int version) {
        FieldMeasurer fields(version);
        fields("", value);
        return fields.size;
    }

    void operator()(const char*, bool) { ++size; }
    void operator()(const char*, const WireNumber auto& value) { size += static_cast<int>(sizeof(value)); }
    // The cast keeps the bits, so an enumerator of -1 counts as 0xFFFFFFFF, a varint of five
    // bytes.
    void operator()(const char* name, WireEnum auto value) { Varint(name, static_cast<std::uint32_t>(value)); }
    void operator()(const char*, const UpdateEvent& event) { size += event.CalculateSize(version); }
    void operator()(const char*, const WireRecord auto& record) { record.Describe(*this, record); }
    void operator()(const char* name, const WireList auto& list) {
        Varint(name, static_cast<std::uint32_t>(list.size()));
        for (const auto& element : list) {
            (*this)(name, element);
        }
    }

    void Varint(const char*, std::uint32_t value) { size += ByteBuffer::CalculateVarintSize(value); }
    void Text(const char*, const std::string& text, std::size_t maxBytes) {
        // Cut to the same limit as in FieldWriter, or the size would be too large for a long text.
        size += ByteBuffer::CalculateStringSize(CutView(text, maxBytes));
    }
    void Secret(const char* name, const std::string& text, std::size_t maxBytes) { Text(name, text, maxBytes); }
    void Byte(const char*, int) { size += 1; }
    void Ushort(const char*, int) { size += 2; }
    void Local(const char*, const auto&) {}

    const int version;
    int size = 0;
};

}  // namespace zandrel
