/*
 * Formats by the culture that is current at the moment of each call, so a text made earlier does
 * not follow a change of language. The timer alone needs no culture and is cut from the stored
 * form of a date.
 */
#include "client/app/StringFormatManager.h"

#include <string_view>

#include "client/app/LumoLocalization.h"
#include "schema/DateText.h"

namespace zandrel {

std::string StringFormatManager::FormatInt(std::int32_t number) const {
    return localization.CurrentCulture().Integer(number);
}

std::string StringFormatManager::FormatUInt(std::uint32_t number) const {
    return localization.CurrentCulture().Integer(number);
}

std::string StringFormatManager::FormatFloat(float number) const {
    return localization.CurrentCulture().Decimal(number, 1);
}

std::string StringFormatManager::FormatCurrency(float amount) const {
    return localization.CurrentCulture().Currency(amount);
}

std::string StringFormatManager::FormatTimer(std::int64_t date) {
    // Drops the first 11 characters, the date and the space behind it: "2024-03-15 09:05:03"
    // leaves "09:05:03".
    return ToDateText(date).substr(std::string_view("yyyy-MM-dd ").size());
}

std::string StringFormatManager::FormatDateTime(std::int64_t date) const {
    return localization.CurrentCulture().ShortDateAndTime(date);
}

}  // namespace zandrel
