/*
 * Counts how often a player has watched each advert today and turns each watch into a point, which
 * PayPointsForChest spends. Counts, days and points live in the account's rewardedAdState, and
 * both methods report their change through UserState. No Adverts can be made while the
 * configuration has them switched off.
 */
#include "backend/economy/Adverts.h"

#include "Configuration.pb.h"

#include "backend/GameRules.h"
#include "backend/Times.h"
#include "backend/accounts/Accounts.h"
#include "backend/accounts/Changes.h"
#include "rules/configuration/ConfigurationManager.h"

namespace zandrel {

Adverts::Adverts(const Treasury::Surroundings& surroundings)
    : around(surroundings), values(surroundings.rules.Configuration().Configuration().globaldata().rewardedadvalues()) {
    if (!around.rules.Configuration().IsRewardedAdsEnabled()) throw Refusal("NotAllowed");
}

Json& Adverts::State() {
    Json& state = around.account.state["rewardedAdState"];
    if (state.is_null()) state = {{"resetDays", Json::object()}, {"watchCounts", Json::object()}, {"adPoints", 0}};
    return state;
}

void Adverts::Watch(const std::string& advertID) {
    Json& state = State();
    const std::int64_t today = around.now / MS_PER_DAY;
    // The reset day is the first on which the count no longer holds. Watched on day 100, it is
    // 101: day 100 goes on counting, while day 101 starts from 0, as does an advert never watched.
    const bool isCountOfToday = today < state["resetDays"].value(advertID, std::int64_t{0});
    const std::uint32_t watched = isCountOfToday ? state["watchCounts"].value(advertID, 0U) : 0;
    const auto limit = values.dailylimits().find(advertID);
    // An advert without a limit in the configuration is refused, not unlimited.
    if (limit == values.dailylimits().end() || watched >= limit->second) throw Refusal("NotNow");
    state["watchCounts"][advertID] = watched + 1;
    state["resetDays"][advertID] = today + 1;
    state["adPoints"] = state["adPoints"].get<std::uint32_t>() + 1;
    around.changes.UserState(around.account, "rewardedAdState");
}

void Adverts::PayPointsForChest() {
    Json& points = State()["adPoints"];
    if (points.get<std::uint32_t>() < values.adpointsforfreechest()) throw Refusal("NotEnough");
    points = points.get<std::uint32_t>() - values.adpointsforfreechest();
    around.changes.UserState(around.account, "rewardedAdState");
}

}  // namespace zandrel
