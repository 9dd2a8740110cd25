#pragma once

#include <cstdint>
#include <vector>

#include "core/Ref.h"
#include "core/Routine.h"
#include "engine/scene/ComponentClass.h"

namespace zandrel {

class Scene;
class SceneObject;
class Transform;

/// A piece of behaviour of one object. Made with `object.Add<T>(…)`; the members below are valid in its constructor
/// already. A callback that throws is logged and costs itself alone.
class Component : public Referable {
public:
    /// Within a frame, classes with a lower number are called first. A class sets its own by hiding this one.
    static constexpr int PRIORITY = 0;
    /// True for `Drawable`.
    static constexpr bool DRAWS = false;

    Component();
    Component(const Component&) = delete;
    Component& operator=(const Component&) = delete;
    virtual ~Component() = default;

    // In the order of a life. All but the first and the last can come many times.

    /// Once, when the object is first active in the hierarchy. All components of a tree are created before the first of
    /// them is enabled.
    virtual void OnCreated() {}
    /// The component is enabled and its object active in the hierarchy. From now on it gets frames.
    virtual void OnEnabled() {}
    /// Once, before the first frame or step. Whoever made the object had the time to set it up.
    virtual void OnStarted() {}
    /// Every `Scene::FIXED_STEP` seconds of game time.
    virtual void OnFixedStep() {}
    virtual void OnFrame() {}
    /// For what shows a movement: after the frames and routines of all, before `OnLateFrame`.
    virtual void OnAnimate() {}
    /// After everything has moved, before layout and drawing.
    virtual void OnLateFrame() {}
    /// The opposite of `OnEnabled`; those created last are disabled first. The object is still whole.
    virtual void OnDisabled() {}
    /// Once, for whatever was created, before its memory goes. A `Ref` to the object reads as none by now.
    virtual void OnDestroyed() {}

    bool IsEnabled() const { return enabled; }
    void SetEnabled(bool enable);
    /// Enabled, and its object active in the hierarchy.
    bool IsActive() const;

    /// Runs the routine at once up to its first wait. It ends for good when the object is deactivated or the component
    /// goes, though not when the component is merely disabled. On an inactive object nothing runs: that is logged as an
    /// error, and the handle says neither running nor finished.
    RoutineHandle Start(Routine routine);
    /// The same for a routine that stops itself or is replaced from inside: `started` is set before it runs.
    void Start(Routine routine, RoutineHandle& started);
    void StopRoutines();

    /// Takes this component alone off its object: it is disabled and no longer found from now on.
    void Destroy();

    const ComponentClass& Class() const { return *componentClass; }

    SceneObject& object;
    Scene& scene;
    Transform& transform;

private:
    friend class CallList;
    friend class Scene;
    friend class SceneObject;

    bool ShouldRun() const;

    const ComponentClass* componentClass = nullptr;  // none while it is being made
    std::vector<RoutineHandle> routines;
    std::uint64_t number = 0;  // in the order of making
    std::uint64_t ticket = 0;  // of its place in the scene's lists; 0 while it does not run
    bool enabled = true;
    bool created = false;
    bool started = false;
    bool condemned = false;
};

}  // namespace zandrel
