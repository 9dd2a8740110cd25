/*
 * Sorts the bodies on the screen into fighters and things that can hide them, then makes a thing
 * half transparent while it covers enough of a fighter. Both lists are rebuilt in each frame. All
 * fighters have to be known before the first thing is judged, hence the two passes. The same
 * rectangles then go to the tile maps for their roofs.
 */
#include "client/arena/Foreground.h"

#include <algorithm>

#include "client/app/GameManager.h"
#include "client/arena/ClientCameraManager.h"
#include "client/arena/TileMapManager.h"
#include "client/objects/ClientPhysicsComponent.h"
#include "client/objects/FadeWithDistanceHandler.h"
#include "client/objects/GraphicsHandler.h"
#include "client/objects/KessExtensions.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/SceneObject.h"
#include "rules/match/SharedGameManager.h"
#include "rules/physics/KessBody.h"
#include "rules/physics/KessWorld.h"
#include "rules/physics/KessamarManager.h"

namespace zandrel {

namespace {

constexpr Vector2 SIZE_OF_FIGHTER{0.7F, 1.1F};

/// Whatever else stands about is low, or decides by itself how far it is seen.
bool CanHideSomebody(ObjectType type) {
    switch (type) {
        case ObjectType::TREE:
        case ObjectType::ROCK:
        case ObjectType::WALL:
        case ObjectType::STRONG_WALL:
        case ObjectType::DOOR_BLOCKER:
        case ObjectType::DECORATION_TILE_BLOCKER:
        case ObjectType::DECORATION_TILE_BLOCKER_2X1:
        case ObjectType::DECORATION_TILE_BLOCKER_2X2:
            return true;
        default:
            return false;
    }
}

/// Without its transparent edges.
Rectangle AreaSeenOf(const SpriteRenderer& picture) {
    const Rectangle whole = picture.Bounds();
    const Rectangle& part = picture.sprite->visible;
    // The visible part is given in shares of the whole: a picture 2 wide that starts at 10, with x
    // 0.25 and width 0.5, is seen from 10.5 to 11.5.
    return {whole.x + part.x * whole.width, whole.y + part.y * whole.height, part.width * whole.width,
            part.height * whole.height};
}

}  // namespace

void Foreground::OnFrame() {
    constexpr float SHARE_OF_OPAQUE = 0.5F;
    fighters.clear();
    things.clear();
    const Rectangle view = gameManager.cameraManager->mainCamera->WorldArea();
    const KessAABB screen(ToKess(view.Centre()), ToKess(view.Size() / 2));
    for (KessBody* body : Shared().kessamarManager->world->QueryAABB(screen, KessBodyFilter())) {
        // The cast holds only while whatever is stored as userData is a ClientPhysicsComponent;
        // bodies without any are skipped below.
        const auto* seen = static_cast<const ClientPhysicsComponent*>(body->userData);
        const GraphicsHandler* graphics = seen ? seen->graphicsHandler : nullptr;
        if (!graphics || !graphics->GetGraphicsEnabled() || seen->IsBulletType()) continue;
        if (!graphics->figure) {
            if (CanHideSomebody(seen->objectType)) things.push_back(seen);
        } else if (graphics->IsCurrentlyVisibleForLocalPlayer()) {
            // The position is the middle of the lower edge, so the rectangle stands on it. A
            // fighter that the player may not see is left out, or a fading tree would give him
            // away.
            const Vector2 foot = seen->transform.Position().Flat();
            fighters.push_back({foot.x - SIZE_OF_FIGHTER.x / 2, foot.y, SIZE_OF_FIGHTER.x, SIZE_OF_FIGHTER.y});
        }
    }
    for (const ClientPhysicsComponent* thing : things) {
        const bool hides = HidesSomebody(*thing);
        // Such a thing is only told that it hides somebody, and its handler deals with the fading.
        if (auto* fading = thing->object.Find<FadeWithDistanceHandler>()) {
            fading->hidesSomebody = hides;
        } else {
            thing->graphicsHandler->SetBaseAlphaSmooth(hides ? SHARE_OF_OPAQUE : 1,
                                                       GraphicsHandler::DEFAULT_ALPHA_FADE_STEP);
        }
    }
    gameManager.tileMapManager->ShineThroughRoofs(fighters);
}

/// The legs alone are no loss.
bool Foreground::HidesSomebody(const ClientPhysicsComponent& thing) const {
    // A fighter covers 0.7 by 1.1, which is 0.77, so more than 0.308 of that must be hidden. Over
    // the full width this is a height above 0.44.
    constexpr float SHARE_TO_BE_SEEN = 0.4F;
    const auto* picture = thing.object.Find<SpriteRenderer>();
    if (!picture || !picture->sprite) return false;
    const Rectangle area = AreaSeenOf(*picture);
    const float foot = thing.transform.Position().y;
    return std::ranges::any_of(fighters, [&](const Rectangle& fighter) {
        // A fighter whose foot is level with that of the thing, or lower, stands in front of it.
        if (fighter.y <= foot || !area.Overlaps(fighter)) return false;
        const Vector2 hidden = area.Overlap(fighter).Size();
        return hidden.x * hidden.y > SHARE_TO_BE_SEEN * fighter.width * fighter.height;
    });
}

}  // namespace zandrel
