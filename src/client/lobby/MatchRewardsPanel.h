#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "client/app/ClientManager.h"
#include "core/OrderedMap.h"
#include "engine/animation/Sequence.h"
#include "engine/draw/Color.h"

namespace zandrel {

class KeysRewardedAd;
class LumoLocalizedText;
class ProgressBar;
class RewardSetUI;
class Text;
struct PlayerMatchResult;

/// What a match has brought: the player's own numbers, and how far keys, medals and experience have moved.
class MatchRewardsPanel final : public ClientManagerBehaviour {
public:
    MatchRewardsPanel();

    /// Whatever belongs to the match before.
    void Forget();
    /// The gifts came with new levels and ranks, and go by the names of `RewardSetUI`.
    void ShowRewardsForPMR(const PlayerMatchResult& result, const OrderedMap<std::string, int>& gifts, bool animate);
    /// Says why there is nothing to be won.
    void ShowRewardsForOfflineOrTrainingMatch(const char* reason);
    /// A score takes the place of the eliminations.
    void ShowStatistics(int rank, int eliminations, int itemsBuilt, const std::string& timeAlive,
                        std::optional<int> score);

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
    /// Where a level, or a step of the season, begins and ends.
    struct Stretch {
        int level = 0;
        std::int64_t from = 0;
        std::int64_t to = 1;
        bool countsAnew = false;  // the numbers begin at 0 with each
        float Share(std::int64_t value) const;
    };
    using StretchOf = std::function<Stretch(std::int64_t value)>;

    void Build();
    Gain AddGain(const char* picture, const char* title, const Color& color, bool hasLevel);
    /// `now` is what the player has with it.
    void Show(const Gain& gain, int amount, std::int64_t now, const StretchOf& stretchOf, bool animate) const;
    void ShowStretch(const Gain& gain, const Stretch& stretch, std::int64_t value) const;
    void ReachNextLevel(const Gain& gain, const Stretch& stretch, std::int64_t now) const;
    void ShowKeys(int amount, bool animate) const;
    /// Those that the match has moved, each with how far.
    void ShowQuests(bool animate);

    // Laid out by `Build`.
    Text* rankText = nullptr;
    Text* scoreText = nullptr;
    Text* eliminationsText = nullptr;
    Text* itemsBuiltText = nullptr;
    Text* timeAliveText = nullptr;
    Gain keys;
    Gain medals;
    Gain experience;
    KeysRewardedAd* keysForAdvert = nullptr;
    RewardSetUI* giftsForLevel = nullptr;
    SceneObject* statistics = nullptr;
    SceneObject* quests = nullptr;
    SceneObject* questRow = nullptr;  // in them, to be dragged
    SceneObject* messagePanel = nullptr;
    LumoLocalizedText* loginPromptText = nullptr;
    Sequence questProgress;
};

}  // namespace zandrel
