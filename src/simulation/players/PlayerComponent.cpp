// A player's life as a component, and its way into the match.

#include "simulation/players/PlayerComponent.h"

#include <cmath>

#include "core/LoggerBase.h"
#include "protocol/events/ChangePlayerStateEvent.h"
#include "protocol/events/SharedPlayerDataEvent.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/configuration/TerrainType.h"
#include "rules/map/GridManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"
#include "rules/physics/KessBody.h"
#include "rules/physics/KessamarManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "schema/Names.h"
#include "simulation/match/ServerSpawnManager.h"
#include "simulation/match/ServerTeamManagerV2.h"
#include "simulation/replication/NetworkManager.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/replication/ServerNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

constexpr int SPAWN_SEARCH_DISTANCE = 5;
// Nearer than this the body stops, so it does not tremble around its target while a place is being
// chosen.
constexpr float SPAWN_TARGET_REACHED = 0.1F;

bool IsNoBuildZone(const GridManager& grids, KessVec2 place) {
    // The terrain type sits in the lowest byte of the cell, and the mask drops whatever is stored
    // above it: 0x0103 is read as 0x03.
    const auto terrain = static_cast<TerrainType>(grids.terrainGrid.Get(place) & 0xFFU);
    return terrain == TerrainType::NO_BUILD_BLUE || terrain == TerrainType::NO_BUILD_RED;
}

bool FollowsOthers(PlayerState state) {
    return state == PlayerState::DEMO_MODE || state == PlayerState::FOLLOW_PLAYER || state == PlayerState::SPECTATING ||
           state == PlayerState::WAITING_RESPAWN;
}

}  // namespace

PlayerComponent::PlayerComponent() = default;
// Defined here, where ServerNetworkHandler and SharedPlayerComponent are complete types, as a
// unique_ptr needs them to be when it destroys its object.
PlayerComponent::~PlayerComponent() = default;

// --- Lives of the component ----------------------------------------------------------------------------------------

void PlayerComponent::MakeHandlers() {
    // Called from both OnSpawn and Awake, so whichever runs first creates the handlers. Existing
    // ones are kept and only reset by ResetValues, so pointers to them stay good over several
    // lives.
    if (!serverNetworkHandler) serverNetworkHandler = std::make_unique<ServerNetworkHandler>(*this);
    if (!sharedPlayerComponent) {
        sharedPlayerComponent = std::make_unique<SharedPlayerComponent>(Shared(), nullptr, false);
    }
}

void PlayerComponent::OnSpawn() {
    MovingObjectComponent::OnSpawn();
    MakeHandlers();
}

void PlayerComponent::Awake() {
    MakeHandlers();
    // The IDs belong to the game object of this life, so they are handed over again with each
    // Awake.
    sharedPlayerComponent->SetServerObjectIDAndTeamID(gameObject->serverObjectID, gameObject->teamID);
    sentPlayerMatchResultState = PlayerMatchResultState::UNSENT;
    followPlayerID = 0;
    MovingObjectComponent::Awake();
}

void PlayerComponent::OnSpawnOld() {
    playerAABBViewExtents = Data().defaultPlayerAABBViewExtents;
    // The base calls the virtual ResetValues, which lands in the override below. That one uses
    // both handlers without a check, so MakeHandlers must have run before.
    MovingObjectComponent::OnSpawnOld();
    isServerAIPlayer = isWatched = false;
    ignorePlayerCommandIndexDifferenceNextUpdate = false;
    desiredAbilityType = AbilityType::UNINITIALIZED;
}

void PlayerComponent::ResetValues() {
    actorNumber = 0;  // first, or the gold of the new life would be scored for whoever had the last one
    MovingObjectComponent::ResetValues();
    userID.clear();
    nickName.clear();
    sentPlayerMatchResultState = PlayerMatchResultState::UNSENT;
    ClearBodiesHitByDashAttack();
    frameWhenLastSeen.clear();
    // The handler's own state goes together with the event counters below. Keeping either from the
    // last life would mix the events of two clients.
    serverNetworkHandler->ResetState();
    numKills = numItemsBuilt = 0;
    newestEventKnownToClient = 0;
    eventsLeft = MOST_SAVED_EVENTS;
    lastEventStep = 0;
    warnings.clear();
    unappliedPushes.clear();
    sharedPlayerComponent->playerState = PlayerState::UNINITIALIZED;  // else a spectator would stay one
    sharedPlayerComponent->ResetState();
}

void PlayerComponent::OnDespawn() {
    // Uses the actor number, which stays valid until the next spawn sets it to 0. The result and
    // the gold of a leaving player have to be settled before this, as the board forgets the player
    // here.
    Shared().sharedLeaderBoardManager->RemovePlayer(static_cast<std::uint16_t>(actorNumber));
    if (objectNetworkHandler && objectNetworkHandler->teamID != SharedGameManager::NO_TEAM_ID) {
        // Must come before the base class lets go of the owned objects and the path, while the
        // player is still whole for the team manager.
        Zandrel().serverTeamManager->RemovePlayerFromTeam(*this, false);
    }
    MovingObjectComponent::OnDespawn();
}

ObjectState PlayerComponent::GetObjectState() const {
    ObjectState state = MovingObjectComponent::GetObjectState();
    // The base stamps the state with the server's time. For a player it is the simulation time up
    // to which its commands and pushes have been consumed, so the position is tied to that point.
    state.simulationTime = lastConsumedSimulationTime;
    return state;
}

// --- Entering the match --------------------------------------------------------------------------------------------

void PlayerComponent::AfterSpawn(bool forceSpectateMode) {
    // A forced spectator gets no place on the leaderboard and no match result is begun.
    if (forceSpectateMode) return;
    const auto id = static_cast<std::uint16_t>(actorNumber);
    SharedLeaderboardManager& board = *Shared().sharedLeaderBoardManager;
    // The score starts with the gold already held, without its fraction: 12.7 is entered as 12.
    // Without the statistic it starts at 0.
    const float gold = objectNetworkHandler->sharedAbilityHandler->GetStatisticValueIfExists(StatisticType::GOLD, 0);
    auto event = board.AddPlayerIfNecessaryAndGenerateLeaderboardEventIfNecessary(
        id, static_cast<std::uint16_t>(gold), Zandrel().serverTeamManager->GetTeamID(id));
    // Where rank is decided by death, adding a player may yield no event. One is then made for
    // this player alone, so that the others still hear of it.
    if (!event && Shared().ShouldScoresBePlayerRankOnDeath()) {
        event = board.GenerateServerToClientRoyaleLeaderBoardEventForPlayers({id});
    }
    if (event) Zandrel().networkManager->SendEventToAllPlayers(*event);
    Zandrel().RefreshPlayersTeamLeaderboard();
    BeginMatchResult();
}

void PlayerComponent::ChangePlayerGameStateAndMode(NetworkGameMode mode, NetworkGameState state,
                                                   bool shouldResetAbilities, bool shouldResetPlayerCommandData,
                                                   bool shouldResetTeam, PlayerState newPlayerState,
                                                   const std::vector<StatisticValue>* newPlayerStats) {
    // Comes first, so that a death still under way cannot go on into the new state.
    StopDeathCoroutine();
    unappliedPushes.clear();
    RemoveOwnedObjectsFromScene(false);
    // Named with its class, so an override is passed by: this is the reset for play that goes on,
    // and identity, names and the leaderboard number stay.
    MovingObjectComponent::ResetValuesForContinuedPlay(gameObject->objectType);
    numKills = numItemsBuilt = 0;
    if (shouldResetPlayerCommandData) ResetPlayerCommandData();
    ResetFollowPlayerID();
    sharedPlayerComponent->ChangeGameModeAndState(newPlayerState);
    lastKillerID = 0;
    // Without new statistics an empty list is passed. The ability and the gold further down must
    // come after this call, or the reset could undo them.
    objectNetworkHandler->ResetStateForContinuedPlayOrStateChange(
        newPlayerStats ? *newPlayerStats : std::vector<StatisticValue>{}, shouldResetAbilities);
    Zandrel().EnsurePlayerIsInTeamIfNecessary(mode, state, shouldResetTeam, *this);
    // The team is settled by now, and a spectator is given no starting place at all.
    if (!sharedPlayerComponent->IsSpectator()) SetPositionToInitialSpawnPosition();
    Zandrel().serverSpawnManager->ResetSpawnTimer(gameObject->serverObjectID);
    // The time since the last message is then infinite, so the first message is never too soon,
    // whatever the server's clock says.
    timeLastChatMessageSent = -std::numeric_limits<float>::infinity();
    // Only after a reset of the abilities, for otherwise the player may still hold the one it
    // wants. The level follows from the upgrade points spent on it.
    if (shouldResetAbilities && Shared().ShouldRespawnWithDesiredAbility() &&
        desiredAbilityType != AbilityType::UNINITIALIZED) {
        const MetaID ability = Shared().configurationManager->GetMetaID(desiredAbilityType);
        const int points = sharedPlayerComponent->sharedPlayerData.GetUpgradePointsForMetaID(ability);
        AddAbilityIfPossible(desiredAbilityType, Data().GetLevelFromSpentUpgradePoints(points),
                             Data().GetNumUsesForAbility(desiredAbilityType));
    }
    respawnDuration = Data().minimumRespawnWait;
    AllocateGoldIfNecessary();
}

void PlayerComponent::SetPositionToInitialSpawnPosition() {
    // The target is set along with the position, so a player who chooses nothing stays put. The
    // given place is remembered on its own, because LandOnFreeGround later asks whether the player
    // is still there.
    targetSpawnPosition = givenPlace =
        Zandrel().serverSpawnManager->GetSpawnPositionForPlayer(gameObject->serverObjectID);
    gameObject->transform.position = targetSpawnPosition;
    physicsComponent->SetTransform(targetSpawnPosition, 0);
    physicsComponent->SetLinearVelocity({});
    // Tells whoever next calls GetAndResetDidServerControlPosition that the server, not a command,
    // has moved the player.
    didServerControlPositionSinceLastUpdate = true;
}

void PlayerComponent::CheckForSpawnUpdates(bool forceSpawn) {
    // A reference, so the assignments below change the player's real state.
    PlayerState& state = sharedPlayerComponent->playerState;
    const bool isChoosing = state == PlayerState::CHOOSING_SPAWN;
    const bool isAppearing = state == PlayerState::SPAWNING || state == PlayerState::RESPAWNING;
    if (!isChoosing && !isAppearing) return;
    const bool isDue = Zandrel().serverTime > sharedPlayerComponent->timeWhenWillSpawn;
    // Force shortens the choosing only. Who is already appearing has to wait for its time, and a
    // time just equal to the server's is not yet due.
    if (!isDue && !(isChoosing && forceSpawn)) return;

    if (isChoosing) {
        state = PlayerState::SPAWNING;
        // The second stage gets its own wait. Chosen at 100 with a spawning time of 3, the player
        // becomes alive in the first call after 103.
        sharedPlayerComponent->timeWhenWillSpawn = Zandrel().serverTime + Data().playerTimeSpawning;
    } else {
        state = PlayerState::ALIVE;
    }
    // Runs at both changes, since the ground may have been built on during the wait. It alters the
    // position in place, so the body has to be moved afterwards, and the event goes last to carry
    // the final state and place.
    LandOnFreeGround(gameObject->transform.position);
    physicsComponent->SetTransform(gameObject->transform.position, 0);
    SendChangePlayerStateEventToAllPlayers();
}

// Who hovers over the middle of a lake when the time is up must not stay in it. A map's own places to start from lie
// on ground where nobody else may choose one, and whoever has walked about there stays.
void PlayerComponent::LandOnFreeGround(KessVec2& place) const {
    const GridManager& grids = *Shared().gridManager;
    // Both places must lie in such a zone. A player who started there but hovers elsewhere is
    // treated like everybody else.
    const bool isAtHome = IsNoBuildZone(grids, givenPlace) && IsNoBuildZone(grids, place);
    const bool isGiven = grids.SnapPointToGrid(place) == grids.SnapPointToGrid(givenPlace);
    // The given cell is kept even if something is registered on it. Any other cell of the zone has
    // to be empty, which an ID below 1 means.
    if (isAtHome && (isGiven || grids.GetServerIDAtSnappedPosition(place) < 1)) return;
    if (FindClosestSpawnablePlace(place)) return;
    // Nothing was free within 5, so the whole map is searched. Width plus height is more than the
    // way between any two cells: on a map of 100 by 60 the distance is 160.
    grids.FindAvailablePositionNear(place, grids.GetGridWidth() + grids.GetGridHeight(),
                                    [this](KessVec2 other) { return CanSpawnAt(other); });
}

bool PlayerComponent::FindClosestSpawnablePlace(KessVec2& center) const {
    // The place is both the start of the search and its result, so callers pass a variable they
    // can let change.
    return Shared().gridManager->FindAvailablePositionNear(center, SPAWN_SEARCH_DISTANCE,
                                                           [this](KessVec2 place) { return CanSpawnAt(place); });
}

bool PlayerComponent::CanSpawnAt(KessVec2 position) const {
    return Shared().gridManager->CanPlayerSpawnAt(position);
}

ChangePlayerStateEvent PlayerComponent::GetCurrentChangePlayerStateEvent() const {
    ChangePlayerStateEvent event;
    event.serverObjectID = gameObject->serverObjectID;
    event.state = sharedPlayerComponent->playerState;
    const bool isChoosing = event.state == PlayerState::CHOOSING_SPAWN;
    // While choosing, the event tells where the player wants to go and when it will spawn. In
    // other states it tells where the player is and the present time.
    const KessVec2 place = isChoosing ? targetSpawnPosition : gameObject->transform.position;
    event.xPosition = place.x;
    event.yPosition = place.y;
    event.serverTimeForChange = isChoosing ? sharedPlayerComponent->timeWhenWillSpawn : Zandrel().serverTime;
    return event;
}

void PlayerComponent::SendChangePlayerStateEventToAllPlayers() {
    Zandrel().networkManager->SendEventToAllPlayers(GetCurrentChangePlayerStateEvent());
    // The event has just carried the newest target, so FixedUpdate need not send it again.
    hasChosenAnotherSpawn = false;
}

void PlayerComponent::ConsumeChangePlayerStateEventFromPlayer(const ChangePlayerStateEvent& event) {
    KessVec2 chosen{event.xPosition, event.yPosition};
    // The finite check comes first, so no NaN or infinity reaches the grid search. A place without
    // free ground near it is dropped, and the earlier target stays.
    if (!std::isfinite(chosen.x) || !std::isfinite(chosen.y) || !FindClosestSpawnablePlace(chosen)) return;
    targetSpawnPosition = chosen;
    // Several choices between two steps cost only one event, with the last one in it.
    hasChosenAnotherSpawn = true;  // which the next step tells everybody
}

// --- The account ---------------------------------------------------------------------------------------------------

void PlayerComponent::StoreAnonymousOrUnconfirmedPlayerDetails(const std::string& chosenName, const std::string& id,
                                                               int skin, MetaID tombstone) {
    SharedPlayerData& data = sharedPlayerComponent->sharedPlayerData;
    data.StoreAnonymousOrUnconfirmedPlayerDetails(chosenName, gameObject->objectType);
    data.selectedCharacterSkin = skin;
    data.selectedTombstone = tombstone;
    data.SetUserID(id);
}

void PlayerComponent::StorePlayerDetails(const SharedPlayerData& details) {
    SharedPlayerData& data = sharedPlayerComponent->sharedPlayerData;
    data.StorePlayerDetails(details);
    // Has to follow the copy and come before any level is worked out, or the levels would be those
    // of the account instead of the room's.
    ApplyLevelOverrides();
    const ConfigurationManager& configuration = *Shared().configurationManager;
    const int points = data.GetUpgradePointsForMetaID(configuration.GetMetaID(gameObject->objectType));
    objectNetworkHandler->SetMetaLevel(Data().GetLevelFromSpentUpgradePoints(points));
    for (const InventoryItem& item : data.metagameInventory) {
        const AbilityType ability = configuration.GetAbilityType(item.metaID);
        // The inventory also holds things that are no abilities, such as characters, and those
        // have no ability level to set.
        if (ability == AbilityType::UNINITIALIZED) continue;
        objectNetworkHandler->sharedAbilityHandler->SetMetaLevelForAbility(
            ability, Data().GetLevelFromSpentUpgradePoints(item.GetSpentPoints()));
    }
    // Sent last, as the event works out its level from the same, already overridden points.
    Zandrel().networkManager->SendEventToAllPlayers(GetCurrentSharedPlayerDataEvent());
}

void PlayerComponent::ApplyLevelOverrides() {
    const ConfigurationManager& configuration = *Shared().configurationManager;
    const RoomProperties& room = Shared().roomProperties;
    const auto setLevel = [&](InventoryItem& item, int level) {
        // Level 0 means no override. A level is stored as the total of points that it takes,
        // because every level here is worked out from points. Items that the player does not own
        // are not added.
        if (level != 0) item.spent = static_cast<float>(Data().GetTotalNumberRequiredUpgradePointsForLevel(level));
    };
    for (InventoryItem& item : sharedPlayerComponent->sharedPlayerData.metagameInventory) {
        if (configuration.GetObjectType(item.metaID) != ObjectType::UNINITIALIZED) {
            setLevel(item, room.characterLevelOverride);
        } else if (configuration.GetAbilityType(item.metaID) != AbilityType::UNINITIALIZED) {
            setLevel(item, room.abilityLevelOverride);
        }
    }
}

SharedPlayerDataEvent PlayerComponent::GetCurrentSharedPlayerDataEvent() const {
    const ConfigurationManager& configuration = *Shared().configurationManager;
    const SharedPlayerData& data = sharedPlayerComponent->sharedPlayerData;
    SharedPlayerDataEvent event;
    event.serverObjectID = gameObject->serverObjectID;
    event.selectedCharacter = gameObject->objectType;
    event.selectedCharacterSkin = static_cast<std::uint8_t>(data.selectedCharacterSkin);
    event.spentUpgradePointsForCharacter =
        data.GetUpgradePointsForMetaID(configuration.GetMetaID(gameObject->objectType));
    // Worked out as in StorePlayerDetails, so clients see the same character level that the
    // handler was given.
    event.metaLevel =
        static_cast<std::uint8_t>(Data().GetLevelFromSpentUpgradePoints(event.spentUpgradePointsForCharacter));
    event.selectedAbility = desiredAbilityType;
    event.spentUpgradePointsForAbility = data.GetUpgradePointsForMetaID(configuration.GetMetaID(desiredAbilityType));
    event.teamID = objectNetworkHandler->teamID;
    event.userName = data.userName;
    event.userID = data.userID;
    event.chosenName = data.chosenUserName;
    event.teamName = Zandrel().serverTeamManager->GetNameForTeam(event.teamID);
    event.selectedTombstone = data.selectedTombstone;
    return event;
}

void PlayerComponent::AddDesiredAbilityIfPossible() {
    if (desiredAbilityType == AbilityType::UNINITIALIZED) return;
    // A second one would raise its level, and a death is no reward.
    if (objectNetworkHandler->sharedAbilityHandler->DoesHaveAbility(desiredAbilityType, 0)) return;
    const int owned = sharedPlayerComponent->GetMetaLevelForOwnedAbility(desiredAbilityType);
    // An ability that is not owned is still given at level 1: an owned level of 0 becomes 1, and 4
    // stays 4.
    AddAbilityIfPossible(desiredAbilityType, std::max(1, owned), Data().GetNumUsesForAbility(desiredAbilityType));
}

void PlayerComponent::AllocateGoldIfNecessary() {
    if (!Shared().ShouldScoresBeGoldCarried()) return;
    // Replaces whatever gold the new statistics brought along by what is retained from nothing.
    objectNetworkHandler->sharedAbilityHandler->SetStatisticValue(StatisticType::GOLD,
                                                                  Shared().GoldRetainedOnRespawn(0));
}

void PlayerComponent::ResetPlayerCommandData() {
    lastConsumedCommandIndex = 0;
    // GetObjectState reports this time, so the player's states start again from 0 as well.
    lastConsumedSimulationTime = 0;
    lastPlayerCommandServerTime = 0;
}

// Whoever only watches finds somebody else with its next update.
void PlayerComponent::ResetFollowPlayerID() {
    followPlayerID = sharedPlayerComponent->IsSpectator() ? 0 : gameObject->serverObjectID;
}

// --- Steps ---------------------------------------------------------------------------------------------------------

void PlayerComponent::FixedUpdate() {
    // A push takes the whole step: no choice of a place, no following and no inventory update
    // happens until it has run out.
    if (pushTime > 0) return ApplyPush();
    const PlayerState state = sharedPlayerComponent->playerState;
    if (state == PlayerState::CHOOSING_SPAWN) {
        // Without collisions, so the player glides over walls and water to its target. That is why
        // CheckForSpawnUpdates has to find free ground at the end.
        MoveToPositionWithSpeed(targetSpawnPosition, {}, Data().spawnSelectionMovementSpeed, SPAWN_TARGET_REACHED,
                                false);
        if (hasChosenAnotherSpawn) SendChangePlayerStateEventToAllPlayers();
    } else if (FollowsOthers(state)) {
        // The replication shows a player what is near its own body.
        const PlayerComponent* followed = Zandrel().GetPlayerComponent(followPlayerID);
        // When nobody is found under the ID, the body stays where it is.
        if (followed) physicsComponent->SetTransform(followed->physicsComponent->GetPosition(), 0);
    }
    SendInventoryUpdateEventIfNecessary();
}

void PlayerComponent::ApplyPush() {
    if (std::isnan(pushVelocity.x) || std::isnan(pushVelocity.y)) {
        Log().Error("PlayerComponent.FixedUpdate StepPhysicsUsingVelocity ot: {0}, pushVelocity: {1}, pushTime: {2}",
                    NameOf(gameObject->objectType), pushVelocity.ToString(), pushTime);
        // Takes off all the time that is left, which brings it to exactly 0 and clears the broken
        // velocity. Otherwise the error would return with each step.
        return DecrementPushTime(pushTime);
    }
    didServerControlPositionSinceLastUpdate = true;
    Shared().kessamarManager->StepPhysicsUsingVelocity(*physicsComponent->body, pushVelocity, true);
    physicsComponent->InformSensorTriggersIfNecessary();
    // The push uses up simulation time without a command, so the time is moved on by hand. Without
    // this the states sent during a push would all bear the same time.
    lastConsumedSimulationTime += ZandrelManager::PHYSICS_FIXED_UPDATE_TIME;
    DecrementPushTime(ZandrelManager::PHYSICS_FIXED_UPDATE_TIME);
}

void PlayerComponent::HalfSecondUpdate() {
    UpdateSeenThings();
}

void PlayerComponent::SetJustSeenThing(KessBody& body) {
    // Seeing a body again overwrites its step, so the waiting time starts anew.
    frameWhenLastSeen[&body] = {&body, Zandrel().fixedTimeSteps};
}

bool PlayerComponent::HasSeenThingRecently(KessBody& body) const {
    const auto seen = frameWhenLastSeen.find(&body);
    // The key is only an address. The entry holds the body a second time, and when that is empty
    // the body counts as not seen.
    if (seen == frameWhenLastSeen.end() || !seen->second.first) return false;
    // At exactly the limit a body is no longer recent, though UpdateSeenThings keeps its entry for
    // one step more. Cleaning up can therefore never drop one that still counts.
    return Zandrel().fixedTimeSteps - seen->second.second < FIXED_STEPS_AFTER_SEEN_TO_SEND_INFO;
}

void PlayerComponent::UpdateSeenThings() {
    std::erase_if(frameWhenLastSeen, [this](const auto& seen) {
        return Zandrel().fixedTimeSteps - seen.second.second > FIXED_STEPS_AFTER_SEEN_TO_SEND_INFO;
    });
}

}  // namespace zandrel
