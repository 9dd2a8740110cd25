#pragma once

#include "core/Ref.h"
#include "schema/Messages.h"

namespace zandrel {

class GameData;
class LoggerBase;
class SharedGameManager;
class ZandrelManager;
class ZandrelObject;

/// One piece of an object's behaviour. A component stays on its object while that waits in its pool, so every value
/// of a life is set again when the object spawns, never only in the constructor.
///
/// The order of a life: `OnSpawn`, `UseComponentData`, `OnAddedToScene` (which by default runs `Awake` and
/// `OnSpawnOld`), the passes, `OnRemovedFromScene`, `OnDespawn`.
class IOComponent : public Referable {
public:
    virtual ~IOComponent() = default;

    virtual void OnSpawn() {}
    /// Configures the component from its definition; called once for each definition that names its class.
    virtual void UseComponentData(const ::ComponentData::ComponentData&) {}
    virtual void OnAddedToScene() {
        Awake();
        OnSpawnOld();
    }
    virtual void OnRemovedFromScene() {}
    virtual void OnDespawn() {}

    /// Every host call, with the seconds from the one before the last to the last.
    virtual void Update(float /*timeToCompleteLastFrame*/) {}
    virtual void FixedUpdate() {}
    virtual void HalfSecondUpdate() {}

    /// Looks up the sibling components that this one uses.
    virtual void Awake() {}
    /// Sets the values of a new life that need the siblings.
    virtual void OnSpawnOld() {}

    ZandrelManager& Zandrel() const;
    SharedGameManager& Shared() const;
    GameData& Data() const;
    LoggerBase& Log() const;

    bool enabled = true;
    ZandrelObject* gameObject = nullptr;
};

}  // namespace zandrel
