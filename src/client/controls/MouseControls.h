#pragma once

#include "engine/scene/Vector2.h"

namespace zandrel {

class GameManager;
class InputManager;
class PlayerHandler;

/// Shoots, builds and repairs where the mouse points. The attack key means whoever is nearest, as a finger's tap does.
class MouseControls {
public:
    MouseControls(GameManager& hub, InputManager& hands) : gameManager(hub), input(hands) {}

    /// Every frame: whoever presses before they may act attacks as soon as they may.
    void NoticePress();
    /// Once a frame, for a player who may act.
    void Update(PlayerHandler& player);
    /// Where an attack that is held would go now.
    Vector2 PlaceOfHeldAttack(PlayerHandler& player) const;

private:
    void CheckForRightMouseButtonPressed(PlayerHandler& player);
    void CheckForMouseClick(PlayerHandler& player);
    void AutoAimIfMouseClicked(PlayerHandler& player);
    bool Attack(PlayerHandler& player, bool isPressed) const;
    bool IsShootingAgain(const PlayerHandler& player) const;

    GameManager& gameManager;
    InputManager& input;
    bool aimsAtNearest = false;       // since the attack key was pressed, and not the mouse
    float primaryButtonHeldTime = 0;  // since the last shot
    /// This press has done something else than shoot, or began over the interface: nothing more until it is let go.
    bool isPressSpent = false;
};

}  // namespace zandrel
