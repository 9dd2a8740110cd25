/*
 * Lays out the home screen and fits it to the window. `Build`, called from `OnCreated`, creates
 * the groups one by one and leaves pointers to those that are switched, resized or filled later;
 * the ones that belong to a season stay null without it. Each group is anchored to a corner or an
 * edge and placed relative to it, so it keeps its place there when the window changes. After that
 * `OnLateFrame` watches the width and the covered lower edge, and touches the layout only when one
 * of them has changed.
 */
#include <algorithm>
#include <utility>

#include "client/adverts/AdvertDialogs.h"
#include "client/app/ButtonSound.h"
#include "client/app/GameManager.h"
#include "client/app/ScreenManager.h"
#include "client/lobby/ChestButtonUI_NEW.h"
#include "client/lobby/FeaturedContentPanel.h"
#include "client/lobby/HomeMenu.h"
#include "client/lobby/LobbyUIController_NEW.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/lobby/ModeSelectionButtonUI_NEW.h"
#include "client/lobby/PlayerCard.h"
#include "client/lobby/PreviousChests.h"
#include "client/lobby/SelectedLoadoutUI_NEW.h"
#include "client/lobby/UnearnedKeysPanel.h"
#include "client/metagame/MetagameManager.h"
#include "client/people/CodePanel.h"
#include "client/people/PlayReadyButton.h"
#include "client/people/TeammateSlots.h"
#include "client/seasons/BattlePassKeySlider.h"
#include "client/seasons/SeasonCorner.h"
#include "client/shop/LevelBundles.h"
#include "client/ui/AddressableCharacterAnimation.h"
#include "client/ui/BasicButton.h"
#include "client/ui/CurrencyChip.h"
#include "client/ui/OptionsTray.h"
#include "client/ui/ScreenLooks.h"
#include "client/ui/Tip.h"
#include "client/ui/UIManager.h"
#include "engine/scene/RectTransform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

constexpr float MARGIN = 24;
constexpr float PLAY_HEIGHT = 104;
constexpr float ROOM = 64;  // of the button for private games

}  // namespace

void LobbyUIController_NEW::Build() {
    object.Rect().Stretch();
    BuildScenery();
    BuildMenus();
    BuildOwned();
    BuildKeys();
    BuildPlay();
    AddAt(object, "Player", {0, 1}, {MARGIN, -18}, {268, 64}).Add<PlayerCard>();
    // Kept, like `codes`, because `FitWidth` adjusts both when the width crosses its limit.
    loadout = &AddAt(object, "Loadout", {0.5F, 0}, {0, MARGIN}, {});
    loadout->Add<SelectedLoadoutUI_NEW>();
    codes = &AddAt(object, "Codes", {0.5F, 1}, {}, {196, 90});
    codes->Add<ColumnLayout>();
    codes->Child("Team").Add<CodePanel>(CodePanel::Place::TEAM);
    codes->Child("PrivateRoom").Add<CodePanel>(CodePanel::Place::PRIVATE_ROOM);
}

void LobbyUIController_NEW::OnLateFrame() {
    constexpr float ROOM_FOR_ALL = 1168;
    // The limit itself counts as wide: 1167 is narrow, 1168 is not.
    const bool isNarrow = object.Rect().Size().x < ROOM_FOR_ALL;
    // `wasNarrow` is empty at first and an empty optional differs from both values, so the first
    // frame always fits the layout once.
    if (std::exchange(wasNarrow, isNarrow) != isNarrow) FitWidth(isNarrow);
    // It is as good as the margin that everything keeps there.
    const float bar = object.Parent()->Rect().AnchorMin().y * gameManager.uiManager->object.Rect().Height();
    if (std::exchange(lastBar, bar) != bar) object.Rect().SetOffsetMin({0, -std::min(bar, MARGIN)});
}

/// What another tile leads to as well gives way, and then the card in the middle.
void LobbyUIController_NEW::FitWidth(bool isNarrow) {
    // The wide value equals `WIDTH` in `BuildPlay`, so a wide window keeps the sizes given there.
    // Change them together.
    const float width = isNarrow ? 280.0F : 314.0F;
    playButton->object.Rect().SetSize({width, PLAY_HEIGHT});
    for (SceneObject* above : {modeButton, &bonusKeysButton->object})
        above->Rect().SetSize({width - ROOM - 8, ROOM});
    loadout->Get<SelectedLoadoutUI_NEW>().SetNarrow(isNarrow);
    codes->Rect().SetAnchoredPosition({isNarrow ? -80.0F : -50.0F, -7});
    // Null without a season, when `BuildKeys` returns before creating it.
    if (earlierChests) earlierChests->SetActive(!isNarrow);
}

void LobbyUIController_NEW::BuildScenery() {
    constexpr Vector2 STAGE{640, 524};
    scenery = &AddBackdrop(gameManager.uiManager->Layer(ScreenLayer::BACKDROP), "scenes/court");
    SceneObject& figure = AddAt(*scenery, "Guardian", {0, 1}, {STAGE.x, -STAGE.y}, {290, 290});
    // With the pivot in the middle of the lower edge, `STAGE` is the point on which the figure
    // stands, whatever its size.
    figure.Rect().SetPivot({0.5F, 0});
    guardian = &figure.Add<AddressableCharacterAnimation>();
    // Being a child of the scenery, the team disappears with it, even if `ShowChoice` has set it
    // active.
    team = &scenery->Child("Team");
    team->Rect().Stretch();
    team->Add<TeammateSlots>();
}

/// Where the other screens of the lobby are found.
void LobbyUIController_NEW::BuildMenus() {
    constexpr float TOP = 94;
    AddAt(object, "LeftMenu", {0, 1}, {MARGIN, -TOP}, {})
        .Add<HomeMenu>(std::vector<HomeMenu::Entry>{
            {OverlayState::SHOP, "icons/shop", "Lobby/Menu/Shop"},
            {OverlayState::CHARACTERS, "icons/guardians", "Lobby/Menu/Guardians"},
            {OverlayState::ABILITIES, "icons/abilities", "Lobby/Menu/Abilities"},
            {OverlayState::QUESTS, "icons/quests", "Lobby/Menu/Quests"},
        });
    SceneObject& right = AddAt(object, "Right", {1, 1}, {-MARGIN, -TOP}, {});
    auto& row = right.Add<RowLayout>(8);
    row.align = LayoutAlign::START;
    // The row is created without a size and takes that of its two children, the featured content
    // and the menu.
    row.fitsWidth = row.fitsHeight = true;
    right.Child("Featured").Add<FeaturedContentPanel>();
    right.Child("RightMenu")
        .Add<HomeMenu>(std::vector<HomeMenu::Entry>{
            {OverlayState::TEAM, "icons/friends", "Lobby/Menu/Friends"},
            {OverlayState::RANKINGS, "icons/rankings", "Lobby/Menu/Rankings"},
            {OverlayState::NEWS, "icons/news", "Lobby/Menu/News"},
            {OverlayState::CHAT, "icons/chat", "Lobby/Menu/Chat"},
        });
}

void LobbyUIController_NEW::BuildOwned() {
    SceneObject& row = AddAt(object, "Owned", {1, 1}, {-MARGIN, -20}, {560, 48});
    // Gathers the chips and the options at the right end of the row, and any width left over stays
    // on the left.
    row.Add<RowLayout>(style::GAP).spread = LayoutAlign::END;
    AddCurrencyChip(row, MetaID::COINS, 132);
    AddCurrencyChip(row, MetaID::GEMS, 112);
    SceneObject& options = row.Child("Options");
    options.Add<OptionsTray>();
}

/// What matches have brought, and above it what they still hold.
void LobbyUIController_NEW::BuildKeys() {
    // 24 + 144 = 168. The chests reach from 24 up to 154 and the season corner up to 148, so what
    // is placed here clears both.
    constexpr float ABOVE = MARGIN + 144;
    SceneObject& row = AddAt(object, "Keys", {0, 0}, {MARGIN, MARGIN}, {248, 130});
    row.Add<RowLayout>(8);
    // Only this chest is remembered, because claimed bonus keys are sent to it.
    regularChestUI = &AddRectangle(row, "Chest", {120, 130}).Add<ChestButtonUI_NEW>(KeyType::REGULAR);
    AddRectangle(row, "Chest", {120, 130}).Add<ChestButtonUI_NEW>(KeyType::VICTORY);
    const bool isSeason = gameManager.metagameManager->IsBattlePassEnabled();
    const std::vector held{KeyType::REGULAR, KeyType::VICTORY};
    AddAt(object, "Pool", {0, 0}, {MARGIN, ABOVE}, {})
        .Add<UnearnedKeysPanel>(isSeason ? std::vector{KeyType::REGULAR} : held);
    if (!isSeason) return;
    // Hidden but still created: `OnBonusKeysButtonClicked` uses `regularChestUI` without a check,
    // with or without a season.
    row.SetActive(false);  // a season takes the place of the chests
    SceneObject& seasons = AddAt(object, "Seasons", {0, 0}, {MARGIN, MARGIN}, {256, 124});
    seasons.Add<SeasonCorner>();
    // The slider sits somewhere below the season corner, so it can be looked for only after that
    // has been added.
    battlePassKeySlider = seasons.FindBelow<BattlePassKeySlider>(SceneObject::Finding::ALL);
    earlierChests = &AddAt(object, "Chests", {0, 0}, {MARGIN + 256 + style::GAP, MARGIN}, {64, 72});
    earlierChests->Add<PreviousChestsButton>();
    AddAt(object, "AdRoad", {0, 0}, {MARGIN + 104, ABOVE + 52}, {52, 52}).Add<AdRoadLobbyButton>();
    AddAt(object, "Bundle", {0, 0}, {MARGIN + 160, ABOVE + 52}, {60, 60}).Add<BundleLobbyButton>();
}

void LobbyUIController_NEW::BuildPlay() {
    constexpr float WIDTH = 314;
    // From the right: 28 to the edge, 64 for the private game button and a gap of 8 make -100.
    // From below: 24 + 104 for the play button and again 8 make 136.
    constexpr Vector2 MODE_PLACE{-28 - ROOM - 8, 136};
    constexpr Vector2 MODE_SIZE{WIDTH - ROOM - 8, ROOM};
    modeButton = &AddAt(object, "Mode", {1, 0}, MODE_PLACE, MODE_SIZE);
    modeButton->Add<ModeSelectionButtonUI_NEW>([this] { OnModeSectionButtonClicked(); });
    // Gets the same anchors, pivot, size and place as the mode button, so that either can stand in
    // for the other. Its text follows in `ShowBonusKeys`.
    bonusKeysButton = &AddBasicButton(object, "", Hsv(style::GREEN, 0.8, 0.75));
    bonusKeysButton->object.Rect().SetAnchors({1, 0});
    bonusKeysButton->object.Rect().SetPivot({1, 0});
    bonusKeysButton->object.Rect().SetSize(MODE_SIZE);
    bonusKeysButton->object.Rect().SetAnchoredPosition(MODE_PLACE);
    bonusKeysButton->label.style.size = 22;
    bonusKeysButton->label.style.smallestSize = 11;
    bonusKeysButton->SetClickCallback([this] { OnBonusKeysButtonClicked(); });

    privateGameButton = &AddAt(object, "PrivateRoom", {1, 0}, {-28, 136}, {ROOM, ROOM});
    privateGameButton->Add<Image>("interface/panel");
    // The icon lies over the button and must let the pointer through, or clicks on it would not
    // reach the button. The same goes for the doubler icon below.
    AddRectangle(*privateGameButton, "Icon", {40, 40}).Add<Image>("icons/lock").catchesPointer = false;
    privateGameButton->Add<Button>().Clicked.Add([this] { OnPrivateGameButtonClicked(); });
    privateGameButton->Add<ButtonSound>(*gameManager.audioManager);

    playButton = &AddBasicButton(object, "", style::MAIN_BUTTON);
    BasicButton& play = *playButton;
    play.object.Rect().SetAnchors({1, 0});
    play.object.Rect().SetPivot({1, 0});
    // The width is only a start, as `FitWidth` sets it again on the first late frame.
    play.object.Rect().SetSize({WIDTH, PLAY_HEIGHT});
    play.object.Rect().SetAnchoredPosition({-28, MARGIN});
    play.label.style.size = 54;
    play.label.style.smallestSize = 24;
    play.object.Add<PlayReadyButton>();

    // Overlaps the upper edge of the play button: it reaches from 108 to 136, while the play
    // button ends at 128 and the mode row begins at 136.
    keyDoublerButton = &AddAt(object, "KeyDoubler", {1, 0}, {-36, MARGIN + 84}, {68, 28});
    keyDoublerButton->Add<Image>("interface/pill").color = Hsv(style::VIOLET, 0.8, 0.8);
    AddRectangle(*keyDoublerButton, "Icon", {30, 30}).Add<Image>("icons/doubler").catchesPointer = false;
    keyDoublerButton->Add<Button>().Clicked.Add([this] { OnKeyDoublerButtonClicked(); });
    keyDoublerButton->Add<ButtonSound>(*gameManager.audioManager);
    // Begins at 200, where the mode row ends, so a tip appears above the buttons it explains and
    // covers none of them.
    tipText = &AddTip(AddAt(object, "Tips", {1, 0}, {-28, 136 + ROOM}, {WIDTH, 0}), {WIDTH, 58});
}

}  // namespace zandrel
