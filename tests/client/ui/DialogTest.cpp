/*
 * Checks how dialogs stack, close and report their outcome, and when the question about leaving a
 * match is on the screen. The fixture opens dialogs through DialogManager and records each change
 * of their number in counts, so a test can compare the whole course of opening and closing.
 * Closing takes effect in that number at once, while the object stays until its animation is over;
 * tests therefore run the client for half a second where they look at what is left.
 */
#include <gtest/gtest.h>

#include "client/TestClient.h"
#include "client/app/PerformanceManager.h"
#include "client/player/PlayerHandler.h"
#include "client/ui/BasicButton.h"
#include "client/ui/ButtonsDialogContent.h"
#include "client/ui/Closeable.h"
#include "client/ui/DialogManager.h"
#include "client/ui/DialogUI.h"
#include "client/ui/ExitGamePanelManager.h"
#include "client/ui/UIManager.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {
namespace {

using Events = std::vector<std::string>;

struct DialogTest : testing::Test {
    TestClient client;
    DialogManager& dialogs = *client.hub->dialogManager;
    std::vector<int> counts;
    // Writes into counts and belongs to dialogs, so it is declared after both and ends before
    // them.
    Subscription counting = dialogs.DialogCloseablesCountChanged.Subscribe([this](int n) { counts.push_back(n); });

    // The callbacks keep the pointer, so events has to live as long as the dialog can still be
    // answered. Without it they do nothing.
    Closeable& ShowQuestion(Events* events = nullptr, bool canCancel = true) {
        const auto note = [events](const char* what) {
            return [events, what] {
                if (events) events->emplace_back(what);
            };
        };
        SceneObject& content = dialogs.ShowOneButton("Title", "Body", "OK", note("button"), note("cancel"), canCancel);
        return *content.Get<DialogContent>().dialogFrame->closeable;
    }
    /// What lies on the screen from back to front: the scrim and the dialogs.
    static bool LiesJustAboveScrim(const Closeable& dialog) {
        // Needs a dialog that is not the first child, as it looks at the sibling before it.
        const SceneObject& below = dialog.object.Parent()->ChildAt(dialog.object.SiblingIndex() - 1);
        return below.name == "Scrim" && below.IsActive();
    }
};

TEST_F(DialogTest, OnlyTheTopmostDialogCanBeUsed) {
    Closeable& lower = ShowQuestion();
    Closeable& upper = ShowQuestion();
    EXPECT_TRUE(LiesJustAboveScrim(upper));
    // A click on the scrim closes the upper dialog, and the scrim has to move down below the one
    // that remains.
    dialogs.OnScrimClicked();
    EXPECT_TRUE(LiesJustAboveScrim(lower));

    Closeable& third = ShowQuestion();
    // Closing a dialog further down must leave the scrim where it is, below the topmost one.
    lower.Close();
    EXPECT_TRUE(LiesJustAboveScrim(third));
    third.Close();
    EXPECT_FALSE(dialogs.object.FindChild("Scrim")->IsActive());
    // Two opened, the upper closed, a third opened, then the lower and the third closed.
    EXPECT_EQ(counts, (std::vector<int>{1, 2, 1, 2, 1, 0}));
    client.Run(0.5);
    EXPECT_FALSE(dialogs.IsDialogShowing());
    // The one child left is the scrim, which is hidden and not destroyed.
    EXPECT_EQ(dialogs.object.NumChildren(), 1U) << "closed dialogs are still there";
}

TEST_F(DialogTest, OneThatIsLargerThanTheScreenIsShownSmaller) {
    SceneObject& dialog = ShowQuestion().object;
    // The rectangle does not include the scale, so the height on the screen is the product of
    // both.
    const auto height = [&] { return dialog.Rect().Height() * dialog.transform.LocalScale().y; };
    // Waits for the opening to end, since the scale is compared below.
    client.Run(0.5);
    const float usual = height();
    EXPECT_EQ(usual, dialog.Rect().Height());
    client.scene.screen.Resize(1280, 100);
    client.Run(0.1);
    EXPECT_LT(height(), dialogs.object.Rect().Height());
    client.scene.screen.Resize(1280, 720);
    client.Run(0.1);
    EXPECT_EQ(height(), usual);
}

TEST_F(DialogTest, AButtonAndACancelAreToldApart) {
    // With animations a closed dialog remains for a while, which is what makes a second click
    // possible.
    client.hub->performanceManager->SetLobbyFeatureEnabled(LobbyFeature::DIALOG_ANIMATIONS, true);
    Events events;
    Closeable& answered = ShowQuestion(&events);
    for (const char* click : {"first", "second"}) {
        // No time passes between the two clicks. The second one meets a dialog that is already
        // closing and must not report the button again.
        answered.object.FindBelow<BasicButton>()->button.Click();
        EXPECT_EQ(events, Events{"button"}) << click;
    }
    answered.Close(true);
    EXPECT_EQ(events, Events{"button"}) << "a closed dialog was cancelled again";
    ShowQuestion(&events);
    dialogs.OnScrimClicked();
    EXPECT_EQ(events, (Events{"button", "cancel"}));
}

TEST_F(DialogTest, ADialogWithoutAWayAroundStays) {
    Events events;
    Closeable& dialog = ShowQuestion(&events, false);
    // The dialog was opened with canCancel as false, so this click may neither close it nor report
    // a cancel.
    dialogs.OnScrimClicked();
    EXPECT_EQ(dialogs.CloseablesCount(), 1);
    dialog.object.FindBelow<BasicButton>()->button.Click();
    EXPECT_EQ(dialogs.CloseablesCount(), 0);
    EXPECT_EQ(events, Events{"button"});
}

TEST_F(DialogTest, AChoiceOfThreeTellsWhichOneItWas) {
    Events events;
    const auto ask = [&]() -> DialogUI& {
        return dialogs.ShowThreeButton(
            "Title", "Body", "1", "2", "3", true,
            [&](DialogUI& dialog) { events.emplace_back(dialog.button2Pressed ? "second" : "another"); },
            [&](DialogUI&) { events.emplace_back("closed"); });
    };
    ask().buttons[1]->button.Click();
    // A choice reports the button first and the closing after it.
    EXPECT_EQ(events, (Events{"second", "closed"}));
    // Closing without a choice adds "closed" alone.
    ask().Close(true);
    EXPECT_EQ(events, (Events{"second", "closed", "closed"}));

    DialogUI& patient = ask();
    // With manualClose a click is noted but leaves the dialog open, so the number of dialogs stays
    // at 1.
    patient.manualClose = true;
    patient.buttons[0]->button.Click();
    EXPECT_TRUE(patient.button1Pressed);
    EXPECT_EQ(dialogs.CloseablesCount(), 1);
}

TEST_F(DialogTest, TheSpinnerStaysAsLongAsAnybodyWaits) {
    dialogs.ShowContactingServerDialog("A");
    dialogs.ShowContactingServerDialog("A");
    dialogs.ShowContactingServerDialog("B");
    dialogs.OnScrimClicked();
    // One call is enough for both requests of "A": the names are kept, not how often each was
    // given. "B" still holds the spinner.
    dialogs.HideContactingServerDialog("A");
    EXPECT_EQ(dialogs.CloseablesCount(), 1);
    dialogs.HideContactingServerDialog("B");
    dialogs.HideContactingServerDialog("C");
    // Three requests opened one dialog, and hiding "C", which nobody had shown, changed nothing.
    EXPECT_EQ(counts, (std::vector<int>{1, 0}));
}

// A dialog of this kind survives its closing, so that the next Show can return the same object.
const Template KEPT{"Kept", [](SceneObject& dialog) { dialog.Add<Closeable>().destroyOnClose = false; }};

TEST_F(DialogTest, AKeptDialogIsUsedAgainEvenWhileItShrinks) {
    int closes = 0;
    SceneObject& first = dialogs.Show(KEPT, true, [&](SceneObject&) { ++closes; });
    first.Get<Closeable>().Close();
    // Shown again before any time has passed since it was closed. The shrinking must be called
    // off, or it would hide the dialog within the half second that follows.
    EXPECT_EQ(&dialogs.Show(KEPT), &first);
    client.Run(0.5);
    EXPECT_TRUE(first.IsActive());
    first.Get<Closeable>().Close();
    // The second Show came without a callback, and the one from the first must not be called for
    // it again.
    EXPECT_EQ(closes, 1);
}

TEST_F(DialogTest, WhetherToLeaveIsAskedOnlyWhileThereIsAMatchToLeave) {
    GameManager& hub = *client.hub;
    ExitGamePanelManager& exit = *hub.exitGamePanelManager;
    ASSERT_TRUE(client.Play(NetworkRoomMode::ROYALE_MODE));
    // Asked while the match is still waiting to begin; the question has to outlast the change to
    // playing.
    exit.ShowQuitDialogIfPossible();
    hub.SkipWaitingTime();
    ASSERT_TRUE(client.RunUntil([&] { return hub.gameState == GameState::OFFLINE_PLAYING; }));
    EXPECT_TRUE(exit.IsQuitDialogVisible());
    const auto* question = hub.uiManager->Layer(ScreenLayer::DIALOGS).FindBelow<DialogUI>();
    // The same dialog stays open and its text changes while the match goes on.
    EXPECT_TRUE(client.RunUntil([&] { return question->body->GetText().find("no reward") != std::string::npos; }, 20))
        << question->body->GetText();

    // Nobody moves the player, whom the poison or a bot ends.
    ASSERT_TRUE(client.RunUntil(
        [&] { return hub.localPlayer->sharedPlayerComponent->playerState == PlayerState::FOLLOW_PLAYER; }, 600));
    // Gives the client some frames in which to take the question away.
    client.Run(0.1);
    EXPECT_FALSE(exit.IsQuitDialogVisible()) << "over how the player was beaten";
    // Asked for anew after the defeat, and this time it must be gone by the time the results
    // appear.
    exit.ShowQuitDialogIfPossible();
    ASSERT_TRUE(client.RunUntil([&] { return hub.gameState == GameState::ENDING_SCREEN; }, 600));
    EXPECT_FALSE(exit.IsQuitDialogVisible()) << "over the results";
}

}  // namespace
}  // namespace zandrel
