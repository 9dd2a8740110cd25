#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "backend/Calendar.h"
#include "backend/Request.h"
#include "backend/accounts/SignIns.h"
#include "backend/live/EventStream.h"
#include "backend/live/Nodes.h"

namespace zandrel {

class Changes;
class Clock;

/// Values by path that clients listen to: their inbox, who is online, what a team has chosen. What has changed is told
/// once it is on the disk.
class LiveDatabase {
public:
    LiveDatabase(Store& keptTables, const Calendar& days, const Clock& time)
        : nodes(keptTables), calendar(days), clock(time) {}

    Json Read(const std::string& path) const { return nodes.Read(path); }
    void Write(const std::string& path, const Json& value);

    /// Puts a message into a player's inbox, from where the client takes it once.
    void Push(const std::string& uid, const std::string& messageID, const Json& data);

    /// Greater than all before it. Of two answers about the same thing, the one with the greater number knows more.
    std::int64_t NewEdition();

    struct Kept {
        std::size_t most;
        std::int64_t days;
        std::size_t mostBytes = SIZE_MAX;
    };
    /// Adds a child under a key of its own, which is the last one there, and lets go of the oldest. Answers the key.
    std::string Append(const std::string& path, const Json& value, Kept kept);
    /// Removes what `Append` added to any chat so many days ago, some of it in each call. What was added while the
    /// clock was far ahead is as if it had been added now, or else it would stand behind all that follows.
    void TidyChat(std::int64_t days);

    // --- Who is online ---------------------------------------------------------------------------------------------

    bool IsOnline(const std::string& uid) const;
    std::set<std::string> WhoIsOnline() const;
    /// UTC milliseconds; 0 for who was never seen.
    std::int64_t LastChange(const std::string& uid) const;
    /// Who does something is here, though a slow line may still keep them from being online.
    void NoteSeen(const std::string& uid);
    /// After a change of a user's instances.
    void UpdatePresence(const std::string& uid);
    /// Once a minute. Should the program end now, it will know when they were last seen.
    void NoteWhoIsOnline();

    // --- Listening -------------------------------------------------------------------------------------------------

    /// What is at a path is the same for all who may see it.
    struct Reader {
        std::function<bool(const std::string& uid, const std::string& path)> maySee;
        std::function<Json(const std::string& path)> read;
    };

    /// What somebody wants to hear of.
    struct Question {
        std::string path;
        /// So many of the newest children, each by itself, instead of the value as a whole. One user can follow 2,000.
        std::size_t numChildren = 0;
        std::int64_t from = 0;        // Unix seconds; children that are older are left out
        std::set<std::string> known;  // the keys of those that the client has already
    };

    /// A stream that a client had before ends. Its listeners and rules for a lost connection go on for 10 seconds. When
    /// all places are taken, the address with most of them gives one up, that of its youngest account, unless the
    /// caller's has nearly as many.
    std::shared_ptr<EventStream> Open(const SignIns::User& user, const std::string& client, const std::string& address);
    void Closed(const EventStream& stream);
    /// The client runs. One that has said so once is gone when it says so no more.
    void TakeSign(const SignIns::User& user, const std::string& client);
    /// Also one that was lost just now.
    std::ptrdiff_t NumClientsOf(const std::string& uid) const;
    bool HasClient(const std::string& uid, const std::string& client) const {
        return clients.contains(uid + "/" + client);
    }
    void Listen(const SignIns::User& user, const std::string& client, int id, Question question);
    /// Who was refused some children may see them now that the account is another one.
    void AskAgain(const std::string& uid);
    void Unlisten(const SignIns::User& user, const std::string& client, int id);
    /// Removes the path once the client is gone.
    void OnDisconnect(const SignIns::User& user, const std::string& client, const std::string& path, bool cancel);
    void EndStreams(const std::function<bool(const SignIns::User&)>& areOver);

    /// Tells the listeners what was written since the last time, or forgets it when it was taken back.
    void Announce(const Reader& reader);
    void Forget();
    /// Lets go of the clients that have been away for long; gives their users.
    std::vector<std::string> DropLostClients();

private:
    struct Listener {
        Question question;
        bool isRefused = false;
        std::optional<std::size_t> lastValue;  // its hash; of children the keys are kept, in the question
    };
    struct Client {
        SignIns::User user;
        std::string address;
        std::shared_ptr<EventStream> stream;
        std::map<int, Listener> listeners;
        std::vector<std::string> pathsToRemove;
        double awaySince = -1;  // below 0 while the stream is open
        double lastSign = -1;   // below 0 before the first one
    };

    /// One of a client's listeners, by its id.
    using Place = std::pair<Client*, int>;

    /// What is told at a path: read once, and written once, for all who listen there.
    struct Shown {
        Json value;
        std::string text;  // empty until somebody wants the value as a whole
        std::size_t hash = 0;
    };
    Shown& Show(const std::string& path, const Reader& reader);

    bool IsLost(const Client& client) const;
    static std::string KeyOf(const SignIns::User& user, const std::string& client) { return user.uid + "/" + client; }
    Client& Find(const SignIns::User& user, const std::string& client);
    void MakePlaceFor(const std::string& address);
    void Drop(Client& client, int id);
    void StopHearing(Place place, const std::string& path);
    std::size_t NumChildrenFollowedBy(const std::string& uid) const;
    void FindConcerned(const std::string& path, std::set<Place>& found) const;
    void Tell(Client& client, int id, const Reader& reader);
    void Refuse(Client& client, int id);
    static void TellValue(EventStream& stream, int id, Listener& listener, Shown& there);
    static void TellChildren(EventStream& stream, int id, Question& question, const Json& children);
    std::string NewKey();

    Nodes nodes;
    const Calendar& calendar;
    const Clock& clock;
    std::map<std::string, Client> clients;
    std::map<std::string, std::set<Place>> hearing;  // by path
    std::set<Place> untold;                          // who has not heard anything yet
    std::vector<std::string> changedPaths;
    // While news are told:
    std::map<std::string, Shown> shown;                          // by path
    std::map<std::pair<std::string, std::string>, bool> maySee;  // by user id and path
    std::int64_t lastKeyTime = 0;
    int keysInThatTime = 0;
    std::int64_t lastEdition = 0;
};

}  // namespace zandrel
