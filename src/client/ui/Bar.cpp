/*
 * Draws a bar of one or more pieces from a share between 0 and 1. SetShare notes when and from
 * where the share fell, and PaleShare works out from the scene time how much of the loss is still
 * seen. Nothing is advanced per frame: Draw derives the pale part and the pulsing anew from the
 * stored times.
 */
#include "client/ui/Bar.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/SpriteDrawing.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/Scene.h"

namespace zandrel {

namespace {

constexpr Color PALE = Color::Hex(0xFFF0B8);
constexpr Color COVER = Color::Hex(0xE8F6FF);
constexpr Color LIGHT{1, 1, 1, 0.45F};
constexpr float SECONDS_PALE = 0.5F;
constexpr float SECONDS_TO_FOLLOW = 0.3F;

// At least as wide as it is high, unless the area itself is narrower: a tenth of 100 by 20 gives a
// width of 20, not 10.
Rectangle LeftPart(const Rectangle& area, float share) {
    // A sliver would have no round ends.
    return {area.x, area.y, std::max(area.width * share, std::min(area.height, area.width)), area.height};
}

}  // namespace

Bar::Bar() : pill(scene.sprites.Has("interface/pill") ? scene.sprites.Find("interface/pill") : nullptr) {
    catchesPointer = false;
}

void Bar::SetShare(float newShare) {
    newShare = std::clamp(newShare, 0.0F, 1.0F);
    // Only a loss starts the pale part; a gain leaves one that is under way.
    if (newShare < share) {
        shareBefore = share;
        lostAt = scene.time.now;
    }
    share = newShare;
}

void Bar::SetShareAtOnce(float newShare) {
    share = std::clamp(newShare, 0.0F, 1.0F);
    lostAt = -1;
}

float Bar::PaleShare() const {
    if (lostAt < 0) return share;
    const auto passed = static_cast<float>(scene.time.now - lostAt);
    const float followed = std::clamp((passed - SECONDS_PALE) / SECONDS_TO_FOLLOW, 0.0F, 1.0F);
    // After a fall from 1 to 0.4 this stays 1 for half a second, is 0.7 at 0.65 seconds and 0.4
    // from 0.8 on. The larger of the two counts, as the share may have grown again meanwhile.
    return std::max(share, std::lerp(shareBefore, share, followed));
}

void Bar::SetPulsing(bool isPulsing) {
    // Asking again for what already holds must not start the rhythm anew.
    if (isPulsing != IsPulsing()) pulsingSince = isPulsing ? scene.time.now : -1;
}

Color Bar::FillColor() const {
    constexpr double SECONDS_ONE_WAY = 0.4;
    constexpr float DARKER = 0.62F;
    if (!IsPulsing()) return color;
    // Runs from 0 to 2 and is folded back at 1: after 0.6 seconds it is 1.5, which gives a share
    // of 0.5 on the way back.
    const double way = std::fmod((scene.time.now - pulsingSince) / SECONDS_ONE_WAY, 2.0);
    const auto share = static_cast<float>(way < 1 ? way : 2 - way);
    return Mix(color, Color{color.r * DARKER, color.g * DARKER, color.b * DARKER, color.a}, share);
}

// --- Drawing --------------------------------------------------------------------------------------------------------

void Bar::Draw(QuadList& quads, float alpha) const {
    // Fill reads the border of this sprite, so without it nothing can be drawn.
    if (!pill) return;
    const Rectangle whole = rect.Area();
    const Rectangle room = whole.Grown(-edge);
    Fill(quads, whole, style::EDGE, alpha);
    for (int part = 0; part < parts; ++part)
        DrawPart(quads, room, part, alpha);
    if (cover > 0) {
        const Rectangle over = LeftPart(room, std::min(cover, 1.0F));
        Fill(quads, {over.x, over.y + over.height / 2, over.width, over.height / 2}, COVER, alpha);
    }
}

void Bar::DrawPart(QuadList& quads, const Rectangle& room, int part, float alpha) const {
    constexpr float GAP = 2;
    const auto number = static_cast<float>(parts);
    const auto place = static_cast<float>(part);
    const float width = (room.width - GAP * (number - 1)) / number;
    const Rectangle own{room.x + (width + GAP) * place, room.y, width, room.height};
    // With three parts and a share of 0.5, the product is 1.5: the first piece is full, the second
    // half full and the third empty.
    const float filled = std::clamp(share * number - place, 0.0F, 1.0F);
    const float pale = std::clamp(PaleShare() * number - place, 0.0F, 1.0F);

    Fill(quads, own, ground, alpha);
    if (pale > filled) Fill(quads, LeftPart(own, pale), PALE, alpha);
    if (filled <= 0) return;
    const Rectangle full = LeftPart(own, filled);
    Fill(quads, full, parts > 1 && part == 0 && filled < 1 ? firstPartColor : FillColor(), alpha);
    const float inset = own.height / 4;
    // The shortest filling of a piece that is wider than high is exactly four insets wide, and
    // gets no light.
    if (full.width > 4 * inset) {
        Fill(quads, {full.x + inset, full.y + own.height * 0.6F, full.width - 2 * inset, inset}, LIGHT, alpha);
    }
}

void Bar::Fill(QuadList& quads, const Rectangle& area, const Color& paint, float alpha) const {
    const Color seen = paint * tint;
    // Scales the sprite's top border to half the height of the area, so the ends stay round at any
    // height. That border must not be 0.
    const float unitsPerPixel = area.height / 2 / pill->border.top;
    DrawSliced(quads, transform.World(), area, *pill, unitsPerPixel, seen.WithAlpha(seen.a * alpha));
}

}  // namespace zandrel
