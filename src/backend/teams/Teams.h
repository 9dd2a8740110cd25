#pragma once

#include <optional>
#include <string>
#include <vector>

#include "backend/Request.h"

namespace zandrel {

class Accounts;
class Clock;
class GameRules;
class LiveDatabase;
class Store;

/// Players who go into matches together. Who has joined is kept here; what each of them has chosen lies among the
/// values by path, where their clients write it.
class Teams {
public:
    Teams(Store& keptTables, Accounts& allAccounts, LiveDatabase& values, const GameRules& gameRules,
          const Clock& time);

    /// As clients read it; null for who has no team.
    Json DocumentFor(const std::string& uid);
    /// Empty for who has none.
    std::string CodeOf(const std::string& uid);
    std::vector<std::string> MembersWith(const std::string& uid);  // without the user
    bool IsMember(const std::string& uid, const std::string& teamId);
    /// Not for long, and only while there is such a team.
    bool IsInvited(const std::string& uid, const std::string& teamId);

    // Each of these throws a `Refusal` for what cannot be.
    void Create(const std::string& uid, const Json& member, const Json& lobby);
    void Invite(const std::string& uid, const std::string& guest);
    /// By the code, or by the id after an invitation.
    void Join(const std::string& uid, const std::string& id, const std::string& code, const Json& member);
    void Leave(const std::string& uid);
    void Remove(const std::string& owner, const std::string& member);

    // What a client may write about its team, put right; throw a `RequestError` otherwise.

    /// Where it is another one, nobody is ready any more from here on.
    Json CheckLobbyAndEndReadiness(const std::string& uid, const std::string& teamId, const Json& lobby);
    Json CheckMember(const std::string& uid, const std::string& teamId, const Json& member);

    /// Sends a whole team into a match as soon as everybody who is there is ready, after any change of one of them.
    /// Whoever leads by then leads there, too. A team that has outgrown its mode is told so, and nobody is ready any
    /// more.
    void StartIfAllAreReady(const std::string& uid);
    /// Players who left a room are not followed there any more.
    void LeaveRoom(const std::string& uid, const std::string& roomID);
    /// Who is gone for long is not waited for. Looks at few in each call, and only when they could have been gone for
    /// long enough.
    void ReviewAbsentMembers();

private:
    struct Team {
        std::string id;
        std::string code;
        Json data;  // "members" by their time of joining, the owner; "invited" {uid: time}; "hasStarted"
    };

    std::optional<Team> Find(const std::string& uid);
    std::optional<Team> Load(const char* command, const std::string& key);
    std::optional<Team> FindInviting(const std::string& uid, const std::string& id);
    Team Require(const std::string& uid);
    void Save(const Team& team);
    std::string NewCode();
    std::string NameIn(const Team& team, const std::string& uid);
    Json Describe(const Team& team);
    void TellOthers(const Team& team, const std::string& uid);
    void Dismiss(Team& team, const std::string& uid);
    bool IsReady(const Team& team, const std::string& uid);
    /// The backend has just started, and until shortly before, this member was there.
    bool IsComingBack(const std::string& uid) const;
    void EndReadiness(Team& team);
    void ChangeMemberInfo(const std::string& uid, const std::string& teamId, const Json& changes);
    /// Looks after this member at that time, or earlier.
    void ReviewBy(const std::string& uid, std::int64_t time);
    void Review(const std::string& uid);

    Store& store;
    Accounts& accounts;
    LiveDatabase& live;
    const GameRules& rules;
    const Clock& clock;
    const std::int64_t start;
    const double startSeconds;  // the same by a clock that nobody sets
};

}  // namespace zandrel
