/*
 * Builds the panel: the quests of the day in a sheet of fixed width on the left, and those of the
 * season on a scrolling road in the space that remains. Build runs in the controller's constructor
 * and sets every pointer to a part of the panel that the controller later uses without testing, so
 * none of them may be left out. The lists themselves stay empty here and are filled when the
 * controller updates its quests.
 */
#include <utility>

#include "client/app/LumoLocalizedBehaviour.h"
#include "client/quests/QuestsController.h"
#include "client/seasons/BattlePassKeySlider.h"
#include "client/ui/BasicButton.h"
#include "client/ui/ChoiceButtons.h"
#include "client/ui/Countdown.h"
#include "client/ui/PageArrows.h"
#include "client/ui/PanelPage.h"
#include "engine/scene/Template.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"

namespace zandrel {

const Template QuestsController::LOOK{"Quests", [](SceneObject& panel) { panel.Add<QuestsController>(); }};

namespace {

constexpr float MARGIN = 16;
constexpr float DAILY_WIDTH = 400;
constexpr float HEADER = 56;
// For the signs on their corners.
constexpr float ABOVE_CARDS = 12;
constexpr float BESIDE_CARDS = 8;

// Anchored to the whole upper edge; the negative size makes it 32 narrower than its panel, 16 on
// each side.
SceneObject& AddHeader(SceneObject& panel) {
    SceneObject& header = panel.Child("Header");
    header.Rect().SetAnchors({0, 1}, {1, 1});
    header.Rect().SetPivot({0.5F, 1});
    header.Rect().SetSizeDelta({-2 * MARGIN, HEADER});
    header.Add<RowLayout>(style::GAP);
    return header;
}

Countdown& AddTime(SceneObject& header) {
    SceneObject& icon = AddRectangle(header, "Clock", {30, 30});
    // The least width keeps the clock from being squeezed when the row gets tight.
    icon.Add<LayoutSize>(30, 30).leastWidth = 30;
    icon.Add<Image>("icons/timer");
    Text& time = AddLabel(header, "", 17);
    time.color = style::FAINT_TEXT;
    return time.object.Add<Countdown>();
}

}  // namespace

void QuestsController::Build() {
    const PanelPage page = AddPanelPage(object, "Quests/Title");
    SceneObject& slider = AddRectangle(page.corner, "Keys", {280, 56});
    AddWayToSettings(page);
    slider.Add<LayoutSize>(280, 56);
    keySlider = &slider.Add<BattlePassKeySlider>(Vector2{280, 56});

    SceneObject& daily = page.room.Child("Daily");
    daily.Rect().SetAnchors({0, 0}, {0, 1});
    daily.Rect().SetPivot({0, 0.5F});
    daily.Rect().SetOffsetMin({MARGIN, MARGIN});
    // The sheet ends at 16 + 400 = 416, and the season's begins at 2 * 16 + 400 = 432, which
    // leaves one margin between them.
    daily.Rect().SetOffsetMax({MARGIN + DAILY_WIDTH, -MARGIN});
    daily.Add<Image>("interface/sheet");
    SceneObject& header = AddHeader(daily);
    Text& today = AddTitle(header, "", 26);
    today.object.Add<LumoLocalizedText>("Quests/Today");
    // Asks for no width of its own but takes all that is left over, which pushes the clock and the
    // time to the far end.
    today.object.Add<LayoutSize>(0, std::nullopt).widthGrowth = 1;
    today.style.align = TextAlign::START;
    dailyTime = &AddTime(header);
    dailyColumn = &daily.Child("Quests");
    dailyColumn->Rect().Stretch(MARGIN, MARGIN, MARGIN, HEADER);
    dailyColumn->Add<ColumnLayout>(style::GAP).align = LayoutAlign::FILL;

    SceneObject& season = page.room.Child("Season");
    season.Rect().Stretch(2 * MARGIN + DAILY_WIDTH, MARGIN, MARGIN, MARGIN);
    season.Add<Image>("interface/sheet");
    BuildSeasonHeader(season);
    SceneObject& place = season.Child("Quests");
    // The road starts 12 higher than the daily column, at 44 instead of 56, and its padding gives
    // the 12 back. The cards of both sheets so begin at the same height, while signs on their
    // corners have room within the scrolled area. The 8 at the sides work the same way.
    place.Rect().Stretch(MARGIN, MARGIN, MARGIN, HEADER - ABOVE_CARDS);
    seasonRoad = &AddRoad(place);
    seasonRoad->object.Rect().Stretch(style::GAP - BESIDE_CARDS, style::GAP, style::GAP - BESIDE_CARDS, style::GAP);
    seasonRoad->content->Get<RowLayout>().padding = {BESIDE_CARDS, 0, BESIDE_CARDS, ABOVE_CARDS};
    SceneObject& ends = place.Child("Ends");
    ends.Rect().Stretch(-2 * MARGIN, 0, -2 * MARGIN, 0);  // beside the cards
    // AnimateProgress waits for SECONDS_TO_QUEST after each scroll, so both have to use the same
    // constant.
    arrows = &ends.Add<PageArrows>(*seasonRoad, Vector2{54, 78}, SECONDS_TO_QUEST, Ease::OUT_EXPO);
    Text& empty = AddLabel(place, "", 20);
    empty.rect.Stretch(40, 40, 40, 40);
    // ShowSeasonQuests sets the text, which depends on why the list is empty.
    empty.object.Add<LumoLocalizedText>("");
    emptyMessage = &empty.object;
}

void QuestsController::BuildSeasonHeader(SceneObject& panel) {
    SceneObject& header = AddHeader(panel);
    tracks = &header.Add<ChoiceButtons>();
    // The order matters: ShowSeasonQuests and the handler below take index 0 for the season and 1
    // for the paid track.
    for (const auto& [text, leastWidth] : {std::pair{"Quests/Season", 116.0F}, {"BattlePass/PaidTrack", 184.0F}}) {
        BasicButton& tab = tracks->AddChoice(header, "");
        auto& size = tab.object.Get<LayoutSize>();
        size.leastWidth = leastWidth;  // for the words of any language
        size.preferredWidth = 200;
        size.preferredHeight = 46;
        // Without growth the tabs keep to their preferred width instead of spreading over the row.
        size.widthGrowth.reset();
        tab.label.object.Add<LumoLocalizedText>(text);
    }
    tracks->Changed.Add([this](std::size_t track) { ShowSeasonQuests(track == 1); });
    seasonTime = &AddTime(header);
}

}  // namespace zandrel
