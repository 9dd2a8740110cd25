/*
 * Shows the outcome of a match: the statistics, and then experience, medals, keys and quests, one
 * after the other in a single sequence. `ShowRewardsForPMR` fills that sequence through the
 * `Append` methods, whose order is the order of play, and a touch completes it early.
 * `QueuedBattlePassKeys` ties the parts together during a season: `AppendKeys` sets it to all the
 * keys to be shown, the flying keys draw it down, and `ForgetWhatWasShown` sends what is left.
 * Without rewards, a message with the reason takes their place.
 */
#include "client/lobby/MatchRewardsPanel.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <string_view>

#include "accounts/DrovanBackendService.h"
#include "accounts/FirebaseManager.h"
#include "client/adverts/AdvertButtons.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/app/ScreenManager.h"
#include "client/app/StringFormatManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/rewards/LevelProgressController.h"
#include "client/rewards/RankBadgeUI_NEW.h"
#include "client/rewards/RewardElementUI.h"
#include "client/seasons/BattlePassKeySlider.h"
#include "client/seasons/MedalSlider.h"
#include "client/ui/DialogManager.h"
#include "engine/animation/Tweens.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/ui/ElementGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Text.h"
#include "protocol/events/PlayerMatchResult.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

constexpr const char* SIGN_IN_SPINNER = "SignInAfterMatch";
constexpr float GROWING = 0.75F;

/// Of more quests, the player sees that there are others.
struct QuestsInSight {
    std::size_t most;
    float ofMany;
    bool besideStatistics;
};
constexpr QuestsInSight USUAL_SIGHT{2, 1.8F, true};
constexpr QuestsInSight SIGHT_ON_PHONES{1, 1.4F, false};

}  // namespace

MatchRewardsPanel::MatchRewardsPanel() {
    Build();
}

// A score takes the place of both rank and eliminations. The parents are switched rather than the
// texts, so whatever stands beside a number goes with it. A rank of 0 or less means there is none
// and shows a dash.
void MatchRewardsPanel::ShowStatistics(int rank, int eliminations, int itemsBuilt, const std::string& timeAlive,
                                       std::optional<int> score) {
    rankText->object.Parent()->SetActive(!score);  // where all are one team, nobody has a place
    rankText->SetText(rank > 0 ? std::to_string(rank) : "–");
    scoreText->object.Parent()->SetActive(score.has_value());
    if (score) scoreText->SetText(gameManager.stringFormatManager->FormatInt(*score));
    eliminationsText->object.Parent()->SetActive(!score);
    eliminationsText->SetText(std::to_string(eliminations));
    itemsBuiltText->SetText(std::to_string(itemsBuilt));
    timeAliveText->SetText(timeAlive);
}

void MatchRewardsPanel::HideRewards() {
    // Killed first, as steps still to come would go on changing the parts that are hidden here.
    animation.Kill();
    for (const Gain* gain : {&experience, &medals, &keys, &victoryKeys})
        gain->object->SetActive(false);
    messagePanel->SetActive(false);
    quests->SetActive(false);
    statistics->SetActive(true);
}

void MatchRewardsPanel::ShowRewardsForOfflineOrTrainingMatch(const char* reason) {
    HideRewards();
    messagePanel->SetActive(true);
    loginPromptText->SetTranslation(reason);
    // Compared as `string_view`, because `==` on two `const char*` would compare addresses. Only
    // the lack of a sign-in can be mended from here, so other reasons get no button.
    retryButton->SetActive(std::string_view(reason) == "RoundEnd/NotSignedInMessage");
    Shown.Raise();
}

Routine MatchRewardsPanel::SignIn() {
    constexpr double PATIENCE = 5;
    // Waits until the player is authenticated, but at most about 5 seconds. `isOver` refers to
    // `end`, which lives in the coroutine as long as the waiting does.
    const double end = scene.time.now + PATIENCE;
    const std::function<bool()> isOver = [this, &end] {
        return gameManager.backendService->IsAuthenticatedForMeta() || scene.time.now > end;
    };
    gameManager.dialogManager->ShowContactingServerDialog(SIGN_IN_SPINNER);
    gameManager.firebaseManager->TryNow();
    co_await Until(isOver);
    gameManager.dialogManager->HideContactingServerDialog(SIGN_IN_SPINNER);
    // Asked again, because the wait also ends when time runs out. In that case nothing is raised
    // and the message stays, so the player can try once more.
    if (gameManager.backendService->IsAuthenticatedForMeta()) SignedIn.Raise();
}

/// Home shows what is left.
void MatchRewardsPanel::OnDisabled() {
    animation.Kill();
    // Leaving the panel during `SignIn` must not leave its spinner on the screen.
    gameManager.dialogManager->HideContactingServerDialog(SIGN_IN_SPINNER);
}

// --- One after the other ---------------------------------------------------------------------------------------------

void MatchRewardsPanel::ShowRewardsForPMR(const PlayerMatchResult& result, const Gifts& gifts) {
    messagePanel->SetActive(false);
    giftsForLevel->SetRewards(gifts.others);
    MetagameManager& metagame = *gameManager.metagameManager;
    std::vector<QuestModule::Model> moved;
    // Without a battle pass the list stays empty, which also hides the quests and keeps the
    // statistics visible.
    if (metagame.IsBattlePassEnabled()) moved = QuestModule::FindMoved(metagame);
    int keysOfQuests = 0;
    for (const QuestModule::Model& quest : moved)
        keysOfQuests += quest.GetKeysEarned();

    animation.Kill();
    animation = Sequence(object);
    firstFrame = scene.time.frame;
    animation.Wait(0.5F);
    // Keys come after experience and medals because they fly from the titles of those two. They
    // come before the quests because `AppendKeys` sets the queue and the starting value of the
    // slider that the quests are given.
    AppendExperience(result, gifts.levelUpKeys);
    AppendMedals(result, gifts.rankUpKeys);
    AppendKeys(result, gifts, keysOfQuests);
    AppendQuests(moved);
    // The keys granted include those of quests, and only the rest is offered. With 12 granted and
    // 5 from quests that is 7.
    keysForAdvert->Offer(std::max(0, result.numChestKeysGranted - keysOfQuests));
    AppendAppearance(keysForAdvert->object);
    animation.Call([this] {
        ForgetWhatWasShown();
        Shown.Raise();
    });
}

void MatchRewardsPanel::AppendAppearance(SceneObject& part) {
    constexpr float SECONDS = 0.25F;
    auto& group = part.Get<ElementGroup>();
    // Takes effect at once, while the tweens wait for their turn in the sequence. A part is thus
    // invisible until the sequence reaches it. It needs an `ElementGroup` of its own.
    group.alpha = 0;
    part.transform.SetLocalScale(0.5F);
    animation.Append(ScaleTo(part, 1, SECONDS)).Join(FadeTo(group, 1, SECONDS));
}

/// Whoever has seen enough presses, clicks or touches anything.
void MatchRewardsPanel::OnFrame() {
    const bool isTouched = scene.input.AnyKeyWentDown() || scene.input.WentDown(MouseButton::LEFT);
    // The press that led to this panel can still be reported in the frame in which the sequence
    // starts, and must not complete it. Later frames count, as long as something is playing.
    if (isTouched && animation.IsPlaying() && scene.time.frame > firstFrame) CompleteAnimation();
}

void MatchRewardsPanel::CompleteAnimation() {
    medalSlider->SetDooberSource(nullptr);
    animation.Complete();
    // Cleared after `Complete`, unlike the source of the medals: that one is set while the
    // sequence is built, but the one for keys is set by steps of the sequence, which could set it
    // again. The slider and the quest cards have animations of their own, so each is completed
    // separately.
    battlePassKeySlider->SetDooberSource(nullptr);
    battlePassKeySlider->CompleteAnimation();
    for (QuestModule* quest : questModules)
        quest->CompleteAnimation();
}

/// Keys of quests out of sight come at last, all together.
void MatchRewardsPanel::ForgetWhatWasShown() {
    MetagameManager& metagame = *gameManager.metagameManager;
    // Kept until the sequence is over, then emptied so that the next match shows only its own
    // progress.
    metagame.QuestProgressDeltas.Clear();
    if (metagame.QueuedBattlePassKeys > 0) battlePassKeySlider->AnimatePartialDelta(metagame.QueuedBattlePassKeys);
    metagame.QueuedBattlePassKeys = 0;
}

void MatchRewardsPanel::AppendReward(const Gain& gain, const char* title, int amount, int bonus) {
    const std::string number = gameManager.stringFormatManager->FormatInt(amount);
    gain.object->SetActive(true);
    // Compares addresses, so `gain` has to be the member itself and not a copy. 12 becomes "+12"
    // and 0 becomes "+0", but 0 medals stay "0"; a loss brings its own minus sign.
    const bool isGain = amount > 0 || (amount == 0 && &gain != &medals);  // medals can also be lost
    gain.reward->ShowReward(Translate(object, title), isGain ? "+" + number : number, bonus);
    AppendAppearance(gain.reward->object);
}

void MatchRewardsPanel::AppendNews(const Gain& gain, const std::string& news) {
    constexpr float SECONDS = 0.5F;
    // `gain` is one of the members and lives as long as the panel, so a reference will do; `news`
    // is often a temporary and is copied. The fade is started by the step and runs beside the
    // sequence, which only waits.
    animation
        .Call([&gain, news] {
            gain.reward->rewardTitle->SetText(news);
            gain.light->color.a = 0;
            FadeTo(*gain.light, 0.3F, SECONDS).SetLoops(2, Loop::BACK_AND_FORTH);
        })
        .Wait(SECONDS);
}

void MatchRewardsPanel::AppendExperience(const PlayerMatchResult& result, int levelUpKeys) {
    const auto now = static_cast<float>(gameManager.metagameManager->GetMetaXP());
    // The current total is taken to include this match already. With 1250 now and 200 added, the
    // bar counts from 1050 to 1250.
    const float before = std::max(0.0F, now - static_cast<float>(result.metaXPAdded));
    AppendReward(experience, "RoundEnd/PlayerLevel", result.metaXPAdded);
    playerLevelProgressUI->SetXPAmount(before, false);
    if (before != now) {
        animation.Append(Change(object, before, now, GROWING,
                                [this](float amount) { playerLevelProgressUI->SetXPAmount(amount, true); }));
    }
    if (levelUpKeys < 1) return;
    const std::string level = std::to_string(gameManager.metagameManager->GetMetaLevel());
    AppendNews(experience, Translate(object, "Rewards/LevelMessage", {{"newLevel", level}}));
}

void MatchRewardsPanel::AppendMedals(const PlayerMatchResult& result, int rankUpKeys) {
    const bool hasMedals = !Shared().IsDefenseMode() && !Shared().isPrivateRoom;  // neither brings any
    medals.object->SetActive(hasMedals);
    if (!hasMedals) return;
    // Medals can be lost. The reward then shows the negative number, but `gained` is 0, so the
    // badge stands at the current total and nothing is counted down.
    const int gained = std::max<int>(0, result.medalsAdded);
    const auto now =
        static_cast<float>(gameManager.metagameManager->GetMedalsForCharacterObjectType(result.characterType));
    const float before = std::max(0.0F, now - static_cast<float>(gained));
    AppendReward(medals, "RoundEnd/Medals", result.medalsAdded);
    characterRankUI->Show(before, false);
    medalSlider->object.SetActive(gained > 0 &&
                                  Shared().configurationManager->IsFlagEnabled(FeatureFlag::ENABLE_MEDAL_ROAD));
    if (gained == 0) return;
    animation.Append(
        Change(object, before, now, GROWING, [this](float amount) { characterRankUI->Show(amount, true); }));
    if (medalSlider->object.IsActive()) {
        // Has to be set before `AnimateDelta`, so the medals start from the number that was just
        // shown.
        medalSlider->SetDooberSource(&medals.reward->rewardAmountText->object);
        medalSlider->AnimateDelta(gained, animation);
    }
    if (rankUpKeys > 0) AppendNews(medals, Translate(object, "Rewards/RankUp"));
}

void MatchRewardsPanel::AppendKeys(const PlayerMatchResult& result, const Gifts& gifts, int keysOfQuests) {
    MetagameManager& metagame = *gameManager.metagameManager;
    const auto* season = metagame.GetActiveBattlePassEvent();
    battlePassKeySlider->object.SetActive(season);
    regularChestProgressUI->object.SetActive(!season);
    victoryKeys.object->SetActive(!season);
    const int giftKeys = gifts.levelUpKeys + gifts.rankUpKeys;
    // Outside a season, keys fill two chests, and those given for a level or rank are added to the
    // regular one. During a season all go to the one slider of the battle pass.
    if (!season) {
        AppendChest(keys, *regularChestProgressUI, KeyType::REGULAR, "RoundEnd/KeysForChest",
                    result.numChestKeysGranted + giftKeys, result.numChestKeysBonus);
        AppendChest(victoryKeys, *victoryChestProgressUI, KeyType::VICTORY, "VictoryKeys/Name",
                    result.numVictoryKeysGranted, result.numVictoryKeysBonus);
        return;
    }
    const int ofMatch = std::max(0, result.numChestKeysGranted - keysOfQuests);
    AppendReward(keys, "RoundEnd/KeysForSeason", ofMatch, result.numChestKeysBonus);
    // Everything the slider will receive, so that it can start from the value before the match.
    // With 12 granted, 5 of them from quests, a bonus of 3 and 10 for a new level, the queue is
    // 25. The flying keys below take 10 and then 7 + 3, which leaves 5 for the quests.
    metagame.QueuedBattlePassKeys = giftKeys + result.numChestKeysGranted + result.numChestKeysBonus;
    battlePassKeySlider->SetKeys(
        std::max(0, metagame.GetCurrentProgressionValue(*season) - metagame.QueuedBattlePassKeys), false);
    constexpr float UNTIL_COUNTED = 2;
    AppendFlyingKeys(gifts.levelUpKeys, experience.reward->rewardTitle->object, UNTIL_COUNTED);
    AppendFlyingKeys(gifts.rankUpKeys, medals.reward->rewardTitle->object, UNTIL_COUNTED);
    AppendFlyingKeys(ofMatch + result.numChestKeysBonus, keys.reward->rewardAmountText->object, 1);
}

void MatchRewardsPanel::AppendFlyingKeys(int count, SceneObject& source, float secondsUntilNext) {
    if (count < 1) return;
    animation
        .Call([this, count, &source] {
            battlePassKeySlider->SetDooberSource(&source);
            battlePassKeySlider->AnimatePartialDelta(count);
            gameManager.metagameManager->QueuedBattlePassKeys -= count;
        })
        .Wait(secondsUntilNext);
}

void MatchRewardsPanel::AppendChest(const Gain& gain, LevelProgressController& progress, KeyType keyType,
                                    const char* title, int amount, int bonus) {
    const KeyInventory& chest = gameManager.metagameManager->GetKeyInventory(keyType);
    // `earnedKeys` already includes `amount`. With 23 earned, 5 of them now, and 10 to a chest,
    // the bar starts at 18 % 10 = 8 and counts up to 13, past the end of that chest.
    // `keysForChest` must not be 0.
    const int before = std::max(0, chest.earnedKeys - amount) % chest.keysForChest;
    AppendReward(gain, title, amount, bonus);
    progress.SetLevelAndNextXP(0, chest.keysForChest, 0);
    progress.SetAmount(static_cast<float>(before));
    if (amount < 1) return;
    animation.Append(Change(object, static_cast<float>(before), static_cast<float>(before + amount), GROWING,
                            [&progress](float count) { progress.SetAmount(count); }));
}

void MatchRewardsPanel::AppendQuests(const std::vector<QuestModule::Model>& moved) {
    const QuestsInSight& sight = gameManager.screenManager->IsScreenSmall() ? SIGHT_ON_PHONES : USUAL_SIGHT;
    // The list points at cards inside the row, so it is emptied before they are destroyed.
    questModules.clear();
    questRow->DestroyChildren();
    quests->SetActive(!moved.empty());
    statistics->SetActive(moved.empty() || sight.besideStatistics);
    if (moved.empty()) return;
    // With three quests on a large screen, 1.8 cards fit, so the second is cut off at the edge and
    // hints at more. With exactly two, both fit in full.
    const float numInSight = moved.size() > sight.most ? sight.ofMany : static_cast<float>(moved.size());
    const auto& edges = questRow->Get<RowLayout>().padding;
    const float room = object.Rect().Width() - edges.left - edges.right;
    // A cut-off card still needs the gap before it, hence `ceil`: 1.8 cards have one gap. If the
    // room were 1000 and the gap 10, each card would be 990 / 1.8 = 550 wide.
    const float width = (room - style::GAP * (std::ceil(numInSight) - 1)) / numInSight;
    AppendAppearance(*quests);
    for (const QuestModule::Model& quest : moved) {
        SceneObject& place = questRow->Child("Quest");
        place.Add<LayoutSize>(width, std::nullopt);
        auto& card = place.Add<QuestModule>(quest);
        // The size is the index of this card, as it is added only below. With 1.8 in sight, cards
        // 0 and 1 are animated and card 2 is not; the keys still queued at the end are sent by
        // `ForgetWhatWasShown`.
        if (static_cast<float>(questModules.size()) < numInSight) {
            // The result of `Find` is used without a test, so each quest in `moved` must have its
            // entry in `QuestProgressDeltas`.
            card.AnimateDelta(*gameManager.metagameManager->QuestProgressDeltas.Find(card.QuestID()),
                              battlePassKeySlider, animation);
        }
        questModules.push_back(&card);
    }
}

}  // namespace zandrel
