/*
 * Builds the two kinds of leaderboard line as templates, a small one with everything in one row
 * and a large one with faces and names stacked in a column. Both begin with AddLine, which makes
 * the component, the ground and the place, and then append their cells from left to right, so the
 * order of the calls is the order on the screen. Each leaves its pointers in the component, which
 * SetValues fills later.
 */
#include "client/hud/ScoreUINEW.h"
#include "engine/figures/FigureImage.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Template.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

struct ScoreMeasures {
    float height;
    float textSize;
    float gap;
};

/// As wide as its words, or of its share of the line.
Text& AddCell(SceneObject& line, const ScoreMeasures& measures, TextAlign align, std::optional<float> width,
              float growth = 0) {
    Text& text = AddLabel(line, "", measures.textSize);
    text.style.align = align;
    text.style.wraps = false;
    text.style.shortens = true;
    text.style.smallestSize = style::TEXT_SIZE;  // cut rather than too small to be read on a phone
    auto& size = text.object.Add<LayoutSize>(width, measures.height);
    // A given width is also the least, so a number cell does not shrink when names are long.
    // Without one the text decides, and SetValues sets the least width later.
    size.leastWidth = width;
    size.widthGrowth = growth;
    return text;
}

/// Begins with the place or, for the first, a crown.
ScoreUINEW& AddLine(SceneObject& object, const char* ground, const ScoreMeasures& measures) {
    auto& line = object.Add<ScoreUINEW>();
    line.ground = &object.Add<Image>(ground);
    object.Add<LayoutSize>().leastHeight = measures.height;
    auto& row = object.Add<RowLayout>(measures.gap);
    row.padding = {measures.gap, 0, measures.gap, 0};

    // A square a little lower than the line: 26 * 0.85 = 22.1 for the small one and 47.6 for the
    // large. Crown and number share it, and SetValues shows one of them.
    SceneObject& place = AddRectangle(object, "Place", Vector2{1, 1} * (measures.height * 0.85F));
    line.crown = &place.Child("Crown");
    line.crown->Rect().Stretch();
    line.crown->Add<Image>("icons/crown").keepsAspect = true;
    line.positionText = &AddLabel(place, "", measures.textSize);
    line.positionText->color = style::FAINT_TEXT;
    line.positionText->rect.Stretch(0, -4, 0, -4);  // letters may be larger on a phone
    return line;
}

}  // namespace

const Template ScoreUINEW::SMALL{
    "SmallScore", [](SceneObject& object) {
        constexpr ScoreMeasures MEASURES{ScoreUINEW::SMALL_HEIGHT, 16, 6};
        ScoreUINEW& line = AddLine(object, "interface/tab", MEASURES);
        line.usualGround = CLEAR;
        // Not opaque, which SetValues takes as the sign to keep the usual text colours.
        line.ownGround = style::MARK.WithAlpha(0.22F);
        line.shortName = 56;
        while (line.playerNameTexts.size() < ScoreUINEW::MOST_PLAYERS)
            line.playerNameTexts.push_back(&AddCell(object, MEASURES, TextAlign::START, {}));
        // The one cell that grows: it takes the room that names leave and so pushes the score to
        // the right end.
        line.scoreText = &AddCell(object, MEASURES, TextAlign::RIGHT, {}, 1);
    }};

const Template ScoreUINEW::LARGE{
    "LargeScore", [](SceneObject& object) {
        constexpr ScoreMeasures MEASURES{ScoreUINEW::LARGE_HEIGHT, 19, ScoreUINEW::NUMBER_GAP};
        ScoreUINEW& line = AddLine(object, "interface/stage", MEASURES);
        line.usualGround = style::WELL;
        line.ownGround = Hsv(style::GOLD, 0.8, 0.94);
        // Who played together stands below each other, so that names have room.
        SceneObject& players = object.Child("Players");
        // Wants no width of its own and takes what is left, so long names cannot push the numbers
        // out of their columns.
        players.Add<LayoutSize>(0, std::nullopt).widthGrowth = 1;
        auto& column = players.Add<ColumnLayout>();
        column.align = LayoutAlign::FILL;
        column.padding = {0, 6, 0, 6};
        while (line.playerNameTexts.size() < ScoreUINEW::MOST_PLAYERS) {
            SceneObject& player = players.Child("Player");
            player.Add<RowLayout>(MEASURES.gap);
            // Has no size yet, because SetValues chooses it by the number of players in the line.
            SceneObject& face = AddRectangle(player, "Face", {});
            line.faces.push_back(&face.Add<FigureImage>("", FigureImage::Part::HEAD));
            line.playerNameTexts.push_back(&AddCell(player, MEASURES, TextAlign::START, 0, 1));
            // AddCell gave it the height of a whole line; three of those would ask for 168 in a
            // line of 56.
            line.playerNameTexts.back()->object.Get<LayoutSize>().preferredHeight.reset();
        }
        // Both numbers have a fixed width, so they stand in straight columns from line to line.
        line.scoreText = &AddCell(object, MEASURES, TextAlign::MIDDLE, ScoreUINEW::NUMBER_WIDTH);
        line.builtText = &AddCell(object, MEASURES, TextAlign::MIDDLE, ScoreUINEW::NUMBER_WIDTH);
    }};

}  // namespace zandrel
