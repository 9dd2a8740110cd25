#pragma once

#include <cstdint>
#include <string>

#include "client/ui/DialogContent.h"

namespace zandrel {

class BasicButton;
class LayoutSize;
class ScrollView;
class Text;
struct AllianceDoc;

/// Who of the alliance won yesterday. Each of these wins brings keys to every member who fetches them today.
class AllianceRewardsContent final : public DialogContent {
public:
    static const Template LOOK;
    /// Of a list that is longer, only the first wins pay.
    static constexpr int MOST_REWARDS = 20;

    void Initialize(const AllianceDoc& alliance, std::int64_t lastCollectionTime);
    /// Only closes the dialog when there is nothing to collect.
    void CollectReward();

    // Laid out by the template.

    ScrollView* allianceMembersHolder = nullptr;
    LayoutSize* listSize = nullptr;
    BasicButton* button = nullptr;
    Text* comeBackTomorrowText = nullptr;

private:
    /// How many wins are paid.
    int ShowMembers(const AllianceDoc& alliance);
    static void ShowResult(GameManager& hub, const std::string& result, int keysGained);

    bool isRewardAvailable = false;
};

}  // namespace zandrel
