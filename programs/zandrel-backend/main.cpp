#include <atomic>
#include <chrono>
#include <csignal>
#include <thread>

#include "backend/LocalBackend.h"
#include "core/Clock.h"
#include "core/CommandLine.h"
#include "core/LoggerBase.h"
#include "hosting/ResourceFolder.h"
#include "system/Folders.h"

namespace zandrel {
namespace {

std::atomic<bool> isEnding = false;

void Serve(const BackendSettings& settings) {
    std::signal(SIGTERM, [](int) { isEnding = true; });
    std::signal(SIGINT, [](int) { isEnding = true; });
    ConsoleLogger logger;
    const SystemClock clock;
    LocalBackend backend(settings, clock, logger);
    Print((backend.IsOwn() ? "Players come in at " : "A backend runs already: ") + backend.Address() + "\n");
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
    return line.Run(count, words, [&] {
        settings.folder = data;
        settings.port = static_cast<std::uint16_t>(port);
        zandrel::Serve(settings);
    });
}
