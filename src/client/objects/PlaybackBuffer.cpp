#include "client/objects/PlaybackBuffer.h"

#include <algorithm>

namespace zandrel {

namespace {

constexpr float GROWTH_PER_FRAME = 0.005F;
constexpr float SHRINKING_PER_SECOND = 0.1F;

}  // namespace

void PlaybackBuffer::Clear() {
    timeStampedUpdates.clear();
    requiredBufferTimes.fill(0);
    bufferTimeIndex = 0;
    playbackBufferTime = 0;
}

void PlaybackBuffer::Add(const ObjectState& state) {
    if (timeStampedUpdates.size() == UPDATES_TO_KEEP) timeStampedUpdates.erase(timeStampedUpdates.begin());
    timeStampedUpdates.push_back(state);
    bufferTimeIndex = (bufferTimeIndex + 1) % BUFFER_TIME_WINDOW_SIZE;
    requiredBufferTimes[bufferTimeIndex] = 0;
}

void PlaybackBuffer::MoveAllToNewest() {
    for (ObjectState& state : timeStampedUpdates) {
        state.xPosition = timeStampedUpdates.back().xPosition;
        state.yPosition = timeStampedUpdates.back().yPosition;
    }
}

float PlaybackBuffer::LongestRequiredTime() const {
    return *std::max_element(requiredBufferTimes.begin(), requiredBufferTimes.end());
}

std::optional<Vector2> PlaybackBuffer::Play(float serverTime, float frameSeconds) {
    if (timeStampedUpdates.size() < 2) return std::nullopt;
    const float newest = timeStampedUpdates.back().simulationTime;
    float& required = requiredBufferTimes[bufferTimeIndex];
    required = std::max(required, serverTime - newest);

    const float playTime = serverTime - playbackBufferTime;
    if (newest <= playTime) {
        if (playbackBufferTime < MAX_PLAYBACK_BUFFER_TIME) playbackBufferTime += GROWTH_PER_FRAME;
        return std::nullopt;
    }
    std::size_t lower = timeStampedUpdates.size() - 1;
    while (lower > 0 && timeStampedUpdates[lower].simulationTime >= playTime)
        --lower;
    const ObjectState& from = timeStampedUpdates[lower];
    const ObjectState& to = timeStampedUpdates[lower + 1];
    if (from.simulationTime >= playTime) return std::nullopt;

    const float share =
        std::clamp((playTime - from.simulationTime) / (to.simulationTime - from.simulationTime), 0.F, 1.F);
    const Vector2 start{from.xPosition, from.yPosition};
    if (playbackBufferTime > LongestRequiredTime()) playbackBufferTime -= SHRINKING_PER_SECOND * frameSeconds;
    return start + (Vector2{to.xPosition, to.yPosition} - start) * share;
}

}  // namespace zandrel
