/*
 * Builds a strip of toggles and a room in which all pages lie over one another, and keeps only the
 * opened page active. AddPage ties a toggle to its page by index, so a toggle that goes on leads
 * to Show. Open reaches Show from code, without the toggle's own signal.
 */
#include "engine/ui/Tabs.h"

#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/ToggleGroup.h"

namespace zandrel {
namespace {

constexpr float LEFT_WIDTH = 214;
constexpr float TAB_HEIGHT = 60;
constexpr float ICON_SIZE = 36;
constexpr float GAP = 8;

/// Where the tabs stand. A column that is too long for its room scrolls.
SceneObject& AddStrip(SceneObject& parent, Tabs::Side side) {
    if (side == Tabs::Side::LEFT) {
        ScrollView& list = AddList(parent);
        RectTransform& place = list.object.Rect();
        // The anchors span the parent's height at its left edge, so the size delta adds nothing to
        // the height and gives the whole width.
        place.SetAnchors({0, 0}, {0, 1});
        place.SetPivot({0, 0.5F});
        place.SetSizeDelta({LEFT_WIDTH, 0});
        place.SetAnchoredPosition({0, 0});
        list.content->Get<ColumnLayout>().spacing = GAP;
        return *list.content;
    }
    SceneObject& strip = parent.Child("Tabs");
    strip.Rect().SetAnchors({0, 1}, {1, 1});
    strip.Rect().SetPivot({0.5F, 1});
    strip.Rect().SetSizeDelta({0, TAB_HEIGHT});
    strip.Add<RowLayout>(GAP).align = LayoutAlign::FILL;
    return strip;
}

}  // namespace

Tabs::Tabs(Side tabSide)
    : side(tabSide), strip(AddStrip(object, tabSide)), room(object.Child("Pages")), group(strip.Add<ToggleGroup>()) {
    room.Rect().Stretch();
    if (side == Side::LEFT) {
        room.Rect().SetOffsetMin({LEFT_WIDTH, 0});
    } else {
        // Pages begin below the strip and a gap, 60 + 8 = 68 units from the top.
        room.Rect().SetOffsetMax({0, -TAB_HEIGHT - GAP});
    }
}

SceneObject& Tabs::AddPage(std::string_view name, std::string_view icon) {
    SceneObject& tab = AddRectangle(strip, "Tab", {LEFT_WIDTH, TAB_HEIGHT});
    tab.Add<Image>().color = CLEAR;
    if (side == Side::TOP) tab.Add<LayoutSize>().widthGrowth = 1;
    SceneObject& mark = tab.Child("Mark");
    mark.Rect().Stretch();
    auto& toggle = tab.Add<Toggle>();
    toggle.mark = &mark.Add<Image>(side == Side::LEFT ? "interface/tab-open" : "interface/tab");
    toggle.mark->color = style::MARK;
    if (!icon.empty()) {
        constexpr float LEFT = style::GAP + ICON_SIZE / 2;
        AddImage(tab, "Icon", icon, {0, 0.5F}, {LEFT, 0}, {ICON_SIZE, ICON_SIZE}).keepsAspect = true;
    }
    Text& label = AddLabel(tab, name);
    label.outline = 0;
    label.style.smallestSize = style::SMALL_SIZE;
    label.style.align = icon.empty() ? TextAlign::MIDDLE : TextAlign::START;
    // An icon needs 36 + 2 * 12 = 60 units before the name, which covers the gaps on both sides of
    // it.
    label.rect.Stretch(icon.empty() ? style::GAP : ICON_SIZE + 2 * style::GAP, 0, style::GAP, 0);
    SceneObject& content = room.Child("Page");
    content.Rect().Stretch();

    const std::size_t number = pages.size();
    pages.push_back({toggle, label, content});
    // The state is set before the listener is added, so building the tabs opens nothing by itself.
    toggle.SetOnSilently(number == opened);
    toggle.SetGroup(&group);
    toggle.Changed.Add([this, number](bool isOn) {
        if (isOn) Show(number);
    });
    // The number is unchanged, so this hides a later page and colours its name without raising
    // Changed.
    Show(opened);
    return content;
}

void Tabs::Open(std::size_t page) {
    // The lookup throws for a page that does not exist, before anything has changed.
    TabOf(page).SetOnSilently(true);
    Show(page);
    if (auto* list = side == Side::LEFT ? strip.FindInParents<ScrollView>() : nullptr) list->Reveal(TabOf(page).object);
}

void Tabs::Show(std::size_t page) {
    const bool changes = opened != page;
    opened = page;
    for (std::size_t number = 0; number < pages.size(); ++number) {
        pages[number].content.SetActive(number == opened);
        pages[number].name.color = number == opened ? style::DARK_TEXT : style::TEXT;
    }
    // Raised last, when Opened and the pages already agree.
    if (changes) Changed.Raise(opened);
}

}  // namespace zandrel
