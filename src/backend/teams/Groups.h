#pragma once

#include <string>

#include "backend/Request.h"

namespace zandrel {

class Office;

/// The kinds of groups that players belong to, and how, by the numbers that clients know.
enum GroupType { TEAM = 0, FRIENDS_LIST = 1, ALLIANCE = 2 };
enum MemberStatus { INVITED = 0, MEMBER = 1, ADMIN = 2, OWNER = 3, REQUESTED = 4 };

/// All that a player is told about their group of this kind, and about others that want them. Its "edition" says which
/// of two such answers is the newer one, since they can overtake each other.
Json DescribeGroup(Office& office, const std::string& uid, int type);

}  // namespace zandrel
