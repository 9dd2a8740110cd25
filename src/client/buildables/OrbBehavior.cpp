/*
 * Places an orb on a circle around its owner, computed afresh each frame. Spawning reads the
 * radius and speed from the game data and the starting angle and time from the creation event.
 * OnFrame turns these and the predicted time into a position, so a skipped frame causes no drift.
 * The orb's alpha follows the owner's visibility.
 */
#include "client/buildables/OrbBehavior.h"

#include <cmath>
#include <utility>

#include "client/app/GameManager.h"
#include "client/objects/GraphicsHandler.h"
#include "client/objects/ScavenoRecyclableObject.h"
#include "client/objects/ZandrelObjectComponent.h"
#include "client/player/PlayerHandler.h"
#include "core/LoggerBase.h"
#include "engine/scene/SceneObject.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

void OrbBehavior::OnCreated() {
    identity = object.Find<ZandrelObjectComponent>();
    // OnSpawned is bound to the recyclable object, so that range, speed and angle are read for
    // each spawn and not just at creation.
    object.Get<ScavenoRecyclableObject>().Bind(*this, object_order::BEHAVIOUR, &OrbBehavior::OnSpawned, nullptr,
                                               nullptr);
}

void OrbBehavior::OnSpawned() {
    const GameData& data = *Shared().gameData;
    range = data.GetStartStatisticForObjectType(identity->objectType, StatisticType::RANGE);
    speed = data.GetStartStatisticForObjectType(identity->objectType, StatisticType::SPEED);
    if (!identity->creationEvent) return;
    const auto& statistics = identity->creationEvent->statistics;
    angle = StatisticValueTools::GetStatisticValueByType(statistics, StatisticType::ORB_ANGLE);
    creationTime = StatisticValueTools::GetStatisticValueByType(statistics, StatisticType::CREATION_TIME);
}

void OrbBehavior::OnFrame() {
    constexpr float HEIGHT = 0.5F;
    const PlayerHandler* owner = gameManager.GetPlayer(identity->ownerID);
    // Keeps the former state while storing the new one: the first frame without an owner logs,
    // later ones return quietly, and an owner who comes back arms the warning again. Meanwhile the
    // orb stays where it was.
    const bool wasAlone = std::exchange(isAlone, !owner);
    if (!owner) {
        if (wasAlone) return;  // once is enough for the log
        Log().Warn("OrbBehavior Update Trying to find _owner");
        Log().Warn("OrbBehavior Update _owner is {0}", "");  // whoever is missing has no name
        return;
    }
    // With angle 0, speed 2 and 1.5 seconds since creation, the orb stands at 3 radians.
    const float now = angle + speed * (gameManager.smoothPredictionTime - creationTime);
    transform.SetPosition(owner->Position() + Vector2{std::cos(now) * range, HEIGHT + std::sin(now) * range});
    const auto* ownersLook = owner->object.Find<GraphicsHandler>();
    // An owner without a GraphicsHandler counts as seen.
    const bool isSeen = !ownersLook || ownersLook->IsCurrentlyVisibleForLocalPlayer();
    object.Get<GraphicsHandler>().SetBaseAlpha(isSeen ? 1 : 0);
}

}  // namespace zandrel
