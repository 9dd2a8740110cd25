#pragma once

namespace zandrel {

class KessBody;
class SharedAbilityHandler;
class SharedPlayerComponent;

/// Whoever a movement command moves, as client and server each have it. The abilities tell its kind and its speeds.
struct MovingPlayer {
    KessBody& body;
    SharedAbilityHandler& abilities;
    SharedPlayerComponent& player;
};

/// What one movement command did.
struct MovementStepResult {
    bool dashAttackDone = false;
    bool usingDashThisUpdate = false;
    bool didConsumeCommandThisUpdate = false;
};

}  // namespace zandrel
