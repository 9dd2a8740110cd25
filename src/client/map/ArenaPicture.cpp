#include "client/map/ArenaPicture.h"

#include <algorithm>
#include <utility>

#include "client/app/GameManager.h"
#include "client/arena/Ground.h"
#include "client/map/Landmarks.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Texture.h"
#include "engine/scene/SceneObject.h"
#include "rules/map/GridManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

constexpr int FINE_PIXELS = 1024;
constexpr int COARSE_PIXELS_PER_CELL = 8;
constexpr float WALL_EDGE = 1.5F;  // in cells
constexpr const char* LAYER = "Map";

}  // namespace

ArenaPicture::ArenaPicture() : studio(object.Child("Studio")), fine(AddCamera()), coarse(AddCamera()) {
    fine.target = Texture::MakeTarget(FINE_PIXELS, FINE_PIXELS);
    studio.SetActive(false);
}

Camera& ArenaPicture::AddCamera() const {
    auto& camera = studio.Child("Camera").Add<Camera>();
    camera.SeeOnly({LAYER});
    return camera;
}

void ArenaPicture::Take() {
    const GridManager& grids = *Shared().gridManager;
    const auto side = static_cast<float>(std::max(grids.GetGridWidth(), grids.GetGridHeight())) + 2 * WALL_EDGE;
    area = Rectangle::Around({}, {side, side});
    isWanted = true;
}

void ArenaPicture::Begin() {
    fine.halfHeight = coarse.halfHeight = area.height / 2;
    const int pixels = static_cast<int>(area.height) * COARSE_PIXELS_PER_CELL;
    const bool isWorthIt = pixels < FINE_PIXELS * 3 / 4;
    coarse.target = isWorthIt ? Texture::MakeTarget(pixels, pixels) : nullptr;
    coarse.SetEnabled(isWorthIt);
    fine.SetEnabled(!isWorthIt);

    if (landmarks) landmarks->object.Parent()->Destroy();
    SceneObject& shown = studio.Child("Arena");
    shown.Child("Ground").Add<Ground>(gameManager).SetLayer(LAYER);
    auto& things = shown.Child("Landmarks").Add<Landmarks>(gameManager);
    things.SetLayer(LAYER);
    things.SetOrder(1);
    landmarks = &things;
    studio.SetActive(true);
}

// Only what was drawn is there; a hidden window draws nothing.
void ArenaPicture::OnFrame() {
    if (std::exchange(isWanted, false)) return Begin();
    if (!landmarks || !landmarks->WereDrawn()) return;
    if (coarse.IsEnabled()) {
        coarse.SetEnabled(false);
        fine.SetEnabled(true);
        return;
    }
    landmarks->object.Parent()->Destroy();
    landmarks = nullptr;
    studio.SetActive(false);
}

void ArenaPicture::DrawOn(const MapPen& map) const {
    const Camera& shown = coarse.target && map.UnitsPerCell() < COARSE_PIXELS_PER_CELL ? coarse : fine;
    if (shown.target) map.Picture(*shown.target, area, WHITE);
}

}  // namespace zandrel
