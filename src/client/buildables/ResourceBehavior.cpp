/*
 * Answers a finished harvest with a grey flash, and for the local player with the amount gained as
 * floating text.
 */
#include "client/buildables/ResourceBehavior.h"

#include "client/app/GameManager.h"
#include "client/effects/PolishManager.h"
#include "core/Format.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

void ResourceBehavior::OnInteractionComplete(int /*byServerID*/, bool byLocalPlayer) {
    FlashGrey();
    if (!byLocalPlayer) return;
    PolishManager& polish = *gameManager.polishManager;
    // The cast drops any fraction, so 2.5 would show as +2. Whatever is not a tree gets the stone
    // icon.
    polish.SpawnFloatingText(Format("+{0}", static_cast<int>(Shared().gameData->resourceCollectionAmount)),
                             PlaceOfWords(), polish.defaultFloatingTextColor,
                             Type() == ObjectType::TREE ? FloatingTextIcon::WOOD : FloatingTextIcon::STONE);
}

}  // namespace zandrel
