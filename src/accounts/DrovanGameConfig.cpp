/*
 * Turns the backend's configuration reply into a plain struct and answers questions about the
 * defense stages. Read goes through the reply section by section and lets the helpers fill the
 * same config, so a section that is absent leaves its fields at their defaults. The order of the
 * stages and the rewards of their waves come from separate entries of the defense section and are
 * joined only by the stage's id. A stage can therefore be in one and not in the other, and the
 * lookups at the end each have an answer for what they do not find.
 */
#include "accounts/DrovanGameConfig.h"

#include <algorithm>
#include <cctype>

#include "core/LoggerBase.h"
#include "core/Text.h"

namespace zandrel {

namespace {

// Clamps before it narrows, so a number too large for an int stops at the limit instead of
// wrapping: 3000000000 becomes 2147483647.
int Number(const DataWrapper& data, const std::string& name) {
    return static_cast<int>(std::clamp<std::int64_t>(data.GetNumberOrDefault(name, 0), INT32_MIN, INT32_MAX));
}

// The wrapper's answer is itself optional, and an empty one ends up as an empty text too.
std::string Text(const DataWrapper& data, const std::string& name) {
    return data.GetStringOrDefault(name, "").value_or("");
}

// Callers test the result to tell an absent section from one that is there, and skip the former as
// a whole.
std::optional<DataWrapper> Section(const DataWrapper& data, const std::string& name) {
    return data.ContainsKey(name) ? data.GetChildData(name) : std::nullopt;
}

// An absent list reads as an empty one, so callers can loop over it without a check.
std::vector<DataWrapper> Parts(const DataWrapper& data, const std::string& name) {
    return data.ContainsKey(name) ? data.GetChildDataList(name) : std::vector<DataWrapper>();
}

void ReadRanking(const DataWrapper& ranking, DrovanGameConfig& config, LoggerBase& logger) {
    config.currentRankingPeriod = Text(ranking, "currentPeriod");
    config.medalThreshold = Number(ranking, "medalThreshold");
    const std::int64_t end = ranking.GetNumberOrDefault("endTime", 0);
    // 0 counts as unknown, whether it was sent or is the default. The end time then stays unset,
    // so no reader takes 0 for a real moment.
    if (end != 0) {
        config.currentRankingPeriodEndTime = end;
    } else {
        logger.Warn("GetConfigData ranking endTime is 0. currentRankingPeriod={0}", config.currentRankingPeriod);
    }
    for (const DataWrapper& band : Parts(ranking, "prizeTable")) {
        DrovanGameConfig::Reward reward;
        if (const auto amounts = Section(band, "reward")) {
            for (const std::string& name : amounts->GetKeys())
                reward[name] = Number(*amounts, name);
        }
        const int maxRank = Number(band, "maxRank");
        // Has to be asked before the assignment below, which replaces an earlier prize without a
        // trace. Two bands with maxRank 10, giving 5 and then 3 of something, leave 3.
        if (config.prizeTable.contains(maxRank)) {
            logger.Warn("DrovanGameConfig has two prizes for ranks up to {0}: the later one counts", maxRank);
        }
        config.prizeTable[maxRank] = std::move(reward);
    }
}

void ReadDefense(const DataWrapper& defense, DrovanGameConfig& config) {
    if (defense.ContainsKey("stageSequence")) {
        config.defenseStages = defense.GetStringList("stageSequence").value_or(std::vector<std::string>());
    }
    const auto stages = Section(defense, "stages");
    if (!stages) return;
    for (const std::string& id : stages->GetKeys()) {
        const auto stage = stages->GetChildData(id);
        if (!stage) continue;
        // Made before the waves are read, so a stage without waves still gets an entry:
        // GetDefenseStageConfig then gives an empty list, not null.
        auto& rewards = config.defenseRewards[id];
        for (const DataWrapper& wave : Parts(*stage, "waves")) {
            // A wave without a reward set must still take its place in the list, because the
            // position is the wave's number. Skipping it would shift the rewards of all later
            // waves.
            const DataWrapper keys = Section(wave, "rewardSet").value_or(DataWrapper());
            rewards.push_back({Number(keys, "regularKeys"), Number(keys, "victoryKeys")});
        }
    }
}

void ReadFeatures(const DataWrapper& features, DrovanGameConfig& config) {
    config.terrainSkin = Text(features, "terrainSkin");
    // The letter is taken as unsigned char because toupper is undefined for the negative values
    // that a plain char can hold.
    std::transform(config.terrainSkin.begin(), config.terrainSkin.end(), config.terrainSkin.begin(),
                   [](unsigned char letter) { return static_cast<char>(std::toupper(letter)); });
    const std::string wish = FoldCase(Text(features, "holiday"));
    // The name may stand anywhere in the text, and the first match in this order wins: a text with
    // both holidays gives "halloween".
    for (const char* holiday : {"halloween", "christmas"}) {
        if (config.currentHoliday.empty() && wish.find(holiday) != std::string::npos) config.currentHoliday = holiday;
    }
}

}  // namespace

DrovanGameConfig DrovanGameConfig::Read(const DataWrapper& reply, LoggerBase& logger) {
    DrovanGameConfig config;
    config.version = Number(reply, "version");
    for (const DataWrapper& video : Parts(reply, "youtubeConfig"))
        config.youtubeVideos.push_back(Text(video, "id"));
    if (const auto prices = Section(reply, "priceConfig")) {
        config.skinPrice = Number(*prices, "skinPrice");
        config.alliancePrice = Number(*prices, "alliancePrice");
    }
    for (const DataWrapper& character : Parts(reply, "characterConfig")) {
        if (!character.ContainsKey("skins")) continue;
        // Skins are appended, so two records with the same characterID add up to one list, in the
        // order of the reply.
        for (const std::int64_t skin : character.GetNumberList("skins").value_or(std::vector<std::int64_t>()))
            config.visibleSkins[Number(character, "characterID")].push_back(static_cast<int>(skin));
    }
    if (const auto defense = Section(reply, "defenseConfig")) ReadDefense(*defense, config);
    if (const auto ranking = Section(reply, "rankingConfig")) ReadRanking(*ranking, config, logger);
    if (const auto features = Section(reply, "featureConfig")) ReadFeatures(*features, config);
    return config;
}

std::string DrovanGameConfig::GetDefenseStageIdForIndex(int index) const {
    if (defenseStages.empty()) return "";
    const auto count = static_cast<int>(defenseStages.size());
    // With three stages, index 2 gives the third, while 3 and -1 both give the first. The empty
    // list has to be dealt with before, as there is no element 0 to fall back on.
    return defenseStages[static_cast<std::size_t>(index >= 0 && index < count ? index : 0)];
}

int DrovanGameConfig::FindDefenseIndexForId(const std::string& stageId) const {
    const auto found = std::find(defenseStages.begin(), defenseStages.end(), stageId);
    // The result 0 means either the first stage or an unknown one; the caller cannot tell which
    // from the number.
    return found == defenseStages.end() ? 0 : static_cast<int>(found - defenseStages.begin());
}

const std::vector<DrovanGameConfig::WaveReward>* DrovanGameConfig::GetDefenseStageConfig(
    const std::string& stageId) const {
    // Uses find because operator[] would add an entry, which a const method cannot do. The pointer
    // leads into this config's own map and must not be used after the config is gone.
    const auto stage = defenseRewards.find(stageId);
    return stage == defenseRewards.end() ? nullptr : &stage->second;
}

std::optional<DrovanGameConfig::WaveReward> DrovanGameConfig::GetRewardsForDefenseWave(const std::string& stageId,
                                                                                       int waveNumber) const {
    const std::vector<WaveReward>* waves = GetDefenseStageConfig(stageId);
    // Waves count from 0 here: a stage with five waves has rewards for 0 to 4, and 5 gives none.
    if (!waves || waveNumber < 0 || waveNumber >= static_cast<int>(waves->size())) return std::nullopt;
    return (*waves)[static_cast<std::size_t>(waveNumber)];
}

}  // namespace zandrel
