#pragma once

#include <filesystem>

namespace zandrel {

/// A lock that one holder at a time has, in this program or another one. It ends with its holder, however that ends.
class FileLock {
public:
    /// Makes the file and its folder when they are missing.
    explicit FileLock(const std::filesystem::path& file);
    ~FileLock();
    FileLock(const FileLock&) = delete;
    FileLock& operator=(const FileLock&) = delete;

    /// False when somebody else holds it.
    bool TryLock();

private:
    int descriptor;
};

}  // namespace zandrel
