#pragma once

#include <cstdint>

#include "schema/Types.h"

namespace zandrel {

/// The match's mode and state. From a client: the wish to change them.
struct SetGameModeAndGameStateEvent {
    NetworkGameMode networkGameMode = NetworkGameMode::UNINITIALIZED;
    NetworkGameState networkGameState = NetworkGameState::UNINITIALIZED;
    float startTime = 0;
    float endTime = 0;
    std::uint32_t randomSeed = 0;   // for the choices that client and server make alike
    std::uint16_t numPlayers = 0;   // from a client the number of bots wanted
    std::uint32_t templateCRC = 0;  // the server's sum over the map, for comparison

    static void Describe(auto& fields, auto& event) {
        fields("networkGameMode", event.networkGameMode);
        fields("networkGameState", event.networkGameState);
        fields("startTime", event.startTime);
        fields("endTime", event.endTime);
        fields("randomSeed", event.randomSeed);
        fields("numPlayers", event.numPlayers);
        fields("templateCRC", event.templateCRC);
    }
};

}  // namespace zandrel
