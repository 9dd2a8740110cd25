#pragma once

#include <string>
#include <string_view>

namespace zandrel {

class Scene;

/// The pages around the game that the player's browser opens, as the program has been told: `hub.webPages`.
/// An empty one does not exist. What the player's host has of its own it names in its `abConfig`, such as
/// "community_page".
struct WebPages {
    explicit WebPages(Scene& /*owner*/) {}

    std::string game = "zandrel://play";  // for links to friends; this one opens the game itself
    std::string appleStore;
    std::string appleStoreID;  // the game's number there
    std::string playStore;
};

/// A word as a part of an address: whatever could mean more than itself is encoded.
std::string EncodeForAddress(std::string_view word);

}  // namespace zandrel
