#include "client/settings/SettingsUI.h"

#include <algorithm>

#include "client/app/AudioManager.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/controls/InputManager.h"
#include "client/controls/KeyBindings.h"
#include "client/settings/SettingsPages.h"
#include "client/ui/DialogManager.h"
#include "client/ui/UIManager.h"
#include "engine/platform/Application.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

constexpr Vector2 SIZE{1034, 540};
constexpr float FRAME_HEIGHT = 130;  // title, and what stays free around the dialog

struct PageKind {
    const char* name;
    const char* icon;
    void (*build)(SceneObject& page);
    bool isForLobbyOnly = false;
};
/// In the order of `SettingsUIState`. What would end a match comes last.
constexpr PageKind PAGES[] = {
    {"Settings/Help", "icons/help", BuildHelpPage},
    {"Settings/Controls", "icons/keys", BuildControlsPage},
    {"Settings/Sound", "icons/sound", BuildAudioPage},
    {"Settings/Account", "icons/account", BuildAccountPage, true},
    {"Settings/Language", "icons/flag", BuildLanguagePage, true},
};

void AddVersion(SceneObject& content) {
    Text& version = AddLabel(content, "Version " + Application::Version(), style::SMALL_SIZE);
    version.color = style::FAINT_TEXT;
    version.rect.SetAnchors({0, 0});
    version.rect.SetPivot({0, 0});
    version.rect.SetAnchoredPosition({22, 12});
}

}  // namespace

const Template SettingsUI::LOOK{
    "SettingsDialog", [](SceneObject& content) {
        auto& dialog = content.Add<SettingsUI>();
        auto& localization = content.scene.System<LumoLocalization>();
        const RectTransform& screen = dialog.gameManager.uiManager->Layer(ScreenLayer::DIALOGS).Rect();
        content.Add<LayoutSize>(std::min(SIZE.x, screen.Width() - 60),
                                std::min(SIZE.y, screen.Height() - FRAME_HEIGHT));
        dialog.tabs = &AddTabs(content);
        for (const PageKind& kind : PAGES) {
            if (kind.isForLobbyOnly && IsMatch(dialog.gameManager.gameState)) break;

            kind.build(dialog.tabs->AddPage(localization.GetTranslationText(kind.name), kind.icon));
        }
        AddVersion(content);
    }};

void SettingsUI::Show(SettingsUIState initialState) {
    tabs->Open(static_cast<std::size_t>(initialState));
    gameManager.audioManager->SetOptionInformation();
}

void SettingsUI::OnClose(bool /*isCancel*/) {
    gameManager.inputManager->Bindings().SaveChanges();
    gameManager.audioManager->OnOptionDialogHidden(true);
}

void ShowSettingsDialog(GameManager& hub, SettingsUIState initialState) {
    const std::string title = hub.scene.System<LumoLocalization>().GetTranslationText("Generic/Settings");
    hub.dialogManager->ShowFramed<SettingsUI>(title).Show(initialState);
}

}  // namespace zandrel
