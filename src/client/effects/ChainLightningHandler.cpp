/*
 * Shows one lightning strike and its leaps. Initialize stores the settings, plays the sound and
 * draws the first bolt at once; PlaceHits then runs on over later frames and draws a bolt for each
 * further object through PlaceHit. If nobody was struck, only a shrinking ball appears.
 */
#include "client/effects/ChainLightningHandler.h"

#include <algorithm>
#include <utility>

#include "client/app/AudioManager.h"
#include "client/app/GameManager.h"
#include "client/app/SoundType.h"
#include "client/effects/Direction.h"
#include "client/effects/PolishManager.h"
#include "client/objects/ClientNetworkPositionHandler.h"
#include "client/objects/ClientObjectManager.h"
#include "client/objects/KessExtensions.h"
#include "engine/animation/Tweens.h"
#include "engine/draw/SpriteRenderer.h"

namespace zandrel {

void ChainLightningHandler::Initialize(InputSettings newSettings) {
    // Stored before the routine starts, because PlaceHits still reads the settings long after this
    // call has returned.
    settings = std::move(newSettings);
    const bool hits = !settings.affectedObjectIDs.empty();
    gameManager.audioManager->PlaySound(hits ? SoundType::CHAIN_LIGHTNING_HIT : SoundType::CHAIN_LIGHTNING_MISS,
                                        settings.targetPosition);
    if (hits) {
        PlaceHit(settings.targetPosition, settings.casterPosition);
        Start(PlaceHits());
    } else {
        SpriteRenderer& fizzle =
            gameManager.polishManager->ShowPicture("effects/lightning-ball", settings.targetPosition, LIFETIME_PER_HIT);
        ScaleTo(fizzle.object, 0, LIFETIME_PER_HIT);
    }
}

Routine ChainLightningHandler::PlaceHits() {
    std::vector<Vector2> chain{settings.targetPosition};
    // The loop keeps its place in this list across the waits, so the list must not change until
    // the routine ends. The third object is struck about 0.45 seconds after the start, and one
    // that is skipped still uses up its delay.
    for (const int id : settings.affectedObjectIDs) {
        co_await Seconds(DELAY_PER_HIT);
        const Vector2 struck = ToEngine(gameManager.objectManager->GetLastPositionByServerID(id));
        if (ClientNetworkPositionHandler::IsOffscreen(struck)) continue;  // nobody knows where it is now
        // The bolt comes from the nearest place already struck, not from the latest. After places
        // at 0 and 5 on a line, one at -1 is reached from 0. The chain starts with the target, so
        // there is always a nearest.
        const Vector2 from =
            *std::ranges::min_element(chain, {}, [struck](Vector2 place) { return Distance(place, struck); });
        PlaceHit(struck, from);
        chain.push_back(struck);
    }
}

void ChainLightningHandler::PlaceHit(Vector2 position, Vector2 parentPosition) const {
    constexpr Vector2 CHEST{0, 0.5F};
    constexpr float THICKNESS = 0.5F;
    PolishManager& polish = *gameManager.polishManager;
    SpriteRenderer& ball = polish.ShowPicture("effects/lightning-ball", position + CHEST, LIFETIME_PER_HIT);
    RotateTo(ball.object, 90, LIFETIME_PER_HIT);
    // The fade is slow at first: halfway through, only about 3 percent (0.5 to the fifth power) of
    // it is done.
    FadeTo(ball, 0, LIFETIME_PER_HIT).SetEase(Ease::IN_QUINT);

    // Both ends would be raised by CHEST alike, so it cancels out of length and angle.
    const Vector2 way = parentPosition - position;
    SpriteRenderer& bolt = polish.ShowPicture("effects/lightning-bolt", position + CHEST, LIFETIME_PER_HIT);
    bolt.size = Vector2{way.Length(), THICKNESS};
    bolt.transform.SetRotation(AngleOf(way));
    FadeTo(bolt, 0, LIFETIME_PER_HIT).SetEase(Ease::IN_QUINT);
}

}  // namespace zandrel
