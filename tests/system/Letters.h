/*
 * Both conversions copy unit for unit, so zero bytes and lengths survive and an empty text gives
 * an empty vector.
 */
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace zandrel {

// Packets that tests can read.

inline std::vector<std::uint8_t> Bytes(std::string_view text) {
    return {text.begin(), text.end()};
}
inline std::string Text(std::span<const std::uint8_t> bytes) {
    return {bytes.begin(), bytes.end()};
}

}  // namespace zandrel
