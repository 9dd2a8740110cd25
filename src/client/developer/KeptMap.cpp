/*
 * Has the local server write its map to a file in the profile folder, and later begins practice on
 * it. Both functions go by one fixed name.
 */
#include "client/developer/KeptMap.h"

#include <filesystem>
#include <string>

#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/connection/LocalServerManager.h"
#include "core/LoggerBase.h"
#include "protocol/CastleTemplate.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

constexpr const char* KEPT_MAP = "CastleTemplate";

}  // namespace

void KeepMap(const GameManager& hub) {
    const std::filesystem::path& profile = hub.services.profileFolder;
    if (!IsOfflineMatch(hub.gameState) || profile.empty()) return hub.Log().Warn("There is no map to keep");
    const std::filesystem::path file = profile / "CastleTemplates" / (std::string(KEPT_MAP) + ".bytes");
    // The folder has to be there before the server writes into it; if it is there already, this
    // changes nothing.
    std::filesystem::create_directories(file.parent_path());
    hub.localServerManager->SaveCastleTemplate(file);
    hub.Log().Info("The map is in {0}", file.string());
}

void PlayKeptMap(GameManager& hub) {
    // Tried before anything else, so that a failure leaves the current match running.
    if (!hub.LoadCastleTemplate(KEPT_MAP)) return hub.Log().Warn("No map has been kept");
    if (hub.gameState != GameState::LOBBY) hub.LeaveGame();
    // Both the shared rules and the local server are told of the map before practice begins.
    hub.sharedGameManager->ForceCastleTemplate(KEPT_MAP);
    hub.localServerManager->ForceCastleTemplate(KEPT_MAP);
    hub.TrainingMatch();
}

}  // namespace zandrel
