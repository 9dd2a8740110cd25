/*
 * Builds the spawn selection screen, arranges it for the size of the screen and fills in what
 * depends on the match. The helpers place words and icons from the panel's lower edge, so these
 * keep their heights while the picture of the land above takes up the rest. `Build` has to run
 * first, as it sets the pointers that `Arrange` and `Open` use. `Arrange` changes only sizes and
 * places, `Open` only contents and the scale of the map.
 */
#include <algorithm>

#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/arena/TileMapManager.h"
#include "client/map/ArenaPicture.h"
#include "client/map/MapView.h"
#include "client/map/MinimapManager.h"
#include "client/map/SpawnSelection.h"
#include "client/player/PlayerHandler.h"
#include "client/ui/ItemPictures.h"
#include "client/ui/ModePictures.h"
#include "client/ui/Side.h"
#include "client/ui/UIManager.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/figures/FigureImage.h"
#include "engine/scene/Scene.h"
#include "engine/ui/ElementMask.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/Style.h"
#include "engine/ui/Text.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

constexpr float EDGE = 26;  // around the panel and the map
constexpr float MAP_FRAME = 7;
/// Below the picture of the land.
constexpr float HEIGHT_OF_WORDS = 410;
constexpr Vector2 LAND_SIZE{512, 230};

/// From the lower left corner of the panel.
void Place(SceneObject& object, Vector2 place, Vector2 size) {
    // The pivot is the middle of the left side, so an icon of 62 at height 356 reaches from 325 to
    // 387.
    object.Rect().SetAnchors({0, 0});
    object.Rect().SetPivot({0, 0.5F});
    object.Rect().SetSize(size);
    object.Rect().SetAnchoredPosition(place);
}

/// Up to the right edge of the panel, which is as wide as the map leaves room.
void Span(SceneObject& object, Vector2 place, float height) {
    constexpr float RIGHT = 16;
    // Anchored to both sides, the offsets act as margins and the width follows the panel. The
    // height is centred on `place.y`: 104 around 132 reaches from 80 to 184.
    object.Rect().SetAnchors({0, 0}, {1, 0});
    object.Rect().SetOffsetMin({place.x, place.y - height / 2});
    object.Rect().SetOffsetMax({-RIGHT, place.y + height / 2});
}

Text& AddWords(SceneObject& panel, Vector2 place, const char* id, const Color& color = style::TEXT) {
    Text& words = AddLabel(panel, "", style::TEXT_SIZE);
    Span(words.object, place, 104);
    words.style.align = TextAlign::START;
    // Equal to the normal size, which leaves no room for shrinking.
    words.style.smallestSize = style::TEXT_SIZE;
    words.color = color;
    // Without an id no localization is attached, and the caller sets the text.
    if (*id) words.object.Add<LumoLocalizedText>(id);
    return words;
}

Image& AddIcon(SceneObject& panel, const char* picture, Vector2 place, float size) {
    SceneObject& made = panel.Child("Icon");
    Place(made, place, {size, size});
    auto& icon = made.Add<Image>(picture);
    icon.keepsAspect = true;
    return icon;
}

/// The colour of one of three sides, next to each other.
void AddSide(SceneObject& panel, int number, const char* id, const Color& color) {
    constexpr float Y = 42;
    constexpr float LEFT = 22;
    SceneObject& part = panel.Child("Side");
    // Number 1 reaches from one third to two thirds of the width, so the three parts narrow along
    // with the panel.
    part.Rect().SetAnchors({static_cast<float>(number) / 3, 0}, {static_cast<float>(number + 1) / 3, 0});
    part.Rect().SetOffsetMin({LEFT, 0});
    // The same shift as on the left, so the part is moved by 22 but keeps the width of a full
    // third.
    part.Rect().SetOffsetMax({LEFT, 2 * Y});
    AddIcon(part, "map/dot", {0, Y}, 26).color = color;
    AddWords(part, {32, Y}, id).style.wraps = false;
}

const char* PictureOfLand(TerrainSkin skin) {
    switch (skin) {
        case TerrainSkin::DESERT:
            return "lands/desert";
        case TerrainSkin::SNOW:
            return "lands/snow";
        case TerrainSkin::LAVA:
            return "lands/lava";
        // A skin without a case of its own gets the forest.
        default:
            return "lands/forest";
    }
}

}  // namespace

void SpawnSelection::Build() {
    constexpr float BEYOND_SAFE_AREA = 200;
    constexpr Vector2 TILES{13, 9};
    MinimapManager& map = *gameManager.minimapManager;
    object.Rect().Stretch();
    SceneObject& backdrop = object.Child("Backdrop");
    // Negative margins enlarge the backdrop by 200 on each side, so that it also covers what lies
    // beyond the safe area.
    backdrop.Rect().Stretch(-BEYOND_SAFE_AREA, -BEYOND_SAFE_AREA, -BEYOND_SAFE_AREA, -BEYOND_SAFE_AREA);
    backdrop.Add<RawImage>(scene.sprites.Find("patterns/backdrop")->texture).part = {0, 0, TILES.x, TILES.y};
    BuildPanel();

    mapFrame = &object.Child("Map");
    SceneObject& inside = mapFrame->Child("View");
    inside.Rect().Stretch(9, 9, 9, 9);
    view = &inside.Add<MapView>();
    // The layers belong to the map manager. That is how a tap that `Choose` hands to `spawnPins`
    // shows up in this view.
    view->layers = {&map.arenaPicture, &map.spawnPins};
    SceneObject& edge = mapFrame->Child("Edge");
    edge.Rect().Stretch();
    // It lies over the whole map and would otherwise catch the taps meant for it.
    edge.Add<Image>("map/chart").catchesPointer = false;
}

void SpawnSelection::BuildPanel() {
    // Only a first size; `Arrange` sets the real one.
    panel = &AddPanel(object, {520, 644}).object;
    SceneObject& picture = panel->Child("Land");
    picture.Rect().Stretch(MAP_FRAME, HEIGHT_OF_WORDS, MAP_FRAME, MAP_FRAME);
    // `Arrange` may scale the land beyond this opening, and the mask cuts off the rest.
    picture.Add<ElementMask>();
    SceneObject& wholePicture = AddRectangle(picture, "Picture", LAND_SIZE);
    land = &wholePicture.Add<Image>();
    // Has no size until `Arrange` gives it one.
    SceneObject& hero = AddAt(picture, "Guardian", {0.5F, 0}, {0, 4}, {});
    guardian = &hero.Add<FigureImage>();

    modeIcon = &AddIcon(*panel, "icons/battle-royale", {26, 356}, 62);
    Text& title = AddTitle(*panel, "", 30);
    Span(title.object, {96, 374}, 48);  // two lines of the longest name
    title.style.align = TextAlign::START;
    title.style.smallestSize = style::TEXT_SIZE;
    modeName = &title;
    AddIcon(*panel, "icons/map", {98, 336}, 26);
    mapName = &AddWords(*panel, {132, 336}, "", style::FAINT_TEXT);

    SceneObject& time = panel->Child("Time");
    time.Rect().SetAnchors({0, 0}, {1, 0});
    time.Rect().SetOffsetMin({20, 188});
    time.Rect().SetOffsetMax({-20, 296});
    time.Add<Image>("interface/field");
    Text& caption = AddLabel(time, "", style::TEXT_SIZE);
    caption.color = style::FAINT_TEXT;
    caption.rect.Stretch(8, 0, 8, 0);
    // Caption and number share one field: the one is raised by 32, the other lowered by 16.
    caption.rect.SetAnchoredPosition({0, 32});
    caption.object.Add<LumoLocalizedText>("SpawnSelection/MatchBeginsIn");
    timeLeft = &AddTitle(time, "", 54);
    timeLeft->color = Color::Hex(0xFFE27A);
    timeLeft->rect.SetSize({200, 60});
    timeLeft->rect.SetAnchoredPosition({0, -16});

    // A part of its own, so that `OnFrame` can hide icon and words together from spectators.
    prompt = &panel->Child("Prompt");
    prompt->Rect().Stretch();
    AddIcon(*prompt, "map/viewer", {20, 132}, 44).color = style::MARK;
    AddWords(*prompt, {70, 132}, "SpawnSelection/TapToMove");
    // These must stay the colours that `SpawnPins::ColorOf` gives the pins, or the legend would be
    // wrong.
    AddSide(*panel, 0, "SpawnSelection/You", style::MARK);
    AddSide(*panel, 1, "SpawnSelection/Team", SideColors::Of(Side::TEAM).bar);
    AddSide(*panel, 2, "SpawnSelection/Others", SideColors::Of(Side::OTHER).bar);
}

void SpawnSelection::Arrange() {
    constexpr float WIDEST_PANEL = 520;
    constexpr float NARROWEST_PANEL = 400;
    constexpr float TALLEST = 190;  // guardian
    // Three gaps across, left, between and right, and two down.
    const Vector2 room = arrangedFor - Vector2{3 * EDGE, 2 * EDGE};
    // The map is a square as high as the room, unless that leaves the panel less than 400. A
    // screen of 1920 by 1080 gives a side of 1028, a panel of 520 and 173 to the left of it. At
    // 1400 by 1000 the side shrinks to 922 and the panel gets its 400.
    const float side = std::min(room.y, room.x - NARROWEST_PANEL);
    const float panelWidth = std::min(WIDEST_PANEL, room.x - side);
    const float left = (arrangedFor.x - panelWidth - side - EDGE) / 2;
    const auto put = [](SceneObject& part, float x, Vector2 size) {
        part.Rect().SetAnchors({0, 0.5F});
        part.Rect().SetPivot({0, 0.5F});
        part.Rect().SetSize(size);
        part.Rect().SetAnchoredPosition({x, 0});
    };
    put(*panel, left, {panelWidth, side});
    put(*mapFrame, left + panelWidth + EDGE, {side, side});
    const float sky = side - HEIGHT_OF_WORDS - MAP_FRAME;
    // Scaled evenly and never below its own size: a side of 1028 leaves 611 of sky, a factor of
    // about 2.66, while 640 leaves 223 and the factor stays 1.
    land->rect.SetSize(LAND_SIZE * std::max(1.0F, sky / LAND_SIZE.y));
    // At a side of 431 or less nothing is left, and the guardian shrinks to 0 instead of a
    // negative size.
    const float headroom = std::clamp(side - HEIGHT_OF_WORDS - 3 * MAP_FRAME, 0.0F, TALLEST);
    guardian->object.Rect().SetSize({headroom, headroom});
}

void SpawnSelection::Open() {
    const SharedGameManager& shared = Shared();
    land->sprite = scene.sprites.Find(PictureOfLand(gameManager.tileMapManager->SkinOfMap()));
    const PlayerHandler* player = gameManager.localPlayer;
    // Without a player in the match yet, the own guardian is shown.
    guardian->SetDrawing(player ? DrawingOfPlayer(gameManager, player->ServerObjectID())
                                : DrawingOfOwnGuardian(gameManager));
    modeIcon->sprite = scene.sprites.Find(GetIconForRoomMode(gameManager.desiredRoomMode));
    modeName->SetText(gameManager.CurrentModeTitle());
    mapName->SetText(gameManager.minimapManager->GetLocalizedMapName(shared.loadedTemplateFileName));
    // The full height of the arena, set here rather than in `Build` because it depends on the map.
    view->cellsHigh = gameManager.minimapManager->arenaPicture.Area().height;
}

}  // namespace zandrel
