#pragma once

#include <filesystem>
#include <memory>
#include <string>

namespace zandrel {

enum class ContentKind { ANY, DATA, PICTURE, SOUND, FONT };

/// The kind that a file of this name holds, by its ending; what is not known otherwise is data.
ContentKind KindOfFile(const std::filesystem::path& path);
/// Its name in reports, such as "picture".
const char* NameOf(ContentKind kind);

/// One file of the game's content, found by its name.
struct ContentFile {
    static constexpr ContentKind KIND = ContentKind::ANY;

    std::string name;  // with "/" between folders and without the ending
    ContentKind kind = ContentKind::DATA;
    std::filesystem::path path;

    /// All that it holds, which may be nothing. Throws when it cannot be read.
    std::string Bytes() const;

    /// Loaded as itself, for callers that want it on this machine and read it later.
    static std::shared_ptr<const ContentFile> Read(const ContentFile& file) {
        return std::make_shared<const ContentFile>(file);
    }
};

}  // namespace zandrel
