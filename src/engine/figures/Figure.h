#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>

#include "engine/draw/Color.h"
#include "engine/draw/Drawable.h"
#include "engine/draw/Sprite.h"
#include "engine/figures/Pose.h"
#include "engine/scene/Placement.h"

namespace zandrel {

/// Somebody with head, body, hands and feet, drawn as one: it sorts, fades and flashes as a whole. Its parts are those
/// of a drawing whose groups have joints; a drawing without them is shown as it is and moves in one piece. An
/// `Animator` with a set of `FigureMoves` on the same object lets it walk and fight.
class Figure final : public Drawable {
public:
    explicit Figure(const std::string& drawing = {});

    /// Another drawing, or another skin of it.
    void SetDrawing(const std::string& drawing);

    /// One flat shape in this colour, such as for somebody who is missing.
    void ShowShape(const Color& shape);

    Pose pose;
    bool facesLeft = false;
    /// Shows the back of its head.
    bool facesAway = false;
    /// What it carries is elsewhere: the part "hand-empty" takes the place of its hand, where its drawing has one.
    bool isEmptyHanded = false;
    /// Its blade leaves a white trace in the air.
    bool showsSlash = true;
    Color color = WHITE;
    /// Added wherever it is opaque.
    Color flash = CLEAR;
    /// A white line around it, so wide in world units.
    float edge = 0;
    /// Off the ground, where its shadow stays.
    float height = 0;

    Rectangle Bounds() const override;
    void Draw(QuadList& quads) const override;
    /// The same with its feet at another place, and fainter.
    void Draw(QuadList& quads, const Placement& ground, float alpha) const;
    /// The head alone, with its middle there and as large as that allows, such as beside a name.
    void DrawHead(QuadList& quads, const Placement& place, Vector2 size, float alpha) const;

private:
    struct Parts {
        std::array<SpritePtr, NUM_FIGURE_PARTS> all;
        SpritePtr headBack;
        SpritePtr emptyHand;  // none for most
    };

    Parts FindParts(const std::string& drawing) const;
    const Sprite& ShownSprite(const Parts& shown, FigurePart part) const;
    void DrawShape(QuadList& quads, const Placement& whole, const Color& tint, Pigment lit) const;
    void DrawParts(QuadList& quads, const Placement& whole, const Color& tint, Pigment lit) const;
    void DrawSlash(QuadList& quads, const Placement& whole, float alpha) const;

    Parts parts;
    Parts closeParts;  // the same with more pixels, of figures that are also shown very large
    SpritePtr plain;   // of a drawing without parts
    SpritePtr shadow;
    SpritePtr slash;
};

}  // namespace zandrel
