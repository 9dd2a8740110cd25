#pragma once

#include <bit>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <string_view>

#include "protocol/codec/Inline.h"

namespace zandrel {

/// The room left for writing. Never handed on by reference, so that the compiler keeps it in registers: who gets one
/// returns the new `next`.
struct WriteCursor {
    std::uint8_t* next;
    std::uint8_t* end;

    template <class Number>
    ALWAYS_INLINE void Write(Number value) {
        static_assert(std::endian::native == std::endian::little, "numbers are copied as they stand");
        Need(sizeof(Number));
        std::memcpy(next, &value, sizeof(Number));
        next += sizeof(Number);
    }

    /// Seven bits a byte, the lowest first.
    ALWAYS_INLINE void WriteVarint(std::uint32_t value) {
        if (value < 0x80) return Write(static_cast<std::uint8_t>(value));
        next = WriteLongVarint(*this, value);
    }

    ALWAYS_INLINE void WriteBool(bool value) { Write<std::uint8_t>(value ? 1 : 0); }

    ALWAYS_INLINE void WriteString(std::string_view text) {
        WriteVarint(static_cast<std::uint32_t>(text.size()));
        Need(text.size());
        if (!text.empty()) std::memcpy(next, text.data(), text.size());
        next += text.size();
    }

private:
    ALWAYS_INLINE void Need(std::size_t bytes) const {
        if (static_cast<std::size_t>(end - next) < bytes) Fail(bytes, end - next);
    }
    static std::uint8_t* WriteLongVarint(WriteCursor room, std::uint32_t value);
    [[noreturn]] static void Fail(std::size_t needed, std::ptrdiff_t left);
};

}  // namespace zandrel
