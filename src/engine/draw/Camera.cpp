/*
 * Converts points between pixels of the window or a texture, shares of the viewport and world
 * units, and keeps enabled cameras in the painter's list. On the way from the screen to the world
 * and back, a point passes through viewport shares. The conversions work out PixelArea and
 * WorldArea anew at each call, so a change of the transform, halfHeight, viewport or target counts
 * at once.
 */
#include "engine/draw/Camera.h"

#include "engine/draw/Layers.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Texture.h"
#include "engine/scene/Scene.h"

namespace zandrel {

void Camera::OnEnabled() {
    scene.painter.cameras.push_back(this);
}

void Camera::OnDisabled() {
    std::erase(scene.painter.cameras, this);
}

void Camera::SeeOnly(std::initializer_list<std::string_view> layers) {
    // Each name sets one bit of 64, so layer numbers must stay below 64. An empty list leaves a
    // camera that sees no layer.
    layersSeen = 0;
    for (const std::string_view name : layers)
        layersSeen |= std::uint64_t{1} << scene.layers.Find(name);
}

void Camera::SeeAllBut(std::initializer_list<std::string_view> layers) {
    SeeOnly(layers);
    layersSeen = ~layersSeen;
}

Vector2 Camera::TargetSize() const {
    if (!target) return scene.screen.Size();
    return {static_cast<float>(target->Width()), static_cast<float>(target->Height())};
}

Rectangle Camera::PixelArea() const {
    const Vector2 size = TargetSize();
    return {viewport.x * size.x, viewport.y * size.y, viewport.width * size.x, viewport.height * size.y};
}

void Camera::SetPixelArea(const Rectangle& pixels) {
    const Vector2 size = TargetSize();
    viewport = {pixels.x / size.x, pixels.y / size.y, pixels.width / size.x, pixels.height / size.y};
}

Rectangle Camera::WorldArea() const {
    const Rectangle pixels = PixelArea();
    // The width follows from the pixels: 1920 by 1080 with a halfHeight of 5 shows about 17.8 by
    // 10 units. An empty pixel area gives 0 instead of a division by zero.
    const float aspect = pixels.Empty() ? 0 : pixels.width / pixels.height;
    return Rectangle::Around(transform.World().origin, {2 * halfHeight * aspect, 2 * halfHeight});
}

Vector2 Camera::WorldToViewport(Vector2 world) const {
    const Rectangle area = WorldArea();
    return area.Empty() ? Vector2{} : (world - area.Min()) / area.Size();
}

Vector2 Camera::ViewportToWorld(Vector2 share) const {
    const Rectangle area = WorldArea();
    return area.Min() + share * area.Size();
}

Vector2 Camera::ScreenToViewport(Vector2 screen) const {
    const Rectangle area = PixelArea();
    return area.Empty() ? Vector2{} : (screen - area.Min()) / area.Size();
}

Vector2 Camera::ViewportToScreen(Vector2 share) const {
    const Rectangle area = PixelArea();
    return area.Min() + share * area.Size();
}

}  // namespace zandrel
