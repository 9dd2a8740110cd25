/*
 * Lists a folder once, when it is made, and from then on answers by name from memory. Files of
 * different kinds may share a name; two of one kind may not.
 */
#include "engine/content/ContentIndex.h"

#include <stdexcept>

namespace zandrel {

ContentIndex::ContentIndex(const std::filesystem::path& folder) {
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (!entry.is_regular_file()) continue;
        const std::filesystem::path& path = entry.path();
        // "Music/Lobby.ogg" below the folder becomes "Music/Lobby", with "/" on every platform.
        const std::string name = path.lexically_relative(folder).replace_extension().generic_string();
        const ContentKind kind = KindOfFile(path);
        const ContentFile* other = Find(name, kind);
        // `Find` may fall back to another kind, which is no clash.
        if (other && other->kind == kind) {
            throw std::runtime_error("Two files have one name: " + other->path.string() + " and " + path.string());
        }
        files[name].push_back({name, kind, path});
        ++size;
    }
}

const ContentFile* ContentIndex::Find(const std::string& name, ContentKind kind) const {
    const auto entry = files.find(name);
    if (entry == files.end()) return nullptr;
    for (const ContentFile& file : entry->second) {
        if (file.kind == kind || kind == ContentKind::ANY) return &file;
    }
    // Never empty, as a name is only entered together with a file.
    return &entry->second.front();
}

}  // namespace zandrel
