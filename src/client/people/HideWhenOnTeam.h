#pragma once

#include "client/app/ClientManager.h"
#include "core/Signal.h"

namespace zandrel {

/// What only somebody alone can do. Its object is there while the player is on no team.
class HideWhenOnTeam final : public ClientManagerBehaviour {
public:
    void OnCreated() override;

private:
    Subscription teamChanges;
};

}  // namespace zandrel
