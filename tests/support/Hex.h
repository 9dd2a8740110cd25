#pragma once

#include <cstdint>
#include <string>

#include "core/Format.h"

namespace zandrel {

/// "FF 00 12", of a list or text of bytes.
std::string Hex(const auto& bytes) {
    std::string text;
    for (const auto byte : bytes)
        text += Format("{0}{1:02X}", text.empty() ? "" : " ", static_cast<std::uint8_t>(byte));
    return text;
}

}  // namespace zandrel
