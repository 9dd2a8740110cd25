#pragma once

#include <optional>
#include <span>
#include <string>

#include "backend/Request.h"
#include "backend/accounts/Accounts.h"
#include "backend/accounts/Changes.h"
#include "backend/economy/Treasury.h"

namespace zandrel {

class Office;

/// One call of a game function. It runs alone and as one transaction: what it throws takes everything back.
struct FunctionCall {
    FunctionCall(Office& whole, std::string callerId, const Json& payload)
        : office(whole), uid(std::move(callerId)), data(payload) {}

    /// The caller's account, which is saved when the function returns.
    Account& OwnAccount();
    /// The same with all that is needed to give or take something.
    Treasury::Surroundings OwnBelongings();

    Office& office;
    const std::string uid;  // empty for a caller who is not signed in
    /// From this machine.
    bool isLocal = true;
    /// The same, while the backend is open to developers.
    bool isDeveloper = false;
    const Json& data;
    Changes changes;
    std::optional<Account> account;
};

enum class Caller { SIGNED_IN, ANYONE, DEVELOPER };

/// A function that clients call by its name. Gives the members of its reply.
struct GameFunction {
    const char* name;
    Json (*run)(FunctionCall& call);
    Caller caller = Caller::SIGNED_IN;
    /// Its payload is the whole body, and its reply stands beside "result" instead of inside "data".
    bool isRaw = false;
};

std::span<const GameFunction> AccountFunctions();
std::span<const GameFunction> ChatFunctions();
std::span<const GameFunction> ItemFunctions();
std::span<const GameFunction> DeveloperFunctions();
std::span<const GameFunction> ProgressFunctions();
std::span<const GameFunction> ServiceFunctions();
std::span<const GameFunction> ShopFunctions();
std::span<const GameFunction> TeamFunctions();

/// `/GameFunction/<name>`
Reply AnswerFunction(Office& office, const Request& request, const std::string& name);

}  // namespace zandrel
