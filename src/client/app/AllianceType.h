#pragma once

namespace zandrel {

/// The kinds of groups that players form.
enum class AllianceType { TEAM = 0, FRIENDS_LIST = 1, ALLIANCE = 2, NUM_TYPES = 3 };

}  // namespace zandrel
