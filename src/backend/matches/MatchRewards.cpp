#include "backend/matches/MatchRewards.h"

#include <algorithm>
#include <cmath>

#include "backend/GameRules.h"
#include "backend/Times.h"
#include "backend/accounts/Accounts.h"
#include "backend/accounts/Changes.h"
#include "protocol/Json.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/DefenseStage.h"
#include "rules/configuration/GameData.h"

namespace zandrel {

namespace {

struct Reward {
    int experience = 0;
    int medals = 0;
    int keys = 0;
    int victoryKeys = 0;
};

bool IsForPractice(const PlayerMatchResult& result) {
    static constexpr NetworkGameMode PRACTICE[] = {NetworkGameMode::ROYALE_TRAINING, NetworkGameMode::GOLD_TRAINING,
                                                   NetworkGameMode::TUTORIAL};
    return result.isPrivateRoom != 0 ||
           std::find(std::begin(PRACTICE), std::end(PRACTICE), result.modeID) != std::end(PRACTICE);
}

/// The first wave that was not won.
std::size_t EndOfWonWaves(const PlayerMatchResult& result) {
    return result.endRound + (result.endRoundCompletion >= 1 ? 1U : 0U);
}

Reward RewardForWaves(const PlayerMatchResult& result) {
    Reward sum;
    for (const DefenseStage& stage : BuiltInDefenseStages()) {
        if (stage.id != result.stageID) continue;
        const std::size_t end = std::min(EndOfWonWaves(result), stage.waves.size());
        for (std::size_t wave = result.startRound; wave < end; ++wave) {
            sum.keys += stage.waves[wave].rewardPerPlayer.regularKeys;
            sum.victoryKeys += stage.waves[wave].rewardPerPlayer.victoryKeys;
        }
    }
    return sum;
}

Reward CalculateReward(const PlayerMatchResult& result, const Json& numbers) {
    const auto number = [&](const char* name) { return numbers.at(name).get<double>(); };
    if (IsForPractice(result)) return {};
    if (result.leftMatchEarly != 0) return {.medals = -static_cast<int>(number("medalsLost"))};
    const double teams = result.numPlayers;
    const double place = teams > 1 ? std::clamp((teams - static_cast<double>(result.rank)) / (teams - 1), 0.0, 1.0) : 0;
    const double kills = std::clamp<double>(result.numKills, 0, number("mostKills"));
    const auto most = [&](double value) { return static_cast<int>(std::min(std::round(value), number("most"))); };
    Reward reward;
    reward.experience =
        most(number("experience") + number("experienceForRank") * place + number("experienceForKill") * kills);
    reward.medals = most(number("medalsForRank") * place - number("medalsLost"));
    reward.keys = most(number("keys") + number("keysForRank") * place);
    reward.victoryKeys = teams > 1 && result.rank == 1 ? most(number("victoryKeys")) : 0;
    if (result.modeID == NetworkGameMode::DEFENSE) {
        const Reward waves = RewardForWaves(result);
        reward.keys = most(waves.keys);
        reward.victoryKeys = most(waves.victoryKeys);
    }
    return reward;
}

void AddExperience(Account& account, int experience, std::int64_t now, Changes& changes) {
    Json& document = account.document;
    const std::int64_t total = document["metaXP"].get<std::int64_t>() + experience;
    const int level = GameData::GetMetaLevelForXP(total);
    for (int reached = document["metaLevel"].get<int>() + 1; reached <= level; ++reached) {
        document["metaLevelTimestamps"][std::to_string(reached)] = now;
        changes.MetaLevelTimestamp(reached, now);
    }
    document["metaXP"] = total;
    document["metaLevel"] = level;
}

/// Gives what really changed: nobody has less than none.
int AddMedals(Account& account, MetaID guardian, int medals) {
    Json& document = account.document;
    const int before = document["totalMedals"].get<int>();
    const int total = std::max(before + medals, 0);
    document["totalMedals"] = total;
    document["maxTotalMedals"] = std::max(total, document["maxTotalMedals"].get<int>());
    for (Json& entry : document["unlockedCharacters"]) {
        if (entry["metaID"] == guardian) entry["medals"] = std::max(entry["medals"].get<int>() + medals, 0);
    }
    return total - before;
}

/// Keys are earned out of a pool that fills with time. Gives how many there were to be had.
int EarnKeys(Account& account, const std::string& kind, MetaID currency, int keys, Changes& changes) {
    Json& pool = account.document["chestsAndKeys"]["unearned" + kind + "Keys"];
    const int earned = std::clamp(keys, 0, pool.get<int>());
    if (earned == 0) return 0;
    pool = pool.get<int>() - earned;
    Json& balance = account.document["earned" + kind + "Keys"];
    balance = balance.get<int>() + earned;
    changes.Currency(account, currency, "");  // the result tells analytics
    return earned;
}

void TellKeys(const Account& account, PlayerMatchResult& result) {
    const Json& keys = account.document["chestsAndKeys"];
    result.unearnedChestKeys = keys["unearnedChestKeys"];
    result.unearnedVictoryKeys = keys["unearnedVictoryKeys"];
    result.grantedUnearnedChestKeys = keys["grantedUnearnedChestKeys"];
    result.grantedUnearnedVictoryKeys = keys["grantedUnearnedVictoryKeys"];
    result.lastChestKeyGrantTime = keys["lastChestKeyGrantTime"];
    result.lastVictoryKeyGrantTime = keys["lastVictoryKeyGrantTime"];
    result.earnedChestKeys = account.document["earnedChestKeys"];
    result.earnedVictoryKeys = account.document["earnedVictoryKeys"];
}

/// Who has won all waves of the newest stage may enter the next one.
void OpenNextStage(Account& account, PlayerMatchResult& result) {
    const std::vector<DefenseStage> stages = BuiltInDefenseStages();
    Json& progress = account.document["defenseMetaData"];
    const auto newest = progress["nextStageIdx"].get<std::size_t>();
    if (newest + 1 >= stages.size() || stages[newest].id != result.stageID) return;
    if (EndOfWonWaves(result) < stages[newest].waves.size()) return;
    result.nextStageID = stages[newest + 1].id;
    progress = {{"nextStageId", result.nextStageID}, {"nextStageIdx", newest + 1}};
}

}  // namespace

void GrantTimedKeys(Account& account, const GameRules& rules, std::int64_t now) {
    Json& keys = account.document["chestsAndKeys"];
    for (const auto& [kind, rule] : rules.Numbers().at("timedKeys").items()) {
        Json& pool = keys["unearned" + kind + "Keys"];
        Json& lastGrant = keys["last" + kind + "KeyGrantTime"];
        Json& granted = keys["grantedUnearned" + kind + "Keys"];
        const std::int64_t period = rule.at("hours").get<std::int64_t>() * MS_PER_HOUR;
        const std::int64_t periods = (now - lastGrant.get<std::int64_t>()) / period;
        const std::int64_t room = rule.at("most").get<std::int64_t>() - pool.get<std::int64_t>();
        granted = 0;
        if (periods < 1) continue;
        // Periods that pass while the pool is full count for nothing.
        const std::int64_t added = std::clamp<std::int64_t>(periods * rule.at("amount").get<std::int64_t>(), 0, room);
        granted = added;
        pool = pool.get<std::int64_t>() + added;
        lastGrant = lastGrant.get<std::int64_t>() + periods * period;
    }
}

PlayerMatchResult PayForMatch(Account& account, PlayerMatchResult result, const GameRules& rules, std::int64_t now,
                              Changes& changes) {
    GrantTimedKeys(account, rules, now);
    const Reward reward = CalculateReward(result, rules.Numbers().at("matchRewards"));
    const MetaID guardian = rules.Configuration().GetMetaID(result.characterType);
    AddExperience(account, reward.experience, now, changes);
    result.metaXPAdded = static_cast<std::uint16_t>(reward.experience);
    result.medalsAdded = static_cast<std::int16_t>(AddMedals(account, guardian, reward.medals));
    result.numChestKeysGranted =
        static_cast<std::uint16_t>(EarnKeys(account, "Chest", MetaID::REGULAR_KEYS, reward.keys, changes));
    result.numVictoryKeysGranted =
        static_cast<std::uint16_t>(EarnKeys(account, "Victory", MetaID::VICTORY_KEYS, reward.victoryKeys, changes));
    TellKeys(account, result);
    if (!IsForPractice(result)) {
        Json& rounds = account.document["usageStats"]["roundsPlayed"]["TOTAL"];
        rounds = rounds.get<int>() + 1;
        if (result.modeID == NetworkGameMode::DEFENSE) OpenNextStage(account, result);
    }
    account.document["lastMatchResult"] = Json::parse(ToJson(result));
    return result;
}

}  // namespace zandrel
