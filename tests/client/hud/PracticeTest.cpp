/*
 * Plays whole local matches to check that training differs from matches that count in what it
 * tells the player and in what it gives. Each round goes from the waiting area through play, the
 * leave dialog and the ending screen to another match, and the same flag decides what is expected
 * at each stop. The helpers feed in waves and results directly, so no match has to be won.
 */
#include "client/connection/LocalServerManager.h"
#include "client/hud/ClientDefenseModeManager.h"
#include "client/hud/HudTest.h"
#include "client/lobby/LobbyModes.h"
#include "client/lobby/SingleMatches.h"
#include "client/metagame/PlayerMatchResultManager.h"
#include "client/startup/ClientConfigManager.h"

namespace zandrel {
namespace {

struct PracticeTest : HudTest {
    /// How many rounds more the player is told of.
    int CountAfterResult() {
        const PlayerMatchResultManager& results = *hub->playerMatchResultManager;
        const int before = results.MatchCount();
        // An empty result is enough, as only the number of matches is compared. Taking the
        // difference keeps earlier rounds of the same test out of it.
        static_cast<ZandrelServerHostInterface&>(*hub->localServerManager).SendPlayerMatchResult({});
        Run(0.1);
        return results.MatchCount() - before;
    }
    // The state alone is not enough, because the tests also need the local player to exist.
    bool IsPlaying() const { return hub->gameState == GameState::OFFLINE_PLAYING && hub->localPlayer; }

    void PressEscape() {
        // Press and release each get half a second to take effect. One call opens the leave
        // dialog, and the next one closes it.
        for (const auto kind : {InputEvent::Kind::KEY_DOWN, InputEvent::Kind::KEY_UP}) {
            scene.input.Add({.kind = kind, .key = Key::ESCAPE});
            Run(0.5);
        }
    }
    void BeatFirstWave() {
        auto& waves = *hub->object.FindBelow<ClientDefenseModeManager>(SceneObject::Finding::ALL);
        SetDefenseModeStateEvent wave;
        wave.stageId = "easy";
        // The wave has to be seen in battle before its results arrive, and each state gets a
        // moment to be handled.
        for (const auto state : {DefenseModeState::BATTLE, DefenseModeState::RESULTS}) {
            wave.defenseModeState = state;
            waves.ConsumeSetDefenseModeStateEvent(wave);
            Run(0.1);
        }
    }
};

TEST_F(PracticeTest, PromisesNothingAndCostsNothingInAnyMode) {
    // Beating the first wave of this stage now earns three keys, which is the +3 looked for below.
    hub->configManager->gameConfig.defenseRewards["easy"] = {{.regularKeys = 3}};
    for (const NetworkRoomMode mode :
         {NetworkRoomMode::DEFENSE, NetworkRoomMode::RVB, NetworkRoomMode::GOLD_TRAINING}) {
        for (const bool counts : {false, true}) {
            // Gold training is played only as practice, which leaves five rounds: two each for the
            // other modes and one for this.
            if (counts && mode == NetworkRoomMode::GOLD_TRAINING) continue;
            SCOPED_TRACE(testing::Message() << static_cast<int>(mode) << (counts ? " for keys" : " to practise"));
            hub->SetDesiredModeInfo({mode, 1, mode == NetworkRoomMode::DEFENSE ? "easy" : ""});
            // This choice is what makes the round count or not; the mode and stage set before are
            // the same for both.
            counts ? hub->ConnectForPlay() : hub->TrainingMatch();
            ASSERT_TRUE(RunUntil([this] { return hub->uiManager->uiState == UIState::WAITING_AREA; }));
            Run(0.2);
            EXPECT_EQ(Sees("Preparing your training..."), !counts);
            ASSERT_TRUE(RunUntil([this] { return IsPlaying() && hub->uiManager->uiState == UIState::PLAYING; }, 120));
            Run(0.2);
            EXPECT_EQ(Sees("Leave"), !counts);
            PressEscape();
            EXPECT_EQ(Sees("Nothing is lost. See you soon!"), !counts);
            PressEscape();
            if (mode == NetworkRoomMode::DEFENSE) {
                BeatFirstWave();
                EXPECT_EQ(Sees("+3"), counts);
                // A private room takes away the reward even in a match that counts. The flag is
                // put back before the result is counted.
                hub->sharedGameManager->isPrivateRoom = true;
                BeatFirstWave();
                EXPECT_FALSE(Sees("+3")) << "friends among themselves win none";
                hub->sharedGameManager->isPrivateRoom = false;
                EXPECT_EQ(CountAfterResult(), counts ? 1 : 0);
            }
            hub->uiManager->ChangeUIState(UIState::ENDING_SCREEN);
            Run(0.2);
            PressButton("Continue");
            EXPECT_EQ(Sees("Training brings nothing but skill."), !counts);
            // Another match has to keep the kind of the last: training stays without rewards, and
            // a match that counts stays one.
            hub->lobby->modes->PlayAgain();
            ASSERT_TRUE(RunUntil([this] { return hub->gameState == GameState::OFFLINE_WAITING_FOR_PLAYERS; }));
            EXPECT_EQ(hub->localServerManager->AreOfflineRewardsEnabled(), counts);
            // The next round starts from the outside again, so this match has to be left first.
            hub->LeaveGame();
        }
    }
}

TEST_F(PracticeTest, NobodyWantsALessonOnceMore) {
    hub->SetDesiredModeInfo({NetworkRoomMode::RVB, 1, ""});
    hub->singleMatches->LoadTutorialMap("TileMap_Tutorial");
    ASSERT_TRUE(RunUntil([this] { return IsPlaying(); }, 120));
    // After a lesson, playing again leads to the mode chosen before it, with rewards, and not back
    // to the tutorial map.
    hub->lobby->modes->PlayAgain();
    ASSERT_TRUE(RunUntil([this] { return hub->gameState == GameState::OFFLINE_WAITING_FOR_PLAYERS; }));
    EXPECT_EQ(hub->desiredRoomMode, NetworkRoomMode::RVB);
    EXPECT_TRUE(hub->localServerManager->AreOfflineRewardsEnabled());
}

}  // namespace
}  // namespace zandrel
