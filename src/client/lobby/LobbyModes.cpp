/*
 * Decides which mode, team size and defense stage the lobby stands at, and hands each decision to
 * FollowMode of the lobby's UI manager. Decisions come from the mode that was stored last, the
 * host's configuration, the next defense stage and the player's own choice. Several of these steps
 * wait for the lobby state, so that a running match keeps what it began with. A private room or a
 * team that somebody else owns also holds back the automatic changes that follow a loaded
 * configuration or a new stage.
 */
#include "client/lobby/LobbyModes.h"

#include <utility>

#include "accounts/ABConfigManager.h"
#include "accounts/DrovanBackendService.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/connection/GameServerManager.h"
#include "client/lobby/CreatePrivateGameModel.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/lobby/MapSelectionController.h"
#include "client/lobby/ModeSelectionController.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/ModeRotationManager.h"
#include "client/people/AllianceManager.h"
#include "client/people/People.h"
#include "client/startup/ClientConfigManager.h"
#include "client/ui/DialogManager.h"
#include "core/LoggerBase.h"
#include "engine/scene/Scene.h"
#include "rules/match/SharedGameManager.h"
#include "schema/Names.h"

namespace zandrel {

LobbyModes::LobbyModes(GameManager& hub) : ClientManager(hub) {
    // Calls lobbyUIManager and modeRotationManager at once, so both must be on the hub before this
    // object is made.
    SetDefaultMode();
    subscriptions.push_back(hub.metagameManager->NextDefenseStageChangedEvent.Subscribe([this] { TakeNextStage(); }));
    // TakeControls and TakeNextStage do nothing outside the lobby, so what changed during a match
    // is caught up with here.
    subscriptions.push_back(hub.GameStateChangedEvent.Subscribe([this](GameState) {
        TakeControls();
        TakeNextStage();
    }));
    // A friend's room is no home for the next player.
    subscriptions.push_back(hub.backendService->PlayerLeft.Subscribe([&hub] {
        if (!hub.desiredPrivateRoomCode.empty()) hub.gameServerManager->ClearPrivateRoom();
    }));
    subscriptions.push_back(hub.abConfigManager->Loaded.Subscribe([this] {
        TakeControls();
        // Only the first load sets the default, or each later one would undo the player's choice.
        // While somebody plays alone the exchange is not reached, so that first time is not used
        // up.
        if (playsAlone || std::exchange(hasDefaultMode, true)) return;
        const bool isOwnChoice = gameManager.desiredPrivateRoomCode.empty() && !IsModeChosenByOthers();
        // The constructor chose before this configuration was there, and DefaultRoomMode depends
        // on it.
        if (isOwnChoice && gameManager.gameState == GameState::LOBBY) SetDefaultMode();
    }));
}

/// Some players try simpler controls, and some play as usual to be compared with them. A match keeps those that it
/// began with.
void LobbyModes::TakeControls() {
    if (gameManager.gameState != GameState::LOBBY) return;
    const std::string group = gameManager.abConfigManager->GetString("simplified_controls", "");
    // Any group that is not empty makes playsAlone true, but only this one gets the simpler
    // controls.
    Shared().useSimplifiedControls = group == "SIMPLIFIED";
    if (std::exchange(playsAlone, !group.empty()) == playsAlone) return;
    TakeOwnMode();
}

void LobbyModes::PlayAgain() {
    gameManager.lobbyUIManager->prompts.ShowAfter([this] {
        // Asked before LeaveGame, because it is about the match that is being left.
        const bool wasPractice = gameManager.IsPractice();
        gameManager.LeaveGame();
        if (wasPractice) return gameManager.TrainingMatch();
        // The others come back to a private room whenever they have read their results.
        gameManager.lobbyUIManager->OnPlayReadyButtonHit(!gameManager.desiredPrivateRoomCode.empty());
    });
}

void LobbyModes::TakeOwnMode() {
    // Who plays alone gets royale with a team size of 1, whatever was stored; all others get their
    // usual default.
    playsAlone ? gameManager.lobbyUIManager->FollowMode({NetworkRoomMode::ROYALE_MODE, 1, ""}) : SetDefaultMode();
}

/// What was played last, as long as it is offered.
void LobbyModes::SetDefaultMode() {
    const ModeRotationManager& rotation = *gameManager.modeRotationManager;
    const ModeInformation stored =
        ModeInformation::FromText(gameManager.playerPrefsManager->GetPrefString(PlayerPrefKey::DESIRED_MODE));
    // With nothing usable stored the mode is UNINITIALIZED, and the choice goes on to the host's
    // default.
    const bool isKnown = stored.roomMode != NetworkRoomMode::UNINITIALIZED;
    if (isKnown && rotation.IsModeAvailable(stored)) return gameManager.lobbyUIManager->FollowMode(stored);
    const NetworkRoomMode mode = DefaultRoomMode();
    const std::optional<int> teamSize = rotation.GetDefaultTeamSizeForMode(mode);
    // A mode without a default team size is given up for royale with a size of 1. Either result
    // may still be missing from the rotation, which the next call settles.
    gameManager.lobbyUIManager->FollowMode(teamSize ? ModeInformation{mode, *teamSize, ""}
                                                    : ModeInformation{NetworkRoomMode::ROYALE_MODE, 1, ""});
    EnsureDesiredModeIsAvailable();
}

/// Not every host offers what others begin with.
void LobbyModes::EnsureDesiredModeIsAvailable() {
    const ModeRotationManager& rotation = *gameManager.modeRotationManager;
    if (rotation.IsModeAvailable(gameManager.lobbyUIManager->DesiredMode())) return;
    // Where the rotation offers nothing at all, the desired mode stays as it is.
    if (const auto first = rotation.GetFirstAvailableModeInformation()) gameManager.lobbyUIManager->FollowMode(*first);
}

NetworkRoomMode LobbyModes::DefaultRoomMode() const {
    constexpr NetworkRoomMode USUAL = NetworkRoomMode::ROYALE_MODE;
    // The fallback is the usual mode's own name, so a host that sets nothing ends up there without
    // an error in the log.
    const std::string name = gameManager.abConfigManager->GetString("rvb_royale", std::string(NameOf(USUAL)));
    const NetworkRoomMode tried = RoomModeFromName(name);
    if (tried != NetworkRoomMode::UNINITIALIZED) return tried;
    Log().Error("Unknown NetworkRoomMode from ABConfig 'rvb_royale': {0}", name);
    return USUAL;
}

// Asks three sources in turn: the player's progress, the first stage of the configured order, and
// the first defense mode on offer. The result is empty if none of them knows a stage.
std::string LobbyModes::NextStageId() const {
    const std::string& next = gameManager.metagameManager->GetNextDefenseStageId();
    if (!next.empty()) return next;
    const std::string first = gameManager.configManager->gameConfig.GetDefenseStageIdForIndex(0);
    if (!first.empty()) return first;
    // Nobody has told of an order yet.
    for (const ModeInformation& mode : gameManager.lobbyUIManager->OfferedModes()) {
        if (mode.roomMode == NetworkRoomMode::DEFENSE) return mode.stageId;
    }
    return {};
}

/// Who has won a stage goes on with the next one. A match that is played has the stage that it began with.
void LobbyModes::TakeNextStage() {
    const std::string& next = gameManager.metagameManager->GetNextDefenseStageId();
    // Leaves before the stage is marked as taken, so one that comes during a match is taken on the
    // return to the lobby.
    if (gameManager.gameState != GameState::LOBBY || next.empty()) return;
    // Each stage is taken once. Otherwise every return to the lobby would undo a stage that the
    // player has picked since.
    if (std::exchange(takenStageId, next) == next) return;
    const bool isOwnChoice = gameManager.desiredPrivateRoomCode.empty() && !IsModeChosenByOthers();
    // The stage counts as taken even if this is false, so it is not forced on the player when they
    // turn to defense later.
    if (isOwnChoice && gameManager.desiredRoomMode == NetworkRoomMode::DEFENSE) {
        gameManager.lobbyUIManager->FollowMode({NetworkRoomMode::DEFENSE, ModeInformation::EVERYBODY, next});
    }
}

bool LobbyModes::IsModeChosenByOthers() const {
    const AllianceManager& alliances = *gameManager.people->allianceManager;
    // In a team the owner chooses; without a team everybody chooses for themselves.
    return alliances.IsMemberOfAlliance(AllianceType::TEAM) && !alliances.IsOwner(AllianceType::TEAM);
}

// Finds a size for SetModeAndTeamSize when the caller names none. It starts from the current size
// and mode, and only the last step looks at the wanted mode.
int LobbyModes::FindTeamSize(NetworkRoomMode mode) const {
    const auto offers = [&rotation = *gameManager.modeRotationManager](NetworkRoomMode offered, int size) {
        // Only these two modes are asked for sizes; for any other mode the answer is no.
        const bool hasTeams = offered == NetworkRoomMode::ROYALE_MODE || offered == NetworkRoomMode::HOLD_THE_GOLD;
        return hasTeams && rotation.IsModeAvailable({offered, size});
    };
    const NetworkRoomMode now = gameManager.desiredRoomMode;
    const int size = gameManager.teamSize;
    const bool isDefense = now == NetworkRoomMode::DEFENSE;
    const bool hasSolos = isDefense || (now == NetworkRoomMode::ROYALE_MODE && offers(now, 1));
    // A size above 3 is kept, and so is 1 where the current mode can be played alone: royale that
    // offers solos stays at 1.
    if (size > 3 || (size == 1 && hasSolos)) return size;
    // Hold the gold at size 1 has no solos here, so it becomes 2 if pairs are offered.
    if (size != 3 && (isDefense || offers(now, 2))) return 2;
    // Reached with 3, or when the current mode has no pairs: the wanted mode gets 3 if it offers
    // that, and 1 if not.
    return offers(mode, 3) ? 3 : 1;
}

// Each argument can leave its part open: UNINITIALIZED keeps the mode, 0 lets FindTeamSize choose,
// and no stage keeps the desired one. So UNINITIALIZED, 2 and no stage change the team size alone.
void LobbyModes::SetModeAndTeamSize(NetworkRoomMode mode, int teamSize, const std::optional<std::string>& stageId) {
    const NetworkRoomMode wanted = mode == NetworkRoomMode::UNINITIALIZED ? gameManager.desiredRoomMode : mode;
    gameManager.lobbyUIManager->FollowMode(
        {wanted, teamSize == 0 ? FindTeamSize(wanted) : teamSize, stageId.value_or(gameManager.desiredStageId)});
}

// The dialog shares the model of the private game with the caller, so both work on the same
// object.
void LobbyModes::ShowModeSelectionDialog(std::shared_ptr<CreatePrivateGameModel> privateGame,
                                         std::function<void()> whenClosed) {
    gameManager.dialogManager
        ->ShowFramed<ModeSelectionController>(Translate(gameManager.object, "Lobby/ModeSelection/Title"))
        .Setup(std::move(privateGame), std::move(whenClosed));
}

// Needs the mode as well, because the model keeps one map for each mode.
void LobbyModes::ShowMapSelectionDialog(NetworkGameMode mode, std::shared_ptr<CreatePrivateGameModel> privateGame,
                                        std::function<void()> whenClosed) {
    gameManager.dialogManager
        ->ShowFramed<MapSelectionController>(Translate(gameManager.object, "Lobby/MapSelection/Title"))
        .Setup(mode, std::move(privateGame), std::move(whenClosed));
}

}  // namespace zandrel
