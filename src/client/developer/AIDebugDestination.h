#pragma once

#include <string>

#include "client/app/ClientManager.h"
#include "core/Ref.h"
#include "engine/scene/Vector2.h"

namespace zandrel {

class Line;
class PlayerHandler;
class SpriteRenderer;

/// Marks where a bot wants to go, with a line that leads there.
class AIDebugDestination final : public ClientManagerBehaviour {
public:
    /// Each time the bot has decided something. The target may be none.
    void SetAIDebugInformation(PlayerHandler* bot, int botID, const std::string& state, Vector2 goal, int newTargetID,
                               SceneObject* target);

    void OnCreated() override;
    void OnFrame() override;

private:
    Ref<PlayerHandler> aiPlayer;
    int aiPlayerID = 0;
    std::string currentState;
    Vector2 destination;
    int targetID = -1;
    Ref<SceneObject> targetObject;
    double lastUpdateTime = 0;

    SpriteRenderer* mark = nullptr;
    Line* way = nullptr;
};

}  // namespace zandrel
