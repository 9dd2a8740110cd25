/*
 * Builds the two faces of the corner map in one column: a framed map that can be clicked, and a
 * button with an icon. A click on either cycles the same map mode. The pointers stored here are
 * used by the size handler and the frame update, so this has to run before them.
 */
#include "client/app/GameManager.h"
#include "client/map/ArenaPicture.h"
#include "client/map/MapView.h"
#include "client/map/MinimapManager.h"
#include "client/map/SmallMap.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/ElementGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"

namespace zandrel {

namespace {

constexpr float SIZE = 186;
constexpr float FRAME = 7;
constexpr float CELLS = 36;
constexpr float BUTTON_SIZE = 68;
constexpr Color GROUND = style::EDGE.WithAlpha(0.7F);

}  // namespace

void SmallMap::Build() {
    MinimapManager& map = *gameManager.minimapManager;
    auto& column = object.Add<ColumnLayout>();
    column.align = LayoutAlign::END;
    column.fitsWidth = column.fitsHeight = true;

    frame = &AddRectangle(object, "Frame", {SIZE, SIZE});
    visibility = &frame->Add<ElementGroup>();
    SceneObject& inside = frame->Child("Map");
    // The inset leaves 186 - 2 * 7 = 172 units each way for the map.
    inside.Rect().Stretch(FRAME, FRAME, FRAME, FRAME);
    view = &inside.Add<MapView>();
    view->cellsHigh = CELLS;
    view->layers = {&map.arenaPicture, &map.zone, &map.viewer, &map.objectTracker};
    SceneObject& edge = frame->Child("Edge");
    edge.Rect().Stretch();
    // The edge covers the whole frame, map included, so it must let clicks through to the button
    // on the map.
    edge.Add<Image>("map/frame").catchesPointer = false;
    auto& enlarge = inside.Add<Button>();
    enlarge.reaction = Control::Reaction::NONE;
    enlarge.Clicked.Add([&map] { map.CycleMinimapMode(); });

    button = &AddRectangle(object, "MapButton", {BUTTON_SIZE, BUTTON_SIZE});
    button->Add<Image>("interface/tab").color = GROUND;
    SceneObject& icon = button->Child("Icon");
    icon.Rect().Stretch(10, 10, 10, 10);
    icon.Add<Image>("icons/map").catchesPointer = false;
    button->Add<Button>().Clicked.Add([&map] { map.CycleMinimapMode(); });
}

}  // namespace zandrel
