/*
 * Builds dialogs of a text and one or two buttons, and ties the answers to them. A template first
 * makes the body and the buttons with empty captions; Initialize then fills them, so it needs
 * content on which these are set. An answer runs its callback and closes, while a cancel reaches
 * onCancel through OnClose.
 */
#include "client/ui/ButtonsDialogContent.h"

#include <stdexcept>
#include <utility>

#include "client/ui/BasicButton.h"
#include "client/ui/DialogLooks.h"
#include "engine/scene/Template.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

void Build(SceneObject& content, const std::vector<DialogButton>& buttons) {
    AddDialogColumn(content, style::QUESTION_WIDTH);
    auto& dialog = content.Add<ButtonsDialogContent>();
    dialog.body = &AddDialogText(content);
    dialog.buttons = AddDialogButtons(content, buttons);
}

}  // namespace

const Template ButtonsDialogContent::ONE_BUTTON{"OneButtonDialog", [](SceneObject& content) {
                                                    Build(content, {{"", style::MAIN_BUTTON}});
                                                }};

const Template ButtonsDialogContent::TWO_BUTTONS{"TwoButtonDialog", [](SceneObject& content) {
                                                     // The order counts: the first ButtonData goes to the
                                                     // plain button, the second to the main one.
                                                     Build(content, {{""}, {"", style::MAIN_BUTTON}});
                                                 }};

void ButtonsDialogContent::Initialize(const std::string& text, std::vector<ButtonData> buttonDatas,
                                      std::function<void()> onCancel) {
    body->SetMarkedText(text);
    SetButtons(std::move(buttonDatas), std::move(onCancel));
}

void ButtonsDialogContent::SetButtons(std::vector<ButtonData> buttonDatas, std::function<void()> onCancel) {
    cancelCallback = std::move(onCancel);
    // Fewer are allowed; the buttons left over keep what they had.
    if (buttonDatas.size() > buttons.size()) throw std::invalid_argument("buttonDatas has too many buttons.");
    for (std::size_t index = 0; index < buttonDatas.size(); ++index) {
        buttons[index]->SetText(buttonDatas[index].text);
        buttons[index]->SetClickCallback([this, callback = std::move(buttonDatas[index].callback)] {
            // Runs before the dialog closes, and must leave this object alive for the Close that
            // follows.
            if (callback) callback();
            Close();
        });
    }
}

void ButtonsDialogContent::OnClose(bool isCancel) {
    if (isCancel && cancelCallback) cancelCallback();
}

}  // namespace zandrel
