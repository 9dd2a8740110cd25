#include "client/buildables/DecorationBehavior.h"

#include "client/objects/DecorationBits.h"
#include "client/objects/GraphicsHandler.h"
#include "client/objects/KessExtensions.h"
#include "client/objects/ZandrelObjectComponent.h"
#include "rules/configuration/TerrainType.h"
#include "rules/map/GridManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

void DecorationBehavior::OnSpawned() {
    BuildableBehavior::OnSpawned();
    const auto& event = identity->creationEvent;
    if (event && DecorationBits(event->extraBits).flipX) graphicsHandler->SetFlipX(true);
    // What grows in a meadow does not grow in a pond.
    const auto ground = static_cast<TerrainType>(Shared().gridManager->terrainGrid.Get(ToKess(Position())) & 0xFFU);
    if (ground == TerrainType::WATER) ShowLook("water");
}

}  // namespace zandrel
