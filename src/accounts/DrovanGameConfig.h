#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "accounts/DataWrapper.h"

namespace zandrel {

class LoggerBase;

/// What the backend sets for all players beside the configuration: prices, the season, the defense stages.
struct DrovanGameConfig {
    using Reward = std::map<std::string, int>;  // amounts by name

    static DrovanGameConfig Read(const DataWrapper& reply, LoggerBase& logger);

    int version = 0;
    int skinPrice = 0;
    int alliancePrice = 0;

    std::string currentRankingPeriod;
    int medalThreshold = 0;
    std::optional<std::int64_t> currentRankingPeriodEndTime;  // ms since 1970
    std::map<int, Reward> prizeTable;                         // by the last rank that gets it

    std::string terrainSkin;     // as content spells it; empty: each map's own
    std::string currentHoliday;  // in small letters; empty for none
    /// The skins that players may see, by the guardian's number.
    std::map<int, std::vector<int>> visibleSkins;
    std::vector<std::string> youtubeVideos;

    /// Stages in the order in which they are played.
    std::vector<std::string> defenseStages;

    struct WaveReward {
        int regularKeys = 0;
        int victoryKeys = 0;
    };
    /// Of a stage, by wave.
    std::map<std::string, std::vector<WaveReward>> defenseRewards;

    /// The first stage for an index that there is not; empty when there are none.
    std::string GetDefenseStageIdForIndex(int index) const;
    /// 0 for an unknown stage.
    int FindDefenseIndexForId(const std::string& stageId) const;
    /// Its waves; none for an unknown stage.
    const std::vector<WaveReward>* GetDefenseStageConfig(const std::string& stageId) const;
    std::optional<WaveReward> GetRewardsForDefenseWave(const std::string& stageId, int waveNumber) const;
};

}  // namespace zandrel
