/*
 * Collects messages for a client in a JSON array, which ToJson wraps for sending. Each message is
 * an object with one member, whose name tells its kind, and they stay in the order of the calls.
 * Values are copied when a method is called, so an account has to be changed before the change is
 * reported.
 */
#include "backend/accounts/Changes.h"

#include <algorithm>

#include "backend/accounts/Accounts.h"

namespace zandrel {

void Changes::Currency(const Account& account, MetaID currency, const std::string& source) {
    responses.push_back(
        {{"updateCurrency", {{"metaID", currency}, {"value", account.BalanceOf(currency)}, {"source", source}}}});
}

void Changes::SeasonKeys(const std::string& eventID, int keys) {
    responses.push_back({{"updateCurrency", {{"metaID", MetaID::REGULAR_KEYS}, {"value", keys}, {"source", eventID}}}});
}

void Changes::Item(const Json& owned) {
    responses.push_back({{"updateItemScrolls", owned}});
}

void Changes::NewTag(Account& account, const std::string& tag) {
    Json& tags = account.document["newTags"];
    // The mark is kept once in the account, but the message goes out each time.
    if (std::ranges::count(tags, Json(tag)) == 0) tags.push_back(tag);
    responses.push_back({{"updateNewTag", {{"tag", tag}, {"isNew", true}}}});
}

void Changes::Quests(const Json& textsById) {
    responses.push_back({{"updateQuests", {{"quests", textsById}}}});
}

void Changes::UserState(const Account& account, const std::string& path) {
    // Slashes lead into nested members: "matchmakingState/tier" finds 1 in a new account. A path
    // that does not exist throws. The value travels as JSON text within a string, here "1".
    const Json& value = path.empty() ? account.state : account.state.at(Json::json_pointer("/" + path));
    responses.push_back({{"updateUserState", {{"path", path}, {"value", value.dump()}}}});
}

void Changes::MetaLevelTimestamp(int level, std::int64_t time) {
    responses.push_back({{"updateMetaLevelTimestamp", {{"level", level}, {"timestamp", time}}}});
}

void Changes::Properties(const Json& textsByName) {
    responses.push_back({{"updateUserProperties", {{"properties", textsByName}}}});
}

void Changes::SessionCount(std::int64_t count) {
    responses.push_back({{"updateSession", {{"count", count}}}});
}

void Changes::ABConfig(const Json& textsByKey) {
    responses.push_back({{"updateABConfig", {{"abConfigValues", textsByKey}}}});
}

void Changes::Configuration(int version, std::uint32_t hash) {
    responses.push_back({{"updateConfiguration", {{"version", version}, {"hash", hash}}}});
}

}  // namespace zandrel
