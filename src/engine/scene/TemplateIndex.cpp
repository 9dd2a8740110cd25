/*
 * Maps names to templates without copying either: the keys are views of each template's own name,
 * so the templates must outlive the index.
 */
#include "engine/scene/TemplateIndex.h"

#include <stdexcept>

#include "engine/scene/Template.h"

namespace zandrel {

void TemplateIndex::Add(const Template& added) {
    if (!byName.emplace(added.name, &added).second) {
        throw std::logic_error("Two templates are called '" + added.name + "'");
    }
}

const Template* TemplateIndex::Find(std::string_view name) const {
    const auto place = byName.find(name);
    return place == byName.end() ? nullptr : place->second;
}

}  // namespace zandrel
