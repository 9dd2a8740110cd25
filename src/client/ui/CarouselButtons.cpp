#include "client/ui/CarouselButtons.h"

#include <utility>

#include "client/app/ButtonSound.h"
#include "client/app/GameManager.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/ToggleGroup.h"

namespace zandrel {

CarouselButtons::CarouselButtons(ScrollView& strip, CarouselInterface& served, ButtonAction action)
    : scrollRect(strip), carousel(served), buttonRefreshAction(std::move(action)), group(object.Add<ToggleGroup>()) {}

void CarouselButtons::RefreshUI() {
    scrollRect.content->DestroyChildren();
    buttons.clear();
    numPages = carousel.NumPages();
    selected = carousel.CurrentPageIndex();
    for (std::size_t page = 0; numPages > 1 && page < numPages; ++page)
        AddButton(page);
}

void CarouselButtons::AddButton(std::size_t page) {
    constexpr float SIZE = 64;
    SceneObject& button = AddRectangle(*scrollRect.content, "Page", {SIZE, SIZE});
    button.Add<LayoutSize>(SIZE, SIZE);
    button.Add<Image>("interface/tab").color = style::WELL;
    SceneObject& mark = button.Child("Mark");
    mark.Rect().Stretch();
    auto& toggle = button.Add<Toggle>();
    toggle.mark = &mark.Add<Image>("interface/tab");
    toggle.mark->color = style::MARK;
    toggle.SetOnSilently(page == selected);
    toggle.SetGroup(&group);
    toggle.Changed.Add([this, page](bool isOn) {
        if (isOn && page != carousel.CurrentPageIndex()) carousel.GotoPage(page);
    });
    buttonRefreshAction(button, page);
    buttons.push_back(&toggle);
}

/// Follows the carousel when the player drags that.
void CarouselButtons::OnLateFrame() {
    if (carousel.NumPages() != numPages) RefreshUI();
    if (std::exchange(selected, carousel.CurrentPageIndex()) == carousel.CurrentPageIndex()) return;
    if (selected >= buttons.size()) return;
    buttons[selected]->SetOnSilently(true);
    scrollRect.Reveal(buttons[selected]->object);
}

CarouselButtons& AddCarouselButtons(SceneObject& parent, CarouselInterface& carousel,
                                    CarouselButtons::ButtonAction action) {
    ScrollView& strip = AddRoad(parent);
    return strip.object.Add<CarouselButtons>(strip, carousel, std::move(action));
}

}  // namespace zandrel
