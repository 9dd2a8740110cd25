#include "accounts/DatabaseChannels.h"

#include <array>
#include <stdexcept>
#include <string_view>
#include <utility>

#include "core/Clock.h"
#include "core/LoggerBase.h"

namespace zandrel {

namespace {

constexpr std::string_view ACTIVITY_PREFIX = "StatusActivity/";
constexpr std::array<const char*, 6> ACTIVITIES{"Lobby",           "Playing", "ChoosingCharacter",
                                                "ChoosingAbility", "Loading", "InMenus"};

std::string StatusPath(const std::string& userID) {
    return "connection_status/" + userID;
}

std::string Text(const RealtimeDatabase::Json& value) {
    return value.is_null() ? "" : value.dump();
}

}  // namespace

std::string StatusActivityToLocString(StatusActivity activity) {
    return std::string(ACTIVITY_PREFIX) + ACTIVITIES[static_cast<std::size_t>(activity)];
}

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
    handledMessages.clear();
    database.Close();
}

/// After each break anew: the server took the player offline meanwhile.
void DatabaseChannels::Register() {
    const std::string instance = StatusPath(user) + "/instances/" + database.clientInstanceId;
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

void DatabaseChannels::StartInbox() {
    database.Listen("messages/" + user,
                    [this](auto, const std::string&, const Json& messages) { TakeInbox(messages); });
}

void DatabaseChannels::TakeInbox(const Json& messages) {
    if (!messages.is_object() || messages.empty()) {
        handledMessages.clear();
        return;
    }
    Json taken = Json::object();
    for (const auto& [key, message] : messages.items()) {
        taken[key] = nullptr;  // also again, since an earlier removal may have failed
        if (handledMessages.insert(key).second) {
            Guard(logger, "DatabaseChannels.TakeMessage", [&] { TakeMessage(message); });
        }
    }
    database.Update("messages/" + user, taken);
}

void DatabaseChannels::TakeMessage(const Json& message) {
    if (!message.contains("messageID")) throw std::runtime_error("No messageID present in message from Firebase");
    if (!message.contains("data")) throw std::runtime_error("No data present in message from Firebase");
    OnMessageReceived.Raise({message["messageID"].get<std::string>(), DataWrapper(message["data"], &logger)});
}

int DatabaseChannels::FollowFriend(const std::string& userID) {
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
    std::erase_if(friends, [&](const auto& followed) {
        if (friendIds.contains(followed.first)) return false;
        database.Unlisten(followed.second);
        return true;
    });
    for (const std::string& id : friendIds) {
        if (!friends.contains(id)) friends.emplace(id, FollowFriend(id));
    }
}

int DatabaseChannels::AddDatabaseUpdateListener(const std::string& path, SnapshotCallback onUpdate) {
    return database.Listen(path, [path, onUpdate = std::move(onUpdate)](auto, const std::string&, const Json& value) {
        onUpdate(path, Text(value));
    });
}

int DatabaseChannels::AddChatListener(const std::string& path, std::uint32_t limit, bool getInitial,
                                      MessageDataEventHandler onAdded, MessageDataEventHandler onRemoved) {
    const auto from = getInitial ? std::nullopt : std::optional(clock.UtcMilliseconds() / 1000);
    return database.ListenToChildren(path, limit, from,
                                     [this, onAdded = std::move(onAdded), onRemoved = std::move(onRemoved)](
                                         RealtimeDatabase::News news, const std::string& key, const Json& message) {
                                         const auto& handler =
                                             news == RealtimeDatabase::News::REMOVED ? onRemoved : onAdded;
                                         if (handler) handler(key, DataWrapper(message, &logger));
                                     });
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
    database.Push(path, data, [this, path, data, who = user, pushed = std::move(pushed)](const std::string& key) {
        if (!key.empty()) {
            const std::string recent = "chat/recentPlayerMessages/" + who;
            database.Push(recent, data, [this, path, key, recent](const std::string& recentKey) {
                if (recentKey.empty()) return;
                database.Set("chat/chatTimes/" + key, {{"fullPath", path + "/" + key},
                                                       {"recentMessageFullPath", recent + "/" + recentKey},
                                                       {"timestamp", clock.UtcMilliseconds() / 1000}});
            });
        }
        pushed(key);
    });
}

}  // namespace zandrel
