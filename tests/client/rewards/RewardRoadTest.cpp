/*
 * Tests the roads of rewards, the medal road and that of the season, while something changes under
 * an open screen: the window, the season, or how far the steps reach. Each test opens the road in
 * the lobby, lets time pass and then reads nodes or texts from the screen. Nodes are looked up
 * again each time, because a road that is built anew may have replaced them.
 */
#include <algorithm>
#include <gtest/gtest.h>

#include "EventData.pb.h"

#include "../Friends.h"
#include "client/app/ScreenManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/seasons/BattlePassController.h"
#include "client/seasons/MedalRoadController.h"
#include "client/seasons/NodeBehavior.h"
#include "client/ui/UIManager.h"
#include "engine/ui/Text.h"

namespace zandrel {
namespace {

TEST(RewardRoadTest, ARewardCountsAlsoWhenTheRoadIsBuiltAnewMeanwhile) {
    Friends friends;
    Friends::Friend player(friends);
    LobbyUIManager& lobby = *player.hub->lobbyUIManager;
    lobby.PushUI(OverlayState::MEDAL_ROAD);
    friends.Run(1);
    const auto first = [&]() -> NodeBehavior& {
        return *lobby.GetUIController<MedalRoadController>()->object.FindBelow<NodeBehavior>();
    };
    ASSERT_EQ(first().State(), NodeBehavior::NodeState::CLAIMABLE);
    first().ClaimStarted.Raise(first());
    // No frame passes between the claim and the change of size, so the road is rebuilt while the
    // claim is still under way.
    player.hub->screenManager->ScreenResolutionChangedEvent.Raise(844, 390);
    friends.Run(2);
    EXPECT_EQ(first().State(), NodeBehavior::NodeState::CLAIMED);
}

TEST(RewardRoadTest, ANewSeasonTakesThePlaceOfTheOneThatHasJustEnded) {
    constexpr double DAY = 24.0 * 3600;
    TestClient client;
    client.clock.Advance(60 * DAY - 5);  // until the second of March
    client.Run(1);
    client.hub->lobbyUIManager->PushUI(OverlayState::BATTLE_PASS);
    const auto isShown = [&](const char* season) {
        const auto* event = client.hub->metagameManager->GetActiveBattlePassEvent();
        const auto* screen = client.hub->lobbyUIManager->GetUIController<BattlePassController>();
        // Compares addresses: the first node on the screen has to be the active event's own first
        // node. A road left over from the season before would fail, even if it looked alike.
        return event && event->id() == season &&
               &screen->object.FindBelow<NodeBehavior>()->GetPlace().node == &event->progressioneventdata().nodes(0);
    };
    EXPECT_TRUE(isShown("fire1"));
    // One of the five seconds before the change is already gone, so these ten cross it while the
    // screen stays open.
    client.Run(10);
    EXPECT_TRUE(isShown("water1"));
}

/// The road passes below it, with all of its numbers.
TEST(RewardRoadTest, WhatIsFurtherOnIsNamedWhereNoStepCanBe) {
    TestClient client;
    client.clock.Advance(30.0 * 24 * 3600);
    client.Run(1);
    client.hub->lobbyUIManager->PushUI(OverlayState::BATTLE_PASS);
    client.Run(1);
    const auto find = [&](const char* words) {
        const auto texts = client.hub->uiManager->object.FindAllBelow<Text>();
        const auto text = std::ranges::find_if(texts, [words](const Text* other) { return other->GetText() == words; });
        return text == texts.end() ? nullptr : *text;
    };
    const Text* sign = find("Aztec ›");
    const Text* step = find("4");
    ASSERT_TRUE(sign && step);
    // Gives the height of a point on the text's area, where a share of 0 is one edge and 1 the
    // opposite one. World coordinates make texts under different parents comparable.
    const auto heightOf = [](const Text& text, float share) {
        const Rectangle area = text.rect.Area();
        return text.transform.ToWorld(Vector2{area.x, area.y + share * area.height}).y;
    };
    // The sign's lower edge has to lie above the upper edge of the number, so the two cannot
    // overlap.
    EXPECT_GT(heightOf(*sign, 0), heightOf(*step, 1));
}

}  // namespace
}  // namespace zandrel
