#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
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

namespace zandrel {

void WaitingAreaUI::Build() {
    object.Add<ColumnLayout>(style::GAP);

    SceneObject& card = object.Child("Card");
    auto& ground = card.Add<Image>("interface/tab");
    ground.color = style::GLASS;
    ground.catchesPointer = false;  // but for its buttons, whoever practises shoots through it
    auto& row = card.Add<RowLayout>(18);
    row.padding = {18, 10, 22, 10};
    SceneObject& icon = AddRectangle(card, "Icon", {64, 64});
    modeIcon = &icon.Add<Image>();
    modeIcon->catchesPointer = false;

    SceneObject& lines = card.Child("Lines");
    lines.Add<ColumnLayout>(2).align = LayoutAlign::START;
    modeName = &AddTitle(lines, "", 25);
    title = &AddLabel(lines, "", 17);
    title->color = style::FAINT_TEXT;
    numPlayers = &AddLabel(lines, "", style::SMALL_SIZE);

    timerGroup = &card.Child("Timer");
    timerGroup->Add<ColumnLayout>();
    timerGroup->Add<LayoutSize>(130, std::nullopt);
    startingIn = &AddLabel(*timerGroup, "", style::SMALL_SIZE);
    startingIn->color = style::FAINT_TEXT;
    centerTimeLeft = &AddTitle(*timerGroup, "", 44);
    centerTimeLeft->color = style::MARK;

    // A card of its own: a wider one would lie over the menu, the chat and the emotes.
    roomCodeGroup = &object.Child("RoomCode");
    roomCodeGroup->Add<Image>("interface/tab").color = style::GLASS;
    roomCodeGroup->Add<RowLayout>(style::GAP).padding = {18, 6, 18, 6};
    SceneObject& code = roomCodeGroup->Child("Code");
    code.Add<Image>().color = CLEAR;
    code.Add<ColumnLayout>().align = LayoutAlign::START;
    code.Add<Button>().Clicked.Add([this] { OnRoomCodeClicked(); });
    Text& caption = AddLabel(code, "", style::SMALL_SIZE);
    caption.color = style::FAINT_TEXT;
    caption.object.Add<LumoLocalizedText>("Lobby/RoomCode");
    roomCode = &AddTitle(code, "", 31);
    roomCode->color = style::MARK;
    Button& copy = AddIconButton(*roomCodeGroup, "icons/copy");
    copy.Clicked.Add([this] { OnPrivateRoomCodeCopyButtonClicked(); });
    roomCodeCopyButton = &copy.object;
    AddIconButton(*roomCodeGroup, "icons/link").Clicked.Add([this] {
        gameManager.lobby->privateRoomLinkManager->ShowInviteLink();
    });
    roomCodeCopiedSign = &AddRectangle(copy.object, "Copied", {120, 32});
    roomCodeCopiedSign->Rect().SetAnchoredPosition({0, -48});
    roomCodeCopiedSign->Add<Image>("interface/tab").color = style::GLASS;
    AddLabel(*roomCodeCopiedSign, "").object.Add<LumoLocalizedText>("Generic/Copied");

    skipButton = &AddBasicButton(card, "", style::MAIN_BUTTON);
    skipButton->object.Add<LayoutSize>(150, 64);
    skipButton->label.object.Add<LumoLocalizedText>("InGame/StartNow");
    skipButton->SetClickCallback([this] { OnSkipButtonClicked(); });

    SceneObject& hint = object.Child("Hint");
    hint.Add<ElementGroup>().catchesPointer = false;
    hint.Add<Image>("interface/tab").color = style::GLASS;
    hint.Add<ColumnLayout>().padding = {20, 8, 20, 8};
    Text& line = AddLabel(hint, "", 17);
    practiceHint = &line.object.Add<LumoLocalizedText>("InGame/Instructions/YouCannotDieWhileWaiting");
}

}  // namespace zandrel
