#pragma once

#include <cstdint>
#include <string>

#include "client/app/ClientManager.h"
#include "core/Signal.h"
#include "engine/animation/Sequence.h"
#include "engine/draw/Color.h"

namespace zandrel {

class KeysRewardedAd;
class LumoLocalizedText;
class ProgressBar;
class Text;
struct PlayerMatchResult;

/// What a match has brought: the player's own numbers, and how far keys, medals and experience have moved.
class MatchRewardsPanel final : public ClientManagerBehaviour {
public:
    MatchRewardsPanel();

    /// The keys are those that came with new levels and ranks.
    void ShowRewardsForPMR(const PlayerMatchResult& result, int levelUpKeys, int rankUpKeys, bool animate);
    /// Says why there is nothing to be won.
    void ShowRewardsForOfflineOrTrainingMatch(const char* reason);
    void ShowStatistics(int rank, int eliminations, int itemsBuilt, const std::string& timeAlive);

private:
    /// One thing that grows.
    struct Gain {
        SceneObject* object = nullptr;
        LumoLocalizedText* title = nullptr;
        Text* amount = nullptr;
        ProgressBar* bar = nullptr;
        Text* progress = nullptr;
        Text* level = nullptr;  // none where there are no levels
    };
    /// What the next step takes, and what the player has by now.
    struct Stretch {
        std::int64_t needed = 1;
        std::int64_t now = 0;
        float Share(std::int64_t value) const;
    };

    void Build();
    Gain AddGain(const char* picture, const char* title, const Color& color, bool hasLevel);
    void Show(const Gain& gain, int amount, const Stretch& stretch, bool animate) const;
    void ShowKeys(int amount, bool animate) const;
    Stretch KeysForNextReward() const;
    /// Those that the match has moved, each with how far.
    void ShowQuests(bool animate);

    // Laid out by `Build`.
    Text* rankText = nullptr;
    Text* eliminationsText = nullptr;
    Text* itemsBuiltText = nullptr;
    Text* timeAliveText = nullptr;
    Gain keys;
    Gain medals;
    Gain experience;
    KeysRewardedAd* keysForAdvert = nullptr;
    SceneObject* statistics = nullptr;
    SceneObject* quests = nullptr;
    SceneObject* messagePanel = nullptr;
    LumoLocalizedText* loginPromptText = nullptr;
    Sequence questProgress;
};

}  // namespace zandrel
