/*
 * Checks where layout groups put their children and how groups and texts take their size from what
 * they hold. Most tests change a setting, let a frame pass and compare the places of all children,
 * measured from the upper left corner of a frame of 300 × 200. Expected numbers follow from
 * paddings, gaps and sizes, so a change of a default shows up as shifted rectangles.
 */
#include <gmock/gmock.h>

#include "engine/text/TextLayout.h"
#include "engine/ui/GridLayout.h"
#include "engine/ui/InterfaceTest.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Text.h"

namespace zandrel {
namespace {

using testing::ElementsAre;

struct LayoutTest : InterfaceTest {
    /// By their distances from the left and the upper edge.
    static std::vector<Rectangle> PlacesOf(const SceneObject& parent) {
        std::vector<Rectangle> places;
        const Rectangle room = parent.FindRect()->Area();
        // A child's area counts from its own origin and upwards, so the origin is added and y is
        // turned round. With the room's upper edge at 100 and the child's at 10, the distance is
        // 90.
        for (const auto& child : parent.Children()) {
            const Vector2 origin = child->transform.LocalPosition().Flat();
            const Rectangle area = child->FindRect()->Area();
            places.push_back(
                {origin.x + area.x - room.x, room.Max().y - origin.y - area.Max().y, area.width, area.height});
        }
        return places;
    }
    SceneObject& frame = AddRectangle(root, "frame", {300, 200});
};

TEST_F(LayoutTest, ARowSharesItsRoom) {
    auto& row = frame.Add<RowLayout>(10.0F);
    // Left, lower, right and upper edge. 15 above and 5 below leave 180 units of height, so a box
    // of 30 in the middle begins at 15 + (180 - 30) / 2 = 90.
    row.padding = {20, 5, 10, 15};
    AddBox(frame, {0, 0}, {40, 30});
    auto& size = AddBox(frame, {0, 0}, {50, 60}).Add<LayoutSize>();
    Frames(1);
    EXPECT_THAT(PlacesOf(frame), ElementsAre(Rectangle(20, 90, 40, 30), Rectangle(70, 75, 50, 60)));
    // Each change is made on top of those before it, so the order of the cases matters. After
    // "filled", "back again" shows that the boxes' own heights were not lost.
    const struct {
        const char* name;
        std::function<void()> change;
        Rectangle first;
        Rectangle second;
    } cases[] = {
        {"at the end", [&] { row.spread = LayoutAlign::END; }, {190, 90, 40, 30}, {240, 75, 50, 60}},
        {"apart", [&] { row.spread = LayoutAlign::FILL; }, {20, 90, 40, 30}, {240, 75, 50, 60}},
        {"at the top", [&] { row.align = LayoutAlign::START; }, {20, 15, 40, 30}, {240, 15, 50, 60}},
        {"filled", [&] { row.align = LayoutAlign::FILL; }, {20, 15, 40, 180}, {240, 15, 50, 180}},
        {"back again", [&] { row.align = LayoutAlign::START; }, {20, 15, 40, 30}, {240, 15, 50, 60}},
        {"the second one grows", [&] { size.widthGrowth = 1; }, {20, 15, 40, 30}, {70, 15, 220, 60}},
        {"too large, but shrinks",
         [&] {
             size.widthGrowth.reset();
             size.preferredWidth = 400;
             // It wants 400 but only 300 - 20 - 10 - 40 - 10 = 220 are left, which is more than
             // its least width, so it gets 220. With 300 as the least in the next case it sticks
             // out of the frame instead.
             size.leastWidth = 60;
         },
         {20, 15, 40, 30},
         {70, 15, 220, 60}},
        {"least", [&] { size.leastWidth = 300; }, {20, 15, 40, 30}, {70, 15, 300, 60}},
        {"another padding", [&] { row.padding.left = 25; }, {25, 15, 40, 30}, {75, 15, 300, 60}},
    };
    for (const auto& each : cases) {
        each.change();
        Frames(2);
        EXPECT_THAT(PlacesOf(frame), ElementsAre(each.first, each.second)) << each.name;
    }
}

TEST_F(LayoutTest, AColumnGrowsWithTextsThatNeedMoreLines) {
    auto& column = frame.Add<ColumnLayout>(5.0F);
    column.fitsHeight = true;
    Text& first = frame.Child("text").Add<Text>("Short", 20.0F);
    AddBox(frame, {0, 0}, {100, 40});
    Frames(1);
    const float line = first.rect.Height();
    EXPECT_NEAR(line, 29, 1);
    // The text, the gap of 5 and the box of 40.
    EXPECT_FLOAT_EQ(frame.Rect().Height(), line + 45);
    first.SetText("Rather long, so that it does not fit into a single line any more");
    Frames(1);
    EXPECT_FLOAT_EQ(first.rect.Height(), 3 * line);
    EXPECT_FLOAT_EQ(first.rect.Width(), 300);
    EXPECT_FLOAT_EQ(frame.Rect().Height(), 3 * line + 45);
    first.SetText("Now");
    // Works without a frame in between, for callers that need the new size immediately.
    LayoutGroup::Arrange(frame);
    EXPECT_FLOAT_EQ(frame.Rect().Height(), line + 45) << "at once, when it is asked for";
}

TEST_F(LayoutTest, ALabelFollowsItsTextUnlessToldOtherwise) {
    Text& gold = AddLabel(root, "9");
    const Vector2 small = gold.rect.Size();
    gold.SetText("12500 gold");
    EXPECT_GT(gold.rect.Width(), 3 * small.x);
    EXPECT_FLOAT_EQ(gold.rect.Height(), small.y);
    gold.style.size *= 2;
    EXPECT_EQ(gold.Layout().Lines().size(), 1U) << "its size may be older than its style";
    // Setting a width by hand ends the following: from here on the text breaks into lines and the
    // label stays 100 wide.
    gold.rect.SetWidth(100);
    gold.SetText("So much gold that nobody can count it");
    EXPECT_FLOAT_EQ(gold.rect.Width(), 100);
    EXPECT_GT(gold.Layout().Lines().size(), 2U);

    // Within a column the group decides: the label gets the frame's 300 units, however long its
    // text is.
    frame.Add<ColumnLayout>();
    Text& inside = AddLabel(frame, "9");
    inside.SetText("A text that needs more than the three hundred units of its frame");
    Frames(1);
    EXPECT_FLOAT_EQ(inside.rect.Width(), 300);
}

TEST_F(LayoutTest, SmallLettersGrowAsFarAsTheirRoomAllows) {
    Text& free = AddLabel(root, "Quests", 10);
    Text& narrow = AddLabel(root, "Quests", 10);
    // Exactly as wide as its text at size 10, so there is no room to grow although the height
    // would allow it.
    narrow.rect.SetSize({free.PreferredWidth(), 100});
    const float width = free.rect.Width();
    canvas.SetSmallestText(15);
    EXPECT_FLOAT_EQ(free.Layout().Size(), 15);
    EXPECT_NEAR(free.rect.Width(), width * 1.5F, 0.01F) << "it follows its text";
    EXPECT_NEAR(narrow.Layout().Size(), 10, 0.1F);
    canvas.SetSmallestText(0);
    EXPECT_FLOAT_EQ(free.Layout().Size(), 10);
}

TEST_F(LayoutTest, GroupsWithinGroupsGetWhatTheyNeed) {
    auto& column = frame.Add<ColumnLayout>();
    column.fitsWidth = column.fitsHeight = true;
    for (int rows = 0; rows < 2; ++rows) {
        SceneObject& row = frame.Child("row");
        // One box makes a row of 50 + 2 × 5 = 60, two make 2 × 50 + 10 + 2 × 5 = 120. The column
        // takes the wider one and puts the narrower in the middle, at 30.
        row.Add<RowLayout>(10.0F).padding = LayoutGroup::Padding::All(5);
        for (int number = 0; number <= rows; ++number)
            AddBox(row, {0, 0}, {50, 20});
    }
    Frames(1);
    EXPECT_EQ(frame.Rect().Size(), Vector2(120, 60));
    EXPECT_THAT(PlacesOf(frame), ElementsAre(Rectangle(30, 0, 60, 30), Rectangle(0, 30, 120, 30)));
    EXPECT_THAT(PlacesOf(frame.ChildAt(1)), ElementsAre(Rectangle(5, 5, 50, 20), Rectangle(65, 5, 50, 20)));
}

TEST_F(LayoutTest, AGridFillsRowAfterRow) {
    // Three cells and two gaps take 290 of the 300 units, a fourth would not fit. Two rows of 40
    // and a gap of 5 make the height of 85.
    auto& grid = frame.Add<GridLayout>(Vector2{90, 40}, Vector2{10, 5});
    grid.fitsHeight = true;
    for (int number = 0; number < 4; ++number)
        AddBox(frame, {0, 0});
    Frames(1);
    EXPECT_THAT(PlacesOf(frame), ElementsAre(Rectangle(0, 0, 90, 40), Rectangle(100, 0, 90, 40),
                                             Rectangle(200, 0, 90, 40), Rectangle(0, 45, 90, 40)));
    EXPECT_FLOAT_EQ(frame.Rect().Height(), 85);
    grid.columns = 2;
    Frames(1);
    EXPECT_EQ(PlacesOf(frame)[2], Rectangle(0, 45, 90, 40));
    // A cell width of 0 means that the columns divide the room: (300 - 10) / 2 = 145, so the
    // second begins at 155.
    grid.cell.x = 0;
    Frames(1);
    EXPECT_EQ(PlacesOf(frame)[3], Rectangle(155, 45, 145, 40)) << "the columns share the room";
}

TEST_F(LayoutTest, OnlyActiveChildrenCountAndThoseInPlaceMayMove) {
    frame.Add<RowLayout>().spread = LayoutAlign::START;
    for (int number = 0; number < 4; ++number)
        AddBox(frame, {0, 0}, {50, 20});
    Frames(1);
    const auto x = [&](std::size_t child) { return PlacesOf(frame)[child].x; };
    EXPECT_EQ(x(3), 150);
    // The place is that of the box's middle, 25 from its left edge, hence 145. Moving a child does
    // not make the row put it back; switching off, destroying or reordering one does.
    frame.ChildAt(3).Rect().SetAnchoredPosition({170, -100});
    Frames(1);
    EXPECT_EQ(x(3), 145) << "an animation moves it";
    // The inactive child stays in the list and keeps index 0 but takes no room, so the two that
    // are left begin at 0 and 50.
    frame.ChildAt(0).SetActive(false);
    frame.ChildAt(1).Destroy();
    Frames(1);
    EXPECT_EQ(x(1), 0);
    EXPECT_EQ(x(2), 50);
    frame.ChildAt(2).MakeFirstSibling();
    Frames(1);
    EXPECT_EQ(x(0), 0);
    EXPECT_EQ(x(2), 50);
}

TEST_F(LayoutTest, AGroupOfOnesOwnPlacesItsChildrenItself) {
    struct Stairs final : LayoutGroup {
        // Asked for each axis in turn. Ten units per child are the same for both, which gives 20
        // here.
        SizeWish Measure(LayoutAxis, const std::vector<Child>& children) const override {
            const auto length = 10 * static_cast<float>(children.size());
            return {length, length, 0};
        }
        void Place(LayoutAxis axis, const std::vector<Child>& children) override {
            float start = 0;
            // Called for both axes with the same starts, so each child lies 10 further right and
            // 10 further down than the one before.
            for (const Child& child : children)
                Put(child, axis, std::exchange(start, start + 10), 10);
        }
    };
    frame.Add<Stairs>().fitsWidth = true;
    AddBox(frame, {0, 0});
    AddBox(frame, {0, 0});
    Frames(1);
    EXPECT_THAT(PlacesOf(frame), ElementsAre(Rectangle(0, 0, 10, 10), Rectangle(10, 10, 10, 10)));
    EXPECT_EQ(frame.Rect().Width(), 20);
}

}  // namespace
}  // namespace zandrel
