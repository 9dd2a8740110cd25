// Which bodies count as walls, friends, foes, prey. All filters stand here, since the game tells its things apart by
// them, and a difference between two of them is mostly on purpose.

#include <algorithm>

#include "core/LoggerBase.h"
#include "rules/configuration/GameData.h"
#include "rules/configuration/PhysicsMaskBits.h"
#include "rules/configuration/ProjectileKinds.h"
#include "rules/match/SharedGameManager.h"
#include "rules/physics/IKessamarPhysicsComponent.h"
#include "rules/physics/KessBody.h"
#include "rules/physics/KessamarManager.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

// One shared bit is enough, so passing several categories joined with | asks for any of them and
// not for all of them.
bool Has(const KessBody& body, std::uint16_t categories) {
    return (body.QueryFilterBits() & categories) != 0;
}

// A body without userData gives UNINITIALIZED, so a filter that only compares with one real type
// needs no null check of its own and simply refuses such a body.
ObjectType TypeOf(const KessBody& body) {
    return body.userData ? body.userData->GetObjectType() : ObjectType::UNINITIALIZED;
}

// DefaultObjectMoveFilter and DiggerObstacleFilterDual refuse these tiles while DiggingMoveFilter
// passes them, so a type added here changes all three.
bool IsNoBuildTile(ObjectType type) {
    return type == ObjectType::NO_BUILD_BLUE || type == ObjectType::NO_BUILD_RED;
}

/// What everybody may strike, whoever it belongs to.
bool IsFairGame(ObjectType type) {
    // Callers ask this before they compare teams, so a wall of one's own team is accepted too.
    return type == ObjectType::WALL || type == ObjectType::EXPLODING_BARREL || type == ObjectType::DECORATION_BREAKABLE;
}

/// Whatever is no player counts as alive.
bool IsNotAlive(const IKessamarPhysicsComponent& component) {
    // The living states are listed and the default is not alive, so CHOOSING_SPAWN, DEMO_MODE and
    // any state added later count as dead until they are named here.
    switch (component.GetPlayerState()) {
        case PlayerState::UNINITIALIZED:
        case PlayerState::ALIVE:
        case PlayerState::SPAWNING:
        case PlayerState::RESPAWNING:
            return false;
        default:
            return true;
    }
}

// Two bodies that both carry NO_TEAM_ID are not teammates. For the same reason a body without a
// team is no teammate of itself, which is why many filters compare the two addresses as well.
bool AreTeammates(const IKessamarPhysicsComponent& a, const IKessamarPhysicsComponent& b) {
    return a.GetTeamID() == b.GetTeamID() && a.GetTeamID() != SharedGameManager::NO_TEAM_ID;
}

/// The id of the player that something belongs to, 0 for none.
int OwnerIDOf(const IKessamarPhysicsComponent& component) {
    // Negative ids become 0, so -1 and 0 compare as the same "nobody". Two things without an owner
    // therefore have equal owners.
    return std::max(component.GetOwnerID(), 0);
}

/// The tests that all searches for an opponent end with.
bool IsOpponent(const KessBody& asking, const KessBody& body) {
    // Both components are dereferenced without a check. The callers test the candidate's userData
    // first, and the asking body must bring its own.
    const IKessamarPhysicsComponent& querier = *asking.userData;
    const IKessamarPhysicsComponent& candidate = *body.userData;
    const int querierOwner = OwnerIDOf(querier);
    // With an asking body owned by player 7, this refuses player 7 itself (server id 7) and
    // whatever else player 7 owns. If neither side has an owner, 0 equals 0 and the candidate is
    // refused as well, even when the teams differ.
    return !AreTeammates(querier, candidate) && candidate.GetServerID() != querierOwner &&
           querierOwner != OwnerIDOf(candidate) && Has(body, PhysicsMaskBits::AI_OPPONENT) && &body != &asking &&
           !IsNotAlive(candidate);
}

}  // namespace

// --- One body ----------------------------------------------------------------------------------------------------

bool KessamarManager::ResourceChestAndDroppedItemFilter(const KessBody& body) const {
    // Any one of the three categories suffices.
    return body.userData &&
           Has(body, PhysicsMaskBits::RESOURCE | PhysicsMaskBits::DROPPED_ITEM | PhysicsMaskBits::CHEST);
}

bool KessamarManager::ClientDroppedItemFilter(const KessBody& body) const {
    // The type decides here, not the DROPPED_ITEM category that the filter above looks at.
    return body.userData && sharedGameManager.gameData->IsDroppedItem(TypeOf(body));
}

bool KessamarManager::DefaultObjectMoveFilter(const KessBody& body) const {
    // A body without userData is of type UNINITIALIZED and hence passes.
    return !IsNoBuildTile(TypeOf(body));
}

bool KessamarManager::DiggingMoveFilter(const KessBody& body) const {
    // Walls and other ordinary objects are refused; what passes is water, no-build tiles and
    // bodies without userData.
    return !body.userData || TypeOf(body) == ObjectType::WATER || IsNoBuildTile(TypeOf(body));
}

bool KessamarManager::ChestOnlyFilter(const KessBody& body) const {
    return body.userData && Has(body, PhysicsMaskBits::CHEST);
}

bool KessamarManager::MainTowerBodyFilter(const KessBody& body) const {
    return TypeOf(body) == ObjectType::MAIN_TOWER;
}

bool KessamarManager::ResourceAndRepairableOnlyFilter(const KessBody& body) const {
    if (!body.userData) return false;
    const bool isResource = TypeOf(body) == ObjectType::TREE || TypeOf(body) == ObjectType::ROCK;
    // Trees and rocks depend on whether resources can be collected at present; the REPAIRABLE
    // category passes at any time.
    return (isResource && sharedGameManager.gameData->CanCollectResources()) || Has(body, PhysicsMaskBits::REPAIRABLE);
}

bool KessamarManager::BulletOnlyFilter(const KessBody& body) const {
    // Despite the name, these categories are the ones left out: a body with one of them is
    // refused, bullets included.
    constexpr std::uint16_t PASSED =
        PhysicsMaskBits::BULLET | PhysicsMaskBits::TERRAIN | PhysicsMaskBits::BULLET_PASS_THROUGH;
    // The null test must come first, as the right side dereferences userData.
    return !body.userData || (!Has(body, PASSED) && !IsNotAlive(*body.userData));
}

bool KessamarManager::DashCollisionFilter(const KessBody& body) const {
    // Water passes before its categories are looked at, so it needs no BULLET_OBSTACLE bit to
    // count.
    if (!body.userData || TypeOf(body) == ObjectType::WATER) return true;
    // A door blocker is refused even if it is a bullet obstacle, and so is an object whose type
    // has a passthrough body.
    return TypeOf(body) != ObjectType::DOOR_BLOCKER && Has(body, PhysicsMaskBits::BULLET_OBSTACLE) &&
           !sharedGameManager.ShouldSquareObjectHavePassthroughBody(TypeOf(body));
}

bool KessamarManager::ShotObstacleFilter(const KessBody& body) const {
    // BULLET_PASS_THROUGH wins over BULLET_OBSTACLE: a body with both bits is refused.
    return !body.userData ||
           (Has(body, PhysicsMaskBits::BULLET_OBSTACLE) && !Has(body, PhysicsMaskBits::BULLET_PASS_THROUGH));
}

bool KessamarManager::DamageableBodyFilter(const KessBody& body) const {
    // Whether something can be damaged is asked of the game data by type, not read from the
    // DAMAGEABLE category.
    return body.userData && !Has(body, PhysicsMaskBits::TERRAIN) &&
           sharedGameManager.gameData->IsDamageableObjectType(TypeOf(body)) && !IsNotAlive(*body.userData);
}

bool KessamarManager::DecorationBreakableOnlyFilter(const KessBody& body) const {
    return TypeOf(body) == ObjectType::DECORATION_BREAKABLE && !Has(body, PhysicsMaskBits::BULLET_PASS_THROUGH);
}

bool KessamarManager::WallOnlyFilter(const KessBody& body) const {
    return TypeOf(body) == ObjectType::WALL;
}

bool KessamarManager::PlayerBodyFilter(const KessBody& body) const {
    // Players who are spawning or respawning pass too, since IsNotAlive counts them among the
    // living.
    return body.userData && Has(body, PhysicsMaskBits::PLAYER) && !IsNotAlive(*body.userData);
}

bool KessamarManager::PlayerAliveDemoOrFollowFilter(const KessBody& body) const {
    if (!body.userData || !Has(body, PhysicsMaskBits::PLAYER)) return false;
    // Not a wider PlayerBodyFilter but a different set: SPAWNING and RESPAWNING pass there and
    // fail here, while following, demo, waiting and spectating players pass here and fail there.
    // ALIVE passes in both.
    switch (body.userData->GetPlayerState()) {
        case PlayerState::ALIVE:
        case PlayerState::FOLLOW_PLAYER:
        case PlayerState::DEMO_MODE:
        case PlayerState::WAITING_RESPAWN:
        case PlayerState::SPECTATING:
            return true;
        default:
            return false;
    }
}

// --- A body as another one sees it ---------------------------------------------------------------------------------

bool KessamarManager::SensorBodyFilterDual(const KessBody* asking, const KessBody& body) const {
    // The radius is that of the body found, not of the one asking, so each sensor decides how near
    // is near enough.
    const float radius = body.userData ? body.userData->GetSensorRadius() : 0;
    // Squares are compared to spare the root. With radius 3 a squared distance of 8 passes and 9
    // does not; with radius 0 nothing passes, not even a body at the same spot.
    return KessVec2::SqrDistance(asking->Position(), body.Position()) < radius * radius;
}

bool KessamarManager::ProjectilesFilterDual(const KessBody* asking, const KessBody& body) const {
    // Two bullets without an owner both count as owned by 0 and do not pass for each other.
    return asking != &body && body.userData && Has(body, PhysicsMaskBits::BULLET) &&
           !AreTeammates(*asking->userData, *body.userData) &&
           OwnerIDOf(*asking->userData) != OwnerIDOf(*body.userData);
}

bool KessamarManager::PlayerMeleeAttackFilterDual(const KessBody* asking, const KessBody& body) const {
    if (asking == &body || !body.userData || Has(body, PhysicsMaskBits::TERRAIN)) return false;
    // This stands before the team and life tests, so players can strike their own walls.
    if (IsFairGame(TypeOf(body))) return true;
    // Beyond the team, only the asking body's owner itself is spared; unlike in IsOpponent, the
    // owners of the two bodies are not compared.
    return !AreTeammates(*asking->userData, *body.userData) &&
           body.userData->GetServerID() != asking->userData->GetOwnerServerID() &&
           sharedGameManager.gameData->IsMeleeDamageableObjectType(TypeOf(body)) && !IsNotAlive(*body.userData);
}

bool KessamarManager::DiggerObstacleFilterDual(const KessBody* asking, const KessBody& body) const {
    if (!body.userData) return true;
    // No-build tiles are let go before the TERRAIN test below, which would otherwise make an
    // obstacle of one that carries that bit.
    if (asking == &body || IsNoBuildTile(TypeOf(body))) return false;
    return Has(body, PhysicsMaskBits::TERRAIN) ||
           (Has(body, PhysicsMaskBits::BULLET_OBSTACLE) &&
            !sharedGameManager.ShouldSquareObjectHavePassthroughBody(TypeOf(body)));
}

namespace {

// The owner is read from userData without a check, so callers must have made sure that it is
// there. Owner id 0 stands for nobody.
bool MakesCreaturesForNobody(const GameData& data, const KessBody& body) {
    const bool makesCreatures = data.IsGeneratorType(TypeOf(body)) || TypeOf(body) == ObjectType::DEFENSE_SPAWNER;
    return makesCreatures && body.userData->GetOwnerServerID() == 0;
}

bool MayBeTarget(const GameData& data, const KessBody& body) {
    // The order matters: the null test guards the last call, which reads the owner.
    return body.userData && !Has(body, PhysicsMaskBits::TERRAIN) && !MakesCreaturesForNobody(data, body);
}

}  // namespace

bool KessamarManager::OpponentBodyFilterDual(const KessBody* asking, const KessBody& body) const {
    return MayBeTarget(*sharedGameManager.gameData, body) && IsOpponent(*asking, body);
}

bool KessamarManager::OpponentBodyOrChestFilterDual(const KessBody* asking, const KessBody& body) const {
    // A chest skips IsOpponent altogether, so neither its team nor its owner nor a missing
    // AI_OPPONENT bit keeps it out.
    return MayBeTarget(*sharedGameManager.gameData, body) &&
           (Has(body, PhysicsMaskBits::CHEST) || IsOpponent(*asking, body));
}

bool KessamarManager::OpponentSquishyBodyNonChasedFilterDual(const KessBody* asking, const KessBody& body) const {
    // Being damageable but not repairable is what counts as squishy. A body that another one
    // already chases is left out, while one chased by the asking body itself stays eligible, so a
    // chase can go on from query to query.
    return body.userData && !Has(body, PhysicsMaskBits::TERRAIN) && !body.userData->IsChasedByAnotherThan(asking) &&
           Has(body, PhysicsMaskBits::DAMAGEABLE) && !Has(body, PhysicsMaskBits::REPAIRABLE) &&
           IsOpponent(*asking, body);
}

bool KessamarManager::FriendlySquishiesFilterDual(const KessBody* asking, const KessBody& body) const {
    if (asking == &body || !body.userData || !Has(body, PhysicsMaskBits::DAMAGEABLE) ||
        Has(body, PhysicsMaskBits::TERRAIN) || IsNotAlive(*body.userData)) {
        return false;
    }
    const int querierOwner = OwnerIDOf(*asking->userData);
    // Friends are teammates, the asking body's owner, and whatever has the same owner. Two
    // ownerless bodies share owner 0 and count as friends, which matches IsOpponent refusing them.
    return AreTeammates(*asking->userData, *body.userData) || body.userData->GetServerID() == querierOwner ||
           OwnerIDOf(*body.userData) == querierOwner;
}

bool KessamarManager::NonFriendlyFilterDual(const KessBody* asking, const KessBody& body) const {
    if (!body.userData || Has(body, PhysicsMaskBits::TERRAIN) ||
        !sharedGameManager.gameData->IsDamageableObjectType(TypeOf(body))) {
        return false;
    }
    // Fair game is accepted before life, asker and team are looked at, but after the damageable
    // test above, which it must pass as well.
    if (IsFairGame(TypeOf(body))) return true;
    if (IsNotAlive(*body.userData)) return false;
    // Without an asking body there is no side to compare, so each living damageable body counts as
    // hostile.
    if (!asking) return true;
    const int querierOwner = asking->userData->GetOwnerServerID();
    return asking != &body && !AreTeammates(*asking->userData, *body.userData) &&
           body.userData->GetServerID() != querierOwner && body.userData->GetOwnerServerID() != querierOwner;
}

bool KessamarManager::AITargetFilterDual(const KessBody* asking, const KessBody& body) const {
    // The owner is compared with the asking body itself, not with its owner: what the asking body
    // made is no target for it.
    if (asking == &body || !body.userData || AreTeammates(*asking->userData, *body.userData) ||
        body.userData->GetOwnerServerID() == asking->userData->GetServerID()) {
        return false;
    }
    // Things that explode later, and the three types below, are targets without any AI_OPPONENT
    // bit, as long as they passed the team and owner tests.
    if (ProjectileKindOf(TypeOf(body)).explodesLater) return true;
    switch (TypeOf(body)) {
        case ObjectType::HIDDEN_MINE:
        case ObjectType::EXPLODING_BARREL:
        case ObjectType::POISON_CLOUD:
            return true;
        default:
            break;
    }
    if (MakesCreaturesForNobody(*sharedGameManager.gameData, body)) return false;
    // A player must be exactly ALIVE, so one who is spawning is spared here although IsNotAlive
    // would let it through. Other bodies need only the category.
    return Has(body, PhysicsMaskBits::PLAYER) ? body.userData->GetPlayerState() == PlayerState::ALIVE
                                              : Has(body, PhysicsMaskBits::AI_OPPONENT);
}

bool KessamarManager::ClientOpponentBodyFilterDual(const KessBody* asking, const KessBody& body) const {
    // The called filter refuses a body without userData, and && then keeps the dereference on the
    // right from running.
    return ClientAliveOrRespawningOpponentBodyFilterDual(asking, body) && !IsNotAlive(*body.userData);
}

bool KessamarManager::ClientAliveOrRespawningOpponentBodyFilterDual(const KessBody* asking,
                                                                    const KessBody& body) const {
    // No player state is tested in this filter, so every state passes; the life test is what
    // ClientOpponentBodyFilterDual adds.
    if (!body.userData || Has(body, PhysicsMaskBits::TERRAIN) || asking == &body) return false;
    const int querierOwner = asking->userData->GetOwnerServerID();
    return !AreTeammates(*asking->userData, *body.userData) && querierOwner != body.userData->GetServerID() &&
           querierOwner != body.userData->GetOwnerServerID() && Has(body, PhysicsMaskBits::AI_OPPONENT);
}

// The common start of the two target selections below. No value means undecided, and then both the
// asking body and the candidate's userData are known to exist; the asking body's userData is still
// for the caller to check.
std::optional<bool> KessamarManager::SelectWithoutTeams(const KessBody* asking, const KessBody& body) const {
    if (!asking) {
        sharedGameManager.Log().Error("KessamarManager OwnerAndTeamTargetSelectionFilterDual null ownerbody");
        return true;
    }
    if (!body.userData || asking == &body ||
        Has(body, PhysicsMaskBits::BULLET_PASS_THROUGH | PhysicsMaskBits::BULLET)) {
        return false;
    }
    // Breakable decorations are not in this list, unlike in IsFairGame, and go on to the caller's
    // tests.
    if (TypeOf(body) == ObjectType::EXPLODING_BARREL || TypeOf(body) == ObjectType::WALL) return true;
    return std::nullopt;
}

bool KessamarManager::OwnerAndTeamTargetSelectionFilterDual(const KessBody* asking, const KessBody& body) const {
    // The condition asks whether there is an answer, not whether it is true, so a settled false is
    // returned here as well.
    if (const std::optional<bool> answer = SelectWithoutTeams(asking, body)) return *answer;
    if (!asking->userData || asking->userData->GetOwnerID() < 0) {
        // A missing or negative owner is only logged: the team, owner and life tests are skipped
        // and the categories below decide alone.
        sharedGameManager.Log().Error(
            "KessamarManager OwnerBodyFilter testing and object of type: {0} which has a null objectNetworkHandler",
            NameOf(TypeOf(*asking)));
    } else if (AreTeammates(*asking->userData, *body.userData) ||
               OwnerIDOf(*asking->userData) == OwnerIDOf(*body.userData) || IsNotAlive(*body.userData)) {
        return false;
    }
    return Has(body, PhysicsMaskBits::AI_OPPONENT | PhysicsMaskBits::MELEE_DAMAGEABLE);
}

bool KessamarManager::ClientOwnerAndTeamTargetSelectionFilterDual(const KessBody* asking, const KessBody& body) const {
    if (const std::optional<bool> answer = SelectWithoutTeams(asking, body)) return *answer;
    if (!asking->userData) {
        sharedGameManager.Log().Error(
            "KessamarManager OwnerBodyFilter testing and object of type: {0} which has a null objectNetworkHandler",
            NameOf(TypeOf(body)));
    } else if (AreTeammates(*asking->userData, *body.userData) ||
               asking->userData->GetOwnerServerID() == body.userData->GetOwnerServerID()) {
        return false;
    }
    // Differs from the filter above in that dead bodies are not refused and chests count instead
    // of whatever is MELEE_DAMAGEABLE.
    return Has(body, PhysicsMaskBits::AI_OPPONENT | PhysicsMaskBits::CHEST);
}

// A shooter without a team is no teammate of itself, yet its own shots must leave it.
bool KessamarManager::OwnerAndTeamBodyFilterDual(const KessBody* asking, const KessBody& body) const {
    if (!asking) {
        sharedGameManager.Log().Error("KessamarManager OwnerBodyFilter null ownerbody");
        return true;
    }
    if (!body.userData) return true;
    if (asking == &body || Has(body, PhysicsMaskBits::BULLET_PASS_THROUGH)) return false;
    // An obstacle is accepted before teams are compared, so a wall of the shooter's own team stops
    // its shots too. The pass-through test above has to come first, or a body with both bits would
    // stop them.
    if (Has(body, PhysicsMaskBits::BULLET_OBSTACLE)) return true;
    // What is left are bodies that are no obstacle: they must be neither bullet nor mark, and must
    // be alive and not on the shooter's team.
    return !Has(body, PhysicsMaskBits::BULLET) && TypeOf(body) != ObjectType::MARK &&
           !AreTeammates(*asking->userData, *body.userData) && !IsNotAlive(*body.userData);
}

}  // namespace zandrel
