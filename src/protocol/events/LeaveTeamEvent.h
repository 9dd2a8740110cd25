#pragma once

namespace zandrel {

/// A player wants to leave the team.
struct LeaveTeamEvent {
    static void Describe(auto&, auto&) {}
};

}  // namespace zandrel
