/*
 * Works out folders from the environment and the running process. DataFolder and CacheFolder share
 * OwnFolder, which prefers an absolute path from the variable, builds on HomeFolder otherwise, and
 * creates the result. ProgramFolder follows a link in /proc instead.
 */
#include "system/Folders.h"

#include <cstdlib>
#include <pwd.h>
#include <system_error>
#include <unistd.h>

namespace zandrel {

namespace {

std::filesystem::path HomeFolder() {
    const char* home = std::getenv("HOME");
    if (home && *home == '/') return home;
    const passwd* user = getpwuid(getuid());
    return user && user->pw_dir ? user->pw_dir : std::filesystem::temp_directory_path();
}

std::filesystem::path OwnFolder(const char* variable, const char* usual) {
    const char* chosen = std::getenv(variable);
    const bool valid = chosen && *chosen == '/';  // relative ones are to be ignored
    // With HOME=/home/me and no XDG_CACHE_HOME, the cache is /home/me/.cache/zandrel.
    std::filesystem::path folder = (valid ? chosen : HomeFolder() / usual) / "zandrel";
    std::error_code ignored;  // whoever writes there reports it
    // True only when the folder was made just now: the permissions of an existing one stay as they
    // are.
    if (std::filesystem::create_directories(folder, ignored)) {
        std::filesystem::permissions(folder, std::filesystem::perms::owner_all, ignored);
    }
    return folder;
}

}  // namespace

std::filesystem::path DataFolder() {
    return OwnFolder("XDG_DATA_HOME", ".local/share");
}

std::filesystem::path CacheFolder() {
    return OwnFolder("XDG_CACHE_HOME", ".cache");
}

std::filesystem::path ProgramFolder() {
    std::error_code unreadable;
    const std::filesystem::path program = std::filesystem::read_symlink("/proc/self/exe", unreadable);
    return unreadable ? std::filesystem::current_path() : program.parent_path();
}

}  // namespace zandrel
