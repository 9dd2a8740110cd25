#pragma once

#include <cstdint>
#include <deque>
#include <vector>

#include "protocol/ObjectState.h"
#include "protocol/UpdateEvent.h"

namespace zandrel {

class PlayerComponent;
struct MeasureTimeEvent;

/// The server's queues of events to one player, and the acknowledgements of both directions. Reliable events are
/// numbered from 1 and sent again until the player has acknowledged them; unreliable ones are offered once.
class ServerNetworkHandler {
public:
    /// No client counts so many events or commands in the longest match. A number further ahead was damaged on its way;
    /// if it were believed, all later ones would look old.
    static bool IsTooFarAhead(std::uint32_t number, std::uint32_t lastTaken) {
        constexpr std::uint32_t MOST_IN_A_MATCH = 100'000;
        return number > lastTaken && number - lastTaken > MOST_IN_A_MATCH;
    }
    static bool IsNew(std::uint32_t number, std::uint32_t lastTaken) {
        return number > lastTaken && !IsTooFarAhead(number, lastTaken);
    }

    explicit ServerNetworkHandler(PlayerComponent& owner) : playerComponent(owner) {}

    /// Gives the number by which the client will confirm the event; 0 for bots, which take none.
    std::uint32_t AddServerToClientUpdateEventToUnacknowledgedList(const UpdateEvent& event);
    void AddServerToClientUnreliableEvent(const UpdateEvent& event);
    /// Sends the client's own probe back, unless it has not yet confirmed the last one.
    void AnswerProbe(const MeasureTimeEvent& probe);
    /// An index that no event has had yet is ignored.
    void AcknowledgeServerToClientUpdateEventsUpToIndex(std::uint32_t index);
    void RemoveReliableEvent(std::size_t position);
    void ClearUnreliableUpdateEventList() { unreliableEvents.clear(); }

    void ChangeGameStateAndMode(const UpdateEvent& changeEvent);
    /// While this holds the player's movement and abilities belong to the old state and are ignored.
    bool IsAwaitingStateModeChangeAcknowledge() const {
        return lastAcknowledgedServerToClientIndex < lastServerToClientStateModeChangeIndex;
    }

    void ResetState();
    void OnContinuePlay(bool newCharacterObject);
    /// True for an update that the client built before it saw its new character: its events carry old numbers.
    bool IsFromBeforeContinuedPlay(std::uint32_t ackServerToClientEventIndex) const {
        return ackServerToClientEventIndex > 0 && ackServerToClientEventIndex < continuedPlayEventIndex;
    }

    void AddUnsentObjectStateIDs(const std::vector<ObjectState>& states) {
        for (const ObjectState& state : states)
            prioritizedUnsentObjectStateIDs.push_back(state.serverID);
    }

    const std::deque<UpdateEvent>& GetUnacknowledgedServerToClientUpdateEventList() const { return reliableEvents; }
    const std::vector<UpdateEvent>& GetUnreliableUpdateEventList() const { return unreliableEvents; }

    std::uint32_t lastAcknowledgedServerToClientIndex = 0;
    std::uint32_t lastAcknowledgedClientToServerIndex = 0;
    /// Objects whose states found no room in the last update; they go first in the next.
    std::vector<std::uint16_t> prioritizedUnsentObjectStateIDs;

private:
    PlayerComponent& playerComponent;
    std::deque<UpdateEvent> reliableEvents;
    std::vector<UpdateEvent> unreliableEvents;
    std::uint32_t serverToClientEventCounter = 0;
    std::uint32_t lastServerToClientStateModeChangeIndex = 0;
    std::uint32_t continuedPlayEventIndex = 0;
    std::uint32_t probeAnswerIndex = 0;
};

}  // namespace zandrel
