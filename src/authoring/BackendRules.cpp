/*
 * Compares the backend's JSON rules with a table of paths and reports what is missing, of the
 * wrong kind or unknown. CheckBackendRules runs one Check: Find follows the paths of ENTRIES into
 * the rules, notes in `known` the names it passes, and lets FaultOf judge the value at the end.
 * FindUnknown then walks the sections of COMPLETE and reports names that are not in `known`, so it
 * has to come after the table. Report lets through one fault for each name.
 */
#include <cstdint>
#include <nlohmann/json.hpp>
#include <set>
#include <string>
#include <string_view>

#include "MetaID.pb.h"

#include "authoring/Rules.h"
#include "checks/Problems.h"

namespace zandrel {
namespace {

using Json = nlohmann::json;

enum class Kind : std::uint8_t { NUMBER, HOURS, RANGE, FLAG, TEXT, TEXTS, CHEST, ITEMS, LIST, OPEN };

// Check::Find splits the path at '/' and follows it one part at a time; the kind tells which test
// FaultOf makes at its end.
struct Entry {
    std::string_view path;  // "*" is any name or place, "#" that of an item, and "?" ends one that may be missing
    Kind kind;
};

/// All that the backend looks up.
constexpr Entry ENTRIES[] = {
    {"newAccount/coins", Kind::NUMBER},
    {"newAccount/gems", Kind::NUMBER},
    {"newAccount/unearnedChestKeys", Kind::NUMBER},
    {"newAccount/unearnedVictoryKeys", Kind::NUMBER},
    {"newAccount/ownsEverything", Kind::FLAG},
    {"newAccount/rarity", Kind::NUMBER},
    {"newAccount/items", Kind::ITEMS},
    {"timedKeys/Chest/hours", Kind::HOURS},
    {"timedKeys/Chest/amount", Kind::NUMBER},
    {"timedKeys/Chest/most", Kind::NUMBER},
    {"timedKeys/Victory/hours", Kind::HOURS},
    {"timedKeys/Victory/amount", Kind::NUMBER},
    {"timedKeys/Victory/most", Kind::NUMBER},
    {"matchRewards/experience", Kind::NUMBER},
    {"matchRewards/experienceForRank", Kind::NUMBER},
    {"matchRewards/experienceForKill", Kind::NUMBER},
    {"matchRewards/mostKills", Kind::NUMBER},
    {"matchRewards/medalsForRank", Kind::NUMBER},
    {"matchRewards/medalsLost", Kind::NUMBER},
    {"matchRewards/keys", Kind::NUMBER},
    {"matchRewards/keysForRank", Kind::NUMBER},
    {"matchRewards/victoryKeys", Kind::NUMBER},
    {"matchRewards/most", Kind::NUMBER},
    {"firstMatches", Kind::NUMBER},
    {"questModes", Kind::TEXTS},
    {"levelReward/regularKeys", Kind::NUMBER},
    {"levelReward/coins", Kind::NUMBER},
    {"levelReward/coinsForLevel", Kind::NUMBER},
    {"levelReward/gems", Kind::NUMBER},
    {"levelReward/gemsForFifthLevel", Kind::NUMBER},
    {"rankReward/regularKeys", Kind::NUMBER},
    {"victoryKeyIsWorth", Kind::NUMBER},
    {"allianceKeysForWin", Kind::NUMBER},
    {"bonusKeys/hours", Kind::HOURS},
    {"bonusKeys/amount", Kind::NUMBER},
    {"bonusKeys/most", Kind::NUMBER},
    {"chestForKeys/REGULAR_KEYS/keys", Kind::NUMBER},
    {"chestForKeys/REGULAR_KEYS/chest", Kind::CHEST},
    {"chestForKeys/VICTORY_KEYS/keys", Kind::NUMBER},
    {"chestForKeys/VICTORY_KEYS/chest", Kind::CHEST},
    {"chests/#/coins", Kind::RANGE},
    {"chests/#/gems?", Kind::NUMBER},
    {"chests/#/stacks", Kind::NUMBER},
    {"chests/#/points", Kind::RANGE},
    {"chests/#/newItem", Kind::NUMBER},
    {"chests/#/rarity", Kind::NUMBER},
    {"chests/#/look", Kind::NUMBER},
    {"chests/#/onlyGuardians?", Kind::FLAG},
    {"chanceAfterMiss", Kind::NUMBER},
    {"chestForOwned/guardian", Kind::CHEST},
    {"chestForOwned/skin", Kind::CHEST},
    {"chestForOwned/other", Kind::CHEST},
    {"reservedNames", Kind::TEXTS},
    {"abConfig", Kind::OPEN},
    {"ranking/medalThreshold", Kind::NUMBER},
    {"ranking/prizeTable", Kind::LIST},
    {"ranking/prizeTable/*/maxRank", Kind::NUMBER},
    {"ranking/prizeTable/*/reward", Kind::OPEN},
    {"prices/skinPrice", Kind::NUMBER},
    {"prices/alliancePrice", Kind::NUMBER},
    {"featured/videos", Kind::LIST},
    {"featured/streams", Kind::LIST},
    {"features", Kind::OPEN},
    {"holidays/*/startDate", Kind::TEXT},
    {"holidays/*/endDate", Kind::TEXT},
};
/// In these a further name is a slip of the pen.
constexpr const char* COMPLETE[] = {"newAccount", "timedKeys", "matchRewards", "chests"};

bool IsItem(const Json& value) {
    ::MetaID::MetaID item{};
    return value.is_string() && ::MetaID::MetaID_Parse(value.get<std::string>(), &item);
}

/// Empty when the value is of its kind.
std::string FaultOf(const Json& value, Kind kind, const Json& rules) {
    // all_of is true for an empty list, so [] passes as TEXTS or ITEMS; RANGE asks for two numbers
    // besides.
    const auto allAre = [&value](bool (*isOne)(const Json&)) {
        return value.is_array() && std::all_of(value.begin(), value.end(), isOne);
    };
    const auto isText = [](const Json& one) { return one.is_string(); };
    const auto isChest = [&] {
        // `contains` is asked first, because reading a missing key of a const json is undefined.
        return isText(value) && rules.contains("chests") && rules["chests"].contains(value.get<std::string>());
    };
    // Fractions count here: 0.5 is a good NUMBER, but HOURS takes only whole ones, and not 0.
    const auto isAmount = [](const Json& one) { return one.is_number() && one >= 0; };
    // The texts say what is expected, and Report puts the name before them: "newAccount/coins is a
    // number of 0 or more".
    switch (kind) {
        case Kind::NUMBER:
            return isAmount(value) ? "" : "is a number of 0 or more";
        case Kind::HOURS:
            return value.is_number_integer() && value > 0 ? "" : "is a whole number above 0";
        case Kind::RANGE:
            // The list and its size are tested before the two places are read. [5, 5] passes; [10,
            // 5] and [5] do not.
            return allAre(isAmount) && value.size() == 2 && value[0] <= value[1] ? ""
                                                                                 : "is a least and a largest number";
        case Kind::FLAG:
            return value.is_boolean() ? "" : "is true or false";
        case Kind::TEXT:
            return isText(value) ? "" : "is a text";
        case Kind::TEXTS:
            return allAre(isText) ? "" : "is a list of texts";
        case Kind::CHEST:
            return isChest() ? "" : "is one of the chests, and there is none called " + value.dump();
        case Kind::ITEMS:
            return allAre(IsItem) ? "" : "is a list of items, and not all of " + value.dump() + " are";
        case Kind::LIST:
            return value.is_array() ? "" : "is a list";
        case Kind::OPEN:
            // Only the shape is tested; the names inside are free.
            return value.is_object() ? "" : "holds names with their values";
    }
    return "";
}

class Check {
public:
    Check(const Json& allRules, std::string rulesFile, Problems& found)
        : rules(allRules), file(std::move(rulesFile)), problems(found) {}

    void Run() {
        for (const Entry& entry : ENTRIES)
            Find(rules, entry.path, "", entry.kind);
        for (const char* name : COMPLETE) {
            // A missing section has already been reported by Find, and `at` would throw for it.
            if (rules.contains(name)) FindUnknown(rules.at(name), name);
        }
    }

private:
    // `name` is the way already gone and `path` the pattern still ahead. For "chests/#/coins" the
    // calls go from the whole rules to "chests", then to each chest in it, then to its "coins",
    // where the path is empty and the value is judged.
    void Find(const Json& value, std::string_view path, const std::string& name, Kind kind) {
        // Each step of the way is noted and not just its end, since FindUnknown starts at the
        // section and goes no deeper than the first name it does not find here.
        known.insert(name);
        if (path.empty()) return Report(name, FaultOf(value, kind, rules));
        const bool isList = value.is_array() && path.starts_with('*');
        if (!value.is_object() && !isList) return Report(name, "holds names with their values");
        const std::size_t end = path.find('/');
        std::string_view key = path.substr(0, end);
        const std::string_view rest = end == std::string_view::npos ? "" : path.substr(end + 1);
        const std::string before = name.empty() ? "" : name + "/";
        if (key == "*" || key == "#") {
            // For a list the names are the places, from "0" on, as in
            // "ranking/prizeTable/0/maxRank". An empty list or object has nothing to check.
            for (const auto& [any, inner] : value.items()) {
                // A wrong name does not end the walk: what it holds is still checked.
                if (key == "#" && !IsItem(any)) Report(before + any, "is no item");
                Find(inner, rest, before + any, kind);
            }
            return;
        }
        const bool isNeeded = !key.ends_with('?');
        // "gems?" becomes "gems". What is optional is judged like the rest when it is there; null
        // counts as there and fails.
        if (!isNeeded) key.remove_suffix(1);
        const auto found = value.find(key);
        if (found != value.end()) return Find(*found, rest, before + std::string(key), kind);
        if (isNeeded) Report(before + std::string(key), "is missing");
    }

    void FindUnknown(const Json& value, const std::string& name) {
        // Ends at the unknown name, so one fault stands for whatever lies below it.
        if (!known.contains(name)) return Report(name, "means nothing to the backend");
        if (!value.is_object()) return;
        for (const auto& [key, inner] : value.items())
            FindUnknown(inner, name + "/" + key);
    }

    void Report(const std::string& name, const std::string& fault) {
        // Several entries pass the same place: without "timedKeys" its six paths would give the
        // same fault six times. The first fault of a name is the one that is told.
        if (!fault.empty() && reported.insert(name).second) problems.Add({file}, name + " " + fault);
    }

    const Json& rules;
    std::string file;
    Problems& problems;
    std::set<std::string> known;
    std::set<std::string> reported;
};

}  // namespace

void CheckBackendRules(const nlohmann::json& rules, const std::string& file, Problems& problems) {
    Check(rules, file, problems).Run();
}

}  // namespace zandrel
