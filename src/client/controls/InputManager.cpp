/*
 * Turns keys, mouse and touch into what the player wants: a direction, an aim, an attack, a dash
 * or a press on the ability bar. OnFrame first settles facts that hold for the whole frame, such
 * as whether touch is in use and whether a press is already spent, and the queries then combine
 * these with the live state of the input. Keys pass through IsHeld and WentDown, which hold them
 * back while a dialog, a text field or the settings page has them. UseMouse comes later in the
 * frame, once the player has moved, and builds on what OnFrame noted.
 */
#include "client/controls/InputManager.h"

#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/app/ScreenManager.h"
#include "client/arena/ClientCameraManager.h"
#include "client/controls/AbilityButtonUIManager.h"
#include "client/controls/KeyBindings.h"
#include "client/controls/MouseControls.h"
#include "client/controls/TactraManager.h"
#include "client/hud/AbilityButtonNEW.h"
#include "client/player/PlayerHandler.h"
#include "client/ui/DialogManager.h"
#include "client/ui/UIManager.h"
#include "core/LoggerBase.h"
#include "engine/draw/Camera.h"
#include "engine/input/Input.h"
#include "engine/input/Touch.h"
#include "engine/platform/Device.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Interface.h"
#include "engine/ui/TextField.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

// False while the settings page waits for a key, and for the key just pressed there until it is
// let go. With nothing taken, takenKey is NONE, so an input without a key is refused here as well.
bool IsForMatch(const KeyBindings& bindings, Key key) {
    return bindings.WaitsFor() == PlayerPrefKey::UNINITIALIZED && bindings.takenKey != key;
}

}  // namespace

InputManager::InputManager()
    : keyBindings(std::make_unique<KeyBindings>(*gameManager.playerPrefsManager)),
      tactraManager(std::make_unique<TactraManager>(gameManager)),
      mouseControls(std::make_unique<MouseControls>(gameManager, *this)),
      playsByTouch(gameManager.services.device.IsMobile() || gameManager.screenManager->IsScreenSmall()) {
    ReadMouseSettings();
    // The callback uses this manager, so it must not be called after the manager is gone.
    prefChanges = gameManager.playerPrefsManager->PlayerPrefChangedEvent.Subscribe([this](PlayerPrefKey key) {
        if (key == PlayerPrefKey::INPUT_MOUSE_FLIP || key == PlayerPrefKey::INPUT_RMB_ACTION) ReadMouseSettings();
    });
}

void InputManager::ReadMouseSettings() {
    PlayerPrefsManager& prefs = *gameManager.playerPrefsManager;
    flipMouse = prefs.GetPrefInt(PlayerPrefKey::INPUT_MOUSE_FLIP) == 1;
    // The setting stores the number of another PlayerPrefKey. Whatever is not INPUT_ABILITY_1
    // falls back to the dash.
    const bool hasAbility =
        prefs.GetPrefInt(PlayerPrefKey::INPUT_RMB_ACTION) == static_cast<int>(PlayerPrefKey::INPUT_ABILITY_1);
    rmbAction = hasAbility ? PlayerPrefKey::INPUT_ABILITY_1 : PlayerPrefKey::INPUT_DASH;
}

// Defined here because the header only declares the classes behind the unique_ptr members, and
// deleting them needs their full types.
InputManager::~InputManager() = default;

void InputManager::OnFrame() {
    // These three go first: the button queries depend on playsByTouch, and the dash below depends
    // on whether the second button's press is spent.
    NoticeWayOfPlaying();
    NoticeSecondaryPress();
    mouseControls->NoticePress();
    // Keys that walk must not wander over the buttons of the match, nor one that is to be bound over the settings.
    const UIState shown = gameManager.uiManager->uiState;
    const bool isPlaying = (shown == UIState::PLAYING || shown == UIState::WAITING_AREA) && !AreKeysTaken();
    // Kept for the whole frame, because TakeHotkeys may bind the key and end the waiting before
    // others ask.
    takesKeyForBinding = keyBindings->WaitsFor() != PlayerPrefKey::UNINITIALIZED;
    Key& taken = keyBindings->takenKey;
    // The key stays taken through the frame of its release and becomes free in the one after.
    if (!scene.input.IsHeld(taken) && !scene.input.WentUp(taken)) taken = Key::NONE;
    scene.System<Interface>().navigates = !isPlaying && !takesKeyForBinding;
    tactraManager->Update();
    // IsDashInputActive is evaluated before the exchange, so wasDashing gets the value of the
    // previous frame and WasDashInputPressed is true for one frame per press.
    wasDashing = std::exchange(isDashing, IsDashInputActive());
    TakeHotkeys();
}

// --- Keyboard, mouse or fingers -------------------------------------------------------------------------------------

// Mouse and first finger stand in for each other, so only the events tell them apart. What is written says nothing: the
// keyboard of a phone also presses keys.
void InputManager::NoticeWayOfPlaying() {
    using Kind = InputEvent::Kind;
    // Events are handled in order, so the last one that counts decides when a frame holds both
    // touch and mouse.
    for (const InputEvent& event : scene.input.Events()) {
        if (event.kind == Kind::FINGER_DOWN) SetPlaysByTouch(true);
        const bool isBoundKey = event.kind == Kind::KEY_DOWN && keyBindings->IsBound(event.key) && !AreKeysTaken();
        // A window that comes back to the front tells again where the mouse is.
        const bool isMoved =
            event.kind == Kind::MOUSE_MOVE && std::exchange(mousePlace, event.position) != event.position;
        if (isMoved || event.kind == Kind::MOUSE_DOWN || isBoundKey) SetPlaysByTouch(false);
    }
}

void InputManager::SetPlaysByTouch(bool touch) {
    // Without this return, each movement of the mouse would cancel the shot or the building in
    // progress.
    if (playsByTouch == touch) return;
    tactraManager->ForceRightDPadComplete();
    playsByTouch = touch;
    if (gameManager.localPlayer) gameManager.localPlayer->CancelShotAndBuild();
    // Raised last, so that listeners who ask PlaysByTouch() get the new answer.
    WayOfPlayingChanged.Raise();
}

bool InputManager::AreKeysTaken() const {
    // Any dialog that can be closed takes the keys, as does a text field in focus. With no focus
    // the cast gives null, which counts as not writing.
    return gameManager.dialogManager->CloseablesCount() > 0 ||
           dynamic_cast<const TextField*>(scene.System<Interface>().Focus()) != nullptr;
}

bool InputManager::IsHeld(PlayerPrefKey input) const {
    const Key key = keyBindings->KeyFor(input);
    return scene.input.IsHeld(key) && IsForMatch(*keyBindings, key) && !AreKeysTaken();
}

bool InputManager::WentDown(PlayerPrefKey input) const {
    const Key key = keyBindings->KeyFor(input);
    return scene.input.WentDown(key) && IsForMatch(*keyBindings, key) && !AreKeysTaken();
}

// --- Movement -------------------------------------------------------------------------------------------------------

Vector2 InputManager::GetCurrentInputDirection() const {
    if (gameManager.localPlayer && gameManager.localPlayer->IsPlayingWinAnimation()) return {};
    const Vector2 stick = tactraManager->joystickDirection;
    // Stick and keys are not added up: the keys count only while the stick rests.
    return stick != Vector2{} ? stick : GetInputDirectionNonWebGL();
}

Vector2 InputManager::GetInputDirectionNonWebGL() const {
    if (AreKeysTaken()) return {};
    // The arrow keys work beside the bound ones. Both for the same way still give 1, and opposite
    // ways cancel out: 1 - 1 = 0. Up and right together give (1, 1), which is longer than 1, so
    // callers who need a pure direction must normalize it.
    const auto holds = [this](PlayerPrefKey input, Key arrow) {
        return IsHeld(input) || (scene.input.IsHeld(arrow) && IsForMatch(*keyBindings, arrow)) ? 1.F : 0.F;
    };
    return {holds(PlayerPrefKey::INPUT_RIGHT, Key::RIGHT) - holds(PlayerPrefKey::INPUT_LEFT, Key::LEFT),
            holds(PlayerPrefKey::INPUT_UP, Key::UP) - holds(PlayerPrefKey::INPUT_DOWN, Key::DOWN)};
}

bool InputManager::IsDashInputActive() const {
    return Shared().UseDash() &&
           (isDashAbilityButtonDown || IsHeld(PlayerPrefKey::INPUT_DASH) || IsDashSecondaryActive());
}

// --- Aiming ---------------------------------------------------------------------------------------------------------

Vector2 InputManager::GetMouseWorldPosition() const {
    const Camera* camera = gameManager.cameraManager->mainCamera;
    return camera ? camera->ScreenToWorld(scene.input.MousePosition()) : Vector2{};
}

Vector2 InputManager::GetAimDirection(Vector2 from) const {
    if (playsByTouch) return tactraManager->aimstickDirection;
    // The camera is checked here too, because GetMouseWorldPosition gives zero without one and the
    // result would be -from instead of no aim.
    return gameManager.cameraManager->mainCamera ? GetMouseWorldPosition() - from : Vector2{};
}

Vector2 InputManager::PlaceOfHeldAttack(PlayerHandler& player) const {
    return mouseControls->PlaceOfHeldAttack(player);
}

float InputManager::FullStickLength() const {
    return tactraManager->maxJoystickMagnitudeWorld;
}

// --- Buttons --------------------------------------------------------------------------------------------------------

// The first finger acts as the mouse; a player who touches the screen has pads for that.
bool InputManager::IsPrimaryButtonDown(bool inGame) const {
    if (inGame && tactraManager->isRightDPadDown) return true;
    return IsHeld(PlayerPrefKey::INPUT_ATTACK) || (!playsByTouch && scene.input.IsHeld(PrimaryButton()));
}

bool InputManager::WasPrimaryButtonPressed() const {
    return WentDown(PlayerPrefKey::INPUT_ATTACK) || (!playsByTouch && scene.input.WentDown(PrimaryButton()));
}

bool InputManager::WasPrimaryButtonReleased() const {
    // Unlike a press, a release also counts while a dialog or text field has the keys, so an
    // attack that was held before can still end.
    return scene.input.WentUp(keyBindings->KeyFor(PlayerPrefKey::INPUT_ATTACK)) ||
           (!playsByTouch && scene.input.WentUp(PrimaryButton()));
}

bool InputManager::WasSecondaryButtonPressed() const {
    return !playsByTouch && scene.input.WentDown(SecondaryButton());
}

bool InputManager::IsDashSecondaryActive() const {
    return !playsByTouch && !isSecondaryPressSpent && rmbAction == PlayerPrefKey::INPUT_DASH &&
           scene.input.IsHeld(SecondaryButton());
}

void InputManager::NoticeSecondaryPress() {
    if (!scene.input.WentDown(SecondaryButton())) return;
    // Decided at the moment of the press, because UseMouse may end the build or shot mode later in
    // this frame. By then the press would look unspent, and holding the button on would start a
    // dash.
    isSecondaryPressSpent =
        IsSecondaryPressTaken() || gameManager.isNextShotModeActive || gameManager.isBuildModeActive;
}

bool InputManager::IsPointerOverInterface() const {
    return scene.System<Interface>().IsOver(Touch::MOUSE);
}

bool InputManager::IsSecondaryPressTaken() const {
    const AbilityButtonUIManager& abilities = *gameManager.abilityButtonUIManager;
    const AbilityButtonNEW* button = abilities.GetAbilityButtonAtPoint(scene.input.MousePosition());
    // Away from the interface the press is free. Over the interface it is taken, except on the
    // button of an ability that cannot be dropped, where it goes on to its usual action.
    return IsPointerOverInterface() && (!button || abilities.IsAbilityDroppable(button->abilityType));
}

void InputManager::PerformRMBAction() {
    // The dash needs no press here, since IsDashInputActive reads the held button through
    // IsDashSecondaryActive.
    if (rmbAction != PlayerPrefKey::INPUT_DASH) PressHotkey(rmbAction);
}

void InputManager::UseMouse(PlayerHandler& player) {
    if (!playsByTouch) mouseControls->Update(player);
}

// --- Hotkeys --------------------------------------------------------------------------------------------------------

void InputManager::TakeHotkeys() {
    // While the settings page waits, each pressed key goes to the bindings and none acts as a
    // hotkey in this frame.
    if (takesKeyForBinding) {
        for (const InputEvent& event : scene.input.Events()) {
            if (event.kind == InputEvent::Kind::KEY_DOWN) keyBindings->TakePressedKey(event.key);
        }
        return;
    }
    // The last letters of a message may come in the same frame as the key that sends it.
    if (std::exchange(wereKeysTaken, AreKeysTaken()) || !Shared().IsPlayingOrWaiting()) return;
    for (const PlayerPrefKey input : {PlayerPrefKey::INPUT_WALL, PlayerPrefKey::INPUT_ABILITY_1,
                                      PlayerPrefKey::INPUT_ABILITY_2, PlayerPrefKey::INPUT_ABILITY_3}) {
        if (WentDown(input)) PressHotkey(input);
    }
    if (WentDown(PlayerPrefKey::INPUT_MAP_TOGGLE)) MapToggled.Raise();
}

// The bar counts as the inputs do, from the dash on.
void InputManager::PressHotkey(PlayerPrefKey input) {
    // The index is the distance from INPUT_DASH, which itself would be 0. Reordering PlayerPrefKey
    // from there on would therefore press other buttons.
    gameManager.abilityButtonUIManager->TryToPressButtonIndex(static_cast<int>(input) -
                                                              static_cast<int>(PlayerPrefKey::INPUT_DASH));
}

std::string InputManager::GetHotkeyNameForButtonIndex(int index) const {
    if (index < 0 || index >= static_cast<int>(KeyBindings::INPUTS.size())) {
        Log().Warn("Ability index {0} doesn't fit in hotkeys array", index);
        return {};
    }
    // The reverse of PressHotkey. A number that matches no entry of INPUTS gets Key::NONE from
    // KeyFor, so Label must cope with that.
    const int number = static_cast<int>(PlayerPrefKey::INPUT_DASH) + index;
    return KeyBindings::Label(keyBindings->KeyFor(static_cast<PlayerPrefKey>(number)));
}

}  // namespace zandrel
