/*
 * Builds the account side of the client and ties it together on the hub. ComposeAccount makes the
 * services in the order in which they need each other, has FeedMetrics connect the metrics, and
 * then adds what follows the account. The managers it only uses, such as startupManager,
 * sharedGameManager, metagameManager and questions, have to be on the hub before. From then on the
 * work is done in callbacks, and AccountOpener sets off the sign-in from its OnFrame.
 */
#include <utility>

#include "accounts/ABConfigManager.h"
#include "accounts/CustomMetricsManager.h"
#include "accounts/DrovanBackendService.h"
#include "accounts/UserStateManager.h"
#include "client/account/AccountNotices.h"
#include "client/account/AccountOpener.h"
#include "client/account/AccountQuestions.h"
#include "client/account/BanNotificationManager.h"
#include "client/account/EngagementManager.h"
#include "client/account/GoogleAccount.h"
#include "client/account/LanguageReport.h"
#include "client/account/ProgramNews.h"
#include "client/account/RefreshManager.h"
#include "client/account/SignInReport.h"
#include "client/account/SingularManager.h"
#include "client/app/AssetLoader.h"
#include "client/app/ClientServices.h"
#include "client/app/Compose.h"
#include "client/app/GameManager.h"
#include "client/connection/LocalServerManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/ModeRotationManager.h"
#include "client/metagame/NewTagsManager.h"
#include "client/metagame/PlayerMatchResultManager.h"
#include "client/questions/Questions.h"
#include "client/startup/ClientConfigManager.h"
#include "client/startup/StartupManager.h"
#include "client/ui/UIManager.h"
#include "core/Names.h"
#include "engine/scene/Scene.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

void SendEvents(GameManager& hub, const CustomMetricsManager::Json& events) {
    // The reply comes after this function has returned, so the callback holds its own copy of the
    // events for the log.
    hub.backendService->CallFunction("LogEvents", {{"events", events}}, [&hub, events](const DataWrapper& reply) {
        if (DrovanBackendService::IsSuccess(reply)) return;
        // An error is logged together with the events, any other failure without them. Neither is
        // sent again from here.
        DrovanBackendService::IsError(reply) ? hub.Log().Warn("LogEvent: Error: events: {0}", events.dump())
                                             : hub.Log().Warn("LogEvent: Fail");
    });
}

/// Events are collected longer than one client lasts, and sent by whichever is there.
void FeedMetrics(GameManager& hub) {
    CustomMetricsManager& metrics = *hub.customMetricsManager;
    DrovanBackendService& backend = *hub.backendService;
    // These callbacks refer to the hub and its backend, so they may be called only while both
    // exist.
    metrics.SetClient(
        CustomMetricsManager::Client{.isSignedIn = [&backend] { return backend.IsAuthenticatedForMeta(); },
                                     .isAccountLoaded = [&backend] { return backend.IsUserDataLoaded(); },
                                     .send = [&hub](const auto& events) { SendEvents(hub, events); },
                                     .uiState = [&hub] { return std::string(NameOf(hub.uiManager->uiState)); }});
    // Events may have been collected before anyone was signed in, so each change of the sign-in is
    // a moment to try sending them.
    backend.onAuthStateChanged.Add([&metrics] { metrics.AttemptSendEvents(false); });
    // The lambda is mutable because it carries isFirst from one call to the next.
    backend.UserDataLoaded.Add([&hub, isFirst = true](const DataWrapper&) mutable {
        // The exchange has to stand on the left of the &&, so that the first load uses it up in
        // any state. If that load comes outside the lobby and a second one inside it, nothing is
        // logged.
        const bool hasLobbyWaited = std::exchange(isFirst, false) && hub.gameState == GameState::LOBBY;
        if (hasLobbyWaited) hub.customMetricsManager->LogEvent("loading/lobby_interactable", {}, true);
    });
    hub.assetLoader.CallAfterAddressablesInit([&metrics] { metrics.LogEvent("performance/addressables_init"); });
    hub.serverResponseHandler->SessionCounted.Add([&metrics](int count) { metrics.SetSessionCount(count); });
    hub.serverResponseHandler->UserPropertyChanged.Add(
        [&metrics](const std::string& name, const std::string& property) {
            // The property goes to both: the analytics and the metrics' own record.
            metrics.analytics.SetUserProperty(name, property);
            metrics.SetUserProperty(name, property);
        });
}

}  // namespace

void ComposeAccount(GameManager& hub) {
    const ClientServices& services = hub.services;
    // Made first, since the Firebase manager and the backend service are both handed a reference
    // to it.
    auto* notices = hub.Make<AccountNotices>(hub);
    // Borrowed from the startup manager instead of made here, so events from before this point are
    // in the same place.
    hub.customMetricsManager = &hub.startupManager.Metrics();
    hub.userStateManager = hub.Make<UserStateManager>(hub.Log());
    // Takes the user state from the line above, and is itself needed by the two-way split of
    // settings below and by the backend service.
    hub.serverResponseHandler = hub.Make<ServerResponseHandler>(*hub.userStateManager, hub.Log());
    hub.abConfigManager = hub.Make<ABConfigManager>(*hub.serverResponseHandler, hub.programNews.links, hub.Log());
    hub.firebaseManager = hub.Make<FirebaseManager>(
        FirebaseManager::Surroundings{hub.scene.arrivals, services.http, hub.GetClock(), hub.Log(), services.addresses,
                                      *notices, services.profileFolder, hub.startupManager.clientInstanceId});
    const auto& configuration = hub.sharedGameManager->configurationManager->Configuration();
    // Comes after the managers it is given by dereferencing the hub's pointers; moved further up,
    // it would follow pointers that are not set yet.
    hub.backendService = hub.Make<DrovanBackendService>(DrovanBackendService::Surroundings{
        *hub.firebaseManager, *hub.serverResponseHandler, *hub.customMetricsManager, *notices, services.settings,
        hub.Log(), hub.scene.arrivals, hub.GetClock(), configuration});

    DrovanBackendService& backend = *hub.backendService;
    // Reads customMetricsManager, backendService and serverResponseHandler from the hub, so all
    // three have to be set by now.
    FeedMetrics(hub);
    // This manager and the two after it exist already; they are connected here because the backend
    // service does not exist any earlier.
    hub.metagameManager->FollowBackend();
    hub.playerMatchResultManager->FollowAccount();
    hub.localServerManager->results.FollowAccount();
    hub.configManager = hub.Make<ClientConfigManager>(hub);
    // The flag is asked once, at this point, and its answer is given to the constructor.
    hub.modeRotationManager = hub.Make<ModeRotationManager>(
        configuration,
        hub.sharedGameManager->configurationManager->IsFlagEnabled(ConfigurationManager::Flag::ENABLE_MODE_ROTATION),
        *hub.abConfigManager, hub.GetClock());
    hub.newTagsManager = hub.Make<NewTagsManager>(hub);
    // Messages change what the account holds, so that has to be known first.
    backend.UserDataLoaded.Add([&hub](const DataWrapper&) { hub.firebaseManager->OpenInbox(); });
    hub.Make<SignInReport>(hub);
    // Subscribes to the backend service in its constructor, so it cannot be made before that.
    hub.Make<AccountQuestions>(hub);
    // Its OnCreated subscribes to the account details, which again needs the backend service.
    hub.banNotificationManager = &hub.object.Add<BanNotificationManager>();
    hub.googleAccount = &hub.object.Add<GoogleAccount>();
    hub.singularManager = &hub.object.Add<SingularManager>();
    hub.Make<LanguageReport>(hub);
    hub.Make<RefreshManager>(hub);
    hub.questions->FollowScreens(hub);
    // Sets off the sign-in from OnFrame and not from here, so the subscribers above are in place
    // before the first account details arrive.
    hub.object.Child("Account").Add<AccountOpener>();
    hub.object.Child("Engagement").Add<EngagementManager>();
}

}  // namespace zandrel
