/*
 * Sizes the cloud and its pulsing area by the radius in the game data, once the object is in the
 * scene.
 */
#include "client/buildables/PoisonAreaBehavior.h"

#include "client/buildables/EffectArea.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/SceneObject.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

void PoisonAreaBehavior::OnCreated() {
    BuildableBehavior::OnCreated();
    area = &EffectArea::Below(object);
}

void PoisonAreaBehavior::OnAddedToScene() {
    const float radius = Shared().gameData->GetStartStatisticForObjectType(Type(), StatisticType::AOE_RADIUS, true);
    if (radius <= 0) return;
    // The size is a full width, hence twice the radius: 1.5 gives 3 by 3.
    spriteRenderer->size = Vector2{2 * radius, 2 * radius};
    area->Show(radius);
    area->Pulse();
}

}  // namespace zandrel
