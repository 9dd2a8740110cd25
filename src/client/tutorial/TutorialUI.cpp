/*
 * Decides what of the lesson's card, hand, keys and device picture is to be seen. `Show` and
 * `Reset` store the wish, and `ShowHint` brings the parts in line with it; changes of controls,
 * key bindings or screen resolution run it again. The parts exist only after `OnCreated`, which
 * has to come before the other calls.
 */
#include "client/tutorial/TutorialUI.h"

#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/app/ScreenManager.h"
#include "client/arena/ClientCameraManager.h"
#include "client/connection/ClientNetworkManager.h"
#include "client/controls/InputManager.h"
#include "client/controls/KeyBindings.h"
#include "client/objects/ClientNetworkPositionHandler.h"
#include "client/objects/ZandrelObjectComponent.h"
#include "client/tutorial/TutorialHand.h"
#include "client/tutorial/TutorialManager.h"
#include "engine/draw/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "protocol/UpdateEvent.h"
#include "protocol/events/UseAbilityEvent.h"

namespace zandrel {

namespace {

bool IsInMatch(UIState state) {
    return state == UIState::PLAYING || state == UIState::DEATH;
}

}  // namespace

bool TutorialSkipButton::IsShownIn(UIState state) const {
    return offered && IsInMatch(state);
}

void TutorialSkipButton::SetOffered(bool isOffered) {
    offered = isOffered;
    Refresh();
}

bool TutorialUI::IsShownIn(UIState state) const {
    return isShown && !holdDevicePanel->IsActive() && IsInMatch(state);
}

void TutorialUI::OnCreated() {
    // Has to come first, as the handlers below reach into the parts it builds.
    Build();
    InputManager& input = *gameManager.inputManager;
    wayChanges = input.WayOfPlayingChanged.Subscribe([this] { ShowHint(); });
    keyChanges = input.Bindings().HotkeysChangedEvent.Subscribe([this] { ShowHint(); });
    sizeChanges = gameManager.screenManager->ScreenResolutionChangedEvent.Subscribe([this](auto...) { ShowHint(); });
    // Until then the place may have been a wrong one. Nobody else builds one in a lesson.
    shots = gameManager.networkManager->EventApplied.Subscribe([this](const UpdateEvent& event) {
        const auto* use = event.As<UseAbilityEvent>();
        // The first shot is enough; `hasShot` then stays set until the next `Show`.
        if (hasShot || !use || use->abilityType != AbilityType::BULLET_CATAPULT_BALL) return;
        hasShot = true;
        ShowHint();
    });
}

void TutorialUI::Show(const std::string& locID, bool showHowToHoldDevice, const TutorialHint& newHint) {
    isShown = !locID.empty();
    // Without an id the old text stays in the card, which is hidden anyway.
    if (isShown) portraitPanelText->SetTranslation(locID);
    showsHowToHoldDevice = showHowToHoldDevice;
    hint = newHint;
    // Cleared before `ShowHint`, or the hand would get an empty hint after a shot in an earlier
    // step.
    hasShot = false;
    ShowHint();
}

void TutorialUI::Hide() {
    Reset();
    isShown = false;
    skipButton.SetOffered(false);
    // Needed although `Reset` has refreshed already: at that time `isShown` was still true.
    Refresh();
}

void TutorialUI::Reset() {
    hint = {};
    showsHowToHoldDevice = false;
    ShowHint();
}

/// Whoever is to be fought shines through what is said of them.
void TutorialUI::OnFrame() {
    constexpr float GLASS = 0.4F;
    const bool isGlass = HidesOpponent();
    ground->color.a = isGlass ? GLASS : 1;
    // The outline keeps the words readable on the faint ground.
    words->outline = isGlass ? style::OUTLINE : 0;
}

Rectangle TutorialUI::CoveredArea() const {
    if (!object.IsActiveInHierarchy()) return {};
    // Corners 0 and 2 lie opposite each other, so they are enough to span the rectangle.
    const Canvas& canvas = *object.FindInParents<Canvas>();
    const auto corners = object.Rect().WorldCorners();
    return Rectangle::Between(canvas.WorldToScreen(corners[0]), canvas.WorldToScreen(corners[2]));
}

bool TutorialUI::HidesOpponent() const {
    constexpr Vector2 HEAD{0, 0.8F};
    const Camera& camera = *gameManager.cameraManager->mainCamera;
    const Rectangle covered = CoveredArea();
    for (const auto& [id, fighter] : gameManager.clientNetworkPositionHandlers) {
        const bool isOpponent = !fighter->object.Get<ZandrelObjectComponent>().IsFriendly();
        // One point stands for the whole fighter: at (3, 2) it is (3, 2.8) that is tested, turned
        // into pixels like the covered area.
        if (isOpponent && covered.Contains(camera.WorldToScreen(fighter->transform.Position().Flat() + HEAD)))
            return true;
    }
    return false;
}

void TutorialUI::ShowHint() {
    const bool playsByTouch = gameManager.inputManager->PlaysByTouch();
    // Before `Refresh`, because `IsShownIn` hides the card while this panel is active.
    holdDevicePanel->SetActive(showsHowToHoldDevice && playsByTouch);
    Refresh();
    // After the shot only the hand loses its hint; `ShowKeys` still goes by the stored one.
    hand->Show(hasShot ? TutorialHint{} : hint);
    ShowKeys();
}

}  // namespace zandrel
