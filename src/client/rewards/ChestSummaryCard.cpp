/*
 * Makes the cards that sum up what chests have brought, and lets them pop in. AddChestSummaryCard
 * builds a card in full view, and Appear then hides it and brings it back after a delay, so
 * different delays make the cards come one after another.
 */
#include "client/rewards/ChestSummaryCard.h"

#include <string>

#include "client/app/AudioManager.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/rewards/OpenChestModel.h"
#include "client/ui/ItemCard.h"
#include "client/ui/MetaIDItem.h"
#include "engine/animation/Sequence.h"
#include "engine/animation/Tweens.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/ElementGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/InventoryItem.h"

namespace zandrel {

// Adds a new ElementGroup with each call, so it is meant to be called once for a card.
// Transparency rather than deactivation hides the card, which keeps it in the layout.
void ChestSummaryCard::Appear(float delay) {
    constexpr float SECONDS = 0.25F;
    auto& group = object.Add<ElementGroup>();
    group.alpha = 0;
    transform.SetLocalScale(0.5F);
    Sequence(object)
        .SetDelay(delay)
        .Append(ScaleTo(object, 1, SECONDS).SetEase(Ease::OUT_BACK))
        .Join(FadeTo(group, 1, SECONDS));
}

ChestSummaryCard& AddChestSummaryCard(SceneObject& cards, const InventoryItem& item) {
    // On a phone all of them are smaller.
    constexpr float NAME = 23;
    constexpr float SIGN = 1.25F;
    const ItemCard card = AddItemCard(cards, item.metaID, {176, 196});
    card.name.style.size = NAME;
    SceneObject& object = card.item.object;
    const GameManager& hub = GameManager::Of(object.scene);
    // A new item gets a sign in place of an amount; any other shows its unspent points, so 12 of
    // them read "+12".
    if (IsNew(item, *hub.sharedGameManager->configurationManager)) {
        AddNewSign(object).transform.SetLocalScale(SIGN);
    } else {
        card.SetAmount("+" + std::to_string(item.GetUnspentPoints()));
    }
    return object.Add<ChestSummaryCard>();
}

}  // namespace zandrel
