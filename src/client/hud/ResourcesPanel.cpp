/*
 * Shows the local player's mana as a bar and a number, and gold as a counter. Values come in two
 * ways: OnEnabled reads the current ones, and OwnStatisticsChanged reports later changes to
 * UpdateResourceUI. Both end in ShowMana and in the gold counter's SetValue.
 */
#include "client/hud/ResourcesPanel.h"

#include <string>
#include <utility>

#include "client/app/GameManager.h"
#include "client/hud/ResourceUI.h"
#include "client/objects/ClientObjectManager.h"
#include "client/objects/ClientObjectNetworkHandler.h"
#include "client/player/PlayerHandler.h"
#include "client/tutorial/TutorialManager.h"
#include "client/ui/Bar.h"
#include "engine/ui/Text.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

void ResourcesPanel::OnCreated() {
    // The handler added next writes through the widget pointers, which are null until they are
    // built.
    Build();
    gameManager.objectManager->OwnStatisticsChanged.Add(
        [this](const std::vector<StatisticValue>& changed) { UpdateResourceUI(changed); });
}

bool ResourcesPanel::IsShownIn(UIState state) const {
    return gameManager.tutorialManager->IsShown(TutorialUIVisibility::Abilities) &&
           (state == UIState::PLAYING && !IsSpectator());
}

void ResourcesPanel::OnEnabled() {
    // Set before the check for a player, so that the counter's visibility fits the mode even when
    // there are no values to read yet.
    gold->object.SetActive(Shared().IsDefenseMode());
    if (!gameManager.localPlayer) return;
    const ClientObjectNetworkHandler& own = gameManager.localPlayer->NetworkHandler();
    ShowMana(own.GetStatistic(StatisticType::MANA));
    gold->SetValue(static_cast<int>(own.GetStatistic(StatisticType::GOLD)));
}

// Other statistics in the list are ignored. Gold loses its fraction: 12.9 shows as 12.
void ResourcesPanel::UpdateResourceUI(const std::vector<StatisticValue>& changed) {
    for (const StatisticValue& statistic : changed) {
        if (statistic.statisticType == StatisticType::MANA) ShowMana(statistic.value);
        if (statistic.statisticType == StatisticType::GOLD) gold->SetValue(static_cast<int>(statistic.value));
    }
}

void ResourcesPanel::ShowMana(float mana) {
    if (!gameManager.localPlayer) return;
    const float most =
        Shared().gameData->GetStartStatisticForObjectType(gameManager.localPlayer->Type(), StatisticType::MANA, true);
    // Without a positive maximum the bar keeps its share, which avoids a division by zero. The bar
    // follows fractions while the text does not: 49.7 of 100 gives a share of 0.497 and the text
    // 49.
    if (most > 0) manaSlider->SetShare(mana / most);
    const auto whole = static_cast<int>(mana);
    if (std::exchange(shownMana, whole) != whole) manaText->SetText(std::to_string(whole));
}

}  // namespace zandrel
