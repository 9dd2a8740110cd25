#include "engine/content/ContentFile.h"

#include <fstream>
#include <iterator>
#include <stdexcept>
#include <utility>

namespace zandrel {

ContentKind KindOfFile(const std::filesystem::path& path) {
    static constexpr std::pair<const char*, ContentKind> ENDINGS[] = {
        {".png", ContentKind::PICTURE}, {".jpg", ContentKind::PICTURE}, {".ogg", ContentKind::SOUND},
        {".wav", ContentKind::SOUND},   {".ttf", ContentKind::FONT},    {".otf", ContentKind::FONT},
        {".ttc", ContentKind::FONT},
    };
    const std::string own = path.extension().string();
    for (const auto& [ending, kind] : ENDINGS) {
        if (own == ending) return kind;
    }
    return ContentKind::DATA;
}

const char* NameOf(ContentKind kind) {
    static constexpr const char* NAMES[] = {"any", "data", "picture", "sound", "font"};
    return NAMES[static_cast<int>(kind)];
}

std::string ContentFile::Bytes() const {
    std::ifstream stream(path, std::ios::binary);
    std::string bytes(std::istreambuf_iterator<char>(stream), {});
    if (!stream) throw std::runtime_error("The file of \"" + name + "\" cannot be read");
    return bytes;
}

}  // namespace zandrel
