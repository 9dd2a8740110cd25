#pragma once

#include <array>
#include <functional>
#include <optional>
#include <string>

#include "client/ui/DialogContent.h"

namespace zandrel {

class BasicButton;
class Text;
class TextField;

/// Asks for up to two texts, or offers up to three answers. What is none is not shown.
class DialogUI final : public DialogContent {
public:
    using Label = std::optional<std::string>;
    /// What the player has chosen and written can be read from the dialog.
    using Submit = std::function<void(DialogUI&)>;

    static const Template LOOK;

    /// The texts of the fields say what belongs there. The first of them has the keyboard, and Enter presses the second
    /// button.
    void Show(const Label& content, const std::array<Label, 2>& buttonLabels, const std::array<Label, 2>& fieldTexts,
              Submit submit);
    void ShowButtonsOnly(const Label& content, const std::array<Label, 3>& buttonLabels, Submit submit);
    void OnClose(bool isCancel) override;

    bool button1Pressed = false;
    bool button2Pressed = false;
    bool button3Pressed = false;
    /// The buttons leave it open.
    bool manualClose = false;

    // Laid out by the template.

    Text* body = nullptr;
    std::array<TextField*, 2> fields{};
    std::array<BasicButton*, 3> buttons{};

    // What the template's buttons do.

    void HandleButton1() { Press(button1Pressed); }
    void HandleButton2() { Press(button2Pressed); }
    void HandleButton3() { Press(button3Pressed); }

private:
    void Press(bool& pressed);

    Submit onSubmit;
};

}  // namespace zandrel
