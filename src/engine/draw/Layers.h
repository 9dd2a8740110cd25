#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace zandrel {

/// The sorting layers of a game by name, from back to front. What lies on a later one covers all earlier ones.
class Layers {
public:
    static constexpr std::size_t MAX = 64;

    /// Once at start, before anything is put on a layer.
    void Set(std::vector<std::string> newNames);
    /// Throws for a name that the game has not set.
    int Find(std::string_view name) const;
    const std::string& NameOf(int layer) const { return names.at(static_cast<std::size_t>(layer)); }

private:
    std::vector<std::string> names{"Default"};
};

}  // namespace zandrel
