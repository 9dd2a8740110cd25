/*
 * Handles links to private rooms in both directions. On each frame it looks for a room parameter
 * in the link the program was opened with, waits until the player is free, and then joins that
 * room once. For invitations it builds a plain link to the current room, has a web service shorten
 * it if one is configured, and remembers the result by room. The link then goes to the device's
 * share function, or to a dialog for copying if the device has none to offer.
 */
#include "client/lobby/PrivateRoomLinkManager.h"

#include "accounts/ABConfigManager.h"
#include "accounts/CustomMetricsManager.h"
#include "accounts/DrovanBackendService.h"
#include "accounts/FirebaseManager.h"
#include "client/account/BanNotificationManager.h"
#include "client/account/ProgramNews.h"
#include "client/account/WebPages.h"
#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/connection/GameServerManager.h"
#include "client/lobby/PrivateGameDialogs.h"
#include "client/people/People.h"
#include "client/people/TeamStart.h"
#include "client/tutorial/TutorialManager.h"
#include "client/ui/DialogManager.h"
#include "core/Format.h"
#include "engine/platform/Device.h"
#include "engine/scene/Scene.h"

namespace zandrel {

namespace {

// This is the name of the link parameter that OnFrame looks for. GetPrivateRoomInviteDeeplink
// writes the same word into the links it makes, so the two have to change together.
constexpr const char* ROOM = "room";
constexpr const char* PACKAGE = "com.darizivoveve.zandrel";
constexpr const char* SCHEME = "tirnvo";

}  // namespace

PrivateRoomLinkManager::PrivateRoomLinkManager() : calls(gameManager.services.http) {}

// --- Into a friend's room --------------------------------------------------------------------------------------------

/// Nothing else is going on, and who has an account has a name, too.
bool PrivateRoomLinkManager::IsFree() const {
    const DrovanBackendService& backend = *gameManager.backendService;
    const TutorialManager& tutorials = *gameManager.tutorialManager;
    // A registered account without a name still has to choose one, so the link waits. A player
    // without a registered account is not held up by this.
    const bool isNameless = backend.IsAuthenticatedWithRegisteredAccount() && backend.GetUserName().empty();
    // A player who has told the team they are ready is about to start with it and is not pulled
    // into another room.
    const bool isReady = gameManager.people->teamStart->GetPlayReadyButtonState() == PlayReadyButtonState::READY;
    return !isReady && gameManager.gameState == GameState::LOBBY && backend.IsUserDataLoaded() && !isNameless &&
           tutorials.IsInitialized() && !tutorials.IsTutorialActive() && !gameManager.dialogManager->IsDialogShowing();
}

void PrivateRoomLinkManager::OnFrame() {
    DeepLinkManager& links = gameManager.programNews.links;
    const auto room = links.Parameters().find(ROOM);
    // A parameter can be present without a value, as in "?room", and counts as no request, just
    // like an empty one.
    const bool isAsked = room != links.Parameters().end() && !room->second.value_or("").empty();
    // While the player is busy the parameter stays where it is, so the request is looked at again
    // on the next frame and is not lost.
    if (!isAsked || !IsFree()) return;
    // The code is copied first, because removing the parameter leaves the iterator room invalid.
    const std::string code = *room->second;
    links.RemoveParameter(ROOM);  // once
    Log().Warn("OnAuthStateChanged room deeplink is set on app start, attempt to join {0}", code);
    // The parameter is already gone by now, so for a banned player the link is used up and the
    // refusal is not repeated on the next frame.
    if (!gameManager.banNotificationManager->RefuseWhileBanned()) ConnectToPrivateRoom(code);
}

void PrivateRoomLinkManager::ConnectToPrivateRoom(const std::string& code) {
    const bool isRegistered = gameManager.backendService->IsAuthenticatedWithRegisteredAccount();
    // The event is logged before the answer is known, so it counts attempts, including those that
    // end with a problem.
    gameManager.customMetricsManager->LogEvent(
        "private_room/join_invite",
        EventParameters().Add("registered_user", std::int64_t{isRegistered}).Add("force_room_name", code), true);
    // An empty problem means that the room was found. Otherwise it is the id of a text to show.
    gameManager.gameServerManager->JoinPrivateRoom(code, [this](const std::string& problem) {
        if (problem.empty()) return gameManager.ConnectForPlay();
        gameManager.dialogManager->Tell("Lobby/PrivateGame", problem);
    });
}

// --- For friends -----------------------------------------------------------------------------------------------------

std::string PrivateRoomLinkManager::GetPrivateRoomInviteDeeplink() const {
    // The room id is encoded so that characters with a meaning in addresses, such as "&" or "#",
    // do not cut the parameter short.
    return gameManager.webPages.game + "/?room=" + EncodeForAddress(gameManager.gameServerManager->RoomID());
}

bool PrivateRoomLinkManager::GetDynamicLinkPrefixAndApiKey(std::string& dynamicLinkPrefix, std::string& service) const {
    dynamicLinkPrefix = gameManager.abConfigManager->GetString("link_prefix", "");
    service = gameManager.abConfigManager->GetString("link_service", "");
    // Both settings are needed. With no prefix, or with something that is not a web address as the
    // service, the caller falls back to the plain link.
    return !dynamicLinkPrefix.empty() && IsWebAddress(service);
}

void PrivateRoomLinkManager::GetPrivateRoomInviteDynamicLink(std::function<void(const std::string&)> onLink) {
    const std::string room = gameManager.gameServerManager->RoomID();
    // For a known room onLink runs before this method returns; after a request it runs later.
    // Callers have to cope with both.
    if (const auto known = cachedLinks.find(room); known != cachedLinks.end()) return onLink(known->second);
    const std::string deepLink = GetPrivateRoomInviteDeeplink();
    std::string dynamicLinkPrefix;
    std::string service;
    if (!GetDynamicLinkPrefixAndApiKey(dynamicLinkPrefix, service)) {
        Log().Warn(
            "GetPrivateRoomInviteDynamicLink DynamicLink prefix is not set up on {0}, using normal deeplink: {1}",
            gameManager.firebaseManager->Host().address, deepLink);
        // The plain link is not remembered, so a later call looks at the configuration again.
        return onLink(deepLink);
    }
    // The package name fills both the apn and the ibi parameter, which is why {1} appears twice.
    const std::string longLink = Format("{0}/?apn={1}&ibi={1}&isi={2}&ius={3}&link={4}", dynamicLinkPrefix, PACKAGE,
                                        gameManager.webPages.appleStoreID, SCHEME, deepLink);
    const nlohmann::json question{{"longDynamicLink", longLink}, {"suffix", {{"option", "SHORT"}}}};
    // The reply may come when the player has already gone to another room, so the callback carries
    // its own copies of the room and the long link and does not ask for the current room again.
    calls.PostJson(service, question.dump(), "",
                   [this, room, longLink, onLink = std::move(onLink)](const HttpReply& reply) {
                       // A status other than 200 gives an empty answer, which is not an object and
                       // so takes the same way as a reply without a usable shortLink.
                       const auto answer = reply.status == 200 ? ReadJson(reply.body) : nlohmann::ordered_json();
                       const auto link = answer.is_object() ? answer.find("shortLink") : answer.end();
                       const bool isShort = link != answer.end() && link->is_string();
                       if (!isShort) {
                           Log().Warn("RequestShortLink error - code {0}, isNetworkError {1}, text {2}", reply.status,
                                      reply.status == 0, reply.body);
                       }
                       // On failure the long link is stored in place of a short one. It leads to
                       // the same room, the caller gets a link either way, and the service is not
                       // asked again for this room.
                       onLink(cachedLinks[room] = isShort ? link->get<std::string>() : longLink);
                   });
}

void PrivateRoomLinkManager::OnShared(const std::string& app) const {
    // The device can report a share without naming an app, and then there is nothing to log.
    if (app.empty()) return;
    gameManager.customMetricsManager->LogEvent(
        "private_room/send_invite",
        EventParameters().Add("native_share_app", app).Add("force_room_name", gameManager.gameServerManager->RoomID()),
        true);
}

void PrivateRoomLinkManager::ShowInviteLink() {
    GetPrivateRoomInviteDynamicLink([this](const std::string& link) {
        const SceneObject& hub = gameManager.object;
        const std::string subject = Translate(hub, "InGame/PrivateRoom/ShareInviteSubject");
        const std::string message =
            Translate(hub, "InGame/PrivateRoom/ShareInviteMessage",
                      {{"playerName", gameManager.GetPlayerNameForConnection()}, {"link", link}});
        // A returned value, even an empty name, means that the device has taken care of the
        // sharing. The dialog is for devices that return none.
        if (const auto app = gameManager.services.device.Share(subject, message)) return OnShared(*app);
        gameManager.dialogManager
            ->ShowFramed<PrivateGameInviteDialogContent>(Translate(hub, "InGame/PrivateRoom/InviteLink"))
            .SetInviteLink(link);
    });
}

}  // namespace zandrel
