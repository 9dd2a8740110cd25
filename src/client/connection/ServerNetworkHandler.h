#pragma once

#include <cstdint>
#include <vector>

#include "client/app/ClientManager.h"
#include "engine/scene/Vector2.h"
#include "protocol/ClientUpdate.h"

namespace zandrel {

class PlayerHandler;

namespace client {

/// What one player has to tell the server: every event goes out again and again until the server has confirmed it. The
/// server's class of the same name does the opposite.
class ServerNetworkHandler final : public ClientManagerBehaviour {
public:
    void ResetState();

    /// Gives a copy the next number. What could never fit into an update is dropped, and logged as an error.
    void AddClientToServerUpdateEventToUnacknowledgedList(const UpdateEvent& event);
    void AcknowledgeClientToServerUpdateEventsUpToIndex(std::uint32_t index);

    /// The server has repeated an event that was confirmed long ago, so the word of it was lost. Unless it comes again,
    /// nothing new fits beside all that the server repeats.
    void ConfirmAgain() { lastSentServerToClientIndex = 0; }

    /// None when there is nothing new to tell. Valid until the next call.
    const std::vector<std::uint8_t>* BuildClientUpdate();

    /// The last of the server's events that this player has applied.
    std::uint32_t lastAcknowledgedServerToClientIndex = 0;
    std::uint32_t lastAcknowledgedClientToServerIndex = 0;

    void OnCreated() override;

private:
    static constexpr std::uint32_t FIRST_INDEX = 1000;

    void ReportScreenSize();

    std::vector<UpdateEvent> unacknowledgedClientToServerUpdateEvents;  // by rising numbers
    std::uint32_t clientToServerEventCounter = FIRST_INDEX;
    std::uint32_t lastSentServerToClientIndex = 0;
    ClientUpdate update;  // these two keep their memory
    std::vector<std::uint8_t> bytes;
    PlayerHandler* playerHandler = nullptr;
    Vector2 reportedScreenSize;
};

}  // namespace client
}  // namespace zandrel
