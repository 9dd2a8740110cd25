/*
 * Keeps one constant table of how kinds of projectile look in flight and what marks they leave,
 * and finds their pictures by name. FindBulletInfo reads the table alone. FindBulletSprite and
 * FindChargeFrame build a name from the kind, add endings to it, and ask the sprite index which of
 * these names exist, so a new picture variant needs a file with the right name and no change here.
 * Nothing is remembered between calls.
 */
#include "client/effects/BulletInfo.h"

#include <cmath>
#include <string>

#include "client/objects/PictureName.h"
#include "core/KindTable.h"
#include "engine/draw/SpriteIndex.h"

namespace zandrel {

namespace {

// The first mark has no direction and may be mirrored; the other four are each bound to one
// direction of flight, so they need no mirroring. All five stay off whatever is hit outside the
// ground and strong walls.
constexpr DecalInfo ARROW_MARKS[] = {
    {.sprite = "effects/decal-arrow", .canFlipX = true, .doNotSpawnOnHit = true},
    {.sprite = "effects/decal-arrow-left", .direction = AnimationDirection::LEFT, .doNotSpawnOnHit = true},
    {.sprite = "effects/decal-arrow-right", .direction = AnimationDirection::RIGHT, .doNotSpawnOnHit = true},
    {.sprite = "effects/decal-arrow-up", .direction = AnimationDirection::UP, .doNotSpawnOnHit = true},
    {.sprite = "effects/decal-arrow-down", .direction = AnimationDirection::DOWN, .doNotSpawnOnHit = true},
};
// A list of one, because decalInfos is a span. doNotSpawnOnHit keeps its default of false here,
// unlike in the fainter list below.
constexpr DecalInfo SCORCH_MARKS[] = {{.sprite = "effects/decal-scorch", .alpha = 0.8F}};
constexpr DecalInfo SMALL_SCORCH_MARKS[] = {{.sprite = "effects/decal-scorch", .alpha = 0.4F, .doNotSpawnOnHit = true}};
constexpr DecalInfo CRACKS[] = {{.sprite = "effects/decal-crack", .canFlipX = true}};
constexpr DecalInfo FROST[] = {{.sprite = "effects/decal-frost", .alpha = 0.9F, .canFlipX = true}};
constexpr DecalInfo SPLATS[] = {{.sprite = "effects/decal-splat", .canFlipX = true, .doNotSpawnOnHit = true}};

constexpr Color STEEL = Color::Hex(0xC4BCCC);
constexpr Color ICE = Color::Hex(0x39B1D8);
constexpr Color DUST = Color::Hex(0xC9C9C9);
constexpr Color SLIME = Color::Hex(0xAED03A);

// A row names only what differs from the defaults in BulletInfo. BULLET_SHAMAN, for example, names
// no colour and no marks, so its trail is white, 0.25 wide, and it leaves nothing behind. Named
// fields must stand in the order in which the struct declares them, or the row does not compile.
// The spans only point at the lists above, which therefore have to be static constants.
constexpr KindRow<ObjectType, BulletInfo> ROWS[] = {
    {ObjectType::BULLET_FIRE,
     {.trailColor = Color::Hex(0xFF0000),
      .trailWidth = 0.25F,
      .sheds = true,
      .surges = true,
      .decalInfos = SMALL_SCORCH_MARKS}},
    {ObjectType::BULLET_FIREBALL,
     {.trailColor = Color::Hex(0xB02828),
      .trailWidth = 0.25F,
      .sheds = true,
      .surges = true,
      .decalInfos = SCORCH_MARKS}},
    {ObjectType::THROWABLE_BOMB,
     {.trailColor = Color::Hex(0xFFEB04), .sheds = true, .decalInfos = SCORCH_MARKS, .decalLifeTime = 4}},
    {ObjectType::BULLET_BOLT, {.trailColor = STEEL, .decalInfos = ARROW_MARKS}},
    {ObjectType::BULLET_ARROW, {.trailColor = STEEL, .decalInfos = ARROW_MARKS}},
    {ObjectType::BULLET_ARROW_STRONG, {.trailColor = STEEL, .decalInfos = ARROW_MARKS}},
    {ObjectType::BULLET_LONG_SHOT, {.trailColor = STEEL, .decalInfos = ARROW_MARKS, .decalLifeTime = 2}},
    {ObjectType::BULLET_ARROW_SILENCE, {.trailColor = Color::Hex(0x3AAED0).WithAlpha(0.5F), .decalInfos = ARROW_MARKS}},
    {ObjectType::BULLET_NINJA, {.trailColor = STEEL}},
    {ObjectType::BULLET_CREEP_NINJA, {.trailColor = STEEL}},
    {ObjectType::BULLET_ICE, {.trailColor = ICE, .trailWidth = 0.25F}},
    {ObjectType::BULLET_ICE_PRINCESS,
     {.trailColor = ICE, .trailWidth = 0.25F, .sheds = true, .surges = true, .decalInfos = FROST, .decalLifeTime = 2}},
    {ObjectType::BULLET_CREEP_ICE_PRINCESS,
     {.trailColor = ICE, .trailWidth = 0.25F, .sheds = true, .surges = true, .decalInfos = FROST, .decalLifeTime = 2}},
    {ObjectType::BULLET_CATAPULT_BALL,
     {.trailColor = DUST, .trailWidth = 0.25F, .decalInfos = CRACKS, .decalLifeTime = 3}},
    {ObjectType::BULLET_ROCK, {.trailColor = DUST, .trailWidth = 0.25F, .decalInfos = CRACKS, .decalLifeTime = 2}},
    {ObjectType::BULLET_ARROW_POISON, {.trailColor = SLIME, .sheds = true, .decalInfos = SPLATS}},
    {ObjectType::BULLET_POISON_SPIT, {.trailColor = SLIME, .decalInfos = SPLATS}},
    {ObjectType::BULLET_AZTEC, {.trailColor = SLIME, .decalInfos = SPLATS}},
    {ObjectType::BULLET_ALCHEMIST, {.decalInfos = SPLATS, .decalLifeTime = 2}},
    {ObjectType::BULLET_SPARK, {.trailColor = Color::Hex(0x9C0EB3), .sheds = true, .surges = true}},
    {ObjectType::BULLET_SHAMAN, {.trailWidth = 0.25F, .sheds = true, .surges = true}},
};
constexpr KindTable<ROWS> BULLET_INFOS;

std::string PictureOf(ObjectType bulletType) {
    return "projectiles/" + PictureName(bulletType);
}

}  // namespace

const BulletInfo& FindBulletInfo(ObjectType bulletType) {
    return BULLET_INFOS[bulletType];
}

// The way back comes first and ignores skin and side. Otherwise the skin's picture replaces the
// usual one if it exists, and only then is the friendly ending tried on the picture chosen. So a
// skin without a friendly picture of its own is shown as it is, even where the usual picture has a
// friendly one.
SpritePtr FindBulletSprite(SpriteIndex& sprites, ObjectType bulletType, int skinID, bool isFriendly, bool isReturning) {
    const std::string usual = PictureOf(bulletType);
    const std::string returning = usual + "-returning";
    if (isReturning && sprites.Has(returning)) return sprites.Find(returning);
    const std::string ofSkin = usual + "-skin-" + std::to_string(skinID);
    // Both choices are named strings of the same type, so this refers to one of them and copies
    // nothing.
    const std::string& shown = sprites.Has(ofSkin) ? ofSkin : usual;
    const std::string friendly = shown + "-friendly";
    return sprites.Find(isFriendly && sprites.Has(friendly) ? friendly : shown);
}

// The share must lie between 0 and 1, since nothing here clamps it.
SpritePtr FindChargeFrame(SpriteIndex& sprites, ObjectType bulletType, float chargedShare) {
    const std::string begin = PictureOf(bulletType) + "-charged-";
    int count = 0;
    // Pictures are numbered from 1 without gaps: counting stops at the first number missing, and
    // whatever follows a gap is never shown.
    while (sprites.Has(begin + std::to_string(count + 1)))
        ++count;
    if (count == 0) return nullptr;
    // With four pictures, a share of 0.5 gives floor(3 * 0.5) = 1 and so picture 2, while 0.99
    // gives floor(2.97) = 2 and so picture 3. The last one appears only at the full share of 1. A
    // single picture serves for all shares.
    const int frame = static_cast<int>(std::floor(static_cast<float>(count - 1) * chargedShare));
    return sprites.Find(begin + std::to_string(frame + 1));
}

}  // namespace zandrel
