#pragma once

#include <vector>

#include "client/app/ClientManager.h"
#include "core/Signal.h"

namespace zandrel {

class ClientObjectNetworkHandler;
class SceneObject;

/// The main towers of both camps, from west to east. All of a match stay in the list until the next one.
class TeamTowers final : public ClientManager {
public:
    struct Tower {
        const SceneObject* object;  // none once it has gone
        int teamID;
        float x;
        float health = 1;      // as a share
        double hitAt = -1000;  // scene time
    };

    explicit TeamTowers(GameManager& hub);

    /// Once a frame.
    void Update();
    const std::vector<Tower>& All() const { return towers; }

private:
    void Add(SceneObject& tower);

    std::vector<Tower> towers;
    Subscription trackingStarted;
    Subscription trackingStopped;
};

}  // namespace zandrel
