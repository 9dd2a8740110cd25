#pragma once

#include "protocol/ConnectionProperties.h"
#include "protocol/PlayerProperties.h"

namespace zandrel {

/// The first message of a client, as JSON. Binary updates follow once it is answered.
struct JoinRoomRequest {
    ConnectionProperties connectionProperties;
    PlayerProperties playerProperties;

    static void Describe(auto& fields, auto& record) {
        fields("connectionProperties", record.connectionProperties);
        fields("playerProperties", record.playerProperties);
    }
};

}  // namespace zandrel
