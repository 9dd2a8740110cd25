#pragma once

#include "engine/draw/Drawable.h"

namespace zandrel {

class GameManager;

/// What stands in the arena and shows on a map where one is: walls, trees, towers. Seen by the player or not.
class Landmarks final : public Drawable {
public:
    explicit Landmarks(const GameManager& hub) : gameManager(hub) {}

    bool WereDrawn() const { return drawn; }

    Rectangle Bounds() const override;
    void Draw(QuadList& quads) const override;

private:
    const GameManager& gameManager;
    mutable bool drawn = false;
};

}  // namespace zandrel
