#pragma once

#include "client/app/ClientManager.h"
#include "engine/scene/SceneObject.h"
#include "schema/Types.h"

namespace zandrel {

class LevelProgressController;

/// The rank of a guardian, and how many medals the next one takes.
class RankBadgeUI_NEW final : public ClientManagerBehaviour {
public:
    explicit RankBadgeUI_NEW(Vector2 size);

    /// A new rank that is reached before the player's eyes is heard.
    void Show(float displayMedals, bool isAnimating);

private:
    LevelProgressController& progress;
    int highestThreshold = 0;  // that was shown
};

}  // namespace zandrel
