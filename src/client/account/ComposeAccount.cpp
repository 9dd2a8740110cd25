#include "Configuration.pb.h"

#include "accounts/CustomMetricsManager.h"
#include "accounts/DrovanBackendService.h"
#include "accounts/UserStateManager.h"
#include "client/account/AccountNotices.h"
#include "client/account/AccountOpener.h"
#include "client/app/ClientServices.h"
#include "client/app/Compose.h"
#include "client/app/GameManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/NewTagsManager.h"
#include "engine/platform/Application.h"
#include "engine/platform/Device.h"
#include "engine/scene/Scene.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

void ComposeMetrics(GameManager& hub) {
    const ClientServices& services = hub.services;
    hub.customMetricsManager = hub.Make<CustomMetricsManager>(
        services.http, services.addresses, hub.GetClock(), hub.Log(),
        CustomMetricsManager::Device{services.device.Model(), services.device.OperatingSystem(),
                                     services.application ? services.application->Version() : ""});
}

}  // namespace

void ComposeAccount(GameManager& hub) {
    const ClientServices& services = hub.services;
    auto* notices = hub.Make<AccountNotices>(hub);
    ComposeMetrics(hub);
    hub.userStateManager = hub.Make<UserStateManager>(hub.Log());
    hub.serverResponseHandler = hub.Make<ServerResponseHandler>(*hub.userStateManager, hub.Log());
    hub.firebaseManager = hub.Make<FirebaseManager>(
        FirebaseManager::Surroundings{hub.scene.arrivals, services.http, hub.GetClock(), hub.Log(), services.addresses,
                                      *notices, services.profileFolder});
    const auto& configuration = hub.sharedGameManager->configurationManager->Configuration();
    hub.backendService = hub.Make<DrovanBackendService>(DrovanBackendService::Surroundings{
        *hub.firebaseManager, *hub.serverResponseHandler, *hub.customMetricsManager, *notices, services.settings,
        hub.Log(), configuration.version(), configuration.hash32()});

    DrovanBackendService& backend = *hub.backendService;
    hub.customMetricsManager->canSend = [&backend] { return backend.IsUserDataLoaded(); };
    hub.customMetricsManager->send = [&backend](const CustomMetricsManager::Json& events) {
        backend.CallFunction("LogEvents", {{"events", events}});
    };
    hub.metagameManager->FollowBackend();
    hub.newTagsManager = hub.Make<NewTagsManager>(hub);
    // Messages change what the account holds, so that has to be known first.
    backend.UserDataLoaded.Add([&hub](const DataWrapper&) { hub.firebaseManager->OpenInbox(); });
    hub.object.Child("Account").Add<AccountOpener>();
}

}  // namespace zandrel
