#pragma once

#include <array>
#include <optional>
#include <vector>

#include "engine/scene/Vector2.h"
#include "protocol/ObjectState.h"

namespace zandrel {

/// The places that the server told of an object, and where it is to be shown by them: so much in the past that there
/// is nearly always a next place to glide to. How much that is follows from how regularly they come.
class PlaybackBuffer {
public:
    static constexpr std::size_t BUFFER_TIME_WINDOW_SIZE = 30;
    static constexpr float MAX_PLAYBACK_BUFFER_TIME = 0.75F;

    void Clear();
    void Add(const ObjectState& state);
    /// It has jumped: nothing may glide from where it was.
    void MoveAllToNewest();

    /// Once a frame, by the server's clock. None while the object has to stay where it is.
    std::optional<Vector2> Play(float serverTime, float frameSeconds);

    /// None before the first state.
    const ObjectState* Newest() const { return timeStampedUpdates.empty() ? nullptr : &timeStampedUpdates.back(); }
    /// By how many seconds the object is shown late.
    float Delay() const { return playbackBufferTime; }

private:
    /// Two seconds of them: more than the object can ever be late.
    static constexpr std::size_t UPDATES_TO_KEEP = 40;

    float LongestRequiredTime() const;

    std::vector<ObjectState> timeStampedUpdates;  // oldest first
    /// How far the clock ran past the newest state before the next one came: of the last states, one slot for each.
    std::array<float, BUFFER_TIME_WINDOW_SIZE> requiredBufferTimes{};
    std::size_t bufferTimeIndex = 0;
    float playbackBufferTime = 0;
};

}  // namespace zandrel
