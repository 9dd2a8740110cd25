#pragma once

#include <cstddef>
#include <memory>
#include <vector>

namespace zandrel {

/// Owns things of one kind for as long as it lives and hands them out again, the one that came back last first.
template <class T>
class OPool {
public:
    /// `prepare` runs before the thing's own `OnSpawn`.
    template <class Prepare>
    T& Spawn(Prepare&& prepare) {
        if (freeList.empty()) {
            owned.push_back(std::make_unique<T>());
            freeList.push_back(owned.back().get());
        }
        T& thing = *freeList.back();
        freeList.pop_back();
        prepare(thing);
        thing.OnSpawn();
        return thing;
    }

    void Despawn(T& thing) {
        thing.OnDespawn();
        TakeBack(thing);
    }

    /// For what its parent has despawned already.
    void TakeBack(T& thing) {
        thing.EndUse();
        freeList.push_back(&thing);
    }

    /// How many wait to be used again.
    std::size_t Count() const { return freeList.size(); }

private:
    std::vector<std::unique_ptr<T>> owned;
    std::vector<T*> freeList;
};

}  // namespace zandrel
