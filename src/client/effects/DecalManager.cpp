/*
 * Keeps marks on the ground in a list sorted by end time, the soonest first. SpawnNewDecal inserts
 * in that order, OnFrame fades what is past its time, and Remove takes marks from the front. Both
 * the early stop in OnFrame and the removal rely on the order.
 */
#include "client/effects/DecalManager.h"

#include <algorithm>

#include "client/app/GameManager.h"
#include "client/app/PerformanceManager.h"
#include "client/effects/PolishManager.h"
#include "client/objects/Scaveno.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Scene.h"

namespace zandrel {

void DecalManager::SpawnNewDecal(std::string_view sprite, Vector3 position, bool flipX, float lifetime, float alpha) {
    PolishManager& polish = *gameManager.polishManager;
    if (!gameManager.performanceManager->IsInGameFeatureEnabled(InGameFeature::GROUND_DECALS)) return;
    if (polish.IsWater(position)) return;
    SpriteRenderer& mark = polish.ShowPicture(sprite, position, PolishManager::STAYS, "Decorations");
    mark.SetOrder(-2);  // under everybody
    mark.flipX = flipX;
    mark.color.a = std::min(alpha, 1.0F);
    const double endTime = scene.time.now + lifetime;
    const auto next = std::ranges::lower_bound(decalObjectandTimers, endTime, {}, &DecalObjectAndTimer::endTime);
    decalObjectandTimers.insert(next, {endTime, mark.color.a, &mark});
    // The one thrown out is whichever ends soonest, and that can be the mark just added.
    if (decalObjectandTimers.size() > MAX_ACTIVE_DECALS) Remove(1);
}

void DecalManager::OnFrame() {
    std::size_t numExpired = 0;
    for (const DecalObjectAndTimer& mark : decalObjectandTimers) {
        const float fadedFor = static_cast<float>(scene.time.now - mark.endTime);
        // Those behind end no earlier, so none of them has begun to fade.
        if (fadedFor <= 0) break;
        if (fadedFor > FADE_TIME) ++numExpired;
        // Halfway through the fade, a mark of 0.8 stands at 0.4.
        mark.decalRenderer->color.a = mark.baseAlpha * std::max(0.0F, 1 - fadedFor / FADE_TIME);
    }
    // Removed only after the loop, since erasing inside it would upset the iteration.
    if (numExpired > 0) Remove(numExpired);
}

// The count must not exceed the size of the list. Objects are despawned first, while the entries
// still hold the pointers to them.
void DecalManager::Remove(std::size_t count) {
    const auto end = decalObjectandTimers.begin() + static_cast<std::ptrdiff_t>(count);
    for (auto mark = decalObjectandTimers.begin(); mark != end; ++mark)
        gameManager.scaveno->Despawn(&mark->decalRenderer->object);
    decalObjectandTimers.erase(decalObjectandTimers.begin(), end);
}

void DecalManager::ResetState() {
    Remove(decalObjectandTimers.size());
}

}  // namespace zandrel
