#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "backend/Calendar.h"
#include "backend/Request.h"

namespace zandrel {

class Accounts;
class Clock;
class LiveDatabase;
class Store;

/// Players who belong together for longer than one evening. Each of them belongs to one alliance at most; its owner
/// decides who comes and who goes.
class Alliances {
public:
    Alliances(Store& keptTables, Accounts& allAccounts, LiveDatabase& values, const Clock& time);

    /// The player's alliance and the invitations of others, as clients read them.
    Json DescribeFor(const std::string& uid);
    /// Those that have room, the fullest first.
    Json ListOpenFor(const std::string& uid);
    /// Empty for who has none.
    std::string IdOf(const std::string& uid);
    /// How many members won yesterday, as far as the player was there before today.
    int CountWinnersFor(const std::string& uid);

    // Each of these throws a `Refusal` for what cannot be.

    void Create(const std::string& uid, const std::string& name, const std::string& description);
    void Describe(const std::string& owner, const std::string& description);
    void Invite(const std::string& owner, const std::string& guest);
    void Ask(const std::string& uid, const std::string& id);
    /// After an invitation.
    void Join(const std::string& uid, const std::string& id);
    void Admit(const std::string& owner, const std::string& uid);
    void Decline(const std::string& uid, const std::string& id);
    /// A member, or somebody who has asked or was invited.
    void Remove(const std::string& owner, const std::string& uid);
    void Leave(const std::string& uid);

    /// For developers, who cannot wait for the day on which newcomers are rewarded like others.
    void LetMembershipAge(const std::string& uid, std::int64_t milliseconds);

    void DeleteAllOf(const std::string& uid);
    /// Forgets old requests and invitations, and passes on what nobody leads any more: a few in each call.
    void Tidy(const Calendar::Span& now);

private:
    // Beside those that clients know. Who has declined is still invited for the owner. When that was taken back, it is
    // kept for a while all the same, so that the next invitation does not arrive either.
    static constexpr int DECLINED = 5;
    static constexpr int DECLINED_AND_TAKEN_BACK = 6;
    /// By the owner, who does not hear of the next request either.
    static constexpr int REQUEST_DECLINED = 7;

    struct Member {
        std::string uid;
        int status = 0;
        std::int64_t since = 0;

        bool HasJoined() const;
    };

    std::vector<Member> MembersOf(const std::string& id);
    std::optional<int> StatusOf(const std::string& id, const std::string& uid);
    /// As of now.
    void SetStatus(const std::string& id, const std::string& uid, int status);
    /// Ends what is open between the player and any alliance, but not the silence of who has declined.
    void EndRequestsOf(const std::string& uid);
    bool HasStoppedPlaying(const std::string& uid, std::int64_t today);
    void PassOnDeserted(std::int64_t today);
    bool IsTaken(const std::string& name);
    void KeepLook(const std::string& id, const std::string& name);
    /// Since when it counts does not change.
    void Replace(const std::string& id, const std::string& uid, int status);
    std::int64_t CollectTimeOf(const std::string& uid, const std::string& id);
    Json DocumentOf(const std::string& id, bool withMembers);
    std::string RequireOwn(const std::string& owner);
    void RequireRoom(const std::string& id);
    void Enter(const std::string& uid, const std::string& id);
    void Delete(const std::string& id);
    void TellMember(const std::string& uid, const std::string& id);
    void TellMembers(const std::string& id, const std::string& butNot);
    void TellOwner(const std::string& id);
    void TellGuest(const std::string& uid);

    Store& store;
    Accounts& accounts;
    LiveDatabase& live;
    const Clock& clock;
    std::string lastReviewed;  // of the alliances whose owner may have stopped playing
};

}  // namespace zandrel
