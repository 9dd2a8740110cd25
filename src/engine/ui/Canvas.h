#pragma once

#include <vector>

#include "engine/draw/Drawable.h"

namespace zandrel {

class Camera;

/// Shows all elements below its object, in the order of the hierarchy, and lets the player touch them. Disabled, it
/// hides them. One that lies below another has a place of its own in the drawing order, at first just in front of it.
class Canvas final : public Drawable {
public:
    enum class Place {
        SCREEN,  // fills what a camera shows, wherever that goes
        WORLD,   // lies in the world like any other object
    };
    /// What happens when the screen has another shape than the reference size.
    enum class Fit {
        MATCH,   // the scale is that of the width (0), of the height (1) or between them, by `match`
        EXPAND,  // the reference size is wholly seen
        SHRINK,  // nothing but the reference size is seen
    };

    explicit Canvas(Place where = Place::SCREEN);
    ~Canvas() override;

    /// The units on a screen of the usual shape.
    Vector2 referenceSize{1280, 720};
    Fit fit = Fit::MATCH;
    float match = 0.5F;
    /// What shows it; none: the scene's main camera.
    Ref<Camera> camera;
    /// Otherwise fingers and the mouse reach what lies behind.
    bool catchesPointer = true;

    /// Letters that are to be smaller grow to this size, as far as their room allows. In units.
    void SetSmallestText(float size);
    float SmallestText() const { return Outermost().smallestText; }

    bool FillsScreen() const { return place == Place::SCREEN; }
    /// Pixels of the screen for one unit.
    float ScaleFactor() const;
    /// Where a point of the screen touches it, in the world.
    Vector2 ScreenToWorld(Vector2 screen) const;
    Vector2 WorldToScreen(Vector2 world) const;
    /// The topmost object that catches the pointer there; none when none does.
    SceneObject* ObjectAt(Vector2 screen) const;
    /// All of them, the topmost first.
    std::vector<SceneObject*> ObjectsAt(Vector2 screen) const;

    /// Puts it before its camera. This happens in each frame, when everything else has moved.
    void Follow();

    void OnEnabled() override { Follow(); }
    Rectangle Bounds() const override;
    void Draw(QuadList& quads) const override;
    /// In front of the sprites of its layer and order.
    float SortHeight() const override;

private:
    const Camera* CameraInUse() const;
    /// The one above all others that it lies below.
    const Canvas& Outermost() const;
    /// The pixels that it covers.
    Rectangle ScreenArea() const;
    /// Calls `found` for each object there, from back to front.
    template <class Found>
    void Touch(Vector2 screen, Found found) const;

    Place place;
    float smallestText = 0;
    Ref<SceneObject> owner;  // may go before a canvas that was destroyed alone
};

}  // namespace zandrel
