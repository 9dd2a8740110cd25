#include <atomic>
#include <chrono>
#include <csignal>
#include <filesystem>
#include <stdexcept>
#include <thread>

#include "backend/LocalBackend.h"
#include "core/Clock.h"
#include "core/CommandLine.h"
#include "core/Format.h"
#include "core/LoggerBase.h"
#include "hosting/ResourceFolder.h"
#include "system/Folders.h"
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
    for (const std::string& address : OwnAddresses())
        Print(Format("Friends start: {0} --backend http://{1}:{2}\n", GameCommand(), address, settings.port));
}

/// Matches are ended and booked whoever asks for it, also by closing the terminal, unless nohup told us to outlive it.
void EndWhenAsked() {
    const auto end = [](int) { isEnding = true; };
    std::signal(SIGTERM, end);
    std::signal(SIGINT, end);
    if (std::signal(SIGHUP, end) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);
}

void Serve(const BackendSettings& settings) {
    EndWhenAsked();
    ConsoleLogger logger;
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
    std::string data = (zandrel::DataFolder() / "backend").string();
    int port = settings.port;
    zandrel::CommandLine line("zandrel-backend", "Keeps accounts and plays online matches for friends.");
    line.Text("--data", "FOLDER", data, "where accounts are kept");
    line.Number("--port", port, 1, 65535, "for HTTP");
    line.Flag("--lan", settings.isForNetwork, "lets in who is in the same local network");
    line.Flag("--developer", settings.isForDevelopers, "lets whoever plays on this machine change all accounts");
    return line.Run(count, words, [&] {
        settings.folder = data;
        settings.port = static_cast<std::uint16_t>(port);
        zandrel::Serve(settings);
    });
}
