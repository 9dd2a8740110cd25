/*
 * Works out what a match was worth and writes it into the player's account. PayForMatch leads the
 * way: it merges earlier stretches, fills the key pools, calculates a Reward and then pays
 * experience, medals and keys one after another. All steps share the account's document and notes,
 * so their order matters: pools are filled before keys are taken, and medals are added before
 * ranks are looked at. What was really paid goes back into the result, which may be less than the
 * Reward says. Keys take one of two ways, into the running season or to the chests.
 */
#include "backend/matches/MatchRewards.h"

#include <algorithm>
#include <cmath>

#include "Configuration.pb.h"

#include "backend/GameRules.h"
#include "backend/Times.h"
#include "backend/accounts/Accounts.h"
#include "backend/accounts/Changes.h"
#include "backend/economy/Quests.h"
#include "backend/economy/RewardInbox.h"
#include "backend/economy/Seasons.h"
#include "backend/matches/DefenseSequence.h"
#include "backend/matches/MatchOutcome.h"
#include "protocol/Json.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/match/ModeRules.h"

namespace zandrel {

namespace {

// What a match is worth before the key pools and the guardian's medals limit it. Medals may be
// negative. One left at its defaults pays nothing, which is how practice goes through the same
// steps.
struct Reward {
    int experience = 0;
    int medals = 0;
    int keys = 0;
    int victoryKeys = 0;
};

// A private room is practice in whatever mode it is played.
bool IsForPractice(const PlayerMatchResult& result) {
    const ModeRules& mode = RulesOf(result.modeID);
    return result.isPrivateRoom != 0 || mode.isTraining || mode.isTutorial;
}

/// Each wave once, however often the player came and went.
Reward RewardForWaves(const PlayerMatchResult& result, Stretches earlier) {
    Reward sum;
    for (const DefenseStage& stage : BuiltInDefenseStages()) {
        if (stage.id != result.stageID) continue;
        for (int wave = 0; wave < static_cast<int>(stage.waves.size()); ++wave) {
            const auto isWonIn = [wave](const PlayerMatchResult& stretch) {
                return WavesWonIn(stretch).Contains(wave);
            };
            // The loop runs over the waves of the stage and not over the stretches, so overlaps
            // don't pay twice: waves 0 to 3 earlier and 2 to 5 now pay six waves. A wave won while
            // the player was away stays unpaid.
            if (!isWonIn(result) && std::ranges::none_of(earlier, isWonIn)) continue;
            const RewardSet& reward = stage.waves[static_cast<std::size_t>(wave)].rewardPerPlayer;
            sum.keys += reward.regularKeys;
            sum.victoryKeys += reward.victoryKeys;
        }
    }
    return sum;
}

/// Of one match. Who left it early keeps what waves brought, and loses medals where there are places.
Reward CalculateReward(const PlayerMatchResult& result, Stretches earlier, const Json& numbers) {
    const auto number = [&](const char* name) { return numbers.at(name).get<double>(); };
    // Rounds to the nearest whole number and caps it from above only, so that negative medals
    // pass. Each kind of reward has the cap for itself.
    const auto most = [&](double value) { return static_cast<int>(std::min(std::round(value), number("most"))); };
    const double kills = std::clamp<double>(result.numKills, 0, number("mostKills"));
    const double experience = number("experience") + number("experienceForKill") * kills;
    if (result.modeID == NetworkGameMode::DEFENSE) {
        const Reward waves = RewardForWaves(result, earlier);
        // A start after the end means that this stretch holds no wave. Experience then needs an
        // earlier stretch.
        const bool hasFought = result.startRound <= result.endRound || !earlier.empty();
        // Leaving early costs the experience, but not the keys of waves already won. Medals stay
        // at 0 in a defense.
        return {.experience = hasFought && !HasLeftEarly(result) ? most(experience) : 0,
                .keys = most(waves.keys),
                .victoryKeys = most(waves.victoryKeys)};
    }
    if (HasLeftEarly(result)) return {.medals = -static_cast<int>(number("medalsLost"))};
    const double teams = result.numPlayers;
    // From 1 for the first to 0 for the last: of 10 teams, rank 4 gives 6 / 9, about 0.67. A
    // single team gets 0, which also avoids dividing by zero, and the clamp holds ranks outside of
    // 1 to the number of teams.
    const double place = teams > 1 ? std::clamp((teams - static_cast<double>(result.rank)) / (teams - 1), 0.0, 1.0) : 0;
    // Medals can go either way. Were medalsForRank 30 and medalsLost 10, the first would get 20, a
    // place of 0.5 would get 5, and the last would lose 10.
    return {.experience = most(experience + number("experienceForRank") * place),
            .medals = most(number("medalsForRank") * place - number("medalsLost")),
            .keys = most(number("keys") + number("keysForRank") * place),
            .victoryKeys = teams > 1 && IsWon(result) ? most(number("victoryKeys")) : 0};
}

// Goes to the inbox and not to the balances. Coins grow with the level: with 100 coins and 10 for
// each level, level 7 brings 170. Levels 5, 10, 15 and so on take the other number of gems.
void RewardLevel(const Treasury::Surroundings& player, int level) {
    const Json& rule = player.rules.Numbers().at("levelReward");
    PutIntoInbox(player.account,
                 {{"rewardID", "reward_level"},
                  {"messageLocID", "Rewards/LevelMessage"},
                  {"level", level},
                  {"regularKeys", rule.at("regularKeys")},
                  {"coins", rule.at("coins").get<int>() + rule.at("coinsForLevel").get<int>() * level},
                  {"gems", rule.at(level % 5 == 0 ? "gemsForFifthLevel" : "gems")}},
                 player.now);
}

/// Each guardian's best rank pays once.
void RewardRank(const Treasury::Surroundings& player, MetaID guardian, ObjectType type) {
    // Reads the medals as they are now, so AddMedals has to come first. A guardian that the
    // account doesn't have pays nothing.
    const Json* state = player.account.FindGuardian(guardian);
    if (!state) return;
    const int rank = GameData::GetRankForMedals(state->at("medals"));
    Json& bestRanks = player.account.notes["bestRanks"];
    const std::string key = std::to_string(guardian);
    // Without a note the best rank is 1, so rank 1 itself pays nothing. Falling back and climbing
    // again pays nothing either. Who jumps from rank 2 to 4 gets one reward, that of rank 4.
    if (rank <= bestRanks.value(key, 1)) return;
    bestRanks[key] = rank;
    PutIntoInbox(player.account,
                 {{"rewardID", "reward_character_rank"},
                  {"messageLocID", "Rewards/RankUp"},
                  {"rank", rank},
                  {"medalThreshold", GameData::numMedalsToRank[static_cast<std::size_t>(rank)]},
                  {"characterID", type},
                  {"regularKeys", player.rules.Numbers().at("rankReward").at("regularKeys")}},
                 player.now);
}

/// Gives what really changed: no guardian has less than none.
int AddMedals(Account& account, MetaID guardian, int medals) {
    Json& document = account.document;
    int change = 0;
    for (Json& entry : document["unlockedCharacters"]) {
        if (entry["metaID"] != guardian) continue;
        const int before = entry["medals"];
        // With 5 medals a loss of 8 becomes a loss of 5. The total below moves by the same 5, and
        // so does the number that the client is shown.
        change = std::max(medals, -before);
        entry["medals"] = before + change;
    }
    const int total = std::max(document["totalMedals"].get<int>() + change, 0);
    document["totalMedals"] = total;
    // The highest total only ever rises, also when the current one falls.
    document["maxTotalMedals"] = std::max(total, document["maxTotalMedals"].get<int>());
    return change;
}

/// Keys are earned out of a pool that fills with time. Gives how many there were to be had.
int TakeFromPool(Account& account, const char* kind, int keys) {
    // The kind is a part of the field's name, so it has to be spelled as in the document: "Chest"
    // or "Victory".
    Json& pool = account.document["chestsAndKeys"]["unearned" + std::string(kind) + "Keys"];
    // With 3 in the pool and 5 wanted, 3 are earned and the pool is empty. The pool itself must
    // not be negative, since std::clamp needs its lower bound to be no greater than the upper one.
    const int earned = std::clamp(keys, 0, pool.get<int>());
    pool = pool.get<int>() - earned;
    return earned;
}

/// How many keys the player lacks for the next step of the season.
int KeysToNextTier(const Account& account, const ::EventData::EventData& season) {
    const int keys = ProgressIn(account, season);
    for (const auto& node : season.progressioneventdata().nodes()) {
        // Takes the first node above the progress, which is the next one as long as the nodes are
        // in ascending order. With 12 keys and nodes at 10, 20 and 35, 8 are missing. Past the
        // last node nothing is.
        if (node.counterminimum() > keys) return node.counterminimum() - keys;
    }
    return 0;
}

/// Whether the match brings somebody new to the next step of the season. Coming and going does not.
bool ReachesNextStep(const PlayerMatchResult& result, const Reward& reward) {
    // A defense has to bring at least one key, that is, a won wave that pays. In other modes
    // staying to the end is enough.
    return !HasLeftEarly(result) && (result.modeID != NetworkGameMode::DEFENSE || reward.keys + reward.victoryKeys > 0);
}

/// All keys go to the season that runs. Each of a new player's first matches reaches its next step.
void PayKeysForSeason(const Treasury::Surroundings& player, const ::EventData::EventData& season, const Reward& reward,
                      PlayerMatchResult& result) {
    Account& account = player.account;
    const Json& numbers = player.rules.Numbers();
    Treasury treasury(player);
    // Victory keys come out of their own pool first and are then turned into season keys at a
    // fixed worth. The pool therefore counts them before the conversion.
    const int victoryKeys = TakeFromPool(account, "Victory", reward.victoryKeys);
    const int earned =
        TakeFromPool(account, "Chest", reward.keys) + victoryKeys * numbers.at("victoryKeyIsWorth").get<int>();
    const int doublers = static_cast<int>(account.BalanceOf(MetaID::CURRENCY_KEY_DOUBLERS));
    // Each doubler doubles one key and is used up by it: 12 earned with 5 doublers give 5 more and
    // leave no doublers.
    const int doubled = std::min(earned, doublers);
    treasury.Add(MetaID::CURRENCY_KEY_DOUBLERS, -doubled, "reward_match");
    const bool isNew = account.RoundsPlayed() < numbers.at("firstMatches").get<int>();
    // Fills only the gap that earned and doubled keys leave: with 30 to go, 8 earned and 8
    // doubled, 14 are added. They don't come out of a pool. The gap has to be measured before
    // AddKeys moves the progress.
    const int missing =
        isNew && ReachesNextStep(result, reward) ? std::max(0, KeysToNextTier(account, season) - earned - doubled) : 0;
    // Quest keys come on top. They neither use up doublers nor lessen what is missing.
    const int granted = earned + missing + Quests(player).CountMatch(result);
    treasury.AddKeys(granted + doubled);
    result.numChestKeysGranted = static_cast<std::uint16_t>(granted);
    result.numChestKeysBonus = static_cast<std::uint16_t>(doubled);
}

// Also the way of practice, even while a season runs. Its empty reward takes nothing from the
// pools, but the granted numbers of the result are set to 0.
void PayKeysForChests(const Treasury::Surroundings& player, const Reward& reward, PlayerMatchResult& result) {
    const auto earn = [&](const char* kind, MetaID currency, int keys) {
        const int earned = TakeFromPool(player.account, kind, keys);
        Treasury(player).Add(currency, earned, "");  // the result tells analytics
        return static_cast<std::uint16_t>(earned);
    };
    result.numChestKeysGranted = earn("Chest", MetaID::REGULAR_KEYS, reward.keys);
    result.numVictoryKeysGranted = earn("Victory", MetaID::VICTORY_KEYS, reward.victoryKeys);
}

// Copies the account's key numbers for the client, so it belongs after the payment. Called
// earlier, it would show pools from which the match has not yet been taken.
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
    const std::vector<DefenseStage> stages = DefenseStagesInPlayOrder();
    Json& progress = account.document["defenseMetaData"];
    // Only the stage that the player has reached last can open another. Winning an older one again
    // changes nothing.
    if (progress["nextStageId"] != result.stageID) return;
    const auto newest = std::find_if(stages.begin(), stages.end(),
                                     [&](const DefenseStage& stage) { return stage.id == result.stageID; });
    // After the last stage in play order there is none to open.
    if (newest == stages.end() || newest + 1 == stages.end()) return;
    if (!IsWon(result)) return;
    result.nextStageID = (newest + 1)->id;
    // The index is that of the stage just opened: after the one at index 2 it is 3.
    progress = {{"nextStageId", result.nextStageID}, {"nextStageIdx", newest + 1 - stages.begin()}};
}

/// Alliances are rewarded for the wins of the day before.
void NoteWin(Account& account, std::int64_t now) {
    const std::int64_t last = account.notes.value("timeWonToday", std::int64_t{0});
    // The notes hold seconds while now is in milliseconds, hence the factor. A second win on the
    // same day leaves the earlier day's time alone. The time moved over may be older than
    // yesterday: after wins on days 100 and 105 it lies on day 100, so a reader has to compare the
    // day itself.
    if (last * 1000 / MS_PER_DAY != now / MS_PER_DAY) account.notes["timeWonYesterday"] = last;
    account.notes["timeWonToday"] = now / 1000;
}

}  // namespace

void AddExperience(const Treasury::Surroundings& player, int experience) {
    Json& document = player.account.document;
    const std::int64_t total = document["metaXP"].get<std::int64_t>() + experience;
    const int level = GameData::GetMetaLevelForXP(total);
    // Without a running season levels still rise and get their timestamps, but pay nothing.
    const bool paysLevels = RunningSeason(player.rules, player.now) != nullptr;
    // Visits every level passed at once: from 4 to 6 it handles 5 and 6. The old level is read
    // here, so it may be overwritten only after the loop.
    for (int reached = document["metaLevel"].get<int>() + 1; reached <= level; ++reached) {
        document["metaLevelTimestamps"][std::to_string(reached)] = player.now;
        player.changes.MetaLevelTimestamp(reached, player.now);
        if (paysLevels) RewardLevel(player, reached);
    }
    document["metaXP"] = total;
    document["metaLevel"] = level;
}

void GrantTimedKeys(Account& account, const GameRules& rules, std::int64_t now) {
    Json& keys = account.document["chestsAndKeys"];
    for (const auto& [kind, rule] : rules.Numbers().at("timedKeys").items()) {
        Json& pool = keys["unearned" + kind + "Keys"];
        Json& lastGrant = keys["last" + kind + "KeyGrantTime"];
        Json& granted = keys["grantedUnearned" + kind + "Keys"];
        lastGrant = std::min(lastGrant.get<std::int64_t>(), now);  // the clock may have been wrong
        const std::int64_t period = rule.at("hours").get<std::int64_t>() * MS_PER_HOUR;
        // Only whole periods count. With 4 hours to a period and 9 hours gone, two are due, and if
        // the pool has room to spare, the last grant moves by 8 hours so that the ninth isn't
        // lost.
        const std::int64_t periods = (now - lastGrant.get<std::int64_t>()) / period;
        // A pool that already holds more than the limit has no room, but keeps its keys.
        const std::int64_t room =
            std::max<std::int64_t>(0, rule.at("most").get<std::int64_t>() - pool.get<std::int64_t>());
        // With room for 3 and 4 due, 3 are added and the waiting starts anew from now. Filling the
        // pool exactly does the same.
        const std::int64_t added = std::clamp<std::int64_t>(periods * rule.at("amount").get<std::int64_t>(), 0, room);
        // Holds what this call has added, not a sum over time, so it falls back to 0 when nothing
        // was due.
        granted = added;
        pool = pool.get<std::int64_t>() + added;
        // Time that passes while the pool is full counts for nothing.
        lastGrant = added < room ? lastGrant.get<std::int64_t>() + periods * period : now;
    }
    Json& lastBonus = keys["lastBonusKeyGrantTime"];
    // Grants nothing. It only brings a time that lies in the future back to now.
    lastBonus = std::min(lastBonus.get<std::int64_t>(), now);
}

PlayerMatchResult PayForMatch(const Treasury::Surroundings& player, PlayerMatchResult result, Stretches earlier,
                              Worth worth) {
    // Has to come before the deeds are added, or kills from stretches that don't count would earn
    // experience.
    if (result.modeID != NetworkGameMode::DEFENSE) earlier = {};
    for (const PlayerMatchResult& stretch : earlier)
        AddDeeds(result, stretch);
    Account& account = player.account;
    // Fills the pools first, so that keys due by now can be earned with this match.
    GrantTimedKeys(account, player.rules, player.now);
    KeepEventRecords(account, player.rules, player.now);
    const bool isPractice = worth == Worth::NOTHING || IsForPractice(result);
    const bool isNew = account.RoundsPlayed() < player.rules.Numbers().at("firstMatches").get<int>();
    Reward reward;
    if (!isPractice) reward = CalculateReward(result, earlier, player.rules.Numbers().at("matchRewards"));
    // The first matches can't cost medals: a loss of 10 becomes 0, while a gain stays.
    if (isNew) reward.medals = std::max(reward.medals, 0);

    const MetaID guardian = player.rules.Configuration().GetMetaID(result.characterType);
    const auto* season = RunningSeason(player.rules, player.now);
    AddExperience(player, reward.experience);
    result.metaXPAdded = static_cast<std::uint16_t>(reward.experience);
    result.medalsAdded = static_cast<std::int16_t>(AddMedals(account, guardian, reward.medals));
    // RewardRank relies on the medals added just before.
    if (season && !isPractice) {
        RewardRank(player, guardian, result.characterType);
        PayKeysForSeason(player, *season, reward, result);
    } else {
        PayKeysForChests(player, reward, result);
    }
    TellKeys(account, result);
    // Practice leaves no trace in wins, rounds, the last guardian or the stages, though its result
    // is still kept as the last one below.
    if (!isPractice) {
        if (IsWon(result)) NoteWin(account, player.now);
        account.notes["lastGuardian"] = guardian;
        Json& rounds = account.document["usageStats"]["roundsPlayed"]["TOTAL"];
        rounds = rounds.get<int>() + 1;
        if (result.modeID == NetworkGameMode::DEFENSE) OpenNextStage(account, result);
    }
    // Comes last, so that the kept copy has the same numbers as the returned result, the next
    // stage included.
    account.document["lastMatchResult"] = Json::parse(ToJson(result));
    return result;
}

}  // namespace zandrel
