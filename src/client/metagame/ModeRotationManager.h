#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "client/metagame/ModeInformation.h"

namespace Configuration {
class Configuration;
}

namespace zandrel {

class ABConfigManager;
class Clock;

/// Which modes can be played today, by the calendar of the configuration. Days are those of UTC.
class ModeRotationManager {
public:
    ModeRotationManager(const ::Configuration::Configuration& configuration, bool isRotating,
                        const ABConfigManager& abConfig, const Clock& clock);

    struct ModeAvailabilityData {
        bool isPermanent = false;
        bool isAvailable = false;
        bool notFound = false;
        // Midnights, in ms since 1970; 0 for a permanent mode.
        std::int64_t nextAvailableUtcDate = 0;
        std::int64_t availableUntil = 0;
    };
    ModeAvailabilityData GetNextAvailabilityData(NetworkRoomMode mode, int teamSize) const;

    /// Every mode, while the calendar is switched off.
    bool IsModeAvailable(const ModeInformation& mode) const;
    std::optional<int> GetDefaultTeamSizeForMode(NetworkRoomMode mode) const;
    /// None when the configuration offers nothing every day.
    std::optional<ModeInformation> GetFirstAvailableModeInformation() const;

    /// For developers: all that the calendar knows.
    bool debugEnableAllModes = false;

private:
    struct Entry {
        ModeInformation mode;
        std::array<bool, 7> days{};  // from Sunday on
    };
    static const Entry* Find(const std::vector<Entry>& entries, const ModeInformation& mode);

    std::vector<Entry> permanentModes;
    std::vector<Entry> rotationModes;
    bool rotates;
    const ABConfigManager& abConfigManager;
    const Clock& clock;
};

}  // namespace zandrel
