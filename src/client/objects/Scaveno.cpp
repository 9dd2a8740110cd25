#include "client/objects/Scaveno.h"

#include "client/objects/ScavenoRecyclableObject.h"
#include "engine/draw/Particles.h"
#include "engine/scene/Scene.h"

namespace zandrel {

/// What lies unused of one template; the one given back last is taken first.
struct Scaveno::Bin {
    std::vector<SceneObject*> waiting;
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
    if (!bin) bin = std::make_unique<Bin>();
    return *bin;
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

SceneObject& Scaveno::Spawn(const Template& model, Vector3 position, float degrees, const BeforeSpawn& beforeSpawn,
                            SceneObject* parent) {
    SceneObject& taken = Take(model);
    if (beforeSpawn) {
        try {
            beforeSpawn(taken);
        } catch (...) {
            BinOf(model).waiting.push_back(&taken);
            throw;
        }
    }
    taken.SetParent(parent, SceneObject::Keep::LOCAL);
    taken.transform.SetLocalPosition(position);
    taken.transform.SetLocalRotation(degrees);
    taken.transform.SetLocalScale(1);  // its last life may have ended while it swelled
    taken.SetActive(true);

    const std::vector<ScavenoRecyclableObject*> listeners = ListenersOf(taken);
    for (const auto* listener : listeners)
        listener->onSpawnedEvent.Raise();
    for (const auto* listener : listeners)
        listener->onAddedToSceneEvent.Raise();

    const auto* particles = taken.Find<Particles>();
    if (particles && !particles->loops) DespawnAfterDelay(taken, particles->lifetime.to + particles->duration);
    return taken;
}

void Scaveno::Prepare(const Template& model) {
    if (BinOf(model).waiting.empty()) BinOf(model).waiting.push_back(&Take(model));
}

void Scaveno::Despawn(SceneObject* pooled) {
    if (!pooled || pooled->IsDestroyed() || IsWaiting(*pooled)) return;
    const auto bin = bins.find(pooled->model);
    if (bin == bins.end()) return pooled->Destroy();

    pooled->SetActive(false);
    pooled->SetParent(&object, SceneObject::Keep::LOCAL);
    const std::vector<ScavenoRecyclableObject*> listeners = ListenersOf(*pooled);
    for (auto listener = listeners.rbegin(); listener != listeners.rend(); ++listener)
        (*listener)->onDespawnedEvent.Raise();
    EndUseOfAll(*pooled);
    bin->second->waiting.push_back(pooled);
}

void Scaveno::DespawnAfterDelay(SceneObject& pooled, float seconds) {
    Start(DespawnLater(&pooled, seconds));
}

Routine Scaveno::DespawnLater(Ref<SceneObject> use, float seconds) {
    co_await Seconds(seconds);
    Despawn(use.Get());
}

void Scaveno::ForceCullOfExcessObjectsNow() {
    for (auto& [model, bin] : bins) {
        while (bin->waiting.size() > 1) {
            bin->waiting.back()->Destroy();
            bin->waiting.pop_back();
        }
    }
}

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
