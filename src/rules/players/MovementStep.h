#pragma once

#include "rules/math/KessVec2.h"

namespace zandrel {

class KessBody;
class SharedAbilityHandler;
class SharedPlayerComponent;

/// Whoever a movement command moves, as client and server each have it. The abilities tell its kind and its speeds.
struct MovingPlayer {
    KessBody& body;
    SharedAbilityHandler& abilities;
    SharedPlayerComponent& player;
    /// What of the command's velocity others have done to the player.
    KessVec2 push;
    /// Since something slowed the player down: its commands that took no notice of it.
    int& numHastyCommands;
};

/// How a command carries its player along, apart from what it costs and whom it strikes.
struct Stride {
    KessVec2 velocity;
    /// The part of the velocity that the player did not choose.
    KessVec2 push;
    /// Of the player's own part, but for special dashes.
    float speedLimit = 0;
    /// Of a dash that is faster than the limit. 0: none.
    float specialDashSpeed = 0;

    // Only for who can dig: before this stride, and with it.
    bool isDigger = false;
    bool wasUnderground = false;
    bool goesUnderground = false;

    KessVec2 Wish() const { return velocity - push; }
    bool IsSpecialDash() const { return specialDashSpeed != 0 && !isDigger; }
};

/// What one movement command did.
struct MovementStepResult {
    bool dashAttackDone = false;
    bool usingDashThisUpdate = false;
    bool didConsumeCommandThisUpdate = false;
};

}  // namespace zandrel
