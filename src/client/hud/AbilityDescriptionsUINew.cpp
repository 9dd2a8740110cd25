/*
 * Fills the description panel when an ability is to be explained and empties it again afterwards.
 * Two events of the button manager drive it: one brings the ability and its level, the other ends
 * the display. The remembered ability is also the switch for visibility, so both paths change it
 * first and then call Refresh.
 */
#include "client/hud/AbilityDescriptionsUINew.h"

#include <string>

#include "client/app/GameManager.h"
#include "client/app/LocalizationManager.h"
#include "client/app/LumoLocalization.h"
#include "client/controls/AbilityButtonUIManager.h"
#include "client/hud/ResourceUI.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Text.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

// The texts must exist before the events are subscribed, since Show writes into them.
void AbilityDescriptionsUINew::OnCreated() {
    Build();
    AbilityButtonUIManager& abilities = *gameManager.abilityButtonUIManager;
    shows = abilities.ShowAbilityDescriptionUIEvent.Subscribe(
        [this](AbilityType ability, int level) { Show(ability, level); });
    hides = abilities.HideAbilityDescriptionUIEvent.Subscribe([this] { Hide(); });
}

bool AbilityDescriptionsUINew::IsShownIn(UIState state) const {
    // UNINITIALIZED means that nothing is being explained, which keeps the panel away even during
    // play.
    return shownAbility != AbilityType::UNINITIALIZED && (state == UIState::PLAYING || state == UIState::WAITING_AREA);
}

void AbilityDescriptionsUINew::Show(AbilityType ability, int metaLevelToDisplay) {
    shownAbility = ability;
    titleText->SetText(Translate(object, LocalizationManager::MakeAbilityNameLocId(ability)));
    descriptionText->SetText(Translate(object, LocalizationManager::MakeAbilityCapabilitiesLocId(ability)));
    const std::string level = std::to_string(metaLevelToDisplay);
    // Level 0 or below has no line; the text is still set but not seen.
    abilityLevelText->object.SetActive(metaLevelToDisplay > 0);
    abilityLevelText->SetText(Translate(object, "InGame/AbilityLevel", {{"level", level}}));
    ShowCosts(ability);
    ShowLimit(ability);
    rightClickText->object.SetActive(gameManager.abilityButtonUIManager->IsAbilityDroppable(ability));
    Refresh();
}

void AbilityDescriptionsUINew::ShowCosts(AbilityType ability) {
    const std::vector<StatisticValue>* known = Shared().gameData->abilityCosts.Find(ability);
    // An ability without an entry counts as having no costs, so its description is shown instead.
    const std::size_t number = known ? known->size() : 0;
    // What has a price is known by now; there is no room for both.
    descriptionText->object.SetActive(number == 0);
    // Goes through the counters and not the costs, so that those left from the previous ability
    // are switched off. With one cost the first counter is filled and the second hidden.
    for (std::size_t place = 0; place < costObjects.size(); ++place) {
        ResourceUI& counter = *costObjects[place];
        counter.object.SetActive(place < number);
        // Also keeps the list from being read when there is none.
        if (place >= number) continue;
        counter.Show((*known)[place].statisticType);
        counter.SetValue(static_cast<int>((*known)[place].value));
    }
}

void AbilityDescriptionsUINew::ShowLimit(AbilityType ability) {
    const GameData& data = *Shared().gameData;
    const ObjectType built = data.GetSpawnedObjectTypeFromAbility(ability);
    const int limit = data.GetOwnedLimitForType(built);
    const int count = gameManager.abilityButtonUIManager->GetOwnedObjectCount(built);
    const std::string most = std::to_string(limit);
    limitText->object.SetActive(limit > 0);
    if (limit == 0) return;
    // With a limit of 3 and two standing it reads 2/3; with none standing, a translated sentence
    // names the limit.
    limitText->SetText(count > 0 ? std::to_string(count) + "/" + most
                                 : Translate(object, "InGame/AbilityLimit", {{"limit", most}}));
}

void AbilityDescriptionsUINew::Hide() {
    // Hiding may be asked for when nothing is shown, and then no refresh is needed.
    if (shownAbility == AbilityType::UNINITIALIZED) return;
    shownAbility = AbilityType::UNINITIALIZED;
    Refresh();
}

}  // namespace zandrel
