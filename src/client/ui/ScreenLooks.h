#pragma once

#include <string>
#include <string_view>

#include "engine/scene/SceneObject.h"
#include "engine/ui/Style.h"

namespace zandrel {

class BasicButton;
class Button;
class Text;

// What the screens around a match are built from, each made as the last child of `parent`. A text is given by its id.

/// A picture of a place, which always fills the whole screen. What stands in that place is laid out below it in units
/// of the picture, of which 1280 × 720 are seen on a usual screen.
SceneObject& AddBackdrop(SceneObject& parent, std::string_view picture);
/// The middle of the screen for things that belong together: it keeps its size while there is room, and is smaller on
/// small screens.
SceneObject& AddStage(SceneObject& parent, Vector2 size);
/// Darkens the whole screen behind its parent's other parts, and keeps touches from it.
void AddShade(SceneObject& parent, float darkness);

/// The title of a moment.
SceneObject& AddRibbon(SceneObject& parent, const std::string& text, float width,
                       std::string_view picture = "interface/ribbon");
/// A picture and a number in a place of their own, as one of several in a row.
Text& AddFigure(SceneObject& row, std::string_view picture, Vector2 size);
/// Takes its share of a row.
BasicButton& AddWideButton(SceneObject& row, const std::string& text, float share, const Color& color = style::BUTTON);
/// On a button that leads to the one before, or to the next one.
void AddArrow(BasicButton& button, bool pointsLeft);
/// Small and dark, with a picture, as they lie over a match.
Button& AddIconButton(SceneObject& parent, std::string_view picture);

}  // namespace zandrel
