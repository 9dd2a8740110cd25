#pragma once

#include <vector>

#include "core/CompleteTable.h"
#include "protocol/NetworkRoomMode.h"
#include "schema/Types.h"

namespace zandrel {

class SharedGameManager;

/// What is played in a room of one mode.
struct RoomMode {
    NetworkRoomMode mode = NetworkRoomMode::UNINITIALIZED;
    NetworkGameMode gameMode = NetworkGameMode::UNINITIALIZED;
    NetworkGameMode waitingGame = NetworkGameMode::WAITING_KILLS;
    NetworkRoomMode training = NetworkRoomMode::UNINITIALIZED;  // the room to practise in
    /// The catalogue item that configures the mode, and the object in it that drives the mode; none where the program
    /// does so alone.
    MetaID item = MetaID::UNINITIALIZED;
    ObjectType object = ObjectType::UNINITIALIZED;
    /// Only the configured object tells the game mode; who asks for it by the room, or the other way round, gets none.
    bool isGameModeHidden = false;
};

inline constexpr RoomMode ROOM_MODES[] = {
    {.mode = NetworkRoomMode::UNINITIALIZED},
    {.mode = NetworkRoomMode::ROYALE_MODE,
     .gameMode = NetworkGameMode::ROYALE_MODE,
     .training = NetworkRoomMode::ROYALE_TRAINING,
     .item = MetaID::GAME_MODE_ROYALE,
     .object = ObjectType::GAME_MODE_ROYALE},
    {.mode = NetworkRoomMode::HOLD_THE_GOLD,
     .gameMode = NetworkGameMode::HOLD_THE_GOLD,
     .training = NetworkRoomMode::GOLD_TRAINING},
    {.mode = NetworkRoomMode::ROYALE_TRAINING,
     .gameMode = NetworkGameMode::ROYALE_TRAINING,
     .waitingGame = NetworkGameMode::ROYALE_TRAINING,
     .training = NetworkRoomMode::ROYALE_TRAINING,
     .item = MetaID::GAME_MODE_ROYALE_TRAINING,
     .object = ObjectType::GAME_MODE_ROYALE_TRAINING},
    {.mode = NetworkRoomMode::GOLD_TRAINING,
     .gameMode = NetworkGameMode::GOLD_TRAINING,
     .waitingGame = NetworkGameMode::GOLD_TRAINING,
     .training = NetworkRoomMode::GOLD_TRAINING},
    {.mode = NetworkRoomMode::DEFENSE,
     .gameMode = NetworkGameMode::DEFENSE,
     .waitingGame = NetworkGameMode::DEFENSE,
     .training = NetworkRoomMode::DEFENSE},
    {.mode = NetworkRoomMode::TUTORIAL, .gameMode = NetworkGameMode::TUTORIAL},
    {.mode = NetworkRoomMode::RVB,
     .gameMode = NetworkGameMode::RED_VS_BLUE_MODE,
     .waitingGame = NetworkGameMode::WAITING_RVB,
     .training = NetworkRoomMode::RVB},
    {.mode = NetworkRoomMode::WAR,
     .gameMode = NetworkGameMode::WAR,
     .item = MetaID::GAME_MODE_WAR,
     .object = ObjectType::GAME_MODE_WAR,
     .isGameModeHidden = true},
};

/// A number that is no mode, as the network may bring, reads as UNINITIALIZED.
constexpr const RoomMode& RoomModeOf(NetworkRoomMode mode) {
    return CompleteTable<ROOM_MODES, &RoomMode::mode>()[mode];
}

/// How many are a team in such a room: as its mode is configured, else as it was asked for.
int TeamSizeIn(const SharedGameManager& side, NetworkRoomMode mode, int wished);

/// Who may start the match of a private room, of the people in it, by their actor numbers: its owner, or while they are
/// away whoever has been there longest. 0 for nobody. Client and server ask the same.
int WhoMayStart(int owner, const std::vector<int>& people);

}  // namespace zandrel
