#pragma once

#include <optional>
#include <vector>

#include "engine/draw/Color.h"
#include "engine/scene/Placement.h"
#include "engine/scene/Rectangle.h"

namespace zandrel {

class Font;
class GlyphAtlas;
class QuadList;
class TextLayout;

/// How letters are coloured. Lengths are units of the layout.
struct TextPaint {
    Color color = WHITE;
    float weight = 0;  // how much stouter letters are on each side than their font has them
    /// Whose letters that concerns: those of others are bold already. None: all.
    const Font* thinFont = nullptr;
    float outline = 0;  // how far it reaches around each letter
    Color outlineColor = BLACK;
    bool underlined = false;
    /// Every pixel is wholly filled or empty.
    bool sharp = false;
};

/// The letters of a text as pixels, drawn at the size at which they are seen.
class TextPicture {
public:
    /// The layout is another one now.
    void Forget() { made = {}; }

    /// `place` is where the origin of the layout comes to lie.
    void Draw(QuadList& quads, const Placement& place, const TextLayout& layout, const TextPaint& paint,
              GlyphAtlas& atlas);

private:
    struct Letter {
        Rectangle pixels;            // from the origin
        Rectangle part;              // of the page
        std::optional<Color> color;  // of its own
    };
    /// What the letters were made for.
    struct Making {
        unsigned page = 0;
        float scale = 0;  // pixels for a unit; 0: nothing was made
        float weight = 0;
        float outline = 0;
        bool sharp = false;

        bool operator==(const Making& other) const = default;
    };

    void ChooseScale(float wanted, float largest);
    void Make(const TextLayout& layout, const TextPaint& paint, GlyphAtlas& atlas);
    void MakeLetters(const TextLayout& layout, const TextPaint& paint, GlyphAtlas& atlas);

    Making made;
    std::vector<Letter> letters;
    std::vector<Letter> outlines;
    float scale = 0;
    float lastWanted = 0;
};

}  // namespace zandrel
