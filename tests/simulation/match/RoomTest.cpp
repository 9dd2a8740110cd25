/*
 * Follows a room from waiting for players to its end: who may start it, how long it waits, when it
 * closes and what administrators may do. Room opens the chosen mode, and tests act as clients do,
 * by joining and by sending events through AskToStart and Say. Time passes just when a test runs
 * the clock, so the figures in the tests add up to moments on the match clock. Several tests open
 * a second match in the same arena to see that nothing of the first is left.
 */
#include <gtest/gtest.h>
#include <stdexcept>

#include "protocol/events/ChatEvent.h"
#include "protocol/events/DisconnectPlayerEvent.h"
#include "protocol/events/LeaderBoardEvent.h"
#include "protocol/events/SetGameModeAndGameStateEvent.h"
#include "protocol/events/SetMapPoisonExtentsEvent.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/Arena.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/runtime/ZandrelManager.h"

namespace zandrel {
namespace {

using State = NetworkGameState;

struct Room : Arena {
    explicit Room(NetworkRoomMode mode, bool isPrivate = false) {
        log.Clear();
        Open(mode, isPrivate);
    }

    // Separate from the constructor, so that a test can open another room in the same arena once
    // the last match is over.
    void Open(NetworkRoomMode mode, bool isPrivate = false) {
        RoomProperties room;
        room.mode = mode;
        room.privateRoom = isPrivate;
        Start(room);
    }
    void AskToStart(int actorNumber, int numBots = 0) {
        Send(actorNumber, {SetGameModeAndGameStateEvent{.networkGameState = State::PLAYING,
                                                        .numPlayers = static_cast<std::uint16_t>(numBots)}});
    }
    void Say(int actorNumber, const std::string& text) {
        // This moves the clock, so each call makes the match 5 seconds older, and tests that count
        // seconds must include it.
        Run(5);  // nobody may talk without a pause
        Send(actorNumber,
             {ChatEvent{.serverObjectID = static_cast<std::uint16_t>(actorNumber), .freeChatMessage = text}});
    }
};

TEST(RoomTest, OnlyThoseWhoMayEndTheWaitingTime) {
    const struct {
        const char* name;
        NetworkRoomMode mode;
        bool isPrivate;
        int numPlayers;
        int creator;
        int asks;
        bool starts;
    } cases[] = {
        {"the only player", NetworkRoomMode::HOLD_THE_GOLD, false, 1, 0, 1, true},
        {"the only player of a royale", NetworkRoomMode::ROYALE_MODE, false, 1, 0, 1, true},
        {"the first of two strangers", NetworkRoomMode::HOLD_THE_GOLD, false, 2, 0, 1, false},
        {"the creator", NetworkRoomMode::HOLD_THE_GOLD, true, 3, 2, 2, true},
        {"the creator of a royale", NetworkRoomMode::ROYALE_MODE, true, 3, 2, 2, true},
        {"a guest", NetworkRoomMode::ROYALE_MODE, true, 3, 2, 3, false},
        {"the first guest", NetworkRoomMode::ROYALE_MODE, true, 3, 2, 1, false},
        {"a guest while nobody is known to be the creator", NetworkRoomMode::HOLD_THE_GOLD, true, 3, 0, 2, false},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.name);
        Room arena(expected.mode, expected.isPrivate);
        for (int id = 1; id <= expected.numPlayers; ++id)
            arena.Join(id);
        arena.match->SetPrivateRoomCreator(expected.creator);
        arena.Run(20);
        arena.AskToStart(expected.asks);
        arena.AskToStart(expected.asks);  // impatience changes nothing
        // By now 31 seconds have passed. A public room waits 60 by itself, so a match that plays
        // here was started by the request, and the second request has not set the countdown back.
        arena.Run(11);
        EXPECT_EQ(arena.CurrentState(), expected.starts ? State::PLAYING : State::WAITING_FOR_PLAYERS);
    }
}

TEST(RoomTest, APrivateRoomIsNeitherShownNorStartedByItself) {
    Room arena(NetworkRoomMode::ROYALE_MODE, true);
    arena.Join(1);
    arena.Join(2);
    arena.match->SetPrivateRoomCreator(1);
    // Twice the 60 seconds after which a public room would start, and still nothing may happen
    // without the creator.
    arena.Run(120);
    EXPECT_EQ(arena.CurrentState(), State::WAITING_FOR_PLAYERS);
    arena.AskToStart(1);
    ASSERT_TRUE(arena.publishedRoom);
    EXPECT_FALSE(arena.publishedRoom->visible);
    EXPECT_EQ(arena.publishedRoom->maxPlayers, 70);
    arena.Run(1);
    const auto told = arena.Received<SetGameModeAndGameStateEvent>(2).back();
    // The request came at 120 seconds and the countdown takes 5, hence 125.
    EXPECT_NEAR(told.endTime, 125, 1) << "everybody sees the countdown";
}

TEST(RoomTest, ManyPlayersWaitLess) {
    for (const NetworkRoomMode mode : {NetworkRoomMode::HOLD_THE_GOLD, NetworkRoomMode::ROYALE_MODE}) {
        Room arena(mode);
        for (int id = 1; id <= 4; ++id)
            arena.Join(id);
        arena.Run(10);
        // Up to four players leave the end of the waiting at 60. The fifth brings it forward to 40
        // and the tenth to 25; as the clock stands at 10, about 15 seconds remain.
        EXPECT_FLOAT_EQ(arena.match->sharedGameManager->modeEndTime, 60);
        arena.Join(5);
        EXPECT_NEAR(arena.match->sharedGameManager->modeEndTime, 40, 0.1);
        for (int id = 6; id <= 10; ++id)
            arena.Join(id);
        EXPECT_NEAR(arena.match->sharedGameManager->modeEndTime, 25, 0.1);
        EXPECT_NEAR(arena.RunUntil(State::PLAYING, 30), 15, 2);
    }
}

TEST(RoomTest, NoRoomLastsForEver) {
    const struct {
        const char* name;
        NetworkRoomMode mode;
        bool isPrivate;
        bool isActive;
        int seconds;
        DisconnectReason reason;
    } cases[] = {
        {"a public room", NetworkRoomMode::HOLD_THE_GOLD, false, false, 600, DisconnectReason::MaxGameDuration},
        {"a forgotten room", NetworkRoomMode::HOLD_THE_GOLD, true, false, 300, DisconnectReason::PrivateRoomInactivity},
        {"a waiting party", NetworkRoomMode::HOLD_THE_GOLD, true, true, 470, DisconnectReason::PrivateRoomInactivity},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.name);
        Room arena(expected.mode, expected.isPrivate);
        arena.Join(1);
        // Pushes the start of the match far away, so that the limit on the room's age is what ends
        // it.
        if (!expected.isPrivate) arena.match->SetModeEndTime(9999);
        arena.Run(285);
        // Say waits 5 seconds first, so the words come at 290. The room then lasts until 470,
        // which is 180 seconds after them, instead of closing at 300.
        if (expected.isActive) arena.Say(1, "Where are you?");
        // Stops half a second before the limit, whatever the clock has reached, to show that the
        // farewell does not come early.
        arena.Run(expected.seconds - arena.match->serverTime - 0.5);
        EXPECT_TRUE(arena.Received<DisconnectPlayerEvent>(1).empty());
        arena.Run(2);
        const auto farewell = arena.Received<DisconnectPlayerEvent>(1);
        ASSERT_EQ(farewell.size(), 1U);
        EXPECT_EQ(farewell[0].disconnectReason, expected.reason);
        // The room stays open for a moment after the farewell, so that the message can still reach
        // the players.
        EXPECT_TRUE(arena.IsRunning());
        arena.Run(5);
        EXPECT_FALSE(arena.IsRunning());
    }
}

TEST(RoomTest, WhoIsStillThereAtTheLimitHasPlayed) {
    Room arena(NetworkRoomMode::HOLD_THE_GOLD);
    arena.Join(1, ObjectType::WIZARD, "ann");
    arena.Join(2, ObjectType::WIZARD, "ben");
    arena.ChangeTo(NetworkGameMode::HOLD_THE_GOLD);
    arena.match->SetModeEndTime(9999);
    arena.Run(602);
    // The limit of 600 seconds has passed and the room is closing, so a player who drops out now
    // must not count as having left early.
    arena.match->objectManager->RemovePlayerObject(2, false);  // the other one does not answer any more
    arena.Run(5);
    ASSERT_FALSE(arena.IsRunning());
    ASSERT_EQ(arena.results.size(), 2U);
    for (const PlayerMatchResult& result : arena.results)
        EXPECT_EQ(result.leftMatchEarly, 0) << result.userID;
}

TEST(RoomTest, AMatchForgetsTheOneBeforeIt) {
    Room arena(NetworkRoomMode::ROYALE_MODE);
    arena.Join(1);
    arena.Join(2);
    arena.Run(90);
    ASSERT_EQ(arena.CurrentState(), State::PLAYING);
    arena.match->CleanUp();

    arena.Open(NetworkRoomMode::HOLD_THE_GOLD);
    arena.Join(3);
    arena.log.Clear();
    // The new match must wait its full 60 seconds from its own beginning, although the clock of
    // the first had already run to 90.
    EXPECT_NEAR(arena.RunUntil(State::PLAYING, 70), 60, 2);
    EXPECT_EQ(arena.match->sharedGameManager->currentGameMode, NetworkGameMode::HOLD_THE_GOLD);
    arena.Run(60);
    EXPECT_EQ(arena.CurrentState(), State::PLAYING);
    for (const auto& zone : arena.Received<SetMapPoisonExtentsEvent>(3))
        EXPECT_EQ(zone.changeTime, 0) << "the zone of the royale still shrinks";
    EXPECT_FALSE(arena.log.Contains("ERROR")) << arena.log.Text();
}

TEST(RoomTest, WhoStaysLearnsHowManyPlay) {
    for (const State state : {State::WAITING_FOR_PLAYERS, State::PLAYING}) {
        Room arena(NetworkRoomMode::HOLD_THE_GOLD, true);
        for (const int id : {1, 2, 3})
            arena.Join(id);
        if (state == State::PLAYING) arena.ChangeTo(NetworkGameMode::HOLD_THE_GOLD);
        arena.Run(0.2);
        // With the last one gone the ranks of the others stay the same, yet the board must be sent
        // again because the number of players has changed.
        arena.match->objectManager->RemovePlayerObject(3, false);  // the last on the board
        arena.Run(0.2);
        EXPECT_EQ(arena.Received<LeaderBoardEvent>(1).back().numPlayers, 2);
    }
}

TEST(RoomTest, AnAdministratorMayCloseTheMatchInTheMidstOfAnUpdate) {
    Room arena(NetworkRoomMode::ROYALE_MODE);
    arena.Join(1).sharedPlayerComponent->sharedPlayerData.isAdmin = true;
    arena.Join(2);
    arena.Run(10);
    // All three events arrive together. The first closes the match, so the chat and the request to
    // play meet one that is already over; they must neither revive it nor leave objects behind.
    arena.Send(1, {SetGameModeAndGameStateEvent{.networkGameState = State::SHUTDOWN},
                   ChatEvent{.serverObjectID = 1, .freeChatMessage = "Good night"},
                   SetGameModeAndGameStateEvent{.networkGameMode = NetworkGameMode::ROYALE_MODE,
                                                .networkGameState = State::PLAYING}});
    arena.Run(1);
    EXPECT_FALSE(arena.IsRunning());
    EXPECT_EQ(arena.match->serverObjects.Size(), 0U);
    arena.Open(NetworkRoomMode::HOLD_THE_GOLD);
    arena.Join(1);
    arena.Run(70);
    EXPECT_EQ(arena.CurrentState(), State::PLAYING);
    EXPECT_FALSE(arena.log.Contains("ERROR")) << arena.log.Text();
}

TEST(RoomTest, CommandsWorkForAdministratorsAlone) {
    Room arena(NetworkRoomMode::HOLD_THE_GOLD);
    arena.Join(1);
    arena.Join(2);
    arena.match->GetPlayerComponent(2)->sharedPlayerComponent->sharedPlayerData.isAdmin = true;
    arena.Run(10);
    arena.Say(1, "/SetBots 3");
    // Player 1 is no administrator, so the 6 bots that the room had by itself remain.
    EXPECT_EQ(arena.match->GetCountOfAIPlayers(), 6);
    // The rows build on one another. After the first there are 3 bots, and a missing, unreadable
    // or extra argument or a wrong case leaves them at that. Too large a number is cut to 48, and
    // the last row shows that bots can be taken away again.
    const struct {
        const char* command;
        int numBots;
    } cases[] = {{"/SetBots 3", 3}, {"/SetBots", 3},        {"/SetBots many", 3}, {"/SetBots 4 5", 3},
                 {"/setbots 4", 3}, {"/SetBots 99999", 48}, {"/SetBots 1", 1}};
    for (const auto& expected : cases) {
        arena.Say(2, expected.command);
        EXPECT_EQ(arena.match->GetCountOfAIPlayers(), expected.numBots) << expected.command;
    }
    EXPECT_TRUE(arena.Received<ChatEvent>(1).empty()) << "commands are not shown";
    arena.Say(2, "/SkipGameTime");
    arena.Run(5);
    EXPECT_EQ(arena.CurrentState(), State::PLAYING);
}

TEST(RoomTest, AnAdministratorMayEndAMatchEitherWay) {
    for (const NetworkRoomMode mode : {NetworkRoomMode::ROYALE_MODE, NetworkRoomMode::HOLD_THE_GOLD}) {
        for (const bool wins : {true, false}) {
            SCOPED_TRACE(testing::Message() << static_cast<int>(mode) << (wins ? " won" : " lost"));
            Room arena(mode, true);
            arena.match->SetPrivateRoomCreator(1);
            arena.Join(1).sharedPlayerComponent->sharedPlayerData.isAdmin = true;
            arena.Join(2);
            arena.Run(8);
            arena.AskToStart(1);
            arena.Run(22);  // they have landed, and the zone is still open
            ASSERT_EQ(arena.CurrentState(), State::PLAYING);
            arena.Say(1, wins ? "/WinGame" : "/LoseGame");
            arena.Run(6);
            EXPECT_EQ(arena.CurrentState(), State::ENDING_SCREEN);
            const SharedLeaderboardManager& board = *arena.match->sharedGameManager->sharedLeaderBoardManager;
            // Both ranks are checked, because with two players the victory of one must put the
            // other second.
            EXPECT_EQ(board.GetDisplayRankForPlayerID(1), wins ? 1 : 2);
            EXPECT_EQ(board.GetDisplayRankForPlayerID(2), wins ? 2 : 1);
        }
    }
}

TEST(RoomTest, AnAdministratorMayEndARoyaleByItsClock) {
    Room arena(NetworkRoomMode::ROYALE_MODE, true);
    arena.match->SetPrivateRoomCreator(1);
    arena.Join(1).sharedPlayerComponent->sharedPlayerData.isAdmin = true;
    arena.Join(2);
    arena.Run(8);
    arena.AskToStart(1);
    arena.Run(22);
    ASSERT_EQ(arena.CurrentState(), State::PLAYING);
    arena.Say(1, "/SkipGameTime");
    // The command does not end the match at once but brings its end near, so the test measures how
    // long it still takes.
    EXPECT_LT(arena.RunUntil(State::ENDING_SCREEN, 30), 12);
}

TEST(RoomTest, ARoomOfTwoSidesHasPlacesForTen) {
    Room arena(NetworkRoomMode::RVB);
    arena.Join(1);
    arena.AskToStart(1, 48);
    // Of the 48 bots asked for, 9 remain, since the one player already holds one of the ten
    // places.
    EXPECT_EQ(arena.match->sharedGameManager->roomProperties.numBots, 9);
}

TEST(RoomTest, WhatHappensWhileTheyWaitIsNoPartOfTheResult) {
    Room arena(NetworkRoomMode::HOLD_THE_GOLD);
    PlayerComponent& player = arena.Join(1, ObjectType::WIZARD, "ann");
    // A reference to the live record, not a copy, so the checks below see what the start of the
    // match does to it.
    const PlayerMatchResult& result = player.sharedPlayerComponent->sharedPlayerData.playerMatchResult;
    player.IncrementNumKills(AbilityType::BULLET_FIRE);
    player.IncrementNumItemsBuilt();
    EXPECT_EQ(result.numKills, 1);
    arena.RunUntil(State::PLAYING, 70);
    // The start wipes the counts made while waiting, but the record must still name its user and
    // now carries the mode that is played.
    EXPECT_EQ(result.numKills + result.numItemsBuilt, 0);
    EXPECT_TRUE(result.abilitiesUsed.empty());
    EXPECT_EQ(result.userID, "ann");
    EXPECT_EQ(result.modeID, NetworkGameMode::HOLD_THE_GOLD);
}

TEST(RoomTest, AnUnreadableFileIsAsGoodAsNone) {
    struct BadDisk : Room {
        using Room::Room;
        // While the base constructor opens the room, calls do not reach this override yet, as is
        // the rule in C++. The fault therefore strikes files that are loaded later, with the room
        // already open. It must end up in the log and not keep the match from starting.
        std::optional<std::string> LoadResourceTextFile(const std::string&) override {
            throw std::runtime_error("disk fault");
        }
    };
    BadDisk arena(NetworkRoomMode::HOLD_THE_GOLD);
    arena.Join(1);
    arena.Join(2);
    arena.RunUntil(State::PLAYING, 70);
    arena.Run(0.2);
    EXPECT_EQ(arena.Received<SetGameModeAndGameStateEvent>(2).back().networkGameState, State::PLAYING);
    EXPECT_TRUE(arena.log.Contains("disk fault"));
}

}  // namespace
}  // namespace zandrel
