#pragma once

#include <filesystem>
#include <memory>
#include <span>

#include "engine/content/ContentFile.h"

struct hb_blob_t;
struct hb_font_t;

namespace zandrel {

/// One face of a font file. It never changes, so that anybody may share it. Sizes are shares of the font's size.
class Font : public std::enable_shared_from_this<Font> {
public:
    static constexpr ContentKind KIND = ContentKind::FONT;
    static std::shared_ptr<const Font> Read(const ContentFile& file) { return Open(file.path); }

    /// A collection holds several faces. Throws when the file holds no such font.
    static std::shared_ptr<const Font> Open(const std::filesystem::path& file, unsigned face = 0);
    ~Font();
    Font(const Font&) = delete;
    Font& operator=(const Font&) = delete;

    bool Has(char32_t character) const;
    /// Its glyphs are small pictures with colours of their own, as those of emoji are.
    bool IsColored() const { return colored; }

    /// From the baseline to the upper and to the lower edge of a line, which has its capitals in the middle; both are
    /// positive.
    float Ascent() const { return ascent; }
    float Descent() const { return descent; }

    // For shaping and drawing.

    hb_font_t* Shapes() const { return shapes; }
    std::span<const char> Bytes() const;
    unsigned Face() const { return face; }

private:
    Font(const std::filesystem::path& file, unsigned ownFace);

    hb_blob_t* bytes;
    unsigned face;
    hb_font_t* shapes = nullptr;
    bool colored = false;
    float ascent = 1;
    float descent = 0;
};

using FontPtr = std::shared_ptr<const Font>;

}  // namespace zandrel
