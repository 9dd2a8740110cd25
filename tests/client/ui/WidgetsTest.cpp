#include <gtest/gtest.h>

#include "client/TestClient.h"
#include "client/ui/BooleanValueSwitch.h"
#include "client/ui/CarouselItem.h"
#include "client/ui/CarouselSmooth.h"
#include "client/ui/ItemCard.h"
#include "client/ui/MetaIDWidgets.h"
#include "client/ui/UIManager.h"
#include "client/ui/UITabNavigator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"

namespace zandrel {
namespace {

struct WidgetsTest : testing::Test {
    TestClient client;
    SceneObject& room = client.hub->uiManager->Layer(ScreenLayer::DIALOGS).Child("Room");

    WidgetsTest() { room.Rect().SetSize({600, 300}); }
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
    room.Add<BooleanValueSwitch>().If(both, {{shown[0]}}).If(second, {{shown[1]}}).Else({{shown[2]}});
    const auto expect = [&](int wanted) {
        for (int index = 0; index < 3; ++index)
            EXPECT_EQ(shown[index]->IsActive(), index == wanted) << index << " instead of " << wanted;
    };
    expect(1);
    first.SetValue(true);
    expect(0);
    second.SetValue(false);
    expect(2);
}

TEST_F(WidgetsTest, ACardShowsWhateverItem) {
    const ItemCard card = AddItemCard(room, MetaID::COINS);
    auto& isSkin = card.item.object.Add<MetaIDTest>(IsSkin);
    EXPECT_EQ(card.name.GetText(), "Coins");
    card.item.Set(MetaID::OBJECT_WARRIOR);
    EXPECT_EQ(card.name.GetText(), "Warrior");
    EXPECT_FALSE(isSkin.Value());
    card.item.Set(MetaID::SKIN_ARCHER_1);
    EXPECT_TRUE(isSkin.Value());
}

TEST_F(WidgetsTest, ACarouselHasOnlyThePagesThatCanBeSeen) {
    room.Rect().SetSize({560, 300});
    std::vector<std::size_t> made;
    std::vector<std::size_t> chosen;
    CarouselSmooth& carousel = AddCarousel(room, {200, 300});
    carousel.CurrentPageChangedEvent.Add([&](std::size_t page) { chosen.push_back(page); });
    carousel.Init(
        20, [&](SceneObject&, std::size_t page) { made.push_back(page); }, 10);
    client.Run(0.2);
    EXPECT_EQ(made, (std::vector<std::size_t>{9, 10, 11}));
    EXPECT_NEAR(carousel.CurrentPage()->transform.LocalScale().x, 1, 0.01);

    carousel.GotoPage(0);
    client.Run(2);
    EXPECT_EQ(carousel.CurrentPageIndex(), 0U);
    EXPECT_EQ(chosen, std::vector<std::size_t>{0});
    const float middle = carousel.object.transform.ToLocal(carousel.CurrentPage()->transform.Position().Flat()).x;
    EXPECT_NEAR(middle, 0, 1) << "the first page cannot come to the middle";
}

TEST_F(WidgetsTest, ASwipeTurnsAPageOfSeveralItems) {
    auto& carousel = room.Add<CarouselItem>(4);
    std::vector<std::size_t> items;
    carousel.Init(
        10, [&](SceneObject&, std::size_t item) { items.push_back(item); }, 9);
    client.Run(0.2);
    EXPECT_EQ(carousel.NumPages(), 3U);
    EXPECT_EQ(carousel.CurrentPageIndex(), 2U);
    EXPECT_EQ(items.back(), 9U);
    EXPECT_FALSE(carousel.SwipeLeft());
    EXPECT_TRUE(carousel.SwipeRight());
    client.Run(2);
    EXPECT_EQ(carousel.CurrentPageIndex(), 1U);
}

TEST_F(WidgetsTest, AFormHasItsOwnOrderOfTabs) {
    TextField& last = AddTextField(room, "last");
    TextField& first = AddTextField(room, "first");
    Button& send = AddButton(room, "send");
    int sent = 0;
    send.Clicked.Add([&] { ++sent; });
    room.Add<UITabNavigator>().SetupSelectables({&first, &last}, &send);
    auto& interface = client.scene.System<Interface>();
    for (const Control* expected : {&first, &last, &first}) {
        Press(Key::TAB);
        EXPECT_EQ(interface.Focus(), expected);
    }
    Press(Key::RETURN);
    EXPECT_EQ(sent, 1);
    room.Destroy();
    Press(Key::TAB);
    EXPECT_TRUE(interface.Focus()) << "a form that has gone still keeps the keys";
}

}  // namespace
}  // namespace zandrel
