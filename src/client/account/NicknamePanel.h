#pragma once

#include <functional>
#include <string>
#include <vector>

#include "client/ui/DialogContent.h"
#include "client/ui/FormField.h"
#include "core/Routine.h"

namespace zandrel {

class Text;

/// Lets the player choose a name that nobody else has, and offers free ones.
class NicknamePanel final : public DialogContent {
public:
    static const Template LOOK;
    static constexpr int FEWEST_LETTERS = 2;
    static constexpr int MOST_LETTERS = 18;

    void OnInputChanged();
    void OnSubmitButtonClicked();
    void OnCreated() override;
    void OnClose(bool isCancel) override;

    // Laid out by the template.

    FormField nicknameInput;
    Text* suggestionTitle = nullptr;
    SceneObject* suggestedNicknameList = nullptr;

private:
    /// Empty for a name that can be asked for.
    std::string FindProblem(const std::string& name) const;
    Routine TimeoutValidation();
    void OnValidateNicknameComplete(const std::string& problem);
    void HandleValidUsername(const std::string& userName);
    void HandleInvalidUsername(const std::string& userName, const std::string& problem);
    void ShowSuggestions(std::vector<std::string> names);

    bool isValidating = false;
    RoutineHandle timeout;
};

/// `closed` comes when the player is done with it, with or without a name, or at once where they are being asked
/// already.
void ShowNicknameDialog(GameManager& hub, std::function<void()> closed = {});

}  // namespace zandrel
