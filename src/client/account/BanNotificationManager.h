#pragma once

#include "client/app/ClientManager.h"
#include "core/Signal.h"

namespace zandrel {

/// Tells who may not play with others for a while, and until when: `hub.banNotificationManager`.
class BanNotificationManager final : public ClientManagerBehaviour {
public:
    void OnCreated() override;

    void DisplayBanDialog();
    /// Before anything that is done with others: true when the player was told that it cannot be.
    bool RefuseWhileBanned();

private:
    /// Once for each ban.
    void CheckAndNotifyOfBan();

    Subscription accounts;
};

}  // namespace zandrel
