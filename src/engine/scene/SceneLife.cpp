// How objects come into a scene, become active and inactive, and leave it.

#include <algorithm>

#include "core/LoggerBase.h"
#include "engine/draw/Painter.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"

namespace zandrel {

SceneObject& Scene::Create(std::string name) {
    return Adopt(nullptr, std::move(name));
}

SceneObject& Scene::Create(const Template& model) {
    return Build(nullptr, model);
}

SceneObject& Scene::Adopt(SceneObject* parent, std::string name, bool building) {
    auto& siblings = parent ? parent->children : roots;
    siblings.push_back(std::make_unique<SceneObject>(*this, std::move(name)));
    SceneObject& object = *siblings.back();
    object.parent = parent;
    object.sortedWith = parent ? parent->sortedWith : nullptr;
    object.building = building;
    // While `building` is set, this leaves the object inactive.
    Refresh(object);
    return object;
}

SceneObject& Scene::Build(SceneObject* parent, const Template& model) {
    // The object stays inactive while the template fills it, so its components get their first
    // callbacks together in the Refresh below, when the whole tree is there.
    SceneObject& object = Adopt(parent, model.name, true);
    object.model = &model;
    try {
        model.build(object);
    } catch (...) {
        // What was built so far is taken out of the scene before the caller gets the exception.
        object.Destroy();
        throw;
    }
    object.building = false;
    Refresh(object);
    return object;
}

void Scene::Refresh(SceneObject& object) {
    // Settling is a stack: this call owns the part from here on, and calls nested in callbacks put
    // theirs above it.
    const std::size_t first = settling.size();
    CollectChanged(object);
    Settle(first);
}

void Scene::Refresh(Component& component) {
    settling.push_back(&component);
    Settle(settling.size() - 1);
}

void Scene::CollectChanged(SceneObject& object) {
    const bool parentActive = !object.parent || object.parent->activeInHierarchy;
    const bool now = object.active && parentActive && !object.building && !object.condemned;
    // Children depend on their parent only through this flag, so when it stays the same, nothing
    // below needs a look.
    if (now == object.activeInHierarchy) return;
    object.activeInHierarchy = now;
    // Parents are put in before their children. Settle creates and enables in this order and
    // disables in the reverse one.
    for (const auto& component : object.components)
        settling.push_back(component.get());
    for (const auto& child : object.children)
        CollectChanged(*child);
}

// Every callback may activate, deactivate, move or destroy anything, so each component is asked anew what it should be.
void Scene::Settle(std::size_t first) {
    // Nested calls cut the stack back to where they began, so this range keeps its content. Its
    // memory may move, hence the indices.
    const std::size_t end = settling.size();
    {
        const Work working(*this);
        for (std::size_t place = end; place-- > first;) {
            Component& component = *settling[place];
            if (component.ticket != 0 && !component.ShouldRun()) {
                // Cleared before the callback: its entries in the call lists are dead at once, and
                // a nested Settle does not disable it again.
                component.ticket = 0;
                Call(component, &Component::OnDisabled, "OnDisabled");
            }
            if (component.condemned || !component.object.activeInHierarchy) component.StopRoutines();
        }
        for (std::size_t place = first; place < end; ++place) {
            Component& component = *settling[place];
            if (component.created || component.condemned || !component.object.activeInHierarchy) continue;
            // Set first, so that a nested Settle cannot create it twice.
            component.created = true;
            Call(component, &Component::OnCreated, "OnCreated");
        }
        for (std::size_t place = first; place < end; ++place) {
            Component& component = *settling[place];
            if (component.ticket != 0 || !component.ShouldRun()) continue;
            // Joined before the callback, so that a component that disables itself in OnEnabled
            // has a ticket and gets its OnDisabled.
            Join(component);
            Call(component, &Component::OnEnabled, "OnEnabled");
        }
    }
    settling.resize(first);
}

void Scene::Join(Component& component) {
    // A new number each time keeps old entries dead: disabled with ticket 7 and enabled with 8, a
    // component is called through the new entry alone.
    component.ticket = ++lastTicket;
    const ComponentClass& own = component.Class();
    if (own.starts && !component.started) beginners.push_back({&component, component.ticket});
    if (own.fixedSteps) fixedSteps.Join(component);
    if (own.frames) frames.Join(component);
    if (own.animates) animations.Join(component);
    if (own.lateFrames) lateFrames.Join(component);
    if (own.draws) painter.drawables.Join(component);
}

void Scene::Destroy(SceneObject& object, bool now) {
    if (object.condemned) return;
    std::unique_ptr<SceneObject> self;
    {
        const Work working(*this);
        // From here on `self` alone owns the object, which must outlast the callbacks below.
        self = object.Detach();
        object.condemned = true;
        // Being condemned makes it inactive, so an object that was active has its components
        // disabled and its routines stopped here.
        Refresh(object);
        // Whoever goes on with it in this frame finds it where it was, though its parent may go before it does.
        object.transform.MoveBelow(nullptr);
        if (now) CallDestroyed(object);
        object.Condemn();
    }
    // Components that went alone still know their object, and wait for the end of the frame.
    if (!now || work > 0 || !destroyedComponents.empty()) {
        destroyed.push_back(std::move(self));
    } else {
        // The lists still point to its components and must forget them before `self` frees the
        // memory on return.
        DropGone();
    }
}

void Scene::Destroy(Component& component) {
    if (component.condemned) return;
    component.condemned = true;
    Refresh(component);
    component.EndUse();
    auto& siblings = component.object.components;
    // Looked up only after the callbacks, which may have added or removed components. OnDestroyed
    // comes later, in FreeDestroyed.
    const auto place =
        std::find_if(siblings.begin(), siblings.end(), [&](const auto& other) { return other.get() == &component; });
    destroyedComponents.push_back(std::move(*place));
    siblings.erase(place);
}

void Scene::CallDestroyed(SceneObject& object) {
    // Children go before their parent and later ones before earlier ones, the reverse of the order
    // in which they are created.
    for (std::size_t place = object.children.size(); place-- > 0;)
        CallDestroyed(*object.children[place]);
    for (std::size_t place = object.components.size(); place-- > 0;)
        CallDestroyed(*object.components[place]);
}

void Scene::CallDestroyed(Component& component) {
    // Components that were never created get no call, and clearing the flag keeps a second pass
    // from repeating it.
    if (!component.created) return;
    component.created = false;
    Call(component, &Component::OnDestroyed, "OnDestroyed");
}

void Scene::FreeDestroyed() {
    if (destroyed.empty() && destroyedComponents.empty()) return;
    // Their callbacks may destroy more, and so may their destructors, which then waits for the next time.
    std::size_t numComponents = 0;
    // Both lists may grow during the calls, so they are read by index until neither holds anything
    // new. Waiting components take their turn before the next object.
    for (std::size_t numObjects = 0;;) {
        if (numComponents < destroyedComponents.size()) {
            CallDestroyed(*destroyedComponents[numComponents++]);
        } else if (numObjects < destroyed.size()) {
            CallDestroyed(*destroyed[numObjects++]);
        } else {
            break;
        }
    }
    DropGone();
    // Components go first: their destructors may still look at their object.
    const auto gone = std::exchange(destroyed, {});
    // Locals are destroyed in reverse order, so this one, declared last, goes first.
    const auto goneComponents = std::exchange(destroyedComponents, {});
}

void Scene::DropGone() {
    for (CallList* list : {&fixedSteps, &frames, &animations, &lateFrames, &painter.drawables})
        list->DropGone();
    // The test reads the component itself, so it has to run while its memory is still there.
    std::erase_if(beginners, [](const Beginner& beginner) { return beginner.component->ticket != beginner.ticket; });
}

}  // namespace zandrel
