#pragma once

#include <cstdint>
#include <initializer_list>
#include <memory>
#include <string_view>

#include "engine/draw/Color.h"
#include "engine/scene/Component.h"
#include "engine/scene/Rectangle.h"

namespace zandrel {

class Texture;

/// Shows what lies around its object, in the window or in a texture. Points of the screen are in pixels from the bottom
/// left of the window; points of the viewport are shares of what the camera fills.
class Camera final : public Component {
public:
    void OnEnabled() override;
    void OnDisabled() override;

    /// From the middle to the upper edge, in world units.
    float halfHeight = 5;
    /// The share of the window or texture that is filled.
    Rectangle viewport{0, 0, 1, 1};
    /// Painted before anything else, unless it is wholly transparent and the camera draws over another one.
    Color background = CLEAR;
    /// Cameras with a higher depth draw later.
    int depth = 0;
    /// None: the window.
    std::shared_ptr<Texture> target;

    /// Without a call, a camera sees all layers.
    void SeeOnly(std::initializer_list<std::string_view> layers);
    void SeeAllBut(std::initializer_list<std::string_view> layers);
    bool Sees(int layer) const { return (layersSeen >> static_cast<unsigned>(layer) & 1U) != 0; }

    /// What it shows of the world.
    Rectangle WorldArea() const;
    /// What it fills of the window or texture, in pixels.
    Rectangle PixelArea() const;
    void SetPixelArea(const Rectangle& pixels);

    Vector2 ScreenToWorld(Vector2 screen) const { return ViewportToWorld(ScreenToViewport(screen)); }
    Vector2 WorldToScreen(Vector2 world) const { return ViewportToScreen(WorldToViewport(world)); }
    Vector2 WorldToViewport(Vector2 world) const;
    Vector2 ViewportToWorld(Vector2 share) const;
    Vector2 ScreenToViewport(Vector2 screen) const;
    Vector2 ViewportToScreen(Vector2 share) const;

private:
    Vector2 TargetSize() const;

    std::uint64_t layersSeen = ~std::uint64_t{0};
};

}  // namespace zandrel
