#pragma once

#include <functional>

#include "client/app/ClientManager.h"

namespace zandrel {

struct AllianceDoc;
struct Color;

/// A whole group in a list, and what can be answered to it:
///
///     list.Child("Alliance").Add<AllianceDocViewItem>().SetRequestData(alliance);
///
/// It is as wide as the list. Each is set up once.
class AllianceDocViewItem final : public ClientManagerBehaviour {
public:
    /// Somebody wants to be the player's friend.
    void SetFriendData(const AllianceDoc& request);
    /// An alliance invites the player.
    void SetInviteData(const AllianceDoc& alliance);
    /// One that the player can ask.
    void SetRequestData(const AllianceDoc& alliance);

private:
    void BuildAlliance(const AllianceDoc& alliance);
    void AddActionButton(const char* textId, const Color& color, std::function<void()> action);
};

}  // namespace zandrel
