/*
 * Opens one face of a font through HarfBuzz and works out its line metrics once, in the
 * constructor. Open hands out shared pointers only, which shared_from_this relies on. The blob
 * with the raw bytes lives as long as the font.
 */
#include "engine/text/Font.h"

#include <hb-ot.h>
#include <hb.h>
#include <stdexcept>

namespace zandrel {

std::shared_ptr<const Font> Font::Open(const std::filesystem::path& file, unsigned face) {
    return std::shared_ptr<const Font>(new Font(file, face));
}

Font::Font(const std::filesystem::path& file, unsigned ownFace)
    : bytes(hb_blob_create_from_file(file.c_str())), face(ownFace) {
    hb_face_t* opened = hb_face_create(bytes, face);
    // HarfBuzz answers unreadable data with an empty face, not null, so the glyph count tells.
    const bool usable = face < hb_face_count(bytes) && hb_face_get_glyph_count(opened) > 0;
    if (usable) shapes = hb_font_create(opened);
    hb_face_destroy(opened);
    if (!usable) {
        // The destructor does not run when a constructor throws.
        hb_blob_destroy(bytes);
        throw std::runtime_error(file.string() + " holds no font with the number " + std::to_string(face));
    }
    hb_font_make_immutable(shapes);
    colored = hb_ot_color_has_png(hb_font_get_face(shapes)) != 0;
    hb_font_extents_t line{};
    hb_font_get_h_extents(shapes, &line);
    // Stays when the font states no capital height; ascent and descent are then the font's own.
    // With 1000, -200, capitals of 700 and 1000 units they become 0.95 and 0.25, which leaves 0.25
    // above and below the capitals.
    hb_position_t capitals = line.ascender + line.descender;
    hb_ot_metrics_get_position(shapes, HB_OT_METRICS_TAG_CAP_HEIGHT, &capitals);
    const auto size = static_cast<float>(hb_face_get_upem(hb_font_get_face(shapes)));
    ascent = static_cast<float>(line.ascender - line.descender + capitals) / 2 / size;
    descent = static_cast<float>(line.ascender - line.descender - capitals) / 2 / size;
}

Font::~Font() {
    hb_font_destroy(shapes);
    hb_blob_destroy(bytes);
}

bool Font::Has(char32_t character) const {
    hb_codepoint_t glyph = 0;
    return hb_font_get_nominal_glyph(shapes, character, &glyph) != 0;
}

std::span<const char> Font::Bytes() const {
    unsigned length = 0;
    const char* first = hb_blob_get_data(bytes, &length);
    return {first, length};
}

}  // namespace zandrel
