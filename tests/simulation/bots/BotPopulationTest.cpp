/*
 * Checks how many bots a room gets, how they are spread over teams, and what they are called.
 * Lobby sets up a match in the wanted mode with bots allowed; Join or Admit lets people in, and
 * FillUp moves the closing time, has the bot manager adjust the numbers and returns the count.
 * Bots stay in a lobby between calls of FillUp, so the order of calls within a test matters.
 */
#include <gtest/gtest.h>
#include <set>

#include "GameContent.h"
#include "rules/match/SharedGameManager.h"
#include "simulation/Arena.h"
#include "simulation/bots/ServerAIPlayerManager.h"
#include "simulation/bots/ServerPlayerAIComponent.h"
#include "simulation/match/MatchRoom.h"
#include "simulation/match/ServerTeamManagerV2.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/ServerObjectManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {
namespace {

using Room = NetworkRoomMode;

struct Lobby : Arena {
    explicit Lobby(Room mode, int teamSize = 1, int numBots = 0) : Arena(GameConfiguration()) {
        // Three names are fewer than the bots that the tests ask for, so the list is bound to run
        // out.
        textFiles["GameData/botnames.txt"] = "Anna\nBert\nCora\n";
        // Takes the place of the arena's match before the room is started, so that all that
        // follows happens in this one.
        match = std::make_unique<ZandrelManager>(*this, ZandrelManagerSettings{"test", false});
        RoomProperties room;
        room.mode = mode;
        room.teamSize = static_cast<std::uint8_t>(teamSize);
        room.numBots = static_cast<std::uint16_t>(numBots);
        room.bots = true;
        Start(room);
    }
    // Collected afresh from the match at each call. The pointers are good only as long as those
    // bots stay in.
    std::vector<PlayerComponent*> Bots() const {
        std::vector<PlayerComponent*> bots;
        for (const auto& [id, player] : match->playerComponents) {
            if (player->isServerAIPlayer) bots.push_back(player);
        }
        return bots;
    }
    /// With that much time left before the room closes.
    std::size_t FillUp(float seconds = 1000) {
        // The end of the mode is a point in time, and the room's closing time is added so that the
        // seconds count down to the closing. With a server time of 2 and a closing time of 5, 30
        // seconds give 37. The default of 1000 is far from the last minute.
        match->sharedGameManager->modeEndTime = match->serverTime + match->matchRoom->GetCloseRoomTime() + seconds;
        match->aiPlayerManager->EnsureCorrectNumberOfAIPlayers();
        return Bots().size();
    }
};

TEST(BotPopulationTest, EveryModeHasCompanyForItsPlayers) {
    struct Case {
        Room mode;
        int numPeople;
        std::size_t numBots;
    };
    // People and bots together make up the room: 3 + 5 = 8 for the gold, 2 + 8 = 10 for RVB, and 4
    // in defense, where four people leave no place for a bot. The royale has only its first 3
    // bots, as its last minute is far off.
    for (const Case& tried : {Case{Room::ROYALE_MODE, 1, 3}, Case{Room::HOLD_THE_GOLD, 3, 5}, Case{Room::DEFENSE, 1, 3},
                              Case{Room::DEFENSE, 4, 0}, Case{Room::ROYALE_TRAINING, 1, 2},
                              Case{Room::GOLD_TRAINING, 1, 5}, Case{Room::RVB, 2, 8}, Case{Room::TUTORIAL, 1, 0}}) {
        SCOPED_TRACE(static_cast<int>(tried.mode));
        Lobby lobby(tried.mode);
        for (int id = 1; id <= tried.numPeople; ++id)
            lobby.Join(id);
        EXPECT_EQ(lobby.FillUp(), tried.numBots);
    }
}

TEST(BotPopulationTest, ARoyaleFillsUpInItsLastMinute) {
    Lobby lobby(Room::ROYALE_MODE, 1, 20);
    // In the last minute the share of the 20 bots follows the time gone by: at 45 s left it is 20
    // * 15 / 60 = 5, at 30 s it is 10. Before that there are 3. The final 59 s come after the room
    // was full, and show that bots already in aren't sent away when the clock goes back.
    const std::pair<float, std::size_t> moments[] = {{60.5F, 3}, {45, 5}, {30, 10}, {0, 20}, {59, 20}};
    for (const auto& [secondsLeft, numBots] : moments)
        EXPECT_EQ(lobby.FillUp(secondsLeft), numBots) << secondsLeft;
}

TEST(BotPopulationTest, ARoyaleInTeamsIsDividedAmongThem) {
    for (const int teamSize : {2, 3, 4}) {
        for (const int numPeople : {1, 2, 5}) {
            Lobby lobby(Room::ROYALE_MODE, teamSize);
            for (int id = 1; id <= numPeople; ++id)
                lobby.Join(id);
            // One second before the last minute, neither team size nor number of people makes a
            // difference.
            EXPECT_EQ(lobby.FillUp(61), 3U);
            const int numBots = static_cast<int>(lobby.FillUp(0));
            // The teams have to come out even, people included: with 5 people in teams of 3, 13
            // bots would do, since 18 is divisible by 3.
            EXPECT_EQ((numBots + numPeople) % teamSize, 0) << numBots << " bots, " << numPeople << " people";
            EXPECT_LE(numBots, ServerAIPlayerManager::MAX_NUM_AI_PLAYERS_FOR_ROYALE);
        }
    }
}

TEST(BotPopulationTest, NobodyMeetsHalfATeamOfBots) {
    struct Case {
        Room mode;
        int teamSize;
        std::vector<std::string> teams;  // of the people; "" for who comes alone
    };
    const Case cases[] = {{Room::HOLD_THE_GOLD, 3, {"", ""}},
                          {Room::HOLD_THE_GOLD, 3, {"Owls", "Owls"}},
                          {Room::HOLD_THE_GOLD, 2, {"Owls", "Owls", ""}},
                          {Room::HOLD_THE_GOLD, 3, {"Owls", "", ""}}};
    for (const Case& tried : cases) {
        SCOPED_TRACE(&tried - cases);
        Lobby lobby(tried.mode, tried.teamSize);
        // Numbers start at 1, so the first person listed is the one who is removed further down.
        for (int id = 0; const std::string& team : tried.teams)
            ASSERT_TRUE(lobby.Admit({.actorNumber = ++id, .teamName = team}));
        const auto expectWholeTeams = [&lobby, &tried] {
            // At least three bots are asked for, since the loop below would pass without checking
            // anything if there were none.
            EXPECT_GE(lobby.FillUp(0), 3U);
            for (const PlayerComponent* bot : lobby.Bots()) {
                const auto* team = lobby.match->serverTeamManager->GetTeam(bot->gameObject->teamID);
                ASSERT_TRUE(team);
                // Counts people and bots alike, so a bot may fill up a team of people, but the
                // team must then be full.
                EXPECT_EQ(team->PlayerComponents().size(), static_cast<std::size_t>(tried.teamSize));
            }
        };
        expectWholeTeams();
        // Leaves a gap in a team that was complete, and the next call has to even things out
        // again.
        lobby.match->objectManager->RemovePlayerObject(1, true);
        expectWholeTeams();
    }
}

TEST(BotPopulationTest, TheLastBotGoesWhenAPersonComes) {
    Lobby lobby(Room::HOLD_THE_GOLD);
    lobby.Join(1);
    // Joining alone has brought the bots in, without FillUp: 1 person and 7 bots make 8.
    const std::vector<PlayerComponent*> before = lobby.Bots();
    ASSERT_EQ(before.size(), 7U);
    // Worked out before the second person joins, because one of the collected bots is gone after
    // that. The one to go is the bot with the highest number.
    int highest = 0;
    for (const PlayerComponent* bot : before)
        highest = std::max(highest, bot->actorNumber);
    lobby.Join(2);
    EXPECT_EQ(lobby.Bots().size(), 6U);
    EXPECT_FALSE(lobby.match->GetPlayerComponent(highest));
}

TEST(BotPopulationTest, ANewPlayersFirstMatchIsEasy) {
    Lobby lobby(Room::ROYALE_MODE);
    // Set before the bots are made, since their characters are chosen for such a match.
    lobby.match->isBotMatch = true;
    lobby.FillUp();
    int numSmart = 0;
    std::set<std::string> names;
    for (const PlayerComponent* bot : lobby.Bots()) {
        numSmart += bot->gameObject->GetComponent<ServerPlayerAIComponent>()->IsAIType(ServerAIType::DUMB_BOT) ? 0 : 1;
        EXPECT_FALSE(bot->nickName.empty());
        names.insert(bot->nickName);
    }
    EXPECT_EQ(lobby.Bots().size(), 7U);
    EXPECT_EQ(numSmart, 1);
    // The set drops duplicates, so seven entries for seven bots mean that each name is different,
    // though the list holds three.
    EXPECT_EQ(names.size(), 7U) << "nobody shares a name, even when the list is too short";
    EXPECT_TRUE(names.contains("Anna") && names.contains("Bert"));
}

}  // namespace
}  // namespace zandrel
