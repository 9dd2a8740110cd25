#include "engine/text/FontFamily.h"

#include <algorithm>

namespace zandrel {

void FontFamily::Add(FontPtr font) {
    fonts.push_back(std::move(font));
    ++version;
}

void FontFamily::AddFallback(FontPtr font) {
    if (std::find(fonts.begin(), fonts.end(), font) != fonts.end()) return;
    fonts.insert(fonts.empty() ? fonts.end() : fonts.begin() + 1, std::move(font));
    ++version;
}

void FontFamily::Remove(const FontPtr& font) {
    std::erase(fonts, font);
    ++version;
}

const Font* FontFamily::FontFor(char32_t character, bool asEmoji) const {
    const Font* other = nullptr;
    for (const FontPtr& font : fonts) {
        if (!font->Has(character)) continue;
        if (font->IsColored() == asEmoji) return font.get();
        if (!other) other = font.get();
    }
    return other || fonts.empty() ? other : fonts.front().get();
}

}  // namespace zandrel
