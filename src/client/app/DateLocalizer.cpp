/*
 * Shows a date written as month/day/year in the long form of the current culture, in yellow, on
 * the Text of its object.
 */
#include "client/app/DateLocalizer.h"

#include "client/app/LumoLocalization.h"
#include "core/Format.h"
#include "core/Text.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Text.h"
#include "schema/DateText.h"

namespace zandrel {

std::string DateLocalizer::ConvertDateToCurrentCulture(const std::string& date) const {
    const auto parts = Split(date, '/');
    if (parts.size() != 3) return {};
    // Puts the year first: "5/17/2030" becomes "2030-5-17". What cannot be read as a date gives an
    // empty string.
    const auto moment = FromDateText(Format("{0}-{1}-{2}", parts[2], parts[0], parts[1]));
    return moment ? localization.CurrentCulture().LongDate(*moment) : std::string();
}

void DateLocalizer::UpdateTranslation() {
    const std::string date = ConvertDateToCurrentCulture(inputDate);
    // With an empty result the Text keeps what it showed before.
    if (!date.empty()) object.Get<Text>().SetMarkedText("<color=yellow>" + date + "</color>");
}

}  // namespace zandrel
