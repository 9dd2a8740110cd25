#pragma once

#include <cstddef>
#include <memory>
#include <stdexcept>
#include <unordered_map>
#include <utility>
#include <vector>

namespace zandrel {

/// A map that is walked in the order of insertion and may change while it is walked: an entry that was erased is not
/// visited any more, one that was added is visited at the end. An erased value lives until the last walk has ended.
template <class Key, class Value>
class OrderedMap {
    struct Node {
        std::pair<const Key, Value> entry;
        bool erased = false;
    };

    template <class Map, class Entry>
    class Walk {
    public:
        Walk(Map* walked, std::size_t start) : map(walked), index(start) {
            ++map->walks;
            SkipErased();
        }
        Walk(const Walk& other) : map(other.map), index(other.index) { ++map->walks; }
        Walk& operator=(const Walk&) = delete;
        ~Walk() {
            if (--map->walks == 0 && map->numErased > 0) map->Compact();
        }
        Entry& operator*() const { return map->nodes[index]->entry; }
        Entry* operator->() const { return &map->nodes[index]->entry; }
        Walk& operator++() {
            ++index;
            SkipErased();
            return *this;
        }
        struct End {};
        bool operator==(End) const { return index >= map->nodes.size(); }

    private:
        void SkipErased() {
            while (index < map->nodes.size() && IsHole(map->nodes[index]))
                ++index;
        }
        Map* map;
        std::size_t index;
    };

public:
    using Iterator = Walk<OrderedMap, std::pair<const Key, Value>>;
    using ConstIterator = Walk<const OrderedMap, const std::pair<const Key, Value>>;

    OrderedMap() = default;
    OrderedMap(const OrderedMap& other) {
        for (const auto& [key, value] : other)
            Set(key, value);
    }
    OrderedMap(OrderedMap&& other) noexcept { Swap(other); }
    OrderedMap& operator=(OrderedMap other) {
        if (walks == 0) {
            Swap(other);
            return *this;
        }
        Clear();  // what is visited right now stays until the walk has ended
        for (auto& [key, value] : other)
            Append(key, std::move(value));
        return *this;
    }

    Iterator begin() { return Iterator(this, 0); }
    typename Iterator::End end() { return {}; }
    ConstIterator begin() const { return ConstIterator(this, 0); }
    typename ConstIterator::End end() const { return {}; }

    std::size_t Size() const { return places.size(); }
    bool Empty() const { return places.empty(); }
    bool Contains(const Key& key) const { return places.contains(key); }

    Value* Find(const Key& key) {
        const auto place = places.find(key);
        return place == places.end() ? nullptr : &nodes[place->second]->entry.second;
    }
    const Value* Find(const Key& key) const { return const_cast<OrderedMap*>(this)->Find(key); }

    Value& At(const Key& key) {
        if (Value* value = Find(key)) return *value;
        throw std::out_of_range("OrderedMap: no such key");
    }
    const Value& At(const Key& key) const { return const_cast<OrderedMap*>(this)->At(key); }

    Value Get(const Key& key, Value absent) const {
        const Value* value = Find(key);
        return value ? *value : absent;
    }

    /// The value of the key, made at the end of the order when there is none.
    Value& operator[](const Key& key) {
        if (Value* value = Find(key)) return *value;
        return Append(key, Value());
    }

    /// Replaces the value in its place, or appends it.
    Value& Set(const Key& key, Value value) {
        if (Value* old = Find(key)) return *old = std::move(value);
        return Append(key, std::move(value));
    }

    bool Erase(const Key& key) {
        const auto place = places.find(key);
        if (place == places.end()) return false;
        std::unique_ptr<Node>& node = nodes[place->second];
        places.erase(place);
        ++numErased;
        node->erased = true;
        if (walks > 0) return true;
        const std::unique_ptr<Node> gone = std::move(node);  // freed last: its destructor may come back to this map
        // Holes are cheap to walk over; closing them after each removal would not be.
        if (numErased > nodes.size() / 2) Compact();
        return true;
    }

    void Clear() {
        for (auto& node : nodes) {
            if (node) node->erased = true;
        }
        numErased = nodes.size();
        places.clear();
        if (walks == 0) Compact();
    }

private:
    static bool IsHole(const std::unique_ptr<Node>& node) { return !node || node->erased; }

    Value& Append(const Key& key, Value value) {
        places.emplace(key, nodes.size());
        nodes.push_back(std::unique_ptr<Node>(new Node{{key, std::move(value)}}));
        return nodes.back()->entry.second;
    }

    void Compact() const {
        std::vector<std::unique_ptr<Node>> kept;
        kept.reserve(places.size());
        std::vector<std::unique_ptr<Node>> gone;  // freed last, as above
        for (auto& node : nodes) {
            if (IsHole(node)) {
                gone.push_back(std::move(node));
                continue;
            }
            places.find(node->entry.first)->second = kept.size();
            kept.push_back(std::move(node));
        }
        nodes = std::move(kept);
        numErased = 0;
    }

    void Swap(OrderedMap& other) noexcept {
        std::swap(nodes, other.nodes);
        std::swap(places, other.places);
        std::swap(numErased, other.numErased);
    }

    // Mutable, since the end of a walk over a constant map may close the holes that others left meanwhile.
    mutable std::vector<std::unique_ptr<Node>> nodes;
    mutable std::unordered_map<Key, std::size_t> places;
    mutable std::size_t numErased = 0;
    mutable std::size_t walks = 0;
};

}  // namespace zandrel
