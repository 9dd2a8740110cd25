/*
 * Turns elapsed time into keys: whole grants fill the pool up to its limit, and the fraction left
 * over counts towards the next grant.
 */
#include "client/metagame/KeyInventory.h"

#include <algorithm>
#include <cmath>

namespace zandrel {

double KeyInventory::GrantsSince(std::int64_t nowSeconds) const {
    return static_cast<double>(nowSeconds * 1000 - lastGrantTime) / static_cast<double>(keyGrantTime);
}

bool KeyInventory::GrantDueKeys(std::int64_t nowSeconds) {
    nextGrantSeconds = (lastGrantTime + keyGrantTime) / 1000 - nowSeconds;
    const double grants = GrantsSince(nowSeconds);
    const double whole = std::floor(grants);
    if (whole < 1 || IsPoolFull()) return false;

    const int filled =
        static_cast<int>(std::min<double>(unearnedKeys + whole * keyGrantAmount, static_cast<double>(maxUnearnedKeys)));
    recentlyGrantedUnearnedKeys = filled - unearnedKeys;
    unearnedKeys = filled;
    // With 2.5 grants of 7200000 ms gone, two are paid, and 3600000 ms stay counted by dating the
    // last grant half an interval back.
    const auto alreadyPassed = std::llround((grants - whole) * static_cast<double>(keyGrantTime));
    lastGrantTime = nowSeconds * 1000 - alreadyPassed;
    return true;
}

}  // namespace zandrel
