#include "client/account/LanguageReport.h"

#include <utility>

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
          next = language;
          Tell();
      })) {}

/// One after the other, since the one that comes last holds.
void LanguageReport::Tell() {
    DrovanBackendService& backend = *gameManager.backendService;
    if (isUnderWay || next.empty() || !backend.IsAuthenticatedForMeta()) return;
    isUnderWay = true;
    backend.CallFunction("UpdateLanguage", {{"language", std::exchange(next, "")}}, [this](const DataWrapper&) {
        isUnderWay = false;
        Tell();
    });
}

}  // namespace zandrel
