#pragma once

#include <string_view>

#include "engine/scene/SceneObject.h"
#include "engine/ui/Style.h"

namespace zandrel {

class BasicButton;
class ScrollView;
class Text;

// What the rows of friends and alliances are built from.

inline constexpr float SOCIAL_BUTTON = 54;
/// For a button that few people need.
inline constexpr Color FAINT_BUTTON = Hsv(style::TEAL, 0.8, 0.45);

/// Lets everything on `row` stand side by side in a well of this height.
void AddSocialRow(SceneObject& row, float height);

struct NameAndLine {
    Text& name;
    Text& line;  // smaller, below it
};
/// Takes what room is left in the row.
NameAndLine AddNameAndLine(SceneObject& row);

/// A number with the picture of what it counts; hide its parent where it is not known.
Text& AddCount(SceneObject& row, std::string_view picture, float width = 104);
Text& AddMedals(SceneObject& row);

/// Of this width, and as high as the other buttons of the row.
SceneObject& AddPlace(SceneObject& row, const char* name, float width);
/// Fills its place.
BasicButton& AddRowButton(SceneObject& place);
BasicButton& AddCrossButton(SceneObject& place);

/// Whoever has gone back in a list of messages is left there when new ones come.
bool IsAtEnd(const ScrollView& messages);

}  // namespace zandrel
