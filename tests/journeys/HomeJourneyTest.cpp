/*
 * Walks from the home screen into its dialogs and one of its panels, takes a picture at each stop
 * and comes back by Escape. The whole round is made twice, at the screen's first size and at 844
 * by 390, so it has to end where it began. The pauses after clicks and keys let what opens or
 * closes finish before the next step or picture.
 */
#include "Journey.h"
#include "client/lobby/CreatePrivateGameModel.h"
#include "client/lobby/LobbyModes.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/lobby/PrivateGameDialogs.h"
#include "client/metagame/MetagameManager.h"
#include "client/settings/SettingsUI.h"
#include "client/startup/ClientConfigManager.h"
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
        // A road of cards with one of each kind of item, so that coins, chests, guardians,
        // abilities, skins, emotes and keys are seen side by side.
        ScrollView& road = AddRoad(room);
        road.content->Get<RowLayout>().align = LayoutAlign::MIDDLE;
        for (const MetaID item : {MetaID::COINS, MetaID::CHEST_EPIC, MetaID::OBJECT_WARRIOR, MetaID::ABILITY_TURRET,
                                  MetaID::SKIN_WARRIOR_1, MetaID::EMOTE_DEFAULT_COOL, MetaID::CURRENCY_KEY_DOUBLERS})
            AddItemCard(*road.content, item);
    }};

struct HomeJourney : Journey {
    HomeJourney() {
        KnowAge(client);
        // Stages and progress are set by hand, so that LookAtDialogs finds the button "Stage:
        // Valley" in the dialog of modes.
        client.hub->configManager->gameConfig.defenseStages = {"easy", "valley", "three", "extreme"};
        client.hub->metagameManager->SetDefenseInformation("valley", 1);
    }
    // The picture waits half a second after the click, for the dialog to open.
    void Open(const char* words, const char* picture) {
        Click(words);
        Run(0.5);
        TakePicture(picture);
    }
    void LookAtPrivateGames() {
        client.hub->dialogManager->ShowFramed<PrivateGameDialogContent>("Private games");
        Run(0.5);
        TakePicture("private-games");
        Open("Create a game", "private-create");
        Open("Change", "private-modes");
        // Opened by a direct call with a fresh model and no answer wanted, since the maps are only
        // looked at here.
        client.hub->lobby->modes->ShowMapSelectionDialog(NetworkGameMode::ROYALE_MODE,
                                                         std::make_shared<CreatePrivateGameModel>(), {});
        Run(0.5);
        TakePicture("private-maps");
        // The dialogs were opened one upon another and are closed one by one, each with time to go
        // before the next key.
        Press(Key::ESCAPE);
        Run(0.5);
        Press(Key::ESCAPE);
        Run(0.5);
        Press(Key::ESCAPE);
        Run(0.5);
        // Opened anew, because the way to "Join a game" starts from this dialog and the one before
        // is closed.
        client.hub->dialogManager->ShowFramed<PrivateGameDialogContent>("Private games");
        Run(0.5);
        Open("Join a game", "private-join");
        Press(Key::ESCAPE);
        Run(0.5);
        client.hub->dialogManager->ShowFramed<PrivateGameInviteDialogContent>("Invite friends")
            .SetInviteLink("zandrel://play/?room=us004711");
        Run(0.5);
        TakePicture("private-invite");
        Press(Key::ESCAPE);
        Run(0.5);
    }
    void LookAtDialogs() {
        TakePicture("home");
        for (const char* page : {"Help", "Controls", "Sound", "Account", "Social", "Feedback"}) {
            // Opened afresh for each page, as the Escape at the end of the round closes it.
            ShowSettingsDialog(*client.hub);
            Run(0.5);
            Click(page);
            Run(0.3);
            TakePicture(std::string("settings-") + page);
            Press(Key::ESCAPE);
            Run(0.5);
        }
        Click("Battle Royale");
        Run(0.5);
        TakePicture("modes");
        Click("Stage: Valley");
        Run(0.3);
        TakePicture("modes-stages");
        Press(Key::ESCAPE);
        Run(0.5);
        LookAtPrivateGames();
        client.hub->lobbyUIManager->Open(OverlayState::SHOP);
        Run(0.5);
        TakePicture("panel");
        Press(Key::ESCAPE);
        Run(0.5);
        // Tells that the way back has ended at home, which the second round also needs as its
        // start.
        EXPECT_TRUE(Sees("Play"));
    }
};

TEST_F(HomeJourney, EveryWayFromHomeLeadsBack) {
    for (const OverlayState state : {OverlayState::CHARACTERS, OverlayState::ABILITIES, OverlayState::CHAT})
        client.hub->lobbyUIManager->AddPanel({state, PANEL});
    client.hub->lobbyUIManager->SetBadge(OverlayState::QUESTS, "3");
    Run(1);
    LookAtDialogs();
    // A low, wide screen like that of a phone, where the same dialogs have much less height.
    SetScreen(844, 390);
    Run(0.5);
    LookAtDialogs();
}

}  // namespace
}  // namespace zandrel
