#pragma once

#include "engine/draw/Sprite.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Style.h"

namespace zandrel {

/// How much there is of something, by its `color`. What is lost stays pale for a moment, so that one sees how much it
/// was.
class Bar final : public Graphic {
public:
    Bar();

    /// From 0 to 1.
    void SetShare(float newShare);
    /// Without a pale part.
    void SetShareAtOnce(float newShare);
    float Share() const { return share; }
    /// Up to where it is pale, when that is more than there is.
    float PaleShare() const;

    /// Goes to and fro between its colour and a darker one.
    void SetPulsing(bool isPulsing);
    bool IsPulsing() const { return pulsingSince >= 0; }

    /// Behind the part that is missing.
    Color ground = Color::Hex(0x1C3A44);
    /// How wide the dark line around it is.
    float edge = 2;
    /// Separate pieces, such as shots that fill up one after the other.
    int parts = 1;
    /// Of the first piece until it is full; the others keep theirs.
    Color firstPartColor = WHITE;
    /// What lies over it and is lost first, as a share of the whole width.
    float cover = 0;

    void Draw(QuadList& quads, float alpha) const override;

private:
    void DrawPart(QuadList& quads, const Rectangle& room, int part, float alpha) const;
    void Fill(QuadList& quads, const Rectangle& area, const Color& paint, float alpha) const;
    Color FillColor() const;

    SpritePtr pill;
    float share = 1;
    float shareBefore = 0;
    double lostAt = -1;  // scene time
    double pulsingSince = -1;
};

}  // namespace zandrel
