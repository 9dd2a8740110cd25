/*
 * Chooses which pages of pictures stay loaded by handing the sprite index a test on page names.
 * The two static methods do so without a client; after that, OnLateFrame sums up the state of the
 * interface, the current land and the guardians in the match as a Place, and hands over a new test
 * only when that Place has changed. Needs holds the rules for a Place, and both
 * NeedThoseAroundHome and OnLateFrame rely on it.
 */
#include "client/arena/NeededPictures.h"

#include <algorithm>

#include "client/app/GameManager.h"
#include "client/arena/TerrainManager.h"
#include "client/arena/TerrainPictures.h"
#include "client/metagame/MetagameManager.h"
#include "client/objects/PictureName.h"
#include "client/ui/UIManager.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/Scene.h"

namespace zandrel {
namespace {

constexpr std::string_view LOADING = "scenes-gates";

}  // namespace

void NeededPictures::NeedThoseOfHome(SpriteIndex& sprites) {
    sprites.Need([](std::string_view page) {
        return page == LOADING || page == "scenes-court" || page == "home" || page == "patterns";
    });
}

void NeededPictures::NeedThoseAroundHome(SpriteIndex& sprites) {
    constexpr TerrainSkin LAND = TerrainSkin::WAITING_AREA;
    const Place home{.land = LAND, .isAtHome = true, .showsLands = false};
    // Needs turns LOADING down, so it is let in separately here. This Place has no guardians, so
    // pages that begin with "looks-" stay out.
    sprites.Need([&](std::string_view page) { return page == LOADING || Needs(home, {LAND}, page); });
}

void NeededPictures::OnLateFrame() {
    const Place place = FindPlace();
    // As shown starts out empty, the first frame always gets past this; later, one guardian more
    // or less in the match is enough.
    if (shown == place) return;
    shown = place;
    // A map has pieces of other lands, too.
    const TerrainManager& terrain = *gameManager.terrainManager;
    // An empty place.land equals no skin, so this is false while players wait. The list then holds
    // just the current land, but Needs accepts every terrain page without reading it.
    const bool isAround = place.land == terrain.currentTerrainSkin;
    const std::vector<TerrainSkin> lands =
        isAround ? terrain.SkinsInUse() : std::vector{place.land.value_or(terrain.currentTerrainSkin)};
    scene.sprites.Need([&](std::string_view page) { return Needs(place, lands, page); });
}

NeededPictures::Place NeededPictures::FindPlace() const {
    Place place = FindScene();
    place.guardians = gameManager.metagameManager->GetGuardiansInMatch();
    return place;
}

// Whoever is in the lobby comes to the waiting area next.
NeededPictures::Place NeededPictures::FindScene() const {
    const TerrainSkin land = gameManager.terrainManager->currentTerrainSkin;
    switch (gameManager.uiManager->uiState) {
        case UIState::CHOOSING_SPAWN:
            return {.land = land, .isAtHome = false, .showsLands = true};
        case UIState::WAITING_AREA:
            return {.land = std::nullopt, .isAtHome = false, .showsLands = true};
        case UIState::PLAYING:
        case UIState::DEATH:
        case UIState::DEMO_MODE:
            return {.land = land, .isAtHome = false, .showsLands = false};
        case UIState::LOBBY:
        case UIState::CONNECTING:
        case UIState::ENDING_SCREEN:
        case UIState::FAILED_TO_CONNECT:
            break;
    }
    return {.land = TerrainSkin::WAITING_AREA, .isAtHome = true, .showsLands = false};
}

// The prefix decides which rule applies, and the rest of the name must match in full. A page that
// no rule mentions is kept, so a new one is loaded in every Place until it is listed here.
bool NeededPictures::Needs(const Place& place, const std::vector<TerrainSkin>& lands, std::string_view page) {
    constexpr std::string_view LAND = "terrain-";
    constexpr std::string_view LOOKS = "looks-";
    if (page.starts_with(LAND)) {
        return !place.land || std::ranges::any_of(lands, [name = page.substr(LAND.size())](TerrainSkin land) {
            return name == NameOf(land);
        });
    }
    if (page.starts_with(LOOKS)) {
        const std::string_view wearer = page.substr(LOOKS.size());
        return std::ranges::any_of(place.guardians,
                                   [wearer](ObjectType guardian) { return PictureName(guardian) == wearer; });
    }
    if (page == "scenes-road" || page == "treasure") return place.isAtHome;
    if (page == "lands") return place.showsLands;
    // Read when they are shown: guardians as large as the screen, what is seen once, and the land around home. Home
    // itself and the scene of the results stay, since a match can end at any moment.
    return !page.starts_with("close-") && page != LOADING && page != "lessons" && page != "world";
}

}  // namespace zandrel
