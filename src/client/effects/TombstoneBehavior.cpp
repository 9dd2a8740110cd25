#include "client/effects/TombstoneBehavior.h"

#include "client/app/GameManager.h"
#include "client/arena/TerrainPictures.h"
#include "client/arena/TileMapManager.h"
#include "client/effects/PolishManager.h"
#include "client/objects/GraphicsHandler.h"
#include "client/objects/KessExtensions.h"
#include "client/objects/PictureName.h"
#include "client/objects/Scaveno.h"
#include "client/objects/ScavenoRecyclableObject.h"
#include "client/player/PlayerHandler.h"
#include "core/LoggerBase.h"
#include "engine/animation/Tweens.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/TerrainType.h"
#include "rules/map/GridManager.h"
#include "rules/map/SharedLightingManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "schema/Names.h"

namespace zandrel {

void TombstoneBehavior::OnCreated() {
    // It falls, while the object stays where it stands.
    spriteRenderer = &object.Child("Stone").Add<SpriteRenderer>();
    spriteRenderer->SetLayer("Decorations");
    object.Add<ScavenoRecyclableObject>().Bind(*this, object_order::BEHAVIOUR, nullptr, nullptr,
                                               &TombstoneBehavior::OnDespawned);
}

void TombstoneBehavior::OnDespawned() {
    StopRoutines();
    gameManager.polishManager->RemoveTombStone(object);
}

void TombstoneBehavior::Initialize(MetaID tombstone) {
    constexpr float SECONDS_TO_FALL = 0.3F;
    constexpr Vector2 HEIGHT{0, 1.5F};
    const std::string own = "items/" + PictureName(tombstone);
    const bool isTombstone = Shared().configurationManager->IsTombstone(tombstone);
    if (!isTombstone && tombstone != MetaID::UNINITIALIZED) {
        Log().Warn("Tombstone SetMetaId given config data without tombstoneData, metaId: {0}", NameOf(tombstone));
    }
    const bool isUsual = tombstone == MetaID::TOMBSTONE_UNINITIALIZED_0;
    const bool isSpecial = isTombstone && !isUsual && scene.sprites.Has(own);
    spriteRenderer->sprite = isSpecial ? scene.sprites.Find(own) : FindUsualPicture();
    spriteRenderer->transform.SetLocalPosition(HEIGHT);
    MoveLocalTo(spriteRenderer->object, {}, SECONDS_TO_FALL).SetEase(Ease::IN_QUAD);
    Start(Stand(IsInGrass() ? GraphicsHandler::GRASS_ALPHA_PLAYER : 1));
}

SpritePtr TombstoneBehavior::FindUsualPicture() const {
    const std::string usual = "items/tombstone-uninitialized-0";
    const Vector2 place = transform.Position().Flat();
    const auto ground = static_cast<TerrainType>(Shared().gridManager->terrainGrid.Get(ToKess(place)) & 0xFFU);
    if (ground == TerrainType::CASTLE_FLOOR) return scene.sprites.Find(usual + "-paved");
    return FindInLand(scene.sprites, usual, gameManager.tileMapManager->FindTerrainSkinAt(place));
}

bool TombstoneBehavior::IsInGrass() const {
    const PlayerHandler* player = gameManager.localPlayer;
    return player && player->sharedPlayerComponent->sharedLightingManager->IsGrassAreaAtWorldPosition(
                         ToKess(transform.Position().Flat()));
}

Routine TombstoneBehavior::Stand(float fullAlpha) {
    constexpr float SECONDS_TO_FADE = 1;
    spriteRenderer->color = WHITE.WithAlpha(0);
    FadeTo(*spriteRenderer, fullAlpha, SECONDS_TO_FADE / 2);
    co_await Seconds(SECONDS_TO_STAND - SECONDS_TO_FADE);
    FadeTo(*spriteRenderer, 0, SECONDS_TO_FADE);
    co_await Seconds(SECONDS_TO_FADE);
    gameManager.scaveno->Despawn(&object);
}

}  // namespace zandrel
