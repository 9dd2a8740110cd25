/*
 * Works out what the viewer can see and shows it as fog on the ground and as transparency on
 * objects. Each frame a viewer is chosen, the player's light is calculated anew, and the bodies
 * within the screen are judged one after another: a Sight is filled in, corrected for what gave
 * itself away, and turned into alpha, disguise and drawing above the fog. The fog has its own grid
 * of enabled cells, which must be sized before cells can be set. In defense mode the manager
 * neither darkens cells nor judges bodies.
 */
#include "client/arena/ClientLightingManager.h"

#include <algorithm>
#include <utility>

#include "client/app/GameManager.h"
#include "client/app/ScreenManager.h"
#include "client/arena/Fog.h"
#include "client/arena/TileMapManager.h"
#include "client/effects/BulletBehavior.h"
#include "client/objects/BuildableBehavior.h"
#include "client/objects/ClientObjectManager.h"
#include "client/objects/ClientObjectNetworkHandler.h"
#include "client/objects/ClientPhysicsComponent.h"
#include "client/objects/GraphicsHandler.h"
#include "client/objects/KessExtensions.h"
#include "client/player/PlayerHandler.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/map/GridManager.h"
#include "rules/map/SharedColor.h"
#include "rules/map/SharedLightingManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/math/KessAABB.h"
#include "rules/physics/KessWorld.h"
#include "rules/physics/KessamarManager.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {

namespace {

bool IsOn(const SharedAbilityHandler* abilities, StatisticType statistic) {
    return abilities && abilities->GetStatisticValueIfExists(statistic, 0) > 0;
}

/// Who fights and what flies can be told from afar, and walls are lit from both sides.
bool DarkensWithGround(const ClientPhysicsComponent& seen) {
    const ObjectType type = seen.objectType;
    const bool isWall = type == ObjectType::WALL || type == ObjectType::STRONG_WALL || type == ObjectType::DOOR_BLOCKER;
    return !isWall && !seen.IsPlayerType() && !seen.IsBulletType();
}

}  // namespace

/// How the viewer sees one object.
struct ClientLightingManager::Sight {
    // Judge fills this in, UpdateVisibilityForBody has the last word on isVisible, and Show only
    // reads it.
    bool isVisible = false;
    bool isSeenThroughFog = false;
    bool isCloaked = false;
    bool isDisguised = false;
    bool isHidden = false;  // by grass, a cloak or the ground
    bool isHalf = false;
};

ClientLightingManager::ClientLightingManager() : fog(object.Child("Fog").Add<Fog>()) {}

// --- The ground -----------------------------------------------------------------------------------------------------

void ClientLightingManager::InitializeLightingGrid(int width, int height) {
    lightingEnabled = !Shared().IsDefenseMode();
    // A negative size becomes 0, since ClearFog casts it to an unsigned type, where -1 would be
    // enormous.
    gridWidth = std::max(0, width);
    gridHeight = std::max(0, height);
    ClearFog();
}

void ClientLightingManager::ChangeLightingGrid(int width, int height) {
    InitializeLightingGrid(width, height);
    // OnFrame sees this and resets the player's light state before the next calculation.
    needsReset = true;
}

void ClientLightingManager::ClearFog() {
    // Every cell starts disabled, so SetFogColor passes it over until SetFogEnabled is called. The
    // flags and the fog must keep the same size.
    fogEnabledPositions.assign(static_cast<std::size_t>(gridWidth) * static_cast<std::size_t>(gridHeight), false);
    fog.SetSize(gridWidth, gridHeight);
}

Cell ClientLightingManager::CellAt(int x, int y) const {
    // Array positions count from a corner, fog cells from the middle. A width of 5 gives -2 to 2;
    // a width of 4 gives -1 to 2, as 3 / 2 is 1.
    return {x - (gridWidth - 1) / 2, y - (gridHeight - 1) / 2};
}

/// With one warning a frame.
bool ClientLightingManager::IsOutside(int x, int y, const char* operation) {
    if (x >= 0 && y >= 0 && x < gridWidth && y < gridHeight) return false;
    // The exchange stores the present time and returns that of the last warning. If both are the
    // same, this frame has had its warning.
    if (std::exchange(lastWarning, scene.time.realNow) != scene.time.realNow) {
        Log().Warn("ClientLightingManager.{0} invalid position ({1},{2}), size {3}x{4}", operation, x, y, gridWidth,
                   gridHeight);
    }
    return true;
}

void ClientLightingManager::SetFogEnabled(int x, int y, bool enabled) {
    if (IsOutside(x, y, "SetFogEnabled")) return;
    fogEnabledPositions[static_cast<std::size_t>(y * gridWidth + x)] = enabled;
    // SetFogColor ignores disabled cells, so darkness left here could not be lifted by it.
    if (!enabled) fog.SetDarkness(CellAt(x, y), 0);
}

// Without light nobody would ever see the cell again, and the rules darken all of them now and then.
void ClientLightingManager::SetFogColor(int x, int y, const SharedColor& color) {
    if (!lightingEnabled || IsOutside(x, y, "SetFogColor")) return;
    if (fogEnabledPositions[static_cast<std::size_t>(y * gridWidth + x)]) fog.SetDarkness(CellAt(x, y), color.a);
}

void ClientLightingManager::EnsureFogSpawned(Vector2 position) {
    const Vector2i cell = Shared().gridManager->currentGrid.GetArrayPositionFromWorldPosition(ToKess(position));
    // Enabled first, or SetFogColor would pass the cell over.
    SetFogEnabled(cell.x, cell.y, true);
    SetFogColor(cell.x, cell.y, {0, 0, 0, 1});
}

float ClientLightingManager::GetFogColorAtWorldPosition(Vector2 position) const {
    // Cells are centred on whole numbers: 1.6 and 2.4 both fall into cell 2.
    const Vector2i cell = Vector2i::Round(ToKess(position));
    return fog.BrightnessAt({cell.x, cell.y});
}

// --- Each frame -----------------------------------------------------------------------------------------------------

// Whoever lives sees for themselves; the dead see what the one sees whom they follow.
const PlayerHandler* ClientLightingManager::FindViewer() const {
    // Choosing a place or spawning counts as living here. Otherwise the result is null if nobody
    // is being followed.
    const PlayerHandler* own = gameManager.localPlayer;
    if (own && own->sharedPlayerComponent) {
        const PlayerState state = own->sharedPlayerComponent->playerState;
        if (state == PlayerState::ALIVE || state == PlayerState::CHOOSING_SPAWN || state == PlayerState::SPAWNING) {
            return own;
        }
    }
    return gameManager.playerBeingFollowed;
}

void ClientLightingManager::OnFrame() {
    const bool isMatch = IsMatch(gameManager.gameState) || gameManager.gameState == GameState::DEATH;
    const PlayerHandler* viewer = lightingEnabled && isMatch ? FindViewer() : nullptr;
    // Without a viewer neither light nor objects are updated in this frame.
    if (!viewer) return;
    SharedPlayerComponent& player = *viewer->sharedPlayerComponent;
    if (player.playerState == PlayerState::CHOOSING_SPAWN) {
        // Nothing is calculated while a place is being chosen. The flag makes the first frame
        // afterwards start from a fresh state.
        needsReset = true;
        return;
    }
    if (std::exchange(needsReset, false)) player.sharedLightingManager->ResetState(lightingEnabled);

    const KessVec2 position = ToKess(viewer->object.transform.Position());
    // Has to come before the bodies are judged, as Judge asks this light what is visible.
    player.CalculateLighting(position, Shared().gameData->clientSideLightingRange);

    const KessAABB screen(position, ToKess(gameManager.screenManager->screenExtents));
    // Bodies outside the screen are not judged until they come into it or
    // UpdateVisibilityForAllBodies runs.
    UpdateVisibility(*viewer, Shared().kessamarManager->world->QueryAABB(screen, KessBodyFilter()));
    gameManager.tileMapManager->UpdateRoofVisibility(*viewer);
}

void ClientLightingManager::UpdateVisibility(const PlayerHandler& viewer, const auto& bodies) {
    const bool hasPoisonSight = TeamHasPoisonSight(viewer);
    for (KessBody* body : bodies) {
        // The cast is unchecked: userData must be null or point to a ClientPhysicsComponent.
        auto* seen = static_cast<ClientPhysicsComponent*>(body->userData);
        if (!seen || !seen->graphicsHandler) continue;
        if (seen->isObscuredByLighting) UpdateVisibilityForBody(viewer, *seen, hasPoisonSight);
        if (DarkensWithGround(*seen)) ApplyFogColorToGraphicsHandler(*seen->graphicsHandler);
    }
    for (GraphicsHandler* graphics : gameManager.objectManager->GetNonBlockingGraphics())
        ApplyFogColorToGraphicsHandler(*graphics);
}

void ClientLightingManager::UpdateVisibilityForAllBodies() {
    const PlayerHandler* own = gameManager.localPlayer;
    const bool isThere = own && own->sharedPlayerComponent->IsAliveOrSpawnOrRespawn();
    const PlayerHandler* viewer = isThere ? own : gameManager.playerBeingFollowed;
    // Goes through the whole world, beyond the screen, with the light as last calculated.
    if (viewer && lightingEnabled) UpdateVisibility(*viewer, Shared().kessamarManager->world->Bodies());
}

void ClientLightingManager::ApplyFogColorToGraphicsHandler(GraphicsHandler& graphics) const {
    graphics.SetFogColorMultiplier(GetFogColorAtWorldPosition(graphics.transform.Position().Flat()));
}

// --- Objects --------------------------------------------------------------------------------------------------------

// One of the team smells the poisoned.
bool ClientLightingManager::TeamHasPoisonSight(const PlayerHandler& viewer) const {
    const int team = viewer.NetworkHandler().teamID;
    // Without a team only the viewer's own type counts, or all teamless players would share the
    // gift.
    if (team == ClientObjectNetworkHandler::NO_TEAM_ID) return viewer.Type() == ObjectType::AZTEC;
    for (const auto& [id, player] : gameManager.allPlayersObjectIds) {
        if (player->Type() == ObjectType::AZTEC && player->NetworkHandler().teamID == team) return true;
    }
    return false;
}

void ClientLightingManager::UpdateVisibilityForBody(const PlayerHandler& viewer, ClientPhysicsComponent& seen,
                                                    bool hasPoisonSight) {
    Sight sight = Judge(viewer, seen, hasPoisonSight);
    const bool hasBetrayedItself = sight.isHidden && seen.graphicsHandler->CausedVisibilityEventRecently();
    // Take a disguised enemy: Judge calls it cloaked, hidden and invisible; the disguise makes it
    // visible again here, and Show draws it at alpha 0.1 with the disguise on.
    sight.isVisible = sight.isVisible || hasBetrayedItself || sight.isDisguised;
    Show(viewer, seen, sight);
    seen.graphicsHandler->SetLastLightingUpdate(sight.isVisible || sight.isSeenThroughFog,
                                                seen.graphicsHandler->CausedVisibilityEventRecently(), sight.isHidden);
}

// The steps build on each other: friends see each other in the dark, but nobody sees who has dug in.
ClientLightingManager::Sight ClientLightingManager::Judge(const PlayerHandler& viewer, ClientPhysicsComponent& seen,
                                                          bool hasPoisonSight) const {
    SharedLightingManager& light = *viewer.sharedPlayerComponent->sharedLightingManager;
    Sight sight;
    sight.isVisible = light.IsPositionVisibleToPlayer(seen.GetPosition(), ToKess(viewer.object.transform.Position()),
                                                      false, sight.isHidden);
    const auto* behaviour = seen.object.Find<BuildableBehavior>();
    if (behaviour && behaviour->currentlyHidden) {
        // Friendship, tested further down, makes it visible again, so friends can still see it at
        // half alpha.
        sight.isHalf = true;
        sight.isVisible = false;
    }

    const auto* bullet = seen.IsBulletType() ? seen.object.Find<BulletBehavior>() : nullptr;
    const ClientObjectNetworkHandler* network = seen.clientObjectNetworkHandler;
    const int team = viewer.NetworkHandler().teamID;
    // Two players without a team are not friends, and owner 0 stands for nobody, so neither may
    // match by chance.
    const bool isFriendly = network && ((team != ClientObjectNetworkHandler::NO_TEAM_ID && team == network->teamID) ||
                                        (network->ownerID != 0 && network->ownerID == viewer.ServerObjectID()));
    sight.isVisible = sight.isVisible || isFriendly;
    if (seen.playerHandler && !seen.playerHandler->sharedPlayerComponent->IsAliveOrSpawnOrRespawn()) {
        // Comes after friendship, which would otherwise bring the dead back into view.
        sight.isVisible = false;
    }
    // The bullet's own answer also outranks friendship.
    if (bullet && !bullet->IsBulletVisible()) sight.isVisible = false;

    // A falcon hides with its master.
    const ClientPhysicsComponent* cloaked = &seen;
    if (seen.objectType == ObjectType::BIRD_FALCON && network) {
        // Without a known owner the falcon's own abilities are used.
        if (const auto* owner = gameManager.GetPhysicsComponentByServerID(network->ownerID)) cloaked = owner;
    }
    const SharedAbilityHandler* abilities = cloaked->GetSharedAbilityHandler();
    // A running VISIBLE_RECENTLY_TIMER suspends the cloak.
    sight.isCloaked =
        IsOn(abilities, StatisticType::CLOAKED) && !IsOn(abilities, StatisticType::VISIBLE_RECENTLY_TIMER);
    // Must run before the cloak is weighed below, as a disguise also sets isCloaked.
    if (seen.playerHandler) JudgePlayer(viewer, seen, hasPoisonSight, sight);

    if (!isFriendly && sight.isCloaked) {
        sight.isHidden = true;
        sight.isVisible = false;
    } else {
        sight.isHalf = sight.isHalf || sight.isCloaked;
    }
    return sight;
}

void ClientLightingManager::JudgePlayer(const PlayerHandler& viewer, const ClientPhysicsComponent& seen,
                                        bool hasPoisonSight, Sight& sight) const {
    const SharedAbilityHandler* abilities = seen.GetSharedAbilityHandler();
    sight.isDisguised = IsOn(abilities, StatisticType::DISGUISE_TIME_REMAINING);
    sight.isCloaked = sight.isCloaked || sight.isDisguised;
    const bool isAlive = seen.playerHandler->sharedPlayerComponent->IsAliveOrSpawnOrRespawn();
    // Poison shows a living player through the fog to whoever has the sight, but not the viewers
    // to themselves. The null check on abilities guards the call after it.
    sight.isSeenThroughFog = hasPoisonSight && isAlive && seen.serverID != viewer.ServerObjectID() && abilities &&
                             abilities->GetMaxStatusEffectTicksLeftFor(StatusEffectType::POISON) > 0;
    if (viewer.Type() == ObjectType::REAPER && IsOn(abilities, StatisticType::GHOST_FORM)) sight.isHalf = true;
    if (viewer.Type() == ObjectType::DIGGER && IsOn(abilities, StatisticType::DIGGING)) {
        sight.isHidden = true;
        sight.isVisible = false;
    }
}

void ClientLightingManager::Show(const PlayerHandler& viewer, const ClientPhysicsComponent& seen,
                                 const Sight& sight) const {
    constexpr float CLOAKED_ALPHA = 0.1F;
    constexpr float HALF_ALPHA = 0.5F;
    constexpr float CLOAK_FADE_STEP = 0.15F;
    constexpr float FADE_STEP = GraphicsHandler::DEFAULT_ALPHA_FADE_STEP;

    GraphicsHandler& graphics = *seen.graphicsHandler;
    if (!sight.isVisible && !sight.isSeenThroughFog) {
        graphics.SetBaseAlphaSmooth(0, sight.isCloaked ? CLOAK_FADE_STEP : FADE_STEP);
        // Disguise and place above the fog are taken back as well, so nothing of them remains when
        // the object is next seen.
        graphics.SetDisguised(false);
        graphics.BringAboveFog(false, false);
        return;
    }
    graphics.EnableGraphics();
    const SharedLightingManager& light = *viewer.sharedPlayerComponent->sharedLightingManager;
    // The first match wins. A friend's cloak also sets isHalf, yet gets 0.1 here and not 0.5.
    if (sight.isCloaked && sight.isVisible) {
        graphics.SetBaseAlphaSmooth(CLOAKED_ALPHA, CLOAK_FADE_STEP);
    } else if (!sight.isSeenThroughFog && light.IsGrassAreaAtWorldPosition(seen.GetPosition())) {
        graphics.SetBaseAlphaSmooth(graphics.grassAlpha, FADE_STEP);
    } else {
        graphics.SetBaseAlphaSmooth(sight.isHalf ? HALF_ALPHA : 1, FADE_STEP);
    }
    graphics.SetDisguised(sight.isDisguised);
    // A poisoned enemy in the dark is not visible but seen through the fog: both arguments are
    // true, and its alpha was set to 1 above unless it is half seen.
    graphics.BringAboveFog(sight.isSeenThroughFog, sight.isSeenThroughFog && (sight.isHalf || !sight.isVisible));
}

}  // namespace zandrel
