/*
 * Checks the rules that follow from game mode, state and settings. Most tests write these straight
 * into the shared manager and then ask it questions, without running a match. The answers depend
 * on what is set at the moment of asking, so one manager can go through a whole table of cases.
 * Settings of a state come before the mode, and simplified controls override several single
 * switches.
 */
#include <gtest/gtest.h>

#include "GameStateData.pb.h"

#include "Side.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {
namespace {

using Mode = NetworkGameMode;
using State = NetworkGameState;
using Room = NetworkRoomMode;

class ModeRulesTest : public testing::Test {
protected:
    // What building the side has logged is dropped, so that a test can expect an empty log.
    void SetUp() override { side.log.Clear(); }
    void Enter(Mode mode, State state) {
        shared.currentGameMode = mode;
        shared.currentGameState = state;
    }

    Side side;
    // A reference into side, which must therefore be declared before it.
    SharedGameManager& shared = side.shared;
};

TEST_F(ModeRulesTest, EachModeHasItsWayToComeAndToDie) {
    // The state matters as much as the mode: in the royale mode players can join only while
    // waiting and die only while playing. A running gold match is closed here, but GoldDropInTest
    // opens one with a flag.
    const struct {
        Mode mode;
        State state;
        bool canJoin;
        bool choosesSpawn;
        bool canDie;
        bool returnsWithoutTeam;
        bool dropsAbilities;
        int mostPlayers;
    } cases[] = {
        {Mode::ROYALE_MODE, State::WAITING_FOR_PLAYERS, true, false, false, false, true, 50},
        {Mode::ROYALE_MODE, State::PLAYING, false, true, true, false, true, 50},
        {Mode::ROYALE_MODE, State::ENDING_SCREEN, false, false, false, false, true, 50},
        {Mode::WAITING_KILLS, State::WAITING_FOR_PLAYERS, true, false, true, true, true, 50},
        {Mode::HOLD_THE_GOLD, State::PLAYING, false, true, true, true, true, 50},
        {Mode::RED_VS_BLUE_MODE, State::PLAYING, false, false, true, true, true, 10},
        {Mode::DEFENSE, State::PLAYING, true, false, true, true, false, 4},
        {Mode::TUTORIAL, State::PLAYING, true, false, true, true, false, 50},
        {Mode::WAR, State::PLAYING, false, false, true, false, false, 50},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE("mode " + std::to_string(expected.mode) + " state " + std::to_string(expected.state));
        Enter(expected.mode, expected.state);
        EXPECT_EQ(shared.CanPlayersDropIn(), expected.canJoin);
        EXPECT_EQ(shared.ShouldChooseSpawn(), expected.choosesSpawn);
        EXPECT_EQ(shared.ShouldPlayersBeKilled(), expected.canDie);
        EXPECT_EQ(shared.CanRespawnWithoutTeam(), expected.returnsWithoutTeam);
        EXPECT_EQ(shared.ShouldDropAbilitiesOnDeath(), expected.dropsAbilities);
        EXPECT_EQ(shared.MaxPlayersInRoom(), expected.mostPlayers);
    }
}

TEST_F(ModeRulesTest, GoldIsKeptAndDroppedByMode) {
    const struct {
        // Where 3 becomes 10 but 25 stays 25, the player comes back with at least 10. Of 8 pieces
        // a dead player drops half, a quarter in the endless mode, and none in defense or red
        // against blue.
        Mode mode;
        float keptOf3;
        float keptOf25;
        float droppedOf8;
    } cases[] = {
        {Mode::ROYALE_MODE, 0, 0, 4},       {Mode::ENDLESS_MODE, 0, 0, 2},   {Mode::ROUND_GOLD_STEALING, 3, 25, 4},
        {Mode::HOLD_THE_GOLD, 10, 25, 4},   {Mode::WAITING_GOLD, 10, 25, 4}, {Mode::DEFENSE, 3, 25, 0},
        {Mode::RED_VS_BLUE_MODE, 3, 25, 0},
    };
    for (const auto& expected : cases) {
        Enter(expected.mode, State::PLAYING);
        EXPECT_FLOAT_EQ(shared.GoldRetainedOnRespawn(3), expected.keptOf3) << expected.mode;
        EXPECT_FLOAT_EQ(shared.GoldRetainedOnRespawn(25), expected.keptOf25) << expected.mode;
        EXPECT_FLOAT_EQ(shared.GoldDroppedWhenDead(8), expected.droppedOf8) << expected.mode;
    }
}

TEST_F(ModeRulesTest, TheSettingsOfAStateWinOverItsMode) {
    ::GameStateData::GameStateData settings;
    // Fields that were never set count as well: their false and 0 replace what the mode would say.
    // In WAITING_KILLS that switches off even the dying.
    shared.currentGameStateData = &settings;
    Enter(Mode::WAITING_KILLS, State::PLAYING);
    EXPECT_FALSE(shared.IsWaitingGame() || shared.ShouldScoresBeKills() || shared.ShouldIndicateLeaderLocation() ||
                 shared.ShouldPlayersBeKilled());
    EXPECT_FLOAT_EQ(shared.TimeForEndOfModeCelebration(), 0);
    Enter(Mode::DEFENSE, State::PLAYING);
    EXPECT_FALSE(shared.ShouldZeroScoreOnDeath());
    Enter(Mode::ROYALE_MODE, State::PLAYING);
    EXPECT_FALSE(shared.ShouldScoresBePlayerRankOnDeath());

    settings.set_shouldscoresbeplayerrankondeath(true);
    settings.set_timeforendofmodecelebration(4);
    Enter(Mode::DEFENSE, State::PLAYING);
    // The same mode gives another answer as soon as the setting does, so the setting works both
    // ways.
    EXPECT_TRUE(shared.ShouldScoresBePlayerRankOnDeath());
    EXPECT_FLOAT_EQ(shared.TimeForEndOfModeCelebration(), 4);

    // Teams come back together, whatever the state says.
    EXPECT_FALSE(shared.ServerSideControlledRespawn());
    shared.teamSize = 2;
    EXPECT_TRUE(shared.ServerSideControlledRespawn());
    // The settings are a local variable and go before the side does, so the pointer must not
    // outlive this test.
    shared.currentGameStateData = nullptr;
}

TEST_F(ModeRulesTest, TheShownClockEndsBeforeTheCelebration) {
    shared.modeEndTime = 100;
    Enter(Mode::RED_VS_BLUE_MODE, State::PLAYING);
    // The last 3 s belong to the celebration, so the clock shown to players ends at 100 - 3 = 97.
    EXPECT_FLOAT_EQ(shared.GameEndTime(), 97);
    // The celebration includes its first moment, 97, but not the end of the mode at 100.
    for (const auto& [time, celebrates] : {std::pair{96.9F, false}, {97.0F, true}, {99.9F, true}, {100.0F, false}}) {
        side.serverTime = time;
        EXPECT_EQ(shared.IsInCelebration(), celebrates) << time;
    }
    // A negative end means that none is set, and then there is nothing to celebrate either.
    shared.modeEndTime = -1;
    EXPECT_FALSE(shared.IsInCelebration());
    shared.modeEndTime = 100;
    Enter(Mode::ROYALE_MODE, State::PLAYING);
    // The royale mode has no such time, so its clock runs to the very end.
    EXPECT_FLOAT_EQ(shared.GameEndTime(), 100);
}

TEST(GoldDropInTest, ClosesHalfAMinuteBeforeTheEnd) {
    ::Configuration::Configuration configuration = SmallConfiguration();
    (*configuration.mutable_flagdatas())["ENABLE_GOLD_DROPIN"].set_mode(::EnableMode::ALWAYS);
    // The flag has to be in the configuration before the side is built from it.
    Side side(configuration);
    SharedGameManager& shared = side.shared;
    shared.currentGameMode = Mode::HOLD_THE_GOLD;
    shared.currentGameState = State::PLAYING;
    shared.modeEndTime = 31;
    EXPECT_TRUE(shared.CanPlayersDropIn());
    // With 31 s to go players still get in, with exactly 30 they do not. A state passed to the
    // call replaces the current one, and a waiting match stays open whatever the clock says.
    shared.modeEndTime = 30;
    EXPECT_FALSE(shared.CanPlayersDropIn());
    EXPECT_TRUE(shared.CanPlayersDropIn(State::WAITING_FOR_PLAYERS));
}

TEST_F(ModeRulesTest, SimpleControlsTakeAbilitiesAwayAndGiveOrbs) {
    // Both switches are set against the expected answers to show that they have no effect until
    // simplified controls are on.
    shared.attackMode = AttackMode::AUTO_AIM;
    shared.useDash = false;
    EXPECT_TRUE(shared.ShouldAbilitiesExistInGame() && shared.UseDash());
    EXPECT_FALSE(shared.UsePowerOrbs() || shared.AutoAimShotsOnly());
    shared.useSimplifiedControls = true;
    EXPECT_TRUE(shared.UsePowerOrbs() && shared.AutoAimShotsOnly());
    EXPECT_FALSE(shared.ShouldAbilitiesExistInGame() || shared.UseDash() || shared.UseStopToShoot());
    Enter(Mode::ROYALE_MODE, State::PLAYING);
    // The royale mode normally drops abilities, but there are none to drop under simplified
    // controls.
    EXPECT_FALSE(shared.ShouldDropAbilitiesOnDeath());
}

TEST_F(ModeRulesTest, RoomsLeadToModesAndBack) {
    const struct {
        Room room;
        Mode mode;
        // Rooms that have no training of their own, such as defense, lead to themselves, and so do
        // the training rooms.
        Room training;
    } cases[] = {
        {Room::ROYALE_MODE, Mode::ROYALE_MODE, Room::ROYALE_TRAINING},
        {Room::HOLD_THE_GOLD, Mode::HOLD_THE_GOLD, Room::GOLD_TRAINING},
        {Room::ROYALE_TRAINING, Mode::ROYALE_TRAINING, Room::ROYALE_TRAINING},
        {Room::GOLD_TRAINING, Mode::GOLD_TRAINING, Room::GOLD_TRAINING},
        {Room::DEFENSE, Mode::DEFENSE, Room::DEFENSE},
        {Room::RVB, Mode::RED_VS_BLUE_MODE, Room::RVB},
    };
    for (const auto& expected : cases) {
        EXPECT_EQ(shared.DesiredGameModeForRoomMode(expected.room), expected.mode);
        EXPECT_EQ(shared.TrainingModeForRoomMode(expected.room), expected.training);
        EXPECT_EQ(shared.GetRoomModeForGameMode(expected.mode), expected.room);
    }
    // Has to stand before the unknown numbers, each of which may write an error to the log.
    EXPECT_EQ(side.log.Text(), "");
    // From the network come numbers that name no room.
    for (const int number : {-1, 0, 9, 1 << 20})
        EXPECT_EQ(shared.DesiredGameModeForRoomMode(static_cast<Room>(number)), Mode::UNINITIALIZED);
    EXPECT_TRUE(side.log.Contains("ERROR ZandrelManager ChooseGameModeForRoomMode() got unknown roomMode: "));
}

TEST_F(ModeRulesTest, GoldMinesGrowWithThePlayers) {
    Enter(Mode::ROYALE_MODE, State::PLAYING);
    // One player already gets a mine and four still share one, nine get three, and an empty match
    // has none.
    const std::pair<int, int> cases[] = {{0, 0}, {1, 1}, {4, 1}, {9, 3}};
    for (const auto& [players, mines] : cases)
        EXPECT_EQ(shared.GetDesiredNumberOfGoldMines(players), mines) << players;
}

// Such numbers come from the network.
TEST_F(ModeRulesTest, ANumberThatIsNoModeHasTheRulesOfNoMode) {
    // The values lie below, between and far above the real modes, so a table indexed by mode would
    // be read outside its bounds. The manager has to fall back to general rules, here a limit of
    // 50 players.
    for (const int number : {0, -1, ::NetworkGameMode::NetworkGameMode_MAX + 1, 1 << 20}) {
        Enter(static_cast<Mode>(number), State::PLAYING);
        EXPECT_TRUE(shared.ShouldZeroScoreOnDeath()) << number;
        EXPECT_EQ(shared.MaxPlayersInRoom(), 50) << number;
    }
}

TEST_F(ModeRulesTest, DefendersCountTurretsOfAllKindsTogether) {
    Enter(Mode::ROYALE_MODE, State::PLAYING);
    EXPECT_EQ(shared.GetOwnedObjectCountGroupFor(ObjectType::CATAPULT), ObjectType::CATAPULT);
    Enter(Mode::DEFENSE, State::PLAYING);
    // In defense a catapult counts as a turret, so both kinds use up one common limit. Objects
    // that are no turrets, such as walls, are still counted by themselves.
    EXPECT_EQ(shared.GetOwnedObjectCountGroupFor(ObjectType::CATAPULT), ObjectType::TURRET);
    EXPECT_EQ(shared.GetOwnedObjectCountGroupFor(ObjectType::WALL), ObjectType::WALL);
}

}  // namespace
}  // namespace zandrel
