#pragma once

#include <atomic>
#include <filesystem>
#include <mutex>
#include <string>
#include <type_traits>

#include "backend/Calendar.h"
#include "backend/GameRules.h"
#include "backend/RateLimits.h"
#include "backend/Request.h"
#include "backend/Store.h"
#include "backend/accounts/Accounts.h"
#include "backend/accounts/SignIns.h"
#include "backend/live/LiveDatabase.h"
#include "backend/matches/Rooms.h"
#include "backend/teams/Alliances.h"
#include "backend/teams/Friendships.h"
#include "backend/teams/Teams.h"
#include "core/Random.h"

namespace zandrel {

class Clock;
class LoggerBase;

/// Everything that the backend knows, and the one lock that guards it. Threads and sockets are outside.
class Office {
public:
    Office(const std::filesystem::path& tables, const ResourceFolder& resources, const Clock& time, LoggerBase& log);

    /// Answers whatever comes over HTTP but streams, from any thread.
    Reply Answer(const Request& request);
    void DoOncePerSecond();
    /// Quoted, and not more than a few in a second, whatever strangers ask for.
    void LogRefusal(std::string_view wish, int status, std::string_view reason);
    /// A little of what the end of a season changes for everybody. False when nothing was left of it.
    bool EndSeason();
    /// All that is kept of a user but the sign-in.
    void DeleteAccount(const std::string& uid);

    /// Does the work alone and as one transaction: all of it is on the disk when this returns, or an exception has
    /// taken all of it back. Who listens to what was changed is told after that.
    template <class Work>
    auto Do(Work&& work, Store::Kept kept = Store::Kept::NOW) {
        const std::lock_guard alone(mutex);
        live.Forget();  // what a failed transaction has left
        Store::Transaction transaction(store, kept);
        if constexpr (std::is_void_v<decltype(work())>) {
            work();
            Finish(transaction);
        } else {
            auto result = work();
            Finish(transaction);
            return result;
        }
    }

    LoggerBase& logger;
    const Clock& clock;
    const GameRules rules;

    // What only `Do` may touch.
    Random random;  // what chests hold, and which quests come
    Store store;
    Calendar calendar;
    RateLimits limits;
    SignIns signIns;
    Accounts accounts;
    LiveDatabase live;
    Teams teams;
    Friendships friendships;
    Alliances alliances;
    Rooms rooms;

    /// Of the game server, when it is not the usual one.
    std::uint16_t gamePort = 0;
    bool isForDevelopers = false;
    std::string ownerKey;

private:
    Reply Route(const Request& request);
    void Finish(Store::Transaction& transaction);
    void TellNewDay();

    std::atomic<std::int64_t> secondOfRefusals = 0;
    std::atomic<int> numRefusals = 0;  // in that second
    std::mutex mutex;
    std::int64_t lastMinute = 0;  // since 1970
};

}  // namespace zandrel
