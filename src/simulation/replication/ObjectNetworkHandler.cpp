/*
 * Keeps track, for one game object, of what each player has been told about it, and queues the
 * events that bring a player up to date. Spawning stores a creation event and starts a change
 * index at 1. InformPlayerIfNecessary then compares the index last recorded for a player with the
 * one in the ability handler, and sends a creation event, the changed statistics and newer status
 * effects, or nothing. The recorded indices and the last sent statistics are kept per player and
 * are cleared together whenever the index is restarted. Most methods use the ability handler
 * without a check, so OnSpawn or Awake has to run first.
 */
#include "simulation/replication/ObjectNetworkHandler.h"

#include <limits>

#include "core/LoggerBase.h"
#include "protocol/events/UpdateStatusEffectEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/configuration/PhysicsMaskBits.h"
#include "rules/match/SharedGameManager.h"
#include "rules/physics/KessBody.h"
#include "rules/players/SharedPlayerComponent.h"
#include "schema/Names.h"
#include "simulation/bots/ServerPlayerAIComponent.h"
#include "simulation/creatures/AIComponent.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/players/PlayerMatchResultExtensions.h"
#include "simulation/replication/NetworkManager.h"
#include "simulation/replication/ServerNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

// WasVisibleRecently compares strictly: after a visibility event at 10.0 the object counts as
// visible at 10.9 but no longer at 11.0.
constexpr float SECONDS_VISIBLE_AFTER_ACTION = 1;
/// The change index of an object that is as it came into the world.
constexpr std::uint32_t UNCHANGED = 1;

/// These come into the world with statistics of their own.
bool CarriesItsStatistics(ObjectType type) {
    // For these types OnSpawn feeds the list of the creation event into the ability handler. For
    // the others it goes the opposite way: the list in the event is replaced by the values of the
    // handler.
    return type == ObjectType::LOOT || type == ObjectType::DROPPED_ITEM || type == ObjectType::BULLET_HOOK ||
           type == ObjectType::MARK;
}

}  // namespace

ObjectNetworkHandler::ObjectNetworkHandler() = default;
// Deleting a SharedAbilityHandler through a std::unique_ptr needs the complete type, which the
// includes above provide here.
ObjectNetworkHandler::~ObjectNetworkHandler() = default;

// --- A life --------------------------------------------------------------------------------------------------------

void ObjectNetworkHandler::EnsureAbilityHandler() {
    // The handler is built once and then kept over later lives, so its old contents have to be
    // cleared by ResetState. The owner is set on each call.
    if (!sharedAbilityHandler) sharedAbilityHandler = std::make_unique<SharedAbilityHandler>(Shared());
    sharedAbilityHandler->owner = this;
}

// The order matters: the handler must exist before ResetState uses it, and the reset must come
// before the event is applied, because it puts level, team and change index back to defaults. The
// game object must already hold a creation event, which is dereferenced unchecked.
void ObjectNetworkHandler::OnSpawn() {
    EnsureAbilityHandler();
    ResetState();
    CreateObjectEvent event = *gameObject->creationEvent;
    createdFromMapTemplate = event.isFromMapTemplate;
    // The member creationEvent is still empty here, so this sets only the base level and the start
    // statistics that depend on it. It has to come before the statistics are read into the event
    // below.
    SetMetaLevel(event.metaLevel);
    event.serverObjectID = gameObject->serverObjectID;
    if (CarriesItsStatistics(gameObject->objectType)) {
        sharedAbilityHandler->ConsumeStatisticsList(event.statistics);
    } else {
        event.statistics = GetStatisticsValues();
    }
    if (Data().UsesAbilities(gameObject->objectType)) {
        // Both callbacks hold this pointer, and OnDespawn ends the subscriptions. The flag passed
        // on tells whether the effects of the ability are applied (true) or taken back (false).
        abilityAdded = sharedAbilityHandler->AbilityAdded.Subscribe(
            [this](const AbilityInformation& ability) { ExecuteEquipEffects(ability, true); });
        abilityRemoved = sharedAbilityHandler->AbilityRemoved.Subscribe(
            [this](const AbilityInformation& ability) { ExecuteEquipEffects(ability, false); });
    }
    // Bullet types are announced at once to the players who can see them. Other types wait until
    // InformPlayerIfNecessary is called for a player.
    SetCreationEvent(event, Data().IsBulletType(gameObject->objectType));
}

// Needs an existing ability handler. The owner and the source ability are not touched here;
// SetCreationEvent overwrites them.
void ObjectNetworkHandler::ResetState() {
    const ObjectType type = gameObject->objectType;
    const GameData& data = Data();
    SetLastChangeIndexAndClearNetworkData(0);
    creationEvent.reset();
    createdFromMapTemplate = false;
    hasObjectState = false;
    // As long as server time is not negative, -1 equals no moment, so the first request builds a
    // fresh object state instead of returning that of an earlier life.
    timeLastObjectStateReturned = -1;
    baseMetaLevel = 1;
    teamID = SharedGameManager::NO_TEAM_ID;
    sendManaNextUpdate = false;
    if (data.UsesStatistics(type) || data.UsesAbilities(type)) sharedAbilityHandler->ResetCooldowns();
    if (data.UsesStatistics(type)) sharedAbilityHandler->ResetStartStatistics(type, 1);
    if (data.UsesAbilities(type)) sharedAbilityHandler->ResetStartAbilities(type, 1);
    sharedAbilityHandler->objectType = type;
}

// Unlike OnSpawn, this leaves the object without a creation event and does not create the ability
// handler, which must therefore exist already.
void ObjectNetworkHandler::OnSpawnOld() {
    ResetState();
}

// Copies the component pointers of the game object. A component that is replaced later is seen
// here only after another call, such as the one from OnAddedToScene.
void ObjectNetworkHandler::Awake() {
    physicsComponent = gameObject->physics;
    playerComponent = gameObject->player;
    aiComponent = gameObject->ai;
    EnsureAbilityHandler();
    timeLastObjectStateReturned = -1;
}

// What `OnSpawn` set stays.
void ObjectNetworkHandler::OnAddedToScene() {
    Awake();
    // True only for a player object that also has a ServerPlayerAIComponent; an object without a
    // player component is never marked here.
    sharedAbilityHandler->isAI = gameObject->player && gameObject->GetComponent<ServerPlayerAIComponent>();
}

void ObjectNetworkHandler::OnDespawn() {
    sharedAbilityHandler->lastChangeIndex = 0;
    sharedAbilityHandler->objectType = ObjectType::UNINITIALIZED;
    abilityAdded.End();
    abilityRemoved.End();
    // The owner may be gone already or may not be a moving object; then there is no list to leave.
    // This relies on ownerID still being that of the ending life.
    const ZandrelObject* owner = Zandrel().GetServerObject(ownerID);
    if (MovingObjectComponent* mover = owner ? owner->GetComponent<MovingObjectComponent>() : nullptr) {
        mover->RemoveOwnedObject(*gameObject);
    }
}

void ObjectNetworkHandler::SetCreationEvent(const CreateObjectEvent& event, bool sendCreationEventImmediately) {
    creationEvent = std::make_unique<CreateObjectEvent>(event);
    ownerID = event.ownerID;
    teamID = event.teamID;
    sourceAbility = event.sourceAbility;
    // This must come before sending. InformOfCreation records the current index for each viewer,
    // and clearing the records afterwards would make those viewers receive the creation event a
    // second time.
    SetLastChangeIndexAndClearNetworkData(UNCHANGED);
    if (sendCreationEventImmediately) SendCreationEvent();
}

// Recorded indices mean something only against the counter they were taken from. If the counter
// went back to 1 while a player stayed recorded at 7, that player would get no changes until it
// passed 7.
void ObjectNetworkHandler::SetLastChangeIndexAndClearNetworkData(std::uint32_t index) {
    sharedAbilityHandler->lastChangeIndex = index;
    playerInformationStates.clear();
    previouslySentStatistics.clear();
}

void ObjectNetworkHandler::SetCreatedFromMapTemplate() {
    createdFromMapTemplate = true;
    SetLastChangeIndexAndClearNetworkData(UNCHANGED);
}

// The change index is not raised here. The stored event is altered too, so that players who learn
// of the object later receive the new team.
void ObjectNetworkHandler::ModifyTeamIDOfCreationEvent(std::uint16_t newTeamID) {
    if (creationEvent) creationEvent->teamID = newTeamID;
    teamID = newTeamID;
}

// The next InformPlayerIfNecessary treats the player as new. Both records must go, since for an
// object built from the map a leftover list would be used for comparison in place of the start
// values.
void ObjectNetworkHandler::ForgetPlayer(std::uint16_t playerID) {
    playerInformationStates.erase(playerID);
    previouslySentStatistics.erase(playerID);
}

// --- What players are told -----------------------------------------------------------------------------------------

const ObjectState* ObjectNetworkHandler::InformPlayerIfNecessary(std::uint16_t playerID,
                                                                 bool forceReliableStatisticsEvent) {
    // The returned state is a member shared by all callers and is overwritten at a later server
    // time, so it should be read or copied at once. It is null for types that do not move.
    auto known = playerInformationStates.find(playerID);
    if (known == playerInformationStates.end()) {
        if (!createdFromMapTemplate) return InformOfCreation(playerID);
        // The client has built the object from the map itself.
        known = playerInformationStates.emplace(playerID, UNCHANGED).first;
    }
    // Example: a map object at index 4 meets a new player. The player is entered with index 1, and
    // as 1 is less than 4, the changes since the start are sent without a creation event.
    const std::uint32_t changeIndex = sharedAbilityHandler->lastChangeIndex;
    if (known->second < changeIndex) {
        // Kept before the record is overwritten, because InformOfStatusEffects needs the old index
        // to pick the effects the player has not yet received.
        const std::uint32_t knownIndex = known->second;
        known->second = changeIndex;
        if (Data().ShouldUpdateStatistics(gameObject->objectType)) {
            InformOfChanges(playerID, knownIndex, forceReliableStatisticsEvent);
        }
    }
    // Returned even when the index has not risen, since this method does not rely on the index to
    // report movement.
    return GetObjectStateForPlayerOrAI(Zandrel().serverTime);
}

const ObjectState* ObjectNetworkHandler::InformOfCreation(std::uint16_t playerID) {
    const PlayerComponent* player = Zandrel().GetPlayerComponent(playerID);
    // Nothing is recorded for an unknown player, so a later call tries again.
    if (!player) return nullptr;
    // Recorded before the checks below, so an object that cannot or need not be announced is not
    // examined again on each call, and the warning is not repeated for the same player while the
    // record lasts.
    playerInformationStates[playerID] = sharedAbilityHandler->lastChangeIndex;
    const ObjectType type = gameObject->objectType;
    if (!creationEvent) {
        Log().Warn(
            "ObjectNetworkHandler trying to inform of creation of an object with a null creation event. objectType: {0}",
            NameOf(type));
        return nullptr;
    }

    const bool hasStatistics = Data().ShouldUpdateStatistics(type);
    // Bullets and damage orbs are announced even without statistics to update; other types without
    // them are never announced.
    if (!hasStatistics && !Data().IsBulletType(type) && type != ObjectType::ORB_DAMAGE) return nullptr;
    // Only this copy gets the current position and statistics; the stored event stays as it was.
    // Without a physics body the stored start position is sent.
    CreateObjectEvent event = *creationEvent;
    if (gameObject->physics && gameObject->physics->body) {
        const KessVec2 position = gameObject->physics->GetPosition();
        event.xStartPosition = position.x;
        event.yStartPosition = position.y;
    }
    if (hasStatistics) {
        event.statistics = GetStatisticsValues();
        // This is the baseline: the next GetCurrentStatisticsEvent for this player sends only what
        // differs from it.
        previouslySentStatistics[playerID] = event.statistics;
        if (event.metaLevel == 0) {
            Log().Warn("ObjectNetworkHandler InformPlayerIfNecessary metalevel 0 for objectType:{0}", NameOf(type));
            if (type == ObjectType::DROPPED_ITEM) event.metaLevel = 1;
        }
    }
    player->serverNetworkHandler->AddServerToClientUpdateEventToUnacknowledgedList(std::move(event));
    // With 0 as the known index, each current effect with an index of 1 or more is sent. It is
    // queued after the creation event, which introduces the object the effects refer to.
    if (hasStatistics) InformOfStatusEffects(*player->serverNetworkHandler, 0);
    return hasStatistics ? GetObjectStateForPlayerOrAI(Zandrel().serverTime) : nullptr;
}

void ObjectNetworkHandler::InformOfChanges(std::uint16_t playerID, std::uint32_t knownIndex, bool forceReliable) {
    const PlayerComponent* player = Zandrel().GetPlayerComponent(playerID);
    if (!player) return;
    ServerNetworkHandler& queues = *player->serverNetworkHandler;
    // Call this once per update: it records the values as sent and may use up the mana request.
    StatisticsChange change = GetCurrentStatisticsEvent(playerID);
    if (change.event) {
        if (change.reliable || forceReliable) {
            queues.AddServerToClientUpdateEventToUnacknowledgedList(std::move(*change.event));
        } else {
            queues.AddServerToClientUnreliableEvent(std::move(*change.event));
        }
    }
    // Runs even when no statistic differs, because a new status effect alone can be the reason for
    // the call.
    InformOfStatusEffects(queues, knownIndex);
}

void ObjectNetworkHandler::InformOfStatusEffects(ServerNetworkHandler& queues, std::uint32_t knownIndex) const {
    for (const StatusEffectInformation& effect : sharedAbilityHandler->currentStatusEffects) {
        // With a known index of 3, an effect with index 3 is skipped and those with 4 and 5 are
        // sent.
        if (effect.index <= knownIndex) continue;
        UpdateStatusEffectEvent event;
        event.statusEffect = effect;
        event.startSimulationTime = Zandrel().serverTime;
        event.objectsAffected = {gameObject->serverObjectID};
        queues.AddServerToClientUpdateEventToUnacknowledgedList(std::move(event));
    }
}

namespace {

/// Players must not miss a change of these.
bool IsImportant(StatisticType statistic) {
    // One of these among the changed values makes the whole event reliable. Values are recorded as
    // sent when the event is built, so an unchanged value would not be repeated after a loss.
    switch (statistic) {
        case StatisticType::HEALTH:
        case StatisticType::WOOD:
        case StatisticType::GOLD:
        case StatisticType::STONE:
        case StatisticType::COUNTING_DOWN:
        case StatisticType::TEAM_ID:
        case StatisticType::POISON_TIME_REMAINING:
        case StatisticType::TRAP_VISIBLE:
        case StatisticType::TRAP_ACTIVE:
        case StatisticType::SLOW_TIME_REMAINING:
        case StatisticType::DISGUISE_TIME_REMAINING:
        case StatisticType::CLOAKED:
        case StatisticType::VISIBLE_RECENTLY_TIMER:
        case StatisticType::GHOST_FORM:
        case StatisticType::DOOR_IS_OPEN:
        case StatisticType::DIGGING:
        case StatisticType::CHARGING:
        case StatisticType::BLOCKING:
        case StatisticType::SPECIAL_ATTACK_CHARGE:
            return true;
        default:
            return false;
    }
}

// The pointer leads into the list and holds only while the list is unchanged. Null means that the
// statistic is absent, which the caller treats as a change.
const float* FindValue(const std::vector<StatisticValue>& list, StatisticType statistic) {
    for (const StatisticValue& entry : list) {
        if (entry.statisticType == statistic) return &entry.value;
    }
    return nullptr;
}

}  // namespace

// Only what differs from the last time is sent.
ObjectNetworkHandler::StatisticsChange ObjectNetworkHandler::GetCurrentStatisticsEvent(std::uint16_t playerID) {
    // A player is identified by the server object ID of their own object, so the request is met
    // only when the object reports to its own player. Until then the flag stays set, whoever else
    // is informed.
    const bool isForced = sendManaNextUpdate && playerID == gameObject->serverObjectID;
    std::vector<StatisticValue> current =
        sharedAbilityHandler->GetCurrentStatisticsToSend(Zandrel().serverTime, isForced);
    StatisticsChange change;
    change.reliable = isForced;
    if (isForced) sendManaNextUpdate = false;

    const auto sentBefore = previouslySentStatistics.find(playerID);
    // A player without a record who built the object from the map already has its start values, so
    // those serve as the baseline. In other cases without a record the baseline is empty and each
    // value is sent.
    const bool comparesWithStart = sentBefore == previouslySentStatistics.end() && createdFromMapTemplate &&
                                   Data().FindStartStatistics(gameObject->objectType);
    const std::vector<StatisticValue> startValues = comparesWithStart
                                                        ? Data().GetAllStartStatsForObjectType(gameObject->objectType)
                                                        : std::vector<StatisticValue>();
    // May refer directly to the map entry that is replaced at the end, so the comparison has to be
    // finished before that.
    const std::vector<StatisticValue>& previous =
        sentBefore != previouslySentStatistics.end() ? sentBefore->second : startValues;

    StatisticsEvent event;
    for (const StatisticValue& entry : current) {
        const float* old = FindValue(previous, entry.statisticType);
        const bool isDemanded = isForced && (entry.statisticType == StatisticType::MANA ||
                                             entry.statisticType == StatisticType::ATTACK_CHARGE);
        // The comparison is exact: 50 against 50 is skipped, 50 against 49.9 is sent. Mana and
        // attack charge pass unchanged when they were requested.
        if (old && *old == entry.value && !isDemanded) continue;
        event.statistics.push_back(entry);
        if (IsImportant(entry.statisticType)) change.reliable = true;
    }
    if (!event.statistics.empty()) {
        event.serverObjectID = gameObject->serverObjectID;
        change.event = std::move(event);
    }
    // The full list is stored, not only the differences, so that the next comparison also covers
    // the values skipped this time.
    previouslySentStatistics[playerID] = std::move(current);
    return change;
}

// One state per moment, for the updates of all players.
const ObjectState* ObjectNetworkHandler::GetObjectStateForPlayerOrAI(float serverTime) {
    // Calls at the same server time share one state, so a move made between two such calls shows
    // only at the next moment.
    if (serverTime != timeLastObjectStateReturned) {
        timeLastObjectStateReturned = serverTime;
        hasObjectState = Data().IsMovingObjectType(gameObject->objectType);
        if (hasObjectState) {
            const KessVec2 position = physicsComponent && physicsComponent->body ? physicsComponent->GetPosition()
                                                                                 : gameObject->transform.position;
            objectState = {position.x, position.y, gameObject->serverObjectID, serverTime};
            // For a player not run by the server, the state carries the last consumed simulation
            // time in place of server time. A value of 0 leaves server time in place.
            if (playerComponent && !playerComponent->isServerAIPlayer &&
                playerComponent->lastConsumedSimulationTime != 0) {
                objectState.simulationTime = playerComponent->lastConsumedSimulationTime;
            }
        }
    }
    return hasObjectState ? &objectState : nullptr;
}

bool ObjectNetworkHandler::WasVisibleRecently() const {
    return Zandrel().serverTime - sharedAbilityHandler->timeLastVisibilityEvent < SECONDS_VISIBLE_AFTER_ACTION;
}

bool ObjectNetworkHandler::IsKnownFromMap() const {
    // Holds for an index of 0 or 1; the first change, at 2, ends it. Moving types are excluded
    // because their position can differ from the map without any change of the index.
    return createdFromMapTemplate && sharedAbilityHandler->lastChangeIndex <= UNCHANGED &&
           !Data().IsMovingObjectType(gameObject->objectType);
}

const SharedPlayerComponent* ObjectNetworkHandler::GetSharedPlayer() const {
    return playerComponent ? playerComponent->sharedPlayerComponent.get() : nullptr;
}

void ObjectNetworkHandler::OnStatisticsChanged() {
    if (gameObject->physics) gameObject->physics->SetFlag(PhysicsMaskBits::NEWSWORTHY, true);
}

// Whoever put the effect there, or owns what did, gets the credit.
void ObjectNetworkHandler::OnHealed(const StatusEffectInformation& effect, float health) {
    // Healing counts only while the match is being played. Ownership is followed one step: the
    // source itself if it is a player, otherwise the player who owns it.
    if (Shared().currentGameState != NetworkGameState::PLAYING) return;
    const ObjectNetworkHandler* source = Zandrel().GetObjectNetworkHandlerForObjectID(effect.sourceId);
    if (!source) return;
    const PlayerComponent* healer =
        source->playerComponent ? source->playerComponent : Zandrel().GetPlayerComponent(source->ownerID);
    if (!healer) return;
    PlayerMatchResultExtensions::AddHealAmount(healer->sharedPlayerComponent->sharedPlayerData.playerMatchResult,
                                               health, effect.sourceType);
}

// Viewers without a record get the creation event, or none if they built the object from the map.
// The forced reliability matters only for viewers who already have a record.
void ObjectNetworkHandler::SendCreationEvent() {
    for (ObjectNetworkHandler* viewer :
         Zandrel().FindAllLiveDemoAndFollowPlayersWithinViewOfPosition(gameObject->transform.position, true)) {
        InformPlayerIfNecessary(viewer->gameObject->serverObjectID, true);
    }
}

void ObjectNetworkHandler::SendDeletionEvent(const UpdateEvent& deletionEvent) {
    const bool isPlayer = Data().IsPlayerType(gameObject->objectType);
    // During a change of state only the deletion of players is sent. The return also leaves the
    // records of informed players untouched.
    if (Zandrel().changingState && !isPlayer) return;
    if (createdFromMapTemplate) Zandrel().AddToDeletedMapObjects(gameObject->serverObjectID);
    // Whoever was told that it exists, must be told that it does not.
    NetworkManager& network = *Zandrel().networkManager;
    // Clients build map objects without a creation event, so a player may have such an object
    // without being recorded here. These deletions therefore go to all players.
    if (createdFromMapTemplate || isPlayer || network.IsAlwaysInformedOf(gameObject->serverObjectID)) {
        network.SendEventToAllPlayers(deletionEvent);
    } else {
        for (const auto& [actorNumber, player] : Zandrel().playerComponents) {
            if (!playerInformationStates.contains(static_cast<std::uint16_t>(actorNumber))) continue;
            player->serverNetworkHandler->AddServerToClientUpdateEventToUnacknowledgedList(deletionEvent);
        }
    }
    // From here on no player counts as knowing the object, so a repeated call would reach nobody
    // through the loop above.
    playerInformationStates.clear();
}

// --- Levels and statistics -----------------------------------------------------------------------------------------

void ObjectNetworkHandler::SetMetaLevel(int level) {
    baseMetaLevel = level;
    // The event holds the level in eight bits, so it must lie between 0 and 255; 300 would arrive
    // as 44.
    if (creationEvent) creationEvent->metaLevel = static_cast<std::uint8_t>(level);
    if (Data().UsesStatistics(gameObject->objectType))
        sharedAbilityHandler->SetStartHealthAndBasicAttackForLevel(level);
}

int ObjectNetworkHandler::GetMetaLevel() const {
    const int current = sharedAbilityHandler ? sharedAbilityHandler->GetCurrentMetaLevel() : 0;
    // A current level of 0 means that none is set in the handler, and the base level applies.
    return current != 0 ? current : baseMetaLevel;
}

void ObjectNetworkHandler::UpdateMetaLevelIfNecessary(int numPowerOrbs) {
    // Counts from the base level, not the current one, so repeated calls do not add up: base 3
    // with 2 orbs gives 5 each time.
    sharedAbilityHandler->ChangeCurrentMetaLevel(baseMetaLevel + numPowerOrbs);
}

std::vector<StatisticValue> ObjectNetworkHandler::GetStatisticsValues() {
    return sharedAbilityHandler ? sharedAbilityHandler->GetCurrentStatisticsToSend(Zandrel().serverTime, false)
                                : std::vector<StatisticValue>();
}

void ObjectNetworkHandler::PayCosts(const std::vector<StatisticValue>& costs) {
    // Costs are given as positive amounts and subtracted. No balance is checked here, so a caller
    // that needs enough to be present must check first.
    for (const StatisticValue& cost : costs)
        sharedAbilityHandler->ChangeStatistic(cost.statisticType, -cost.value);
}

void ObjectNetworkHandler::ResetStateForContinuedPlayOrStateChange(const std::vector<StatisticValue>& playerStats,
                                                                   bool shouldResetAbilities) {
    // Comes before the type check, so it takes effect for non-player objects as well.
    sharedAbilityHandler->ResetVisibleRecentlyTimer();
    const ObjectType type = gameObject->objectType;
    if (!Data().IsPlayerType(type)) {
        Log().Warn("ObjectNetworkHandler ResetStateForContinuedPlay called for non-player object");
        return;
    }
    if (creationEvent) {
        creationEvent->objectType = type;
        creationEvent->xStartPosition = gameObject->transform.position.x;
        creationEvent->yStartPosition = gameObject->transform.position.y;
    }
    sharedAbilityHandler->ResetCooldowns();
    // Starts from the base level, so a level raised by power orbs is not carried over by this
    // reset.
    sharedAbilityHandler->ResetStartStatistics(type, baseMetaLevel);
    sharedAbilityHandler->ClearStatusEffects();
    if (physicsComponent) physicsComponent->RestoreBody();
    if (shouldResetAbilities) {
        sharedAbilityHandler->ResetStartAbilities(type, baseMetaLevel);
    } else {
        // The statistics are new: what the abilities that stay had added to them is added again.
        for (const AbilityInformation& ability : std::vector(sharedAbilityHandler->currentAbilities))
            ExecuteEquipEffects(ability, true);
    }
    // Applied last, so that the given values are not overwritten by the reset or altered by the
    // equip effects.
    sharedAbilityHandler->ConsumeStatisticsList(playerStats);
    // Clients reset the object to its start values as well, so what they were told before no longer holds.
    for (auto& [playerID, statistics] : previouslySentStatistics) {
        // NaN is equal to nothing, so GetCurrentStatisticsEvent finds each of these statistics
        // changed and sends it again. Erasing the lists instead could make an object built from
        // the map compare with its start values and skip those that match.
        for (StatisticValue& statistic : statistics)
            statistic.value = std::numeric_limits<float>::quiet_NaN();
    }
}

}  // namespace zandrel
