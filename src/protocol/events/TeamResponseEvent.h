#pragma once

#include "protocol/events/TeamResponse.h"

namespace zandrel {

/// The answer to a wish to join or leave a team.
struct TeamResponseEvent {
    TeamResponse teamResponse = TeamResponse::UNINITIALIZED;

    static void Describe(auto& fields, auto& event) { fields("teamResponse", event.teamResponse); }
};

}  // namespace zandrel
