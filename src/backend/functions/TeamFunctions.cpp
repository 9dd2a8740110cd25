// Players who belong together: the team of the next match, friends, and alliances.

#include "backend/GameRules.h"
#include "backend/Office.h"
#include "backend/Times.h"
#include "backend/economy/Quests.h"
#include "backend/functions/GameFunctions.h"
#include "backend/teams/Groups.h"
#include "core/Clock.h"
#include "core/Text.h"

namespace zandrel {

namespace {

// Each opens on the screen of somebody else.
constexpr Rate INVITATIONS{0.2, 20};
// Counted for each pair of inviter and guest, for teams only, and on top of INVITATIONS, which
// counts whatever the inviter sends.
constexpr Rate INVITATIONS_OF_ONE{1.0 / 600, 5};
constexpr std::size_t MOST_DESCRIPTION_BYTES = 400;  // 100 letters of any script

// Functions here test for FRIENDS_LIST and ALLIANCE and take the rest for a team. A new type
// between these bounds would be treated as a team until each of them is told otherwise.
int TypeOf(const FunctionCall& call) {
    return static_cast<int>(NumberOf(call.data, "allianceType", TEAM, ALLIANCE));
}

// Reads the group as it is now, so functions that change something call this after the change.
Json Answer(FunctionCall& call) {
    return DescribeGroup(call.office, call.uid, TypeOf(call));
}

Json GetMyData(FunctionCall& call) {
    constexpr std::size_t MOST_PEOPLE = 200;
    Json answer = Answer(call);
    if (TypeOf(call) != FRIENDS_LIST || !Has(call.data, "metPlayerIds")) return answer;
    std::set<std::string> people;
    // The set drops ids that were sent twice, and entries that are not text are passed over
    // instead of refused.
    for (const Json& id : ListOf(call.data, "metPlayerIds", MOST_PEOPLE)) {
        if (id.is_string()) people.insert(id);
    }
    answer["metPlayers"] = call.office.friendships.FindStrangers(call.uid, people);
    return answer;
}

// Players invite by name, while groups and limits go by uid. This is where one becomes the other.
std::string GuestOf(FunctionCall& call) {
    const auto guest = call.office.accounts.FindByName(TextOf(call.data, "playerName"));
    if (!guest) throw Refusal("NoSuchPlayer");
    return *guest;
}

// --- All of them -----------------------------------------------------------------------------------------------------

Json Create(FunctionCall& call) {
    const int type = TypeOf(call);
    // A friends list is not made, joined or left as a whole; Create, Join and Quit all refuse it.
    // It changes by one friend at a time.
    if (type == FRIENDS_LIST) throw Refusal("NotAllowed");
    if (type == ALLIANCE) {
        call.office.alliances.Create(call.uid, TextOf(call.data, "allianceName"),
                                     OptionalText(call.data, "allianceDescription", MOST_DESCRIPTION_BYTES));
        const int price = call.office.rules.Numbers().at("prices").at("alliancePrice");
        Treasury(call.OwnBelongings()).Pay(MetaID::COINS, price, "alliance");
    } else {
        call.office.teams.Create(call.uid, ObjectOf(call.data, "memberInformation"), ObjectOf(call.data, "lobby"));
    }
    return Answer(call);
}

Json Invite(FunctionCall& call) {
    // Counted before the name is looked up, so names that nobody has count too.
    call.office.limits.Count("invitation " + call.uid, INVITATIONS);
    const std::string guest = GuestOf(call);
    switch (TypeOf(call)) {
        case FRIENDS_LIST:
            call.office.friendships.Ask(call.uid, guest);
            break;
        case ALLIANCE:
            call.office.alliances.Invite(call.uid, guest);
            break;
        default:
            // Needs the guest's uid, so it can only be counted after the lookup. Someone with
            // invitations left may still have used up those for this one guest.
            call.office.limits.Count("invitation " + call.uid + " " + guest, INVITATIONS_OF_ONE);
            call.office.teams.Invite(call.uid, guest);
    }
    return Answer(call);
}

Json Join(FunctionCall& call) {
    const int type = TypeOf(call);
    if (type == FRIENDS_LIST) throw Refusal("NotAllowed");
    const std::string id = OptionalText(call.data, "allianceId");
    if (type == ALLIANCE) {
        call.office.alliances.Join(call.uid, id);
    } else {
        // Counted before the join is tried, not after it has worked, so that codes cannot be tried
        // without end.
        call.office.limits.Count("code " + call.uid, CODES);
        call.office.teams.Join(call.uid, id, OptionalText(call.data, "allianceName"),
                               ObjectOf(call.data, "memberInformation"));
    }
    return Answer(call);
}

Json Quit(FunctionCall& call) {
    const int type = TypeOf(call);
    if (type == FRIENDS_LIST) throw Refusal("NotAllowed");
    if (type == ALLIANCE) {
        call.office.alliances.Leave(call.uid);
    } else {
        call.office.teams.Leave(call.uid);
    }
    return Answer(call);
}

// MEMBER admits somebody to an alliance, and -1 removes somebody from an alliance or a team. Any
// other status is refused, and so is any change to a friends list. The caller's uid goes along, as
// what is allowed depends on who asks.
Json ChangeMember(FunctionCall& call) {
    const int type = TypeOf(call);
    const std::int64_t status = NumberOf(call.data, "memberStatus", -1, REQUESTED);
    const std::string member = TextOf(call.data, "userIdToModify");
    if (type == ALLIANCE && status == MEMBER) {
        call.office.alliances.Admit(call.uid, member);
    } else if (type == FRIENDS_LIST || status != -1) {
        throw Refusal("NotAllowed");
    } else if (type == ALLIANCE) {
        call.office.alliances.Remove(call.uid, member);
    } else {
        call.office.teams.Remove(call.uid, member);
    }
    return Answer(call);
}

Json RemoveInvite(FunctionCall& call) {
    const std::string id = TextOf(call.data, "allianceId");
    // For friends, the allianceId is the uid of a player. For a team nothing is declined, and the
    // caller just gets the present state.
    if (TypeOf(call) == FRIENDS_LIST) call.office.friendships.Decline(call.uid, id);
    if (TypeOf(call) == ALLIANCE) call.office.alliances.Decline(call.uid, id);
    return Answer(call);
}

// --- Friends ---------------------------------------------------------------------------------------------------------

Json AddFriend(FunctionCall& call) {
    call.office.friendships.Accept(call.uid, TextOf(call.data, "friendPlayerId"));
    return DescribeGroup(call.office, call.uid, FRIENDS_LIST);
}

Json RemoveFriend(FunctionCall& call) {
    call.office.friendships.Remove(call.uid, TextOf(call.data, "friendPlayerId"));
    return DescribeGroup(call.office, call.uid, FRIENDS_LIST);
}

// --- Alliances -------------------------------------------------------------------------------------------------------

void RequireAlliance(const FunctionCall& call) {
    if (TypeOf(call) != ALLIANCE) throw Refusal("NotAllowed");
}

Json Edit(FunctionCall& call) {
    RequireAlliance(call);
    call.office.alliances.Describe(call.uid, OptionalText(call.data, "allianceDescription", MOST_DESCRIPTION_BYTES));
    return Answer(call);
}

Json RequestMembership(FunctionCall& call) {
    RequireAlliance(call);
    call.office.alliances.Ask(call.uid, TextOf(call.data, "allianceId"));
    Json answer = Answer(call);
    // Listed after the request was made, so that the list is as current as the rest of the answer.
    answer["allianceList"] = call.office.alliances.ListOpenFor(call.uid);
    return answer;
}

// Other types get an empty list here, where the functions around it refuse them.
Json ListAlliances(FunctionCall& call) {
    return {{"allianceList", TypeOf(call) == ALLIANCE ? call.office.alliances.ListOpenFor(call.uid) : Json::array()}};
}

/// Wins are noted when a match is booked. This proves nothing, and changes nothing.
Json UpdatePlay(FunctionCall& call) {
    RequireAlliance(call);
    if (call.office.alliances.IdOf(call.uid).empty()) throw Refusal("CouldNotFindAlliance");
    return Answer(call);
}

Json CollectReward(FunctionCall& call) {
    RequireAlliance(call);
    Account& account = call.OwnAccount();
    const std::int64_t now = call.office.clock.UtcMilliseconds();
    const std::int64_t last = account.notes.value("allianceCollectTime", std::int64_t{0});
    const int winners = call.office.alliances.CountWinnersFor(call.uid);
    // One collection per UTC day, and only if somebody won. The note is in seconds: 1000000 s is
    // day 11, so the next can be had from day 12 on. Without a note, 0 stands for day 0, which is
    // long over.
    if (winners == 0 || last * 1000 / MS_PER_DAY >= now / MS_PER_DAY) throw Refusal("NotNow");
    account.notes["allianceCollectTime"] = now / 1000;
    Treasury treasury(call.OwnBelongings());
    const int keys = winners * call.office.rules.Numbers().at("allianceKeysForWin").get<int>();
    // Keys for a quest may come on top, and keysGained leaves them out. With 3 winners at 2 keys
    // each and 1 from the quest, 7 are added and 6 are named.
    treasury.AddKeys(keys + Quests(call.OwnBelongings()).CountAllianceReward());
    call.office.accounts.Save(account);  // the answer reads it
    Json reply = Answer(call);
    treasury.Describe(reply);
    reply["keysGained"] = keys;
    return reply;
}

/// As if the caller, a member for days, had won yesterday and collected nothing yet.
Json Cheat(FunctionCall& call) {
    RequireAlliance(call);
    Account& account = call.OwnAccount();
    // Exactly 86400 seconds back, as notes are kept in seconds. The age of the membership below is
    // given in milliseconds.
    account.notes["timeWonYesterday"] = call.office.clock.GetUnixTime() - MS_PER_DAY / 1000;
    // Zero is day 0, so CollectReward does not take today's reward for collected.
    account.notes["allianceCollectTime"] = 0;
    call.office.accounts.Save(account);  // the answer reads it
    call.office.alliances.LetMembershipAge(call.uid, 2 * MS_PER_DAY);
    return Answer(call);
}

// Most names are shared by several kinds of group, and the allianceType in the call decides which
// is meant. Only AllianceCheat is kept for developers.
constexpr GameFunction TEAM_FUNCTIONS[] = {
    {"AllianceGetMyData", GetMyData},
    {"AllianceCreate", Create},
    {"AllianceInvite", Invite},
    {"AllianceJoin", Join},
    {"AllianceQuit", Quit},
    {"AllianceChangeMember", ChangeMember},
    {"AllianceRemoveInvite", RemoveInvite},
    {"FriendsAdd", AddFriend},
    {"FriendsRemove", RemoveFriend},
    {"AllianceEdit", Edit},
    {"AllianceRequestMembership", RequestMembership},
    {"AllianceListAlliances", ListAlliances},
    {"AllianceUpdatePlay", UpdatePlay},
    {"AllianceCollectReward", CollectReward},
    {"AllianceCheat", Cheat, Caller::DEVELOPER},
};

}  // namespace

std::span<const GameFunction> TeamFunctions() {
    return TEAM_FUNCTIONS;
}

}  // namespace zandrel
