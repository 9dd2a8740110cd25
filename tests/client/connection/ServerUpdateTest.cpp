/*
 * Hands made-up server updates to a client in a running match and checks what it applies, what it
 * drops and what it confirms. The made updates carry a server time just after the last one
 * received, and compete with those of the match for the one place where the next update waits. The
 * first test therefore tries until its update is taken, while the others put null there first and
 * call Update() themselves, so that no frame comes between.
 */
#include <gtest/gtest.h>

#include "client/connection/ClientNetworkManager.h"
#include "client/connection/ServerNetworkHandler.h"
#include "client/player/PlayerHandler.h"
#include "client/player/PlayingClient.h"
#include "protocol/ServerUpdate.h"
#include "protocol/UpdateEvent.h"
#include "protocol/events/ChatEvent.h"
#include "protocol/events/CreateObjectEvent.h"
#include "protocol/events/DisconnectPlayerEvent.h"
#include "protocol/events/SetDefenseModeStateEvent.h"
#include "protocol/events/UseAbilityEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"

namespace zandrel {
namespace {

TEST(ServerUpdateTest, WhoIsSentAwayTakesNothingOfTheMatchAlong) {
    PlayingClient client(ObjectType::WIZARD, {});
    GameManager& hub = *client.hub;
    const auto send = [&hub] {
        // The events are numbered on from the last one acknowledged: after 7 the farewell is 8 and
        // the tree 9. This is read anew at each try, because the frames between two tries may
        // bring further events.
        std::uint32_t number = hub.lastAcknowledgedServerToClientIndex;
        auto update = std::make_unique<ServerUpdate>();
        update->serverTime = hub.lastReceivedServerTime + 0.01F;
        update->updateEvents.emplace_back(DisconnectPlayerEvent{DisconnectReason::PrivateRoomInactivity});
        // The tree follows the farewell in the same update. If the rest were still applied after
        // leaving, the tree would be left over in the lobby, and the count of objects at the end
        // would not be 0.
        update->updateEvents.emplace_back(CreateObjectEvent{.serverObjectID = 20000, .objectType = ObjectType::TREE});
        for (UpdateEvent& event : update->updateEvents)
            event.eventID = ++number;
        return hub.networkManager->SetNextServerUpdateToReceive(std::move(update));
    };
    while (!send())
        client.Frame();  // another one waits already
    client.Frame();
    EXPECT_EQ(hub.gameState, GameState::LOBBY);
    EXPECT_EQ(hub.allGameObjects.Size(), 0);
}

TEST(ServerUpdateTest, WhatMayGetLostIsNotTakenForMore) {
    PlayingClient client(ObjectType::WIZARD, {});
    GameManager& hub = *client.hub;
    std::vector<UpdateEventType> applied;
    hub.networkManager->EventApplied.Add([&](const UpdateEvent& event) { applied.push_back(event.Type()); });
    auto update = std::make_unique<ServerUpdate>();
    update->serverTime = hub.lastReceivedServerTime + 0.01F;
    // Neither event is given a number here, yet the outcome differs by type: the chat event is
    // applied and the mode state is not.
    update->updateEvents.emplace_back(SetDefenseModeStateEvent{});
    update->updateEvents.emplace_back(ChatEvent{});
    hub.networkManager->SetNextServerUpdateToReceive(nullptr);
    hub.networkManager->SetNextServerUpdateToReceive(std::move(update));
    hub.networkManager->Update();
    EXPECT_EQ(applied, std::vector{UpdateEventType::ChatEvent});
}

TEST(ServerUpdateTest, WhatWasDrunkThereIsDrunkHereThoughAStunStillLasts) {
    PlayingClient client(ObjectType::WIZARD, {});
    GameManager& hub = *client.hub;
    SharedAbilityHandler& abilities = hub.localPlayer->Abilities();
    abilities.AddAbilityToCurrentAbilities(AbilityType::HEALTH_POTION, 1, 3);
    // The stun is still there when the update arrives, and the end of the drink must count all the
    // same: of 3 uses 2 remain.
    abilities.AddStatusEffect({.effectType = StatusEffectType::STUN, .amountPerTick = 1, .ticksLeft = 4});
    auto update = std::make_unique<ServerUpdate>();
    update->serverTime = hub.lastReceivedServerTime + 0.01F;
    update->updateEvents.emplace_back(
        UseAbilityEvent{.serverObjectID = static_cast<std::uint16_t>(hub.localPlayer->ServerObjectID()),
                        .abilityType = AbilityType::HEALTH_POTION,
                        .action = AbilityAction::END});
    hub.networkManager->SetNextServerUpdateToReceive(nullptr);
    hub.networkManager->SetNextServerUpdateToReceive(std::move(update));
    hub.networkManager->Update();
    EXPECT_EQ(abilities.GetUsesRemainingForAbility(AbilityType::HEALTH_POTION), 2);
}

/// Who watches has nothing else to say, and the server sends nothing new before it knows of the old.
TEST(ServerUpdateTest, AConfirmationThatWasLostIsRepeated) {
    PlayingClient client(ObjectType::WIZARD, {});
    GameManager& hub = *client.hub;
    client::ServerNetworkHandler& line = *hub.localPlayer->serverNetworkHandler;
    // Taken once, before the loop, so that the three rounds bring the very same event number: the
    // first as news, the others as repetitions.
    const std::uint32_t number = hub.lastAcknowledgedServerToClientIndex + 1;
    const auto confirms = [&] {
        // Acknowledging up to the highest number leaves no events of the client's own to send. An
        // update that is built nevertheless can then be put down to a confirmation that is owed.
        line.AcknowledgeClientToServerUpdateEventsUpToIndex(~0U);
        return line.BuildClientUpdate() != nullptr;
    };
    for (int time = 0; time < 3; ++time) {
        SCOPED_TRACE(time);
        auto update = std::make_unique<ServerUpdate>();
        update->serverTime = hub.lastReceivedServerTime + 0.01F;
        update->updateEvents.emplace_back(ChatEvent{});
        update->updateEvents.back().eventID = number;
        hub.networkManager->SetNextServerUpdateToReceive(nullptr);
        hub.networkManager->SetNextServerUpdateToReceive(std::move(update));
        hub.networkManager->Update();
        EXPECT_TRUE(confirms());
        EXPECT_FALSE(confirms()) << "once for each";
    }
}

}  // namespace
}  // namespace zandrel
