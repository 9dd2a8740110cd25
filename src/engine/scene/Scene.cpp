/*
 * Drives the scene through its frames and calls the components. Frame first brings the time up to
 * date, then passes through the call lists in a fixed order, with input, routines, tweens and
 * layout between them, and frees what was destroyed last. Before each walk RunStarts lets
 * newcomers start, and every callback goes through Call, which logs standard exceptions. Time that
 * the fixed steps have not used up is carried over in `owed`.
 */
#include "engine/scene/Scene.h"

#include <cmath>

#include "core/Arrivals.h"
#include "core/Clock.h"
#include "core/LoggerBase.h"
#include "engine/animation/TweenList.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Layers.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Screen.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/input/Input.h"
#include "engine/scene/Template.h"

namespace zandrel {

// The scene's public references point into this object, so it must be made before they are bound.
// Keeping it here lets the header do with forward declarations.
class Scene::Services {
public:
    explicit Services(LoggerBase& logger) : sprites(logger), painter(logger), tweens(logger) {}

    Input input;
    Layers layers;
    Screen screen;
    SpriteIndex sprites;
    Painter painter;
    TweenList tweens;
};

Scene::Scene(LoggerBase& log, const Clock& clockOfHost, Arrivals& arrivalsOfHost)
    : logger(log),
      arrivals(arrivalsOfHost),
      clock(clockOfHost),
      services(std::make_unique<Services>(log)),
      input(services->input),
      layers(services->layers),
      screen(services->screen),
      sprites(services->sprites),
      painter(services->painter),
      tweens(services->tweens),
      routines(log),
      clockNow(clockOfHost.Seconds()) {}

Scene::~Scene() {
    // Asked anew each time, as callbacks may make further roots while the others go.
    while (!roots.empty())
        roots.back()->DestroyNow();
    FreeDestroyed();
    routines.StopAll();
    // The latest goes first: a system that another asks for in its constructor is stored before
    // that one, and so outlives it.
    while (!systems.empty())
        systems.pop_back();
}

void Scene::Frame() {
    // Destroy sees this and only queues what it takes away, so pointers held by the walks stay
    // valid until FreeDestroyed.
    const Work working(*this);
    AdvanceTime();

    RunFixedSteps();

    arrivals.Deliver();

    input.Take(time.realNow);
    Guard(logger, "Scene.InputTaken", [this] { InputTaken.Raise(); });
    Walk(frames, &Component::OnFrame, "OnFrame");

    routines.ResumeDue();
    tweens.Update(time.delta, time.frame);
    Walk(animations, &Component::OnAnimate, "OnAnimate");

    Walk(lateFrames, &Component::OnLateFrame, "OnLateFrame");
    RunStarts();  // nothing is drawn that has not started
    Guard(logger, "Scene.LayingOut", [this] { LayingOut.Raise(); });
    routines.UpdateEndOfFrame();

    if (renderer) Guard(logger, "Renderer", [this] { renderer->Draw(Paint()); });

    FreeDestroyed();
}

void Scene::AdvanceTime() {
    const double passed = clock.Seconds() - clockNow;
    clockNow += passed;
    // At a scale of 0 game time and fixed steps stand still, while real time goes on.
    const double scaled = passed * time.scale;
    time.now += scaled;
    time.realNow += passed;
    time.delta = static_cast<float>(scaled);
    time.realDelta = static_cast<float>(passed);
    ++time.frame;
    owed += scaled;
    routines.BeginUpdate(time.now, time.realNow);
}

void Scene::RunFixedSteps() {
    constexpr double STEP = 0.05;
    constexpr double ROUNDING = 1e-9;  // 0.05 s at a time must give one step at a time
    for (int step = 0; step < MAX_FIXED_STEPS && owed >= STEP - ROUNDING; ++step) {
        owed -= STEP;
        Walk(fixedSteps, &Component::OnFixedStep, "OnFixedStep");
    }
    // After a pause of 0.48 s, five steps leave 0.23 s; four whole steps are dropped and 0.03 s
    // stays owed.
    if (owed >= STEP) owed = std::fmod(owed, STEP);
}

void Scene::RunStarts() {
    for (std::size_t place = 0; place < beginners.size(); ++place) {
        // Copied, and reached by index, because OnStarted may add beginners and so move the memory
        // of the list.
        const auto [component, ticket] = beginners[place];
        // It has stopped running since it was queued. If it runs again, it has a new ticket and an
        // entry of its own.
        if (component->ticket != ticket) continue;
        // Set before the call, so that a component that is disabled and enabled again in OnStarted
        // is not queued a second time.
        component->started = true;
        Call(*component, &Component::OnStarted, "OnStarted");
    }
    beginners.clear();
}

void Scene::Walk(CallList& list, Callback callback, const char* callbackName) {
    RunStarts();
    list.Walk([&](Component& component) { Call(component, callback, callbackName); });
}

void Scene::Call(Component& component, Callback callback, const char* callbackName) {
    try {
        (component.*callback)();
    } catch (const std::exception& error) {
        logger.Error("{0}.{1} of '{2}' Exception: {3}", component.Class().name, callbackName, component.object.name,
                     error.what());
    }
}

const std::vector<View>& Scene::Paint() {
    return painter.Paint();
}

Camera* Scene::MainCamera() const {
    Camera* first = nullptr;
    for (Camera* camera : painter.cameras) {
        // Cameras with a target of their own do not count. At equal depth the earlier one in the
        // list stays.
        if (!camera->target && (!first || camera->depth < first->depth)) first = camera;
    }
    return first;
}

RoutineHandle Scene::Start(Routine routine) {
    RoutineHandle started;
    routines.StartNow(std::move(routine), started);
    return started;
}

namespace {

// Goes depth first, an object before its children: a match deep below the first root wins over the
// second root itself.
template <class Wanted>
SceneObject* FindIn(const std::vector<std::unique_ptr<SceneObject>>& objects, const Wanted& wanted) {
    for (const auto& object : objects) {
        if (wanted(*object)) return object.get();
        if (SceneObject* found = FindIn(object->Children(), wanted)) return found;
    }
    return nullptr;
}

}  // namespace

SceneObject* Scene::Find(std::string_view name) const {
    return FindIn(roots, [&](const SceneObject& object) { return object.name == name; });
}

SceneObject* Scene::FindByTag(std::string_view tag) const {
    return FindIn(roots, [&](const SceneObject& object) { return object.tag == tag; });
}

}  // namespace zandrel
