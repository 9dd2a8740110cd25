/*
 * Stores values by path and tells clients about changes over their streams. `Write` notes each
 * changed path and `Listen` each new listener; nothing is sent until `Announce` gathers whom these
 * concern and tells each one once. After a batch of writes the caller has to call `Announce` when
 * they hold, or `Forget` when they were taken back. A listener is known by a pointer to its client
 * and an id, in `hearing` and `untold` as well as in the client itself, so the three have to be
 * changed together, and a client may only be erased once its listeners are dropped.
 */
#include "backend/live/LiveDatabase.h"

#include <algorithm>

#include "backend/Times.h"
#include "backend/live/Paths.h"
#include "core/Clock.h"
#include "core/Format.h"
#include "system/Secure.h"

namespace zandrel {

namespace {

constexpr std::size_t MOST_STREAMS = 500;  // each holds a thread for as long as it lasts
constexpr std::size_t MOST_LISTENERS = 300;
constexpr std::ptrdiff_t MOST_ALIKE = 4;    // a friend in the team is listened to twice, and while it changes again
constexpr std::ptrdiff_t MOST_CLIENTS = 4;  // of one user
constexpr std::size_t MOST_CHILDREN = 2000;
/// Others can fill an inbox, which is read as a whole at each message.
constexpr LiveDatabase::Kept MESSAGES_KEPT{.most = 200, .days = 7, .mostBytes = 256U << 10U};
constexpr double SECONDS_UNTIL_GONE = 10;
constexpr double LONGEST_SILENCE = 15;  // clients give a sign every 5 s

// Twelve hex digits with zeros in front, so that the order of the texts is that of the times: 255
// becomes "0000000000ff".
std::string KeyAt(std::int64_t time) {
    return Format("{0:012x}", time);
}

}  // namespace

void LiveDatabase::Write(const std::string& path, const Json& value) {
    nodes.Write(path, value);
    changedPaths.push_back(path);
}

// Keys sort by time, also within a millisecond and after a clock went back.
std::string LiveDatabase::NewKey() {
    const std::int64_t now = clock.UtcMilliseconds();
    // This has to be compared before `lastKeyTime` moves on. If the last key was made at 1000 and
    // the clock now says 990, the time stays 1000 and the count goes from 0 to 1, so the new key
    // begins with "0000000003e8" and "0001" and sorts behind the last one. The random end does not
    // matter for the order.
    keysInThatTime = now > lastKeyTime ? 0 : keysInThatTime + 1;
    lastKeyTime = std::max(now, lastKeyTime);
    return KeyAt(lastKeyTime) + Format("{0:04x}", keysInThatTime) + ToHex(SecureBytes(4));
}

void LiveDatabase::Push(const std::string& uid, const std::string& messageID, const Json& data) {
    Append(PathOf(MESSAGES, uid), {{"messageID", messageID}, {"data", data}}, MESSAGES_KEPT);
}

std::int64_t LiveDatabase::NewEdition() {
    // Usually the time itself. When the last edition was 1000 and the clock says 1000 or 900, the
    // answer is 1001.
    return lastEdition = std::max(lastEdition + 1, clock.UtcMilliseconds());
}

std::string LiveDatabase::Append(const std::string& path, const Json& value, Kept kept) {
    // Only the time part of a key, which sorts before any whole key made in that same millisecond.
    // Children are compared with it by their full paths.
    const std::string oldest = path + "/" + KeyAt(calendar.Now().earliest - kept.days * MS_PER_DAY);
    const std::vector<Nodes::Written> children = nodes.ListBelow(path);
    // The new child is counted before it is there, in number and in bytes, so the limits hold
    // after it is added.
    std::size_t count = children.size() + 1;
    std::size_t bytes = value.dump().size();
    for (const auto& child : children)
        bytes += child.size;
    for (const auto& [child, size] : children) {
        // Children have to come oldest first: the loop ends at the first that is young enough
        // while both totals fit. With 200 kept and 200 there, the count starts at 201 and one
        // child goes. A value that is larger than `mostBytes` by itself empties the rest and is
        // still added.
        if (child >= oldest && count <= kept.most && bytes <= kept.mostBytes) break;
        // This path need not be noted as changed: the new child is written below the same parent,
        // and that reaches whoever listens there.
        nodes.Write(child, nullptr);
        --count;
        bytes -= size;
    }
    std::string key = NewKey();
    Write(path + "/" + key, value);
    return key;
}

void LiveDatabase::TidyChat(std::int64_t days) {
    constexpr std::int64_t MOST_AT_ONCE = 500;
    const Calendar::Span now = calendar.Now();
    const std::int64_t tomorrow = now.latest + MS_PER_DAY;
    // Otherwise `NewKey` would hold on to the time far ahead, and the messages moved below would
    // get such keys again.
    if (lastKeyTime > tomorrow) lastKeyTime = 0;
    const std::string oldest = KeyAt(now.earliest - days * MS_PER_DAY);
    for (const std::string& path : nodes.ListChatOutside(oldest, KeyAt(tomorrow), MOST_AT_ONCE)) {
        const std::size_t key = path.rfind('/') + 1;
        // The listed paths lie on either side of the span. Those ahead of it are copied under a
        // new key first; those that are too old are only removed.
        if (std::string_view(path).substr(key) > KeyAt(tomorrow)) {
            Json value = nodes.Read(path);
            // In Unix seconds, which `TellChildren` compares with the `from` of a question.
            if (value.contains("timestamp")) value["timestamp"] = clock.GetUnixTime();
            Write(path.substr(0, key) + NewKey(), value);
        }
        Write(path, nullptr);
    }
}

// --- Who is online -------------------------------------------------------------------------------------------------

bool LiveDatabase::IsOnline(const std::string& uid) const {
    return nodes.Read(PathOf(PRESENCE, uid) + "/state") == "online";
}

std::int64_t LiveDatabase::LastChange(const std::string& uid) const {
    const Json time = nodes.Read(PathOf(PRESENCE, uid) + "/last_changed");
    return time.is_null() ? 0 : time.get<std::int64_t>();
}

void LiveDatabase::NoteSeen(const std::string& uid) {
    // While somebody is online, the time of their last switch is left alone.
    if (!IsOnline(uid)) Write(PathOf(PRESENCE, uid) + "/last_changed", clock.UtcMilliseconds());
}

void LiveDatabase::UpdatePresence(const std::string& uid) {
    const std::string path = PathOf(PRESENCE, uid);
    const bool isOnline = !nodes.Read(path + "/instances").is_null();
    // A second device that comes or goes changes nothing here, so `last_changed` remains the time
    // of the real switch and friends are not told again.
    if (isOnline == IsOnline(uid)) return;
    Write(path + "/state", isOnline ? "online" : "offline");
    Write(path + "/last_changed", clock.UtcMilliseconds());
    // Written past `changedPaths`, so no listener is told.
    nodes.Write(PathOf(LAST_SEEN, uid), clock.UtcMilliseconds());
}

std::set<std::string> LiveDatabase::WhoIsOnline() const {
    std::set<std::string> users;
    for (const auto& [key, client] : clients) {
        if (IsOnline(client.user.uid)) users.insert(client.user.uid);
    }
    return users;
}

void LiveDatabase::NoteWhoIsOnline() {
    for (const std::string& uid : WhoIsOnline())
        nodes.Write(PathOf(LAST_SEEN, uid), clock.UtcMilliseconds());
}

// --- Listening -----------------------------------------------------------------------------------------------------

std::shared_ptr<EventStream> LiveDatabase::Open(const SignIns::User& user, const std::string& client,
                                                const std::string& address) {
    const std::string key = KeyOf(user, client);
    // Only a new client counts against the limit. One that is known already may come back even
    // when its user has the most allowed.
    if (!clients.contains(key) && NumClientsOf(user.uid) >= MOST_CLIENTS) {
        throw RequestError(429, "Backend/TooOften");
    }
    const auto known = clients.find(key);
    // A client whose stream is still open takes over its own place. This comes before the entry is
    // made, since a fresh one looks open but has no stream yet, and `MakePlaceFor` would count it
    // and might try to close it. A refusal also leaves no empty entry behind.
    if (known == clients.end() || known->second.awaySince >= 0) MakePlaceFor(address);
    Client& entry = clients[key];
    if (entry.stream) entry.stream->Close();
    entry.user = user;
    entry.address = address;
    entry.stream = std::make_shared<EventStream>();
    while (!entry.listeners.empty())  // the client repeats them
        Drop(entry, entry.listeners.begin()->first);
    // The new stream is open and has given no sign yet, so neither limit in `IsLost` runs.
    // `pathsToRemove` is kept from before.
    entry.awaySince = entry.lastSign = -1;
    entry.stream->Add(R"({"event":"ready"})");
    return entry.stream;
}

void LiveDatabase::MakePlaceFor(const std::string& address) {
    std::map<std::string, std::vector<Client*>> open;  // by address
    std::size_t numOpen = 0;
    for (auto& [key, client] : clients) {
        if (client.awaySince >= 0) continue;
        open[client.address].push_back(&client);
        ++numOpen;
    }
    if (numOpen < MOST_STREAMS) return;
    // The address with the most open streams. If it has 10 and the caller's has 8, it gives one up
    // and both end with 9; if the caller's has 9 already, the caller is refused. Looking up the
    // caller's address may add an empty entry, which leaves this reference valid.
    const auto& most =
        std::ranges::max_element(open, {}, [](const auto& entry) { return entry.second.size(); })->second;
    // With one place less between them they would take it from each other by turns.
    if (most.size() < open[address].size() + 2) throw RequestError(429, "Backend/TooOften");
    Client& youngest = **std::ranges::max_element(most, {}, [](const Client* client) { return client->user.number; });
    youngest.stream->Close();
    // Set at once, so that the place is free for the next count. The entry itself, with its
    // listeners, stays until `DropLostClients` takes it.
    youngest.awaySince = clock.Seconds();
}

std::ptrdiff_t LiveDatabase::NumClientsOf(const std::string& uid) const {
    return std::ranges::count_if(clients, [&](const auto& entry) { return entry.second.user.uid == uid; });
}

void LiveDatabase::Closed(const EventStream& stream) {
    for (auto& [key, client] : clients) {
        // A stream that `Open` has replaced matches no client any more, so its late end does not
        // mark the new one as away.
        if (client.stream.get() == &stream) client.awaySince = clock.Seconds();
    }
}

void LiveDatabase::TakeSign(const SignIns::User& user, const std::string& client) {
    Find(user, client).lastSign = clock.Seconds();
}

LiveDatabase::Client& LiveDatabase::Find(const SignIns::User& user, const std::string& client) {
    const auto entry = clients.find(KeyOf(user, client));
    if (entry == clients.end()) throw RequestError(404, "Backend/NotFound");
    return entry->second;
}

void LiveDatabase::Listen(const SignIns::User& user, const std::string& client, int id, Question question) {
    Client& entry = Find(user, client);
    // An id that is used again replaces its listener, which must not count against the limits. If
    // they refuse the new question, the old one is gone too.
    Drop(entry, id);
    const auto isAlike = [&](const auto& known) { return known.second.question.path == question.path; };
    const bool isTooMuch = entry.listeners.size() >= MOST_LISTENERS ||
                           std::ranges::count_if(entry.listeners, isAlike) >= MOST_ALIKE ||
                           NumChildrenFollowedBy(user.uid) + question.numChildren > MOST_CHILDREN;
    if (isTooMuch) throw RequestError(429, "Backend/TooOften");
    // The path is needed here twice before the question is moved into the listener.
    hearing[question.path].emplace(&entry, id);
    // Nothing may have changed at the path, so the first value is told because of this entry, at
    // the next `Announce`.
    untold.emplace(&entry, id);
    entry.listeners[id] = {std::move(question)};
}

std::size_t LiveDatabase::NumChildrenFollowedBy(const std::string& uid) const {
    std::size_t count = 0;
    for (const auto& [key, client] : clients) {
        if (client.user.uid != uid) continue;
        for (const auto& [id, listener] : client.listeners)
            count += listener.question.numChildren;
    }
    return count;
}

void LiveDatabase::Unlisten(const SignIns::User& user, const std::string& client, int id) {
    Drop(Find(user, client), id);
}

void LiveDatabase::Drop(Client& client, int id) {
    const auto listener = client.listeners.find(id);
    if (listener == client.listeners.end()) return;
    // The path belongs to the listener, so this has to come before the listener is erased.
    StopHearing({&client, id}, listener->second.question.path);
    untold.erase({&client, id});
    client.listeners.erase(listener);
}

void LiveDatabase::StopHearing(Place place, const std::string& path) {
    const auto there = hearing.find(path);
    if (there == hearing.end()) return;
    there->second.erase(place);
    // Paths without listeners are not kept, or `hearing` would grow with each path ever asked
    // about.
    if (there->second.empty()) hearing.erase(there);
}

void LiveDatabase::AskAgain(const std::string& uid) {
    for (auto& [key, client] : clients) {
        if (client.user.uid != uid) continue;
        for (const auto& [id, listener] : client.listeners) {
            // Only listeners to children can be found here, as `Refuse` erases the others. The
            // next `Announce` asks for their right again.
            if (listener.isRefused) untold.emplace(&client, id);
        }
    }
}

void LiveDatabase::OnDisconnect(const SignIns::User& user, const std::string& client, const std::string& path,
                                bool cancel) {
    constexpr std::size_t MOST_RULES = 10;
    std::vector<std::string>& paths = Find(user, client).pathsToRemove;
    // Removed first, so that a path is never there twice and repeating one does not fail at the
    // limit.
    std::erase(paths, path);
    if (cancel) return;
    if (paths.size() >= MOST_RULES) throw RequestError(429, "Backend/TooOften");
    paths.push_back(path);
}

void LiveDatabase::EndStreams(const std::function<bool(const SignIns::User&)>& areOver) {
    for (auto& [key, client] : clients) {
        if (areOver(client.user)) client.stream->Close();
    }
}

void LiveDatabase::Announce(const Reader& reader) {
    std::set<Place> concerned = std::exchange(untold, {});
    for (const std::string& path : std::exchange(changedPaths, {}))
        FindConcerned(path, concerned);
    // Both hold for one round only: values and rights may have changed since the last.
    shown.clear();
    maySee.clear();
    for (const auto& [client, id] : concerned)
        Tell(*client, id, reader);
}

/// Who listens at the path, above it or below it.
void LiveDatabase::FindConcerned(const std::string& path, std::set<Place>& found) const {
    // For "a/b/c" this looks at "a" and "a/b"; the path itself and what is below it follow.
    for (std::size_t end = path.find('/'); end != std::string::npos; end = path.find('/', end + 1)) {
        const auto above = hearing.find(path.substr(0, end));
        if (above != hearing.end()) found.insert(above->second.begin(), above->second.end());
    }
    const auto here = hearing.find(path);
    if (here != hearing.end()) found.insert(here->second.begin(), here->second.end());
    // In order, "a/b0" is the first that is not below "a/b".
    const auto end = hearing.lower_bound(path + "0");
    // Starting at the slash leaves out neighbours such as "a/b-c", which sorts between "a/b" and
    // "a/b/".
    for (auto below = hearing.lower_bound(path + "/"); below != end; ++below)
        found.insert(below->second.begin(), below->second.end());
}

void LiveDatabase::Tell(Client& client, int id, const Reader& reader) {
    Listener& listener = client.listeners.at(id);
    const std::string& path = listener.question.path;
    const bool hearsChildren = listener.question.numChildren > 0;
    const auto [right, isNew] = maySee.try_emplace({client.user.uid, path});
    // Asked once in a round for each user and path, however many clients of that user listen
    // there.
    if (isNew) right->second = reader.maySee(client.user.uid, path);
    // A chat is told message by message: all of it for each new one would be hundreds of times as much.
    if (!right->second || hearsChildren != path.starts_with(CHAT)) return Refuse(client, id);
    Shown& there = Show(path, reader);
    if (hearsChildren) {
        TellChildren(*client.stream, id, listener.question, there.value);
    } else {
        TellValue(*client.stream, id, listener, there);
    }
    // `Refuse` took this listener out of `hearing`. Now that it may see the path, it goes back in
    // and hears later changes.
    if (std::exchange(listener.isRefused, false)) hearing[path].emplace(&client, id);
}

void LiveDatabase::Refuse(Client& client, int id) {
    Listener& listener = client.listeners.at(id);
    // Told once, though the question may be asked again and refused again many times.
    if (!std::exchange(listener.isRefused, true)) {
        client.stream->Add(Json{{"id", id}, {"event", "refused"}}.dump());
    }
    // Who gets a name hears the next words of a chat. Until then, nobody asks about them at each word.
    StopHearing({&client, id}, listener.question.path);
    // A refused listener to a whole value ends here and the client has to ask anew. One to
    // children stays for `AskAgain`.
    if (listener.question.numChildren == 0) client.listeners.erase(id);
}

LiveDatabase::Shown& LiveDatabase::Show(const std::string& path, const Reader& reader) {
    const auto [place, isNew] = shown.try_emplace(path);
    if (isNew) place->second.value = reader.read(path);
    return place->second;
}

void LiveDatabase::TellValue(EventStream& stream, int id, Listener& listener, Shown& there) {
    // Even null is written as "null", so an empty text can only mean that nobody has needed it in
    // this round.
    if (there.text.empty()) {
        there.text = there.value.dump();
        there.hash = std::hash<std::string>()(there.text);
    }
    // `lastValue` holds nothing at first, which equals no hash, so the first value is sent even
    // when it is null. After that an unchanged value is not sent again.
    if (std::exchange(listener.lastValue, there.hash) == there.hash) return;
    // The text is JSON already and goes in as it is, written once for all listeners.
    stream.Add(Format(R"({{"event":"value","id":{0},"value":{1}}})", id, there.text));
}

void LiveDatabase::TellChildren(EventStream& stream, int id, Question& question, const Json& children) {
    std::set<std::string> window;
    // Goes back from the newest child until enough are found. With a limit of 2, children a to d
    // and b and c known, the window is c and d: d is told as added and b as removed. When nothing
    // is there, all known keys are told as removed.
    for (auto child = children.rbegin(); child != children.rend() && window.size() < question.numChildren; ++child) {
        // A child without a timestamp counts as 0 and is left out as soon as `from` is above that.
        if (child.value().value("timestamp", std::int64_t{0}) >= question.from) window.insert(child.key());
    }
    for (const std::string& key : window) {
        if (question.known.contains(key)) continue;
        stream.Add(Json{{"id", id}, {"event", "added"}, {"key", key}, {"value", children[key]}}.dump());
    }
    for (const std::string& key : question.known) {
        if (!window.contains(key)) stream.Add(Json{{"id", id}, {"event", "removed"}, {"key", key}}.dump());
    }
    question.known = std::move(window);
}

void LiveDatabase::Forget() {
    // `untold` stays, so new listeners still get their first value at the next `Announce`.
    changedPaths.clear();
}

bool LiveDatabase::IsLost(const Client& client) const {
    const double now = clock.Seconds();
    // Below 0 means that the time does not run. A client that has never given a sign is not judged
    // by its silence.
    return (client.awaySince >= 0 && now - client.awaySince >= SECONDS_UNTIL_GONE) ||
           (client.lastSign >= 0 && now - client.lastSign >= LONGEST_SILENCE);
}

std::vector<std::string> LiveDatabase::DropLostClients() {
    std::vector<std::string> users;
    for (auto entry = clients.begin(); entry != clients.end();) {
        Client& client = entry->second;
        if (!IsLost(client)) {
            ++entry;
            continue;
        }
        client.stream->Close();  // should it wake, it begins anew
        // Nobody stays online without one, whatever it has asked for.
        const std::string instance =
            PathOf(PRESENCE, client.user.uid) + "/instances" + entry->first.substr(client.user.uid.size());
        // Read before the removal below. In the first call the instance is usually still there, so
        // it is removed and the client is kept; the next call finds it gone and erases the client.
        // A user can therefore be in the answer of both calls.
        const bool isGone = nodes.Read(instance).is_null();
        Write(instance, nullptr);
        for (const std::string& path : client.pathsToRemove)
            Write(path, nullptr);
        users.push_back(client.user.uid);
        if (!isGone) {  // the tables may take it back, and then it is tried again
            ++entry;
            continue;
        }
        // `hearing` and `untold` point at this client and must let go of it before it is erased.
        while (!client.listeners.empty())
            Drop(client, client.listeners.begin()->first);
        entry = clients.erase(entry);
    }
    return users;
}

}  // namespace zandrel
