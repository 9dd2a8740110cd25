/*
 * Looks up the sprites of a figure and draws them as quads, posed by limb. SetDrawing fills either
 * a set of parts, with an optional closer set, or a single plain sprite. Each Draw reads these
 * together with the pose and the public fields: first the shadow, then a white edge if wanted, the
 * figure itself and last the slash. Later quads cover earlier ones, so this order matters.
 * Transforms multiply from the ground inwards, down to the joint of a limb.
 */
#include "engine/figures/Figure.h"

#include <algorithm>

#include "engine/draw/QuadList.h"
#include "engine/draw/SpriteDrawing.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/Scene.h"

namespace zandrel {

namespace {

using enum FigurePart;

// Indexed by the number of a FigurePart, so the order must match that enum.
constexpr const char* PART_NAMES[NUM_FIGURE_PARTS] = {"foot-far", "foot-near", "body", "off", "head", "hand"};
/// Where a drawing stands, as a share of its size, and where its arms begin, in world units above that.
constexpr Vector2 FEET{0.5F, 18.0F / 88};
constexpr Vector2 SHOULDERS{0, 0.3F};

/// Seen from behind, the hands are in front of the body and hidden by it.
constexpr std::array<FigurePart, NUM_FIGURE_PARTS> FROM_THE_FRONT{FOOT_FAR, FOOT_NEAR, BODY, OFF_HAND, HEAD, HAND};
constexpr std::array<FigurePart, NUM_FIGURE_PARTS> FROM_BEHIND{OFF_HAND, HAND, FOOT_FAR, FOOT_NEAR, BODY, HEAD};

// Shifts the rectangle so that the sprite's pivot falls on the origin of the place; turns and
// scales then act around the pivot.
void DrawAt(QuadList& quads, const Placement& place, const Sprite& sprite, const Color& tint, Pigment lit = {}) {
    const Vector2 size = sprite.Size();
    DrawSprite(quads, place, {-sprite.pivot.x * size.x, -sprite.pivot.y * size.y, size.x, size.y}, sprite, tint, lit);
}

}  // namespace

Figure::Figure(const std::string& drawing)
    : shadow(scene.sprites.Find("effects/shadow")), slash(scene.sprites.Find("effects/slash")) {
    if (!drawing.empty()) SetDrawing(drawing);
}

// The parts come first because the plain sprite is only looked up when there are none; so
// DrawShape never draws both.
void Figure::SetDrawing(const std::string& drawing) {
    SpriteIndex& sprites = scene.sprites;
    parts = FindParts(drawing);
    closeParts = FindParts("close/" + drawing);
    plain = !parts.headBack && sprites.Has(drawing) ? sprites.Find(drawing) : nullptr;
}

// Without a body the result is empty, and its null headBack tells the other methods that there are
// no parts.
Figure::Parts Figure::FindParts(const std::string& drawing) const {
    SpriteIndex& sprites = scene.sprites;
    if (!sprites.Has(drawing + "/body")) return {};
    const std::string emptyHand = drawing + "/hand-empty";
    Parts found{.all = {},
                .headBack = sprites.Find(drawing + "/head-back"),
                .emptyHand = sprites.Has(emptyHand) ? sprites.Find(emptyHand) : nullptr};
    for (std::size_t part = 0; part < NUM_FIGURE_PARTS; ++part)
        found.all[part] = sprites.Find(drawing + "/" + PART_NAMES[part]);
    return found;
}

// Black takes away the drawing's own colours, and the flash adds the flat one. Both former values
// are lost.
void Figure::ShowShape(const Color& shape) {
    color = BLACK;
    flash = shape;
}

Rectangle Figure::Bounds() const {
    // Only the top rises with the height: at height 1 it reaches from -0.5 to 3, so the shadow on
    // the ground stays inside.
    return transform.World().Bounds({-1.3F, -0.5F, 2.6F, 2.5F + height});
}

void Figure::Draw(QuadList& quads) const {
    Draw(quads, transform.World(), 1);
}

void Figure::Draw(QuadList& quads, const Placement& ground, float alpha) const {
    const Color tint = color.WithAlpha(color.a * alpha);
    DrawAt(quads, ground * Placement::Of({pose.whole.shift.x, 0}, 0, {1, 1}), *shadow, tint);
    // Standing left of the pose, the mirroring also turns round its shifts and turns, so one pose
    // serves both sides.
    const Placement side = Placement::Of({0, height}, 0, {facesLeft ? -1.0F : 1.0F, 1});
    const Placement whole = ground * side * Placement::Of(pose.whole.shift, pose.whole.turn, pose.whole.scale);
    const Pigment lit = flash == CLEAR ? Pigment() : Pigment(flash * WHITE.WithAlpha(tint.a));
    if (edge > 0) {
        const Color white = WHITE.WithAlpha(tint.a);
        // The offset is applied outside everything else, so neither pose nor mirroring changes the
        // width of the line. The figure drawn afterwards leaves just the rim visible.
        DrawEdge(edge, [&](Vector2 aside) { DrawShape(quads, Placement::Of(aside, 0, {1, 1}) * whole, white, white); });
    }
    DrawShape(quads, whole, tint, lit);
    if (showsSlash && pose.slash > 0) DrawSlash(quads, whole, tint.a);
}

void Figure::DrawShape(QuadList& quads, const Placement& whole, const Color& tint, Pigment lit) const {
    if (plain) DrawAt(quads, whole, *plain, tint, lit);
    if (parts.headBack) DrawParts(quads, whole, tint, lit);
}

void Figure::DrawHead(QuadList& quads, const Placement& place, Vector2 size, float alpha) const {
    const Sprite* head = plain ? plain.get() : parts.all[static_cast<std::size_t>(HEAD)].get();
    if (!head) return;
    // What is empty around the head in its drawing does not count.
    const Vector2 seen = head->visible.Size() * head->Size();
    // The smaller ratio fits both ways: a visible part of 0.5 by 0.4 in a size of 1 by 1 gives 2,
    // not 2.5.
    const float scale = std::min(size.x / seen.x, size.y / seen.y);
    const Vector2 middle = (head->visible.Centre() - head->pivot) * head->Size();
    DrawAt(quads, place * Placement::Of(middle * -scale, 0, {scale, scale}), *head, color.WithAlpha(color.a * alpha));
}

const Sprite& Figure::ShownSprite(const Parts& shown, FigurePart part) const {
    if (part == HEAD && facesAway) return *shown.headBack;
    if (part == HAND && isEmptyHanded && shown.emptyHand) return *shown.emptyHand;
    return *shown.all[static_cast<std::size_t>(part)];
}

void Figure::DrawParts(QuadList& quads, const Placement& whole, const Color& tint, Pigment lit) const {
    constexpr float MOST_PIXELS = 160;  // for one world unit, from which on the usual pictures are blurred
    // The pose's scale counts too: 100 pixels a unit at scale 2 make 200, enough for the closer
    // set.
    const bool isClose = closeParts.headBack && whole.yAxis.Length() * quads.pixelsPerUnit > MOST_PIXELS;
    const Parts& shown = isClose ? closeParts : parts;
    for (const FigurePart part : facesAway ? FROM_BEHIND : FROM_THE_FRONT) {
        const Limb& limb = pose[part];
        const Sprite& sprite = ShownSprite(shown, part);
        const Vector2 joint = (sprite.pivot - FEET) * sprite.Size();
        // The swing goes around the shoulders, the turn around the limb's own joint. With a limb
        // at rest SHOULDERS cancels out and the pivot lies at the joint, measured from the feet.
        const Placement place = whole * Placement::Of(SHOULDERS + limb.shift, limb.swing, {1, 1}) *
                                Placement::Of(joint - SHOULDERS, limb.turn, limb.scale);
        DrawAt(quads, place, sprite, tint, lit);
    }
}

void Figure::DrawSlash(QuadList& quads, const Placement& whole, float alpha) const {
    constexpr float TURN = 50;
    // As the slash goes from 0 to 1, the trace turns from 25 to -25. It keeps its full alpha up to
    // 0.5, then fades: at 0.75 half is left.
    const Placement place = whole * Placement::Of({0.05F, 0.35F}, TURN * (0.5F - pose.slash), {0.9F, 0.9F});
    DrawAt(quads, place, *slash, WHITE.WithAlpha(alpha * std::min(1.0F, 2 * (1 - pose.slash))));
}

}  // namespace zandrel
