#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "schema/Types.h"
#include "simulation/runtime/ServerManager.h"

namespace zandrel {

class KessBody;
class ObjectNetworkHandler;
class PhysicsComponent;
class PlayerComponent;
class SharedAbilityHandler;
struct PlayerMatchResult;

/// One hit or heal as its source describes it.
struct Hit {
    /// The body that hits (a player, a projectile, a trap), or none.
    KessBody* attacker = nullptr;
    /// The owner of the attacking object; a player's own id for melee; 0 for none.
    std::uint16_t ownerID = 0;
    /// Negative for damage, positive for healing.
    float changeInHealth = 0;
    /// Remove the attacking object when the hit is refused as friendly.
    bool removeAttacker = false;
    bool opponentsOnly = true;
    int metaLevel = 1;
    /// A player may die of it; otherwise 1 health is left.
    bool shouldKill = true;
    bool updateLeaderBoard = true;
    /// Above 0: those who are no opponents are healed by this instead.
    float healFriendlyAmount = 0;
    AbilityType sourceAbility = AbilityType::UNINITIALIZED;
};

/// An explosion.
struct AreaDamage {
    float radius = 0;
    float baseDamage = 0;
    std::uint16_t ownerID = 0;
    std::uint16_t teamID = 0;
    bool opponentsOnly = true;
    float slowEffectTime = 0;
    AbilityType knockbackAbility = AbilityType::UNINITIALIZED;
};

/// The one place where health changes. Kills happen inside a hit: objects, teams and players may go while a caller
/// still walks a list.
class ServerDamageManager : public ServerManager {
public:
    using ServerManager::ServerManager;

    /// True when the receiver was handled.
    bool DoDamageIfNecessary(KessBody& receiver, const Hit& hit);
    /// The explosion of an object with its configured radius and damage.
    void PerformAOEDamageOnObjectsInRange(PhysicsComponent& source, std::uint16_t ownerID, std::uint16_t teamID,
                                          bool opponentsOnly, float chargeTime);
    void PerformAOEDamageOnObjectsInRange(PhysicsComponent& source, const AreaDamage& area);
    /// The status effect that the handler's kind of object is configured to give.
    void TryApplyingStatusEffectToTargets(const ObjectNetworkHandler& handler,
                                          const std::vector<std::uint16_t>& targets);
    void ScorePointsForDamage(const PhysicsComponent& hitObject, std::uint16_t playerIDofAttacker, float healthDelta);
    AbilityType FindSourceAbilityForAttack(const PhysicsComponent* attacker) const;

private:
    struct Impact;

    bool CanBeHit(const PhysicsComponent& receiver) const;
    void ScaleChange(Impact& impact) const;
    float DamageBonusOf(Impact& impact) const;
    bool IsOpponent(const Impact& impact) const;
    void TurnIntoHealing(Impact& impact) const;
    void LimitChange(Impact& impact, const SharedAbilityHandler& numbers, float health) const;
    std::optional<float> Apply(Impact& impact, float before);
    std::optional<float> ApplyToPlayer(Impact& impact, float before);
    std::optional<float> ApplyToCreature(Impact& impact);
    std::optional<float> ApplyToBuilding(Impact& impact, float before);
    void KillPlayer(const Impact& impact, PlayerComponent& player);
    void GivePoints(int playerID, float points);
    AbilityType CreditedAbility(const Impact& impact) const;
    PlayerMatchResult* MatchResultOf(int playerID) const;
    void RecordDamageDone(const Impact& impact, float before, float after) const;
    void RecordHealAmount(const Impact& impact) const;
};

}  // namespace zandrel
