/*
 * Takes a picture of the whole arena into textures, a strip of rows at a time, and draws it on
 * maps. Take only notes the wish; OnFrame then calls Begin, which sets up a studio with ground and
 * landmarks, and moves the camera on after each drawn strip. The coarse texture, if there is one,
 * is filled before the fine one, and End clears the studio.
 */
#include "client/map/ArenaPicture.h"

#include <algorithm>
#include <utility>

#include "client/app/GameManager.h"
#include "client/arena/Ground.h"
#include "client/map/Landmarks.h"
#include "core/Rounding.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Texture.h"
#include "engine/scene/SceneObject.h"
#include "rules/map/GridManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

constexpr int FINE_PIXELS = 1024;
constexpr int COARSE_PIXELS_PER_CELL = 8;
constexpr int ROWS_IN_FRAME = 64;
constexpr float WALL_EDGE = 1.5F;  // in cells
constexpr const char* LAYER = "Map";

}  // namespace

ArenaPicture::ArenaPicture() : studio(object.Child("Studio")), camera(studio.Child("Camera").Add<Camera>()) {
    camera.SeeOnly({LAYER});
    studio.SetActive(false);
}

void ArenaPicture::Take() {
    const GridManager& grids = *Shared().gridManager;
    // A square around the longer side, with the edge on both ends: a grid of 60 by 40 gives 60 + 3
    // = 63.
    const auto side = static_cast<float>(std::max(grids.GetGridWidth(), grids.GetGridHeight())) + 2 * WALL_EDGE;
    const Rectangle whole = Rectangle::Around({}, {side, side});
    // With the same area the textures stay and are drawn over; another size needs new ones.
    if (area != whole) Forget();
    area = whole;
    isWanted = true;
}

void ArenaPicture::Forget() {
    fine.reset();
    coarse.reset();
    area = {};
    isWanted = false;
    End();
}

void ArenaPicture::Begin() {
    End();
    if (!fine) {
        fine = Texture::MakeTarget(FINE_PIXELS, FINE_PIXELS);
        const int pixels = static_cast<int>(area.height) * COARSE_PIXELS_PER_CELL;
        // An area of 63 cells gives 504 pixels and a coarse texture; from 96 cells on, 768 pixels
        // are too close to the fine one.
        if (pixels < FINE_PIXELS * 3 / 4) coarse = Texture::MakeTarget(pixels, pixels);
    }
    SceneObject& shown = studio.Child("Arena");
    shown.Child("Ground").Add<Ground>(gameManager).SetLayer(LAYER);
    auto& things = shown.Child("Landmarks").Add<Landmarks>(gameManager);
    things.SetLayer(LAYER);
    things.SetOrder(1);
    landmarks = &things;
    studio.SetActive(true);
    camera.target = coarse ? coarse : fine;
    TakeRowsFrom(0);
}

void ArenaPicture::End() {
    if (landmarks) landmarks->object.Parent()->Destroy();
    landmarks = nullptr;
    studio.SetActive(false);
}

void ArenaPicture::TakeRowsFrom(int row) {
    const auto from = static_cast<float>(row);
    // The last strip may be shorter: 504 rows end with one of 56.
    const auto numRows = static_cast<float>(std::min(ROWS_IN_FRAME, camera.target->Height() - row));
    camera.SetPixelArea({0, from, static_cast<float>(camera.target->Width()), numRows});
    const float cellsPerRow = area.height / static_cast<float>(camera.target->Height());
    // View and pixel area must cover the same rows, or the strips would not join. At 63 cells on
    // 504 rows, 64 rows are 8 cells, so half the height is 4.
    camera.halfHeight = numRows / 2 * cellsPerRow;
    camera.transform.SetPosition({0, area.y + (from + numRows / 2) * cellsPerRow});
}

// Only what was drawn is there; a hidden window draws nothing.
void ArenaPicture::OnFrame() {
    if (std::exchange(isWanted, false)) return Begin();
    if (!landmarks || !landmarks->WereDrawn()) return;
    const Rectangle taken = camera.PixelArea();
    const int nextRow = RoundHalfToEven(taken.y + taken.height);
    if (nextRow < camera.target->Height()) return TakeRowsFrom(nextRow);
    if (camera.target == fine) return End();
    camera.target = fine;
    TakeRowsFrom(0);
}

void ArenaPicture::DrawOn(const MapPen& map) const {
    const auto& shown = coarse && map.UnitsPerCell() < COARSE_PIXELS_PER_CELL ? coarse : fine;
    if (shown) map.Picture(*shown, area, WHITE);
}

}  // namespace zandrel
