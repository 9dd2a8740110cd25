#include "Journey.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/settings/SettingsUI.h"
#include "client/ui/DialogManager.h"
#include "client/ui/ItemCard.h"
#include "client/ui/PanelPage.h"
#include "client/ui/UIController.h"
#include "engine/scene/Template.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ScrollView.h"

namespace zandrel {
namespace {

/// Stands for the panels that other rooms bring.
const Template PANEL{
    "Showcase", [](SceneObject& panel) {
        panel.Add<UIController>();
        SceneObject& room = AddPanelPage(panel, "Lobby/Menu/Shop").room;
        ScrollView& road = AddRoad(room);
        road.content->Get<RowLayout>().align = LayoutAlign::MIDDLE;
        for (const MetaID item : {MetaID::COINS, MetaID::CHEST_EPIC, MetaID::OBJECT_WARRIOR, MetaID::ABILITY_TURRET,
                                  MetaID::SKIN_WARRIOR_1, MetaID::EMOTE_DEFAULT_COOL, MetaID::CURRENCY_KEY_DOUBLERS})
            AddItemCard(*road.content, item);
    }};

struct HomeJourney : Journey {
    void LookAtDialogs() {
        TakePicture("home");
        for (const char* page : {"Help", "Controls", "Sound", "Account", "Social", "Feedback"}) {
            ShowSettingsDialog(*client.hub);
            Run(0.5);
            Click(page);
            Run(0.3);
            TakePicture(std::string("settings-") + page);
            Press(Key::ESCAPE);
            Run(0.5);
        }
        client.hub->lobbyUIManager->ShowModeSelectionDialog();
        Run(0.5);
        TakePicture("modes");
        Press(Key::ESCAPE);
        Run(0.5);
        client.hub->lobbyUIManager->Open(OverlayState::SHOP);
        Run(0.5);
        TakePicture("panel");
        Press(Key::ESCAPE);
        Run(0.5);
        EXPECT_TRUE(Sees("Play"));
    }
};

TEST_F(HomeJourney, EveryWayFromHomeLeadsBack) {
    for (const OverlayState state : {OverlayState::CHARACTERS, OverlayState::ABILITIES, OverlayState::CHAT})
        client.hub->lobbyUIManager->AddPanel({state, PANEL});
    client.hub->lobbyUIManager->SetBadge(OverlayState::QUESTS, "3");
    Run(1);
    LookAtDialogs();
    SetScreen(844, 390);
    Run(0.5);
    LookAtDialogs();
}

}  // namespace
}  // namespace zandrel
