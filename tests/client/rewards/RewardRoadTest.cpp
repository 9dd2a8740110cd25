#include <gtest/gtest.h>

#include "../Friends.h"
#include "client/app/ScreenManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/seasons/MedalRoadController.h"
#include "client/seasons/NodeBehavior.h"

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
    player.hub->screenManager->ScreenResolutionChangedEvent.Raise(844, 390);
    friends.Run(2);
    EXPECT_EQ(first().State(), NodeBehavior::NodeState::CLAIMED);
}

}  // namespace
}  // namespace zandrel
