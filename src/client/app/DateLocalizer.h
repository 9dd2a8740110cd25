#pragma once

#include <string>

#include "client/app/LumoLocalizedBehaviour.h"

namespace zandrel {

/// Shows a fixed date, written as "MM/dd/yyyy", on its label as the player's country writes it.
class DateLocalizer final : public LumoLocalizedBehaviour {
public:
    explicit DateLocalizer(std::string date) : inputDate(std::move(date)) {}

    /// Empty for what is no such date.
    std::string ConvertDateToCurrentCulture(const std::string& date) const;

private:
    void UpdateTranslation() override;

    std::string inputDate;
};

}  // namespace zandrel
