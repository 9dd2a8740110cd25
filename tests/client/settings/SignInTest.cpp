#include <gtest/gtest.h>

#include "../Friends.h"
#include "client/metagame/MetagameManager.h"
#include "client/settings/LoginRegisterUI.h"
#include "client/ui/ButtonsDialogContent.h"
#include "client/ui/UIManager.h"
#include "engine/ui/TextField.h"

namespace zandrel {
namespace {

TEST(SignInTest, AGuestIsAskedBeforeLosingWhatTheyHaveJustEarned) {
    Friends friends;
    for (const int experience : {0, 40}) {
        Friends::Friend guest(friends);
        guest.hub->metagameManager->SetPlayerMetaInformation(experience, 1, 0, 0);
        ShowLoginDialog(*guest.hub, LoginRegisterUIState::LOGIN_START);
        const SceneObject& dialogs = guest.hub->uiManager->Layer(ScreenLayer::DIALOGS);
        const auto fields = dialogs.FindBelow<LoginRegisterUI>()->object.FindAllBelow<TextField>();
        ASSERT_EQ(fields.size(), 2U);
        fields[0]->SetText("Mira");
        fields[1]->SetText("a long word");
        fields[1]->Submitted.Raise("");
        EXPECT_EQ(dialogs.FindBelow<ButtonsDialogContent>() != nullptr, experience > 0);
        friends.clients.clear();
    }
}

}  // namespace
}  // namespace zandrel
