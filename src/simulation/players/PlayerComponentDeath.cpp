// Death and what it leaves behind, and the way back into the match.

#include <algorithm>
#include <cmath>
#include <limits>

#include "core/LoggerBase.h"
#include "core/Rounding.h"
#include "protocol/events/ChangePlayerStateEvent.h"
#include "protocol/events/ContinuePlayEvent.h"
#include "protocol/events/DeleteObjectEvent.h"
#include "protocol/events/PlayerKilledEvent.h"
#include "protocol/events/SharedPlayerDataEvent.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/map/GridManager.h"
#include "rules/map/MapPoisonManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"
#include "rules/math/SharedMathExtensions.h"
#include "rules/players/SharedPlayerComponent.h"
#include "schema/Names.h"
#include "simulation/bots/ServerPlayerAIComponent.h"
#include "simulation/match/ServerSpawnManager.h"
#include "simulation/match/ServerTeamManagerV2.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/players/PlayerMatchResultExtensions.h"
#include "simulation/replication/NetworkManager.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/replication/ServerNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ServerObjectManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

// Takes a player from the blow that kills it to its next life or the end of its match. PlayerDied
// drops the loot, credits the killer and picks the state that follows, all while the player still
// counts as ALIVE. If others can bring it back it waits; if its team is finished, EndMatchFor
// ranks the members together. A death coroutine then times the look at the body, the choice of
// whom to watch and the return, which ends in RespawnNearTeammate or ContinueAs. The two halves
// share respawnDuration, placeOfDeath, wishedCharacter and persistedResources, so the order in
// which these are written and read matters.
constexpr float TIME_WATCHING_BODY = 3;
constexpr int RESPAWN_TRIES = 100;
constexpr int MAX_RESPAWN_OFFSET = 5;

/// The size of the heaps into which dropped gold falls; below 1 it stays together.
float HeapSize(float gold) {
    // Dropped gold of 23 gives heaps of 10, 7 gives 5, 4 gives 2, and 1 gives 0, which DropGold
    // reads as "do not split".
    const float size = gold < 10 ? 5.0F : 10.0F;
    if (gold >= size) return size;
    const float small = std::floor(0.2F * gold);
    return small >= 1 ? small : std::floor(0.5F * gold);
}

}  // namespace

// Runs once per life: a player that is not ALIVE, such as one still RESPAWNING, is ignored. The
// steps before EnterStateAfterDeath must stay before it, because that call can change the state of
// the whole team and remove a bot's player object.
void PlayerComponent::PlayerDied(std::uint16_t killerID, AbilityType killAbility, bool modifyLeaderboard) {
    if (sharedPlayerComponent->playerState != PlayerState::ALIVE) return;
    DropAllLootAndAbilities();
    PlayerMatchResult& result = sharedPlayerComponent->sharedPlayerData.playerMatchResult;
    ++result.numDeaths;
    result.killedByAbility = killAbility;
    // Pushes still pending would otherwise act on the body or carry over into the next life.
    pushTime = 0;
    pushVelocity = {};
    unappliedPushes.clear();
    lastKillerID = killerID;
    Zandrel().networkManager->SendEventToAllPlayers(
        PlayerKilledEvent{.serverObjectID = static_cast<std::uint16_t>(actorNumber),
                          .killerObjectID = killerID,
                          .weaponAbilityType = killAbility});
    // A killerID of 0 means that nobody gets the credit. The killer's score is changed before
    // EnterStateAfterDeath, which may overwrite scores with final ranks.
    if (killerID != 0 && modifyLeaderboard) CreditKiller(killerID, killAbility);
    RemoveOwnedObjectsFromScene(false);

    const int teamSize = Zandrel().serverTeamManager->TeamSize();
    const PlayerState state = EnterStateAfterDeath(killerID);
    if (modifyLeaderboard && Shared().ShouldZeroScoreOnDeath()) LoseScore();
    // In teams of two or more, a bot that has just been set to DEAD gets no coroutine, as its
    // object has been removed. Without teams a person gets one in any case, if only to move on
    // from the body, while a bot needs a mode in which it can come back alone.
    const bool waits =
        teamSize >= 2 ? state != PlayerState::DEAD : !isServerAIPlayer || Shared().CanRespawnWithoutTeam();
    if (waits) StartDeathCoroutine();
}

// Works by the killer's ID for the score and by its component for the kill count, so a killer
// without a component can still have its score changed. Kills of teammates and of oneself do not
// count as kills.
void PlayerComponent::CreditKiller(std::uint16_t killerID, AbilityType killAbility) {
    const std::uint16_t killerTeam = Zandrel().serverTeamManager->GetTeamID(killerID);
    // Players without a team share NO_TEAM_ID, so equal IDs alone would make them all teammates.
    const bool isTeammate = killerTeam != SharedGameManager::NO_TEAM_ID && killerTeam == objectNetworkHandler->teamID;
    const bool isSuicide = killerID == actorNumber;
    SharedLeaderboardManager& board = *Shared().sharedLeaderBoardManager;
    const auto score = [&](int points) {
        const auto event = board.ModifyScoreAndGenerateLeaderboardEventForThisPlayer(killerID, points);
        if (event) Zandrel().networkManager->SendEventToAllPlayers(*event);
    };
    PlayerComponent* killer = Zandrel().GetPlayerComponent(killerID);
    if (killer && !isTeammate && !isSuicide) {
        killer->IncrementNumKills(killAbility);
        if (Shared().ShouldScoresBePoints()) {
            const bool defended = Zandrel().IsThereMainTowerNearHitEnemy(*killer, physicsComponent->GetPosition());
            const float multiplier = defended ? Data().pointsMultiplierForDefending : 1;
            // The product is rounded down: 5 points per kill with a multiplier of 1.5 would give
            // 7, not 8.
            score(SharedMathExtensions::FloorToInt(multiplier * static_cast<float>(Data().pointsPerKill)));
        }
    }
    // Suicide is asked first, because a player in a team is also its own teammate and would get 0
    // instead of -1.
    if (Shared().ShouldScoresBeKills()) score(isSuicide ? -1 : isTeammate ? 0 : 1);
}

// --- The state after death -----------------------------------------------------------------------------------------

void PlayerComponent::AnnounceState(PlayerState state, float time) {
    sharedPlayerComponent->playerState = state;
    physicsComponent->LeaveSensors();
    const KessVec2 position = gameObject->transform.position;
    Zandrel().networkManager->SendEventToAllPlayers(ChangePlayerStateEvent{.serverObjectID = gameObject->serverObjectID,
                                                                           .state = state,
                                                                           .xPosition = position.x,
                                                                           .yPosition = position.y,
                                                                           .serverTimeForChange = time});
}

// Chooses between waiting for a respawn, watching others and the end for the team. It must run
// while playerState is still ALIVE, because the count of the living relies on that.
PlayerState PlayerComponent::EnterStateAfterDeath(std::uint16_t killerID) {
    const bool respawnsAlone = Shared().CanRespawnWithoutTeam();
    // The dying player still counts itself.
    const int numAlive = Zandrel().serverTeamManager->CountPlayersAliveInTeam(*this);
    // A count of 2 means that one teammate still lives, so the team goes on; a count of 1 is the
    // dying player alone.
    if (!respawnsAlone && numAlive < 2) return EliminateTeam(killerID, numAlive);

    const bool isWaitingGame = respawnsAlone && Shared().IsWaitingGame();
    // The waiting game has a fixed wait, set anew at each death, and therefore does not grow
    // below.
    if (isWaitingGame) respawnDuration = Data().waitingGameRespawnWait;
    const bool comesBack = respawnsAlone || Shared().CanRespawnAtAll();
    AnnounceState(comesBack ? PlayerState::WAITING_RESPAWN : PlayerState::FOLLOW_PLAYER,
                  Zandrel().serverTime + respawnDuration);
    // Lengthened after the announcement, so this death still uses the old value. With a wait of 10
    // and an increase of 2, clients hear 10 now and 12 at the next death. DeathHandlerCoroutine
    // subtracts the increase again, so the two places must change together.
    if (!isWaitingGame) respawnDuration += Data().respawnTimeIncreasePerDeath;
    return sharedPlayerComponent->playerState;
}

// Called for the last living member of a team, or for a player without a team, who then forms a
// team of one. The member list is copied, so that changes to the team during EndMatchFor do not
// disturb its loops.
PlayerState PlayerComponent::EliminateTeam(std::uint16_t killerID, int numAlive) {
    const std::uint16_t teamID = objectNetworkHandler->teamID;
    std::vector<PlayerComponent*> team{this};
    if (teamID != SharedGameManager::NO_TEAM_ID) {
        const auto* members = Zandrel().serverTeamManager->GetPlayersOnTeam(teamID);
        team = members ? *members : std::vector<PlayerComponent*>{};
    }
    // Without ranking by death nothing is announced and playerState is left as it is; the returned
    // value only helps PlayerDied decide whether to start the coroutine.
    if (team.empty() || !Shared().ShouldScoresBePlayerRankOnDeath()) {
        Log().Warn(
            "PlayerComponent PlayerDied() player with id: {0} died teamid is: {1} numPlayerLeftAliveOnTeam is: {2} "
            "but mode is not ROYALE, we don't send changeplayerstateevent nor leaderboardevents on death right now",
            actorNumber, teamID, numAlive);
        return PlayerState::WAITING_RESPAWN;
    }
    // Members who died earlier get this killer too, since
    // EnsureFollowLiveTeammateKillerOrValidPlayer turns to lastKillerID once nobody in the team
    // lives.
    for (PlayerComponent* member : team)
        member->lastKillerID = killerID;
    // The number of living teams is read before any state changes, so this team is still among
    // them: with three others left, it takes rank 4.
    EndMatchFor(team, Shared().GetNumberOfAliveTeams());
    return sharedPlayerComponent->playerState;
}

// Gives each member the same rank, a final state and its match result. The caller works out the
// rank, because it depends on whether the team still counts as living.
void PlayerComponent::EndMatchFor(const std::vector<PlayerComponent*>& team, int rank) {
    SharedLeaderboardManager& board = *Shared().sharedLeaderBoardManager;
    std::vector<std::uint16_t> memberIDs;
    for (PlayerComponent* member : team) {
        // Who still looks at its own body looks up in time.
        const bool watchesOthers = member->followPlayerID != member->actorNumber;
        // A coroutine beyond its first wait has already checked playerState and would respawn the
        // player later, so it has to be stopped. One still in the first wait finds the new state
        // at that check and ends by itself.
        if (watchesOthers) member->StopDeathCoroutine();
        memberIDs.push_back(static_cast<std::uint16_t>(member->actorNumber));
        board.SetScore(memberIDs.back(), static_cast<std::uint16_t>(rank));
        // Bots have nobody to watch for and leave the match as DEAD; people stay on as watchers.
        member->AnnounceState(member->isServerAIPlayer ? PlayerState::DEAD : PlayerState::FOLLOW_PLAYER,
                              Zandrel().serverTime);
        if (member->isServerAIPlayer) Zandrel().objectManager->RemovePlayerObject(member->actorNumber, false);
    }
    // A second loop, so that the scores and states of the whole team are set before the first
    // result goes out.
    for (PlayerComponent* member : team)
        member->SendPlayerMatchResultIfNeeded(false);
    if (const auto event = board.GenerateServerToClientRoyaleLeaderBoardEventForPlayers(memberIDs)) {
        Zandrel().networkManager->SendEventToAllPlayers(*event);
    }
}

// The dead of a team wait for somebody who lives.
void PlayerComponent::EndMatchForThoseLeftBehind() {
    const bool canEndIt = Shared().currentGameState == NetworkGameState::PLAYING && !Zandrel().changingState &&
                          Shared().ShouldScoresBePlayerRankOnDeath() && !Shared().CanRespawnWithoutTeam();
    if (!canEndIt || !sharedPlayerComponent->IsAliveOrSpawningOrChoosingSpawnOrRespawning()) return;
    const ServerTeamManagerV2& teams = *Zandrel().serverTeamManager;
    const IReadOnlyServerTeamData* team = teams.GetTeam(objectNetworkHandler->teamID);
    if (!team || team->PlayerComponents().empty() || teams.CountPlayersAliveInTeam(*this) > 0) return;
    // Nobody here is alive, so the team is missing from the count and 1 is added: three other
    // teams give rank 4, the same as in EliminateTeam.
    EndMatchFor(std::vector(team->PlayerComponents()), Shared().GetNumberOfAliveTeams() + 1);
}

void PlayerComponent::LoseScore() {
    const auto id = static_cast<std::uint16_t>(actorNumber);
    SharedLeaderboardManager& board = *Shared().sharedLeaderBoardManager;
    // Adds the negative of the present score, so 7 changes by -7 and ends at 0.
    const auto event = board.ModifyScoreAndGenerateLeaderboardEventIfNecessary(id, -board.GetScore(id).score);
    if (event) Zandrel().networkManager->SendEventToAllPlayers(*event);
    Zandrel().RefreshPlayersTeamLeaderboard();
}

// --- What falls to the ground --------------------------------------------------------------------------------------

void PlayerComponent::DropAllLootAndAbilities() {
    ServerObjectManager& objects = *Zandrel().objectManager;
    const KessVec2 position = gameObject->transform.position;
    const std::vector<StatisticValue> carried =
        objectNetworkHandler->sharedAbilityHandler->GetCurrentStatisticsToSend(Zandrel().serverTime, false);
    float powerOrbs = 0;
    for (const StatisticValue& statistic : carried) {
        switch (statistic.statisticType) {
            case StatisticType::WOOD:
            case StatisticType::STONE:
                // Each resource falls as one piece with its full amount. If the setting is off,
                // ResetValuesForContinuedPlay carries wood and stone over into the next life
                // instead.
                if (Data().dropResourcesWhenDead && statistic.value > 0) objects.CreateLoot({statistic}, position);
                break;
            case StatisticType::POWER_ORBS:
                powerOrbs += statistic.value;
                break;
            case StatisticType::GOLD:
                DropGold(statistic.value);
                break;
            default:
                break;
        }
    }
    if (Shared().UsePowerOrbs() && Zandrel().CanPickupLoot()) {
        // Half of the orbs plus one, rounded up, each as its own piece: 0 orbs leave 1, 2 leave 2
        // and 5 leave 3. Even a player without orbs is thus worth one.
        const int copies = SharedMathExtensions::CeilToInt((powerOrbs + 1) * 0.5F);
        objects.CreateCopiesOfLoot({{StatisticType::POWER_ORBS, 1}}, position, copies);
    }
    if (Shared().ShouldDropAbilitiesOnDeath()) DropAbilitiesOnDeath();
}

// Splits the lost gold into heaps, leaves the rest with the player and, where carried gold is the
// score, updates the leaderboard at once.
void PlayerComponent::DropGold(float held) {
    const float dropped = Zandrel().CanPickupLoot() ? Shared().GoldDroppedWhenDead(held) : 0;
    // Written as a negation so that a value that is not a number also ends here.
    if (!(dropped > 0)) return;
    ServerObjectManager& objects = *Zandrel().objectManager;
    const KessVec2 position = gameObject->transform.position;
    const auto total = static_cast<float>(RoundHalfToEven(dropped));
    const float heap = HeapSize(dropped);
    float onTheGround = 0;
    // Stops while at least a little is left for the last heap. For 23 it drops 10 and 10 and
    // leaves 3; for 20 it drops 10 and leaves 10, so no empty heap follows. A heap size of 0 would
    // never advance, hence the check for at least 1.
    for (; heap >= 1 && onTheGround < total - heap; onTheGround += heap) {
        objects.CreateLoot({{StatisticType::GOLD, heap}}, position);
    }
    if (total > onTheGround) objects.CreateLoot({{StatisticType::GOLD, total - onTheGround}}, position);

    // Both amounts are rounded before subtracting, so that dropped and kept gold add up to the
    // rounded holding: 30 held and 23 dropped leave 7.
    const float kept = static_cast<float>(RoundHalfToEven(held)) - total;
    objectNetworkHandler->sharedAbilityHandler->SetStatisticValue(StatisticType::GOLD, kept);
    if (!Shared().ShouldScoresBeGoldCarried()) return;
    constexpr float HIGHEST_SCORE = std::numeric_limits<std::uint16_t>::max();
    // The score is what the kept gold will be worth after the respawn, the same formula that
    // ResetValuesForContinuedPlay uses later. It is capped at 65535 because a larger float cannot
    // be converted to the 16-bit score.
    const float score = std::min(Shared().GoldRetainedOnRespawn(kept), HIGHEST_SCORE);
    SharedLeaderboardManager& board = *Shared().sharedLeaderBoardManager;
    // Has to come before SetScore, while the board still holds the old score.
    board.UpdatePreviousTopScores();
    board.SetScore(static_cast<std::uint16_t>(actorNumber), static_cast<std::uint16_t>(score));
    if (const auto event = board.GenerateServerToClientUpdateEvent()) {
        Zandrel().networkManager->SendEventToAllPlayers(*event);
    }
}

// Fractions are cut off: 12.7 gold scores 12.
void PlayerComponent::ScoreGold(float gold) {
    const auto event = Shared().sharedLeaderBoardManager->SetScoreAndGenerateLeaderboardEventIfNecessary(
        static_cast<std::uint16_t>(actorNumber), static_cast<int>(gold));
    if (event) Zandrel().networkManager->SendEventToAllPlayers(*event);
}

// Empty slots and starting abilities leave nothing behind. Where players respawn without a team,
// the desired ability is not dropped either.
void PlayerComponent::DropAbilitiesOnDeath() {
    for (const AbilityInformation& ability : objectNetworkHandler->sharedAbilityHandler->currentAbilities) {
        if (ability.abilityType == AbilityType::UNINITIALIZED) continue;
        if (Data().IsStartingAbilityForAnyPlayerType(ability.abilityType)) continue;
        if (Shared().CanRespawnWithoutTeam() && ability.abilityType == desiredAbilityType) continue;
        DropAsItem(ability);
    }
}

// The total goes to the leaderboard for people and bots alike; after that a bot's AI is told,
// while a person gets the kill recorded by ability for the match result.
void PlayerComponent::IncrementNumKills(AbilityType killAbility) {
    ++numKills;
    RefreshNumKills();
    if (isServerAIPlayer) {
        if (auto* bot = gameObject->GetComponent<ServerPlayerAIComponent>()) bot->OnNumKillsIncreased();
    } else {
        PlayerMatchResultExtensions::AddAbilityKill(sharedPlayerComponent->sharedPlayerData.playerMatchResult,
                                                    killAbility);
    }
}

void PlayerComponent::RefreshNumKills() {
    // LeavePlay has taken spectators off the leaderboard, so nothing is written for them.
    if (sharedPlayerComponent->IsSpectator()) return;
    Shared().sharedLeaderBoardManager->SetNumKills(static_cast<std::uint16_t>(actorNumber),
                                                   static_cast<std::uint16_t>(numKills));
    sharedPlayerComponent->sharedPlayerData.playerMatchResult.numKills = numKills;
}

// --- Coming back ---------------------------------------------------------------------------------------------------

void PlayerComponent::StartDeathCoroutine() {
    StopDeathCoroutine();
    wishedCharacter = ObjectType::UNINITIALIZED;
    placeOfDeath = gameObject->transform.position;
    deathCoroutine = gameObject->StartCoroutine(DeathHandlerCoroutine());
}

void PlayerComponent::StopDeathCoroutine() {
    deathCoroutine.Stop();
}

// Runs in two waits: first the look at the body, then the rest of the announced respawn time. The
// state can change during the first wait, which is why it is checked afterwards and not at the
// start.
Routine PlayerComponent::DeathHandlerCoroutine() {
    ResetFollowPlayerID();
    co_await Seconds(TIME_WATCHING_BODY);
    if (followPlayerID == actorNumber) {  // else the player has chosen somebody
        // The follow method returns at once for a player that watches itself, so its own number
        // has to be cleared first.
        followPlayerID = 0;
        EnsureFollowLiveTeammateKillerOrValidPlayer();
    }
    // Comes after this player's own choice, because teammates who were watching it are sent to the
    // same living teammate where possible.
    EnsureTeammatesAreFollowingLivePlayer();
    if (sharedPlayerComponent->playerState != PlayerState::WAITING_RESPAWN) co_return;
    if (!Shared().ServerSideControlledRespawn()) co_return;
    // The death has lengthened the wait for the next one after it announced this one.
    const float rest = respawnDuration - TIME_WATCHING_BODY - Data().respawnTimeIncreasePerDeath;
    co_await Seconds(rest);
    // Both calls stop this very coroutine, so nothing may come after them.
    if (wishedCharacter == ObjectType::UNINITIALIZED) {
        RespawnNearTeammate();
    } else {
        ContinueAs(wishedCharacter);
    }
}

// Brings the player back with its present character, in state RESPAWNING until timeWhenWillSpawn.
// If nobody in the team lives and the mode has no respawn alone, it returns without changing state
// or position.
void PlayerComponent::RespawnNearTeammate() {
    StopDeathCoroutine();
    ResetFollowPlayerID();
    const bool respawnsAlone = Shared().CanRespawnWithoutTeam();
    const int numAlive = Zandrel().serverTeamManager->CountPlayersAliveInTeam(*this);
    if (numAlive < 1 && !respawnsAlone) return;

    const ObjectType type = gameObject->objectType;
    // Only the first way resets mana and cooldowns and refills persistedResources. The second
    // names the base class explicitly and so skips this class's own version.
    if (respawnsAlone) {
        ResetValuesForContinuedPlay(type);
    } else {
        MovingObjectComponent::ResetValuesForContinuedPlay(type);
    }
    sharedPlayerComponent->ResetStateForContinuedPlay();
    // Written after the reset, so that the reset cannot replace them.
    sharedPlayerComponent->playerState = PlayerState::RESPAWNING;
    sharedPlayerComponent->timeWhenWillSpawn = Zandrel().serverTime + Data().playerTimeSpawning;
    lastKillerID = 0;
    // The exchange hands the saved resources over and leaves the list empty, so they cannot be
    // granted twice.
    objectNetworkHandler->ResetStateForContinuedPlayOrStateChange(std::exchange(persistedResources, {}),
                                                                  !Shared().ShouldKeepAbilitiesOnDeath());
    // Minus infinity makes any time since the last message infinitely long, so the first message
    // of the new life is not held back.
    timeLastChatMessageSent = -std::numeric_limits<float>::infinity();
    ignorePlayerCommandIndexDifferenceNextUpdate = true;

    // Object, physics body and givenPlace must agree before the state is announced below.
    gameObject->transform.position = givenPlace = ChooseRespawnPosition(numAlive);
    physicsComponent->SetTransform(gameObject->transform.position, 0);
    physicsComponent->SetLinearVelocity({});
    SendChangePlayerStateEventToAllPlayers();
    // Added after the reset above, which could otherwise take it away with the old abilities.
    if (Shared().ShouldRespawnWithDesiredAbility()) AddDesiredAbilityIfPossible();
}

// Tries the place of death in the tutorial, then a spot near a living teammate, and otherwise a
// spawn point. The spawn point also serves when a teammate was counted but cannot be found.
KessVec2 PlayerComponent::ChooseRespawnPosition(int numTeammatesAlive) {
    if (Shared().IsTutorialMode()) {  // nobody walks back through all lessons
        KessVec2 besideTombstone = placeOfDeath - KessVec2{1, 0};
        LandOnFreeGround(besideTombstone);
        return besideTombstone;
    }
    if (numTeammatesAlive > 0 && !Shared().ShouldRespawnAtSpawnPoint() && !Shared().AlwaysRandomRespawn()) {
        if (const PlayerComponent* teammate = Zandrel().serverTeamManager->GetNearestAliveTeammate(*this)) {
            return FindPositionToRespawnNear(*teammate);
        }
        Log().Warn("PlayerComponent RespawnNearTeammate player id: {0} could not find live teammate.", actorNumber);
    }
    return Zandrel().serverSpawnManager->GetSpawnPositionForPlayer(static_cast<std::uint16_t>(actorNumber));
}

// Draws random grid offsets around the teammate until one is free. If all tries fail it returns
// the teammate's own cell, kept within the bounds but not tested for being free.
KessVec2 PlayerComponent::FindPositionToRespawnNear(const PlayerComponent& playerToRespawnBeside) {
    const MapPoisonManager::Bounds& safeArea = Shared().mapPoisonManager->GetSafestBoundsKnown();
    SimpleRNG& generator = Shared().simpleRNG;
    const KessVec2 center = safeArea.ClampPosition(
        Shared().gridManager->SnapPointToGrid(playerToRespawnBeside.gameObject->transform.position));
    for (int tried = 0; tried < RESPAWN_TRIES; ++tried) {
        const int distance = generator.GetIntFromInclusiveRange(MIN_RESPAWN_DISTANCE, MAX_RESPAWN_DISTANCE);
        // The distance is split between the axes, so the steps along x and y add up to it. A
        // distance of 8 with 3 along y gives, for example, (-5, 3). The upper limit keeps the x
        // part from going below zero when the distance is small.
        const int along = generator.GetIntFromInclusiveRange(0, std::min(MAX_RESPAWN_OFFSET, distance));
        const int xSign = generator.GetBoolean() ? -1 : 1;
        const int ySign = generator.GetBoolean() ? -1 : 1;
        const KessVec2 offset{static_cast<float>(xSign * (distance - along)), static_cast<float>(ySign * along)};
        // Clamping can pull a candidate closer to the teammate than the distance drawn.
        const KessVec2 candidate = safeArea.ClampPosition(center + offset);
        if (sharedPlayerComponent->CanPhaseToGridPosition(candidate)) return candidate;
    }
    return center;
}

// Prepares the player's own values for the next life and collects in persistedResources what
// survives. It must run before the network handler's reset, which receives that list. A type that
// is no player type is logged but still applied.
void PlayerComponent::ResetValuesForContinuedPlay(ObjectType newObjectType) {
    if (sharedPlayerComponent->IsSpectator()) return;
    if (!Data().IsPlayerType(newObjectType)) {
        Log().Warn("PlayerComponent ResetValuesForContinuedPlay() called with a non-player objectType: {0}",
                   NameOf(newObjectType));
    }
    gameObject->objectType = newObjectType;
    SharedAbilityHandler& numbers = *objectNetworkHandler->sharedAbilityHandler;
    numbers.ResetStatisticValue(StatisticType::MANA);
    numbers.ResetCooldowns();
    numbers.ClearStatusEffects();

    persistedResources.clear();
    if (!Data().dropResourcesWhenDead) {
        for (const StatisticType resource : {StatisticType::WOOD, StatisticType::STONE}) {
            persistedResources.push_back({resource, numbers.GetStatisticValueIfExists(resource, 0)});
        }
    }
    // DropGold has already lowered the statistic to the kept amount, so this works on what was
    // left after the death.
    const float gold = Shared().GoldRetainedOnRespawn(numbers.GetStatisticValueIfExists(StatisticType::GOLD, 0));
    if (gold > 0) persistedResources.push_back({StatisticType::GOLD, gold});
    if (Shared().ShouldScoresBeGoldCarried()) {
        ScoreGold(gold);
        Zandrel().RefreshPlayersTeamLeaderboard();
    }
    sharedPlayerComponent->ResetStateForContinuedPlay();
}

// The match has let the player in with its guardian; the account tells the others that it owns.
bool PlayerComponent::MayPlay(ObjectType guardian) const {
    if (!Data().IsPlayerType(guardian)) return false;
    const MetaID item = Shared().configurationManager->GetMetaID(guardian);
    // The present character needs no proof of ownership; for others, upgrade points below zero
    // mean that the player may not use it.
    return guardian == gameObject->objectType ||
           sharedPlayerComponent->sharedPlayerData.GetUpgradePointsForMetaID(item) >= 0;
}

// Notes the character a waiting player asks for; DeathHandlerCoroutine acts on it when the wait
// ends. A later request replaces an earlier one, and one that is not allowed is dropped without an
// answer.
void PlayerComponent::ContinuePlay(const ContinuePlayEvent& event) {
    const bool mayReturn = Shared().ServerSideControlledRespawn() && Shared().CanRespawnAtAll() &&
                           sharedPlayerComponent->playerState == PlayerState::WAITING_RESPAWN;
    if (!mayReturn || !MayPlay(event.objectType)) return;
    wishedCharacter = event.objectType;  // for the end of the wait
    const bool isDummy = Zandrel().settings.offlineMode && actorNumber > 1;
    // In offline mode, players other than number 1 come back at once instead of waiting.
    if (isDummy) ContinueAs(event.objectType);
}

// Returns the player at its place of death, possibly as another character, by deleting and
// recreating its object for the clients. RespawnNearTeammate, by contrast, keeps the object and
// moves it.
void PlayerComponent::ContinueAs(ObjectType character) {
    StopDeathCoroutine();
    // Read before the reset overwrites it, for the comparison further down.
    const ObjectType oldType = gameObject->objectType;
    ResetValuesForContinuedPlay(character);
    ResetFollowPlayerID();
    // Who watches others is carried along with them.
    LandOnFreeGround(placeOfDeath);
    gameObject->transform.position = placeOfDeath;
    physicsComponent->SetTransform(placeOfDeath, 0);
    objectNetworkHandler->ResetStateForContinuedPlayOrStateChange(std::exchange(persistedResources, {}),
                                                                  !Shared().ShouldKeepAbilitiesOnDeath());
    // Clients build the player anew, with its new character; its own client numbers its commands from 1 again.
    ResetPlayerCommandData();
    ignorePlayerCommandIndexDifferenceNextUpdate = true;
    objectNetworkHandler->SendDeletionEvent(DeleteObjectEvent{gameObject->serverObjectID, Zandrel().serverTime});
    objectNetworkHandler->SendCreationEvent();
    // Or they would take the player for gone, and show the old character beside the name.
    Zandrel().networkManager->SendEventToAllPlayers(GetCurrentSharedPlayerDataEvent());
    serverNetworkHandler->OnContinuePlay(true);
    // Objects built by the old character are removed here only if they outlived the death.
    if (character != oldType && !Shared().ShouldRemoveOwnedObjectsOnDeath()) RemoveAllMyObjects(true);
    const auto board = Shared().sharedLeaderBoardManager->AddPlayerIfNecessaryAndGenerateLeaderboardEventIfNecessary(
        static_cast<std::uint16_t>(actorNumber), 0, objectNetworkHandler->teamID);
    if (board) Zandrel().networkManager->SendEventToAllPlayers(*board);
}

}  // namespace zandrel
