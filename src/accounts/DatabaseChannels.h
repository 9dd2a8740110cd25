#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <set>
#include <string>

#include "accounts/DataWrapper.h"
#include "accounts/RealtimeDatabase.h"
#include "core/Signal.h"

namespace zandrel {

/// What somebody is doing right now, as friends read it.
enum class StatusActivity { Lobby, Playing, ChoosingCharacter, ChoosingAbility, Loading, InMenus };

/// Its form in the database, which is also the id of the text that players read.
std::string StatusActivityToLocString(StatusActivity activity);
/// `Lobby` for what is no activity.
StatusActivity ActivityLocStringToStatusActivity(const std::string& text);

/// A message that the backend put into the player's inbox.
struct RealtimeMessage {
    std::string messageID;
    DataWrapper data;
};

/// What one signed-in player shares through the database: an inbox, being online, documents, chat. All of it ends
/// before somebody else is there.
class DatabaseChannels {
public:
    using Json = RealtimeDatabase::Json;
    /// The value as JSON; empty when there is none.
    using SnapshotCallback = std::function<void(const std::string& path, const std::string& jsonValue)>;
    using MessageDataEventHandler = std::function<void(const std::string& messageKey, const DataWrapper& message)>;

    DatabaseChannels(RealtimeDatabase& database, const Clock& clock, LoggerBase& logger);

    /// Friends see the player from now on.
    void Start(const std::string& userID);
    /// Messages come from now on, each once.
    void StartInbox();
    void Stop();

    Signal<const RealtimeMessage&> OnMessageReceived;
    Signal<bool> OnDatabaseConnectionChanged;

    /// Answers an id for `RemoveListener`.
    int AddDatabaseUpdateListener(const std::string& path, SnapshotCallback onUpdate);
    /// The newest messages and those that follow, or only the latter.
    int AddChatListener(const std::string& path, std::uint32_t limit, bool getInitial, MessageDataEventHandler onAdded,
                        MessageDataEventHandler onRemoved);
    void RemoveListener(int id) { database.Unlisten(id); }

    /// Whose presence arrives as "UserOnlineStatusChanged" messages, instead of those before.
    void SetFriends(const std::set<std::string>& friendIds);
    void SetOnlineStatusActivity(StatusActivity activity);

    void DatabaseSet(const std::string& path, const Json& data, RealtimeDatabase::Written written = {});
    /// Answers the message's key; empty on failure.
    void PushChatMessage(const std::string& path, const Json& data, std::function<void(const std::string&)> pushed);

private:
    void Register();
    void TakeInbox(const Json& messages);
    void TakeMessage(const Json& message);
    int FollowFriend(const std::string& userID);

    RealtimeDatabase& database;
    const Clock& clock;
    LoggerBase& logger;

    std::string user;
    std::string activity;
    std::set<std::string> handledMessages;
    std::map<std::string, int> friends;  // with their listeners
    Subscription connection;
};

}  // namespace zandrel
