// What the player wants to play, and how a match begins.

#include <algorithm>
#include <limits>
#include <utility>

#include "Configuration.pb.h"
#include "UserState.pb.h"

#include "accounts/ABConfigManager.h"
#include "accounts/DrovanBackendService.h"
#include "accounts/UserStateManager.h"
#include "client/account/BanNotificationManager.h"
#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/app/LocalizationManager.h"
#include "client/app/LumoLocalization.h"
#include "client/connection/ServerNetworkHandler.h"
#include "client/developer/ClientDebugManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/player/PlayerHandler.h"
#include "client/tutorial/TutorialManager.h"
#include "core/Clock.h"
#include "engine/scene/SceneObject.h"
#include "protocol/GameVersion.h"
#include "protocol/PlayerProperties.h"
#include "protocol/events/SetGameModeAndGameStateEvent.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/PlayerLoadout.h"
#include "system/Settings.h"

namespace zandrel {

// Turns the player's wish for a mode, team size and stage into the start of a match, and describes
// the player for the connection. ConnectForPlay settles whether the match runs on this machine,
// then hands over to ChangeClientGameState; TrainingMatch goes the same way after swapping in a
// practice mode. Such a detour keeps the earlier wishes in previousChoice and offlineModeBefore,
// from which EnterLobby brings them back. A matchmaking tier of 0 leads a player without company
// to a beginners' match offline.
void GameManager::ConnectForPlay() {
    constexpr const char* DEFENSE_FIRST_STAGE = "easy";
    if (desiredRoomMode == NetworkRoomMode::DEFENSE && desiredStageId.empty()) {
        Log().Warn("GameManager trying to start a DEFENSE game with no stageId! Using DEFENSE_FIRST_STAGE: {0}",
                   DEFENSE_FIRST_STAGE);
        // Written to the member, so that StartOfflineMatch, SetUpMap and GetMapID see "easy" too.
        desiredStageId = DEFENSE_FIRST_STAGE;
    }
    const bool isPractice = IsPractice() || desiredRoomMode == NetworkRoomMode::TUTORIAL;
    const bool isWithOthers = !teamName.empty() || !desiredPrivateRoomCode.empty();
    // The order matters: RefuseWhileBanned is called only for a match with others, never for
    // practice or for a player without team name and room code.
    const bool isAlone = isPractice || !isWithOthers || banNotificationManager->RefuseWhileBanned();
    // GetMatchmakingTier is 0 during a ban, so a banned player whose match with others was refused
    // ends up here as well.
    isForBeginners = !isPractice && isAlone && GetMatchmakingTier() == 0;
    // Beginners get rewards offline in either case, other matches only without a remote backend,
    // and practice never.
    hasOfflineRewards = isForBeginners || (!isPractice && !services.isBackendRemote);
    if (isPractice || isForBeginners) {
        PlayOfflineUntilLobby(true);
    } else if (isWithOthers) {
        // Company needs a server, so a wish to play offline is put aside until the lobby. A player
        // alone above tier 0 reaches neither branch and keeps the present offlineMode.
        PlayOfflineUntilLobby(false);
    }
    // Comes last because offlineMode may have changed just above.
    ChangeClientGameState(offlineMode ? GameState::OFFLINE_CONNECTING : GameState::ONLINE_CONNECTING,
                          sharedGameManager->DesiredGameModeForRoomMode(desiredRoomMode),
                          NetworkGameState::WAITING_FOR_PLAYERS);
}

void GameManager::TrainingMatch() {
    // Keeps the first choice only: a second practice in a row must not replace it with a training
    // mode. It has to be saved before SetDesiredModeInfo overwrites the three fields.
    if (!previousChoice && !SharedGameManager::IsATrainingMode(desiredRoomMode)) {
        previousChoice = {desiredRoomMode, teamSize, desiredStageId};
    }
    const NetworkRoomMode practice = sharedGameManager->TrainingModeForRoomMode(desiredRoomMode);
    // What has no practice of its own, such as a defense, is played as it is.
    if (practice != desiredRoomMode) SetDesiredModeInfo({practice, 1, ""});
    ConnectForPlay();
}

/// What has no training mode of its own is played in its usual one.
bool GameManager::IsPractice() const {
    // previousChoice counts too: a defense begun by TrainingMatch keeps its own room mode and
    // would not be recognized by that.
    return previousChoice || SharedGameManager::IsATrainingMode(desiredRoomMode);
}

void GameManager::SetDesiredModeInfo(const ModeInformation& mode) {
    desiredRoomMode = mode.roomMode;
    // At least 1, so a size of 0 becomes 1.
    teamSize = std::max(1, mode.teamSize);
    desiredStageId = mode.EffectiveStageId();
    // Raised after the three fields are set, so listeners that read them find the new mode.
    RoomModeChangedEvent.Raise(mode);
}

std::string GameManager::CurrentModeTitle() const {
    return Translate(object, localizationManager->MakeModeNameLocId(desiredRoomMode, teamSize));
}

void GameManager::SetOfflineMode(bool offline) {
    // A direct choice is a lasting one, so nothing remains to be restored in the lobby.
    offlineModeBefore.reset();
    // The new value is stored before the event goes out, and setting the same value again raises
    // nothing.
    if (std::exchange(offlineMode, offline) != offline) OnOfflineModeChanged.Raise();
}

void GameManager::PlayOfflineUntilLobby(bool offline) {
    if (offlineMode == offline) return;
    // Read before SetOfflineMode, which clears offlineModeBefore. The oldest wish survives several
    // detours: with offline liked, a team match stores true, and a practice after it finds that
    // true again instead of the false of the team match.
    const bool liked = offlineModeBefore.value_or(offlineMode);
    SetOfflineMode(offline);
    offlineModeBefore = liked;
}

std::uint32_t GameManager::GetMatchmakingTier() const {
    const auto& state = userStateManager->State();
    // Protobuf reads an absent state as 0 matches, so the fallback tier 1 below is reached only if
    // the required number is 0 or less. With 1 required, 0 played gives tier 0, and 1 played gives
    // the stored tier.
    const std::int64_t played = state.matchmakingstate().numbotmatchesplayed();
    if (played < GetInitialNumBotMatches() || IsMultiplayerBanned()) return 0;
    return state.has_matchmakingstate() ? state.matchmakingstate().tier() : 1;
}

/// Without a backend nobody counts.
int GameManager::GetInitialNumBotMatches() const {
    // So large a number that the count of matches played stays below it, which keeps the tier at
    // 0.
    if (services.addresses.functions.empty()) return std::numeric_limits<int>::max();
    return abConfigManager->GetInt("initial_num_bot_matches_mobile", 1);
}

bool GameManager::IsMultiplayerBanned() const {
    // Without a ban this reads as 0, which lies in the past. At the very second of expiry the ban
    // is over.
    const std::int64_t until = userStateManager->State().banstate().playbyyourselfexpirationseconds();
    return GetClock().GetUnixTime() < until;
}

void GameManager::SkipWaitingTime() const {
    if (!localPlayer) return;
    // Asks for PLAYING by an event; the client's own state is not touched here.
    localPlayer->serverNetworkHandler->AddClientToServerUpdateEventToUnacknowledgedList(
        SetGameModeAndGameStateEvent{.networkGameMode = sharedGameManager->DesiredGameModeForRoomMode(desiredRoomMode),
                                     .networkGameState = NetworkGameState::PLAYING});
}

std::string GameManager::GetPlayerNameForConnection() {
    const std::string userName = backendService->GetUserName();
    if (!userName.empty()) return userName;
    // Made once: friends know a guest by it.
    constexpr const char* GUEST_NAME = "guestName";  // among the settings
    // The settings are read only while the member is empty; a name found or made stays in memory
    // for later calls.
    if (generatedGuestName.empty()) generatedGuestName = services.settings.GetText(GUEST_NAME);
    if (generatedGuestName.empty()) {
        // The character chosen at this moment goes into the choice; changing it later doesn't
        // rename the guest.
        generatedGuestName = sharedGameManager->ChooseRandomPlayerName(desiredPlayerType);
        services.settings.SetText(GUEST_NAME, generatedGuestName);
    }
    return generatedGuestName;
}

PlayerLoadout GameManager::GetLoadout() const {
    // The ability stays UNINITIALIZED as long as the tutorial brings none, whatever the player has
    // selected.
    return {.selectedCharacter = desiredPlayerType,
            .selectedAbility = tutorialManager->BringsAbility() ? desiredAbilityType : AbilityType::UNINITIALIZED,
            .skinId = metagameManager->GetSkinSelectedForCharacter(desiredPlayerType),
            .selectedTombstone = metagameManager->GetEquippedTombstone(
                sharedGameManager->configurationManager->GetMetaID(desiredPlayerType))};
}

PlayerProperties GameManager::DescribePlayer() {
    const auto& configuration = sharedGameManager->configurationManager->Configuration();
    PlayerProperties player;
    const ClientDebugManager& debug = *clientDebugManager;
    // The delta from the debug manager shifts the version that is reported.
    player.gameVersion = debug.gameVersion + debug.debugVersionDelta;
    GetLoadout().ExportToPlayerProperties(player);
    // Version and hash together tell which configuration this client plays by.
    player.configurationVersion = configuration.version();
    player.configurationHash = configuration.hash32();
    player.teamName = teamName;
    player.userID = backendService->GetPlayerID();
    // An empty id is merely logged; the description is completed without it.
    if (player.userID.empty()) {
        Log().Info("GameManager ConnectForPlayer setting userID to empty");
    } else {
        Log().Info("GameManager ConnectForPlayer setting userID to: {0}", player.userID);
    }
    player.chosenName = GetPlayerNameForConnection();
    return player;
}

}  // namespace zandrel
