/*
 * Builds the scene objects of one row and keeps pointers to them in the view's fields, without
 * filling in any member's data. Build makes the row itself and calls the two other methods for the
 * sign of a win and for the buttons. The callbacks set here capture only the view and look up its
 * fields when clicked, so actions can be chosen later without wiring the buttons again.
 */
#include "client/people/AllianceMemberViewNEW.h"
#include "client/people/PlayerDisc.h"
#include "client/people/SocialLooks.h"
#include "client/settings/ReportPlayerUI.h"
#include "client/ui/BasicButton.h"
#include "client/ui/ScreenLooks.h"
#include "client/ui/Tip.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

void AllianceMemberViewNEW::Build() {
    constexpr float HEIGHT = 68;
    constexpr float CROWN = 28;
    AddSocialRow(object, HEIGHT);
    disc = &object.Child("Disc").Add<PlayerDisc>();
    crown = &AddRectangle(disc->object, "Crown", {CROWN, CROWN});
    crown->Rect().SetPlace({0.5F, 1}, {0, 3});
    crown->Add<Image>("icons/crown").catchesPointer = false;
    const NameAndLine texts = AddNameAndLine(object);
    memberNameText = &texts.name;
    statusText = &texts.line;
    BuildWin();
    medalCountLabel = &AddMedals(object);
    BuildButtons();
}

void AllianceMemberViewNEW::BuildWin() {
    constexpr float SIGN = 30;
    winProgress = &AddPlace(object, "Win", 104);
    winSign = &AddImage(*winProgress, "Sign", "interface/disc", {0.5F, 1}, {0, -SIGN / 2}, {SIGN, SIGN});
    winCheck = &AddRectangle(winSign->object, "Check", {SIGN * 0.6F, SIGN * 0.6F});
    winCheck->Add<Image>("interface/check");
    winProgressLabel = &AddLabel(*winProgress, "", style::SMALL_SIZE);
    winProgressLabel->style.smallestSize = 10;
    // Keeps SIGN + 2 = 32 units free, 30 for the sign and 2 as a gap, so that a stretched label
    // does not run into it.
    winProgressLabel->rect.Stretch(0, 0, 0, SIGN + 2);
}

void AllianceMemberViewNEW::BuildButtons() {
    constexpr float MAIN_ACTION = 136;
    SceneObject& report = AddPlace(object, "Report", SOCIAL_BUTTON);
    reportPlace = &report;
    AddIconButton(report, "icons/flag").Clicked.Add([this] {
        // The name is looked up at the click, so displayedMember must hold somebody by then.
        ShowReportDialog(gameManager, displayedMember->playerName);
    });

    mainActionPlace = &AddPlace(object, "MainAction", MAIN_ACTION);
    inviteButton = &AddRowButton(*mainActionPlace);
    // Goes through the field, so the action set last is the one that runs. An empty std::function
    // would throw here.
    inviteButton->SetClickCallback([this] { mainAction(); });
    cantInviteTip = &AddTip(*mainActionPlace, {230, 44});
    // The list cuts off what lies above its first row.
    cantInviteTip->object.Parent()->Rect().SetCorner({1, 0.5F}, {0, 0});

    xButtonPlace = &AddPlace(object, "Remove", SOCIAL_BUTTON);
    xButton = &AddCrossButton(*xButtonPlace);
    xButton->SetClickCallback([this] { removeAction(); });
}

}  // namespace zandrel
