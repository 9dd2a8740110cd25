/*
 * Lays out the dialog for choosing a mode: a row of cards, one for each line of a fixed table,
 * with the choice of region beneath. Build hands the table to AddCard, which stacks picture, name,
 * description, pickers and a button per team size in a column and then keeps the card in `cards`.
 * Whether the screen is small decides the sizes; whether there is a `model` decides about map
 * buttons, the height of the picture and the quests button. The stage picker and the list of
 * stages meet in `stagePopup`, which the one toggles and the other fills.
 */
#include <algorithm>
#include <array>
#include <optional>
#include <span>

#include "client/app/GameManager.h"
#include "client/app/LocalizationManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/app/ScreenManager.h"
#include "client/lobby/CreatePrivateGameModel.h"
#include "client/lobby/LobbyModes.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/lobby/MapSelectionController.h"
#include "client/lobby/ModeSelectionController.h"
#include "client/lobby/NetworkRoomConfig.h"
#include "client/lobby/RegionSelectUI.h"
#include "client/quests/QuestsButton.h"
#include "client/ui/BasicButton.h"
#include "client/ui/HideOnOutsideClick.h"
#include "client/ui/ModePictures.h"
#include "client/ui/Poster.h"
#include "engine/figures/FigureImage.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Template.h"
#include "engine/ui/ElementGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

struct ModeSelectionController::CardLook {
    struct Entry {
        int teamSize;
        const char* name;
    };

    // Room mode and game mode are separate enumerations, so a line of the table names both: RVB
    // goes with RED_VS_BLUE_MODE, for instance.
    NetworkRoomMode mode;
    /// Whose maps a private game can choose from.
    NetworkGameMode mapsOf;
    const char* line;  // what it is about
    Color ground;
    const char* left;
    const char* right;
    // A line with fewer entries leaves the rest without a name, and AddCard makes no buttons for
    // those. Fill them from the front: a name in the last place is how AddCard recognises a card
    // with three buttons.
    std::array<Entry, 3> entries;
};

namespace {

constexpr float CARD_PADDING = 8;
constexpr float CARD_GAP = 8;

struct CardSizes {
    Vector2 card;
    float picture;
    std::optional<float> name;  // none: as high as it is
    float button;
};
constexpr CardSizes USUAL_SIZES{{258, 440}, 176, std::nullopt, 48};
/// Three buttons that a thumb hits, below a lower picture and two lines for the name.
constexpr CardSizes SIZES_ON_PHONES{{213, 380}, 86, 46, 62};

const CardSizes& SizesFor(const GameManager& hub) {
    return hub.screenManager->IsScreenSmall() ? SIZES_ON_PHONES : USUAL_SIZES;
}

/// Opens something else to choose from.
Text& AddPicker(SceneObject& column, const char* icon, std::function<void()> opens) {
    BasicButton& button = AddBasicButton(column, "", style::WELL);
    // A free function has no `gameManager` at hand, so the hub is found through the scene.
    button.object.Add<LayoutSize>(std::nullopt, SizesFor(GameManager::Of(column.scene)).button);
    button.SetClickCallback(std::move(opens));
    // Neither picture catches the pointer, so a press on it still reaches the button.
    AddImage(button.object, "Icon", icon, {0, 0.5F}, {26, 2}, {30, 30}).catchesPointer = false;
    AddImage(button.object, "Arrow", "interface/arrow", {1, 0.5F}, {-24, 2}, {34, 34}).catchesPointer = false;
    button.label.display = false;
    button.label.style.size = style::TEXT_SIZE;
    button.label.style.smallestSize = 11;
    // The icon is centred at 26 and 30 wide, so it ends at 41 and the words begin at 42.
    button.label.rect.Stretch(42, 7, 38, 2);
    return button.label;
}

}  // namespace

const Template ModeSelectionController::LOOK{"ModeSelection",
                                             [](SceneObject& content) { content.Add<ModeSelectionController>(); }};

void ModeSelectionController::Build() {
    // The order here is the order of the cards in the row, except that Build moves the default
    // mode to the front.
    static constexpr CardLook LOOKS[] = {
        {NetworkRoomMode::ROYALE_MODE,
         NetworkGameMode::ROYALE_MODE,
         "Lobby/ModeSelection/Royale",
         Color::Hex(0xE8483F),
         "guardians/warrior",
         "guardians/ninja",
         {{{1, "Lobby/ModeSelection/Solo"}, {2, "Lobby/ModeSelection/Duo"}, {3, "Lobby/ModeSelection/Trio"}}}},
        {NetworkRoomMode::HOLD_THE_GOLD,
         NetworkGameMode::HOLD_THE_GOLD,
         "Lobby/ModeSelection/Gold",
         Color::Hex(0xF0A92E),
         "guardians/rogue",
         "guardians/mechanic",
         {{{1, "Lobby/ModeSelection/Solo"}, {2, "Lobby/ModeSelection/Duo"}, {3, "Lobby/ModeSelection/Trio"}}}},
        {NetworkRoomMode::DEFENSE,
         NetworkGameMode::DEFENSE,
         "Lobby/ModeSelection/Defense",
         Color::Hex(0x3F93E0),
         "guardians/archer",
         "guardians/shaman",
         {{{4, "Lobby/ModeSelection/Together"}}}},
        {NetworkRoomMode::RVB,
         NetworkGameMode::RED_VS_BLUE_MODE,
         "Lobby/ModeSelection/RedAndBlue",
         Color::Hex(0x8A5BD6),
         "guardians/falconer",
         "guardians/reaper",
         {{{5, "Lobby/ModeSelection/Camps"}}}},
    };
    object.Add<ColumnLayout>().padding = LayoutGroup::Padding::All(20);
    SceneObject& row = object.Child("Modes");
    row.Add<RowLayout>(style::GAP);
    for (const CardLook& look : LOOKS)
        AddCard(row, look);
    // Only the place in the row changes, while `cards` keeps the order of the table. With DEFENSE
    // as the default its card stands first, yet the first element of `cards` is still Royale. If
    // no card has the default mode, the row stays as it is.
    const NetworkRoomMode first = gameManager.lobby->modes->DefaultRoomMode();
    for (const Card& card : cards) {
        if (card.mode == first) card.object->MakeFirstSibling();
    }
    object.Child("Regions").Add<RegionSelectUI>();
}

// What is added to `content` stands there from top to bottom in the order of the calls, so moving
// a call moves its part of the card.
void ModeSelectionController::AddCard(SceneObject& row, const CardLook& look) {
    SceneObject& object = row.Child("Card");
    object.Add<Image>("interface/panel");
    const CardSizes& sizes = SizesFor(gameManager);
    object.Add<LayoutSize>(sizes.card.x, sizes.card.y);
    SceneObject& content = object.Child("Content");
    content.Rect().Stretch(CARD_PADDING, CARD_PADDING + 6, CARD_PADDING, CARD_PADDING);
    auto& column = content.Add<ColumnLayout>(CARD_GAP);
    column.align = LayoutAlign::FILL;
    Card card{look.mode, look.mapsOf, &object, {}, nullptr, nullptr};

    SceneObject* picture = AddPicture(content, look);
    Text& name = AddLabel(content, "", 21);
    name.style.smallestSize = 14;
    name.object.Add<LayoutSize>(std::nullopt, sizes.name);
    name.object.Add<LumoLocalizedText>(gameManager.localizationManager->MakeModeNameLocId(look.mode, 1));
    Text& line = AddLabel(content, "", style::SMALL_SIZE);
    line.color = style::FAINT_TEXT;
    line.object.Add<LumoLocalizedText>(look.line);
    // True for Royale and Gold with their three team sizes, false for the two modes with a single
    // one.
    const bool isFull = look.entries.back().name != nullptr;
    const bool isSmall = gameManager.screenManager->IsScreenSmall();
    line.object.SetActive(!isFull || !isSmall);
    // On a small screen this can be null: with a `model` AddPicture has only 86 - 62 = 24 left,
    // less than its least height of 60, and makes no picture.
    if (isFull) card.spare = isSmall ? picture : &line.object;
    content.Child("Gap").Add<LayoutSize>(0, 0).heightGrowth = 1;  // buttons stand at the lower end
    // A map is chosen only for a game with a `model`, and only where the mode has maps; otherwise
    // nothing sets the `mapTitle` of the card.
    if (model && !Shared().GetAvailableMapsForMode(look.mapsOf).empty()) AddMapButton(content, card);
    if (look.mode == NetworkRoomMode::DEFENSE && !StageSequence().empty()) AddStageButton(content);
    for (const CardLook::Entry& entry : look.entries) {
        if (!entry.name) continue;
        card.entries.push_back(&AddNetworkRoomConfig(content, look.mode, entry.teamSize, entry.name));
        auto& size = card.entries.back()->object.Get<LayoutSize>();
        // Replaces the height that AddNetworkRoomConfig has given the button. On phones that makes
        // 62, and the button may shrink to 49.6 when the column is short of room.
        size.preferredHeight = sizes.button;
        size.leastHeight = sizes.button * 0.8F;
        // The pointer is copied into the callback, because `card` is a local that is moved into
        // `cards` below.
        card.entries.back()->button.SetClickCallback([this, chosen = card.entries.back()] { OnModeClicked(*chosen); });
    }
    // Hangs on the card itself and not on its column, so the column neither moves nor sizes it.
    if (look.mode == NetworkRoomMode::DEFENSE) AddStagePopup(object);
    cards.push_back(std::move(card));
}

/// None where there is no room for one.
SceneObject* ModeSelectionController::AddPicture(SceneObject& column, const CardLook& look) const {
    // Less of it where a map is chosen, too, and on phones none: thumbs need the room.
    const CardSizes& sizes = SizesFor(gameManager);
    // The map button gets its height from the picture, which on usual screens leaves 176 - 48 =
    // 128.
    const float height = model ? sizes.picture - sizes.button : sizes.picture;
    constexpr float LOWEST = 60;
    if (height < LOWEST) return nullptr;
    SceneObject& picture = AddPoster(column, look.ground, height);
    // On usual screens 140.8 is cut to 140, or 102.4 to 96 with a `model`; on phones 68.8 stays as
    // it is.
    const float size = std::min(height * 0.8F, model ? 96.0F : 140.0F);
    AddToPoster(picture, look.right, size * 0.4F, size * 0.9F, true);
    AddToPoster(picture, look.left, size * -0.35F, size, false);
    AddImage(picture, "Sign", GetIconForRoomMode(look.mode), {0, 1}, {26, -26}, {46, 46});
    // A quest is for matches with everybody.
    if (!model) AddQuestsButton(picture, {-30, -28}).SetGameMode(Shared().DesiredGameModeForRoomMode(look.mode));
    return &picture;
}

void ModeSelectionController::AddMapButton(SceneObject& column, Card& card) {
    // The mode is copied, since `card` is a local of AddCard and gone by the time of a click.
    card.mapTitle = &AddPicker(column, "icons/map", [this, mode = card.mapsOf] {
        const auto chosen = [this] { RefreshMapButtons(); };
        gameManager.lobby->modes->ShowMapSelectionDialog(mode, model, WhileOpen(chosen));
    });
}

void ModeSelectionController::AddStageButton(SceneObject& column) {
    // `stagePopup` is read at the click and not here, which is why AddCard may create the popup
    // after this button.
    currentStageTitle = &AddPicker(column, "icons/flag", [this] { stagePopup->SetActive(!stagePopup->IsActive()); });
}

/// Over the whole card.
void ModeSelectionController::AddStagePopup(SceneObject& card) {
    const float height = SizesFor(gameManager).button;
    stagePopup = &card.Child("Stages");
    // The lower inset keeps room for two buttons: 14 of padding, 2 * 48 and a gap of 8 make 118 on
    // usual screens.
    stagePopup->Rect().Stretch(CARD_PADDING, CARD_PADDING + 6 + 2 * height + CARD_GAP, CARD_PADDING, CARD_PADDING);
    stagePopup->Add<Image>("interface/panel");
    stagePopup->Add<HideOnOutsideClick>(std::vector<SceneObject*>{&card});
    ScrollView& list = AddList(*stagePopup);
    for (const std::string& id : StageSequence()) {
        BasicButton& button = AddBasicButton(*list.content, StageName(id));
        button.object.Add<LayoutSize>(std::nullopt, height);
        button.label.style.size = 20;
        // Captures a copy of the id, so the callback does not depend on the sequence it came from.
        button.SetClickCallback([this, id] { OnStageSelected(id); });
        AddImage(button.object, "Lock", "icons/lock", {1, 0.5F}, {-26, 2}, {32, 32}).catchesPointer = false;
        stages.push_back({id, &button});
    }
    stagePopup->SetActive(false);
}

}  // namespace zandrel
