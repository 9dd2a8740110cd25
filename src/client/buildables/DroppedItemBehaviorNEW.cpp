/*
 * Puts a dropped ability together from a frame, a picture of the ability and up to two digits for
 * its level. The extra renderers are made once in OnCreated and filled anew at each spawn from the
 * creation event, of whose items only the first counts. OnSpawned empties the item before anything
 * is set up, so that an event that is absent or lists no items leaves nothing of the former one.
 */
#include "client/buildables/DroppedItemBehaviorNEW.h"

#include <algorithm>
#include <string>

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
#include "schema/Names.h"
#include "schema/ObjectKinds.h"

namespace zandrel {

void DroppedItemBehaviorNEW::OnCreated() {
    BuildableBehavior::OnCreated();
    // Within the gem that tells how rare it is.
    constexpr Vector2 MIDDLE_OF_GEM{0, 0.44F};
    constexpr Vector2 LAST_DIGIT{0.34F, 0.14F};
    constexpr Vector2 WIDTH_OF_DIGIT{0.2F, 0};
    object.Add<SortingGroup>();
    subObjectSpriteRenderer = &AddPicture("Item", MIDDLE_OF_GEM, 0.55F);
    subObjectSpriteRenderer->SetOrder(1);
    for (std::size_t place = 0; place < digits.size(); ++place) {
        // Places count from the right: the ones stand at x = 0.34, the tens at 0.34 - 0.2 = 0.14.
        digits[place] = &AddPicture("Level", LAST_DIGIT - WIDTH_OF_DIGIT * static_cast<float>(place), 0.7F);
        // One above the order of the item, so the digits lie over its picture.
        digits[place]->SetOrder(2);
    }
}

SpriteRenderer& DroppedItemBehaviorNEW::AddPicture(const char* name, Vector2 position, float scale) {
    auto& added = object.Child(name).Add<SpriteRenderer>();
    added.transform.SetLocalPosition(position);
    added.transform.SetLocalScale(scale);
    added.SetLayer("Decorations");
    graphicsHandler->AddSpriteRenderer(added);
    return added;
}

void DroppedItemBehaviorNEW::OnSpawned() {
    BuildableBehavior::OnSpawned();
    subItem = MetaID::UNINITIALIZED;
    subObjectSpriteRenderer->sprite = nullptr;
    PunchPosition(object, {0, 0.3F, 0}, 0.5F, 10, 0);
    if (!identity->creationEvent) return;
    SetupDroppedItem(identity->creationEvent->subItems);
    // A level of 0 is shown as 1, since ShowLevel would leave both digits blank for it.
    ShowLevel(std::max(1, static_cast<int>(identity->creationEvent->metaLevel)));
}

void DroppedItemBehaviorNEW::ShowLevel(int level) {
    for (SpriteRenderer* digit : digits) {
        // Takes the level apart from its last digit. 12 gives 2, then 1; 7 gives 7, and the tens
        // stay blank because nothing is left, so no leading zero appears. Of a level above 99 the
        // last two digits are shown.
        digit->sprite = level > 0 ? scene.sprites.Find("effects/digit-" + std::to_string(level % 10)) : nullptr;
        level /= 10;
    }
}

void DroppedItemBehaviorNEW::SetupDroppedItem(const std::vector<MetaID>& items) {
    if (items.empty()) {
        Log().Warn(
            "DroppedItemBehavior SetupDroppedItem() couldn't set up Dropped Item because the list is null or empty");
        return;
    }
    subItem = items.front();
    const AbilityType ability = Shared().configurationManager->GetAbilityType(subItem);
    // What a map itself holds has its colour already.
    if (Type() == ObjectType::DROPPED_ITEM) {
        SetUsualLook("objects/" + PictureName(DroppedItemOfRarity(Shared().gameData->GetRarityType(subItem))));
    }
    const std::string picture = AbilityPicture(ability);
    // Asked first, so that a missing picture ends in a warning. The sprite then stays null, as
    // OnSpawned left it, and frame and level are shown without it.
    if (scene.sprites.Has(picture)) {
        subObjectSpriteRenderer->sprite = scene.sprites.Find(picture);
    } else {
        Log().Warn("DroppedItemBehavior No sprite found for AbilityType {0}", NameOf(ability));
    }
}

void DroppedItemBehaviorNEW::OnDespawned() {
    BuildableBehavior::OnDespawned();
    subObjectSpriteRenderer->sprite = nullptr;
}

void DroppedItemBehaviorNEW::OnInteractionComplete(int /*byServerID*/, bool /*byLocalPlayer*/) {
    // The same for whoever finished, as neither argument is looked at.
    FlashGrey();
}

}  // namespace zandrel
