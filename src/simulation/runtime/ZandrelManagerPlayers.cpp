// Deaths and their consequences, and who is in which condition.

#include "core/LoggerBase.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "schema/Names.h"
#include "simulation/match/ITeamChooser.h"
#include "simulation/match/ServerTeamManagerV2.h"
#include "simulation/match/WinConditions.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

// Live is wider than PlayerState::ALIVE: a player who is spawning, respawning or still choosing a
// spawn passes as well. The live counts and the random follow target share this test, so a change
// here shifts them together.
bool IsLive(const PlayerComponent& player) {
    return player.sharedPlayerComponent->IsAliveOrSpawningOrChoosingSpawnOrRespawning();
}

template <class Test>
int CountPlayers(const OrderedMap<int, PlayerComponent*>& players, const Test& test) {
    int count = 0;
    for (const auto& [actorNumber, player] : players)
        count += test(*player) ? 1 : 0;
    return count;
}

}  // namespace

// Works out who gets the kill, applies the death, then in room mode re-points the watchers and
// checks for a win. The win check comes last so that it sees the state the death has left. The
// manager's own PlayerDied event is raised in either mode, after all of that. Without a killer the
// ID passed on is 0.
void ZandrelManager::KillPlayer(PlayerComponent& player, ObjectNetworkHandler* killer, bool updateLeaderBoard,
                                AbilityType killAbility) {
    const std::uint16_t victimID = player.gameObject->serverObjectID;
    std::uint16_t killerID = 0;
    if (killer) {
        const ZandrelObject& object = *killer->gameObject;
        // An owner without a player component still counts as a player if the leaderboard holds a
        // score for that ID.
        const bool isOfPlayer = GetPlayerComponent(killer->ownerID) ||
                                sharedGameManager->sharedLeaderBoardManager->GetScoreForPlayerID(killer->ownerID);
        // A player's tool passes the kill to its owner: an object with ID 812 owned by player 7
        // reports 7. A player-type object, or one whose owner is no player, reports its own ID.
        const bool isTool = !sharedGameManager->gameData->IsPlayerType(object.objectType) && isOfPlayer;
        killerID = isTool ? killer->ownerID : object.serverObjectID;
    }
    player.PlayerDied(killerID, killAbility, updateLeaderBoard);
    if (roomMode) {
        UpdateFollowPlayerIDOnDeath(victimID, killerID);
        winConditions->CheckForWinCondition();
    }
    PlayerDied.Raise();
}

void ZandrelManager::UpdateFollowPlayerIDOnDeath(std::uint16_t playerID, std::uint16_t killerID) {
    const bool isThere = GetServerObject(killerID) != nullptr;
    // The killer is followed if it still exists as a server object and isn't the victim. A
    // self-inflicted death therefore falls through to the leader or a random live player.
    const std::uint16_t target = isThere && killerID != playerID ? killerID : FindCandidateToFollow();
    // With no target the watchers keep the one they have.
    if (target == 0) {
        const int botsAlive = GetCountOfAliveOrSpawningOrRespawningOrChoosingSpawnAIPlayers();
        if (botsAlive == 0 || !sharedGameManager->ShouldScoresBePlayerRankOnDeath()) return;
        Log().Warn(
            "UpdateFollowPlayerIDOnDeath() player {0} killed by {1} but playerToFollow is left as is for existing "
            "players which is possibly BAD.gamemode is: {2} gamestate is: {3} numAlive players is: {4}",
            playerID, killerID, NameOf(sharedGameManager->currentGameMode), NameOf(sharedGameManager->currentGameState),
            botsAlive);
        return;
    }
    for (const auto& [actorNumber, watcher] : playerComponents) {
        // If 9 kills 4, a watcher of 4 moves on to 9 while a watcher of 5 stays put. The victim's
        // own entry is skipped, so its follow target isn't set here.
        if (actorNumber != playerID && watcher->followPlayerID == playerID) watcher->SetFollowPlayerID(target);
    }
}

std::uint16_t ZandrelManager::FindCandidateToFollow() {
    const std::uint16_t leaderID = sharedGameManager->sharedLeaderBoardManager->GetCurrentLeaderID();
    const PlayerComponent* leader = GetPlayerComponent(leaderID);
    // The leader must be strictly ALIVE to be chosen, whereas the random fallback accepts the
    // wider live states.
    const bool isAlive = leader && leader->sharedPlayerComponent->playerState == PlayerState::ALIVE;
    return isAlive ? leaderID : FindRandomAlivePlayer();
}

std::uint16_t ZandrelManager::FindRandomAlivePlayer() {
    const std::vector<int> live = GetIdsOfAliveOrSpawningOrChoosingSpawnOrRespawningPlayers();
    // The empty list is caught before the pick, and 0 tells callers that nobody was found.
    return live.empty() ? std::uint16_t{0} : static_cast<std::uint16_t>(unsyncedRNG.Pick(live));
}

std::vector<int> ZandrelManager::GetIdsOfAliveOrSpawningOrChoosingSpawnOrRespawningPlayers() const {
    std::vector<int> live;
    for (const auto& [actorNumber, player] : playerComponents) {
        if (IsLive(*player)) live.push_back(actorNumber);
    }
    return live;
}

// --- Counts --------------------------------------------------------------------------------------------------------

int ZandrelManager::GetCountOfHumanPlayers() const {
    // Player state isn't looked at, so dead players are counted too.
    return CountPlayers(playerComponents, [](const PlayerComponent& player) { return !player.isServerAIPlayer; });
}

int ZandrelManager::GetCountOfAIPlayers() const {
    return CountPlayers(playerComponents, [](const PlayerComponent& player) { return player.isServerAIPlayer; });
}

int ZandrelManager::GetCountOfAliveOrSpawningOrRespawningOrChoosingSpawnAIPlayers() const {
    return CountPlayers(playerComponents,
                        [](const PlayerComponent& player) { return player.isServerAIPlayer && IsLive(player); });
}

int ZandrelManager::GetCountOfAliveHumanAndAIPlayers() const {
    return CountPlayers(playerComponents, IsLive);
}

bool ZandrelManager::IsAnyPlayerStillSpawning() const {
    // Only players choosing a spawn count here, not those in other spawning states.
    return CountPlayers(playerComponents, [](const PlayerComponent& player) {
               return player.sharedPlayerComponent->playerState == PlayerState::CHOOSING_SPAWN;
           }) > 0;
}

float ZandrelManager::GetPercentOfPlayersRemaining() const {
    const int numAtStart = progress.numHumanAndAIPlayersAtStartOfPlaying;
    // The result is a fraction, not a value out of 100: 25 live players of 100 at the start give
    // 0.25. A start count below 1 gives 0, which avoids dividing by zero.
    return numAtStart < 1 ? 0 : static_cast<float>(GetCountOfAliveHumanAndAIPlayers()) / static_cast<float>(numAtStart);
}

// --- Teams ---------------------------------------------------------------------------------------------------------

void ZandrelManager::EnsurePlayerIsInTeamIfNecessary(NetworkGameMode /*mode*/, NetworkGameState /*state*/,
                                                     bool shouldResetTeam, PlayerComponent& player) {
    if (!teamChooser || player.sharedPlayerComponent->IsSpectator()) return;
    // A valid team is kept unless a reset is asked for, so repeated calls don't reshuffle players.
    if (!shouldResetTeam && teamChooser->IsTeamValid(player)) return;
    serverTeamManager->RemovePlayerFromTeam(player, false);
    const IReadOnlyServerTeamData* team =
        teamChooser->ChooseTeam(player.gameObject->serverObjectID, player.isServerAIPlayer, "");
    // The team ID is set before PlaceOnTeam, which is handed nothing but the player. If no team
    // was chosen, the player gets NO_TEAM_ID and the remaining steps still run.
    player.gameObject->teamID = team ? team->TeamID() : SharedGameManager::NO_TEAM_ID;
    teamChooser->PlaceOnTeam(player);  // a full team may have bots, who make room
    serverTeamManager->SpreadTeamID(player, player.gameObject->teamID);
}

}  // namespace zandrel
