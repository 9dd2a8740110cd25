/*
 * Lists players by rank and asks in a dialog whether to invite one. A press on a button in the
 * list calls AskToInvite with the name and a function to run on agreement; both buttons of the
 * dialog call Close, and the one that agrees then runs that function, which disables the button in
 * the list. FirstInvitation presses a button of the list by itself, so the page starts with the
 * dialog open.
 */
#include <string>

#include "Cards.h"
#include "Pages.h"
#include "core/Format.h"
#include "engine/animation/Tweens.h"
#include "engine/text/MarkedText.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ElementGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"

namespace zandrel {
namespace {

void Close(SceneObject& dialog, SceneObject& panel) {
    auto& group = dialog.Get<ElementGroup>();
    // Goes first, so that the buttons take no second press while the dialog fades, which would
    // start the closing again.
    group.catchesPointer = false;
    FadeTo(group, 0, 0.1F);
    // The dialog is destroyed only when the panel has shrunk. The fade takes the same 0.1, so
    // neither is cut short.
    ScaleTo(panel, 0.25F, 0.1F).SetEase(Ease::IN_QUAD).OnComplete([&dialog] { dialog.Destroy(); });
}

/// Lies over everything, and keeps it from being touched, until one of its buttons is pressed.
void AskToInvite(SceneObject& page, const std::string& player, std::function<void()> invite) {
    SceneObject& dialog = page.Child("Dialog");
    auto& canvas = dialog.Add<Canvas>();
    // The last layer in the order of the gallery, so the dialog covers the navigation bar too.
    canvas.SetLayer("Dialogs");
    canvas.fit = Canvas::Fit::EXPAND;
    auto& group = dialog.Add<ElementGroup>();
    // Added before the panel, so it lies behind it while it covers the rest of the screen.
    SceneObject& scrim = dialog.Child("Scrim");
    scrim.Rect().Stretch();
    scrim.Add<Image>().color = style::SCRIM;

    SceneObject& panel = AddPanel(dialog, {560, 260}).object;
    ColumnLayout& column = AddColumn(panel);
    column.spread = LayoutAlign::FILL;
    AddTitle(column.object, "Invitation");
    // The text is read as markup, so the name is quoted first. Signs in it that look like a tag
    // then appear as they are.
    AddLabel(column.object, "")
        .SetMarkedText(Format("Shall <color=#FFCF4A>{0}</color> fight at your side?", MarkedText::Quote(player)));
    RowLayout& buttons = AddRow(column.object);
    AddButton(buttons.object, "Not now").Clicked.Add([&dialog, &panel] { Close(dialog, panel); });
    // The function is copied into the handler, because the parameter is gone by the time of the
    // press. Close only starts the animation, so the dialog and this handler still exist when
    // invite runs.
    AddButton(buttons.object, "Invite", style::MAIN_BUTTON).Clicked.Add([&dialog, &panel, invite] {
        Close(dialog, panel);
        invite();
    });

    // The starting values are set before the tweens, which lead from them to full opacity and
    // size.
    group.alpha = 0;
    FadeTo(group, 1, 0.2F);
    panel.transform.SetLocalScale(0.5F);
    ScaleTo(panel, 1, 0.2F);
}

void AddPlayer(SceneObject& page, SceneObject& list, int rank, const std::string& name) {
    RowLayout& row = AddRow(list);
    row.padding = {16, 8, 8, 8};
    row.object.Add<Image>("interface/field");
    // A fixed width makes the names of all rows begin at the same place, whether the rank has one
    // digit or two.
    AddLabel(row.object, std::to_string(rank)).object.Add<LayoutSize>(36, std::nullopt);
    // Ranks 1, 4, 7 and so on get the mage, the others the knight.
    Image& picture =
        AddRectangle(row.object, "Picture", {56, 56}).Add<Image>(rank % 3 == 1 ? "world/mage" : "world/knight");
    picture.keepsAspect = true;
    Text& label = AddLabel(row.object, name);
    label.style.align = TextAlign::START;
    // Only the name grows, so it takes up the free width and pushes the coin, the amount and the
    // button to the right.
    label.object.Add<LayoutSize>().widthGrowth = 1;
    AddRectangle(row.object, "Coin", {32, 32}).Add<Image>("world/coin");
    // Falls with the rank, from 5070 for the first to 2600 for the twentieth.
    AddLabel(row.object, std::to_string(5200 - 130 * rank)).object.Add<LayoutSize>(90, std::nullopt);
    Button& invite = AddButton(row.object, "Invite");
    invite.object.Add<LayoutSize>(150, 56);
    // The name is copied, since the string passed in ends with the loop that fills the list. The
    // button is held by reference, and the dialog is a child of the same page.
    invite.Clicked.Add([&page, &invite, name] { AskToInvite(page, name, [&invite] { invite.interactable = false; }); });
}

/// Is asked for when the page opens.
struct FirstInvitation final : Component {
    void OnStarted() override { object.FindBelow<Button>()->Click(); }
};

}  // namespace

const Template DIALOG_PAGE("Dialog", [](SceneObject& page) {
    SceneObject& list = *AddList(AddCard(AddCards(page, {1232, 608}), "The best of today")).content;
    int rank = 0;
    for (const char* name :
         {"Mira",  "Tarek", "Océane", "Юлия", "さくら", "Bruno", "Ines",   "Kofi", "Lumi",   "Noor",
          "Pavel", "Quinn", "Rosa",   "Sven", "Thandi", "Uma",   "Viktor", "Wen",  "Ximena", "Yara"}) {
        AddPlayer(page, list, ++rank, name);
    }
    // Added after the rows, because it presses a button that has to be there.
    page.Add<FirstInvitation>();
});

}  // namespace zandrel
