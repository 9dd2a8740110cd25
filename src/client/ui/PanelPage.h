#pragma once

#include <string>

#include "engine/scene/SceneObject.h"
#include "engine/ui/Style.h"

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
PanelPage AddPanelPage(SceneObject& panel, const std::string& title, const char* ground = "patterns/backdrop",
                       const Color& barColor = style::BAR);
/// At the end of the corner, after all else has been put there.
void AddWayToSettings(const PanelPage& page);
/// Of two buttons side by side in the corner, so that a finger finds each.
inline constexpr float ICON_BUTTON_WIDTH = 54;
/// How far what lies along an edge of the screen goes on behind its camera and its round corners.
inline constexpr float BEYOND_SAFE_AREA = 400;
/// A pattern that goes on for as far as its object reaches.
void AddPattern(SceneObject& place, const char* picture);

}  // namespace zandrel
