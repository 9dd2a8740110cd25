#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

#include "core/Ref.h"
#include "core/Routine.h"
#include "protocol/events/CreateObjectEvent.h"
#include "rules/math/KessVec2.h"
#include "schema/Types.h"
#include "simulation/runtime/IOComponent.h"

namespace zandrel {

class AIComponent;
class ObjectNetworkHandler;
class PhysicsComponent;
class PlayerComponent;
class SensorComponent;
class ZandrelManager;
template <class T>
class OPool;

/// Position in world units and rotation in radians.
struct IOTransform {
    KessVec2 position;
    float rotation = 0;
};

/// Any thing in a match: a player, a projectile, a wall, a trap, the game mode itself. Objects are pooled by type and
/// live as long as their game manager; keep a `Ref` to one beyond the current call.
class ZandrelObject : public Referable {
public:
    ZandrelObject();
    ~ZandrelObject();
    ZandrelObject(const ZandrelObject&) = delete;
    ZandrelObject& operator=(const ZandrelObject&) = delete;

    void Setup(ZandrelManager& manager, bool updates, bool fixedUpdates, bool halfSecondUpdates);

    /// The first component that is a T, or a new one at the end of the order.
    template <class T>
    T& AddComponent() {
        if (T* existing = GetComponent<T>()) return *existing;
        auto component = std::make_unique<T>();
        T& added = *component;
        Remember(networkHandler, added);
        Remember(physics, added);
        Remember(player, added);
        Remember(ai, added);
        Remember(sensor, added);
        Attach(std::move(component));
        return added;
    }
    /// The first component that is a T; also finds components by an interface.
    template <class T>
    T* GetComponent() const {
        if constexpr (std::is_same_v<T, ObjectNetworkHandler>) return networkHandler;
        if constexpr (std::is_same_v<T, PhysicsComponent>) return physics;
        if constexpr (std::is_same_v<T, PlayerComponent>) return player;
        if constexpr (std::is_same_v<T, AIComponent>) return ai;
        if constexpr (std::is_same_v<T, SensorComponent>) return sensor;
        return Find<T>();
    }
    /// The component leaves the list at once and is freed when no pass can be inside it any more.
    template <class T>
    void RemoveComponent() {
        if (T* found = GetComponent<T>()) Detach(*found);
    }
    const std::vector<std::unique_ptr<IOComponent>>& GetComponents() const { return components; }

    void AddChild(ZandrelObject& child);
    void RemoveChild(ZandrelObject& child);
    void RemoveChildren();
    const std::vector<ZandrelObject*>& GetChildren() const { return children; }
    /// Every child first, depth first, then the object itself.
    void ForSelfAndAllChildren(const std::function<void(ZandrelObject&)>& action);
    /// The object's components in order, then those of each child, depth first.
    void ForAllComponentsAndDescendantComponents(const std::function<void(IOComponent&)>& action);

    /// The routine ends when the object leaves the scene, or with the scene.
    RoutineHandle StartCoroutine(Routine routine);

    void OnSpawn();
    void OnAddedToScene();
    void OnRemovedFromScene();
    void OnDespawn();
    void Update(float timeToCompleteLastFrame);
    void FixedUpdate();
    void HalfSecondUpdate();

    /// Whence the object came, as long as it is in use.
    OPool<ZandrelObject>* Pool = nullptr;
    ZandrelManager* zandrelManager = nullptr;
    std::uint16_t serverObjectID = 0;
    ObjectType objectType = ObjectType::UNINITIALIZED;
    std::uint16_t teamID = 0;
    /// Describes the object to players.
    std::unique_ptr<CreateObjectEvent> creationEvent;
    ZandrelObject* parent = nullptr;
    IOTransform transform;
    bool enabled = true;
    bool markedForDeletion = false;
    bool isAddedToScene = false;
    bool requiresUpdates = false;
    bool requiresFixedUpdates = false;
    bool requiresHalfSecondUpdates = false;

    /// The components that are asked for in every step, kept up to date as components come and go.
    ObjectNetworkHandler* networkHandler = nullptr;
    PhysicsComponent* physics = nullptr;
    PlayerComponent* player = nullptr;
    AIComponent* ai = nullptr;
    SensorComponent* sensor = nullptr;

private:
    template <class T>
    T* Find() const {
        for (const auto& component : components) {
            if (auto* found = dynamic_cast<T*>(component.get())) return found;
        }
        return nullptr;
    }
    template <class Known, class T>
    static void Remember(Known*& shortcut, T& added) {
        if constexpr (std::is_base_of_v<Known, T>) shortcut = shortcut ? shortcut : &added;
    }
    void Attach(std::unique_ptr<IOComponent> component);
    void Detach(IOComponent& component);
    void StopAllCoroutines();

    std::vector<std::unique_ptr<IOComponent>> components;
    std::vector<std::unique_ptr<IOComponent>> detachedComponents;
    std::vector<ZandrelObject*> children;
    std::vector<RoutineHandle> coroutines;
};

}  // namespace zandrel
