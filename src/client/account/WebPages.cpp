/*
 * Percent-encodes a word byte by byte, so that "a b" becomes "a%20b".
 */
#include "client/account/WebPages.h"

#include <cctype>

#include "core/Format.h"

namespace zandrel {

std::string EncodeForAddress(std::string_view word) {
    constexpr std::string_view HARMLESS = "-_.~";
    std::string encoded;
    for (const char sign : word) {
        // std::isalnum is undefined for most negative values, which a plain char may hold.
        const auto byte = static_cast<unsigned char>(sign);
        const bool isHarmless = std::isalnum(byte) != 0 || HARMLESS.find(sign) != std::string_view::npos;
        encoded += isHarmless ? std::string(1, sign) : Format("%{0:02X}", byte);
    }
    return encoded;
}

}  // namespace zandrel
