/*
 * Keeps the layer names in a list whose positions are the layer numbers, so replacing the list
 * changes what a number stands for. A rejected list leaves the old names in place.
 */
#include "engine/draw/Layers.h"

#include <algorithm>
#include <stdexcept>

namespace zandrel {

void Layers::Set(std::vector<std::string> newNames) {
    if (newNames.empty() || newNames.size() > MAX) throw std::invalid_argument("Layers: 1 to 64 names are needed");
    names = std::move(newNames);
}

int Layers::Find(std::string_view name) const {
    const auto place = std::find(names.begin(), names.end(), name);
    if (place == names.end()) throw std::invalid_argument("There is no sorting layer '" + std::string(name) + "'");
    return static_cast<int>(place - names.begin());
}

}  // namespace zandrel
