/*
 * Checks how a SharedGameManager starts up and moves between match states: reading its
 * configuration, restarting ids, setting end times, counting teams, choosing a map, assigning
 * owners and sizing the view. Most tests build a Side, change its settings or its manager's
 * fields, make one call and read the fields that the call filled in. Settings have to be in place
 * before the call that reads them, so the order of lines inside a test matters. Tables hold the
 * cases where one rule has several outcomes.
 */
#include <gtest/gtest.h>

#include "Side.h"
#include "protocol/events/CreateObjectEvent.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {
namespace {

using Mode = NetworkGameMode;
using State = NetworkGameState;

/// Its host holds a damaged copy of the configuration, which a match can ask it to forget.
class Platform : public Side {
public:
    // The bytes stay damaged until the copy has been dropped; after that the good bytes inherited
    // from Side are returned.
    std::optional<std::string> GetConfigurationBytes() override {
        return isCopyDropped ? configurationBytes : "damaged";
    }
    // The assignment is intended: the result is both remembered and returned, so a host that
    // cannot drop its copy reports false and goes on serving the damaged one.
    bool ClearCachedConfigurationText() override { return isCopyDropped = canDrop; }

    bool canDrop = true;
    bool isCopyDropped = false;
};

TEST(SharedGameManagerTest, ADamagedCopyOfTheConfigurationIsReadAgain) {
    Platform platform;
    // Building the manager reads the configuration. The first read fails, the copy is dropped, and
    // the second read succeeds within the same constructor.
    const SharedGameManager shared(platform);
    EXPECT_TRUE(shared.gameData->IsPlayerType(ObjectType::WIZARD));
    EXPECT_TRUE(platform.log.Contains("clearing cache and retrying"));

    // Puts the damaged copy back and refuses to drop it, so a retry cannot help and the
    // constructor has to throw.
    platform.isCopyDropped = platform.canDrop = false;
    // The braces matter: with parentheses the statement would declare a variable called platform
    // instead of building a manager from it.
    EXPECT_THROW(SharedGameManager{platform}, std::exception);
}

TEST(SharedGameManagerTest, EveryStateBeginsWithTheSameIds) {
    Side side;
    SharedGameManager& shared = side.shared;
    for (const State state : {State::WAITING_FOR_PLAYERS, State::PLAYING}) {
        shared.ChangeGameModeAndGameState(Mode::ROYALE_MODE, state, 0, 0);
        // Both rounds of the loop expect 10001 and 10002, so changing the state must restart this
        // counter.
        EXPECT_EQ(shared.GetNewServerObjectID(), 10001);
        EXPECT_EQ(shared.GetNewServerObjectID(), 10002);
    }
    // These ids come from a counter that a change of state leaves alone, so the next one continues
    // after the change.
    const std::uint16_t mode = shared.GetNewGameModeServerObjectID();
    shared.ChangeGameModeAndGameState(Mode::ROYALE_MODE, State::PLAYING, 0, 0);
    EXPECT_EQ(shared.GetNewGameModeServerObjectID(), mode + 1) << "what drives the mode stays";
}

TEST(SharedGameManagerTest, AWorldEndsByTimeExceptWhereSomebodyStartsIt) {
    // The end is the server time of 7 plus a duration: 67 is 7 + 60 and 1207 is 7 + 1200. An end
    // of -1 stands for a world without a time limit.
    const struct {
        const char* name;
        Mode mode;
        State state;
        bool isPrivate;
        float end;
    } cases[] = {
        {"waiting", Mode::WAITING_KILLS, State::WAITING_FOR_PLAYERS, false, 67},
        {"waiting for the creator", Mode::WAITING_KILLS, State::WAITING_FOR_PLAYERS, true, -1},
        {"a private match", Mode::ROYALE_MODE, State::PLAYING, true, 1207},
        {"tutorial", Mode::TUTORIAL, State::PLAYING, false, -1},
    };
    for (const auto& expected : cases) {
        // A new Side for each row keeps the world of one case from leaking into the next.
        Side side;
        SharedGameManager& shared = side.shared;
        // Has to be set before the world is initialized, which takes its start time from it.
        side.serverTime = 7;
        shared.isPrivateRoom = expected.isPrivate;
        shared.InitializeWorldStateIfNecessary(NetworkRoomMode::RVB, expected.mode, expected.state, true, true);
        EXPECT_FLOAT_EQ(shared.modeEndTime, expected.end) << expected.name;
        EXPECT_FLOAT_EQ(shared.modeStartTime, 7) << expected.name;
    }
}

TEST(SharedGameManagerTest, CountsTeamsByTheirLivingMembers) {
    Side side;
    // The totals add up if a player without a team is a team of one. The two loners and 20010 make
    // 3 living teams; 20011, whose member merely follows, makes 4 in total; the uninitialized
    // player's team is left out.
    const struct {
        std::uint16_t team;
        PlayerState state;
    } players[] = {
        {SharedGameManager::NO_TEAM_ID, PlayerState::ALIVE},
        {SharedGameManager::NO_TEAM_ID, PlayerState::CHOOSING_SPAWN},
        {20010, PlayerState::ALIVE},
        {20010, PlayerState::FOLLOW_PLAYER},
        {20011, PlayerState::FOLLOW_PLAYER},
        {20012, PlayerState::UNINITIALIZED},
    };
    std::uint16_t actorNumber = 0;
    for (const auto& [team, state] : players) {
        // Actor numbers start at 1, since the increment comes first. After the loop actorNumber
        // equals the number of players, which the assertion below relies on.
        SharedPlayerComponent& player = *side.Fighter(++actorNumber, {}).sharedPlayer;
        player.teamID = team;
        player.playerState = state;
    }
    const SharedGameManager& shared = side.shared;
    ASSERT_EQ(shared.GetTotalNumberOfPlayers(), actorNumber);
    EXPECT_EQ(shared.GetNumberOfAliveTeams(), 3);
    EXPECT_EQ(shared.GetNumberOfTeams(), 4);
}

TEST(SharedGameManagerTest, APrivateRoomPlaysOnlyMapsThatAreOffered) {
    Side side;
    SharedGameManager& shared = side.shared;
    shared.SetPrivateRoom(true, "code", "Ann", "Small");
    EXPECT_EQ(shared.privateRoomMapFilename, "Small");
    // The name has to match an offered map exactly, so a path ending in a valid name is refused
    // too. A refusal also clears the "Small" that was accepted before.
    for (const char* other : {"../Small", "Unknown", ""}) {
        shared.SetPrivateRoom(true, "code", "Ann", other);
        EXPECT_EQ(shared.privateRoomMapFilename, "") << other;
    }
}

TEST(SharedGameManagerTest, AChosenMapBringsItsTimes) {
    auto configuration = SmallConfiguration();
    // The configuration is changed before the Side is built from it; the manager then has to carry
    // the 13 into its game data on entering the map.
    configuration.mutable_mapsetdatas(1)->set_spawnduration(13);
    Side side(configuration);
    // The room's map has to be chosen before Enter, which loads it.
    side.shared.SetPrivateRoom(true, "code", "Ann", "Small");
    side.Enter(NetworkRoomMode::ROYALE_MODE, {.networkGameMode = NetworkGameMode::ROYALE_MODE,
                                              .networkGameState = NetworkGameState::PLAYING,
                                              .randomSeed = 5,
                                              .numPlayers = 10});
    EXPECT_EQ(side.shared.loadedTemplateFileName, "Small");
    EXPECT_EQ(side.shared.gameData->playerTimeUntilSpawn, 13);
    const float warning = side.shared.gameData->mapPoisonTimeShrinkWarning;
    // Without a private room the map is drawn by chance. The same times must result whichever way
    // the map was picked.
    side.shared.SetPrivateRoom(false, "", "", "");
    side.Enter(NetworkRoomMode::ROYALE_MODE, {.networkGameMode = NetworkGameMode::ROYALE_MODE,
                                              .networkGameState = NetworkGameState::PLAYING,
                                              .randomSeed = 5,
                                              .numPlayers = 10});
    EXPECT_EQ(side.shared.gameData->mapPoisonTimeShrinkWarning, warning) << "the same map, chosen by chance";
}

TEST(SharedGameManagerTest, CrystalsBelongToTheDefenders) {
    Side side;
    CreateObjectEvent event;
    event.serverObjectID = 10007;
    event.objectType = ObjectType::DEFENSE_CRYSTAL;
    // The event carries neither team nor owner yet. The crystal ends up owned by its own object
    // id.
    side.shared.AdjustOwnershipIfNecessary(event);
    EXPECT_EQ(event.teamID, SharedGameManager::LUMA_TEAM_ID);
    EXPECT_EQ(event.ownerID, 10007);
}

TEST(ScreenTest, ShowsAboutAsMuchOnEveryScreen) {
    // The extent is half the visible area plus half of the 3.5 margin. For the phone that is 5.625
    // * 16 / 9 + 1.75 = 11.75 across and 5.625 + 1.75 = 7.375 up. Held upright, the phone swaps
    // the two, so its longer half stays 10.
    const struct {
        const char* name;
        std::uint32_t width;
        std::uint32_t height;
        PlatformType platform;
        float size;
        KessVec2 extent;
    } cases[] = {
        {"phone", 1920, 1080, PlatformType::ANDROID, 5.625F, {11.75F, 7.375F}},
        {"phone held upright", 1080, 1920, PlatformType::ANDROID, 10, {7.375F, 11.75F}},
        {"desk", 1920, 1080, PlatformType::PC, 7.5F, {15.083333F, 9.25F}},
    };
    for (const auto& expected : cases) {
        const auto screen =
            SharedGameManager::CalculateScreenInformation(expected.width, expected.height, 0, 3.5F, expected.platform);
        EXPECT_FLOAT_EQ(screen.orthographicSize, expected.size) << expected.name;
        EXPECT_FLOAT_EQ(screen.queryExtent.x, expected.extent.x) << expected.name;
        EXPECT_FLOAT_EQ(screen.queryExtent.y, expected.extent.y) << expected.name;
    }
}

}  // namespace
}  // namespace zandrel
