/*
 * Holds the panels over a match in up to nine columns and keeps them up to date. Changes of the
 * interface, the local player, the screen size or the tutorial all end in `Refresh`, which passes
 * them on to every panel added so far. A column is made when it is first asked for.
 */
#include "client/hud/InGameUIControllerNEW.h"

#include "client/app/GameManager.h"
#include "client/app/ScreenManager.h"
#include "client/connection/ClientNetworkManager.h"
#include "client/hud/CoveredCorners.h"
#include "client/tutorial/TutorialManager.h"
#include "client/ui/UIManager.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Style.h"

namespace zandrel {

namespace {

/// 0 at the start of the axis, 0.5 in the middle, 1 at its end.
Vector2 AnchorOf(HudPlace place) {
    // Relies on the order of `HudPlace`, three to a row from the top. `RIGHT` is 5: 5 % 3 = 2
    // gives x = 1, and 5 / 3 = 1 gives y = 0.5.
    const int index = static_cast<int>(place);
    return {static_cast<float>(index % 3) / 2, 1 - static_cast<float>(index / 3) / 2};
}

// Comparing exactly is fine here: `AnchorOf` yields just 0, 0.5 and 1, which a float holds without
// rounding.
LayoutAlign AlignOf(float anchor) {
    if (anchor == 0.5F) return LayoutAlign::MIDDLE;
    return anchor == 0 ? LayoutAlign::START : LayoutAlign::END;
}

}  // namespace

void InGameUIControllerNEW::OnCreated() {
    stateChanges = gameManager.uiManager->UIStateChangedEvent.Subscribe([this](UIState, UIState) { Refresh(); });
    playerStates =
        gameManager.networkManager->LocalPlayerStateChangedEvent.Subscribe([this](PlayerState) { Refresh(); });
    sizes = gameManager.screenManager->ScreenResolutionChangedEvent.Subscribe([this](int, int) {
        KeepMargin();
        Refresh();
    });
    // The event tells only of later changes, so the first margin is set by hand.
    KeepMargin();
    gameManager.tutorialManager->TutorialUIVisibilityChanged.Add([this](auto) { Refresh(); });
}

void InGameUIControllerNEW::OnFrame() {
    const Canvas& canvas = *object.FindInParents<Canvas>();
    const auto pixelsOf = [&](HudPlace place) {
        const auto corners = Column(place).Rect().WorldCorners();
        return Rectangle::Between(canvas.WorldToScreen(corners[0]), canvas.WorldToScreen(corners[2]));
    };
    // Written anew each frame, as the columns change size with their panels. Asking for a corner
    // without panels makes its column.
    scene.System<CoveredCorners>().areas = {pixelsOf(HudPlace::TOP_LEFT), pixelsOf(HudPlace::TOP_RIGHT)};
}

void InGameUIControllerNEW::KeepMargin() const {
    const float top = gameManager.screenManager->IsScreenSmall() ? style::GAP : style::MARGIN;
    object.Rect().Stretch(style::MARGIN, style::MARGIN, style::MARGIN, top);
}

void InGameUIControllerNEW::Refresh() {
    for (HudPanel* panel : panels)
        panel->Refresh();
}

void InGameUIControllerNEW::SetHiddenForRecording(bool isHidden) {
    // Set before the refresh, so that whoever asks `IsHiddenForRecording` during it gets the new
    // answer.
    isRecording = isHidden;
    Refresh();
}

SceneObject& InGameUIControllerNEW::Column(HudPlace place) {
    // A reference to the slot itself, so that the assignment below fills the array.
    SceneObject*& column = columns[static_cast<std::size_t>(place)];
    if (!column) {
        const Vector2 anchor = AnchorOf(place);
        column = &object.Child("Column");
        column->Rect().SetCorner(anchor, {0, 0});
        auto& layout = column->Add<ColumnLayout>(style::GAP);
        layout.align = AlignOf(anchor.x);
        layout.fitsWidth = layout.fitsHeight = true;
    }
    return *column;
}

}  // namespace zandrel
