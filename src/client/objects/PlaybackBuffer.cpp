#include "client/objects/PlaybackBuffer.h"

#include <algorithm>
#include <span>

namespace zandrel {

void PlaybackBuffer::Clear() {
    timeStampedUpdates.clear();
    playbackBufferTime = 0;
}

void PlaybackBuffer::Add(const ObjectState& state) {
    // The time of who is dead or chooses where to start stands still. That pause is no lag of the line.
    constexpr float LONGEST_GAP = 2;
    if (Newest() && state.simulationTime - Newest()->simulationTime > LONGEST_GAP) Clear();
    if (timeStampedUpdates.size() == UPDATES_TO_KEEP) timeStampedUpdates.erase(timeStampedUpdates.begin());
    timeStampedUpdates.push_back({state});
}

void PlaybackBuffer::MoveAllToNewest() {
    for (Update& update : timeStampedUpdates) {
        update.state.xPosition = Newest()->xPosition;
        update.state.yPosition = Newest()->yPosition;
    }
}

/// The longest of late.
float PlaybackBuffer::RequiredBufferTime() const {
    constexpr std::size_t WINDOW_SIZE = 30;
    const auto window = std::span(timeStampedUpdates).last(std::min(timeStampedUpdates.size(), WINDOW_SIZE));
    return std::ranges::max(window, {}, &Update::requiredBufferTime).requiredBufferTime;
}

// The delay only ever changes a little at a time, so that the object goes a little slower or faster instead of jumping.
void PlaybackBuffer::AdaptDelay(float serverTime, float frameSeconds) {
    constexpr float MARGIN = 0.01F;
    constexpr float LONGEST_DELAY = 0.75F;
    constexpr float SLOWEST = 0.2F;   // so much slower than it went
    constexpr float CATCHING_UP = 2;  // faster by this, for each second that it is too late

    // What came during a long frame is heard after it, and was not late.
    constexpr float USUAL_FRAME = 0.1F;
    const float unheard = std::max(0.F, frameSeconds - USUAL_FRAME);
    const float lag = serverTime - Newest()->simulationTime - unheard;
    float& longestLag = timeStampedUpdates.back().requiredBufferTime;
    longestLag = std::max(longestLag, lag);
    const float excess = playbackBufferTime - std::min(RequiredBufferTime() + MARGIN, LONGEST_DELAY);
    playbackBufferTime -= std::clamp(excess * CATCHING_UP, -SLOWEST, 1.F) * frameSeconds;
    // Past the newest state nobody knows more: there the object waits.
    playbackBufferTime = std::max(playbackBufferTime, lag);
}

std::optional<Vector2> PlaybackBuffer::Play(float serverTime, float frameSeconds) {
    if (timeStampedUpdates.empty()) return std::nullopt;
    if (timeStampedUpdates.size() == 1) {
        playbackBufferTime = std::max(0.F, serverTime - Newest()->simulationTime);
        return std::nullopt;
    }
    AdaptDelay(serverTime, frameSeconds);
    const float playTime = serverTime - playbackBufferTime;
    std::size_t lower = timeStampedUpdates.size() - 2;
    while (lower > 0 && timeStampedUpdates[lower].state.simulationTime >= playTime)
        --lower;
    const ObjectState& from = timeStampedUpdates[lower].state;
    const ObjectState& to = timeStampedUpdates[lower + 1].state;
    const float duration = to.simulationTime - from.simulationTime;
    const float share = duration > 0 ? std::clamp((playTime - from.simulationTime) / duration, 0.F, 1.F) : 1;
    const Vector2 start{from.xPosition, from.yPosition};
    return start + (Vector2{to.xPosition, to.yPosition} - start) * share;
}

}  // namespace zandrel
