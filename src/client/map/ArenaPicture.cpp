#include "client/map/ArenaPicture.h"

#include <algorithm>

#include "client/app/GameManager.h"
#include "client/arena/Ground.h"
#include "client/arena/TileMapManager.h"
#include "client/map/Landmarks.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Texture.h"
#include "engine/scene/SceneObject.h"
#include "rules/map/GridManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

constexpr int PIXELS = 1024;
constexpr float EDGE = 3;  // in cells
constexpr const char* LAYER = "Map";

}  // namespace

ArenaPicture::ArenaPicture()
    : texture(Texture::MakeTarget(PIXELS, PIXELS)), camera(object.Child("Camera").Add<Camera>()) {
    camera.SeeOnly({LAYER});
    camera.target = texture;
    camera.object.SetActive(false);
}

void ArenaPicture::Take() {
    const GridManager& grids = *Shared().gridManager;
    const auto side = static_cast<float>(std::max(grids.GetGridWidth(), grids.GetGridHeight())) + 2 * EDGE;
    area = Rectangle::Around({}, {side, side});
    camera.halfHeight = side / 2;
    camera.object.SetActive(true);

    SceneObject& shown = camera.object;
    shown.DestroyChildren();
    shown.Child("Ground").Add<Ground>(gameManager, gameManager.tileMapManager->FindTerrainSkinInUse()).SetLayer(LAYER);
    auto& things = shown.Child("Landmarks").Add<Landmarks>(gameManager);
    things.SetLayer(LAYER);
    things.SetOrder(1);
    landmarks = &things;
}

// Only what was drawn is there; a hidden window draws nothing.
void ArenaPicture::OnFrame() {
    if (!landmarks || !landmarks->WereDrawn()) return;
    landmarks = nullptr;
    camera.object.DestroyChildren();
    camera.object.SetActive(false);
}

void ArenaPicture::DrawOn(const MapPen& map) const {
    map.Picture(*texture, area, WHITE);
}

}  // namespace zandrel
