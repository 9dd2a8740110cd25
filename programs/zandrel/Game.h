#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <random>
#include <string>

#include "Platform.h"
#include "backend/LocalBackend.h"
#include "core/Clock.h"
#include "engine/draw/Window.h"
#include "engine/platform/ProgramLog.h"
#include "engine/scene/Scene.h"
#include "system/TypedLines.h"

namespace zandrel {

class ExceptionLogger;

struct GameOptions {
    std::string backend;
    std::string profile;
    std::string link;
    bool useWebSocket = false;
    bool isForDevelopers = false;
    bool showsFunctions = false;
};

/// The game in its window.
class Game {
public:
    explicit Game(const GameOptions& chosenOptions);
    ~Game();

    void RunUntilQuit();

private:
    void ChooseBackend();
    void UseLocalBackend();
    void FollowBackend();
    void ListenToDevelopers();
    void TellWhatWasAsked();
    void ShowFunctions();
    void StartClient();

    const GameOptions& options;
    const std::filesystem::path profile;
    ProgramLog logger;
    const SystemClock clock;
    std::random_device chance;
    Platform platform;
    std::unique_ptr<BackendThread> backend;
    Scene scene;
    std::optional<TypedLines> terminal;
    std::unique_ptr<Window> window;
    std::unique_ptr<ExceptionLogger> errors;  // reports what goes wrong
};

}  // namespace zandrel
