/*
 * Turns SDL's notices to the program into three flags and the signals that tell of their changes.
 * The system may report the same change twice, as background and as minimized window, so the
 * setters raise a signal only when the flag really changes. Each flag is set before its signal, so
 * listeners already see the new state.
 */
#include "engine/platform/Application.h"

#include <SDL_events.h>
#include <utility>

namespace zandrel {

const std::string& Application::Version() {
    static const std::string VERSION = APPLICATION_VERSION;
    return VERSION;
}

void Application::Handle(const SDL_Event& event) {
    switch (event.type) {
        case SDL_QUIT:
            return AskToClose();
        case SDL_APP_TERMINATING:
            return Quit();
        case SDL_APP_LOWMEMORY:
            return LowMemory.Raise();
        case SDL_APP_DIDENTERBACKGROUND:
            return SetPaused(true);
        case SDL_APP_DIDENTERFOREGROUND:
            return SetPaused(false);
        case SDL_WINDOWEVENT:
            break;
        default:
            return;
    }
    switch (event.window.event) {
        case SDL_WINDOWEVENT_MINIMIZED:
            return SetPaused(true);
        case SDL_WINDOWEVENT_RESTORED:
            return SetPaused(false);
        case SDL_WINDOWEVENT_FOCUS_GAINED:
            return SetFocus(true);
        case SDL_WINDOWEVENT_FOCUS_LOST:
            return SetFocus(false);
        default:
            return;
    }
}

void Application::AskToClose() {
    // The handler is taken out before it runs, so a second attempt to close finds none and quits
    // at once.
    if (const auto asked = std::exchange(onCloseAsked, {})) {
        asked();
    } else {
        Quit();
    }
}

void Application::Quit() {
    if (quit) return;
    // Set first, so that a listener of `Quitting` that calls Quit again returns at once.
    quit = true;
    Quitting.Raise();
}

void Application::SetPaused(bool now) {
    if (paused == now) return;
    paused = now;
    PauseChanged.Raise(now);
}

void Application::SetFocus(bool now) {
    if (focused == now) return;
    focused = now;
    FocusChanged.Raise(now);
}

}  // namespace zandrel
