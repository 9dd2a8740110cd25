#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <unordered_map>

namespace zandrel {

class Template;

/// Finds templates by the names that game data uses. Two of one name are an error at start.
class TemplateIndex {
public:
    TemplateIndex() = default;
    TemplateIndex(std::initializer_list<const Template*> templates) {
        for (const Template* each : templates)
            Add(*each);
    }

    void Add(const Template& added);
    /// None for a name that no template has, whatever the name contains.
    const Template* Find(std::string_view name) const;

private:
    std::unordered_map<std::string_view, const Template*> byName;
};

}  // namespace zandrel
