/*
 * Shows one large card with three tabs: progress bars that grow by clicks, a road of prizes that
 * scrolls in steps, and a card that fades. The template adds the tabs, and each Show function
 * fills the page it gets from them. After that everything happens in the handlers of the buttons
 * and in the scroll view.
 */
#include <string>

#include "Cards.h"
#include "Pages.h"
#include "core/Format.h"
#include "engine/animation/Tweens.h"
#include "engine/ui/Button.h"
#include "engine/ui/ElementGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ProgressBar.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"

namespace zandrel {
namespace {

/// Each click brings a fifth more; a full bar begins anew.
void ShowProgress(SceneObject& page) {
    ColumnLayout& column = AddColumn(page);
    for (const auto& [name, color] :
         {std::pair("Experience", style::FILL), {"Season", Hsv(style::PINK, 0.5, 1)}, {"Gold", style::MARK}}) {
        AddLabel(column.object, name);
        ProgressBar& bar = AddProgressBar(column.object, {520, 26}, color);
        bar.SetFilled(0.4F);
        // Keeps a reference to the component, not to the loop's variables, so it stays good after
        // the loop. From 0.4 the clicks lead to 0.6, 0.8 and 1; the next one finds the bar full,
        // empties it and grows it to 0.2.
        AddButton(column.object, "Earn").Clicked.Add([&bar] {
            if (bar.Filled() >= 1) bar.SetFilled(0);
            bar.GrowTo(bar.Filled() + 0.2F);
        });
    }
}

/// Comes to rest where a card begins.
void ShowRoad(SceneObject& page) {
    constexpr float WIDTH = 190;
    ScrollView& road = AddRoad(page);
    // The distance from the start of one card to the start of the next, so it has to count the gap
    // too. Otherwise the error would add up with every card along the road.
    road.step = WIDTH + style::GAP;
    for (int number = 1; number <= 12; ++number) {
        SceneObject& prize = AddPanel(*road.content, {WIDTH, 0}).object;
        AddRectangle(prize, "Prize", {90, 90}).Add<Image>(number % 3 == 0 ? "interface/icon-gem" : "world/coin");
        Text& name = AddTitle(prize, Format("Step {0}", number), 20);
        name.rect.SetPlace({0.5F, 1}, {0, -36});
    }
}

/// A group fades with all that lies in it.
void ShowFading(SceneObject& page) {
    ColumnLayout& column = AddColumn(page);
    SceneObject& card = AddPanel(column.object, {420, 260}).object;
    // Sits on the card while the button lies beside it in the column, so the button stays visible
    // and can bring the card back.
    auto& group = card.Add<ElementGroup>();
    SceneObject& content = AddColumn(card).object;
    AddTitle(content, "Victory");
    AddLabel(content, "Your team was the last one standing.");
    AddRectangle(content, "Picture", {96, 96}).Add<Image>("world/chest");
    // The present alpha picks the goal, also in the middle of a fade: a click at 0.7 leads on to
    // 0, one at 0.3 leads back to 1.
    AddButton(column.object, "Fade").Clicked.Add([&group] { FadeTo(group, group.alpha > 0.5F ? 0.0F : 1.0F, 0.4F); });
}

}  // namespace

const Template TABS_PAGE("Tabs", [](SceneObject& page) {
    SceneObject& card = AddCard(AddCards(page, {1232, 608}), "Tabs, progress, a road with steps, a group that fades");
    Tabs& tabs = AddTabs(card);
    ShowProgress(tabs.AddPage("Progress", "interface/icon-bolt"));
    ShowRoad(tabs.AddPage("A road", "world/coin"));
    ShowFading(tabs.AddPage("Fading", "interface/icon-flame"));
});

}  // namespace zandrel
