/*
 * Tells the kind of a file by its ending, gives kinds their names for reports, and reads a file's
 * bytes.
 */
#include "engine/content/ContentFile.h"

#include <utility>

#include "core/Files.h"

namespace zandrel {

ContentKind KindOfFile(const std::filesystem::path& path) {
    static constexpr std::pair<const char*, ContentKind> ENDINGS[] = {
        {".png", ContentKind::PICTURE}, {".jpg", ContentKind::PICTURE}, {".ogg", ContentKind::SOUND},
        {".wav", ContentKind::SOUND},   {".ttf", ContentKind::FONT},    {".otf", ContentKind::FONT},
        {".ttc", ContentKind::FONT},
    };
    // Only the last ending counts, and its case matters: "a.b.png" is a picture, "a.PNG" is data.
    const std::string own = path.extension().string();
    for (const auto& [ending, kind] : ENDINGS) {
        if (own == ending) return kind;
    }
    return ContentKind::DATA;
}

const char* NameOf(ContentKind kind) {
    // In the order of `ContentKind`, whose value is the index: a new kind needs its name at the
    // same place.
    static constexpr const char* NAMES[] = {"any", "data", "picture", "sound", "font"};
    return NAMES[static_cast<int>(kind)];
}

std::string ContentFile::Bytes() const {
    return ReadFile(path);
}

}  // namespace zandrel
