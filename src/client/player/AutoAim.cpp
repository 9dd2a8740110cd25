/*
 * Chooses what a shot or a helping action is meant for when the player does not aim, and marks
 * that target. Find gathers opponents and chests, each split into the nearest with a clear way and
 * the nearest behind a wall that is not strong, and goes through them by rank. Consider does this
 * sorting for both kinds. SetAutoAimTarget keeps the mark on one target at a time, and
 * GetTargetPosition reads the position from that mark.
 */
#include "client/player/AutoAim.h"

#include "client/app/GameManager.h"
#include "client/arena/ClientCameraManager.h"
#include "client/objects/ClientObjectNetworkHandler.h"
#include "client/objects/ClientPhysicsComponent.h"
#include "client/objects/GraphicsHandler.h"
#include "client/objects/KessExtensions.h"
#include "client/player/PlayerHandler.h"
#include "engine/draw/Camera.h"
#include "engine/scene/SceneObject.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/physics/KessBody.h"
#include "rules/physics/KessWorld.h"
#include "rules/physics/KessamarManager.h"

namespace zandrel {

namespace {

constexpr float SIGHT = 10;
constexpr float NEAR = 7;
constexpr float BEYOND_RANGE = 1;

bool IsBroken(const ClientPhysicsComponent& target) {
    // Without a handler there is no health to ask for, and the target counts as whole.
    const ClientObjectNetworkHandler* handler = target.clientObjectNetworkHandler;
    return handler && handler->GetStatistic(StatisticType::HEALTH) == 0;
}

/// Who hides must not be betrayed by a shot that finds its way alone.
bool IsSeen(const ClientPhysicsComponent& target) {
    return !target.graphicsHandler || target.graphicsHandler->IsCurrentlyVisibleForLocalPlayer();
}

bool IsWall(ObjectType type) {
    return type == ObjectType::WALL || type == ObjectType::STRONG_WALL;
}

}  // namespace

AutoAim::Choice AutoAim::Find() const {
    const SharedGameManager& rules = *gameManager.sharedGameManager;
    // When walls are ignored, every candidate counts as clear and the covered ones stay empty.
    const bool ignoresWalls = rules.gameData->DoesAbilityRequirePreciseAim(player.GetBasicAttack());
    const Candidates opponents = FindOpponents(ignoresWalls);
    if (opponents.clear.distance < NEAR) return {.attacked = opponents.clear.target};

    const Candidates chests = FindChests(ignoresWalls);
    // With a range of 6 the reach is 7: a chest at 6.5 is attacked, one at 7 is not.
    const float reach = player.GetRangeOfCurrentAbility() + BEYOND_RANGE;
    if (chests.clear.distance < reach) return {.attacked = chests.clear.target};
    if (opponents.covered.distance < NEAR) return {.attacked = opponents.covered.target};
    if (chests.covered.distance < reach) return {.attacked = chests.covered.target};

    IKessamarPhysicsComponent* useful = rules.kessamarManager->GetPhysicsComponentofRepairableOrResourceNearPoint(
        ToKess(player.Position()), PlayerHandler::maxCollectionDistance);
    // Opponents who are left here are at least NEAR away, for instance at 8. They are returned
    // along with what can be used, and a clear one comes before a covered one.
    return {.used = static_cast<ClientPhysicsComponent*>(useful),
            .attacked = opponents.clear.target ? opponents.clear.target : opponents.covered.target};
}

AutoAim::Candidates AutoAim::FindOpponents(bool ignoresWalls) const {
    Candidates found;
    const KessBody* own = player.PhysicsComponent()->body;
    for (const KessBody* body :
         gameManager.sharedGameManager->FindAllKessBodiesInRangeOfPosition(own->Position(), SIGHT, own, true, false)) {
        auto* candidate = static_cast<ClientPhysicsComponent*>(body->userData);
        // Bodies may carry no component. Only opponents are checked for hiding; chests are not.
        if (candidate && candidate->IsAIOpponentType() && IsSeen(*candidate)) Consider(*candidate, ignoresWalls, found);
    }
    return found;
}

AutoAim::Candidates AutoAim::FindChests(bool ignoresWalls) const {
    Candidates found;
    for (IKessamarPhysicsComponent* chest :
         gameManager.sharedGameManager->kessamarManager->GetPhysicsComponentsOfChestsNearPoint(
             ToKess(player.Position()), SIGHT)) {
        Consider(*static_cast<ClientPhysicsComponent*>(chest), ignoresWalls, found);
    }
    return found;
}

void AutoAim::Consider(ClientPhysicsComponent& candidate, bool ignoresWalls, Candidates& candidates) const {
    const Vector2 position = ToEngine(candidate.GetPosition());
    const float distance = Distance(position, player.Position());
    // The cheap checks spare a cast through the world. Skipping whatever is no nearer than the
    // best clear one loses nothing, even if it is covered: with a clear opponent at 8, a covered
    // one at 9 fails the test for NEAR and comes second in the last choice.
    if (distance >= candidates.clear.distance || IsBroken(candidate) || !IsOnScreen(position)) return;
    const Cover cover = ignoresWalls ? Cover::NONE : CheckForWallsOnTheWay(candidate);
    // A strong wall rules a candidate out, while an ordinary one only lowers its rank.
    if (cover == Cover::STRONG_WALL) return;
    Nearest& best = cover == Cover::NONE ? candidates.clear : candidates.covered;
    if (distance < best.distance) best = {&candidate, distance};
}

bool AutoAim::IsOnScreen(Vector2 position) const {
    const Camera* camera = gameManager.cameraManager->mainCamera;
    // Without a camera nothing is ruled out.
    return !camera || camera->WorldArea().Contains(position);
}

AutoAim::Cover AutoAim::CheckForWallsOnTheWay(const ClientPhysicsComponent& target) const {
    constexpr float SHOT_RADIUS = 0.1F;
    KessamarManager& physics = *gameManager.sharedGameManager->kessamarManager;
    const KessBody* own = player.PhysicsComponent()->body;
    const KessRayCast way(own->Position(), target.GetPosition());
    KessRayResult hit;
    const auto stopsShot = [&](const KessBody& body) { return physics.OwnerAndTeamBodyFilterDual(own, body); };
    // A thin circle instead of a line, so a shot that would graze a corner counts as blocked. The
    // one body reported decides: if it is the target or no wall, the way is clear.
    if (!physics.world->CircleCast(way, SHOT_RADIUS, hit, stopsShot)) return Cover::NONE;
    const IKessamarPhysicsComponent* obstacle = hit.Body()->userData;
    if (!obstacle || obstacle == &target || !IsWall(obstacle->GetObjectType())) return Cover::NONE;
    return obstacle->GetObjectType() == ObjectType::WALL ? Cover::WALL : Cover::STRONG_WALL;
}

void AutoAim::SetAutoAimTarget(ClientPhysicsComponent* target) {
    GraphicsHandler* wanted = target ? target->graphicsHandler : nullptr;
    // A target without graphics, or rules without such shots, leave the earlier mark in place. No
    // target at all removes it in any case.
    if (target && (!wanted || !gameManager.sharedGameManager->AutoAimShotsOnly())) return;
    if (marked.Get() == wanted) return;
    if (marked) marked->SetTargeted(false);
    marked = wanted;
    if (wanted) wanted->SetTargeted(true);
}

std::optional<Vector2> AutoAim::GetTargetPosition() const {
    return marked ? std::optional(marked->transform.Position().Flat()) : std::nullopt;
}

Vector2 AutoAim::PlaceAhead() const {
    constexpr float FAR = 8;
    // Somebody who has not moved yet aims to the right: from (2, 3) this gives (10, 3.5).
    const Vector2 ahead = player.lastMoveVector == Vector2{} ? Vector2{1, 0} : player.lastMoveVector;
    return player.Position() + ahead * FAR + Vector2{0, 0.5F};
}

}  // namespace zandrel
