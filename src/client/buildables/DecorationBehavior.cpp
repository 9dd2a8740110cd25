/*
 * Picks the look of a decoration when it spawns, from the extra bits of its creation event. A
 * picture of its own comes first; without one it keeps the look of its kind, except that a
 * non-blocking decoration in water gets a look made for that.
 */
#include "client/buildables/DecorationBehavior.h"

#include <cstdint>
#include <string>

#include "client/app/GameManager.h"
#include "client/buildables/DecorationPictures.h"
#include "client/objects/DecorationBits.h"
#include "client/objects/GraphicsHandler.h"
#include "client/objects/KessExtensions.h"
#include "client/objects/ZandrelObjectComponent.h"
#include "core/LoggerBase.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/Scene.h"
#include "rules/configuration/TerrainType.h"
#include "rules/map/GridManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

void DecorationBehavior::OnSpawned() {
    BuildableBehavior::OnSpawned();
    // Without a creation event the bits count as 0.
    const std::uint16_t extraBits = identity->creationEvent ? identity->creationEvent->extraBits : std::uint16_t{0};
    const DecorationBits bits(extraBits);
    if (bits.flipX) graphicsHandler->SetFlipX(true);
    // Index 8 asks for "decorations/well". Numbers without a name, and names without a picture, go
    // on below.
    if (const std::string picture = DecorationPicture(bits.index); scene.sprites.Has(picture)) {
        SetUsualLook(picture, bits.land == TerrainSkin::DEFAULT ? std::nullopt : std::optional(bits.land));
        const bool isOneCellLarge = Type() == ObjectType::DECORATION_TILE_BLOCKER;
        // The whole bits are the key, not just the index, so the same picture flipped counts as a
        // disguise of its own.
        if (isOneCellLarge) gameManager.decorationStatsThatCanBeUsedAsDisguise.Set(extraBits, true);
        return;
    }
    // The cast turns a negative index into a huge one, so a single comparison catches both ends.
    // With 28 names, 27 is the last valid index. An index such as 12, which has an empty name, is
    // not an error.
    if (static_cast<std::size_t>(bits.index) >= DECORATION_NAMES.size()) {
        Log().Error("DecorationManager GetPrefabFromDecorationCode Invalid decorationIndex: {0}, length {1}",
                    bits.index, DECORATION_NAMES.size());
    }
    // What grows in a meadow does not grow in a pond.
    const auto ground = static_cast<TerrainType>(Shared().gridManager->terrainGrid.Get(ToKess(Position())) & 0xFFU);
    if (ground == TerrainType::WATER && Type() == ObjectType::DECORATION_NON_BLOCKER) {
        SetUsualLook("objects/decoration-non-blocker-water");
    }
}

}  // namespace zandrel
