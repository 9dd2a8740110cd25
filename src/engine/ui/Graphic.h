#pragma once

#include "engine/draw/Color.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Element.h"

namespace zandrel {

class QuadList;

/// An element that is seen. Later siblings lie in front of earlier ones, and children in front of their parents.
class Graphic : public Element {
public:
    Color color = WHITE;
    /// Multiplied with it: by this, controls show their state.
    Color tint = WHITE;
    /// Otherwise fingers and the mouse reach what lies behind.
    bool catchesPointer = true;

    const Graphic* AsGraphic() const final { return this; }
    /// What it covers of its object's own space.
    virtual Rectangle Area() const { return rect.Area(); }
    /// `alpha` comes from its surroundings.
    virtual void Draw(QuadList& quads, float alpha) const = 0;

protected:
    Pigment Paint(float alpha) const;
};

}  // namespace zandrel
