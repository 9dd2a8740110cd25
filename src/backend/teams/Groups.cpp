/*
 * Picks the source of a group's document by its type; whatever is neither friends list nor
 * alliance comes from the teams, without invitations.
 */
#include "backend/teams/Groups.h"

#include "backend/Office.h"

namespace zandrel {

Json DescribeGroup(Office& office, const std::string& uid, int type) {
    if (type == FRIENDS_LIST) return office.friendships.DescribeFor(uid);
    if (type == ALLIANCE) return office.alliances.DescribeFor(uid);
    return {{"edition", office.live.NewEdition()},
            {"allianceDoc", office.teams.DocumentFor(uid)},
            {"allianceInvites", Json::array()}};
}

}  // namespace zandrel
