/*
 * Holds two values per cell, the darkness asked for and the darkness shown, and lets the second
 * run after the first at a limited speed. Drawing and BrightnessAt both read the shown one, so
 * that things and the ground below them darken together.
 */
#include "client/arena/Fog.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/QuadList.h"
#include "engine/scene/Scene.h"

namespace zandrel {

namespace {

constexpr Color DARK = Color::Hex(0x0C1A22);
constexpr float THICKEST = 0.55F;

}  // namespace

Fog::Fog() {
    SetLayer("Background");
    SetOrder(1);
}

void Fog::SetSize(int width, int height) {
    // Integer division puts the spare cell of an even size on the positive side: a width of 5
    // gives -2 to 2, a width of 4 gives -1 to 2.
    area = {{-(width - 1) / 2, -(height - 1) / 2}, width, height};
    darkness.assign(static_cast<std::size_t>(width) * static_cast<std::size_t>(height), 0);
    shown = darkness;
}

void Fog::SetDarkness(Cell cell, float newDarkness) {
    if (Contains(cell)) darkness[Place(cell)] = std::clamp(newDarkness, 0.0F, 1.0F);
}

float Fog::BrightnessAt(Cell cell) const {
    // Even the darkest cell keeps a brightness of 0.45.
    return 1 - THICKEST * DarknessAt(cell);
}

float Fog::DarknessAt(Cell cell) const {
    return Contains(cell) ? shown[Place(cell)] : 0;
}

void Fog::OnFrame() {
    constexpr float SECONDS_TO_CHANGE = 0.25F;
    // A frame of 0.05 seconds moves a cell by at most 0.2, so a full change takes five of them.
    const float step = scene.time.delta / SECONDS_TO_CHANGE;
    for (std::size_t cell = 0; cell < shown.size(); ++cell)
        shown[cell] += std::clamp(darkness[cell] - shown[cell], -step, step);
}

// Only for cells that Contains accepts; others would land on a wrong index.
std::size_t Fog::Place(Cell cell) const {
    return static_cast<std::size_t>(cell.y - area.origin.y) * static_cast<std::size_t>(area.width) +
           static_cast<std::size_t>(cell.x - area.origin.x);
}

// One cell wider than the area on each side, measured between cell middles, so that the outermost
// darkness can fade to nothing.
Rectangle Fog::Bounds() const {
    return {static_cast<float>(area.origin.x) - 1, static_cast<float>(area.origin.y) - 1,
            static_cast<float>(area.width) + 1, static_cast<float>(area.height) + 1};
}

// Each quad reaches from the middle of one cell to those of its neighbours.
void Fog::Draw(QuadList& quads) const {
    const Rectangle seen = quads.view.Overlap(Bounds());
    quads.Use(nullptr);
    for (int y = static_cast<int>(std::floor(seen.y)); static_cast<float>(y) < seen.y + seen.height; ++y) {
        for (int x = static_cast<int>(std::floor(seen.x)); static_cast<float>(x) < seen.x + seen.width; ++x) {
            Quad quad;
            bool isDark = false;
            std::size_t corner = 0;
            for (const Cell cell : {Cell{x, y}, {x + 1, y}, {x + 1, y + 1}, {x, y + 1}}) {
                const float here = DarknessAt(cell);
                isDark |= here > 0;
                quad[corner++] = {
                    {static_cast<float>(cell.x), static_cast<float>(cell.y)}, {}, DARK.WithAlpha(THICKEST * here), {}};
            }
            if (isDark) quads.Add(quad);
        }
    }
}

}  // namespace zandrel
