#pragma once

#include <cstdint>
#include <string>

#include "client/app/ClientManager.h"
#include "core/Ref.h"
#include "core/Signal.h"

namespace zandrel {

class TeamPanel;

/// Teams that form within a match, by a name and a password. The server keeps them.
class TeamManager final : public ClientManager {
public:
    explicit TeamManager(GameManager& hub);

    /// `SharedGameManager::NO_TEAM_ID` for who has none, or is not there.
    std::uint16_t GetTeamIDFromPlayerID(int playerID) const;
    /// Empty where everybody is for themselves.
    std::string GetTeamNameFromPlayerID(int playerID) const;
    /// The player writes, so that keys do not walk.
    bool DoInputFieldsHaveFocus() const;

    /// None before it was opened.
    Ref<TeamPanel> teamPanel;

private:
    Subscription events;
};

}  // namespace zandrel
