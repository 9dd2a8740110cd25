/*
 * Plays a whole client into a royale match up to the choice of a starting place, then tests the
 * map with taps and the minimap with its key. SetUp leaves the client in CHOOSING_SPAWN with the
 * map panel found, and the tests carry on from there until PLAYING or watch the choice end.
 */
#include <gtest/gtest.h>

#include "client/TestClient.h"
#include "client/map/MapView.h"
#include "client/map/MinimapManager.h"
#include "client/player/PlayerHandler.h"
#include "client/ui/DialogManager.h"
#include "client/ui/UIManager.h"
#include "engine/input/InputScript.h"
#include "engine/ui/Canvas.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {
namespace {

struct SpawnSelectionTest : testing::Test {
    // A failed ASSERT here keeps GoogleTest from running the test's body, so the tests can use map
    // without checking it for null.
    void SetUp() override {
        ASSERT_TRUE(client.Play(NetworkRoomMode::ROYALE_MODE));
        ASSERT_TRUE(client.RunUntil([&] { return Interface().uiState == UIState::CHOOSING_SPAWN; }, 120));
        client.Run(1);
        map = client.hub->uiManager->Layer(ScreenLayer::PANELS).FindBelow<MapView>();
        ASSERT_TRUE(map);
    }
    UIManager& Interface() const { return *client.hub->uiManager; }

    // Takes a place in cells of the arena. With a map 200 units high showing 40 cells, one cell is
    // 5 units, so a place 10 cells from the centre lies 50 units from it. A frame runs after each
    // step of the script, so the client can take in one step before the next.
    void Tap(Vector2 place) {
        const Vector2 world = map->transform.ToWorld((place - map->centre) * (map->rect.Height() / map->cellsHigh));
        InputScript script(client.scene.input);
        script.Click(map->object.FindInParents<Canvas>()->WorldToScreen(world));
        while (!script.IsDone()) {
            script.Step();
            client.Frames(1);
        }
    }

    TestClient client;
    MapView* map = nullptr;
};

TEST_F(SpawnSelectionTest, WhoTapsTheMapStartsThere) {
    const PlayerHandler& player = *client.hub->localPlayer;
    // Aims at the other half, at least 10 cells from where the player stands, so that the
    // tolerance of 6 below cannot be met without the tap.
    const Vector2 wanted{0, player.Position().y > 0 ? -10.0F : 10.0F};
    Tap(wanted);
    ASSERT_TRUE(client.RunUntil([&] { return Interface().uiState == UIState::PLAYING; }, 60));
    client.Run(0.5);
    EXPECT_LT(Distance(player.Position(), wanted), 6);
}

TEST_F(SpawnSelectionTest, WhoOnlyWatchesSeesTheOthersChoose) {
    client.hub->localPlayer->sharedPlayerComponent->playerState = PlayerState::SPECTATING;
    Interface().ChangeUIState(UIState::DEATH);
    client.Run(0.5);
    EXPECT_TRUE(map->object.IsActiveInHierarchy());
    // Moves the start of the mode back by 100 instead of waiting for the choice to run out.
    client.hub->sharedGameManager->modeStartTime -= 100;
    client.Run(0.1);
    EXPECT_FALSE(map->object.IsActiveInHierarchy());
}

TEST_F(SpawnSelectionTest, TheMapGoesAwayByTheThirdKeyPress) {
    using Size = MinimapManager::Size;
    MinimapManager& minimap = *client.hub->minimapManager;
    minimap.CycleMinimapMode();
    EXPECT_EQ(minimap.GetSize(), Size::SMALL) << "there is a map on the screen already";
    ASSERT_TRUE(client.RunUntil([&] { return Interface().uiState == UIState::PLAYING; }, 60));
    std::vector<bool> news;
    minimap.MinimapVisibilityChangedEvent.Add([&](bool isVisible) { news.push_back(isVisible); });
    // The event tells of visibility and not of size: LARGE raises nothing, HIDDEN gives false and
    // SMALL gives true.
    for (const Size next : {Size::LARGE, Size::HIDDEN, Size::SMALL}) {
        minimap.CycleMinimapMode();
        client.Run(0.1);
        EXPECT_EQ(minimap.GetSize(), next);
    }
    EXPECT_EQ(news, (std::vector{false, true})) << "small and large are both visible";
    client.hub->dialogManager->ShowOneButton("A question", "", "OK");
    client.Run(0.1);
    client.hub->dialogManager->TestCloseDialog();
    client.Run(0.1);
    EXPECT_EQ(news, (std::vector{false, true, false, true})) << "a dialog hides it";
}

}  // namespace
}  // namespace zandrel
