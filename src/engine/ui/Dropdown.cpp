/*
 * Keeps the place of a chosen text and builds a list of buttons to change it. Open puts a curtain
 * with its own canvas on the outermost canvas, and on it a panel with one button for each option.
 * A click on a button or beside the panel, Cancel or disabling removes it all through Close. While
 * there are options, value stays below their number.
 */
#include "engine/ui/Dropdown.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Interface.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"

namespace zandrel {
namespace {

constexpr std::size_t MOST_SHOWN = 6;

/// The object of the canvas above all others.
SceneObject& RootOf(Canvas& canvas) {
    // Climbs from canvas to canvas, so that masks and groups between the outermost canvas and the
    // dropdown do not affect the list.
    Canvas* above = canvas.object.Parent() ? CanvasOf(*canvas.object.Parent()) : nullptr;
    return above ? RootOf(*above) : canvas.object;
}

/// Catches every touch beside the list.
struct Curtain final : Component, PointerListener {
    void OnPointerClick(PointerEvent& event) override {
        event.Take();
        if (owner) owner->Close();
    }
    Ref<Dropdown> owner;
};

}  // namespace

void Dropdown::SetOptions(std::vector<std::string> texts) {
    // An open list has buttons for the old texts and places, so it goes first.
    Close();
    options = std::move(texts);
    value = options.empty() ? 0 : std::min(value, options.size() - 1);
    Show();
}

void Dropdown::Set(std::size_t option, bool tells) {
    // Limited before it is compared: with 4 options, 9 means 3, and if 3 is chosen already nothing
    // is raised.
    option = options.empty() ? 0 : std::min(option, options.size() - 1);
    if (value == option) return;
    value = option;
    Show();
    if (tells) Changed.Raise(value);
}

void Dropdown::Show() {
    if (caption) caption->SetText(options.empty() ? "" : options[value]);
}

void Dropdown::Open() {
    Canvas* canvas = CanvasOf(object);
    if (!IsUsable() || IsOpen() || !canvas || options.empty()) return;
    // Must be read before the focus moves to a button below. It is also true for a click while the
    // dropdown had the focus.
    openedByKey = HasFocus();
    SceneObject& curtain = RootOf(*canvas).Child("Curtain");
    list = &curtain;
    curtain.Rect().Stretch();
    interface.PutInFront(curtain.Add<Canvas>());
    curtain.Add<Image>().color = CLEAR;
    curtain.Add<Curtain>().owner = this;

    SceneObject& panel = AddPanel(curtain, {}).object;
    PlaceList(panel);
    ScrollView& view = AddList(panel);
    std::vector<Button*> buttons;
    for (std::size_t option = 0; option < options.size(); ++option) {
        Button& button =
            AddButton(*view.content, options[option], option == value ? style::MAIN_BUTTON : style::BUTTON);
        button.Clicked.Add([this, option] {
            Close();
            SetValue(option);
        });
        buttons.push_back(&button);
    }
    // Reveal needs the buttons in their places now, before the next LayOut.
    LayoutGroup::Arrange(panel);
    view.Reveal(buttons[value]->object);
    interface.SetFocus(buttons[value]);
}

// Below the dropdown, or above it when there is more room.
void Dropdown::PlaceList(SceneObject& panel) const {
    const RectTransform& around = *panel.Parent()->FindRect();
    const auto corners = rect.WorldCorners();
    const Vector2 low = panel.Parent()->transform.ToLocal(corners[0]);
    const Vector2 high = panel.Parent()->transform.ToLocal(corners[2]);
    const auto rows = static_cast<float>(std::min(options.size(), MOST_SHOWN));
    // With 10 options, 6 rows count: the panel wants the height of 6 buttons and 7 gaps.
    const float wanted = rows * (style::BUTTON_SIZE.y + style::GAP) + style::GAP;
    const float below = low.y - around.Area().y;
    const float above = around.Area().Max().y - high.y;
    // If 300 is wanted, with 120 below and 200 above, it goes above and is cut to 200.
    const bool isBelow = below >= wanted || below >= above;
    const float height = std::min(wanted, isBelow ? below : above);
    panel.Rect().SetPivot({0.5F, isBelow ? 1.0F : 0.0F});
    panel.Rect().SetSize({high.x - low.x, height});
    panel.transform.SetLocalPosition({(low.x + high.x) / 2, isBelow ? low.y : high.y});
}

void Dropdown::Close() {
    if (!list) return;
    list->Destroy();
    if (openedByKey && IsUsable()) interface.SetFocus(this);
}

void Dropdown::OnPointerClick(PointerEvent& event) {
    event.Take();
    if (event.button == MouseButton::LEFT) Press();
}

void Dropdown::OnFrame() {
    if (IsOpen() && scene.input.WentDown("Cancel")) Close();
}

void Dropdown::OnDisabled() {
    Control::OnDisabled();
    // The list hangs below the outermost canvas, not below this object, so it must be closed from
    // here.
    Close();
}

}  // namespace zandrel
