/*
 * Draws the two touch sticks and moves them with the fingers. Each frame it reads the touches from
 * the input manager, turns their screen positions into its own coordinates and places ring and
 * knob, at rest in the corners or where the finger went down. Data also flows back: the input
 * manager learns how long a full draw is in the world, and the scene learns which circles the
 * thumbs cover. A held ability button takes over from the knob of the aiming stick.
 */
#include "client/hud/TactraInGameUI.h"

#include <algorithm>
#include <utility>

#include "client/app/GameManager.h"
#include "client/controls/AbilityButtonUIManager.h"
#include "client/controls/InputManager.h"
#include "client/controls/TactraManager.h"
#include "client/hud/AbilityButtonNEW.h"
#include "client/hud/CoveredByThumbs.h"
#include "client/tutorial/TutorialManager.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

// From the lower corners of the screen.
constexpr Vector2 MOVE_CORNER{142, 140};
// Measured from the lower right corner, hence the negative x.
constexpr Vector2 AIM_CORNER{-146, 138};

// Keeps the direction and cuts the length: (120, 160) is 200 long and with a limit of 89 becomes
// (53.4, 71.2).
Vector2 Limited(Vector2 way, float longest) {
    return way.Normalized() * std::min(way.Length(), longest);
}

void TellWhatThumbsCover(Scene& scene, const Canvas& canvas, const SceneObject& moving, const SceneObject& aiming) {
    constexpr float STICK = 98;
    constexpr float STICK_WITH_ABILITIES = 196;
    const auto circle = [&](const SceneObject& stick, float radius) {
        // Radii are in units of the canvas and need its scale to match the centre, which is in
        // screen coordinates.
        return CoveredByThumbs::Circle{canvas.WorldToScreen(stick.transform.Position().Flat()),
                                       radius * canvas.ScaleFactor()};
    };
    auto& covered = scene.System<CoveredByThumbs>();
    covered.circles = {circle(moving, STICK), circle(aiming, STICK_WITH_ABILITIES)};
    // The time goes with the circles, so a reader can tell whether they are still current once
    // this panel no longer runs.
    covered.toldAt = scene.time.now;
}

}  // namespace

void TactraInGameUI::OnCreated() {
    Build();
    canvas = object.FindInParents<Canvas>();
    // Whether the panel is shown depends on playing by touch, which can change without a new
    // state.
    wayChanges = gameManager.inputManager->WayOfPlayingChanged.Subscribe([this] { Refresh(); });
}

bool TactraInGameUI::IsShownIn(UIState state) const {
    return (state == UIState::PLAYING || state == UIState::WAITING_AREA) && !IsSpectator() &&
           gameManager.inputManager->PlaysByTouch();
}

void TactraInGameUI::OnFrame() {
    MeasureStick();
    ShowMoveStick();
    ShowAimStick();
    // Comes last, because it reads the positions that the two calls before have just set.
    TellWhatThumbsCover(scene, *canvas, MoveStick(), *aimCentre);
}

SceneObject& TactraInGameUI::MoveStick() const {
    return joystickBottom->object;
}

/// What a fully drawn stick means in the world depends on how much of that is seen.
void TactraInGameUI::MeasureStick() {
    const float reach = transform.World().Direction({REACH, 0}).Length();
    // A panel scaled to nothing would give 0, so the last useful length is kept.
    if (reach > 0) gameManager.inputManager->Touches().maxJoystickMagnitudeWorld = reach;
}

Vector2 TactraInGameUI::ToOwn(Vector2 screen) const {
    return transform.ToLocal(canvas->ScreenToWorld(screen));
}

void TactraInGameUI::ShowMoveStick() {
    const bool isUsed = showsSticks && gameManager.tutorialManager->IsShown(TutorialUIVisibility::LeftStick);
    joystickBottom->object.SetActive(isUsed);
    joystickTop->object.SetActive(isUsed);
    const Rectangle area = object.Rect().Area();
    const auto& stick = gameManager.inputManager->Touches().MoveStick();
    // The centre stays where the finger went down; only the knob follows it, at most REACH away.
    const Vector2 centre = stick ? ToOwn(stick->start) : area.Min() + MOVE_CORNER;
    const Vector2 drawn = stick ? Limited(ToOwn(stick->position) - centre, REACH) : Vector2{};
    joystickBottom->rect.SetAnchoredPosition(centre);
    joystickTop->rect.SetAnchoredPosition(centre + drawn);
}

/// Who need not aim has a button to press in place of a knob to draw.
void TactraInGameUI::RefreshAimstickGraphics() {
    constexpr float PRESSED_KNOB = 1.2F;
    autoAimStickBackground->object.SetActive(aimsByItself);
    autoAimStickOutline->object.SetActive(aimsByItself);
    aimStickIcon->sprite = scene.sprites.Find(aimsByItself ? "controls/auto-aim" : "interface/icon-sword");
    aimStickIcon->color = aimsByItself ? Color::Hex(0x5B1C1C) : WHITE;
    // Made transparent rather than switched off, since ShowAimStick decides each frame whether the
    // object is active.
    aimstickTop->color = WHITE.WithAlpha(aimsByItself ? 0 : 1);
    aimstickTop->object.transform.SetLocalScale(aimsByItself ? PRESSED_KNOB : 1);
}

void TactraInGameUI::ShowAimStick() {
    const Rectangle area = object.Rect().Area();
    // The right edge and the lower one, to which the corner offset is added.
    const Vector2 rest = Vector2{area.Max().x, area.y} + AIM_CORNER;
    aimCentre->Rect().SetAnchoredPosition(rest);

    const AbilityButtonUIManager& abilities = *gameManager.abilityButtonUIManager;
    // Stores the new mode and hands back the old one, so the graphics are redone only when the
    // mode changes.
    const bool wasByItself = std::exchange(aimsByItself, gameManager.sharedGameManager->AutoAimShotsOnly());
    if (aimsByItself != wasByItself) RefreshAimstickGraphics();
    const auto& stick = gameManager.inputManager->Touches().AimStick();
    // A touch alone is not enough: the stick must count as pressed, and with automatic aim it
    // stays at rest as a button.
    const bool isDrawn = stick && gameManager.inputManager->Touches().isRightDPadDown && !aimsByItself;
    const Vector2 centre = isDrawn ? ToOwn(stick->start) : rest;
    const Vector2 drawn = isDrawn ? Limited(ToOwn(stick->position) - centre, REACH) : Vector2{};
    aimstickBottom->rect.SetAnchoredPosition(centre);
    aimstickTop->rect.SetAnchoredPosition(centre + drawn);

    // The ability under the finger takes the place of the knob.
    AbilityButtonNEW* held = abilities.currentAbilityButton;
    const bool isUsed = showsSticks && gameManager.tutorialManager->IsShown(TutorialUIVisibility::RightStick) &&
                        !gameManager.sharedGameManager->UseStopToShoot();
    // With automatic aim the ring goes, as there is nothing to draw the knob across.
    aimstickBottom->object.SetActive(isUsed && !aimsByItself);
    aimstickTop->object.SetActive(isUsed && !held);
    if (!held) return;
    // Buttons are placed relative to the resting centre, so adding it gives the button's place in
    // the panel.
    const Vector2 place = rest + held->object.Rect().AnchoredPosition();
    // The offset is the way from the button's place to the knob. A button at (100, 20) from the
    // centre and a knob at (50, 0) give (-50, -20). Zero brings a button that is held but not
    // dragged back to its place.
    held->SetOffset(abilities.isAbilityButtonDragged ? centre + drawn - place : Vector2{});
}

}  // namespace zandrel
