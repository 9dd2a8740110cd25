/*
 * Connects one chat path with whoever listens to it, and sends the player's own messages there.
 * Records arrive through the listeners, are parsed and censored, and go on to the subscriber,
 * while an offline channel hands a sent message straight back to its subscriber. After sending,
 * the message is checked for rude words, which may bring a warning or a ban. Handlers may destroy
 * the channel while they run, so code after such a call works with locals and not with members.
 */
#include "client/people/ChatIO.h"

#include <utility>

#include "accounts/CustomMetricsManager.h"
#include "accounts/DrovanBackendService.h"
#include "client/app/GameManager.h"
#include "client/app/TimeManager.h"
#include "client/people/ChatManager.h"
#include "client/people/People.h"
#include "client/people/WordFilter.h"
#include "client/ui/DialogManager.h"
#include "engine/text/Utf16.h"

namespace zandrel {

namespace {

using Json = DataWrapper::Json;

constexpr const char* TEXT_TYPE = "Text";
constexpr const char* TEXT_TYPE_NUMBER = "0";

// A field that is missing or not a string reads as empty, so records of another shape do not throw
// here.
std::string TextOf(const Json& record, const char* name) {
    const auto found = record.find(name);
    return found != record.end() && found->is_string() ? found->get<std::string>() : "";
}

void Ban(GameManager& hub) {
    // The duration goes out in seconds: 24 hours are 24 * 3600 = 86400.
    hub.backendService->CallFunction("SetUserChatBan", {{"durationSeconds", ChatManager::TEMP_CHAT_BAN_IN_HOURS * 3600},
                                                        {"userName", hub.backendService->GetUserName()},
                                                        {"reason", "AUTO GENERATED: Excessive swearing"}});
    hub.customMetricsManager->LogEvent("chat_auto_mute");
}

void Warn(GameManager& hub) {
    hub.dialogManager->Tell("Generic/Warning", "Chat/Warning");
    hub.customMetricsManager->LogEvent("chat_auto_warning");
}

}  // namespace

ChatIO::ChatIO(GameManager& hub, std::string path, bool ignoreMutedSenders, std::uint32_t messageLimit, bool isOffline)
    : ClientManager(hub),
      Path(std::move(path)),
      _ignoreMutedSenders(ignoreMutedSenders),
      _messageLimit(messageLimit),
      _isOffline(isOffline) {}

ChatIO::~ChatIO() {
    // The listeners capture `this`, so they have to be gone before the channel is.
    UnsubscribeToMessages();
}

void ChatIO::SubscribeToMessages(bool getInitial, MessageReceivedEventHandler onMessageReceived,
                                 MessageReceivedEventHandler onMessageRemoved) {
    // A channel has one subscription at a time, and a new one replaces the old.
    UnsubscribeToMessages();
    // Offline there is no store to read from, so `getInitial` and `onMessageRemoved` have no
    // effect.
    if (_isOffline) {
        _closedCircuitCallback = std::move(onMessageReceived);
        return;
    }
    // The one who is told may end the channel.
    const auto added = [this, tell = std::move(onMessageReceived)](const std::string& key, const DataWrapper& data) {
        const auto message = TryParseMessageData(key, data);
        if (!message) return;
        const UserAccountData& account = gameManager.backendService->userAccountData;
        // Muting is looked up for each message as it arrives, so a change counts for later
        // messages without subscribing again. The path is taken from the message, which lives on
        // if the handler ends the channel.
        if (!_ignoreMutedSenders || !account.IsPlayerMuted(message->senderId)) tell(*message, message->chatPath);
    };
    const auto removed = [this, tell = std::move(onMessageRemoved)](const std::string& key, const DataWrapper& data) {
        // The handler for removals is optional, and calling an empty std::function would throw.
        // Muted senders are not filtered here, so a subscriber can be told of the removal of a
        // message it never received.
        const auto message = tell ? TryParseMessageData(key, data) : std::nullopt;
        if (message) tell(*message, message->chatPath);
    };
    listeners =
        gameManager.firebaseManager->Channels().AddChatListeners(Path, _messageLimit, getInitial, added, removed);
}

void ChatIO::UnsubscribeToMessages() {
    _closedCircuitCallback = nullptr;
    // The exchange empties `listeners`, so a second call, such as the one from the destructor,
    // does not remove the same ones twice.
    gameManager.firebaseManager->Channels().RemoveChatListeners(std::exchange(listeners, {}));
}

std::string ChatIO::Censor(const std::string& message) const {
    // The length is given in UTF-16 units and not in bytes: "é" has two bytes in UTF-8 but counts
    // as 1.
    return gameManager.people->wordFilter->FilterText(message, false, false, ToUtf16(message).size(), "***");
}

std::optional<ChatMessage> ChatIO::TryParseMessageData(const std::string& key, const DataWrapper& data) const {
    const Json record = data.BaseData();
    const std::string type = TextOf(record, "messageType");
    const bool isComplete = record.contains("timestamp") && record["timestamp"].is_number_integer() &&
                            record.contains("message") && record["message"].is_string();
    // Without a whole-number timestamp, a message string and a known type the record is skipped.
    // Missing sender fields are tolerated and stay empty.
    if (!isComplete || (type != TEXT_TYPE && type != TEXT_TYPE_NUMBER)) return std::nullopt;
    const std::string message = TextOf(record, "message");
    return ChatMessage{.key = key,
                       .chatPath = Path,
                       .timestamp = record["timestamp"],
                       .message = message,
                       .censoredMessage = Censor(message),
                       .senderId = TextOf(record, "senderId"),
                       .senderUsername = TextOf(record, "senderUsername")};
}

void ChatIO::SendMessage(const std::string& message, std::function<void(bool)> answered) {
    const DrovanBackendService& backend = *gameManager.backendService;
    const std::int64_t now = gameManager.timeManager->UnixSecondsNow();
    // Kept as a local because `this` may be gone by the time the hub is needed again.
    GameManager& hub = gameManager;
    // Works on a copy, as the handler may unsubscribe or destroy the channel and so clear the
    // stored function while it runs. The path is copied below for the same reason.
    if (const MessageReceivedEventHandler tell = _closedCircuitCallback) {
        tell({.timestamp = now,
              .message = message,
              .censoredMessage = Censor(message),
              .senderId = backend.GetPlayerID(),
              .senderUsername = backend.GetUserName()},
             std::string(Path));
        CheckForSwearsAndPunish(hub, message);
        if (answered) answered(true);
        return;
    }
    // The names must match those that TryParseMessageData reads, or the sender's own message would
    // be dropped when it comes back.
    const Json record{{"timestamp", now},
                      {"message", message},
                      {"messageType", TEXT_TYPE},
                      {"senderId", backend.GetPlayerID()},
                      {"senderUsername", backend.GetUserName()}};
    // Captures the hub but not `this`, so the answer can arrive after the channel has gone. An
    // empty key means that sending failed, and such a message is not counted for rude words.
    hub.firebaseManager->Channels().PushChatMessage(Path, record, [&hub, message, answered](const std::string& key) {
        if (!key.empty()) CheckForSwearsAndPunish(hub, message);
        if (answered) answered(!key.empty());
    });
}

bool ChatIO::CheckForSwearsAndPunish(GameManager& hub, const std::string& message) {
    const People& people = *hub.people;
    if (!people.wordFilter->ContainsSwears(message)) return false;
    // A message counts once, however many rude words it has.
    const int count = people.chatManager->IncrementSwearsThisSession();
    // Compares for equality, so the ban comes exactly at the 20th message and the warning at the
    // 5th. The 6th or the 21st sets off nothing.
    if (count == ChatManager::SWEARS_NEEDED_FOR_CHAT_BAN) Ban(hub);
    if (count == ChatManager::SWEARS_NEEDED_FOR_WARNING) Warn(hub);
    return count == ChatManager::SWEARS_NEEDED_FOR_CHAT_BAN;
}

}  // namespace zandrel
