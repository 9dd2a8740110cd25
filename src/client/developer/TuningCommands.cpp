// How the game feels: attacks, abilities, the ground.

#include "client/app/GameManager.h"
#include "client/arena/ActiveMapManager.h"
#include "client/arena/TerrainManager.h"
#include "client/arena/TileMapManager.h"
#include "client/developer/CommandTable.h"
#include "client/developer/DebugCommands.h"
#include "client/map/MinimapManager.h"
#include "client/objects/BuildableBehavior.h"
#include "core/LoggerBase.h"
#include "engine/scene/SceneObject.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

/// Ways to handle abilities that are used while the last one is still being cast.
enum class AbilityUseMode { Normal, Queue1, Queue2, Queue3, NoDelay, New };
// Serves only to read and name the argument of ChangeTemplateSet.
enum class TemplateSet { None, HiResFX };

// Sets the delay, the queue length and the kind of queue together, over whatever SetAttackDelay or
// SetAbilityQueueLength chose before. Normal gives 0.6 and 0, NoDelay 0 and 0, New 0 and 1 with
// the new queue.
void SetAbilityUseMode(GameData& data, AbilityUseMode mode) {
    constexpr float USUAL_DELAY = 0.6F;
    const bool isQueue = mode >= AbilityUseMode::Queue1 && mode <= AbilityUseMode::Queue3;
    const bool isNew = mode == AbilityUseMode::New;
    data.attackDelay = isNew || mode == AbilityUseMode::NoDelay ? 0 : USUAL_DELAY;
    // The number of the mode is the length: Queue2 is the third name of the enum, so 2. A mode put
    // in before the queues would shift these lengths.
    data.abilityQueueLength = isQueue ? static_cast<int>(mode) : isNew ? 1 : 0;
    data.useNewAbilityQueue = isNew;
}

void SetTerrainSkin(GameManager& hub, TerrainSkin skin) {
    hub.terrainManager->SetTerrainSkin(skin);
    // Without a map there are no tiles to draw anew; the terrain manager has the skin already.
    if (!hub.tileMapManager->IsMapLoaded()) return;
    hub.tileMapManager->RefreshAllTiles();
    for (const auto& [id, object] : hub.allGameObjects) {
        // An entry may be empty, and an object without this component is passed over.
        auto* standing = object ? object->Find<BuildableBehavior>() : nullptr;
        if (standing) standing->AdoptLand();
    }
    hub.minimapManager->PrepareBoxMinimap();
}

}  // namespace

void DebugCommands::AddTuningCommands(CommandTable& commands) {
    GameManager& hub = gameManager;
    // The commands keep references to the hub and to this very GameData, so it must exist before
    // they are added and stay in place as long as they can be called.
    GameData& data = *hub.sharedGameManager->gameData;

    // Holds until the next SetAbilityUseMode, which writes the same value.
    commands.Add("SetAttackDelay", {"delay"}, "Seconds from one attack to the next.",
                 [&data](float delay) { data.attackDelay = delay; });
    commands.Add("SetAbilityQueueLength", {"length"}, "How many abilities may wait for their turn.",
                 [&data](int length) { data.abilityQueueLength = length; });
    commands.Add("SetAbilityUseMode", {"mode"}, "What becomes of abilities that are used too early.",
                 [&data](AbilityUseMode mode) { SetAbilityUseMode(data, mode); });
    commands.Add("ToggleHook", {}, "A hook in place of the wall, or back.", [&hub] {
        // Flipped first, so that the log tells the new state.
        hub.hookReplacesWall = !hub.hookReplacesWall;
        hub.Log().Info("Hook replaces wall now {0}", hub.hookReplacesWall ? "True" : "False");
    });
    commands.Add("SetDebugHitAreaEnabled", {"enabled"}, "Does nothing but say so.",
                 [&hub](bool enabled) { hub.Log().Info("SetDebugHitAreaEnabled {0}", enabled ? "True" : "False"); });
    commands.Add("SetUseActiveMapManager", {"newValue"}, "Things of the next map appear bit by bit.",
                 [&hub](bool isUsed) { hub.useActiveMapManager = isUsed; });
    commands.Add("SetMaxProcessingPointsPerFame", {"value"}, "How many cells of a new map are filled in each frame.",
                 [&hub](int value) { hub.activeMapManager->maxPointsToProcessPerFrame = value; });
    commands.Add("SetTerrainSkin", {"newTerrainSkin"}, "Another land: ground, small map and what lies around.",
                 [&hub](TerrainSkin skin) { SetTerrainSkin(hub, skin); });
    commands.Add("ForceCastleTemplate", {"filename"}, "Does nothing.", [](const std::string&) {});
    commands.Add("ChangeTemplateSet", {"newSetName"}, "Does nothing but say so.",
                 [&hub](TemplateSet set) { hub.Log().Warn("ChangeTemplateSet disabled: {0}", NameOf(set)); });
}

}  // namespace zandrel
