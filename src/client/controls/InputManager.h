#pragma once

#include <memory>
#include <string>

#include "client/app/ClientManager.h"
#include "client/app/FrameOrder.h"
#include "client/app/PlayerPrefKey.h"
#include "core/Signal.h"
#include "engine/input/InputEvent.h"
#include "engine/scene/Vector2.h"
#include "schema/Types.h"

namespace zandrel {

class KeyBindings;
class MouseControls;
class PlayerHandler;
class TactraManager;

/// What the player's hands want, whether they hold keys and a mouse or touch the screen. Whichever was used last
/// decides how the match is played; before that, what is as small as a phone is one.
class InputManager final : public ClientManagerBehaviour {
public:
    static constexpr int PRIORITY = frame_order::INPUT;

    InputManager();
    ~InputManager() override;

    bool PlaysByTouch() const { return playsByTouch; }
    /// The interface of the match has to be laid out anew.
    Signal<> WayOfPlayingChanged;

    // --- Movement ---------------------------------------------------------------------------------------------------

    /// Of any length; zero while keys belong to a text or a dialog.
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
    /// Where an attack that is held by mouse or key would go now.
    Vector2 PlaceOfHeldAttack(PlayerHandler& player) const;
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
    /// By what lies under the mouse. An ability that cannot be laid down has no use for the second button.
    bool IsSecondaryPressTaken() const;

    /// A key that the settings page waits for does nothing else in its frame.
    bool TakesKeyForBinding() const { return takesKeyForBinding; }

    void PerformRMBAction();
    /// After the player has moved: what mouse and attack key do in this frame.
    void UseMouse(PlayerHandler& player);

    Signal<> MapToggled;

    KeyBindings& Bindings() const { return *keyBindings; }
    /// What the ability bar writes on the button with this number; empty for one without a key.
    std::string GetHotkeyNameForButtonIndex(int index) const;

    TactraManager& Touches() const { return *tactraManager; }
    void OnFrame() override;

private:
    bool IsHeld(PlayerPrefKey input) const;
    bool WentDown(PlayerPrefKey input) const;
    /// While the player writes or has a dialog to answer.
    bool AreKeysTaken() const;
    const char* PrimaryButton() const { return flipMouse ? "Fire2" : "Fire1"; }
    const char* SecondaryButton() const { return flipMouse ? "Fire1" : "Fire2"; }
    void NoticeWayOfPlaying();
    void NoticeSecondaryPress();
    void SetPlaysByTouch(bool touch);
    void TakeHotkeys();
    void PressHotkey(PlayerPrefKey input);
    void ReadMouseSettings();

    std::unique_ptr<KeyBindings> keyBindings;
    std::unique_ptr<TactraManager> tactraManager;
    std::unique_ptr<MouseControls> mouseControls;
    bool playsByTouch = false;
    Vector2 mousePlace;  // the last one that the mouse told itself
    bool flipMouse = false;
    bool isDashAbilityButtonDown = false;
    bool isDashing = false;
    bool wasDashing = false;
    /// This press of the second button cancels or drops something: it is no dash until it is let go.
    bool isSecondaryPressSpent = false;
    bool takesKeyForBinding = false;
    bool wereKeysTaken = false;
    PlayerPrefKey rmbAction = PlayerPrefKey::INPUT_DASH;
    Subscription prefChanges;
};

}  // namespace zandrel
