#include "client/lobby/PrivateRoomLinkManager.h"

#include "accounts/DrovanBackendService.h"
#include "client/account/ProgramNews.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/connection/GameServerManager.h"
#include "client/ui/DialogManager.h"
#include "engine/scene/Scene.h"

namespace zandrel {

namespace {

constexpr const char* ROOM = "room";

}  // namespace

PrivateRoomLinkManager::PrivateRoomLinkManager(GameManager& hub) : ClientManager(hub) {
    subscriptions.push_back(hub.backendService->UserDataLoaded.Subscribe(
        [this](const DataWrapper&) { ConnectToPrivateRoomWhenPossible(); }));
    subscriptions.push_back(
        hub.GameStateChangedEvent.Subscribe([this](GameState) { ConnectToPrivateRoomWhenPossible(); }));
    subscriptions.push_back(hub.scene.System<ProgramNews>().links.ParameterChanged.Subscribe(
        [this](const std::string&, const DeepLinkManager::Value&) { ConnectToPrivateRoomWhenPossible(); }));
}

void PrivateRoomLinkManager::ConnectToPrivateRoomWhenPossible() {
    DeepLinkManager& links = gameManager.scene.System<ProgramNews>().links;
    const auto room = links.Parameters().find(ROOM);
    const bool isAsked = room != links.Parameters().end() && !room->second.value_or("").empty();
    if (!isAsked || gameManager.gameState != GameState::LOBBY || !gameManager.backendService->IsUserDataLoaded())
        return;
    const std::string code = *room->second;
    links.RemoveParameter(ROOM);  // once
    gameManager.gameServerManager->JoinPrivateRoom(code, [this](bool isFound) {
        if (isFound) return gameManager.ConnectForPlay();
        auto& localization = gameManager.scene.System<LumoLocalization>();
        gameManager.dialogManager->ShowOneButton(localization.GetTranslationText("Lobby/PrivateGamesDialog/Join"),
                                                 localization.GetTranslationText("Lobby/PrivateGamesDialog/NoSuchRoom"),
                                                 localization.GetTranslationText("Generic/OK"));
    });
}

}  // namespace zandrel
