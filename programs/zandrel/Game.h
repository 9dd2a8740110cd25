#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <random>
#include <string>

#include "Platform.h"
#include "backend/LocalBackend.h"
#include "core/Clock.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Window.h"
#include "engine/platform/ProgramLog.h"
#include "engine/scene/Scene.h"
#include "system/HandedLines.h"
#include "system/TypedLines.h"

namespace zandrel {

class ExceptionLogger;

struct GameOptions {
    std::string backend;
    std::string profile;
    std::string link;
    Screen::Edges covered;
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

    /// To the game that this player has open already. False when there is none, or no link.
    static bool HandOverLink(const GameOptions& options);

private:
    void ChooseBackend();
    void UseLocalBackend();
    void FollowBackend();
    void ListenToDevelopers();
    void TellWhatWasAsked();
    void OpenLink(const std::string& link);
    void ShowFunctions();
    void StartClient();
    void OpenWindow();
    void KeepWindow();

    const GameOptions& options;
    const std::filesystem::path profile;
    ProgramLog logger;
    const SystemClock clock;
    std::random_device chance;
    Platform platform;
    std::unique_ptr<BackendThread> backend;
    Scene scene;
    std::optional<TypedLines> terminal;
    std::optional<HandedLines> links;  // that are opened while the game runs
    std::unique_ptr<Window> window;
    std::unique_ptr<ExceptionLogger> errors;  // reports what goes wrong
};

}  // namespace zandrel
