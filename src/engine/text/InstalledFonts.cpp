/*
 * Asks fontconfig, on the first miss, for bold sans-serif fonts sorted by likeness, and opens one
 * only when a letter needs it. FindFor calls ReadList once and Open at most once per entry, so
 * failures are remembered as well.
 */
#include "engine/text/InstalledFonts.h"

#include <exception>
#include <fontconfig/fontconfig.h>
#include <span>
#include <utility>

namespace zandrel {

InstalledFonts::~InstalledFonts() {
    // Frees the descriptions too, to which the entries only point.
    if (list) FcFontSetDestroy(list);
    if (letters) FcCharSetDestroy(letters);
}

void InstalledFonts::ReadList() {
    FcPattern* wanted = FcPatternBuild(nullptr, FC_FAMILY, FcTypeString, "sans-serif", FC_WEIGHT, FcTypeInteger,
                                       FC_WEIGHT_BOLD, FC_SCALABLE, FcTypeBool, FcTrue, nullptr);
    if (!wanted) return;
    FcConfigSubstitute(nullptr, wanted, FcMatchPattern);
    FcDefaultSubstitute(wanted);
    FcResult result = FcResultMatch;
    // FcTrue drops fonts that add no letters to those before them; the character set gathers what
    // the list covers.
    list = FcFontSort(nullptr, wanted, FcTrue, &letters, &result);
    FcPatternDestroy(wanted);
    if (!list) return;
    for (FcPattern* description : std::span(list->fonts, static_cast<std::size_t>(list->nfont)))
        entries.push_back({description, nullptr});
}

const Font* InstalledFonts::FindFor(char32_t letter) {
    if (!std::exchange(isRead, true)) ReadList();
    if (!letters || !FcCharSetHasChar(letters, letter)) return nullptr;
    for (Entry& entry : entries) {
        FcCharSet* own = nullptr;
        const bool isKnown = FcPatternGetCharSet(entry.description, FC_CHARSET, 0, &own) == FcResultMatch;
        if (!isKnown || !FcCharSetHasChar(own, letter)) continue;
        if (!std::exchange(entry.isTried, true)) Open(entry);
        // The font may have failed to open or lack the letter after all; then the next entry has
        // its turn.
        if (entry.font && entry.font->Has(letter)) return entry.font.get();
    }
    return nullptr;
}

void InstalledFonts::Open(Entry& entry) {
    constexpr unsigned FACE = 0xFFFF;  // the upper half tells shapes of a variable font apart
    FcChar8* file = nullptr;
    int face = 0;
    if (FcPatternGetString(entry.description, FC_FILE, 0, &file) != FcResultMatch) return;
    FcPatternGetInteger(entry.description, FC_INDEX, 0, &face);
    try {
        // An index of 0x20001 opens face 1.
        entry.font = Font::Open(reinterpret_cast<const char*>(file), static_cast<unsigned>(face) & FACE);
    } catch (const std::exception&) {  // the next one may be readable
    }
}

}  // namespace zandrel
