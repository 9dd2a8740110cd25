// For who builds the game. Everybody else is refused.

#include "Configuration.pb.h"

#include "backend/GameRules.h"
#include "backend/Office.h"
#include "backend/economy/Treasury.h"
#include "backend/functions/GameFunctions.h"
#include "rules/configuration/ConfigurationManager.h"

namespace zandrel {

namespace {

Json Succeed(FunctionCall&) {
    return Json::object();
}
Json Fail(FunctionCall&) {
    throw Refusal("NotNow");
}
Json FailByStatus(FunctionCall&) {
    throw RequestError(418, "Backend/NotNow");
}

Json SetCurrency(FunctionCall& call) {
    Account& account = call.OwnAccount();
    for (const auto& [member, currency] : {std::pair{"coins", MetaID::COINS}, {"gems", MetaID::GEMS}}) {
        if (!Has(call.data, member)) continue;
        account.document[member] = NumberOf(call.data, member, 0, INT32_MAX);
        call.changes.Currency(account, currency, "");
    }
    return Json::object();
}

Json UnlockAllCharacters(FunctionCall& call) {
    const ConfigurationManager& configuration = call.office.rules.Configuration();
    Treasury treasury(call.OwnBelongings());
    for (const auto& entry : configuration.Configuration().configdatas()) {
        const MetaID item = entry.metaid();
        const bool isMissing = configuration.IsCharacter(item) && configuration.IsEnabled(item) && !treasury.Owns(item);
        if (isMissing) treasury.Give(item, 1, "", Treasury::Occasion::PURCHASE);
    }
    return Json::object();
}

/// The caller begins anew, under the same sign-in.
Json ResetUser(FunctionCall& call) {
    call.office.DeleteAccount(call.uid);
    call.changes.UserState(call.OwnAccount(), "");
    return Json::object();
}

constexpr GameFunction FUNCTIONS[] = {
    {"AdminSetCurrency", SetCurrency, Caller::DEVELOPER},
    {"ResetUser", ResetUser, Caller::DEVELOPER},
    {"TestSuccess", Succeed, Caller::DEVELOPER},
    {"TestError", Fail, Caller::DEVELOPER},
    {"TestHttpsError", FailByStatus, Caller::DEVELOPER},
    {"AdminClearConfigurationCache", Succeed, Caller::DEVELOPER},
    {"AdminUnlockAllCharacters", UnlockAllCharacters, Caller::DEVELOPER},
};

}  // namespace

std::span<const GameFunction> DeveloperFunctions() {
    return FUNCTIONS;
}

}  // namespace zandrel
