#pragma once

#include <functional>
#include <string>

#include "core/Signal.h"

union SDL_Event;

namespace zandrel {

/// The running program, as the system treats it.
class Application {
public:
    /// Such as "1.134"; the second number is the game version.
    static const std::string& Version();

    /// True when the game went to the background, false when it came back.
    Signal<bool> PauseChanged;
    Signal<bool> FocusChanged;
    /// Raised once, while everything still stands.
    Signal<> Quitting;
    /// The system is short of memory: what can be made again should go.
    Signal<> LowMemory;
    /// What the game still does when its window is closed, before it calls `Quit`. None, or a second attempt of the
    /// player: it ends at once.
    std::function<void()> onCloseAsked;

    /// Takes the events that are notices to the program; the others are for the window and the input.
    void Handle(const SDL_Event& event);

    /// Asks for the end of the run; the frame loop ends after the current frame.
    void Quit();
    bool HasQuit() const { return quit; }
    bool IsPaused() const { return paused; }
    bool HasFocus() const { return focused; }

private:
    void AskToClose();
    void SetPaused(bool now);
    void SetFocus(bool now);

    bool quit = false;
    bool paused = false;
    bool focused = true;
};

}  // namespace zandrel
