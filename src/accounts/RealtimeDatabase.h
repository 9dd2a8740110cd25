#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <nlohmann/json.hpp>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "accounts/HttpCalls.h"
#include "core/Signal.h"

namespace zandrel {

class AccountSession;
class Clock;
class LoggerBase;
struct ServiceAddresses;

/// A tree of values that all clients share: each hears at once what changes where it listens. Open while somebody is
/// signed in; after a break it connects again by itself, and goes on listening.
class RealtimeDatabase {
public:
    using Json = nlohmann::ordered_json;

    enum class News { VALUE, ADDED, REMOVED };
    /// The key is that of a child; a value that is gone is null.
    using Listener = std::function<void(News news, const std::string& key, const Json& value)>;
    using Written = std::function<void(bool isWritten)>;

    RealtimeDatabase(Arrivals& arrivals, AccountSession& session, const ServiceAddresses& addresses, const Clock& clock,
                     LoggerBase& logger, std::string instanceId);

    void Open();
    /// Ends everything that was listened to.
    void Close();
    bool IsConnected() const { return isConnected; }
    Signal<bool> ConnectionChanged;

    /// The value there now, and each that follows.
    int Listen(const std::string& path, Listener listener);
    /// The newest children there now, and each that comes or goes; with `fromSeconds` only what is not older.
    int ListenToChildren(const std::string& path, std::uint32_t limit, std::optional<std::int64_t> fromSeconds,
                         Listener listener);
    void Unlisten(int id);

    /// Values for one path arrive in the order of the calls.
    void Set(const std::string& path, const Json& value, Written written = {});
    /// Changes some children; null removes one.
    void Update(const std::string& path, const Json& children, Written written = {});
    void Remove(const std::string& path, Written written = {});
    /// Answers the new child's key; empty on failure.
    void Push(const std::string& path, const Json& value, std::function<void(const std::string& key)> pushed);
    /// The server removes the value when this client is gone, until that is cancelled.
    void RemoveOnDisconnect(const std::string& path, Written written = {});
    void CancelOnDisconnect(const std::string& path, Written written = {});

    /// Tells this game from others of the same user.
    const std::string clientInstanceId;

    static Json ServerTime() { return {{".sv", "timestamp"}}; }

private:
    struct Listening {
        Json question;
        Listener listener;
        std::map<std::string, Json> children;  // that it has been told of
    };

    struct Unanswered {
        std::string operation;
        Json question;
        std::function<void(bool, const Json&)> answered;
        int connection;  // on which it was asked, and which ends it
        double askedAgainAt;
    };

    int Add(Json question, Listener listener);
    void SendListen(const Listening& listening);
    void TellChild(Listening& listening, bool isNew, const std::string& key, const Json& value);
    void Ask(const std::string& operation, const Json& question, std::function<void(bool, const Json&)> answered);
    void AskAgain();
    void Write(const std::string& operation, const Json& question, Written written);
    void WriteInTurn(const std::string& operation, const Json& question, Written written);
    void SendNextWrite(const std::string& path);
    void Connect();
    void Disconnect();
    void Step();
    void TakePart(std::string_view part);
    void ReadNews();
    void TakeNews(const Json& news);

    HttpClient streams;  // of its own: an answer without an end would hold up others
    AccountSession& session;
    const ServiceAddresses& addresses;
    const Clock& clock;
    LoggerBase& logger;

    bool isOpen = false;
    bool isConnected = false;
    int numConnections = 0;  // so far
    Pending<HttpReply> stream;
    std::string unread;  // of the stream
    double lastHeard = 0;
    double connectsAt = 0;
    double pause = 0;  // before the next try
    /// By the path that is being written: what has to wait, since requests can overtake each other.
    std::map<std::string, std::deque<std::function<void()>>> waitingWrites;
    std::vector<Unanswered> unanswered;
    std::map<int, Listening> listeners;
    int lastId = 0;
    Subscription steps;
};

}  // namespace zandrel
