#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>

#include "accounts/DataWrapper.h"
#include "core/Signal.h"
#include "schema/Types.h"

namespace zandrel {

/// What the client itself changes in the player's account: flags, marks for what is new, and who is muted.
class UserAccountData {
public:
    UserAccountData() = default;
    /// From the account's document.
    explicit UserAccountData(const DataWrapper& document);

    /// As "SaveUserData" takes it.
    DataWrapper::Json ToJson() const;
    /// It was read from a document, and not made for whoever has none yet.
    bool HasServerData() const { return hasServerData; }
    /// Who took part in it, and what was said.
    std::optional<DataWrapper> lastMatchData;
    /// There are changes that the backend does not know.
    bool isDirty = false;

    bool IsFlagSet(const std::string& flag) const { return flags.contains(flag); }
    void SetFlag(const std::string& flag);
    void RemoveFlag(const std::string& flag);

    /// What the player has not looked at yet: names of items, or whatever else the backend names.
    const std::set<std::string>& GetNewTags() const { return newTags; }
    bool HasNewTag(const std::string& tag) const { return newTags.contains(tag); }
    bool HasNewTag(MetaID item) const;
    void AddNewTag(const std::string& tag);
    void RemoveNewTag(const std::string& tag);
    void RemoveNewTag(MetaID item);
    /// Of this document: the next one tells others.
    Signal<>& NewTagsChanged() const { return *newTagsChanged; }

    /// Ids and names.
    const std::map<std::string, std::string>& GetMutedPlayers() const { return mutedPlayerIdToName; }
    bool IsPlayerMuted(const std::string& playerId) const { return mutedPlayerIdToName.contains(playerId); }
    /// False when nothing changed.
    bool MutePlayer(const std::string& playerId, const std::string& playerName);
    bool UnmutePlayer(const std::string& playerId);

private:
    bool hasServerData = false;
    std::set<std::string> flags;
    std::set<std::string> newTags;
    std::shared_ptr<Signal<>> newTagsChanged = std::make_shared<Signal<>>();
    std::map<std::string, std::string> mutedPlayerIdToName;
};

}  // namespace zandrel
