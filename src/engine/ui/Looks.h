#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "engine/ui/Style.h"
#include "engine/ui/Tabs.h"

namespace zandrel {

class Button;
class ColumnLayout;
class Dropdown;
class Image;
class ProgressBar;
class RowLayout;
class ScrollView;
class Slider;
class Text;
class TextField;
class Toggle;
class ToggleGroup;

// Parts of an interface that all look alike, each made as the last child of `parent`:
//
//     ColumnLayout& menu = AddColumn(AddPanel(canvas.object, {400, 500}).object);
//     AddTitle(menu.object, "Players");
//     AddButton(menu.object, "Play").Clicked.Add([this] { Play(); });

/// An empty rectangle of that size in the middle of its parent.
SceneObject& AddRectangle(SceneObject& parent, std::string name, Vector2 size);
/// The same in a corner or at an edge of its parent, such as {1, 0} or {0.5F, 1}, so far from it.
SceneObject& AddAt(SceneObject& parent, std::string name, Vector2 corner, Vector2 position, Vector2 size);

/// A picture, or without one a plain rectangle, with its middle so far from a point of its parent: {0, 0.5F} is the
/// middle of the left edge.
Image& AddImage(SceneObject& parent, std::string name, std::string_view sprite, Vector2 anchor, Vector2 position,
                Vector2 size);

Image& AddPanel(SceneObject& parent, Vector2 size);
/// With an outline where it does not stand on a panel.
Text& AddLabel(SceneObject& parent, std::string_view text, float size = style::TEXT_SIZE);
/// In display letters, which are not for what players wrote.
Text& AddTitle(SceneObject& parent, std::string_view text, float size = style::TITLE_SIZE);
Button& AddButton(SceneObject& parent, std::string_view label, const Color& color = style::BUTTON);
/// A switch at the right end of its line.
Toggle& AddToggle(SceneObject& parent, std::string_view label);
/// One of several, of which one is on.
Toggle& AddChoice(SceneObject& parent, std::string_view label, ToggleGroup& group);
Slider& AddSlider(SceneObject& parent);
ProgressBar& AddProgressBar(SceneObject& parent, Vector2 size, const Color& color = style::FILL);
TextField& AddTextField(SceneObject& parent, std::string_view placeholder);
Dropdown& AddDropdown(SceneObject& parent, std::vector<std::string> options);

// These fill their parent.

RowLayout& AddRow(SceneObject& parent);
ColumnLayout& AddColumn(SceneObject& parent);
/// Whatever is added to its `content` stands in a column, which the player scrolls.
ScrollView& AddList(SceneObject& parent);
/// The same in a row, scrolled sideways.
ScrollView& AddRoad(SceneObject& parent);
Tabs& AddTabs(SceneObject& parent, Tabs::Side side = Tabs::Side::LEFT);

}  // namespace zandrel
