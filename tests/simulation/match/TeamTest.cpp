/*
 * Checks how the team manager sorts arriving people and bots into teams, and how team changes
 * reach the rest of the match. The fixture admits a player and returns the team it got, so most
 * tests are a sequence of arrivals whose order decides the outcome. Later tests remove players,
 * create teams by hand, restart the waiting phase or kill someone, and compare the copies of the
 * team id, the answers to clients or the team scores.
 */
#include <algorithm>
#include <gtest/gtest.h>
#include <map>

#include "protocol/events/SetGameModeAndGameStateEvent.h"
#include "protocol/events/TeamLeaderBoardEvent.h"
#include "protocol/events/TeamResponseEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/Arena.h"
#include "simulation/match/ServerTeamManagerV2.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {
namespace {

struct Teams : Arena {
    Teams(NetworkRoomMode mode, int teamSize) { Start(PrivateRoom(mode, teamSize)); }

    /// The team of a new player; 0 when it is refused.
    int TeamOf(int actorNumber, const std::string& teamName = {}, bool isBot = false) {
        // Only bots get a brain; for people the type stays uninitialized.
        const ServerAIType brain = isBot ? ServerAIType::DUMB_BOT : ServerAIType::UNINITIALIZED;
        const bool isIn =
            Admit({.actorNumber = actorNumber, .teamName = teamName, .isServerAIPlayer = isBot, .serverAIType = brain});
        // A refused player is not looked up at all. The 0 then cannot be mistaken for a team,
        // since new teams in these rooms are numbered from 20000.
        return isIn ? match->serverTeamManager->GetTeamID(static_cast<std::uint16_t>(actorNumber)) : 0;
    }
};

TEST(TeamTest, StrangersFillOneTeamAfterTheOther) {
    Teams arena(NetworkRoomMode::HOLD_THE_GOLD, 3);
    const int first = arena.TeamOf(1);
    EXPECT_EQ(first, 20000);
    EXPECT_EQ(arena.TeamOf(2), first);
    EXPECT_EQ(arena.TeamOf(3), first);
    // The first three fill team 20000, so the fourth opens 20001.
    EXPECT_EQ(arena.TeamOf(4), first + 1);
}

// A team size of 0 means a team for each player, not one team without limit.
TEST(TeamTest, WhoAsksForTeamsOfNobodyPlaysAlone) {
    Teams arena(NetworkRoomMode::HOLD_THE_GOLD, 0);
    const int first = arena.TeamOf(1);
    EXPECT_NE(arena.TeamOf(2), first);
}

TEST(TeamTest, FriendsMeetUnderOneName) {
    Teams arena(NetworkRoomMode::HOLD_THE_GOLD, 2);
    const int friends = arena.TeamOf(1, "Owls");
    EXPECT_NE(arena.TeamOf(2), friends) << "strangers stay out";
    // Names are compared without regard to case when a team is looked up, but only the exact
    // spelling lets somebody in. So "owls" neither joins the Owls nor founds a second team. The
    // refused number 3 is free to try again.
    EXPECT_EQ(arena.TeamOf(3, "owls"), 0) << "nearly the name is not the name";
    EXPECT_EQ(arena.TeamOf(3, "Owls"), friends);
    EXPECT_EQ(arena.TeamOf(4, "Owls"), 0) << "the team is full";
    // Players 1, 2 and 3 are in; the refused attempts left nobody behind.
    EXPECT_EQ(arena.match->playerComponents.Size(), 3U);
}

TEST(TeamTest, BotsKeepSingleFightersCompanyAndMakeRoomForPeople) {
    Teams arena(NetworkRoomMode::HOLD_THE_GOLD, 3);
    // This person wants no human company, so the two bots fill the team to three and player 2 has
    // to open another.
    const int alone = arena.TeamOf(1, "__SOLO__");
    EXPECT_EQ(arena.TeamOf(9001, {}, true), alone);
    EXPECT_EQ(arena.TeamOf(9002, {}, true), alone);
    const int open = arena.TeamOf(2);
    EXPECT_NE(open, alone);
    EXPECT_EQ(arena.TeamOf(9003, {}, true), open);
    EXPECT_EQ(arena.TeamOf(9004, {}, true), open);

    // The open team is full with player 2 and two bots. A person still gets in, because bot 9003
    // makes way, which leaves 2, 9004 and 3. The bots of the solo player are not touched.
    EXPECT_EQ(arena.TeamOf(3), open);
    EXPECT_FALSE(arena.match->GetPlayerComponent(9003)) << "the first bot has gone";
    EXPECT_TRUE(arena.match->GetPlayerComponent(9004));
    arena.Run(0.2);
    const auto answers = arena.Received<TeamResponseEvent>(3);
    ASSERT_EQ(answers.size(), 1U);
    EXPECT_EQ(answers[0].teamResponse, TeamResponse::JOIN_SUCCESSFUL);
}

TEST(TeamTest, TwoSidesStayEven) {
    // The team size of 1 does not limit a side, as the two Friends below share one.
    Teams arena(NetworkRoomMode::RVB, 1);
    const int alice = arena.TeamOf(1, "Friends");
    const int bob = arena.TeamOf(2, "Friends");
    EXPECT_EQ(alice, bob) << "who asks for the same name stays together";
    EXPECT_NE(arena.TeamOf(3), alice);
    EXPECT_NE(arena.TeamOf(4), alice);
    EXPECT_EQ(arena.TeamOf(5, "SOLA"), SharedGameManager::SOLA_TEAM_ID);
    std::map<int, int> sizes;
    // After the first five it stands three to two. Fourteen more make nineteen players, so ten to
    // nine is the best balance possible.
    for (int id = 6; id < 20; ++id)
        arena.TeamOf(id);
    for (const auto& [id, player] : arena.match->playerComponents)
        ++sizes[player->gameObject->teamID];
    // Has to come before the comparison below, because operator[] would add an entry for a missing
    // side and hide that it was empty.
    EXPECT_EQ(sizes.size(), 2U);
    EXPECT_LE(std::abs(sizes[SharedGameManager::SOLA_TEAM_ID] - sizes[SharedGameManager::LUMA_TEAM_ID]), 1);
}

TEST(TeamTest, AnEmptyTeamIsForgotten) {
    Teams arena(NetworkRoomMode::HOLD_THE_GOLD, 2);
    ServerTeamManagerV2& teams = *arena.match->serverTeamManager;
    const int owls = arena.TeamOf(1, "Owls");
    // A name chosen by players is kept in capitals behind a prefix, and that is the key to look it
    // up by.
    ASSERT_TRUE(teams.GetTeam("__team__OWLS"));
    teams.RemovePlayerFromTeam(*arena.match->GetPlayerComponent(1), true);
    // With its last player gone the team can be found neither by name nor by number, and the name
    // can be used again.
    EXPECT_FALSE(teams.GetTeam("__team__OWLS"));
    EXPECT_FALSE(teams.GetTeam(static_cast<std::uint16_t>(owls)));
    arena.Run(0.2);
    EXPECT_EQ(arena.Received<TeamResponseEvent>(1).at(0).teamResponse, TeamResponse::LEAVE_SUCCESSFUL);
    EXPECT_EQ(arena.match->GetPlayerComponent(1)->objectNetworkHandler->teamID, SharedGameManager::NO_TEAM_ID);
    EXPECT_NE(arena.TeamOf(2, "Owls"), 0);
}

TEST(TeamTest, ConfiguredIdsAreLeftOut) {
    Teams arena(NetworkRoomMode::HOLD_THE_GOLD, 1);
    ServerTeamManagerV2& teams = *arena.match->serverTeamManager;
    // A number other than 0 is taken as it is, while 0 asks for the next free one. That gives
    // 20000 first and then 20002, because 20001 is in use.
    EXPECT_EQ(teams.CreateTeam("fixed", "", false, 20001)->TeamID(), 20001);
    EXPECT_EQ(teams.CreateTeam("a", "", false, 0)->TeamID(), 20000);
    EXPECT_EQ(teams.CreateTeam("b", "", false, 0)->TeamID(), 20002);
    EXPECT_FALSE(teams.CreateTeam("FIXED", "", false, 0)) << "the name is taken";
}

// Friend and foe are told by the handler's team, and the end of a royale by the shared one.
TEST(TeamTest, NewTeamsReachEverythingThatAsksForThem) {
    Teams arena(NetworkRoomMode::HOLD_THE_GOLD, 2);
    // With a team size of 2, players 1 and 2 share a team and 3 has another.
    for (const int id : {1, 2, 3})
        arena.TeamOf(id);
    arena.ChangeTo(NetworkGameMode::HOLD_THE_GOLD, NetworkGameState::PLAYING);
    arena.Run(20);  // until they have landed
    // Must be set before the event is sent, since the change of mode is requested by this player
    // as a client.
    arena.match->GetPlayerComponent(1)->sharedPlayerComponent->sharedPlayerData.isAdmin = true;
    arena.Send(1, {SetGameModeAndGameStateEvent{.networkGameMode = NetworkGameMode::WAITING_KILLS,
                                                .networkGameState = NetworkGameState::WAITING_FOR_PLAYERS}});
    ASSERT_EQ(arena.CurrentState(), NetworkGameState::WAITING_FOR_PLAYERS);
    // The team id is kept in three places: the object, its network handler and the shared player
    // component. All three must agree and name a team that the manager knows.
    for (const auto& [id, player] : arena.match->playerComponents) {
        const int team = player->gameObject->teamID;
        EXPECT_TRUE(arena.match->serverTeamManager->GetTeam(player->gameObject->teamID));
        EXPECT_EQ(player->objectNetworkHandler->teamID, team);
        EXPECT_EQ(player->sharedPlayerComponent->teamID, team);
    }
}

TEST(TeamTest, GoldThatTheDeadDropIsLostToTheirTeamAtOnce) {
    Teams arena(NetworkRoomMode::HOLD_THE_GOLD, 2);
    const auto team = static_cast<std::uint16_t>(arena.TeamOf(1));
    ASSERT_EQ(arena.TeamOf(2), team);
    arena.TeamOf(3);
    arena.ChangeTo(NetworkGameMode::HOLD_THE_GOLD);
    arena.Run(20);  // until they have landed
    PlayerComponent& rich = *arena.match->GetPlayerComponent(1);
    // The gold is needed in the player's statistics and on the board, just as if it had been
    // collected.
    rich.objectNetworkHandler->sharedAbilityHandler->SetStatisticValue(StatisticType::GOLD, 100);
    arena.match->sharedGameManager->sharedLeaderBoardManager->SetScore(1, 100);
    arena.match->KillPlayer(rich, nullptr, true, AbilityType::UNINITIALIZED);
    arena.Run(0.2);
    const auto told = arena.Received<TeamLeaderBoardEvent>(3);
    ASSERT_FALSE(told.empty());
    // Several events may have arrived; only the last one shows the score after the death.
    const auto& scores = told.back().teamScores;
    const auto own =
        std::find_if(scores.begin(), scores.end(), [&](const auto& entry) { return entry.teamID == team; });
    ASSERT_NE(own, scores.end());
    // The dead player keeps 50 of the 100. The score of player 2 is read from the board and added,
    // because it need not be zero.
    EXPECT_EQ(own->score, 50 + arena.match->sharedGameManager->sharedLeaderBoardManager->GetScore(2).score);
}

}  // namespace
}  // namespace zandrel
