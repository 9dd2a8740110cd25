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

    void Show(int medals);

private:
    LevelProgressController& progress;
};

}  // namespace zandrel
