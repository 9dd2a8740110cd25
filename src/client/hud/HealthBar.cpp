/*
 * Shows the health, level and possible action of one building at a time, and is used again for
 * others. SetTarget ties it to a building, UpdateVisuals reads the numbers anew, and OnLateFrame
 * moves it along and fades it. When it despawns, OnDespawned lets go of the target and clears what
 * the next one must not inherit.
 */
#include "client/hud/HealthBar.h"

#include <string>

#include "client/app/GameManager.h"
#include "client/arena/TileMapManager.h"
#include "client/hud/ResourceUI.h"
#include "client/objects/BuildableBehavior.h"
#include "client/objects/ClientObjectNetworkHandler.h"
#include "client/objects/GraphicsHandler.h"
#include "client/objects/ScavenoRecyclableObject.h"
#include "client/objects/ZandrelObjectComponent.h"
#include "client/ui/Bar.h"
#include "client/ui/Side.h"
#include "engine/scene/Scene.h"
#include "engine/ui/ElementGroup.h"
#include "engine/ui/Text.h"
#include "rules/match/SharedGameManager.h"
#include "schema/ObjectKinds.h"

namespace zandrel {

void HealthBar::OnCreated() {
    object.Get<ScavenoRecyclableObject>().Bind(*this, 0, nullptr, nullptr, &HealthBar::OnDespawned);
}

void HealthBar::OnDespawned() {
    target = nullptr;
    fading.Reset();
    HideAction();
}

void HealthBar::SetTarget(BuildableBehavior& newTarget) {
    target = Ref(&newTarget);
    // The object needs both this component and the next, as they are used later without a check.
    network = newTarget.object.Find<ClientObjectNetworkHandler>();
    graphics = newTarget.object.Find<GraphicsHandler>();
    const bool isLarge =
        network->objectType == ObjectType::MAIN_TOWER || network->objectType == ObjectType::DEFENSE_CRYSTAL;
    transform.SetLocalScale(isLarge ? 2 : 1);
    // A bar used before still has the share of its last target; it is set to full at once, so that
    // the change to the real share starts from there.
    health->SetShareAtOnce(1);
    UpdateVisuals();
}

void HealthBar::UpdateVisuals() {
    if (!target) return;
    const float share = network->GetStatistic(StatisticType::HEALTH) / target->MaxHealth();
    health->SetShare(share);
    // Only the bar goes away at full health; level and action stand beside it in the object and
    // can still be seen.
    health->object.SetActive(share != 1);
    const auto* identity = target->object.Find<ZandrelObjectComponent>();
    // Whatever has no identity gets the colors of the other side.
    const SideColors& colors = SideColors::Of(identity && identity->IsFriendly() ? Side::TEAM : Side::OTHER);
    health->color = colors.bar;
    health->ground = colors.barGround;
    SetLevelInfo(network->GetMetaLevel());
}

void HealthBar::SetLevelInfo(int level) {
    const bool isShown = level >= 2 && Shared().ShouldObjectsBeUpgradeable();
    levelText->object.SetActive(isShown);
    if (isShown) levelText->SetText("Lv" + std::to_string(level));
}

// --- What can be done ------------------------------------------------------------------------------------------------

void HealthBar::ShowAction(std::string_view text, int amount, StatisticType resource) {
    constexpr double SECONDS_SHOWN = 5;
    actionText->SetText(text);
    actionCost->Show(resource);
    actionCost->SetValue(amount);
    // An action that costs nothing keeps its text but shows no number.
    actionCost->amountText->object.SetActive(amount > 0);
    action->SetActive(true);
    // Each call starts the five seconds again, even if an action is already shown.
    actionEnd = scene.time.now + SECONDS_SHOWN;
}

void HealthBar::HideAction() {
    action->SetActive(false);
}

bool HealthBar::IsActionVisible() const {
    return action->IsActive();
}

bool HealthBar::IsActionAt(Vector2 place) const {
    // The place is brought into the action's own coordinates first, so that the position and the
    // double scale of large buildings count.
    return IsActionVisible() && action->Rect().Area().Contains(action->transform.ToLocal(place));
}

void HealthBar::OnLateFrame() {
    constexpr float HEIGHT = 1;
    if (!target) return;
    if (IsActionVisible() && scene.time.now >= actionEnd) HideAction();
    const Vector3 place = target->transform.Position();
    const bool isSeen = graphics->GetGraphicsEnabled() && graphics->IsCurrentlyVisibleForLocalPlayer() &&
                        !gameManager.tileMapManager->IsUnderClosedRoof(place.Flat());
    // The group holds bar, level and action, so they fade together.
    group->alpha = fading.Follow(isSeen, scene.time.now);
    // From the middle of the first cell to the middle of all: a width of 1 gives 0, 2 gives 0.5
    // and 3 gives 1. The cast comes before the division, which would otherwise lose the half.
    const float toMiddle = static_cast<float>(CellsCovered(network->objectType).width - 1) / 2;
    transform.SetPosition(place + Vector3{toMiddle, HEIGHT});
}

}  // namespace zandrel
