#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/hud/ScoreList.h"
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
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

constexpr float TABLE_WIDTH = 562;

/// A picture, what it stands for, and a number.
Text& AddRow(SceneObject& parent, const char* picture, const char* caption) {
    SceneObject& well = parent.Child("Row");
    well.Add<Image>("interface/field");
    well.Add<LayoutSize>(std::nullopt, 58);
    SceneObject& icon = AddRectangle(well, "Icon", {40, 40});
    icon.Rect().SetAnchors({0, 0.5F});
    icon.Rect().SetAnchoredPosition({36, 0});
    icon.Add<Image>(picture);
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
    constexpr float STEP = ScoreUINEW::NUMBER_WIDTH + ScoreUINEW::NUMBER_GAP;
    SceneObject& icon = AddRectangle(panel, "Column", {36, 36});
    icon.Rect().SetAnchors({1, 1});
    icon.Rect().SetAnchoredPosition({-STEP / 2 - static_cast<float>(column) * STEP, 20});
    return icon.Add<Image>();
}

}  // namespace

void RoundEndManager_NEW::Build() {
    object.Rect().Stretch();
    BuildScenery();
    BuildTable();

    SceneObject& buttons = AddRectangle(object, "Buttons", {TABLE_WIDTH, 78});
    buttons.Rect().SetAnchors({1, 0});
    buttons.Rect().SetPivot({1, 0});
    buttons.Rect().SetAnchoredPosition({-34, 30});
    buttons.Add<RowLayout>(24).align = LayoutAlign::FILL;
    AddWideButton(buttons, "Generic/Lobby", 1).SetClickCallback([this] { OnLobbyButtonHit(); });
    AddWideButton(buttons, "RoundEnd/PlayAgain", 1.3F, style::MAIN_BUTTON).SetClickCallback([this] {
        OnPlayAgainButtonHit();
    });
}

/// The stage of the picture, and what stands on it.
void RoundEndManager_NEW::BuildScenery() {
    scenery = &AddBackdrop(gameManager.uiManager->Layer(ScreenLayer::BACKDROP), "scenes/victory");
    const auto place = [](SceneObject& thing, Vector2 fromUpperLeft) {
        thing.Rect().SetAnchors({0, 1});
        thing.Rect().SetAnchoredPosition({fromUpperLeft.x, -fromUpperLeft.y});
    };
    SceneObject& figure = AddRectangle(*scenery, "Guardian", {260, 260});
    figure.Rect().SetPivot({0.5F, 0});
    place(figure, {360, 506});
    guardian = &figure.Add<FigureImage>();
    guardianMoves = &figure.Add<Animator>(FigureMoves(Fighting::SLASH));

    SceneObject& title = AddRibbon(*scenery, "Generic/Victory", 440);
    place(title, {360, 92});
    ribbon = title.Find<Image>();
    titleText = title.FindBelow<LumoLocalizedText>(SceneObject::Finding::ALL);

    SceneObject& mode = AddRectangle(*scenery, "Mode", {280, 40});
    place(mode, {360, 166});
    mode.Add<Image>("interface/tab").color = style::GLASS;
    SceneObject& icon = AddRectangle(mode, "Icon", {34, 34});
    icon.Rect().SetAnchors({0, 0.5F});
    icon.Rect().SetAnchoredPosition({26, 0});
    modeIcon = &icon.Add<Image>();
    modeText = &AddLabel(mode, "");
    modeText->style.smallestSize = 13;
    modeText->rect.Stretch(48, 2, 14, 2);

    SceneObject& name = AddRectangle(*scenery, "Name", {240, 38});
    place(name, {360, 594});
    name.Add<Image>("interface/tab").color = style::GLASS;
    playerName = &AddLabel(name, "", 21);
    playerName->color = style::MARK;
    playerName->style.smallestSize = 13;
    playerName->rect.Stretch(12, 2, 12, 2);
}

void RoundEndManager_NEW::BuildTable() {
    table = &object.Child("Table");
    table->Rect().SetAnchors({1, 0}, {1, 1});
    table->Rect().SetPivot({1, 0.5F});
    table->Rect().SetOffsetMin({-TABLE_WIDTH - 34, 128});
    table->Rect().SetOffsetMax({-34, -34});
    table->Add<Image>("interface/sheet");
    auto& column = table->Add<ColumnLayout>(style::GAP);
    column.padding = {20, 24, 20, 20};
    column.align = LayoutAlign::FILL;
    column.spread = LayoutAlign::MIDDLE;

    SceneObject& header = table->Child("Header");
    header.Add<RowLayout>(18);
    AddRectangle(header, "Cup", {76, 76}).Add<Image>("icons/rankings");
    SceneObject& rank = header.Child("Rank");
    rank.Add<ColumnLayout>().align = LayoutAlign::START;
    playerRankTitle = &AddLabel(rank, "", 17);
    playerRankTitle->color = style::FAINT_TEXT;
    playerRankText = &AddTitle(rank, "", 34);

    statistics = &table->Child("Statistics");
    statistics->Add<ColumnLayout>(style::GAP).align = LayoutAlign::FILL;
    eliminationsText = &AddRow(*statistics, "icons/skull", "Generic/Eliminations");
    itemsBuiltText = &AddRow(*statistics, "icons/abilities/wall", "RoundEnd/ItemsBuilt");
    timeAliveText = &AddRow(*statistics, "icons/timer", "RoundEnd/TimeAlive");

    leaderboardPanel = &table->Child("Leaderboard");
    leaderboardPanel->Add<LayoutSize>(std::nullopt, 0).heightGrowth = 1;
    scoreIcon = &AddColumnIcon(*leaderboardPanel, 1);
    AddColumnIcon(*leaderboardPanel, 0).sprite = scene.sprites.Find("icons/abilities/wall");
    ScrollView& list = AddList(*leaderboardPanel);
    list.object.FindRect()->Stretch(0, 0, 0, 4);
    list.content->Get<ColumnLayout>().spacing = 8;
    leaderboard = &list.content->Add<ScoreList>(ScoreUINEW::LARGE);
}

}  // namespace zandrel
