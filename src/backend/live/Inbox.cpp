/*
 * Brings a player's waiting messages up to date where they lie, before the inbox is told to a
 * client. `RenewInbox` reads the inbox once and goes through it from the newest message to the
 * oldest. A message is removed when a newer one has the same subject or when its invitation no
 * longer stands; in the others the account's values and the groups are filled in afresh. The
 * account and the group descriptions are loaded for one call and shared by its messages, and only
 * what differs afterwards is written.
 */
#include "backend/live/Inbox.h"

#include <map>
#include <set>
#include <utility>

#include "backend/Office.h"
#include "backend/live/Paths.h"
#include "backend/teams/Groups.h"

namespace zandrel {

namespace {

/// Keys of a season name it as their source.
std::int64_t BalanceFor(const Json& currency, const Account& account) {
    const Json& seasons = account.document.at("events");
    const auto season = seasons.find(currency.at("source").get_ref<const std::string&>());
    const bool isOfSeason = currency.at("metaID") == MetaID::REGULAR_KEYS && season != seasons.end();
    // `season` may be the end, which must not be read, so the test comes first. With 3 keys under
    // the source's season the answer is 3; a source that is no season gets the account's balance
    // of that metaID.
    return isOfSeason ? season->at("keys").get<std::int64_t>() : account.BalanceOf(currency.at("metaID"));
}

void Renew(Json& response, Account& account) {
    if (response.contains("updateCurrency")) {
        Json& currency = response["updateCurrency"];
        currency["value"] = BalanceFor(currency, account);
    } else if (response.contains("updateItemScrolls")) {
        Json& item = response["updateItemScrolls"];
        item = account.ItemOf(item.at("metaID"));
    } else if (response.contains("updateUserState")) {
        Json& state = response["updateUserState"];
        const Json::json_pointer path("/" + state.at("path").get<std::string>());
        // The value is JSON as text, so a string keeps its quotes. A path that the state lacks
        // leaves the message as it was.
        if (account.state.contains(path)) state["value"] = account.state.at(path).dump();
    }
}

constexpr const char* GROUP_CHANGED = "AllianceUpdateMemberInformationMessage";

/// What a player's groups are now. Each is described once, however many messages are about it.
class GroupsNow {
public:
    GroupsNow(Office& whole, std::string player) : office(whole), uid(std::move(player)) {}

    const Json& Of(int type) {
        // Entries of a map stay where they are, so a reference given out earlier outlasts the
        // adding of other types.
        const auto [group, isNew] = described.try_emplace(type);
        if (isNew) group->second = DescribeGroup(office, uid, type);
        return group->second;
    }

private:
    Office& office;
    const std::string uid;
    std::map<int, Json> described;
};

/// What groups looked like when the message was sent.
void RenewGroups(GroupsNow& groups, Json& message) {
    Json& data = message["data"];
    if (data.contains("alliances")) {
        for (auto& [type, group] : data["alliances"].items())
            group = groups.Of(std::stoi(type));
    }
    if (message["messageID"] != GROUP_CHANGED || !data.contains("allianceType")) return;
    const Json& now = groups.Of(data["allianceType"]);
    data["changeStatus"] = now["allianceDoc"].is_null() ? 2 : 1;
    data["allianceDoc"] = now["allianceDoc"];
    data["edition"] = now["edition"];
}

/// Which group the message describes, and how; empty when it tells anything else. Renewed, all with the same subject
/// say the same.
std::string SubjectOf(const Json& message) {
    const Json& data = message["data"];
    // A change in group 1 gives "members 1" and a description of group 1 gives "1", so neither
    // pushes out the other.
    if (message["messageID"] == GROUP_CHANGED) return "members " + data.value("allianceType", Json()).dump();
    return data.size() == 1 && data.contains("alliances") ? data["alliances"].begin().key() : "";
}

/// Whoever comes back after hours is not called to a team of the day before.
bool IsOver(Office& office, const std::string& uid, const Json& message) {
    return message["messageID"] == "AllianceNotifyInviteMessage" &&
           !office.teams.IsInvited(uid, message["data"]["allianceDoc"]["allianceId"]);
}

}  // namespace

void RenewInbox(Office& office, const std::string& uid) {
    const std::string inbox = PathOf(MESSAGES, uid);
    Json messages = office.live.Read(inbox);
    if (messages.is_null()) return;
    Account account = office.accounts.Load(uid);
    GroupsNow groups(office, uid);
    std::set<std::string> subjects;
    // The first to claim a subject stays, so the walk has to begin at the newest, whose key sorts
    // last.
    for (auto newest = messages.rbegin(); newest != messages.rend(); ++newest) {
        const std::string& key = newest.key();
        Json& message = newest.value();
        const std::string subject = SubjectOf(message);
        const bool isRepeated = !subject.empty() && !subjects.insert(subject).second;
        if (isRepeated || IsOver(office, uid, message)) {
            office.live.Write(inbox + "/" + key, nullptr);
            continue;
        }
        // Every write is announced to listeners, so a message that came out the same is not
        // written.
        const Json before = message;
        RenewGroups(groups, message);
        if (message["data"].contains("serverResponses")) {
            for (Json& response : message["data"]["serverResponses"]["responses"])
                Renew(response, account);
        }
        if (message != before) office.live.Write(inbox + "/" + key, message);
    }
}

}  // namespace zandrel
