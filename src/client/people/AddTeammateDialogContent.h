#pragma once

#include <array>

#include "client/ui/DialogContent.h"
#include "core/Signal.h"

namespace zandrel {

class BasicButton;
class FigureImage;
class Text;
class TextField;
struct AllianceDoc;

/// How friends get together: one makes a team, the others come by its code.
class AddTeammateDialogContent final : public DialogContent {
public:
    static const Template LOOK;
    static constexpr int CODE_LETTERS = 6;

    void OnCreated() override;
    void SetDialogFrame(DialogFrame& frame) override;

    void OnCreateTeamCodeButtonClicked();
    void OnJoinTeamButtonClicked();
    void OnCopyButtonPressed();
    /// For who is alone in a team, and has got the code of another one.
    void OnOtherCodeButtonClicked();

    // Laid out by the template.

    SceneObject* addTeammateOptionsPanel = nullptr;
    SceneObject* createTeamChoice = nullptr;
    SceneObject* orText = nullptr;
    TextField* joinTeamCodeInput = nullptr;
    Text* joinMessageText = nullptr;

    SceneObject* createTeamCodePanel = nullptr;
    std::array<Text*, CODE_LETTERS> codeLetters{};
    std::array<FigureImage*, 3> team{};
    SceneObject* copiedIcon = nullptr;
    SceneObject* otherCodeButton = nullptr;

private:
    const AllianceDoc* GetTeam() const;
    void ShowTeamOrChoice();
    void ShowTeam();
    void ShowMessage(const std::string& text, bool isWrong);

    std::string teamToLeave;  // its id
    std::vector<Subscription> subscriptions;
};

/// As it was meant: in capitals, and without any blanks, whatever the script.
std::string CleanTeamCode(const std::string& typed);

/// Not while the player is ready for a match, or may not play with others.
void ShowAddTeammateDialog(GameManager& hub);

}  // namespace zandrel
