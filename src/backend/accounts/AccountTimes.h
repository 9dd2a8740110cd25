#pragma once

#include <cstdint>

namespace zandrel {

struct Account;

/// Times that lie ahead come from a clock that was wrong. They are set to now, or the player would have to wait for
/// them. "Now" is the latest time that it may be.
void MendTimes(Account& account, std::int64_t now);

/// Players grow up by the days since the last call. Of a long pause only a part counts: the clock may have been wrong,
/// and it must not make children older than they are.
void GrowOlder(Account& account, std::int64_t now);

}  // namespace zandrel
