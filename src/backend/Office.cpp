/*
 * Answers the clients' requests and does the upkeep of accounts, rooms and live data. Answer sends
 * a request through Route, which picks the handler by the beginning of the path, and turns what is
 * thrown into a reply. Finish commits a transaction and then tells clients what has changed.
 * Backend has DoOncePerSecond and EndSeason called as errands, away from the thread that steps the
 * matches.
 */
#include "backend/Office.h"

#include <cstring>
#include <utility>

#include "backend/accounts/SignInRequests.h"
#include "backend/economy/Rankings.h"
#include "backend/functions/GameFunctions.h"
#include "backend/live/Chat.h"
#include "backend/live/LiveRequests.h"
#include "backend/live/Paths.h"
#include "backend/matches/RoomRequests.h"
#include "core/Clock.h"
#include "core/LoggerBase.h"
#include "core/Text.h"
#include "protocol/ProtocolError.h"
#include "system/Secure.h"

namespace zandrel {

namespace {

/// What follows the beginning; empty when the path begins otherwise.
std::string After(std::string_view beginning, const std::string& path) {
    // A path that is no more than the beginning gives an empty text as well, so "/auth/" alone
    // ends in a 404.
    return path.starts_with(beginning) ? path.substr(beginning.size()) : "";
}

/// Clients put the name of their project and a region in front of game functions.
std::string WithoutProject(const std::string& path) {
    // "/demo/west/GameFunction/Buy" becomes "/GameFunction/Buy".
    const std::size_t function = path.find("/GameFunction/");
    return function == std::string::npos ? path : path.substr(function);
}

/// As the log can show it, whatever it holds: some terminals obey letters that are no ASCII, too.
std::string Quote(std::string_view text) {
    constexpr std::size_t MOST_BYTES = 100;
    return Json(CutText(RepairText(text), MOST_BYTES)).dump(-1, ' ', true);
}

std::uint64_t RandomSeed() {
    std::uint64_t seed = 0;
    const std::string bytes = SecureBytes(sizeof seed);
    std::memcpy(&seed, bytes.data(), sizeof seed);
    return seed;
}

}  // namespace

// The calendar queries the store in its constructor, so store must stand above it in the class:
// that order, not this list, decides what is built first.
Office::Office(const std::filesystem::path& tables, const ResourceFolder& resources, const Clock& time, LoggerBase& log)
    : logger(log),
      clock(time),
      rules(resources),
      random(RandomSeed()),
      store(log, tables),
      calendar(store, time),
      limits(time),
      signIns(store, time),
      accounts(store, rules, resources, time),
      live(store, calendar, time),
      teams(store, accounts, live, rules, time),
      friendships(store, accounts, live, time),
      alliances(store, accounts, live, time),
      rooms(store, rules, time) {}

Reply Office::Answer(const Request& request) {
    try {
        return Route(request);
    } catch (const RequestError& error) {
        LogRefusal(request.path, error.status, error.what());
        return error.ToReply();
    } catch (const ProtocolError& error) {
        LogRefusal(request.path, 400, error.what());
        return RequestError(400, "Backend/Malformed").ToReply();
    } catch (const std::exception& error) {
        // Whatever was not foreseen: the log gets the cause, the client only a general reply.
        logger.Error("Office {0}: {1}", Quote(request.path), error.what());
        return RequestError(500, "Backend/NotNow").ToReply();
    }
}

void Office::LogRefusal(std::string_view wish, int status, std::string_view reason) {
    constexpr int MOST = 20;
    const auto second = static_cast<std::int64_t>(clock.Seconds());
    // Keeps a flood of refusals out of the log: of 50 in second 7, 20 are written, and the first
    // one in second 8 starts the count anew.
    if (secondOfRefusals.exchange(second) != second) numRefusals = 0;
    if (++numRefusals <= MOST) logger.Info("refused {0}: {1} {2}", Quote(wish), status, Quote(reason));
}

Reply Office::Route(const Request& request) {
    if (const std::string name = After("/GameFunction/", WithoutProject(request.path)); !name.empty()) {
        return AnswerFunction(*this, request, name);
    }
    if (const std::string operation = After("/auth/", request.path); !operation.empty()) {
        return AnswerSignIn(*this, request, operation);
    }
    if (const std::string operation = After("/database/", request.path); !operation.empty()) {
        return AnswerDatabase(*this, request, operation);
    }
    if (const std::string name = After("/Function/", request.path); !name.empty()) {
        return AnswerRoomFunction(*this, request, name);
    }
    throw RequestError(404, "Backend/NotFound");
}

void Office::Finish(Store::Transaction& transaction) {
    // Comes first: if it throws, nobody is told of changes that were not kept.
    transaction.Commit();
    const auto maySee = [this](const std::string& uid, const std::string& path) { return MaySee(*this, uid, path); };
    const auto read = [this](const std::string& path) { return ReadToTell(*this, path); };
    // The changes are committed by now, so an error while telling is caught here and does not
    // reach the caller.
    Guard(logger, "Office.Finish", [&] {
        for (const std::string& uid : accounts.TakeChanged())
            live.AskAgain(uid);
        live.Announce({maySee, read});
    });
}

void Office::DeleteAccount(const std::string& uid) {
    teams.Leave(uid);
    friendships.DeleteAllOf(uid);
    alliances.DeleteAllOf(uid);
    live.Write(PathOf(MESSAGES, uid), nullptr);
    live.Write(PathOf(LAST_SEEN, uid), nullptr);
    store.Run("DELETE FROM openResults WHERE uid = ?1", uid);
    DeleteChatOf(*this, uid);
    // The account goes last, so that the steps above still find it.
    accounts.Delete(uid);
}

bool Office::EndSeason() {
    // Does one part of the work. True means that more is left, and Backend then queues another
    // errand.
    return Do([this] { return EndRankings(*this); }, Store::Kept::LATER);
}

/// Clients ask for the quests of a new day by their own clocks, which may be ahead of this one.
void Office::TellNewDay() {
    for (const std::string& uid : live.WhoIsOnline())
        live.Push(uid, "AccountChanged", Json::object());
}

void Office::DoOncePerSecond() {
    Do([this] {
        for (const std::string& uid : live.DropLostClients())
            live.UpdatePresence(uid);
        rooms.Tidy();
        const std::int64_t minute = clock.UtcMilliseconds() / 60'000;
        // Calls within a minute already seen end here. 179'999 ms is minute 2 and 180'000 is
        // minute 3, so that call does the rest below in place of the review.
        if (std::exchange(lastMinute, minute) == minute) return teams.ReviewAbsentMembers();
        if (calendar.CountDay()) TellNewDay();
        signIns.Tidy();
        limits.Tidy();
        // Given the calendar's span instead of the clock's time, so that a clock turned far ahead
        // does not make everything look old.
        friendships.Tidy(calendar.Now());
        alliances.Tidy(calendar.Now());
        live.NoteWhoIsOnline();
        TidyChat(*this);
    });
}

}  // namespace zandrel
