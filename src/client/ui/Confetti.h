#pragma once

#include <array>

#include "engine/draw/Sprite.h"
#include "engine/ui/Graphic.h"

namespace zandrel {

/// Falls over a whole layer of the screen when somebody has won, and is gone when all of it has fallen.
class Confetti final : public Graphic {
public:
    static void Throw(SceneObject& layer);

    Confetti();

    void Draw(QuadList& quads, float alpha) const override;
    void OnFrame() override;

private:
    struct Piece {
        float place;  // share of the width
        float start;  // seconds after the first one
        float speed;  // in units for each second
        float spin;   // in degrees for each second
        Color color;
    };

    SpritePtr paper;
    std::array<Piece, 120> pieces;
    double begin;  // scene time
};

}  // namespace zandrel
