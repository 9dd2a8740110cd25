#pragma once

#include <array>
#include <string>

#include "engine/draw/Color.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/Vector2.h"

namespace zandrel {

class QuadList;
class SpriteIndex;

/// Which of the four cells around a corner belong to a kind of ground: bits, anticlockwise from the upper right one.
using CellsAround = unsigned;
inline constexpr CellsAround ALL_AROUND = 0b1111;

/// One kind of ground with soft borders. Each picture lies on the corner where four cells meet, so that five drawings,
/// turned, serve every shape:
///
///     road          all four cells
///     road-corner   only the lower left one
///     road-side     both lower ones
///     road-two      the lower left and the upper right one
///     road-bay      all but the upper right one
///
/// The first one may be that of another kind.
class CornerPictures {
public:
    CornerPictures(SpriteIndex& sprites, const std::string& name) : CornerPictures(sprites, name, name) {}
    CornerPictures(SpriteIndex& sprites, const std::string& name, const std::string& whole);

    void Draw(QuadList& quads, Vector2 corner, CellsAround cells, Pigment tint = WHITE) const;

private:
    struct Piece {
        SpritePtr sprite;
        Vector2 right{1, 0};  // where the picture's own x axis points
    };
    void Add(SpritePtr sprite, CellsAround cells);

    std::array<Piece, ALL_AROUND + 1> pieces;
};

}  // namespace zandrel
