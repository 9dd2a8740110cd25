#pragma once

#include <map>
#include <string>

#include "client/ui/UIController.h"
#include "core/Signal.h"
#include "engine/draw/Color.h"

namespace zandrel {

class BasicButton;
class Text;
class TextField;

enum class AddTeammatePanelUIState { HIDDEN, LOADING, ERROR, CREATE_OR_JOIN, JOIN_TEAM, SHOW_TEAM_CODE };

/// A team by its code, as a panel that fills the screen. Home opens `AddTeammateDialogContent`, and no button leads
/// here.
class AddTeammateManager final : public UIController {
public:
    static const Template LOOK;

    void OnCreated() override;
    void Show() override;
    void Hide() override;

    void OnCreateTeamCodeButtonClicked();
    void OnJoinWithCodeButtonClicked();
    void OnJoinTeamButtonClicked();
    void OnJoinTeamCodeValueChanged();

    // Laid out by the template.

    std::map<AddTeammatePanelUIState, SceneObject*> views;
    Text* createTeamCode = nullptr;
    Text* createJoinTeamErrorText = nullptr;
    TextField* joinTeamCodeInput = nullptr;
    Text* joinMessageText = nullptr;
    BasicButton* joinCreateButton = nullptr;

private:
    void ChangeTeamPanelUIState(AddTeammatePanelUIState state);
    void ShowMessage(const std::string& text, const Color& color);
    void ShowError(const std::string& result);

    Subscription teamChanges;
};

}  // namespace zandrel
