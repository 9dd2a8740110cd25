/*
 * Merges two sources of marks for what is new, the account's tags and a local set, behind one
 * query and one signal. News from the backend is written into the account data, whose own signal
 * is passed on as NewTagsChanged; changes to the local set raise it directly. The local set is
 * emptied when the player leaves.
 */
#include "client/metagame/NewTagsManager.h"

#include <algorithm>

#include "accounts/DrovanBackendService.h"
#include "accounts/ServerResponseHandler.h"
#include "client/app/GameManager.h"
#include "client/metagame/MetagameManager.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

// Until the flag is set, the whole list counts as new: with five owned abilities of which one is
// tagged, the result is 5 before and 1 afterwards. An inventory not yet loaded gives 0.
int CountNew(const GameManager& hub, const char* flagOfList, bool (ConfigurationManager::*isOfList)(MetaID) const) {
    if (!hub.metagameManager->IsInventoryLoaded()) return 0;
    const ConfigurationManager& configuration = *hub.sharedGameManager->configurationManager;
    const UserAccountData& account = hub.backendService->userAccountData;
    const bool isListKnown = account.IsFlagSet(flagOfList);
    const auto isNew = [&](const InventoryItem& item) {
        return (configuration.*isOfList)(item.metaID) && (!isListKnown || account.HasNewTag(item.metaID));
    };
    return static_cast<int>(std::ranges::count_if(hub.metagameManager->GetMetagameInventory(), isNew));
}

}  // namespace

NewTagsManager::NewTagsManager(GameManager& hub)
    : ClientManager(hub),
      accountNews(hub.serverResponseHandler->NewTagChanged.Subscribe([this](const std::string& tag, bool isNew) {
          UserAccountData& account = gameManager.backendService->userAccountData;
          isNew ? account.AddNewTag(tag) : account.RemoveNewTag(tag);
      })),
      documents(
          hub.backendService->onAccountDetailsReceived.Subscribe([this](const DataWrapper&) { FollowAccount(); })),
      departures(hub.backendService->PlayerLeft.Subscribe([this] { localTags.clear(); })) {
    FollowAccount();
}

// Runs at construction and again whenever account details arrive; there is a single member for the
// subscription, so the new one takes the place of the former.
void NewTagsManager::FollowAccount() {
    accountTags =
        gameManager.backendService->userAccountData.NewTagsChanged().Subscribe([this] { NewTagsChanged.Raise(); });
}

bool NewTagsManager::HasNewTag(const std::string& tag) const {
    return localTags.contains(tag) || gameManager.backendService->userAccountData.HasNewTag(tag);
}

void NewTagsManager::AddLocalNewTag(const std::string& tag) {
    // Only a real change is announced, so adding a tag twice raises the signal once.
    if (localTags.insert(tag).second) NewTagsChanged.Raise();
}

void NewTagsManager::RemoveLocalNewTag(const std::string& tag) {
    if (localTags.erase(tag) > 0) NewTagsChanged.Raise();
}

void NewTagsManager::RemoveNewTag(const std::string& tag) {
    RemoveLocalNewTag(tag);
    RemoveAccountTag(tag);
}

void NewTagsManager::RemoveAccountTag(const std::string& tag) {
    UserAccountData& account = gameManager.backendService->userAccountData;
    if (account.HasNewTag(tag)) account.RemoveNewTag(tag);
}

int NewTagsManager::CountNewGuardians() const {
    return CountNew(gameManager, "hasSeenGuardiansList", &ConfigurationManager::IsCharacter);
}

int NewTagsManager::CountNewAbilities() const {
    return CountNew(gameManager, "hasSeenAbilitiesList", &ConfigurationManager::IsAbility);
}

}  // namespace zandrel
