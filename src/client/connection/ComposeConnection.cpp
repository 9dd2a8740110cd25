/*
 * Makes the connection managers and hands them to the hub; the game server manager lives on a
 * child object, so the hub holds a pointer to it.
 */
#include "client/app/Compose.h"
#include "client/app/GameManager.h"
#include "client/connection/ClientNetworkManager.h"
#include "client/connection/GameServerManager.h"
#include "client/connection/LocalServerManager.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

void ComposeConnection(GameManager& hub) {
    hub.networkManager = hub.Make<ClientNetworkManager>(hub);
    hub.localServerManager = hub.Make<LocalServerManager>(hub);
    hub.gameServerManager = &hub.object.Child("GameServer").Add<GameServerManager>();
}

}  // namespace zandrel
