#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/draw/Color.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/Vector2.h"

namespace zandrel {

class Camera;
class SceneObject;
class SpriteRenderer;

/// Arrows near the edge of the view, one for each thing of a kind that the player cannot see. In each frame they are
/// told anew where to point; those that are not go away.
class EdgeArrows {
public:
    /// How far from the middle a phone's sticks and buttons cover nothing.
    static constexpr float BETWEEN_THUMBS = 4.5F;

    struct Look {
        const char* picture = "arrows/arrow";  // points to the right
        Color color = WHITE;
        /// How far inside the edge of the view, in cells.
        float inset = 3;
        /// Above 0 they stand so far from the middle instead.
        float distance = 0;
        /// Upright beside the arrow, on the side of the middle.
        std::function<void(SceneObject&)> addCompanion;
        float companionInset = 0;
        /// How far arrow and companion reach to each side, in cells.
        float reach = 0.5F;
        /// In front of arrows of other kinds that have a lower one.
        int order = 1;
        /// Whether they glide to their next place, and whether they grow and shrink to be noticed.
        bool glides = true;
        bool pulses = false;
    };

    EdgeArrows(SceneObject& parentObject, const Camera& viewCamera, Look arrowLook)
        : parent(parentObject), camera(viewCamera), look(std::move(arrowLook)) {}

    /// Nothing when the thing is within the view, or within the inner part of it by so large a margin on each side.
    void PointTo(int id, Vector2 target, float margin = 0);
    /// At the end of each frame in which they may point somewhere; all of them go when nobody pointed.
    void Settle();

private:
    struct Arrow {
        SpriteRenderer* renderer = nullptr;
        SceneObject* companion = nullptr;
        int id = 0;
        Vector2 wanted;      // from the middle of the view, as is `fromMiddle`
        Vector2 fromMiddle;  // as shown
        bool isWanted = false;
    };

    Arrow& GetOrCreateArrow(int id);
    Vector2 PlaceFor(Vector2 wayToEdge) const;
    Vector2 PlaceBetweenPanels(Vector2 wayToEdge) const;
    Vector2 PlaceBesideOthers(Vector2 wayToEdge) const;
    void Place(Arrow& arrow, Vector2 target) const;

    SceneObject& parent;
    const Camera& camera;
    Look look;
    std::vector<Arrow> arrows;  // those not in use are inactive
};

/// Where the way from the middle of the view to the place leaves it, from the middle.
Vector2 WayToEdge(const Camera& camera, Vector2 place);

}  // namespace zandrel
