/*
 * Lays out a grid of tiles, each of which opens one panel through the lobby's UI manager. The
 * constructor makes all tiles once, and Refresh later changes only the shape of the grid, whether
 * a tile can be seen and used, and its badge. It runs at the start, on news for home and when the
 * size of the screen changes.
 */
#include "client/lobby/HomeMenu.h"

#include "client/app/ButtonSound.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/app/ScreenManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/ui/CountBadge.h"
#include "engine/ui/Button.h"
#include "engine/ui/ElementGroup.h"
#include "engine/ui/GridLayout.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

constexpr Vector2 MENU_TILE{100, 94};
// Wider and lower than the usual tile, for the two rows that Refresh allows on a small screen.
constexpr Vector2 TILE_ON_PHONES{116, 84};

}  // namespace

HomeMenu::HomeMenu(const std::vector<Entry>& entries) {
    grid = &object.Add<GridLayout>(MENU_TILE, Vector2{8, 8});
    grid->fitsWidth = grid->fitsHeight = true;
    for (const Entry& entry : entries)
        tiles.push_back(AddTile(entry));
}

HomeMenu::Tile HomeMenu::AddTile(const Entry& entry) {
    constexpr float ICON = 52;
    SceneObject& tile = AddRectangle(object, entry.text, MENU_TILE);
    tile.Add<Image>("interface/panel");
    // The icon lets the pointer through, so that a click on it reaches the button of the tile.
    AddImage(tile, "Icon", entry.icon, {0.5F, 1}, {0, -32}, {ICON, ICON}).catchesPointer = false;
    Text& name = AddLabel(tile, "", style::SMALL_SIZE);
    name.style.smallestSize = 10;
    name.rect.SetAnchors({0, 0}, {1, 0});
    name.rect.SetPivot({0.5F, 0});
    name.rect.SetSizeDelta({-4, 28});
    name.rect.SetAnchoredPosition({0, 6});
    name.object.Add<LumoLocalizedText>(entry.text);
    // The panel is copied, because `entry` is a reference that need not outlive the constructor.
    tile.Add<Button>().Clicked.Add([this, panel = entry.panel] { gameManager.lobbyUIManager->Open(panel); });
    const bool isNews = entry.panel == OverlayState::NEWS;
    tile.Add<ButtonSound>(*gameManager.audioManager, isNews ? SoundType::UI_NEWS_BUTTON : SoundType::CLICK);
    // Refresh fades and locks the whole tile through this group.
    tile.Add<ElementGroup>();
    Text* badge = nullptr;
    // Sets `badge` to the text in the mark, so it has to come before the return.
    AddCountBadge(tile, badge);
    return {entry.panel, &tile, badge};
}

void HomeMenu::OnCreated() {
    news = gameManager.lobbyUIManager->HomeNews.Subscribe([this] { Refresh(); });
    sizes = gameManager.screenManager->ScreenResolutionChangedEvent.Subscribe([this](auto...) { Refresh(); });
    // The subscriptions tell only of later changes; this takes the state as it is now.
    Refresh();
}

void HomeMenu::Refresh() {
    // Below lies what the player plays with.
    const bool isSmall = gameManager.screenManager->IsScreenSmall();
    const int mostRows = isSmall ? 2 : 4;
    grid->cell = isSmall ? TILE_ON_PHONES : MENU_TILE;
    // Rounds up, so that no tile is left without a column: 7 tiles need (7 + 1) / 2 = 4 columns in
    // two rows, and (7 + 3) / 4 = 2 in four.
    grid->columns = (static_cast<int>(tiles.size()) + mostRows - 1) / mostRows;
    for (const Tile& tile : tiles) {
        auto& group = tile.object->Get<ElementGroup>();
        const bool leadsSomewhere = gameManager.lobbyUIManager->CanOpen(tile.panel);
        group.alpha = leadsSomewhere ? 1 : 0;
        // A tile with an alpha of 0 is still there, so it must also stop taking clicks.
        group.interactable = group.catchesPointer = leadsSomewhere;
        const std::string text = gameManager.lobbyUIManager->GetBadge(tile.panel);
        tile.badge->SetText(text);
        tile.badge->object.Parent()->SetActive(!text.empty());
    }
}

}  // namespace zandrel
