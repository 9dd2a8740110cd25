/*
 * Checks what the server makes of events sent by a client: what it takes, refuses, limits or
 * passes on. The tests send events for player 1, let the match run, and read the player's
 * component, its network queues or the events received by either player. Several of them flood the
 * server or send false claims, such as another player's ID or a huge screen, and expect the effect
 * to stay bounded. The order of sending and running matters, because pauses and merging depend on
 * the time between events.
 */
#include <gtest/gtest.h>
#include <map>

#include "protocol/events/ChangePlayerStateEvent.h"
#include "protocol/events/ChatEvent.h"
#include "protocol/events/ContinuePlayEvent.h"
#include "protocol/events/EmoteEvent.h"
#include "protocol/events/LeaveTeamEvent.h"
#include "protocol/events/MeasureTimeEvent.h"
#include "protocol/events/PlayerCommandEvent.h"
#include "protocol/events/SetClientResolutionEvent.h"
#include "protocol/events/StatisticsEvent.h"
#include "protocol/events/TeamResponseEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/match/SharedGameManager.h"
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
    // Hides the Duel method of the same name, which gives the player's object; here tests get the
    // component.
    PlayerComponent& Player(int id) const { return *match->GetPlayerComponent(id); }
};

TEST(ClientUpdateTest, TalkNeedsPauses) {
    Table arena;
    const auto say = [&](const char* text) {
        // The message claims to come from player 2, while the check below expects the real sender,
        // 1.
        arena.Send(1, {ChatEvent{.serverObjectID = 2, .freeChatMessage = text}});
    };
    say("one");
    say("two");
    arena.Run(0.9);
    say("three");
    arena.Run(0.2);
    // 1.1 seconds have passed since "one", yet a line that begins with a slash does not reach the
    // other player.
    say("/WinGame");
    arena.Run(1.1);
    arena.Send(1, {EmoteEvent{.serverObjectID = 1}});
    // The emote just before has used up the pause, which talk and emotes share; 1.2 seconds later
    // "five" gets through.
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
    // The refused event counted as the fourth and the walk as the fifth, so the acknowledgement
    // passes over the refused one instead of waiting for it.
    EXPECT_EQ(queues.lastAcknowledgedClientToServerIndex, 5U);
}

TEST(ClientUpdateTest, AClientSetsItsSelectionAndNoOtherNumber) {
    Table arena;
    // Health is not the client's to set. Of two entries for the selection the first counts, so 3
    // stays and 4 is ignored.
    arena.Send(1, {StatisticsEvent{.serverObjectID = 1,
                                   .statistics = {{StatisticType::HEALTH, 5000},
                                                  {StatisticType::SELECTED_ABILITY, 3},
                                                  {StatisticType::SELECTED_ABILITY, 4}}}});
    const SharedAbilityHandler& numbers = Duel::NumbersOf(*arena.Player(1).gameObject);
    EXPECT_EQ(numbers.GetStatisticValue(StatisticType::HEALTH), 1000);
    EXPECT_EQ(numbers.GetStatisticValue(StatisticType::SELECTED_ABILITY), 3);
}

TEST(ClientUpdateTest, AScreenShowsItsShareWithinReason) {
    // A new table for each call keeps an earlier resolution from influencing the next. The view is
    // returned by value because the table ends with the call.
    const auto viewOf = [](int width, int height, PlayerState state = PlayerState::ALIVE) {
        Table arena;
        arena.Player(1).sharedPlayerComponent->playerState = state;
        arena.Send(1, {SetClientResolutionEvent{.width = static_cast<std::uint16_t>(width),
                                                .height = static_cast<std::uint16_t>(height),
                                                .platformType = PlatformType::PC}});
        return arena.Player(1).playerAABBViewExtents;
    };
    const KessVec2 usual = viewOf(1280, 720);
    EXPECT_GT(usual.x, usual.y);
    // 65535 is the largest value the event can carry. Equal results mean that the cap on the
    // proportions is already reached at 4 to 1.
    EXPECT_EQ(viewOf(65535, 1), viewOf(4, 1)) << "a slit does not show the whole map";
    EXPECT_EQ(viewOf(65535, 65535), viewOf(4800, 4800)) << "nor does a wall of screens";
    EXPECT_LT(viewOf(65535, 65535).x, 15);
    // A width of zero is ignored, so the view stays what a fresh player has.
    EXPECT_EQ(viewOf(0, 720), Table().Player(1).playerAABBViewExtents);
    for (const PlayerState state : {PlayerState::CHOOSING_SPAWN, PlayerState::FOLLOW_PLAYER, PlayerState::SPECTATING})
        EXPECT_EQ(viewOf(2560, 1080, state), viewOf(2560, 1080)) << static_cast<int>(state);
}

TEST(ClientUpdateTest, AnOldPacketTakesNothingBack) {
    Table arena;
    ServerNetworkHandler& queues = *arena.Player(1).serverNetworkHandler;
    const std::uint32_t newest = queues.lastAcknowledgedServerToClientIndex;
    // Makes sure that index 1 is really older than the newest, or the call below would prove
    // nothing.
    ASSERT_GT(newest, 1U);
    queues.AcknowledgeServerToClientUpdateEventsUpToIndex(1);
    EXPECT_EQ(queues.lastAcknowledgedServerToClientIndex, newest);
    // The server must still take and apply events after the stale acknowledgement.
    arena.Walk(1, {1, 0});
    EXPECT_GT(Duel::PlaceOf(*arena.Player(1).gameObject).x, 0);
}

TEST(ClientUpdateTest, OneProbeIsAnsweredAtATime) {
    Table arena;
    // Without answers nothing is acknowledged, so replies would pile up in the queue: 50 probes
    // must leave fewer than 10 events there.
    arena.playersAnswer = false;
    for (int probe = 0; probe < 50; ++probe)
        arena.Send(1, {MeasureTimeEvent{.senderObjectID = 1}});
    EXPECT_LT(arena.Player(1).serverNetworkHandler->GetUnacknowledgedServerToClientUpdateEventList().size(), 10U);
    arena.playersAnswer = true;
    arena.Run(0.2);
    arena.Send(1, {MeasureTimeEvent{.senderObjectID = 1}});
    arena.Run(0.2);
    // An unacknowledged event can be sent again in later updates, so answers are told apart by
    // event ID. Two are expected: one for the whole flood and one for the later probe.
    std::map<std::uint32_t, int> answers;
    for (const ServerUpdate& update : arena.UpdatesOf(1)) {
        for (const UpdateEvent& event : update.updateEvents) {
            const auto* probe = event.As<MeasureTimeEvent>();
            if (probe && probe->senderObjectID == 1) ++answers[event.eventID];
        }
    }
    EXPECT_EQ(answers.size(), 2U);
}

TEST(ClientUpdateTest, TeamsHoldForTheMatch) {
    Table arena;
    // Both rounds share one arena. The round in play must come first, since the other one ends
    // with player 1 outside its team.
    for (const bool isPlaying : {true, false}) {
        if (isPlaying) arena.ChangeTo(NetworkGameMode::RED_VS_BLUE_MODE);
        arena.Run(0.2);
        if (!isPlaying) arena.ChangeTo(NetworkGameMode::WAITING_KILLS, NetworkGameState::WAITING_FOR_PLAYERS);
        arena.Run(0.2);
        arena.Land(1, {0, 0});
        arena.Send(1, {LeaveTeamEvent{}});
        arena.Run(0.1);
        EXPECT_EQ(arena.Received<TeamResponseEvent>(1).back().teamResponse,
                  isPlaying ? TeamResponse::UNINITIALIZED : TeamResponse::LEAVE_SUCCESSFUL);
        EXPECT_EQ(arena.Player(1).gameObject->teamID == SharedGameManager::NO_TEAM_ID, !isPlaying);
    }
}

TEST(ClientUpdateTest, SpawnChoicesAreToldOnceAStep) {
    Table arena;
    arena.match->sharedGameManager->currentGameMode = NetworkGameMode::ROYALE_MODE;
    arena.Player(1).sharedPlayerComponent->playerState = PlayerState::CHOOSING_SPAWN;
    // Events from the setup may already be there, so the test compares with this count.
    const std::size_t before = arena.Received<ChangePlayerStateEvent>(2).size();
    for (int choice = 0; choice < 30; ++choice)
        arena.Send(1, {ChangePlayerStateEvent{.xPosition = static_cast<float>(choice % 7), .yPosition = 2}});
    arena.Run(0.2);
    const auto told = arena.Received<ChangePlayerStateEvent>(2);
    ASSERT_EQ(told.size(), before + 1);
    // The last choice wins: 29 % 7 is 1, whereas the first choice had x = 0.
    EXPECT_EQ(told.back().xPosition, 29 % 7);
}

}  // namespace
}  // namespace zandrel
