/*
 * Answers the game's questions about a desktop from system files, environment variables, the C
 * library and SDL. Where a source is missing, the answer is a plain default or an empty one and
 * not an exception. Answers are looked up anew at each call; the only thing kept is the clipboard
 * text of a run without video. Web addresses pass IsWebAddress before a browser is started.
 */
#include "engine/platform/Device.h"

#include <SDL.h>
#include <algorithm>
#include <cstdlib>
#include <ctime>
#include <curl/curl.h>
#include <fstream>
#include <ifaddrs.h>
#include <memory>
#include <net/if.h>
#include <spawn.h>
#include <sys/wait.h>
#include <system_error>
#include <thread>
#include <unistd.h>

#include "core/Text.h"
#include "system/Folders.h"

namespace zandrel {

namespace {

// A file that cannot be opened gives an empty line, which Model takes as a sign to use its
// default.
std::string FirstLine(const char* path) {
    std::string line;
    std::getline(std::ifstream(path), line);
    return RepairText(line);
}

// Adds to the list what it finds below the folder. A missing folder sets the error at once and
// adds nothing; an error on the way ends the walk but keeps what was found.
void AddFontFiles(const std::filesystem::path& folder, std::vector<std::filesystem::path>& files) {
    std::error_code error;
    const auto options = std::filesystem::directory_options::skip_permission_denied;
    std::filesystem::recursive_directory_iterator entry(folder, options, error);
    for (; !error && entry != std::filesystem::recursive_directory_iterator(); entry.increment(error)) {
        const std::string ending = entry->path().extension().string();
        if (ending == ".ttf" || ending == ".otf" || ending == ".ttc") files.push_back(entry->path());
    }
}

}  // namespace

bool IsWebAddress(const std::string& address) {
    const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> url(curl_url(), &curl_url_cleanup);
    // Without flags curl guesses no scheme, so "example.org" alone is refused.
    if (curl_url_set(url.get(), CURLUPART_URL, address.c_str(), 0) != CURLUE_OK) return false;
    // curl read only as far as the first null character, so whatever follows one was not checked.
    if (address.find('\0') != std::string::npos) return false;
    char* scheme = nullptr;
    if (curl_url_get(url.get(), CURLUPART_SCHEME, &scheme, 0) != CURLUE_OK) return false;
    const std::string name = scheme;
    curl_free(scheme);
    return name == "http" || name == "https";
}

std::string Device::Model() const {
    const std::string name = FirstLine("/sys/class/dmi/id/product_name");
    return name.empty() ? "Computer" : name;
}

std::string Device::OperatingSystem() const {
    std::ifstream release("/etc/os-release");
    static constexpr std::string_view KEY = "PRETTY_NAME=\"";
    for (std::string line; std::getline(release, line);) {
        // In PRETTY_NAME="Debian" the line has 20 characters and the key 13, which leaves 20 - 13
        // - 1 = 6 for the name without its closing quote.
        if (line.starts_with(KEY) && line.ends_with('"')) return line.substr(KEY.size(), line.size() - KEY.size() - 1);
    }
    return "Linux";
}

std::string Device::Platform() const {
    const std::string name = SDL_GetPlatform();
    return name == "Mac OS X" ? "MacOS" : name == "iOS" ? "IOS" : name;
}

std::string Device::CultureName() const {
    // The order in which the C library ranks them; an empty variable counts as unset.
    for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* value = std::getenv(variable);
        if (!value || !*value) continue;
        std::string name(value);  // such as ja_JP.UTF-8
        // ja_JP.UTF-8 is cut at the dot to ja_JP and becomes ja-JP below. Without a dot or @ the
        // search gives npos, which the minimum turns into the full length.
        name.resize(std::min(name.find_first_of(".@"), name.size()));
        // A plain C locale is a choice too: it ends the search, so a variable of lower rank is not
        // asked and the default holds.
        if (name == "C" || name == "POSIX") break;
        for (char& letter : name) {
            if (letter == '_') letter = '-';
        }
        return name;
    }
    return "en-US";
}

std::int64_t Device::LocalTime(std::int64_t utcMilliseconds) const {
    const std::time_t seconds = utcMilliseconds / 1000;
    std::tm local{};
    localtime_r(&seconds, &local);
    // The offset is the one in force at the given moment, summer time included. Two hours east of
    // UTC, 0 becomes 7,200,000.
    return utcMilliseconds + static_cast<std::int64_t>(local.tm_gmtoff) * 1000;
}

Reachability Device::NetworkReachability() const {
    ifaddrs* list = nullptr;
    if (getifaddrs(&list) != 0) return Reachability::NOT_REACHABLE;
    const std::unique_ptr<ifaddrs, decltype(&freeifaddrs)> owner(list, &freeifaddrs);
    for (const ifaddrs* entry = list; entry; entry = entry->ifa_next) {
        // Interfaces without an address are listed with a null pointer, which has to be tested
        // before the family.
        const bool hasAddress =
            entry->ifa_addr && (entry->ifa_addr->sa_family == AF_INET || entry->ifa_addr->sa_family == AF_INET6);
        const unsigned flags = entry->ifa_flags;
        // Loopback runs even on a machine without a network, so it does not count. Wireless and
        // mobile links are reported as local network too.
        if (hasAddress && (flags & IFF_RUNNING) && !(flags & IFF_LOOPBACK)) return Reachability::LOCAL_AREA_NETWORK;
    }
    return Reachability::NOT_REACHABLE;
}

std::vector<std::filesystem::path> Device::FontFiles() const {
    std::vector<std::filesystem::path> files;
    AddFontFiles(ProgramFolder().parent_path() / "data" / "Fonts", files);  // of a game that was handed on
    AddFontFiles("/usr/share/fonts", files);
    AddFontFiles("/usr/local/share/fonts", files);
    if (const char* home = std::getenv("HOME")) AddFontFiles(std::filesystem::path(home) / ".local/share/fonts", files);
    // Folders are listed in no fixed order; sorting makes the result the same from run to run.
    std::sort(files.begin(), files.end());
    return files;
}

std::string Device::ClipboardText() const {
    // SDL's clipboard belongs to its video part. SetClipboardText makes the same choice, so text
    // set without video is found again here.
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return clipboard;
    const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), &SDL_free);
    return text ? RepairText(text.get()) : std::string();
}

void Device::SetClipboardText(const std::string& text) {
    if (SDL_WasInit(SDL_INIT_VIDEO)) {
        SDL_SetClipboardText(text.c_str());
    } else {
        clipboard = text;
    }
}

bool Device::OpenWebAddress(const std::string& address) {
    if (!IsWebAddress(address)) return false;
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_addclosefrom_np(&actions, STDERR_FILENO + 1);  // our sockets are not the browser's
    std::string opener = "xdg-open";
    // The arguments must be writable, hence the copies. No shell reads the address; it arrives as
    // one argument.
    std::string argument = address;
    char* const arguments[] = {opener.data(), argument.data(), nullptr};
    pid_t child = 0;
    const int error = posix_spawnp(&child, opener.c_str(), &actions, nullptr, arguments, environ);
    posix_spawn_file_actions_destroy(&actions);
    // Only a failed start shows here. What xdg-open makes of the address later is not known to the
    // caller.
    if (error != 0) return false;
    // A child that nobody waits for stays in the process table after its end; the separate thread
    // waits so that the game need not.
    std::thread([child] { waitpid(child, nullptr, 0); }).detach();  // it may last as long as the browser
    return true;
}

}  // namespace zandrel
