#pragma once

#include "client/app/ClientManager.h"
#include "core/Routine.h"
#include "protocol/GameVersion.h"
#include "schema/Types.h"

namespace zandrel {

class DebugCommands;
class DeveloperOverlay;
class LocalServerDebugTools;
class RTTDisplay;

/// Counts what comes from the server in each second, and switches what developers see of a match. Everybody has one;
/// only developers have its commands and overlays.
class ClientDebugManager final : public ClientManager {
public:
    ClientDebugManager(GameManager& hub, RTTDisplay& roundTrip);

    /// For runs without a person: what they show is of interest, and they play by themselves.
    bool autoConnectDebug = false;

    /// Runs at once, and then every second for as long as the client lives.
    void StartDebugServerUpdatesRoutine();
    void OnServerUpdate() { ++serverUpdateCountsPerSecond; }
    /// Server updates in the current second, and in the one before.
    int serverUpdateCountsPerSecond = 0;
    int lastServerUpdateCount = 0;
    /// What the server's clock showed when the second began.
    float serverTimePassedInASecond = 0;
    RTTDisplay& rttDisplay;

    /// Asks the server, which obeys administrators. For the state PLAYING in a waiting area, see
    /// `GameManager::SkipWaitingTime`.
    void ChangeGameState(NetworkGameState newGameState, NetworkGameMode newGameMode, int numPlayers) const;

    // --- For developers; nothing happens without their commands and overlays ----------------------------------------

    void SkipSpawnTime() const;
    void SetDesiredGameModeUIText(NetworkGameMode mode) const;
    void PerfToggleFPSCanvas() const;
    void PerfToggleLeaderboardUpdates();
    /// The bodies of the match, as the client knows them.
    void ToggleDebugShapes();
    /// What the bots of a match on this machine want.
    void ToggleServerShapes();
    /// Where players are, by the server and by the client.
    void ToggleDebugPlayerNetworkGraphics();

    DebugCommands* debugCommands = nullptr;
    DeveloperOverlay* overlay = nullptr;
    LocalServerDebugTools* localServerTools = nullptr;

    /// As what the client joins matches.
    int gameVersion = GAME_VERSION;
    int debugVersionDelta = 0;

    bool leaderBoardUpdatesEnabled = true;
    bool showPlayerNames = true;
    /// Every update is written to the log.
    bool debugNetworkUpdates = false;
    /// Pushes travel as commands of their own.
    bool debugSendMultiplePCs = false;

private:
    Routine CountSeconds();
    /// Of the hub: adds it, or takes it away.
    template <class Component, class... Args>
    void ToggleComponent(Args&&... args);

    bool showsServerShapes = false;
};

}  // namespace zandrel
