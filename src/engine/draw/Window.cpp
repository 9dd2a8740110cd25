#include "engine/draw/Window.h"

#include <SDL.h>
#include <algorithm>
#include <clocale>
#include <csignal>
#include <cstdlib>
#include <langinfo.h>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <thread>
#include <utility>

#include "core/LoggerBase.h"
#include "engine/draw/FrameRate.h"
#include "engine/draw/GlRenderer.h"
#include "engine/draw/PngFile.h"
#include "engine/draw/Screen.h"
#include "engine/draw/ScreenLight.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/draw/Texture.h"
#include "engine/input/Input.h"
#include "engine/input/SdlInput.h"
#include "engine/platform/Application.h"
#include "engine/scene/Scene.h"

namespace zandrel {
namespace {

[[noreturn]] void Fail(const std::string& sentence) {
    const std::string reason = SDL_GetError();
    throw std::runtime_error(reason.empty() ? sentence : sentence + " (" + reason + ")");
}

bool IsLocaleUnicode() {
    const locale_t locale = newlocale(LC_CTYPE_MASK, "", nullptr);
    if (!locale) return false;  // it is not installed
    const bool isUnicode = nl_langinfo_l(CODESET, locale) == std::string_view("UTF-8");
    freelocale(locale);
    return isUnicode;
}

/// While it lasts, the environment names a locale in which all accents can be typed. X11 composes only the letters of
/// the locale that it finds when the display is opened.
class TypingLocale {
public:
    TypingLocale() {
        if (isNeeded) setenv(NAME, "C.UTF-8", 1);
    }
    ~TypingLocale() {
        if (!isNeeded) return;
        before ? setenv(NAME, before->c_str(), 1) : unsetenv(NAME);
    }
    TypingLocale(const TypingLocale&) = delete;
    TypingLocale& operator=(const TypingLocale&) = delete;

private:
    static constexpr const char* NAME = "LC_ALL";

    const char* const found = std::getenv(NAME);
    const std::optional<std::string> before = found ? std::optional<std::string>(found) : std::nullopt;
    const bool isNeeded = !IsLocaleUnicode();
};

/// Mesa keeps compiled shaders in a file, and a full disk would end the program when it writes there. Ours are so few
/// that this gains no time.
void KeepShadersInMemory() {
    setenv("MESA_SHADER_CACHE_DISABLE", "true", 0);
}

/// A terminal that is closed ends the program as whoever asks it to end does, unless it was told to outlive it.
void EndWithTerminal() {
    if (std::signal(SIGHUP, [](int) { std::raise(SIGTERM); }) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);
}

void StartVideo() {
    KeepShadersInMemory();
    const TypingLocale locale;
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) Fail("There is no display to open a window on");
    EndWithTerminal();
}

/// Made maximised at once, or coming back so from a full screen, a window may end the connection to the display. So may
/// a picture of the former size, which is why nothing is drawn until the display has answered.
void MaximiseOnWayland(SDL_Window* window) {
    constexpr int LONGEST = 100;  // milliseconds; the size may stay as it is
    const auto size = [window] {
        std::pair<int, int> now;
        SDL_GetWindowSize(window, &now.first, &now.second);
        return now;
    };
    const auto before = size();
    SDL_MaximizeWindow(window);
    for (int waited = 0; waited < LONGEST && size() == before; ++waited) {
        SDL_Delay(1);
        SDL_PumpEvents();
    }
}

}  // namespace

void Window::Closer::operator()(SDL_Window* window) const {
    SDL_DestroyWindow(window);
}

Window::Window(Scene& shown, const std::string& title, Place place, const WindowShape& wanted)
    : scene(shown), isOnScreen(place == Place::ON_SCREEN), shape(wanted) {
    if (isOnScreen) FollowNeeds();  // it takes a while until there is something to draw on
    try {
        Open(title);
    } catch (...) {
        window.reset();
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        throw;
    }
    scene.renderer = renderer.get();
}

Window::~Window() {
    scene.renderer = nullptr;
    renderer.reset();
    SDL_GL_DeleteContext(context);
    window.reset();
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Window::Open(const std::string& title) {
    isOnScreen ? SDL_ResetHint(SDL_HINT_VIDEODRIVER)
               : SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    // The engine lets the mouse act as a finger itself.
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_ORIENTATIONS, "LandscapeLeft LandscapeRight");  // where the device can be turned
    SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");  // otherwise it cuts off what is long
    StartVideo();
    // Without a display SDL falls back to a driver that shows nothing.
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    if (isOnScreen && (driver == "offscreen" || driver == "dummy") && !SDL_getenv("SDL_VIDEODRIVER")) {
        SDL_ClearError();
        Fail("There is no display to open a window on");
    }

    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    MakeWindow(title);
    if (window) context = SDL_GL_CreateContext(window.get());
    if (!context) {
        Fail(
            "Drawing needs OpenGL ES 2; on Debian it comes with the packages libegl1, libgles2, libgl1 and libgl1-mesa-dri");
    }
    SDL_GL_SetSwapInterval(1);
    SDL_StopTextInput();
    FollowSize();
    renderer = std::make_unique<GlRenderer>(scene.screen, reader);
}

void Window::MakeWindow(const std::string& title) {
    auto flags = static_cast<Uint32>(SDL_WINDOW_OPENGL) | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    int width = scene.screen.width;
    int height = scene.screen.height;
    SDL_Rect free{};  // of the desktop, beside its bars
    if (isOnScreen && SDL_GetDisplayUsableBounds(0, &free) == 0) {
        width = shape.width > 0 ? std::min(shape.width, free.w) : free.w;
        height = shape.height > 0 ? std::min(shape.height, free.h) : free.h;
    }
    fullScreen = scene.screen.fullScreen;
    const bool isMaximisedLater = IsMaximisedLater();
    if (isOnScreen && shape.isMaximised && !isMaximisedLater) flags |= SDL_WINDOW_MAXIMIZED;
    if (fullScreen) flags |= SDL_WINDOW_FULLSCREEN_DESKTOP;
    constexpr int ANYWHERE = SDL_WINDOWPOS_CENTERED;
    window.reset(SDL_CreateWindow(title.c_str(), ANYWHERE, ANYWHERE, width, height, flags));
    if (window && isMaximisedLater) MaximiseOnWayland(window.get());
}

bool Window::IsMaximisedLater() const {
    return shape.isMaximised && !fullScreen && SDL_GetCurrentVideoDriver() == std::string_view("wayland");
}

/// Full screen and the taskbar are no shapes of their own: the window comes back from there as it was.
void Window::FollowShape() {
    const Uint32 flags = SDL_GetWindowFlags(window.get());
    isMinimised = (flags & SDL_WINDOW_MINIMIZED) != 0;
    scene.renderer = isMinimised ? nullptr : renderer.get();
    if (isMinimised || (flags & SDL_WINDOW_FULLSCREEN) != 0) return;
    shape.isMaximised = (flags & SDL_WINDOW_MAXIMIZED) != 0;
    if (!shape.isMaximised) SDL_GetWindowSize(window.get(), &shape.width, &shape.height);
}

void Window::FollowSize() {
    int width = 0;
    int height = 0;
    SDL_GL_GetDrawableSize(window.get(), &width, &height);
    Screen& screen = scene.screen;
    if (width > 0 && height > 0 && (width != screen.width || height != screen.height)) screen.Resize(width, height);
    float pixelsPerInch = 0;
    if (SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(window.get()), nullptr, &pixelsPerInch, nullptr) == 0 &&
        pixelsPerInch > 0) {
        screen.pixelsPerInch = pixelsPerInch;
    }
    constexpr int USUAL_FRAMES = 60;  // a second
    SDL_DisplayMode mode{};
    const bool isKnown = SDL_GetWindowDisplayMode(window.get(), &mode) == 0 && mode.refresh_rate > 0;
    shortestFrame = std::chrono::duration<double>(1.0 / (isKnown ? mode.refresh_rate : USUAL_FRAMES));
}

void Window::FollowWishes() {
    if (fullScreen != scene.screen.fullScreen) {
        fullScreen = scene.screen.fullScreen;
        const bool isMaximisedLater = IsMaximisedLater();
        if (isMaximisedLater) SDL_RestoreWindow(window.get());
        SDL_SetWindowFullscreen(window.get(), fullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
        if (isMaximisedLater) {
            MaximiseOnWayland(window.get());
        } else if (shape.isMaximised && !fullScreen) {
            SDL_MaximizeWindow(window.get());  // SDL forgets it where a full screen does not count as maximised
        }
    }
    const bool staysOn = SDL_IsScreenSaverEnabled() == SDL_FALSE;
    if (staysOn != scene.System<ScreenLight>().staysOn) staysOn ? SDL_EnableScreenSaver() : SDL_DisableScreenSaver();
    const auto& caret = scene.input.caret;
    if (!caret) {
        if (SDL_IsTextInputActive()) SDL_StopTextInput();
        return;
    }
    const auto top = static_cast<int>(static_cast<float>(scene.screen.height) - caret->y - caret->height);
    const SDL_Rect place{static_cast<int>(caret->x), top, static_cast<int>(caret->width),
                         static_cast<int>(caret->height)};
    SDL_SetTextInputRect(&place);
    if (!SDL_IsTextInputActive()) SDL_StartTextInput();
}

void Window::TakeEvents(Application& application) {
    FollowWishes();
    bool isChanged = false;
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        application.Handle(event);
        isChanged = isChanged || event.type == SDL_WINDOWEVENT;
        if (event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) FollowSize();
        if (auto input = TranslateInput(event, scene.screen)) scene.input.Add(std::move(*input));
        if (event.type == SDL_TEXTEDITING_EXT) SDL_free(event.editExt.text);
    }
    if (isChanged) FollowShape();
}

void Window::Raise() {
    if (isMinimised) SDL_RestoreWindow(window.get());
    SDL_RaiseWindow(window.get());
}

void Window::Present() {
    if (scene.renderer) SDL_GL_SwapWindow(window.get());
    const bool isLoading = isOnScreen && scene.System<FrameRate>().isLoading;
    Guard(scene.logger, "Window.FollowNeeds", [this, isLoading] {
        FollowNeeds();
        renderer->ForgetUnseen();
        if (isLoading) return;
        PreparePages();
        if (!preparing && reader.IsDone()) firstDraws.DrawNext(*renderer);
    });
    if (isOnScreen) isLoading ? WaitForAnswers() : WaitForDisplay();
}

void Window::FollowNeeds() {
    if (numNeeds == scene.sprites.NumNeeds()) return;
    numNeeds = scene.sprites.NumNeeds();
    std::vector<std::shared_ptr<const Texture>> missing;
    for (const SpriteIndex::Page& page : scene.sprites.Pages()) {
        if (page.isNeeded && !(renderer && renderer->IsKnown(*page.texture))) missing.push_back(page.texture);
        if (!page.isNeeded && page.texture == preparing) preparing.reset();
        if (renderer) renderer->SetNeeded(*page.texture, page.isNeeded);
    }
    reader.ReadAhead(std::move(missing));
}

/// What is not seen yet gets a small share of a player's time.
void Window::PreparePages() {
    constexpr int SHARE = 8;
    constexpr std::chrono::steady_clock::duration LONGEST = std::chrono::milliseconds(6);
    const auto start = std::chrono::steady_clock::now();
    const auto end = start + std::min((start - std::exchange(lastPreparation, start)) / SHARE, LONGEST);
    do {
        if (!preparing) preparing = reader.FindRead();
        if (!preparing) break;
        if (!renderer->PreparePart(*preparing)) preparing.reset();
    } while (std::chrono::steady_clock::now() < end);
}

/// Who waits for the game wants it to begin, more than to see each step of the picture that says so.
void Window::WaitForAnswers() {
    using std::chrono::steady_clock;
    constexpr steady_clock::duration BETWEEN_LOOKS = std::chrono::milliseconds(1);
    constexpr steady_clock::duration LONGEST_REST = std::chrono::milliseconds(50);
    const auto now = steady_clock::now();
    if (scene.renderer) {
        const auto drawing = now - lastFrame;
        const auto left = std::chrono::duration_cast<steady_clock::duration>(shortestFrame) - drawing;
        nextFrame = now + std::max(left, std::min(drawing, LONGEST_REST));
    }
    const bool isDue = now >= nextFrame;
    isDue ? void(lastFrame = now) : std::this_thread::sleep_for(BETWEEN_LOOKS);
    scene.renderer = isDue && !isMinimised ? renderer.get() : nullptr;
}

// Many displays wait by themselves; then hardly anything is left to wait for.
void Window::WaitForDisplay() {
    constexpr double SLACK = 0.95;  // never slower than the display
    const int target = scene.System<FrameRate>().target;
    const bool isLimited = target != FrameRate::UNLIMITED;
    if ((SDL_GL_GetSwapInterval() != 0) != isLimited) SDL_GL_SetSwapInterval(isLimited ? 1 : 0);
    const std::chrono::duration<double> wanted(target > 0 ? 1.0 / target : 0);
    const auto shortest = std::max(shortestFrame * SLACK, wanted);
    scene.renderer = isMinimised ? nullptr : renderer.get();
    if (isLimited) {
        std::this_thread::sleep_until(lastFrame + std::chrono::duration_cast<std::chrono::nanoseconds>(shortest));
    }
    lastFrame = std::chrono::steady_clock::now();
}

void Window::Finish() const {
    renderer->Finish();
}

int Window::NumDrawCalls() const {
    return renderer->NumDrawCalls();
}

std::size_t Window::TextureMemory() const {
    return renderer->TextureMemory();
}

void Window::SavePng(const std::filesystem::path& file) const {
    WritePng(file, scene.screen.width, scene.screen.height, renderer->ReadWindow());
}

}  // namespace zandrel
