#pragma once

#include <optional>

#include "core/Signal.h"
#include "engine/scene/Vector2.h"

namespace zandrel {

class GameManager;
struct Touch;

/// The two sticks of a touch screen, which come to where a finger is put down: on the left half to walk, on the right
/// one to aim. A finger that comes down on an ability aims with that. The mouse is no finger here.
class TactraManager {
public:
    explicit TactraManager(GameManager& hub) : gameManager(hub) {}

    /// Once a frame, before the player acts.
    void Update();
    /// Lets go of what is aimed at, though the finger stays.
    void ForceRightDPadComplete();
    /// The same, and nothing is shot.
    void CancelAim();

    /// A stick under a finger, in pixels of the screen.
    struct Stick {
        int finger;
        Vector2 start;  // of the one that walks: it follows a finger that goes too far
        Vector2 position;
    };
    const std::optional<Stick>& MoveStick() const { return moveStick; }
    const std::optional<Stick>& AimStick() const { return aimStick; }

    Vector2 joystickDirection;  // in world units, at most of the stick's length; zero while the finger rests
    Vector2 aimstickDirection;  // in world units, at most of the stick's length
    bool isRightDPadDown = false;
    float maxJoystickMagnitudeWorld = 1.5F;

    /// Whether it was one to aim.
    Signal<bool> TapRecognizedEvent;

private:
    bool IsPlaying() const;
    void TakeFingers();
    void BeginToAim(const Touch& touch);
    void FollowMoveStick(const Touch* touch);
    Vector2 DrawMoveStick();
    void FollowAimStick(const Touch* touch);
    void ReleaseAimStick(bool isTap);
    bool IsTap(const Touch& touch) const;
    Vector2 WorldWay(const Stick& stick) const;

    GameManager& gameManager;
    std::optional<Stick> moveStick;
    std::optional<Stick> aimStick;
    std::optional<double> playingSince;  // real time of the scene
};

}  // namespace zandrel
