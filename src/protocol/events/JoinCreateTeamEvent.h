#pragma once

#include <string>

#include "protocol/TextLimits.h"

namespace zandrel {

/// A player wants to join a team or to found one.
struct JoinCreateTeamEvent {
    std::string teamName;
    std::string teamPassword;

    static void Describe(auto& fields, auto& event) {
        fields.Text("teamName", event.teamName, MAX_NAME_BYTES);
        fields.Secret("teamPassword", event.teamPassword, MAX_NAME_BYTES);
    }
};

}  // namespace zandrel
