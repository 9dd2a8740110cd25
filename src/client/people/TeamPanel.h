#pragma once

#include <string>

#include "client/ui/UIController.h"
#include "engine/draw/Color.h"

namespace zandrel {

class BasicButton;
class Text;
class TextField;
struct TeamResponseEvent;

/// Over a match: players who know the same name and password are a team until they leave it again.
class TeamPanel final : public UIController {
public:
    static const Template LOOK;
    static constexpr Color redColor{0.65F, 0, 0, 1};
    static constexpr int MOST_LETTERS = 13;

    void OnCreated() override;
    void Show() override;
    void Hide() override;

    void OnTeamNameChanged();
    void OnTeamPasswordChanged();
    void OnJoinCreateTeamButtonClicked();
    void OnLeaveTeamButtonClicked();
    void OnCloseButtonClicked();
    void OnTeamResponseEventReceived(const TeamResponseEvent& event);
    bool DoInputFieldsHaveFocus() const;

    /// What the player wrote for the team that they are in. Nobody else tells the password.
    std::string currentTeamName;
    std::string currentTeamPassword;
    bool isTeamPanelActive = false;

    // Laid out by the template.

    SceneObject* joinCreateTeamPanel = nullptr;
    TextField* teamNameInput = nullptr;
    TextField* teamPasswordInput = nullptr;
    Text* joinCreateMessageText = nullptr;
    BasicButton* joinCreateButton = nullptr;

    SceneObject* leaveTeamPanel = nullptr;
    Text* teamNameText = nullptr;
    Text* teamPasswordText = nullptr;
    Text* leaveMessageText = nullptr;
    BasicButton* leaveButton = nullptr;

private:
    void CleanInput(TextField& field);
    static void ShowMessage(Text& line, const char* message, const Color& color = BLACK);
    std::string OwnTeamName() const;
    bool IsDead() const;
};

}  // namespace zandrel
