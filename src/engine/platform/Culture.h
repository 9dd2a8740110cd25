#pragma once

#include <cstdint>
#include <memory>
#include <string>

namespace zandrel {

/// Numbers, amounts and dates as a language and country write them. Cheap to copy.
class Culture {
public:
    /// By a name such as "ja-JP". An unknown one is written as the nearest known.
    explicit Culture(const std::string& name = "en-US");

    const std::string& Name() const;
    /// The English name of the language, such as "Japanese" or "Chinese Simplified".
    std::string Language() const;

    /// With the culture's groups: 1,234,567.
    std::string Integer(std::int64_t number) const;
    /// With so many digits after the separator and without groups.
    std::string Decimal(double number, int digits) const;
    /// An amount in the country's currency, with two decimals.
    std::string Currency(double amount) const;

    /// All in capital letters, where the script has them.
    std::string UpperCase(const std::string& text) const;

    // Milliseconds since 1970, shown as they stand: for the player's own time, `Device::LocalTime` comes first.
    std::string LongDate(std::int64_t milliseconds) const;
    std::string ShortDateAndTime(std::int64_t milliseconds) const;

private:
    struct Formats;
    std::shared_ptr<const Formats> formats;
};

}  // namespace zandrel
