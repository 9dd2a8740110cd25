#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "client/app/ClientManager.h"
#include "client/metagame/KeyInventory.h"
#include "client/quests/QuestModule.h"
#include "client/rewards/RewardSetUI.h"
#include "core/Signal.h"
#include "engine/animation/Sequence.h"
#include "engine/draw/Color.h"

namespace zandrel {

class BattlePassKeySlider;
class Image;
class KeysRewardedAd;
class LevelProgressController;
class LumoLocalizedText;
class MedalSlider;
class RankBadgeUI_NEW;
class RewardElementUI;
class Text;
struct PlayerMatchResult;

/// What a match has brought: the player's own numbers, and one after the other how far experience, medals, keys and
/// quests have moved.
class MatchRewardsPanel final : public ClientManagerBehaviour {
public:
    /// What came with new levels and ranks.
    struct Gifts {
        int levelUpKeys = 0;
        int rankUpKeys = 0;
        RewardSetUI::Prizes others;
    };

    MatchRewardsPanel();

    void OnFrame() override;
    void OnDisabled() override;

    /// Whatever belongs to the match before.
    void HideRewards();
    void ShowRewardsForPMR(const PlayerMatchResult& result, const Gifts& gifts);
    /// Says why there is nothing to be won.
    void ShowRewardsForOfflineOrTrainingMatch(const char* reason);
    /// A score takes the place of the eliminations.
    void ShowStatistics(int rank, int eliminations, int itemsBuilt, const std::string& timeAlive,
                        std::optional<int> score);

    /// All is there, and the player can go on.
    Signal<> Shown;
    /// After all, at the wish of who has read that the server does not answer.
    Signal<> SignedIn;

private:
    /// One thing that grows: how much it was, and below it how far it is now.
    struct Gain {
        SceneObject* object = nullptr;
        RewardElementUI* reward = nullptr;
        SceneObject* room = nullptr;
        Image* light = nullptr;  // behind its words
    };

    void Build();
    Gain AddGain(const char* picture, const Color& color);
    LevelProgressController& AddChestProgress(const Gain& gain, const char* picture) const;
    void BuildQuests();
    void BuildMessage();
    Routine SignIn();

    // Each adds its part to the sequence.

    /// Its place is kept until then.
    void AppendAppearance(SceneObject& part);
    void AppendReward(const Gain& gain, const char* title, int amount, int bonus = 0);
    void AppendExperience(const PlayerMatchResult& result, int levelUpKeys);
    void AppendMedals(const PlayerMatchResult& result, int rankUpKeys);
    /// In place of what the line is called, when something new was reached.
    void AppendNews(const Gain& gain, const std::string& news);
    /// The keys that quests bring are handed over by their cards.
    void AppendKeys(const PlayerMatchResult& result, const Gifts& gifts, int keysOfQuests);
    void AppendFlyingKeys(int count, SceneObject& source, float secondsUntilNext);
    void AppendChest(const Gain& gain, LevelProgressController& progress, KeyType keyType, const char* title,
                     int amount, int bonus);
    void AppendQuests(const std::vector<QuestModule::Model>& moved);
    void CompleteAnimation();
    void ForgetWhatWasShown();

    // Laid out by `Build`.
    Text* rankText = nullptr;
    Text* scoreText = nullptr;
    Text* eliminationsText = nullptr;
    Text* itemsBuiltText = nullptr;
    Text* timeAliveText = nullptr;
    Gain experience;
    Gain medals;
    Gain keys;
    Gain victoryKeys;  // for chests of their own while there is no season
    LevelProgressController* playerLevelProgressUI = nullptr;
    RankBadgeUI_NEW* characterRankUI = nullptr;
    MedalSlider* medalSlider = nullptr;
    BattlePassKeySlider* battlePassKeySlider = nullptr;
    LevelProgressController* regularChestProgressUI = nullptr;
    LevelProgressController* victoryChestProgressUI = nullptr;
    KeysRewardedAd* keysForAdvert = nullptr;
    RewardSetUI* giftsForLevel = nullptr;
    SceneObject* statistics = nullptr;
    SceneObject* quests = nullptr;
    SceneObject* questRow = nullptr;  // in them, to be dragged
    SceneObject* messagePanel = nullptr;
    LumoLocalizedText* loginPromptText = nullptr;
    SceneObject* retryButton = nullptr;

    std::vector<QuestModule*> questModules;
    Sequence animation;
    std::uint64_t firstFrame = 0;  // of the animation
};

}  // namespace zandrel
