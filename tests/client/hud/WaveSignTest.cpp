/*
 * Hands defense mode events straight to the client's manager and looks at what the HUD then shows.
 * No server takes part, so the tests set the game mode by hand first.
 */
#include "HudTest.h"
#include "client/hud/ClientDefenseModeManager.h"
#include "client/hud/DefenseRoundEndPanel.h"
#include "engine/scene/RectTransform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Interface.h"

namespace zandrel {
namespace {

using WaveSignTest = HudTest;

/// Everybody walks, builds and buys again by then.
TEST_F(WaveSignTest, TouchesAndClicksPassThroughWhatAWaveHasBrought) {
    hub->sharedGameManager->currentGameMode = NetworkGameMode::DEFENSE;
    SetDefenseModeStateEvent won;
    won.defenseModeState = DefenseModeState::RESULTS;
    won.stageId = "easy";
    won.score = 1234;
    hub->object.FindBelow<ClientDefenseModeManager>(SceneObject::Finding::ALL)->ConsumeSetDefenseModeStateEvent(won);
    Run(0.1);
    ASSERT_TRUE(Sees("1,234"));
    const SceneObject& sign = hub->uiManager->object.FindBelow<DefenseRoundEndPanel>()->object;
    const Rectangle area = sign.FindRect()->Area();
    // The points lie at a tenth, half and nine tenths of the width, at half height: on a sign from
    // x = -100 to 100 that is -80, 0 and 80. Each goes from the sign's coordinates to the world,
    // and through its canvas to the screen.
    for (const float share : {0.1F, 0.5F, 0.9F}) {
        const Vector2 place = sign.transform.ToWorld(area.Min() + area.Size() * Vector2{share, 0.5F});
        EXPECT_FALSE(scene.System<Interface>().ObjectAt(sign.FindInParents<Canvas>()->WorldToScreen(place))) << share;
    }
}

TEST_F(WaveSignTest, ANewMatchDoesNotBeginWithTheStageOfTheLast) {
    hub->sharedGameManager->currentGameMode = NetworkGameMode::DEFENSE;
    hub->uiManager->ChangeUIState(UIState::DEATH);  // which shows what belongs to the mode
    SetDefenseModeStateEvent preparation;
    preparation.defenseModeState = DefenseModeState::PREPARATION;
    preparation.stageId = "easy";
    hub->object.FindBelow<ClientDefenseModeManager>(SceneObject::Finding::ALL)
        ->ConsumeSetDefenseModeStateEvent(preparation);
    // Had the name never been shown, the check after the state change would prove nothing.
    EXPECT_TRUE(Sees("Easy"));
    hub->NetworkGameStateChangedEvent.Raise(NetworkGameState::PLAYING, 0);
    EXPECT_FALSE(Sees("Easy"));
}

}  // namespace
}  // namespace zandrel
