/*
 * Opens the dialogs for modes, stages and maps, clicks what they show, and checks where the choice
 * ends up. Without a model the choice goes to the lobby and is played next; with a
 * CreatePrivateGameModel it stays in that model and leaves the lobby's alone. The fixture finds
 * entries and buttons by what they display, and the rotation calendar, the stages already won and
 * the ownership of a team decide what can be chosen.
 */
#include <gtest/gtest.h>

#include "Configuration.pb.h"

#include "client/Friends.h"
#include "client/app/LumoLocalization.h"
#include "client/lobby/CreatePrivateGameModel.h"
#include "client/lobby/LobbyModes.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/lobby/MapSelectionController.h"
#include "client/lobby/ModeSelectionController.h"
#include "client/lobby/NetworkRoomConfig.h"
#include "client/metagame/MetagameManager.h"
#include "client/people/AllianceManager.h"
#include "client/people/People.h"
#include "client/startup/ClientConfigManager.h"
#include "client/ui/BasicButton.h"
#include "client/ui/ButtonsDialogContent.h"
#include "client/ui/DialogManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {
namespace {

constexpr std::int64_t SECOND = 1000;
constexpr std::int64_t HOUR = 3600 * SECOND;
constexpr std::int64_t DAY = 24 * HOUR;

struct ModeSelectionTest : testing::Test {
    ModeSelectionTest() {
        // The order of this list is the order in which stages open. With "easy" set below,
        // "trivial" and "easy" can be chosen and "valley" cannot yet.
        client.hub->configManager->gameConfig.defenseStages = {"trivial", "easy", "valley"};
        client.hub->metagameManager->SetDefenseInformation("easy", 1);
    }
    // Throws when nothing fits, which some tests use as proof that a mode is not shown at all, as
    // opposed to shown but not interactable.
    NetworkRoomConfig& Entry(NetworkRoomMode mode, int teamSize) const {
        for (NetworkRoomConfig* entry : Dialogs().object.FindAllBelow<NetworkRoomConfig>()) {
            if (entry->roomMode == mode && entry->teamSize == teamSize) return *entry;
        }
        throw std::runtime_error("this mode is not shown");
    }
    Button& ButtonOf(std::string_view label) const {
        // Inactive buttons are searched too, so that a test can find a hidden one and check that
        // it is hidden.
        for (BasicButton* button : Dialogs().object.FindAllBelow<BasicButton>(SceneObject::Finding::ALL)) {
            if (button->label.GetText() == label) return button->button;
        }
        throw std::runtime_error("there is no such button");
    }
    DialogManager& Dialogs() const { return *client.hub->dialogManager; }
    LobbyUIManager& Home() const { return *client.hub->lobbyUIManager; }
    LobbyModes& Modes() const { return *client.hub->lobby->modes; }

    TestClient client;
};

TEST_F(ModeSelectionTest, TimesAreToldByTheirLargestUnits) {
    // What is left over is dropped, not rounded: 59 minutes and 59 seconds stay 59 minutes. Empty
    // units are left out, as in "1 day", and a time already past reads like one below a second.
    const std::pair<std::int64_t, const char*> cases[] = {
        {DAY, "1 day"},
        {2 * DAY + 5 * HOUR + 59 * SECOND, "2 days 5 hours"},
        {HOUR, "1 hour"},
        {59 * 60 * SECOND + 59 * SECOND, "59 minutes"},
        {30 * SECOND, "30 seconds"},
        {500, "<1 second"},
        {-DAY, "<1 second"},
    };
    for (const auto& [left, expected] : cases)
        EXPECT_EQ(NicifyDateTime(client.scene.System<LumoLocalization>(), left), expected);
}

TEST_F(ModeSelectionTest, AChoiceIsPlayedNext) {
    Modes().ShowModeSelectionDialog();
    Entry(NetworkRoomMode::ROYALE_MODE, 3).button.button.Click();
    EXPECT_EQ(Home().DesiredMode(), (ModeInformation{NetworkRoomMode::ROYALE_MODE, 3, ""}));
    // The click closes the dialog as well as making the choice.
    EXPECT_EQ(Dialogs().CloseablesCount(), 0);
}

TEST_F(ModeSelectionTest, AModeOfOtherDaysSaysWhenItComesBack) {
    ::Configuration::Configuration calendar;
    // Only this mode is permanent. The others belong to weekdays, whose keys may be an English
    // name or a number, with 0 for Sunday.
    auto& royale = *calendar.add_permanentmodes();
    royale.set_roommode("ROYALE_MODE");
    royale.set_teamsize(1);
    auto& gold = (*calendar.mutable_moderotationdatas())["saturday"];  // the tests' clock begins on a Thursday
    gold.set_roommode("HOLD_THE_GOLD");
    gold.set_teamsize(2);
    auto& trio = (*calendar.mutable_moderotationdatas())["0"];  // Sunday
    trio.set_roommode("HOLD_THE_GOLD");
    trio.set_teamsize(3);
    auto& defense = (*calendar.mutable_moderotationdatas())["monday"];
    defense.set_roommode("DEFENSE");
    ModeRotationManager rotation(calendar, true, *client.hub->abConfigManager, client.hub->GetClock());
    // The hub now points at a local object, so the last line has to put the usual one back before
    // this one goes out of scope.
    ModeRotationManager* const usual = std::exchange(client.hub->modeRotationManager, &rotation);

    Modes().ShowModeSelectionDialog();
    const NetworkRoomConfig& duo = Entry(NetworkRoomMode::HOLD_THE_GOLD, 2);
    EXPECT_FALSE(duo.button.button.interactable);
    // From Thursday it is two days to Saturday and three to Sunday. Only the beginning is
    // compared, because smaller units may follow.
    EXPECT_TRUE(duo.AvailabilityText().starts_with("Starts in 2 days")) << duo.AvailabilityText();
    const std::string later = Entry(NetworkRoomMode::HOLD_THE_GOLD, 3).AvailabilityText();
    EXPECT_TRUE(later.starts_with("Starts in 3 days")) << later;
    EXPECT_THROW(Entry(NetworkRoomMode::RVB, 5), std::runtime_error) << "nobody has ever offered it";
    EXPECT_FALSE(Entry(NetworkRoomMode::DEFENSE, 4).button.button.interactable);
    EXPECT_FALSE(ButtonOf("Stage: Easy").IsActive()) << "and none of its stages can be chosen";
    Dialogs().OnScrimClicked();
    // The model makes this the dialog of a private game, where a mode missing from the calendar
    // can be chosen as well.
    Modes().ShowModeSelectionDialog(std::make_shared<CreatePrivateGameModel>());
    EXPECT_TRUE(Entry(NetworkRoomMode::RVB, 5).button.button.interactable) << "friends play what they like";
    client.hub->modeRotationManager = usual;
}

TEST_F(ModeSelectionTest, WhoeverChangesToTheDefenseGetsAStage) {
    auto game = std::make_shared<CreatePrivateGameModel>();
    // There is no stage in the model yet, so the one expected below must have been filled in by
    // the change of mode.
    game->modeInformation = ModeInformation{NetworkRoomMode::ROYALE_MODE, 1, ""};
    Modes().ShowModeSelectionDialog(game);
    Entry(NetworkRoomMode::DEFENSE, 4).button.button.Click();
    EXPECT_EQ(game->modeInformation->stageId, "easy");
    // With no stages configured the entry disappears altogether instead of being shown and
    // refused.
    client.hub->configManager->gameConfig.defenseStages.clear();
    Modes().ShowModeSelectionDialog(game);
    EXPECT_THROW(Entry(NetworkRoomMode::DEFENSE, 4), std::runtime_error) << "there is none to be had yet";
}

TEST_F(ModeSelectionTest, StagesOpenOneAfterTheOther) {
    Modes().ShowModeSelectionDialog();
    EXPECT_TRUE(ButtonOf("Trivial").interactable);
    EXPECT_TRUE(ButtonOf("Easy").interactable);
    EXPECT_FALSE(ButtonOf("Valley").interactable);
    ButtonOf("Stage: Easy").Click();  // opens the list
    // Choosing a stage chooses the defense along with it; no click on the mode itself is needed.
    ButtonOf("Trivial").Click();
    EXPECT_EQ(Home().DesiredMode(), (ModeInformation{NetworkRoomMode::DEFENSE, ModeInformation::EVERYBODY, "trivial"}));

    // News of a further stage during a match must leave the desired stage alone. It is taken over
    // only on the return to the lobby, for which the state is set before the event is raised.
    client.hub->gameState = GameState::OFFLINE_PLAYING;
    client.hub->metagameManager->SetDefenseInformation("valley", 2);
    EXPECT_EQ(client.hub->desiredStageId, "trivial") << "the match would lie on another map than its server's";
    client.hub->gameState = GameState::LOBBY;
    client.hub->GameStateChangedEvent.Raise(GameState::LOBBY);
    EXPECT_EQ(client.hub->desiredStageId, "valley");
}

TEST_F(ModeSelectionTest, AStageThatIsWonMeanwhileMakesRoomForTheNext) {
    auto game = std::make_shared<CreatePrivateGameModel>();
    game->modeInformation = ModeInformation{NetworkRoomMode::DEFENSE, ModeInformation::EVERYBODY, "easy"};
    for (const bool isPrivate : {false, true}) {
        // The round before has moved on to "valley", so each round starts again from "easy".
        client.hub->metagameManager->SetDefenseInformation("easy", 1);
        Modes().ShowModeSelectionDialog(isPrivate ? game : nullptr);
        client.hub->metagameManager->SetDefenseInformation("valley", 2);
        // ButtonOf throws when no button has the label, so not throwing is the whole check. The
        // lobby's own dialog follows the newly opened stage, while the private game keeps the one
        // in its model.
        EXPECT_NO_THROW(ButtonOf(isPrivate ? "Stage: Easy" : "Stage: Valley"));
        Dialogs().OnScrimClicked();
        // Gives the closed dialog time to go, so that its buttons are not taken for those of the
        // next round.
        client.Run(0.5);
    }
}

TEST(ModeOfATeamTest, ItsOwnerAloneChooses) {
    constexpr AllianceType TEAM = AllianceType::TEAM;
    Friends friends;
    Friends::Friend mira{friends};
    Friends::Friend sven{friends};
    const auto dialogs = [](TestClient& client) -> DialogManager& { return *client.hub->dialogManager; };
    AllianceManager& team = *mira.hub->people->allianceManager;
    team.AllianceCreateTeam({});
    ASSERT_TRUE(friends.Until([&] { return team.IsOnTeam(); }));
    sven.hub->people->allianceManager->JoinInvitedAlliance("", team.GetAllianceDoc(TEAM)->allianceName, TEAM, {});
    ASSERT_TRUE(friends.Until([&] { return sven.hub->people->allianceManager->IsOnTeam(); }));
    // Sven has joined a team that Mira created, so for him no dialog opens.
    sven.hub->lobbyUIManager->ShowModeSelectionDialog();
    EXPECT_FALSE(dialogs(sven).object.FindBelow<ModeSelectionController>());

    const ModeInformation together{NetworkRoomMode::ROYALE_MODE, 2, ""};
    mira.hub->lobbyUIManager->SetDesiredMode(together);
    mira.hub->lobbyUIManager->ShowModeSelectionDialog();
    for (NetworkRoomConfig* entry : dialogs(mira).object.FindAllBelow<NetworkRoomConfig>()) {
        if (entry->teamSize == 1) entry->button.button.Click();
        // One click is enough: the loop ends at the first mode for a single player, before another
        // entry can be clicked beneath the question.
        if (entry->teamSize == 1) break;
    }
    // The two are the modes and, above them, the question whether to go on.
    ASSERT_EQ(dialogs(mira).CloseablesCount(), 2) << "it would cost her the team";
    // The second button declines. Both dialogs close, and neither the choice nor the team is
    // touched.
    dialogs(mira).object.FindBelow<ButtonsDialogContent>()->buttons[1]->button.Click();
    EXPECT_EQ(dialogs(mira).CloseablesCount(), 0) << "she has kept what she had";
    EXPECT_EQ(mira.hub->lobbyUIManager->DesiredMode(), together);
    EXPECT_TRUE(team.IsOnTeam());
}

TEST_F(ModeSelectionTest, APrivateGameHasItsOwnModeAndMap) {
    const ModeInformation before = Home().DesiredMode();
    auto model = std::make_shared<CreatePrivateGameModel>();
    int closed = 0;
    Modes().ShowModeSelectionDialog(model, [&] { ++closed; });
    const std::string map =
        client.hub->sharedGameManager->GetAvailableMapsForMode(NetworkGameMode::RED_VS_BLUE_MODE)[0];
    Modes().ShowMapSelectionDialog(NetworkGameMode::RED_VS_BLUE_MODE, model, {});
    const auto tiles = Dialogs().object.FindBelow<MapSelectionController>()->object.FindAllBelow<Button>();
    // The tiles are told apart by their labels, so the map's file name is turned into its label
    // before comparing.
    const auto tile = std::ranges::find_if(tiles, [&](const Button* each) {
        return each->object.FindBelow<Text>()->GetText() == GetMapLabel(*client.hub, map);
    });
    ASSERT_NE(tile, tiles.end());
    (*tile)->Click();
    EXPECT_EQ(model->GetMapFilename(NetworkGameMode::RED_VS_BLUE_MODE), map);
    // A map is kept for each game mode separately, so choosing one here leaves the other mode
    // without any.
    EXPECT_EQ(model->GetMapFilename(NetworkGameMode::ROYALE_MODE), std::nullopt);

    Entry(NetworkRoomMode::RVB, 5).button.button.Click();
    // The model carries a stage even beside a mode that has none, so the expected value must
    // contain it too.
    EXPECT_EQ(model->modeInformation, (ModeInformation{NetworkRoomMode::RVB, 5, "easy"}));
    EXPECT_EQ(Home().DesiredMode(), before);
    EXPECT_EQ(closed, 1);
}

TEST_F(ModeSelectionTest, AMapCanStillBeChosenWhenAnotherFingerHasClosedTheModes) {
    auto model = std::make_shared<CreatePrivateGameModel>();
    Modes().ShowModeSelectionDialog(model);
    // Taken before the maps open, because the click further down reaches this entry while the
    // other dialog lies above it.
    NetworkRoomConfig& mode = Entry(NetworkRoomMode::RVB, 5);
    ButtonOf("Any map").Click();
    ASSERT_EQ(Dialogs().CloseablesCount(), 2);
    mode.button.button.Click();
    client.Run(1);
    // The modes have closed by now, so the choice of a map has no dialog to return to. It must
    // still work and leave nothing open.
    Dialogs().object.FindBelow<MapSelectionController>()->object.FindBelow<Button>()->Click();
    client.Run(1);
    EXPECT_EQ(Dialogs().CloseablesCount(), 0);
}

}  // namespace
}  // namespace zandrel
