/*
 * Checks how scores, places and names of players become the lines of a list. Scores come from the
 * shared leaderboard, while names and teams come from the metagame roster, so tests that need both
 * fill both. The list does not refresh by itself here: after the data has changed, a test calls
 * Show or ShowPlaces and then reads the active lines. Further tests cover who gets an entry at
 * all, and which drawing a player's skin leads to.
 */
#include <gtest/gtest.h>

#include "client/TestClient.h"
#include "client/hud/ScoreList.h"
#include "client/metagame/MetagameManager.h"
#include "client/objects/ClientObjectManager.h"
#include "client/player/PlayerHandler.h"
#include "client/ui/ItemPictures.h"
#include "engine/ui/Text.h"
#include "protocol/events/DeleteObjectEvent.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"

namespace zandrel {
namespace {

struct ScoreListTest : testing::Test {
    TestClient client;
    // Created in the scene of client, which therefore has to be declared first.
    ScoreList& list = client.scene.Create("List").Add<ScoreList>(ScoreUINEW::SMALL);

    /// The local player and others with these scores.
    void SetScores(int own, const std::vector<int>& others) {
        ASSERT_TRUE(client.Play());
        SharedLeaderboardManager& board = *client.hub->sharedGameManager->sharedLeaderBoardManager;
        // Starting the match may already have listed players; after the reset only those added
        // here are on the board.
        board.ResetValues();
        const auto add = [&board](int id, int score) {
            board.AddPlayerIfNecessary(static_cast<std::uint16_t>(id), SharedGameManager::NO_TEAM_ID);
            board.SetScore(static_cast<std::uint16_t>(id), static_cast<std::uint16_t>(score));
        };
        add(client.hub->localPlayer->ServerObjectID(), own);
        // The others get the IDs 100, 101 and so on in the order of their scores. The test of
        // places relies on these IDs.
        for (std::size_t index = 0; index < others.size(); ++index)
            add(100 + static_cast<int>(index), others[index]);
    }
    /// "rank:score" of each line; a crown is rank 1.
    std::vector<std::string> Lines() const {
        std::vector<std::string> lines;
        // Only active lines are read, since a list that has become shorter must not show what it
        // held before.
        list.object.ForEachBelow<ScoreUINEW>(SceneObject::Finding::ACTIVE, [&](ScoreUINEW& line) {
            lines.push_back(line.positionText->GetText() + ":" + line.scoreText->GetText());
        });
        return lines;
    }
    using Expected = std::vector<std::string>;
};

// Own score and one other are both 30, so they share rank 2 and the next is 4; rank 3 is left out.
// At the end each place is given once, and the local player takes exactly the place passed in.
TEST_F(ScoreListTest, EqualScoresShareARankUntilTheMatchIsOver) {
    SetScores(30, {50, 30, 10});
    list.Show(4);
    EXPECT_EQ(Lines(), (Expected{"1:50", "2:30", "2:30", "4:10"}));
    for (const int place : {2, 3}) {
        list.ShowPlaces(place);
        EXPECT_EQ(Lines(), (Expected{"1:50", "2:30", "3:30", "4:10"}));
        // The texts are alike for both places because the scores are equal, so only the player's
        // own line tells whether it has moved.
        EXPECT_EQ(list.OwnLineShown()->Get<ScoreUINEW>().positionText->GetText(), std::to_string(place));
    }
}

// All four share a score of 0, yet exactly one crown may be shown, neither none nor four.
TEST_F(ScoreListTest, OneOfThemLeadsAlsoWhileNobodyHasScored) {
    SetScores(0, {0, 0, 0});
    list.Show(0);
    int numCrowns = 0;
    list.object.ForEachBelow<ScoreUINEW>(SceneObject::Finding::ACTIVE,
                                         [&](ScoreUINEW& line) { numCrowns += line.crown->IsActive() ? 1 : 0; });
    EXPECT_EQ(numCrowns, 1);
}

TEST_F(ScoreListTest, AShortListKeepsTheLocalPlayerInView) {
    // With 20 points the local player is ninth of ten. A list of four therefore ends with that
    // line and shows ranks 6 to 9, and a list of two shows 8 and 9. A length of 0 means everybody.
    SetScores(20, {100, 90, 80, 70, 60, 50, 40, 30, 10});
    EXPECT_EQ(list.Show(4), 4U);
    EXPECT_EQ(Lines(), (Expected{"6:50", "7:40", "8:30", "9:20"}));
    EXPECT_EQ(list.Show(0), 10U);
    EXPECT_EQ(Lines().size(), 10U);
    EXPECT_EQ(list.Show(2), 2U);
    EXPECT_EQ(Lines(), (Expected{"8:30", "9:20"}));
}

// Five have fought; the server tells who has fallen, and everybody's place when there is a winner.
TEST_F(ScoreListTest, PlacesAreKnownWhenThereIsAWinner) {
    SharedGameManager& rules = *client.hub->sharedGameManager;
    SetScores(5, {5, 5, 5, 5});
    // With the state data removed and the mode set by hand, a score now means the place of someone
    // who has fallen. The assertion makes sure of this before the updates rely on it.
    rules.currentGameStateData = nullptr;
    rules.currentGameMode = NetworkGameMode::ROYALE_MODE;
    ASSERT_TRUE(rules.ShouldScoresBePlayerRankOnDeath());
    SharedLeaderboardManager& board = *rules.sharedLeaderBoardManager;
    const auto own = static_cast<std::uint16_t>(client.hub->localPlayer->ServerObjectID());
    EXPECT_FALSE(list.KnowsPlaces());
    // The local player falls as fourth while three are left. Their own place is known now, but not
    // those of the others.
    board.ConsumeLeaderBoardUpdate({.numPlayers = 3, .scores = {{.playerID = own, .score = 4, .kills = 1}}}, true, {});
    EXPECT_FALSE(list.KnowsPlaces());
    board.ConsumeLeaderBoardUpdate({.numPlayers = 2, .scores = {{.playerID = 101, .score = 3}}}, true, {});
    EXPECT_FALSE(list.KnowsPlaces());
    // One player is left, and the update carries a place for all five, so the list can be
    // complete.
    board.ConsumeLeaderBoardUpdate({.numPlayers = 1,
                                    .scores = {{.playerID = 103, .score = 1, .kills = 1},
                                               {.playerID = 102, .score = 2},
                                               {.playerID = 101, .score = 3},
                                               {.playerID = own, .score = 4, .kills = 1},
                                               {.playerID = 100, .score = 5, .kills = 2}}},
                                   true, {});
    EXPECT_TRUE(list.KnowsPlaces());
    list.ShowPlaces(4);
    // In this mode the second number is the kills and not the score: player 103 is first with 1,
    // and player 100 is fifth with 2.
    EXPECT_EQ(Lines(), (Expected{"1:1", "2:0", "3:0", "4:1", "5:2"}));
    EXPECT_EQ(list.OwnLineShown()->Get<ScoreUINEW>().positionText->GetText(), "4");
}

TEST_F(ScoreListTest, WhoFellFirstIsNotShownAlone) {
    SharedGameManager& rules = *client.hub->sharedGameManager;
    // Nobody else is on the board, so every entry on it has a place as soon as the local player
    // falls. That must not pass for a finished match while three are still fighting.
    SetScores(4, {});
    rules.currentGameStateData = nullptr;
    rules.currentGameMode = NetworkGameMode::ROYALE_MODE;
    const auto own = static_cast<std::uint16_t>(client.hub->localPlayer->ServerObjectID());
    rules.sharedLeaderBoardManager->ConsumeLeaderBoardUpdate(
        {.numPlayers = 3, .scores = {{.playerID = own, .score = 4}}}, true, {});
    EXPECT_FALSE(list.KnowsPlaces());
}

TEST_F(ScoreListTest, WhoComesToAWaitingAreaIsListedBeforeTheyHaveScored) {
    ASSERT_TRUE(client.Play());
    const SharedLeaderboardManager& board = *client.hub->sharedGameManager->sharedLeaderBoardManager;
    constexpr int PLAYER = 501;
    constexpr int SPECTATOR = 502;
    // The spectator has to be known as such before connecting; otherwise the connection would list
    // them like a player.
    client.hub->objectManager->UpdateSpectatorCount(SPECTATOR, PlayerState::SPECTATING);
    for (const int id : {PLAYER, SPECTATOR})
        client.hub->OnPlayerConnection(id, "Mira", true);
    EXPECT_TRUE(board.GetScoreForPlayerID(PLAYER));
    EXPECT_FALSE(board.GetScoreForPlayerID(SPECTATOR));
    // Leaving takes the spectator out of the count again.
    client.hub->OnPlayerConnection(SPECTATOR, "Mira", false);
    EXPECT_EQ(client.hub->objectManager->GetNumSpectators(), 0);

    // The board is emptied after the player's data has arrived. The change to PLAYING has to list
    // them again without a new connection.
    client.hub->metagameManager->SetSharedPlayerData(PLAYER, {});
    client.hub->sharedGameManager->sharedLeaderBoardManager->ResetValues();
    client.hub->NetworkGameStateChangedEvent.Raise(NetworkGameState::PLAYING, 2);
    EXPECT_TRUE(board.GetScoreForPlayerID(PLAYER));
}

TEST(PlayerLooksTest, WhoeverIsNamedInAMatchIsSeenInTheSkinThatTheyHaveChosen) {
    TestClient client(TestClient::Art::LOADED);
    SharedPlayerDataEvent data;
    data.selectedCharacter = ObjectType::WIZARD;
    // Skin 1 has a drawing of its own. Skin 99 has none and falls back to the plain one instead of
    // an empty picture.
    for (const auto& [skin, drawing] :
         {std::pair(0, "guardians/wizard"), std::pair(1, "guardians/wizard-1"), std::pair(99, "guardians/wizard")}) {
        data.selectedCharacterSkin = static_cast<std::uint8_t>(skin);
        client.hub->metagameManager->SetSharedPlayerData(7, data);
        EXPECT_EQ(DrawingOfPlayer(*client.hub, 7), drawing);
    }
}

TEST_F(ScoreListTest, ATeamIsNamedByAllItsPlayers) {
    // The team size has to be set before the match starts, since the teams are formed for it.
    client.hub->teamSize = 2;
    ASSERT_TRUE(client.Play(NetworkRoomMode::HOLD_THE_GOLD));
    ASSERT_TRUE(client.RunUntil([&] { return client.hub->gameState == GameState::OFFLINE_PLAYING; }, 120));
    list.Show(0);
    std::size_t numNames = 0;
    list.object.ForEachBelow<ScoreUINEW>(SceneObject::Finding::ACTIVE, [&](ScoreUINEW& line) {
        // One line holds several name texts, and those that are inactive or empty stand for
        // nobody. What remains must add up to the number of players in the roster.
        for (const Text* name : line.playerNameTexts)
            numNames += name->object.IsActive() && !name->GetText().empty() ? 1 : 0;
    });
    EXPECT_EQ(numNames, static_cast<std::size_t>(client.hub->metagameManager->GetNumberOfPlayers()));
}

TEST_F(ScoreListTest, WhoHasLeftCountsNoMoreButTheirTeamKeepsItsLine) {
    client.hub->teamSize = 2;
    ASSERT_TRUE(client.Play(NetworkRoomMode::HOLD_THE_GOLD));
    ASSERT_TRUE(client.RunUntil([&] { return client.hub->gameState == GameState::OFFLINE_PLAYING; }, 120));
    MetagameManager& roster = *client.hub->metagameManager;
    // Shows the whole list anew on each call, so the comparison at the end sees what the list
    // makes of the changed roster.
    const auto readAll = [this] {
        std::string all;
        list.Show(0);
        list.object.ForEachBelow<ScoreUINEW>(SceneObject::Finding::ACTIVE, [&](ScoreUINEW& line) {
            for (const Text* name : line.playerNameTexts)
                all += name->object.IsActive() ? name->GetText() + " " : "";
        });
        return all;
    };
    const int own = client.hub->localPlayer->ServerObjectID();
    // This teammate is in the roster and on the board but never gets an object in the scene. The
    // deletion has to work for them, too.
    constexpr std::uint16_t NEVER_SEEN = 501;
    SharedPlayerDataEvent stranger;
    stranger.chosenName = "Mira";
    stranger.teamID = roster.GetTeamIDForPlayer(own);
    roster.SetSharedPlayerData(NEVER_SEEN, stranger);
    client.hub->sharedGameManager->sharedLeaderBoardManager->AddPlayerIfNecessary(NEVER_SEEN, stranger.teamID);
    // Read after the stranger has joined and before anyone is deleted, so that both who leave are
    // among the names.
    const std::string before = readAll();
    const int numPlayers = roster.GetNumberOfPlayers();
    int seen = 0;
    // Ends with some player other than the local one, whichever comes last.
    for (const auto& [id, player] : client.hub->allPlayersObjectIds)
        seen = id == own ? seen : id;
    for (const int id : {seen, static_cast<int>(NEVER_SEEN)})
        client.hub->objectManager->DeleteObjectFromEvent(DeleteObjectEvent{static_cast<std::uint16_t>(id), 0});
    // Both deletions lower the number of players, while the names in the list stay as they were.
    EXPECT_EQ(roster.GetNumberOfPlayers(), numPlayers - 2);
    EXPECT_EQ(readAll(), before);
}

TEST_F(ScoreListTest, EachCampIsRankedByItself) {
    ASSERT_TRUE(client.Play(NetworkRoomMode::RVB));
    MetagameManager& roster = *client.hub->metagameManager;
    const std::uint16_t own = roster.GetTeamIDForPlayer(client.hub->localPlayer->ServerObjectID());
    const std::uint16_t other =
        own == SharedGameManager::SOLA_TEAM_ID ? SharedGameManager::LUMA_TEAM_ID : SharedGameManager::SOLA_TEAM_ID;
    SharedLeaderboardManager& board = *client.hub->sharedGameManager->sharedLeaderBoardManager;
    board.ResetValues();
    // Fills both sources at once: the roster with name and team, the board with team and score.
    const auto add = [&](std::uint16_t id, const char* name, std::uint16_t team, std::uint16_t score) {
        SharedPlayerDataEvent data;
        data.chosenName = name;
        data.teamID = team;
        roster.SetSharedPlayerData(id, data);
        board.AddPlayerIfNecessary(id, team);
        board.SetScore(id, score);
    };
    add(501, "Mira", own, 5);
    add(502, "Kenji", other, 7);
    add(503, "Sven", own, 9);
    const auto names = [this](bool isOwnCamp) {
        std::string all;
        for (const auto& line : list.CampLines(isOwnCamp))
            all += std::to_string(line.position) + line.players.front().name + " ";
        return all;
    };
    // Ranks start at 1 in each camp. Kenji's 7 lies between Sven's 9 and Mira's 5, but moves
    // neither of them and is first on the other side.
    EXPECT_EQ(names(true), "1Sven 2Mira ");
    EXPECT_EQ(names(false), "1Kenji ");
}

}  // namespace
}  // namespace zandrel
