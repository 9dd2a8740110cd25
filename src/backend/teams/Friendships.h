#pragma once

#include <set>
#include <string>
#include <vector>

#include "backend/Calendar.h"
#include "backend/Request.h"

namespace zandrel {

class Accounts;
class Clock;
class LiveDatabase;
class Store;

/// Who is whose friend, and who would like to be. Somebody who was declined, or whom the other has muted, is not told:
/// for them the request stays open until it is forgotten.
class Friendships {
public:
    Friendships(Store& keptTables, Accounts& allAccounts, LiveDatabase& values, const Clock& time)
        : store(keptTables), accounts(allAccounts), live(values), clock(time) {}

    /// The player's friends and the requests of others, as clients read them.
    Json DescribeFor(const std::string& uid);

    /// Those of them who have a name and nothing to do with the player yet, as clients read members.
    Json FindStrangers(const std::string& uid, const std::set<std::string>& people);

    bool AreFriends(const std::string& one, const std::string& other);

    // Each of these throws a `Refusal` for what cannot be.

    /// Who has been asked by the other before is their friend at once.
    void Ask(const std::string& uid, const std::string& other);
    void Accept(const std::string& uid, const std::string& asker);
    void Decline(const std::string& uid, const std::string& asker);
    /// Ends a friendship, or takes a request back.
    void Remove(const std::string& uid, const std::string& other);

    void DeleteAllOf(const std::string& uid);
    /// Forgets old requests, a few in each call.
    void Tidy(const Calendar::Span& now);

private:
    /// Of one direction. What was taken back after it was declined is still not to be asked again.
    enum State { NONE = -1, ASKED = 0, FRIENDS = 1, DECLINED = 2, DECLINED_AND_TAKEN_BACK = 3 };

    Json Describe(const std::string& uid, int memberStatus);
    Json ListOf(const std::string& uid);
    Json RequestsTo(const std::string& uid);
    State StateOf(const std::string& asker, const std::string& asked);
    void Set(const std::string& asker, const std::string& asked, State state);
    void Delete(const std::string& asker, const std::string& asked);
    void RequireRoom(const std::string& uid);
    void Befriend(const std::string& uid, const std::string& asker);
    void Tell(const std::string& uid);

    Store& store;
    Accounts& accounts;
    LiveDatabase& live;
    const Clock& clock;
};

}  // namespace zandrel
