#pragma once

#include <unordered_map>
#include <vector>

#include "client/app/ClientManager.h"
#include "engine/scene/Template.h"

namespace zandrel {

class ClientNetworkPositionHandler;

/// Marks of one player's places: what the server told last, what it told before, and where the client shows the player.
class PlayerDebug final : public ClientManagerBehaviour {
public:
    static const Template LOOK;

    void Follow(const ClientNetworkPositionHandler& player);

    SceneObject* lastReceivedFromServer = nullptr;
    SceneObject* smoothedPosition = nullptr;
    SceneObject* playerHistoryParent = nullptr;

    void OnCreated() override;
    void OnDestroyed() override { positionHistory.clear(); }

private:
    void ForgetHistory();

    std::vector<SceneObject*> positionHistory;  // the oldest first
};

/// Gives every player such marks for as long as it is enabled.
class PlayerMarks final : public ClientManagerBehaviour {
public:
    void OnFrame() override;
    void OnDisabled() override;

private:
    std::unordered_map<int, PlayerDebug*> marks;  // by the ids of their players
};

}  // namespace zandrel
