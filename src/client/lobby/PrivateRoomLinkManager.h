#pragma once

#include <vector>

#include "client/app/ClientManager.h"
#include "core/Signal.h"

namespace zandrel {

/// Brings the player into the private room whose link they have opened, as soon as they are free for it.
class PrivateRoomLinkManager final : public ClientManager {
public:
    explicit PrivateRoomLinkManager(GameManager& hub);

private:
    void ConnectToPrivateRoomWhenPossible();

    std::vector<Subscription> subscriptions;
};

}  // namespace zandrel
