#pragma once

#include <vector>

#include "engine/text/Font.h"

struct _FcCharSet;
struct _FcFontSet;
struct _FcPattern;

namespace zandrel {

/// Whatever fonts the system has, for letters that those of the game lack. They are read when the first one is missed.
class InstalledFonts {
public:
    InstalledFonts() = default;
    ~InstalledFonts();
    InstalledFonts(const InstalledFonts&) = delete;
    InstalledFonts& operator=(const InstalledFonts&) = delete;

    /// The one that looks most like ours; none when no font has the letter. It lasts as long as this object.
    const Font* FindFor(char32_t letter);

private:
    struct Entry {
        _FcPattern* description;
        FontPtr font;  // once it was asked for
        bool isTried = false;
    };

    void ReadList();
    static void Open(Entry& entry);

    bool isRead = false;
    _FcFontSet* list = nullptr;
    _FcCharSet* letters = nullptr;  // that any of them has
    std::vector<Entry> entries;     // the best ones first
};

}  // namespace zandrel
