/*
 * Fills one dialog layout of a text, two fields and three buttons to suit each question. The
 * template builds all of these once and binds them to the dialog. Show or ShowButtonsOnly then
 * hides what has no label and keeps the submit callback. A press sets its flag and normally closes
 * the dialog, and OnClose hands the dialog to that callback, which reads the flags and the fields.
 */
#include "client/ui/DialogUI.h"

#include <algorithm>
#include <utility>

#include "client/ui/BasicButton.h"
#include "client/ui/DialogLooks.h"
#include "client/ui/FormField.h"
#include "engine/scene/Template.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"

namespace zandrel {

const Template DialogUI::LOOK{"DialogUI", [](SceneObject& content) {
                                  AddDialogColumn(content, style::FORM_WIDTH);
                                  auto& dialog = content.Add<DialogUI>();
                                  dialog.body = &AddDialogText(content);
                                  for (TextField*& field : dialog.fields) {
                                      field = &AddTextField(content, "");
                                      // Enter in either field counts as the second button, even
                                      // while the first field has the keyboard.
                                      field->Submitted.Add([&dialog](const std::string&) { dialog.HandleButton2(); });
                                  }
                                  const auto buttons = AddDialogButtons(content, {{""}, {""}, {""}});
                                  buttons[0]->SetClickCallback([&dialog] { dialog.HandleButton1(); });
                                  buttons[1]->SetClickCallback([&dialog] { dialog.HandleButton2(); });
                                  buttons[2]->SetClickCallback([&dialog] { dialog.HandleButton3(); });
                                  std::copy(buttons.begin(), buttons.end(), dialog.buttons.begin());
                              }};

void DialogUI::Show(const Label& content, const std::array<Label, 2>& buttonLabels,
                    const std::array<Label, 2>& fieldTexts, Submit submit) {
    // This must come first: it hides both fields and the third button, and the loop below brings
    // back just the fields that are wanted.
    ShowButtonsOnly(content, {buttonLabels[0], buttonLabels[1], std::nullopt}, std::move(submit));
    for (std::size_t index = 0; index < fields.size(); ++index) {
        const Label& text = fieldTexts[index];
        // An empty text hides its field just as none does.
        fields[index]->object.SetActive(text && !text->empty());
        if (text) fields[index]->GetPlaceholder().SetText(*text);
    }
    // With texts {none, "Name"} the first field stays hidden, so the second one gets the keyboard.
    // With no field shown, the focus is left alone.
    const auto first = std::ranges::find_if(fields, [](const TextField* field) { return field->object.IsActive(); });
    if (first != fields.end()) GiveKeyboardTo(**first);
}

void DialogUI::ShowButtonsOnly(const Label& content, const std::array<Label, 3>& buttonLabels, Submit submit) {
    onSubmit = std::move(submit);
    body->object.SetActive(content.has_value());
    if (content) body->SetMarkedText(*content);
    for (TextField* field : fields)
        field->object.SetActive(false);
    BasicButton* last = nullptr;
    for (std::size_t index = 0; index < buttons.size(); ++index) {
        const Label& label = buttonLabels[index];
        buttons[index]->object.SetActive(label.has_value());
        if (!label) continue;
        buttons[index]->SetText(*label);
        // The last button with a label gets the main colour: for {"Yes", "No", none} that is "No".
        last = buttons[index];
    }
    if (last) last->SetColor(style::MAIN_BUTTON);
}

void DialogUI::Press(bool& pressed) {
    // The flag has to be set before Close, because the submit callback reads it to learn which
    // button was chosen.
    pressed = true;
    if (!manualClose) Close();
}

void DialogUI::OnClose(bool isCancel) {
    if (!isCancel && onSubmit) onSubmit(*this);
}

}  // namespace zandrel
