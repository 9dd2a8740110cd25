#include "client/lobby/MatchRewardsPanel.h"

#include <algorithm>

#include "Configuration.pb.h"

#include "client/adverts/AdvertButtons.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/app/ScreenManager.h"
#include "client/app/StringFormatManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/quests/QuestModule.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/ProgressBar.h"
#include "engine/ui/Text.h"
#include "protocol/events/PlayerMatchResult.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

MatchRewardsPanel::MatchRewardsPanel() {
    Build();
}

void MatchRewardsPanel::ShowStatistics(int rank, int eliminations, int itemsBuilt, const std::string& timeAlive) {
    rankText->SetText(rank > 0 ? std::to_string(rank) : "–");
    eliminationsText->SetText(std::to_string(eliminations));
    itemsBuiltText->SetText(std::to_string(itemsBuilt));
    timeAliveText->SetText(timeAlive);
}

void MatchRewardsPanel::ShowRewardsForOfflineOrTrainingMatch(const char* reason) {
    for (const Gain* gain : {&keys, &medals, &experience})
        gain->object->SetActive(false);
    messagePanel->SetActive(true);
    loginPromptText->SetTranslation(reason);
}

void MatchRewardsPanel::ShowRewardsForPMR(const PlayerMatchResult& result, int levelUpKeys, int rankUpKeys,
                                          bool animate) {
    messagePanel->SetActive(false);
    ShowKeys(result.numChestKeysGranted + result.numChestKeysBonus + levelUpKeys + rankUpKeys, animate);
    if (animate) keysForAdvert->Offer(result.numChestKeysGranted);

    const MetagameManager& metagame = *gameManager.metagameManager;
    const GameData& data = *Shared().gameData;
    const int medalsNow = metagame.GetMedalsForCharacterObjectType(result.characterType);
    const int rank = data.GetRankForMedals(medalsNow);
    medals.level->SetText(std::to_string(rank));
    Show(medals, result.medalsAdded, {data.GetMedalsRequiredForRank(rank + 1), medalsNow}, animate);
    // Neither brings any.
    medals.object->SetActive(!Shared().IsDefenseMode() && !Shared().isPrivateRoom);

    const int level = metagame.GetMetaLevel();
    experience.level->SetText(std::to_string(level));
    Show(experience, result.metaXPAdded, {GameData::GetXPRequiredForLevel(level + 1), metagame.GetMetaXP()}, animate);
    ShowQuests(animate);
}

/// Two at most, those that are done first. On a phone they take the place of the numbers.
void MatchRewardsPanel::ShowQuests(bool animate) {
    constexpr std::size_t MOST_SHOWN = 2;
    MetagameManager& metagame = *gameManager.metagameManager;
    if (!metagame.IsBattlePassEnabled() || metagame.QuestProgressDeltas.Size() == 0) return;
    const std::vector<QuestModule::Model> moved = QuestModule::FindMoved(metagame);
    quests->DestroyChildren();
    questProgress.Kill();
    questProgress = Sequence(object);
    questProgress.Wait(1);
    for (std::size_t index = 0; index < std::min(moved.size(), MOST_SHOWN); ++index) {
        SceneObject& place = quests->Child("Quest");
        place.Add<LayoutSize>(0, std::nullopt).widthGrowth = 1;
        auto& card = place.Add<QuestModule>(moved[index]);
        if (animate) card.AnimateDelta(*metagame.QuestProgressDeltas.Find(card.QuestID()), nullptr, questProgress);
    }
    quests->SetActive(!moved.empty());
    statistics->SetActive(moved.empty() || !gameManager.screenManager->IsScreenSmall());
    if (animate) metagame.QuestProgressDeltas.Clear();
}

// --- What grows ------------------------------------------------------------------------------------------------------

float MatchRewardsPanel::Stretch::Share(std::int64_t value) const {
    if (needed <= 0) return 1;
    return std::clamp(static_cast<float>(value) / static_cast<float>(needed), 0.0F, 1.0F);
}

void MatchRewardsPanel::Show(const Gain& gain, int amount, const Stretch& stretch, bool animate) const {
    const StringFormatManager& formats = *gameManager.stringFormatManager;
    gain.object->SetActive(true);
    gain.amount->SetText((amount > 0 ? "+" : "") + formats.FormatInt(amount));
    gain.progress->SetText(formats.FormatInt(static_cast<std::int32_t>(stretch.now)) + "/" +
                           formats.FormatInt(static_cast<std::int32_t>(stretch.needed)));
    if (animate) {
        gain.bar->SetFilled(stretch.Share(stretch.now - amount));
        gain.bar->GrowTo(stretch.Share(stretch.now));
    } else {
        gain.bar->SetFilled(stretch.Share(stretch.now));
    }
}

void MatchRewardsPanel::ShowKeys(int amount, bool animate) const {
    const bool areForSeason = gameManager.metagameManager->GetActiveBattlePassEvent() != nullptr;
    keys.title->SetTranslation(areForSeason ? "RoundEnd/KeysForSeason" : "RoundEnd/KeysForChest");
    Show(keys, amount, KeysForNextReward(), animate);
}

MatchRewardsPanel::Stretch MatchRewardsPanel::KeysForNextReward() const {
    MetagameManager& metagame = *gameManager.metagameManager;
    const auto* season = metagame.GetActiveBattlePassEvent();
    if (!season) {
        const KeyInventory& chest = metagame.GetKeyInventory(KeyType::REGULAR);
        return {chest.keysForChest, chest.earnedKeys};
    }
    const int now = metagame.GetCurrentProgressionValue(*season);
    std::int64_t from = 0;
    for (const auto& node : season->progressioneventdata().nodes()) {
        if (node.counterminimum() > now) return {node.counterminimum() - from, now - from};
        from = node.counterminimum();
    }
    return {from, now};
}

}  // namespace zandrel
