// The client as the side of a match that the shared rules ask.

#include <filesystem>

#include "Configuration.pb.h"
#include "MapSetData.pb.h"

#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/arena/ClientLightingManager.h"
#include "client/arena/TerrainManager.h"
#include "client/buildables/DoorBlockerBehavior.h"
#include "client/connection/ServerNetworkHandler.h"
#include "client/objects/ClientObjectManager.h"
#include "client/objects/ClientPhysicsComponent.h"
#include "client/player/PlayerHandler.h"
#include "client/startup/ConfigurationDownloadManager.h"
#include "core/LoggerBase.h"
#include "core/Text.h"
#include "engine/scene/Scene.h"
#include "hosting/ResourceFolder.h"
#include "protocol/CastleTemplate.h"
#include "protocol/events/MeasureTimeEvent.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

// Answers the shared rules' questions about a match out of what the client holds: the scene's
// logger and clocks, the object, lighting and terrain managers, and the resources. Lookups of maps
// and assets don't throw here on a miss: they log it and hand back an empty result, which the
// caller has to check. Some answers depend on the state of the match in sharedGameManager, so they
// can change from one call to the next.
std::string WithoutExtension(const std::string& path) {
    return std::filesystem::path(path).replace_extension().string();
}

}  // namespace

LoggerBase& GameManager::Log() const {
    return scene.logger;
}

// Scene time cut down to float. GetClock is a different source, the one that the ban check reads
// Unix time from.
float GameManager::GetLocalTime() const {
    return static_cast<float>(scene.time.now);
}

const Clock& GameManager::GetClock() const {
    return scene.clock;
}

// Dereferenced without a test, so objectManager must be set before the rules ask.
IPlatformObjectManager& GameManager::GetObjectManager() {
    return *objectManager;
}

IPlatformLightingManager* GameManager::GetLightingManager() {
    return clientLightingManager;
}

// An id without a physics component counts as see-through. For a door its present state decides
// and the type's entry in the game data isn't asked: closed gives true, open gives false.
bool GameManager::IsObjectOpaque(std::uint16_t serverObjectID) const {
    const ClientPhysicsComponent* component = GetPhysicsComponentByServerID(serverObjectID);
    if (!component) return false;
    const auto* door = component->object.Find<DoorBlockerBehavior>();
    return door ? !door->GetDoorIsOpen() : sharedGameManager->gameData->IsObjectTypeOpaque(component->objectType);
}

// The event is put on the list of the local player's connection, whatever the actor number. Before
// there is a local player it is dropped.
void GameManager::SendMeasureTimeEvent(const MeasureTimeEvent& event, std::uint16_t /*actorNumber*/) {
    if (localPlayer) localPlayer->serverNetworkHandler->AddClientToServerUpdateEventToUnacknowledgedList(event);
}

std::unique_ptr<CastleTemplate> GameManager::LoadCastleTemplate(const std::string& name) {
    // The resources come first, so a map in the profile folder is found only under a name that
    // they lack.
    auto map = services.resources.ReadMap(name);
    // A developer's own, which the console has saved there.
    if (!map && !services.profileFolder.empty()) map = ResourceFolder(services.profileFolder).ReadMap(name);
    if (!map) {
        // "Fort.bytes" gives "CastleTemplates/Fort". The map is already known to be null here; the
        // Read below merely picks the message.
        const std::string path = "CastleTemplates/" + WithoutExtension(name);
        services.resources.Read(path + ".bytes")
            ? Log().Error("LocalServerManager LoadCastleTemplate 0 bytes read. Full path: {0}", path)
            : Log().Error(  // "exists" or not, this is what one searches the logs for
                  "LocalServerManager LoadCastleTemplate file exists, but TextAsset is null. Full path: {0} resource is: ",
                  path);
    }
    return map;
}

std::optional<std::string> GameManager::LoadResourceTextFile(const std::string& assetPath) {
    auto text = services.resources.Read(assetPath);
    if (!text) Log().Warn("GameManager LoadResourceTextFile found no TextAsset for {0}", WithoutExtension(assetPath));
    return text;
}

std::optional<std::string> GameManager::LoadResourceBytesFile(const std::string& assetPath) {
    auto bytes = services.resources.Read(assetPath);
    if (!bytes) Log().Warn("GameManager LoadResourceBytesFile found no TextAsset for {0}", WithoutExtension(assetPath));
    return bytes;
}

std::optional<std::string> GameManager::GetConfigurationBytes() {
    // A downloaded configuration wins over the one among the resources.
    const auto& downloaded = configurationDownloadManager.ConfigurationBytes();
    return downloaded ? downloaded : services.resources.ReadConfiguration();
}

void GameManager::SetTerrainTypeAtGridPosition(Vector2i cell, ObjectType type, bool /*fromMapTemplate*/,
                                               std::uint16_t extraBits) {
    // The cell's whole numbers are passed as floats. Whether the tile comes from a map template
    // makes no difference here.
    terrainManager->SetTileAtPosition({static_cast<float>(cell.x), static_cast<float>(cell.y)},
                                      GameData::GetTerrainTypeFromObjectType(type), 0, false, extraBits);
}

std::string GameManager::GetMapID() const {
    const SharedGameManager& shared = *sharedGameManager;
    // A defense is known by its stage, not by the file of its map.
    if (shared.currentGameMode == NetworkGameMode::DEFENSE) {
        return shared.currentGameState == NetworkGameState::WAITING_FOR_PLAYERS ? "waitingArea" : desiredStageId;
    }
    // Both sides are folded, so "Arena.bytes" matches "arena.bytes".
    const std::string file = FoldCase(shared.loadedTemplateFileName);
    for (const auto& map : shared.configurationManager->Configuration().mapsetdatas()) {
        // An entry with an empty id is passed over, and a later one for the same file may still
        // answer. If none does, the file name serves as the id.
        if (FoldCase(map.filename()) == file && !map.id().empty()) return map.id();
    }
    return shared.loadedTemplateFileName;
}

}  // namespace zandrel
