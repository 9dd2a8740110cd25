#pragma once

#include <functional>
#include <map>
#include <string>

#include "accounts/HttpCalls.h"
#include "client/app/ClientManager.h"

namespace zandrel {

/// Links to private rooms: makes one for the room that the player is in, and brings them into the one whose link they
/// have opened, as soon as they are free for it.
class PrivateRoomLinkManager final : public ClientManagerBehaviour {
public:
    PrivateRoomLinkManager();

    /// Hands it to the device to be sent, or else shows it to be copied.
    void ShowInviteLink();
    /// Made once for each room.
    void GetPrivateRoomInviteDynamicLink(std::function<void(const std::string& link)> onLink);
    std::string GetPrivateRoomInviteDeeplink() const;

    void OnFrame() override;

private:
    /// What the player's host has to make links short: how they begin, and the address that is asked for one, with its
    /// key. False when it has nothing.
    bool GetDynamicLinkPrefixAndApiKey(std::string& dynamicLinkPrefix, std::string& service) const;
    void ConnectToPrivateRoom(const std::string& code);
    bool IsFree() const;
    void OnShared(const std::string& app) const;

    HttpCalls calls;
    std::map<std::string, std::string> cachedLinks;  // by room
};

}  // namespace zandrel
