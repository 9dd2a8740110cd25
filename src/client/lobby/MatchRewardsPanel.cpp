#include "client/lobby/MatchRewardsPanel.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Configuration.pb.h"

#include "client/adverts/AdvertButtons.h"
#include "client/app/AudioManager.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/app/ScreenManager.h"
#include "client/app/StringFormatManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/quests/QuestModule.h"
#include "client/rewards/RewardSetUI.h"
#include "engine/animation/Tweens.h"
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

void MatchRewardsPanel::ShowStatistics(int rank, int eliminations, int itemsBuilt, const std::string& timeAlive,
                                       std::optional<int> score) {
    rankText->SetText(rank > 0 ? std::to_string(rank) : "–");
    scoreText->object.Parent()->SetActive(score.has_value());
    if (score) scoreText->SetText(gameManager.stringFormatManager->FormatInt(*score));
    eliminationsText->object.Parent()->SetActive(!score);
    eliminationsText->SetText(std::to_string(eliminations));
    itemsBuiltText->SetText(std::to_string(itemsBuilt));
    timeAliveText->SetText(timeAlive);
}

void MatchRewardsPanel::Forget() {
    for (const Gain* gain : {&keys, &medals, &experience})
        KillTweens(*gain->object);
    questProgress.Kill();
    quests->SetActive(false);
    statistics->SetActive(true);
}

void MatchRewardsPanel::ShowRewardsForOfflineOrTrainingMatch(const char* reason) {
    for (const Gain* gain : {&keys, &medals, &experience})
        gain->object->SetActive(false);
    messagePanel->SetActive(true);
    loginPromptText->SetTranslation(reason);
}

void MatchRewardsPanel::ShowRewardsForPMR(const PlayerMatchResult& result, const OrderedMap<std::string, int>& gifts,
                                          bool animate) {
    messagePanel->SetActive(false);
    RewardSetUI::Prizes others = gifts;
    const int giftKeys = others["regularKeys"];
    others.Erase("regularKeys");  // they are counted with all keys
    // Without a season keys of victory are for chests of their own.
    if (result.numVictoryKeysGranted > 0) others["victoryKeys"] += result.numVictoryKeysGranted;
    giftsForLevel->SetRewards(others);
    ShowKeys(result.numChestKeysGranted + result.numChestKeysBonus + giftKeys, animate);
    if (animate) keysForAdvert->Offer(result.numChestKeysGranted);

    const MetagameManager& metagame = *gameManager.metagameManager;
    const GameData& data = *Shared().gameData;
    const bool hasMedals = !Shared().IsDefenseMode() && !Shared().isPrivateRoom;  // neither brings any
    medals.object->SetActive(hasMedals);
    if (hasMedals) {
        const auto rankOf = [&data](std::int64_t value) {
            const int rank = GameData::GetRankForMedals(static_cast<int>(value));
            const bool isHighest = rank + 2 == static_cast<int>(GameData::numMedalsToRank.size());
            const int from = data.GetMedalsRequiredForRank(rank);
            return Stretch{rank, from, isHighest ? from : data.GetMedalsRequiredForRank(rank + 1)};
        };
        Show(medals, result.medalsAdded, metagame.GetMedalsForCharacterObjectType(result.characterType), rankOf,
             animate);
    }
    const auto levelOf = [](std::int64_t value) {
        const int level = GameData::GetMetaLevelForXP(value);
        return Stretch{level, GameData::GetXPRequiredForLevel(level), GameData::GetXPRequiredForLevel(level + 1), true};
    };
    Show(experience, result.metaXPAdded, metagame.GetMetaXP(), levelOf, animate);
    ShowQuests(animate);
}

/// Those that are done first; of more than two, on a phone of more than one, the player sees that there are others.
/// There they take the place of the numbers.
void MatchRewardsPanel::ShowQuests(bool animate) {
    const bool isSmall = gameManager.screenManager->IsScreenSmall();
    const std::size_t most = isSmall ? 1 : 2;
    const float ofMany = isSmall ? 1.4F : 1.8F;
    MetagameManager& metagame = *gameManager.metagameManager;
    if (!metagame.IsBattlePassEnabled() || metagame.QuestProgressDeltas.Size() == 0) return;
    const std::vector<QuestModule::Model> moved = QuestModule::FindMoved(metagame);
    if (moved.empty()) return;
    const float numInSight = moved.size() > most ? ofMany : static_cast<float>(moved.size());
    const float width = (object.Rect().Width() - style::GAP * (std::ceil(numInSight) - 1)) / numInSight;
    questRow->DestroyChildren();
    questProgress.Kill();
    questProgress = Sequence(object);
    questProgress.Wait(1);
    for (std::size_t index = 0; index < moved.size(); ++index) {
        SceneObject& place = questRow->Child("Quest");
        place.Add<LayoutSize>(width, std::nullopt);
        auto& card = place.Add<QuestModule>(moved[index]);
        const bool isInSight = static_cast<float>(index) < numInSight;
        if (animate && isInSight) {
            card.AnimateDelta(*metagame.QuestProgressDeltas.Find(card.QuestID()), nullptr, questProgress);
        }
    }
    quests->SetActive(true);
    statistics->SetActive(!isSmall);
    if (animate) metagame.QuestProgressDeltas.Clear();
}

// --- What grows ------------------------------------------------------------------------------------------------------

float MatchRewardsPanel::Stretch::Share(std::int64_t value) const {
    if (to <= from) return 1;
    return std::clamp(static_cast<float>(value - from) / static_cast<float>(to - from), 0.0F, 1.0F);
}

void MatchRewardsPanel::Show(const Gain& gain, int amount, std::int64_t now, const StretchOf& stretchOf,
                             bool animate) const {
    constexpr float UNTIL_FULL = 0.8F;
    const std::string number = gameManager.stringFormatManager->FormatInt(amount);
    gain.object->SetActive(true);
    gain.amount->SetText((amount > 0 ? "+" : "") + number);
    KillTweens(*gain.object);
    const Stretch stretch = stretchOf(now);
    const std::int64_t start = animate ? std::max<std::int64_t>(0, now - amount) : now;
    const Stretch before = stretchOf(start);
    if (before.from >= stretch.from) {
        ShowStretch(gain, stretch, now);
        gain.bar->SetFilled(stretch.Share(start));
        gain.bar->GrowTo(stretch.Share(now));
        return;
    }
    ShowStretch(gain, before, before.to);
    gain.bar->SetFilled(before.Share(start));
    gain.bar->GrowTo(1);
    Sequence(*gain.object).Wait(UNTIL_FULL).Call([=, this] { ReachNextLevel(gain, stretch, now); });
}

void MatchRewardsPanel::ShowStretch(const Gain& gain, const Stretch& stretch, std::int64_t value) const {
    const auto number = [this](std::int64_t count) {
        return gameManager.stringFormatManager->FormatInt(static_cast<std::int32_t>(count));
    };
    const std::int64_t zero = stretch.countsAnew ? stretch.from : 0;
    const bool isLast = stretch.to <= stretch.from;
    gain.progress->SetText(number(value - zero) + (isLast ? "" : "/" + number(stretch.to - zero)));
    if (gain.level) gain.level->SetText(std::to_string(stretch.level));
}

void MatchRewardsPanel::ReachNextLevel(const Gain& gain, const Stretch& stretch, std::int64_t now) const {
    ShowStretch(gain, stretch, now);
    gain.bar->SetFilled(0);
    gain.bar->GrowTo(stretch.Share(now));
    SceneObject& sign = gain.level ? *gain.level->object.Parent() : gain.amount->object;
    PunchScale(sign, {0.4F, 0.4F}, 0.8F, 1, 0);
    gameManager.audioManager->PlaySound(SoundType::PROGRESS_BAR_FILL);
}

void MatchRewardsPanel::ShowKeys(int amount, bool animate) const {
    MetagameManager& metagame = *gameManager.metagameManager;
    const auto* season = metagame.GetActiveBattlePassEvent();
    keys.title->SetTranslation(season ? "RoundEnd/KeysForSeason" : "RoundEnd/KeysForChest");
    if (!season) {
        const KeyInventory& chest = metagame.GetKeyInventory(KeyType::REGULAR);
        const auto toChest = [&chest](std::int64_t) { return Stretch{.to = chest.keysForChest}; };
        return Show(keys, amount, chest.earnedKeys, toChest, animate);
    }
    const auto stepOf = [season](std::int64_t value) {
        Stretch step{.to = 0, .countsAnew = true};
        for (const auto& node : season->progressioneventdata().nodes()) {
            step.from = std::exchange(step.to, node.counterminimum());
            if (step.to > value) return step;
        }
        // After the last step its stretch comes again and again.
        const std::int64_t length = step.to - step.from;
        if (length <= 0) return Stretch{.to = step.to};
        const std::int64_t done = step.to + (value - step.to) / length * length;
        return Stretch{.from = done, .to = done + length, .countsAnew = true};
    };
    if (animate) metagame.QueuedBattlePassKeys = 0;  // they are seen here
    Show(keys, amount, metagame.GetCurrentProgressionValue(*season), stepOf, animate);
}

}  // namespace zandrel
