#include "client/arena/NeededPictures.h"

#include "client/app/GameManager.h"
#include "client/arena/TerrainManager.h"
#include "client/arena/TerrainPictures.h"
#include "client/ui/UIManager.h"
#include "engine/scene/Scene.h"

namespace zandrel {

void NeededPictures::OnLateFrame() {
    const Place place = FindPlace();
    if (shown == place) return;
    shown = place;
    scene.sprites.Need([&place](std::string_view page) { return Needs(place, page); });
}

// Whoever is in the lobby comes to the waiting area next.
NeededPictures::Place NeededPictures::FindPlace() const {
    switch (gameManager.uiManager->uiState) {
        case UIState::PLAYING:
        case UIState::WAITING_AREA:
        case UIState::CHOOSING_SPAWN:
        case UIState::DEATH:
        case UIState::DEMO_MODE:
            return {true, gameManager.terrainManager->currentTerrainSkin};
        case UIState::LOBBY:
        case UIState::CONNECTING:
        case UIState::ENDING_SCREEN:
        case UIState::FAILED_TO_CONNECT:
            break;
    }
    return {false, TerrainSkin::WAITING_AREA};
}

bool NeededPictures::Needs(const Place& place, std::string_view page) {
    constexpr std::string_view LAND = "terrain-";
    if (page.starts_with(LAND)) return page.substr(LAND.size()) == NameOf(place.land);
    const bool isScenery = page == "scenes" || page == "lands";
    return !(isScenery && place.isArena) && page != "world";
}

}  // namespace zandrel
