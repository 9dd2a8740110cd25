#pragma once

#include <cstddef>
#include <optional>
#include <vector>

#include "engine/scene/Vector2.h"
#include "protocol/ObjectState.h"

namespace zandrel {

/// The places that the server told of an object, and where it is to be shown by them: so much in the past that there is
/// nearly always a next place to glide to. How much that is follows from how regularly they come.
class PlaybackBuffer {
public:
    void Clear();
    void Add(const ObjectState& state);
    /// It has jumped: nothing may glide from where it was.
    void MoveAllToNewest();

    /// Once a frame, by the server's clock. None before there are two places.
    std::optional<Vector2> Play(float serverTime, float frameSeconds);

    /// None before the first state.
    const ObjectState* Newest() const {
        return timeStampedUpdates.empty() ? nullptr : &timeStampedUpdates.back().state;
    }
    /// By how many seconds the object is shown late.
    float Delay() const { return playbackBufferTime; }

private:
    struct Update {
        ObjectState state;
        float requiredBufferTime = 0;  // how far the clock ran past it before the next one came
    };
    /// Two seconds of them: more than an object is ever late.
    static constexpr std::size_t UPDATES_TO_KEEP = 40;

    float RequiredBufferTime() const;
    void AdaptDelay(float serverTime, float frameSeconds);

    std::vector<Update> timeStampedUpdates;  // oldest first
    float playbackBufferTime = 0;
};

}  // namespace zandrel
