/*
 * Fills the console's table with the commands of ten areas, one method for each, and sends
 * commands to the server as chat messages. The table is used during construction only, while the
 * hub is kept for the commands.
 */
#include "client/developer/DebugCommands.h"

#include "client/app/GameManager.h"
#include "client/connection/ServerNetworkHandler.h"
#include "client/player/PlayerHandler.h"
#include "protocol/events/ChatEvent.h"

namespace zandrel {

// A name that two areas share makes CommandTable throw here, while the client is being put
// together.
DebugCommands::DebugCommands(GameManager& hub, CommandTable& commands) : gameManager(hub) {
    AddMatchCommands(commands);
    AddConfigurationCommands(commands);
    AddTuningCommands(commands);
    AddPerformanceCommands(commands);
    AddDisplayCommands(commands);
    AddEffectCommands(commands);
    AddLobbyCommands(commands);
    AddUnlockCommands(commands);
    AddBackendCommands(commands);
    AddDiagnosticCommands(commands);
}

void DebugCommands::SendAdminChatEvent(const std::string& messageToSend) const {
    const PlayerHandler* player = gameManager.localPlayer;
    // Before there is a local player the message is dropped without a word.
    if (!player) return;
    player->serverNetworkHandler->AddClientToServerUpdateEventToUnacknowledgedList(
        ChatEvent{.serverObjectID = static_cast<std::uint16_t>(player->ServerObjectID()),
                  .fixedChatMessage = ChatType::NICELY_DONE,
                  .freeChatMessage = messageToSend});
}

}  // namespace zandrel
