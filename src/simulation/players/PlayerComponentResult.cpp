// The result of a player's match on its way to the account service.

#include "core/Format.h"
#include "core/LoggerBase.h"
#include "core/Names.h"
#include "protocol/Json.h"
#include "protocol/events/ChatEvent.h"
#include "protocol/events/PlayerMatchResult.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"
#include "rules/match/ZandrelServerHostInterface.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/match/DefenseModeManager.h"
#include "simulation/match/ServerTeamManagerV2.h"
#include "simulation/match/WinConditions.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/ServerNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

// The bound is inclusive: an object with ID 8999 can get a result, one with 9000 cannot.
constexpr int HIGHEST_PERSON_ID = 8999;

}  // namespace

// Wipes whatever the result held, so it belongs before anything that is gathered during the match.
// The user, object and character set here stay until sending, while CompleteMatchResult writes
// mode, map, team size, stage and number of players again.
void PlayerComponent::BeginMatchResult() {
    SharedPlayerData& data = sharedPlayerComponent->sharedPlayerData;
    data.playerMatchResult = {};
    PlayerMatchResult& result = data.playerMatchResult;
    result.userID = data.userID;
    result.serverObjectID = gameObject->serverObjectID;
    result.characterType = gameObject->objectType;
    result.modeID = Shared().currentGameMode;
    result.numPlayers = static_cast<std::uint8_t>(Shared().sharedLeaderBoardManager->numTeamsAtStartOfMatch);
    result.mapTemplateFile = Shared().loadedTemplateFileName;
    result.teamSize = static_cast<std::uint8_t>(Shared().teamSize);
    result.stageID = Shared().stageId;
}

// Forcing lifts two conditions, the game state being PLAYING or ENDING_SCREEN and the wait for the
// team. It does not lift the others, so a result that is on its way or done is not sent again.
// This is more than a question, since it settles the state of a spectator.
bool PlayerComponent::IsMatchResultDue(bool forceSendIfUnsent) {
    const SharedGameManager& shared = Shared();
    const NetworkGameState state = shared.currentGameState;
    const bool isOver = state == NetworkGameState::PLAYING || state == NetworkGameState::ENDING_SCREEN;
    // The rules of the match are asked only when there is state data; without it this test is
    // passed.
    if (shared.currentGameStateData && !shared.ShouldSendPlayerMatchResult()) return false;
    if (!isOver && !forceSendIfUnsent) return false;
    if (sharedPlayerComponent->IsSpectator()) {
        // Marking it as done closes the matter, since the last test below lets only UNSENT and
        // RETRY_SEND through.
        sentPlayerMatchResultState = PlayerMatchResultState::SUCCEEDED;
        return false;
    }
    // The comparison relies on the order of the enum's values. It holds back forced calls from
    // states before PLAYING, which the test of isOver let through.
    if (state < NetworkGameState::PLAYING || isServerAIPlayer || gameObject->serverObjectID > HIGHEST_PERSON_ID) {
        return false;
    }
    // With a living teammate and 5 teams alive the team is in play. With nobody of the team alive,
    // or one team left, there is nothing to wait for.
    const bool isTeamStillInPlay =
        Zandrel().serverTeamManager->CountPlayersAliveInTeam(*this) >= 1 && shared.GetNumberOfAliveTeams() >= 2;
    if (!forceSendIfUnsent && isTeamStillInPlay) {
        // In room mode the shared rules decide about waiting; elsewhere only ROYALE_MODE waits,
        // and other modes send although teammates still play.
        const bool waitsForTeam = Zandrel().roomMode ? shared.DelayPlayerMatchResultForTeamDeath()
                                                     : shared.currentGameMode == NetworkGameMode::ROYALE_MODE;
        if (waitsForTeam) return false;
    }
    return sentPlayerMatchResultState == PlayerMatchResultState::UNSENT ||
           sentPlayerMatchResultState == PlayerMatchResultState::RETRY_SEND;
}

// Works on the state at the moment of sending. A retry runs through here again, so rank, position
// and survival time are then those of the retry.
void PlayerComponent::CompleteMatchResult(PlayerMatchResult& result) {
    const SharedGameManager& shared = Shared();
    const SharedLeaderboardManager& board = *shared.sharedLeaderBoardManager;
    const auto id = static_cast<std::uint16_t>(actorNumber);
    const KessVec2 position = physicsComponent->GetPosition();
    result.modeID = shared.currentGameMode;
    result.mapTemplateFile = shared.loadedTemplateFileName;
    result.isPrivateRoom = shared.isPrivateRoom ? 1 : 0;
    result.isOffline = Zandrel().settings.offlineMode;
    result.teamSize = static_cast<std::uint8_t>(shared.teamSize);
    result.stageID = shared.stageId;
    // Must be set before the ranks, because a player who left early gets this number as its place.
    result.numPlayers = shared.HasRedAndBlueTeams() ? board.GetNumberScores() : board.numTeamsAtStartOfMatch;
    const bool isTeamInPlay = shared.ShouldScoresBePlayerRankOnDeath() && !Zandrel().winConditions->IsDecided() &&
                              Zandrel().serverTeamManager->CountPlayersAliveInTeam(*this) > 0;
    if (result.leftMatchEarly != 0) {
        // Leaving early means last place: with 20 as the number of players, both ranks become 20.
        // The inner assignment runs first, and the float is made from the display rank.
        result.rank = static_cast<float>(result.displayRank = result.numPlayers);
    } else if (isTeamInPlay) {  // the place that it would have now
        // With 5 teams alive, this one included, the player is given place 5, the worst that its
        // team can still get.
        result.rank = static_cast<float>(result.displayRank = shared.GetNumberOfAliveTeams());
    } else {
        result.rank = board.GetRankForPlayerID(id);
        result.displayRank = board.GetDisplayRankForPlayerID(id);
    }
    result.timeSurvived = Zandrel().GetModeElapsedTime();
    // For a player who is still alive this is simply where it stands when the result is completed.
    result.xDeathPosition = position.x;
    result.yDeathPosition = position.y;
    result.numBots = Zandrel().GetCountOfAIPlayersAtStart();
    // Called after ranks and time, so it is handed a result in which these are already filled in.
    Zandrel().defenseModeManager->SetPMRInfoIfNecessary(result, *this);
    result.photonGameID = Zandrel().photonGameID;
    result.unixStartTime = Zandrel().unixStartTime;
}

// The result is completed in place inside the shared player data, the player is told of the
// request, and then the host gets it. The answer comes back through NotifyOfPlayerMatchResult,
// which calls this once more after a first failure, so the player can see the request twice.
void PlayerComponent::SendPlayerMatchResultIfNeeded(bool forceSendIfUnsent) {
    if (!IsMatchResultDue(forceSendIfUnsent)) return;
    PlayerMatchResult& result = sharedPlayerComponent->sharedPlayerData.playerMatchResult;
    CompleteMatchResult(result);
    SendResultCommand("PMRRequested");
    // Before the call, since the host may answer inside it.
    sentPlayerMatchResultState = sentPlayerMatchResultState == PlayerMatchResultState::RETRY_SEND
                                     ? PlayerMatchResultState::RETRYING_WAITING_RESPONSE
                                     : PlayerMatchResultState::FIRST_SENT_WAITING_RESPONSE;
    Zandrel().host.SendPlayerMatchResult(result);
}

// Moves the state along: first sending, on failure one retry, on a second failure FAILED. The host
// is thus asked at most twice for one result.
void PlayerComponent::NotifyOfPlayerMatchResult(bool success, const std::string& content) {
    // With offline rewards the outcome does not matter: the result counts as settled, and the
    // content is not passed to the player.
    if (Zandrel().offlineRewardsEnabled) {
        sentPlayerMatchResultState = PlayerMatchResultState::SUCCEEDED;
    } else if (success) {
        sentPlayerMatchResultState = PlayerMatchResultState::SUCCEEDED;
        SendAnswerToPlayer(content);
    } else if (sentPlayerMatchResultState == PlayerMatchResultState::FIRST_SENT_WAITING_RESPONSE) {
        // Has to be set before the call, since IsMatchResultDue refuses a result that still waits
        // for its response.
        sentPlayerMatchResultState = PlayerMatchResultState::RETRY_SEND;
        // Forced, because the match may have moved on since the first sending. If it is still
        // refused, the state stays at RETRY_SEND and a later call can send it.
        SendPlayerMatchResultIfNeeded(true);
    } else if (sentPlayerMatchResultState == PlayerMatchResultState::RETRYING_WAITING_RESPONSE) {
        sentPlayerMatchResultState = PlayerMatchResultState::FAILED;
        WarnOfResult("failed to send PlayerMatchResult ", " pmrContent: " + content);
        SendResultCommand("PlayerMatchResultFailed", content);
    } else {
        WarnOfResult(Format("bad sentPlayerMatchResultState of: {0}", NameOf(sentPlayerMatchResultState)),
                     "maybe send PMR before in match");
    }
}

// For a result that is already at hand: it goes to the player as it is, without parsing, and
// settles the state whatever it was before.
void PlayerComponent::NotifyOfPlayerMatchResult(const PlayerMatchResult& result) {
    sentPlayerMatchResultState = PlayerMatchResultState::SUCCEEDED;
    serverNetworkHandler->AddServerToClientUpdateEventToUnacknowledgedList(result);
}

// The result is booked even when the answer cannot be read; then the player learns at least that.
void PlayerComponent::SendAnswerToPlayer(const std::string& content) {
    if (content.empty()) {
        WarnOfResult("PlayerMatchResult state succeeded ", " but got empty jsonContent");
        return SendResultCommand("PlayerMatchResultSuccess");
    }
    try {
        auto answer = FromJson<PlayerMatchResult>(content);
        // The player's object ID in this match replaces whatever the content carried.
        answer.serverObjectID = gameObject->serverObjectID;
        serverNetworkHandler->AddServerToClientUpdateEventToUnacknowledgedList(std::move(answer));
    } catch (const std::exception& error) {
        // The state is already SUCCEEDED at this point, so unreadable content leads to no retry.
        WarnOfResult("PlayerMatchResult answer cannot be read ", Format(" {0}", error.what()));
        SendResultCommand("PlayerMatchResultSuccess");
    }
}

void PlayerComponent::WarnOfResult(const std::string& what, const std::string& detail) {
    const SharedPlayerData& data = sharedPlayerComponent->sharedPlayerData;
    Log().Warn(
        "PlayerComponent NotifyOfPlayerMatchResult {0}for player with serverobjectID: {1} displayName: {2} userID: "
        "{3}{4}",
        what, gameObject->serverObjectID, data.chosenUserName, data.userID, detail);
}

void PlayerComponent::SendResultCommand(const char* command, const std::string& reason) {
    ChatEvent event;
    event.serverObjectID = gameObject->serverObjectID;
    // The message has the form of a slash command with fixed places: name, game ID, start time.
    // The same two values go into the result itself.
    event.freeChatMessage = fmt::format("/{0} {1} {2}", command, Zandrel().photonGameID, Zandrel().unixStartTime);
    // The reason may contain spaces and is not quoted, so it has to come last, where it cannot
    // shift the other parts.
    if (!reason.empty()) event.freeChatMessage += " " + reason;
    serverNetworkHandler->AddServerToClientUpdateEventToUnacknowledgedList(std::move(event));
}

}  // namespace zandrel
