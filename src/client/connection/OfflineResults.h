#pragma once

#include <functional>
#include <map>
#include <string>

#include "accounts/DataWrapper.h"
#include "client/app/ClientManager.h"
#include "core/Routine.h"
#include "core/Signal.h"

namespace zandrel {

class Settings;
struct PlayerMatchResult;

/// Results of matches on this machine, on their way to the backend. Each is kept until it has been answered, also when
/// the game ends before.
class OfflineResults final : public ClientManager {
public:
    using ClientManager::ClientManager;
    /// Sends what an earlier start has left, as soon as the player is signed in.
    void FollowAccount();

    enum class Answer {
        PAID,
        LATER,  // the backend is away, and there will be another answer
        REFUSED,
    };
    using Answered = std::function<void(Answer answer, const DataWrapper& reply)>;
    void Send(const PlayerMatchResult& result, Answered answered);
    /// Writes it down for the next start of the game, when this one ends. Gives its name, by which the backend knows
    /// what it has paid.
    static std::string Keep(Settings& settings, const PlayerMatchResult& result);
    bool IsSending() const { return isSending; }

private:
    void Forget(const std::string& resultID);
    void SendNext();
    void OnAnswer(const std::string& resultID, const DataWrapper& reply);
    Routine TryAgain();

    std::map<std::string, Answered> waiting;  // by the names of results; those of an earlier start have none
    bool isSending = false;
    RoutineHandle nextTry;
    Subscription signIn;
};

}  // namespace zandrel
