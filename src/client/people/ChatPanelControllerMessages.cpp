/*
 * Runs the open chat panel: the channel shown, its list of messages and the way of a written line
 * to the channel's chatIO. OnChatGroupSelected swaps the draft in the input and fills the list
 * again. A message that comes in is stored with its channel first, then gets a view or a badge.
 * The first numShown of messageViews are on screen, the rest wait hidden to be used again. One
 * sent line at a time is kept in unsent until OnAnswered settles it, while OnFrame updates the
 * button and the notice.
 */
#include <algorithm>
#include <utility>

#include "accounts/DrovanBackendService.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/people/AllianceManager.h"
#include "client/people/ChatGroupController.h"
#include "client/people/ChatIO.h"
#include "client/people/ChatManager.h"
#include "client/people/ChatMessageController.h"
#include "client/people/ChatPanelController.h"
#include "client/people/ChatReports.h"
#include "client/people/MutedPlayers.h"
#include "client/people/People.h"
#include "client/people/SocialLooks.h"
#include "client/settings/SettingsUI.h"
#include "client/ui/BasicButton.h"
#include "client/ui/DialogManager.h"
#include "client/ui/FormField.h"
#include "core/Clock.h"
#include "core/LoggerBase.h"
#include "core/Text.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/Interface.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"

namespace zandrel {

namespace {

constexpr double SECONDS_BETWEEN_MESSAGES = 2;
/// Words of one player that follow so soon belong together.
constexpr std::int64_t MAX_SECONDS_BEFORE_SEPARATE_MESSAGES = 60;

}  // namespace

// --- The open channel ------------------------------------------------------------------------------------------------

void ChatPanelController::SelectSomething() {
    if (!_selectedChatGroupData && !_chatData.empty()) _selectedChatGroupData = _chatData.front().get();
    if (_selectedChatGroupData) _selectedChatGroupData->chatGroupController->Select();
}

// If the channel is the open one already, nothing is deselected but the rest is done anew. Without
// chatIO there is nothing to read or write, so a placeholder takes the place of the list.
void ChatPanelController::OnChatGroupSelected(const std::string& path) {
    ChatData* data = Find(path);
    if (!data) {
        Log().Error("Chat group was selected but no chat data is found in dictionary, chatPath: {0}", path);
        return;
    }
    if (_selectedChatGroupData && _selectedChatGroupData != data) {
        if (_selectedChatGroupData->chatIO) ViewChatPath(*_selectedChatGroupData);
        _selectedChatGroupData->chatGroupController->Deselect();
    }
    _selectedChatGroupData = data;
    channelName->SetText(data->displayString);
    if (!data->chatIO) {
        scene.System<Interface>().SetFocus(nullptr);
        ShowRightPanel(data->category == ChatCategory::Team ? teamPlaceholder : alliancePlaceholder);
        return;
    }
    ShowRightPanel(rightMessagePanel);
    // The draft has to be in place before FocusInput, which sets the input's text again.
    // ScrollToEnd is needed as well, since the reload goes to the end just when the list was there
    // before.
    TurnInputTo(*data);
    FocusInput();
    ViewChatPath(*data);
    ReloadChatMessages();
    ScrollToEnd();
}

void ChatPanelController::ShowRightPanel(const SceneObject* shown) const {
    for (SceneObject* panel : {rightMessagePanel, teamPlaceholder, alliancePlaceholder})
        panel->SetActive(panel == shown);
}

/// Where keys are at hand, whoever opens a channel can write at once.
void ChatPanelController::FocusInput() const {
    GiveKeyboardTo(*messageInput);
    messageInput->SetText(messageInput->GetText());  // or the first key would replace it
}

/// Nobody else gets what was written to one.
void ChatPanelController::TurnInputTo(ChatData& data) {
    // While a placeholder is shown, inputPath stays at the last channel with an input, so coming
    // back there finds the text untouched.
    if (inputPath == data.chatPath) return;
    // With "hel" written to the team, a change to the alliance moves "hel" into the team's written
    // and the alliance's draft into the input. If the former channel is gone, its draft is
    // dropped.
    if (ChatData* before = Find(inputPath)) before->written = messageInput->GetText();
    messageInput->SetText(std::exchange(data.written, ""));
    inputPath = data.chatPath;
}

// --- What is said ----------------------------------------------------------------------------------------------------

void ChatPanelController::OnMessageReceived(const ChatMessage& message, const std::string& path) {
    ChatData* data = Find(path);
    if (!data) {
        Log().Error("Received OnMessageReceived for a chat path that is not in the dictionary, chatPath: {0}", path);
        return;
    }
    // Stored even if the sender is muted, so that a later reload can show it once the mute is
    // lifted.
    data->chatMessages.push_back(message);
    const bool isOwn = message.senderId == gameManager.backendService->GetPlayerID();
    if (isOwn && message.message == Trim(unsent.text)) OnAnswered(unsent.text, true);  // also when the answer is lost
    if (gameManager.people->mutedPlayers->Contains(message.senderId)) return;
    const bool isRead = data == _selectedChatGroupData && IsActive();
    if (isRead) {
        // Asked before the new view is made, since that moves the end. Whoever has scrolled up to
        // read stays there.
        const bool followsEnd = IsAtEnd();
        CreateChatMessage(message);
        if (followsEnd) ScrollToEnd();
        ViewChatPath(*data);
    } else {
        UpdateBadge(*data);
    }
    MoveToPlace(*data);
}

void ChatPanelController::OnMessageRemoved(const ChatMessage& message, const std::string& path) {
    ChatData* data = Find(path);
    if (!data || std::erase(data->chatMessages, message) == 0) return;
    if (data == _selectedChatGroupData) ReloadChatMessages();
    UpdateBadge(*data);
    MoveToPlace(*data);
}

/// Fills the views that there are, and makes those that are missing. Whoever is about to report somebody still does.
void ChatPanelController::ReloadChatMessages() {
    if (!IsActive() || !_selectedChatGroupData || !_selectedChatGroupData->chatIO) return;
    const auto chosen = std::ranges::find_if(messageViews, &ChatMessageController::IsSelected);
    // Remembered by key, as the views are about to be given other messages.
    const std::string chosenKey = chosen == messageViews.end() ? "" : (*chosen)->GetChatMessage().key;
    const bool followsEnd = IsAtEnd();
    const MutedPlayers& muted = *gameManager.people->mutedPlayers;
    numShown = 0;
    for (const ChatMessage& message : _selectedChatGroupData->chatMessages) {
        // Left out before grouping: two messages of one player, 30 seconds apart with a muted
        // player's between them, join into one block.
        if (muted.Contains(message.senderId)) continue;
        CreateChatMessage(message);
        if (!chosenKey.empty() && message.key == chosenKey)
            messageViews[numShown - 1]->HandleSelectionStateChange(true);
    }
    // Left over from a longer list. They are deselected too, or the next reload could take a
    // hidden view for the chosen one.
    for (std::size_t rest = numShown; rest < messageViews.size(); ++rest) {
        messageViews[rest]->Deselect();
        messageViews[rest]->object.SetActive(false);
    }
    emptyHint->object.SetActive(numShown == 0);
    emptyHint->SetText(
        Translate(object, _selectedChatGroupData->chatMessages.empty() ? "ChatPanel/Empty" : "ChatPanel/Muted"));
    if (followsEnd) ScrollToEnd();
}

void ChatPanelController::CreateChatMessage(const ChatMessage& message) {
    if (numShown == messageViews.size()) AddMessageView();
    // The gap counts from the message before, not from the first of the block. Three messages of
    // one player at 100, 150 and 205 seconds form one block; a fourth at 265 comes 60 after the
    // third and starts a new one.
    const ChatMessage* before = numShown == 0 ? nullptr : &messageViews[numShown - 1]->GetChatMessage();
    const bool goesOn = before && before->senderId == message.senderId &&
                        message.timestamp - before->timestamp < MAX_SECONDS_BEFORE_SEPARATE_MESSAGES;
    ChatMessageController& view = *messageViews[numShown++];
    view.object.SetActive(true);
    view.Init(message, !goesOn);
    emptyHint->object.SetActive(false);
}

void ChatPanelController::AddMessageView() {
    // Handlers are added once for a view, not for a message, because CreateChatMessage uses it
    // again. Selecting one view deselects the others, and the rows are arranged before Reveal
    // looks for it.
    auto& view = messageList->content->Child(ChatMessageController::LOOK).Get<ChatMessageController>();
    view.Selected.Add([this](const ChatMessageController& selected) {
        for (ChatMessageController* other : messageViews) {
            if (other != &selected) other->Deselect();
        }
        LayoutGroup::Arrange(messageList->object);
        messageList->Reveal(selected.object);
    });
    view.Reported.Add([this](const ChatMessageController& reported) { Report(reported); });
    messageViews.push_back(&view);
}

bool ChatPanelController::IsAtEnd() const {
    // A scroll that OnFrame has yet to finish counts as the end, so a message that arrives
    // meanwhile is still followed.
    return framesToEnd > 0 || zandrel::IsAtEnd(*messageList);
}

/// With all that the player said in one go.
void ChatPanelController::Report(const ChatMessageController& reported) const {
    std::vector<ChatMessage> messages{reported.GetChatMessage()};
    auto next = std::ranges::find(messageViews, &reported);
    // Goes from the reported view down to the next one that starts a block. Views from numShown on
    // are hidden and may hold old messages, so the search stops there.
    while (++next < messageViews.begin() + static_cast<std::ptrdiff_t>(numShown) && !(*next)->ShowsTop())
        messages.push_back((*next)->GetChatMessage());
    ReportChatMessages(gameManager, messages);
    for (ChatMessageController* view : messageViews)
        view->Deselect();
}

// --- What the player says --------------------------------------------------------------------------------------------

void ChatPanelController::OnFrame() {
    if (viewTimes.HaveChanged() && gameManager.GetClock().Seconds() >= nextSave) SaveViewTimes();
    if (framesToEnd > 0) {
        --framesToEnd;
        messageList->Stop();
        messageList->SetVerticalPosition(0);
    }
    const bool isUnderWay = !unsent.text.empty() && !unsent.hasFailed;
    const double sinceLast = gameManager.GetClock().Seconds() - _lastSendTime;
    sendButton->button.interactable = sinceLast >= SECONDS_BETWEEN_MESSAGES && !isUnderWay;
    ShowWhatIsUnsent();
}

void ChatPanelController::OnSendButtonClicked() {
    if (!_selectedChatGroupData) {
        Log().Warn("Send button was used but no chat group is selected");
        return;
    }
    const std::string text = messageInput->GetText();
    if (!_selectedChatGroupData->chatIO || Trim(text).empty()) return;
    if (gameManager.people->chatManager->IsChatBanned())
        return gameManager.dialogManager->Tell("Generic/Error", "Chat/Banned");
    const double now = gameManager.GetClock().Seconds();
    // Checked here too, since the button's state dates from the last frame. After a send at 10.0
    // seconds, one at 11.5 is refused and one at 12.0 goes out if the first is answered. A failed
    // one may be sent again.
    if (now - _lastSendTime < SECONDS_BETWEEN_MESSAGES || (!unsent.text.empty() && !unsent.hasFailed)) return;
    _lastSendTime = now;
    // Set before SendMessage, as OnAnswered ignores answers to another text. The input keeps its
    // words until success, so a failure loses nothing.
    unsent = {text, inputPath};
    _selectedChatGroupData->chatIO->SendMessage(text,
                                                WhileOpen([this, text](bool isSent) { OnAnswered(text, isSent); }));
    ScrollToEnd();
    FocusInput();
}

/// The player may have written on meanwhile, or have opened another channel.
void ChatPanelController::OnAnswered(std::string text, bool isSent) {
    // Both the reply and the own message coming back lead here. The first success empties unsent,
    // so the second finds no match. The text is a copy, because OnMessageReceived passes unsent's
    // own, which is cleared below.
    if (text != unsent.text) return;
    unsent.hasFailed = !isSent;
    if (!isSent) return;
    const std::string path = std::exchange(unsent, {}).chatPath;
    // With "hi" sent and "hi you" written by now, " you" is left. Words that no longer begin with
    // what was sent stay whole.
    const auto restOf = [&text](const std::string& written) {
        return written.starts_with(text) ? written.substr(text.size()) : written;
    };
    if (path == inputPath) {
        messageInput->SetText(restOf(messageInput->GetText()));
    } else if (ChatData* data = Find(path)) {
        data->written = restOf(data->written);
    }
}

/// On a good line nothing is seen of it.
void ChatPanelController::ShowWhatIsUnsent() {
    constexpr double PATIENCE = 1;
    const bool isHere = unsent.chatPath == inputPath;
    // After "hello" has failed, "hello there" keeps the notice and "hell" drops it.
    if (unsent.hasFailed && isHere && !messageInput->GetText().starts_with(unsent.text))
        unsent = {};  // thought better of it
    const bool isLate = gameManager.GetClock().Seconds() - _lastSendTime > PATIENCE;
    // A failure shows in its own channel, a wait in whichever is open and after a second: sent at
    // 10, nothing at 10.8, the notice at 11.2.
    unsentNotice->object.Parent()->SetActive(unsent.hasFailed ? isHere : !unsent.text.empty() && isLate);
    unsentNotice->SetText(Translate(object, unsent.hasFailed ? "Chat/NotSent" : "Chat/Sending"));
}

void ChatPanelController::OnSettingsButtonClicked() {
    ShowSettingsDialog(gameManager);
}

void ChatPanelController::OnAllianceButtonClicked() {
    Close();
    gameManager.people->allianceManager->Load(AllianceType::ALLIANCE);
}

}  // namespace zandrel
