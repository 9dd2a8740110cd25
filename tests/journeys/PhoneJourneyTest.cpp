/*
 * Goes through home, panels, dialogs, purchases and a match on the glass of a phone, and has them
 * pictured on three sizes of screen with the checks for reading and touching. The fixture first
 * builds an account in the middle of a season, with a name, coins, gems and guardians, so that the
 * screens have something to show. LookAtPanel and LookAtDialog then open one thing, picture it and
 * close it again, which lets a test put many of them in a row. Tests that follow a longer path tap
 * through it themselves. A smaller fixture without that account looks at the signs of quests.
 */
#include <algorithm>
#include <functional>
#include <iterator>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "Journey.h"
#include "accounts/ABConfigManager.h"
#include "accounts/DrovanBackendService.h"
#include "client/Friends.h"
#include "client/collection/GuardianListUI.h"
#include "client/collection/LoadoutDialogs.h"
#include "client/lobby/CreatePrivateGameModel.h"
#include "client/lobby/LobbyModes.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/lobby/PrivateGameDialogs.h"
#include "client/metagame/MetagameManager.h"
#include "client/people/AddTeammateDialogContent.h"
#include "client/people/Invitations.h"
#include "client/rewards/OpenChestModel.h"
#include "client/rewards/RewardChecks.h"
#include "client/rewards/Rewards.h"
#include "client/settings/ControlsPage.h"
#include "client/settings/LanguageSelectUI.h"
#include "client/settings/LoginRegisterUI.h"
#include "client/settings/ReportPlayerUI.h"
#include "client/settings/SettingsUI.h"
#include "client/shop/ShopManager.h"
#include "client/shop/Trade.h"
#include "client/startup/ClientConfigManager.h"
#include "client/ui/DialogFrame.h"
#include "client/ui/DialogManager.h"
#include "client/ui/UIController.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {
namespace {

/// Somebody who holds a phone or a tablet, in the middle of a season.
struct PhoneJourney : Journey {
    // Both clocks are moved by the same 30 × 24 × 3600 = 2,592,000 seconds before the client joins
    // the friends, so that the two sides agree on the date. The name is asked for last and waited
    // for by reading it back, since no callback is given.
    PhoneJourney() {
        constexpr double TO_THE_MIDDLE_OF_A_SEASON = 30.0 * 24 * 3600;
        friends.clock.Advance(TO_THE_MIDDLE_OF_A_SEASON);
        client.clock.Advance(TO_THE_MIDDLE_OF_A_SEASON);
        KnowAge(client);
        friends.Add(client);
        // These are the stages that the modes can offer; the test that chooses a stage relies on
        // "valley" being among them.
        client.hub->configManager->gameConfig.defenseStages = {"easy", "valley", "three", "extreme"};
        client.hub->backendService->CallFunction("AdminUnlockAllCharacters", DataWrapper::Json::object());
        client.hub->backendService->CallFunction("AdminSetCurrency", {{"coins", 12'450}, {"gems", 380}});
        client.hub->backendService->SetUserName("Mira", {});
        friends.Until([this] { return client.hub->backendService->GetUserName() == "Mira"; });
        client.Run(1);
    }

    GameManager& Hub() const { return *client.hub; }
    // Adds the prefix "phone-", so callers leave it out. Time passes for the client alone while
    // the glasses change, and the narrowest phone is set again at the end because the round stops
    // at the tablet.
    void TakePictures(const std::string& name) {
        TakePicturesByTouch("phone-" + name, client);
        SetScreen(667, 375);  // for what is opened next
        client.Run(0.2);
    }
    // Starts from home and returns there, so panels can follow one another in any order. The
    // second spent by all friends gives the panel time to fill.
    void LookAtPanel(OverlayState panel, const std::string& name) {
        Hub().lobbyUIManager->Open(panel);
        friends.Run(1);
        TakePictures(name);
        Hub().lobbyUIManager->PopAllUI();
        client.Run(0.3);
    }
    // Opens through the given function, pictures, and closes with Escape. One press may uncover
    // another dialog, so it tries up to three times: with two open, the second press brings the
    // count to 0 and the loop stops. What is still open after the third fails the test under the
    // picture's name. A dialog that was open before the call is counted too, so begin with none.
    void LookAtDialog(const std::string& name, const std::function<void()>& open) {
        SetScreen(667, 375);
        client.Run(0.2);
        open();
        client.Run(0.5);
        TakePictures(name);
        for (int tries = 0; tries < 3 && Hub().dialogManager->CloseablesCount() > 0; ++tries) {
            Press(Key::ESCAPE);
            client.Run(0.5);
        }
        ASSERT_EQ(Hub().dialogManager->CloseablesCount(), 0) << name;
    }

    Friends friends;
};

/// Somebody new, whose quests ask for the guardian and for the ability that they have chosen.
struct QuestSignsJourney : Journey {
    Friends friends;
};

// The quests are built from whatever guardian and ability are desired at the moment, so the test
// holds whichever ones a new player starts with. Their IDs come from the configuration, in the
// form in which quests name them.
TEST_F(QuestSignsJourney, EachStandsBesideWhatItAsksFor) {
    KnowAge(client);
    friends.Add(client);
    GameManager& hub = *client.hub;
    const ConfigurationManager& configuration = *hub.sharedGameManager->configurationManager;
    const DataWrapper::Json quests{
        {"daily5", {{"progressValue", 0}, {"guardianMetaId", configuration.GetMetaID(hub.desiredPlayerType)}}},
        {"daily6", {{"progressValue", 0}, {"abilityMetaId", configuration.GetMetaID(hub.desiredAbilityType)}}}};
    hub.metagameManager->UpdateQuestGroupData(
        "daily", DataWrapper({{"activeQuests", quests}, {"completedQuests", DataWrapper::Json::object()}}));
    // Raised by hand: the quests have changed but the choice has not, so nothing else here
    // announces that the signs beside it need another look.
    hub.lobbyUIManager->ChoiceChanged.Raise();
    client.Run(0.3);
    TakePicturesByTouch("phone-quest-signs", client);
    // The round of glasses has left the size of a tablet, and the last picture is meant for a
    // large screen.
    SetScreen(1280, 720);
    client.Run(0.3);
    TakePicture("quest-signs");
}

TEST_F(PhoneJourney, HomeAndItsPanelsFitBetweenTheThumbs) {
    TakePictures("home");
    // With an address for each of these pages, home has more to show, so it is pictured a second
    // time.
    for (const char* page : {"videos_page", "streams_page", "community_page", "pictures_page", "apply_page"})
        Hub().abConfigManager->SetOverrideString(page, "https://host.example");
    client.Run(0.3);
    TakePictures("home-of-a-host");
    LobbyUIManager& lobby = *client.hub->lobbyUIManager;
    lobby.PushUI(OverlayState::CHARACTERS);
    friends.Run(1);
    TakePictures("guardians");
    // Asks the controller of the list that was pushed above, so the panel has to be open before
    // its detail can be shown.
    lobby.GetUIController<GuardianListUI>()->ShowDetail(MetaID::OBJECT_ARCHER);
    client.Run(0.5);
    TakePictures("guardian");
    lobby.PopAllUI();
    // Only the first entry spells out its type; the others take it over, so each must be a state
    // with a name.
    for (const auto& [state, name] : {std::pair{OverlayState::SHOP, "shop"},
                                      {OverlayState::ABILITIES, "abilities"},
                                      {OverlayState::QUESTS, "quests"},
                                      {OverlayState::BATTLE_PASS, "season"},
                                      {OverlayState::MEDAL_ROAD, "medal-road"},
                                      {OverlayState::RANKINGS, "rankings"},
                                      {OverlayState::TEAM, "friends"},
                                      {OverlayState::CHAT, "chat"}}) {
        LookAtPanel(state, name);
    }
}

TEST_F(PhoneJourney, DialogsFitBetweenTheThumbs) {
    GameManager& hub = Hub();
    for (const auto& [page, name] : {std::pair{SettingsUIState::Account, "account"},
                                     {SettingsUIState::Audio, "audio"},
                                     {SettingsUIState::Controls, "controls"},
                                     {SettingsUIState::Help, "help"},
                                     {SettingsUIState::Social, "social"},
                                     {SettingsUIState::Feedback, "feedback"},
                                     {SettingsUIState::Report, "report"}}) {
        LookAtDialog(std::string("settings-") + name, [&] { ShowSettingsDialog(hub, page); });
    }
    // Puts another address in place and keeps the old one, so that the account page is also seen
    // as it looks in a network. The dialog is opened while the exchange lasts. The old address
    // returns before the dialogs for signing in and registering are opened further down.
    const std::string authentication = std::exchange(client.services.addresses.authentication, "http://192.0.2.1");
    LookAtDialog("settings-account-in-a-network", [&] { ShowSettingsDialog(hub, SettingsUIState::Account); });
    client.services.addresses.authentication = authentication;
    // Opened by the lobby like a panel, but closed with Escape and counted among the dialogs, so
    // it belongs here and not in LookAtPanel.
    LookAtDialog("news", [&] { hub.lobbyUIManager->Open(OverlayState::NEWS); });
    LookAtDialog("modes", [&] { hub.lobbyUIManager->ShowModeSelectionDialog(); });
    LookAtDialog("maps", [&] {
        hub.lobby->modes->ShowMapSelectionDialog(NetworkGameMode::ROYALE_MODE,
                                                 std::make_shared<CreatePrivateGameModel>(), {});
    });
    LookAtDialog("private-games", [&] { hub.dialogManager->ShowFramed<PrivateGameDialogContent>("Private games"); });
    LookAtDialog("sign-in", [&] { ShowLoginDialog(hub, LoginRegisterUIState::LOGIN_START); });
    LookAtDialog("register", [&] { ShowLoginDialog(hub, LoginRegisterUIState::REGISTER_START); });
    LookAtDialog("report", [&] { ShowReportDialog(hub, "Doom"); });
    LookAtDialog("add-teammate", [&] { ShowAddTeammateDialog(hub); });
    LookAtDialog("add-friend", [&] { ShowAddFriendDialog(hub); });
}

TEST_F(PhoneJourney, WhatOneGetsIsUnpackedAndChosenByTouch) {
    GameManager& hub = Hub();
    LookAtDialog("emotes", [&] { ShowEmoteCustomization(hub, MetaID::OBJECT_ARCHER); });
    LookAtDialog("marks", [&] { ShowMarkCustomization(hub, MetaID::OBJECT_ARCHER); });
    // The check looks for scrolls that belong to no guardian yet, so five are put there before it
    // runs.
    hub.metagameManager->SetCurrencyBalance(MetaID::CURRENCY_CHARACTER_SCROLLS, 5, "");
    hub.rewards->rewardChecks->StartCheckForUnassignedScrolls(MetaID::CURRENCY_CHARACTER_SCROLLS, "")->Execute({});
    client.Run(0.5);
    TakePictures("scrolls-for-whom");
    // Emptied while the dialog is still open, so that a later check finds no scrolls left to ask
    // about.
    hub.metagameManager->SetCurrencyBalance(MetaID::CURRENCY_CHARACTER_SCROLLS, 0, "");
    Tap("Archer");
    Tap("Give them");
    friends.Run(1);
    // The same words are tapped twice: first on the panel of the season, then half a second later
    // on what that tap has opened. The panel lies beneath the dialog, so it is popped separately
    // afterwards.
    LookAtDialog("pass-with-tiers", [&] {
        hub.lobbyUIManager->Open(OverlayState::BATTLE_PASS);
        friends.Run(1);
        Tap("Get the pass");
        client.Run(0.5);
        Tap("Get the pass");
    });
    hub.lobbyUIManager->PopAllUI();

    // One chest with two things in it, one with 22 unspent and one with 0. Next is accordingly
    // tapped twice before the contents are pictured.
    hub.lobbyUIManager->PushUI(OverlayState::OPEN_CHEST,
                               std::make_shared<OpenChestModel>(DataWrapper(DataWrapper::Json::parse(
                                   R"({"chestsContents": [{"chestType": 35, "tags": [], "chestContents": [
            {"metaID": 85, "spent": 0, "unspent": 22}, {"metaID": 60, "spent": 0, "unspent": 0}]}]})"))));
    client.Run(0.6);
    Tap("Open");
    // The opening takes its time; the first picture and the first Next have to wait for it.
    client.Run(6);
    TakePictures("chest");
    Tap("Next");
    client.Run(3);
    Tap("Next");
    client.Run(2);
    TakePictures("chest-contents");
}

TEST_F(PhoneJourney, WhatOneThinksIsSentByTouch) {
    SetScreen(667, 375);
    friends.Run(0.3);
    ShowSettingsDialog(Hub(), SettingsUIState::Feedback);
    friends.Run(0.5);
    // Sent empty on purpose, so that the pictures show the request for an answer. Tapping Yes must
    // then take that request away before anything is sent again.
    Tap("Send");
    friends.Run(0.3);
    TakePictures("feedback-empty");
    Tap("Yes");
    EXPECT_FALSE(Sees("Choose an answer, or write a word."));
    Tap("Send");
    ASSERT_TRUE(friends.Until([this] { return Sees("Your words have arrived."); }));
    TakePictures("feedback-sent");
}

TEST_F(PhoneJourney, AStageIsChosenByTouch) {
    SetScreen(667, 375);
    friends.Run(0.3);
    // Told before the modes are opened, so that the dialog already knows how far this stage has
    // come.
    Hub().metagameManager->SetDefenseInformation("valley", 1);
    Hub().lobbyUIManager->ShowModeSelectionDialog();
    friends.Run(0.5);
    // The way to the stages has no words, so it is found by its picture.
    Touch(PlaceOfPicture("icons/flag"));
    TakePictures("stages");
    Tap("Valley");
    friends.Run(0.5);
    // The label on the screen is capitalised, but what is kept is the ID from the configuration.
    EXPECT_EQ(Hub().desiredStageId, "valley");
    TakePictures("home-stage");
}

TEST_F(PhoneJourney, APrivateGameIsMadeByTouch) {
    LookAtDialog("private-create", [&] {
        Hub().dialogManager->ShowFramed<PrivateGameDialogContent>("Private games");
        friends.Run(0.5);
        Tap("Create a game");
    });
    // Walks the whole way again, because the first look has closed everything behind it, and goes
    // one step further.
    LookAtDialog("private-modes", [&] {
        Hub().dialogManager->ShowFramed<PrivateGameDialogContent>("Private games");
        friends.Run(0.5);
        Tap("Create a game");
        friends.Run(0.5);
        Tap("Change");
    });
}

TEST_F(PhoneJourney, WhoLacksGemsLearnsWhereTheyAre) {
    LookAtDialog("no-gems", [&] {
        // Takes away the 380 gems from the fixture and gives the new balance a second to arrive. A
        // purchase started sooner could still be judged by the old one.
        Hub().backendService->CallFunction("AdminSetCurrency", {{"coins", 0}, {"gems", 0}});
        friends.Run(1);
        Hub().trade->shopManager->StartPurchase("ShopItemChestRare");
    });
}

TEST_F(PhoneJourney, SettingsBeginWithWhatThumbsNeed) {
    SetScreen(667, 375);
    client.Run(0.3);
    // Any tap would do: it tells the game that fingers play, and the settings are opened only
    // afterwards. The shop itself is closed again at once.
    Tap("Shop");
    client.Run(0.5);
    Hub().lobbyUIManager->PopAllUI();
    ShowSettingsDialog(Hub());
    client.Run(0.5);
    const auto* languages = FindPart<LanguageSelectUI>();
    const auto* keys = FindPart<OptionsUI>();
    ASSERT_TRUE(languages && keys);
    // Heights grow upwards on this screen, so the greater one stands higher: languages come before
    // the keys, which thumbs do not need.
    EXPECT_GT(PlaceOf(languages->object).y, PlaceOf(keys->object).y);
    TakePicture("phone-settings-by-touch");
}

TEST_F(PhoneJourney, OneWritesAboveTheKeyboard) {
    SetScreen(667, 375);
    client.Run(0.3);
    Tap("Shop");
    client.Run(0.5);
    Hub().lobbyUIManager->PopAllUI();
    ShowLoginDialog(Hub(), LoginRegisterUIState::REGISTER_START);
    client.Run(0.5);
    auto& interface = client.scene.System<Interface>();
    std::vector<Control*> fields;
    // The cast gives null for every control that is not a text field, so just the fields remain.
    std::ranges::copy_if(interface.Controls(), std::back_inserter(fields),
                         [](Control* control) { return dynamic_cast<TextField*>(control); });
    // The loop would pass without checking anything if no field were found, so the number is
    // settled first.
    ASSERT_EQ(fields.size(), 3);
    for (Control* field : fields) {
        interface.SetFocus(field);
        Press(Key::D);  // as the keyboard of a phone does
        client.Run(0.3);
        // The keyboard is taken to cover the lower half, so the field must stand above 187.5. The
        // title has to stay below the upper edge at 375 and above the field: a field at 200 with
        // its title at 300 passes, while a field at 180 does not. This is asked for each field,
        // since moving the focus may shift the dialog again.
        EXPECT_GT(PlaceOf(field->object).y, 375 / 2.0F);
        const SceneObject& title = FindPart<DialogFrame>()->titleText->object;
        EXPECT_LT(PlaceOf(title).y, 375);
        EXPECT_GT(PlaceOf(title).y, PlaceOf(field->object).y);
    }
    TakePicture("phone-writing");
}

TEST_F(PhoneJourney, ThumbsWalkBesideTheNotch) {
    ASSERT_TRUE(client.Play());
    SetScreen(667, 375);
    Run(1);
    // The finger is never lifted, so the thumb rests 30 pixels to the right of where it went down
    // while all three glasses are pictured. The places are meant for the 667 × 375 set above.
    TouchAndDraw({120, 110}, {150, 110}, 1);
    TakePictures("match");
}

}  // namespace
}  // namespace zandrel
