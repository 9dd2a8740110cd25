/*
 * Builds the settings dialog from a table of pages and opens it on the one asked for. The template
 * goes through the table, leaves out each page whose condition does not hold at that moment, and
 * notes the state of each page it adds, so that `pages` and the tabs run in step. Show relies on
 * this when it turns a state into the number of a tab. Closing the dialog saves the key bindings
 * and the preferences.
 */
#include "client/settings/SettingsUI.h"

#include <algorithm>

#include "client/app/AudioManager.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/controls/InputManager.h"
#include "client/controls/KeyBindings.h"
#include "client/people/ChatRights.h"
#include "client/settings/SettingsPages.h"
#include "client/ui/BasicToggle.h"
#include "client/ui/DialogManager.h"
#include "client/ui/UIManager.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/Looks.h"

namespace zandrel {

namespace {

constexpr Vector2 SIZE{1034, 540};
constexpr float FRAME_HEIGHT = 138;  // title, and what stays free around the dialog

bool CanShowAccountOptions(GameManager& hub) {
    return hub.gameState == GameState::LOBBY || hub.gameState == GameState::FAILED_TO_CONNECT;
}
bool IsAlways(GameManager&) {
    return true;
}
bool IsChatting(GameManager& hub) {
    return !IsChatDisabled(hub);
}

struct PageKind {
    SettingsUIState state;
    const char* name;
    const char* icon;
    void (*build)(SceneObject& page);
    // Asked once, while the dialog is laid out, so a page neither comes nor goes while it is open.
    bool (*isThere)(GameManager& hub) = IsAlways;
};
// The order here is that of the tabs. The template counts on help, controls and sound being the
// first three when it moves help behind the other two.
constexpr PageKind PAGES[] = {
    {SettingsUIState::Help, "Settings/Help", "icons/help", BuildHelpPage},
    {SettingsUIState::Controls, "Settings/Controls", "icons/keys", BuildControlsPage},
    {SettingsUIState::Audio, "Settings/Sound", "icons/sound", BuildAudioPage},
    {SettingsUIState::Account, "Settings/Account", "icons/account", BuildAccountPage, CanShowAccountOptions},
    {SettingsUIState::Social, "Settings/Social", "icons/friends", BuildSocialPage},
    {SettingsUIState::Feedback, "Settings/Feedback", "icons/letter", BuildFeedbackPage},
    {SettingsUIState::Report, "Settings/Report", "icons/flag", BuildReportPage, IsChatting},
};

}  // namespace

const Template SettingsUI::LOOK{
    "SettingsDialog", [](SceneObject& content) {
        auto& dialog = content.Add<SettingsUI>();
        const RectTransform& screen = dialog.gameManager.uiManager->Layer(ScreenLayer::DIALOGS).Rect();
        // On a screen of 960 by 600 the width is 900, from 960 - 60, and the height 462, from 600
        // - 138. From 1094 by 678 upwards the dialog has its full size.
        const Vector2 size{std::min(SIZE.x, screen.Width() - 60), std::min(SIZE.y, screen.Height() - FRAME_HEIGHT)};
        content.Add<LayoutSize>(size.x, size.y);
        dialog.tabs = &AddTabs(content);
        std::vector<PageKind> kinds(std::begin(PAGES), std::end(PAGES));
        // Help, controls, sound becomes controls, sound, help, and the rest stay where they are.
        // The table itself is constant, which is why a copy is turned.
        if (PlaysByTouch(dialog.gameManager)) std::rotate(kinds.begin(), kinds.begin() + 1, kinds.begin() + 3);
        for (const PageKind& kind : kinds) {
            if (!kind.isThere(dialog.gameManager)) continue;
            kind.build(dialog.tabs->AddPage(Translate(content, kind.name), kind.icon));
            // The state is added only after this line, so the size is still the number of the tab
            // just made. The other way round it would point one past it.
            LetBeHeard(dialog.tabs->TabOf(dialog.pages.size()));
            dialog.pages.push_back(kind.state);
        }
    }};

void SettingsUI::Show(SettingsUIState initialState) {
    auto page = std::ranges::find(pages, initialState);
    const bool isWithheld = page == pages.end() && initialState == SettingsUIState::Account;
    // Help is looked for by its state because it is the third tab, not the first, where the game
    // is played by touch. It has no condition, so it is always found.
    if (isWithheld) page = std::ranges::find(pages, SettingsUIState::Help);
    LayoutGroup::Arrange(dialogFrame->object);  // the tab is looked for where it lies
    // A state without a page, such as Uninitialized, opens nothing, and the tabs stay on the page
    // they began with.
    if (page != pages.end()) tabs->Open(static_cast<std::size_t>(page - pages.begin()));
    gameManager.audioManager->SetOptionInformation();
}

void SettingsUI::OnClose(bool /*isCancel*/) {
    gameManager.inputManager->Bindings().SaveChanges();
    gameManager.audioManager->OnOptionDialogHidden(true);
    // Comes last, so that whatever the calls above may put into the preferences is saved with
    // them.
    gameManager.playerPrefsManager->prefs.Save();
}

void ShowSettingsDialog(GameManager& hub, SettingsUIState initialState) {
    hub.dialogManager->ShowFramed<SettingsUI>(Translate(hub.object, "Generic/Settings")).Show(initialState);
}

}  // namespace zandrel
