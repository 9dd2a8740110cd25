#include "client/metagame/NewTagsManager.h"

#include "accounts/DrovanBackendService.h"
#include "accounts/ServerResponseHandler.h"
#include "client/app/GameManager.h"

namespace zandrel {

NewTagsManager::NewTagsManager(GameManager& hub)
    : ClientManager(hub),
      accountNews(hub.serverResponseHandler->NewTagChanged.Subscribe(
          [this](const std::string&, bool) { NewTagsChanged.Raise(); }, 1)),
      documents(hub.backendService->onAccountDetailsReceived.Subscribe(
          [this](const DataWrapper&) { NewTagsChanged.Raise(); }, 1)) {}

bool NewTagsManager::HasNewTag(const std::string& tag) const {
    return localTags.contains(tag) || gameManager.backendService->userAccountData.HasNewTag(tag);
}

void NewTagsManager::AddLocalNewTag(const std::string& tag) {
    if (localTags.insert(tag).second) NewTagsChanged.Raise();
}

void NewTagsManager::RemoveNewTag(const std::string& tag) {
    if (!HasNewTag(tag)) return;
    localTags.erase(tag);
    gameManager.backendService->userAccountData.RemoveNewTag(tag);
    NewTagsChanged.Raise();
}

}  // namespace zandrel
