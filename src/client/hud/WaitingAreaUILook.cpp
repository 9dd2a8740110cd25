/*
 * Builds the waiting area's card and practice hint out of scene objects and fits them to the
 * screen. Build makes the parts once and keeps pointers to those that change later, so it has to
 * run before anything else here touches them. FitScreen creates nothing: it switches parts on and
 * off and sets sizes, from the screen, the kind of room, the start button and the second last
 * shown. It therefore has to run again whenever one of these changes.
 */
#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/app/ScreenManager.h"
#include "client/hud/SignGround.h"
#include "client/hud/WaitingAreaUI.h"
#include "client/lobby/LobbyModes.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/lobby/PrivateRoomLinkManager.h"
#include "client/ui/BasicButton.h"
#include "client/ui/ScreenLooks.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/ElementGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

// The start button gets this height on every screen; only the icon buttons go down to 58 on a
// larger one.
constexpr float LEAST_TARGET = 68;  // on a phone

}  // namespace

// The object is a column of two, the card and below it the hint, and the card itself is a row.
// Texts that change are made empty here, while fixed ones get a LumoLocalizedText with their key.
void WaitingAreaUI::Build() {
    object.Add<ColumnLayout>(style::GAP);

    card = &object.Child("Card");
    auto& ground = card->Add<Image>("interface/tab");
    ground.color = SIGN_GROUND;
    ground.catchesPointer = false;  // but for its buttons, whoever practises shoots through it
    card->Add<RowLayout>(style::GAP).padding = {14, 4, 14, 4};
    modeIcon = &AddRectangle(*card, "Icon", {52, 52}).Add<Image>();
    modeIcon->catchesPointer = false;

    SceneObject& words = card->Child("Lines");
    words.Add<ColumnLayout>(2).align = LayoutAlign::START;
    lines = &words.Add<LayoutSize>();
    modeName = &AddTitle(words, "", 24);
    title = &AddLabel(words, "");
    title->color = style::FAINT_TEXT;
    numPlayers = &AddLabel(words, "");
    // The loop gives all three lines the same style, and the exceptions follow it. Set before the
    // loop, the wrapping of the mode's name would be undone.
    for (Text* line : {modeName, title, numPlayers}) {
        line->style.wraps = false;
        line->style.align = TextAlign::START;
        line->style.smallestSize = style::TEXT_SIZE;
    }
    modeName->style.wraps = true;  // long in some languages
    title->style.shortens = true;  // it may have somebody's name

    timerGroup = &card->Child("Timer");
    timerGroup->Add<ColumnLayout>();
    // Only the width is fixed, so the timer claims the same room whatever its digits are; the
    // height is left to the column.
    timerGroup->Add<LayoutSize>(130, std::nullopt);
    startingIn = &AddLabel(*timerGroup, "");
    startingIn->color = style::FAINT_TEXT;
    centerTimeLeft = &AddTitle(*timerGroup, "", 34);
    centerTimeLeft->color = style::MARK;

    roomCodeGroup = &card->Child("RoomCode");
    roomCodeGroup->Add<RowLayout>(style::GAP);
    SceneObject& code = roomCodeGroup->Child("Code");
    // Invisible, but its catchesPointer is left alone, unlike that of the card's ground, so the
    // whole area of caption and code can be clicked.
    code.Add<Image>().color = CLEAR;
    code.Add<ColumnLayout>().align = LayoutAlign::START;
    code.Add<Button>().Clicked.Add([this] { OnRoomCodeClicked(); });
    Text& caption = AddLabel(code, "");
    caption.color = style::FAINT_TEXT;
    caption.object.Add<LumoLocalizedText>("Lobby/RoomCode");
    roomCode = &AddTitle(code, "", 26);
    roomCode->color = style::MARK;
    Button& copy = AddIconButton(*roomCodeGroup, "icons/copy");
    copy.Clicked.Add([this] { OnPrivateRoomCodeCopyButtonClicked(); });
    roomCodeCopyButton = &copy.object;
    Button& invite = AddIconButton(*roomCodeGroup, "icons/link");
    // The lobby's manager is looked up at the click, not while the card is built.
    invite.Clicked.Add([this] { gameManager.lobby->privateRoomLinkManager->ShowInviteLink(); });
    inviteButton = &invite.object;
    // As a child of the copy button the sign moves and disappears together with it.
    roomCodeCopiedSign = &AddRectangle(copy.object, "Copied", {120, 32});
    roomCodeCopiedSign->Rect().SetAnchoredPosition({0, -48});
    roomCodeCopiedSign->Add<Image>("interface/tab").color = SIGN_GROUND;
    AddLabel(*roomCodeCopiedSign, "").object.Add<LumoLocalizedText>("Generic/Copied");

    skipButton = &AddBasicButton(*card, "", style::MAIN_BUTTON);
    skipButton->object.Add<LayoutSize>(150, LEAST_TARGET);
    skipButton->label.object.Add<LumoLocalizedText>("InGame/StartNow");
    FitWidthToLabel(skipButton->object, skipButton->label);
    skipButton->SetClickCallback([this] { OnSkipButtonClicked(); });

    SceneObject& hint = object.Child("Hint");
    // Nothing in the hint can be clicked, so one group lets the pointer through for all of it. The
    // card can't do the same, because its buttons have to catch clicks.
    hint.Add<ElementGroup>().catchesPointer = false;
    hint.Add<Image>("interface/tab").color = SIGN_GROUND;
    hint.Add<ColumnLayout>().padding = {20, 8, 20, 8};
    Text& line = AddLabel(hint, "");
    practiceHint = &line.object.Add<LumoLocalizedText>("InGame/Instructions/YouCannotDieWhileWaiting");
}

/// Between the buttons in the corners of a phone there is room for two lines, and what the menu offers, too, gives way.
void WaitingAreaUI::FitScreen() {
    const bool isSmall = gameManager.screenManager->IsScreenSmall();
    const float target = isSmall ? LEAST_TARGET : 58;  // as fingers need it
    for (SceneObject* button : {roomCodeCopyButton, inviteButton})
        button->Rect().SetSize({target, target});
    const bool isPrivate = Shared().isPrivateRoom;
    // Read from the button itself, so it must be shown or hidden before this runs.
    const bool offersStart = skipButton->object.IsActive();
    const bool isFull = isPrivate && offersStart;  // the code and the start stand side by side
    // NO_TIMER is 30 and stands for no countdown being shown. In a public room the icon then
    // appears even on a phone; once shownSecond is 20, say, a phone drops it and a larger screen
    // keeps it unless the start is offered.
    const bool showsNameAlone = !isPrivate && shownSecond == NO_TIMER;
    modeIcon->object.SetActive(showsNameAlone || (!isSmall && !offersStart));
    // On a phone exactly one of these two lines stays above the number of players: the title in a
    // private room, the mode's name in a public one. A larger screen has both.
    modeName->object.SetActive(!isSmall || !isPrivate);
    title->object.SetActive(!isSmall || isPrivate);
    inviteButton->SetActive(!isSmall);
    // The phone is asked about first, so isFull matters only on larger screens. There the lines
    // are held to 212 when code and start both need room; otherwise no width is preferred.
    lines->preferredWidth = isSmall  ? std::optional(isPrivate ? 222.0F : 262.0F)
                            : isFull ? std::optional(212.0F)
                                     : std::nullopt;
}

}  // namespace zandrel
