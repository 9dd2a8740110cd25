/*
 * Reads and writes files as a whole. New content goes to a neighbour ending in .part, which takes
 * the place of the old file only once it is complete.
 */
#include "engine/platform/Files.h"

#include <fstream>
#include <iterator>
#include <stdexcept>

namespace zandrel {

std::string ReadFile(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    std::string bytes(std::istreambuf_iterator<char>(file), {});
    if (!file) throw std::runtime_error("Cannot read " + path.string());
    return bytes;
}

void WriteFile(const std::filesystem::path& path, std::string_view bytes) {
    if (path.has_parent_path()) std::filesystem::create_directories(path.parent_path());
    std::filesystem::path part = path;
    part += ".part";
    std::ofstream file(part, std::ios::binary);
    file << bytes;
    // Buffered bytes may reach the disk only now, so a full disk shows only after closing; the
    // test must come before the rename.
    file.close();
    if (!file) throw std::runtime_error("Cannot write " + path.string());
    std::filesystem::rename(part, path);
}

}  // namespace zandrel
