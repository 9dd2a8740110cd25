#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "client/app/ClientManager.h"
#include "core/Signal.h"
#include "protocol/events/PlayerMatchResult.h"

namespace zandrel {

class DataWrapper;

/// How the player has done in the last match. The result comes as soon as the player is out and the backend has booked
/// it, and is kept until the next match.
class PlayerMatchResultManager final : public ClientManager {
public:
    explicit PlayerMatchResultManager(GameManager& hub);
    /// The account's document tells of results, too.
    void FollowAccount();

    /// None while it is not known.
    std::optional<PlayerMatchResult> rewardsPMRForLastMatch;
    /// Why there will be none; empty otherwise.
    std::string pmrErrorForLastMatch;
    Signal<const PlayerMatchResult&> PMRReceivedEvent;
    Signal<const std::string&> PMRErrorEvent;
    /// Results since the client began.
    int MatchCount() const { return matchCount; }
    /// 0 without a result.
    int GetScoreFromLastMatch() const { return rewardsPMRForLastMatch ? rewardsPMRForLastMatch->score : 0; }
    /// In milliseconds, since the server has asked the backend to book the result.
    int TimeWaitingForPMR() const;

    void OnPMRReceived(const PlayerMatchResult& result);
    /// Adds what a match has brought to what the player has, unless the account was read since it was booked. Its
    /// result may come too late to be shown.
    void AddToAccount(const PlayerMatchResult& result);
    /// The backend did not take it, or is away and will pay it later.
    void SetUnpaidResult(const PlayerMatchResult& result, bool comesLater);
    /// What the last match brought is still to come.
    bool IsPaidLater() const { return isPaidLater; }
    /// Reads the account as soon as the player is at home: something was booked that no screen has told.
    void ReadAccountAtHome();
    /// Keeps a result that brings nothing. After an error there is none.
    void SetPlayerMatchResult(const PlayerMatchResult& result, bool triggerEvent);
    void ClearPlayerMatchResult();

private:
    /// The game server tells in words how it stands with the backend.
    void ProcessCommand(std::string_view command);
    void OnBooked(const std::vector<std::string>& parts);
    void OnRefused(const std::vector<std::string>& parts);
    void OnAccountDetails(const DataWrapper& details);
    void Fail(const std::string& error, const std::string& message);
    bool IsOfReportedMatch(const PlayerMatchResult& result) const;
    bool IsInAccount(const PlayerMatchResult& result) const;
    void ReadAccountIfOld();
    void Report(const char* subCategory, const std::string& error = "") const;

    int matchCount = 0;
    bool isPaidLater = false;
    bool isAccountOld = false;
    bool hasLine = false;                // to the backend
    double readsAgainAt = 0;             // after a reading of the account that has failed
    float timeStartedWaitingForPMR = 0;  // of the server's time; 0 while nobody waits
    // The match that the server's last word was about.
    std::string photonGameID;
    std::int32_t photonGameUnixStartTime = 0;
    /// When the last match began that was booked before the account was read.
    std::int32_t startOfLastInAccount = 0;

    std::vector<Subscription> subscriptions;
};

}  // namespace zandrel
