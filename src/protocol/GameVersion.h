#pragma once

namespace zandrel {

/// Servers compare it, and it chooses the form of the messages. The build sets it.
extern const int GAME_VERSION;

}  // namespace zandrel
