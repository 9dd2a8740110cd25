#pragma once

#include <memory>

#include "accounts/UserStateManager.h"
#include "client/TestMachine.h"
#include "client/app/Client.h"
#include "client/app/GameManager.h"
#include "engine/draw/SpriteIndex.h"

namespace zandrel {

/// A whole client without a window, on the game's own content, whose time passes only when a test says so.
struct TestClient : TestMachine {
    enum class Art { NONE, LOADED };

    explicit TestClient(Art art = Art::NONE) {
        if (art == Art::LOADED) scene.sprites.Load(BUILD_FOLDER "/data/Resources/Art");
        hub = &StartClient(scene, services);
        // Somebody who has played before: the matches of beginners have fewer players.
        hub->userStateManager->UpdateUserState("matchmakingState", R"({"tier": 1, "numBotMatchesPlayed": 2147483647})");
    }
    ~TestClient() { hub->object.DestroyNow(); }

    void Run(double seconds, double frame = 1.0 / 60) {
        for (double passed = 0; passed < seconds; passed += frame)
            Frames(1, frame);
    }
    /// False when it did not come true within that time.
    template <class Condition>
    bool RunUntil(Condition condition, double longest = 60) {
        for (double passed = 0; passed < longest && !condition(); passed += 0.05)
            Run(0.05);
        return condition();
    }
    /// Into the first state of a match on this machine.
    bool Play(NetworkRoomMode mode = NetworkRoomMode::ROYALE_TRAINING) {
        hub->desiredRoomMode = mode;
        hub->ConnectForPlay();
        return RunUntil(
            [this] { return hub->gameState == GameState::OFFLINE_WAITING_FOR_PLAYERS && hub->localPlayer; });
    }

    GameManager* hub = nullptr;
};

}  // namespace zandrel
