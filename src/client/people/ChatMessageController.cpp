/*
 * Shows one chat message as a bubble, with its sender, its age and tools that open on a click.
 * Init stores the message first, because the later steps read it from there, and then sets up the
 * look for own or foreign messages. A text that is nothing but a code becomes a link, and a click
 * on it joins the team or the private room. Selecting and reporting are passed on as signals that
 * carry this controller.
 */
#include "client/people/ChatMessageController.h"

#include <algorithm>

#include "accounts/DrovanBackendService.h"
#include "client/account/BanNotificationManager.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/app/TimeManager.h"
#include "client/connection/GameServerManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/people/AllianceManager.h"
#include "client/people/ChatPanelMuteButton.h"
#include "client/people/ChatReports.h"
#include "client/people/People.h"
#include "client/people/PlayerDisc.h"
#include "client/people/RoomCode.h"
#include "client/people/TeamStart.h"
#include "client/ui/BasicButton.h"
#include "client/ui/DialogManager.h"
#include "core/Clock.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

using LinkType = ChatMessageController::TextMessageLinkType;

// Names the waiting dialog, so showing and hiding must use the same text.
constexpr const char* JOINING = "join private room";
constexpr double AGE_SECONDS = 60;
constexpr float WIDEST = 540;
constexpr Color BUBBLE = Color::Hex(0x2D5A6D);
constexpr Color OWN_BUBBLE = Color::Hex(0x1E8E99);
// Around the words; the tail of the bubble takes its part.
constexpr LayoutGroup::Padding PADDING{26, 20, 20, 14};
// Mirrors the padding above: the 6 extra for the tail move from the left side to the right.
constexpr LayoutGroup::Padding OWN_PADDING{20, 20, 26, 14};

// Covers plain ASCII letters only, so "Ä" is no capital here.
bool IsCapital(char sign) {
    return sign >= 'A' && sign <= 'Z';
}

/// The code of a team has six capitals.
LinkType FindLink(std::string_view text) {
    constexpr std::size_t CODE = 6;
    // The whole text has to be the code: "ABCDEF" is a team, "join ABCDEF" is not. This test comes
    // first, so six capitals are taken as a team even if they would pass as a room code.
    if (text.size() == CODE && std::ranges::all_of(text, IsCapital)) return LinkType::Team;
    return IsPrivateRoomCode(text) ? LinkType::PrivateGame : LinkType::None;
}

}  // namespace

void ChatMessageController::Init(const ChatMessage& message, bool showTop) {
    chatMessage = message;
    _showTop = showTop;
    const bool isOwn = IsOwn();
    // The upper line belongs to foreign messages, while own ones show just a time in its place.
    // Without `showTop` neither appears.
    topPanel->SetActive(showTop && !isOwn);
    ownTimeText->object.SetActive(showTop && isOwn);
    sender->SetActive(!isOwn);
    disc->ShowName(message.senderUsername);
    senderText->SetText(message.senderUsername);
    muteButton->Init(message.senderId, message.senderUsername);
    ShowText(isOwn);
    ShowAge();
    // Closes the tools, so a controller that is filled again does not keep the selection of its
    // former message.
    HandleSelectionStateChange(false);
}

bool ChatMessageController::IsOwn() const {
    return chatMessage.senderId == gameManager.backendService->GetPlayerID();
}

void ChatMessageController::ShowText(bool isOwn) {
    // The link is found in the censored text, which is also what is shown and what is sent when
    // joining.
    _textMessageLinkType = FindLink(chatMessage.censoredMessage);
    const bool isLink = _textMessageLinkType != TextMessageLinkType::None;
    const bool isTeam = _textMessageLinkType == TextMessageLinkType::Team;
    messageText->object.SetActive(!isLink);
    linkPanel->SetActive(isLink);
    messageButton->object.SetActive(isLink);
    if (isLink) {
        linkText->SetText(chatMessage.censoredMessage);
        linkCaption->SetTranslation(isTeam ? "ChatPanel/JoinTeam" : "ChatPanel/JoinRoom");
    } else {
        messageText->SetText(chatMessage.censoredMessage);
        // Measured after the text is set. A text 300 wide keeps a bubble of that width, while one
        // of 900 is held to 540.
        messageText->object.Get<LayoutSize>().preferredWidth = std::min(messageText->PreferredWidth(), WIDEST);
    }
    bubble->sprite = scene.sprites.Find(isOwn ? "interface/speech-right" : "interface/speech-left");
    bubble->color = isOwn ? OWN_BUBBLE : BUBBLE;
    bubble->object.Get<RowLayout>().padding = isOwn ? OWN_PADDING : PADDING;
    line->spread = isOwn ? LayoutAlign::END : LayoutAlign::START;
}

void ChatMessageController::ShowAge() {
    // Message times are in seconds and the age is reckoned from milliseconds. Both time texts are
    // filled, whichever of them is visible.
    const std::string age = gameManager.timeManager->ToAgeString(chatMessage.timestamp * 1000);
    timeText->SetText(age);
    ownTimeText->SetText(age);
    nextAge = gameManager.GetClock().Seconds() + AGE_SECONDS;
}

void ChatMessageController::OnFrame() {
    // Without the upper line no age is visible, so it is not renewed. Otherwise it is written
    // again once 60 seconds have passed.
    if (_showTop && gameManager.GetClock().Seconds() >= nextAge) ShowAge();
}

void ChatMessageController::HandleSelectionStateChange(bool selected) {
    _isSelected = selected;
    toolsPanel->SetActive(selected);
}

void ChatMessageController::OnSenderTextClicked() {
    // The player's own messages and those without a sender id do not open the tools.
    if (IsOwn() || chatMessage.senderId.empty()) return;
    HandleSelectionStateChange(!_isSelected);
    // A second click closes the tools silently. Listeners hear only of an opening, when this
    // message is already marked.
    if (_isSelected) Selected.Raise(*this);
}

void ChatMessageController::OnReportButtonPressed() {
    // Reported is raised from the callback and not by the press itself, so nothing is reported
    // before AskToReport calls back.
    AskToReport(gameManager, WhileOpen([this] { Reported.Raise(*this); }));
}

// --- Codes -----------------------------------------------------------------------------------------------------------

void ChatMessageController::OnMessageTextClicked() {
    if (gameManager.people->teamStart->WarnAboutReadyState() || gameManager.banNotificationManager->RefuseWhileBanned())
        return;
    if (_textMessageLinkType == TextMessageLinkType::PrivateGame) JoinPrivateGame();
    if (_textMessageLinkType == TextMessageLinkType::Team) JoinTeam();
}

void ChatMessageController::JoinPrivateGame() {
    gameManager.dialogManager->ShowContactingServerDialog(JOINING);
    // Captures the hub and not `this`, as the message may have left the screen before the server
    // answers. The waiting dialog is hidden first in either case, and an empty `problem` means
    // success.
    const auto answered = [&hub = gameManager](const std::string& problem) {
        hub.dialogManager->HideContactingServerDialog(JOINING);
        if (problem.empty()) return hub.lobbyUIManager->PopAllUI();
        hub.dialogManager->Tell("Lobby/PrivateGame", problem);
    };
    gameManager.gameServerManager->JoinPrivateRoom(chatMessage.censoredMessage, answered);
}

void ChatMessageController::JoinTeam() {
    // Takes the hub for the same reason as in JoinPrivateGame. Success closes the open interface,
    // and a failure shows the message from the reply.
    const auto answered = [&hub = gameManager](const DataWrapper& reply) {
        if (DrovanBackendService::IsSuccess(reply)) return hub.lobbyUIManager->PopAllUI();
        hub.dialogManager->Tell("Generic/Error", DrovanBackendService::GetErrorMessage(reply));
    };
    gameManager.people->allianceManager->JoinInvitedAlliance("", chatMessage.censoredMessage, AllianceType::TEAM,
                                                             answered);
}

}  // namespace zandrel
