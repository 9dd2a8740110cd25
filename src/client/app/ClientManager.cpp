/*
 * Both bases reach the shared rules and the log through the hub; one is handed it, the other finds
 * it by its scene.
 */
#include "client/app/ClientManager.h"

#include "client/app/GameManager.h"

namespace zandrel {

// May be called only once the hub has its sharedGameManager, which is dereferenced here.
SharedGameManager& ClientManager::Shared() const {
    return *gameManager.sharedGameManager;
}

LoggerBase& ClientManager::Log() const {
    return gameManager.Log();
}

ClientManagerBehaviour::ClientManagerBehaviour() : gameManager(GameManager::Of(scene)) {}

SharedGameManager& ClientManagerBehaviour::Shared() const {
    return *gameManager.sharedGameManager;
}

LoggerBase& ClientManagerBehaviour::Log() const {
    return gameManager.Log();
}

}  // namespace zandrel
