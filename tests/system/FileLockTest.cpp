#include <filesystem>
#include <gtest/gtest.h>

#include "system/FileLock.h"

namespace zandrel {
namespace {

TEST(FileLockTest, AFileThatCannotBeWrittenCanBeLocked) {
    const auto program = std::filesystem::read_symlink("/proc/self/exe");  // which nobody can write while it runs
    FileLock lock(program);
    FileLock other(program);
    EXPECT_TRUE(lock.TryLock());
    EXPECT_FALSE(other.TryLock());
}

}  // namespace
}  // namespace zandrel
