/*
 * Reports a match to the host and has the players' results sent. ResetState begins a new record
 * and allows the match data to be sent again. At the end the results are sent for each player,
 * HaveAllResultsReturned can be asked until the answers are in, and the match data goes out once.
 * Game events are independent of this order and carry a common set of values read from the current
 * state.
 */
#include "simulation/match/MatchReports.h"

#include "core/EventParameters.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/ZandrelServerHostInterface.h"
#include "rules/players/SharedPlayerComponent.h"
#include "schema/Names.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/runtime/ZandrelManager.h"

namespace zandrel {

namespace {

// A failed request counts as answered, so it does not keep the room waiting, and a player without
// a user id is not waited for.
bool HasResultReturned(const PlayerComponent& player) {
    const PlayerMatchResultState state = player.GetPlayerMatchResultSentState();
    return player.userID.empty() || state == PlayerMatchResultState::SUCCEEDED ||
           state == PlayerMatchResultState::FAILED;
}

}  // namespace

void MatchReports::ResetState() {
    matchData = {};
    // The line above has cleared the record, so the id is entered again. It must already be that
    // of the new match when ResetState is called.
    matchData.photonGameID = zandrelManager.photonGameID;
    matchDataSent = false;
    numSpectatorsJoinedDuringPlaying = 0;
}

void MatchReports::SendAllPlayerMatchResultsIfNecessary() {
    for (const auto& [actorNumber, player] : zandrelManager.playerComponents)
        player->SendPlayerMatchResultIfNeeded(true);
}

// True at once when there are no players. Spectators are passed over unless the caller asks for
// them too.
bool MatchReports::HaveAllResultsReturned(bool alsoOfSpectators) const {
    for (const auto& [actorNumber, player] : zandrelManager.playerComponents) {
        const bool isAwaited = alsoOfSpectators || !player->sharedPlayerComponent->IsSpectator();
        if (isAwaited && !HasResultReturned(*player)) return false;
    }
    return true;
}

void MatchReports::SendMatchDataIfNecessary() {
    if (matchDataSent) return;
    // Set before the host is called, so that a call made from within the logging does not send the
    // data twice.
    matchDataSent = true;
    zandrelManager.host.LogMatchData(matchData);
}

void MatchReports::LogGameEvent(const std::string& eventName, const std::string& subCategory,
                                EventParameters* parameters, const std::string& userID) {
    const SharedGameManager& shared = Shared();
    EventParameters own;
    // The common values are added to the caller's own object if there is one, so it comes back
    // changed and should not be reused for a second event.
    EventParameters& all = parameters ? *parameters : own;
    const auto number = [](auto value) { return static_cast<std::int64_t>(value); };
    all.Add("num_players", number(zandrelManager.playerComponents.Size()))
        .Add("num_humans", number(zandrelManager.GetCountOfHumanPlayers()))
        .Add("num_bots", number(zandrelManager.GetCountOfAIPlayers()))
        .Add("num_spectators", number(numSpectatorsJoinedDuringPlaying))
        .Add("game_id", zandrelManager.photonGameID)
        .Add("game_mode", std::string(NameOf(shared.currentGameMode)))
        .Add("team_size", number(shared.teamSize))
        .Add("private_game", number(shared.isPrivateRoom ? 1 : 0))
        .Add("simplified_controls", number(shared.useSimplifiedControls ? 1 : 0))
        .Add("map_name", shared.loadedTemplateFileName)
        .Add("matchmaking_tier", number(shared.matchmakingTier))
        .Add("server_name", zandrelManager.host.GetServerName())
        .Add("server_region", zandrelManager.host.GetServerRegion());
    if (!shared.stageId.empty()) all.Add("stage_id", shared.stageId);
    // The event room_event with the subcategory room_close is logged as room_event/room_close.
    zandrelManager.host.LogMetricsEvent(subCategory.empty() ? eventName : eventName + "/" + subCategory, all, userID);
}

}  // namespace zandrel
