#pragma once

#include <cstdint>
#include <string>

#include "backend/Request.h"
#include "schema/Types.h"

namespace zandrel {

struct Account;

/// What a client has to change in what it shows, sent along with a reply or pushed. All values are absolute.
class Changes {
public:
    /// The balance as it is now. The source is for analytics, which leave out changes without one.
    void Currency(const Account& account, MetaID currency, const std::string& source);
    /// The keys of a season, which clients tell from those for chests by their source.
    void SeasonKeys(const std::string& eventID, int keys);
    /// Its entry in `upgradePoints`.
    void Item(const Json& owned);
    /// The player has not looked at it yet. The account keeps the mark until a client takes it away.
    void NewTag(Account& account, const std::string& tag);
    /// Progress by quest.
    void Quests(const Json& textsById);
    /// A part of the user state by its path; the whole for an empty one.
    void UserState(const Account& account, const std::string& path);
    void MetaLevelTimestamp(int level, std::int64_t time);
    void Properties(const Json& textsByName);
    void SessionCount(std::int64_t count);
    void ABConfig(const Json& textsByKey);
    void Configuration(int version, std::uint32_t hash);

    bool Empty() const { return responses.empty(); }
    /// For the member "serverResponses".
    Json ToJson() const { return {{"responses", responses}}; }

private:
    Json responses = Json::array();
};

}  // namespace zandrel
