#include <charconv>
#include <cstdio>
#include <filesystem>
#include <stdexcept>
#include <string>
#include <vector>

#include "Gallery.h"
#include "Pages.h"
#include "core/Arrivals.h"
#include "core/Clock.h"
#include "core/LoggerBase.h"
#include "engine/audio/Sound.h"
#include "engine/audio/SoundMixer.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/draw/Window.h"
#include "engine/platform/Application.h"
#include "engine/platform/Folders.h"
#include "engine/scene/Scene.h"

namespace zandrel {
namespace {

constexpr const char* USAGE =
    "Usage: engine-gallery [--page N] [--png FILE]\n"
    "\n"
    "Shows what the engine can do, page by page. The keys F1 to F8 and the tabs turn the pages.\n"
    "\n"
    "  --page N     opens that page first, from 1 to 8\n"
    "  --png FILE   draws the page into a picture instead, without a display\n"
    "  --help       prints this\n";

struct Options {
    std::size_t page = 0;
    std::filesystem::path png;
    bool help = false;
};

std::size_t ReadPage(const std::string& text) {
    std::size_t number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    const bool isNumber = error == std::errc() && end == text.data() + text.size();
    if (!isNumber || number < 1 || number > Pages().size()) {
        throw std::invalid_argument("There is no page \"" + text + "\"");
    }
    return number - 1;
}

Options ReadOptions(const std::vector<std::string>& words) {
    Options options;
    for (std::size_t place = 0; place < words.size(); ++place) {
        const std::string& word = words[place];
        const auto value = [&]() -> const std::string& {
            if (++place == words.size()) throw std::invalid_argument(word + " needs a value");
            return words[place];
        };
        if (word == "--help") {
            options.help = true;
        } else if (word == "--page") {
            options.page = ReadPage(value());
        } else if (word == "--png") {
            options.png = value();
        } else {
            throw std::invalid_argument("There is no option \"" + word + "\"");
        }
    }
    return options;
}

void Play(std::size_t page) {
    ConsoleLogger logger;
    const SystemClock clock;
    Arrivals arrivals(logger);
    Scene scene(logger, clock, arrivals);
    scene.sprites.Load(ProgramFolder() / "../data/Resources/Art");
    scene.System<Sound>().SetOutput(std::make_unique<SoundMixer>(logger));
    OpenGallery(scene, page);

    Application application;
    Window window(scene, "Zandrel engine gallery");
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
    for (int frame = 0; frame < 2 * FRAMES_PER_SECOND; ++frame) {
        clock.Advance(1.0 / FRAMES_PER_SECOND);
        scene.Frame();
    }
    const Window window(scene, "Zandrel engine gallery", Window::Place::OFF_SCREEN);
    scene.Frame();
    window.SavePng(png);
}

void Run(const Options& options) {
    if (options.help) {
        std::fputs(USAGE, stdout);
    } else if (options.png.empty()) {
        Play(options.page);
    } else {
        DrawPage(options.page, options.png);
    }
}

}  // namespace
}  // namespace zandrel

int main(int count, char** words) {
    try {
        zandrel::Run(zandrel::ReadOptions({words + 1, words + count}));
    } catch (const std::invalid_argument& error) {
        std::fprintf(stderr, "%s\n\n%s", error.what(), zandrel::USAGE);
        return 2;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "engine-gallery: %s\n", error.what());
        return 1;
    }
    return 0;
}
