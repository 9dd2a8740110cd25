#pragma once

#include <string>

namespace zandrel {

class Office;

/// Messages can wait for a player while a balance changes again. What they say of the account becomes what holds now,
/// or an old value would be shown over a newer one.
void RenewInbox(Office& office, const std::string& uid);

}  // namespace zandrel
