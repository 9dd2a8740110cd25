#pragma once

#include <cstdint>
#include <string>

#include "protocol/TextLimits.h"

namespace zandrel {

/// The first message of the server, as JSON.
struct JoinRoomResponse {
    std::uint16_t playerID = 0;  // the id of the player's object
    std::string error;           // empty when the player is in; otherwise the connection ends

    static void Describe(auto& fields, auto& record) {
        fields("playerID", record.playerID);
        fields.Text("error", record.error, MAX_CHAT_BYTES);
    }
};

}  // namespace zandrel
