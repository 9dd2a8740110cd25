/*
 * Fills the collection panel with abilities. CollectionUI drives it: it asks for the items, for
 * who owns and who has chosen them, and has a card made for each one. A touch on a card leads back
 * into CollectionUI::ShowDetail.
 */
#include "client/collection/AbilityListUI.h"

#include <algorithm>

#include "accounts/DrovanBackendService.h"
#include "client/app/GameManager.h"
#include "client/collection/CharacterCardUI_NEW.h"
#include "client/collection/UnlockOverrides.h"
#include "client/metagame/MetagameManager.h"
#include "engine/scene/Template.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

const Template AbilityListUI::LOOK{"Abilities", [](SceneObject& panel) { panel.Add<AbilityListUI>(); }};

AbilityListUI::AbilityListUI()
    : CollectionUI({OverlayState::ABILITIES, "Lobby/Menu/Abilities", "hasSeenAbilitiesList"}) {}

std::vector<MetaID> AbilityListUI::AllItems() const {
    std::vector<AbilityType> types;
    for (const AbilityInfo& ability : Shared().gameData->abilityInfoList) {
        if (ability.listedInAbilities) types.push_back(ability.abilityType);
    }
    // Several entries may share one type, and unique only drops equal neighbours, so the sort has
    // to come first. It also gives the order of types that CollectionUI keeps among equals.
    std::ranges::sort(types);
    types.erase(std::ranges::unique(types).begin(), types.end());
    std::vector<MetaID> items;
    for (const AbilityType type : types)
        items.push_back(Shared().configurationManager->GetMetaID(type));
    return items;
}

/// Who has no account plays with what lies in common drops.
bool AbilityListUI::IsOwned(MetaID item) const {
    // The override outranks the account, and the account outranks the drops.
    if (gameManager.unlockOverrides->abilities) return true;
    if (gameManager.backendService->IsAuthenticatedForMeta()) return gameManager.metagameManager->IsOwned(item);
    const auto* drops = Shared().gameData->possibleItemsPerDroppedItemType.Find(ObjectType::DROPPED_ITEM_COMMON);
    // With no list of common drops, nothing counts as owned.
    return drops && std::ranges::find(*drops, item) != drops->end();
}

bool AbilityListUI::IsChosen(MetaID item) const {
    return Shared().configurationManager->GetAbilityType(item) == gameManager.desiredAbilityType;
}

void AbilityListUI::AddCard(SceneObject& place, MetaID item) {
    place.Add<AbilityCardUI_NEW>().Show(item, !IsUnlocked(item), IsChosen(item), [this, item] { ShowDetail(item); });
}

}  // namespace zandrel
