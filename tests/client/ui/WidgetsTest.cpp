/*
 * Exercises the client's widgets inside one room on the dialog layer of a running client. Tests
 * build a widget there, change it by direct calls or by input events, and let frames pass where
 * layout, input or movement needs them. What is then checked is what a player would notice: active
 * objects, texts, pages, positions and the focus.
 */
#include <cstdint>
#include <gtest/gtest.h>

#include "client/TestClient.h"
#include "client/metagame/MetagameManager.h"
#include "client/ui/AutofillTextInput.h"
#include "client/ui/BooleanValueSwitch.h"
#include "client/ui/CarouselItem.h"
#include "client/ui/CarouselSmooth.h"
#include "client/ui/CurrencyChip.h"
#include "client/ui/GridPageLayoutGroup.h"
#include "client/ui/HideOnOutsideClick.h"
#include "client/ui/ItemCard.h"
#include "client/ui/MetaIDWidgets.h"
#include "client/ui/UIManager.h"
#include "client/ui/UITabNavigator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"

namespace zandrel {
namespace {

struct WidgetsTest : testing::Test {
    TestClient client;
    // Bound through client, so client has to be declared first. Everything a test adds below the
    // room goes when the room is destroyed.
    SceneObject& room = client.hub->uiManager->Layer(ScreenLayer::DIALOGS).Child("Room");

    WidgetsTest() { room.Rect().SetSize({600, 300}); }
    /// So far from the middle of something on the screen.
    void Touch(const SceneObject& object, Vector2 offset = {}) {
        const Vector2 place = CanvasOf(object)->WorldToScreen(object.transform.Position().Flat()) + offset;
        client.scene.input.Add({.kind = InputEvent::Kind::MOUSE_MOVE, .position = place});
        client.scene.input.Add({.kind = InputEvent::Kind::MOUSE_DOWN, .position = place});
        client.Frames(1, 0.1);
        client.scene.input.Add({.kind = InputEvent::Kind::MOUSE_UP, .position = place});
        client.Frames(1, 0.1);
    }
    void Press(Key key) {
        client.scene.input.Add({.kind = InputEvent::Kind::KEY_DOWN, .key = key});
        client.Frames(1, 0.1);
        client.scene.input.Add({.kind = InputEvent::Kind::KEY_UP, .key = key});
        client.Frames(1, 0.1);
    }
};

TEST_F(WidgetsTest, ASwitchShowsWhatFitsTheFirstTrueValue) {
    auto& first = room.Add<BooleanValue>();
    auto& second = room.Add<BooleanValue>(true);
    auto& both = room.Add<BooleanAnd>(std::vector<BooleanValue*>{&first, &second});
    SceneObject* const shown[] = {&room.Child("both"), &room.Child("second"), &room.Child("none")};
    // Conditions are asked in the order they are added. When both is true, second is true as well,
    // and only the order makes the first object win.
    room.Add<BooleanValueSwitch>().If(both, {{shown[0]}}).If(second, {{shown[1]}}).Else({{shown[2]}});
    const auto expect = [&](int wanted) {
        for (int index = 0; index < 3; ++index)
            EXPECT_EQ(shown[index]->IsActive(), index == wanted) << index << " instead of " << wanted;
    };
    // first starts as false and second as true, so both is false and the object of second, index
    // 1, is shown.
    expect(1);
    first.SetValue(true);
    expect(0);
    second.SetValue(false);
    expect(2);
}

TEST_F(WidgetsTest, ACardShowsWhateverItem) {
    const ItemCard card = AddItemCard(room, MetaID::COINS);
    // The test sits on the object that carries the item, so it must follow each Set without being
    // told.
    auto& isSkin = card.item.object.Add<MetaIDTest>(IsSkin);
    EXPECT_EQ(card.name.GetText(), "Coins");
    card.item.Set(MetaID::OBJECT_WARRIOR);
    EXPECT_EQ(card.name.GetText(), "Warrior");
    EXPECT_FALSE(isSkin.Value());
    card.item.Set(MetaID::SKIN_ARCHER_1);
    EXPECT_TRUE(isSkin.Value());
}

TEST_F(WidgetsTest, AFortuneIsShownToTheLastCoinWhereThereIsRoom) {
    MetagameManager& metagame = *client.hub->metagameManager;
    const Text& narrow = *AddCurrencyChip(room, MetaID::COINS, 112).object.FindBelow<Text>();
    const Text& wide = *AddCurrencyChip(room, MetaID::COINS, 300).object.FindBelow<Text>();
    // The brief form is cut and not rounded: 16,777,217 would round to 16.8M but reads 16.7M, and
    // 2,147,483,647 reads 2.14B instead of 2.15B. 16,777,217 is also the first whole number that a
    // float cannot hold, so the exact form would lose its last coin if it went through one.
    const struct {
        int coins;
        const char* exact;
        const char* brief;
    } cases[] = {
        {120'450, "120,450", "120,450"},
        {16'777'217, "16,777,217", "16.7M"},
        {INT32_MAX, "2,147,483,647", "2.14B"},
    };
    for (const auto& [coins, exact, brief] : cases) {
        metagame.SetCurrencyBalance(MetaID::COINS, coins, "");
        client.Run(1);
        EXPECT_EQ(wide.GetText(), exact);
        EXPECT_EQ(narrow.GetText(), brief);
    }
}

TEST_F(WidgetsTest, ACarouselHasOnlyThePagesThatCanBeSeen) {
    // A page 200 wide in the middle of 560 leaves 180 on either side, enough for part of one
    // neighbour. Starting at page 10 therefore makes 9, 10 and 11 and none of the other seventeen.
    room.Rect().SetSize({560, 300});
    std::vector<std::size_t> made;
    std::vector<std::size_t> chosen;
    CarouselSmooth& carousel = AddCarousel(room, {200, 300});
    carousel.CurrentPageChangedEvent.Add([&](SceneObject& page, SceneObject* before) {
        EXPECT_EQ(&page, carousel.CurrentPage());
        // Only the first change has no page before it, and at that moment the list of chosen pages
        // is still empty.
        EXPECT_EQ(before != nullptr, !chosen.empty());
        chosen.push_back(carousel.CurrentPageIndex());
    });
    carousel.Init(
        20, [&](SceneObject&, std::size_t page) { made.push_back(page); }, 10);
    client.Run(0.2);
    EXPECT_EQ(made, (std::vector<std::size_t>{9, 10, 11}));
    EXPECT_NEAR(carousel.CurrentPage()->transform.LocalScale().x, 1, 0.01);

    carousel.GotoPage(0);
    EXPECT_EQ(carousel.CurrentPageIndex(), 0U);
    EXPECT_EQ(chosen.size(), 2U);
    client.Run(2);
    // Going to the page that is already current must not raise the event again, so chosen stays at
    // two entries.
    carousel.GotoPage(0);
    client.Run(0.2);
    EXPECT_EQ(chosen, (std::vector<std::size_t>{10, 0}));
    // Measured in the carousel's own space, where 0 is the middle. The first page has no neighbour
    // on one side and must still be able to reach it.
    const float middle = carousel.object.transform.ToLocal(carousel.CurrentPage()->transform.Position().Flat()).x;
    EXPECT_NEAR(middle, 0, 1) << "the first page cannot come to the middle";
}

TEST_F(WidgetsTest, ASwipeTurnsAPageOfSeveralItems) {
    // Two columns and two rows make four items a page. Ten items thus need three pages, and item 9
    // lies on page 9 / 4 = 2, the last one.
    auto& carousel = room.Add<CarouselItem>(PageGrid{.columns = 2, .rows = 2, .cell = {100, 100}, .spacing = {}});
    std::vector<std::size_t> items;
    carousel.Init(
        10, [&](SceneObject&, std::size_t item) { items.push_back(item); }, 9);
    client.Run(0.2);
    EXPECT_EQ(carousel.NumPages(), 3U);
    EXPECT_EQ(carousel.CurrentPageIndex(), 2U);
    EXPECT_EQ(items.back(), 9U);
    // A swipe to the left asks for the next page, which the last page does not have, so it reports
    // false. A swipe to the right goes back to page 1.
    EXPECT_FALSE(carousel.SwipeLeft());
    EXPECT_TRUE(carousel.SwipeRight());
    client.Run(2);
    EXPECT_EQ(carousel.CurrentPageIndex(), 1U);
    // Fills the carousel without naming a start. Twelve items still give three pages, so page 1 is
    // kept. No items leave one empty page, and the index falls back to 0.
    const auto fillAgain = [&](std::size_t count) {
        carousel.Init(count, [](SceneObject&, std::size_t) {});
        client.Run(0.2);
        return std::pair(carousel.CurrentPageIndex(), carousel.NumPages());
    };
    EXPECT_EQ(fillAgain(12), (std::pair<std::size_t, std::size_t>{1, 3})) << "it stays where it was";
    EXPECT_EQ(fillAgain(0), (std::pair<std::size_t, std::size_t>{0, 1}));
}

TEST_F(WidgetsTest, AFormHasItsOwnOrderOfTabs) {
    // The fields are created in the reverse of the wanted order, so the order of creation cannot
    // make this test pass.
    TextField& last = AddTextField(room, "last");
    TextField& first = AddTextField(room, "first");
    Button& send = AddButton(room, "send");
    first.rect.SetAnchoredPosition({0, 100});
    send.rect.SetAnchoredPosition({0, -100});
    int sent = 0;
    send.Clicked.Add([&] { ++sent; });
    room.Add<UITabNavigator>().SetupSelectables({&first, &last}, &send);
    auto& interface = client.scene.System<Interface>();
    // The first Tab finds no field of the form in focus and takes the first one. The third wraps
    // around from the last, and the button is never a stop.
    for (const Control* expected : {&first, &last, &first}) {
        Press(Key::TAB);
        EXPECT_EQ(interface.Focus(), expected);
    }
    Press(Key::RETURN);
    EXPECT_EQ(sent, 1);
    // Return pressed the button while the first field had the focus, and it also moved the focus
    // on to the next field.
    EXPECT_EQ(interface.Focus(), &last);
    // The image covers the whole form. One frame passes before the key, so that the form can find
    // itself covered.
    SceneObject& message = AddRectangle(room, "message", {1280, 720});
    message.Add<Image>();
    client.Frames(1, 0.1);
    Press(Key::RETURN);
    EXPECT_EQ(sent, 1) << "what lies over a form has the keys";
    message.Destroy();
    room.Destroy();
    // With the form gone, Tab must still find some control to focus.
    Press(Key::TAB);
    EXPECT_TRUE(interface.Focus()) << "a form that has gone still keeps the keys";
}

TEST_F(WidgetsTest, AFieldOffersWhatBeginsLikeThis) {
    AutofillTextInput& field = AddAutofillTextInput(room, "Name");
    field.SetSuggestedStrings({"beta", "Alpine", "alpha", "alps", "alphabet", "almond"});
    std::string chosen;
    field.OnSuggestionSelected.Add([&](const std::string& text) { chosen = text; });
    // Reads the labels anew at each call, because the list changes with every text that is typed.
    const auto offered = [&] {
        std::vector<std::string> texts;
        for (const Text* label : field.object.FindChild("Suggestions")->FindAllBelow<Text>())
            texts.push_back(label->GetText());
        return texts;
    };
    // Case plays no part in matching or sorting: for "alp" the order is alpha, alphabet, Alpine,
    // alps, and the limit of three drops alps. By plain character codes Alpine would come first.
    const std::pair<const char*, std::vector<std::string>> cases[] = {
        {"", {}},
        {"AL", {"almond", "alpha", "alphabet"}},  // no more than three
        {"alp", {"alpha", "alphabet", "Alpine"}},
        {"alphab", {"alphabet"}},
        {"beta", {}},  // it is all there
        {"x", {}},
    };
    for (const auto& [typed, expected] : cases) {
        field.textInput.SetText(typed);
        EXPECT_EQ(offered(), expected) << typed;
    }
    field.textInput.SetText("alphab");
    Touch(field.object, {0, -200});
    EXPECT_TRUE(offered().empty()) << "what lies below cannot be reached";
    field.textInput.SetText("alpha");
    // The typed "alpha" is a suggestion itself but is not offered, so the first button is the one
    // for "alphabet". The click fills the field, and a complete text leaves nothing more to offer.
    field.object.FindBelow<Button>()->Click();
    EXPECT_EQ(chosen, "alphabet");
    EXPECT_EQ(field.textInput.GetText(), "alphabet");
    EXPECT_TRUE(offered().empty());
}

TEST_F(WidgetsTest, PagesOfAGridLieSideBySide) {
    // A column takes 100 + 10 and a row 50 + 5, so a page of three columns is 330 wide. Cell 5 is
    // in column 2 and row 1, at 220 and -55. Cell 7 is the second on the next page, at 330 + 110 =
    // 440. Page index 1.5 gives 1.5 * 330 = 495.
    auto& grid =
        room.Add<GridPageLayoutGroup>(PageGrid{.columns = 3, .rows = 2, .cell = {100, 50}, .spacing = {10, 5}});
    // The pivot in the upper left corner makes each anchored position that of the corner, so no
    // half cell sizes enter the expected numbers.
    for (int number = 0; number < 8; ++number)
        AddRectangle(room, "Cell", {100, 50}).Rect().SetPivot({0, 1});
    client.Frames(1, 0.1);
    EXPECT_EQ(room.ChildAt(5).Rect().AnchoredPosition(), (Vector2{220, -55}));
    EXPECT_EQ(room.ChildAt(7).Rect().AnchoredPosition(), (Vector2{440, 0})) << "on the second page";
    EXPECT_EQ(grid.GetOffsetForPageIndex(1.5F), 495);
}

TEST_F(WidgetsTest, ATouchBesideAListHidesIt) {
    SceneObject& list = AddRectangle(room, "List", {100, 100});
    // The list names itself as the inside, so a touch in its middle leaves it open.
    list.Add<HideOnOutsideClick>(std::vector<SceneObject*>{&list});
    Touch(list);
    EXPECT_TRUE(list.IsActive());
    Touch(list, {300, 0});
    EXPECT_FALSE(list.IsActive());
}

}  // namespace
}  // namespace zandrel
