#pragma once

#include <optional>

#include "engine/ui/Element.h"

namespace zandrel {

/// Tells the layout group above how large its object is to be, whatever its other elements say.
class LayoutSize final : public Element {
public:
    LayoutSize() = default;
    LayoutSize(std::optional<float> width, std::optional<float> height)
        : preferredWidth(width), preferredHeight(height) {}

    std::optional<float> leastWidth;
    std::optional<float> leastHeight;
    std::optional<float> preferredWidth;
    std::optional<float> preferredHeight;
    /// Its shares of the room that is left over.
    std::optional<float> widthGrowth;
    std::optional<float> heightGrowth;

    void Insist(LayoutAxis axis, SizeWish& wish) const override {
        const bool wide = axis == LayoutAxis::X;
        if (const auto& least = wide ? leastWidth : leastHeight) wish.least = least;
        if (const auto& preferred = wide ? preferredWidth : preferredHeight) wish.preferred = preferred;
        if (const auto& growth = wide ? widthGrowth : heightGrowth) wish.growth = *growth;
    }
};

}  // namespace zandrel
