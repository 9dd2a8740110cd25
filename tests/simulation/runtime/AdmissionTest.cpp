/*
 * Checks who may enter a match, under which actor number and with which account, name and wished
 * ability. Each test starts an arena, lets players in through Join or Admit, moves simulated time
 * on with Run and then reads the match's players, the events a client received or the log. Admit
 * reports its verdict, so refusals are tested with it, while Join serves where entry is expected
 * to succeed. Where a number is to be used again, a Run must come between removal and entry,
 * because a removed object keeps its number until a later pass.
 */
#include <algorithm>
#include <gtest/gtest.h>

#include "protocol/TextLimits.h"
#include "protocol/events/ChangePlayerStateEvent.h"
#include "protocol/events/DisconnectPlayerEvent.h"
#include "protocol/events/PlayerJoinEvent.h"
#include "protocol/events/PlayerLeaveEvent.h"
#include "protocol/events/SetGameModeAndGameStateEvent.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"
#include "rules/players/PlayerLoadout.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/Arena.h"
#include "simulation/match/MatchReports.h"
#include "simulation/match/MatchRoom.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {
namespace {

// Empties the log after the start, so that a test which looks for errors sees only what it caused
// itself.
struct QuietRoom : Arena {
    QuietRoom() {
        Start(PrivateRoom());
        log.Clear();
    }
};

TEST(AdmissionTest, AUserWhoReturnsReplacesTheOldConnection) {
    QuietRoom arena;
    arena.Join(1, ObjectType::WIZARD, "ann");
    arena.Join(2);
    arena.Join(3);
    arena.Join(4, ObjectType::WIZARD, "ann");
    // The two runs bracket the grace period: after 4.9 seconds the old connection has its notice
    // but is still present, after 5.2 it must be gone.
    arena.Run(4.9);
    EXPECT_TRUE(arena.match->GetPlayerComponent(1)) << "it has time to read why";
    EXPECT_EQ(arena.Received<DisconnectPlayerEvent>(1).size(), 1U);
    arena.Run(0.3);
    EXPECT_EQ(arena.removedActors, (std::map<int, std::string>{{1, "Duplicate player"}}));
    EXPECT_FALSE(arena.match->GetPlayerComponent(1));
    // Players 2 and 3 both came without an account and must not be taken for the same user.
    // Together with 4 they make the three that remain.
    EXPECT_EQ(arena.match->playerComponents.Size(), 3U) << "who has no account is nobody's duplicate";
    ASSERT_EQ(arena.Received<PlayerLeaveEvent>(2).size(), 1U);
    EXPECT_EQ(arena.Received<PlayerLeaveEvent>(2)[0].serverObjectID, 1);
    EXPECT_EQ(arena.Received<PlayerJoinEvent>(2).size(), 3U);
}

TEST(AdmissionTest, SomeAreNotLetIn) {
    QuietRoom arena;
    arena.Join(1);
    EXPECT_FALSE(arena.Admit({.actorNumber = 1}, ObjectType::ROGUE)) << "the number is in use";
    // The refused request asked for a rogue, so a wizard under number 1 shows that the first
    // player was left untouched.
    EXPECT_EQ(arena.match->GetPlayerComponent(1)->gameObject->objectType, ObjectType::WIZARD);
    EXPECT_FALSE(arena.Admit({.actorNumber = 2}, ObjectType::FIRE_ELEMENTAL)) << "no guardian";
    EXPECT_TRUE(arena.Admit({.actorNumber = 2}));

    // From here on the match is running, which shuts out new players but still admits spectators.
    arena.ChangeTo(NetworkGameMode::ROYALE_MODE);
    EXPECT_FALSE(arena.Admit({.actorNumber = 3})) << "the match has begun";
    ASSERT_TRUE(arena.Admit({.actorNumber = 3, .forceSpectateMode = true}));
    EXPECT_TRUE(arena.match->GetPlayerComponent(3)->sharedPlayerComponent->IsSpectator());
    EXPECT_EQ(arena.match->GetPlayerComponent(3)->gameObject->teamID, SharedGameManager::NO_TEAM_ID);
    EXPECT_EQ(arena.match->matchReports->numSpectatorsJoinedDuringPlaying, 1);

    arena.Run(2);
    // The two seconds before this have carried the match past an end time of 1, so it counts as
    // over at once, without another Run.
    arena.match->SetModeEndTime(1);
    EXPECT_FALSE(arena.Admit({.actorNumber = 4, .forceSpectateMode = true})) << "the match is over";
    EXPECT_TRUE(arena.match->matchRoom->IsClosed());
    // The three are players 1 and 2 and spectator 3, so none of the refused requests left a
    // component behind.
    EXPECT_EQ(arena.match->playerComponents.Size(), 3U);
}

TEST(AdmissionTest, ANumberIsFreeOnceItsLastObjectIsGone) {
    QuietRoom arena;
    // The number is checked at its full width: 65537 cut to 16 bits would be 1, a valid number
    // that is still free here.
    for (const int number : {-1, 0, SharedGameManager::HIGHEST_ACTOR_NUMBER + 1, 65537})
        EXPECT_FALSE(arena.Admit({.actorNumber = number})) << number;
    arena.Join(1);
    arena.match->objectManager->RemovePlayerObject(1, true);
    EXPECT_FALSE(arena.Admit({.actorNumber = 1})) << "its body still stands there";
    // Removal only marks the object. The number becomes free when a pass of the scene inside this
    // Run takes the object out.
    arena.Run(0.1);
    ASSERT_TRUE(arena.Admit({.actorNumber = 1}));
    EXPECT_TRUE(arena.match->GetPlayerComponent(1)->physicsComponent->body);
}

// Unlike the royale mode, a defense admits players while it runs, but its ending screen shuts out
// players and spectators alike.
TEST(AdmissionTest, NobodyComesToSeeTheEndOfADefense) {
    Arena arena;
    RoomProperties room;
    room.mode = NetworkRoomMode::DEFENSE;
    arena.Start(room);
    arena.Join(1);
    arena.ChangeTo(NetworkGameMode::DEFENSE);
    EXPECT_TRUE(arena.Admit({.actorNumber = 2})) << "it may be joined at any time";
    arena.ChangeTo(NetworkGameMode::DEFENSE, NetworkGameState::ENDING_SCREEN);
    EXPECT_FALSE(arena.Admit({.actorNumber = 3}));
    EXPECT_FALSE(arena.Admit({.actorNumber = 3, .forceSpectateMode = true}));
    // The published room need not follow the change of state at once, so a little over a second
    // passes before it is read.
    arena.Run(1.1);
    ASSERT_TRUE(arena.publishedRoom);
    EXPECT_FALSE(arena.publishedRoom->visible);
}

TEST(AdmissionTest, AfterASpectatorTheNextOneIsAPlayer) {
    QuietRoom arena;
    ASSERT_TRUE(arena.Admit({.actorNumber = 1, .forceSpectateMode = true}));
    arena.match->objectManager->RemovePlayerObject(1, true);
    arena.Run(0.1);
    arena.Join(1);  // with the same body, from the pool
    // The score entry serves as the sign of a real player. A spectator state left over from the
    // object's earlier life must not keep the newcomer out of the leaderboard.
    EXPECT_TRUE(arena.match->sharedGameManager->sharedLeaderBoardManager->GetScoreForPlayerID(1));
}

TEST(AdmissionTest, WhoComesLateLearnsWhoOnlyWatches) {
    QuietRoom arena;
    ASSERT_TRUE(arena.Admit({.actorNumber = 1, .forceSpectateMode = true}));
    arena.Join(2);
    arena.Run(0.1);
    // Player 1 began to watch before player 2 was there, so the newcomer has to be told of it
    // afterwards. Other state changes may arrive as well, hence the search for one that fits.
    EXPECT_TRUE(std::ranges::any_of(arena.Received<ChangePlayerStateEvent>(2), [](const auto& event) {
        return event.serverObjectID == 1 && event.state == PlayerState::SPECTATING;
    }));
}

TEST(AdmissionTest, AFullRoomOnlyTakesBackWhoIsInIt) {
    Arena arena;
    RoomProperties room;
    room.mode = NetworkRoomMode::DEFENSE;
    arena.Start(room);
    for (int number = 1; number <= 4; ++number)
        arena.Join(number, ObjectType::WIZARD, "user" + std::to_string(number));
    // Four players fill the defense. A fifth with an unknown account is refused, while user2 may
    // come in under a new number because that account already has a place.
    EXPECT_FALSE(arena.Admit({.actorNumber = 5, .userID = "stranger"}));
    EXPECT_TRUE(arena.Admit({.actorNumber = 5, .userID = "user2"}));
}

// A wish that could not be granted once kept everybody else from the match.
TEST(AdmissionTest, NobodyBringsWhatNoGuardianFinds) {
    const struct {
        const char* name;
        AbilityType wish;
        bool isGranted;
    } cases[] = {{"a building", AbilityType::TURRET, true},
                 {"without a definition", AbilityType::CATAPULT, false},
                 {"no ability at all", static_cast<AbilityType>(60000), false},
                 {"of another guardian", AbilityType::WARRIOR_MELEE, false},
                 {"of the game alone", AbilityType::MARK, false}};
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.name);
        QuietRoom arena;
        PlayerLoadout loadout;
        loadout.selectedCharacter = ObjectType::WIZARD;
        loadout.selectedAbility = expected.wish;
        // Admission succeeds in every row: a wish that is not granted is replaced by UNINITIALIZED
        // and does not turn the player away. The object manager is called directly so that the
        // loadout can be passed in.
        ASSERT_TRUE(arena.match->objectManager->CreatePlayerObject(
            {.actorNumber = 1, .clientGameVersion = Arena::CLIENT_VERSION}, loadout));
        arena.Join(2);
        arena.ChangeTo(NetworkGameMode::HOLD_THE_GOLD);
        arena.Run(0.2);
        EXPECT_EQ(arena.match->GetPlayerComponent(1)->desiredAbilityType,
                  expected.isGranted ? expected.wish : AbilityType::UNINITIALIZED);
        // Player 2 is the witness that the match still starts: the last change of state it hears
        // of must be PLAYING, even if player 1 wished for something impossible.
        const auto changes = arena.Received<SetGameModeAndGameStateEvent>(2);
        ASSERT_FALSE(changes.empty());
        EXPECT_EQ(changes.back().networkGameState, NetworkGameState::PLAYING);
        EXPECT_FALSE(arena.log.Contains("ERROR")) << arena.log.Text();
    }
}

TEST(AdmissionTest, NamesAreCutAtACharacter) {
    const QuietRoom arena;
    PlayerAdmission admission{.actorNumber = 1, .userID = std::string(MAX_NAME_BYTES + 1, 'u')};
    // Each round appends a character of two bytes and one of three in UTF-8, so a cut at a fixed
    // number of bytes could fall inside a character.
    while (admission.nickName.size() <= MAX_NAME_BYTES)
        admission.nickName += "\u00e9\u4e16";
    PlayerLoadout loadout;
    loadout.selectedCharacter = ObjectType::WIZARD;
    ASSERT_TRUE(arena.match->objectManager->CreatePlayerObject(admission, loadout));
    const PlayerComponent& player = *arena.match->GetPlayerComponent(1);
    // A name that is too long is shortened, but an account is dropped whole, since a shortened one
    // could equal that of somebody else.
    EXPECT_EQ(player.userID, "") << "half an account is none";
    EXPECT_LE(player.nickName.size(), MAX_NAME_BYTES);
    EXPECT_TRUE(admission.nickName.starts_with(player.nickName));
    // In UTF-8 the bytes that continue a character have 10 as their top bits, so the mask turns
    // them into 0x80. The first byte left out must begin a character: 0xC3 gives 0xC0 and passes,
    // 0xA9 gives 0x80 and would show a split one.
    EXPECT_NE(static_cast<unsigned char>(admission.nickName[player.nickName.size()]) & 0xC0U, 0x80U);
}

}  // namespace
}  // namespace zandrel
