#pragma once

#include <functional>
#include <memory>
#include <unordered_map>
#include <vector>

#include "client/app/ClientManager.h"
#include "engine/scene/Vector3.h"

namespace zandrel {

class SceneObject;
class Template;

/// The pool of everything that comes and goes: objects of the match, projectiles, effects, floating texts. An object is
/// taken with `Spawn` and given back with `Despawn` instead of being made and destroyed.
class Scaveno final : public ClientManagerBehaviour {
public:
    using BeforeSpawn = std::function<void(SceneObject&)>;

    Scaveno();
    ~Scaveno() override;

    /// `beforeSpawn` sees the object while it is still inactive and nowhere. Degrees are about z. With a parent, the
    /// place is a local one.
    SceneObject& Spawn(const Template& model, Vector3 position = {}, float degrees = 0,
                       const BeforeSpawn& beforeSpawn = {}, SceneObject* parent = nullptr);
    /// Makes sure that the next one lies ready.
    void Prepare(const Template& model);
    /// Nothing for none, and for what has been given back already. What came from no bin is destroyed.
    void Despawn(SceneObject* object);
    /// Nothing when the object was given back and taken anew in the meantime.
    void DespawnAfterDelay(SceneObject& object, float seconds);

    /// Frees what lies unused, but for one object of each kind.
    void ForceCullOfExcessObjectsNow();
    /// Destroys all that lies in the bins.
    void Clear();

    std::size_t NumWaiting() const;

private:
    struct Bin;
    Bin& BinOf(const Template& model);
    SceneObject& Take(const Template& model);
    bool IsWaiting(const SceneObject& pooled) const;
    Routine DespawnLater(Ref<SceneObject> use, float seconds);

    std::unordered_map<const Template*, std::unique_ptr<Bin>> bins;
};

}  // namespace zandrel
