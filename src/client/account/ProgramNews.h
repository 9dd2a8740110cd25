#pragma once

#include <string>

#include "accounts/DeepLinkManager.h"
#include "client/connection/GameTransport.h"

namespace zandrel {

class IGoogleSignIn;
class Scene;

/// What the program has to tell every client that it starts: `hub.programNews`.
struct ProgramNews {
    explicit ProgramNews(Scene& /*owner*/) {}

    /// False when what the player earns is forgotten at the end, since the disk cannot be written.
    bool isProgressKept = true;
    /// True when what was earned before could not be read any more. It was put aside.
    bool wasProgressDamaged = false;
    /// With what the game was opened, such as the code of a friend's room.
    DeepLinkManager links;
    /// None where a machine has no such window.
    IGoogleSignIn* googleSignIn = nullptr;
    /// How matches with others are played.
    GameTransport transport = GameTransport::UDP;
    /// Behind the names of single game servers, such as "play.example.org"; empty: they have none.
    std::string gameServerDomain;
};

}  // namespace zandrel
