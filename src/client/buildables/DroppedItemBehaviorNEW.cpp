#include "client/buildables/DroppedItemBehaviorNEW.h"

#include "client/objects/GraphicsHandler.h"
#include "client/objects/PictureName.h"
#include "client/objects/ZandrelObjectComponent.h"
#include "core/LoggerBase.h"
#include "engine/animation/Tweens.h"
#include "engine/draw/SortingGroup.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

void DroppedItemBehaviorNEW::OnCreated() {
    BuildableBehavior::OnCreated();
    // Within the gem that tells how rare it is.
    constexpr Vector2 MIDDLE_OF_GEM{0, 0.44F};
    constexpr float SHARE_OF_GEM = 0.55F;
    object.Add<SortingGroup>();
    subObjectSpriteRenderer = &object.Child("Item").Add<SpriteRenderer>();
    subObjectSpriteRenderer->transform.SetLocalPosition(MIDDLE_OF_GEM);
    subObjectSpriteRenderer->transform.SetLocalScale(SHARE_OF_GEM);
    subObjectSpriteRenderer->SetLayer("Decorations");
    subObjectSpriteRenderer->SetOrder(1);
    graphicsHandler->AddSpriteRenderer(*subObjectSpriteRenderer);
}

void DroppedItemBehaviorNEW::OnSpawned() {
    BuildableBehavior::OnSpawned();
    subItem = MetaID::UNINITIALIZED;
    subObjectSpriteRenderer->sprite = nullptr;
    PunchPosition(object, {0, 0.3F, 0}, 0.5F, 10, 0);
    if (identity->creationEvent) SetupDroppedItem(identity->creationEvent->subItems);
}

void DroppedItemBehaviorNEW::SetupDroppedItem(const std::vector<MetaID>& items) {
    if (items.empty()) {
        Log().Warn(
            "DroppedItemBehavior SetupDroppedItem() couldn't set up Dropped Item because the list is null or empty");
        return;
    }
    subItem = items.front();
    const std::string picture = AbilityPicture(Shared().configurationManager->GetAbilityType(subItem));
    if (scene.sprites.Has(picture)) subObjectSpriteRenderer->sprite = scene.sprites.Find(picture);
}

void DroppedItemBehaviorNEW::OnDespawned() {
    BuildableBehavior::OnDespawned();
    subObjectSpriteRenderer->sprite = nullptr;
}

void DroppedItemBehaviorNEW::OnInteractionComplete(int /*byServerID*/, bool /*byLocalPlayer*/) {
    FlashGrey();
}

}  // namespace zandrel
