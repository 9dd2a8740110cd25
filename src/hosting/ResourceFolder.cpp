/*
 * Turns relative paths into the contents of files in one folder, and map names into castle
 * templates. ReadMap goes through Read, so the same limits on paths hold for both.
 */
#include "hosting/ResourceFolder.h"

#include "core/Files.h"
#include "protocol/ByteBuffer.h"
#include "system/Folders.h"

namespace zandrel {

std::filesystem::path ResourceFolder::BesideProgram() {
    return ProgramFolder().parent_path() / "data" / "Resources";
}

std::optional<std::string> ResourceFolder::Read(std::string_view path) const {
    const std::filesystem::path relative = std::filesystem::path(path).lexically_normal();
    // Normalising first brings any surplus ".." to the front: "maps/../../x" becomes "../x" and is
    // refused, whereas "maps/../x" becomes "x".
    if (relative.empty() || relative.is_absolute() || *relative.begin() == "..") return std::nullopt;
    const std::filesystem::path file = folder / relative;
    if (!std::filesystem::is_regular_file(file)) return std::nullopt;
    return ReadFile(file);
}

std::unique_ptr<CastleTemplate> ResourceFolder::ReadMap(const std::string& name) const {
    constexpr int MAP_FILE_VERSION = 0;
    constexpr std::string_view EXTENSION = ".bytes";
    std::string path = "CastleTemplates/" + name;
    if (!name.ends_with(EXTENSION)) path += EXTENSION;
    const std::optional<std::string> bytes = Read(path);
    // A missing file and an empty one both give null; other contents go to the parser.
    if (!bytes || bytes->empty()) return nullptr;
    ByteBuffer buffer =
        ByteBuffer::Wrap(std::span(reinterpret_cast<const std::uint8_t*>(bytes->data()), bytes->size()));
    return std::make_unique<CastleTemplate>(CastleTemplate::ReadFrom(buffer, MAP_FILE_VERSION));
}

}  // namespace zandrel
