#pragma once

#include <cstdint>
#include <vector>

#include "protocol/events/RotationEnum.h"
#include "protocol/events/StatisticValue.h"
#include "schema/Types.h"

namespace zandrel {

/// An object that a player sees for the first time. Client and server also keep it as the creation record of each
/// of their objects.
struct CreateObjectEvent {
    std::uint16_t serverObjectID = 0;
    ObjectType objectType = ObjectType::UNINITIALIZED;
    float xStartPosition = 0;  // where the object is now
    float yStartPosition = 0;
    float xDestination = 0;  // where a bullet flies to; the start for what does not travel
    float yDestination = 0;
    float startSimulationTime = 0;
    std::uint16_t teamID = 0;
    std::uint16_t ownerID = 0;  // who built, fired or dropped it; 0 for none
    RotationEnum rotation = RotationEnum::ZERO;
    std::vector<StatisticValue> statistics;
    std::vector<MetaID> subItems;  // what a dropped item or a chest gives when it is collected
    std::uint8_t metaLevel = 0;
    AbilityType sourceAbility = AbilityType::UNINITIALIZED;  // the ability that made it
    bool isFromMapTemplate = false;  // both sides build such an object themselves, and it is never announced
    std::uint16_t extraBits = 0;     // the look of its map cell

    static void Describe(auto& fields, auto& event) {
        fields("serverObjectID", event.serverObjectID);
        fields("objectType", event.objectType);
        fields("xStartPosition", event.xStartPosition);
        fields("yStartPosition", event.yStartPosition);
        fields("xDestination", event.xDestination);
        fields("yDestination", event.yDestination);
        fields("startSimulationTime", event.startSimulationTime);
        fields("teamID", event.teamID);
        fields("ownerID", event.ownerID);
        fields("rotation", event.rotation);
        fields("statistics", event.statistics);
        fields("subItems", event.subItems);
        fields("metaLevel", event.metaLevel);
        fields("sourceAbility", event.sourceAbility);
        fields.Local("isFromMapTemplate", event.isFromMapTemplate);
        fields.Local("extraBits", event.extraBits);
    }
};

}  // namespace zandrel
