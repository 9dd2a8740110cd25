/*
 * Keeps one object's client-side copy of its type, ids, team, level, statistics and status
 * effects, and passes changes on to its graphics, its building or movement part and the object
 * manager's signals. Objects are recycled: a life begins in OnSpawned, which wipes the fields and
 * then reads the creation event, and ends in OnDespawned. In between, server events overwrite the
 * statistics, while OnFixedStep and UpdateStatistics carry them forward from one message to the
 * next. The ability handler is made at the first creation event and kept for later lives, so it
 * can be null before that and must be emptied at each new start.
 */
#include "client/objects/ClientObjectNetworkHandler.h"

#include <cmath>

#include "client/app/GameManager.h"
#include "client/effects/PolishManager.h"
#include "client/objects/BuildableBehavior.h"
#include "client/objects/ClientObjectManager.h"
#include "client/objects/ClientPhysicsComponent.h"
#include "client/objects/GraphicsHandler.h"
#include "client/objects/ScavenoRecyclableObject.h"
#include "client/objects/ZandrelObjectComponent.h"
#include "client/player/PlayerHandler.h"
#include "core/LoggerBase.h"
#include "engine/scene/SceneObject.h"
#include "protocol/UpdateEvent.h"
#include "protocol/events/StatisticsEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

constexpr Color YELLOW{1, 0.92F, 0.016F, 1};
constexpr Color WARNING_RED{1, 0, 0, 1};

/// What never walks and still shows whose side it is on.
bool ShowsTeam(const GameData& data, ObjectType type) {
    return data.IsAIOpponentType(type) || type == ObjectType::ORB_DAMAGE || type == ObjectType::POISON_CLOUD;
}

}  // namespace

ClientObjectNetworkHandler::ClientObjectNetworkHandler() = default;
ClientObjectNetworkHandler::~ClientObjectNetworkHandler() = default;

// --- A life ---------------------------------------------------------------------------------------------------------

void ClientObjectNetworkHandler::OnCreated() {
    ObjectPart::OnCreated();
    buildableBehavior = object.Find<BuildableBehavior>();
    if (auto* uses = object.Find<ScavenoRecyclableObject>()) {
        // Spawning is bound twice, under two orders: OnSpawned fills in type, ids and team, and
        // OnSpawnedLast announces them. Anything that needs the finished object belongs in the
        // later one.
        uses->Bind(*this, object_order::NETWORK, &ClientObjectNetworkHandler::OnSpawned, nullptr,
                   &ClientObjectNetworkHandler::OnDespawned);
        uses->Bind(*this, object_order::LAST, &ClientObjectNetworkHandler::OnSpawnedLast,
                   &ClientObjectNetworkHandler::OnAddedToSceneLast, nullptr);
    }
}

void ClientObjectNetworkHandler::OnSpawned() {
    // Zero means that the half-second clock has not started; OnFixedStep sets it from the current
    // time on its first run.
    timeOfLastHalfSecUpdate = 0;
    metaLevel = 1;
    updatesEnabled = true;
    updatingStats = false;
    objectType = ObjectType::UNINITIALIZED;
    sourceAbility = AbilityType::UNINITIALIZED;
    serverObjectID = ownerID = teamID = 0;
    // Without a creation event the object stays UNINITIALIZED with ids of zero, and the later
    // steps that need a type are skipped.
    if (!identity || !identity->creationEvent) return;
    SetInitialStatisticsAndAbilities();
    if (objectType == ObjectType::DECORATION_NON_BLOCKER && graphicsHandler) {
        gameManager.objectManager->AddNonBlockingGraphics(*graphicsHandler);
    }
}

void ClientObjectNetworkHandler::OnSpawnedLast() {
    UpdateTeamDisplay();
    // Raised this late so that listeners find the type, ids and team already set.
    if (identity && identity->creationEvent) gameManager.objectManager->TrackingStarted.Raise(object, objectType);
    SpawnInitCompleted.Raise();
}

void ClientObjectNetworkHandler::OnAddedToSceneLast() {
    const bool hasStatistics = identity && identity->creationEvent && Shared().gameData->UsesStatistics(objectType);
    if (buildableBehavior && hasStatistics) buildableBehavior->StatisticsChanged();
}

void ClientObjectNetworkHandler::OnDespawned() {
    // Raised before the type and ids are wiped below, so listeners can still tell which object is
    // going.
    gameManager.objectManager->TrackingStopped.Raise(object);
    if (graphicsHandler) gameManager.objectManager->RemoveNonBlockingGraphics(*graphicsHandler);
    objectType = ObjectType::UNINITIALIZED;
    serverObjectID = ownerID = teamID = -1;
    updatingStats = false;
    StopRoutines();
}

// The handler outlives a single life, and the object may come back as another type, so owner and
// type are written on each call and not just when it is made. objectType must be set before this
// runs.
void ClientObjectNetworkHandler::EnsureAbilityHandler() {
    if (!sharedAbilityHandler) sharedAbilityHandler = std::make_unique<SharedAbilityHandler>(Shared());
    sharedAbilityHandler->owner = this;
    sharedAbilityHandler->objectType = objectType;
}

void ClientObjectNetworkHandler::SetInitialStatisticsAndAbilities() {
    const CreateObjectEvent& event = *identity->creationEvent;
    const GameData& data = *Shared().gameData;
    // The type and ids come first because the steps below read them: EnsureAbilityHandler copies
    // the type, the team display compares the ids, and the start values depend on type and level.
    objectType = event.objectType;
    serverObjectID = event.serverObjectID;
    ownerID = event.ownerID;
    metaLevel = event.metaLevel;
    sourceAbility = event.sourceAbility;
    EnsureAbilityHandler();
    sharedAbilityHandler->isAI = false;
    // A reused handler still holds the statistics and effects of its previous life. They have to
    // go even for types that get no start statistics below.
    sharedAbilityHandler->currentStatistics.Clear();
    sharedAbilityHandler->ClearStatusEffects();
    SetTeamIDAndUpdateVisualsIfNecessary(event.teamID);

    if (data.UsesAbilities(objectType)) {
        sharedAbilityHandler->ResetCooldowns();
        sharedAbilityHandler->ResetStartAbilities(objectType, metaLevel);
    }
    if (data.UsesStatistics(objectType)) {
        sharedAbilityHandler->ResetStartStatistics(objectType, metaLevel);
        // The event's values go on top of the start values, so a statistic that the event leaves
        // out keeps its start value.
        sharedAbilityHandler->ConsumeStatisticsList(event.statistics);
    }
    if (IsLocalPlayersObject()) gameManager.objectManager->OwnStatisticsChanged.Raise(event.statistics);
    SetStatsUpdating();
}

// --- News of the server ---------------------------------------------------------------------------------------------

void ClientObjectNetworkHandler::ConsumeStatisticsUpdateEvent(const StatisticsEvent& event) {
    if (!sharedAbilityHandler) {
        Log().Error(
            "ClientObjectNetworkHandler ConsumeStatisticsUpdateEvent called for object without sharedAbilityHandler of "
            "objectType: {0} sue: {1}",
            NameOf(objectType), UpdateEvent(event).ToString());
        return;
    }
    // Read before the event is consumed, since afterwards the handler holds the new value. The
    // default of -1 keeps a first health value of zero or more from counting as a loss.
    const float healthBefore = sharedAbilityHandler->GetStatisticValueIfExists(StatisticType::HEALTH, -1);
    const float chargingBefore = GetStatistic(StatisticType::CHARGING);
    sharedAbilityHandler->ConsumeStatisticsEvent(event, gameManager.smoothPredictionTime);
    // The server has not heard yet that the player let go.
    if (IsLocalPlayersObject() && playerHandler && playerHandler->releasedChargedAttack) {
        sharedAbilityHandler->SetStatisticValue(StatisticType::CHARGING, chargingBefore);
    }

    // The displays are refreshed after the charging value has been put back, so that they don't
    // show the one from the server.
    if (buildableBehavior) buildableBehavior->StatisticsChanged();
    if (clientMovingObjectHandler) clientMovingObjectHandler->HandleStatisticsChanged();
    if (IsLocalPlayersObject()) gameManager.objectManager->OwnStatisticsChanged.Raise(event.statistics);
    for (const StatisticValue& statistic : event.statistics) {
        if (statistic.statisticType == StatisticType::TEAM_ID) {
            // The team travels as a floating-point statistic, so it is rounded rather than cut
            // off: 1.9999 becomes team 2, not 1.
            SetTeamIDAndUpdateVisualsIfNecessary(static_cast<int>(std::lround(statistic.value)));
        } else if (statistic.statisticType == StatisticType::HEALTH && statistic.value < healthBefore &&
                   IsLocalPlayersObject()) {
            // Only a loss counts: with 80 health before, a value of 65 resets the heal cooldown
            // and disguise, while 80 or 90 does not.
            sharedAbilityHandler->ResetHealCooldownAndDisguise();
        }
    }
}

void ClientObjectNetworkHandler::HandleStatusEffectsChanged() {
    if (graphicsHandler && sharedAbilityHandler) {
        // Levelling up takes precedence over the other colours. Without it the colour returns to
        // white, unless poison is still running; then the present colour is left alone.
        if (sharedAbilityHandler->GetMaxStatusEffectValueFor(StatusEffectType::LEVEL_UP) > 0) {
            graphicsHandler->EnableLevelUpEffectIfDesired();
            graphicsHandler->SetBaseColor(YELLOW);
        } else {
            graphicsHandler->DisableLevelUpEffect();
            if (sharedAbilityHandler->GetMaxStatusEffectTicksLeftFor(StatusEffectType::POISON) <= 0) {
                graphicsHandler->SetBaseColor(WHITE);
            }
        }
    }
    if (buildableBehavior) buildableBehavior->StatisticsChanged();
}

// --- Time -----------------------------------------------------------------------------------------------------------

void ClientObjectNetworkHandler::OnFixedStep() {
    constexpr float HALF_SECOND = 0.5F;
    if (!updatesEnabled || !sharedAbilityHandler) return;
    const float now = gameManager.smoothPredictionTime;
    // Starting half a second back makes the first step due at once: at time 12 the clock is set to
    // 11.5, the update runs, and the next is due at 12.5.
    if (timeOfLastHalfSecUpdate == 0) timeOfLastHalfSecUpdate = now - HALF_SECOND;
    if (now - timeOfLastHalfSecUpdate < HALF_SECOND) return;
    // Moves on by exactly half a second, not to the present, so lateness doesn't add up. After a
    // gap from 12 to 13.6 the next three steps each run one update, reaching 12.5, 13 and 13.5.
    timeOfLastHalfSecUpdate += HALF_SECOND;

    const std::size_t effectsBefore = sharedAbilityHandler->currentStatusEffects.size();
    sharedAbilityHandler->HalfSecondUpdate();
    if (sharedAbilityHandler->currentStatusEffects.size() != effectsBefore) HandleStatusEffectsChanged();
    // Asks for the count from before the update, so that the one in which the last effect ends is
    // still shown.
    if (effectsBefore > 0 && clientMovingObjectHandler) clientMovingObjectHandler->HandleStatisticsChanged();
    ShowDoom();
}

/// The attackers of a defense match blink before they burst.
void ClientObjectNetworkHandler::ShowDoom() {
    constexpr int FIRST_CREATURE_ID = 10000;
    if (!graphicsHandler || Shared().currentGameMode != NetworkGameMode::DEFENSE) return;
    if (serverObjectID < FIRST_CREATURE_ID || !Shared().gameData->IsMovingObjectType(objectType)) return;
    // Relies on OnFixedStep having checked the ability handler. Odd counts are red and even ones
    // white, so 3, 2, 1 gives red, white, red, with the explosion at 1. A count of zero gives
    // white.
    const long ticksLeft = std::lround(sharedAbilityHandler->GetMaxStatusEffectTicksLeftFor(StatusEffectType::DOOM));
    graphicsHandler->SetBaseColor(ticksLeft % 2 == 1 ? WARNING_RED : WHITE);
    if (ticksLeft == 1) gameManager.polishManager->SpawnDoomExplosion(transform.Position(), 0.1F);
}

void ClientObjectNetworkHandler::SetStatsUpdating() {
    if (!Shared().gameData->IsPlayerType(objectType)) {
        updatingStats = false;
    } else if (IsLocalPlayersObject() || (playerHandler && playerHandler->isOfflineDummyPlayer)) {
        // Another player's object matches neither branch and keeps its value, which OnSpawned sets
        // to false; its statistics then change through server events and not by local
        // regeneration.
        updatingStats = true;
    }
}

void ClientObjectNetworkHandler::UpdateStatistics(float seconds) {
    if (!updatingStats || !sharedAbilityHandler) return;
    const float manaBefore = GetStatistic(StatisticType::MANA);
    sharedAbilityHandler->UpdateStatistics(
        seconds, {.cooldown = true, .manaRegen = true, .healthRegen = true, .dashRegen = true});
    if (!IsLocalPlayersObject()) return;
    if (clientMovingObjectHandler) clientMovingObjectHandler->StatisticsShown.Raise();
    const float mana = GetStatistic(StatisticType::MANA);
    // StatisticsShown goes out on every call, but this signal only when mana has moved. An exact
    // comparison is enough, because an untouched value stays identical.
    if (mana != manaBefore) gameManager.objectManager->OwnStatisticsChanged.Raise({{StatisticType::MANA, mana}});
}

// --- Teams ----------------------------------------------------------------------------------------------------------

bool ClientObjectNetworkHandler::IsLocalPlayersObject() const {
    return identity && identity->IsLocalPlayer();
}

void ClientObjectNetworkHandler::SetTeamIDAndUpdateVisualsIfNecessary(int newTeamID) {
    // Stores the new team and compares it with the old one in a single step. The team is kept even
    // for types that don't show it, since the return comes afterwards.
    const bool changed = std::exchange(teamID, newTeamID) != newTeamID;
    if (identity) identity->teamID = static_cast<std::uint16_t>(newTeamID);
    if (!ShowsTeam(*Shared().gameData, objectType)) return;
    if (changed) TeamChanged.Raise();
    // Runs even when the team is the same, because the owner or the watched player may differ from
    // last time.
    UpdateTeamDisplay();
}

void ClientObjectNetworkHandler::UpdateTeamDisplay() {
    if (!graphicsHandler) return;
    const PlayerHandler* watched = gameManager.GetPlayerBeingWatched();
    bool isFriendly = true;
    if (watched) {
        const ClientObjectNetworkHandler& other = watched->NetworkHandler();
        graphicsHandler->isLocalPlayer = serverObjectID == other.serverObjectID;
        // If the watched player has id 7 and team 2, an object owned by 7 is friendly, and so is
        // one owned by 9 on team 2. Two objects without a team are not allies, hence the check for
        // NO_TEAM_ID. With nobody watched, everything counts as friendly.
        isFriendly = ownerID == other.serverObjectID || (teamID != NO_TEAM_ID && teamID == other.teamID);
    }
    graphicsHandler->SetTeamIndicatorColor(isFriendly);
}

// --- Levels and further lives ---------------------------------------------------------------------------------------

void ClientObjectNetworkHandler::SetMetaLevel(int level) {
    metaLevel = level;
    if (sharedAbilityHandler && Shared().gameData->UsesStatistics(objectType)) {
        sharedAbilityHandler->SetStartHealthAndBasicAttackForLevel(level);
    }
}

int ClientObjectNetworkHandler::GetMetaLevel() const {
    // The handler's level wins once there is a handler; the field is the fallback.
    return sharedAbilityHandler ? sharedAbilityHandler->GetCurrentMetaLevel() : metaLevel;
}

// Starts the same object afresh without a despawn, so ids, team and level stay. Cooldowns are
// reset either way, while the abilities are kept unless the caller asks for new ones.
void ClientObjectNetworkHandler::ResetStateForContinuedPlay(bool shouldResetAbilities) {
    const GameData& data = *Shared().gameData;
    if (!sharedAbilityHandler || objectType == ObjectType::UNINITIALIZED) return;
    if (data.UsesAbilities(objectType)) {
        if (shouldResetAbilities) sharedAbilityHandler->ResetStartAbilities(objectType, metaLevel);
        sharedAbilityHandler->ResetCooldowns();
    }
    if (data.UsesStatistics(objectType)) ResetStatisticsForContinuedPlay(shouldResetAbilities);
    SetStatsUpdating();
}

void ClientObjectNetworkHandler::ResetStatisticsForContinuedPlay(bool shouldResetAbilities) {
    const GameData& data = *Shared().gameData;
    // Wood and stone must be read before ResetStartStatistics replaces them.
    const float wood = GetStatistic(StatisticType::WOOD);
    const float stone = GetStatistic(StatisticType::STONE);
    sharedAbilityHandler->ResetStartStatistics(objectType, metaLevel);
    if (IsLocalPlayersObject()) {
        std::vector<StatisticValue> statistics = data.GetAllStartStatsForObjectType(objectType);
        if (!data.dropResourcesWhenDead) {
            for (const StatisticValue kept :
                 {StatisticValue{StatisticType::WOOD, wood}, {StatisticType::STONE, stone}}) {
                // Each kept value goes into both the handler and the list for the listeners, so
                // the two agree: a player who had 120 wood still has 120 in both.
                sharedAbilityHandler->SetStatisticValue(kept.statisticType, kept.value);
                StatisticValueTools::SetValueInList(statistics, kept.statisticType, kept.value);
            }
        }
        // UpdateTeamDisplay clears this flag when another player is being watched, so it is set
        // again for the player who now continues.
        if (graphicsHandler) graphicsHandler->isLocalPlayer = true;
        gameManager.objectManager->OwnStatisticsChanged.Raise(statistics);
        if (shouldResetAbilities) gameManager.objectManager->OwnAbilitiesReset.Raise(objectType, metaLevel);
    }
    if (clientMovingObjectHandler) clientMovingObjectHandler->HandleStatisticsChanged();
}

// --- Answers --------------------------------------------------------------------------------------------------------

float ClientObjectNetworkHandler::GetStatistic(StatisticType type) const {
    // Zero stands both for a missing handler and for a statistic the object doesn't have, so
    // callers can't tell these from a real zero.
    return sharedAbilityHandler ? sharedAbilityHandler->GetStatisticValueIfExists(type, 0) : 0;
}

const SharedPlayerComponent* ClientObjectNetworkHandler::GetSharedPlayer() const {
    return playerHandler ? playerHandler->sharedPlayerComponent.get() : nullptr;
}

}  // namespace zandrel
