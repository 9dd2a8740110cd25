/*
 * Builds one update from fixed values, the same at each call, for whoever needs a large message.
 * First come the fields of the update itself, then forty object states, then twenty events: four
 * kinds for each of four objects, and four single ones. The events refer mostly to objects among
 * the forty states, as they would in a real fight.
 */
#include "FullUpdate.h"

#include "protocol/Events.h"

namespace zandrel {

// The size that the header promises depends on the values as well as on the counts, because
// numbers written as varints take more bytes as they grow. Whoever changes a value or a text here
// may change the size.
ServerUpdate MakeFullUpdate() {
    ServerUpdate update;
    update.serverTime = 312.45F;
    update.lastIndex = 6200;
    update.ackClientToServerEventIndex = 6204;
    update.playerXVelocity = 2.5F;
    update.playerYVelocity = -1.25F;
    update.serverToClientRTT = 0.061F;
    update.playerIDToFollow = 1007;
    update.leaderID = 1031;
    for (std::uint16_t i = 0; i < 40; ++i) {
        // Number 2 stands at 14.5, 38.25 and has the ID 1002; the last ID is 1039. The cast is
        // needed because the sum is an int, which braces do not narrow silently.
        update.objectStates.push_back({12.5F + i, 40.25F - i, static_cast<std::uint16_t>(1000 + i), 312.4F});
    }

    std::uint32_t eventID = 900;
    // Takes any kind of event, as each converts to `UpdateEvent`, and numbers it in the order of
    // adding: the first gets 901, the last 920.
    const auto add = [&](UpdateEvent event) {
        event.eventID = ++eventID;
        update.updateEvents.push_back(std::move(event));
    };
    for (std::uint16_t id = 1000; id < 1004; ++id) {
        add(UseAbilityEvent{.serverObjectID = id,
                            .abilityType = AbilityType::CHAIN_LIGHTNING,
                            .xStartPosition = 12.5F,
                            .yStartPosition = 40,
                            .xDestination = 18,
                            .yDestination = 39.5F,
                            .metaLevel = 3});
        add(StatisticsEvent{.serverObjectID = id,
                            .statistics = {{StatisticType::HEALTH, 640},
                                           {StatisticType::WOOD, 35},
                                           {StatisticType::STONE, 12},
                                           {StatisticType::GOLD, 150},
                                           {StatisticType::CHARGING, 1}}});
        add(DeleteAbilityEvent{.serverObjectID = id, .xEndPosition = 17, .yEndPosition = 39, .endSimulationTime = 312});
        add(DeleteObjectEvent{.serverObjectID = id, .endSimulationTime = 312.4F});
    }
    // The ID lies outside the 1000 to 1039 of the states above, as for an object that is only now
    // created.
    add(CreateObjectEvent{.serverObjectID = 2400,
                          .objectType = ObjectType::THROWABLE_BOMB,
                          .xStartPosition = 12,
                          .yStartPosition = 40,
                          .xDestination = 18,
                          .yDestination = 39,
                          .startSimulationTime = 312.4F,
                          .teamID = 4,
                          .ownerID = 1003,
                          .statistics = {{StatisticType::HEALTH, 100}, {StatisticType::SPEED, 9}},
                          .metaLevel = 3,
                          .sourceAbility = AbilityType::BASIC});
    add(PlayerKilledEvent{.serverObjectID = 1012, .killerObjectID = 1003, .weaponAbilityType = AbilityType::BASIC});
    add(ChangePlayerStateEvent{.serverObjectID = 1012, .state = PlayerState::DEAD, .xPosition = 17, .yPosition = 39});
    add(ChatEvent{.serverObjectID = 1012, .freeChatMessage = "well fought, all!!"});
    return update;
}

}  // namespace zandrel
