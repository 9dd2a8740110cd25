/*
 * Opens a file and keeps its descriptor for the object's lifetime, so that an flock can be held on
 * it. TryLock returns at once instead of waiting, and closing the descriptor in the destructor
 * gives the lock up.
 */
#include "system/FileLock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <system_error>
#include <unistd.h>

namespace zandrel {

FileLock::FileLock(const std::filesystem::path& file) {
    std::error_code noFolder;
    std::filesystem::create_directories(file.parent_path(), noFolder);
    descriptor = open(file.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, S_IRUSR | S_IWUSR);
    if (descriptor >= 0) return;
    // Kept now, because the second open overwrites errno.
    const std::error_code reason(errno, std::generic_category());
    descriptor = open(file.c_str(), O_RDONLY | O_CLOEXEC);  // that is enough to lock it
    if (descriptor >= 0) return;
    if (noFolder) throw std::system_error(noFolder, file.parent_path().string());
    throw std::system_error(reason, file.string());
}

FileLock::~FileLock() {
    close(descriptor);
}

bool FileLock::TryLock() {
    return flock(descriptor, LOCK_EX | LOCK_NB) == 0;
}

}  // namespace zandrel
