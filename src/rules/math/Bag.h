#pragma once

#include <cstddef>
#include <vector>

#include "rules/math/SimpleRNG.h"

namespace zandrel {

/// Items that are drawn without being put back.
template <class T>
class Bag {
public:
    explicit Bag(SimpleRNG& generator) : simpleRNG(generator) {}

    std::size_t Count() const { return items.size(); }
    void Add(const T& item) { items.push_back(item); }
    void AddRange(const std::vector<T>& added) { items.insert(items.end(), added.begin(), added.end()); }
    void Clear() { items.clear(); }
    /// Throws when the bag is empty.
    T Grab() {
        const std::size_t index = simpleRNG.GetIndexForList(items);
        const T item = items.at(index);
        items.erase(items.begin() + static_cast<std::ptrdiff_t>(index));
        return item;
    }

private:
    std::vector<T> items;
    SimpleRNG& simpleRNG;
};

}  // namespace zandrel
