/*
 * Breaks the decoration the first time its health is seen at 0 or below. The flag isBroken keeps
 * later changes of statistics from breaking it again, until ResetState makes the object whole for
 * its next use. Look, solidity and tracking change with every break, while shards and sound depend
 * on the PlaceWatcher.
 */
#include "client/buildables/DecorationBreakableBehavior.h"

#include "client/app/GameManager.h"
#include "client/app/SoundType.h"
#include "client/buildables/PlaceWatcher.h"
#include "client/objects/ClientObjectManager.h"
#include "engine/draw/Particles.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Scene.h"

namespace zandrel {

void DecorationBreakableBehavior::OnCreated() {
    DecorationBehavior::OnCreated();
    // Break fetches this component without checking for it, so it has to be there from the start.
    object.Add<PlaceWatcher>();
}

void DecorationBreakableBehavior::ResetState() {
    DecorationBehavior::ResetState();
    isBroken = false;
    if (spriteRenderer) spriteRenderer->SetEnabled(true);
}

void DecorationBreakableBehavior::StatisticsChanged() {
    DecorationBehavior::StatisticsChanged();
    if (!isBroken && Statistic(StatisticType::HEALTH) <= 0) Break();
}

void DecorationBreakableBehavior::Break() {
    isBroken = true;
    if (object.Get<PlaceWatcher>().HappensNow()) Burst();
    ShowLook("broken");
    SetSolid(false);
    gameManager.objectManager->TrackingStopped.Raise(object);
}

void DecorationBreakableBehavior::Burst() {
    constexpr int SHARDS = 8;
    // Made at the first burst and kept through ResetState, so an object that is used again reuses
    // its particles.
    if (!shards) {
        shards = &object.Child("Shards").Add<Particles>();
        shards->sprite = scene.sprites.Find("effects/shard");
        // Shards come only from Emit, eight for each burst.
        shards->playsByItself = false;
        shards->speed = {1, 2.5F};
        shards->acceleration = {0, -5};
        shards->size = {0.12F, 0.22F};
        shards->spin = {-360, 360};
        shards->lifetime = {0.3F, 0.5F};
        shards->SetLayer("Decorations");
    }
    shards->Emit(SHARDS);
    PlaySound(SoundType::BROKEN_POT);
}

}  // namespace zandrel
