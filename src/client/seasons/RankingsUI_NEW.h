#pragma once

#include <map>

#include "client/rewards/RewardSetUI.h"
#include "client/seasons/RankingData.h"
#include "client/ui/UIController.h"

namespace zandrel {

class ChoiceButtons;
class Countdown;
class LumoLocalizedText;
class ScrollView;
class Text;

/// The best players of the season, all together or with one guardian, and what their places are worth.
class RankingsUI_NEW final : public UIController {
public:
    static const Template LOOK;

    RankingsUI_NEW();

    void Show() override;
    /// Fills the board.
    void OnRankingDataArrived(const RankingData& data);

private:
    void Build();
    void BuildChoices(SceneObject& room);
    void BuildSeason(SceneObject& room);
    void AddChoice(ObjectType character);

    void ShowRankings(ObjectType character);
    void ClearList(const char* reason);
    /// Of those who get the same prize, or none.
    void AddGroup(const std::map<std::string, int>* prizes, int firstRank);
    void AddEntry(const RankingData::Entry& entry);
    static void AddRank(SceneObject& row, const RankingData::Entry& entry, float width);
    void AddGap();
    RewardSetUI::Prizes PrizesAsShown(const std::map<std::string, int>& prizes) const;

    ObjectType shown = ObjectType::UNINITIALIZED;
    ScrollView* choices = nullptr;
    ScrollView* list = nullptr;
    ChoiceButtons* whose = nullptr;
    std::vector<ObjectType> characters;  // of the choices
    Text* periodId = nullptr;
    Countdown* periodEnds = nullptr;
    Text* explanation = nullptr;
    LumoLocalizedText* emptyText = nullptr;  // why there is nobody
};

}  // namespace zandrel
