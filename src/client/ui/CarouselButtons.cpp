/*
 * Shows a strip of dots that follows a carousel and steers it. Control runs both ways: a touched
 * toggle calls GotoPage, and OnLateFrame asks the carousel for its page and marks the toggle with
 * that number. Marks are set silently on the way back, so that following the carousel does not
 * steer it again. The first build can come from OnLateFrame, too, since numPages starts at 0 and
 * differs from that of a carousel with pages.
 */
#include "client/ui/CarouselButtons.h"

#include <algorithm>
#include <utility>

#include "client/app/ButtonSound.h"
#include "client/app/GameManager.h"
#include "client/app/ScreenManager.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/ToggleGroup.h"

namespace zandrel {

namespace {

constexpr Vector2 USUAL{44, 44};
constexpr Vector2 FOR_THUMBS{76, 60};

}  // namespace

CarouselButtons::CarouselButtons(ScrollView& strip, CarouselInterface& served)
    : scrollRect(strip), carousel(served), group(object.Add<ToggleGroup>()) {}

void CarouselButtons::RefreshUI() {
    scrollRect.content->DestroyChildren();
    buttons.clear();
    numPages = carousel.NumPages();
    selected = carousel.CurrentPageIndex();
    for (std::size_t page = 0; numPages > 1 && page < numPages; ++page)
        AddButton(page);
    // Five pages at a width of 44 want 220; if the parent is narrower, the strip is only as wide
    // as the parent.
    const float wanted = static_cast<float>(buttons.size()) * ButtonSize().x;
    object.Rect().SetSizeDelta({std::min(wanted, object.Parent()->Rect().Width()), 0});
}

Vector2 CarouselButtons::ButtonSize() const {
    return GameManager::Of(scene).screenManager->IsScreenSmall() ? FOR_THUMBS : USUAL;
}

void CarouselButtons::AddButton(std::size_t page) {
    constexpr float GAP = 8;
    const Vector2 size = ButtonSize();
    SceneObject& place = AddRectangle(*scrollRect.content, "Place", size);
    place.Add<LayoutSize>(size.x, size.y);
    SceneObject& button = AddRectangle(place, "Page", {size.x - GAP, size.y});
    button.Add<Image>().color = CLEAR;
    AddRectangle(button, "Dot", {18, 18}).Add<Image>("interface/round").color = style::WELL;
    auto& toggle = button.Add<Toggle>();
    toggle.mark = &AddRectangle(button, "Mark", {24, 24}).Add<Image>("interface/round");
    toggle.mark->color = style::MARK;
    toggle.SetOnSilently(page == selected);
    toggle.SetGroup(&group);
    toggle.Changed.Add([this, page](bool isOn) {
        if (isOn && page != carousel.CurrentPageIndex()) carousel.GotoPage(page);
    });
    buttons.push_back(&toggle);
}

/// Follows the carousel when the player drags that.
void CarouselButtons::OnLateFrame() {
    if (carousel.NumPages() != numPages) RefreshUI();
    // Stores the new page and compares it with the old one; right after RefreshUI both are the
    // same.
    if (std::exchange(selected, carousel.CurrentPageIndex()) == carousel.CurrentPageIndex()) return;
    if (selected >= buttons.size()) return;
    buttons[selected]->SetOnSilently(true);
    scrollRect.Reveal(buttons[selected]->object);
}

CarouselButtons& AddCarouselButtons(SceneObject& parent, CarouselInterface& carousel) {
    ScrollView& strip = AddRoad(parent);
    strip.content->Get<RowLayout>().spacing = 0;
    // Both anchors at half the width leave the width to RefreshUI, while the height follows the
    // parent, hence the 0 for it there.
    strip.object.Rect().SetAnchors({0.5F, 0}, {0.5F, 1});
    return strip.object.Add<CarouselButtons>(strip, carousel);
}

}  // namespace zandrel
