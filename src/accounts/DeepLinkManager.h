#pragma once

#include <map>
#include <optional>
#include <string>

#include "core/Signal.h"

namespace zandrel {

/// What the links said with which the game was opened, such as "?room=us004711". A later one adds to it.
class DeepLinkManager {
public:
    /// None for a word without "=".
    using Value = std::optional<std::string>;

    /// False for what is no link.
    bool OnDeepLinkActivated(const std::string& absoluteURL);

    const std::map<std::string, Value>& Parameters() const { return parameters; }
    void SetParameter(const std::string& key, const Value& value);
    void RemoveParameter(const std::string& key) { parameters.erase(key); }
    Signal<const std::string&, const Value&> ParameterChanged;

private:
    std::map<std::string, Value> parameters;
};

}  // namespace zandrel
