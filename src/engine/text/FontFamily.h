#pragma once

#include <vector>

#include "engine/text/Font.h"

namespace zandrel {

class InstalledFonts;

/// What a text is written with: each character is shown by the first font that has it.
class FontFamily {
public:
    const std::vector<FontPtr>& Fonts() const { return fonts; }

    // Texts that are shown already follow these.

    void Add(FontPtr font);
    /// Puts a font in front of all that stand in for the first one, unless it is there already.
    void AddFallback(FontPtr font);
    void Remove(const FontPtr& font);
    /// Shows the signs that China, Korea and Japan write differently before all other fonts do. None: it has no say.
    void SetIdeographs(FontPtr font);
    /// How often the fonts have changed.
    unsigned Version() const { return version; }

    /// A coloured font has its turn last, but first `asEmoji`. The first font when none has the character; none when
    /// there are no fonts.
    const Font* FontFor(char32_t character, bool asEmoji = false) const;

    /// Whom to ask for a letter that none of the fonts has; nobody at first.
    InstalledFonts* others = nullptr;

    /// Every pixel is wholly filled or empty, as fonts made of pixels want it.
    bool sharp = false;

private:
    std::vector<FontPtr> fonts;
    FontPtr ideographs;
    unsigned version = 0;
};

}  // namespace zandrel
