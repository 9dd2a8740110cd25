/*
 * Holds one player's events in a numbered queue and packs them into updates for the server. An
 * event enters at the back, goes out with the updates that have room for it and leaves the queue
 * when the server confirms its number or a later one. Each update also carries the index of the
 * last server event this player has applied, so confirmations travel both ways in the same
 * packets.
 */
#include "client/connection/ServerNetworkHandler.h"

#include "client/app/GameManager.h"
#include "client/app/ScreenManager.h"
#include "client/connection/GameServerManager.h"
#include "client/developer/ClientDebugManager.h"
#include "client/player/PlayerHandler.h"
#include "core/LoggerBase.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Scene.h"
#include "protocol/ByteBuffer.h"
#include "protocol/ClientUpdate.h"
#include "protocol/GameVersion.h"
#include "protocol/events/SetClientResolutionEvent.h"

namespace zandrel::client {

void ServerNetworkHandler::OnCreated() {
    playerHandler = object.Find<PlayerHandler>();
    ResetState();
}

// The counter is raised before it is given out, so the first event after a reset has the number
// 1001. Clearing the reported size makes the screen be told anew.
void ServerNetworkHandler::ResetState() {
    unacknowledgedClientToServerUpdateEvents.clear();
    lastAcknowledgedClientToServerIndex = 0;
    lastAcknowledgedServerToClientIndex = 0;
    lastSentServerToClientIndex = 0;
    clientToServerEventCounter = FIRST_INDEX;
    reportedScreenSize = {};
}

void ServerNetworkHandler::AddClientToServerUpdateEventToUnacknowledgedList(const UpdateEvent& event) {
    ClientUpdate alone;
    alone.updateEvents.push_back(event);
    // The highest index there is, so that the check does not rest on a small one.
    alone.ackServerToClientEventIndex = ~0U;
    if (alone.CalculateSize(GAME_VERSION) > gameManager.gameServerManager->MaxPacketSize()) {
        Log().Error("ServerNetworkHandler drops an event that fits into no packet: {0}", event.ToString());
        return;
    }
    unacknowledgedClientToServerUpdateEvents.push_back(event);
    // Numbered after the size check, so that a dropped event leaves no gap.
    unacknowledgedClientToServerUpdateEvents.back().eventID = ++clientToServerEventCounter;
}

void ServerNetworkHandler::AcknowledgeClientToServerUpdateEventsUpToIndex(std::uint32_t index) {
    auto& waiting = unacknowledgedClientToServerUpdateEvents;
    // Relies on rising numbers: with 1001 to 1005 waiting, index 1003 leaves 1004 and 1005. If no
    // number is higher, the queue becomes empty.
    const auto firstLater = std::find_if(waiting.begin(), waiting.end(),
                                         [index](const UpdateEvent& event) { return event.eventID > index; });
    waiting.erase(waiting.begin(), firstLater);
    lastAcknowledgedClientToServerIndex = index;
}

// How far the player sees is told by the server, which has to know how large the screen is.
void ServerNetworkHandler::ReportScreenSize() {
    ScreenManager& screen = *gameManager.screenManager;
    const Vector2 size = screen.PlayedArea().Size();
    const bool isTold = size == reportedScreenSize && !screen.GetResolutionMessageRequired();
    if (playerHandler != gameManager.localPlayer || isTold) return;
    reportedScreenSize = size;
    screen.ResetResolutionMessageRequired();
    AddClientToServerUpdateEventToUnacknowledgedList(SetClientResolutionEvent{
        .width = static_cast<std::uint16_t>(size.x), .height = static_cast<std::uint16_t>(size.y)});
}

const std::vector<std::uint8_t>* ServerNetworkHandler::BuildClientUpdate() {
    if (!gameManager.localPlayer) return nullptr;
    ReportScreenSize();
    const auto& waiting = unacknowledgedClientToServerUpdateEvents;
    // While events wait, each call builds an update, which is how they are repeated. With none
    // waiting, a newer index to confirm is reason enough.
    if (waiting.empty() && lastSentServerToClientIndex >= lastAcknowledgedServerToClientIndex) return nullptr;

    update.Reset();
    update.ackServerToClientEventIndex = lastAcknowledgedServerToClientIndex;
    int size = update.CalculateSize(GAME_VERSION);
    const int largest = gameManager.gameServerManager->MaxPacketSize();
    for (const UpdateEvent& event : waiting) {
        // One more byte, should the number of events grow by a digit.
        size += event.CalculateSize(GAME_VERSION);
        // Stops at the first event that does not fit instead of looking for a smaller one, so no
        // number is skipped. With 1024 bytes allowed, a size of 1024 is already too much.
        if (size + 1 > largest) break;
        update.updateEvents.push_back(event);
    }
    // Counts as told once it is built, even if the packet gets lost; ConfirmAgain makes up for
    // that.
    lastSentServerToClientIndex = lastAcknowledgedServerToClientIndex;

    bytes.resize(static_cast<std::size_t>(update.CalculateSize(GAME_VERSION)));
    ByteBuffer buffer = ByteBuffer::Wrap(bytes);
    update.WriteTo(buffer, GAME_VERSION);
    if (gameManager.clientDebugManager->debugNetworkUpdates && playerHandler == gameManager.localPlayer) {
        Log().Info("BuildClientUpdate for id: {0} {1} serialized Length: {2}", playerHandler->ServerObjectID(),
                   update.ToString(), bytes.size());
    }
    return &bytes;
}

}  // namespace zandrel::client
