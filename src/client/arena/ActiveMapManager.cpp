/*
 * Spreads the creation of the map's objects over many frames. Create events wait in a list for
 * each cell until their cell is reached, first around the watched player and the camera, then in
 * square rings from the middle outward. Deletions and statistics that concern a waiting object are
 * kept until then. When the last ring is done, all that is kept is dropped and the minimap is
 * prepared.
 */
#include "client/arena/ActiveMapManager.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "client/app/GameManager.h"
#include "client/app/ScreenManager.h"
#include "client/arena/ClientCameraManager.h"
#include "client/map/MinimapManager.h"
#include "client/objects/ClientObjectManager.h"
#include "client/objects/KessExtensions.h"
#include "client/player/PlayerHandler.h"
#include "core/Rounding.h"
#include "engine/draw/Camera.h"
#include "engine/scene/SceneObject.h"
#include "rules/map/GridManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

void ActiveMapManager::InitializeMapGridIfNecessary(int newWidth, int newHeight) {
    // Must come before the new size is set, since it sets both sides to 0. It also empties the
    // grid, so that the resize makes only empty lists.
    Forget();
    width = std::max(0, newWidth);
    height = std::max(0, newHeight);
    activeMapGrid.resize(static_cast<std::size_t>(width) * static_cast<std::size_t>(height));
    nextMapProcessingPoint = {0, 0};
    mapProcessingDirection = {0, -1};
    ringBeingProcessed = 0;
    // Half the longer side, so that the rings reach the far ends of a map that is not square: 200
    // by 100 cells need ring 100.
    lastRingToProcess = std::max(width / 2, height / 2);
}

void ActiveMapManager::Forget() {
    activeMapGrid.clear();
    width = height = 0;
    deletedObjectIDs.clear();
    updatedStatistics.clear();
    // A ring beyond the last one means that nothing is left to process.
    ringBeingProcessed = 1;
    lastRingToProcess = 0;
}

// --- What is to come ------------------------------------------------------------------------------------------------

void ActiveMapManager::AddCreateObjectEvent(const CreateObjectEvent& event) {
    const GameGrid& grid = Shared().gridManager->currentGrid;
    // An event whose position lies outside the grid is dropped here.
    if (auto* list = ListAt(grid.GetArrayPositionFromWorldPosition({event.xStartPosition, event.yStartPosition}))) {
        list->push_back(event);
    }
}

void ActiveMapManager::AddDeleteObjectEvent(int serverObjectID) {
    // The create event may still wait in its cell; without this note the object would appear after
    // its deletion.
    if (IsLoading()) deletedObjectIDs.insert(serverObjectID);
}

void ActiveMapManager::AddStatisticsEvent(const StatisticsEvent& event) {
    updatedStatistics[event.serverObjectID].push_back(event);
}

std::vector<CreateObjectEvent>* ActiveMapManager::ListAt(Vector2i arrayPosition) {
    const auto [x, y] = arrayPosition;
    if (x < 0 || y < 0 || x >= width || y >= height) return nullptr;
    // Cells lie row by row: in a map 100 wide, x 3 and y 2 give 2 * 100 + 3 = 203.
    return &activeMapGrid[static_cast<std::size_t>(y) * static_cast<std::size_t>(width) + static_cast<std::size_t>(x)];
}

void ActiveMapManager::ProcessCreateObjectEvents(std::vector<CreateObjectEvent>& list) {
    // The list is emptied before the first object is made, so a cell that is visited again creates
    // nothing twice.
    for (CreateObjectEvent& event : std::exchange(list, {})) {
        if (deletedObjectIDs.contains(event.serverObjectID)) continue;
        event.isFromMapTemplate = false;
        gameManager.objectManager->CreateServerBuildableObject(event);
        // The object has been made by now; only the statistics are left out, as they are found by
        // this ID.
        if (event.serverObjectID == 0) {
            Log().Warn("ActiveMapManager ProcessCreateObjectEvents serverObjectID is 0");
            continue;
        }
        ApplyStatisticsEventsForID(event.serverObjectID);
    }
}

void ActiveMapManager::ApplyStatisticsEventsForID(int serverObjectID) {
    // Taken out of the map, so that they are applied once, in the order in which they came.
    const auto kept = updatedStatistics.extract(serverObjectID);
    if (!kept) return;
    for (const StatisticsEvent& event : kept.mapped())
        gameManager.UpdateStatisticsFromEvent(event);
}

// --- When it comes --------------------------------------------------------------------------------------------------

void ActiveMapManager::UpdateViewableMap(Vector2 position) {
    // In cells, so that objects exist before they come into view. With an extent of 10, the cells
    // up to 13 away on either side are filled, 27 in a row.
    constexpr float BEYOND_SCREEN = 3;
    const Vector2i middle = Shared().gridManager->currentGrid.GetArrayPositionFromWorldPosition(ToKess(position));
    const Vector2 screen = gameManager.screenManager->screenExtents;
    const int columns = RoundHalfToEven(screen.x + BEYOND_SCREEN);
    const int rows = RoundHalfToEven(screen.y + BEYOND_SCREEN);
    for (int x = middle.x - columns; x <= middle.x + columns; ++x) {
        for (int y = middle.y - rows; y <= middle.y + rows; ++y) {
            if (auto* list = ListAt({x, y})) ProcessCreateObjectEvents(*list);
        }
    }
}

void ActiveMapManager::ShowSurroundings() {
    if (const PlayerHandler* watched = gameManager.GetPlayerBeingWatched()) UpdateViewableMap(watched->Position());
    const Camera* camera = gameManager.cameraManager->mainCamera;
    // The camera may be away from the watched player, so its surroundings are filled as well.
    if (camera) UpdateViewableMap(camera->transform.Position().Flat());
}

void ActiveMapManager::OnFrame() {
    if (!IsLoading() || gameManager.changingState || !Shared().IsPlayingOrWaiting()) return;
    ShowSurroundings();
    // While a start is chosen, the whole map is what one looks at.
    constexpr int TIMES_FASTER_ON_MAP = 5;
    const bool isMapShown = gameManager.minimapManager->IsInSpawnSelectionMode();
    const int points = maxPointsToProcessPerFrame * (isMapShown ? TIMES_FASTER_ON_MAP : 1);
    const GameGrid& grid = Shared().gridManager->currentGrid;
    for (int point = 0; point <= points && IsLoading(); ++point) {
        // Rings are square, so on a long map some points lie outside and have no list; they still
        // count toward the points of this frame.
        if (auto* list = ListAt(grid.GetArrayPositionFromXYCoordinate(nextMapProcessingPoint))) {
            ProcessCreateObjectEvents(*list);
        }
        GoToNextPoint();
    }
    if (!IsLoading()) DoneMapLoading();
}

// Walks one ring down its right side, then left, up and right, back to the upper right corner.
// Ring 1 starts from (1, 1) without visiting it, goes to (1, 0) and (1, -1), turns at each corner,
// and visits (1, 1) last.
void ActiveMapManager::GoToNextPoint() {
    Vector2i& point = nextMapProcessingPoint;
    Vector2i& way = mapProcessingDirection;
    const int distance = std::abs(way.x != 0 ? point.x : point.y);
    if (distance == ringBeingProcessed) {
        // Going right is the last side of a ring. Ring 0 is the middle point alone and is done at
        // once.
        const bool isRingDone = way.x == 1 || ringBeingProcessed == 0;
        if (isRingDone) {
            ++ringBeingProcessed;
            // Only a place to step off from: the step below leads to the first point of the new
            // ring.
            point = {ringBeingProcessed, ringBeingProcessed};
            way = {0, -1};
        } else {
            way = Vector2i::Rotate90Clockwise(way);
        }
    }
    point = {point.x + way.x, point.y + way.y};
}

void ActiveMapManager::DoneMapLoading() {
    // Also drops notes on objects that never had a create event.
    Forget();
    gameManager.minimapManager->PrepareBoxMinimap();
}

}  // namespace zandrel
