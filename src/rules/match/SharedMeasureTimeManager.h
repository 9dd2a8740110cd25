#pragma once

#include <cstdint>
#include <vector>

#include "core/OrderedMap.h"
#include "protocol/events/MeasureTimeEvent.h"

namespace zandrel {

class SharedGameManager;

/// The round trips to one peer within the last 11 seconds.
class MeasureTimeData {
public:
    MeasureTimeData(SharedGameManager& shared, std::uint16_t peerID) : sharedGameManager(&shared), peer(peerID) {}

    void SendEvent(std::uint16_t senderID);
    void ReceiveEvent(const MeasureTimeEvent& answer);

    float average = 0;  // seconds; of those within one, if there are any
    float min = 0;
    float max = 0;
    std::uint16_t droppedMessageCount = 0;

private:
    void ClearOldEvents();
    void CalculateTimeStatistics();

    SharedGameManager* sharedGameManager;
    std::uint16_t peer;
    std::uint32_t index = 0;
    std::vector<MeasureTimeEvent> sentEvents;
    std::vector<MeasureTimeEvent> returnedEvents;
};

/// Measures how long a small event takes to a peer and back, once a second.
class SharedMeasureTimeManager {
public:
    explicit SharedMeasureTimeManager(SharedGameManager& shared) : sharedGameManager(shared) {}

    void ResetState();
    /// The own id that probes carry; below 0 no probes are sent.
    void SetServerObjectID(int id) { serverObjectID = id; }
    void AddServerObjectIDToMeasure(std::uint16_t peer);
    void RemoveServerObjectIDToMeasure(std::uint16_t peer);
    void ReceiveEvent(std::uint16_t peer, const MeasureTimeEvent& event);
    /// Seconds; 0 for a peer that has not answered yet.
    float GetAverageTimeForID(std::uint16_t peer) const;
    void OneSecondUpdate();

private:
    SharedGameManager& sharedGameManager;
    OrderedMap<std::uint16_t, MeasureTimeData> perServerIDTimeData;
    int serverObjectID = -1;
};

}  // namespace zandrel
