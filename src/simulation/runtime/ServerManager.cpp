/*
 * Gives the managers of one match short ways to its shared rules, game data and log, through the
 * ZandrelManager they hold.
 */
#include "simulation/runtime/ServerManager.h"

#include "rules/match/SharedGameManager.h"
#include "simulation/runtime/ZandrelManager.h"

namespace zandrel {

SharedGameManager& ServerManager::Shared() const {
    return *zandrelManager.sharedGameManager;
}
GameData& ServerManager::Data() const {
    return *Shared().gameData;
}
LoggerBase& ServerManager::Log() const {
    return zandrelManager.Log();
}

}  // namespace zandrel
