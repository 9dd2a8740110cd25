// The match of the run that plays itself.

#include "accounts/DrovanBackendService.h"
#include "client/app/GameManager.h"
#include "client/connection/ServerNetworkHandler.h"
#include "client/developer/ClientDebugManager.h"
#include "client/developer/PrimaryGameFunctionalityTest.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/player/PlayerHandler.h"
#include "client/startup/ClientConfigManager.h"
#include "client/ui/DialogManager.h"
#include "client/ui/UIManager.h"
#include "core/Names.h"
#include "engine/scene/Scene.h"
#include "protocol/events/ChatEvent.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

// The loops below look at the game at this pace, so a change of state is noticed up to about two
// seconds late.
constexpr double BETWEEN_LOOKS = 2;  // seconds

}  // namespace

/// Each stage of a defense is one of its own.
std::vector<ModeInformation> PrimaryGameFunctionalityTest::OfferedModes() const {
    std::vector<ModeInformation> modes;
    for (const ModeInformation& mode : Hub().lobbyUIManager->OfferedModes()) {
        if (mode.roomMode != NetworkRoomMode::DEFENSE) {
            modes.push_back(mode);
            continue;
        }
        // A defense is replaced by one entry per configured stage: one other mode and a defense of
        // three stages give 1 + 3 = 4 entries. Without stages it adds none.
        for (const std::string& stage : Hub().configManager->gameConfig.defenseStages)
            modes.push_back({mode.roomMode, mode.teamSize, stage});
    }
    return modes;
}

Routine PrimaryGameFunctionalityTest::GameplayTest(int number) {
    Report("PrimaryGameFunctionalityTest play button");
    co_await Do(LoadMainScene());
    co_await Do(FindLobby());
    if (secondsOfWandering > 0) {
        co_await Do(player.Wander(secondsOfWandering));
        co_await Do(GoHome());
    }
    const std::vector<ModeInformation> modes = OfferedModes();
    // The number wraps around the list: with 4 modes, number 5 takes index 1.
    const ModeInformation mode = modes.at(static_cast<std::size_t>(number) % modes.size());
    Hub().lobbyUIManager->SetDesiredMode(mode);
    Hub().clientDebugManager->autoConnectDebug = true;
    co_await Do(JoinMatch());
    Report("PrimaryGameFunctionalityTest match started, gameState {0}", NameOf(Hub().gameState));
    const std::string map = Hub().GetMapID();
    // Fight has no end of its own, so it runs beside PlayMatch instead of being awaited.
    RoutineHandle hands = scene.Start(player.Fight());
    co_await Do(PlayMatch());
    // Stopping the routine leaves its keys and the mouse button pressed. Rest lets them go.
    hands.Stop();
    player.Rest();
    co_await Do(LeaveMatch());
    MatchPlayed.Raise(mode.ToText(), map);
}

Routine PrimaryGameFunctionalityTest::JoinMatch() {
    constexpr int MOST_RETRIES = 5;
    Press("Lobby/Play");
    int retries = 0;
    while (!IsPlaying(Hub().gameState)) {
        co_await Seconds(BETWEEN_LOOKS);
        // Without a dialog the attempt counts as still under way. Any dialog, whatever it says, is
        // taken for a failed connection.
        if (!Hub().dialogManager->IsDialogShowing()) continue;
        Report("PrimaryGameFunctionalityTest connection error, gameState {0}", NameOf(Hub().gameState));
        co_await Do(CloseDialogs());
        if (Hub().backendService->IsAuthenticatedWithRegisteredAccount()) Hub().backendService->LogOut();
        // The fifth dialog ends the run: the first press and retries 1 to 4 make five attempts.
        if (++retries >= MOST_RETRIES) co_await Fail("Failed to join match after 5 retries");
        co_await Seconds(30);
        Report("PrimaryGameFunctionalityTest retry attempt {0}", retries);
        Press("Lobby/Play");
    }
}

Routine PrimaryGameFunctionalityTest::PlayMatch() {
    constexpr double LOSES_AFTER = 15;
    constexpr double LEAVES_AFTER = 60;
    constexpr double LONGEST_MATCH = 1800;
    const double start = scene.time.now;
    // Play is over once the client is in the lobby, or once the ending or death screen shows.
    // While the shared game is still waiting, those two screens do not count and the loop goes on.
    const auto runs = [this] {
        const GameState state = Hub().gameState;
        const bool isOver = state == GameState::ENDING_SCREEN || Hub().uiManager->uiState == UIState::DEATH;
        return state != GameState::LOBBY && (!isOver || Hub().sharedGameManager->IsWaitingGame());
    };
    while (runs()) {
        const double played = scene.time.now - start;
        // With a look every two seconds, a short match is being lost from about 16 s on and is
        // left at about 62 s if it still runs. A full one is left only after 1800 s. Either
        // request is repeated at each look until runs() turns false.
        if (played > (playsToTheEnd ? LONGEST_MATCH : LEAVES_AFTER)) {
            Report("PrimaryGameFunctionalityTest exiting match after {0}s", static_cast<int>(played));
            Hub().LeaveGame();
        } else if (played > LOSES_AFTER && !playsToTheEnd) {
            Report("PrimaryGameFunctionalityTest losing match after 15s");
            LoseGame();
        }
        co_await Seconds(BETWEEN_LOOKS);
    }
}

/// By the buttons of the last screens, and without them where there are none.
Routine PrimaryGameFunctionalityTest::LeaveMatch() {
    constexpr double LONGEST = 900;  // others may still fight
    const double latest = scene.time.now + LONGEST;
    // The coin is tossed only for full matches, and the press has to succeed too. Without a button
    // to watch, the routine heads for the lobby.
    const bool watches = playsToTheEnd && chance.Chance(0.5F) && Press("RoundEnd/Watch");
    while (Hub().gameState != GameState::LOBBY) {
        co_await Seconds(BETWEEN_LOOKS);
        const bool hasEnded = Hub().gameState == GameState::ENDING_SCREEN;
        // A watcher stays until the ending screen; others press at each look. Only the game state
        // ends the loop, so a press that finds no button is simply tried again.
        if (hasEnded || !watches) Press("Generic/Lobby");
        if (scene.time.now > latest) co_await Fail("The match is over, but there is no way back to the lobby");
    }
    Report("PrimaryGameFunctionalityTest match over, gameState {0}", NameOf(Hub().gameState));
    co_await Seconds(BETWEEN_LOOKS);
}

/// What only a developer may say: the server takes it for a command.
void PrimaryGameFunctionalityTest::LoseGame() {
    const PlayerHandler* own = Hub().localPlayer;
    // Without a player nothing is sent, and PlayMatch tries again at its next look.
    if (!own) return;
    own->serverNetworkHandler->AddClientToServerUpdateEventToUnacknowledgedList(
        ChatEvent{.serverObjectID = static_cast<std::uint16_t>(own->ServerObjectID()),
                  .fixedChatMessage = ChatType::NICELY_DONE,
                  .freeChatMessage = "/LoseGame"});
}

}  // namespace zandrel
