/*
 * Runs the chat window of a match: it lists the messages, follows new ones, and sends what is
 * typed. Opening it fills the list from the messages of this game and takes over any text left
 * unsent; submitting sends and closes. The list can be rebuilt at any time, because the messages
 * themselves are kept by the chat manager.
 */
#include "client/hud/ChatUI.h"

#include <utility>

#include "accounts/CustomMetricsManager.h"
#include "client/app/GameManager.h"
#include "client/connection/ServerNetworkHandler.h"
#include "client/hud/InGameChatMessageController.h"
#include "client/people/ChatIO.h"
#include "client/people/InGameChatManager.h"
#include "client/people/MutedPlayers.h"
#include "client/people/People.h"
#include "client/people/SocialLooks.h"
#include "client/player/PlayerHandler.h"
#include "client/ui/Closeable.h"
#include "client/ui/DialogManager.h"
#include "client/ui/FormField.h"
#include "core/LoggerBase.h"
#include "core/Text.h"
#include "engine/scene/Scene.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/TextField.h"
#include "protocol/events/ChatEvent.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

void ChatUI::OnCreated() {
    const People& people = *gameManager.people;
    news.push_back(people.inGameChatManager->MessageReceived.Subscribe([this](const ChatMessage& message) {
        // Asked before the row is added, since the new row would move the end away. Whoever has
        // scrolled back to read is left where they are.
        const bool follows = startsWithNewest || IsAtEnd(*messages);
        AddMessage(message);
        if (follows) ScrollToNewest();
    }));
    // Muting affects messages already listed, so the whole list is made again.
    news.push_back(people.mutedPlayers->onUserMuteChanged.Subscribe([this] { ShowMessages(); }));
    std::string& unsent = people.inGameChatManager->unsentMessage;
    news.push_back(gameManager.GameStateChangedEvent.Subscribe([this, &unsent](auto...) {
        // A change of state closes the window in the middle of typing; the text is kept in the
        // manager for the next opening.
        unsent = input->GetText();
        Close(true);
    }));
    ShowMessages();
    GiveKeyboardTo(*input);
    input->SetText(std::exchange(unsent, {}));  // with the focus, or the first key would replace it
}

void ChatUI::ShowMessages() {
    messages->content->DestroyChildren();
    _chatMessageControllers.clear();
    // AddMessage takes the hint away with the first row it makes, so it stays if every sender is
    // muted.
    emptyHint->SetActive(true);
    for (const ChatMessage& message : gameManager.people->inGameChatManager->ChatMessagesThisGame)
        AddMessage(message);
    ScrollToNewest();
}

void ChatUI::AddMessage(const ChatMessage& message) {
    if (gameManager.people->mutedPlayers->Contains(message.senderId)) return;
    InGameChatMessageController& row = InGameChatMessageController::Add(*messages->content, true);
    if (startsWithNewest) row.object.MakeFirstSibling();
    row.Init(message);
    row.Selected.Add([this](const InGameChatMessageController& selected) {
        // Only one row stays selected at a time.
        for (InGameChatMessageController* other : _chatMessageControllers) {
            if (other != &selected) other->Deselect();
        }
        // The selected row may have grown, so it is laid out before the list scrolls to it.
        LayoutGroup::Arrange(messages->object);
        messages->Reveal(selected.object);  // with what it offers
    });
    _chatMessageControllers.push_back(&row);
    emptyHint->SetActive(false);
}

void ChatUI::ScrollToNewest() const {
    // The position is a share of the content's height, which has to be up to date first.
    LayoutGroup::Arrange(messages->object);
    messages->SetVerticalPosition(startsWithNewest ? 1 : 0);
}

void ChatUI::OnSubmit() {
    const std::string text = input->GetText();
    // Spaces alone send nothing, but the window closes all the same.
    if (!Trim(text).empty()) Send(text);
    Close(true);
}

/// Through the channel of the match, or where there are none through the match itself.
void ChatUI::Send(const std::string& text) const {
    using Flag = ConfigurationManager::Flag;
    if (Shared().configurationManager->IsFlagEnabled(Flag::ENABLE_REALTIMEDB_CHAT)) {
        gameManager.people->inGameChatManager->SendChatMessage(text);
    } else if (const PlayerHandler* own = gameManager.localPlayer) {
        own->serverNetworkHandler->AddClientToServerUpdateEventToUnacknowledgedList(
            ChatEvent{.serverObjectID = static_cast<std::uint16_t>(own->ServerObjectID()), .freeChatMessage = text});
    }
    gameManager.customMetricsManager->LogEvent("chat/use_chat", {}, true);
    // Runs after the sending, so it doesn't hold back this message.
    if (ChatIO::CheckForSwearsAndPunish(gameManager, text)) Log().Error("CHAT temp chat ban issued");
}

void ChatUI::Close(bool force) const {
    // Unless forced, it closes only when exactly one closeable is open; otherwise the field takes
    // the keyboard back.
    if (!force && gameManager.dialogManager->CloseablesCount() != 1) return GiveKeyboardTo(*input);
    closeable->Close();
}

}  // namespace zandrel
