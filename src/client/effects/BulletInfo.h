#pragma once

#include <span>

#include "client/objects/AnimationHandler.h"
#include "engine/draw/Color.h"
#include "engine/draw/Sprite.h"
#include "schema/Types.h"

namespace zandrel {

class SpriteIndex;

/// A mark that a projectile may leave where it ends.
struct DecalInfo {
    const char* sprite = nullptr;
    /// Only in a strong wall, when it flew this way.
    AnimationDirection direction = AnimationDirection::NONE;
    float alpha = 1;
    bool canFlipX = false;         // for flights to the left
    bool doNotSpawnOnHit = false;  // only in the ground, or in a strong wall
};

/// What one sees of a kind of projectile besides its picture.
struct BulletInfo {
    Color trailColor = WHITE;
    float trailWidth = 0.125F;
    bool sheds = false;   // sparks, drops or smoke on its way
    bool surges = false;  // out of the hand, growing
    std::span<const DecalInfo> decalInfos;
    float decalLifeTime = 1;
};

const BulletInfo& FindBulletInfo(ObjectType bulletType);

/// What somebody with this skin shoots. Pictures lie below content/art/projectiles: "bullet-rock", and where there are
/// any "bullet-rock-skin-1" for a skin, "bullet-arrow-friendly" for what comes from one's own side,
/// "bullet-trident-returning" for the way back, and "bullet-rock-charged-1" and on for what was charged, the lowest
/// charge first.
SpritePtr FindBulletSprite(SpriteIndex& sprites, ObjectType bulletType, int skinID, bool isFriendly, bool isReturning);
/// Null for what looks the same however long it was charged. The share is 1 for the longest.
SpritePtr FindChargeFrame(SpriteIndex& sprites, ObjectType bulletType, float chargedShare);

}  // namespace zandrel
