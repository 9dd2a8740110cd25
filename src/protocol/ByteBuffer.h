#pragma once

#include <bit>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <ranges>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "protocol/codec/ReadCursor.h"
#include "protocol/codec/WriteCursor.h"

namespace zandrel {

/// An array of fixed size with a place to read from and a place to write to, which do not know of each other.
/// Numbers are little-endian. What does not fit throws a `ProtocolError`; the message in progress is then lost.
class ByteBuffer {
public:
    /// Over a new array of its own.
    static ByteBuffer Allocate(std::size_t size);

    /// Over the caller's array, which must live as long. A constant array can only be read.
    template <std::ranges::contiguous_range Bytes>
    requires std::ranges::borrowed_range<Bytes>
    static ByteBuffer Wrap(Bytes&& bytes) { return ByteBuffer(std::span(bytes)); }

    /// Back to the start of both; the bytes stay.
    void Clear() {
        rpos.next = data;
        wpos.next = data;
    }

    /// What was written: a copy, and a view that lasts until the next change.
    std::vector<std::uint8_t> GetBytes() const { return {data, wpos.next}; }
    std::span<const std::uint8_t> Written() const { return {data, wpos.next}; }

    std::uint8_t ReadByte() { return rpos.Read<std::uint8_t>("the value"); }
    std::uint16_t ReadUshort() { return rpos.Read<std::uint16_t>("the value"); }
    std::int16_t ReadShort() { return rpos.Read<std::int16_t>("the value"); }
    std::uint32_t ReadUint() { return rpos.Read<std::uint32_t>("the value"); }
    std::int32_t ReadInt() { return rpos.Read<std::int32_t>("the value"); }
    std::uint64_t ReadUlong() { return rpos.Read<std::uint64_t>("the value"); }
    std::int64_t ReadLong() { return rpos.Read<std::int64_t>("the value"); }
    float ReadFloat() { return rpos.Read<float>("the value"); }
    std::uint32_t ReadVarint() { return rpos.ReadVarint("the value"); }
    bool ReadBool() { return rpos.ReadBool("the value"); }
    std::string ReadString() { return rpos.ReadString("the value"); }

    void WriteByte(std::uint8_t value) { wpos.Write(value); }
    void WriteUshort(std::uint16_t value) { wpos.Write(value); }
    void WriteShort(std::int16_t value) { wpos.Write(value); }
    void WriteUint(std::uint32_t value) { wpos.Write(value); }
    void WriteInt(std::int32_t value) { wpos.Write(value); }
    void WriteUlong(std::uint64_t value) { wpos.Write(value); }
    void WriteLong(std::int64_t value) { wpos.Write(value); }
    void WriteFloat(float value) { wpos.Write(value); }
    void WriteVarint(std::uint32_t value) { wpos.WriteVarint(value); }
    void WriteBool(bool value) { wpos.WriteBool(value); }
    void WriteString(std::string_view value) { wpos.WriteString(value); }

    static constexpr int CalculateVarintSize(std::uint32_t value) {
        return (static_cast<int>(std::bit_width(value | 1)) + 6) / 7;
    }
    static constexpr int CalculateStringSize(std::string_view value) {
        return CalculateVarintSize(static_cast<std::uint32_t>(value.size())) + static_cast<int>(value.size());
    }

    ReadCursor rpos;
    WriteCursor wpos;

private:
    explicit ByteBuffer(std::span<std::uint8_t> bytes)
        : rpos{bytes.data(), bytes.data() + bytes.size()},
          wpos{bytes.data(), bytes.data() + bytes.size()},
          data(bytes.data()) {}
    explicit ByteBuffer(std::span<const std::uint8_t> bytes)
        : ByteBuffer(std::span(const_cast<std::uint8_t*>(bytes.data()), bytes.size())) {
        wpos.end = data;
    }

    std::uint8_t* data;
    std::unique_ptr<std::uint8_t[]> own;
};

}  // namespace zandrel
