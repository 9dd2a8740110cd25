/*
 * Builds the loading screen: a road with a walking figure on the left, the mode and a tip at the
 * upper right, and a line with a spinner at the bottom. It sets the pointers that the other
 * methods use without checking them. Most texts and pictures start empty and are filled by
 * ShowNextTip.
 */
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/lobby/LoadingPanelController.h"
#include "client/ui/LoadingSpinner.h"
#include "client/ui/ScreenLooks.h"
#include "engine/animation/Animator.h"
#include "engine/figures/FigureImage.h"
#include "engine/figures/FigureMoves.h"
#include "engine/scene/RectTransform.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

void LoadingPanelController::Build() {
    constexpr float WIDTH = 620;
    object.Rect().Stretch();
    scenery = &AddBackdrop(object, "scenes/road");
    SceneObject& figure = AddRectangle(*scenery, "Guardian", {290, 290});
    figure.Rect().SetAnchors({0, 1});
    figure.Rect().SetPivot({0.5F, 0});
    // The pivot is the middle of the lower edge, so this is where the feet stand. The thing below
    // uses the same point and stands on the same ground, although it is smaller.
    figure.Rect().SetAnchoredPosition({330, -632});
    guardian = &figure.Add<FigureImage>();
    SceneObject& other = AddRectangle(*scenery, "Thing", {210, 210});
    other.Rect().SetAnchors({0, 1});
    other.Rect().SetPivot({0.5F, 0});
    other.Rect().SetAnchoredPosition({330, -632});
    thing = &other.Add<Image>();
    figure.Add<Animator>(FigureMoves(Fighting::SLASH)).Play("Walk");

    SceneObject& title = AddAt(object, "Title", {1, 1}, {-48, -36}, {WIDTH, 92});
    title.Add<Image>("interface/tab").color = style::GLASS;
    modeIcon = &AddImage(title, "Icon", "", {0, 0.5F}, {56, 0}, {76, 76});
    modeTitle = &AddTitle(title, "", 42);
    modeTitle->style.align = TextAlign::START;
    modeTitle->style.smallestSize = 20;
    // The icon reaches from 18 to 94, so text that begins at 108 stays clear of it.
    modeTitle->rect.Stretch(108, 8, 20, 8);

    // The title ends at 36 + 92 = 128, which leaves a gap of 16 above this card.
    SceneObject& card = AddAt(object, "Tip", {1, 1}, {-48, -144}, {WIDTH, 108});
    card.Add<Image>("interface/sheet");
    Image& mark = AddImage(card, "Mark", "interface/diamond", {0, 0.5F}, {52, 2}, {60, 60});
    mark.color = style::MARK;
    AddTitle(mark.object, "!", 26);
    tipText = &AddLabel(card, "", 20);
    tipText->style.align = TextAlign::START;
    tipText->style.smallestSize = 14;
    // The mark ends at 52 + 30 = 82, and the text begins 14 after it.
    tipText->rect.Stretch(96, 12, 24, 12);

    Image& state = AddImage(object, "State", "interface/tab", {0.5F, 0}, {0, 34}, {360, 44});
    state.color = style::GLASS;
    SceneObject& spinner = AddSpinner(state.object, 13).object;
    spinner.Rect().SetPlace({0, 0.5F}, {30, 0});
    Text& line = AddLabel(state.object, "");
    line.style.smallestSize = 13;
    line.rect.Stretch(52, 2, 16, 2);
    // Only the first value: ShowNextTip sets the line anew for each showing.
    stateText = &line.object.Add<LumoLocalizedText>("Lobby/FindingOpponents");
}

}  // namespace zandrel
