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

// Nor does it wait for the disk, which may take seconds: SQLite calls one of these, and finds them before the system's.
extern "C" int fsync(int) {
    return 0;
}

extern "C" int fdatasync(int) {
    return 0;
}
