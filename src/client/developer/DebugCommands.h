#pragma once

#include <string>

namespace zandrel {

class CommandTable;
class GameManager;

/// With what developers change a running client. The commands stand in one file for each area.
class DebugCommands {
public:
    DebugCommands(GameManager& hub, CommandTable& commands);

    /// Commands for the server begin with "/"; it obeys administrators, one command a second.
    void SendAdminChatEvent(const std::string& messageToSend) const;
    void SkipSpawnTime() const { SendAdminChatEvent("/SkipSpawnTime"); }

private:
    void AddMatchCommands(CommandTable& commands);
    void AddConfigurationCommands(CommandTable& commands);
    void AddTuningCommands(CommandTable& commands);
    void AddPerformanceCommands(CommandTable& commands);
    void AddDisplayCommands(CommandTable& commands);
    void AddEffectCommands(CommandTable& commands);
    void AddLobbyCommands(CommandTable& commands);
    void AddUnlockCommands(CommandTable& commands);
    void AddBackendCommands(CommandTable& commands);
    void AddDiagnosticCommands(CommandTable& commands);

    GameManager& gameManager;
};

}  // namespace zandrel
