/*
 * Carries an object's components and children through their life and passes each call down the
 * tree. Setup prepares the object for use, then come OnSpawn and OnAddedToScene, the updates, and
 * at the end OnRemovedFromScene and OnDespawn. In these walks an object's own components come
 * before its children. Components are owned here, while children are plain pointers whose lifetime
 * is managed elsewhere. Components may come and go during a walk, which is why Detach sets them
 * aside instead of freeing them.
 */
#include "simulation/runtime/ZandrelObject.h"

#include <algorithm>

#include "schema/Names.h"
#include "simulation/creatures/AIComponent.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/SensorComponent.h"
#include "simulation/runtime/ZandrelManager.h"

namespace zandrel {

ZandrelObject::ZandrelObject() = default;
ZandrelObject::~ZandrelObject() = default;

// Has to run before anything that uses zandrelManager, such as StartCoroutine. It resets the state
// flags, so that an object used before starts afresh.
void ZandrelObject::Setup(ZandrelManager& manager, bool updates, bool fixedUpdates, bool halfSecondUpdates) {
    zandrelManager = &manager;
    requiresUpdates = updates;
    requiresFixedUpdates = fixedUpdates;
    requiresHalfSecondUpdates = halfSecondUpdates;
    enabled = true;
    markedForDeletion = false;
    isAddedToScene = false;
    // Frees what Detach set aside during the previous use.
    detachedComponents.clear();
}

// Takes ownership and lets the component catch up: it gets OnSpawn at once, and OnAddedToScene too
// if the object is already in the scene. gameObject is set first, so that both calls can use it.
void ZandrelObject::Attach(std::unique_ptr<IOComponent> component) {
    IOComponent& attached = *component;
    attached.gameObject = this;
    components.push_back(std::move(component));
    attached.OnSpawn();
    if (isAddedToScene) attached.OnAddedToScene();
}

// The component must belong to this object, as the search result is used without a test. Its
// closing calls come first, while gameObject still points here.
void ZandrelObject::Detach(IOComponent& component) {
    component.OnRemovedFromScene();
    component.EndUse();
    component.gameObject = nullptr;
    const auto place = std::find_if(components.begin(), components.end(),
                                    [&](const auto& candidate) { return candidate.get() == &component; });
    // It may be the one whose pass is running: it is freed when the object spawns again.
    detachedComponents.push_back(std::move(*place));
    components.erase(place);
    // These shortcuts may have pointed to the component just removed. Looking them up again gives
    // another one of the same kind, if there is one.
    networkHandler = Find<ObjectNetworkHandler>();
    physics = Find<PhysicsComponent>();
    player = Find<PlayerComponent>();
    ai = Find<AIComponent>();
    sensor = Find<SensorComponent>();
}

// Links both ways without taking ownership. A child should have no other parent and be added once,
// since neither is checked.
void ZandrelObject::AddChild(ZandrelObject& child) {
    children.push_back(&child);
    child.parent = this;
}

void ZandrelObject::RemoveChild(ZandrelObject& child) {
    // The parent link is cleared only if the child was really in this list, so a child of another
    // object keeps its parent.
    if (std::erase(children, &child) > 0) child.parent = nullptr;
}

void ZandrelObject::RemoveChildren() {
    for (ZandrelObject* child : children)
        child->parent = nullptr;
    children.clear();
}

// Visits the children before the object itself, unlike the component walks.
void ZandrelObject::ForSelfAndAllChildren(const std::function<void(ZandrelObject&)>& action) {
    for (ZandrelObject* child : children)
        child->ForSelfAndAllChildren(action);
    action(*this);
}

void ZandrelObject::ForAllComponentsAndDescendantComponents(const std::function<void(IOComponent&)>& action) {
    for (std::size_t index = 0; index < components.size(); ++index)
        action(*components[index]);
    for (ZandrelObject* child : children)
        child->ForAllComponentsAndDescendantComponents(action);
}

RoutineHandle ZandrelObject::StartCoroutine(Routine routine) {
    // Drops the handles of finished routines, so that the list does not grow with each start over
    // a long match.
    std::erase_if(coroutines, [](const RoutineHandle& started) { return !started.Running(); });
    coroutines.push_back(zandrelManager->coroutineManager.StartCoroutine(std::move(routine)));
    return coroutines.back();
}

void ZandrelObject::StopAllCoroutines() {
    for (RoutineHandle& routine : coroutines)
        routine.Stop();
    coroutines.clear();
}

// The walks go by index and read the list afresh at each step: a component may add one, or remove itself.

void ZandrelObject::OnSpawn() {
    for (std::size_t index = 0; index < components.size(); ++index)
        components[index]->OnSpawn();
    for (ZandrelObject* child : children)
        child->OnSpawn();
}

void ZandrelObject::OnAddedToScene() {
    // Set before the walk, so that a component attached during it is told about the scene by
    // Attach.
    isAddedToScene = true;
    for (std::size_t index = 0; index < components.size(); ++index)
        components[index]->OnAddedToScene();
    for (ZandrelObject* child : children)
        child->OnAddedToScene();
}

void ZandrelObject::OnRemovedFromScene() {
    if (!isAddedToScene) {
        zandrelManager->Log().Error("OnRemovedFromScene called on object that was not on scene: {0}",
                                    NameOf(objectType));
    }
    // The mismatch above is just logged: the components are still told, so they can let go of what
    // they hold.
    isAddedToScene = false;
    for (std::size_t index = 0; index < components.size(); ++index)
        components[index]->OnRemovedFromScene();
    for (ZandrelObject* child : children)
        child->OnRemovedFromScene();
    StopAllCoroutines();
}

void ZandrelObject::OnDespawn() {
    StopAllCoroutines();  // a scene that is cleaned up removes nothing first
    // The index moves on only if the component is still in its place. If B in the list A, B, C
    // detaches itself, C slides to index 1 and has to be visited there.
    for (std::size_t index = 0; index < components.size();) {
        IOComponent* component = components[index].get();
        component->OnDespawn();
        // Valid even after the component has detached itself, because Detach keeps it alive in
        // detachedComponents.
        component->EndUse();
        const bool stillThere = index < components.size() && components[index].get() == component;
        if (stillThere) ++index;
    }
    for (ZandrelObject* child : children)
        child->OnDespawn();
    // Comes after the children's own despawn, and clears their parent pointers so that none points
    // to an object out of use.
    RemoveChildren();
}

void ZandrelObject::Update(float timeToCompleteLastFrame) {
    // This test guards the whole branch: children get no update under a parent that is disabled,
    // marked for deletion or not asking for updates, whatever their own flags say.
    if (!enabled || !requiresUpdates || markedForDeletion) return;
    for (std::size_t index = 0; index < components.size(); ++index) {
        if (components[index]->enabled) components[index]->Update(timeToCompleteLastFrame);
    }
    // Goes by index, so that a child added during the walk does not invalidate it.
    for (std::size_t index = 0; index < children.size(); ++index)
        children[index]->Update(timeToCompleteLastFrame);
}

// Follows the rules of Update with its own flag, so an object can take part in fixed steps without
// the frame updates.
void ZandrelObject::FixedUpdate() {
    if (!enabled || !requiresFixedUpdates || markedForDeletion) return;
    for (std::size_t index = 0; index < components.size(); ++index) {
        if (components[index]->enabled) components[index]->FixedUpdate();
    }
    for (std::size_t index = 0; index < children.size(); ++index)
        children[index]->FixedUpdate();
}

// The same walk for slow work, again with a flag of its own that also decides for the children.
void ZandrelObject::HalfSecondUpdate() {
    if (!enabled || !requiresHalfSecondUpdates || markedForDeletion) return;
    for (std::size_t index = 0; index < components.size(); ++index) {
        if (components[index]->enabled) components[index]->HalfSecondUpdate();
    }
    for (std::size_t index = 0; index < children.size(); ++index)
        children[index]->HalfSecondUpdate();
}

}  // namespace zandrel
