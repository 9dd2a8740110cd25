#pragma once

#include <string>

#include "client/app/ClientManager.h"
#include "core/Ref.h"
#include "core/Signal.h"
#include "engine/animation/Sequence.h"
#include "engine/scene/SceneObject.h"
#include "schema/Messages.h"

namespace zandrel {

class Countdown;
class ProgressBar;
class Text;

/// How many keys are missing to the next tier of the season, and how many rewards wait there.
class BattlePassKeySlider final : public ClientManagerBehaviour {
public:
    /// Has a good shape at 260 × 56.
    explicit BattlePassKeySlider(Vector2 size);

    /// At home it also counts what can still be taken of the last season.
    bool countsLastSeason = false;

    /// Without a call it shows the season that runs.
    void SetEventData(const ::EventData::EventData* event, bool isPreviousEvent);
    void SetKeys(int keys, bool isAnimating);

    /// From where gained keys fly here; none: they do not fly.
    void SetDooberSource(SceneObject* source) { dooberSource = source; }
    /// The last keys that were gained.
    void AnimateDelta(int delta, float delay = 0);
    /// The next of those that `MetagameManager::QueuedBattlePassKeys` still holds back; who calls this takes them off.
    void AnimatePartialDelta(int delta, float delay = 0);
    void CompleteAnimation();

    const std::string& EventID() const { return eventID; }

    void OnCreated() override;
    void OnEnabled() override { Refresh(); }
    void OnDisabled() override;

private:
    void Refresh();
    void RefreshTiers(int keys);
    void AnimateNewTotal(int startKeys, int targetKeys, float delay);
    int CountClaimable() const;
    void ShowClaimable(int claimable);

    const ::EventData::EventData* eventData = nullptr;
    std::string eventID;
    bool isPrevious = false;
    Ref<SceneObject> dooberSource;

    // The tier that the player is in. After the last one the last stretch comes again and again.
    int currentTierKeys = 0;
    int nextTierKeys = -1;  // -1: not known yet
    int currentTierIndex = 0;
    int nextTierIndex = -1;
    int repetitions = 0;  // of the last tier, that were claimed

    Text* currentTierText = nullptr;
    Text* nextTierText = nullptr;
    Text* keysText = nullptr;
    ProgressBar* bar = nullptr;
    SceneObject* key = nullptr;
    SceneObject* claimBadge = nullptr;
    Text* claimBadgeText = nullptr;
    Sequence newTotal;
    std::vector<Subscription> news;
};

}  // namespace zandrel
