/*
 * Runs the defense mode as a state machine in which waves of creeps come for the crystals.
 * ChangeGameStateOrMode loads the stage and collects crystals and spawners; from then on
 * HalfSecondUpdate moves the match from PREPARATION through BATTLE to RESULTS, and on to the next
 * wave, VICTORY or DESTROYED. SetState does the work of entering a state and sends the state event
 * to the players, while UpdateStatusEventIfNecessary reports crystal health and creep counts. The
 * latest of both events are kept, so that NewPlayerAdded can bring a late player up to date.
 */
#include "simulation/match/DefenseModeManager.h"

#include <algorithm>
#include <cmath>

#include "core/LoggerBase.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedDefenseModeManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/math/SharedMathExtensions.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/bots/ServerAIPlayerManager.h"
#include "simulation/creatures/AIComponent.h"
#include "simulation/match/MatchRoom.h"
#include "simulation/match/ServerDefenseCrystalComponent.h"
#include "simulation/match/ServerDefenseSpawnerComponent.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/NetworkManager.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/replication/ServerNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ServerObjectManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

// The times are in seconds and are compared with secondsInState, which grows by 0.5 per update; 10
// seconds of preparation are therefore 20 updates.
constexpr float PREPARATION_TIME = 10;
constexpr float RESULTS_TIME = 8;
constexpr float GAMEOVER_TIME = 5;
constexpr float NO_END = 9999;
constexpr float HEALTH_PER_POINT = 200;
constexpr float HIGHEST_COMPLETION_OF_LOST_WAVE = 0.99F;  // its last creep may fall together with the crystal

int PointsFor(float health) {
    // Rounds down, so health of 450 gives 2 points and anything under 200 gives none.
    return SharedMathExtensions::FloorToInt(health / HEALTH_PER_POINT);
}

using Crystal = Ref<ServerDefenseCrystalComponent>;

/// 0 for one that fell.
float GetHealth(const Crystal& crystal) {
    return crystal ? crystal->objectNetworkHandler->sharedAbilityHandler->GetStatisticValueIfExists(
                         StatisticType::HEALTH, 0)
                   : 0;
}

void LowerHealth(const Crystal& crystal, float health) {
    // Health is never raised here. For a crystal that fell GetHealth gives 0, so the method
    // returns before using the empty reference, as long as the health passed in is not negative.
    if (GetHealth(crystal) <= health) return;
    crystal->objectNetworkHandler->sharedAbilityHandler->SetStatisticValue(StatisticType::HEALTH, health);
}

}  // namespace

DefenseModeManager::DefenseModeManager(ZandrelManager& manager)
    : ServerManager(manager), distanceGrid(*manager.sharedGameManager) {}
DefenseModeManager::~DefenseModeManager() = default;

// --- Beginning -----------------------------------------------------------------------------------------------------

void DefenseModeManager::ResetState() {
    // Leaves score and roomClosed alone, so the score outlasts the reset at the end of a match;
    // InitializeWorldState clears those two. The emptied lists must be filled by
    // FindSpecialBuildings before the next wave.
    state = DefenseModeState::UNINITIALIZED;
    secondsInState = 0;
    spawners.clear();
    crystals.clear();
    latestStateEvent.reset();
    latestStatusEvent = {};
    waveNumber = 0;
    numPlayersAtStartOfWave = 1;
    previouslyJoinedUserIDs.clear();
}

void DefenseModeManager::InitializeWorldState() {
    ResetState();
    score = 0;
    roomClosed = false;
    if (!Shared().IsDefenseMode()) return;
    // An empty stage ID means the first stage. An unknown one falls back to it as well, and
    // stageId is changed along with the configuration so that the state events name the stage
    // really played.
    stageId = Shared().stageId.empty() ? GameData::DEFENSE_FIRST_STAGE : Shared().stageId;
    gameConfig = Data().GetDefenseConfig(stageId);
    if (!gameConfig) {
        Log().Warn("DefenseModeManager there is no stage {0}, playing {1}", stageId, GameData::DEFENSE_FIRST_STAGE);
        stageId = GameData::DEFENSE_FIRST_STAGE;
        gameConfig = Data().GetDefenseConfig(stageId);
    }
    InitializeCosts();
}

void DefenseModeManager::ChangeGameStateOrMode() {
    InitializeWorldState();
    if (!Shared().IsDefenseMode()) return;
    // Has to come before SetState, because entering PREPARATION configures the spawners found here
    // and reports the crystals' health. It also sets the goals that RefreshGrid, further down,
    // works with.
    FindSpecialBuildings();
    if (Shared().currentGameState == NetworkGameState::PLAYING) SetState(DefenseModeState::PREPARATION);
    distanceGrid.RefreshGrid();
}

void DefenseModeManager::FindSpecialBuildings() {
    // The sum is kept as the full health against which UpdateBattle measures the half that closes
    // the room.
    totalInitialCrystalHealth = 0;
    std::vector<Vector2i> goals;
    for (const auto& [id, object] : zandrelManager.serverObjects) {
        if (auto* crystal = object->GetComponent<ServerDefenseCrystalComponent>()) {
            crystals.emplace_back(crystal);
            goals.push_back(ArrayPositionOf(object->transform.position));
            latestStatusEvent.crystalHPs.push_back(GetHealth(crystal));
            totalInitialCrystalHealth += GetHealth(crystal);
        } else if (auto* spawner = object->GetComponent<ServerDefenseSpawnerComponent>()) {
            // The place in this list decides which entry of a wave's configuration the spawner
            // gets, so the order in which the objects are visited matters.
            spawners.push_back(spawner);
        }
    }
    distanceGrid.SetGoalPositions(std::move(goals));
}

// --- Waves ---------------------------------------------------------------------------------------------------------

void DefenseModeManager::SetState(DefenseModeState newState) {
    // UNINITIALIZED is entered through ResetState, not here; such a request changes nothing and
    // sends nothing.
    if (newState == DefenseModeState::UNINITIALIZED) return;
    const float now = zandrelManager.serverTime;
    state = newState;
    stateStartTime = now;
    secondsInState = 0;
    // Stands for states without an end of their own below. The battle is one of them, since it
    // ends by what happens and not by time.
    stateEndTime = now + NO_END;
    if (newState == DefenseModeState::PREPARATION) {
        stateEndTime = now + PREPARATION_TIME;
        // Counted once per wave: whoever joins later does not change its creeps until the next
        // preparation. At least 1 is used, so the multipliers are never asked about 0 players.
        numPlayersAtStartOfWave = std::max(zandrelManager.aiPlayerManager->CountPeople(), 1);
    } else if (newState == DefenseModeState::RESULTS) {
        stateEndTime = now + RESULTS_TIME;
        // Done before the event is built, so that the event already carries the new score.
        AddScoreForCrystals();
    } else if (newState == DefenseModeState::BATTLE && waveNumber >= NumWaves() - 1) {
        // The last wave lets nobody new in. waveNumber counts from 0, so with 5 waves this happens
        // at 4.
        CloseRoom();
    } else if (newState == DefenseModeState::DESTROYED) {
        // Taken at the moment of defeat and kept, because the live ratio changes once creeps are
        // removed.
        completionOfLostWave = std::min(CalcRatioOfDeadCreeps(), HIGHEST_COMPLETION_OF_LOST_WAVE);
    }
    latestStateEvent = std::make_unique<SetDefenseModeStateEvent>(
        SetDefenseModeStateEvent{.defenseModeState = state,
                                 .startTime = stateStartTime,
                                 .endTime = stateEndTime,
                                 .stageId = stageId,
                                 .score = score,
                                 .waveNumber = static_cast<std::uint8_t>(waveNumber),
                                 .numPlayersAtStartOfWave = static_cast<std::uint8_t>(numPlayersAtStartOfWave)});
    zandrelManager.networkManager->SendEventToAllPlayers(*latestStateEvent);
    if (newState != DefenseModeState::PREPARATION) return;
    // Needs the waveNumber and player count settled above. The status goes out afterwards, so that
    // it shows the creep counts of the new wave and not of the last one.
    ReconfigureSpawnersForWave();
    UpdateStatusEventIfNecessary();
}

bool DefenseModeManager::IsDecided() const {
    // The results of the last wave already count as decided, although VICTORY follows only when
    // RESULTS_TIME is over.
    const bool isLastWon = state == DefenseModeState::RESULTS && waveNumber >= NumWaves() - 1;
    return isLastWon || state == DefenseModeState::VICTORY || state == DefenseModeState::DESTROYED;
}

int DefenseModeManager::NumWaves() const {
    return gameConfig ? static_cast<int>(gameConfig->waves.size()) : 0;
}

void DefenseModeManager::HalfSecondUpdate() {
    if (!Shared().IsDefenseMode()) return;
    secondsInState += 0.5F;
    switch (state) {
        case DefenseModeState::PREPARATION:
            if (secondsInState < PREPARATION_TIME) return;
            // Spawners are reset right before the battle starts, after SetConfig gave them their
            // wave at the beginning of the preparation.
            for (ServerDefenseSpawnerComponent* spawner : spawners)
                spawner->ResetState();
            return SetState(DefenseModeState::BATTLE);
        case DefenseModeState::BATTLE:
            return UpdateBattle();
        case DefenseModeState::RESULTS:
            if (secondsInState >= RESULTS_TIME) ResultsStateDone();
            return;
        case DefenseModeState::VICTORY:
        case DefenseModeState::DESTROYED:
            if (secondsInState < GAMEOVER_TIME) return;
            zandrelManager.ChangeGameModeAndGameStateImmediately(Shared().currentGameMode,
                                                                 NetworkGameState::ENDING_SCREEN, 0, true);
            // Leaves the state UNINITIALIZED, so the following updates do nothing and the ending
            // screen is not asked for again.
            return ResetState();
        case DefenseModeState::UNINITIALIZED:
            return;
    }
}

void DefenseModeManager::UpdateBattle() {
    UpdateStatusEventIfNecessary();
    // There is no return here on purpose of the check below: if the last creep and the last
    // crystal fall in the same half second, RESULTS is entered first and DESTROYED right after, so
    // the defeat stands. The crystals add no points then, their health being 0.
    if (CreepsRemaining() == 0) SetState(DefenseModeState::RESULTS);
    const float health = CrystalHealth();
    // The healths are added up, so the match goes on while one crystal stands. With 2000 at the
    // beginning, the room closes once 1000 or less are left.
    if (health <= 0) {
        SetState(DefenseModeState::DESTROYED);
    } else if (health <= totalInitialCrystalHealth * 0.5F) {
        CloseRoom();
    }
}

void DefenseModeManager::ResultsStateDone() {
    // waveNumber counts from 0: after wave 4 of 5 the match is won, before that the next wave is
    // prepared.
    if (waveNumber >= NumWaves() - 1) return SetState(DefenseModeState::VICTORY);
    ++waveNumber;
    SetState(DefenseModeState::PREPARATION);
}

void DefenseModeManager::ReconfigureSpawnersForWave() {
    totalCreepsConfigured = 0;
    // With no wave left, or no configuration at all, the total stays 0, and CalcRatioOfDeadCreeps
    // relies on that case being handled.
    if (waveNumber >= NumWaves()) return;
    const auto& wave = gameConfig->waves[static_cast<std::size_t>(waveNumber)].spawners;
    const float amount = SharedDefenseModeManager::CalcCreepAmountMultiplier(numPlayersAtStartOfWave);
    const float level = SharedDefenseModeManager::CalcCreepLevelMultiplier(numPlayersAtStartOfWave);
    for (std::size_t place = 0; place < spawners.size(); ++place) {
        if (place >= wave.size()) {
            Log().Error("DefenseModeManager ReconfigureSpawnersForWave found spawner #{0} but only {1} configured.",
                        place, wave.size());
            continue;
        }
        spawners[place]->SetConfig(wave[place], amount, level);
        // A place may be empty in a wave. The spawner is still told so through SetConfig, but adds
        // nothing to the total.
        if (!wave[place]) continue;
        // Rounded down for each spawner, not for the sum: with a multiplier of 1.5, an amount of 5
        // and a burst of 3 give 22 creeps from 22.5.
        totalCreepsConfigured +=
            SharedMathExtensions::FloorToInt(amount * static_cast<float>(wave[place]->amount * wave[place]->burst));
    }
}

void DefenseModeManager::CloseRoom() {
    // Several paths lead here, and UpdateBattle comes by every half second while health is low;
    // the flag keeps the match room from being told again each time.
    if (roomClosed) return;
    roomClosed = true;
    zandrelManager.matchRoom->SetClosed(true);
}

// --- How it stands -------------------------------------------------------------------------------------------------

int DefenseModeManager::CreepsRemaining() const {
    // Creeps still to come count as well as those alive, so a pause between two bursts does not
    // end the wave.
    int remaining = 0;
    for (const ServerDefenseSpawnerComponent* spawner : spawners)
        remaining += spawner->GetCreepsRemaining() + spawner->GetCreepsAlive();
    return remaining;
}

float DefenseModeManager::CrystalHealth() const {
    float health = 0;
    for (const Crystal& crystal : crystals)
        health += GetHealth(crystal);
    return health;
}

float DefenseModeManager::CalcRatioOfDeadCreeps() const {
    // Avoids dividing by 0 when no creeps were configured. Otherwise 40 configured and 10
    // remaining give 0.75, and the clamp keeps the ratio at 0 when more remain than were
    // configured.
    if (totalCreepsConfigured == 0) return 0;
    return std::clamp(1 - static_cast<float>(CreepsRemaining()) / static_cast<float>(totalCreepsConfigured), 0.0F,
                      1.0F);
}

// After a defeat the creeps are cleared away, which wins nothing.
float DefenseModeManager::GetCompletionOfWave() const {
    if (state == DefenseModeState::PREPARATION) return 0;
    if (state == DefenseModeState::RESULTS || state == DefenseModeState::VICTORY) return 1;
    // During the battle the value is capped at 0.99, so a wave counts as complete only from
    // RESULTS on.
    return state == DefenseModeState::DESTROYED ? completionOfLostWave
                                                : std::min(CalcRatioOfDeadCreeps(), HIGHEST_COMPLETION_OF_LOST_WAVE);
}

void DefenseModeManager::UpdateStatusEventIfNecessary() {
    DefenseModeStatusEvent now;
    for (const Crystal& crystal : crystals)
        now.crystalHPs.push_back(GetHealth(crystal));
    for (const ServerDefenseSpawnerComponent* spawner : spawners) {
        now.creepsToSpawn.push_back(spawner->GetCreepsRemaining());
        now.creepsAlive.push_back(spawner->GetCreepsAlive());
    }
    // Compares with what was last sent, so an update in which nothing happened costs no message.
    // The lists keep the order of crystals and spawners, and a fallen crystal stays in its place
    // with 0.
    const bool isSame = now.crystalHPs == latestStatusEvent.crystalHPs &&
                        now.creepsToSpawn == latestStatusEvent.creepsToSpawn &&
                        now.creepsAlive == latestStatusEvent.creepsAlive;
    if (isSame) return;
    latestStatusEvent = std::move(now);
    zandrelManager.networkManager->SendEventToAllPlayers(latestStatusEvent);
}

// --- Rewards -------------------------------------------------------------------------------------------------------

void DefenseModeManager::AddScoreForCrystals() {
    // Rounds down for each crystal: two with 300 health give 1 point each, not 3 together. It runs
    // on each entry into RESULTS, so surviving health pays again after every wave.
    for (const Crystal& crystal : crystals)
        score += PointsFor(GetHealth(crystal));
}

void DefenseModeManager::OnAIKilled(AIComponent& creature, std::uint16_t playerIDofAttacker, AbilityType killAbility) {
    // Creatures of LUMA_TEAM_ID bring neither score nor rewards when they die.
    if (creature.objectNetworkHandler->teamID == SharedGameManager::LUMA_TEAM_ID) return;
    score += PointsFor(creature.GetMaxHP());
    // Without a player behind the kill, mana and kill count are skipped, but the score above and
    // the loot below still come.
    if (PlayerComponent* killer = zandrelManager.GetPlayerComponent(playerIDofAttacker)) {
        if (Data().baseEnemyManaDrop > 0) {
            killer->objectNetworkHandler->sharedAbilityHandler->ChangeStatistic(StatisticType::MANA,
                                                                                Data().baseEnemyManaDrop);
            killer->objectNetworkHandler->OverrideSendManaNextUpdate();
        }
        killer->IncrementNumKills(killAbility);
        zandrelManager.networkManager->SendAllLeaderBoardScoresToPlayers();
    }
    DropRewards(creature.physicsComponent->GetPosition());
}

void DefenseModeManager::DropRewards(KessVec2 position) {
    constexpr float CHANCE_OF_LOOT_DROP = 0.1F;
    ServerObjectManager& objects = *zandrelManager.objectManager;
    // The floor turns the draw into 0, 1 or 2 gold: 0.1 gives 0.9 and so nothing, 0.5 gives 1.5
    // and so 1, 0.9 gives 2.1 and so 2.
    const double gold = std::floor(0.75 + Shared().simpleRNG.GetUniform() * 1.5);
    if (gold > 0) objects.CreateLoot({{StatisticType::GOLD, static_cast<float>(gold)}}, position);
    if (!zandrelManager.unsyncedRNG.Chance(CHANCE_OF_LOOT_DROP)) return;
    const MetaID item = Data().GetRandomPossibleItemForDroppedItem(ObjectType::DROPPED_ITEM);
    const int roll = Shared().simpleRNG.GetIntFromInclusiveRange(1, 10);
    // Rolls 1 to 5 give level 1, 6 to 8 give level 5, and 9 and 10 give level 10.
    const int level = roll <= 5 ? 1 : roll <= 8 ? 5 : 10;
    objects.CreateDroppedItem(item, position, {0.001F, 0.001F}, level, 0);
}

void DefenseModeManager::NewPlayerAdded(PlayerComponent& player) {
    constexpr int GOLD_PER_ROUND = 5;
    // Before the first state there is nothing to catch up on. Afterwards the state goes first and
    // then the status, the order in which SetState sends them too.
    if (latestStateEvent) {
        ServerNetworkHandler& queues = *player.serverNetworkHandler;
        queues.AddServerToClientUpdateEventToUnacknowledgedList(*latestStateEvent);
        queues.AddServerToClientUpdateEventToUnacknowledgedList(latestStatusEvent);
    }
    // During RESULTS the current wave is already over, so the player starts with the next one.
    const int round = state == DefenseModeState::RESULTS ? waveNumber + 1 : waveNumber;
    PlayerMatchResult& result = player.sharedPlayerComponent->sharedPlayerData.playerMatchResult;
    result.startRound = result.endRound = static_cast<std::uint8_t>(round);
    result.endRoundCompletion = 0;
    // Who has no account cannot be told from a newcomer.
    if (!player.userID.empty() && !previouslyJoinedUserIDs.insert(player.userID).second) return;
    // Makes up for the waves missed: joining in the results of wave 3 gives round 4 and 20 gold,
    // joining in wave 0 gives none. A user ID already in the set has returned above, so leaving
    // and coming back does not pay twice.
    player.objectNetworkHandler->sharedAbilityHandler->ChangeStatistic(StatisticType::GOLD,
                                                                       static_cast<float>(round * GOLD_PER_ROUND));
}

void DefenseModeManager::SetPMRInfoIfNecessary(PlayerMatchResult& result, const PlayerComponent& /*player*/) {
    // After ResetState the wave and state are gone, so a result written earlier is left as it is.
    if (!Shared().IsDefenseMode() || state == DefenseModeState::UNINITIALIZED) return;
    result.endRound = static_cast<std::uint8_t>(waveNumber);
    result.endRoundCompletion = GetCompletionOfWave();
    result.score = score;
}

// --- What administrators do ----------------------------------------------------------------------------------------

void DefenseModeManager::WinGame() {
    // Jumps to the last wave so that results show it as reached; max keeps the number at 0 when
    // there are no waves.
    waveNumber = std::max(NumWaves() - 1, 0);
    SetState(DefenseModeState::VICTORY);
}

void DefenseModeManager::LoseGame() {
    for (const Crystal& crystal : crystals)
        LowerHealth(crystal, 0);
    // In PREPARATION the next update starts the battle, and the one after it finds no crystal
    // health and enters DESTROYED.
    secondsInState = NO_END;  // and so into the battle, which is lost
}

void DefenseModeManager::SkipWaveTime() {
    // Goes through the normal entry into RESULTS, so the crystals' points are added and the next
    // wave follows after the usual wait.
    SetState(DefenseModeState::RESULTS);
}

void DefenseModeManager::DamageCrystals() {
    // Leaves standing crystals at 1 health and fallen ones as they are.
    for (const Crystal& crystal : crystals)
        LowerHealth(crystal, 1);
}

}  // namespace zandrel
