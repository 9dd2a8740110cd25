/*
 * Tints the view outside of the safe area, scatters bubbles and skulls over it and traces the
 * border with moving bands. Each Draw works everything out from the view, the clock and the two
 * public fields, so nothing has to be updated between frames. The order matters: surface first,
 * warnings on it, bands on top. Strength scales the alpha of all three.
 */
#include "client/arena/PoisonZone.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/draw/QuadList.h"
#include "engine/draw/SpriteDrawing.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/Scene.h"

namespace zandrel {

namespace {

constexpr float REACH = 100;  // beyond the safe area
constexpr Color SURFACE = Color::Hex(0x7632B0, 0.45F);
constexpr Color EDGE = Color::Hex(0x4A1C8C);
constexpr Color EDGE_LIGHT = Color::Hex(0xC08CFF);

/// How far the line lies outside of the border, there and then.
float WaveAt(float place, double now) {
    // The result runs from -0.12 to 0.12, so the line also dips inside of the border. The drift is
    // reduced to one turn while still a double, because a large clock value would lose its fine
    // steps as a float and the wave would jerk.
    constexpr float HEIGHT = 0.12F;
    constexpr float PER_UNIT = 2.2F;
    constexpr double DRIFT = 1.5;
    return HEIGHT * std::sin(place * PER_UNIT + static_cast<float>(std::fmod(now * DRIFT, 2 * std::numbers::pi)));
}

}  // namespace

PoisonZone::PoisonZone()
    : bubble(scene.sprites.Find("effects/poison-bubble")), skull(scene.sprites.Find("effects/skull")) {
    SetLayer("Fog");
}

Rectangle PoisonZone::Bounds() const {
    return strength > 0 ? safeArea.Grown(REACH) : Rectangle{};
}

void PoisonZone::Draw(QuadList& quads) const {
    constexpr float WIDTH = 0.2F;
    constexpr float LIGHT_WIDTH = 0.08F;
    quads.Use(nullptr);
    DrawSurface(quads);
    DrawWarnings(quads);
    quads.Use(nullptr);
    const Vector2 low = safeArea.Min();
    const Vector2 high = safeArea.Max();
    // All four dark bands come before the light ones. Side by side, the dark band of one side
    // would cover the light line of its neighbour at the corner.
    for (const auto& [width, color] : {std::pair(WIDTH, EDGE), std::pair(LIGHT_WIDTH, EDGE_LIGHT)}) {
        DrawEdge(quads, {low.x, high.y}, high, {0, 1}, width, color);
        DrawEdge(quads, low, {high.x, low.y}, {0, -1}, width, color);
        DrawEdge(quads, low, {low.x, high.y}, {-1, 0}, width, color);
        DrawEdge(quads, {high.x, low.y}, high, {1, 0}, width, color);
    }
}

void PoisonZone::DrawSurface(QuadList& quads) const {
    quads.MaskOutside(safeArea);
    quads.Add({}, quads.view.Grown(1), {}, SURFACE.WithAlpha(SURFACE.a * strength));
    quads.EndMask();
}

void PoisonZone::DrawWarnings(QuadList& quads) const {
    constexpr int SPACING = 2;
    constexpr int ONE_SKULL_IN = 5;
    constexpr float FAINT = 0.5F;
    constexpr float SKULL_SIZE = 0.5F;
    constexpr double SECONDS_OF_BUBBLE = 3;
    const Rectangle seen = quads.view.Grown(1);
    // Rounds down, also below zero: -3 belongs to cell -2, where a plain cast of -1.5 would give
    // -1 and miss a column or row.
    const auto first = [](float from) { return static_cast<int>(std::floor(from / SPACING)); };
    for (int row = first(seen.y); row <= first(seen.y + seen.height); ++row) {
        for (int column = first(seen.x); column <= first(seen.x + seen.width); ++column) {
            // Scattered, and the same in every frame.
            const unsigned chance =
                (static_cast<unsigned>(column) * 73856093U ^ static_cast<unsigned>(row) * 19349663U);
            // Lies from 0 to just under 1, so each place stays within its own cell of 2 by 2
            // units. A chance of 100 gives 3/97 across and 7/31 up. The same share also sets the
            // bubble's phase and largest size, so neighbours do not pulse together.
            const float share = static_cast<float>(chance % 97U) / 97;
            const Vector2 place{(static_cast<float>(column) + share) * SPACING,
                                (static_cast<float>(row) + static_cast<float>(chance % 31U) / 31) * SPACING};
            // Keeps the centres half a unit away from the border, clear of the wavy bands, which
            // reach 0.22 outwards at most.
            if (safeArea.Grown(FAINT).Contains(place)) continue;
            const bool isSkull = chance % ONE_SKULL_IN == 0;
            const auto age = static_cast<float>(std::fmod(scene.time.now / SECONDS_OF_BUBBLE + share, 1.0));
            // A bubble starts with no size and ends with no alpha, so its return to age 0 is not
            // seen. At age 0.5 with a share of 0.3 it is 0.175 wide and has a quarter of full
            // alpha at strength 1. Skulls keep their size and alpha.
            const float size = isSkull ? SKULL_SIZE : age * (0.25F + share / 3);
            const float alpha = FAINT * strength * (isSkull ? 1 : 1 - age);
            const Rectangle area = Rectangle::Around(place, {size, size});
            DrawSprite(quads, {}, area, isSkull ? *skull : *bubble, WHITE.WithAlpha(alpha));
        }
    }
}

// Works with a single coordinate along the side, so level and upright sides share the code. `from`
// must be the lower end, or the loop has nothing to run over.
void PoisonZone::DrawEdge(QuadList& quads, Vector2 from, Vector2 to, Vector2 outwards, float width,
                          const Color& color) const {
    constexpr float STEP = 0.2F;
    const Vector2 along{std::abs(outwards.y), std::abs(outwards.x)};
    const auto placeOf = [along](Vector2 point) { return point.x * along.x + point.y * along.y; };
    const float first = std::max(placeOf(from), placeOf(quads.view.Min()) - STEP);
    const float last = std::min(placeOf(to), placeOf(quads.view.Max()) + STEP);
    // Leaves only the coordinate that is fixed along the side: from (-5, 8) on a level side
    // becomes (0, 8).
    const Vector2 border = from - along * placeOf(from);
    const auto pointAt = [&](float place, float side) {
        return border + along * place + outwards * (WaveAt(place, scene.time.now) + side * width / 2);
    };
    const Pigment tint = color.WithAlpha(strength);
    // The waves stay where they are while the view moves.
    for (float place = std::floor(first / STEP) * STEP; place < last; place += STEP) {
        // Steps begin at multiples of 0.2, which may lie before the corner. A side from -5.07 has
        // its first step at -5.2, and this cuts it back to -5.07.
        const float begin = std::max(place, placeOf(from));
        const float end = std::min(place + STEP, placeOf(to));
        quads.Add(Quad{{{pointAt(begin, -1), {}, tint, {}},
                        {pointAt(end, -1), {}, tint, {}},
                        {pointAt(end, 1), {}, tint, {}},
                        {pointAt(begin, 1), {}, tint, {}}}});
    }
}

}  // namespace zandrel
