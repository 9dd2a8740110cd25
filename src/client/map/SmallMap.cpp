/*
 * Decides when the corner map is up and keeps it current. Creation builds the parts and subscribes
 * to size changes, which swap the framed map for a button, while each frame recentres the view on
 * the viewer.
 */
#include "client/map/SmallMap.h"

#include "client/app/GameManager.h"
#include "client/map/ArenaPicture.h"
#include "client/map/MapView.h"
#include "client/map/MinimapManager.h"
#include "client/tutorial/TutorialManager.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/ElementGroup.h"

namespace zandrel {

bool SmallMap::IsShownIn(UIState state) const {
    return gameManager.tutorialManager->IsShown(TutorialUIVisibility::Map) &&
           (MinimapManager::HasMap(state) && !gameManager.minimapManager->IsMinimapExpanded());
}

void SmallMap::OnCreated() {
    Build();
    const auto showSize = [this] {
        const bool isSmall = gameManager.minimapManager->GetSize() == MinimapManager::Size::SMALL;
        frame->SetActive(isSmall);
        button->SetActive(!isSmall);
        Refresh();
    };
    sizeChanges = gameManager.minimapManager->SizeChanged.Subscribe(showSize);
    // Run once by hand after `Build` has set the pointers, so that frame and button match the size
    // before it ever changes.
    showSize();
}

void SmallMap::OnFrame() {
    const MinimapManager& map = *gameManager.minimapManager;
    visibility->alpha = map.GetMinimapVisible() ? 1 : 0;  // what stands below keeps its place
    view->CenterAround(map.PlaceOfViewer(), map.arenaPicture.Area());
}

}  // namespace zandrel
