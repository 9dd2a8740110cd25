/*
 * Pools scene objects per Template so that they are reused instead of being made and destroyed
 * each time. Spawn takes an object from the template's Bin, or makes one, places and activates it
 * and raises its listeners' events; Despawn deactivates it, parks it below the pool's own object
 * and puts it back. An unused object is recognised by being inactive and a child of the pool. Bins
 * arise on first use with default settings, or through ManageRecycleBin, which also prepares
 * instances and may start regular culling.
 */
#include "client/objects/Scaveno.h"

#include <algorithm>
#include <utility>

#include "client/objects/ScavenoRecyclableObject.h"
#include "core/LoggerBase.h"
#include "engine/draw/Particles.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"

namespace zandrel {

/// What lies unused of one template; the one given back last is taken first.
struct Scaveno::Bin {
    // With five waiting and instancesToMaintainInPool at 2, three are destroyed, beginning with
    // the one given back last.
    void CullExcessObjects() {
        while (static_cast<int>(waiting.size()) > settings.instancesToMaintainInPool) {
            waiting.back()->Destroy();
            waiting.pop_back();
        }
    }

    ScavenoRecycleBin settings{.instancesToPreallocate = 1, .instancesToMaintainInPool = 1};
    std::vector<SceneObject*> waiting;
    int spawnedInstanceCount = 0;
    bool isLoopReported = false;
    RoutineHandle culling;
};

namespace {

std::vector<ScavenoRecyclableObject*> ListenersOf(const SceneObject& object) {
    return object.FindAllBelow<ScavenoRecyclableObject>(SceneObject::Finding::ALL);
}

/// Whoever kept the object or a part of it finds none from now on.
void EndUseOfAll(SceneObject& object) {
    object.EndUse();
    object.ForEachBelow<Component>(SceneObject::Finding::ALL, [](Component& component) {
        component.EndUse();
        component.object.EndUse();
    });
}

}  // namespace

Scaveno::Scaveno() = default;
Scaveno::~Scaveno() = default;

Scaveno::Bin& Scaveno::BinOf(const Template& model) {
    std::unique_ptr<Bin>& bin = bins[&model];
    if (!bin) {
        bin = std::make_unique<Bin>();
        bin->settings.prefab = &model;
    }
    return *bin;
}

bool Scaveno::HasBin(std::string_view name) const {
    return std::ranges::any_of(bins, [name](const auto& each) { return each.first->name == name; });
}

bool Scaveno::IsWaiting(const SceneObject& pooled) const {
    return pooled.Parent() == &object && !pooled.IsActive();
}

SceneObject& Scaveno::Take(const Template& model) {
    Bin& bin = BinOf(model);
    if (bin.waiting.empty()) {
        SceneObject& made = object.Child(model);
        made.SetActive(false);
        return made;
    }
    SceneObject& taken = *bin.waiting.back();
    bin.waiting.pop_back();
    return taken;
}

SceneObject& Scaveno::Spawn(const Template& model, Vector3 position, float degrees,
                            const PreSpawnCallback& preSpawnCallback, SceneObject* parent) {
    SceneObject& taken = Take(model);
    if (preSpawnCallback) {
        try {
            preSpawnCallback(taken);
        } catch (...) {
            // Take has removed it from the bin, so without this it would not be handed out again.
            // The count has not been raised yet and needs no undoing.
            BinOf(model).waiting.push_back(&taken);
            throw;
        }
    }
    Bin& bin = BinOf(model);
    ++bin.spawnedInstanceCount;
    taken.SetParent(parent, SceneObject::Keep::LOCAL);
    taken.transform.SetLocalPosition(position);
    taken.transform.SetLocalRotation(degrees);
    taken.transform.SetLocalScale(1);  // its last life may have ended while it swelled
    taken.SetActive(true);

    const std::vector<ScavenoRecyclableObject*> listeners = ListenersOf(taken);
    for (const auto* listener : listeners)
        listener->onSpawnedEvent.Raise();
    // A second pass, so that all listeners have heard of the spawn before one hears of being added
    // to the scene.
    for (const auto* listener : listeners)
        listener->onAddedToSceneEvent.Raise();

    const auto* particles = taken.Find<Particles>();
    if (!particles) return taken;
    if (particles->loops && !std::exchange(bin.isLoopReported, true)) {
        Log().Warn(
            "Prefab pool for {0} has automaticallyRecycleParticleSystems enabled, but ParticleSystem.Looping is set. Is "
            "this intentional?",
            model.name);
    }
    // The last particle may appear at the end of the duration and live for the longest lifetime:
    // with a duration of 2 seconds and lifetimes up to 1.5, the object goes after 3.5. Looping
    // ones go then too.
    DespawnAfterDelay(taken, particles->lifetime.to + particles->duration);
    return taken;
}

SceneObject* Scaveno::Spawn(std::string_view name, Vector3 position) {
    const auto known =
        std::find_if(bins.begin(), bins.end(), [name](const auto& each) { return each.first->name == name; });
    if (known == bins.end()) {
        Log().Error("attempted to spawn a GameObject from recycle bin ({0}) but there is no recycle bin setup for it",
                    name);
        return nullptr;
    }
    const Bin& bin = *known->second;
    // Spawning by name heeds the hard limit; the overload that takes a Template does not check it.
    if (bin.settings.imposeHardLimit && bin.spawnedInstanceCount >= bin.settings.hardLimit) return nullptr;
    return &Spawn(*known->first, position);
}

void Scaveno::Prepare(const Template& model) {
    if (BinOf(model).waiting.empty()) BinOf(model).waiting.push_back(&Take(model));
}

void Scaveno::Despawn(SceneObject* pooled) {
    // A second call for the same object ends here, and so does one from a preSpawnCallback, as the
    // object still lies inactive below the pool then.
    if (!pooled || pooled->IsDestroyed() || IsWaiting(*pooled)) return;
    const auto bin = bins.find(pooled->model);
    if (bin == bins.end()) return pooled->Destroy();

    --bin->second->spawnedInstanceCount;
    pooled->SetActive(false);
    pooled->SetParent(&object, SceneObject::Keep::LOCAL);
    const std::vector<ScavenoRecyclableObject*> listeners = ListenersOf(*pooled);
    for (auto listener = listeners.rbegin(); listener != listeners.rend(); ++listener)
        (*listener)->onDespawnedEvent.Raise();
    EndUseOfAll(*pooled);
    // Put back last: a listener that spawns the same template while it hears of the despawn cannot
    // get this object half retired.
    bin->second->waiting.push_back(pooled);
}

void Scaveno::DespawnAfterDelay(SceneObject& pooled, float seconds) {
    Start(DespawnLater(&pooled, seconds));
}

// The Ref belongs to the present use. If the object is despawned during the wait, EndUse leaves
// the Ref without an object, so a later use of the same object is not cut short.
Routine Scaveno::DespawnLater(Ref<SceneObject> use, float seconds) {
    co_await Seconds(seconds);
    Despawn(use.Get());
}

void Scaveno::ForceCullOfExcessObjectsNow() {
    for (auto& [model, bin] : bins)
        bin->CullExcessObjects();
}

Routine Scaveno::CullNowAndThen(Bin* bin) {
    for (;;) {
        bin->CullExcessObjects();
        co_await Seconds(bin->settings.cullInterval);
    }
}

void Scaveno::ManageRecycleBin(const ScavenoRecycleBin& recycleBin) {
    const Template& model = *recycleBin.prefab;
    // A bin that BinOf made on first use counts as well, so settings have to be given before the
    // first Spawn or Prepare of the template.
    if (HasBin(model.name)) {
        return Log().Error(
            "Cannot manage the recycle bin because there is already a GameObject with the name ({0}) being managed.",
            model.name);
    }
    Bin& bin = BinOf(model);
    bin.settings = recycleBin;
    // Ten to preallocate under a hard limit of 6 gives 6.
    const int numReady = recycleBin.imposeHardLimit ? std::min(recycleBin.instancesToPreallocate, recycleBin.hardLimit)
                                                    : recycleBin.instancesToPreallocate;
    while (static_cast<int>(bin.waiting.size()) < numReady) {
        SceneObject& made = object.Child(model);
        made.SetActive(false);
        bin.waiting.push_back(&made);
    }
    if (recycleBin.cullExcessPrefabs) Start(CullNowAndThen(&bin), bin.culling);
}

void Scaveno::RemoveRecycleBin(const Template& model) {
    const auto bin = bins.find(&model);
    if (bin == bins.end()) return;
    // The routine holds a plain pointer to the Bin and must end before erase frees it.
    bin->second->culling.Stop();
    for (SceneObject* waiting : bin->second->waiting)
        waiting->Destroy();
    bins.erase(bin);
}

void Scaveno::PrintRecycleBinCounts() const {
    for (const auto& [model, bin] : bins)
        Log().Info("{0}: {1} in use, {2} waiting", model->name, bin->spawnedInstanceCount, bin->waiting.size());
}

// Destroys what waits; the bins, their settings and the objects in use stay.
void Scaveno::Clear() {
    for (auto& [model, bin] : bins) {
        for (SceneObject* waiting : bin->waiting)
            waiting->Destroy();
        bin->waiting.clear();
    }
}

std::size_t Scaveno::NumWaiting() const {
    std::size_t number = 0;
    for (const auto& [model, bin] : bins)
        number += bin->waiting.size();
    return number;
}

}  // namespace zandrel
