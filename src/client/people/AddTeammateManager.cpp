/*
 * Runs a panel in which each state has at most one view, and ChangeTeamPanelUIState shows the view
 * of the current one. Show picks the first state by whether there is a team with a code. Creating
 * a team goes through LOADING to the code or to the error; joining stays in its own view and
 * leaves it only on an error. The code's text is kept up to date by a subscription, apart from the
 * states.
 */
#include "client/people/AddTeammateManager.h"

#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/people/AddTeammateDialogContent.h"
#include "client/people/AllianceManager.h"
#include "client/people/People.h"
#include "client/ui/BasicButton.h"
#include "client/ui/DialogLooks.h"
#include "client/ui/PanelPage.h"
#include "client/ui/ScreenLooks.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Template.h"
#include "engine/text/Utf16.h"
#include "engine/ui/Button.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"

namespace zandrel {

namespace {

using State = AddTeammatePanelUIState;

using AllianceType::TEAM;
constexpr Color WRONG{0.65F, 0, 0, 1};
constexpr Color RIGHT{0, 1, 0, 1};

}  // namespace

void AddTeammateManager::OnCreated() {
    // Changes the text alone and not the state, so the code can be in place before its view is
    // shown. The subscription is held in a field, as it has to last as long as the panel.
    teamChanges = gameManager.people->allianceManager->Listeners(TEAM).AllianceDataUpdated.Subscribe(
        [this](const AllianceDoc* team) { createTeamCode->SetText(team ? team->allianceName : ""); });
}

void AddTeammateManager::Show() {
    UIController::Show();
    const AllianceDoc* team = gameManager.people->allianceManager->GetAllianceDoc(TEAM);
    createTeamCode->SetText(team ? team->allianceName : "");
    // A team whose name is still empty has no code to show and counts as none.
    ChangeTeamPanelUIState(team && !team->allianceName.empty() ? State::SHOW_TEAM_CODE : State::CREATE_OR_JOIN);
}

void AddTeammateManager::Hide() {
    UIController::Hide();
    // No view is entered under HIDDEN, so this switches all of them off.
    ChangeTeamPanelUIState(State::HIDDEN);
}

void AddTeammateManager::ChangeTeamPanelUIState(State state) {
    for (const auto& [shownIn, view] : views)
        view->SetActive(shownIn == state);
    // Each change of state undoes the block that OnJoinTeamButtonClicked has set, and clears an
    // old message unless the join view opens, which gets its prompt.
    joinCreateButton->button.interactable = true;
    ShowMessage(state == State::JOIN_TEAM ? "Enter Team Code:" : "", BLACK);
}

void AddTeammateManager::ShowMessage(const std::string& text, const Color& color) {
    joinMessageText->SetText(text);
    joinMessageText->color = color;
}

void AddTeammateManager::ShowError(const std::string& result) {
    // The text is set first, so that the view does not open with the previous error.
    createJoinTeamErrorText->SetText(result);
    ChangeTeamPanelUIState(State::ERROR);
}

void AddTeammateManager::OnCreateTeamCodeButtonClicked() {
    // Set before the call, so that an answer that came at once would not be covered by the loading
    // view.
    ChangeTeamPanelUIState(State::LOADING);
    gameManager.people->allianceManager->AllianceCreateTeam([this](const DataWrapper& reply) {
        // The answer may come after the panel was hidden, and would then switch on a view that
        // Hide has switched off.
        if (!object.IsActive()) return;
        if (!DrovanBackendService::IsSuccess(reply)) return ShowError(reply.GetString("result").value_or(""));
        ChangeTeamPanelUIState(State::SHOW_TEAM_CODE);
    });
}

void AddTeammateManager::OnJoinWithCodeButtonClicked() {
    ChangeTeamPanelUIState(State::JOIN_TEAM);
}

/// Whoever corrects a code may try it.
void AddTeammateManager::OnJoinTeamCodeValueChanged() {
    joinCreateButton->button.interactable = true;
}

void AddTeammateManager::OnJoinTeamButtonClicked() {
    const std::string code = CleanTeamCode(joinTeamCodeInput->GetText());
    // Blocked before the length is checked, so a wrong code cannot be sent again until the field
    // changes. A pending request is not repeated by a second click either.
    joinCreateButton->button.interactable = false;
    if (ToUtf16(code).size() != AddTeammateDialogContent::CODE_LETTERS) {
        return ShowMessage("Invalid Team Code. Should be 6 characters", WRONG);
    }
    ShowMessage("Please Wait", BLACK);
    gameManager.people->allianceManager->JoinInvitedAlliance("", code, TEAM, [this](const DataWrapper& reply) {
        gameManager.people->allianceManager->LogSocialMetric("team_join_with_code", &reply, TEAM);
        // Comes after the log, so an attempt is recorded even when the panel has been hidden
        // meanwhile.
        if (!object.IsActive()) return;
        if (!DrovanBackendService::IsSuccess(reply)) return ShowError(reply.GetString("result").value_or(""));
        // The state stays JOIN_TEAM, and the button stays blocked until the field or the state
        // changes.
        ShowMessage("SUCCESS!", RIGHT);
    });
}

// --- Look ------------------------------------------------------------------------------------------------------------

namespace {

// The views lie on top of each other, each filling the stage, which works because only one is
// active at a time. Give each state one view: a second would take the first one's place in the
// map, and the first would no longer be switched.
SceneObject& AddView(AddTeammateManager& panel, SceneObject& stage, State shownIn) {
    SceneObject& view = stage.Child("View");
    view.Rect().Stretch();
    view.Add<ColumnLayout>(14).align = LayoutAlign::FILL;
    panel.views[shownIn] = &view;
    return view;
}

void BuildChoice(AddTeammateManager& panel, SceneObject& view) {
    AddDialogChoice(view, {"icons/friends", "Social/CreateTeam", "Social/CreateTeamHint"}).SetClickCallback([&panel] {
        panel.OnCreateTeamCodeButtonClicked();
    });
    AddDialogChoice(view, {"icons/friends", "Generic/Join", "Social/JoinWithCodeTitle"}).SetClickCallback([&panel] {
        panel.OnJoinWithCodeButtonClicked();
    });
}

void BuildJoin(AddTeammateManager& panel, SceneObject& view) {
    panel.joinMessageText = &AddDialogText(view);
    panel.joinTeamCodeInput = &AddCodeField(view);
    // This is what frees the button after a refused code.
    panel.joinTeamCodeInput->Changed.Add([&panel](const std::string&) { panel.OnJoinTeamCodeValueChanged(); });
    panel.joinCreateButton = AddDialogButtons(view, {{"", style::MAIN_BUTTON}})[0];
    panel.joinCreateButton->label.object.Add<LumoLocalizedText>("Generic/Join");
    panel.joinCreateButton->SetClickCallback([&panel] { panel.OnJoinTeamButtonClicked(); });
}

}  // namespace

// The panel is added before its views, as AddView enters each of them in the panel's map. The
// state HIDDEN gets none on purpose of the switch, which then finds nothing to show.
const Template AddTeammateManager::LOOK{
    "AddTeammatePanel", [](SceneObject& object) {
        object.Rect().Stretch();
        auto& panel = object.Add<AddTeammateManager>();
        SceneObject& stage = AddStage(AddPanelPage(object, "Social/AddTeammateTitle").room, {style::FORM_WIDTH, 360});
        BuildChoice(panel, AddView(panel, stage, State::CREATE_OR_JOIN));
        BuildJoin(panel, AddView(panel, stage, State::JOIN_TEAM));
        AddDialogText(AddView(panel, stage, State::LOADING)).object.Add<LumoLocalizedText>("Generic/PleaseWait");
        panel.createTeamCode = &AddDialogText(AddView(panel, stage, State::SHOW_TEAM_CODE));
        panel.createJoinTeamErrorText = &AddDialogText(AddView(panel, stage, State::ERROR));
    }};

}  // namespace zandrel
