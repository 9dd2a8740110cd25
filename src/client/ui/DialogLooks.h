#pragma once

#include <string_view>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "engine/ui/Style.h"

namespace zandrel {

class BasicButton;
class ColumnLayout;
class Text;
class TextField;

// What the contents of dialogs are built from.

/// Lets everything below `content` stand in a column, as wide as the dialog: `style::QUESTION_WIDTH` or `FORM_WIDTH`.
ColumnLayout& AddDialogColumn(SceneObject& content, float width);
/// A sentence or two.
Text& AddDialogText(SceneObject& content);

struct DialogButton {
    std::string_view label;
    Color color = style::BUTTON;
};
/// Side by side. The gold one stands right and does what most people want.
std::vector<BasicButton*> AddDialogButtons(SceneObject& content, const std::vector<DialogButton>& buttons);

struct DialogChoice {
    std::string_view picture;
    // Ids of texts.
    const char* title = nullptr;
    const char* hint = nullptr;
    Color color = style::BUTTON;
};
/// One of several ways to go on: a large button that says where it leads.
BasicButton& AddDialogChoice(SceneObject& content, const DialogChoice& choice);

/// For a short code that somebody has told, in capitals.
TextField& AddCodeField(SceneObject& content);
/// Above a button that copies something, to be shown with `UIUtility::DisplayAndFadeTooltip`.
SceneObject& AddCopiedSign(SceneObject& button);

}  // namespace zandrel
