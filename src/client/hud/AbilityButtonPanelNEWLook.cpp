/*
 * Makes the buttons and the drop area once, and moves the same buttons between two arrangements
 * whenever the way of playing changes. For the mouse they sit in two rows under the panel; for
 * touch they hang on the centre of the aiming stick, at computed points of an arc. Because the
 * buttons are only given a new parent, they keep their abilities through the change.
 */
#include <cmath>
#include <numbers>

#include "client/app/GameManager.h"
#include "client/controls/InputManager.h"
#include "client/hud/AbilityButtonNEW.h"
#include "client/hud/AbilityButtonPanelNEW.h"
#include "client/hud/TactraInGameUI.h"
#include "engine/scene/RectTransform.h"
#include "engine/ui/Image.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

/// Counted from the right, anticlockwise, in degrees.
Vector2 PlaceOnArc(int place) {
    // Each place lies 38 degrees further clockwise: place 0 at 208, place 1 at 170, place 2 at
    // 132. For place 2 that gives about (-102, 113), to the upper left of the stick.
    constexpr float RADIUS = 152;
    constexpr float FIRST = 208;
    constexpr float STEP = 38;
    const float angle = (FIRST - STEP * static_cast<float>(place)) * std::numbers::pi_v<float> / 180;
    return Vector2{std::cos(angle), std::sin(angle)} * RADIUS;
}

SceneObject& AddSlots(SceneObject& parent) {
    SceneObject& made = parent.Child("Slots");
    auto& row = made.Add<RowLayout>(10);
    row.fitsWidth = row.fitsHeight = true;
    return made;
}

}  // namespace

void AbilityButtonPanelNEW::Build() {
    auto& row = object.Add<RowLayout>(28);
    row.fitsWidth = row.fitsHeight = true;
    row.padding = {0, 8, 0, 9};  // for what hangs out of the buttons
    staticAbilitiesParent = &AddSlots(object);
    loadoutAbilitiesParent = &AddSlots(object);
    const int numFound = Shared().gameData->playerMaxNonStartingAbilitySlots;
    for (int place = 0; place < NUM_STATIC + numFound; ++place) {
        // All of them start in the static row; LayOut then gives each its proper parent, so it has
        // to run after this.
        buttons.push_back(&staticAbilitiesParent->Child("Ability").Add<AbilityButtonNEW>());
    }
    // Hangs on the stick and not on the panel, so it keeps its distance from the thumb that drags.
    dropAbilityArea = &AddRectangle(*sticks.aimCentre, "Drop", {104, 104});
    dropAbilityArea->Rect().SetAnchoredPosition({-270, -40});
    // It is found by its rectangle in IsOverDropArea and needs no pointer events of its own.
    dropAbilityArea->Add<Image>("controls/drop").catchesPointer = false;
    dropAbilityArea->SetActive(false);
}

void AbilityButtonPanelNEW::LayOut() {
    const bool isForFingers = gameManager.inputManager->PlaysByTouch();
    for (int place = 0; place < static_cast<int>(buttons.size()); ++place) {
        AbilityButtonNEW& button = *buttons[static_cast<std::size_t>(place)];
        SceneObject* row = place < NUM_STATIC ? staticAbilitiesParent : loadoutAbilitiesParent;
        button.object.SetParent(isForFingers ? sticks.aimCentre : row, SceneObject::Keep::LOCAL);
        button.SetShape(isForFingers ? AbilityButtonNEW::Shape::ROUND : AbilityButtonNEW::Shape::SQUARE);
        // Only the arc needs positions set by hand, in the rows the layout does it.
        if (isForFingers) button.object.Rect().SetAnchoredPosition(PlaceOnArc(place));
    }
    // Has to happen before the rows are switched off below.
    if (isForFingers) LayoutGroup::Arrange(object);  // so the rows place them anew when they return
    staticAbilitiesParent->SetActive(!isForFingers);
    loadoutAbilitiesParent->SetActive(!isForFingers);
    RefreshHotkeyNames();
}

}  // namespace zandrel
