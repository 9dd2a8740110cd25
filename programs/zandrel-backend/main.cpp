#include <atomic>
#include <chrono>
#include <csignal>
#include <ctime>
#include <filesystem>
#include <stdexcept>
#include <string>
#include <string_view>
#include <sys/stat.h>
#include <thread>
#include <unistd.h>

#include "backend/LocalBackend.h"
#include "core/Clock.h"
#include "core/CommandLine.h"
#include "core/Format.h"
#include "core/LoggerBase.h"
#include "hosting/ResourceFolder.h"
#include "system/Folders.h"
#include "system/OpenFiles.h"
#include "system/net/OwnAddresses.h"

namespace zandrel {
namespace {

std::atomic<bool> isEnding = false;

/// In the folder of the game: a copy of the project has a script for it, one that was handed on only the program.
const char* GameCommand() {
    const std::filesystem::path project = ProgramFolder() / "../../..";
    return std::filesystem::exists(project / "play") ? "./play" : "bin/zandrel";
}

void TellWhereItIs(const LocalBackend& backend, const BackendSettings& settings) {
    if (!backend.IsOwn() && settings.isForNetwork) {
        throw std::runtime_error(
            "A game or another backend on this machine has the accounts open. Close it to let friends in.");
    }
    Print((backend.IsOwn() ? "Players come in at " : "A backend runs already at ") + backend.Address() + "\n");
    if (!settings.isForNetwork) return;
    const std::string port = backend.Address().substr(backend.Address().rfind(':') + 1);
    for (const std::string& address : OwnAddresses())
        Print(Format("Friends start: {0} --backend http://{1}:{2}\n", GameCommand(), address, port));
}

/// Matches are ended and booked whoever asks for it, also by closing the terminal, unless nohup told us to outlive it.
void EndWhenAsked() {
    const auto end = [](int) { isEnding = true; };
    std::signal(SIGTERM, end);
    std::signal(SIGINT, end);
    if (std::signal(SIGHUP, end) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);
}

/// In a plain file nothing else tells when a line was written. A terminal is read at once, and a service of the system
/// adds the times by itself.
class HostLogger final : public ConsoleLogger {
    void Log(std::string_view message, LogLevel level) override {
        ConsoleLogger::Log(isFile ? TimeNow() + std::string(message) : message, level);
    }

    static std::string TimeNow() {
        const std::time_t now = std::time(nullptr);
        std::tm local{};
        localtime_r(&now, &local);
        char text[32] = {};
        std::strftime(text, sizeof text, "%F %T ", &local);
        return text;
    }
    static bool IsPlainFile(int output) {
        struct stat kind {};
        return fstat(output, &kind) == 0 && S_ISREG(kind.st_mode);
    }

    const bool isFile = IsPlainFile(STDERR_FILENO);
};

void Serve(const BackendSettings& settings) {
    EndWhenAsked();
    HostLogger logger;
    const SystemClock clock;
    LocalBackend backend(settings, clock, logger);
    TellWhereItIs(backend, settings);
    while (!isEnding && backend.IsOwn()) {
        backend.Step();
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
}

}  // namespace
}  // namespace zandrel

int main(int count, char** words) {
    zandrel::BackendSettings settings;
    settings.resources = zandrel::ResourceFolder::BesideProgram();
    settings.mustKeep = true;
    std::string data = (zandrel::DataFolder() / "backend").string();
    int port = settings.port;
    zandrel::CommandLine line("zandrel-backend", "Keeps accounts and plays online matches for friends.");
    line.Text("--data", "FOLDER", data, "where accounts are kept");
    line.Number("--port", port, 0, 65535, "for HTTP; with 0 it takes free ones, for matches too");
    line.Flag("--lan", settings.isForNetwork, "lets in who is in the same local network");
    line.Flag("--developer", settings.isForDevelopers, "lets whoever plays on this machine change all accounts");
    return line.Run(count, words, [&] {
        settings.folder = data;
        settings.port = static_cast<std::uint16_t>(port);
        zandrel::AllowManyOpenFiles();
        zandrel::Serve(settings);
    });
}
