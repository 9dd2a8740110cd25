#pragma once

#include <cstdint>
#include <vector>

#include "protocol/Message.h"
#include "protocol/MovementLimitedFlags.h"
#include "protocol/ObjectState.h"
#include "protocol/UpdateEvent.h"

namespace zandrel {

/// What the server tells one player after a simulation step.
struct ServerUpdate : Message<ServerUpdate> {
    // An update stays below this many bytes, so that it travels as one datagram.
    static constexpr int SIZE_LIMIT = 1024;

    std::vector<ObjectState> objectStates;
    float serverTime = 0;                           // seconds of the simulation's clock
    std::uint32_t lastIndex = 0;                    // the player's last movement command that the server has applied
    std::uint32_t ackClientToServerEventIndex = 0;  // the player's last event that the server has consumed
    std::vector<UpdateEvent> updateEvents;
    float playerXVelocity = 0;
    float playerYVelocity = 0;
    float serverToClientRTT = 0;             // seconds
    std::uint16_t playerIDToFollow = 0;      // whose surroundings this update shows
    bool serverControllingPosition = false;  // the client takes the server's position in place of its prediction
    MovementLimitedFlags movementLimitedFlags = MovementLimitedFlags::None;
    std::uint16_t leaderID = 0;  // 0 for none

    static void Describe(auto& fields, auto& message) {
        fields("objectStates", message.objectStates);
        fields("serverTime", message.serverTime);
        fields("lastIndex", message.lastIndex);
        fields.Varint("ackClientToServerEventIndex", message.ackClientToServerEventIndex);
        fields("updateEvents", message.updateEvents);
        fields("playerXVelocity", message.playerXVelocity);
        fields("playerYVelocity", message.playerYVelocity);
        fields("serverToClientRTT", message.serverToClientRTT);
        fields("playerIDToFollow", message.playerIDToFollow);
        fields("serverControllingPosition", message.serverControllingPosition);
        if (fields.version >= 110) fields("movementLimitedFlags", message.movementLimitedFlags);
        fields("leaderID", message.leaderID);
    }
};

}  // namespace zandrel
