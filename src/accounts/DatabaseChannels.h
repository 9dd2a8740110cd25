#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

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
    /// Only that; all else goes on. `Unregister` takes them out, and tells when the server knows it or has refused.
    void Register();
    void Unregister(const std::function<void()>& done);
    /// Messages come from now on, each once.
    void StartRealtimeMessageListener();
    void Stop();
    /// Friends see at once that the player is gone. `done` comes when the server knows it or has refused.
    void StopOnlinePresence(std::function<void()> done);

    Signal<const RealtimeMessage&> OnMessageReceived;
    Signal<bool> OnDatabaseConnectionChanged;

    /// Who listens to the same path shares what comes, in the order of these calls. Only the first one hears the value
    /// that is there; the others hear nothing before it changes. Answers an id for the removal.
    int AddDatabaseUpdateListener(const std::string& path, SnapshotCallback onUpdate);
    void RemoveDatabaseUpdateListener(const std::string& path, int id);
    /// The newest messages and those that follow, or only the latter. Answers an id for each of the two handlers.
    std::vector<int> AddChatListeners(const std::string& path, std::uint32_t limit, bool getInitial,
                                      MessageDataEventHandler onAdded, MessageDataEventHandler onRemoved);
    void RemoveChatListeners(const std::vector<int>& ids);

    /// Whose presence arrives as "UserOnlineStatusChanged" messages, instead of those before.
    void SetFriends(const std::set<std::string>& friendIds);
    void SetOnlineStatusActivity(StatusActivity activity);

    void DatabaseSet(const std::string& path, const Json& data, RealtimeDatabase::Written written = {});
    /// Answers the message's key; empty on failure.
    void PushChatMessage(const std::string& path, const Json& data, std::function<void(const std::string&)> pushed);

private:
    struct PathListeners {
        int listener = 0;  // of the database
        std::map<int, SnapshotCallback> callbacks;
    };
    struct ChatListener {
        int listener = 0;
        MessageDataEventHandler handler;
    };

    std::string OwnInstance() const;
    void TakeOut(const std::string& instance, const std::function<void()>& done);
    void TellPath(const std::string& path, const std::string& value);
    void TakeInbox(const Json& messages);
    void TakeMessage(const Json& message);
    int AddOnlineStatusListener(const std::string& userID);

    RealtimeDatabase& database;
    const Clock& clock;
    LoggerBase& logger;

    std::string user;
    std::string activity;
    std::set<std::string> handledMessages;
    std::map<std::string, int> friends;  // with their listeners
    std::map<std::string, PathListeners> pathListeners;
    std::map<int, ChatListener> chatListeners;
    int lastPathCallback = 0;
    int nextChatListener = 0;
    Subscription connection;
};

}  // namespace zandrel
