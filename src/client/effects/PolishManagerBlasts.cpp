// What bursts, and what breaks open.

#include <algorithm>
#include <cmath>

#include "client/app/GameManager.h"
#include "client/arena/ClientCameraManager.h"
#include "client/effects/PolishManager.h"
#include "engine/animation/Tweens.h"
#include "engine/draw/Camera.h"
#include "engine/draw/SpriteRenderer.h"

namespace zandrel {

namespace {

/// Magic bursts without moving the earth.
bool ShakesGround(ObjectType type) {
    // A main tower is in both lists: it shakes the ground and bursts in frost.
    return type == ObjectType::THROWABLE_BOMB || type == ObjectType::EXPLODING_BARREL ||
           type == ObjectType::HIDDEN_MINE || type == ObjectType::MAIN_TOWER;
}

/// What its pictures are called beside those of fire.
const char* KindOfBlast(ObjectType type) {
    const bool isCold = type == ObjectType::BULLET_ICE_PRINCESS || type == ObjectType::BULLET_CREEP_ICE_PRINCESS ||
                        type == ObjectType::MAIN_TOWER;
    // Added to the end of each picture's name, so "effects/blast-1" becomes
    // "effects/blast-1-frost".
    return isCold ? "-frost" : "";
}

}  // namespace

void PolishManager::SpawnExplosion(Vector3 position, ObjectType type, float radius) {
    constexpr int SHARDS = 10;
    Start(Blast(position, radius, KindOfBlast(type), 0));
    // Over water drops fly instead of shards, in the same number.
    Throw(IsWater(position) ? Burst::DROPS : Burst::SHARDS, position, SHARDS);
    if (ShakesGround(type)) ShakeCamera(position, type);
}

// Only the blast itself, after a delay: no shards and no shaking.
void PolishManager::SpawnDoomExplosion(Vector3 position, float startDelay) {
    constexpr float RADIUS = 0.8F;
    Start(Blast(position, RADIUS, "", startDelay));
}

// `kind` is a string of its own, because the routine goes on after its caller has returned.
Routine PolishManager::Blast(Vector3 position, float radius, std::string kind, float delay) {
    constexpr float SECONDS_OF_FLASH = 0.08F;
    constexpr float SECONDS_UNTIL_FIRE = 0.06F;
    constexpr float SECONDS_OF_FIRE = 0.15F;
    constexpr float SECONDS_OF_SMOKE = 0.3F;
    if (delay > 0) co_await Seconds(delay);
    const auto show = [&](const char* picture, float seconds, float size) -> SpriteRenderer& {
        SpriteRenderer& shown = ShowPicture(picture + kind, position, seconds);
        // Sizes are shares of the radius. With a radius of 2 the flash is 1.6, the fire grows from
        // 1.4 to 2 and the smoke from 2 to 2.2.
        shown.transform.SetLocalScale(size * radius);
        return shown;
    };
    show("effects/blast-1", SECONDS_OF_FLASH, 0.8F);
    // Shorter than the flash by 0.02 seconds, so the fire is there before the flash goes and no
    // gap shows.
    co_await Seconds(SECONDS_UNTIL_FIRE);
    ScaleTo(show("effects/blast-2", SECONDS_OF_FIRE, 0.7F).object, radius, SECONDS_OF_FIRE).SetEase(Ease::OUT_QUAD);
    co_await Seconds(SECONDS_OF_FIRE);
    SpriteRenderer& smoke = show("effects/blast-3", SECONDS_OF_SMOKE, 1);
    ScaleTo(smoke.object, 1.1F * radius, SECONDS_OF_SMOKE);
    FadeTo(smoke, 0, SECONDS_OF_SMOKE).SetEase(Ease::IN_QUAD);
}

void PolishManager::SpawnChestLight(Vector3 position) {
    constexpr float SECONDS = 0.7F;
    constexpr Color GOLD = Color::Hex(0xFFD84A);
    SpriteRenderer& light = ShowPicture("effects/light-column", position, SECONDS);
    light.color = GOLD;
    light.transform.SetLocalScale({0.2F, 1});
    // Opens sideways only, from a fifth of its width, in a quarter of the time; the late easing of
    // the fade keeps it bright meanwhile.
    ScaleTo(light.object, 1, SECONDS / 4).SetEase(Ease::OUT_BACK);
    FadeTo(light, 0, SECONDS).SetEase(Ease::IN_QUINT);
    Throw(Burst::STARS, position, 10, GOLD);
}

// The farther away from the eye, which is above the ground, the weaker.
void PolishManager::ShakeCamera(Vector3 position, ObjectType type) const {
    constexpr float SECONDS = 0.5F;
    constexpr float STRENGTH = 0.1F;
    constexpr float HEIGHT_OF_EYE = 10;
    constexpr float FARTHEST = 15;
    constexpr float FULL = 9;
    float factor = 1;
    if (type == ObjectType::EXPLODING_BARREL || type == ObjectType::HIDDEN_MINE) factor = 1.3F;
    if (type == ObjectType::THROWABLE_BOMB) factor = 0.9F;

    const Camera* camera = gameManager.cameraManager->mainCamera;
    if (!camera) return;
    // Straight below the camera this is 10, not 0. The limit of 15 is reached about 11.2 cells
    // away on the ground.
    const float distance = std::hypot(Distance(camera->transform.Position().Flat(), position.Flat()), HEIGHT_OF_EYE);
    if (distance > FARTHEST) return;
    const float beyond = std::clamp((distance - FULL) / (FARTHEST - FULL), 0.0F, 1.0F);
    // Falls to half at the limit and stops beyond it. Straight below, `beyond` is 1/6, so the
    // strength is about 0.092 before the factor.
    gameManager.cameraManager->Shake(STRENGTH * (1 - beyond / 2) * factor, SECONDS);
}

}  // namespace zandrel
