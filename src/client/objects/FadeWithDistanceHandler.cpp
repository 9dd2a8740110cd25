/*
 * Moves the base alpha of an object between 1 and FULL_FADE_OUT_ALPHA, a little in each frame, and
 * hands it to the GraphicsHandler beside it. The target depends on the distance of the watched
 * player and on hidesSomebody, which this class itself only clears. Spawning and despawning both
 * reset it.
 */
#include "client/objects/FadeWithDistanceHandler.h"

#include <cmath>

#include "client/app/GameManager.h"
#include "client/objects/GraphicsHandler.h"
#include "client/objects/ScavenoRecyclableObject.h"
#include "client/player/PlayerHandler.h"
#include "engine/scene/Scene.h"

namespace zandrel {

void FadeWithDistanceHandler::OnCreated() {
    graphicsHandler = object.Find<GraphicsHandler>();
    object.Find<ScavenoRecyclableObject>()->Bind(*this, object_order::BEHAVIOUR, &FadeWithDistanceHandler::ResetState,
                                                 nullptr, &FadeWithDistanceHandler::ResetState);
}

void FadeWithDistanceHandler::ResetState() {
    hidesSomebody = false;
    currentAlpha = 1;
    graphicsHandler->SetBaseAlpha(1);
}

void FadeWithDistanceHandler::OnFrame() {
    constexpr float NEAR_ENOUGH = 0.01F;
    constexpr float SECONDS_FOR_MOST_OF_THE_WAY = 0.3F;
    const PlayerHandler* player = gameManager.GetPlayerBeingWatched();
    const bool isClose =
        player && (player->Position() - transform.Position().Flat()).SquaredLength() <= SQUARED_DISTANCE_TO_FADE_OUT;
    const float target = isClose || hidesSomebody ? FULL_FADE_OUT_ALPHA : 1;
    if (currentAlpha == target) return;
    const float way = target - currentAlpha;
    // The exponential makes the fade independent of the frame rate: after 0.3 s about 63% of the
    // way is done, whether in three frames or thirty.
    const float share = 1 - std::exp(-scene.time.delta / SECONDS_FOR_MOST_OF_THE_WAY);
    currentAlpha = std::abs(way) > NEAR_ENOUGH ? currentAlpha + way * share : target;
    graphicsHandler->SetBaseAlpha(currentAlpha);
}

}  // namespace zandrel
