#include <gtest/gtest.h>

#include "protocol/events/ChatEvent.h"
#include "protocol/events/ContinuePlayEvent.h"
#include "protocol/events/EmoteEvent.h"
#include "protocol/events/PlayerCommandEvent.h"
#include "protocol/events/SetClientResolutionEvent.h"
#include "protocol/events/StatisticsEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/Duel.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/ServerNetworkHandler.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {
namespace {

struct Table : Duel {
    Table() {
        Fighter(1, {0, 0});
        Fighter(2, {1, 0});
        Run(1.1);
    }
    PlayerComponent& Player(int id) const { return *match->GetPlayerComponent(id); }
};

TEST(ClientUpdateTest, TalkNeedsPauses) {
    Table arena;
    const auto say = [&](const char* text) {
        arena.Send(1, {ChatEvent{.serverObjectID = 2, .freeChatMessage = text}});
    };
    say("one");
    say("two");
    arena.Run(0.9);
    say("three");
    arena.Run(0.2);
    say("/WinGame");
    arena.Run(1.1);
    arena.Send(1, {EmoteEvent{.serverObjectID = 1}});
    say("four");
    arena.Run(1.2);
    say("five");
    arena.Run(0.1);
    std::string heard;
    for (const ChatEvent& event : arena.Received<ChatEvent>(2)) {
        EXPECT_EQ(event.serverObjectID, 1) << "nobody speaks as another";
        heard += event.freeChatMessage + " ";
    }
    EXPECT_EQ(heard, "one five ");
    EXPECT_EQ(arena.Received<EmoteEvent>(2).size(), 1U);
}

TEST(ClientUpdateTest, EveryEventIsTakenOnce) {
    Table arena;
    const ServerNetworkHandler& queues = *arena.Player(1).serverNetworkHandler;
    arena.Walk(1, {1, 0}, 3);
    EXPECT_EQ(queues.lastAcknowledgedClientToServerIndex, 3U);
    // Who lives cannot go on as another; the client asks again for as long as it likes.
    arena.Send(1, {ContinuePlayEvent{.objectType = ObjectType::WARRIOR}});
    EXPECT_EQ(queues.lastAcknowledgedClientToServerIndex, 3U);
    arena.Walk(1, {1, 0});
    EXPECT_EQ(queues.lastAcknowledgedClientToServerIndex, 5U);
}

TEST(ClientUpdateTest, AClientSetsItsSelectionAndNoOtherNumber) {
    Table arena;
    arena.Send(1, {StatisticsEvent{.serverObjectID = 1,
                                   .statistics = {{StatisticType::HEALTH, 5000},
                                                  {StatisticType::SELECTED_ABILITY, 3},
                                                  {StatisticType::SELECTED_ABILITY, 4}}}});
    const SharedAbilityHandler& numbers = Duel::NumbersOf(*arena.Player(1).gameObject);
    EXPECT_EQ(numbers.GetStatisticValue(StatisticType::HEALTH), 1000);
    EXPECT_EQ(numbers.GetStatisticValue(StatisticType::SELECTED_ABILITY), 3);
}

TEST(ClientUpdateTest, AScreenShowsItsShareWithinReason) {
    const auto viewOf = [](int width, int height) {
        Table arena;
        arena.Send(1, {SetClientResolutionEvent{.width = static_cast<std::uint16_t>(width),
                                                .height = static_cast<std::uint16_t>(height),
                                                .platformType = PlatformType::PC}});
        return arena.Player(1).playerAABBViewExtents;
    };
    const KessVec2 usual = viewOf(1280, 720);
    EXPECT_GT(usual.x, usual.y);
    EXPECT_EQ(viewOf(65535, 1), viewOf(4, 1)) << "a slit does not show the whole map";
    EXPECT_EQ(viewOf(0, 720), Table().Player(1).playerAABBViewExtents);
}

}  // namespace
}  // namespace zandrel
