/*
 * Keeps the panels of the lobby as a stack of pointers into the list of registered panels, with
 * the last one shown and the others hidden. `PushUI` makes a panel when it is first needed, hides
 * the one on top and shows the new one; `PopUI` goes the other way and uncovers the one below.
 * Buttons of home come in through `Open`, which runs a registered opener or pushes the panel. What
 * can change those buttons raises `HomeNews`.
 */
#include <algorithm>

#include "accounts/FirebaseManager.h"
#include "client/app/GameManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/people/People.h"
#include "client/people/TeamStart.h"
#include "client/rewards/OpenChestModel.h"
#include "client/ui/UIController.h"
#include "client/ui/UIManager.h"
#include "core/LoggerBase.h"
#include "core/Names.h"
#include "engine/scene/Template.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

constexpr std::size_t MOST_PANELS = 6;

}  // namespace

void LobbyUIManager::AddPanel(UIPrefabInfo panel) {
    // `uiStack` holds pointers to these elements. A deque leaves its elements in place when one is
    // added at the end, so panels can still be registered while others are open; a vector could
    // move them.
    uiPrefabInfos.push_back(std::move(panel));
    HomeNews.Raise();
}

UIPrefabInfo* LobbyUIManager::FindPanel(OverlayState overlayState) {
    const auto found = std::ranges::find(uiPrefabInfos, overlayState, &UIPrefabInfo::overlayState);
    return found == uiPrefabInfos.end() ? nullptr : &*found;
}

void LobbyUIManager::InitPanels() {
    for (UIPrefabInfo& panel : uiPrefabInfos) {
        // A panel that was pushed earlier already has its instance. Making it again would lose the
        // first one, and hiding it could blank the panel in use.
        if (!panel.initOnLobbyInit || panel.instance) continue;
        MakePanel(panel);
        if (!panel.uiController) continue;
        panel.uiController->Init();
        panel.uiController->Hide();
    }
}

void LobbyUIManager::MakePanel(UIPrefabInfo& panel) {
    SceneObject& made = gameManager.uiManager->Layer(ScreenLayer::PANELS).Child(panel.panelTemplate);
    panel.instance = &made;
    panel.uiController = made.Find<UIController>();
    // The panel is still usable: it is switched on and off through its instance, and the callers
    // test the controller for null.
    if (!panel.uiController) Log().Warn("{0} does not have a UIController", made.name);
}

void LobbyUIManager::PushUI(OverlayState overlayState, std::shared_ptr<UIModel> model) {
    UIPrefabInfo* panel = FindPanel(overlayState);
    if (!panel) {
        Log().Error("UIPrefabInfo not found for {0}", NameOf(overlayState));
        return;
    }
    if (!uiStack.empty() && uiStack.back() == panel) {
        if (panel->uiController) panel->uiController->SetModel(std::move(model));
        return;
    }
    // Must come before the check of the size. With six panels open, bringing up one of them first
    // leaves five and passes; a seventh panel is refused.
    std::erase(uiStack, panel);  // it comes up from below the others
    if (uiStack.size() >= MOST_PANELS) {
        Log().Error("PushUI ui {0}, reached max stack size", NameOf(overlayState));
        return;
    }
    gameManager.uiManager->KeepPicture();
    if (!panel->instance) MakePanel(*panel);
    if (!uiStack.empty()) HidePanel(*uiStack.back());
    uiStack.push_back(panel);
    // The model is set before `ShowPanel`, so the controller has it when `Show` runs.
    if (panel->uiController) panel->uiController->SetModel(std::move(model));
    // Instances are kept between pushes and would keep their old place among the siblings, so the
    // one being opened is moved to the end each time.
    panel->instance->MakeLastSibling();
    ShowPanel(*panel);
    SetOnlineStatusActivity(overlayState);
}

void LobbyUIManager::AddOpener(OverlayState overlayState, std::function<void()> opener) {
    openers[overlayState] = std::move(opener);
    HomeNews.Raise();
}

void LobbyUIManager::SetOffered(OverlayState overlayState, bool isOffered) {
    // `withheld` lists what is not offered. `erase` and `insert` both tell whether the set really
    // changed, so repeating a call raises nothing.
    const bool changes = isOffered ? withheld.erase(overlayState) > 0 : withheld.insert(overlayState).second;
    if (changes) HomeNews.Raise();
}

/// Who has told their team that they are ready stays at home, and may talk.
void LobbyUIManager::Open(OverlayState overlayState) {
    if (overlayState != OverlayState::CHAT && gameManager.people->teamStart->WarnAboutReadyState()) return;
    // An opener wins over a panel registered for the same state.
    if (const auto opener = openers.find(overlayState); opener != openers.end()) {
        opener->second();
    } else if (HasPanel(overlayState)) {
        PushUI(overlayState);
    }
}

void LobbyUIManager::SetBadge(OverlayState overlayState, const std::string& text) {
    // The first call for a state creates an empty entry, so clearing a badge that was never set
    // raises nothing.
    if (std::exchange(badges[overlayState], text) != text) HomeNews.Raise();
}

std::string LobbyUIManager::GetBadge(OverlayState overlayState) const {
    const auto badge = badges.find(overlayState);
    return badge == badges.end() ? std::string() : badge->second;
}

void LobbyUIManager::OnChestReadyToOpenClicked(MetaID chestType) {
    if (HasPanel(OverlayState::OPEN_CHEST)) {
        PushUI(OverlayState::OPEN_CHEST, std::make_shared<OpenChestModel>(chestType));
    }
}

void LobbyUIManager::PopUI() {
    if (uiStack.empty()) return;
    UIPrefabInfo& closed = *uiStack.back();
    // A controller that returns true has taken the step back itself, and its panel stays on top.
    if (closed.uiController && closed.uiController->StepBack()) return;
    gameManager.uiManager->KeepPicture();
    uiStack.pop_back();
    HidePanel(closed);
    // `closed` refers to the registered entry, not to the stack, so it is still valid after
    // `pop_back`. Clearing both pointers makes the next push build the panel anew.
    if (closed.destroyOnPop) {
        closed.instance->Destroy();
        closed.instance = nullptr;
        closed.uiController = nullptr;
    }
    if (!uiStack.empty()) {
        ShowPanel(*uiStack.back());
        return;
    }
    gameManager.uiManager->ChangeOverlayState(OverlayState::NONE);
    SetOnlineStatusActivity(OverlayState::NONE);
}

void LobbyUIManager::PopAllUI() {
    // A panel whose `StepBack` returns true stays for another round, so each controller has to
    // return false in the end for this loop to finish.
    while (!uiStack.empty())
        PopUI();
}

void LobbyUIManager::ShowPanel(UIPrefabInfo& panel) {
    gameManager.uiManager->ChangeOverlayState(panel.overlayState);
    panel.instance->SetActive(true);
    if (panel.uiController) panel.uiController->Show();
}

void LobbyUIManager::HidePanel(UIPrefabInfo& panel) {
    // Hidden before the object is switched off, and in `ShowPanel` shown after it is switched on,
    // so the controller works on an active object both times.
    if (panel.uiController) panel.uiController->Hide();
    panel.instance->SetActive(false);
}

std::string LobbyUIManager::UIStackContents() const {
    std::string names;
    for (auto panel = uiStack.rbegin(); panel != uiStack.rend(); ++panel)
        names += (names.empty() ? "" : ",") + std::string(NameOf((*panel)->overlayState));
    return names;
}

/// What friends read of it.
void LobbyUIManager::SetOnlineStatusActivity(OverlayState overlayState) {
    const auto activity = overlayState == OverlayState::CHARACTERS  ? StatusActivity::ChoosingCharacter
                          : overlayState == OverlayState::ABILITIES ? StatusActivity::ChoosingAbility
                          : overlayState == OverlayState::NONE      ? StatusActivity::Lobby
                                                                    : StatusActivity::InMenus;
    gameManager.firebaseManager->Channels().SetOnlineStatusActivity(activity);
}

}  // namespace zandrel
