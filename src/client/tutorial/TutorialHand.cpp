/*
 * Shows the player which control a hint means, with a finger and words for touch or an arrow
 * otherwise. Show stores the hint and restarts the clocks; after that OnFrame looks for the
 * control anew and passes it to ShowFinger or ShowArrow. Taps arrive as events between frames and
 * only set flags. ShowFinger adds a released aim stick to them, lets IsWrong judge them against
 * the hint, and clears them at the end of the frame.
 */
#include "client/tutorial/TutorialHand.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/controls/AbilityButtonUIManager.h"
#include "client/controls/InputManager.h"
#include "client/controls/TactraManager.h"
#include "client/hud/AbilityButtonNEW.h"
#include "client/hud/AbilityButtonPanelNEW.h"
#include "client/hud/TactraInGameUI.h"
#include "engine/animation/Tweens.h"
#include "engine/input/Input.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

// Nothing is seen for this long after Show, and the player's rest is counted from its end. With
// the usual animDelay of 1.5 the finger first appears 2 seconds after Show.
constexpr double SECONDS_BEFORE = 0.5;

// Gives the key of the text, not the text itself. The same movement can need other words:
// DragRight is about building on an ability button and about aiming elsewhere.
const char* WordsFor(const TutorialHint& hint) {
    switch (hint.anim) {
        case TutorialAnimation::QuickTap:
            return hint.target == TutorialAnimTarget::DashButton ? "Tutorial/TapToDash" : "Tutorial/Tap";
        case TutorialAnimation::DragRight:
            return hint.target == TutorialAnimTarget::AbilityButton ? "Tutorial/DragToBuild" : "Tutorial/DragToAim";
        default:
            return "Tutorial/DragToMove";
    }
}

}  // namespace

void TutorialHand::OnCreated() {
    words = &AddRectangle(object, "Words", {230, 60});
    words->Add<Image>("interface/pill").color = style::EDGE.WithAlpha(0.8F);
    // None of the pictures here may catch the pointer, as they lie over the controls that the
    // player is asked to use.
    words->Get<Image>().catchesPointer = false;
    thumbText = &AddLabel(*words, "", 20);
    thumbText->style.smallestSize = style::TEXT_SIZE;
    thumbText->rect.Stretch(14, 0, 14, 0);
    thumbTranslation = &thumbText->object.Add<LumoLocalizedText>("Tutorial/DragToMove");

    thumbImage = &AddRectangle(object, "Thumb", {110, 140}).Add<Image>("controls/thumb");
    thumbImage->rect.SetPivot({0.45F, 0.9F});  // the fingertip
    thumbImage->catchesPointer = false;
    arrow = &AddRectangle(object, "Arrow", {64, 48}).Add<Image>("arrows/arrow");
    arrow->color = style::MARK;
    arrow->catchesPointer = false;
    arrow->transform.SetLocalRotation(-90);

    // The lambda points to this object, so the subscription is kept in a member and not in a
    // local.
    taps = gameManager.inputManager->Touches().TapRecognizedEvent.Subscribe(
        [this](bool isToAim) { (isToAim ? tappedOnRightSide : tappedOnLeftSide) = true; });
    object.SetActive(false);
}

void TutorialHand::Show(const TutorialHint& newHint) {
    hint = newHint;
    object.SetActive(hint.IsSet());
    if (!hint.IsSet()) return;
    begin = scene.time.now;
    // Both lie half a second ahead. The words can therefore flash no sooner than 1.5 seconds after
    // Show.
    lastInput = lastFlash = begin + SECONDS_BEFORE;
    // A tap made under the former hint must not count as a mistake under the new one.
    tappedOnLeftSide = tappedOnRightSide = releasedAimstick = false;
    thumbTranslation->SetTranslation(WordsFor(hint));
}

// Null means that there is nothing to point at now: the sticks are only for touch, and an ability
// button may not be there yet. OnFrame then hides everything.
SceneObject* TutorialHand::FindTarget() const {
    const AbilityButtonPanelNEW* abilities = gameManager.abilityButtonUIManager->abilityButtonPanel;
    const auto objectOf = [](AbilityButtonNEW* button) { return button ? &button->object : nullptr; };
    const bool isByTouch = gameManager.inputManager->PlaysByTouch();
    switch (hint.target) {
        case TutorialAnimTarget::LeftStick:
            return isByTouch ? &sticks.MoveStick() : nullptr;
        case TutorialAnimTarget::RightStick:
            return isByTouch ? sticks.aimCentre : nullptr;
        case TutorialAnimTarget::AbilityButton:
            return objectOf(abilities->GetFirstNonStartingAbilityButton());
        case TutorialAnimTarget::DashButton:
            return objectOf(abilities->GetDashAbilityButton());
        case TutorialAnimTarget::Uninitialized:
            break;
    }
    return nullptr;
}

// Goes through world space, as the control and the hand hang under different parents. The target
// must have a rectangle.
Vector2 TutorialHand::PlaceOf(const SceneObject& target) const {
    return transform.ToLocal(target.transform.ToWorld(target.FindRect()->Area().Centre()));
}

void TutorialHand::OnFrame() {
    const SceneObject* target = FindTarget();
    const bool isDue = target && target->IsActiveInHierarchy() && scene.time.now - begin >= SECONDS_BEFORE;
    const bool isByTouch = gameManager.inputManager->PlaysByTouch();
    // All three are set in every frame, so a change between touch and mouse swaps finger and arrow
    // at once.
    words->SetActive(isDue && isByTouch);
    thumbImage->object.SetActive(isDue && isByTouch);
    arrow->object.SetActive(isDue && !isByTouch);
    if (!isDue) return;
    isByTouch ? ShowFinger(*target) : ShowArrow(*target);
}

void TutorialHand::ShowArrow(const SceneObject& target) {
    constexpr float ABOVE = 130;  // and above what is said of a mistake
    constexpr float SWING = 8;
    // The arrow swings between 122 and 138 above the control, once in about 1.26 seconds.
    const float lift = ABOVE + SWING * std::sin(static_cast<float>(scene.time.now) * 5);
    arrow->rect.SetAnchoredPosition(PlaceOf(target) + Vector2{0, lift});
}

// --- The finger ------------------------------------------------------------------------------------------------------

void TutorialHand::ShowFinger(const SceneObject& target) {
    constexpr float ABOVE_MOVE_STICK = 136;
    constexpr float ABOVE_ABILITIES = 232;
    constexpr Vector2 ABOVE_DASH{-78, 96};  // between the other buttons
    if (hint.target == TutorialAnimTarget::DashButton) {
        words->Rect().SetAnchoredPosition(PlaceOf(target) + ABOVE_DASH);
    } else {
        const bool isLeft = hint.target == TutorialAnimTarget::LeftStick;
        // For an ability the words stand over the aim stick and not over the button; only the
        // finger goes to the button.
        const Vector2 stick = PlaceOf(isLeft ? target : *sticks.aimCentre);
        words->Rect().SetAnchoredPosition(stick + Vector2{0, isLeft ? ABOVE_MOVE_STICK : ABOVE_ABILITIES});
    }

    const Input& input = scene.input;
    // Any input restarts the rest, so the finger goes away while the player acts and for animDelay
    // afterwards. The words stay.
    if (input.AnyKeyHeld() || input.IsHeld(MouseButton::LEFT) || !input.Touches().empty()) lastInput = scene.time.now;
    thumbImage->object.SetActive(scene.time.now - lastInput > hint.animDelay);
    Animate(PlaceOf(target));

    // Must come before IsWrong, which needs to know of a stick let go in this very frame.
    NoticeRelease();
    if (IsWrong() && scene.time.now - lastFlash > 1) Flash();
    // Cleared even if no flash was due: a mistake within a second of the last flash is dropped,
    // not shown late.
    tappedOnLeftSide = tappedOnRightSide = releasedAimstick = false;
}

void TutorialHand::Animate(Vector2 place) {
    constexpr double PERIOD = 1.5;
    constexpr float REACH = 62;
    // Runs from 0 to 1 in each period, counted from the last input. With an animDelay of 1.5,
    // exactly one period, the finger appears at the start of its movement.
    const auto share = static_cast<float>(std::fmod(scene.time.now - lastInput, PERIOD) / PERIOD);
    const bool isLeft = hint.target == TutorialAnimTarget::LeftStick;
    const float side = isLeft ? -1 : 1;
    if (hint.anim == TutorialAnimation::QuickTap) {
        // Pressed, and so smaller, for the first 0.45 of 1.5 seconds.
        const float scale = share < 0.3F ? 0.86F : 1;
        thumbImage->transform.SetLocalScale({side * scale, scale});
        // A drag shown before may have left the picture half faded.
        thumbImage->color.a = 1;
        thumbImage->rect.SetAnchoredPosition(place);
        return;
    }
    // Moves fast at first and slows down: at share 0.25 drawn is 0.45, which gives about 43 of 62.
    // The end is reached at share 0.56, and from 0.83 on the finger fades.
    const float drawn = std::clamp(share * 1.8F, 0.0F, 1.0F);
    thumbImage->transform.SetLocalScale({side, 1});
    thumbImage->color.a = std::clamp((1 - share) * 6, 0.0F, 1.0F);
    thumbImage->rect.SetAnchoredPosition(place + Vector2{REACH * drawn * (2 - drawn), 0});
}

/// An ability that was drawn to aim and let go is no mistake.
void TutorialHand::NoticeRelease() {
    const bool isAiming = gameManager.inputManager->Touches().AimStick().has_value();
    const bool isAbility = gameManager.abilityButtonUIManager->isAbilityButtonDragged;
    // The exchange comes first in the condition so that wasAiming is renewed in every frame. A
    // release is a frame without the stick after one with it; while an ability is dragged false is
    // stored, so its end goes unnoticed.
    if (std::exchange(wasAiming, isAiming && !isAbility) && !isAiming) releasedAimstick = true;
}

// Letting go of the aim stick is only wrong when the ability button was meant; for the RightStick
// hint it is no mistake. A hint to tap knows no mistakes.
bool TutorialHand::IsWrong() const {
    switch (hint.anim) {
        case TutorialAnimation::DragLeft:
            return tappedOnLeftSide || tappedOnRightSide;
        case TutorialAnimation::DragRight:
            return tappedOnRightSide || (releasedAimstick && hint.target == TutorialAnimTarget::AbilityButton);
        default:
            return false;
    }
}

void TutorialHand::Flash() {
    constexpr float SECONDS = 0.5F;
    lastFlash = scene.time.now;
    // A punch still under way is completed before the colour is set; its end turns the colour back
    // and would otherwise undo the new one.
    CompleteTweens(thumbText->object);
    thumbText->color = style::CLOSE;
    PunchScale(thumbText->object, {0.25F, 0.25F}, SECONDS, 0, 0).OnComplete([this] { thumbText->color = style::TEXT; });
}

}  // namespace zandrel
