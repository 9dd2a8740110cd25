/*
 * Keeps an ordered list of fonts and picks one for each character. Each change of the fonts raises
 * the version, which shows that earlier choices may be stale.
 */
#include "engine/text/FontFamily.h"

#include <algorithm>
#include <unicode/uchar.h>

#include "engine/text/InstalledFonts.h"

namespace zandrel {

void FontFamily::Add(FontPtr font) {
    fonts.push_back(std::move(font));
    ++version;
}

void FontFamily::AddFallback(FontPtr font) {
    if (std::find(fonts.begin(), fonts.end(), font) != fonts.end()) return;
    // Right behind the first font, so the fallback added last is asked before earlier ones.
    fonts.insert(fonts.empty() ? fonts.end() : fonts.begin() + 1, std::move(font));
    ++version;
}

void FontFamily::Remove(const FontPtr& font) {
    std::erase(fonts, font);
    ++version;
}

void FontFamily::SetIdeographs(FontPtr font) {
    ideographs = std::move(font);
    ++version;
}

const Font* FontFamily::FontFor(char32_t character, bool asEmoji) const {
    const bool isIdeograph = ideographs && u_hasBinaryProperty(static_cast<UChar32>(character), UCHAR_IDEOGRAPHIC);
    if (isIdeograph && ideographs->Has(character)) return ideographs.get();
    const Font* other = nullptr;
    for (const FontPtr& font : fonts) {
        if (!font->Has(character)) continue;
        // A font of the other kind is only remembered, as a later one may match: asEmoji passes
        // over a plain font for a coloured one behind it.
        if (font->IsColored() == asEmoji) return font.get();
        if (!other) other = font.get();
    }
    if (!other && others) other = others->FindFor(character);
    return other || fonts.empty() ? other : fonts.front().get();
}

}  // namespace zandrel
