/*
 * Turns a request into one run of a game function, and what that returns into a JSON reply.
 * AnswerFunction checks the size, finds the function by name and parses the body, then has Run do
 * the work inside Office::Do. Run checks the sign-in, the limit of calls, that the function exists
 * and that the caller may use it, in this order. The function shares one account and one list of
 * changes through its FunctionCall; Run saves the first and adds the second to the reply.
 */
#include "backend/functions/GameFunctions.h"

#include "backend/Office.h"
#include "core/Clock.h"

namespace zandrel {

namespace {

// 256 shifted by 10 is 262144 bytes, or 256 KiB.
constexpr std::size_t MOST_BYTES = 256U << 10U;

// Gives the first match in the order of the lists, or nullptr. The pointer stays valid after the
// loop, since the spans only view the tables.
const GameFunction* Find(const std::string& name) {
    for (const auto functions : {AccountFunctions(), ChatFunctions(), ItemFunctions(), ProgressFunctions(),
                                 ServiceFunctions(), ShopFunctions(), TeamFunctions(), DeveloperFunctions()}) {
        for (const GameFunction& function : functions) {
            if (function.name == name) return &function;
        }
    }
    return nullptr;
}

/// Somebody may have the game open twice: what they do in one of them, the other one reads anew.
void TellOtherPrograms(Office& office, const std::string& uid, const std::string& function) {
    const bool isRead = function == "LoadUserData" || function == "UpdateChatViewTimes";
    // One client is the caller's own, so there is somebody to tell from the second on.
    if (!isRead && office.live.NumClientsOf(uid) > 1) office.live.Push(uid, "AccountChanged", Json::object());
}

Json Run(Office& office, const Request& request, const GameFunction* function, const Json& payload) {
    const auto user = office.signIns.Find(request.idToken);
    // A stranger who names an unknown function gets 401 and does not learn that it is unknown.
    const bool mayCall = user || (function && function->caller == Caller::ANYONE);
    if (!mayCall) throw RequestError(401, "Backend/NotSignedIn");
    // Counted before the name is checked, so calls of unknown functions use up the limit too.
    // Without a sign-in, the sender is counted.
    office.limits.Count("call " + (user ? user->uid : request.sender), CALLS);
    if (!function) throw Refusal("Later");
    FunctionCall call(office, user ? user->uid : "", payload);
    call.isLocal = request.isLocal;
    call.isDeveloper = office.isForDevelopers && call.isLocal;
    if (function->caller == Caller::DEVELOPER && !call.isDeveloper) throw Refusal("NotAllowed");
    Json reply = function->run(call);
    // The account is there only if the function asked for it through OwnAccount. Others are told
    // only when Save returns true.
    if (call.account && office.accounts.Save(*call.account)) TellOtherPrograms(office, call.uid, function->name);
    if (!call.changes.Empty()) reply["serverResponses"] = call.changes.ToJson();
    return reply;
}

}  // namespace

// Loads at the first use and keeps the result, so that all parts of a call work on the same
// account.
Account& FunctionCall::OwnAccount() {
    if (!account) account = office.accounts.Load(uid);
    return *account;
}

Treasury::Surroundings FunctionCall::OwnBelongings() {
    return {OwnAccount(), office.rules, changes, office.random, office.clock.UtcMilliseconds(), office.calendar.Now()};
}

Reply AnswerFunction(Office& office, const Request& request, const std::string& name) {
    if (request.body.size() > MOST_BYTES) throw RequestError(413, "Backend/Malformed");
    const GameFunction* function = Find(name);
    const bool isRaw = function && function->isRaw;
    const Json body = ParseRequest(request.body);
    const Json payload = isRaw ? body : ObjectOf(body, "data");
    Json result{{"result", "success"}};
    try {
        // A Refusal has to leave Do before it is caught, so that the transaction is taken back and
        // not completed.
        const Json reply = office.Do([&] { return Run(office, request, function, payload); });
        if (isRaw) {
            result.update(reply);
        } else {
            result["data"] = reply;
        }
    } catch (const Refusal& refusal) {
        office.LogRefusal(request.path, 200, refusal.what());
        // Replaces the whole result, so no "success" or data remains beside the error.
        result = {{"result", "ERROR"}, {"error", {{"message", refusal.what()}}}};
    }
    return {200, Json{{"result", result}}.dump()};
}

}  // namespace zandrel
