/*
 * Collects the named values of one event in calls that can be chained; `Add` refuses a name that
 * is already there, while `Set` overwrites it.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <stdexcept>
#include <string>
#include <variant>

#include "core/OrderedMap.h"

namespace zandrel {

/// The parameters of one analytics event.
class EventParameters {
public:
    using Value = std::variant<std::string, std::int64_t, double>;

    EventParameters& Add(const std::string& name, Value value) {
        if (parameters.Contains(name)) throw std::invalid_argument("EventParameters already holds " + name);
        parameters.Set(name, std::move(value));
        return *this;
    }
    /// Adds or replaces.
    EventParameters& Set(const std::string& name, std::int64_t number) {
        parameters.Set(name, number);
        return *this;
    }
    // Without a text nothing is added and the name stays free. An empty string is still a text: it
    // is added, and throws if the name is taken.
    EventParameters& AddIfNotNull(const std::string& name, const std::optional<std::string>& text) {
        return text ? Add(name, *text) : *this;
    }
    const OrderedMap<std::string, Value>& GetDictionary() const { return parameters; }

private:
    OrderedMap<std::string, Value> parameters;
};

}  // namespace zandrel
