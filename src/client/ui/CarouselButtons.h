#pragma once

#include <functional>
#include <vector>

#include "client/ui/CarouselInterface.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

class ScrollView;
class Toggle;
class ToggleGroup;

/// A strip with a button for each page of a carousel, which goes there:
///
///     AddCarouselButtons(strip, carousel, [&](SceneObject& button, std::size_t page) { … });
///
/// The callback puts onto the button what tells its page. A single page has no button.
class CarouselButtons final : public Component {
public:
    using ButtonAction = std::function<void(SceneObject& button, std::size_t page)>;

    CarouselButtons(ScrollView& strip, CarouselInterface& served, ButtonAction action);

    /// Makes all buttons anew.
    void RefreshUI();

    void OnLateFrame() override;

private:
    void AddButton(std::size_t page);

    ScrollView& scrollRect;
    CarouselInterface& carousel;
    ButtonAction buttonRefreshAction;
    ToggleGroup& group;
    std::vector<Toggle*> buttons;
    std::size_t numPages = 0;
    std::size_t selected = 0;
};

CarouselButtons& AddCarouselButtons(SceneObject& parent, CarouselInterface& carousel,
                                    CarouselButtons::ButtonAction action);

}  // namespace zandrel
