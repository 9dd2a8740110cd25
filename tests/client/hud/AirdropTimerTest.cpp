/*
 * Checks that an airdrop announced while the player was choosing a place still shows its countdown
 * afterwards.
 */
#include "HudTest.h"
#include "client/objects/ClientObjectManager.h"
#include "protocol/events/CreateObjectEvent.h"

namespace zandrel {
namespace {

struct AirdropTimerTest : HudTest {
    void Announce() {
        CreateObjectEvent chest;
        chest.objectType = ObjectType::INGAME_CHEST_AIRDROP;
        chest.startSimulationTime = hub->GetServerTime();
        hub->objectManager->ObjectCreated.Raise(chest);
    }
};

TEST_F(AirdropTimerTest, AChestAnnouncedWhileSomebodyChoosesAPlaceIsCountedDownAllTheSame) {
    hub->uiManager->ChangeUIState(UIState::CHOOSING_SPAWN);
    Announce();
    Run(5);
    hub->uiManager->ChangeUIState(UIState::PLAYING);
    Run(0.1);
    // 5.1 s have passed; with the 15 s that fit here, 9.9 are left, rounded up to 10.
    EXPECT_TRUE(Sees(":10"));
}

}  // namespace
}  // namespace zandrel
