/*
 * Throws particles, shows pictures from a pool and lets words and numbers rise wherever something
 * happens in the match. The constructor builds one shared particle system for each kind of burst
 * and one world canvas for texts; OnStarted then subscribes to the effects that players ask for.
 * Particles go through Throw, which drops them under a closed roof, and single pictures through
 * ShowPicture, which puts them on the layer below roofs there. Digging and dashes are remembered
 * by id, so that requests repeated in each frame do not pile up. ClearAllSpawnedEffects empties
 * bursts, texts, tombstones and that memory together.
 */
#include "client/effects/PolishManager.h"

#include <algorithm>
#include <cmath>

#include "client/app/GameManager.h"
#include "client/arena/ClientCameraManager.h"
#include "client/arena/TileMapManager.h"
#include "client/objects/ClientPhysicsComponent.h"
#include "client/objects/GraphicsHandler.h"
#include "client/objects/KessExtensions.h"
#include "client/objects/Scaveno.h"
#include "client/player/PlayerHandler.h"
#include "client/player/PlayerNews.h"
#include "engine/animation/Tweens.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Particles.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "rules/configuration/TerrainType.h"
#include "rules/map/GridManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

constexpr const char* LAYER = "Projectiles";
constexpr const char* BELOW_ROOFS = "Decorations";
// The canvas is scaled by 1 / 120, so a font size of 48 stands 0.4 cells high and one of 42 stands
// 0.35.
constexpr float TEXT_UNITS_PER_CELL = 120;
// One fixed time and not a span, because Drain divides the way by it to get a speed that ends at
// the attacker.
constexpr float SECONDS_OF_BREATH = 0.5F;
constexpr Vector2 ABOVE_HEAD{0, 1.45F};
constexpr Vector2 ABOVE_NAME{0, 1.8F};

const Template EFFECT_PICTURE("EffectPicture", [](SceneObject& object) { object.Add<SpriteRenderer>(); });

// GOLD and CANDY share the default picture. NONE would get it too, but SpawnFloatingText asks only
// for other icons.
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

// Each value of Burst needs its Add here: Get and ClearAllSpawnedEffects follow the pointers in
// `bursts` without a test for null. What is set after an Add replaces the defaults given there.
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
    stars.shape = Particles::Shape::CIRCLE;
    stars.shapeSize = {0.9F, 0.9F};

    Particles& shards = Add(Burst::SHARDS, "effects/shard");
    shards.size = {0.15F, 0.3F};
    shards.speed = {1, 2.5F};
    shards.acceleration = {0, -5};
    shards.spin = {-360, 360};

    Particles& embers = Add(Burst::EMBERS, "effects/glow");
    embers.size = {0.15F, 0.3F};
    embers.speed = {0.1F, 0.5F};
    embers.lifetime = {0.2F, 0.4F};
    embers.sizeOverLife = Curve{{0, 1}, {1, 0.2F}};

    Particles& drops = Add(Burst::DROPS, "effects/drop");
    drops.size = {0.15F, 0.3F};
    drops.speed = {1.5F, 3};
    // Degrees anticlockwise from the right, so this is a fan of 40 to either side of straight up;
    // the downward acceleration then brings the drops back.
    drops.direction = {50, 130};
    drops.acceleration = {0, -9};

    // Direction and speed are left out, since Drain sets both before each throw.
    Particles& breath = Add(Burst::BREATH, "effects/glow");
    breath.size = {0.2F, 0.45F};
    breath.lifetime = SECONDS_OF_BREATH;

    texts = &object.Child("Texts");
    auto& canvas = texts->Add<Canvas>(Canvas::Place::WORLD);
    canvas.catchesPointer = false;
    canvas.SetLayer(LAYER);
    texts->transform.SetLocalScale(1 / TEXT_UNITS_PER_CELL);
}

// Digging and dashing may be reported in each frame; the methods behind them decide whether
// something new is due. Going down and coming up look the same.
void PolishManager::OnStarted() {
    gameManager.playerNews->EffectNeeded.Add([this](PlayerHandler& player, PlayerNews::Effect effect) {
        switch (effect) {
            case PlayerNews::Effect::DUG_GROUND:
                return AddDugGroundEffect(player.ServerObjectID(), player.transform.Position());
            case PlayerNews::Effect::SHADOW_TRAIL:
                return SpawnShadowTrailEffect(player);
            case PlayerNews::Effect::DIGGER_VANISHED:
            case PlayerNews::Effect::DIGGER_APPEARED:
                return SpawnDigging(player.transform.Position());
        }
    });
}

Particles& PolishManager::Add(Burst burst, const char* picture) {
    auto& made = object.Child(picture).Add<Particles>();
    made.sprite = scene.sprites.Find(picture);
    made.SetLayer(LAYER);
    made.isOpen = false;  // only what is thrown
    made.lifetime = {0.3F, 0.6F};
    made.colorOverLife = {{0, WHITE}, {1, WHITE.WithAlpha(0)}};
    // The slot is the number of the burst, so NUM_BURSTS has to grow with the enum.
    bursts[static_cast<std::size_t>(burst)] = &made;
    return made;
}

// Nobody sees what happens under a closed roof.
void PolishManager::Throw(Burst burst, Vector3 position, int number, const Color& color) const {
    if (gameManager.tileMapManager->IsUnderClosedRoof(position.Flat())) return;
    // One system serves everybody who throws this burst, so place and colour are set anew before
    // Emit; otherwise the colour of the last throw would stay on.
    Particles& thrown = Get(burst);
    thrown.transform.SetPosition(position);
    thrown.color = color;
    thrown.Emit(number);
}

// --- What happens ---------------------------------------------------------------------------------------------------

void PolishManager::SpawnDamageNumber(float loss, Vector2 position, bool hasName, const Color& color) {
    constexpr int FONT_SIZE = 42;
    constexpr float SECONDS = 0.7F;  // the next one comes soon
    // Rounds to whole numbers, halves away from zero: 2.5 shows as 3, and 0.4 as 0.
    SpawnFloatingText(std::to_string(std::lround(loss)), position + (hasName ? ABOVE_NAME : ABOVE_HEAD), color,
                      FloatingTextIcon::NONE, FONT_SIZE, SECONDS);
}

void PolishManager::SpawnWords(const std::string& words, Vector2 position) {
    SpawnFloatingText(words, position + ABOVE_NAME, defaultFloatingTextColor);
}

/// Numbers that come at once stand above each other: side by side they would read as one.
float PolishManager::FreeHeightFor(const Text& label, Vector3 position) const {
    // The height of a line in cells; distances below are measured in it, so larger text keeps
    // larger gaps.
    const float line = label.style.size / TEXT_UNITS_PER_CELL;
    for (const auto& known : texts->Children()) {
        const Text& other = known->Get<Text>();
        const Vector3 place = known->transform.Position();
        // Half of both widths, plus half a line as a gap. Two labels 60 units wide at size 48 need
        // 0.5 + 0.2 = 0.7 cells between their middles.
        const float apart = (label.PreferredWidth() + other.PreferredWidth()) / 2 / TEXT_UNITS_PER_CELL + line / 2;
        const bool isBeside = std::abs(position.x - place.x) < apart && std::abs(position.y - place.y) < 0.6F * line;
        // The label is already a child of `texts` and must not dodge itself. At size 48 a label
        // less than 0.24 above or below counts as beside; going 0.34 above it clears that. The
        // raised height is what the next child is compared with.
        if (&other != &label && isBeside) position.y = place.y + 0.85F * line;
    }
    return position.y;
}

void PolishManager::SpawnFloatingText(const std::string& text, Vector3 position, const Color& color,
                                      FloatingTextIcon icon, int fontSize, float seconds) {
    constexpr float RISE = 0.5F;
    constexpr float LARGE = 1.3F;
    constexpr float SECONDS_LARGE = 0.15F;
    Text& label = AddLabel(*texts, text, static_cast<float>(fontSize));
    label.color = color;
    label.display = true;
    label.outline = 4;
    // The sum of three channels from 0 to 1. `redColor` comes to about 0.84 and gets a white
    // outline, `poisonColor` to about 1.73 and keeps the usual one.
    const bool isDark = color.r + color.g + color.b < 1.2F;
    if (isDark) label.outlineColor = WHITE;
    // Only after the text and its size are set, because the free height depends on the label's
    // width. Older labels count where they have risen to by now.
    position.y = FreeHeightFor(label, position);
    label.object.transform.SetPosition(position);
    if (icon != FloatingTextIcon::NONE) {
        const auto side = static_cast<float>(fontSize);
        SceneObject& picture = AddRectangle(label.object, "Icon", {side, side});
        // Half of both widths to the left sets the picture edge to edge with the text: a label of
        // 60 and a side of 48 give -54.
        picture.FindRect()->SetAnchoredPosition({-(label.rect.Width() + side) / 2, 0});
        auto& image = picture.Add<Image>(PictureOf(icon));
        image.keepsAspect = true;
        FadeTo(image, 0, seconds).SetEase(Ease::IN_QUINT);
    }
    FadeTo(label, 0, seconds).SetEase(Ease::IN_QUINT);
    label.object.transform.SetLocalScale(LARGE);
    ScaleTo(label.object, 1, SECONDS_LARGE);
    // Starts from the height found above and lasts as long as the fade, so the label is destroyed
    // when it can no longer be seen. Its icon is a child and goes with it.
    MoveTo(label.object, position + Vector3{0, RISE}, seconds).OnComplete([&label] { label.object.Destroy(); });
}

void PolishManager::SpawnSpawningEffect(Vector3 position) {
    Throw(Burst::STARS, position, 12);
}

// Pictures are used again, so whatever an earlier effect may have changed on the renderer is set
// back here. Callers set their own colour, scale and order afterwards.
SpriteRenderer& PolishManager::ShowPicture(std::string_view sprite, Vector3 position, float seconds,
                                           const char* layer) {
    SceneObject& shown = gameManager.scaveno->Spawn(EFFECT_PICTURE, position);
    auto& picture = shown.Get<SpriteRenderer>();
    picture.sprite = scene.sprites.Find(sprite);
    picture.color = WHITE;
    picture.size.reset();
    picture.flipX = false;
    // A closed roof overrules the layer that was asked for; otherwise the picture would be drawn
    // over the roof.
    picture.SetLayer(gameManager.tileMapManager->IsUnderClosedRoof(position.Flat()) ? BELOW_ROOFS : layer);
    picture.SetOrder(0);
    // With STAYS, which is 0, nothing is scheduled, and the caller has to despawn the picture.
    if (seconds > 0) gameManager.scaveno->DespawnAfterDelay(shown, seconds);
    return picture;
}

bool PolishManager::IsWater(Vector3 position) const {
    const int terrain = Shared().gridManager->terrainGrid.Get(ToKess(position.Flat()));
    // Only the low byte names the terrain; higher bits are masked off, so 0x0103 counts as 3.
    return static_cast<TerrainType>(terrain & 0xFF) == TerrainType::WATER;
}

void PolishManager::SpawnBuildingDust(Vector3 position) {
    Throw(Burst::DUST, position, 8);
}

void PolishManager::SpawnHit(Vector3 position, const Color& color) {
    // Drops stay white: the colour of the projectile is for sparks alone.
    if (IsWater(position)) return Throw(Burst::DROPS, position, 8);
    Throw(Burst::SPARKS, position, 6, color);
}

void PolishManager::SpawnBulletParticles(Vector3 position, const Color& color) {
    Throw(Burst::EMBERS, position, 1, color);
}

void PolishManager::SpawnFootPuff(Vector3 position) {
    constexpr Color FAINT{1, 1, 1, 0.5F};
    Throw(Burst::DUST, position, 1, FAINT);
}

// Whoever is hidden must not be betrayed by the blows of others.
void PolishManager::SpawnMeleeHitEffects(PlayerHandler& attacker, const UseAbilityEvent& event) {
    for (const ClientPhysicsComponent* struck : attacker.FindBodiesHitByMeleeAttack(event)) {
        // Bodies without a graphics handler are passed over, since nothing tells whether they can
        // be seen.
        const GraphicsHandler* graphics = struck->graphicsHandler;
        if (graphics && graphics->IsCurrentlyVisibleForLocalPlayer()) {
            Throw(Burst::SPARKS, struck->transform.Position(), 6);
        }
    }
}

void PolishManager::ClearAllSpawnedEffects() {
    for (Particles* burst : bursts)
        burst->Clear();
    texts->DestroyChildren();
    // The list is emptied before the loop, so a RemoveTombStone in the middle of a Despawn cannot
    // erase from what is being walked through.
    for (SceneObject* tombstone : std::exchange(activeTombStones, {}))
        gameManager.scaveno->Despawn(tombstone);
    // Forgetting these makes the next dig leave a mound at once. A LeaveTrail that still runs
    // finds its id gone at its next update and ends.
    lastDugGround.clear();
    lastDashes.clear();
}

}  // namespace zandrel
