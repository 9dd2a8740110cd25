/*
 * Carries one signed-in player's inbox, presence, document updates and chat over a shared
 * RealtimeDatabase. `Start` sets the user whose id goes into the paths and opens the connection;
 * each time it stands, `Register` writes the presence anew. Document and chat callbacks are looked
 * up by path or id when news arrives, so news for an ended entry is dropped. `Stop` forgets the
 * user and the listeners before it closes the database.
 */
#include "accounts/DatabaseChannels.h"

#include <algorithm>
#include <array>
#include <stdexcept>
#include <string_view>
#include <utility>

#include "core/Clock.h"
#include "core/LoggerBase.h"

namespace zandrel {

namespace {

constexpr std::string_view ACTIVITY_PREFIX = "StatusActivity/";
// In the order of StatusActivity, since the enum's value is the index here. An activity added to
// the enum alone would read past the end.
constexpr std::array<const char*, 6> ACTIVITIES{"Lobby",           "Playing", "ChoosingCharacter",
                                                "ChoosingAbility", "Loading", "InMenus"};

std::string StatusPath(const std::string& userID) {
    return "connection_status/" + userID;
}

// A text keeps its JSON quotes, so even an empty one is two characters long. An empty result
// therefore means that there is no value.
std::string Text(const RealtimeDatabase::Json& value) {
    return value.is_null() ? "" : value.dump();
}

}  // namespace

std::string StatusActivityToLocString(StatusActivity activity) {
    return std::string(ACTIVITY_PREFIX) + ACTIVITIES[static_cast<std::size_t>(activity)];
}

// The prefix belongs to the match: "StatusActivity/Loading" is found at index 4 and gives Loading,
// while "Loading" alone ends as Lobby.
StatusActivity ActivityLocStringToStatusActivity(const std::string& text) {
    for (std::size_t index = 0; index < ACTIVITIES.size(); ++index) {
        if (text == std::string(ACTIVITY_PREFIX) + ACTIVITIES[index]) return static_cast<StatusActivity>(index);
    }
    return StatusActivity::Lobby;
}

DatabaseChannels::DatabaseChannels(RealtimeDatabase& databaseToUse, const Clock& clockToUse, LoggerBase& log)
    : database(databaseToUse),
      clock(clockToUse),
      logger(log),
      connection(database.ConnectionChanged.Subscribe([this](bool isConnected) {
          if (isConnected) Register();
          OnDatabaseConnectionChanged.Raise(isConnected);
      })) {
    activity = StatusActivityToLocString(StatusActivity::Lobby);
}

void DatabaseChannels::Start(const std::string& userID) {
    user = userID;
    database.Open();
}

/// The end of the connection takes the player offline, as `Register` has asked for. By now nobody may be signed in any
/// more who could do it.
void DatabaseChannels::Stop() {
    user.clear();
    friends.clear();
    pathListeners.clear();
    chatListeners.clear();
    handledMessages.clear();
    database.Close();
}

void DatabaseChannels::StopOnlinePresence(std::function<void()> done) {
    // Both are read before `Stop`, which clears the user that the path is built from and closes
    // the connection. Without a connection `done` comes at once.
    const bool wasSeen = database.IsConnected();
    const std::string instance = OwnInstance();
    Stop();
    wasSeen ? TakeOut(instance, done) : done();
}

void DatabaseChannels::Unregister(const std::function<void()>& done) {
    database.IsConnected() ? TakeOut(OwnInstance(), done) : done();
}

void DatabaseChannels::TakeOut(const std::string& instance, const std::function<void()>& done) {
    // The entry goes first, and the removal arranged for a disconnect is cancelled afterwards,
    // whatever came of the first step. The other way round, a break in between could leave the
    // entry behind.
    database.Remove(instance,
                    [this, instance, done](bool) { database.CancelOnDisconnect(instance, [done](bool) { done(); }); });
}

std::string DatabaseChannels::OwnInstance() const {
    return StatusPath(user) + "/instances/" + database.clientInstanceId;
}

/// After each break anew: the server took the player offline meanwhile.
void DatabaseChannels::Register() {
    if (!database.IsConnected()) return;
    const std::string instance = OwnInstance();
    // The removal is arranged before the entry exists, so that a break cannot leave an entry which
    // nobody takes away. `who` keeps the player who asked: if somebody else, or nobody, is there
    // when the answer comes, nothing is written.
    database.RemoveOnDisconnect(instance, [this, instance, who = user](bool isAccepted) {
        if (!isAccepted || who != user) return;
        database.Set(instance, {{"timestamp", RealtimeDatabase::ServerTime()}});
        database.Update(StatusPath(user), {{"activity", activity}});
    });
}

void DatabaseChannels::SetOnlineStatusActivity(StatusActivity newActivity) {
    activity = StatusActivityToLocString(newActivity);
    if (database.IsConnected()) database.Update(StatusPath(user), {{"activity", activity}});
}

void DatabaseChannels::StartRealtimeMessageListener() {
    database.Listen("messages/" + user,
                    [this](auto, const std::string&, const Json& messages) { TakeInbox(messages); });
}

void DatabaseChannels::TakeInbox(const Json& messages) {
    if (!messages.is_object() || messages.empty()) {
        // An empty inbox shows that the removals have arrived, so the keys need not be remembered
        // any longer.
        handledMessages.clear();
        return;
    }
    Json taken = Json::object();
    for (const auto& [key, message] : messages.items()) {
        taken[key] = nullptr;  // also again, since an earlier removal may have failed
        // The key is noted before the message is taken, so one that throws is logged once and not
        // tried again. With a handled before and b new, only b is taken, but both are removed.
        if (handledMessages.insert(key).second) {
            try {
                TakeMessage(message);
            } catch (const std::exception& error) {
                logger.Error("Error processing message: {0}\n{1}", Text(message), error.what());
            }
        }
    }
    // In an update null deletes a key: {"a": null, "b": null} removes these two and leaves what
    // arrived meanwhile.
    database.Update("messages/" + user, taken);
}

void DatabaseChannels::TakeMessage(const Json& message) {
    // What is thrown here ends in the catch of `TakeInbox`, as does the type error of a messageID
    // that is no text. The messages after it are still taken.
    if (!message.contains("messageID")) throw std::runtime_error("No messageID present in message from Firebase");
    if (!message.contains("data")) throw std::runtime_error("No data present in message from Firebase");
    if (!OnMessageReceived.HasListeners()) {
        logger.Error("Message received but was not processed: {0}", message["messageID"].dump());
    }
    OnMessageReceived.Raise({message["messageID"].get<std::string>(), DataWrapper(message["data"], &logger)});
}

int DatabaseChannels::AddOnlineStatusListener(const std::string& userID) {
    return database.Listen(StatusPath(userID), [this, userID](auto, const std::string&, const Json& status) {
        const Json data{{"playerId", userID}, {"onlineStatus", Text(status)}};
        OnMessageReceived.Raise({"UserOnlineStatusChanged", DataWrapper(data, &logger)});
    });
}

void DatabaseChannels::SetFriends(const std::set<std::string>& friendIds) {
    if (user.empty() && !friendIds.empty()) {
        logger.Error("You're not logged in, shouldn't be attempting to listen for friend online states");
        return;
    }
    // Only the difference is changed: from {a, b} to {b, c}, a loses its listener, b keeps its own
    // and c gets one.
    std::erase_if(friends, [&](const auto& followed) {
        if (friendIds.contains(followed.first)) return false;
        database.Unlisten(followed.second);
        return true;
    });
    for (const std::string& id : friendIds) {
        if (!friends.contains(id)) friends.emplace(id, AddOnlineStatusListener(id));
    }
}

int DatabaseChannels::AddDatabaseUpdateListener(const std::string& path, SnapshotCallback onUpdate) {
    const auto [listeners, isFirst] = pathListeners.try_emplace(path);
    // Stored before listening, so that a value which comes during `Listen` already finds its
    // callback. Ids rise from 1, and the map's order by id is the order of the calls.
    listeners->second.callbacks.emplace(++lastPathCallback, std::move(onUpdate));
    if (isFirst) {
        logger.Info("Adding listener to path: {0}", path);
        listeners->second.listener = database.Listen(
            path, [this, path](auto, const std::string&, const Json& value) { TellPath(path, Text(value)); });
    }
    return lastPathCallback;
}

/// Each of them for itself. Whoever is told may add or remove some.
void DatabaseChannels::TellPath(const std::string& path, const std::string& value) {
    const auto listeners = pathListeners.find(path);
    if (listeners == pathListeners.end()) return;
    // A copy, as a callback that adds or removes one would change the map under the loop. Hence
    // one that is removed during this round still hears the value.
    const std::map<int, SnapshotCallback> callbacks = listeners->second.callbacks;
    for (const auto& [id, callback] : callbacks) {
        Guard(logger, "DatabaseChannels, an update of " + path,
              [&callback = callback, &path, &value] { callback(path, value); });
    }
}

void DatabaseChannels::RemoveDatabaseUpdateListener(const std::string& path, int id) {
    const auto listeners = pathListeners.find(path);
    if (listeners == pathListeners.end()) {
        logger.Error("Could not find database listener to remove. Path: {0}", path);
        return;
    }
    // An unknown id erases nothing. The database listener is shared, so it ends with the last
    // callback of the path and not before.
    listeners->second.callbacks.erase(id);
    if (!listeners->second.callbacks.empty()) return;
    logger.Info("Removing listener from path: {0}", path);
    database.Unlisten(listeners->second.listener);
    pathListeners.erase(listeners);
}

std::vector<int> DatabaseChannels::AddChatListeners(const std::string& path, std::uint32_t limit, bool getInitial,
                                                    MessageDataEventHandler onAdded,
                                                    MessageDataEventHandler onRemoved) {
    // Two ids stand for one database listener: the first call gives {0, 1}, the next {2, 3}.
    const int added = nextChatListener++;
    const int removed = nextChatListener++;
    const auto tell = [this, added, removed](RealtimeDatabase::News news, const std::string& key, const Json& message) {
        const auto told = chatListeners.find(news == RealtimeDatabase::News::REMOVED ? removed : added);
        if (told == chatListeners.end()) return;
        const MessageDataEventHandler handler = told->second.handler;  // may end itself
        if (handler) handler(key, DataWrapper(message, &logger));
    };
    const auto from = getInitial ? std::nullopt : std::optional(clock.GetUnixTime());
    const int listener = database.ListenToChildren(path, limit, from, tell);
    chatListeners[added] = {listener, std::move(onAdded)};
    chatListeners[removed] = {listener, std::move(onRemoved)};
    return {added, removed};
}

void DatabaseChannels::RemoveChatListeners(const std::vector<int>& ids) {
    for (const int id : ids) {
        // Extracting first keeps the entry out of the search below. With 0 and 1 on one listener,
        // removing 0 leaves it to 1, and removing 1 ends it. Unknown ids are passed over.
        const auto ended = chatListeners.extract(id);
        if (!ended) continue;
        const int listener = ended.mapped().listener;
        const bool isUsed =
            std::ranges::any_of(chatListeners, [&](const auto& other) { return other.second.listener == listener; });
        if (!isUsed) database.Unlisten(listener);
    }
}

void DatabaseChannels::DatabaseSet(const std::string& path, const Json& data, RealtimeDatabase::Written written) {
    database.Set(path, data, std::move(written));
}

void DatabaseChannels::PushChatMessage(const std::string& path, const Json& data,
                                       std::function<void(const std::string&)> pushed) {
    if (user.empty()) {
        logger.Error("Cannot push message to database if unauthenticated");
        pushed("");
        return;
    }
    // Up to three writes follow each other, since the last one needs both keys: the message, its
    // copy among the sender's recent ones, and a record with the paths of both. `who` keeps the
    // sender, even if the user changes before the answers come.
    database.Push(path, data, [this, path, data, who = user, pushed = std::move(pushed)](const std::string& key) {
        if (!key.empty()) {
            const std::string recent = "chat/recentPlayerMessages/" + who;
            database.Push(recent, data, [this, path, key, recent](const std::string& recentKey) {
                if (recentKey.empty()) return;
                database.Set("chat/chatTimes/" + key, {{"fullPath", path + "/" + key},
                                                       {"recentMessageFullPath", recent + "/" + recentKey},
                                                       {"timestamp", clock.GetUnixTime()}});
            });
        }
        // Depends on the first write alone; the copy and the record may still be under way or
        // fail.
        pushed(key);
    });
}

}  // namespace zandrel
