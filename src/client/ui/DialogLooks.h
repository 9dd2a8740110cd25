#pragma once

#include <string_view>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "engine/ui/Style.h"

namespace zandrel {

class BasicButton;
class ColumnLayout;
class Text;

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

}  // namespace zandrel
