/*
 * Builds the panel of one camp for the end of the match as a column: the score card, the best
 * player, and the list of players, which takes the height that is left. The constructor calls
 * this, so the leaderboard manager must already be reachable through gameManager by then.
 * AddScores later fills the best player and the list, while the card is filled from outside
 * through teamScoreUI.
 */
#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/hud/ClientTeamLeaderboardManager.h"
#include "client/hud/InGameUIControllerNEW.h"
#include "client/hud/ScoreList.h"
#include "client/hud/TeamScoreUI.h"
#include "client/hud/TeamScoresPanel.h"
#include "client/ui/UIManager.h"
#include "engine/figures/FigureImage.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"

namespace zandrel {

void TeamScoresPanel::Build() {
    // 255 / 240 = 1.0625. The card keeps its own 240 by 68, for which its parts are laid out, and
    // is scaled as a whole; its holder reserves the scaled 255 by 72.25 in the column.
    constexpr float SCALE = WIDTH / TeamScoreUI::SIZE.x;
    const auto& camps = *gameManager.uiManager->inGameUIController->clientTeamLeaderboardManager;
    auto& column = object.Add<ColumnLayout>(10);
    column.align = LayoutAlign::FILL;

    SceneObject& head = object.Child("Camp");
    head.Add<LayoutSize>(WIDTH, TeamScoreUI::SIZE.y * SCALE);
    SceneObject& camp = AddRectangle(head, "Score", TeamScoreUI::SIZE);
    camp.transform.SetLocalScale(SCALE);
    // The own camp gets the left form of the card and with it the colours of the player's team,
    // whichever team that is.
    teamScoreUI = &TeamScoreUI::Add(camp, camps.Towers(), !isOwnCamp);

    mvpParent = &object.Child("Best");
    mvpParent->Add<Image>("interface/field");
    mvpParent->Add<LayoutSize>(WIDTH, 62);
    mvpParent->Add<RowLayout>(10).padding = {10, 4, 10, 4};
    mvpImage = &AddRectangle(*mvpParent, "Face", {52, 52}).Add<FigureImage>("", FigureImage::Part::HEAD);
    SceneObject& words = mvpParent->Child("Words");
    words.Add<ColumnLayout>().align = LayoutAlign::FILL;
    // Asks for no width of its own but grows into what the face leaves free.
    words.Add<LayoutSize>(0, std::nullopt).widthGrowth = 1;
    Text& caption = AddLabel(words, "");
    caption.color = style::FAINT_TEXT;
    caption.style.align = TextAlign::START;
    caption.object.Add<LumoLocalizedText>("RoundEnd/BestPlayer");
    mvpPlayerName = &AddLabel(words, "", 20);
    mvpPlayerName->style.align = TextAlign::START;
    mvpPlayerName->style.wraps = false;
    mvpPlayerName->style.shortens = true;

    SceneObject& window = object.Child("Players");
    window.Add<LayoutSize>(WIDTH, 0).heightGrowth = 1;
    list = &AddList(window);
    list->object.FindRect()->Stretch();
    list->content->Get<ColumnLayout>().spacing = 2;
    scores = &list->content->Add<ScoreList>(ScoreUINEW::SMALL);
}

}  // namespace zandrel
