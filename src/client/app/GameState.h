#pragma once

namespace zandrel {

/// Where the client is. What the server plays is told by `NetworkGameMode` and `NetworkGameState`.
enum class GameState {
    LOBBY = 0,
    OFFLINE_CONNECTING = 1,
    OFFLINE_WAITING_FOR_PLAYERS = 2,
    OFFLINE_PLAYING = 3,
    ONLINE_CONNECTING = 4,
    ONLINE_WAITING_FOR_PLAYERS = 5,
    ONLINE_PLAYING = 6,
    DEATH = 7,
    END_ROUND = 8,
    ENDING_SCREEN = 9,
    SHUTDOWN = 10,
    FAILED_TO_CONNECT = 11,
};

/// In a match on this machine, from its waiting area on.
constexpr bool IsOfflineMatch(GameState state) {
    return state == GameState::OFFLINE_WAITING_FOR_PLAYERS || state == GameState::OFFLINE_PLAYING;
}
/// The same with other people.
constexpr bool IsOnlineMatch(GameState state) {
    return state == GameState::ONLINE_WAITING_FOR_PLAYERS || state == GameState::ONLINE_PLAYING;
}
/// In any match, after its waiting area.
constexpr bool IsPlaying(GameState state) {
    return state == GameState::OFFLINE_PLAYING || state == GameState::ONLINE_PLAYING;
}
/// In any match, from its waiting area on.
constexpr bool IsMatch(GameState state) {
    return IsOfflineMatch(state) || IsOnlineMatch(state);
}

}  // namespace zandrel
