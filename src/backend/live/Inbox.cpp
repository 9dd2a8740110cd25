#include "backend/live/Inbox.h"

#include "backend/Office.h"
#include "backend/live/Paths.h"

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

void RenewInbox(Office& office, const std::string& uid) {
    const std::string inbox = PathOf(MESSAGES, uid);
    Json messages = office.live.Read(inbox);
    if (messages.is_null()) return;
    Account account = office.accounts.Load(uid);
    for (auto& [key, message] : messages.items()) {
        if (!message.at("data").contains("serverResponses")) continue;
        for (Json& response : message["data"]["serverResponses"]["responses"])
            Renew(response, account);
        office.live.Write(inbox + "/" + key, message);
    }
}

}  // namespace zandrel
