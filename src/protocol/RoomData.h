#pragma once

#include <cstdint>
#include <string>

#include "protocol/RoomProperties.h"
#include "protocol/TextLimits.h"

namespace zandrel {

/// A room as the backend knows it. Travels as JSON only.
struct RoomData {
    std::string appID;
    std::int32_t appVersion = 0;  // the game version
    std::string roomID;
    std::string region;
    std::string address;  // empty when the backend chooses the server
    std::int32_t maxPlayers = 0;
    std::int32_t emptyRoomTtl = 0;  // milliseconds that an empty room is kept
    bool visible = true;
    bool open = true;
    std::int64_t creationTime = 0;
    RoomProperties properties;

    static void Describe(auto& fields, auto& record) {
        fields.Text("appID", record.appID, MAX_NAME_BYTES);
        fields("appVersion", record.appVersion);
        fields.Text("roomID", record.roomID, MAX_NAME_BYTES);
        fields.Text("region", record.region, MAX_NAME_BYTES);
        fields.Text("address", record.address, MAX_NAME_BYTES);
        fields("maxPlayers", record.maxPlayers);
        fields("emptyRoomTtl", record.emptyRoomTtl);
        fields("visible", record.visible);
        fields("open", record.open);
        fields("creationTime", record.creationTime);
        fields("properties", record.properties);
    }
};

}  // namespace zandrel
