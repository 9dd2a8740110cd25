#pragma once

#include <functional>
#include <string>

#include "core/Ref.h"

namespace zandrel {

class LumoLocalizedText;
class Scene;
class SceneObject;

/// The first thing that a player sees, and what covers a client that is made anew. It needs no client: it has a camera
/// and a canvas of its own, in front of all others.
class LoadingScreenManager {
public:
    explicit LoadingScreenManager(Scene& owner) : scene(owner) {}

    /// These do nothing when it is shown, or hidden, already.
    void ShowLoadingScreen();
    void HideLoadingScreen();
    bool IsShown() const { return static_cast<bool>(screen); }

    /// What is being done, by the id of its text.
    void SetLoadingText(const std::string& locID);
    /// What keeps the game from beginning, with two ways on.
    void ShowProblem(const std::string& locID, std::function<void()> retry, std::function<void()> playOffline);

private:
    class Screen;

    Scene& scene;
    Ref<Screen> screen;
};

}  // namespace zandrel
