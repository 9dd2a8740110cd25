#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "client/app/ClientManager.h"
#include "engine/scene/Vector3.h"

namespace zandrel {

class SceneObject;
class Template;

/// For a template whose objects need more than a pool: how many of them there may be, and how many lie ready.
struct ScavenoRecycleBin {
    const Template* prefab = nullptr;
    int instancesToPreallocate = 5;
    bool imposeHardLimit = false;
    int hardLimit = 5;  // of those in use, and of those that lie ready
    bool cullExcessPrefabs = false;
    int instancesToMaintainInPool = 5;
    float cullInterval = 10;  // seconds
};

/// The pool of everything that comes and goes: objects of the match, projectiles, effects, floating texts. An object is
/// taken with `Spawn` and given back with `Despawn` instead of being made and destroyed.
class Scaveno final : public ClientManagerBehaviour {
public:
    using PreSpawnCallback = std::function<void(SceneObject&)>;

    Scaveno();
    ~Scaveno() override;

    /// `preSpawnCallback` sees the object while it is still inactive and nowhere. Degrees are about z. With a parent,
    /// the place is a local one.
    SceneObject& Spawn(const Template& model, Vector3 position = {}, float degrees = 0,
                       const PreSpawnCallback& preSpawnCallback = {}, SceneObject* parent = nullptr);
    /// From the bin of a template with that name: none, and an error in the log, when there is no such bin; none when
    /// it has reached its limit. Nothing else minds the limit.
    SceneObject* Spawn(std::string_view name, Vector3 position = {});
    /// Makes sure that the next one lies ready.
    void Prepare(const Template& model);
    /// Nothing for none, and for what has been given back already. What came from no bin is destroyed.
    void Despawn(SceneObject* object);
    /// Nothing when the object was given back and taken anew in the meantime.
    void DespawnAfterDelay(SceneObject& object, float seconds);

    /// Before anything of that name is taken: a second bin is refused.
    void ManageRecycleBin(const ScavenoRecycleBin& recycleBin);
    /// What is still in use is destroyed when it comes back.
    void RemoveRecycleBin(const Template& model);
    void PrintRecycleBinCounts() const;

    /// Frees what lies unused, but for one object of each kind, or for as many as its bin keeps.
    void ForceCullOfExcessObjectsNow();
    /// Destroys all that lies in the bins.
    void Clear();

    std::size_t NumWaiting() const;

private:
    struct Bin;
    Bin& BinOf(const Template& model);
    SceneObject& Take(const Template& model);
    bool HasBin(std::string_view name) const;
    bool IsWaiting(const SceneObject& pooled) const;
    Routine CullNowAndThen(Bin* bin);
    Routine DespawnLater(Ref<SceneObject> use, float seconds);

    std::unordered_map<const Template*, std::unique_ptr<Bin>> bins;
};

}  // namespace zandrel
