#pragma once

#include <functional>
#include <string>

#include "core/OrderedMap.h"
#include "schema/Types.h"

namespace zandrel {

class DataWrapper;

/// How far the player is with a quest, and what was drawn for it.
struct QuestUserData {
    int progressValue = 0;
    int targetValue = 0;  // 0: as the quest says
    MetaID GuardianMetaID = MetaID::UNINITIALIZED;
    MetaID AbilityMetaID = MetaID::UNINITIALIZED;
    std::string GameMode;  // declared name; empty for none
    bool isCompleted = false;
};

/// The quests that were handed out together.
struct UserQuestGroupData {
    std::string QuestGroupID;
    OrderedMap<std::string, QuestUserData> Quests;

    using Filter = std::function<bool(const std::string& questID, const std::string& gameMode)>;
    static UserQuestGroupData Read(const std::string& groupID, const DataWrapper& group, const Filter& isVisible);
};

}  // namespace zandrel
