#pragma once

#include <string>
#include <string_view>

#include "engine/scene/Component.h"
#include "engine/scene/Rectangle.h"

namespace zandrel {

class QuadList;
class SpriteMask;

/// A component that shows something. Drawables are sorted by layer, then by order, then the lower ones of the screen in
/// front of the higher ones, then the newer ones in front. A `SortingGroup` above keeps what belongs together side by
/// side.
class Drawable : public Component {
public:
    static constexpr bool DRAWS = true;

    /// Throws for a name that the game has not set.
    void SetLayer(std::string_view name);
    const std::string& Layer() const;
    int LayerNumber() const { return layer; }

    /// Higher ones lie in front within their layer.
    void SetOrder(int newOrder) { order = newOrder; }
    int Order() const { return order; }

    // Only what lies inside, or outside, of the mask's rectangle is shown, as long as the mask is active.

    void ShowInside(const SpriteMask& other) { SetMask(&other, true); }
    void ShowOutside(const SpriteMask& other) { SetMask(&other, false); }
    void ShowAll() { SetMask(nullptr, true); }

    /// True when it is active and within what an active camera shows.
    bool IsVisible() const;

    /// What it covers in the world; what no camera sees is not drawn.
    virtual Rectangle Bounds() const = 0;
    virtual void Draw(QuadList& quads) const = 0;
    /// By which height it is sorted.
    virtual float SortHeight() const;

private:
    friend class Painter;

    void SetMask(const SpriteMask* newMask, bool inside);
    /// Draws what the mask leaves of it.
    void DrawMasked(QuadList& quads) const;

    int layer = 0;
    int order = 0;
    Ref<const SpriteMask> mask;
    bool insideMask = true;
};

}  // namespace zandrel
