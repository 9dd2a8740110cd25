#pragma once

#include <vector>

#include "engine/animation/Course.h"
#include "engine/draw/Drawable.h"
#include "engine/draw/Sprite.h"

namespace zandrel {

/// A band along some points. All of this may change at any time.
class Line final : public Drawable {
public:
    Rectangle Bounds() const override;
    void Draw(QuadList& quads) const override;

    /// In the space of the object, or in the world.
    std::vector<Vector2> points;
    bool inWorld = false;

    float startWidth = 0.1F;
    float endWidth = 0.1F;
    /// From the start to the end.
    Gradient colors = WHITE;

    /// Repeats along the line when its texture repeats. None: plain colour.
    SpritePtr sprite;
    /// How long one picture is, in world units, and how far the pictures have moved, in pictures.
    float pictureLength = 1;
    float pictureOffset = 0;

private:
    struct Edge {
        Vector2 left;
        Vector2 right;
        float length;  // from the start
    };
    std::vector<Edge>& MeasureEdges() const;
    void AddPiece(QuadList& quads, const Edge& from, const Edge& to, float total) const;

    mutable std::vector<Edge> edges;  // keeps its memory
};

}  // namespace zandrel
