/*
 * Keeps the large map in step with the size, visibility and interface state held elsewhere. Its
 * signals lead to Show, which reads the manager afresh instead of trusting what the signal
 * carried. The frame's size is set apart from that, late in the frame. Build has to come first,
 * since Show and OnLateFrame use the objects it creates.
 */
#include "client/map/LargeMap.h"

#include <algorithm>

#include "client/app/GameManager.h"
#include "client/map/ArenaPicture.h"
#include "client/map/MapView.h"
#include "client/map/MinimapManager.h"
#include "client/ui/UIManager.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

void LargeMap::OnCreated() {
    Build();
    sizeChanges = gameManager.minimapManager->SizeChanged.Subscribe([this] { Show(); });
    visibilityChanges = gameManager.minimapManager->MinimapVisibilityChangedEvent.Subscribe([this](bool) { Show(); });
    stateChanges = gameManager.uiManager->UIStateChangedEvent.Subscribe([this](UIState, UIState now) {
        MinimapManager& map = *gameManager.minimapManager;
        if (now == UIState::DEATH && map.IsMinimapExpanded()) map.ShowMiniMap();  // who died wants to know why
        Show();
    });
    Show();
}

/// As large as the screen is high.
void LargeMap::OnLateFrame() {
    constexpr float MARGIN = 27;
    const Vector2 room = object.Rect().Size();
    // The shorter side counts, less a margin at both ends: 1000 by 600 leaves 600 - 54 = 546.
    const float size = std::min(room.x, room.y) - 2 * MARGIN;
    if (scrim->IsActive()) frame->Rect().SetSize({size, size});
}

void LargeMap::Show() {
    const MinimapManager& map = *gameManager.minimapManager;
    const bool isShown = map.IsMinimapExpanded() && map.GetMinimapVisible();
    scrim->SetActive(isShown);
    view->cellsHigh = map.arenaPicture.Area().height;
}

}  // namespace zandrel
