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

    void Show(int medals) { Show(static_cast<float>(medals), false); }
    /// A moving number, too: each rank that it reaches is seen and heard.
    void Show(float medals, bool isAnimating);

private:
    LevelProgressController& progress;
    int lastMedalsNeededForNextRank = 0;
};

}  // namespace zandrel
