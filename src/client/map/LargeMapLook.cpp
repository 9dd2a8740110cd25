/*
 * Builds the scene objects of the large map once: a scrim that doubles as the closing button, and
 * within it a frame with the map and its edge. The layers belong to the minimap manager; the view
 * holds mere pointers to them.
 */
#include "client/app/GameManager.h"
#include "client/map/ArenaPicture.h"
#include "client/map/LargeMap.h"
#include "client/map/MapView.h"
#include "client/map/MinimapManager.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"

namespace zandrel {

void LargeMap::Build() {
    constexpr float FRAME = 7;
    constexpr float BEYOND_SAFE_AREA = 400;
    MinimapManager& map = *gameManager.minimapManager;
    object.Rect().Stretch();
    scrim = &object.Child("Scrim");
    // Negative insets push the scrim out past its parent.
    scrim->Rect().Stretch(-BEYOND_SAFE_AREA, -BEYOND_SAFE_AREA, -BEYOND_SAFE_AREA, -BEYOND_SAFE_AREA);
    scrim->Add<Image>().color = style::SCRIM;
    auto& close = scrim->Add<Button>();
    close.reaction = Control::Reaction::NONE;
    // From the large map this leads to none, except in spawn selection, when cycling does nothing.
    close.Clicked.Add([&map] { map.CycleMinimapMode(); });

    frame = &scrim->Child("Frame");
    SceneObject& inside = frame->Child("Map");
    inside.Rect().Stretch(FRAME, FRAME, FRAME, FRAME);
    view = &inside.Add<MapView>();
    // Lets clicks on the map through to the scrim's button.
    view->catchesPointer = false;
    view->markScale = 1.4F;
    view->layers = {&map.arenaPicture, &map.zone, &map.viewer, &map.objectTracker};
    SceneObject& edge = frame->Child("Edge");
    edge.Rect().Stretch();
    edge.Add<Image>("map/frame").catchesPointer = false;
}

}  // namespace zandrel
