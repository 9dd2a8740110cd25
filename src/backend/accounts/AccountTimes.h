#pragma once

#include <cstdint>

namespace zandrel {

struct Account;

/// Times that lie ahead come from a clock that was wrong. They are set to now, or the player would have to wait for
/// them.
void MendTimes(Account& account, std::int64_t now);

/// Players grow up. Their age follows from what they have said and when, so that a wrong clock makes nobody older for
/// good.
void CountBirthdays(Account& account, std::int64_t now);
/// What the player says today.
void NoteAge(Account& account, std::int64_t age, std::int64_t now);

}  // namespace zandrel
