#pragma once

#include <string>

#include "client/app/ClientManager.h"
#include "core/Signal.h"

namespace zandrel {

/// Tells who may not play with others for a while, and until when: once when the account comes, and whenever they try.
class BanNotificationManager final : public ClientManager {
public:
    explicit BanNotificationManager(GameManager& hub);

private:
    void CheckAndNotifyOfBan() const;

    Subscription accounts;
};

/// For everything that leads to others. True when the player may not; they have been told.
bool RefuseBannedPlayer(GameManager& hub);

}  // namespace zandrel
