/*
 * Holds one account document as sets and a map in memory: the constructor reads it, the setters
 * change the copy and note in isDirty that there is something to save, and ToJson gives back what
 * is to be sent.
 */
#include "accounts/UserAccountData.h"

#include "schema/Names.h"

namespace zandrel {

namespace {

std::set<std::string> ReadSet(const DataWrapper& document, const std::string& name) {
    if (!document.ContainsKey(name)) return {};
    const auto texts = document.GetStringList(name);
    // Without a list under that name the set is empty; a text that is listed twice counts once.
    return texts ? std::set<std::string>(texts->begin(), texts->end()) : std::set<std::string>();
}

}  // namespace

UserAccountData::UserAccountData(const DataWrapper& document)
    : hasServerData(true), flags(ReadSet(document, "flags")), newTags(ReadSet(document, "newTags")) {
    if (document.ContainsKey("lastMatchData")) lastMatchData = document.GetChildData("lastMatchData");
    if (!document.ContainsKey("mutedPlayers")) return;
    if (const auto muted = document.GetChildData("mutedPlayers")) {
        for (const std::string& id : muted->GetKeys())
            mutedPlayerIdToName[id] = muted->GetString(id).value_or("");
    }
}

DataWrapper::Json UserAccountData::ToJson() const {
    DataWrapper::Json muted = DataWrapper::Json::array();
    // The names stay behind: only the ids go out, under another key than the one they were read
    // from.
    for (const auto& [id, name] : mutedPlayerIdToName)
        muted.push_back(id);
    return {{"flags", flags}, {"newTags", newTags}, {"mutedPlayerIds", std::move(muted)}};
}

void UserAccountData::SetFlag(const std::string& flag) {
    flags.insert(flag);
    isDirty = true;
}

void UserAccountData::RemoveFlag(const std::string& flag) {
    flags.erase(flag);
    isDirty = true;
}

bool UserAccountData::HasNewTag(MetaID item) const {
    return HasNewTag(NameOf(item));
}

void UserAccountData::AddNewTag(const std::string& tag) {
    newTags.insert(tag);
    isDirty = true;
    // Raised last, so that a listener finds the tag and isDirty already changed. Copies of this
    // object share the signal, since they share the pointer.
    newTagsChanged->Raise();
}

void UserAccountData::RemoveNewTag(const std::string& tag) {
    newTags.erase(tag);
    isDirty = true;
    newTagsChanged->Raise();
}

void UserAccountData::RemoveNewTag(MetaID item) {
    RemoveNewTag(NameOf(item));
}

bool UserAccountData::MutePlayer(const std::string& playerId, const std::string& playerName) {
    // emplace keeps an entry that is there: muting an id again under another name leaves the old
    // name and isDirty as they were, and answers false.
    const bool isNew = mutedPlayerIdToName.emplace(playerId, playerName).second;
    isDirty |= isNew;
    return isNew;
}

bool UserAccountData::UnmutePlayer(const std::string& playerId) {
    const bool wasMuted = mutedPlayerIdToName.erase(playerId) > 0;
    isDirty |= wasMuted;
    return wasMuted;
}

}  // namespace zandrel
