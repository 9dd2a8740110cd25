#pragma once

#include <vector>

#include "client/quests/QuestModule.h"
#include "client/ui/UIController.h"
#include "core/Signal.h"
#include "engine/animation/Sequence.h"

namespace zandrel {

class Countdown;
class BattlePassKeySlider;
class ScrollView;
class ChoiceButtons;
class PageArrows;

/// Opens the quests at one of them.
struct QuestsDataModel final : UIModel {
    explicit QuestsDataModel(std::string focus = {}) : focusQuestID(std::move(focus)) {}

    std::string focusQuestID;
};

/// The quests of the day, and beside them those of the season: for everybody, or for who has bought its pass.
class QuestsController final : public UIController {
public:
    static const Template LOOK;
    static constexpr float SECONDS_TO_QUEST = 0.75F;

    QuestsController();

    void OnCreated() override;
    void Show() override;
    void Hide() override;
    void OnLateFrame() override;

private:
    void Build();
    void BuildSeasonHeader(SceneObject& panel);

    void UpdateQuestGroups();
    void AddQuests(const ::QuestData::QuestGroup& group, const UserQuestGroupData& state);
    void DropSurplusOfDay();
    float WidthOfColumn();
    void ShowSeasonQuests(bool ofPaidTrack);
    QuestModule& AddModule(SceneObject& column, const QuestModule::Model& model);
    void OnModuleTouched(QuestModule& module);
    void UpdateTimeLeftText();
    /// When those of the season come anew; its end where they never do.
    std::int64_t NextSeasonQuests(const ::EventData::EventData& season, std::int64_t end) const;
    Routine AnimateProgress(std::string focusID);
    void HoldKeysBack();
    /// What has moved, until its turn comes.
    void ShowAsBefore();
    /// With the one that the player came for: those of the day, of the season, and of its pass.
    std::vector<std::string> FindMoved(const std::string& focusID) const;
    /// Those of the pass have a page of their own. None when the quest is not to be seen.
    QuestModule* TurnTo(const std::string& questID);
    void Animate(QuestModule& module);
    QuestModule* FindModule(const std::string& questID) const;
    /// Of the road, where the quest is the first in sight.
    float PositionOf(const QuestModule& module) const;

    std::vector<QuestModule::Model> dailyModels;
    std::vector<QuestModule::Model> seasonModels;
    std::vector<QuestModule::Model> paidTrackModels;
    const ::QuestData::QuestGroup* seasonQuestGroup = nullptr;  // of the player's own
    bool showsPaidTrack = false;                                // also when the player comes back
    std::vector<QuestModule*> modules;
    Sequence progress;
    RoutineHandle showing;

    SceneObject* dailyColumn = nullptr;
    ScrollView* seasonRoad = nullptr;
    float measuredWidth = 0;  // of the road
    PageArrows* arrows = nullptr;
    BattlePassKeySlider* keySlider = nullptr;
    ChoiceButtons* tracks = nullptr;
    Countdown* dailyTime = nullptr;
    Countdown* seasonTime = nullptr;
    SceneObject* emptyMessage = nullptr;
    std::vector<Subscription> news;
};

}  // namespace zandrel
