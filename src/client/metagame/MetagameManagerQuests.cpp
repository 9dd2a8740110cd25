/*
 * Keeps the player's quests in step with the account and with reported progress, and looks up
 * quest definitions in the configured content. Definitions come from Content(), while the player's
 * state lies in userQuestGroupDatas; the two are joined by quest id. Reading groups and taking in
 * progress both end by rebuilding two indices, by item and by mode, which hold only unfinished
 * quests, and by raising QuestsChanged. QuestProgressDeltas keeps the gains of the latest progress
 * report until a newly read state contradicts them.
 */
#include "Configuration.pb.h"
#include "EventData.pb.h"
#include "QuestData.pb.h"

#include "accounts/DataWrapper.h"
#include "client/app/GameManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/NewTagsManager.h"
#include "core/LoggerBase.h"
#include "core/Text.h"
#include "rules/match/SharedGameManager.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

using Quest = ::QuestData::QuestData;

template <class Key>
void AddTo(OrderedMap<Key, std::vector<std::string>>& index, const Key& key, const std::string& questID) {
    std::vector<std::string>* quests = index.Find(key);
    if (quests) {
        quests->push_back(questID);
    } else {
        index.Set(key, {questID});
    }
}

}  // namespace

void MetagameManager::ParseUserQuestDatas(const DataWrapper& document) {
    // Without quest groups in the document the groups and indices of the last reading stay in
    // force, and QuestsChanged is not raised.
    if (!document.ContainsKey("questGroups")) return;
    const auto groups = document.GetChildData("questGroups");
    if (!groups) return;
    userQuestGroupDatas.Clear();
    for (const std::string& id : groups->GetKeys()) {
        if (const auto group = groups->GetChildData(id)) ReadQuestGroup(id, *group);
    }
    // A new day has other quests, or the same ones from the beginning.
    for (const auto& [id, delta] : QuestProgressDeltas) {
        const QuestUserData* state = FindAssignedQuest(id);
        // Progress cannot be smaller than what was just gained of it: a delta of 4 on a quest that
        // now stands at 1 belongs to an earlier assignment and goes, while at 6 it stays.
        if (!state || state->progressValue < delta) QuestProgressDeltas.Erase(id);
    }
    UpdateMetaIdsToActiveQuestIds();
}

void MetagameManager::ReadQuestGroup(const std::string& groupID, const DataWrapper& group) {
    // A missing activeQuests is only logged; the group is read all the same and replaces what was
    // stored under its id.
    if (!group.ContainsKey("activeQuests")) {
        Log().Warn("UserQuestData questGroupID {0} no activeQuests, raw:\n{1}", groupID, group.AsJSONString());
    }
    const auto isVisible = [this](const std::string& id, const std::string& mode) { return IsQuestVisible(id, mode); };
    userQuestGroupDatas.Set(groupID, UserQuestGroupData::Read(groupID, group, isVisible));
}

void MetagameManager::UpdateQuestGroupData(const std::string& groupID, const DataWrapper& group) {
    ReadQuestGroup(groupID, group);
    UpdateMetaIdsToActiveQuestIds();
}

const Quest* MetagameManager::FindQuestData(const std::string& questID) const {
    for (const auto& group : Content().questgroups()) {
        for (const Quest& quest : group.quests()) {
            if (quest.id() == questID) return &quest;
        }
    }
    return nullptr;
}

bool MetagameManager::IsQuestGroupLocked(const std::string& groupID) {
    const auto& groups = Content().questgroups();
    const auto group = std::ranges::find(groups, groupID, [](const auto& other) { return other.id(); });
    // A group that the content does not know, or that needs no paid track, is not locked. A season
    // timeframe names the event whose paid track counts; otherwise it is the active battle pass,
    // and without one the group is locked.
    if (group == groups.end() || !group->requirespaidtrack()) return false;
    const auto& frame = group->timeframe();
    if (frame.has_questtimeframeseason()) return !IsEventPaidTrackUnlocked(frame.questtimeframeseason().eventid());
    const ::EventData::EventData* season = GetActiveBattlePassEvent();
    return !season || !IsEventPaidTrackUnlocked(season->id());
}

std::vector<std::string> MetagameManager::GetNewTagQuestIds() const {
    std::vector<std::string> ids;
    for (const auto& group : Content().questgroups()) {
        for (const Quest& quest : group.quests()) {
            if (gameManager.newTagsManager->HasNewTag(quest.id())) ids.push_back(quest.id());
        }
    }
    return ids;
}

// A positive target in the player's state overrides the one of the definition, so a stored 0 with
// a configured 10 gives 10.
int MetagameManager::GetQuestGoalTargetCount(const Quest& quest, const QuestUserData& state) {
    return state.targetValue > 0 ? state.targetValue : quest.goal().targetcount();
}

bool MetagameManager::IsQuestVisible(const std::string& questID, const std::string& gameMode) const {
    // With simplified controls only quests for the royale mode are shown. A mode handed in decides
    // alone; otherwise the first game mode requirement of the definition does, and a quest that is
    // unknown or has none stays visible.
    if (!Shared().useSimplifiedControls) return true;
    const std::string onlyMode = Declared(NetworkGameMode::ROYALE_MODE);
    if (!gameMode.empty()) return gameMode == onlyMode;
    const Quest* quest = FindQuestData(questID);
    if (!quest) return true;
    for (const auto& requirement : quest->requirements()) {
        if (requirement.has_questrequirementgamemode()) {
            return requirement.questrequirementgamemode().mode() == onlyMode;
        }
    }
    return true;
}

void MetagameManager::UpdateMetaIdsToActiveQuestIds() {
    metaIdsToActiveQuestIds.Clear();
    modesToActiveQuestIds.Clear();
    const ::EventData::EventData* season = GetActiveBattlePassEvent();
    const bool isPaid = season && IsEventPaidTrackUnlocked(season->id());
    for (const auto& group : Content().questgroups()) {
        const UserQuestGroupData* state = userQuestGroupDatas.Find(group.id());
        // The state of a paid group is kept but not indexed while the track is locked, so its
        // quests appear once it is unlocked and this runs again.
        if (!state || (group.requirespaidtrack() && !isPaid)) continue;
        for (const Quest& quest : group.quests()) {
            const QuestUserData* assigned = state->Quests.Find(quest.id());
            if (assigned && !assigned->isCompleted) IndexQuest(quest, *assigned);
        }
    }
    QuestsChanged.Raise();
}

void MetagameManager::IndexQuest(const Quest& quest, const QuestUserData& state) {
    using Requirement = ::QuestData::QuestRequirement;
    MetaID item = MetaID::UNINITIALIZED;
    std::string mode;
    // Later requirements overwrite earlier ones, and the random kinds take their value from the
    // player's state. An item outranks a mode: a quest asking for an ability in a certain mode is
    // indexed by the ability only.
    for (const Requirement& requirement : quest.requirements()) {
        switch (requirement.req_case()) {
            case Requirement::kQuestRequirementAbility:
                item = requirement.questrequirementability().metaid();
                break;
            case Requirement::kQuestRequirementGuardian:
                item = requirement.questrequirementguardian().metaid();
                break;
            case Requirement::kQuestRequirementRandomAbility:
                item = state.AbilityMetaID;
                break;
            case Requirement::kQuestRequirementRandomGuardian:
                item = state.GuardianMetaID;
                break;
            case Requirement::kQuestRequirementGameMode:
                mode = requirement.questrequirementgamemode().mode();
                break;
            case Requirement::kQuestRequirementRandomGameMode:
                mode = state.GameMode;
                break;
            default:
                break;
        }
    }
    if (item != MetaID::UNINITIALIZED) {
        AddTo(metaIdsToActiveQuestIds, item, quest.id());
    } else if (!mode.empty()) {
        AddTo(modesToActiveQuestIds, mode, quest.id());
    }
}

QuestUserData* MetagameManager::FindAssignedQuest(const std::string& questID) {
    for (auto& [id, group] : userQuestGroupDatas) {
        if (QuestUserData* quest = group.Quests.Find(questID)) return quest;
    }
    return nullptr;
}

void MetagameManager::UpdateQuests(const std::map<std::string, std::string>& progressByQuest) {
    QuestProgressDeltas.Clear();
    for (const auto& [id, text] : progressByQuest) {
        const auto progress = ParseNumber<int>(text);
        if (!progress) {
            Log().Warn("MetagameManager.UpdateQuests could not parse progressValue {0} (expected integer), questID {1}",
                       text, id);
            continue;
        }
        QuestUserData* state = FindAssignedQuest(id);
        if (!state) continue;
        // The gain has to be taken before the progress is overwritten: from 3 to a reported 5 the
        // delta is 2. With a target of 5 the quest is then completed and drops out of the indices
        // below.
        QuestProgressDeltas.Set(id, *progress - state->progressValue);
        state->progressValue = *progress;
        const Quest* quest = FindQuestData(id);
        if (quest && *progress >= GetQuestGoalTargetCount(*quest, *state)) state->isCompleted = true;
    }
    UpdateMetaIdsToActiveQuestIds();
}

}  // namespace zandrel
