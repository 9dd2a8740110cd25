/*
 * Collects names with their values for filling in a text, sorted by name. Both ways of filling it
 * go through the same check, so a name that is given twice throws instead of replacing the earlier
 * value.
 */
#pragma once

#include <initializer_list>
#include <map>
#include <stdexcept>
#include <string>
#include <utility>

namespace zandrel {

/// What stands for the {names} of one text: `TokenParameters{{"count", "3"}}`.
class TokenParameters {
public:
    using Dictionary = std::map<std::string, std::string, std::less<>>;

    TokenParameters() = default;
    TokenParameters(std::initializer_list<std::pair<std::string, std::string>> tokens) {
        for (const auto& [name, value] : tokens)
            Add(name, value);
    }

    /// Each name once.
    void Add(const std::string& name, std::string value) {
        // The map keeps its entry when the name is taken, so the first value is still there after
        // the throw.
        if (!parameters.emplace(name, std::move(value)).second) {
            throw std::invalid_argument("TokenParameters has the name already: " + name);
        }
    }
    const Dictionary& GetDictionary() const { return parameters; }

private:
    Dictionary parameters;
};

}  // namespace zandrel
