#pragma once

#include "engine/ui/Element.h"

namespace zandrel {

class Image;

/// Shows how much there is of something, such as `AddProgressBar` makes it.
class ProgressBar final : public Element {
public:
    /// `gain` lies below `fill`. Both stretch by their anchors.
    ProgressBar(Image& fillImage, Image& gainImage) : fill(fillImage), gain(gainImage) { SetFilled(0); }

    float Filled() const { return filled; }
    /// From 0 to 1, at once.
    void SetFilled(float share);
    /// What is gained is first shown pale, then filled in; a bar that becomes full flashes.
    void GrowTo(float share);

    Image& fill;
    Image& gain;

private:
    void Flash() const;

    float filled = 0;
};

}  // namespace zandrel
