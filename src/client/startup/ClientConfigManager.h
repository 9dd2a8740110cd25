#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

#include "accounts/DrovanGameConfig.h"
#include "client/app/ClientManager.h"
#include "client/arena/TerrainSkin.h"
#include "client/startup/HolidayManager.h"
#include "core/Signal.h"

namespace zandrel {

/// Compares the rules that this client has with those of the backend, and keeps what the backend sets for everybody.
/// What comes during a match waits for the lobby.
class ClientConfigManager final : public ClientManager {
public:
    static constexpr double RETRIEVAL_INTERVAL = 30;  // seconds

    explicit ClientConfigManager(GameManager& hub);

    /// For who is signed in, and not more often than in that interval.
    void GetConfigDataIfNecessary();
    /// The backend has said, and this client can play by, its rules.
    bool HasConfiguration() const { return hasConfiguration; }
    bool RequiresGameUpdate(int requiredGameVersion) const;

    DrovanGameConfig gameConfig;
    HolidayManager holidayManager;
    /// For the arenas of a season; none: each has its own.
    std::optional<TerrainSkin> WantedTerrainSkin() const;

    // What the player has to know about a server that plays by other rules.
    void ShowUpdateRequired(int requiredGameVersion);
    /// By the version or the hash that a game server asks for.
    void ShowConfigurationVersionRestart(std::uint32_t wanted);

private:
    void SetConfig(const DrovanGameConfig& config, const DataWrapper& reply);
    void FinishStart();
    /// Whether the client begins anew.
    bool TakeResponses(const DataWrapper& reply);
    void ShowRestart(int version, std::uint32_t hash);
    void InLobby(std::function<void()> step);

    bool hasConfiguration = false;
    bool isSilenceTold = false;  // to the player, since the backend has answered last
    double lastRetrieval;
    std::vector<std::function<void()>> waiting;  // for the lobby
    std::vector<Subscription> subscriptions;
};

}  // namespace zandrel
