#pragma once

#include <functional>
#include <string>
#include <vector>

#include "client/app/ClientManager.h"
#include "client/metagame/UserQuestGroupData.h"
#include "engine/animation/Sequence.h"
#include "engine/scene/SceneObject.h"
#include "protocol/NetworkRoomMode.h"
#include "schema/Messages.h"

namespace zandrel {

class BattlePassKeySlider;
class Image;
class MetagameManager;
class ProgressBar;
class Text;

/// One quest: what to do, how far the player is, and the keys for it.
class QuestModule final : public ClientManagerBehaviour {
public:
    struct Model {
        const ::QuestData::QuestData* questData = nullptr;
        QuestUserData userData;
        /// It belongs to a season pass that is not bought.
        bool isLocked = false;

        /// None for one that is still open.
        int GetKeysEarned() const;
    };

    /// Those that the last match has moved, in the order of `CompareQuestModules`.
    static std::vector<Model> FindMoved(MetagameManager& metagame);
    /// Locked ones come last, and before them the finished ones first.
    static bool CompareQuestModules(const Model& first, const Model& second);

    explicit QuestModule(Model shown);

    const std::string& QuestID() const;
    bool IsCompleted() const { return model.userData.isCompleted; }
    bool IsLocked() const { return model.isLocked; }

    /// As it was before the last match.
    void ShowBefore(int delta);
    /// What the last match has brought, as a part of a screen's sequence. The keys of a quest that this completes fly
    /// to the slider.
    void AnimateDelta(int delta, BattlePassKeySlider* slider, Sequence& sequence);
    void CompleteAnimation();

    /// The player has touched it: it leads to what the quest asks for.
    std::function<void()> touched;
    /// Chooses the guardian, ability or mode of the quest; false when there is none to choose.
    bool ChooseWhatItAsksFor();

private:
    void Build();
    void BuildPicture();
    void BuildReward();
    void SetProgressValue(float value);
    void ShowAsCompleted(bool isDone);

    /// The guardian or ability of its first condition.
    MetaID RequiredItem() const;
    /// That of its first condition; `UNINITIALIZED` when any will do, or for a name that no mode has.
    NetworkRoomMode RequiredMode() const;
    /// Of all conditions, the last; empty when any will do.
    std::string NamedMode() const;
    bool ChooseMode(NetworkRoomMode mode) const;
    std::string GetGoalText() const;
    /// The guardian whom its text names, else the ability: of several, the last.
    MetaID NamedItem() const;
    std::string GetLocalizedName(MetaID item) const;

    Model model;
    int targetCount = 1;
    Image* ground = nullptr;
    Text* words = nullptr;
    Text* progressText = nullptr;
    ProgressBar* progressBar = nullptr;
    Text* rewardText = nullptr;
    SceneObject* checkMark = nullptr;
};

}  // namespace zandrel
