#pragma once

#include <cstdint>
#include <string>

#include "simulation/runtime/ServerManager.h"

namespace zandrel {

class PlayerComponent;

/// The commands that an administrator types into the chat. Whoever calls has checked the right to do so.
class ServerAdminCommandManager : public ServerManager {
public:
    using ServerManager::ServerManager;

    /// The text without its "/".
    void ProcessAdminCommand(int actorNumber, const std::string& message);

private:
    void CommandSkipSpawnTime();
    void CommandSkipGameTime();
    void CommandWinGame(PlayerComponent& player);
    void CommandLoseGame(PlayerComponent& player);
    void CommandSetBots(int numBots);
    void Kill(PlayerComponent& player, const PlayerComponent& killer);
    /// The goals of the team, or those of all others.
    void DestroyGoals(std::uint16_t teamID, bool ofThatTeam);
};

}  // namespace zandrel
