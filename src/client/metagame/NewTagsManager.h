#pragma once

#include <set>
#include <string>

#include "client/app/ClientManager.h"
#include "core/Signal.h"

namespace zandrel {

/// What the player has not looked at yet: quests, offers, items. The account knows most of it; some marks only last as
/// long as the client runs.
class NewTagsManager final : public ClientManager {
public:
    explicit NewTagsManager(GameManager& hub);

    bool HasNewTag(const std::string& tag) const;
    void AddLocalNewTag(const std::string& tag);
    /// The account may still know it as new.
    void RemoveLocalNewTag(const std::string& tag);
    /// The player has seen it.
    void RemoveNewTag(const std::string& tag);
    /// Only the mark that the account knows.
    void RemoveAccountTag(const std::string& tag);

    /// What the player has and has not looked at yet: all of it, until its list was opened once.
    int CountNewGuardians() const;
    int CountNewAbilities() const;

    Signal<> NewTagsChanged;

private:
    void FollowAccount();

    std::set<std::string> localTags;
    Subscription accountNews;
    Subscription documents;
    Subscription accountTags;
    Subscription departures;
};

}  // namespace zandrel
