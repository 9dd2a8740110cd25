#include "client/app/AudioManager.h"
#include "client/hud/HudTest.h"
#include "client/lobby/MatchRewardsPanel.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/PlayerMatchResultManager.h"
#include "engine/audio/Sound.h"
#include "protocol/events/PlayerMatchResult.h"
#include "rules/configuration/GameData.h"

namespace zandrel {
namespace {

struct RoundEndTest : HudTest {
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
    ASSERT_GE(all, 4);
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
        EXPECT_TRUE(!message || Sees(message)) << message;
        EXPECT_TRUE(Sees("1,250"));
    }
}

/// Who has died knows the result before the last screen comes.
TEST_F(RoundEndTest, TheEndIsHeardInPlaceOfTheMusic) {
    hub->audioManager->SwitchMusic(MusicType::IN_GAME);
    Run(0.5);
    PlayerMatchResult result;
    result.displayRank = 1;
    result.numPlayers = 20;
    hub->playerMatchResultManager->rewardsPMRForLastMatch = result;
    hub->sharedGameManager->currentGameMode = NetworkGameMode::ROYALE_MODE;
    hub->ChangeClientGameState(GameState::ENDING_SCREEN, NetworkGameMode::ROYALE_MODE, NetworkGameState::ENDING_SCREEN);
    Run(1);
    float volume = 0;
    for (const Sound::Playing& playing : scene.System<Sound>().NowPlaying())
        if (playing.clip->name.ends_with("round-win")) volume = playing.volume;
    EXPECT_FLOAT_EQ(volume, hub->audioManager->Settings().musicVolume);
}

TEST_F(RoundEndTest, WhoHasToWaitForTheResultMayLeaveAfterAWhile) {
    constexpr const char* WAITING = "Saving your result …";
    hub->offlineMode = false;
    End(NetworkGameMode::ROYALE_MODE, {});
    EXPECT_TRUE(Sees(WAITING));
    EXPECT_FALSE(Sees("Lobby"));
    Run(4.1);
    EXPECT_TRUE(Sees("Lobby"));

    PlayerMatchResult result;
    result.displayRank = 3;
    result.numPlayers = 20;
    hub->playerMatchResultManager->OnPMRReceived(result);
    EXPECT_FALSE(Sees(WAITING));
    EXPECT_TRUE(Sees("3/20"));
    EXPECT_TRUE(Sees("Continue"));

    End(NetworkGameMode::ROYALE_MODE, {});
    hub->playerMatchResultManager->pmrErrorForLastMatch = "no answer";
    hub->playerMatchResultManager->PMRErrorEvent.Raise("no answer");
    EXPECT_TRUE(Sees("Your results could not be fetched: no answer"));
    EXPECT_TRUE(Sees("Lobby"));
}

TEST_F(RoundEndTest, ANewLevelIsReachedBeforeThePlayersEyes) {
    hub->metagameManager->SetPlayerMetaInformation(320, 3, 0, 0);
    PlayerMatchResult result;
    result.metaXPAdded = 40;
    auto& panel = hub->uiManager->Layer(ScreenLayer::DIALOGS).Child("Rewards").Add<MatchRewardsPanel>();
    panel.ShowRewardsForPMR(result, {}, true);
    EXPECT_TRUE(Sees("200/200"));
    Run(1.5);
    EXPECT_TRUE(Sees("20/300"));
}

}  // namespace
}  // namespace zandrel
