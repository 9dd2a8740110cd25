#pragma once

#include "engine/scene/Transform.h"
#include "engine/ui/Element.h"

namespace zandrel {

/// Of everything on its object and below, only what lies in its rectangle is shown and touched.
class ElementMask final : public Element {
public:
    void Surround(Surroundings& around) const override { around.Clip(transform.World().Bounds(rect.Area())); }
};

}  // namespace zandrel
