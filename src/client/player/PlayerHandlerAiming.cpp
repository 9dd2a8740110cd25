// Taps, clicks and sticks, and shots that find their target by themselves.

#include "client/app/GameManager.h"
#include "client/controls/AbilityPreviewManager.h"
#include "client/hud/OverheadPanels.h"
#include "client/objects/ClientPhysicsComponent.h"
#include "client/objects/KessExtensions.h"
#include "client/player/AutoAim.h"
#include "client/player/BuildPlacement.h"
#include "client/player/PlayerHandler.h"
#include "client/tutorial/TutorialManager.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Rectangle.h"
#include "engine/scene/Scene.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/physics/KessBody.h"
#include "rules/physics/KessWorld.h"
#include "rules/physics/KessamarManager.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {

// With execute false this only marks the target and returns false. True means that a shot was
// asked for, even if it was then refused, queued or held back.
bool PlayerHandler::AutoAimAction(bool execute, bool isPressed) {
    if (!sharedPlayerComponent->IsAliveOrSpawnOrRespawn()) return false;
    if (gameManager.tutorialManager->AimStickMode() == TutorialAimStickMode::DragOnly) return false;
    if (playerMode == PlayerMode::BUILDING && IsAlive()) {
        if (execute) EndBuildMode(false);
        return false;
    }
    const AutoAim::Choice choice = autoAim->Find();
    // UseObject acts on the world, so it stands last and runs only for a real press on something
    // usable.
    const bool isUsed = execute && isPressed && choice.used && UseObject(*choice.used);
    // The thing to use is marked if it was used or if there is nobody to attack, otherwise the
    // opponent is.
    autoAim->SetAutoAimTarget(isUsed || !choice.attacked ? choice.used : choice.attacked);
    if (!execute || isUsed) return false;
    if (choice.attacked) {
        const Vector2 target = ToEngine(choice.attacked->GetPosition());
        ShootOrUseAbilityTowardsLocation(target, true);
        // For a charge or block the call above only begins it, and this one releases it unless the
        // button is held. After a plain shot nothing is running and it does nothing.
        ReleaseShotIfChargingTowardsPosition(target);
    } else {
        ShootOrUseAbilityTowardsLocation(autoAim->PlaceAhead(), true);
    }
    return true;
}

std::optional<Vector2> PlayerHandler::GetTargetPosition() const {
    return autoAim->GetTargetPosition();
}

bool PlayerHandler::IsUseful(const IKessamarPhysicsComponent& thing) const {
    // Ownership alone decides for repairable things. They do not fall through to the test for
    // resources.
    if (thing.IsRepairableType()) return sharedPlayerComponent->IsObjectOwnedByPlayerOrTeam(thing);
    return Shared().gameData->IsResourceType(thing.GetObjectType()) && Shared().gameData->CanCollectResources();
}

// Repairs it, or collects what it holds. True when the server was asked for it, or the player told what it costs.
bool PlayerHandler::UseObject(IKessamarPhysicsComponent& thing) {
    if (!IsUseful(thing)) return false;
    if (!thing.IsRepairableType()) return CollectResourceFromObject(thing);
    // The buff is an extra: whether it succeeds is not looked at, no refusal is shown, and the
    // repair is tried in any case.
    if (Abilities().DoesHaveAbility(AbilityType::MECHANIC_BUFF, 0)) {
        UseAbilityAtPlace(AbilityType::MECHANIC_BUFF, ToEngine(thing.GetPosition()), false);
    }
    // A failed repair may still have moved nextCollectOrRepairTime. That counts as used too, so
    // that the caller does not shoot as well.
    const float before = nextCollectOrRepairTime;
    return RepairObject(thing) || nextCollectOrRepairTime > before;
}

// Of the own ones within reach. Pictures stand higher than the ground below them and may cover each other, so the front
// one is meant; none where an opponent is.
const SceneObject* PlayerHandler::FindBuildingSeenAt(Vector2 place) const {
    constexpr Vector2 FIGURE{1, 1.2F};  // as large is whoever fights
    // The radius is the diagonal of FIGURE, about 1.56, and so is wide enough for the exact test
    // with the rectangle below.
    for (const KessBody* body : Shared().FindAllKessBodiesInRangeOfPosition(
             ToKess(place), FIGURE.Length(), clientPhysicsComponent->body, true, false)) {
        const Vector2 feet = ToEngine(body->Position());
        // The body stands at the feet, so the rectangle is raised by half its height. With feet at
        // (0, 0) it covers x from -0.5 to 0.5 and y from 0 to 1.2.
        const bool isThere = Rectangle::Around(feet + Vector2{0, FIGURE.y / 2}, FIGURE).Contains(place);
        if (isThere && body->userData->IsAIOpponentType()) return nullptr;
    }
    const SceneObject* front = nullptr;
    const auto heightOf = [](const SceneObject& building) { return building.transform.Position().y; };
    for (const KessBody* body : Shared().kessamarManager->world->QueryCircle(
             ToKess(Position()), maxCollectionDistance,
             [this](const KessBody& other) { return other.userData && IsUseful(*other.userData); })) {
        // The cast is not checked and relies on bodies in the client's world carrying a
        // ClientPhysicsComponent. The filter above has already left out those without userData.
        const SceneObject& building = static_cast<const ClientPhysicsComponent*>(body->userData)->object;
        const auto* picture = building.Find<SpriteRenderer>();
        // Measured as OnTouchOrClickAtLocation does it later. Otherwise a building could be picked
        // here and then be out of reach there.
        const bool isReached = Distance(building.transform.Position().Flat(), Position()) <= maxCollectionDistance;
        if (!isReached || !picture || !picture->Bounds().Contains(place)) continue;
        // A smaller y is further in front: of two buildings at 3 and 5, the one at 3 is meant.
        if (!front || heightOf(building) < heightOf(*front)) front = &building;
    }
    return front;
}

bool PlayerHandler::OnTouchOrClickAtLocation(Vector2 worldPosition, bool isPressed) {
    if (playerMode == PlayerMode::BUILDING || !sharedPlayerComponent->IsAliveOrSpawnOrRespawn()) {
        EndBuildMode(false);
        return false;
    }
    if (Shared().UseStopToShoot()) return false;
    const SceneObject* meant = gameManager.overheadPanels->FindOffering(worldPosition);
    // Elsewhere, shots past one's own wall would be lost.
    if (!meant && Shared().ShouldObjectsBeUpgradeable()) meant = FindBuildingSeenAt(worldPosition);
    // The foot of the thing counts and not the point that was touched, because a touch high on the
    // picture lies over other ground.
    const Vector2 place = meant ? meant->transform.Position().Flat() : worldPosition;
    const bool reachesIt = Distance(place, Position()) <= maxCollectionDistance;
    // While an ability is being aimed nothing is looked up, so a touch on one's own building is a
    // shot then.
    IKessamarPhysicsComponent* thing =
        isPressed && reachesIt && !gameManager.isNextShotModeActive
            ? Shared().kessamarManager->GetPhysicsComponentofRepairableOrResourceOrChestAtPoint(ToKess(place))
            : nullptr;
    if (thing && IsUseful(*thing)) {
        // The result does not matter: a touch on something useful is no shot, even when nothing
        // could be done with it.
        UseObject(*thing);
        return false;
    }
    ShootOrUseAbilityTowardsLocation(worldPosition, false);
    return true;
}

// A charge or a block begins with the drag; its release comes with the end of it.
void PlayerHandler::OnAimStickUpdate(Vector2 direction) {
    const GameData& data = *Shared().gameData;
    const AbilityType ability = GetCurrentAbility();
    const bool isHeld = data.IsChargeAbility(ability) || data.IsBlockAbility(ability);
    const bool isRunning = Statistic(StatisticType::CHARGING) > 0 || Statistic(StatisticType::BLOCKING) > 0;
    const bool begins = playerMode == PlayerMode::NORMAL && isHeld && !isRunning;
    // Without the test for a running charge, the next movement of the stick would already try to
    // release it. The stick is tested here too, because UseAbilityTowardsDirection would cancel
    // the chosen ability while the drag is still short.
    if (begins && IsStickDrawn(direction)) UseAbilityTowardsDirection(direction);
}

void PlayerHandler::OnAimStickComplete(Vector2 direction, bool isTap) {
    if (Shared().UseStopToShoot() || !sharedPlayerComponent->IsAliveOrSpawnOrRespawn()) return;
    if (isTap || Shared().AutoAimShotsOnly()) {
        AutoAimAction(true);
    } else if (playerMode == PlayerMode::BUILDING && IsAlive()) {
        constexpr float SHORTEST_DRAG = 0.25F;
        EndBuildMode(direction.Length() <= SHORTEST_DRAG);
    } else if (scene.time.now > nextCollectOrRepairTime) {
        ClientPhysicsComponent* thing = gameManager.abilityPreviewManager->UsefulThing();
        // The drag becomes a shot when there is nothing useful or it could not be used. Until
        // nextCollectOrRepairTime has passed it does neither.
        if (!thing || !UseObject(*thing)) UseAbilityTowardsDirection(direction);
    }
}

}  // namespace zandrel
