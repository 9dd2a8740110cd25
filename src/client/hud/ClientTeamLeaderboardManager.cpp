/*
 * Shows the two camps of a team match, each with its score and its players, and updates the towers
 * in each frame. Events replace or clear the stored team scores, or just report that something has
 * changed, and all of them end in ShowCamps, which draws both displays anew from the current
 * state. The camp of the watched player is put in the same display whichever team it is.
 */
#include "client/hud/ClientTeamLeaderboardManager.h"

#include <algorithm>
#include <utility>

#include "client/app/GameManager.h"
#include "client/app/ScreenManager.h"
#include "client/connection/ClientNetworkManager.h"
#include "client/hud/InGameUIControllerNEW.h"
#include "client/hud/InstructionPanelManager.h"
#include "client/hud/TeamScoreUI.h"
#include "client/metagame/MetagameManager.h"
#include "client/objects/ClientObjectNetworkHandler.h"
#include "client/player/PlayerHandler.h"
#include "client/ui/UIManager.h"
#include "engine/scene/SceneObject.h"
#include "protocol/UpdateEvent.h"
#include "protocol/events/LeaderBoardEvent.h"
#include "protocol/events/SharedPlayerDataEvent.h"
#include "protocol/events/TeamLeaderBoardEvent.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

ClientTeamLeaderboardManager::ClientTeamLeaderboardManager() : towers(gameManager) {}

bool ClientTeamLeaderboardManager::IsShownIn(UIState state) const {
    return (state == UIState::PLAYING || state == UIState::DEATH) && Shared().HasRedAndBlueTeams();
}

void ClientTeamLeaderboardManager::OnCreated() {
    // Has to precede the subscriptions, whose handlers lead to ShowCamps and its two displays.
    Build();
    events = gameManager.networkManager->EventApplied.Subscribe([this](const UpdateEvent& event) {
        if (const auto* scores = event.As<TeamLeaderBoardEvent>()) UpdateTeamScores(*scores);
        // The latter also tells that somebody has left, be it a bot.
        if (event.As<SharedPlayerDataEvent>() || event.As<LeaderBoardEvent>()) ShowCamps();
    });
    // What was counted in the warm-up says nothing of the towers. At the end it stands, and is told no more.
    states = gameManager.NetworkGameStateChangedEvent.Subscribe([this](NetworkGameState state, int) {
        const bool isBeginning = state == NetworkGameState::WAITING_FOR_PLAYERS || state == NetworkGameState::PLAYING;
        if (isBeginning) teamScores.clear();
        ShowCamps();
    });
    watching = gameManager.PlayerToFollowChangedEvent.Subscribe([this] { ShowCamps(); });
    sizes = gameManager.screenManager->ScreenResolutionChangedEvent.Subscribe([this](int, int) { ShowCamps(); });
}

void ClientTeamLeaderboardManager::OnEnabled() {
    ShowCamps();
}

void ClientTeamLeaderboardManager::OnFrame() {
    towers.Update();
    const bool isAnnouncing = gameManager.uiManager->inGameUIController->instructionPanel->object.IsActive();
    // The exchange stores the new state and yields the old one, so the camps are redrawn just in
    // the frame in which an announcement appears or goes.
    if (std::exchange(hidesPeople, isAnnouncing) != isAnnouncing) ShowCamps();
}

void ClientTeamLeaderboardManager::UpdateTeamScores(const TeamLeaderBoardEvent& event) {
    teamScores = event.teamScores;
    ShowCamps();
}

std::uint16_t ClientTeamLeaderboardManager::OwnTeam() const {
    const PlayerHandler* own = gameManager.GetPlayerBeingWatched();
    // Follows the player being watched, so it can change during a match. Without such a player, or
    // with one in neither camp, it falls back to LUMA, so there is always a side to show.
    return own && own->NetworkHandler().teamID == SharedGameManager::SOLA_TEAM_ID ? SharedGameManager::SOLA_TEAM_ID
                                                                                  : SharedGameManager::LUMA_TEAM_ID;
}

void ClientTeamLeaderboardManager::ShowCamps() {
    constexpr float ON_LARGE_SCREENS = 1.15F;
    // What is missed while inactive is made up for by OnEnabled.
    if (!object.IsActive()) return;
    const bool isSmall = gameManager.screenManager->IsScreenSmall();
    // Has to come before the loop, which asks each display for the team that is assigned here.
    UpdateTeamScoreDisplays(*blueTeamDisplay, *redTeamDisplay);
    for (TeamScoreUI* camp : {blueTeamDisplay, redTeamDisplay}) {
        camp->object.transform.SetLocalScale(isSmall ? 1 : ON_LARGE_SCREENS);
        const auto [humans, bots] = gameManager.metagameManager->GetNumberOfPlayersInTeam(camp->TeamID());
        // On small screens, and while an announcement is shown, both numbers are given as 0.
        isSmall || hidesPeople ? camp->SetNumberOfPlayers(0, 0) : camp->SetNumberOfPlayers(humans, bots);
    }
}

void ClientTeamLeaderboardManager::UpdateTeamScoreDisplays(TeamScoreUI& ownCamp, TeamScoreUI& otherCamp) const {
    const bool isSola = OwnTeam() == SharedGameManager::SOLA_TEAM_ID;
    // The first display gets the own team and the second the opposite one, so the two never show
    // the same team.
    ShowCamp(ownCamp, OwnTeam());
    ShowCamp(otherCamp, isSola ? SharedGameManager::LUMA_TEAM_ID : SharedGameManager::SOLA_TEAM_ID);
}

// Where towers are to be broken, one number carries both the score and what is left of the camp.
void ClientTeamLeaderboardManager::ShowCamp(TeamScoreUI& camp, std::uint16_t teamID) const {
    // The score lies from bit 13 upwards and the health in the lowest 8 bits: 24676 is 3 * 8192 +
    // 100, which gives a score of 3 and a health of 100. The bits between are ignored.
    constexpr int SCORE_SHIFT = 13;
    constexpr int HEALTH_BITS = 0xFF;
    const auto known = std::ranges::find(teamScores, teamID, &TeamScore::teamID);
    camp.SetTeam(teamID, Shared().GetPredefinedTeamName(teamID));
    if (!Shared().TeamsScoreGoalDamage()) {
        const int score = known == teamScores.end() ? 0 : known->score;
        // The score is passed on in full, while the second value is kept within 0 to 100: 130
        // gives 130 and 100.
        camp.SetScore(score, std::clamp(score, 0, 100));
    } else if (known == teamScores.end()) {
        // A camp of which nothing has been told yet counts as whole, unlike above, where a missing
        // score makes both values 0.
        camp.SetScore(0, 100);
    } else {
        camp.SetScore(known->score >> SCORE_SHIFT, known->score & HEALTH_BITS);
    }
}

}  // namespace zandrel
