#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "accounts/HttpCalls.h"
#include "client/app/ClientManager.h"
#include "core/Signal.h"

namespace zandrel {

/// Links to private rooms: makes one for the room that the player is in, and brings them into the one whose link they
/// have opened, as soon as they are free for it.
class PrivateRoomLinkManager final : public ClientManager {
public:
    explicit PrivateRoomLinkManager(GameManager& hub);

    /// Hands it to the device to be sent, or else shows it to be copied.
    void ShowInviteLink();
    /// Made once for each room.
    void GetPrivateRoomInviteDynamicLink(std::function<void(const std::string& link)> onLink);
    std::string GetPrivateRoomInviteDeeplink() const;

private:
    void ConnectToPrivateRoomWhenPossible();
    bool IsFree() const;

    HttpCalls calls;
    std::map<std::string, std::string> cachedLinks;  // by room
    std::vector<Subscription> subscriptions;
};

}  // namespace zandrel
