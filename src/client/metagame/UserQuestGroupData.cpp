/*
 * Builds a group of quests from the account's document by reading its active and its completed
 * quests into one table. The list that a quest stands in decides whether it counts as completed.
 * Quests that the caller's filter turns down are left out.
 */
#include "client/metagame/UserQuestGroupData.h"

#include "accounts/DataWrapper.h"

namespace zandrel {

namespace {

QuestUserData ReadQuest(const DataWrapper& quest, bool isCompleted) {
    const auto item = [&](const char* name) { return static_cast<MetaID>(quest.GetNumberOrDefault(name, 0)); };
    return {.progressValue = static_cast<int>(quest.GetNumber("progressValue")),
            .targetValue = static_cast<int>(quest.GetNumberOrDefault("targetValue", 0)),
            .GuardianMetaID = item("guardianMetaId"),
            .AbilityMetaID = item("abilityMetaId"),
            .GameMode = quest.GetStringOrDefault("gameMode", "").value_or(""),
            .isCompleted = isCompleted};
}

}  // namespace

UserQuestGroupData UserQuestGroupData::Read(const std::string& groupID, const DataWrapper& group,
                                            const Filter& isVisible) {
    UserQuestGroupData read;
    read.QuestGroupID = groupID;
    const auto readAll = [&](const char* name, bool areCompleted) {
        const auto quests = group.ContainsKey(name) ? group.GetChildData(name) : std::nullopt;
        if (!quests) return;
        for (const std::string& id : quests->GetKeys()) {
            const auto quest = quests->GetChildData(id);
            if (!quest) continue;
            // Read before the filter is asked, because the filter needs the game mode as well as
            // the id.
            const QuestUserData userData = ReadQuest(*quest, areCompleted);
            if (isVisible(id, userData.GameMode)) read.Quests.Set(id, userData);
        }
    };
    readAll("activeQuests", false);
    // Comes second so that a quest standing in both lists ends up as completed.
    readAll("completedQuests", true);
    return read;
}

}  // namespace zandrel
