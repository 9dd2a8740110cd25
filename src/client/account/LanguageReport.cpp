#include "client/account/LanguageReport.h"

#include "accounts/DrovanBackendService.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "engine/scene/Scene.h"

namespace zandrel {

// A new language restarts the client, so it is told when the account is there again.
LanguageReport::LanguageReport(GameManager& hub)
    : ClientManager(hub),
      accounts(hub.backendService->UserDataLoaded.Subscribe(
          [this](const DataWrapper&) { gameManager.lumoLocalization.TrySendLanguageToBackend(); })),
      languages(hub.lumoLocalization.LanguageSent.Subscribe([this](const std::string& language) {
          DrovanBackendService& backend = *gameManager.backendService;
          if (backend.IsAuthenticatedForMeta()) backend.CallFunction("UpdateLanguage", {{"language", language}});
      })) {}

}  // namespace zandrel
