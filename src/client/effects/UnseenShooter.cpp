#include "client/effects/UnseenShooter.h"

#include <cmath>

#include "client/app/GameManager.h"
#include "client/app/ScreenManager.h"
#include "client/connection/GameServerManager.h"
#include "client/objects/ClientPhysicsComponent.h"
#include "client/objects/GraphicsHandler.h"
#include "client/objects/KessExtensions.h"
#include "client/player/PlayerHandler.h"
#include "core/Format.h"
#include "engine/scene/SceneObject.h"
#include "rules/map/SharedLightingManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

bool IsWatching(const PlayerHandler& player) {
    const PlayerState state = player.sharedPlayerComponent->playerState;
    return state == PlayerState::ALIVE || state == PlayerState::SPAWNING;
}

}  // namespace

std::optional<std::string> DescribeUnseenShooter(const GameManager& gameManager, const PlayerHandler& shooter,
                                                 const std::string& shot) {
    const PlayerHandler* own = gameManager.localPlayer;
    const int id = shooter.ServerObjectID();
    if (!own || own == &shooter || !IsWatching(*own)) return {};
    if (gameManager.sharedGameManager->IsAIPlayerId(id, true)) return {};
    const auto* graphics = shooter.object.Find<GraphicsHandler>();
    if (!graphics || graphics->IsCurrentlyVisibleForLocalPlayer()) return {};

    const Vector2 from = own->Position();
    const Vector2 place = shooter.Position();
    const Vector2 screen = gameManager.screenManager->screenExtents;
    const Vector2 way = place - from;
    if (std::abs(way.x) >= screen.x || std::abs(way.y) >= screen.y) return {};
    bool isHiddenByGrass = false;
    SharedLightingManager& light = *own->sharedPlayerComponent->sharedLightingManager;
    if (!light.IsPositionVisibleToPlayer(ToKess(place), ToKess(from), false, isHiddenByGrass)) return {};
    const auto text = [](Vector2 point) { return Format("({0}, {1})", point.x, point.y); };
    return Format("ownerID {0}, ownerName {1}, {2}, ownerPos {3}\nowner visibility info: {4}\n", id,
                  gameManager.GetPlayerNameFromID(id), shot, text(place), graphics->GetVisibilityDebugString()) +
           Format(
               "localPlayerID {0}, localPlayerState {1}, localPlayerPos {2}, playerPosDiff {3}, screenExtents {4}, "
               "photonRoom {5}",
               own->ServerObjectID(), NameOf(own->sharedPlayerComponent->playerState), text(from), text(way),
               text(screen), gameManager.gameServerManager->RoomID());
}

}  // namespace zandrel
