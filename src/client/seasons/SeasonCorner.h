#pragma once

#include "client/app/ClientManager.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

/// At home: how far the player is in the season and on the medal road. Both lead there.
class SeasonCorner final : public ClientManagerBehaviour {
public:
    SeasonCorner();

private:
    SceneObject& AddWayIn(const char* name, bool isUpper);
};

}  // namespace zandrel
