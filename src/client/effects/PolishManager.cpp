#include "client/effects/PolishManager.h"

#include <algorithm>

#include "client/app/GameManager.h"
#include "client/arena/ClientCameraManager.h"
#include "client/objects/ClientPhysicsComponent.h"
#include "client/player/PlayerHandler.h"
#include "engine/animation/Tweens.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Particles.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

constexpr const char* LAYER = "Projectiles";
constexpr float TEXT_UNITS_PER_CELL = 120;

constexpr const char* PictureOf(FloatingTextIcon icon) {
    switch (icon) {
        case FloatingTextIcon::WOOD:
            return "objects/loot-wood";
        case FloatingTextIcon::STONE:
            return "objects/loot-stone";
        case FloatingTextIcon::TRIDENT:
            return "objects/pickup-trident";
        case FloatingTextIcon::POWER_ORB:
            return "objects/loot-power-orb";
        default:
            return "objects/loot";
    }
}

}  // namespace

PolishManager::PolishManager() {
    Particles& dust = Add(Burst::DUST, "effects/puff");
    dust.size = {0.25F, 0.5F};
    dust.speed = {0.4F, 1.2F};

    Particles& sparks = Add(Burst::SPARKS, "effects/spark");
    sparks.size = {0.15F, 0.3F};
    sparks.speed = {1, 3};
    sparks.lifetime = {0.15F, 0.3F};

    Particles& stars = Add(Burst::STARS, "effects/star");
    stars.size = {0.15F, 0.35F};
    stars.speed = {0.5F, 2};

    Particles& shards = Add(Burst::SHARDS, "effects/shard");
    shards.size = {0.15F, 0.3F};
    shards.speed = {1, 2.5F};
    shards.acceleration = {0, -5};
    shards.spin = {-360, 360};

    Particles& fire = Add(Burst::FIRE, "effects/glow");
    fire.size = {0.4F, 0.9F};
    fire.glows = true;
    fire.shape = Particles::Shape::CIRCLE;

    texts = &object.Child("Texts");
    auto& canvas = texts->Add<Canvas>(Canvas::Place::WORLD);
    canvas.catchesPointer = false;
    canvas.SetLayer(LAYER);
    texts->transform.SetLocalScale(1 / TEXT_UNITS_PER_CELL);
}

Particles& PolishManager::Add(Burst burst, const char* picture) {
    auto& made = object.Child(picture).Add<Particles>();
    made.sprite = scene.sprites.Find(picture);
    made.SetLayer(LAYER);
    made.playsByItself = false;
    made.lifetime = {0.3F, 0.6F};
    made.colorOverLife = {{0, WHITE}, {1, CLEAR}};
    bursts[static_cast<std::size_t>(burst)] = &made;
    return made;
}

void PolishManager::Throw(Burst burst, Vector3 position, int number, const Color& color) const {
    Particles& thrown = Get(burst);
    thrown.transform.SetPosition(position);
    thrown.color = color;
    thrown.Emit(number);
}

// --- What happens ---------------------------------------------------------------------------------------------------

void PolishManager::SpawnFloatingText(const std::string& text, Vector3 position, const Color& color,
                                      FloatingTextIcon icon, int fontSize) {
    constexpr float RISE = 0.5F;
    constexpr float SECONDS = 1;
    Text& label = AddLabel(*texts, text, static_cast<float>(fontSize));
    label.color = color;
    label.display = true;
    label.outline = 4;
    label.object.transform.SetPosition(position);
    if (icon != FloatingTextIcon::NONE) {
        const auto side = static_cast<float>(fontSize);
        SceneObject& picture = AddRectangle(label.object, "Icon", {side, side});
        picture.FindRect()->SetAnchoredPosition({-(label.rect.Width() + side) / 2, 0});
        auto& image = picture.Add<Image>(PictureOf(icon));
        image.keepsAspect = true;
        FadeTo(image, 0, SECONDS).SetEase(Ease::IN_QUINT);
    }
    FadeTo(label, 0, SECONDS).SetEase(Ease::IN_QUINT);
    MoveTo(label.object, position + Vector3{0, RISE}, SECONDS).OnComplete([&label] { label.object.Destroy(); });
}

void PolishManager::SpawnSpawningEffect(Vector3 position) {
    Throw(Burst::STARS, position, 12);
}

void PolishManager::SpawnDeathEffect(Vector3 position, MetaID /*tombstone*/, bool isPlayer, bool isFriendly) {
    if (gameManager.changingState) return;
    if (isPlayer) Throw(Burst::STARS, position, 16, isFriendly ? friendlyColor : enemyColor);
    Throw(isPlayer ? Burst::DUST : Burst::SHARDS, position, 10);
}

void PolishManager::SpawnBuildingDust(Vector3 position) {
    Throw(Burst::DUST, position, 8);
}

void PolishManager::SpawnHit(Vector3 position) {
    Throw(Burst::SPARKS, position, 6);
}

void PolishManager::SpawnExplosion(Vector3 position, ObjectType type, float radius) {
    constexpr Color FLAME = Color::Hex(0xFFA030);
    constexpr Color FROST = Color::Hex(0x7FE0FF);
    const bool isCold = type == ObjectType::BULLET_ICE_PRINCESS || type == ObjectType::BULLET_CREEP_ICE_PRINCESS;
    Particles& fire = Get(Burst::FIRE);
    fire.shapeSize = Vector2{radius, radius};
    fire.speed = {radius / 2, radius * 2};
    Throw(Burst::FIRE, position, 24, isCold ? FROST : FLAME);
    Throw(Burst::DUST, position, 10);
    ShakeCamera(position, type);
}

void PolishManager::SpawnMeleeHitEffects(PlayerHandler& attacker, const UseAbilityEvent& event) {
    for (const ClientPhysicsComponent* struck : attacker.FindBodiesHitByMeleeAttack(event))
        Throw(Burst::SPARKS, struck->transform.Position(), 6);
}

// The farther away, the weaker.
void PolishManager::ShakeCamera(Vector3 position, ObjectType type) const {
    constexpr float SECONDS = 0.5F;
    constexpr float STRENGTH = 0.1F;
    struct Reach {
        float farthest;
        float full;
        float factor;
    };
    Reach reach{15, 9, 1};
    if (type == ObjectType::BULLET_CATAPULT_BALL) reach = {4, 1, 0.5F};
    if (type == ObjectType::EXPLODING_BARREL || type == ObjectType::HIDDEN_MINE) reach.factor = 1.3F;
    if (type == ObjectType::THROWABLE_BOMB) reach.factor = 0.9F;

    const Camera* camera = gameManager.cameraManager->mainCamera;
    if (!camera) return;
    const float distance = Distance(camera->transform.Position().Flat(), position.Flat());
    if (distance > reach.farthest) return;
    const float beyond = std::clamp((distance - reach.full) / (reach.farthest - reach.full), 0.0F, 1.0F);
    gameManager.cameraManager->Shake(STRENGTH * (1 - beyond / 2) * reach.factor, SECONDS);
}

void PolishManager::ClearAllSpawnedEffects() {
    for (Particles* burst : bursts)
        burst->Clear();
    texts->DestroyChildren();
}

}  // namespace zandrel
