/*
 * Adds a reward to the account's inbox under a number that grows with each one, so that ids do not
 * repeat.
 */
#include "backend/economy/RewardInbox.h"

#include <string>
#include <utility>

namespace zandrel {

void PutIntoInbox(Account& account, Json reward, std::int64_t now) {
    constexpr std::int64_t TICKS_PER_MS = 10'000;
    constexpr std::int64_t TICKS_UNTIL_1970 = 621'355'968'000'000'000;
    Json& number = account.notes["rewardNumber"];
    // The number must already be there, because get throws on null.
    number = number.get<int>() + 1;
    reward["id"] = std::to_string(number.get<int>());
    reward["date"] = TICKS_UNTIL_1970 + now * TICKS_PER_MS;
    reward["message"] = "";
    account.document["rewardInbox"].push_back(std::move(reward));
}

}  // namespace zandrel
