#pragma once

#include "QuestData.pb.h"

#include "backend/economy/Treasury.h"
#include "protocol/events/PlayerMatchResult.h"

namespace zandrel {

/// The quests of one account: handed out by day and by week, moved on by matches and upgrades.
class Quests {
public:
    explicit Quests(const Treasury::Surroundings& surroundings) : around(surroundings) {}

    /// Hands out what is due, and takes away what has run out. Some quests are for members of an alliance alone.
    void Deal(bool isInAlliance);

    /// One more for today. Gives the id of its group; refused when there is none that the player has not had.
    std::string DealAnother();

    /// Each of these gives the keys of what it has finished. Clients hear of all progress at once.
    int CountMatch(const PlayerMatchResult& result);
    int CountUpgrade() { return CountDeed(::QuestData::QUEST_GOAL_TYPE_UPGRADE_COUNT); }
    int CountAllianceReward() { return CountDeed(::QuestData::QUEST_GOAL_TYPE_ALLIANCE_REWARDS_COUNT); }
    /// Quests for those who paid count for everybody, and pay from the purchase on.
    int PayFinished(const std::string& seasonID);

private:
    using Quest = ::QuestData::QuestData;
    using Group = ::QuestData::QuestGroup;

    void PutAside(const std::string& groupID);
    void DealGroup(const Group& group, std::int64_t round, std::int64_t latestRound);
    Json Assign(const Quest& quest);
    bool CanBeDealt(const Quest& quest) const;
    template <class Progress>
    int Count(Progress progressOf);
    int CountDeed(::QuestData::QuestGoalType goal);
    std::string SeasonOf(const Group& group) const;
    bool IsPaid(const Group& group) const;

    Treasury::Surroundings around;
    bool isMember = false;
};

}  // namespace zandrel
