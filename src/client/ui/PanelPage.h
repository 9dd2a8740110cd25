#pragma once

#include <string>

#include "engine/scene/SceneObject.h"

namespace zandrel {

class Text;

/// What all panels that fill the screen share: their ground, and a bar with the way back and the title.
struct PanelPage {
    /// It follows a `LumoLocalizedText` on its object, and reaches to the corner, unless told otherwise.
    Text& title;
    /// The right part of the bar, where what the player owns stands: a row that begins at its end.
    SceneObject& corner;
    /// All below the bar.
    SceneObject& room;
};

/// `title` is the id of a text.
PanelPage AddPanelPage(SceneObject& panel, const std::string& title);

}  // namespace zandrel
