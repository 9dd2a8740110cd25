/*
 * Puts the client into the state that follows a match and reads the visible text, at set times, to
 * see what the player is told. Both fixtures take hub, scene and the text helpers from HudTest.
 * The round-end tests store a PlayerMatchResult in playerMatchResultManager before the ending
 * screen is entered, or leave it out to test the waiting. The reward tests add a MatchRewardsPanel
 * of their own and hand it the result directly, so their times count from the call of
 * ShowRewardsForPMR. Text checked after a Run has had that long to change; text checked without
 * one must be there at once.
 */
#include "client/app/AudioManager.h"
#include "client/hud/HudTest.h"
#include "client/lobby/MatchRewardsPanel.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/PlayerMatchResultManager.h"
#include "client/player/PlayerHandler.h"
#include "client/ui/DialogManager.h"
#include "engine/audio/Sound.h"
#include "protocol/events/PlayerMatchResult.h"
#include "protocol/events/SetGameModeAndGameStateEvent.h"
#include "rules/configuration/GameData.h"

namespace zandrel {
namespace {

struct RoundEndTest : HudTest {
    // Passes through LOBBY so that each call enters ENDING_SCREEN anew, also the second one within
    // a test. Mode and result are written between the two changes, so both are in place when the
    // screen is entered. An empty result means that none has arrived yet.
    void End(NetworkGameMode mode, const std::optional<PlayerMatchResult>& result) {
        hub->uiManager->ChangeUIState(UIState::LOBBY);
        hub->sharedGameManager->currentGameMode = mode;
        hub->playerMatchResultManager->rewardsPMRForLastMatch = result;
        hub->uiManager->ChangeUIState(UIState::ENDING_SCREEN);
        Run(0.1);
    }
};

TEST_F(RoundEndTest, ADefenseIsToldByItsWaves) {
    const auto all = static_cast<int>(hub->sharedGameManager->gameData->GetDefenseConfig("easy")->waves.size());
    // Rounds count from 0, so {0, 2, 1} has beaten the third wave. With only three waves in the
    // stage that would be the last one and therefore a victory instead of a lost crystal.
    ASSERT_GE(all, 4);
    // Start and end count from 0, the messages from 1, and the end round is beaten only at a
    // completion of 1. So {0, 2, 0.5} has finished rounds 0 and 1, told as "waves 1 and 2", while
    // {0, 2, 1} adds round 2. {1, 1, 0.5} has finished nothing, and {1, 1, 1} began late and beat
    // wave 2 alone.
    const struct {
        int start, end;
        float completion;
        const char* title;
        const char* message;
    } cases[] = {
        {1, 1, 0.5F, "Crystal lost", "Better luck next time!"},
        {1, 1, 1, "Crystal lost", "You beat wave 2!"},
        {0, 2, 0.5F, "Crystal lost", "You beat waves 1 and 2!"},
        {0, 2, 1, "Crystal lost", "You beat waves 1 to 3!"},
        {all - 1, all - 1, 1, "Victory", nullptr},
    };
    for (const auto& [start, end, completion, title, message] : cases) {
        SCOPED_TRACE(title);
        PlayerMatchResult result;
        result.stageID = "easy";
        result.startRound = static_cast<std::uint8_t>(start);
        result.endRound = static_cast<std::uint8_t>(end);
        result.endRoundCompletion = completion;
        result.score = 1250;
        End(NetworkGameMode::DEFENSE, result);
        EXPECT_TRUE(Sees(title));
        // A victory is checked by its title alone; its null message must not reach Sees.
        EXPECT_TRUE(!message || Sees(message)) << message;
        EXPECT_TRUE(Sees("1,250"));
    }
}

/// Who has died knows the result before the last screen comes.
TEST_F(RoundEndTest, TheEndIsHeardInPlaceOfTheMusic) {
    hub->audioManager->SwitchMusic(MusicType::IN_GAME);
    // The music gets time to play, so that there is something for the jingle to replace.
    Run(0.5);
    PlayerMatchResult result;
    result.displayRank = 1;
    result.numPlayers = 20;
    hub->playerMatchResultManager->rewardsPMRForLastMatch = result;
    hub->sharedGameManager->currentGameMode = NetworkGameMode::ROYALE_MODE;
    hub->ChangeClientGameState(GameState::ENDING_SCREEN, NetworkGameMode::ROYALE_MODE, NetworkGameState::ENDING_SCREEN);
    Run(1);
    // Stays 0 when no clip ending in "round-win" is playing, so a missing sound fails the
    // comparison below too, as long as the music setting is above 0.
    float volume = 0;
    for (const Sound::Playing& playing : scene.System<Sound>().NowPlaying())
        if (playing.clip->name.ends_with("round-win")) volume = playing.volume;
    // The jingle takes the place of the music and so follows the music's volume setting.
    EXPECT_FLOAT_EQ(volume, hub->audioManager->Settings().musicVolume);
}

TEST_F(RoundEndTest, WhoHasToWaitForTheResultMayLeaveAfterAWhile) {
    constexpr const char* WAITING = "Saving your result …";
    hub->offlineMode = false;
    End(NetworkGameMode::ROYALE_MODE, {});
    EXPECT_TRUE(Sees(WAITING));
    EXPECT_FALSE(Sees("Lobby"));
    // End has already run 0.1 seconds without a way out, so the button has to come between 0.1 and
    // 4.2 seconds after the screen.
    Run(4.1);
    EXPECT_TRUE(Sees("Lobby"));

    PlayerMatchResult result;
    result.displayRank = 3;
    result.numPlayers = 20;
    // No frame runs between this call and the checks, so the waiting text has to give way to the
    // result within the call itself.
    hub->playerMatchResultManager->OnPMRReceived(result);
    EXPECT_FALSE(Sees(WAITING));
    EXPECT_TRUE(Sees("3/20"));
    EXPECT_TRUE(Sees("Continue"));
    // End changes only the UI state. The game state is set by hand, so that the shutdown below
    // starts from where a finished match would be.
    hub->gameState = GameState::ENDING_SCREEN;
    hub->StartModeChange({.networkGameState = NetworkGameState::SHUTDOWN});
    Run(0.2);
    EXPECT_EQ(hub->gameState, GameState::SHUTDOWN);
    EXPECT_TRUE(Sees("3/20")) << "also when the server has closed the match";

    // The empty result overwrites the one received above, so the screen waits again and the error
    // has something to end.
    End(NetworkGameMode::ROYALE_MODE, {});
    // The field is written before the event is raised, so a listener that reads the field finds
    // the same text as one that takes the argument.
    hub->playerMatchResultManager->pmrErrorForLastMatch = "no answer";
    hub->playerMatchResultManager->PMRErrorEvent.Raise("no answer");
    EXPECT_TRUE(Sees("Your results could not be fetched: no answer"));
    EXPECT_TRUE(Sees("Lobby"));
}

TEST_F(RoundEndTest, AServerThatDidNotAnswerIsTriedAgain) {
    PlayerMatchResult result;
    result.displayRank = 3;
    result.numPlayers = 20;
    End(NetworkGameMode::ROYALE_MODE, result);
    PressButton("Continue");
    PressButton("Try again");
    EXPECT_TRUE(SeesPart("The server does not answer."));
    EXPECT_EQ(hub->dialogManager->CloseablesCount(), 1);
    // Nothing is pressed here: the count has to fall from 1 to 0 by itself within 6 seconds.
    Run(6);
    EXPECT_EQ(hub->dialogManager->CloseablesCount(), 0);
}

/// Whoever leaves a defense and comes back is another figure.
TEST_F(RoundEndTest, EachPersonStandsThereOnceAndOneselfNever) {
    ASSERT_TRUE(Play(NetworkRoomMode::DEFENSE));
    ASSERT_TRUE(RunUntil([this] { return hub->gameState == GameState::OFFLINE_PLAYING; }, 120));
    MetagameManager& roster = *hub->metagameManager;
    const auto own = static_cast<std::uint16_t>(hub->localPlayer->ServerObjectID());
    // Read before the roster is emptied below; the figures must be in the player's own team.
    const std::uint16_t team = roster.GetTeamIDForPlayer(own);
    roster.ClearSharedPlayerData();
    // Figures with the same user ID are one person. 501 carries the player's own "a" and is left
    // out although its number differs from own; 502 and 503 share "m" and leave one Mira.
    const struct {
        std::uint16_t id;
        const char* name;
        const char* userID;
    } figures[] = {{own, "Anna", "a"}, {501, "Anna", "a"},   {502, "Mira", "m"},
                   {503, "Mira", "m"}, {504, "Brisket", ""}, {505, "Brisket", ""}};
    for (const auto& [id, name, userID] : figures)
        roster.SetSharedPlayerData(id, {.teamID = team, .userID = userID, .chosenName = name});
    hub->uiManager->ChangeUIState(UIState::ENDING_SCREEN);
    EXPECT_EQ(Count(std::string_view("Anna")), 0) << "the own plate has the name of the account";
    EXPECT_EQ(Count(std::string_view("Mira")), 1);
    EXPECT_EQ(Count(std::string_view("Brisket")), 1);
}

/// What a match has brought, to somebody who plays between two seasons.
struct MatchRewardsTest : HudTest {
    // The account already holds the totals after the match and the result holds what was added, so
    // the panel must begin at the difference: 620 - 340 = 280 XP and 62 - 15 = 47 keys. The bonus
    // of 8 is contained in the 15 and is not subtracted again.
    MatchRewardsTest() {
        MetagameManager& metagame = *hub->metagameManager;
        metagame.SetPlayerMetaInformation(620, 4, 30, 30);
        metagame.GetKeyInventory(KeyType::REGULAR).earnedKeys = 62;
        metagame.GetKeyInventory(KeyType::VICTORY).earnedKeys = 7;
        result.metaXPAdded = 340;
        result.numChestKeysGranted = 15;
        result.numChestKeysBonus = 8;
        result.numVictoryKeysGranted = 2;
        // Subscribed before the panel starts, so that no Shown can be missed.
        panel.Shown.Add([this] { ++timesShown; });
        panel.ShowRewardsForPMR(result, {});
    }

    PlayerMatchResult result;
    // Member initialisers run before the constructor's body, which needs both the result and the
    // panel; hub belongs to the base class and exists by then.
    MatchRewardsPanel& panel = hub->uiManager->Layer(ScreenLayer::DIALOGS).Child("Rewards").Add<MatchRewardsPanel>();
    int timesShown = 0;
};

TEST_F(MatchRewardsTest, OneThingAfterTheOtherGrowsBeforeThePlayersEyes) {
    EXPECT_TRUE(Sees("280/300"));
    // Long enough for the XP bar to finish while the key bars still stand at their first value;
    // the next 3 seconds bring the keys to their end.
    Run(1.7);
    EXPECT_TRUE(Sees("620/1,000")) << "two levels further";
    EXPECT_TRUE(Sees("47/50")) << "keys come later";
    EXPECT_TRUE(Sees("+15"));
    EXPECT_TRUE(Sees("+8")) << "what doublers have brought";
    Run(3);
    EXPECT_TRUE(Sees("62/50"));
    EXPECT_TRUE(Sees("7/10")) << "the chest of victories has a line of its own";
    EXPECT_EQ(timesShown, 1);
}

TEST_F(MatchRewardsTest, ANewLevelAndANewRankAreTold) {
    result.medalsAdded = 5;
    // Shows the panel a second time, now with medals and keys for a level and a rank. The
    // constructor's call had neither.
    panel.ShowRewardsForPMR(result, {.levelUpKeys = 10, .rankUpKeys = 5});
    // The level is told after the bar has grown to it, not when the panel opens.
    EXPECT_FALSE(Sees("You have reached level 4!"));
    Run(2.2);
    EXPECT_TRUE(Sees("You have reached level 4!"));
    Run(4);
    EXPECT_TRUE(Sees("A new rank"));
}

TEST_F(MatchRewardsTest, WhoHasSeenEnoughPressesAnything) {
    Run(0.1);
    scene.input.Add({.kind = InputEvent::Kind::KEY_DOWN, .key = Key::SPACE});
    // A twentieth of a second after the key the final numbers stand there, which otherwise takes
    // several seconds. Skipping must still raise Shown, and exactly once.
    Run(0.05);
    EXPECT_TRUE(Sees("620/1,000"));
    EXPECT_TRUE(Sees("62/50"));
    EXPECT_EQ(timesShown, 1);
}

}  // namespace
}  // namespace zandrel
