/*
 * Draws one bot's latest decision into the world. Both drawables are made once and start hidden;
 * each decision stores its bot, goal and time and moves the mark there, and every frame then
 * chooses visibility, line and colour from what was stored.
 */
#include "client/developer/AIDebugDestination.h"

#include "client/objects/ClientNetworkPositionHandler.h"
#include "client/player/PlayerHandler.h"
#include "engine/draw/Line.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Scene.h"

namespace zandrel {

void AIDebugDestination::OnCreated() {
    mark = &object.Add<SpriteRenderer>("effects/target");
    mark->size = Vector2{0.6F, 0.6F};
    way = &object.Add<Line>();
    way->inWorld = true;
    way->startWidth = way->endWidth = 0.05F;
    for (Drawable* each : {static_cast<Drawable*>(mark), static_cast<Drawable*>(way)}) {
        each->SetLayer("Interface");
        each->SetEnabled(false);
    }
}

void AIDebugDestination::SetAIDebugInformation(PlayerHandler* bot, int botID, const std::string& state, Vector2 goal,
                                               int newTargetID, SceneObject* target) {
    aiPlayer = Ref(bot);
    aiPlayerID = botID;
    currentState = state;
    destination = goal;
    targetID = newTargetID;
    targetObject = Ref(target);
    lastUpdateTime = scene.time.now;
    transform.SetPosition(goal);
}

// With the bot gone or offscreen both drawables are hidden, even if the goal itself is in view.
// Otherwise age decides the colour before the target does: a decision 1.5 seconds old is grey
// though its target is still active, one 0.5 seconds old is red with an active target and white
// without.
void AIDebugDestination::OnFrame() {
    constexpr double STALE = 1;
    const bool isShown = aiPlayer && !ClientNetworkPositionHandler::IsOffscreen(aiPlayer->Position());
    mark->SetEnabled(isShown);
    way->SetEnabled(isShown);
    if (!isShown) return;
    const bool isStale = scene.time.now - lastUpdateTime > STALE;
    const bool hasTarget = targetObject && targetObject->IsActiveInHierarchy();
    const Color color = isStale ? Color::Hex(0x9A9A9A) : hasTarget ? Color::Hex(0xFF4B45) : WHITE;
    way->points = {aiPlayer->Position(), destination};
    way->colors = color;
    mark->color = color;
}

}  // namespace zandrel
