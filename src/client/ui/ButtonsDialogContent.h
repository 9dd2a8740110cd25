#pragma once

#include <functional>
#include <string>
#include <vector>

#include "client/ui/DialogContent.h"

namespace zandrel {

class BasicButton;
class Text;

/// Says something and offers one answer or two.
class ButtonsDialogContent : public DialogContent {
public:
    struct ButtonData {
        std::string text;
        std::function<void()> callback;  // may be none
    };

    static const Template ONE_BUTTON;
    static const Template TWO_BUTTONS;

    /// Throws when there are more of them than buttons.
    void Initialize(const std::string& text, std::vector<ButtonData> buttonDatas, std::function<void()> onCancel = {});
    void OnClose(bool isCancel) override;

    Text* body = nullptr;
    std::vector<BasicButton*> buttons;

protected:
    void SetButtons(std::vector<ButtonData> buttonDatas, std::function<void()> onCancel);

private:
    std::function<void()> cancelCallback;
};

}  // namespace zandrel
