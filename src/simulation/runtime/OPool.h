#pragma once

#include <cstddef>
#include <memory>
#include <queue>
#include <vector>

namespace zandrel {

/// Owns things of one kind for as long as it lives and hands them out again, the one that came back last first. What it
/// has not handed out, or has back already, it doesn't take.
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
        thing.Pool = this;
        prepare(thing);
        thing.OnSpawn();
        return thing;
    }

    void Despawn(T& thing) {
        if (thing.Pool != this) return;
        thing.OnDespawn();
        TakeBack(thing);
    }

    /// For what its parent has despawned already.
    void TakeBack(T& thing) {
        if (thing.Pool != this) return;
        thing.Pool = nullptr;
        thing.EndUse();
        freeList.push_back(&thing);
    }

    /// How many wait to be used again.
    std::size_t Count() const { return freeList.size(); }

    /// An empty pool of the same kind.
    OPool Clone() const { return {}; }

    /// Gives the thing back to its own pool.
    static void Free(T& thing) {
        if (thing.Pool) thing.Pool->Despawn(thing);
    }
    /// Frees what the slot holds before it takes the other.
    static void SafeReplace(T*& slot, T* thing) {
        if (slot) Free(*slot);
        slot = thing;
    }
    static void DrainQueue(std::queue<T*>& things) {
        for (; !things.empty(); things.pop())
            Free(*things.front());
    }

private:
    std::vector<std::unique_ptr<T>> owned;
    std::vector<T*> freeList;
};

}  // namespace zandrel
