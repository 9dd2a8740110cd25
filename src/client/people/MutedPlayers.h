#pragma once

#include <string>

#include "client/app/ClientManager.h"
#include "core/Signal.h"

namespace zandrel {

/// Whose words the player does not want to read, on any of their machines.
class MutedPlayers final : public ClientManager {
public:
    using ClientManager::ClientManager;

    void Set(const std::string& playerId, const std::string& playerName, bool isMuted);
    bool Contains(const std::string& playerId) const;
    Signal<> onUserMuteChanged;
};

}  // namespace zandrel
