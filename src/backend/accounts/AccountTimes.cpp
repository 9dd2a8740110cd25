#include "backend/accounts/AccountTimes.h"

#include <algorithm>

#include "backend/Times.h"
#include "backend/accounts/Accounts.h"

namespace zandrel {

namespace {

void Limit(Json& time, std::int64_t latest) {
    if (time.is_number() && time > latest) time = latest;
}

void LimitMember(Json& parent, const char* name, std::int64_t latest) {
    if (const auto time = parent.find(name); time != parent.end()) Limit(*time, latest);
}

/// Of something that comes once a day, in seconds. Who had it a day ahead does not get it again when that day comes;
/// a clock that was further ahead was wrong.
void MendDailyTime(Json& parent, const char* name, std::int64_t now) {
    const auto time = parent.find(name);
    if (time == parent.end()) return;
    if (time->get<std::int64_t>() * 1000 / MS_PER_DAY > now / MS_PER_DAY + 1) *time = now / 1000;
}

/// For each of those that an object has by this name; many accounts have none.
template <class Change>
void ForEachIn(Json& parent, const char* name, Change change) {
    const auto members = parent.find(name);
    if (members == parent.end()) return;
    for (Json& member : *members)
        change(member);
}

/// One that began in the future lasts as long as it was meant to, from now on.
void MendBan(Account& account, std::int64_t now) {
    const auto start = account.notes.find("chatBanStart");
    if (start == account.notes.end()) return;
    const std::int64_t ahead = start->get<std::int64_t>() - now / 1000;
    if (ahead <= 0) return;
    *start = now / 1000;
    account.state["banState"]["chatBanExpirationSeconds"] = std::max<std::int64_t>(0, account.ChatBanEnd() - ahead);
}

}  // namespace

void MendTimes(Account& account, std::int64_t now) {
    const std::int64_t tomorrow = now / MS_PER_DAY + 1;
    ForEachIn(account.document, "metaLevelTimestamps", [&](Json& time) { Limit(time, now); });
    ForEachIn(account.state, "shopItemStates", [&](Json& item) { MendDailyTime(item, "lastPurchaseTime", now); });
    MendDailyTime(account.notes, "allianceCollectTime", now);
    if (const auto adverts = account.state.find("rewardedAdState"); adverts != account.state.end())
        ForEachIn(*adverts, "resetDays", [&](Json& day) { Limit(day, tomorrow); });
    if (const auto deals = account.state.find("dailyDealState"); deals != account.state.end())
        LimitMember(*deals, "dailyDealsRefreshResetDay", tomorrow);
    for (const char* win : {"timeWonToday", "timeWonYesterday"})
        LimitMember(account.notes, win, now / 1000);
    MendBan(account, now);
}

void GrowOlder(Account& account, std::int64_t now) {
    constexpr std::int64_t DAYS_OF_YEAR = 365;
    constexpr std::int64_t LONGEST_PAUSE = 90;
    const auto age = account.document.find("age");
    if (age == account.document.end()) return;
    const std::int64_t today = now / MS_PER_DAY;
    const std::int64_t passed = today - account.notes.value("ageDay", today);
    if (passed < 0 && passed > -DAYS_OF_YEAR) return;  // these days have been counted
    account.notes["ageDay"] = today;
    const std::int64_t sinceBirthday =
        account.notes.value("daysSinceBirthday", std::int64_t{0}) + std::clamp<std::int64_t>(passed, 0, LONGEST_PAUSE);
    *age = age->get<std::int64_t>() + sinceBirthday / DAYS_OF_YEAR;
    account.notes["daysSinceBirthday"] = sinceBirthday % DAYS_OF_YEAR;
}

}  // namespace zandrel
