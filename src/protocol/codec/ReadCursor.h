#pragma once

#include <bit>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <string>

#include "core/Text.h"
#include "protocol/codec/Inline.h"

namespace zandrel {

/// The bytes left to read. Never handed on by reference, so that the compiler keeps it in registers: who gets one
/// returns the new `next`. Every step takes the name of the field for the error that it throws at the end of the data.
struct ReadCursor {
    const std::uint8_t* next;
    const std::uint8_t* end;

    std::size_t BytesLeft() const { return static_cast<std::size_t>(end - next); }

    template <class Number>
    ALWAYS_INLINE Number Read(const char* field) {
        static_assert(std::endian::native == std::endian::little, "numbers are copied as they stand");
        Need(sizeof(Number), field);
        Number value;
        std::memcpy(&value, next, sizeof(Number));
        next += sizeof(Number);
        return value;
    }

    /// Seven bits a byte, the lowest first. Ends after five bytes even when the fifth announces another.
    ALWAYS_INLINE std::uint32_t ReadVarint(const char* field) {
        if (next != end && *next < 0x80) return *next++;
        std::uint32_t value = 0;
        next = ReadLongVarint(*this, value, field);
        return value;
    }

    /// Only 1 is true.
    ALWAYS_INLINE bool ReadBool(const char* field) { return Read<std::uint8_t>(field) == 1; }

    /// What is not UTF-8 in it is replaced by U+FFFD.
    ALWAYS_INLINE std::string ReadString(const char* field) {
        const std::size_t size = ReadVarint(field);
        Need(size, field);
        next += size;
        return RepairText({reinterpret_cast<const char*>(next - size), size});
    }

private:
    ALWAYS_INLINE void Need(std::size_t bytes, const char* field) const {
        if (BytesLeft() < bytes) Fail(bytes, BytesLeft(), field);
    }
    static const std::uint8_t* ReadLongVarint(ReadCursor bytes, std::uint32_t& value, const char* field);
    [[noreturn]] static void Fail(std::size_t needed, std::size_t left, const char* field);
};

}  // namespace zandrel
