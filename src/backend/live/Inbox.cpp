#include "backend/live/Inbox.h"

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
        if (account.state.contains(path)) state["value"] = account.state.at(path).dump();
    }
}

}  // namespace

/// What groups looked like when the message was sent.
void RenewGroups(Office& office, const std::string& uid, Json& message) {
    Json& data = message["data"];
    if (data.contains("alliances")) {
        for (auto& [type, group] : data["alliances"].items())
            group = DescribeGroup(office, uid, std::stoi(type));
    }
    if (message["messageID"] != "AllianceUpdateMemberInformationMessage" || !data.contains("allianceType")) return;
    const Json now = DescribeGroup(office, uid, data["allianceType"]);
    data["changeStatus"] = now["allianceDoc"].is_null() ? 2 : 1;
    data["allianceDoc"] = now["allianceDoc"];
    data["edition"] = now["edition"];
}

/// Whoever comes back after hours is not called to a team of the day before.
bool IsOver(Office& office, const std::string& uid, const Json& message) {
    return message["messageID"] == "AllianceNotifyInviteMessage" &&
           !office.teams.IsInvited(uid, message["data"]["allianceDoc"]["allianceId"]);
}

void RenewInbox(Office& office, const std::string& uid) {
    const std::string inbox = PathOf(MESSAGES, uid);
    Json messages = office.live.Read(inbox);
    if (messages.is_null()) return;
    Account account = office.accounts.Load(uid);
    for (auto& [key, message] : messages.items()) {
        if (IsOver(office, uid, message)) {
            office.live.Write(inbox + "/" + key, nullptr);
            continue;
        }
        const Json before = message;
        RenewGroups(office, uid, message);
        if (message["data"].contains("serverResponses")) {
            for (Json& response : message["data"]["serverResponses"]["responses"])
                Renew(response, account);
        }
        if (message != before) office.live.Write(inbox + "/" + key, message);
    }
}

}  // namespace zandrel
