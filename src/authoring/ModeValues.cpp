#include "authoring/ModeValues.h"

#include <algorithm>
#include <filesystem>

#include "authoring/SourceText.h"
#include "checks/Problems.h"
#include "core/Text.h"
#include "schema/Names.h"

namespace zandrel {
namespace {

/// Whether a value of the enumeration has this program name.
template <class Type>
bool IsNamed(const std::string& name, int last) {
    for (int value = 0; value <= last; ++value) {
        if (NameOf(static_cast<Type>(value)) == name) return true;
    }
    return false;
}

/// "abilityCosts.Wall = Wood:20"; without a statistic the amount is mana.
std::string CostProblem(const std::vector<std::string>& path, const std::string& value) {
    if (path.size() != 2 || !IsNamed<AbilityType>(path[1], ::AbilityType::AbilityType_MAX)) {
        return "a cost is written as 'abilityCosts.Ability = Statistic:amount', and there is no such ability";
    }
    const auto cost = SplitTrimmed(value, ':');
    if (cost.size() > 2 || !ParseNumber<int>(cost.back())) return "a cost is a whole number";
    if (cost.size() == 2 && !IsNamed<StatisticType>(cost[0], ::Statistics::StatisticType_MAX)) {
        return "there is no statistic " + cost[0];
    }
    return "";
}

std::string LineProblem(const std::string& line) {
    const auto sides = SplitTrimmed(line, '=');
    if (sides.size() != 2 || sides[0].empty()) return "a value is written as 'path = value'";
    const auto path = SplitTrimmed(sides[0], '.');
    return path.front() == "abilityCosts" ? CostProblem(path, sides[1]) : "";
}

}  // namespace

void CheckModeValues(const std::string& file, const std::string& text, Problems& problems) {
    std::string mode = std::filesystem::path(file).stem().string();
    const bool isLower =
        std::none_of(mode.begin(), mode.end(), [](unsigned char letter) { return std::isupper(letter); });
    std::transform(mode.begin(), mode.end(), mode.begin(), [](unsigned char letter) { return std::toupper(letter); });
    NetworkGameMode known{};
    if (!isLower || !::NetworkGameMode::NetworkGameMode_Parse(mode, &known)) {
        problems.Add({file}, "the file is called like a game mode, in lower case");
    }

    int number = 0;
    for (const std::string& line : SplitTrimmed(text, '\n')) {
        ++number;
        const std::string values = SplitTrimmed(line, ';').front();
        if (values.empty()) continue;
        if (const std::string problem = LineProblem(values); !problem.empty()) problems.Add({file, number}, problem);
    }
}

}  // namespace zandrel
