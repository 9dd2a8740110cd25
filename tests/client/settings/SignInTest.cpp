/*
 * Checks the dialogs in which a player gives age and name or signs in: which of them is open, what
 * it says and what it replaces. Dialogs are found by the type of their content, and their fields
 * are filled and submitted by code. Closing takes some frames, so the client has to run before a
 * test looks for what should be gone.
 */
#include <gtest/gtest.h>

#include "../Friends.h"
#include "client/account/AgeSliderUI.h"
#include "client/account/NicknameFirst.h"
#include "client/account/NicknamePanel.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/settings/LoginRegisterUI.h"
#include "client/settings/SettingsUI.h"
#include "client/ui/ButtonsDialogContent.h"
#include "client/ui/DialogManager.h"
#include "client/ui/UIManager.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"

namespace zandrel {
namespace {

TEST(SignInTest, TheAgeIsAskedBeforeTheName) {
    TestClient client;
    // The pointer just names the type to look for; AGE and NAME are null and are not dereferenced.
    const auto shows = [&]<class Content>(const Content*) {
        return client.hub->uiManager->Layer(ScreenLayer::DIALOGS).FindBelow<Content>(SceneObject::Finding::ACTIVE) !=
               nullptr;
    };
    constexpr const AgeSliderUI* AGE = nullptr;
    constexpr const NicknamePanel* NAME = nullptr;
    int numDone = 0;
    const auto ask = [&] { WithNickname(*client.hub, [&] { ++numDone; }); };
    ask();
    EXPECT_TRUE(shows(AGE));
    EXPECT_FALSE(shows(NAME));
    bool isAnswered = false;
    // While the question is open, a second request is answered at once without an age, so its
    // caller is not left waiting.
    ShowAgeDialog(*client.hub, [&](std::optional<int> age) { isAnswered = !age; });
    EXPECT_TRUE(isAnswered);
    EXPECT_EQ(client.hub->dialogManager->CloseablesCount(), 1) << "nobody is asked twice";
    client.hub->dialogManager->OnScrimClicked();
    client.Run(1);
    EXPECT_FALSE(shows(AGE) || shows(NAME)) << "they have changed their mind";
    // With an age already stored, the same call goes straight on to the name.
    client.hub->playerPrefsManager->prefs.SetInt(AgeSliderUI::KeyOfAge(*client.hub), 20);
    ask();
    EXPECT_FALSE(shows(AGE));
    EXPECT_TRUE(shows(NAME));
    // No name was given in either attempt, so what waits for it has not been done.
    EXPECT_EQ(numDone, 0);
}

TEST(SignInTest, APasswordThatIsTooShortIsCalledSo) {
    TestClient client;
    ShowLoginDialog(*client.hub, LoginRegisterUIState::LOGIN_START);
    const auto& form = *client.hub->uiManager->Layer(ScreenLayer::DIALOGS).FindBelow<LoginRegisterUI>();
    const auto fields = form.object.FindAllBelow<TextField>();
    fields[0]->SetText("Mira");
    // Five letters, one fewer than the message asks for.
    fields[1]->SetText("short");
    fields[0]->Submitted.Raise("");
    // The texts in view are joined with a bar, so that the sentence cannot be pieced together from
    // two of them, and a failure prints them.
    std::string said;
    form.object.ForEachBelow<Text>(SceneObject::Finding::ACTIVE,
                                   [&](const Text& text) { said += text.GetText() + "|"; });
    EXPECT_NE(said.find("At least 6 characters."), std::string::npos) << said;
}

TEST(SignInTest, TakesThePlaceOfTheSettingsAndOfAnotherOne) {
    TestClient client;
    const auto isOpen = [&]<class Content>(const Content*) {
        client.Run(1);  // what closes shrinks first
        // A number rather than a yes or no, so that two sign-in dialogs at once would be noticed.
        return client.hub->dialogManager->object.FindAllBelow<Content>().size();
    };
    constexpr const SettingsUI* SETTINGS = nullptr;
    constexpr const LoginRegisterUI* SIGN_IN = nullptr;
    ShowSettingsDialog(*client.hub);
    EXPECT_EQ(isOpen(SETTINGS), 1);
    // The first replaces the settings, the second the sign-in before it. One Escape must then
    // leave nothing open.
    for (int times = 0; times < 2; ++times)
        ShowLoginDialog(*client.hub, LoginRegisterUIState::LOGIN_START);
    EXPECT_EQ(isOpen(SETTINGS), 0);
    EXPECT_EQ(isOpen(SIGN_IN), 1);
    client.hub->dialogManager->OnEscape();
    EXPECT_EQ(isOpen(SIGN_IN), 0);
    EXPECT_EQ(client.hub->dialogManager->CloseablesCount(), 0);
}

TEST(SignInTest, AGuestIsAskedBeforeLosingWhatTheyHaveJustEarned) {
    Friends friends;
    // Without experience there is nothing to lose and no question; with 40 the question has to
    // come.
    for (const int experience : {0, 40}) {
        Friends::Friend guest(friends);
        guest.hub->metagameManager->SetPlayerMetaInformation(experience, 1, 0, 0);
        ShowLoginDialog(*guest.hub, LoginRegisterUIState::LOGIN_START);
        const SceneObject& dialogs = guest.hub->uiManager->Layer(ScreenLayer::DIALOGS);
        const auto fields = dialogs.FindBelow<LoginRegisterUI>()->object.FindAllBelow<TextField>();
        ASSERT_EQ(fields.size(), 2U);
        fields[0]->SetText("Mira");
        // Long enough that its length cannot be what stops the sign-in.
        fields[1]->SetText("a long word");
        fields[1]->Submitted.Raise("");
        // No frame has been run by the test since the submission, so the question has to be there
        // at once.
        EXPECT_EQ(dialogs.FindBelow<ButtonsDialogContent>() != nullptr, experience > 0);
        // The guest ends with this pass of the loop, so the list is emptied before the next one is
        // made.
        friends.clients.clear();
    }
}

}  // namespace
}  // namespace zandrel
