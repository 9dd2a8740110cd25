/*
 * Reads and writes whole files, and lists files by extension. WriteFile compares first, then sends
 * the bytes through WriteInto to a neighbouring ".part" file and renames that over the target.
 * Failures end in Fail, which throws with the path and the reason.
 */
#include "core/Files.h"

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <fstream>
#include <sstream>
#include <stdexcept>
#include <system_error>

namespace zandrel {
namespace {

[[noreturn]] void Fail(const char* what, const std::filesystem::path& path, const std::error_code& reason) {
    throw std::runtime_error(what + path.string() + ": " + reason.message());
}

// Streams may fail without setting errno; EIO then stands in, since code 0 would read as success.
// Callers clear errno beforehand so that no older error is reported.
std::error_code LastError() {
    return {errno == 0 ? EIO : errno, std::generic_category()};
}

void WriteInto(const std::filesystem::path& target, std::string_view bytes, const std::filesystem::path& wanted) {
    errno = 0;
    std::ofstream file(target, std::ios::binary);
    file.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
    // Buffered bytes may reach the disk only here, so the stream is checked after closing. The
    // reason is taken before the removal, which may change errno.
    file.close();
    if (file) return;
    const std::error_code reason = LastError();
    if (target != wanted) std::remove(target.c_str());
    Fail("Cannot write ", wanted, reason);
}

}  // namespace

std::string ReadFile(const std::filesystem::path& path) {
    errno = 0;
    std::ifstream file(path, std::ios::binary);
    std::ostringstream text;
    // Inserting an empty buffer sets the failbit of `text`, so without the peek an empty file
    // would count as unreadable.
    if (file.peek() != std::ifstream::traits_type::eof()) text << file.rdbuf();
    if (!file.is_open() || file.bad() || !text) Fail("Cannot read ", path, LastError());
    return std::move(text).str();
}

std::vector<std::filesystem::path> FilesBelow(const std::filesystem::path& folder, std::string_view extension) {
    std::vector<std::filesystem::path> files;
    if (!std::filesystem::exists(folder)) return files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (entry.is_regular_file() && entry.path().extension() == extension) files.push_back(entry.path());
    }
    // Directory iteration has no specified order.
    std::sort(files.begin(), files.end());
    return files;
}

void WriteFile(const std::filesystem::path& path, std::string_view bytes) {
    std::error_code error;
    const std::filesystem::file_status present = std::filesystem::symlink_status(path, error);
    const bool isFile = std::filesystem::is_regular_file(present);
    if (isFile && std::filesystem::file_size(path, error) == bytes.size() && ReadFile(path) == bytes) return;

    // False also means that the folders already exist, so `error` decides.
    if (path.has_parent_path() && !std::filesystem::create_directories(path.parent_path(), error) && error)
        Fail("Cannot write ", path, error);
    if (std::filesystem::exists(present) && !isFile) {
        WriteInto(path, bytes, path);  // a device or a link, whose place no file must take
        return;
    }
    std::filesystem::path part = path;
    part += ".part";
    WriteInto(part, bytes, path);
    std::filesystem::rename(part, path, error);
    if (error) Fail("Cannot write ", path, error);
}

}  // namespace zandrel
