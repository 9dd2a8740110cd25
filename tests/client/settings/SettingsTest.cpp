#include <gtest/gtest.h>

#include "../TestClient.h"
#include "client/app/AudioManager.h"
#include "client/settings/SettingsUI.h"
#include "client/ui/UIManager.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"

namespace zandrel {
namespace {

TEST(SettingsTest, ByTouchBothSwitchesForSoundShowWhatIsHeard) {
    TestClient client;
    client.scene.input.Add({.kind = InputEvent::Kind::FINGER_DOWN});
    client.Run(0.1);
    ShowSettingsDialog(*client.hub);
    std::vector<Toggle*> switches;
    const SceneObject& dialogs = client.hub->uiManager->Layer(ScreenLayer::DIALOGS);
    dialogs.ForEachBelow<Toggle>(SceneObject::Finding::ALL, [&](Toggle& toggle) {
        const Text* name = toggle.object.FindBelow<Text>(SceneObject::Finding::ALL);
        const bool isTab = toggle.Group();
        if (!isTab && name && name->GetText() == "Sound") switches.push_back(&toggle);
    });
    ASSERT_EQ(switches.size(), 2);
    for (Toggle* pressed : switches) {
        pressed->Press();
        const bool isHeard = !client.hub->audioManager->IsMuted();
        EXPECT_EQ(isHeard, pressed->IsOn());
        EXPECT_EQ(switches[0]->IsOn(), switches[1]->IsOn());
    }
}

}  // namespace
}  // namespace zandrel
