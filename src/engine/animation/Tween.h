#pragma once

#include <array>
#include <functional>
#include <memory>

#include "core/Routine.h"
#include "engine/animation/Ease.h"

namespace zandrel {

class Component;
class Scene;
class SceneObject;
class TweenState;

enum class Loop {
    RESTART,         // every pass begins where the first one did
    BACK_AND_FORTH,  // every second pass runs backwards
    INCREMENTAL,     // every pass goes on from where the last one ended
};

/// A movement of a value that runs by itself, from the next frame on. Made by the functions in Tweens.h. Copies mean
/// the same movement, and dropping all of them leaves it running.
class Tween {
public:
    static constexpr int ENDLESS = -1;
    /// Up to four numbers: a place, a scale, a colour.
    using Values = std::array<float, 4>;

    /// Where a movement is when the share `t` of its time is over.
    using Path = std::function<Values(const Values& from, const Values& to, float t)>;

    Tween() = default;
    /// Reads the value when it begins, and writes it in every frame.
    Tween(Scene& scene, std::function<Values()> get, std::function<void(const Values&)> set, Values to, float seconds);

    // To be set before it begins.

    Tween& SetDelay(float seconds);
    /// Without a call it is OUT_QUAD.
    Tween& SetEase(Ease ease, float overshoot = 1.70158F);
    Tween& SetLoops(int times, Loop loop = Loop::RESTART);
    /// The goal is a distance from where it begins.
    Tween& SetRelative();
    /// Replaces the straight way and the ease.
    Tween& SetPath(Path path);
    /// Ends with this object or component.
    Tween& SetTarget(SceneObject& target);
    Tween& SetTarget(Component& target);
    Tween& OnStep(std::function<void()> callback);
    Tween& OnComplete(std::function<void()> callback);

    bool IsPlaying() const;
    /// Stays where it is; no callback is called.
    void Kill();
    /// Jumps to its end and calls `OnComplete`. One without an end merely stops.
    void Complete();

    /// Routines can wait for its end, however it comes.
    RoutineWait operator co_await() const;

private:
    friend class Sequence;

    std::shared_ptr<TweenState> state;
};

}  // namespace zandrel
