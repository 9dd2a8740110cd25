/*
 * Keeps the outgoing event queues of one player and the counters that tie them to the client's
 * acknowledgements. A reliable event takes the next number and waits until an acknowledgement
 * reaches it, or until it is removed or the state is reset. State changes and continued play
 * remember a counter value, against which later acknowledgements are compared.
 */
#include "simulation/replication/ServerNetworkHandler.h"

#include <algorithm>

#include "protocol/events/MeasureTimeEvent.h"
#include "simulation/players/PlayerComponent.h"

namespace zandrel {

std::uint32_t ServerNetworkHandler::AddServerToClientUpdateEventToUnacknowledgedList(const UpdateEvent& event) {
    if (!playerComponent.HasListener()) return 0;
    reliableEvents.push_back(event);
    // Counting up before assigning makes the first number 1, which leaves 0 free to mean no
    // number.
    return reliableEvents.back().eventID = ++serverToClientEventCounter;
}

void ServerNetworkHandler::AddServerToClientUnreliableEvent(const UpdateEvent& event) {
    if (!playerComponent.HasListener()) return;
    unreliableEvents.push_back(event);
    unreliableEvents.back().eventID = 0;
}

void ServerNetworkHandler::AnswerProbe(const MeasureTimeEvent& probe) {
    // The front is the oldest unconfirmed event. With the last answer at 7 and a queue of 5 to 9,
    // the new probe is dropped; once 7 is confirmed the front is 8 and a probe is answered again.
    if (!reliableEvents.empty() && reliableEvents.front().eventID <= probeAnswerIndex) return;
    probeAnswerIndex = AddServerToClientUpdateEventToUnacknowledgedList(probe);
}

// Packets overtake each other: an older one tells nothing new.
void ServerNetworkHandler::AcknowledgeServerToClientUpdateEventsUpToIndex(std::uint32_t index) {
    if (index > serverToClientEventCounter) return;
    while (!reliableEvents.empty() && reliableEvents.front().eventID <= index)
        reliableEvents.pop_front();
    lastAcknowledgedServerToClientIndex = std::max(lastAcknowledgedServerToClientIndex, index);
}

void ServerNetworkHandler::RemoveReliableEvent(std::size_t position) {
    reliableEvents.erase(reliableEvents.begin() + static_cast<std::ptrdiff_t>(position));
}

void ServerNetworkHandler::ChangeGameStateAndMode(const UpdateEvent& changeEvent) {
    // Stays below the number of the change event, so that the wait lasts until the change itself
    // is confirmed: with 12 newest in the queue, the change gets 13.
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
    probeAnswerIndex = 0;
}

// The client numbers its events anew for its new character, which it learns of by the newest event queued here.
void ServerNetworkHandler::OnContinuePlay(bool newCharacterObject) {
    if (!newCharacterObject) return;
    lastAcknowledgedClientToServerIndex = 0;
    prioritizedUnsentObjectStateIDs.clear();
    continuedPlayEventIndex = serverToClientEventCounter;
}

}  // namespace zandrel
