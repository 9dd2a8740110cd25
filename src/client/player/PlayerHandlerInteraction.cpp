// What the player does with the things around it: building, collecting, repairing, picking up.

#include <cmath>

#include "AbilityData.pb.h"
#include "AbilityEffectData.pb.h"

#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/controls/InputManager.h"
#include "client/hud/HealthBar.h"
#include "client/hud/OverheadPanels.h"
#include "client/objects/AnimationHandler.h"
#include "client/objects/BuildableBehavior.h"
#include "client/objects/ClientObjectNetworkHandler.h"
#include "client/objects/ClientPhysicsComponent.h"
#include "client/objects/KessExtensions.h"
#include "client/objects/ZandrelObjectComponent.h"
#include "client/player/BuildPlacement.h"
#include "client/player/PlayerHandler.h"
#include "client/player/PlayerNews.h"
#include "engine/platform/Device.h"
#include "engine/scene/Scene.h"
#include "protocol/UpdateEvent.h"
#include "protocol/events/DeleteObjectEvent.h"
#include "protocol/events/InteractWithObjectEvent.h"
#include "protocol/events/UpgradeObjectEvent.h"
#include "protocol/events/UseAbilityEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/map/GridManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/physics/KessBody.h"
#include "rules/physics/KessWorld.h"
#include "rules/physics/KessamarManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "schema/AbilityEffects.h"

namespace zandrel {

// --- Building -------------------------------------------------------------------------------------------------------

bool PlayerHandler::StartBuildMode(AbilityType ability) {
    // A refusal is not final on touch devices: the message appears, but build mode still begins.
    // Build asks the rules again before anything is sent, so entering the mode costs nothing.
    // Without touch controls the refusal ends here with false. While freeBuildingForCastleLayout
    // is set, a refusal is ignored and no message appears.
    const Answer answer = Abilities().CanUseAbility(ability);
    if (answer != Answer::SUCCESS && !Shared().gameData->freeBuildingForCastleLayout) {
        ShowRefusal(ability, answer);
        if (!gameManager.inputManager->PlaysByTouch()) return false;
    }
    // Asking again for the ability that is being built must not reach Begin, which would start the
    // running placement afresh.
    if (IsBuilding(ability)) return true;
    if (nextShotAbility != AbilityType::UNINITIALIZED) CancelNextShotMode();
    UpdateSelectedAbility(ability);
    gameManager.SetBuildModeActive(true);
    buildAbility = ability;
    playerMode = PlayerMode::BUILDING;
    // Removing goes through the same placement as building. Only the flag for UNBUILD tells the
    // two apart, and EndBuildMode later sends them different ways.
    buildPlacement->Begin(Shared().gameData->GetSpawnedObjectTypeFromAbility(ability), ability == AbilityType::UNBUILD,
                          ServerObjectID(), Position(), lastMoveVector);
    return true;
}

// Leaves the mode first and decides afterwards whether anything comes of it. The mode, the
// selection and buildAbility are therefore reset in every case, also when the player cancelled,
// has died or has chosen a place that is not valid.
void PlayerHandler::EndBuildMode(bool cancelButtonHit) {
    playerMode = PlayerMode::NORMAL;
    gameManager.SetBuildModeActive(false);
    UpdateSelectedAbility(AbilityType::UNINITIALIZED);
    // The ability is taken out and cleared in one step, because the member has to be empty from
    // here on while the choice between Unbuild and Build below still needs the old value.
    const AbilityType ability = std::exchange(buildAbility, AbilityType::UNINITIALIZED);
    if (cancelButtonHit || !IsAlive() || !buildPlacement->IsValid()) return;
    // Only an end that really goes on to build or unbuild holds back the next attack; a cancelled
    // one returns before this.
    DelayNextAttack();
    if (ability == AbilityType::UNBUILD) {
        Unbuild(buildPlacement->Position());
    } else {
        Build(ability, buildPlacement->Position());
    }
}

// An own thing, but not twice the same one: the server may take a moment.
void PlayerHandler::Unbuild(Vector2 place) {
    // An id of 0 means that nothing stands at this place. Only the latest id is remembered: after
    // 7, a second request for 7 is dropped, but once 9 has been removed, 7 would be sent again.
    const int id = Shared().gridManager->GetServerIDAtSnappedPosition(ToKess(place));
    if (id == 0 || id == lastDeletedServerObjectID) return;
    lastDeletedServerObjectID = id;
    PlayAbilitySound(AbilityType::UNBUILD);
    if (animationHandler) animationHandler->ChangeAnimationState(AnimationState::COLLECT, true, false);
    // The event carries the id in 16 bits, as do the interaction and upgrade events below, so ids
    // have to stay below 65536.
    Tell(DeleteObjectEvent{static_cast<std::uint16_t>(id), gameManager.smoothPredictionTime});
}

void PlayerHandler::Build(AbilityType ability, Vector2 place) {
    // This check counts, not the one in StartBuildMode, since resources may have changed while the
    // player looked for a place. With free building the answer is ignored and the event goes out
    // even after a refusal.
    const Answer answer = Abilities().UseAbilityIfPossible(ability, true, false);
    if (answer != Answer::SUCCESS && !Shared().gameData->freeBuildingForCastleLayout) {
        return ShowRefusal(ability, answer);
    }
    if (animationHandler) animationHandler->ChangeAnimationState(AnimationState::COLLECT, true, false);
    // A building has one place and no direction, so both positions of the event are the same.
    Tell(CreateUseAbilityEvent(ability, place, place));
    PlayAbilitySound(ability);
    Vibrate(Haptic::MEDIUM);
}

// --- Collecting and repairing ---------------------------------------------------------------------------------------

bool PlayerHandler::CanInteractWith(const IKessamarPhysicsComponent& thing) const {
    // Collecting, repairing and upgrading all pass through this check and share one waiting time.
    // The distance is measured to the position of the thing, not to its edge, and a thing exactly
    // at maxCollectionDistance still counts as near enough.
    return playerMode == PlayerMode::NORMAL && IsAlive() && !gameManager.isNextShotModeActive &&
           scene.time.now > nextCollectOrRepairTime &&
           Distance(ToEngine(thing.GetPosition()), Position()) <= maxCollectionDistance;
}

/// The next one has to wait, whether or not the server agrees.
bool PlayerHandler::Interact(const UpdateEvent& event, ObjectType with) {
    // The time is set before the ability is tried, so a refused attempt has to wait as well. With
    // an attackDelay of 0.5 at second 10, the next attempt can pass CanInteractWith only after
    // 10.5.
    nextCollectOrRepairTime = static_cast<float>(scene.time.now) + Shared().gameData->attackDelay;
    // A refusal returns true although nothing is sent: the touch counts as dealt with.
    // RepairObject relies on this, since false from an upgrade would lead it on to the repair.
    if (Abilities().UseAbilityIfPossible(AbilityType::INTERACT, true, false) != Answer::SUCCESS) return true;
    Tell(event);
    PlayCollectAnimation(with);
    return true;
}

// Returns false if the player is out of reach, still has to wait or can carry no more. These cases
// return before Interact, so they start no new waiting time.
bool PlayerHandler::CollectResourceFromObject(IKessamarPhysicsComponent& resource) {
    if (!CanInteractWith(resource)) return false;
    const ObjectType type = resource.GetObjectType();
    if (type == ObjectType::ROCK || type == ObjectType::TREE) {
        const bool isRock = type == ObjectType::ROCK;
        const StatisticType gathered = isRock ? StatisticType::STONE : StatisticType::WOOD;
        // Only rocks and trees have a limit here, and only if the configuration has an entry for
        // their statistic. With a limit of 100, a player with 99 may still collect, while one with
        // 100 gets the message. Whatever else is collected goes straight to Interact.
        const float* most = Shared().gameData->playerMaxResourceStats.Find(gathered);
        if (most && Statistic(gathered) >= *most) {
            ShowErrorText(isRock ? PlayerMessageType::STONE_LIMIT_REACHED : PlayerMessageType::WOOD_LIMIT_REACHED);
            return false;
        }
    }
    return Interact(InteractWithObjectEvent{static_cast<std::uint16_t>(resource.GetServerID())}, type);
}

// One touch can mean an upgrade or a repair, and the health of the building decides. A whole
// building is offered an upgrade first if the match allows it; a damaged one goes directly to the
// repair. In both cases TellsCostFirst may use up the touch to show the price.
bool PlayerHandler::RepairObject(IKessamarPhysicsComponent& building) {
    // The cast is not checked, so callers may pass only a ClientPhysicsComponent. Its network
    // handler can be null, which is why that is tested before health or level are read.
    const auto& target = static_cast<const ClientPhysicsComponent&>(building);
    const ClientObjectNetworkHandler* handler = target.clientObjectNetworkHandler;
    if (!CanInteractWith(building) || !handler || !sharedPlayerComponent->IsObjectOwnedByPlayerOrTeam(building)) {
        return false;
    }
    const GameData& data = *Shared().gameData;
    const ObjectType type = building.GetObjectType();
    // The full health depends on the level of the building, so it has to be looked up with the
    // current level. More than the full value counts as whole, too.
    const bool isWhole =
        handler->GetStatistic(StatisticType::HEALTH) >= data.GetStartHealthForObjectType(type, handler->GetMetaLevel());
    if (isWhole && Shared().ShouldObjectsBeUpgradeable()) {
        const std::vector<StatisticValue> costs = data.GetUpgradeCostsFor(type, handler->GetMetaLevel());
        // Without costs there is no price to show. UpgradeObject then gets the empty list and
        // tells the player that no upgrade is possible.
        if (!costs.empty() && TellsCostFirst(target, costs)) return false;
        if (UpgradeObject(target, costs)) return true;
    }
    // Type() is the kind of the player, whereas `type` is that of the building. A whole building
    // ends here for everybody but a mechanic, who goes on to the repair path even after an upgrade
    // has failed.
    if (isWhole && Type() != ObjectType::MECHANIC) return false;

    // The part of the health that is left, not the part that is missing: 150 of 200 gives 0.75.
    // GetRepairCost expects it in this form.
    const float share =
        handler->GetStatistic(StatisticType::HEALTH) / data.GetStartHealthForObjectType(type, handler->GetMetaLevel());
    // The price list belongs to the ability that made the building. If there is none, no price is
    // shown, canPay stays false and the touch ends with the message about missing resources.
    const std::vector<StatisticValue>* costs = data.abilityCosts.Find(handler->sourceAbility);
    if (costs && TellsCostFirst(target, Shared().GetRepairCost(handler->sourceAbility, share))) return false;
    // It is enough to own a little of one of the resources in the list; the full price is not
    // compared. If a building costs wood and stone, a player with 1 wood and no stone passes.
    const bool canPay = costs && std::any_of(costs->begin(), costs->end(), [this](const StatisticValue& cost) {
                            return Statistic(cost.statisticType) > 0;
                        });
    if (canPay) return Interact(InteractWithObjectEvent{static_cast<std::uint16_t>(building.GetServerID())}, type);
    ShowErrorText(PlayerMessageType::NOT_ENOUGH_RESOURCES);
    return false;
}

/// In a defense the first touch shows what an upgrade or a repair costs, the second one goes on. True for the first.
bool PlayerHandler::TellsCostFirst(const ClientPhysicsComponent& building, const std::vector<StatisticValue>& costs) {
    auto* standing = building.object.Find<BuildableBehavior>();
    // Outside a defense, or for a thing without a BuildableBehavior or a bar, there is nowhere to
    // show a price. The answer is then false and the action goes on with the first touch.
    HealthBar* bar = Shared().IsDefenseMode() && standing ? gameManager.overheadPanels->GetBar(*standing) : nullptr;
    if (!bar) return false;
    // Whether the price is visible is the only memory of the first touch. Hiding it here makes the
    // touch after this one a first touch again.
    if (bar->IsActionVisible()) {
        bar->HideAction();
        return false;
    }
    // The bar has room for one price, so only the first entry is shown, rounded to a whole number:
    // 12.4 appears as 12. An empty list shows a default value instead of reading past its end.
    const StatisticValue cost = costs.empty() ? StatisticValue{} : costs.front();
    bar->ShowAction(Translate(object, "InGame/Upgrade"), static_cast<int>(std::lround(cost.value)), cost.statisticType);
    // Interact is not reached on the first touch, so the waiting time has to start here. Otherwise
    // a touch that is still held could count as the second one in the very next frame and confirm
    // the price before it was read.
    nextCollectOrRepairTime = static_cast<float>(scene.time.now) + Shared().gameData->attackDelay;
    return true;
}

// True only if the upgrade could be paid for and went through Interact. Both failures show their
// message and return false, after which RepairObject goes on with its own checks.
bool PlayerHandler::UpgradeObject(const ClientPhysicsComponent& building, const std::vector<StatisticValue>& costs) {
    if (costs.empty()) {
        ShowErrorText(PlayerMessageType::CANT_BE_UPGRADED);
    } else if (!Abilities().CanAffordCosts(costs)) {
        ShowErrorText(PlayerMessageType::NOT_ENOUGH_GOLD);
    } else {
        ShowErrorText(PlayerMessageType::UPGRADED);
        return Interact(UpgradeObjectEvent{static_cast<std::uint16_t>(building.GetServerID())},
                        building.GetObjectType());
    }
    return false;
}

// --- What lies on the ground ----------------------------------------------------------------------------------------

void PlayerHandler::UpdateAbilityPickupMessages() {
    // This runs in each frame in which the local player can act, and looks only at items within
    // 0.3 of the player's position. An item that is already owned decides the outcome at once,
    // while a lack of room is only noted until all items have been seen.
    constexpr float REACH = 0.3F;
    KessamarManager& physics = *Shared().kessamarManager;
    bool isFull = false;
    for (const KessBody* body : physics.world->QueryCircle(ToKess(Position()), REACH, [&](const KessBody& other) {
             return physics.ClientDroppedItemFilter(other);
         })) {
        const auto* item = static_cast<const ClientPhysicsComponent*>(body->userData);
        const auto* itemIdentity = item ? item->object.Find<ZandrelObjectComponent>() : nullptr;
        // Items without a creation event or without sub-items name no ability and are passed over.
        // The check also protects the call of front() below, which needs at least one entry.
        if (!itemIdentity || !itemIdentity->creationEvent || itemIdentity->creationEvent->subItems.empty()) continue;
        const AbilityType ability =
            Shared().configurationManager->GetAbilityType(itemIdentity->creationEvent->subItems.front());
        const int owned = Abilities().GetMetaLevelForAbility(ability);
        const bool isNew = !Abilities().DoesHaveAbility(ability, itemIdentity->metaLevel);
        // A duplicate is still useful while the owned level is below the maximum: with a maximum
        // of 5, level 4 can rise and level 5 cannot.
        const bool levelsUp = Shared().ShouldDuplicateAbilityLevelUpExistingAbility() &&
                              owned < Shared().gameData->maxInBattleUpgradeLevel;
        if (isNew || levelsUp) {
            // Once set, the flag stays set, whatever the items after this one say.
            isFull |= !Abilities().HasRoomForMoreAbilities();
            continue;
        }
        gameManager.playerNews->AbilityHighlighted.Raise(ability);
        return ShowErrorText(PlayerMessageType::ABILITY_ALREADY_OWNED);
    }
    if (!isFull) return;
    gameManager.playerNews->AbilityHighlighted.Raise(AbilityType::UNINITIALIZED);
    ShowErrorText(PlayerMessageType::ABILITIES_FULL);
}

// --- Whom a blow hits -----------------------------------------------------------------------------------------------

std::vector<ClientPhysicsComponent*> PlayerHandler::FindBodiesHitByMeleeAttack(const UseAbilityEvent& event) const {
    // The result stays empty if the player has no body or if the ability has no blow. Otherwise it
    // holds those bodies in range that lie within the arc around the direction of the blow, or so
    // close that the direction no longer matters.
    std::vector<ClientPhysicsComponent*> hit;
    if (!clientPhysicsComponent || !clientPhysicsComponent->body) return hit;
    const auto* attack = FindBlow(Shared().configurationManager->GetAbilityData(event.abilityType));
    if (!attack) return hit;

    // Level 1 has the plain values, so the growth counts from there. A range of 2 with 0.5 per
    // level gives 2 + 0.5 * 2 = 3 at level 3.
    const float levels = static_cast<float>(event.metaLevel) - 1;
    const float reach = attack->range() + attack->rangeperlevel() * levels;
    // The configured angle is measured from the middle of the blow to one side: 45 degrees cover
    // an arc of 90. It becomes radians here because std::acos below returns radians.
    const float halfAngle = (attack->angle() + attack->angleperlevel() * levels) / DEGREES_PER_RADIAN;
    const KessVec2 start{event.xStartPosition, event.yStartPosition};
    const KessVec2 blow = (KessVec2{event.xDestination, event.yDestination} - start).normalized();
    const KessBody* own = clientPhysicsComponent->body;
    for (const KessBody* body : Shared().FindAllKessBodiesInRangeOfPosition(start, reach, own, true, true)) {
        auto* target = static_cast<ClientPhysicsComponent*>(body->userData);
        const ClientObjectNetworkHandler* handler = target ? target->clientObjectNetworkHandler : nullptr;
        // Bodies without a component and those with no health left are skipped. A target without a
        // network handler has no health to ask for and remains a candidate.
        if (!target || (handler && handler->GetStatistic(StatisticType::HEALTH) == 0)) continue;
        const KessVec2 way = target->GetPosition() - start;
        // Rounding can push the dot product of two unit vectors slightly above 1, for which
        // std::acos returns NaN. Every comparison with NaN is false, so without the clamp a target
        // straight ahead could be missed.
        const float angle = std::acos(std::clamp(KessVec2::Dot(blow, way.normalized()), -1.F, 1.F));
        // A target whose centre is nearer than the player's own radius is hit in any direction,
        // since the angle says little at such a distance. For the others, the value of
        // GetOpponentHitRadius is added to the half angle, so the arc differs from body to body.
        const bool overlaps = own->GetRadius() > way.magnitude();
        if (overlaps || angle <= halfAngle + SharedGameManager::GetOpponentHitRadius(*body, way)) hit.push_back(target);
    }
    return hit;
}

}  // namespace zandrel
