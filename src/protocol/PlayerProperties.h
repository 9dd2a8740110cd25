#pragma once

#include <cstdint>
#include <string>

#include "protocol/Message.h"
#include "protocol/TextLimits.h"
#include "schema/Types.h"

namespace zandrel {

/// What a client says about its player when it joins. Nothing here is verified.
struct PlayerProperties : Message<PlayerProperties> {
    std::int32_t gameVersion = 0;  // the protocol version
    AbilityType desiredAbilityType = AbilityType::UNINITIALIZED;
    ObjectType desiredPlayerType = ObjectType::UNINITIALIZED;
    std::uint8_t desiredPlayerSkin = 0;
    MetaID selectedTombstone = MetaID::UNINITIALIZED;
    std::int32_t configurationVersion = 0;
    std::uint32_t configurationHash = 0;
    std::string teamName;  // empty for who plays alone
    std::string userID;    // empty for who is not signed in
    std::string chosenName;

    static void Describe(auto& fields, auto& message) {
        fields("gameVersion", message.gameVersion);
        fields("desiredAbilityType", message.desiredAbilityType);
        fields("desiredPlayerType", message.desiredPlayerType);
        fields("desiredPlayerSkin", message.desiredPlayerSkin);
        fields("selectedTombstone", message.selectedTombstone);
        fields("configurationVersion", message.configurationVersion);
        fields("configurationHash", message.configurationHash);
        fields.Text("teamName", message.teamName, MAX_NAME_BYTES);
        fields.Text("userID", message.userID, MAX_NAME_BYTES);
        fields.Text("chosenName", message.chosenName, MAX_NAME_BYTES);
    }
};

}  // namespace zandrel
