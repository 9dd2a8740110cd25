#include <random>
#include <string>

#include "client/app/Client.h"
#include "client/app/ClientServices.h"
#include "core/Arrivals.h"
#include "core/Clock.h"
#include "core/CommandLine.h"
#include "engine/audio/Sound.h"
#include "engine/audio/SoundMixer.h"
#include "engine/content/Content.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/draw/Window.h"
#include "engine/platform/Application.h"
#include "engine/platform/Device.h"
#include "engine/platform/ProgramLog.h"
#include "system/Settings.h"
#include "engine/scene/Scene.h"
#include "hosting/ResourceFolder.h"
#include "system/Folders.h"
#include "system/net/HttpClient.h"

namespace zandrel {
namespace {

void Play() {
    ProgramLog logger;
    const SystemClock clock;
    Arrivals arrivals(logger);
    HttpClient http(arrivals);
    Settings settings(logger, DataFolder() / "settings");
    Device device;
    const std::filesystem::path resourcePath = ResourceFolder::BesideProgram();
    Content content(arrivals, http, logger, resourcePath, CacheFolder() / "content");
    const ResourceFolder resources(resourcePath);
    std::random_device chance;
    ClientServices services{content, http, settings, device, resources, [&chance] {
                                return std::uint64_t{chance()} << 32U | chance();
                            }};

    Scene scene(logger, clock, arrivals);
    scene.random = Random(services.matchSeed());
    scene.sprites.Load(resourcePath / "Art");
    Application application;
    services.application = &application;
    Window window(scene, "Zandrel");
    scene.System<Sound>().SetOutput(std::make_unique<SoundMixer>(logger));
    StartClient(scene, services);

    while (!application.HasQuit()) {
        window.TakeEvents(application);
        scene.Frame();
        window.Present();
    }
}

}  // namespace
}  // namespace zandrel

int main(int count, char** words) {
    zandrel::CommandLine line("zandrel", "Opens the game.");
    return line.Run(count, words, [] { zandrel::Play(); });
}
