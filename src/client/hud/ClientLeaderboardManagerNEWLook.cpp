/*
 * Creates the contents of the leaderboard panel and stores them in the fields that the manager's
 * other methods fill. A row of counts for survivors and spectators stands above a scrolling list
 * of scores, and the whole panel is a button that unfolds the list.
 */
#include "client/hud/ClientLeaderboardManagerNEW.h"
#include "client/hud/ScoreList.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

void AddIcon(SceneObject& row, const char* picture) {
    AddRectangle(row, "Icon", {24, 24}).Add<Image>(picture);
}

}  // namespace

void ClientLeaderboardManagerNEW::Build() {
    object.Add<Image>("interface/tab").color = style::GLASS;
    auto& column = object.Add<ColumnLayout>();
    column.padding = LayoutGroup::Padding::All(4);
    column.align = LayoutAlign::START;
    object.Add<Button>().reaction = Control::Reaction::NONE;
    // UpdateLeaderboard looks this button up on the same object and disables it while survivors
    // are counted, so it has to sit on the panel itself.
    object.Get<Button>().Clicked.Add([this] { ToggleExpanded(); });

    SceneObject& counts = object.Child("Counts");
    auto& row = counts.Add<RowLayout>(6);
    row.padding = {8, 2, 8, 2};
    aliveGroup = &counts.Child("Alive");
    aliveGroup->Add<RowLayout>(6);
    AddIcon(*aliveGroup, "icons/players");
    aliveCaption = &AddLabel(*aliveGroup, "");
    aliveCaption->color = style::FAINT_TEXT;
    aliveNumber = &AddLabel(*aliveGroup, "");
    spectatorGroup = &counts.Child("Spectators");
    spectatorGroup->Add<RowLayout>(6);
    AddIcon(*spectatorGroup, "icons/eye");
    spectatorNumber = &AddLabel(*spectatorGroup, "");

    SceneObject& window = object.Child("Scores");
    // Starts without a size; ShowScores sets width and height from the lines, and the list inside
    // stretches to fill them.
    listSize = &window.Add<LayoutSize>(0, 0);
    ScrollView& list = AddList(window);
    list.object.FindRect()->Stretch();
    list.content->Get<ColumnLayout>().spacing = 0;
    scores = &list.content->Add<ScoreList>(ScoreUINEW::SMALL);
}

}  // namespace zandrel
