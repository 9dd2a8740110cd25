#pragma once

#include <cstdint>
#include <string>

namespace zandrel {

class LumoLocalization;

/// Numbers, amounts and dates as they are written in the player's language and country.
class StringFormatManager {
public:
    explicit StringFormatManager(const LumoLocalization& texts) : localization(texts) {}

    std::string FormatInt(std::int32_t number) const;    // 1,234,567
    std::string FormatUInt(std::uint32_t number) const;  // the same
    std::string FormatFloat(float number) const;         // 2.3
    std::string FormatCurrency(float amount) const;      // $4.99
    // Dates are milliseconds since 1970.
    static std::string FormatTimer(std::int64_t date);    // 09:05:03, everywhere
    std::string FormatDateTime(std::int64_t date) const;  // 3/15/2024, 9:05 AM

private:
    const LumoLocalization& localization;
};

}  // namespace zandrel
