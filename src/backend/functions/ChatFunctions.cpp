// What players write to each other, beside the writing itself.

#include <algorithm>

#include "backend/Office.h"
#include "backend/functions/GameFunctions.h"
#include "backend/live/Chat.h"
#include "core/Clock.h"
#include "core/Text.h"

namespace zandrel {

namespace {

// --- SetUserChatBan ------------------------------------------------------------------------------------------------

constexpr std::int64_t SECONDS_PER_DAY = 86'400;

/// Clients ban their own players for rude words. Nobody gets out of that by another, shorter ban.
std::int64_t EndOfBan(const FunctionCall& call, const Account& account) {
    const std::int64_t now = call.office.clock.GetUnixTime();
    const std::int64_t seconds = NumberOf(call.data, "durationSeconds", 0, INT32_MAX);
    if (call.isDeveloper) return seconds == 0 ? 0 : now + seconds;
    // Players get at most 7 days, 604,800 seconds, from now: 30 days become 7, and a ban that
    // already ends later keeps its end. A developer, handled above, sets the end freely, where 0
    // lifts the ban.
    return std::max(account.ChatBanEnd(), now + std::min(seconds, 7 * SECONDS_PER_DAY));
}

// Takes the account and its changes apart from the call, because a developer may ban somebody
// else.
void Ban(const FunctionCall& call, Account& account, Changes& changes) {
    account.state["banState"]["chatBanExpirationSeconds"] = EndOfBan(call, account);
    account.notes["chatBanStart"] = call.office.clock.GetUnixTime();
    account.state["banState"]["chatBanReason"] = OptionalText(call.data, "reason");
    changes.UserState(account, "banState");
}

Json SetUserChatBan(FunctionCall& call) {
    Office& office = call.office;
    const std::string name = TextOf(call.data, "userName");
    // Compared without regard to case, so players are recognised however they type their own name.
    if (FoldCase(name) == FoldCase(call.OwnAccount().Name())) {
        Ban(call, call.OwnAccount(), call.changes);
        return Json::object();
    }
    if (!call.isDeveloper) throw Refusal("NotAllowed");
    const auto uid = office.accounts.FindByName(name);
    if (!uid) throw Refusal("NotFound");
    Account account = office.accounts.Load(*uid);
    // Separate from the changes of the call, which belong to the caller. The banned player gets
    // these by a push, after the account is saved.
    Changes changes;
    Ban(call, account, changes);
    office.accounts.Save(account);
    office.live.Push(*uid, "UpdateUserState", {{"serverResponses", changes.ToJson()}});
    return Json::object();
}

// --- UpdateChatViewTimes -------------------------------------------------------------------------------------------

constexpr std::size_t MOST_VIEW_TIMES = 500;

void ForgetOldest(Json& viewTimes) {
    // Compares the times, not the paths, and removes one entry a round: 503 entries take three
    // rounds.
    while (viewTimes.size() > MOST_VIEW_TIMES)
        viewTimes.erase(std::min_element(viewTimes.begin(), viewTimes.end()));
}

/// When the player has looked at each channel. Answers what was kept: the player's clock may be ahead.
Json UpdateChatViewTimes(FunctionCall& call) {
    Json& viewTimes = call.OwnAccount().document["chatViewTimes"];
    const std::int64_t now = call.office.clock.GetUnixTime();
    if (Has(call.data, "chatViewTimePathsToRemove")) {
        // Removal goes first, so a path that is both removed and sent anew ends up with its new
        // time, and the space gained spares older entries.
        for (const Json& path : ListOf(call.data, "chatViewTimePathsToRemove", MOST_VIEW_TIMES)) {
            if (path.is_string()) viewTimes.erase(path.get_ref<const std::string&>());
        }
    }
    if (!Has(call.data, "newChatViewTimes")) return Json::object();
    const Json newTimes = ObjectOf(call.data, "newChatViewTimes");
    if (newTimes.size() > MOST_VIEW_TIMES) throw RequestError(400, "Backend/Malformed");
    Json kept = Json::object();
    for (const auto& [path, time] : newTimes.items()) {
        // Times that are no integers and channels the player may not read are skipped, and are
        // then missing in the answer too.
        if (time.is_number_integer() && MayReadChat(call.office, call.uid, path)) {
            // With a server time of 1000, 1500 is kept as 1000 and -5 as 0.
            kept[path] = std::clamp<std::int64_t>(time, 0, now);
        }
    }
    viewTimes.update(kept);
    ForgetOldest(viewTimes);
    return {{"newChatViewTimes", kept}};
}

constexpr GameFunction CHAT_FUNCTIONS[] = {
    {"SetUserChatBan", SetUserChatBan},
    {"UpdateChatViewTimes", UpdateChatViewTimes},
};

}  // namespace

std::span<const GameFunction> ChatFunctions() {
    return CHAT_FUNCTIONS;
}

}  // namespace zandrel
