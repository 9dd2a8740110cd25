#pragma once

#include <cstddef>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "core/Random.h"
#include "core/Routine.h"
#include "core/Signal.h"
#include "engine/scene/CallList.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/SceneTime.h"

namespace zandrel {

class Arrivals;
class Camera;
class Clock;
class Input;
class Layers;
class LoggerBase;
class Painter;
class Renderer;
class SpriteIndex;
class Template;
class TweenList;
struct Screen;
struct View;

/// All objects that live together, and the frame that moves them.
class Scene {
public:
    /// In seconds.
    static constexpr float FIXED_STEP = 0.05F;
    /// After a pause the steps that it cost are not made up for, beyond so many.
    static constexpr int MAX_FIXED_STEPS = 5;

    Scene(LoggerBase& log, const Clock& clockOfHost, Arrivals& arrivalsOfHost);
    ~Scene();
    Scene(const Scene&) = delete;
    Scene& operator=(const Scene&) = delete;

    /// Makes an object without a parent.
    SceneObject& Create(std::string name);
    SceneObject& Create(const Template& model);

    const std::vector<std::unique_ptr<SceneObject>>& Roots() const { return roots; }
    /// The first object of that name, or tag, in the order of the hierarchy, inactive ones included.
    SceneObject* Find(std::string_view name) const;
    SceneObject* FindByTag(std::string_view tag) const;

    /// One frame:
    /// 1. the fixed steps that the clock owes
    /// 2. what arrived from outside
    /// 3. input, then `OnFrame`
    /// 4. routines that are due, tweens, `OnAnimate`
    /// 5. `OnLateFrame`, layout, routines that wait for the end of the frame
    /// 6. drawing
    /// 7. the end of what was destroyed
    void Frame();

    /// What every camera shows right now, in the order of drawing. Valid until the next call.
    const std::vector<View>& Paint();
    /// The camera that draws first into the window; none when there is none.
    Camera* MainCamera() const;

    /// Starts a routine that belongs to no object, as `Component::Start` does.
    RoutineHandle Start(Routine routine);

    /// The one `T` of this scene, made with `T(Scene&)` when it is first asked for. It outlives all objects.
    template <class T>
    T& System();

    LoggerBase& logger;
    Arrivals& arrivals;
    /// For the wall clock, and for moments between frames; all else goes by `time`.
    const Clock& clock;
    SceneTime time;
    /// For what only has to look random. The program gives it a seed of its own; tests repeat themselves.
    Random random{1};

    /// Raised in step 3, when `input` holds what happened, and before any `OnFrame`.
    Signal<> InputTaken;
    /// Raised in step 5, after `OnLateFrame`. Interface elements are measured and placed here.
    Signal<> LayingOut;

private:
    class Services;
    std::unique_ptr<Services> services;

public:
    Input& input;
    /// The names of the sorting layers; set by the game at start.
    Layers& layers;
    Screen& screen;
    /// The pictures that came with the game.
    SpriteIndex& sprites;
    Painter& painter;
    TweenList& tweens;

    /// Draws each frame; none in most tests.
    Renderer* renderer = nullptr;

private:
    friend class Camera;
    friend class Component;
    friend class Drawable;
    friend class SceneObject;

    /// While one of these lives, objects that are destroyed keep their memory.
    class Work {
    public:
        explicit Work(Scene& busy) : scene(busy) { ++scene.work; }
        ~Work() { --scene.work; }
        Work(const Work&) = delete;
        Work& operator=(const Work&) = delete;

    private:
        Scene& scene;
    };
    using Callback = void (Component::*)();

    void AdvanceTime();
    void RunFixedSteps();
    void RunStarts();
    void Walk(CallList& list, Callback callback, const char* callbackName);
    void Call(Component& component, Callback callback, const char* callbackName);

    SceneObject& Adopt(SceneObject* parent, std::string name, bool building = false);
    SceneObject& Build(SceneObject* parent, const Template& model);

    // These bring the callbacks in line with what is active and enabled now.
    void Refresh(SceneObject& object);
    void Refresh(Component& component);
    void CollectChanged(SceneObject& object);
    void Settle(std::size_t first);
    void Join(Component& component);

    void Destroy(SceneObject& object, bool now);
    void Destroy(Component& component);
    void CallDestroyed(SceneObject& object);
    void CallDestroyed(Component& component);
    void FreeDestroyed();
    void DropGone();

    RoutineScheduler routines;
    std::vector<std::unique_ptr<SceneObject>> roots;

    CallList fixedSteps;
    CallList frames;
    CallList animations;
    CallList lateFrames;
    struct Beginner {
        Component* component;
        std::uint64_t ticket;
    };
    std::vector<Beginner> beginners;   // run, but have not started
    std::vector<Component*> settling;  // a stack: callbacks may activate further objects

    std::vector<std::unique_ptr<SceneObject>> destroyed;
    std::vector<std::unique_ptr<Component>> destroyedComponents;

    std::vector<std::shared_ptr<void>> systems;
    std::unordered_map<std::type_index, void*> systemsByType;

    double clockNow;
    double owed = 0;  // seconds of game time that no fixed step has covered yet
    std::uint64_t lastNumber = 0;
    std::uint64_t lastTicket = 0;
    int work = 0;  // how deep in calls that still use objects
};

template <class T>
T& Scene::System() {
    const auto place = systemsByType.find(typeid(T));
    if (place != systemsByType.end()) return *static_cast<T*>(place->second);
    auto made = std::make_shared<T>(*this);
    T& system = *made;
    systems.push_back(std::move(made));
    systemsByType.emplace(typeid(T), &system);
    return system;
}

}  // namespace zandrel
