#pragma once

namespace zandrel {

/// Who decides where online matches are played.
enum class GameServerName {
    AUTO,     // the backend, for each room anew
    OFFLINE,  // nobody: matches are played on this machine
    LOCAL,    // a developer's own server, on this machine
    STAGING01,
    STAGING02,
    STAGING03,
    STAGING04,
    STAGING05,
    RELEASE01,
    RELEASE02,
    RELEASE03,
};

}  // namespace zandrel
