/*
 * Applies a change of health to an object and carries out what follows from it: death or removal,
 * points, match results and visibility. A hit comes in as a signed change, is gathered with its
 * owner in an Impact, scaled, tested for friend or foe, perhaps turned into healing, limited, and
 * then applied by the kind of receiver. The Impact is passed by reference through these steps, and
 * later ones rely on what earlier ones filled in, so their order matters. Explosions send each
 * object in range down the same path, then add slowing, a push and a status effect.
 */
#include "simulation/combat/ServerDamageManager.h"

#include <algorithm>
#include <cmath>

#include "core/LoggerBase.h"
#include "protocol/events/LeaderBoardEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/configuration/ProjectileKinds.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"
#include "rules/math/KessMath.h"
#include "rules/physics/KessBody.h"
#include "rules/players/SharedPlayerComponent.h"
#include "schema/Names.h"
#include "simulation/combat/ServerAbilityEffectManager.h"
#include "simulation/creatures/AIComponent.h"
#include "simulation/match/DefenseModeManager.h"
#include "simulation/match/WinConditions.h"
#include "simulation/objects/ServerBuildableComponent.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/players/PlayerMatchResultExtensions.h"
#include "simulation/replication/NetworkManager.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ServerObjectManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

/// Anybody may hit these.
bool IsFairGame(ObjectType type) {
    // Such objects take damage from friend and foe alike: a hit meant for opponents isn't refused
    // for them, and a healing hit isn't turned into healing.
    return type == ObjectType::WALL || type == ObjectType::EXPLODING_BARREL;
}

}  // namespace

/// A hit on its way: who is behind it, and how it changes before it lands.
struct ServerDamageManager::Impact {
    // Refers to the caller's Hit, so an Impact must not outlive the DoDamageIfNecessary call that
    // builds it.
    const Hit& hit;
    PhysicsComponent& receiver;
    PhysicsComponent* attacker;
    // Null when no object with the hit's owner ID is found, as when the thrower of a bomb is gone;
    // ownerID and ownerTeam then keep their empty values unless a falcon fills them.
    ObjectNetworkHandler* ownerHandler = nullptr;
    int ownerID = -1;  // -1: none
    std::optional<std::uint16_t> ownerTeam;
    AbilityType sourceAbility;
    // Negative harms, positive heals. The steps rewrite this value, while hit.changeInHealth stays
    // as it came in.
    float change;
    // Gets the credit for points and match results. It may belong to no player, so GivePoints and
    // MatchResultOf look it up first.
    int attackerPlayerID = 0;
};

// --- One hit -------------------------------------------------------------------------------------------------------

bool ServerDamageManager::DoDamageIfNecessary(KessBody& receiverBody, const Hit& hit) {
    PhysicsComponent* receiver = PhysicsComponent::Of(&receiverBody);
    if (!receiver) {
        Log().Error("ZandrelManager DoDamageIfNecessary null pcOfObjectHit filter bits {0} BodyType {1} position {2} ",
                    receiverBody.QueryFilterBits(), static_cast<int>(receiverBody.bodyType),
                    receiverBody.Position().ToString());
        return false;
    }
    if (!CanBeHit(*receiver)) return false;

    Impact impact{.hit = hit,
                  .receiver = *receiver,
                  .attacker = PhysicsComponent::Of(hit.attacker),
                  .sourceAbility = hit.sourceAbility,
                  .change = hit.changeInHealth};
    // Has to run before IsOpponent, because it also finds the owner and team that the test
    // compares.
    ScaleChange(impact);
    const bool isOpponent = IsOpponent(impact);
    const ObjectType receiverType = receiver->GetObjectType();
    // A hit for opponents only, with no healing in it, is refused on a friend. With removeAttacker
    // set, the striking object still leaves the scene.
    if (!isOpponent && hit.opponentsOnly && hit.healFriendlyAmount <= 0 && !IsFairGame(receiverType)) {
        if (impact.attacker && hit.removeAttacker) {
            zandrelManager.objectManager->RemoveObjectFromScene(*impact.attacker->gameObject);
        }
        return false;
    }
    // A healing hit has two sides: friends get healFriendlyAmount, while opponents go on to take
    // the scaled damage.
    if (hit.healFriendlyAmount > 0 && !IsFairGame(receiverType) && !isOpponent) TurnIntoHealing(impact);

    SharedAbilityHandler* numbers = receiver->GetSharedAbilityHandler();
    const float before = numbers ? numbers->GetStatisticValueIfExists(StatisticType::HEALTH, 0) : 0;
    if (numbers) LimitChange(impact, *numbers, before);
    // Empty means the hit was refused after all, which happens for a player who is not alive; then
    // nothing is recorded and the callers here skip their side effects.
    const std::optional<float> after = Apply(impact, before);
    if (!after) return false;
    RecordDamageDone(impact, before, *after);
    if (hit.healFriendlyAmount > 0 && impact.change > 0) RecordHealAmount(impact);
    if (*after != before && numbers) numbers->NotifyOfVisibilityCausingEvent(zandrelManager.serverTime);
    return true;
}

bool ServerDamageManager::CanBeHit(const PhysicsComponent& receiver) const {
    constexpr int FIRST_PLAYER = 1;
    const ZandrelObject& object = *receiver.gameObject;
    // A creature still being summoned can't be hit yet, and invincible mode shields only the
    // object with server ID 1.
    return !object.markedForDeletion && Data().IsDamageableObjectType(object.objectType) &&
           (!object.ai || object.ai->IsSummonComplete()) &&
           !(zandrelManager.isInvincibleModeEnabled && object.serverObjectID == FIRST_PLAYER);
}

void ServerDamageManager::ScaleChange(Impact& impact) const {
    const Hit& hit = impact.hit;
    if (hit.metaLevel != 1) impact.change *= Data().GetStatModifierForLevel(hit.metaLevel);
    // The factors multiply: from -40, a level modifier of 1.5 and a room multiplier of 2 give
    // -120. A room multiplier of 0 counts as not set; applied, it would cancel every hit.
    const float roomMultiplier = Shared().roomProperties.damageMultiplier;
    if (roomMultiplier != 0) impact.change *= roomMultiplier;
    if (impact.attacker && impact.change > 0 && impact.attacker->GetObjectType() != ObjectType::HEALING_TOTEM) {
        Log().Warn("ZandrelManager DoDamageIfNecessary applying positive damage from attackBody of type: {0}",
                   NameOf(impact.attacker->GetObjectType()));
    }
    if (ObjectNetworkHandler* owner = zandrelManager.GetObjectNetworkHandlerForObjectID(hit.ownerID)) {
        impact.ownerHandler = owner;
        impact.ownerID = owner->ownerID;
        impact.ownerTeam = owner->teamID;
    }
    // Needs ownerHandler from the lookup above, and may itself replace owner, team and ability for
    // a falcon, so attackerPlayerID is worked out after it. A bonus of 0.25 turns -40 into -50.
    if (impact.attacker) impact.change *= 1 + DamageBonusOf(impact);
    impact.attackerPlayerID = impact.ownerID > 0 ? impact.ownerID : hit.ownerID;

    const PlayerComponent* player = impact.ownerHandler ? impact.ownerHandler->playerComponent : nullptr;
    if (player && !player->isServerAIPlayer && impact.change < 0 && Shared().UseStopToShoot() &&
        Data().isBasicAttack(impact.sourceAbility, player->gameObject->objectType)) {
        impact.change *= Data().simpleDamageMultiplier;
    }
}

// A projectile has its shooter's bonus, and a falcon fights in the name of its master.
float ServerDamageManager::DamageBonusOf(Impact& impact) const {
    // Starts from the attacker itself. A bullet takes its owner's bonus if the owner is still
    // found, and otherwise keeps to its own handler.
    const ObjectNetworkHandler* source = impact.attacker->objectNetworkHandler;
    if (impact.ownerHandler && Data().IsBulletType(impact.attacker->GetObjectType())) source = impact.ownerHandler;
    if (impact.attacker->GetObjectType() == ObjectType::BIRD_FALCON && impact.attacker->objectNetworkHandler) {
        const ObjectNetworkHandler& falcon = *impact.attacker->objectNetworkHandler;
        // These writes outlast the bonus: IsOpponent, the credited ability and attackerPlayerID
        // all use them, so a falcon's hit counts for its owner.
        impact.ownerTeam = falcon.teamID;
        impact.ownerID = falcon.ownerID;
        impact.sourceAbility = AbilityType::BIRD_FALCON;
        source = zandrelManager.GetObjectNetworkHandlerForObjectID(falcon.ownerID);
    }
    if (!source) return 0;
    const SharedAbilityHandler& numbers = *source->sharedAbilityHandler;
    const bool isBerserk = numbers.GetMaxStatusEffectTicksLeftFor(StatusEffectType::BERSERK) > 0;
    // Berserk and the statistic add up before the caller multiplies: 0.5 and 0.1 make a factor of
    // 1.6.
    return (isBerserk ? Data().berserkDamageBonus : 0) +
           numbers.GetStatisticValueIfExists(StatisticType::DAMAGE_BONUS, 0);
}

bool ServerDamageManager::IsOpponent(const Impact& impact) const {
    const ObjectNetworkHandler* receiver = impact.receiver.objectNetworkHandler;
    const int owner = receiver ? receiver->ownerID : 0;
    const std::uint16_t team = receiver ? receiver->teamID : SharedGameManager::NO_TEAM_ID;
    // Having no team is no bond: two sides with NO_TEAM_ID are opponents unless an owner ID
    // matches. A receiver owned by 7 is no opponent to a hit owned by 7, but is one to a hit owned
    // by 8.
    const bool isSameTeam = impact.ownerTeam && *impact.ownerTeam == team && team != SharedGameManager::NO_TEAM_ID;
    return !isSameTeam && owner != impact.hit.ownerID && owner != impact.ownerID;
}

void ServerDamageManager::TurnIntoHealing(Impact& impact) const {
    constexpr float DISGUISED_FACTOR = 1.5F;
    const SharedAbilityHandler* numbers = impact.receiver.GetSharedAbilityHandler();
    const bool isPoisoned = numbers && numbers->GetMaxStatusEffectTicksLeftFor(StatusEffectType::POISON) > 0;
    // Replaces the scaled damage, so level, room and bonus factors don't touch healing. Poison
    // cancels it; a disguise raises 20 to 30. LimitChange still caps the result.
    impact.change = isPoisoned ? 0 : impact.hit.healFriendlyAmount;
    if (numbers && numbers->GetStatisticValueIfExists(StatisticType::DISGUISE_TIME_REMAINING, 0) > 0) {
        impact.change *= DISGUISED_FACTOR;
    }
}

void ServerDamageManager::LimitChange(Impact& impact, const SharedAbilityHandler& numbers, float health) const {
    if (impact.change > 0 || impact.hit.healFriendlyAmount > 0) {
        const float full = Data().GetStartHealthForObjectType(impact.receiver.GetObjectType(),
                                                              impact.receiver.objectNetworkHandler->GetMetaLevel());
        // At 90 of 100 health, a heal of 25 is cut to 10, which is also the amount the match
        // result gets.
        if (health + impact.change > full) impact.change = full - health;
    }
    if (impact.change < 0) {
        // The reduction is a share: 0.3 turns -50 into -35. Damage isn't cut to the remaining
        // health here; RecordDamageDone allows for overkill.
        impact.change *= 1 - numbers.GetMaxStatusEffectValueFor(StatusEffectType::DAMAGE_REDUCTION);
    }
}

// --- What the hit does, by the kind of receiver; none when it is refused after all ---------------------------------

std::optional<float> ServerDamageManager::Apply(Impact& impact, float before) {
    const ObjectType type = impact.receiver.GetObjectType();
    if (Data().IsPlayerType(type)) return ApplyToPlayer(impact, before);
    if (Data().IsAIObjectType(type)) return ApplyToCreature(impact);
    return ApplyToBuilding(impact, before);
}

std::optional<float> ServerDamageManager::ApplyToPlayer(Impact& impact, float before) {
    PlayerComponent* player = impact.receiver.playerComponent;
    if (!player || player->sharedPlayerComponent->playerState != PlayerState::ALIVE) return std::nullopt;
    SharedAbilityHandler& numbers = *impact.receiver.GetSharedAbilityHandler();
    // A change of exactly 0 isn't damage, so it resets neither the heal cooldown nor the disguise.
    const bool isDamage = impact.change < 0;
    float after =
        isDamage ? numbers.DamageHealth(impact.change) : numbers.ChangeStatistic(StatisticType::HEALTH, impact.change);
    // Scored before the step below can give a point of health back, so the points are reckoned
    // from the full loss.
    if (isDamage && Shared().ShouldScoresBePoints()) {
        ScorePointsForDamage(impact.receiver, static_cast<std::uint16_t>(impact.attackerPlayerID), before - after);
    }
    const bool canDie =
        impact.hit.shouldKill && Shared().ShouldPlayersBeKilled() && !zandrelManager.winConditions->IsRoyaleWon();
    // A player who may not die gets one point of health added instead. The value that comes back
    // replaces after, and it is this value that decides below between KillPlayer and survival.
    if (after <= 0 && !canDie) {
        after = numbers.ChangeStatistic(StatisticType::HEALTH, 1);
    }
    if (after <= 0) {
        KillPlayer(impact, *player);
    } else if (isDamage) {
        numbers.ResetHealCooldownAndDisguise();
        numbers.NotifyOfVisibilityCausingEvent(zandrelManager.serverTime);
    }
    return after;
}

void ServerDamageManager::KillPlayer(const Impact& impact, PlayerComponent& player) {
    for (const ObjectNetworkHandler* viewer :
         zandrelManager.FindAllLiveDemoAndFollowPlayersWithinViewOfPosition(impact.receiver.GetPosition(), true)) {
        impact.receiver.objectNetworkHandler->InformPlayerIfNecessary(viewer->gameObject->serverObjectID, true);
    }
    // A bomb still tells who threw it when the thrower is out.
    ObjectNetworkHandler* killer = impact.ownerHandler;
    // Without the owner's handler, the attacking object stands in as killer, but only if the hit's
    // owner has a score on the leaderboard; otherwise no killer is named.
    if (!killer && impact.attacker && Shared().sharedLeaderBoardManager->GetScoreForPlayerID(impact.hit.ownerID)) {
        killer = impact.attacker->objectNetworkHandler;
    }
    zandrelManager.KillPlayer(player, killer, impact.hit.updateLeaderBoard, CreditedAbility(impact));
}

std::optional<float> ServerDamageManager::ApplyToCreature(Impact& impact) {
    ZandrelObject& object = *impact.receiver.gameObject;
    SharedAbilityHandler& numbers = *impact.receiver.GetSharedAbilityHandler();
    const float after = impact.change < 0 ? numbers.DamageHealth(impact.change)
                                          : numbers.ChangeStatistic(StatisticType::HEALTH, impact.change);
    // A falcon at zero health leaves here, without a kill count or removal.
    if (after > 0 || object.objectType == ObjectType::BIRD_FALCON) return after;
    if (Shared().IsDefenseMode() && object.ai) {
        zandrelManager.defenseModeManager->OnAIKilled(*object.ai, static_cast<std::uint16_t>(impact.attackerPlayerID),
                                                      impact.sourceAbility);
    }
    if (PlayerMatchResult* result = MatchResultOf(impact.attackerPlayerID)) {
        PlayerMatchResultExtensions::AddCreepKill(*result, impact.sourceAbility);
    }
    // Comes last, because the defense mode manager is handed the creature's AI component before
    // the object leaves the scene.
    zandrelManager.objectManager->RemoveObjectFromScene(object);
    return after;
}

// A building applies the change by its own rule; what it lost is told by its health.
std::optional<float> ServerDamageManager::ApplyToBuilding(Impact& impact, float before) {
    auto* building = impact.receiver.gameObject->GetComponent<ServerBuildableComponent>();
    // The hit still counts as landed here, but with unchanged health nothing is recorded as
    // damage.
    if (!building) return before;
    building->HitForDamage(impact.hit.ownerID, impact.change);
    const SharedAbilityHandler* numbers = impact.receiver.GetSharedAbilityHandler();
    const float after = numbers ? numbers->GetStatisticValueIfExists(StatisticType::HEALTH, before) : before;
    if (impact.receiver.GetObjectType() == ObjectType::MAIN_TOWER && Shared().ShouldScoresBePoints()) {
        GivePoints(impact.attackerPlayerID, (before - after) * static_cast<float>(Data().pointsPer10DamageTower) / 10);
    }
    return after;
}

// --- Scores and results --------------------------------------------------------------------------------------------

void ServerDamageManager::GivePoints(int playerID, float points) {
    const auto id = static_cast<std::uint16_t>(playerID);
    SharedLeaderboardManager& board = *Shared().sharedLeaderBoardManager;
    if (!board.GetScoreForPlayerID(id)) return;  // towers strike, too
    // Fractions are dropped: 12.9 points add 12, and anything under 1 adds nothing.
    const auto event = board.ModifyScoreAndGenerateLeaderboardEventForThisPlayer(id, static_cast<int>(points));
    if (event) zandrelManager.networkManager->SendEventToAllPlayers(*event);
}

void ServerDamageManager::ScorePointsForDamage(const PhysicsComponent& hitObject, std::uint16_t playerIDofAttacker,
                                               float healthDelta) {
    // With 5 points per 10 damage, a loss of 30 health gives 15, and a defending multiplier of 2
    // makes it 30. The multiplier depends on both the attacker and the place of the hit.
    auto points = static_cast<float>(Data().pointsPer10Damage);
    const PlayerComponent* attacker = zandrelManager.GetPlayerComponent(playerIDofAttacker);
    if (attacker && zandrelManager.IsThereMainTowerNearHitEnemy(*attacker, hitObject.GetPosition())) {
        points *= Data().pointsMultiplierForDefending;
    }
    GivePoints(playerIDofAttacker, points * healthDelta / 10);
}

AbilityType ServerDamageManager::FindSourceAbilityForAttack(const PhysicsComponent* attacker) const {
    if (!attacker) return AbilityType::UNINITIALIZED;
    // The ability recorded on the attacking object wins; the default for its type is used only
    // when none was recorded.
    if (attacker->objectNetworkHandler && attacker->objectNetworkHandler->sourceAbility != AbilityType::UNINITIALIZED) {
        return attacker->objectNetworkHandler->sourceAbility;
    }
    return Data().GetAttackAbilityForOwner(attacker->GetObjectType());
}

AbilityType ServerDamageManager::CreditedAbility(const Impact& impact) const {
    return impact.sourceAbility != AbilityType::UNINITIALIZED ? impact.sourceAbility
                                                              : FindSourceAbilityForAttack(impact.attacker);
}

/// None outside play, and for those who are no players.
PlayerMatchResult* ServerDamageManager::MatchResultOf(int playerID) const {
    const PlayerComponent* player =
        Shared().currentGameState == NetworkGameState::PLAYING ? zandrelManager.GetPlayerComponent(playerID) : nullptr;
    return player ? &player->sharedPlayerComponent->sharedPlayerData.playerMatchResult : nullptr;
}

void ServerDamageManager::RecordDamageDone(const Impact& impact, float before, float after) const {
    // Overkill doesn't count: falling from 30 to -20 records 30. Healing makes the amount negative
    // and is dropped below.
    const float amount = before - std::max(0.0F, after);
    if (amount <= 0 || !Data().IsAIOpponentType(impact.receiver.GetObjectType())) return;
    if (PlayerMatchResult* result = MatchResultOf(impact.attackerPlayerID)) {
        PlayerMatchResultExtensions::AddAbilityDamage(*result, CreditedAbility(impact), amount);
    }
}

void ServerDamageManager::RecordHealAmount(const Impact& impact) const {
    if (PlayerMatchResult* result = MatchResultOf(impact.attackerPlayerID)) {
        PlayerMatchResultExtensions::AddHealAmount(*result, impact.change, CreditedAbility(impact));
    }
}

// --- Explosions ----------------------------------------------------------------------------------------------------

void ServerDamageManager::PerformAOEDamageOnObjectsInRange(PhysicsComponent& source, std::uint16_t ownerID,
                                                           std::uint16_t teamID, bool opponentsOnly, float chargeTime) {
    const ObjectType type = source.GetObjectType();
    AreaDamage area{.radius = Data().GetStartStatisticForObjectType(type, StatisticType::AOE_RADIUS),
                    .baseDamage = Data().GetStartStatisticForObjectType(type, StatisticType::DAMAGE),
                    .ownerID = ownerID,
                    .teamID = teamID,
                    .opponentsOnly = opponentsOnly};
    if (source.objectNetworkHandler) area.knockbackAbility = source.objectNetworkHandler->sourceAbility;
    // A charge below 1 leaves the start values alone; from 1 on, damage and radius are each
    // adjusted with the type's maximum.
    if (chargeTime >= 1) {
        const ConfigurationManager& configuration = *Shared().configurationManager;
        area.baseDamage = Data().AdjustForCharge(
            area.baseDamage, configuration.GetMaxStatValueForObjectType(type, StatisticType::DAMAGE), chargeTime);
        area.radius = Data().AdjustForCharge(
            area.radius, configuration.GetMaxStatValueForObjectType(type, StatisticType::AOE_RADIUS), chargeTime);
    }
    if (ProjectileKindOf(type).slows) {
        area.slowEffectTime = Data().GetStartStatisticForObjectType(type, StatisticType::SLOW_TIME);
    }
    PerformAOEDamageOnObjectsInRange(source, area);
}

void ServerDamageManager::PerformAOEDamageOnObjectsInRange(PhysicsComponent& source, const AreaDamage& area) {
    constexpr float KNOCKBACK_POWER = 0.1F;
    constexpr float KNOCKBACK_TIME = 0.01F;
    const KessVec2 center = source.GetPosition();
    const float fullRadius = Data().explosionDamageMaxDamageRadius;
    const float edgeDamage = area.baseDamage * Data().explosionDamageRatioAtEdge;
    ObjectNetworkHandler* sourceHandler = source.objectNetworkHandler;
    std::vector<std::uint16_t> hitIDs;
    for (ObjectNetworkHandler* victim : zandrelManager.FindAllObjectNetworkHandlersInRange(
             source, area.ownerID, area.teamID, area.radius, area.opponentsOnly, false)) {
        // An earlier victim may have taken this one along.
        KessBody* body = victim->physicsComponent ? victim->physicsComponent->body : nullptr;
        if (!body) continue;
        const float squared = KessVec2::SqrDistance(body->Position(), center);
        // Within fullRadius the quotient is zero or negative and is clamped to 0, which leaves the
        // full base damage.
        const float share = KessMath::Clamp01((squared - fullRadius * fullRadius) / (area.radius * area.radius));
        // The share blends the two damages: with a base of 100, an edgeDamage of 40 and a share of
        // 0.5, the change is -70. A source without a handler counts as level 1, so no level
        // modifier applies.
        const Hit hit{.attacker = source.body,
                      .ownerID = area.ownerID,
                      .changeInHealth = -(area.baseDamage + (edgeDamage - area.baseDamage) * share),
                      .opponentsOnly = area.opponentsOnly,
                      .metaLevel = sourceHandler ? sourceHandler->GetMetaLevel() : 1,
                      .sourceAbility = area.knockbackAbility};
        if (!DoDamageIfNecessary(*body, hit)) continue;
        ServerAbilityEffectManager& effects = *zandrelManager.abilityEffectManager;
        if (area.slowEffectTime > 0) effects.SlowPlayerOrAI(*victim, area.slowEffectTime);
        if (sourceHandler) {
            effects.PushMovingObject(*sourceHandler, *victim, area.knockbackAbility, KNOCKBACK_POWER, KNOCKBACK_TIME);
        }
        // Only victims whose hit landed are gathered; the status effect goes out in one call for
        // all of them after the loop.
        hitIDs.push_back(victim->gameObject->serverObjectID);
    }
    if (sourceHandler) TryApplyingStatusEffectToTargets(*sourceHandler, hitIDs);
}

void ServerDamageManager::TryApplyingStatusEffectToTargets(const ObjectNetworkHandler& handler,
                                                           const std::vector<std::uint16_t>& targets) {
    const GameData::Statistics* start = Data().FindStartStatistics(handler.gameObject->objectType);
    // EFFECT_APPLIED decides whether there is an effect at all; the other statistics may be
    // missing and then count as 0.
    const float* kind = start ? start->Find(StatisticType::EFFECT_APPLIED) : nullptr;
    if (!kind) return;
    const auto valueOf = [&](StatisticType statistic) {
        const float* value = start->Find(statistic);
        return value ? *value : 0;
    };
    StatusEffectInformation effect;
    effect.effectType = static_cast<StatusEffectType>(static_cast<int>(*kind));
    effect.amountPerTick = valueOf(StatisticType::EFFECT_AMOUNT);
    // Two ticks for each unit of EFFECT_TIME, rounded down: 1.7 gives 3, and 0.4 gives 0.
    effect.ticksLeft = static_cast<std::uint16_t>(std::floor(valueOf(StatisticType::EFFECT_TIME) * 2));
    zandrelManager.abilityEffectManager->ApplyStatusEffectToTargets(effect, targets);
}

}  // namespace zandrel
