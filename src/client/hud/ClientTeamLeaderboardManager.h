#pragma once

#include <vector>

#include "client/hud/HudPanel.h"
#include "client/hud/TeamTowers.h"
#include "core/Signal.h"
#include "protocol/events/TeamScore.h"

namespace zandrel {

class TeamScoreUI;
struct TeamLeaderBoardEvent;

/// Both camps of a match of two, left and right of the time: the player's own one is left and blue, whatever it is
/// called.
class ClientTeamLeaderboardManager final : public HudPanel {
public:
    ClientTeamLeaderboardManager();

    bool IsShownIn(UIState state) const override;
    void UpdateTeamScores(const TeamLeaderBoardEvent& event);
    /// Fills these two, or others that look the same.
    void UpdateTeamScoreDisplays(TeamScoreUI& ownCamp, TeamScoreUI& otherCamp) const;
    const TeamTowers& Towers() const { return towers; }

    void OnCreated() override;
    void OnEnabled() override;
    void OnFrame() override;

private:
    void Build();
    std::uint16_t OwnTeam() const;
    void ShowCamps();
    void ShowCamp(TeamScoreUI& camp, std::uint16_t teamID) const;

    TeamTowers towers;
    std::vector<TeamScore> teamScores;
    TeamScoreUI* blueTeamDisplay = nullptr;
    TeamScoreUI* redTeamDisplay = nullptr;
    bool hidesPeople = false;  // what is announced stands in their place
    Subscription events;
    Subscription states;
    Subscription watching;
    Subscription sizes;
};

}  // namespace zandrel
