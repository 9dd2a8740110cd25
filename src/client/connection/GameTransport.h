#pragma once

namespace zandrel {

/// How messages travel between a client and a game server.
enum class GameTransport {
    UDP,
    /// For networks that let no datagrams through.
    WEB_SOCKET,
};

}  // namespace zandrel
