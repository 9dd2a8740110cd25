#pragma once

#include <vector>

#include "client/ui/CarouselInterface.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Vector2.h"

namespace zandrel {

class ScrollView;
class Toggle;
class ToggleGroup;

/// A dot for each page of a carousel, in the middle of its parent; a touch leads there. A single page has none.
class CarouselButtons final : public Component {
public:
    CarouselButtons(ScrollView& strip, CarouselInterface& served);

    /// Makes all buttons anew.
    void RefreshUI();

    void OnLateFrame() override;

private:
    void AddButton(std::size_t page);
    Vector2 ButtonSize() const;

    ScrollView& scrollRect;
    CarouselInterface& carousel;
    ToggleGroup& group;
    std::vector<Toggle*> buttons;
    std::size_t numPages = 0;
    std::size_t selected = 0;
};

CarouselButtons& AddCarouselButtons(SceneObject& parent, CarouselInterface& carousel);

}  // namespace zandrel
