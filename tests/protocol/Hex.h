/*
 * Spells bytes as two upper-case hex digits each, with a space between neighbours and none at the
 * ends.
 */
#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "core/Format.h"

namespace zandrel {

/// "FF 00 12"
inline std::string Hex(std::span<const std::uint8_t> bytes) {
    std::string text;
    for (const std::uint8_t byte : bytes)
        text += Format("{0}{1:02X}", text.empty() ? "" : " ", byte);
    return text;
}

}  // namespace zandrel
