/*
 * Builds the widgets of the screen at the end of a round and leaves them mostly without text or
 * figures. `Build` runs the other builders in a fixed order, and they keep pointers to the parts
 * in the manager's fields, through which its other methods reach them. The picture with the player
 * and teammates goes to the backdrop layer; the heading, the pages and the button row hang from
 * the manager's own object. Results, rewards and the waiting note share the one area called pages.
 * Button clicks and two signals of the rewards panel lead back into the manager.
 */
#include <array>

#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/app/ScreenManager.h"
#include "client/hud/ScoreList.h"
#include "client/hud/TeamScoresPanel.h"
#include "client/lobby/RoundEndManager_NEW.h"
#include "client/ui/BasicButton.h"
#include "client/ui/ScreenLooks.h"
#include "client/ui/UIManager.h"
#include "engine/animation/Animator.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/figures/FigureImage.h"
#include "engine/figures/FigureMoves.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Scene.h"
#include "engine/ui/ElementGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

// Shared by the pages, the waiting panel and the button row, so that their edges line up on the
// right of the screen.
constexpr float TABLE_WIDTH = 562;
constexpr float CARD_MARGIN = 34;

/// Within the picture of the scenery.
void Place(SceneObject& thing, Vector2 fromUpperLeft) {
    // The anchor is the upper left corner and y grows upwards, so a distance down is negated:
    // {360, 506} becomes an offset of (360, -506).
    thing.Rect().SetPlace({0, 1}, {fromUpperLeft.x, -fromUpperLeft.y});
}

// Keeps a name on one line: the letters shrink from 24 to 13 at the least, and what still does not
// fit is shortened. Returns the text and not the plate; `PlaceTeammates` reaches the plate as the
// parent of the text.
Text& AddNamePlate(SceneObject& parent, Vector2 fromUpperLeft, float width) {
    SceneObject& plate = AddRectangle(parent, "Name", {width, 38});
    Place(plate, fromUpperLeft);
    plate.Add<Image>("interface/tab").color = style::GLASS;
    Text& name = AddLabel(plate, "", 24);
    name.style.wraps = false;
    name.style.shortens = true;
    name.style.smallestSize = 13;
    name.rect.Stretch(12, 2, 12, 2);
    return name;
}

/// A picture, what it stands for, and a number.
Text& AddRow(SceneObject& parent, const char* picture, const char* caption) {
    // The label begins 70 from the left to clear the icon, which ends at 56. Label and number
    // boxes may overlap in the middle, as their words start from opposite ends.
    SceneObject& well = parent.Child("Row");
    well.Add<Image>("interface/field");
    well.Add<LayoutSize>(std::nullopt, 58);
    AddImage(well, "Icon", picture, {0, 0.5F}, {36, 0}, {40, 40});
    Text& label = AddLabel(well, "");
    label.style.align = TextAlign::START;
    label.rect.Stretch(70, 0, 130, 0);
    label.object.Add<LumoLocalizedText>(caption);
    Text& number = AddTitle(well, "", 26);
    number.style.align = TextAlign::RIGHT;
    number.rect.Stretch(300, 0, 22, 0);
    return number;
}

/// Above a number of each line, counted from the right.
Image& AddColumnIcon(SceneObject& panel, int column) {
    // The step comes from the sizes of the score lines, so the icons follow if those change.
    // Column 0 is centred half a step from the right edge, column 1 one and a half steps.
    constexpr float STEP = ScoreUINEW::NUMBER_WIDTH + ScoreUINEW::NUMBER_GAP;
    return AddImage(panel, "Column", "", {1, 1}, {-STEP / 2 - static_cast<float>(column) * STEP, 20}, {36, 36});
}

}  // namespace

// The order matters: the table and the waiting panel are added to `pages`, and `BuildButtons`
// subscribes to signals of `rewardsPanel`, so both pointers must be set before.
void RoundEndManager_NEW::Build() {
    object.Rect().Stretch();
    BuildScenery();
    BuildHeading();

    pages = &object.Child("Pages");
    pages->Rect().SetAnchors({1, 0}, {1, 1});
    pages->Rect().SetPivot({1, 0.5F});
    // Both anchors lie on the right edge, so the offsets give the width: from -596 to -34 is 562.
    // The 128 at the bottom leaves room for the button row.
    pages->Rect().SetOffsetMin({-TABLE_WIDTH - CARD_MARGIN, 128});
    pages->Rect().SetOffsetMax({-CARD_MARGIN, -CARD_MARGIN});
    BuildTable();
    SceneObject& rewards = pages->Child("Rewards");
    rewards.Rect().Stretch();
    rewardsPanel = &rewards.Add<MatchRewardsPanel>();
    BuildWaitingPanel();
    BuildButtons();
}

/// The stage of the picture, and who stands on it.
void RoundEndManager_NEW::BuildScenery() {
    // Hangs from the backdrop layer and not from this object, so it has to be shown and hidden on
    // its own.
    scenery = &AddBackdrop(gameManager.uiManager->Layer(ScreenLayer::BACKDROP), "scenes/victory");
    // The order is that of the places in `PlaceTeammates`: the two of 150 stand beside the player,
    // the one of 130 takes the third place.
    teammates = {AddTeammate(150), AddTeammate(150), AddTeammate(130)};
    SceneObject& figure = AddRectangle(*scenery, "Guardian", {260, 260});
    // With the pivot at the bottom centre, the place given is where the feet stand.
    figure.Rect().SetPivot({0.5F, 0});
    Place(figure, {360, 506});
    guardian = &figure.Add<FigureImage>();
    guardianMoves = &figure.Add<Animator>(FigureMoves(Fighting::SLASH));
    playerName = &AddNamePlate(*scenery, {360, 590}, 250);
    playerName->color = style::MARK;
}

// Figure and name plate share one stretched parent, so a teammate can be switched on or off as a
// whole. Neither has its final place yet; `PlaceTeammates` sets it.
RoundEndManager_NEW::Teammate RoundEndManager_NEW::AddTeammate(float height) {
    SceneObject& place = scenery->Child("Teammate");
    place.Rect().Stretch();
    SceneObject& figure = AddRectangle(place, "Guardian", {height, height});
    figure.Rect().SetPivot({0.5F, 0});
    return {&place, &figure.Add<FigureImage>(), &AddNamePlate(place, {0, 0}, 156)};
}

/// Two beside the player, so that nobody hides the name on the stage, and one next to it. Beside the table of a phone
/// there is less room, and none for their names.
void RoundEndManager_NEW::PlaceTeammates() {
    constexpr std::array<Vector2, 3> FEET{{{238, 505}, {482, 505}, {600, 575}}};
    constexpr std::array<Vector2, 3> FEET_ON_PHONES{{{250, 505}, {436, 505}, {110, 590}}};
    // On a small screen the smallest size equals the 24 that `AddNamePlate` starts with, so a long
    // name is shortened at once instead of shrinking. Every value here is set for both kinds of
    // screen, so the method can run again after a change.
    const bool isSmall = gameManager.screenManager->IsScreenSmall();
    // Letters of a long name become smaller, but there one could not read them.
    playerName->style.smallestSize = isSmall ? 24 : 13;
    for (std::size_t index = 0; index < teammates.size(); ++index) {
        const Vector2 feet = (isSmall ? FEET_ON_PHONES : FEET).at(index);
        SceneObject& plate = *teammates[index].name->object.Parent();
        Place(teammates[index].image->object, feet);
        Place(plate, feet + Vector2{0, 24});
        // Switches the plate and not the whole teammate, so the figure stays when the name goes.
        plate.SetActive(!isSmall);
    }
}

// Centred on x = 360, the same as the player's figure: 524 wide, it reaches from 98 to 622.
void RoundEndManager_NEW::BuildHeading() {
    heading = &AddRectangle(object, "Heading", {HEADING_WIDTH, 154});
    heading->Rect().SetAnchors({0, 1});
    heading->Rect().SetPivot({0.5F, 1});
    heading->Rect().SetAnchoredPosition({360, -24});
    SceneObject& title = AddRibbon(*heading, "Generic/Victory", HEADING_WIDTH);
    // Anchored to both sides, the ribbon follows the width of the heading. Its height is kept,
    // since the anchors meet in the vertical.
    title.Rect().SetAnchors({0, 0.5F}, {1, 0.5F});
    title.Rect().SetSizeDelta({0, title.Rect().Height()});
    title.Rect().SetAnchoredPosition({0, 23});
    title.FindBelow<Text>(SceneObject::Finding::ALL)->style.wraps = true;
    ribbon = title.Find<Image>();
    titleText = title.FindBelow<LumoLocalizedText>(SceneObject::Finding::ALL);

    // Centred 54 below the middle and 40 high, it ends at 74, just inside the heading's half
    // height of 77.
    Image& mode = AddImage(*heading, "Mode", "interface/tab", {0.5F, 0.5F}, {0, -54}, {340, 40});
    mode.color = style::GLASS;
    modeIcon = &AddImage(mode.object, "Icon", "", {0, 0.5F}, {26, 0}, {34, 34});
    modeText = &AddLabel(mode.object, "");
    modeText->style.wraps = false;
    modeText->style.smallestSize = style::TEXT_SIZE;
    modeText->rect.Stretch(48, 2, 14, 2);
}

void RoundEndManager_NEW::BuildTable() {
    resultsPanel = &pages->Child("Results");
    resultsPanel->Rect().Stretch();
    auto& page = resultsPanel->Add<ColumnLayout>();
    page.align = LayoutAlign::FILL;
    // A sheet lower than the page sits in its middle, while `FILL` gives it the full width.
    page.spread = LayoutAlign::MIDDLE;
    SceneObject& sheet = resultsPanel->Child("Sheet");
    sheet.Add<Image>("interface/sheet");
    sheetSize = &sheet.Add<LayoutSize>();
    auto& column = sheet.Add<ColumnLayout>(style::GAP);
    column.padding = {20, 20, 20, 20};
    column.align = LayoutAlign::FILL;

    SceneObject& header = sheet.Child("Header");
    header.Add<RowLayout>(18);
    AddRectangle(header, "Cup", {76, 76}).Add<Image>("icons/rankings");
    SceneObject& words = header.Child("Words");
    words.Add<ColumnLayout>().align = LayoutAlign::START;
    playerRankTitle = &AddLabel(words, "");
    playerRankTitle->color = style::FAINT_TEXT;
    playerRankText = &AddTitle(words, "", 34);
    resultsMessage = &AddLabel(words, "", 20);
    nextStage = &AddLabel(words, "");
    nextStage->color = style::MARK;

    timeAlive = &header.Child("TimeAlive");
    timeAlive->Add<RowLayout>();
    timeAliveBesideRank = &AddFigure(*timeAlive, "icons/timer", {128, 46});

    statistics = &sheet.Child("Statistics");
    statistics->Add<ColumnLayout>(style::GAP).align = LayoutAlign::FILL;
    scoreText = &AddRow(*statistics, "icons/rankings", "Generic/Score");
    eliminationsText = &AddRow(*statistics, "icons/skull", "Generic/Eliminations");
    itemsBuiltText = &AddRow(*statistics, "icons/abilities/wall", "RoundEnd/ItemsBuilt");
    timeAliveText = &AddRow(*statistics, "icons/timer", "RoundEnd/TimeAlive");

    camps = &sheet.Child("Camps");
    // Asks for no height of its own and grows into what the header leaves; the leaderboard does
    // the same.
    camps->Add<LayoutSize>(std::nullopt, 0).heightGrowth = 1;
    auto& sides = camps->Add<RowLayout>();
    sides.align = LayoutAlign::FILL;
    sides.spread = LayoutAlign::FILL;
    blueTeamScoresPanel = &camps->Child("OwnCamp").Add<TeamScoresPanel>(true);
    redTeamScoresPanel = &camps->Child("OtherCamp").Add<TeamScoresPanel>(false);

    leaderboardPanel = &sheet.Child("Leaderboard");
    leaderboardPanel->Add<LayoutSize>(std::nullopt, 0).heightGrowth = 1;
    // The picture stays empty here and the icon is kept in a field, unlike that of column 0, which
    // is fixed.
    scoreIcon = &AddColumnIcon(*leaderboardPanel, 1);
    AddColumnIcon(*leaderboardPanel, 0).sprite = scene.sprites.Find("icons/abilities/wall");
    ScrollView& list = AddList(*leaderboardPanel);
    list.object.FindRect()->Stretch(0, 0, 0, 4);
    list.content->Get<ColumnLayout>().spacing = 8;
    // One line and the gap below it, so a step moves the list by exactly one line. The 8 must
    // match the spacing set above.
    list.step = ScoreUINEW::LARGE_HEIGHT + 8;
    leaderboardView = &list;
    leaderboard = &list.content->Add<ScoreList>(ScoreUINEW::LARGE);
}

void RoundEndManager_NEW::BuildWaitingPanel() {
    // Has a fixed size instead of filling the page as results and rewards do.
    errorWaitingPanel = &AddRectangle(*pages, "Waiting", {TABLE_WIDTH, 170});
    errorWaitingPanel->Add<Image>("interface/sheet");
    waitingText = &AddLabel(*errorWaitingPanel, "", 22);
    waitingText->rect.Stretch(24, 16, 24, 16);
}

void RoundEndManager_NEW::BuildButtons() {
    SceneObject& row = AddAt(object, "Buttons", {1, 0}, {-CARD_MARGIN, 30}, {TABLE_WIDTH, 78});
    row.Add<RowLayout>(24).align = LayoutAlign::FILL;
    buttons = &row.Add<ElementGroup>();
    lobbyButton = &AddWideButton(row, "Generic/Lobby", 1);
    lobbyButton->SetSound(SoundType::UI_HOME_BUTTON);
    lobbyButton->SetClickCallback([this] { OnLobbyButtonHit(); });
    continueButton = &AddWideButton(row, "RoundEnd/Continue", 1.3F, style::MAIN_BUTTON);
    continueButton->SetClickCallback([this] { OnContinueButtonHit(); });
    playAgainButton = &AddWideButton(row, "RoundEnd/PlayAgain", 1.3F, style::MAIN_BUTTON);
    playAgainButton->SetClickCallback([this] { OnPlayAgainButtonHit(); });
    // A group of its own besides that of the row, so this button can be changed without touching
    // the other two.
    playAgain = &playAgainButton->object.Add<ElementGroup>();
    // Another match is offered once the rewards panel reports that it has been shown, not when the
    // button is built.
    rewardsPanel->Shown.Add([this] { OfferAnotherMatch(); });
    rewardsPanel->SignedIn.Add([this] { Refresh(); });
}

}  // namespace zandrel
