/*
 * Builds the standard parts of the interface, each as a small tree of scene objects with its
 * pictures, texts and the component that runs them. The private helpers make what several parts
 * share, such as an icon at one end, a line with a name or a masked scroll view. A part returns
 * its main component, through which the caller reaches the object and adjusts it further.
 */
#include "engine/ui/Looks.h"

#include <algorithm>

#include "engine/ui/Button.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/ElementMask.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/ProgressBar.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/ToggleGroup.h"

namespace zandrel {
namespace {

constexpr Vector2 CHECK_SIZE{44, 44};
constexpr Vector2 SWITCH_SIZE{92, 52};
constexpr float KNOB_SIZE = 44;
constexpr float SLIDER_HEIGHT = 22;

/// At the left or right end of its parent, as high as that allows.
Image& AddIcon(SceneObject& parent, const char* sprite, Vector2 size, float side) {
    SceneObject& icon = AddRectangle(parent, "Icon", size);
    // Anchor and pivot share the value, so the icon's own edge lies on that of the parent: with 1,
    // right edge on right edge.
    icon.Rect().SetAnchors({side, 0.5F});
    icon.Rect().SetPivot({side, 0.5F});
    return icon.Add<Image>(sprite);
}

/// Or on a picture of the interface that serves as one.
bool StandsOnPanel(const SceneObject& parent) {
    // Starts with `parent` itself and climbs to the root. Pictures with an alpha of zero are
    // passed over, since nothing of them shows behind a text.
    for (const SceneObject* ground = &parent; ground; ground = ground->Parent()) {
        const auto* image = ground->Find<Image>();
        if (image && image->color.a > 0) return true;
    }
    return false;
}

/// Something to switch on, with room for that left and right of its name. Its whole width can be touched.
Toggle& AddLine(SceneObject& parent, std::string_view name, Vector2 room, float height) {
    SceneObject& made = AddRectangle(parent, "Toggle", {style::BUTTON_SIZE.x, height});
    made.Add<Image>().color = CLEAR;
    Text& text = AddLabel(made, name);
    text.style.align = TextAlign::START;
    text.style.smallestSize = text.style.size / 2;
    text.rect.Stretch(room.x, 0, room.y, 0);
    return made.Add<Toggle>();
}

/// Cuts off what reaches out of it.
ScrollView& AddView(SceneObject& parent, const char* name) {
    SceneObject& made = parent.Child(name);
    made.Rect().Stretch(style::GAP, style::GAP, style::GAP, style::GAP);
    made.Add<Image>().color = CLEAR;
    made.Add<ElementMask>();
    SceneObject& content = made.Child("Content");
    content.Rect().SetSizeDelta({0, 0});
    auto& view = made.Add<ScrollView>();
    view.content = &content;
    return view;
}

/// At the right edge of a list: how much of it is seen, and where. Nothing when all of it is.
class ScrollMark final : public Component {
public:
    // Keeps references to the list and to its own picture, so both have to live as long as it
    // does.
    explicit ScrollMark(const ScrollView& marked) : list(marked), image(object.Add<Image>("interface/bar")) {
        image.catchesPointer = false;
        image.color = CLEAR;
        // Anchored at the lower right corner, so `place` counts upwards from the bottom of the
        // list.
        object.Rect().SetAnchors({1, 0});
        object.Rect().SetPivot({1, 0});
    }

    void OnLateFrame() override {
        constexpr float WIDTH = 6;
        constexpr float SHORTEST = 32;
        const float room = list.object.FindRect()->Height();
        const float whole = list.content ? list.content->Rect().Height() : 0;
        // Content up to one unit higher than the list still counts as fitting, so a small rounding
        // difference does not bring up the mark.
        image.color = whole > room + 1 ? style::TEXT.WithAlpha(0.45F) : CLEAR;
        if (whole <= room + 1) return;
        // The mark is to the list as the list is to its content: a list of 300 with 1200 in it
        // gives 75. With 6000 it would be 15, so the shortest length of 32 applies.
        const float length = std::max(room * room / whole, SHORTEST);
        const float place = (room - length) * std::clamp(list.Position().y, 0.0F, 1.0F);
        // The rectangle is set only on a change. The starting values of -1 match no real length,
        // so the first time always gets through.
        if (place == lastPlace && length == lastLength) return;
        lastPlace = place;
        lastLength = length;
        object.Rect().SetSize({WIDTH, length});
        object.Rect().SetAnchoredPosition({0, place});
    }

private:
    const ScrollView& list;
    Image& image;
    float lastPlace = -1;
    float lastLength = -1;
};

Image& AddFill(SceneObject& line, const Color& color) {
    SceneObject& fill = line.Child("Fill");
    fill.Rect().Stretch();
    auto& image = fill.Add<Image>("interface/bar");
    image.color = color;
    return image;
}

}  // namespace

SceneObject& AddRectangle(SceneObject& parent, std::string name, Vector2 size) {
    SceneObject& made = parent.Child(std::move(name));
    made.Rect().SetSize(size);
    return made;
}

SceneObject& AddAt(SceneObject& parent, std::string name, Vector2 corner, Vector2 position, Vector2 size) {
    SceneObject& made = AddRectangle(parent, std::move(name), size);
    made.Rect().SetCorner(corner, position);
    return made;
}

Image& AddImage(SceneObject& parent, std::string name, std::string_view sprite, Vector2 anchor, Vector2 position,
                Vector2 size) {
    SceneObject& made = AddRectangle(parent, std::move(name), size);
    made.Rect().SetPlace(anchor, position);
    return sprite.empty() ? made.Add<Image>() : made.Add<Image>(sprite);
}

Image& AddPanel(SceneObject& parent, Vector2 size) {
    return AddRectangle(parent, "Panel", size).Add<Image>("interface/panel");
}

Text& AddLabel(SceneObject& parent, std::string_view text, float size) {
    Text& label = parent.Child("Label").Add<Text>(text, size);
    label.color = style::TEXT;
    label.style.align = TextAlign::MIDDLE;
    // Decided once, from the pictures above it at this moment, so a panel has to be there before
    // its labels are added.
    if (!StandsOnPanel(parent)) label.outline = style::OUTLINE;
    label.FollowText();
    return label;
}

Text& AddTitle(SceneObject& parent, std::string_view text, float size) {
    Text& title = AddLabel(parent, text, size);
    title.display = true;
    title.outline = 0;
    title.FollowText();
    return title;
}

Button& AddButton(SceneObject& parent, std::string_view label, const Color& color) {
    SceneObject& made = AddRectangle(parent, "Button", style::BUTTON_SIZE);
    made.Add<Image>("interface/button").color = color;
    SceneObject& light = made.Child("Light");
    light.Rect().Stretch();
    // Lies over the whole button, and so has to leave the pointer to it.
    light.Add<Image>("interface/button-light").catchesPointer = false;
    Text& text = AddTitle(made, label, style::BUTTON_TEXT_SIZE);
    text.style.smallestSize = text.style.size / 2;
    text.rect.Stretch(16, 9, 16, 4);
    return made.Add<Button>();
}

Toggle& AddToggle(SceneObject& parent, std::string_view label) {
    Toggle& toggle = AddLine(parent, label, {0, SWITCH_SIZE.x + style::GAP}, SWITCH_SIZE.y);
    Image& off = AddIcon(toggle.object, "interface/switch-off", SWITCH_SIZE, 1);
    SceneObject& on = off.object.Child("On");
    on.Rect().Stretch();
    // One picture serves as graphic and as mark. It is stretched over the off picture, so that it
    // covers the whole of that one while it shows.
    toggle.graphic = toggle.mark = &on.Add<Image>("interface/switch-on");
    return toggle;
}

Toggle& AddChoice(SceneObject& parent, std::string_view label, ToggleGroup& group) {
    Toggle& toggle = AddLine(parent, label, {CHECK_SIZE.x + style::GAP, 0}, CHECK_SIZE.y);
    Image& box = AddIcon(toggle.object, "interface/field", CHECK_SIZE, 0);
    SceneObject& mark = box.object.Child("Mark");
    mark.Rect().Stretch(8, 8, 8, 8);
    toggle.graphic = &box;
    toggle.mark = &mark.Add<Image>("interface/check");
    toggle.mark->color = style::MARK;
    toggle.SetGroup(&group);
    return toggle;
}

Slider& AddSlider(SceneObject& parent) {
    SceneObject& made = AddRectangle(parent, "Slider", {style::BUTTON_SIZE.x, KNOB_SIZE});
    made.Add<Image>().color = CLEAR;
    SceneObject& line = made.Child("Line");
    line.Rect().Stretch(KNOB_SIZE / 2, (KNOB_SIZE - SLIDER_HEIGHT) / 2, KNOB_SIZE / 2, (KNOB_SIZE - SLIDER_HEIGHT) / 2);
    line.Add<Image>("interface/track");
    SceneObject& fill = AddFill(line, style::FILL).object;
    SceneObject& handle = AddRectangle(line, "Handle", {KNOB_SIZE, KNOB_SIZE});
    handle.Rect().SetAnchors({0, 0}, {0, 1});
    // The handle now stretches with the line in height, so its height is a difference: 22 on top
    // of the line's 22 gives the full 44. Its width does not stretch and is simply 44.
    handle.Rect().SetSizeDelta({KNOB_SIZE, KNOB_SIZE - SLIDER_HEIGHT});
    auto& slider = made.Add<Slider>();
    slider.graphic = &handle.Add<Image>("interface/knob");
    slider.fill = &fill;
    slider.handle = &handle;
    slider.SetRange(0, 1);
    return slider;
}

ProgressBar& AddProgressBar(SceneObject& parent, Vector2 size, const Color& color) {
    SceneObject& made = AddRectangle(parent, "Progress", size);
    made.Add<Image>("interface/track");
    // C++ leaves open in which order arguments are evaluated, so the gain is made in a statement
    // of its own. That way it surely comes before the other fill among the children.
    Image& gain = AddFill(made, Mix(color, WHITE, 0.6F));
    return made.Add<ProgressBar>(AddFill(made, color), gain);
}

TextField& AddTextField(SceneObject& parent, std::string_view placeholder) {
    SceneObject& made = AddRectangle(parent, "Field", style::FIELD_SIZE);
    made.Add<Image>("interface/field");
    auto& field = made.Add<TextField>(placeholder);
    SceneObject& ring = made.Child("Ring");
    // Negative insets let the ring stand out 4 units beyond the field on every side.
    ring.Rect().Stretch(-4, -4, -4, -4);
    auto& image = ring.Add<Image>("interface/ring");
    image.color = style::CHOSEN;
    image.hasMiddle = false;
    image.catchesPointer = false;
    field.ring = &image;
    return field;
}

Dropdown& AddDropdown(SceneObject& parent, std::vector<std::string> options) {
    SceneObject& made = AddRectangle(parent, "Dropdown", style::FIELD_SIZE);
    made.Add<Image>("interface/field");
    AddIcon(made, "interface/arrow", {style::FIELD_SIZE.y, style::FIELD_SIZE.y}, 1);
    Text& caption = AddLabel(made, "");
    caption.style.align = TextAlign::START;
    caption.style.shortens = true;
    // The right inset equals the width of the arrow, which is as wide as the field is high, so a
    // long caption ends before it.
    caption.rect.Stretch(style::GAP, 4, style::FIELD_SIZE.y, 4);
    auto& dropdown = made.Add<Dropdown>();
    // Set before the options, so that the dropdown has its caption when they arrive.
    dropdown.caption = &caption;
    dropdown.SetOptions(std::move(options));
    return dropdown;
}

RowLayout& AddRow(SceneObject& parent) {
    SceneObject& made = parent.Child("Row");
    made.Rect().Stretch();
    return made.Add<RowLayout>(style::GAP);
}

ColumnLayout& AddColumn(SceneObject& parent) {
    SceneObject& made = parent.Child("Column");
    made.Rect().Stretch();
    auto& column = made.Add<ColumnLayout>(style::GAP);
    column.padding = LayoutGroup::Padding::All(style::MARGIN);
    return column;
}

ScrollView& AddList(SceneObject& parent) {
    ScrollView& view = AddView(parent, "List");
    view.content->Rect().SetAnchors({0, 1}, {1, 1});
    // With the pivot at the top edge the content grows downwards, and its first entry stays where
    // it is when others are added below.
    view.content->Rect().SetPivot({0.5F, 1});
    auto& column = view.content->Add<ColumnLayout>(style::GAP);
    column.align = LayoutAlign::FILL;
    // Gives the content the height of its entries, which is what there is to scroll. It takes
    // effect because the view above has no layout group.
    column.fitsHeight = true;
    // Stands beside the content and not in it, so that the column does not arrange the mark and
    // scrolling does not carry it away.
    view.object.Child("ScrollMark").Add<ScrollMark>(view);
    return view;
}

ScrollView& AddRoad(SceneObject& parent) {
    ScrollView& view = AddView(parent, "Road");
    // The list turned on its side: the content starts at the left edge, takes the full height and
    // grows to the right. It gets no `ScrollMark`, which measures heights only.
    view.content->Rect().SetAnchors({0, 0}, {0, 1});
    view.content->Rect().SetPivot({0, 0.5F});
    view.horizontal = true;
    view.vertical = false;
    auto& row = view.content->Add<RowLayout>(style::GAP);
    row.align = LayoutAlign::FILL;
    row.fitsWidth = true;
    return view;
}

Tabs& AddTabs(SceneObject& parent, Tabs::Side side) {
    SceneObject& made = parent.Child("Tabs");
    made.Rect().Stretch();
    return made.Add<Tabs>(side);
}

}  // namespace zandrel
