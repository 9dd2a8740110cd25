#pragma once

#include <type_traits>

#include "core/Signal.h"
#include "engine/scene/Component.h"

namespace zandrel {

/// In which order the components of one object hear of its life in the match: "spawned" and "added to scene" in this
/// one, "despawned" in the opposite one. Who comes later may rely on what those before it have set up.
namespace object_order {
inline constexpr int IDENTITY = 0;
inline constexpr int NETWORK = 10;
inline constexpr int PHYSICS = 20;
inline constexpr int POSITION = 30;
inline constexpr int GRAPHICS = 40;
inline constexpr int ANIMATION = 50;
inline constexpr int AUDIO = 60;
inline constexpr int BEHAVIOUR = 70;
/// What needs all others.
inline constexpr int LAST = 80;
}  // namespace object_order

/// Tells the components of a pooled object when a use of it begins and ends. On the root of a pooled template, and on
/// any object below it whose components want to know.
class ScavenoRecyclableObject final : public Component {
public:
    /// Subscribes a component of this object for as long as the object lasts. Any of the three may be left out.
    template <class T>
    using Callback = void (std::type_identity_t<T>::*)();
    template <class T>
    void Bind(T& component, int place, Callback<T> onSpawned, Callback<T> onAddedToScene, Callback<T> onDespawned) {
        if (onSpawned) onSpawnedEvent.Add([&component, onSpawned] { (component.*onSpawned)(); }, place);
        if (onAddedToScene)
            onAddedToSceneEvent.Add([&component, onAddedToScene] { (component.*onAddedToScene)(); }, place);
        if (onDespawned) onDespawnedEvent.Add([&component, onDespawned] { (component.*onDespawned)(); }, -place);
    }

    /// The object is active and in its place.
    Signal<> onSpawnedEvent;
    /// After all objects of the tree have heard that they were spawned.
    Signal<> onAddedToSceneEvent;
    /// The object is inactive already.
    Signal<> onDespawnedEvent;
};

}  // namespace zandrel
