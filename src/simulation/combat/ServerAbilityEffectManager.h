/*
 * Declares the manager that applies configured ability effects on the server, and the bundle of
 * values that describes a melee blow. ExecuteAbilityEffects is the main way in and leads through
 * target selection to the private Execute methods, one for each kind of effect. The other public
 * methods offer single steps, such as a slow, a push or a check of a building place, to code that
 * has no whole ability to run. The class declares no data of its own, so results live in the
 * objects, the event and the other managers.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "rules/math/KessVec2.h"
#include "schema/Messages.h"
#include "schema/Types.h"
#include "simulation/runtime/ServerManager.h"

namespace zandrel {

class BulletComponent;
class KessBody;
class ObjectNetworkHandler;
class PhysicsComponent;
class ZandrelObject;
struct StatusEffectInformation;
struct UseAbilityEvent;

/// A blow at everything within a cone.
struct MeleeAttack {
    float damage = 0;
    float range = 0;
    float attackConeAngle = 0;  // radians, to each side
    float slowTime = 0;
    float stunTime = 0;
    float lifestealRatio = 0;
    /// Bodies to leave out.
    const std::vector<KessBody*>* doNotDamageList = nullptr;
    /// Receives every body inside the cone.
    std::vector<KessBody*>* attackedBodies = nullptr;
};

/// Carries out what the configuration says that an ability does. Costs have been settled before.
class ServerAbilityEffectManager : public ServerManager {
public:
    using ServerManager::ServerManager;

    /// Writes into the event whom a chain has struck.
    void ExecuteAbilityEffects(UseAbilityEvent& event);
    // For callers that already hold the ability's data. The overload above looks it up by the
    // event's ability type and then comes here.
    void ExecuteAbilityEffects(UseAbilityEvent& event, const ::AbilityData::AbilityData& ability);
    /// None when the ability cannot be used like that.
    std::optional<std::vector<ZandrelObject*>> GetAbilityTargets(const UseAbilityEvent& event,
                                                                 const ::AbilityTargetData::AbilityTargetData* target);

    /// The number of living targets hit.
    int PerformMeleeAttack(ZandrelObject& user, const UseAbilityEvent& event, const MeleeAttack& attack);
    void LifestealIfNecessary(ObjectNetworkHandler& attacker, const ObjectNetworkHandler& victim,
                              float healthToRecover);
    bool PushMovingObject(const ObjectNetworkHandler& source, ObjectNetworkHandler& target, AbilityType ability,
                          float pushPower, float pushTime);
    bool PushMovingObjectAlongDirection(ObjectNetworkHandler& target, KessVec2 direction, float pushPower,
                                        float pushTime);
    void DeflectBullet(BulletComponent& bullet, std::uint16_t newOwnerID, std::uint16_t newTeamID);
    // Checks the distance from the user first and the place itself second, and logs a warning for
    // whichever fails. It changes nothing.
    bool CanBuildAtPosition(const ZandrelObject& user, KessVec2 position, ObjectType type) const;

    // Takes ids and looks each one up at the time of the call.
    void ApplyStatusEffectToTargets(const StatusEffectInformation& effect, const std::vector<std::uint16_t>& targets);
    /// Refreshes the slow to the longer time.
    void SlowPlayerOrAI(ObjectNetworkHandler& victim, float effectTime);
    // The poisoner's body is used only while poison is not configured as a status effect. Damage
    // is per tick when it is one.
    void PoisonPlayerOrAI(ObjectNetworkHandler& victim, std::uint16_t ownerOfPoisoner, PhysicsComponent* poisoner,
                          float poisoningTime, float poisoningDamage, AbilityType sourceAbility);

private:
    /// Status effects count half seconds.
    static std::uint16_t ToTicks(float seconds);
    // Null unless the object in the destination's cell has physics and meets the category and team
    // conditions.
    ZandrelObject* FindGridObject(const UseAbilityEvent& event, const ZandrelObject& user,
                                  const ::AbilityTargetData::AbilityTargetData& target) const;
    void ExecuteEffect(UseAbilityEvent& event, ZandrelObject& target,
                       const ::AbilityEffectData::AbilityEffectData& effect);
    // Advances the shared random generator, so adding, dropping or reordering calls shifts all
    // later draws from it.
    float DrawVariance(float variance);
    void ExecuteCreateObject(ZandrelObject& user, const UseAbilityEvent& event,
                             const ::AbilityEffectData::CreateObjectData& data);
    /// False when it may not stand there.
    bool CreateOneObject(ZandrelObject& user, const UseAbilityEvent& event,
                         const ::AbilityEffectData::CreateObjectData& data, int number, int count);
    void ExecuteSetStatistic(ZandrelObject& target, const UseAbilityEvent& event,
                             const ::AbilityEffectData::SetStatisticData& data);
    void ExecuteChangeStatistic(ZandrelObject& target, const UseAbilityEvent& event,
                                const ::AbilityEffectData::ChangeStatisticData& data);
    void ExecuteApplyStatusEffect(ZandrelObject& target, const UseAbilityEvent& event,
                                  const ::AbilityEffectData::ApplyStatusEffectData& data);
    // The count it returns decides whether ExecuteTriggerOnHit goes on, while a plain melee effect
    // ignores it.
    int ExecuteMeleeAttack(ZandrelObject& target, const UseAbilityEvent& event,
                           const ::AbilityEffectData::MeleeAttackData& data);
    void ExecuteCompanionAttack(ZandrelObject& user, const UseAbilityEvent& event,
                                const ::AbilityEffectData::CompanionAttackData& data);
    void ExecuteDealDamage(ZandrelObject& target, const UseAbilityEvent& event,
                           const ::AbilityEffectData::DealDamageData& data);
    // Takes the event as non-const because the ids of the struck objects are stored in it.
    void ExecuteChainLightning(ZandrelObject& target, UseAbilityEvent& event,
                               const ::AbilityEffectData::ChainLightningData& data);
    // Moves players only, and reads the event's destination as a direction.
    void ExecutePhase(ZandrelObject& target, const UseAbilityEvent& event);
    void ExecuteDashAttack(ZandrelObject& target, const UseAbilityEvent& event);
    void ExecuteTriggerOnHit(ZandrelObject& target, const UseAbilityEvent& event,
                             const ::AbilityEffectData::TriggerOnHitData& data);
    void DeflectProjectiles(PhysicsComponent& shield, KessVec2 reach);
};

}  // namespace zandrel
