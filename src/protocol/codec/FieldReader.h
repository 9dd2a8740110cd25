/*
 * Fills a record from the bytes of a packet. Read starts a reader at the cursor, the record's
 * Describe asks for one field after the other, and the place behind the last one is returned. The
 * bytes carry no field names, so the order of calls in Describe is the layout. Nested records go
 * on with the same reader, while events and lists work on a copy of the cursor. Data that ends too
 * early throws a ProtocolError, and the fields read until then keep their new values.
 */
#pragma once

#include <cstdint>
#include <string>

#include "core/Format.h"
#include "core/Text.h"
#include "protocol/ProtocolError.h"
#include "protocol/UpdateEvent.h"
#include "protocol/codec/FieldMeasurer.h"
#include "protocol/codec/Inline.h"
#include "protocol/codec/ReadCursor.h"
#include "protocol/codec/WireType.h"

namespace zandrel {

/// Reads fields one after the other.
class FieldReader {
public:
    FieldReader(ReadCursor bytes, int clientVersion) : version(clientVersion), cursor(bytes) {}

    /// Reads a whole message or event, and returns the place behind it.
    static const std::uint8_t* Read(WireRecord auto& record, ReadCursor bytes, int version) {
        FieldReader fields(bytes, version);
        record.Describe(fields, record);
        return fields.cursor.next;
    }

    ALWAYS_INLINE void operator()(const char* name, bool& value) { value = cursor.ReadBool(name); }
    ALWAYS_INLINE void operator()(const char*, WireRecord auto& record) { record.Describe(*this, record); }
    // The event gets a copy of the cursor. Without the assignment the next field would be read
    // from the event's own bytes.
    ALWAYS_INLINE void operator()(const char*, UpdateEvent& event) { cursor.next = event.ReadFrom(cursor, version); }
    ALWAYS_INLINE void operator()(const char* name, WireList auto& list) {
        cursor.next = ReadList(list, cursor, version, name);
    }
    template <WireNumber Number>
    ALWAYS_INLINE void operator()(const char* name, Number& value) {
        value = cursor.Read<Number>(name);
    }
    template <WireEnum Enum>
    ALWAYS_INLINE void operator()(const char* name, Enum& value) {
        // Takes over any number, so whoever uses the value has to expect one without an
        // enumerator.
        value = static_cast<Enum>(cursor.ReadVarint(name));
    }

    ALWAYS_INLINE void Varint(const char* name, std::uint32_t& value) { value = cursor.ReadVarint(name); }
    ALWAYS_INLINE void Text(const char* name, std::string& text, std::size_t maxBytes) {
        // The whole text is consumed before it is cut, so the next field is found even behind a
        // text that is too long. The limit is applied after the repair because U+FFFD takes three
        // bytes and can make the text longer.
        text = cursor.ReadString(name);
        if (text.size() > maxBytes) text = CutText(text, maxBytes);
    }
    ALWAYS_INLINE void Secret(const char* name, std::string& text, std::size_t maxBytes) { Text(name, text, maxBytes); }
    ALWAYS_INLINE void Byte(const char* name, int& count) { count = cursor.Read<std::uint8_t>(name); }
    ALWAYS_INLINE void Ushort(const char* name, auto& count) { count = cursor.Read<std::uint16_t>(name); }
    // Leaves the old value in place, which matters when a record is used again.
    void Local(const char*, auto&) {}

    const int version;

private:
    template <class Element>
    static const std::uint8_t* ReadList(std::vector<Element>& list, ReadCursor bytes, int version, const char* name) {
        const std::size_t count = bytes.ReadVarint(name);
        // Nobody makes this side reserve more memory than the packet can fill.
        const auto smallest = static_cast<std::size_t>(FieldMeasurer::Measure(Element(), version));
        // A default element has empty texts and lists, so its size is the least that one can take;
        // it must not be zero. With elements of two bytes and 9 bytes left, 9 / 2 allows 4, and a
        // count of 5 throws. Dividing avoids a product that could overflow.
        if (count > bytes.BytesLeft() / smallest) {
            throw ProtocolError(Format("{0} has {1} elements in {2} bytes", name, count, bytes.BytesLeft()));
        }
        // Elements already in the list stay and are overwritten, so fields passed to Local keep
        // what they held.
        list.resize(count);
        FieldReader fields(bytes, version);
        for (Element& element : list) {
            fields(name, element);
        }
        return fields.cursor.next;
    }

    ReadCursor cursor;
};

}  // namespace zandrel
