#include <cstdio>
#include <cstdlib>
#include <unistd.h>

// Wherever a test program is started, it works in the project's folder, in English, and by the clock of Greenwich.
namespace {
[[maybe_unused]] const bool IS_THERE = [] {
    setenv("LC_ALL", "C", 1);
    setenv("TZ", "UTC", 1);
    if (chdir(PROJECT_FOLDER) == 0) return true;
    std::perror(PROJECT_FOLDER);
    return false;
}();
}  // namespace
