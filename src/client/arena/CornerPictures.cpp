/*
 * Turns a few drawings into a table with a piece for each pattern of cells but the empty one, so
 * that drawing is a mere lookup.
 */
#include "client/arena/CornerPictures.h"

#include "engine/draw/SpriteDrawing.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/Placement.h"

namespace zandrel {

CornerPictures::CornerPictures(SpriteIndex& sprites, const std::string& name, const std::string& whole) {
    Add(sprites.Find(name + "-corner"), 0b0100);
    Add(sprites.Find(name + "-side"), 0b1100);
    Add(sprites.Find(name + "-two"), 0b0101);
    Add(sprites.Find(name + "-bay"), 0b1110);
    pieces[ALL_AROUND].sprite = sprites.Find(whole);
}

// A quarter turn moves each cell to the place of the next one.
void CornerPictures::Add(SpritePtr sprite, CellsAround cells) {
    Vector2 right{1, 0};
    for (int turn = 0; turn < 4; ++turn) {
        // The pattern 0b0101 returns after two turns; the first entry is kept, with the smaller
        // turn.
        if (!pieces[cells].sprite) pieces[cells] = {sprite, right};
        // The highest bit wraps around to the lowest: 0b1100 becomes 0b1001, then 0b0011.
        cells = (cells << 1U | cells >> 3U) & ALL_AROUND;
        right = {-right.y, right.x};
    }
}

void CornerPictures::Draw(QuadList& quads, Vector2 corner, CellsAround cells, Pigment tint) const {
    const Piece& piece = pieces[cells];
    if (!piece.sprite) return;
    const Placement placement{piece.right, {-piece.right.y, piece.right.x}, corner};
    DrawSprite(quads, placement, {-0.5F, -0.5F, 1, 1}, *piece.sprite, tint);
}

}  // namespace zandrel
