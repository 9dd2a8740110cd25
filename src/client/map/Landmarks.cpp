/*
 * Draws the sprites of walls, trees, towers and other landmarks among the game objects, some of
 * them enlarged, for a map picture. Draw collects those near the view, sorts them and adds them to
 * the quads, then sets the flag that tells they were drawn.
 */
#include "client/map/Landmarks.h"

#include <algorithm>
#include <vector>

#include "client/app/GameManager.h"
#include "engine/draw/QuadList.h"
#include "engine/draw/SpriteDrawing.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

namespace {

/// How much larger than in the arena it is drawn, so that it is still seen; 0 for what is no landmark.
float SizeOf(ObjectType type) {
    switch (type) {
        case ObjectType::WALL:
        case ObjectType::STRONG_WALL:
        case ObjectType::DOOR_BLOCKER:
        case ObjectType::DECORATION_TILE_BLOCKER:
        case ObjectType::DECORATION_TILE_BLOCKER_2X1:
        case ObjectType::DECORATION_TILE_BLOCKER_2X2:
            return 1;
        case ObjectType::TREE:
        case ObjectType::ROCK:
        case ObjectType::GOLDMINE:
        case ObjectType::MAIN_TOWER:
        case ObjectType::DEFENSE_CRYSTAL:
        case ObjectType::DEFENSE_SPAWNER:
            return 1.4F;
        default:
            return 0;
    }
}

}  // namespace

// A fixed square around the origin, not the extent of the landmarks; Draw itself leaves out what
// is far from the view.
Rectangle Landmarks::Bounds() const {
    constexpr float FAR = 1000;
    return Rectangle::Around({}, {FAR, FAR});
}

void Landmarks::Draw(QuadList& quads) const {
    struct Landmark {
        const SpriteRenderer* picture;
        float size;
        float height;
    };
    constexpr float LARGEST = 6;
    // The margin keeps landmarks that stand outside the view but reach into it, which would
    // otherwise be cut off at the edge of a strip.
    const Rectangle near = quads.view.Grown(LARGEST);
    std::vector<Landmark> found;
    for (const auto& [id, object] : gameManager.allGameObjects) {
        if (!object || !near.Contains(object->transform.Position().Flat())) continue;
        const ObjectType* type = gameManager.allGameObjectTypes.Find(id);
        const float size = type ? SizeOf(*type) : 0;
        const SpriteRenderer* picture = size > 0 ? object->Find<SpriteRenderer>() : nullptr;
        if (picture && picture->sprite) found.push_back({picture, size, object->transform.Position().y});
    }
    // Larger y comes first, so that what stands lower is drawn over it; equal heights keep the
    // order in which they were found.
    std::ranges::stable_sort(found, std::greater(), &Landmark::height);
    for (const Landmark& landmark : found) {
        const Placement place =
            landmark.picture->transform.World() * Placement::Of({}, 0, {landmark.size, landmark.size});
        DrawSprite(quads, place, landmark.picture->Area(), *landmark.picture->sprite, WHITE);
    }
    // Set even if nothing was found, since ArenaPicture waits for it before it takes the next
    // rows.
    drawn = true;
}

}  // namespace zandrel
