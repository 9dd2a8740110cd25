#pragma once

#include "schema/Types.h"

namespace zandrel {

/// How a projectile differs from an arrow, which hurts the first that it meets and is gone.
struct ProjectileKind {
    bool explodes = false;         // at the first that it meets, or where it was aimed
    bool explodesLater = false;    // lies where it was aimed until its fuse has burnt down
    bool pierces = false;          // hurts everybody up to the first wall
    bool piercesWhenFull = false;  // … instead of exploding when it was charged to the full
    bool needsRoom = false;        // hurts less at close quarters
    bool bitesAtOnce = false;      // hurts more in its first step
    bool healsFriends = false;     // whom it pierces
    bool poisons = false;          // whom it hurts
    bool slows = false;            // whom it hurts, by its explosion as well
    bool returns = false;          // to the shooter, and brings whom it caught
    bool leavesPoison = false;     // where it was aimed
    bool canBeTakenBack = false;   // by the shooter, where it fell
};

/// Whatever is not listed, projectile or not, reads as an arrow.
const ProjectileKind& ProjectileKindOf(ObjectType type);

}  // namespace zandrel
