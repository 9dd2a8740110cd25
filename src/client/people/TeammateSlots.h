#pragma once

#include <vector>

#include "client/app/ClientManager.h"
#include "core/Signal.h"

namespace zandrel {

class TeammateLobbyUI_NEW;

/// The team around the player's guardian, on a picture of the place where they stand.
class TeammateSlots final : public ClientManagerBehaviour {
public:
    TeammateSlots();
    void OnCreated() override;

private:
    void UpdateTeammateVisualState();

    std::vector<TeammateLobbyUI_NEW*> slots;  // the nearer ones first
    std::vector<Subscription> subscriptions;
};

}  // namespace zandrel
