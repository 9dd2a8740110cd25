#pragma once

#include <array>
#include <memory>

#include "client/app/ClientManager.h"
#include "client/app/FrameOrder.h"
#include "core/Signal.h"
#include "engine/input/InputEvent.h"
#include "engine/scene/Vector2.h"
#include "schema/Types.h"

namespace zandrel {

class MouseControls;
class PlayerHandler;
class TactraManager;

/// What the player's hands want, whether they hold keys and a mouse or touch the screen. Whichever was used last
/// decides how the match is played.
class InputManager final : public ClientManagerBehaviour {
public:
    static constexpr int PRIORITY = frame_order::INPUT;

    /// What a player can bind to a key, in the order of the settings.
    enum class Action { UP, RIGHT, DOWN, LEFT, ATTACK, DASH, WALL, ABILITY_1, ABILITY_2, ABILITY_3, MAP_TOGGLE };
    static constexpr std::size_t NUM_ACTIONS = 11;

    InputManager();
    ~InputManager() override;

    bool PlaysByTouch() const { return playsByTouch; }
    /// The interface of the match has to be laid out anew.
    Signal<> WayOfPlayingChanged;

    // --- Movement ---------------------------------------------------------------------------------------------------

    /// Of any length; zero while the player writes.
    Vector2 GetCurrentInputDirection() const;
    /// Of the held keys: each coordinate is -1, 0 or 1.
    Vector2 GetInputDirectionNonWebGL() const;
    bool IsDashInputActive() const;
    /// Has just become active, so that one press is one dash.
    bool WasDashInputPressed() const { return isDashing && !wasDashing; }
    /// For the button on the screen.
    void SetDashInputState(bool isHeld) { isDashAbilityButtonDown = isHeld; }

    // --- Aiming -----------------------------------------------------------------------------------------------------

    /// From a place in the world to where the player aims; zero when there is no aim.
    Vector2 GetAimDirection(Vector2 from) const;
    Vector2 GetMouseWorldPosition() const;
    /// How far a stick on the screen can be drawn, in world units.
    float FullStickLength() const;

    // --- Buttons ----------------------------------------------------------------------------------------------------

    /// In a match, the aim pad on the screen is such a button, too.
    bool IsPrimaryButtonDown(bool inGame) const;
    bool WasPrimaryButtonPressed() const;
    bool WasPrimaryButtonReleased() const;
    bool WasSecondaryButtonPressed() const;
    bool IsDashSecondaryActive() const;
    /// The attack goes on from an earlier frame.
    bool IsAutoAttacking() const { return IsPrimaryButtonDown(false) && !WasPrimaryButtonPressed(); }
    /// An element of the interface lies under the mouse.
    bool IsPointerOverInterface() const;
    /// The attack key does not care about the interface.
    bool WasPressedOnInterface() const;

    void PerformRMBAction();
    /// After the player has moved: what mouse and attack key do in this frame.
    void UseMouse(PlayerHandler& player);

    Signal<> MapToggled;

    TactraManager& Touches() const { return *tactraManager; }
    void OnFrame() override;

private:
    Key KeyOf(Action action) const { return keys[static_cast<std::size_t>(action)]; }
    bool IsHeld(Action action) const;
    bool WentDown(Action action) const;
    bool PlayerWrites() const;
    MouseButton PrimaryButton() const { return flipMouse ? MouseButton::RIGHT : MouseButton::LEFT; }
    MouseButton SecondaryButton() const { return flipMouse ? MouseButton::LEFT : MouseButton::RIGHT; }
    void NoticeWayOfPlaying();
    void SetPlaysByTouch(bool touch);
    void TakeHotkeys();
    void PressHotkey(Action action);

    std::array<Key, NUM_ACTIONS> keys{};
    std::unique_ptr<TactraManager> tactraManager;
    std::unique_ptr<MouseControls> mouseControls;
    bool playsByTouch = false;
    bool flipMouse = false;
    bool isDashAbilityButtonDown = false;
    bool isDashing = false;
    bool wasDashing = false;
    Action rmbAction = Action::DASH;
};

}  // namespace zandrel
