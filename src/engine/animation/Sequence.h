#pragma once

#include <functional>
#include <memory>

#include "core/Routine.h"
#include "engine/animation/Tween.h"

namespace zandrel {

class SequenceState;

/// Tweens, pauses and steps that follow each other. It plays by itself from the next frame on, and until it has ended,
/// more can be added. Copies mean the same sequence, so that a widget can add its part to that of a whole screen:
///
///     Sequence(object).Append(ScaleTo(icon, 1.2F, 0.2F)).Join(FadeTo(image, 0, 0.2F)).Wait(0.5F).Call([this] {
///     Close(); });
class Sequence {
public:
    Sequence() = default;
    /// Ends silently with the object.
    explicit Sequence(SceneObject& owner);
    /// Plays to its end, whatever goes.
    explicit Sequence(Scene& scene);

    /// Everything begins so much later.
    Sequence& SetDelay(float seconds);
    /// Begins when all that was added before has ended.
    Sequence& Append(const Tween& tween);
    /// Begins together with what was appended last.
    Sequence& Join(const Tween& tween);
    Sequence& Insert(float seconds, const Tween& tween);
    Sequence& Wait(float seconds);
    Sequence& Call(std::function<void()> step);
    Sequence& InsertCall(float seconds, std::function<void()> step);
    Sequence& OnComplete(std::function<void()> callback);

    /// From its beginning, as it stands now, without the delay.
    float Length() const;
    bool IsPlaying() const;
    /// Everything stays where it is; no callback is called.
    void Kill();
    /// All that remains happens now, in order.
    void Complete();
    /// Routines can wait for its end, however it comes.
    RoutineWait operator co_await() const;

private:
    std::shared_ptr<SequenceState> state;
};

}  // namespace zandrel
