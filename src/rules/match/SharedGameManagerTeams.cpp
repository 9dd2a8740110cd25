// Sides, team scores, and what a repair costs.

#include <algorithm>

#include "ConfigData.pb.h"

#include "core/LoggerBase.h"
#include "core/Rounding.h"
#include "protocol/events/StatisticValue.h"
#include "protocol/events/TeamLeaderBoardEvent.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/match/RoomModes.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"

namespace zandrel {

namespace {

// A red-versus-blue score: the side's remaining health in percent, and above it the opponent's goals that fell.
constexpr int GOALS_DESTROYED = 8192;
// Counted from modeStartTime; until it has passed GetWinningTeam names nobody, whatever the scores
// are.
constexpr float TIME_BEFORE_FIRST_WINNER = 3;

}  // namespace

// The line y = 0 itself belongs to LUMA_TEAM_ID.
std::uint16_t SharedGameManager::GetTeamForPosition(KessVec2 position) {
    return position.y > 0 ? SOLA_TEAM_ID : LUMA_TEAM_ID;
}

// The two side names apply only in modes with red and blue teams, while the admin and moderator
// names apply in every mode. An empty string means the team has no predefined name.
std::string SharedGameManager::GetPredefinedTeamName(std::uint16_t teamID) const {
    if (HasRedAndBlueTeams() && teamID == SOLA_TEAM_ID) return "SOLA";
    if (HasRedAndBlueTeams() && teamID == LUMA_TEAM_ID) return "LUMA";
    if (teamID == ADMIN_TEAM_ID) return "admins";
    if (teamID == MODERATOR_TEAM_ID) return "moderators";
    return {};
}

// The amount is only tested for zero and no score is changed here; the event is generated from the
// leaderboard as it stands.
std::optional<TeamLeaderBoardEvent> SharedGameManager::TeamPlayerEarnedGold(int goldAmount) {
    if (!TeamsScoreGoldEarned() || goldAmount == 0) return std::nullopt;
    return sharedLeaderBoardManager->GenerateServerToClientTeamLeaderBoardEvent();
}

// Red is SOLA_TEAM_ID and blue is LUMA_TEAM_ID. Recomputes both scores from the current health and
// goals, and returns an event only if at least one score changed.
std::optional<TeamLeaderBoardEvent> SharedGameManager::ModifyTeamBuildingHealthAndGenerateEventIfNecessary(
    std::uint32_t blueHealth, std::uint32_t redHealth, int blueGoalsLeft, int redGoalsLeft) {
    if (!TeamsScoreGoalDamage()) return std::nullopt;
    const auto redStart = teamStartingGoalHP.find(SOLA_TEAM_ID);
    const auto blueStart = teamStartingGoalHP.find(LUMA_TEAM_ID);
    if (redStart == teamStartingGoalHP.end() || blueStart == teamStartingGoalHP.end()) {
        Log().Error(
            "ModifyTeamBuildingHealthAndGenerateEventIfNecessary didn't find a team in teamStartingGoalHP. Maybe no "
            "crystals?");
        return std::nullopt;
    }
    // Rounds up so that a side with any health left never shows 0, which GetWinningTeam reads as
    // defeat: 1 of 5000 gives (100 + 4999) / 5000 = 1. The 64-bit product keeps large health
    // values from overflowing.
    const auto percent = [](std::uint32_t health, std::uint32_t start) {
        return start == 0 ? 0 : static_cast<int>((std::uint64_t{health} * 100 + start - 1) / start);
    };
    // Red is credited with the goals blue has lost. At 50 percent health with two blue goals down,
    // the score is 50 + 2 * 8192 = 16434. The 16-bit score has room for seven fallen goals.
    const int redScore =
        percent(redHealth, redStart->second) + (teamStartingGoalCount[LUMA_TEAM_ID] - blueGoalsLeft) * GOALS_DESTROYED;
    const int blueScore =
        percent(blueHealth, blueStart->second) + (teamStartingGoalCount[SOLA_TEAM_ID] - redGoalsLeft) * GOALS_DESTROYED;
    // Both scores are stored before either result is tested; joining the calls with || would skip
    // the second whenever the first reports a change.
    const bool redChanged = sharedLeaderBoardManager->SetTeamScore(SOLA_TEAM_ID, static_cast<std::uint16_t>(redScore));
    const bool blueChanged =
        sharedLeaderBoardManager->SetTeamScore(LUMA_TEAM_ID, static_cast<std::uint16_t>(blueScore));
    if (!redChanged && !blueChanged) return std::nullopt;
    return sharedLeaderBoardManager->GenerateServerToClientTeamLeaderBoardEvent();
}

std::uint16_t SharedGameManager::GetWinningTeam() const {
    const float now = GetServerTime();
    if (!TeamsScoreGoalDamage() || now < modeStartTime + TIME_BEFORE_FIRST_WINNER) return NO_TEAM_ID;
    const int redScore = sharedLeaderBoardManager->GetTeamScore(SOLA_TEAM_ID);
    const int blueScore = sharedLeaderBoardManager->GetTeamScore(LUMA_TEAM_ID);
    // The low byte is the health percentage alone, because 8192 is a multiple of 256: 16434 & 0xFF
    // gives 50.
    const int redPercent = redScore & 0xFF;
    const int bluePercent = blueScore & 0xFF;
    if (redPercent == 0 && bluePercent == 0) return NO_TEAM_ID;
    if (redPercent == 0) return LUMA_TEAM_ID;
    if (bluePercent == 0) return SOLA_TEAM_ID;
    // With both sides still standing, a winner is named only once the end time is set and its
    // final grace period has begun.
    if (!IsModeEndTimeSet() || now < modeEndTime - gameData->endGameGracePeriodForMatchResult) return NO_TEAM_ID;
    return sharedLeaderBoardManager->GetWinningTeamId();  // fallen towers count more than health
}

// Charges for the missing health, less the discount. With 0.4 of the health left, a cost of 100
// and a discount of 0.5, the share is 0.6 * 100 * 0.5 = 30. Full health or an ability without a
// build cost gives an empty list.
std::vector<StatisticValue> SharedGameManager::GetRepairCost(AbilityType sourceAbility,
                                                             float remainingHealthFraction) const {
    std::vector<StatisticValue> parts;
    const std::vector<StatisticValue>* buildCost = gameData->abilityCosts.Find(sourceAbility);
    if (remainingHealthFraction >= 1 || !buildCost) return parts;
    for (const StatisticValue& cost : *buildCost) {
        const float share = (1 - remainingHealthFraction) * cost.value * (1 - gameData->discountToRepair);
        const int amount = RoundHalfToEven(share);
        // Shares that round to 0 are left out, so slight damage can also give an empty list.
        if (amount > 0) parts.push_back({cost.statisticType, static_cast<float>(amount)});
    }
    return parts;
}

// A positive configured size beats the wished one. Otherwise the wish is used, raised to at least
// 1. Rooms without an item never reach the configuration lookup.
int TeamSizeIn(const SharedGameManager& side, NetworkRoomMode mode, int wished) {
    const MetaID item = SharedGameManager::GetMetaIDForNetworkRoomMode(mode);
    if (item == MetaID::UNINITIALIZED) return std::max(1, wished);
    const auto configured = side.configurationManager->GetConfigData(item).gamemodedata().teamsize();
    return configured > 0 ? static_cast<int>(configured) : std::max(1, wished);
}

// The owner keeps the right while present; otherwise the lowest number gets it, whatever the order
// of the list. Owner 7 with people 9 and 4 gives 4. An empty list gives 0, and must be caught
// first because min needs an element.
int WhoMayStart(int owner, const std::vector<int>& people) {
    if (people.empty()) return 0;
    return std::ranges::find(people, owner) != people.end() ? owner : std::ranges::min(people);
}

}  // namespace zandrel
