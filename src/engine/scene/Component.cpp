#include "engine/scene/Component.h"

#include "core/LoggerBase.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

Component::Component() : object(ComponentBirth::Owner()), scene(object.scene), transform(object.transform) {}

bool Component::IsActive() const {
    return enabled && !condemned && object.IsActiveInHierarchy();
}

bool Component::ShouldRun() const {
    return created && IsActive();
}

void Component::SetEnabled(bool enable) {
    if (enabled == enable) return;
    enabled = enable;
    if (componentClass) scene.Refresh(*this);  // not while it is being made
}

RoutineHandle Component::Start(Routine routine) {
    RoutineHandle started;
    Start(std::move(routine), started);
    return started;
}

void Component::Start(Routine routine, RoutineHandle& started) {
    if (condemned || !object.IsActiveInHierarchy()) {
        started = {};
        scene.logger.Error("{0} cannot start a routine: '{1}' is inactive",
                           componentClass ? componentClass->name : "A component that is being made", object.name);
        return;
    }
    const Scene::Work working(scene);  // its first part may destroy the object
    std::erase_if(routines, [](const RoutineHandle& routine) { return !routine.Running(); });
    started = scene.routines.Start(std::move(routine));
    routines.push_back(started);
    scene.routines.RunNow(RoutineHandle(started));
}

void Component::StopRoutines() {
    // A body that is stopped is freed, and what it held may start or stop others.
    for (std::vector<RoutineHandle> ended = std::exchange(routines, {}); RoutineHandle & routine : ended)
        routine.Stop();
}

void Component::Destroy() {
    scene.Destroy(*this);
}

}  // namespace zandrel
