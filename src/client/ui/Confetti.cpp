/*
 * Draws falling paper as a function of time. The constructor draws lots for the place, start,
 * speed and spin of each piece, and these stay as they are. Draw works out from the seconds passed
 * where a piece is now, so no position is kept between frames. OnFrame removes the object when
 * even the slowest piece must be out of sight.
 */
#include "client/ui/Confetti.h"

#include <cmath>

#include "engine/draw/QuadList.h"
#include "engine/draw/SpriteDrawing.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Style.h"

namespace zandrel {

namespace {

constexpr float SECONDS_OF_THROWING = 2;
constexpr float SLOWEST = 190;
constexpr float FASTEST = 330;

}  // namespace

void Confetti::Throw(SceneObject& layer) {
    layer.Child("Confetti").Add<Confetti>();
}

Confetti::Confetti() : paper(scene.sprites.Find("interface/confetto")), begin(scene.time.now) {
    constexpr Color COLORS[] = {style::MARK, Color::Hex(0xF0494F), Color::Hex(0x32EDFF), Color::Hex(0x9866FF), WHITE};
    catchesPointer = false;
    rect.Stretch();
    std::size_t number = 0;
    for (Piece& piece : pieces) {
        piece.place = scene.random.Float();
        piece.start = scene.random.Float(0, SECONDS_OF_THROWING);
        piece.speed = scene.random.Float(SLOWEST, FASTEST);
        piece.spin = scene.random.Float(-360, 360);
        // The five colours take turns, so 120 pieces give 24 of each.
        piece.color = COLORS[number++ % std::size(COLORS)];
    }
}

void Confetti::Draw(QuadList& quads, float alpha) const {
    constexpr Vector2 SIZE{18, 12};
    constexpr float SWAY = 24;
    const Rectangle area = rect.Area();
    const auto passed = static_cast<float>(scene.time.now - begin);
    for (const Piece& piece : pieces) {
        const float fallen = (passed - piece.start) * piece.speed;
        // Before its start, or more than 18 below the lower edge, a piece is not drawn.
        if (fallen < 0 || fallen > area.height + 2 * SIZE.x) continue;
        const float aside = SWAY * std::sin(3 * passed + 20 * piece.place);
        const Vector2 place{area.x + piece.place * area.width + aside, area.Max().y + SIZE.x - fallen};
        // It shows its narrow side while it turns.
        const float width = std::cos(5 * passed + 40 * piece.place);
        const Placement paperPlace = transform.World() * Placement::Of(place, piece.spin * passed, {1, width});
        DrawSprite(quads, paperPlace, Rectangle::Around({}, SIZE), *paper, piece.color.WithAlpha(alpha));
    }
}

void Confetti::OnFrame() {
    // The slowest piece that starts last sets the limit: with a height of 720 that is 2 + 760 /
    // 190 = 6 seconds.
    const double longest = SECONDS_OF_THROWING + (rect.Height() + 40) / SLOWEST;
    if (scene.time.now - begin > longest) object.Destroy();
}

}  // namespace zandrel
