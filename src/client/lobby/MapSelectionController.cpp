/*
 * Fills a dialog with one tile for each map available in a game mode, preceded by a tile for a
 * random one. `Build` lays out the empty grid when the template is made; `Setup` then brings the
 * mode and the shared model and adds the tiles. A click writes the map into the model and closes
 * the dialog, and `OnClose` tells whoever opened it.
 */
#include "client/lobby/MapSelectionController.h"

#include <utility>

#include "client/app/ButtonSound.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/ScreenManager.h"
#include "client/lobby/CreatePrivateGameModel.h"
#include "client/map/MapThumbnail.h"
#include "client/map/MinimapManager.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/GridLayout.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/Looks.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

constexpr Vector2 MAP_TILE{174, 178};
constexpr Vector2 TILE_ON_PHONES{174, 192};  // for names of two lines
constexpr float PICTURE = 128;
constexpr int COLUMNS = 5;

}  // namespace

std::string GetMapLabel(const GameManager& hub, const std::string& mapFilename) {
    return mapFilename.empty() ? Translate(hub.object, "Lobby/MapSelection/RandomMap")
                               : hub.minimapManager->GetLocalizedMapName(mapFilename);
}

const Template MapSelectionController::LOOK{
    "MapSelection", [](SceneObject& content) { content.Add<MapSelectionController>().Build(); }};

/// On a phone one draws a list of them, as large as everywhere.
void MapSelectionController::Build() {
    // Five tiles of 174 with four gaps of 8 take 902, and with a padding of 1 on both sides 904,
    // which fits into the 930 here. A wider tile or another column has to be checked against this.
    constexpr Vector2 ON_PHONES{930, 430};
    const bool isSmall = gameManager.screenManager->IsScreenSmall();
    maps = &object;
    if (isSmall) {
        object.Add<LayoutSize>(ON_PHONES.x, ON_PHONES.y);
        maps = &AddList(object).content->Child("Maps");
    }
    auto& grid = maps->Add<GridLayout>(isSmall ? TILE_ON_PHONES : MAP_TILE, Vector2{8, 8});
    grid.columns = COLUMNS;
    grid.padding = LayoutGroup::Padding::All(maps == &object ? 20.0F : 1.0F);
}

void MapSelectionController::Setup(NetworkGameMode mode, std::shared_ptr<CreatePrivateGameModel> privateGame,
                                   std::function<void()> whenClosed) {
    gameMode = mode;
    model = std::move(privateGame);
    closeCallback = std::move(whenClosed);
    // The mode and the model must be set before, as `AddMap` reads both to mark the chosen tile.
    // Tiles are only added, so a second `Setup` on the same dialog would show each map twice.
    AddMap("");
    for (const std::string& map : Shared().GetAvailableMapsForMode(mode))
        AddMap(map);
}

void MapSelectionController::AddMap(const std::string& mapFilename) {
    const bool isChosen = model->GetMapFilename(gameMode) == mapFilename;
    SceneObject& tile = AddRectangle(*maps, "Map", MAP_TILE);
    tile.Add<Image>("interface/button").color = isChosen ? style::MAIN_BUTTON : style::BUTTON;
    // The name is captured by value, since the reference does not outlive this call.
    tile.Add<Button>().Clicked.Add([this, mapFilename] { OnMapSelected(mapFilename); });
    tile.Add<ButtonSound>(*gameManager.audioManager);
    SceneObject& picture = AddRectangle(tile, "Picture", {PICTURE, PICTURE});
    // The centre lies 9 + 64 = 73 below the top edge, so the picture reaches down to 137 and the
    // name can start at 140.
    picture.Rect().SetPlace({0.5F, 1}, {0, -9 - PICTURE / 2});
    if (mapFilename.empty()) {
        // Pictures let the pointer through, so that a click on them reaches the button of the
        // tile.
        picture.Add<Image>("icons/map").catchesPointer = false;
    } else if (auto thumbnail = TakeMapThumbnail(gameManager, mapFilename)) {
        picture.Rect().SetSize(FitInto({PICTURE, PICTURE}, *thumbnail));
        picture.Add<RawImage>(std::move(thumbnail)).catchesPointer = false;
    }
    Text& name = AddLabel(tile, GetMapLabel(gameManager, mapFilename), 20);
    name.outline = style::OUTLINE;
    name.style.smallestSize = 13;
    name.rect.Stretch(6, 9, 6, PICTURE + 12);
}

void MapSelectionController::OnMapSelected(const std::string& mapFilename) {
    // Written before closing, so that the callback finds the new choice in the model.
    model->mapFilenames[gameMode] = mapFilename;
    Close();
}

void MapSelectionController::OnClose(bool /*isCancel*/) {
    // Runs after a cancel too, in which case the model still holds the earlier choice.
    if (closeCallback) closeCallback();
}

}  // namespace zandrel
