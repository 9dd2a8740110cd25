#pragma once

#include <string>

#include "rules/match/MatchData.h"
#include "simulation/runtime/ServerManager.h"

namespace zandrel {

class EventParameters;

/// What the world outside learns of a match: the results of its players, its log, and events that operators count.
class MatchReports : public ServerManager {
public:
    using ServerManager::ServerManager;

    void ResetState();
    void SendAllPlayerMatchResultsIfNecessary();
    /// True when the account service has answered for everybody who has an account.
    bool HaveAllResultsReturned(bool alsoOfSpectators) const;
    /// Once in a match.
    void SendMatchDataIfNecessary();
    void LogGameEvent(const std::string& eventName, const std::string& subCategory,
                      EventParameters* parameters = nullptr, const std::string& userID = {});

    MatchData matchData;
    int numSpectatorsJoinedDuringPlaying = 0;

private:
    bool matchDataSent = false;
};

}  // namespace zandrel
