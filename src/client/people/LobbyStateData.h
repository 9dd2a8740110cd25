#pragma once

#include "accounts/DataWrapper.h"
#include "client/metagame/ModeInformation.h"

namespace zandrel {

/// What a team is going to play, as its owner tells the others. Only what is chosen is written.
struct LobbyStateData {
    static DataWrapper::Json ToJson(const ModeInformation& mode) {
        DataWrapper::Json json = DataWrapper::Json::object();
        if (mode.teamSize > 0) json["teamSize"] = mode.teamSize;
        if (mode.roomMode != NetworkRoomMode::UNINITIALIZED) json["roomMode"] = static_cast<int>(mode.roomMode);
        if (!mode.stageId.empty()) json["stageId"] = mode.stageId;
        return json;
    }
    static ModeInformation Read(const DataWrapper& data) {
        ModeInformation mode;  // as it was told, also without a size
        mode.roomMode = static_cast<NetworkRoomMode>(data.GetNumberOrDefault("roomMode", 0));
        mode.teamSize = static_cast<int>(data.GetNumberOrDefault("teamSize", 0));
        mode.stageId = data.GetStringOrDefault("stageId", "").value_or("");
        return mode;
    }
};

}  // namespace zandrel
