// What is played, where, and how it goes on.

#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/connection/GameServerManager.h"
#include "client/connection/LocalServerDebugTools.h"
#include "client/connection/LocalServerManager.h"
#include "client/developer/ClientDebugManager.h"
#include "client/developer/CommandTable.h"
#include "client/developer/DebugCommands.h"
#include "client/developer/KeptMap.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/lobby/SingleMatches.h"
#include "client/tutorial/TutorialManager.h"
#include "core/Format.h"
#include "core/LoggerBase.h"
#include "engine/scene/SceneObject.h"
#include "hosting/HostedMatch.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

/// Each match begins there, with what the player has chosen for the next one.
void GoHome(GameManager& hub) {
    // The lobby has nothing to leave. With the check in here, the commands below can call this
    // from wherever the player is.
    if (hub.gameState != GameState::LOBBY) hub.LeaveGame();
}

}  // namespace

// Fills the table at once, but the actions run much later. They therefore read the state, the team
// size and the like from the manager when they are called, and the manager and this object must
// outlive the table.
void DebugCommands::AddMatchCommands(CommandTable& commands) {
    GameManager& hub = gameManager;
    // Bound once for all the actions below, so the local server must already exist here and must
    // not be replaced while the table is in use.
    LocalServerManager& server = *hub.localServerManager;

    // A match on this machine
    commands.Add("EndLocalServerGame", {}, "Ends the match on this machine.", [&server] { server.EndGame(); });
    commands.Add("TestPlayerSpawn", {}, "Does nothing.", [] {});
    commands.Add("KillEveryoneElse", {}, "On this machine: you alone stay alive.",
                 [&server] { server.KillEveryoneElse(); });
    commands.Add("KillSelf", {}, "On this machine: you are out.", [&server] { server.KillSelf(); });
    commands.Add("FollowNextAIPlayer", {}, "On this machine: dies, and watches the next bot that is alive.",
                 [&hub, &server] {
                     // Cleared before the server moves on, so that nothing gathered for the bot
                     // watched so far stays beside the next one.
                     hub.clientDebugManager->localServerTools->ClearAIDebugInformation();
                     server.FollowNextAIPlayer(true, true);
                 });
    commands.Add("ShowLastPlayerSpawnValues", {},
                 "Writes how dangerous each cell was when a place to start was sought.",
                 [&hub] { hub.clientDebugManager->localServerTools->ShowLastPlayerSpawnValues(); });

    // Needs no check of its own: KeepMap warns and writes nothing when the match is not on this
    // machine or there is no profile folder.
    commands.Add("SaveCastleTemplate", {}, "On this machine: keeps the map as it stands now.",
                 [&hub] { KeepMap(hub); });
    // GoHome is not needed here, since PlayKeptMap leaves a running match itself, and does so only
    // once the map has been loaded.
    commands.Add("LoadCastleTemplate", {}, "Practice on the map that was kept.", [&hub] { PlayKeptMap(hub); });

    commands.Add("DebugPrintServerObjectID", {"serverObjectID"}, "Which bodies the server has for that object.",
                 [&server](int id) { server.Match().PrintBodiesOf(id); });

    // Any match
    commands.Add("LeaveGame", {}, "Back to the lobby.", [&hub] { hub.LeaveGame(); });
    commands.Add("TestDeathState", {}, "The screen of who is out.", [&hub] {
        // Read inside the action, so that the mode and the state are those of the moment. Both are
        // passed on as they are; only the client's own state becomes DEATH, and this kills nobody.
        const SharedGameManager& shared = *hub.sharedGameManager;
        hub.ChangeClientGameState(GameState::DEATH, shared.currentGameMode, shared.currentGameState);
    });
    commands.Add("SkipWaitingTime", {}, "The match begins now.", [&hub] { hub.SkipWaitingTime(); });
    commands.Add("ChangeGameState", {"newGameState", "newGameMode", "numPlayers"}, "Sends the match elsewhere.",
                 [&hub](NetworkGameState state, NetworkGameMode mode, int numPlayers) {
                     hub.clientDebugManager->ChangeGameState(state, mode, numPlayers);
                 });
    // Fixes the state to PLAYING and leaves the mode and the number open. The actions below
    // capture it by copy, because it is local to this method and a reference to it would dangle
    // once the method returns.
    const auto play = [&hub](NetworkGameMode mode, int numPlayers) {
        hub.clientDebugManager->ChangeGameState(NetworkGameState::PLAYING, mode, numPlayers);
    };
    // A room of another mode begins its own match instead.
    commands.Add("PlayRoyale", {"numPlayers"}, "A battle royale begins now, or what else the room is for.",
                 [play](int numPlayers) { play(NetworkGameMode::ROYALE_MODE, numPlayers); });
    // Passes 0 as the number, which asks for no particular size.
    commands.Add("QuickPlayDefault", {}, "The same, of the usual size.",
                 [play] { play(NetworkGameMode::ROYALE_MODE, 0); });
    commands.Add("PlayRoundGoldStealing", {"numPlayers"}, "The same with a round of stealing gold.",
                 [play](int numPlayers) { play(NetworkGameMode::ROUND_GOLD_STEALING, numPlayers); });

    // A bad line, in matches with others
    GameServerManager& line = *hub.gameServerManager;
    // Each direction has its own setting, so that losses on the way to the client can be tried
    // apart from losses on the way to the server.
    commands.Add("SetBlockServerUpdateChance", {"chance"}, "Such a share of the server's updates is lost, from 0 to 1.",
                 [&line](float chance) { line.SetBlockServerUpdateChance(chance); });
    commands.Add("SetBlockClientUpdateChance", {"chance"}, "The same for the client's.",
                 [&line](float chance) { line.SetBlockClientUpdateChance(chance); });
    commands.Add("ToggleBlockServerUpdateChance", {}, "All of the server's updates are lost, or none.",
                 [&line] { line.ToggleBlockServerUpdateChance(); });
    commands.Add("ToggleBlockClientUpdateChance", {}, "The same for the client's.",
                 [&line] { line.ToggleBlockClientUpdateChance(); });

    // The next match
    commands.Add("TrainingMatch", {}, "Practice of the chosen mode.", [&hub] {
        // The match must be left first: the start below counts on being in the lobby. The same
        // order holds for the two commands that follow.
        GoHome(hub);
        hub.TrainingMatch();
    });
    // The action has to accept an int to fit the one parameter in the list, but leaves it without
    // a name, as the match takes no number.
    commands.Add("HoldTheGoldMatch", {"numPlayers"}, "A match for the gold. The number has no effect.", [&hub](int) {
        GoHome(hub);
        hub.singleMatches->HoldTheGoldMatch();
    });
    commands.Add("RvBMatch", {}, "A match of two sides.", [&hub] {
        GoHome(hub);
        hub.singleMatches->RvBMatch();
    });
    // FollowMode wants the mode, the team size and the stage together, so the two that stay are
    // read back from the manager. With a team size of 2, choosing another mode passes on that
    // mode, the 2 and the same stage.
    commands.Add("SetDesiredRoomMode", {"roomMode"}, "What is played next.", [&hub](NetworkRoomMode mode) {
        hub.lobbyUIManager->FollowMode({mode, hub.teamSize, hub.desiredStageId});
    });
    // The counterpart: here the size is new, while the mode and the stage are handed back
    // unchanged.
    commands.Add("SetTeamSize", {"newValue"}, "How many play together next.", [&hub](int size) {
        hub.lobbyUIManager->FollowMode({hub.desiredRoomMode, size, hub.desiredStageId});
    });
    commands.Add("SetDesiredGameModeUIText", {"networkGameMode"}, "What the overlay of F10 calls the mode.",
                 [&hub](NetworkGameMode mode) { hub.clientDebugManager->SetDesiredGameModeUIText(mode); });
    // Coming back from offline leads to AUTO, whatever was set before. If SetServer had chosen
    // another server, toggling twice does not bring that one back.
    commands.Add("OfflineModeToggle", {}, "Matches on this machine, or with others.", [&hub] {
        hub.gameServerManager->SetServer(hub.offlineMode ? GameServerName::AUTO : GameServerName::OFFLINE);
    });
    commands.Add("SetServer", {"server"}, "Who decides where matches are played.",
                 [&hub](GameServerName server) { hub.gameServerManager->SetServer(server); });
    commands.Add("SetRegion", {"region", "setPreference"},
                 "Where the next matches are played, for good or in this run.",
                 [&hub](const std::string& region, bool setPreference) {
                     hub.gameServerManager->SetRegion(region, setPreference);
                 });
    // Only stores the number; a match that is already running is not touched from here.
    commands.Add("SetNumberOfflineDummyPlayers", {"numPlayers"}, "Who stands around in matches on this machine.",
                 [&hub](int numPlayers) { hub.numOfflineModeDummyPlayers = numPlayers; });
    commands.Add("PlayTutorial", {"tutorialID"}, "Begins that tutorial.",
                 [&hub](TutorialID tutorial) { hub.tutorialManager->PlayTutorial(tutorial); });

    // What the server does for administrators
    for (const char* name : {"SkipGameTime", "DamageCrystals", "SkipSpawnTime", "WinGame", "LoseGame"})
        commands.Add(name, {}, "Asks the server for it.", [this, name] { SendAdminChatEvent(Format("/{0}", name)); });
    // The commands of the loop above send just their name behind a slash, such as "/WinGame". This
    // one adds its number, so 5 becomes "/SetBots 5".
    commands.Add("SetBots", {"numBots"}, "Asks the server for so many bots.",
                 [this](int numBots) { SendAdminChatEvent(Format("/SetBots {0}", numBots)); });
    // No slash is put in front, so the text must bring its own if the server is to take it for a
    // command like those above.
    commands.Add("SendAdminChatEvent", {"messageToSend"}, "Sends the text to the server as it stands.",
                 [this](const std::string& text) { SendAdminChatEvent(text); });
}

}  // namespace zandrel
