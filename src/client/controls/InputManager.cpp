#include "client/controls/InputManager.h"

#include <algorithm>

#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/arena/ClientCameraManager.h"
#include "client/controls/MouseControls.h"
#include "client/controls/TactraManager.h"
#include "client/player/PlayerHandler.h"
#include "engine/draw/Camera.h"
#include "engine/input/Input.h"
#include "engine/input/SdlInput.h"
#include "engine/input/Touch.h"
#include "engine/platform/Device.h"
#include "engine/platform/Settings.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Interface.h"
#include "engine/ui/TextField.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

struct Binding {
    const char* setting;
    Key usual;
};

constexpr std::array<Binding, InputManager::NUM_ACTIONS> BINDINGS{{
    {"upKey", Key::W},
    {"rightKey", Key::D},
    {"downKey", Key::S},
    {"leftKey", Key::A},
    {"attackKey", Key::SPACE},
    {"dashKey", Key::LEFT_SHIFT},
    {"wallKey", Key::R},
    {"specialAttackKey", Key{49}},  // the digits 1 to 3
    {"buildTrapKey", Key{50}},
    {"buildTurretKey", Key{51}},
    {"buildSpecialKey", Key::C},
}};

}  // namespace

InputManager::InputManager()
    : tactraManager(std::make_unique<TactraManager>(gameManager)),
      mouseControls(std::make_unique<MouseControls>(gameManager, *this)),
      playsByTouch(gameManager.services.device.IsMobile()) {
    const Settings& settings = gameManager.services.settings;
    for (std::size_t place = 0; place < NUM_ACTIONS; ++place) {
        const Key usual = KeyAtPlaceOf(BINDINGS[place].usual);
        keys[place] = Key{settings.GetInt(BINDINGS[place].setting, static_cast<int>(usual))};
    }
    flipMouse = settings.GetInt("mouseFlip") == 1;
}

InputManager::~InputManager() = default;

void InputManager::OnFrame() {
    NoticeWayOfPlaying();
    tactraManager->Update();
    wasDashing = std::exchange(isDashing, IsDashInputActive());
    TakeHotkeys();
}

// --- Keyboard, mouse or fingers -------------------------------------------------------------------------------------

// Mouse and first finger stand in for each other, so only the events tell them apart.
void InputManager::NoticeWayOfPlaying() {
    using Kind = InputEvent::Kind;
    for (const InputEvent& event : scene.input.Events()) {
        if (event.kind == Kind::FINGER_DOWN) SetPlaysByTouch(true);
        const bool isBoundKey =
            event.kind == Kind::KEY_DOWN && std::find(keys.begin(), keys.end(), event.key) != keys.end();
        if (event.kind == Kind::MOUSE_MOVE || event.kind == Kind::MOUSE_DOWN || isBoundKey) SetPlaysByTouch(false);
    }
}

void InputManager::SetPlaysByTouch(bool touch) {
    if (playsByTouch == touch) return;
    tactraManager->ForceRightDPadComplete();
    playsByTouch = touch;
    if (gameManager.localPlayer) gameManager.localPlayer->CancelShotAndBuild();
    WayOfPlayingChanged.Raise();
}

bool InputManager::PlayerWrites() const {
    return dynamic_cast<const TextField*>(scene.System<Interface>().Focus()) != nullptr;
}

bool InputManager::IsHeld(Action action) const {
    return scene.input.IsHeld(KeyOf(action)) && !PlayerWrites();
}

bool InputManager::WentDown(Action action) const {
    return scene.input.WentDown(KeyOf(action)) && !PlayerWrites();
}

// --- Movement -------------------------------------------------------------------------------------------------------

Vector2 InputManager::GetCurrentInputDirection() const {
    if (gameManager.localPlayer && gameManager.localPlayer->IsPlayingWinAnimation()) return {};
    const Vector2 stick = tactraManager->joystickDirection;
    return stick != Vector2{} ? stick : GetInputDirectionNonWebGL();
}

Vector2 InputManager::GetInputDirectionNonWebGL() const {
    if (PlayerWrites()) return {};
    const auto holds = [this](Action action, Key arrow) {
        return scene.input.IsHeld(KeyOf(action)) || scene.input.IsHeld(arrow) ? 1.F : 0.F;
    };
    return {holds(Action::RIGHT, Key::RIGHT) - holds(Action::LEFT, Key::LEFT),
            holds(Action::UP, Key::UP) - holds(Action::DOWN, Key::DOWN)};
}

bool InputManager::IsDashInputActive() const {
    return Shared().UseDash() && (isDashAbilityButtonDown || IsHeld(Action::DASH) || IsDashSecondaryActive());
}

// --- Aiming ---------------------------------------------------------------------------------------------------------

Vector2 InputManager::GetMouseWorldPosition() const {
    const Camera* camera = gameManager.cameraManager->mainCamera;
    return camera ? camera->ScreenToWorld(scene.input.MousePosition()) : Vector2{};
}

Vector2 InputManager::GetAimDirection(Vector2 from) const {
    if (playsByTouch) return tactraManager->aimstickDirection;
    return gameManager.cameraManager->mainCamera ? GetMouseWorldPosition() - from : Vector2{};
}

float InputManager::FullStickLength() const {
    return tactraManager->maxJoystickMagnitudeWorld;
}

// --- Buttons --------------------------------------------------------------------------------------------------------

// The first finger acts as the mouse; a player who touches the screen has pads for that.
bool InputManager::IsPrimaryButtonDown(bool inGame) const {
    if (inGame && tactraManager->isRightDPadDown) return true;
    return IsHeld(Action::ATTACK) || (!playsByTouch && scene.input.IsHeld(PrimaryButton()));
}

bool InputManager::WasPrimaryButtonPressed() const {
    return WentDown(Action::ATTACK) || (!playsByTouch && scene.input.WentDown(PrimaryButton()));
}

bool InputManager::WasPrimaryButtonReleased() const {
    return scene.input.WentUp(KeyOf(Action::ATTACK)) || (!playsByTouch && scene.input.WentUp(PrimaryButton()));
}

bool InputManager::WasSecondaryButtonPressed() const {
    return !playsByTouch && scene.input.WentDown(SecondaryButton());
}

bool InputManager::IsDashSecondaryActive() const {
    return !playsByTouch && rmbAction == Action::DASH && scene.input.IsHeld(SecondaryButton());
}

bool InputManager::IsPointerOverInterface() const {
    return scene.System<Interface>().IsOver(Touch::MOUSE);
}

bool InputManager::WasPressedOnInterface() const {
    return scene.input.WentDown(PrimaryButton()) && IsPointerOverInterface();
}

void InputManager::PerformRMBAction() {
    if (rmbAction != Action::DASH) PressHotkey(rmbAction);
}

void InputManager::UseMouse(PlayerHandler& player) {
    if (!playsByTouch) mouseControls->Update(player);
}

// --- Hotkeys --------------------------------------------------------------------------------------------------------

void InputManager::TakeHotkeys() {
    if (!Shared().IsPlayingOrWaiting()) return;
    for (const Action action : {Action::WALL, Action::ABILITY_1, Action::ABILITY_2, Action::ABILITY_3}) {
        if (WentDown(action)) PressHotkey(action);
    }
    if (WentDown(Action::MAP_TOGGLE)) MapToggled.Raise();
}

void InputManager::PressHotkey(Action action) {
    PlayerHandler* player = gameManager.localPlayer;
    if (!player) return;
    const AbilityType ability =
        action == Action::WALL
            ? AbilityType::WALL
            : player->GetPickedUpAbility(static_cast<int>(action) - static_cast<int>(Action::ABILITY_1));
    if (ability != AbilityType::UNINITIALIZED) player->ChooseAbility(ability);
}

}  // namespace zandrel
