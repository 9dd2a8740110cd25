#pragma once

#include "engine/draw/Drawable.h"

namespace zandrel {

class GameManager;

/// Draws a line around each body of the match, where the client believes it to be.
class DebugShapes final : public Drawable {
public:
    explicit DebugShapes(const GameManager& hub);

    Rectangle Bounds() const override;
    void Draw(QuadList& quads) const override;

private:
    const GameManager& gameManager;
};

}  // namespace zandrel
