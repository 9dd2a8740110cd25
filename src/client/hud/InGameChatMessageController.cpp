/*
 * Shows one chat message with its sender, and opens the tools for it when it is touched. Init
 * fills the line and fits its size to the words. A touch switches the selection and raises
 * Selected only when the line becomes selected, so a listener can call Deselect on other lines
 * without setting off further signals.
 */
#include "client/hud/InGameChatMessageController.h"

#include <algorithm>

#include "accounts/DrovanBackendService.h"
#include "client/app/GameManager.h"
#include "client/people/ChatPanelMuteButton.h"
#include "client/people/ChatReports.h"
#include "client/people/InGameChatManager.h"
#include "client/people/People.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

constexpr Color FRIENDLY = Color::Hex(0x7FD0FF);
constexpr Color ENEMY = Color::Hex(0xFF8A7A);
constexpr Color CHOSEN_GROUND = Color::Hex(0x2D5A6D);
// Of name and words; beyond it they go on in the next line, and after three lines they end.
constexpr float WIDEST = 335;
constexpr float WIDEST_NAME = 120;
constexpr float HIGHEST = 75;

}  // namespace

void InGameChatMessageController::Init(const ChatMessage& message) {
    _chatMessage = message;
    object.SetActive(true);
    usernameText->SetText(message.senderUsername);
    usernameText->color = gameManager.people->inGameChatManager->IsOnTeam(message.senderId) ? FRIENDLY : ENEMY;
    messageText->SetText(message.censoredMessage);
    // The texts are set before they are measured. A name 150 wide gets 120, which leaves 215 for
    // the words: 400 wide, they are cut to 215 and wrap, while 100 wide they take just 100.
    const float nameWidth = std::min(usernameText->PreferredWidth(), WIDEST_NAME);
    usernameText->object.Get<LayoutSize>().leastWidth = nameWidth;
    const float width = std::min(messageText->PreferredWidth(), WIDEST - nameWidth);
    auto& size = messageText->object.Get<LayoutSize>();
    size.leastWidth = size.preferredWidth = width;
    size.preferredHeight = std::min(messageText->PreferredHeight(width), HIGHEST);
    if (muteButton) muteButton->Init(message.senderId, message.senderUsername);
}

void InGameChatMessageController::HandleSelectionStateChange(bool selected) {
    _isSelected = selected;
    ground->color = selected ? CHOSEN_GROUND : style::GLASS;
    if (toolsPanel) toolsPanel->SetActive(selected);
}

void InGameChatMessageController::OnTextClicked() {
    const bool isOwn = _chatMessage.senderId == gameManager.backendService->GetPlayerID();
    // The player's own messages cannot be selected, as there is nobody to mute or report.
    if (!toolsPanel || isOwn) return;
    HandleSelectionStateChange(!_isSelected);
    if (_isSelected) Selected.Raise(*this);
}

void InGameChatMessageController::OnReportButtonPressed() {
    // The message is copied, so that the report is about the one that was pressed even if Init
    // gives this line another while the question is open.
    AskToReport(gameManager, [&hub = gameManager, message = _chatMessage] { ReportChatMessages(hub, {message}); });
}

}  // namespace zandrel
