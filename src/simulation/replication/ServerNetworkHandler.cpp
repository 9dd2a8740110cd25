#include "simulation/replication/ServerNetworkHandler.h"

#include "simulation/players/PlayerComponent.h"

namespace zandrel {

void ServerNetworkHandler::AddServerToClientUpdateEventToUnacknowledgedList(const UpdateEvent& event) {
    if (!playerComponent.HasListener()) return;
    reliableEvents.push_back(event);
    reliableEvents.back().eventID = ++serverToClientEventCounter;
}

void ServerNetworkHandler::AddServerToClientUnreliableEvent(const UpdateEvent& event) {
    if (!playerComponent.HasListener()) return;
    unreliableEvents.push_back(event);
    unreliableEvents.back().eventID = 0;
}

void ServerNetworkHandler::AcknowledgeServerToClientUpdateEventsUpToIndex(std::uint32_t index) {
    if (index > serverToClientEventCounter) return;
    while (!reliableEvents.empty() && reliableEvents.front().eventID <= index)
        reliableEvents.pop_front();
    lastAcknowledgedServerToClientIndex = index;
}

void ServerNetworkHandler::RemoveReliableEvent(std::size_t position) {
    reliableEvents.erase(reliableEvents.begin() + static_cast<std::ptrdiff_t>(position));
}

void ServerNetworkHandler::ChangeGameStateAndMode(const UpdateEvent& changeEvent) {
    lastAcknowledgedServerToClientIndex = reliableEvents.empty() ? 0 : reliableEvents.back().eventID;
    AddServerToClientUpdateEventToUnacknowledgedList(changeEvent);
    lastServerToClientStateModeChangeIndex = serverToClientEventCounter;
}

void ServerNetworkHandler::ResetState() {
    reliableEvents.clear();
    prioritizedUnsentObjectStateIDs.clear();
    lastAcknowledgedServerToClientIndex = 0;
    lastAcknowledgedClientToServerIndex = 0;
    serverToClientEventCounter = 0;
    lastServerToClientStateModeChangeIndex = 0;
    continuedPlayEventIndex = 0;
}

// The client numbers its events anew for its new character, which it learns of by the newest event queued here.
void ServerNetworkHandler::OnContinuePlay(bool newCharacterObject) {
    if (!newCharacterObject) return;
    lastAcknowledgedClientToServerIndex = 0;
    prioritizedUnsentObjectStateIDs.clear();
    continuedPlayEventIndex = serverToClientEventCounter;
}

}  // namespace zandrel
