/*
 * Answers which modes can be played on the current UTC day. The constructor sorts the
 * configuration into permanent modes and rotating ones, the latter with a flag for each weekday;
 * entries for the same mode and team size are merged, so a query looks up one entry and compares
 * its flags with the clock. Both the A/B configuration and the switch for the rotation can make a
 * mode available regardless of the calendar.
 */
#include "client/metagame/ModeRotationManager.h"

#include <algorithm>

#include "Configuration.pb.h"

#include "accounts/ABConfigManager.h"
#include "core/Clock.h"
#include "core/Names.h"
#include "core/Text.h"

namespace zandrel {

namespace {

constexpr std::int64_t ROTATION_DAY = 86'400'000;  // ms
constexpr std::array<std::string_view, 7> DAYS{"sunday",   "monday", "tuesday", "wednesday",
                                               "thursday", "friday", "saturday"};

// Day 0 gives 4, Thursday in DAYS, and day 3 gives (3 + 4) % 7 = 0, Sunday.
std::size_t WeekdayOf(std::int64_t day) {
    constexpr std::int64_t OF_FIRST_DAY = 4;  // 1970 began on a Thursday
    return static_cast<std::size_t>((day + OF_FIRST_DAY) % 7);
}

ModeInformation ModeOf(const ::DailyRotationData::RotationData& entry) {
    return {RoomModeFromName(entry.roommode()), static_cast<int>(entry.teamsize()), entry.stageid()};
}

/// A defense is one, however many defend.
bool IsSame(const ModeInformation& one, const ModeInformation& other) {
    return one.roomMode == other.roomMode &&
           (one.teamSize == other.teamSize || one.roomMode == NetworkRoomMode::DEFENSE);
}

/// By its English name or its number; as many as there are days for what is neither.
std::size_t WeekdayFromText(const std::string& text) {
    const auto named = static_cast<std::size_t>(std::ranges::find(DAYS, FoldCase(text)) - DAYS.begin());
    // A number from 0 to 6 is taken as it is; "9" is capped at 7, and a word that is neither a day
    // nor a number becomes 7, which the constructor skips.
    return named < DAYS.size() ? named : std::min(ParseNumber<std::size_t>(text).value_or(named), named);
}

}  // namespace

ModeRotationManager::ModeRotationManager(const ::Configuration::Configuration& configuration, bool isRotating,
                                         const ABConfigManager& abConfig, const Clock& clockToUse)
    : rotates(isRotating), abConfigManager(abConfig), clock(clockToUse) {
    for (const auto& entry : configuration.permanentmodes()) {
        const ModeInformation mode = ModeOf(entry);
        if (!Find(permanentModes, mode)) permanentModes.push_back({mode});
    }
    for (const auto& [name, entry] : configuration.moderotationdatas()) {
        const std::size_t day = WeekdayFromText(name);
        if (day == DAYS.size()) continue;
        const ModeInformation mode = ModeOf(entry);
        auto known = std::ranges::find_if(rotationModes, [&](const Entry& each) { return IsSame(each.mode, mode); });
        if (known == rotationModes.end()) known = rotationModes.insert(known, {mode});
        // An entry is only made together with a day, so each has at least one flag set and a
        // search through the week finds it.
        known->days[day] = true;
    }
}

const ModeRotationManager::Entry* ModeRotationManager::Find(const std::vector<Entry>& entries,
                                                            const ModeInformation& mode) {
    const auto found = std::ranges::find_if(entries, [&](const Entry& entry) { return IsSame(entry.mode, mode); });
    return found == entries.end() ? nullptr : &*found;
}

ModeRotationManager::ModeAvailabilityData ModeRotationManager::GetNextAvailabilityData(NetworkRoomMode mode,
                                                                                       int teamSize) const {
    constexpr ModeAvailabilityData ALWAYS{.isPermanent = true, .isAvailable = true};
    const ModeInformation wanted{mode, teamSize};
    const Entry* rotating = Find(rotationModes, wanted);
    const bool isPermanent = Find(permanentModes, wanted) != nullptr;
    const bool isTried = abConfigManager.IsLoaded() && abConfigManager.GetString("rvb_royale", "") == NameOf(mode);
    // These cases come before the calendar: with nothing configured at all everything can be
    // played, and with the rotation switched off so can every mode that the calendar lists.
    if (isPermanent || isTried || (!rotates && rotating) || (permanentModes.empty() && rotationModes.empty())) {
        return ALWAYS;
    }
    if (!rotating) return {.notFound = true};

    const std::int64_t today = clock.UtcMilliseconds() / ROTATION_DAY;
    const auto plays = [&](std::int64_t day) { return rotating->days[WeekdayOf(day)]; };
    const bool playsToday = plays(today);
    // Looks for the first day that differs from today. A mode on Saturday and Sunday, asked for on
    // a Saturday, stops at today + 2, the Monday; seven equal days let the search run to today +
    // 8, which marks the mode as permanent below.
    std::int64_t change = today + 1;
    while (change <= today + 7 && plays(change) == playsToday)
        ++change;
    ModeAvailabilityData result{.isAvailable = playsToday || debugEnableAllModes};
    // The developer switch changes the availability alone; the dates remain those of the calendar.
    result.isPermanent = playsToday && change > today + 7;
    result.nextAvailableUtcDate = (playsToday ? today : change) * ROTATION_DAY;
    result.availableUntil = (playsToday ? change : today + 1) * ROTATION_DAY;
    return result;
}

bool ModeRotationManager::IsModeAvailable(const ModeInformation& mode) const {
    return !rotates || GetNextAvailabilityData(mode.roomMode, mode.teamSize).isAvailable;
}

std::optional<int> ModeRotationManager::GetDefaultTeamSizeForMode(NetworkRoomMode mode) const {
    for (const auto* entries : {&permanentModes, &rotationModes}) {
        for (const Entry& entry : *entries) {
            if (entry.mode.roomMode == mode) return entry.mode.teamSize;
        }
    }
    return std::nullopt;
}

std::optional<ModeInformation> ModeRotationManager::GetFirstAvailableModeInformation() const {
    for (const Entry& entry : permanentModes) {
        if (entry.mode.roomMode != NetworkRoomMode::UNINITIALIZED) return entry.mode;
    }
    return std::nullopt;
}

}  // namespace zandrel
