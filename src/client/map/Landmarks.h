#pragma once

#include <utility>

#include "engine/draw/Drawable.h"

namespace zandrel {

class GameManager;

/// What stands in the arena and shows on a map where one is: walls, trees, towers. Seen by the player or not.
class Landmarks final : public Drawable {
public:
    explicit Landmarks(const GameManager& hub) : gameManager(hub) {}

    /// Since this was last asked.
    bool WereDrawn() { return std::exchange(drawn, false); }

    Rectangle Bounds() const override;
    void Draw(QuadList& quads) const override;

private:
    const GameManager& gameManager;
    mutable bool drawn = false;
};

}  // namespace zandrel
