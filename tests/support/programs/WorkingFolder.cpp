#include <cstdio>
#include <unistd.h>

// Wherever a test program is started, it works in the project's folder.
namespace {
[[maybe_unused]] const bool IS_THERE = [] {
    if (chdir(PROJECT_FOLDER) == 0) return true;
    std::perror(PROJECT_FOLDER);
    return false;
}();
}  // namespace
