/*
 * Measures round trips to peers by sending numbered probes and matching the answers to them by
 * index. OneSecondUpdate makes each peer's record drop old events, work out its figures and then
 * send the next probe. ReceiveEvent merely stores an answer, so it shows in the figures from the
 * next send on. Nothing is sent until a server id of 0 or more is set.
 */
#include "rules/match/SharedMeasureTimeManager.h"

#include <algorithm>
#include <limits>

#include "core/LoggerBase.h"
#include "protocol/UpdateEvent.h"
#include "rules/match/IGameManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

constexpr float SECONDS_REMEMBERED = 11;
constexpr float SECONDS_UNTIL_DROPPED = 1;

}  // namespace

void MeasureTimeData::SendEvent(std::uint16_t senderID) {
    ClearOldEvents();
    CalculateTimeStatistics();
    MeasureTimeEvent probe;
    probe.time = sharedGameManager->platformGameManager.GetLocalTime();
    probe.index = index++;
    probe.senderObjectID = senderID;
    sentEvents.push_back(probe);
    sharedGameManager->platformGameManager.SendMeasureTimeEvent(probe, peer);
}

void MeasureTimeData::ReceiveEvent(const MeasureTimeEvent& answer) {
    // Probes already cleared for their age are no longer found, so a very late answer is refused
    // here as well.
    const bool wasSent = std::any_of(sentEvents.begin(), sentEvents.end(),
                                     [&](const MeasureTimeEvent& sent) { return sent.index == answer.index; });
    if (!wasSent) {
        sharedGameManager->Log().Warn("SharedMeasureTimeManager received response for unsent MTE");
        return;
    }
    // Only the first answer counts; a peer must not fill the memory with others.
    if (returnedEvents.size() > sentEvents.size()) return;
    returnedEvents.push_back(answer);
    // Replaces the time in the answer, so both ends of the round trip are read from the local
    // clock and the peer's clock plays no part.
    returnedEvents.back().time = sharedGameManager->platformGameManager.GetLocalTime();
}

void MeasureTimeData::ClearOldEvents() {
    const float cutoff = sharedGameManager->platformGameManager.GetLocalTime() - SECONDS_REMEMBERED;
    const auto isOld = [&](const MeasureTimeEvent& event) { return event.time < cutoff; };
    std::erase_if(sentEvents, isOld);
    // An answer goes by its time of arrival and may outlast its probe. The statistics walk through
    // the probes, so such an answer is not counted.
    std::erase_if(returnedEvents, isOld);
}

void MeasureTimeData::CalculateTimeStatistics() {
    const float now = sharedGameManager->platformGameManager.GetLocalTime();
    // Stays at the largest float as long as no usable answer has come in.
    min = std::numeric_limits<float>::max();
    max = 0;
    droppedMessageCount = 0;
    float sum = 0;
    int count = 0;
    float sumOfQuick = 0;
    int numQuick = 0;
    int numEarly = 0;
    for (const MeasureTimeEvent& sent : sentEvents) {
        const auto answer = std::find_if(returnedEvents.begin(), returnedEvents.end(),
                                         [&](const MeasureTimeEvent& event) { return event.index == sent.index; });
        if (answer == returnedEvents.end()) {
            // A probe that has waited a second or less counts neither as answered nor as dropped.
            // An answer that comes later takes it out of the dropped ones at the next calculation.
            if (now - sent.time > SECONDS_UNTIL_DROPPED) ++droppedMessageCount;
            continue;
        }
        ++count;
        const float roundTrip = answer->time - sent.time;
        // A negative trip adds nothing to the sum but stays in the count: beside a single trip of
        // 0.2 the average is 0.2 / 2 = 0.1.
        if (roundTrip < 0) {
            ++numEarly;
            sharedGameManager->Log().Error(
                "SharedMeasureTimeManager negative time difference:  serverObjectIDToMeasure: {0} sentMTE{1} "
                "returnedMTE: {2}",
                peer, UpdateEvent(sent).ToString(), UpdateEvent(*answer).ToString());
            continue;
        }
        min = std::min(min, roundTrip);
        max = std::max(max, roundTrip);
        sum += roundTrip;
        if (roundTrip > SECONDS_UNTIL_DROPPED) continue;
        sumOfQuick += roundTrip;
        ++numQuick;
    }
    // What has waited out a cut says nothing of the line, unless all takes as long.
    if (numQuick > 0) {
        // Trips of 0.1, 0.3 and 2.0 give an average of 0.2, while min and max still cover all
        // three. With 2.0 alone the average is 2.0.
        sum = sumOfQuick;
        count = numQuick + numEarly;
    }
    average = count > 0 ? sum / static_cast<float>(count) : 0;
}

void SharedMeasureTimeManager::ResetState() {
    serverObjectID = -1;
    perServerIDTimeData.Clear();
}

void SharedMeasureTimeManager::AddServerObjectIDToMeasure(std::uint16_t peer) {
    // Adding a known peer again starts its record afresh, with index 0 and no events.
    perServerIDTimeData.Erase(peer);
    perServerIDTimeData.Set(peer, MeasureTimeData(sharedGameManager, peer));
}

void SharedMeasureTimeManager::RemoveServerObjectIDToMeasure(std::uint16_t peer) {
    perServerIDTimeData.Erase(peer);
}

void SharedMeasureTimeManager::ReceiveEvent(std::uint16_t peer, const MeasureTimeEvent& event) {
    if (MeasureTimeData* data = perServerIDTimeData.Find(peer)) data->ReceiveEvent(event);
}

float SharedMeasureTimeManager::GetAverageTimeForID(std::uint16_t peer) const {
    const MeasureTimeData* data = perServerIDTimeData.Find(peer);
    return data ? data->average : 0;
}

void SharedMeasureTimeManager::OneSecondUpdate() {
    // Tested before the cast below, which would turn -1 into 65535.
    if (serverObjectID < 0) return;
    for (auto& [peer, data] : perServerIDTimeData)
        data.SendEvent(static_cast<std::uint16_t>(serverObjectID));
}

}  // namespace zandrel
