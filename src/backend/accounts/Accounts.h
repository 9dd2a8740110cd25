#pragma once

#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "backend/Request.h"
#include "backend/accounts/RudeNames.h"
#include "schema/Types.h"

namespace zandrel {

class Clock;
class GameRules;
class Store;

/// What a player has and has done.
struct Account {
    std::string uid;
    Json document;  // as clients load it, but for what is looked up elsewhere
    Json state;     // the user state in its JSON form
    Json notes;     // for the backend alone

    std::string Name() const { return document.value("userName", ""); }
    /// Also who has not said how old they are.
    bool IsChild() const { return document.value("age", 0) < 13; }
    /// Nobody talks to children, nor to who cannot be told by a name.
    bool MayReadChat() const { return !IsChild() && !Name().empty(); }
    bool MayWriteChat(std::int64_t now) const { return MayReadChat() && now / 1000 >= ChatBanEnd(); }
    /// Unix seconds.
    std::int64_t ChatBanEnd() const { return state.at("banState").value("chatBanExpirationSeconds", std::int64_t{0}); }
    /// Does not want to hear anything from them.
    bool HasMuted(const std::string& other) const;
    bool Owns(MetaID item) const;
    int RoundsPlayed() const { return document.at("usageStats").at("roundsPlayed").at("TOTAL"); }
    /// Its entry in `unlockedCharacters`; none for a guardian that the player does not have.
    const Json* FindGuardian(MetaID guardian) const;
    Json& GuardianOf(MetaID guardian);  // refused for such a one
    /// Its entry in `upgradePoints`; refused for what the player does not have.
    Json& ItemOf(MetaID item);
    /// The new entry there.
    Json& AddItem(MetaID item, bool isGuardian);
    std::int64_t BalanceOf(MetaID currency) const;
    void SetBalance(MetaID currency, std::int64_t balance);
};

/// All accounts. A user without one gets a new one at the first look.
class Accounts {
public:
    Accounts(Store& keptTables, const GameRules& gameRules, const ResourceFolder& content, const Clock& time);

    Account Load(const std::string& uid);
    bool Exists(const std::string& uid);
    /// Answers whether anything has changed.
    bool Save(const Account& account);
    /// Whose accounts have changed since the last call.
    std::set<std::string> TakeChanged() { return std::exchange(changed, {}); }
    void Delete(const std::string& uid);

    /// One member of a team, a list of friends or an alliance, as clients read it; the status is theirs, too.
    Json DescribeMember(const std::string& uid, int memberStatus);
    /// Empty for who has none.
    std::string NameOf(const std::string& uid);
    /// What others read of somebody. Who has no name may use any harmless one that is nobody else's.
    std::string NameToShow(const std::string& uid, const std::string& wish);
    /// Also somebody without a name, by the one that was shown last.
    std::optional<std::string> FindByName(const std::string& name);
    void KeepGuestName(const std::string& uid, const std::string& name);

    // Texts that everybody reads.

    bool IsRude(const std::string& name) const;
    std::string CleanText(const std::string& text) const { return rudeNames.Clean(text); }

    enum class NameProblem { NONE, NOT_ALLOWED, TAKEN };
    NameProblem CheckName(const std::string& name, const std::string& uid);

private:
    Account Begin(const std::string& uid);
    void AddMissingItems(Account& account) const;
    void FindDefenseStage(Account& account) const;
    bool IsReserved(const std::string& name) const;
    bool IsTaken(const std::string& name, const std::string& uid);
    void KeepPerson(const Account& account);
    void KeepLook(const std::string& uid, const std::string& name);
    void GiveFirstItems(Account& account, const Json& start) const;
    void AddItem(Account& account, MetaID item) const;

    Store& store;
    const GameRules& rules;
    RudeNames rudeNames;
    std::set<std::string> changed;
    const Clock& clock;
};

}  // namespace zandrel
