// Players who go into matches together.

#include "backend/Office.h"
#include "backend/functions/GameFunctions.h"

namespace zandrel {

namespace {

constexpr int TEAM = 0;
constexpr Rate CODES{20.0 / 60, 20};

/// Friends and alliances are not there yet.
void RequireTeam(const FunctionCall& call) {
    if (NumberOf(call.data, "allianceType", 0, 2) != TEAM) throw Refusal("Later");
}

Json Answer(FunctionCall& call) {
    return {{"allianceDoc", call.office.teams.DocumentFor(call.uid)}, {"allianceInvites", Json::array()}};
}

Json GetMyData(FunctionCall& call) {
    if (NumberOf(call.data, "allianceType", 0, 2) == TEAM) return Answer(call);
    return {{"allianceDoc", nullptr}, {"allianceInvites", Json::array()}};
}

Json Create(FunctionCall& call) {
    RequireTeam(call);
    call.office.teams.Create(call.uid, ObjectOf(call.data, "memberInformation"), ObjectOf(call.data, "lobby"));
    return Answer(call);
}

Json Invite(FunctionCall& call) {
    RequireTeam(call);
    const auto guest = call.office.accounts.FindByName(TextOf(call.data, "playerName"));
    if (!guest) throw Refusal("NotFound");
    call.office.teams.Invite(call.uid, *guest);
    return Answer(call);
}

Json Join(FunctionCall& call) {
    RequireTeam(call);
    call.office.limits.Count("code " + call.uid, CODES);
    call.office.teams.Join(call.uid, OptionalText(call.data, "allianceId"), OptionalText(call.data, "allianceName"),
                           ObjectOf(call.data, "memberInformation"));
    return Answer(call);
}

Json Quit(FunctionCall& call) {
    RequireTeam(call);
    call.office.teams.Leave(call.uid);
    return Answer(call);
}

Json ChangeMember(FunctionCall& call) {
    RequireTeam(call);
    if (NumberOf(call.data, "memberStatus", -1, 4) != -1) throw Refusal("NotAllowed");
    call.office.teams.Remove(call.uid, TextOf(call.data, "userIdToModify"));
    return Answer(call);
}

constexpr GameFunction FUNCTIONS[] = {
    {"AllianceGetMyData", GetMyData}, {"AllianceCreate", Create}, {"AllianceInvite", Invite},
    {"AllianceJoin", Join},           {"AllianceQuit", Quit},     {"AllianceChangeMember", ChangeMember},
};

}  // namespace

std::span<const GameFunction> TeamFunctions() {
    return FUNCTIONS;
}

}  // namespace zandrel
