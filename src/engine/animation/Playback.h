#pragma once

#include <functional>

#include "core/Ref.h"
#include "engine/scene/Component.h"

namespace zandrel {

class SceneObject;

/// Something that runs its course over time: a tween or a sequence. It ends silently when its target goes.
class Playback {
public:
    virtual ~Playback() = default;

    /// Goes on to this many seconds from its beginning. Callbacks may kill it.
    virtual void MoveTo(double seconds) = 0;
    /// All that remains happens now, in order. What has no end merely stops.
    virtual void Complete() = 0;
    virtual void Kill() { ended = true; }
    /// Kills or completes what it holds for this target.
    virtual void EndFor(const Referable& target, bool complete);

    bool IsPlaying() const { return !ended && !IsOrphan(); }
    void Aim(SceneObject& object);
    void Aim(Component& component);

    double elapsed = 0;
    bool inSequence = false;
    std::function<void()> onComplete;

protected:
    void End();

private:
    bool IsOrphan() const { return (aimsAtObject && !object) || (aimsAtComponent && !component); }

    // A component's tween belongs to its object, too.
    Ref<SceneObject> object;
    Ref<Component> component;
    bool aimsAtObject = false;
    bool aimsAtComponent = false;
    bool ended = false;
};

}  // namespace zandrel
