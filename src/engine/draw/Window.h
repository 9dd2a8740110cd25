#pragma once

#include <chrono>
#include <filesystem>
#include <memory>
#include <string>

#include "engine/draw/FirstDraws.h"
#include "engine/draw/PictureReader.h"

struct SDL_Window;
union SDL_Event;

namespace zandrel {

class Application;
class GlRenderer;
class Input;
class Scene;
struct Screen;

/// What a window takes of the desktop: at first as much as there is.
struct WindowShape {
    // While it is not maximised; 0: as much as fits.
    int width = 0;
    int height = 0;
    bool isMaximised = true;

    bool operator==(const WindowShape&) const = default;
};

/// The window of the game, or a picture off screen that nobody sees. A program's loop is
///
///     while (!application.HasQuit()) {
///         window.TakeEvents(application);
///         scene.Frame();
///         window.Present();
///     }
class Window {
public:
    enum class Place { ON_SCREEN, OFF_SCREEN };

    /// A picture off screen is as large as the scene's screen, which follows any other window. The scene draws into it
    /// from now on, until it goes. Throws with a sentence for the player when there is no display or no way to draw.
    Window(Scene& shown, const std::string& title, Place place = Place::ON_SCREEN, const WindowShape& wanted = {});
    ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    /// Hands on what the system tells: input to the scene, notices to the program. Nothing is drawn while the window is
    /// minimised.
    void TakeEvents(Application& application);
    /// Brings it to the front.
    void Raise();
    /// How the player has left it, for the next time.
    const WindowShape& Shape() const { return shape; }
    /// Shows the frame that was drawn, when the display is ready for it. Meanwhile other threads read the pictures that
    /// are needed; those that are not leave the memory.
    void Present();
    /// Waits until the frame is wholly drawn, for measurements.
    void Finish() const;
    /// How many calls the last frame took; each costs time on the graphics card.
    int NumDrawCalls() const;
    /// Of all textures together, in bytes.
    std::size_t TextureMemory() const;
    /// Writes the frame that was drawn and not yet presented.
    void SavePng(const std::filesystem::path& file) const;

private:
    struct Closer {
        void operator()(SDL_Window* window) const;
    };

    void Open(const std::string& title);
    void MakeWindow(const std::string& title);
    /// Whether the window has to be there before it can be maximised.
    bool IsMaximisedLater() const;
    void FollowSize();
    void FollowShape();
    void FollowWishes();
    void FollowNeeds();
    void PreparePages();
    void WaitForDisplay();
    void WaitForAnswers();

    Scene& scene;
    std::unique_ptr<SDL_Window, Closer> window;
    void* context = nullptr;
    PictureReader reader;
    std::unique_ptr<GlRenderer> renderer;
    bool fullScreen = false;
    const bool isOnScreen;
    bool isMinimised = false;
    WindowShape shape;
    int numNeeds = -1;                         // of the pictures, as far as they were followed
    std::shared_ptr<const Texture> preparing;  // a page that the graphics card has a part of
    std::chrono::steady_clock::time_point lastPreparation;
    FirstDraws firstDraws;
    std::chrono::steady_clock::time_point lastFrame;
    std::chrono::steady_clock::time_point nextFrame;  // while the game loads
    std::chrono::duration<double> shortestFrame{0};
};

}  // namespace zandrel
