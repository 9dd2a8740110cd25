// Who may read and write what among the values by path. All clients' reads and writes pass here.

#include "backend/live/LiveRequests.h"

#include <algorithm>

#include "backend/Office.h"
#include "backend/live/Chat.h"
#include "backend/live/Inbox.h"
#include "backend/live/Paths.h"
#include "core/Clock.h"
#include "core/Text.h"

namespace zandrel {

namespace {

constexpr std::size_t MOST_VALUE_BYTES = 16384;
constexpr std::size_t MOST_KEY_BYTES = 128;
constexpr std::size_t MOST_NAMES = 200;  // of an update: as many as an inbox holds
constexpr Rate WRITES{20, 20};
constexpr Rate REQUESTS{40, 400};  // a client that comes back repeats all its questions
/// What somebody can be doing. Friends read the texts of these ids.
constexpr std::string_view ACTIVITIES[] = {
    "StatusActivity/Lobby",           "StatusActivity/Playing", "StatusActivity/ChoosingCharacter",
    "StatusActivity/ChoosingAbility", "StatusActivity/Loading", "StatusActivity/InMenus"};

using Parts = std::vector<std::string>;

[[noreturn]] void Refuse() {
    throw RequestError(403, "Backend/NotAllowed");
}

Parts SplitPath(const std::string& path) {
    Parts parts;
    for (const std::string_view part : Split(path, '/')) {
        // The empty part rules out a slash at either end and two in a row, as in "a//b".
        if (part.empty() || part.size() > MOST_KEY_BYTES || part.find_first_of(".#$[]~") != std::string_view::npos) {
            throw RequestError(400, "Backend/Malformed");
        }
        parts.emplace_back(part);
    }
    return parts;
}

/// The words of a path, where "*" is any one part and "self" the user's own id.
bool Fits(const Parts& parts, const std::string& uid, std::initializer_list<std::string_view> pattern) {
    // Both ends are given, so the number of parts has to match as well: "messages/u1" fits
    // "messages", "self" for the user u1, but "messages/u1/k" does not.
    return std::equal(parts.begin(), parts.end(), pattern.begin(), pattern.end(),
                      [&](const std::string& part, std::string_view wanted) {
                          return wanted == "*" || part == (wanted == "self" ? uid : wanted);
                      });
}

/// When somebody plays is for their company, not for whoever has met them once.
bool MaySeePresence(Office& office, const std::string& uid, const std::string& other) {
    if (uid == other || office.friendships.AreFriends(uid, other)) return true;
    const std::string team = office.teams.CodeOf(uid);
    const std::string alliance = office.alliances.IdOf(uid);
    // Empty means no team or no alliance. Without that test, two players who have none would count
    // as company.
    return (!team.empty() && team == office.teams.CodeOf(other)) ||
           (!alliance.empty() && alliance == office.alliances.IdOf(other));
}

/// What is written in place of what the client sent.
Json CheckWrite(Office& office, const std::string& uid, const std::string& path, Json value) {
    // The rules are tried in turn. A path that fits none of them, or fits one with a value that is
    // not allowed there, ends at `Refuse`, so a new kind of path needs a rule of its own here.
    const Parts parts = SplitPath(path);
    const auto fits = [&](std::initializer_list<std::string_view> pattern) { return Fits(parts, uid, pattern); };
    // Players can only remove messages from their own inbox, not write them.
    if (fits({"messages", "self", "*"}) && value.is_null()) return value;
    if (fits({"connection_status", "self", "instances", "*"})) {
        if (value.is_null()) return value;
        // The fourth part has to name a client that this user has now. Whatever the client sent is
        // replaced by the server's time.
        if (office.live.HasClient(uid, parts[3])) return {{"timestamp", office.clock.UtcMilliseconds()}};
    }
    if (fits({"connection_status", "self", "activity"}) && value.is_string()) {
        const auto& activity = value.get_ref<const std::string&>();
        if (std::ranges::find(ACTIVITIES, activity) != std::end(ACTIVITIES)) return value;
    }
    if (fits({"team_lobby_data", "*", "lobby"})) return office.teams.CheckLobbyAndEndReadiness(uid, parts[1], value);
    if (fits({"team_lobby_data", "*", "member_info", "self"})) return office.teams.CheckMember(uid, parts[1], value);
    if (fits({"chat", "chatTimes", "*"})) return nullptr;  // nobody reads it
    Refuse();
}

/// Answers the key of the new child.
std::string AddChild(Office& office, const std::string& uid, const std::string& path, const Json& value) {
    const Parts parts = SplitPath(path);
    // Comes first because the path would also fit the chat pattern below. Nothing is stored, and
    // the key is the same each time.
    if (Fits(parts, uid, {"chat", "recentPlayerMessages", "self"})) return "unread";  // reports copy what they need
    if (!Fits(parts, uid, {"chat", "*", "*"}) || !value.is_object()) Refuse();
    return AddChatRecord(office, uid, path, value);
}

struct LiveCall {
    Office& office;
    const SignIns::User user;
    const Json body;

    std::string Path() const { return TextOf(body, "path", 1024); }
    std::string Client() const { return TextOf(body, "client", MOST_KEY_BYTES); }
    // The upper limit makes the cast to int lossless.
    int Id() const { return static_cast<int>(NumberOf(body, "id", 0, INT32_MAX)); }

    void CountWrite(const Json& value) const {
        // Counted before the size is looked at, so values that are too large use up the rate as
        // well.
        office.limits.Count("write " + user.uid, WRITES);
        if (value.dump().size() > MOST_VALUE_BYTES) throw RequestError(413, "Backend/Malformed");
    }
    /// Values by their names in a folder. However many those are, it is one write.
    void Write(const std::string& folder, const Json& values) const {
        CountWrite(values);
        if (values.size() > MOST_NAMES) throw RequestError(413, "Backend/Malformed");
        for (const auto& [name, value] : values.items()) {
            // A name may contain slashes itself. `CheckWrite` is given the joined path and judges
            // it as a whole, so this leads nowhere that a single write could not.
            const std::string path = folder + name;
            office.live.Write(path, CheckWrite(office, user.uid, path, value));
        }
        // After all values, since being online follows from which instances are left. This does
        // nothing when the answer is the same as before.
        office.live.UpdatePresence(user.uid);
        office.teams.StartIfAllAreReady(user.uid);
    }
};

Json Set(const LiveCall& call) {
    // A request without a value writes null, which removes what is there.
    call.Write("", {{call.Path(), call.body.value("value", Json())}});
    return Json::object();
}

Json Update(const LiveCall& call) {
    // Two messages taken from an inbox at once, each as a name with null, count as one write
    // against the rate, yet each path is checked by itself.
    call.Write(call.Path() + "/", ObjectOf(call.body, "children"));
    return Json::object();
}

Json Remove(const LiveCall& call) {
    call.Write("", {{call.Path(), nullptr}});
    return Json::object();
}

Json Push(const LiveCall& call) {
    const Json value = call.body.value("value", Json());
    call.CountWrite(value);
    return {{"key", AddChild(call.office, call.user.uid, call.Path(), value)}};
}

Json OnDisconnect(const LiveCall& call) {
    const bool cancel = Has(call.body, "cancel") && FlagOf(call.body, "cancel");
    // Only the check matters here and its answer is dropped. The right to remove the path is
    // tested now, because `DropLostClients` later removes it without asking.
    CheckWrite(call.office, call.user.uid, call.Path(), nullptr);
    call.office.live.OnDisconnect(call.user, call.Client(), call.Path(), cancel);
    return Json::object();
}

LiveDatabase::Question ReadQuestion(const LiveCall& call) {
    constexpr std::int64_t MOST_CHILDREN = 500;
    constexpr std::size_t MOST_NEW_KEY_BYTES = 24;  // as the database makes them
    LiveDatabase::Question question{.path = call.Path()};
    // The number of children stays 0 for every other kind, and that stands for the value as a
    // whole.
    if (OptionalText(call.body, "kind") != "children") return question;
    // At least 1, since 0 would turn this into a question for the whole value. This limit is for
    // one question; the database has another for all questions of a user.
    question.numChildren = static_cast<std::size_t>(NumberOf(call.body, "limit", 1, MOST_CHILDREN));
    if (Has(call.body, "from")) question.from = NumberOf(call.body, "from", 0, INT64_MAX);
    if (!Has(call.body, "known")) return question;
    for (const Json& key : ListOf(call.body, "known", 2 * question.numChildren)) {
        // A key from `NewKey` has 24 characters: 12 for the time, 4 for the count and 8 for the
        // random bytes. Longer ones are cut, and what is not text is passed over.
        if (key.is_string()) question.known.insert(CutText(key.get_ref<const std::string&>(), MOST_NEW_KEY_BYTES));
    }
    return question;
}

// The first value comes over the stream, or that there is nothing to be seen.
Json Listen(const LiveCall& call) {
    // Called for its checks alone: a malformed path is turned down before anything is changed.
    SplitPath(call.Path());
    // Has to happen before the first value is told, so that the client gets the renewed messages
    // and not the old ones.
    if (call.Path() == PathOf(MESSAGES, call.user.uid)) RenewInbox(call.office, call.user.uid);
    call.office.live.Listen(call.user, call.Client(), call.Id(), ReadQuestion(call));
    return Json::object();
}

Json Unlisten(const LiveCall& call) {
    call.office.live.Unlisten(call.user, call.Client(), call.Id());
    return Json::object();
}

Json Here(const LiveCall& call) {
    call.office.live.TakeSign(call.user, call.Client());
    return Json::object();
}

struct Operation {
    const char* name;
    Json (*run)(const LiveCall& call);
};

// The names that `AnswerDatabase` looks for. A new operation needs only a function that takes a
// `LiveCall` and a line here.
constexpr Operation OPERATIONS[] = {
    {"set", Set},       {"update", Update},     {"remove", Remove}, {"push", Push}, {"onDisconnect", OnDisconnect},
    {"listen", Listen}, {"unlisten", Unlisten}, {"here", Here},
};

SignIns::User UserOf(Office& office, const Request& request) {
    const auto user = office.signIns.Find(request.idToken);
    if (!user) throw RequestError(401, "Backend/NotSignedIn");
    return *user;
}

}  // namespace

bool MaySee(Office& office, const std::string& uid, const std::string& path) {
    const Parts parts = SplitPath(path);
    const auto fits = [&](std::initializer_list<std::string_view> pattern) { return Fits(parts, uid, pattern); };
    if (fits({"messages", "self"})) return true;
    // Only the whole entry of a player fits. Paths below it, such as the instances, get no right
    // from this rule.
    if (fits({"connection_status", "*"})) return MaySeePresence(office, uid, parts[1]);
    const bool isOfTeam = fits({"team_lobby_data", "*", "lobby"}) || fits({"team_lobby_data", "*", "member_info", "*"});
    // Whatever fits none of the patterns is left to the rules for chats.
    return isOfTeam ? office.teams.IsMember(uid, parts[1]) : MayReadChat(office, uid, path);
}

Json ReadToTell(const Office& office, const std::string& path) {
    Json value = office.live.Read(path);
    // The instances are named after a user's clients, which others need not know. They are taken
    // from the copy and stay in the database.
    if (path.starts_with(PRESENCE) && value.is_object()) value.erase("instances");
    return value;
}

Reply AnswerDatabase(Office& office, const Request& request, const std::string& name) {
    for (const Operation& operation : OPERATIONS) {
        if (operation.name != name) continue;
        // Parsed before `Do`, so a body that cannot be read never gets as far as the office.
        const Json body = ParseRequest(request.body);
        const Json reply = office.Do([&] {
            // The user is found first because the rate is counted for each user id, over all of
            // that user's clients.
            const SignIns::User user = UserOf(office, request);
            office.limits.Count("database " + user.uid, REQUESTS);
            return operation.run({office, user, body});
        });
        return {200, reply.dump()};
    }
    throw RequestError(403, "Backend/Later");
}

std::shared_ptr<EventStream> OpenEventStream(Office& office, const Request& request, const std::string& client) {
    // The sender becomes the address by which `MakePlaceFor` shares out the streams when all are
    // taken.
    return office.Do([&] { return office.live.Open(UserOf(office, request), client, request.sender); });
}

}  // namespace zandrel
