#pragma once

#include <cstdint>

#include "backend/accounts/Accounts.h"

namespace zandrel {

/// Something that the lobby shows before it is taken. `reward` says what it is for and what it holds.
void PutIntoInbox(Account& account, Json reward, std::int64_t now);

}  // namespace zandrel
