/*
 * Fills the help page: a grid of illustrated lessons, a row of buttons that lead elsewhere, and
 * the version of the game. BuildHelpPage finds out whether the player uses touch and how wide the
 * screen is, then lays out one card for each entry of a fixed table. Players with a keyboard see
 * the keys that are bound when the page is built, while players with a touch screen see a
 * sentence. The buttons depend on the state of the game at that same moment.
 */
#include <algorithm>
#include <string>
#include <vector>

#include "accounts/ABConfigManager.h"
#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/controls/InputManager.h"
#include "client/controls/KeyBindings.h"
#include "client/objects/PictureName.h"
#include "client/people/People.h"
#include "client/people/TeamStart.h"
#include "client/settings/Credits.h"
#include "client/settings/SettingsPages.h"
#include "client/tutorial/TutorialManager.h"
#include "client/ui/BasicButton.h"
#include "client/ui/DialogManager.h"
#include "client/ui/KeyCaps.h"
#include "client/ui/UIManager.h"
#include "client/ui/UIState.h"
#include "engine/animation/Animator.h"
#include "engine/figures/FigureImage.h"
#include "engine/figures/FigureMoves.h"
#include "engine/platform/Device.h"
#include "engine/scene/Scene.h"
#include "engine/ui/ElementMask.h"
#include "engine/ui/GridLayout.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

// Width and height of a card with keys. Below the picture the height is shared out by the insets
// in AddLesson, so a change here must be checked against those.
constexpr Vector2 CARD{248, 172};
constexpr float PICTURE_HEIGHT = 92;
// Added to the height of the card and to the lower inset of the name alike, so the name keeps its
// place when the card grows.
constexpr float SECOND_LINE = 20;  // of how a finger does it
constexpr Color GRASS = Color::Hex(0x7DB04E);
constexpr Color SAND = Color::Hex(0xD9B77C);

using enum PlayerPrefKey;

// The table below fills this by position, so a new field belongs at the end or every entry has to
// change.
struct Lesson {
    // Added to "Settings/Help/" to make the id of the translated text, so it is not shown itself;
    // touch is used in the same way.
    const char* name;
    ObjectType guardian;
    Fighting fighting;
    const char* move;
    const char* icon;
    std::vector<PlayerPrefKey> keys;
    const char* touch;  // the id of how a finger does it
    bool hasMouse = false;
};
// Six lessons fill two rows of three or three rows of two without a gap. A seventh would leave the
// last row short.
const Lesson LESSONS[] = {
    {"Move",
     ObjectType::WARRIOR,
     Fighting::SLASH,
     "Walk",
     "icons/keys",
     {INPUT_UP, INPUT_LEFT, INPUT_DOWN, INPUT_RIGHT},
     "LeftThumb"},
    {"Attack",
     ObjectType::ROGUE,
     Fighting::SLASH,
     "Attack",
     "interface/icon-sword",
     {INPUT_ATTACK},
     "RightThumb",
     true},
    {"Dash", ObjectType::NINJA, Fighting::SLASH, "Walk", "icons/abilities/dash", {INPUT_DASH}, "Button"},
    {"Wall", ObjectType::MECHANIC, Fighting::SLASH, "Build", "icons/abilities/wall", {INPUT_WALL}, "Button"},
    {"Abilities",
     ObjectType::WIZARD,
     Fighting::CAST,
     "Attack",
     "icons/abilities",
     {INPUT_ABILITY_1, INPUT_ABILITY_2, INPUT_ABILITY_3},
     "Draw"},
    {"Map", ObjectType::ARCHER, Fighting::SHOOT, "Idle", "icons/map", {INPUT_MAP_TOGGLE}, "TapMap"},
};

void AddPicture(SceneObject& card, const Lesson& lesson) {
    SceneObject& picture = AddAt(card, "Picture", {0.5F, 1}, {0, -4}, {CARD.x - 8, PICTURE_HEIGHT});
    picture.Add<Image>("interface/tab").color = GRASS;
    // Cuts off what reaches beyond the picture. The ground is 1.4 times 248, about 347 wide, while
    // the picture is 240, so its edges disappear and it looks like a wide hill.
    picture.Add<ElementMask>();
    SceneObject& ground = AddRectangle(picture, "Ground", {CARD.x * 1.4F, 60});
    ground.Rect().SetAnchors({0.5F, 0});
    ground.Add<Image>("interface/disc").color = SAND;
    SceneObject& figure = AddRectangle(picture, "Guardian", {88, 88});
    // The figure stands left of the middle at 0.36, which leaves the right side free for the icon
    // at 0.8.
    figure.Rect().SetAnchors({0.36F, 0});
    figure.Rect().SetPivot({0.5F, 0});
    figure.Rect().SetAnchoredPosition({0, 4});
    figure.Add<FigureImage>(GuardianPicture(lesson.guardian));
    figure.Add<Animator>(FigureMoves(lesson.fighting)).Play(lesson.move);
    SceneObject& icon = AddRectangle(picture, "Icon", {48, 48});
    icon.Rect().SetAnchors({0.8F, 0.55F});
    icon.Add<Image>(lesson.icon).keepsAspect = true;
}

void AddLesson(SceneObject& grid, const Lesson& lesson, bool touches) {
    SceneObject& card = grid.Child("Lesson");
    card.Add<Image>("interface/field");
    AddPicture(card, lesson);
    const std::string id = "Settings/Help/";
    Text& name = AddLabel(card, Translate(card, id + lesson.name), style::TEXT_SIZE);
    name.style.align = TextAlign::START;
    // The insets above and below leave 172 - 46 - 100 = 26 for the name. With touch the card is
    // 192 high and the lower inset 66, which again leaves 26.
    name.rect.Stretch(16, touches ? 46 + SECOND_LINE : 46, 10, PICTURE_HEIGHT + 8);
    if (touches) {
        Text& how = AddLabel(card, Translate(card, id + lesson.touch), style::SMALL_SIZE);
        how.style.align = TextAlign::START;
        // Lets the sentence shrink when a translation is long, since the room below the name is
        // fixed.
        how.style.smallestSize = 10;
        how.color = style::FAINT_TEXT;
        how.rect.Stretch(16, 8, 10, CARD.y - 46);
        return;
    }
    SceneObject& row = card.Child("Keys");
    // Starts 126 below the top of the card, just where the name ends (100 + 26), and leaves 172 -
    // 126 - 8 = 38 for the keys.
    row.Rect().Stretch(14, 8, 8, CARD.y - 46);
    row.Add<RowLayout>(6);
    if (lesson.hasMouse) AddMouse(row, 36);
    // Takes the player's own bindings and not the defaults, so the card agrees with what the
    // controls page was set to.
    AddKeyCaps(row, GameManager::Of(grid.scene).inputManager->Bindings(), lesson.keys);
}

BasicButton& AddWay(SceneObject& row, const char* textId, const Color& color = style::BUTTON) {
    BasicButton& way = AddBasicButton(row, Translate(row, textId), color);
    FitWidthToLabel(way.object, way.label);
    return way;
}

/// Out of a match, to other players, or to who made all this.
void AddWaysOn(SceneObject& column) {
    GameManager& hub = GameManager::Of(column.scene);
    SceneObject& row = column.Child("Ways");
    row.Add<RowLayout>(style::GAP);
    if (IsMatch(hub.gameState)) {
        AddWay(row, "Settings/Help/Leave", style::DANGER).SetClickCallback([&hub] {
            // The dialog is closed first, so that it does not lie over whatever comes after
            // leaving; the tutorial button below does the same.
            hub.dialogManager->OnScrimClicked();
            hub.LeaveGame();
        });
    }
    // A player who has reported ready may be drawn into a match, so the tutorial is offered only
    // in the lobby and before that.
    const bool isFree = hub.gameState == GameState::LOBBY &&
                        hub.people->teamStart->GetPlayReadyButtonState() != PlayReadyButtonState::READY;
    if (isFree) {
        AddWay(row, "Tutorial/Replay").SetClickCallback([&hub] {
            hub.dialogManager->OnScrimClicked();
            hub.tutorialManager->PlayTutorial(hub.tutorialManager->GetFirstTutorialID());
        });
    }
    // Without an address in the configuration there is no button. The callback copies the address,
    // because this variable is gone by the time of the click.
    if (const std::string page = hub.abConfigManager->GetString("community_page", ""); !page.empty()) {
        AddWay(row, "Settings/Help/Community").SetClickCallback([&hub, page] {
            hub.services.device.OpenWebAddress(page);
        });
    }
    AddWay(row, "Generic/Credits").SetClickCallback([&hub] { ShowCredits(hub); });
}

/// Whoever helps a player asks for it.
void AddVersion(SceneObject& column) {
    Text& version = AddLabel(column, DescribeVersion(GameManager::Of(column.scene)), style::SMALL_SIZE);
    version.color = style::FAINT_TEXT;
    version.style.align = TextAlign::START;
}

}  // namespace

void BuildHelpPage(SceneObject& page) {
    GameManager& hub = GameManager::Of(page.scene);
    const bool touches = PlaysByTouch(hub);
    SceneObject& column = AddPageList(page);
    AddPageHeading(column, "Settings/Help/Title");
    SceneObject& grid = column.Child("Lessons");
    constexpr float ROOM_FOR_THREE = 1090;
    // Measures the layer of the dialogs, not the page itself. At exactly 1090 there are still two
    // columns.
    const bool isWide = hub.uiManager->Layer(ScreenLayer::DIALOGS).Rect().Width() > ROOM_FOR_THREE;
    // Must use the same flag as AddLesson, which places its texts for a height of 192 with touch
    // and 172 without.
    const Vector2 card = touches ? CARD + Vector2{0, SECOND_LINE} : CARD;
    grid.Add<GridLayout>(card, Vector2{style::GAP, style::GAP}).columns = isWide ? 3 : 2;
    for (const Lesson& lesson : LESSONS)
        AddLesson(grid, lesson, touches);
    AddWaysOn(column);
    AddVersion(column);
}

}  // namespace zandrel
