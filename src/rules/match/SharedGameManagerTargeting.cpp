// Whom creatures, turrets, bots and abilities aim at.

#include <algorithm>
#include <cmath>

#include "core/LoggerBase.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/map/GridManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/math/SharedMathExtensions.h"
#include "rules/physics/IKessamarPhysicsComponent.h"
#include "rules/physics/KessWorld.h"
#include "rules/physics/KessamarManager.h"

namespace zandrel {

namespace {

/// Squared; nothing farther away is ever chosen.
constexpr float FARTHEST_OPPONENT = 1000;

}  // namespace

// Queries a box for candidates, then keeps the nearest one that passes every test; null means none
// did. The filter is a member function of KessamarManager, called with the attacker's body and the
// candidate's.
KessBody* SharedGameManager::FindNearestOpponentToPositionInRange(const IKessamarPhysicsComponent& attacker,
                                                                  float range, DualBodyFilter filter,
                                                                  std::optional<KessVec2> center,
                                                                  DecoyPriority decoyPriority) {
    // With a center given, distances, the query box and sight through grass are all measured from
    // there. The attacker's own body still decides who counts as an opponent.
    const KessVec2 from = center.value_or(attacker.GetPosition());
    const KessBody* own = attacker.GetKessBody();
    // A body is hidden only if it stands in grass, has an ability handler, was not visible
    // recently and is beyond the grass visibility distance. A WRAITH ignores grass. userData is
    // read without a check, so call this only after the loop's null test.
    const auto isHiddenByGrass = [&](const KessBody& body, float squared) {
        if (attacker.GetObjectType() == ObjectType::WRAITH) return false;
        const Vector2i cell = gridManager->currentGrid.GetArrayPositionFromWorldPosition(body.Position());
        if (!IsGrassAreaAtArrayPosition(cell.x, cell.y)) return false;
        const SharedAbilityHandler* statistics = body.userData->GetSharedAbilityHandler();
        return statistics && statistics->GetStatisticValue(StatisticType::VISIBLE_RECENTLY_TIMER) <= 0 &&
               std::sqrt(squared) > gameData->grassVisibilityDistance;
    };

    // Once a favoured decoy is the best, only a nearer decoy can take its place.
    KessBody* best = nullptr;
    // A range of 20 gives 400, while 40 gives 1600 and is cut to 1000, about 31.6 units. The
    // comparison below is strict, so a body exactly at the limit is not chosen.
    float bestSquared = std::min(range * range, FARTHEST_OPPONENT);
    bool bestIsDecoy = false;
    // The shared box is overwritten before each query here, and FindSmartAITargetsInViewOfPosition
    // reuses it. It also bounds the search: a larger range does not reach bodies outside these
    // extents.
    sharedKessAABB.SetCenterExtents(from, gameData->aiAABBViewExtents);
    const auto isOpponent = [&](const KessBody& body) { return (*kessamarManager.*filter)(own, body); };
    for (KessBody* body : kessamarManager->world->QueryAABB(sharedKessAABB, isOpponent)) {
        const IKessamarPhysicsComponent* candidate = body->userData;
        if (!candidate || candidate == &attacker) continue;
        // An owner ID below 1 means the generator belongs to nobody, so it is no target.
        if (gameData->IsGeneratorType(candidate->GetObjectType()) && candidate->GetOwnerServerID() < 1) continue;
        const float squared = KessVec2::SqrDistance(from, body->Position());
        // Under NEUTRAL this stays false even for a real decoy, which then competes by distance
        // like other bodies.
        const bool isDecoy = decoyPriority != DecoyPriority::NEUTRAL && gameData->IsDecoy(candidate->GetObjectType());
        if (isDecoy && decoyPriority == DecoyPriority::AVOID) continue;
        if (bestIsDecoy && !isDecoy) continue;
        // The distance test comes first so that the grid and statistics are consulted only for a
        // body that would become the new best.
        if (squared >= bestSquared || isHiddenByGrass(*body, squared)) continue;
        best = body;
        bestSquared = squared;
        bestIsDecoy = isDecoy;
    }
    return best;
}

// isPlayerMelee takes precedence, and opponentsOnly is then ignored. With both false the filter
// sees only the candidate, so owner has no influence on the result.
std::vector<KessBody*> SharedGameManager::FindAllKessBodiesInRangeOfPosition(KessVec2 position, float range,
                                                                             const KessBody* owner, bool opponentsOnly,
                                                                             bool isPlayerMelee) {
    const auto isWanted = [&](const KessBody& body) {
        if (isPlayerMelee) return kessamarManager->PlayerMeleeAttackFilterDual(owner, body);
        return opponentsOnly ? kessamarManager->NonFriendlyFilterDual(owner, body)
                             : kessamarManager->DamageableBodyFilter(body);
    };
    return kessamarManager->world->QueryCircle(position, range, isWanted).Copy();
}

// The search area is a box, so targets in its corners can be farther away than those at its sides.
// The result is not sorted by distance.
std::vector<KessBody*> SharedGameManager::FindSmartAITargetsInViewOfPosition(KessVec2 position, const KessBody* owner) {
    sharedKessAABB.SetCenterExtents(position, gameData->aiAABBViewExtents);
    const auto isTarget = [&](const KessBody& body) { return kessamarManager->AITargetFilterDual(owner, body); };
    return kessamarManager->world->QueryAABB(sharedKessAABB, isTarget).Copy();
}

// Seen from the attacker, the angle between the target's centre and its edge.
float SharedGameManager::GetOpponentHitRadius(const KessBody& opponent, KessVec2 directionToOpponent) {
    const float squared = directionToOpponent.sqrMagnitude();
    // Written as a negation so that NaN is turned away along with zero, which would otherwise be a
    // divisor below.
    if (!(squared > 0)) return 0;
    for (const KessShape* shape : opponent.GetShapes()) {
        // Only the first shape with a positive width is used, and half the width of its bounding
        // box stands in for its radius.
        const float halfWidth = shape->worldSpaceAABB.Width() * 0.5F;
        if (halfWidth <= 0) continue;
        // Law of cosines for a triangle with two sides as long as the distance and a third as long
        // as the half width. At distance 10 and half width 2 the cosine is (200 - 4) / 200 = 0.98.
        return SharedMathExtensions::ACos((2 * squared - halfWidth * halfWidth) / (2 * squared));
    }
    return 0;
}

// Two passes run over one list sorted by distance: first the creatures and players, then whatever
// fills the remaining places. Friend or foe is judged from the owner body, not from the two
// unnamed IDs.
std::vector<KessBody*> SharedGameManager::GetChainLightningTargets(KessVec2 center, const KessBody* owner,
                                                                   std::uint16_t /*ownerID*/, std::uint16_t /*teamID*/,
                                                                   int maxTargets, float maxDistanceToClosestTarget,
                                                                   float maxDistanceToAnyTarget) {
    const auto distanceTo = [&](const KessBody& body) { return KessVec2::SqrDistance(center, body.Position()); };
    std::vector<KessBody*> candidates =
        FindAllKessBodiesInRangeOfPosition(center, maxDistanceToAnyTarget, owner, true, false);
    // The order matters later: both passes take the nearest first, and candidates.front() is
    // relied on to be the closest. Equal distances keep the order of the query.
    std::stable_sort(candidates.begin(), candidates.end(),
                     [&](const KessBody* a, const KessBody* b) { return distanceTo(*a) < distanceTo(*b); });

    // Creatures and players first, whatever else is nearer.
    std::vector<KessBody*> targets;
    const auto isFull = [&] { return static_cast<int>(targets.size()) >= maxTargets; };
    for (KessBody* body : candidates) {
        // A list filled by this pass is returned before the check on the closest target is
        // reached.
        if (isFull()) return targets;
        if (gameData->IsAIOpponentType(body->userData->GetObjectType())) targets.push_back(body);
    }
    if (isFull() || candidates.empty()) return targets;
    // If even the nearest candidate is too far, the whole chain is dropped, including those
    // already picked. With a limit of 5 and the nearest at 6, 36 exceeds 25 and the result is
    // empty. The emptiness test above protects front().
    if (distanceTo(*candidates.front()) > maxDistanceToClosestTarget * maxDistanceToClosestTarget) return {};
    for (KessBody* body : candidates) {
        if (isFull()) break;
        // The second pass goes through the same candidates again, so those already picked have to
        // be skipped.
        if (std::find(targets.begin(), targets.end(), body) == targets.end()) targets.push_back(body);
    }
    return targets;
}

}  // namespace zandrel
