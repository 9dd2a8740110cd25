/*
 * Hands out quests to one account, counts their progress and returns the keys they earn; nothing
 * here adds these keys to the account. Deal turns the time into a round for each group, and
 * DealGroup hands out new quests when that round changes. What it replaces goes through PutAside
 * into the notes, from where a corrected clock brings it back. CountMatch and CountDeed both feed
 * Count, which moves finished quests from activeQuests to completedQuests and marks those that
 * wait for the paid track. PayFinished takes these marks off later.
 */
#include "backend/economy/Quests.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "Configuration.pb.h"

#include "backend/GameRules.h"
#include "backend/Times.h"
#include "backend/accounts/Accounts.h"
#include "backend/accounts/Changes.h"
#include "backend/economy/Seasons.h"
#include "backend/matches/MatchOutcome.h"
#include "core/CompleteTable.h"
#include "core/Random.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/RoomModes.h"
#include "schema/DateText.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

using ::QuestData::QuestGoalType;
using Requirement = ::QuestData::QuestRequirement;

// The match result is keyed by ability type, not by meta id, so the id is translated first. An
// ability that was not used has no entry and counts as 0.
double UsesOf(MetaID ability, const PlayerMatchResult& result, const GameRules& rules) {
    const auto use = result.abilitiesUsed.find(rules.Configuration().GetAbilityType(ability));
    return use == result.abilitiesUsed.end() ? 0 : use->second.numUses;
}

/// What moves a goal: a match by so much, or nothing but deeds at home, which call `CountDeed`.
struct Goal {
    QuestGoalType type;
    double (*ofMatch)(const PlayerMatchResult&) = nullptr;
};

// A goal without a function gets 0 from a match. The ability goal has none because it needs the
// quest and its state as well as the result, so CountMatch handles it before it looks here.
constexpr Goal GOALS[] = {
    {QuestGoalType::QUEST_GOAL_TYPE_NONE},
    {QuestGoalType::QUEST_GOAL_TYPE_WIN_COUNT, [](const PlayerMatchResult& match) { return IsWon(match) ? 1.0 : 0.0; }},
    {QuestGoalType::QUEST_GOAL_TYPE_UPGRADE_COUNT},
    {QuestGoalType::QUEST_GOAL_TYPE_ABILITY_COUNT},  // `UsesOf` that one
    {QuestGoalType::QUEST_GOAL_TYPE_ENEMY_COUNT, [](const PlayerMatchResult& match) { return 1.0 * match.numKills; }},
    {QuestGoalType::QUEST_GOAL_TYPE_DAMAGE, [](const PlayerMatchResult& match) { return 1.0 * match.damageDone; }},
    {QuestGoalType::QUEST_GOAL_TYPE_HEAL, [](const PlayerMatchResult& match) { return 1.0 * match.healAmount; }},
    {QuestGoalType::QUEST_GOAL_TYPE_CRATE_COUNT,
     [](const PlayerMatchResult& match) { return 1.0 * match.numCratesOpened; }},
    {QuestGoalType::QUEST_GOAL_TYPE_CREEP_COUNT,
     [](const PlayerMatchResult& match) { return 1.0 * match.numCreepKills; }},
    {QuestGoalType::QUEST_GOAL_TYPE_TOP_HALF_RANK,
     [](const PlayerMatchResult& match) { return IsInUpperHalf(match) ? 1.0 : 0.0; }},
    {QuestGoalType::QUEST_GOAL_TYPE_GOLD, [](const PlayerMatchResult& match) { return 1.0 * match.numGoldCollected; }},
    {QuestGoalType::QUEST_GOAL_TYPE_BUILD_COUNT,
     [](const PlayerMatchResult& match) { return 1.0 * match.numItemsBuilt; }},
    {QuestGoalType::QUEST_GOAL_TYPE_ALLIANCE_REWARDS_COUNT},
};

/// Whether the match was played as the quest asks.
bool Fits(const PlayerMatchResult& result, const ::QuestData::QuestData& quest, const Json& state,
          const GameRules& rules) {
    const MetaID guardian = rules.Configuration().GetMetaID(result.characterType);
    const std::string mode = Declared(result.modeID);
    // All requirements must hold together, and a quest without any fits each match. For the random
    // ones the pick that Assign stored in the state is compared, not the quest itself.
    return std::ranges::all_of(quest.requirements(), [&](const Requirement& requirement) {
        switch (requirement.req_case()) {
            case Requirement::kQuestRequirementGameMode:
                return requirement.questrequirementgamemode().mode() == mode;
            case Requirement::kQuestRequirementRandomGameMode:
                return state.value("gameMode", "") == mode;
            case Requirement::kQuestRequirementGuardian:
                return requirement.questrequirementguardian().metaid() == guardian;
            case Requirement::kQuestRequirementRandomGuardian:
                return state.value("guardianMetaId", 0) == guardian;
            case Requirement::kQuestRequirementOnTeam:
                return result.teamSize > 1;
            // Requirements that do not restrict the match pass here, such as those for an ability:
            // CountMatch takes account of them by counting the uses of that ability.
            default:
                return true;
        }
    });
}

// An ability that the quest names comes before one that Assign picked. The result is 0 when there
// is neither.
MetaID AbilityOf(const ::QuestData::QuestData& quest, const Json& state) {
    for (const Requirement& requirement : quest.requirements()) {
        if (requirement.has_questrequirementability()) return requirement.questrequirementability().metaid();
    }
    return static_cast<MetaID>(state.value("abilityMetaId", 0));
}

/// Nobody can look at what has gone.
void ForgetNewTags(Account& account, const Json& group) {
    // The tags must already be an array, since get_ref throws on any other type.
    auto& tags = account.document["newTags"].get_ref<Json::array_t&>();
    for (const char* quests : {"activeQuests", "completedQuests"}) {
        for (const auto& [id, state] : group.at(quests).items())
            std::erase(tags, Json(id));
    }
}

}  // namespace

// --- Handing out ----------------------------------------------------------------------------------------------------

void Quests::Deal(bool isInAlliance) {
    // Kept for CanBeDealt, which DealAnother uses too. Until Deal has run, the player counts as
    // one without an alliance.
    isMember = isInAlliance;
    const std::int64_t today = around.now / MS_PER_DAY;
    const std::int64_t latestDay = around.span.latest / MS_PER_DAY;
    const auto* season = RunningSeason(around.rules, around.now);
    std::set<std::string> current;
    // Without a season nothing is dealt, not even daily groups, and nothing is put aside: quests
    // already handed out stay as they are.
    if (!season) return;
    for (const Group& group : around.rules.Configuration().Configuration().questgroups()) {
        const auto& frame = group.timeframe();
        if (frame.has_questtimeframedaily()) {
            current.insert(group.id());
            DealGroup(group, today, latestDay);
        } else if (frame.questtimeframeseason().eventid() == season->id()) {
            current.insert(group.id());
            // Rounds of a season count from its first day. If that is day 20000 and the rate is 7,
            // day 20016 gives 16 / 7 = round 2, which lasts until day 20020.
            const std::int64_t firstDay = FromDateText(season->startdate()).value_or(0) / MS_PER_DAY;
            const std::int64_t rate = frame.questtimeframeseason().refreshrate();
            DealGroup(group, (today - firstDay) / rate, (latestDay - firstDay) / rate);
        }
    }
    // The ids are collected first because PutAside erases from the very object that this loop
    // walks through.
    std::vector<std::string> over;
    for (const auto& [id, group] : around.account.document["questGroups"].items()) {
        if (!current.contains(id)) over.push_back(id);
    }
    if (over.empty()) return;
    // Older leftovers make room for the groups that end now. This runs before PutAside, or it
    // would drop what has just been put there, as those ids are not current either.
    Json& before = around.account.notes["questsBefore"];
    for (auto group = before.begin(); group != before.end();)
        group = current.contains(group.key()) ? std::next(group) : before.erase(group);
    for (const std::string& id : over)
        PutAside(id);
}

/// Should the clock come back, it was wrong, and they go on.
void Quests::PutAside(const std::string& groupID) {
    Json& groups = around.account.document["questGroups"];
    const auto group = groups.find(groupID);
    if (group == groups.end()) return;
    ForgetNewTags(around.account, *group);
    // The quests are kept together with the round they were dealt for, because DealGroup brings
    // them back for that round alone. Each group has one such place, so this overwrites what was
    // there.
    around.account.notes["questsBefore"][groupID] = {{"round", around.account.notes["questRounds"].value(groupID, -1)},
                                                     {"quests", std::move(*group)}};
    groups.erase(group);
}

// Does nothing while the group's round is still good. Otherwise it puts the present quests aside,
// then either brings back those of the same round or deals one new quest for each slot.
void Quests::DealGroup(const Group& group, std::int64_t round, std::int64_t latestRound) {
    Json& lastRounds = around.account.notes["questRounds"];
    const std::int64_t last = lastRounds.value(group.id(), std::int64_t{-1});
    // A clock that was set back brings nothing twice, and one that was wrong does not lock the player out.
    Json& groups = around.account.document["questGroups"];
    // With 104 as the latest round, a last round of 105 is still believed and its quests stay. A
    // last round of 110 is more than one ahead, so the player gets quests for the present round
    // again.
    if (round <= last && last <= latestRound + 1 && groups.contains(group.id())) return;
    // This has to be a copy made before PutAside, which writes the present quests to the same
    // place.
    const Json before = around.account.notes["questsBefore"].value(group.id(), Json::object());
    PutAside(group.id());
    // PutAside reads the old round from here, so the new one must not be written any earlier.
    lastRounds[group.id()] = round;
    // Say the clock jumped from round 100 to 105 and came back: the quests of round 100 return
    // with their progress, and those of 105 now lie aside. Nothing is tagged as new a second time.
    if (before.value("round", std::int64_t{-1}) == round) {
        groups[group.id()] = before["quests"];
        return;
    }

    std::map<int, std::vector<const Quest*>> bySlot;
    for (const Quest& quest : group.quests()) {
        // A slot enters the map with its first quest that can be dealt, so the pick below has at
        // least one to choose from. A slot with nothing but alliance quests stays empty for
        // players without an alliance.
        if (CanBeDealt(quest)) bySlot[quest.slot()].push_back(&quest);
    }
    Json active = Json::object();
    for (const auto& [slot, quests] : bySlot) {
        const Quest& quest = *around.random.PickByWeight(quests, [](const Quest* one) { return one->weight(); });
        active[quest.id()] = Assign(quest);
        around.changes.NewTag(around.account, quest.id());
    }
    groups[group.id()] = {{"activeQuests", active}, {"completedQuests", Json::object()}};
}

// Takes the first daily group, in the order of the configuration, that has a quest left. The slot
// does not matter here, so a group may hold two quests of one slot. The round is not touched, and
// the extra quest goes with the others when the group is next dealt.
std::string Quests::DealAnother() {
    for (const Group& group : around.rules.Configuration().Configuration().questgroups()) {
        const auto state = around.account.document["questGroups"].find(group.id());
        if (!group.timeframe().has_questtimeframedaily() || state == around.account.document["questGroups"].end())
            continue;
        std::vector<const Quest*> others;
        for (const Quest& quest : group.quests()) {
            // Finished quests count as dealt too, or the same one could be earned twice in a
            // round.
            const bool wasDealt =
                (*state)["activeQuests"].contains(quest.id()) || (*state)["completedQuests"].contains(quest.id());
            if (!wasDealt && CanBeDealt(quest)) others.push_back(&quest);
        }
        if (others.empty()) continue;
        const Quest& quest = *around.random.PickByWeight(others, [](const Quest* one) { return one->weight(); });
        (*state)["activeQuests"][quest.id()] = Assign(quest);
        around.changes.NewTag(around.account, quest.id());
        return group.id();
    }
    throw Refusal("NotNow");
}

bool Quests::CanBeDealt(const Quest& quest) const {
    return isMember || quest.goal().goaltype() != QuestGoalType::QUEST_GOAL_TYPE_ALLIANCE_REWARDS_COUNT;
}

// Settles the random parts of a quest once and stores them in its state, so that later matches are
// measured against the same guardian, ability or mode.
Json Quests::Assign(const Quest& quest) {
    Json state{{"progressValue", 0}};
    // Guardians and abilities come from what the account owns, so that the player is able to
    // fulfil the quest.
    const auto pickOwned = [&](const std::vector<MetaID>& items) {
        std::vector<MetaID> owned;
        std::ranges::copy_if(items, std::back_inserter(owned), [&](MetaID item) { return around.account.Owns(item); });
        return around.random.Pick(owned);
    };
    for (const Requirement& requirement : quest.requirements()) {
        if (requirement.has_questrequirementrandomguardian()) {
            state["guardianMetaId"] = pickOwned(around.rules.Guardians());
        } else if (requirement.has_questrequirementrandomability()) {
            state["abilityMetaId"] = pickOwned(around.rules.Abilities());
        } else if (requirement.has_questrequirementrandomgamemode()) {
            // Who is new knows the first mode alone.
            const Json& modes = around.rules.Numbers().at("questModes");
            const bool isNew = around.account.RoundsPlayed() < around.rules.Numbers().at("firstMatches").get<int>();
            state["gameMode"] = isNew ? modes.front() : around.random.Pick(modes);
        }
    }
    return state;
}

// --- Counting -------------------------------------------------------------------------------------------------------

/// Whose paid track opens the group; of one that is for each day, that of the season that runs.
std::string Quests::SeasonOf(const Group& group) const {
    if (!group.timeframe().has_questtimeframedaily()) return group.timeframe().questtimeframeseason().eventid();
    const auto* season = RunningSeason(around.rules, around.now);
    return season ? season->id() : "";
}

// Groups that need no paid track are open to everybody. For the others the season's record
// decides, and a missing record means not paid.
bool Quests::IsPaid(const Group& group) const {
    if (!group.requirespaidtrack()) return true;
    const Json& events = around.account.document.at("events");
    const auto record = events.find(SeasonOf(group));
    return record != events.end() && record->at("paid").get<bool>();
}

// Asks progressOf for each active quest how far it moves. Groups and quests are walked as the
// configuration lists them, so an active quest that is no longer listed stays where it is.
template <class Progress>
int Quests::Count(Progress progressOf) {
    Json& groups = around.account.document["questGroups"];
    Json news = Json::object();
    int keys = 0;
    for (const Group& group : around.rules.Configuration().Configuration().questgroups()) {
        const auto state = groups.find(group.id());
        if (state == groups.end()) continue;
        Json& active = (*state)["activeQuests"];
        for (const Quest& quest : group.quests()) {
            const auto assigned = active.find(quest.id());
            if (assigned == active.end()) continue;
            const int before = (*assigned)["progressValue"];
            const int target = quest.goal().targetcount();
            // Clamping before rounding keeps a huge value within int and a negative one from
            // taking progress away. With a target of 500 and 450 done, 120 more gives min(500,
            // 570) = 500, and the quest is finished.
            const double progress = std::clamp<double>(progressOf(quest, *assigned), 0, target);
            const int after = std::min(target, before + static_cast<int>(std::lround(progress)));
            if (after == before) continue;
            (*assigned)["progressValue"] = after;
            news[quest.id()] = std::to_string(after);
            if (after < target) continue;
            // The mark must be set before the state is copied to the completed quests, because
            // PayFinished looks for it there.
            if (IsPaid(group)) {
                keys += quest.rewardkeycount();
            } else {
                (*assigned)["isUnpaid"] = true;
            }
            (*state)["completedQuests"][quest.id()] = *assigned;
            active.erase(assigned);
        }
    }
    // One change carries the progress of all groups, and none is sent when nothing moved.
    if (!news.empty()) around.changes.Quests(news);
    return keys;
}

int Quests::CountMatch(const PlayerMatchResult& result) {
    return Count([&](const Quest& quest, const Json& state) {
        // A match that does not fit gives 0, which Count takes as no change.
        if (!Fits(result, quest, state, around.rules)) return 0.0;
        const QuestGoalType goal = quest.goal().goaltype();
        if (goal == QuestGoalType::QUEST_GOAL_TYPE_ABILITY_COUNT)
            return UsesOf(AbilityOf(quest, state), result, around.rules);
        const auto progress = CompleteTable<GOALS, &Goal::type>()[goal].ofMatch;
        return progress ? progress(result) : 0.0;
    });
}

// Each active quest with this goal moves by one. Its requirements are not looked at, since there
// is no match to hold them against.
int Quests::CountDeed(QuestGoalType goal) {
    return Count([goal](const Quest& quest, const Json&) { return quest.goal().goaltype() == goal ? 1.0 : 0.0; });
}

int Quests::PayFinished(const std::string& seasonID) {
    int keys = 0;
    Json& groups = around.account.document["questGroups"];
    for (const Group& group : around.rules.Configuration().Configuration().questgroups()) {
        const auto state = groups.find(group.id());
        // A daily group belongs to the season that runs now, so its quests pay here only when that
        // is the season asked for.
        if (state == groups.end() || SeasonOf(group) != seasonID) continue;
        for (const Quest& quest : group.quests()) {
            const auto done = (*state)["completedQuests"].find(quest.id());
            // Erasing the mark is also the test for it: erase gives 0 when there was none. A
            // second call therefore finds nothing and pays nothing.
            if (done == (*state)["completedQuests"].end() || done->erase("isUnpaid") == 0) continue;
            keys += quest.rewardkeycount();
        }
    }
    return keys;
}

}  // namespace zandrel
