/*
 * Each half second the totem first fades a little, then gives its status effect to friends in
 * range, resting for one update after each success. UseComponentData supplies effect and radius,
 * ResetState the lifetime. A shield maiden has this component on her player object: she is a
 * target herself, and loses it as soon as she no longer holds her shield.
 */
#include "simulation/objects/ServerTotemBuildableComponent.h"

#include <algorithm>

#include "ComponentData.pb.h"

#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/map/MapPoisonManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/physics/KessBody.h"
#include "rules/physics/KessWorld.h"
#include "rules/physics/KessamarManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/combat/ServerAbilityEffectManager.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

/// Seconds of the block that its holder needs to help others.
constexpr float MINIMUM_BLOCKING = 1.4F;

}  // namespace

void ServerTotemBuildableComponent::UseComponentData(const ::ComponentData::ComponentData& data) {
    const auto& totem = data.totemcomponent();
    aoeRadius = totem.aoeradius();
    statusEffect = {};
    statusEffect.effectType = static_cast<StatusEffectType>(totem.statuseffecttype());
    statusEffect.amountPerTick = totem.damage();
    // What protects lasts until it is renewed, whoever comes first in a step; healing that long would heal more.
    statusEffect.ticksLeft = statusEffect.effectType == StatusEffectType::HEALING ? 2 : 3;
    statusEffect.sourceType = AbilityType::HEALING_TOTEM;
    // Copied once, so the object must have its server ID before this runs.
    statusEffect.sourceId = gameObject->serverObjectID;
}

void ServerTotemBuildableComponent::ResetState() {
    ServerBuildableComponent::ResetState();
    attackedLastUpdate = false;
    // A negative lifetime becomes 0, and 0 means that the totem does not fade.
    lifetime = std::max(Data().GetStartStatisticForObjectType(Type(), StatisticType::LIFETIME, true), 0.0F);
}

void ServerTotemBuildableComponent::HalfSecondUpdate() {
    if (Fade()) return;
    // Returns at once, because the component has just been taken off its object.
    if (IsShieldMaiden() && !HoldsShield()) return gameObject->RemoveComponent<ServerTotemBuildableComponent>();
    attackedLastUpdate = !attackedLastUpdate && FireEffectIfPossible();
    if (attackedLastUpdate) ShowItself();
}

// The dead keep their numbers, and go along with whomever they watch.
bool ServerTotemBuildableComponent::HoldsShield() const {
    const PlayerComponent* maiden = gameObject->player;
    return maiden && maiden->sharedPlayerComponent->IsAliveOrSpawnOrRespawn() &&
           Numbers().GetStatisticValueIfExists(StatisticType::BLOCKING, 0) > 0;
}

bool ServerTotemBuildableComponent::Fade() {
    // Health falls by the share of half a second, passed as a negative change. With 100 health and
    // a lifetime of 10 seconds that is -5 for each update, which uses it up in 20. The lifetime
    // check also keeps the division from having a zero below it.
    return lifetime > 0 && HitForDamage(0, -StartHealth() * 0.5F / lifetime) <= 0;
}

bool ServerTotemBuildableComponent::CanHelp(const KessBody& body) const {
    if (!Shared().kessamarManager->FriendlySquishiesFilterDual(physicsComponent->body, body)) return false;
    // Refusing bodies without user data here lets FireEffectIfPossible use userData unchecked.
    if (!body.userData || Data().IsGameGridObjectType(body.userData->GetObjectType())) return false;
    // Only healing is withheld in the poison area; other effects still reach friends there.
    return statusEffect.effectType != StatusEffectType::HEALING ||
           !Shared().mapPoisonManager->IsInPoisonArea(body.Position());
}

bool ServerTotemBuildableComponent::FireEffectIfPossible() {
    std::vector<std::uint16_t> targets;
    if (IsShieldMaiden()) {
        // At 1.4 or less she keeps the component but helps nobody, not even herself.
        if (Numbers().GetStatisticValueIfExists(StatisticType::BLOCKING, 0) <= MINIMUM_BLOCKING) return false;
        targets.push_back(gameObject->serverObjectID);
    }
    const auto canHelp = [this](const KessBody& body) { return CanHelp(body); };
    for (const KessBody* body : Shared().kessamarManager->world->QueryCircle(Position(), aoeRadius, canHelp)) {
        targets.push_back(static_cast<std::uint16_t>(body->userData->GetServerID()));
    }
    if (targets.empty()) return false;
    // The level is applied to a copy. Scaling the member would add up with each use: 10 with a
    // modifier of 1.2 would give 12, then 14.4.
    StatusEffectInformation effect = statusEffect;
    if (effect.effectType == StatusEffectType::HEALING) {
        effect.amountPerTick *= Data().GetStatModifierForLevel(objectNetworkHandler->GetMetaLevel());
    }
    Zandrel().abilityEffectManager->ApplyStatusEffectToTargets(effect, targets);
    return true;
}

}  // namespace zandrel
