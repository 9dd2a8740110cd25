/*
 * Starts the gallery in one of two ways: Play opens a window and runs until the user quits, and
 * DrawPage writes a single picture of a page to a file. Both build the same scene and open the
 * same gallery, but Play follows the system's clock while DrawPage moves a clock by hand. The
 * command line decides between them and gives the page to begin with.
 */
#include <filesystem>
#include <string>

#include "Gallery.h"
#include "Pages.h"
#include "core/Arrivals.h"
#include "core/Clock.h"
#include "core/CommandLine.h"
#include "core/LoggerBase.h"
#include "engine/audio/Sound.h"
#include "engine/audio/SoundMixer.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/draw/Window.h"
#include "engine/platform/Application.h"
#include "engine/scene/Scene.h"
#include "system/Folders.h"

namespace zandrel {
namespace {

void Play(std::size_t page) {
    // The order of these locals matters: each is handed to later ones and, as locals end in
    // reverse, outlives them. The window goes before the scene it shows, and the logger last.
    ConsoleLogger logger;
    const SystemClock clock;
    Arrivals arrivals(logger);
    Scene scene(logger, clock, arrivals);
    scene.sprites.Load(ProgramFolder() / "../data/Resources/Art");
    Application application;
    Window window(scene, "Zandrel engine gallery");
    scene.System<Sound>().SetOutput(std::make_unique<SoundMixer>(logger));
    OpenGallery(scene, page);

    while (!application.HasQuit()) {
        window.TakeEvents(application);
        scene.Frame();
        window.Present();
    }
}

/// What the page shows after two seconds, whenever it is drawn.
void DrawPage(std::size_t page, const std::filesystem::path& png) {
    constexpr int FRAMES_PER_SECOND = 60;
    ConsoleLogger logger;
    ManualClock clock;
    Arrivals arrivals(logger);
    Scene scene(logger, clock, arrivals);
    scene.sprites.Load(ProgramFolder() / "../data/Resources/Art");
    OpenGallery(scene, page);
    // 120 steps of a sixtieth of a second, as fast as the machine can go. Since time comes from
    // the steps alone, a slow machine gets to the same moment as a quick one.
    for (int frame = 0; frame < 2 * FRAMES_PER_SECOND; ++frame) {
        clock.Advance(1.0 / FRAMES_PER_SECOND);
        scene.Frame();
    }
    const Window window(scene, "Zandrel engine gallery", Window::Place::OFF_SCREEN);
    // The clock stands still here, so this frame shows the same moment, now with a window to draw
    // into.
    scene.Frame();
    window.SavePng(png);
}

}  // namespace
}  // namespace zandrel

int main(int count, char** words) {
    int page = 1;
    std::string png;
    zandrel::CommandLine line("engine-gallery",
                              "Shows what the engine can do. The keys F1, F2 … and the tabs turn the pages.");
    // People count pages from 1, and the gallery from 0. The bounds make sure that the subtraction
    // below gives a valid index.
    line.Number("--page", page, 1, static_cast<int>(zandrel::Pages().size()), "opens this page first");
    line.Text("--png", "FILE", png, "draws the page into a picture instead, without a display");
    // Takes its variables by reference, so it sees what the command line has written into them and
    // not the defaults from above.
    return line.Run(count, words, [&] {
        const auto place = static_cast<std::size_t>(page - 1);
        png.empty() ? zandrel::Play(place) : zandrel::DrawPage(place, png);
    });
}
