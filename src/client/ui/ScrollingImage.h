#pragma once

#include "engine/scene/Component.h"

namespace zandrel {

class RawImage;
class ScrollView;

/// A picture behind a road that moves less than the road, as if it lay far away. Its texture repeats.
///
///     scrolled.viewport->Child("Hills").Add<ScrollingImage>(hills, scrolled);
class ScrollingImage final : public Component {
public:
    ScrollingImage(RawImage& picture, ScrollView& scrolled, float share = 0.5F)
        : image(picture), scrollRect(scrolled), parallaxMultiplier(share) {}

    void OnLateFrame() override;

private:
    RawImage& image;
    ScrollView& scrollRect;
    float parallaxMultiplier;
};

}  // namespace zandrel
