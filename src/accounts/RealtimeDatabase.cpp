/*
 * Keeps one long-lived stream from the server for news, and sends questions and writes as separate
 * posts through the session. The poll drives everything: Step opens, watches and replaces the
 * stream, and AskAgain repeats posts that got no proper answer. News arrive through TakePart and
 * ReadNews as lines, and TakeNews hands them to the listener with the matching ID. Listeners
 * outlive a break and are sent again when the server says "ready"; numConnections tells which
 * connection a question belongs to. Set, Update and Remove wait for each other per path, so their
 * order is kept.
 */
#include "accounts/RealtimeDatabase.h"

#include <algorithm>
#include <chrono>
#include <utility>

#include "accounts/AccountSession.h"
#include "accounts/ServiceAddresses.h"
#include "core/Clock.h"
#include "core/LoggerBase.h"
#include "system/Secure.h"

namespace zandrel {

namespace {

// Also the time that a token may take before Connect asks for another.
constexpr double LONGEST_PAUSE = 15;    // backends wait a little longer for whole teams
constexpr double LONGEST_SILENCE = 10;  // the server says something every 2 s
constexpr double BETWEEN_SIGNS = 5;
constexpr double BETWEEN_QUESTIONS = 1;
constexpr int OWN_FAULT = 500;                  // of the server, and whatever is above
constexpr std::size_t MOST_UNREAD = 4U << 20U;  // twice as much as a backend lets wait

/// Without these a player would be deaf, or unseen, until the next break. They can be asked twice.
bool IsAskedAgain(std::string_view operation) {
    // A push is left out because asking twice could store the value twice. It fails at once
    // instead, and so does a remove.
    return operation == "listen" || operation == "onDisconnect" || operation == "set" || operation == "update";
}

}  // namespace

RealtimeDatabase::RealtimeDatabase(Arrivals& arrivals, AccountSession& sessionToUse,
                                   const ServiceAddresses& addressesToUse, const Clock& clockToUse, LoggerBase& log,
                                   std::string instanceId)
    : clientInstanceId(std::move(instanceId)),
      streams(arrivals),
      session(sessionToUse),
      addresses(addressesToUse),
      clock(clockToUse),
      logger(log),
      steps(arrivals.Poll("RealtimeDatabase", [this, nextSign = 0.0]() mutable {
          // Comes before AskAgain, so that a break found now is already known there and its
          // questions are given up, not sent.
          Step();
          AskAgain();
          // The system takes what is sent to a program that stands still: the stream alone tells nobody that it does.
          if (!isConnected || clock.Seconds() < nextSign) return;
          nextSign = clock.Seconds() + BETWEEN_SIGNS;
          Write("here", {{"client", clientInstanceId}}, {});
      })) {}

void RealtimeDatabase::Open() {
    isOpen = true;
    // Due at once: the next Step connects.
    connectsAt = clock.Seconds();
    pause = 0;
}

// Writes that still wait are dropped without calling their callbacks. Those already sent are
// answered, but start no successor, because their path is no longer in waitingWrites.
void RealtimeDatabase::Close() {
    isOpen = false;
    listeners.clear();
    waitingWrites.clear();
    Disconnect();
}

void RealtimeDatabase::Step() {
    if (!isOpen) return;
    const double now = clock.Seconds();
    // A stream that has ended and one that is silent for over 10 s are treated alike, since a dead
    // connection need not report its end.
    if (stream.Valid() && (stream.Done() || now > lastHeard + LONGEST_SILENCE)) {
        session.DoubtHost();
        Disconnect();
        // Breaks in a row wait 1, 2, 4, 8 and then 15 s. "ready" sets the pause back to 0, an
        // opened stream alone does not.
        pause = std::clamp(pause * 2, 1.0, LONGEST_PAUSE);
        connectsAt = now + pause;
    }
    // Goes on with lines that ReadNews had no time for, even if nothing new arrives.
    if (stream.Valid() && !unread.empty()) ReadNews();
    if (!stream.Valid() && now >= connectsAt) Connect();
}

void RealtimeDatabase::Connect() {
    // Without this, Step would ask for a token in each frame until one comes. If none comes, it
    // asks again after 15 s.
    connectsAt = clock.Seconds() + LONGEST_PAUSE;  // while the token is on its way
    session.GetAuthToken([this](const std::string& token) {
        // The token may come after Close, or after another one has already opened the stream.
        if (!isOpen || stream.Valid()) return;
        // Half a line from the old stream would spoil the first line of the new one.
        unread.clear();
        // The old time may lie far back, and Step would take the new stream for silent at once.
        lastHeard = clock.Seconds();
        stream = streams.Send({.url = addresses.database + "/events?client=" + clientInstanceId,
                               .headers = {{"Authorization", "Bearer " + token}},
                               .maxReplyBytes = MOST_UNREAD,
                               .onPart = [this](std::string_view part) { TakePart(part); }});
    });
}

void RealtimeDatabase::Disconnect() {
    stream.Release();
    // Listeners of ConnectionChanged hear of the end just when they have heard of the beginning: a
    // stream that breaks before "ready" raises nothing.
    if (!std::exchange(isConnected, false)) return;
    ConnectionChanged.Raise(false);
}

void RealtimeDatabase::TakePart(std::string_view part) {
    lastHeard = clock.Seconds();
    unread += part;
    ReadNews();
    // Measured after reading, so it concerns what is left over: more than 4 MiB of unfinished or
    // unread lines.
    if (unread.size() > MOST_UNREAD) Disconnect();  // and later anew
}

/// As many as a frame has time for; the next one goes on.
void RealtimeDatabase::ReadNews() {
    constexpr std::string_view NEWS = "data: ";
    constexpr auto LONGEST = std::chrono::milliseconds(10);
    const auto latest = std::chrono::steady_clock::now() + LONGEST;
    const std::string text = std::exchange(unread, {});
    std::size_t begin = 0;
    while (std::chrono::steady_clock::now() < latest) {
        const std::size_t end = text.find('\n', begin);
        // The last line may still be on its way. Of "data: 1\ndata: 2" the first line is handled,
        // and "data: 2" waits in unread for its line break.
        if (end == std::string::npos) break;
        const std::string line = text.substr(begin, end - begin);
        begin = end + 1;
        if (line.starts_with(NEWS)) {
            Guard(logger, "RealtimeDatabase.TakeNews", [&] { TakeNews(ReadJson(line.substr(NEWS.size()))); });
        }
    }
    unread = text.substr(begin);
}

void RealtimeDatabase::TakeNews(const Json& news) {
    const std::string event = news.value("event", "");
    if (event == "ready") {
        pause = 0;
        isConnected = true;
        // Counted before the listeners are sent, so that their questions carry the new number.
        // With the old one AskAgain would give them up.
        ++numConnections;
        for (const auto& [id, listening] : listeners)
            SendListen(listening);
        // Raised after the loop: a listener that a handler adds is sent by Add itself, and the
        // loop would send it a second time.
        ConnectionChanged.Raise(true);
        return;
    }
    const auto found = listeners.find(news.value("id", 0));
    // News may still be under way for a listener that has ended. News without an ID get 0, which
    // no listener has, as IDs start at 1.
    if (found == listeners.end()) return;
    if (event == "refused") {
        logger.Info("RealtimeDatabase may not read {0}", found->second.question.value("path", ""));
        // The listener is not told and stays in the list, so it is asked for again with the next
        // connection.
        return;
    }
    const Json value = news.contains("value") ? news["value"] : Json();
    // Whatever is neither "value" nor "added" is taken as a removal.
    if (event != "value") return TellChild(found->second, event == "added", news.value("key", ""), value);
    const Listener listener = found->second.listener;  // may end itself
    listener(News::VALUE, "", value);
}

void RealtimeDatabase::TellChild(Listening& listening, bool isNew, const std::string& key, const Json& value) {
    const Listener listener = listening.listener;  // may end itself
    if (isNew) {
        // Stored before the listener is called, because `listening` may be gone afterwards.
        listening.children[key] = value;
        return listener(News::ADDED, key, value);
    }
    const auto child = listening.children.extract(key);
    // The listener gets the last value known here, not one from the news. A key that is not known
    // is passed over.
    if (child) listener(News::REMOVED, key, child.mapped());
}

/// After a break only what has changed meanwhile is wanted.
void RealtimeDatabase::SendListen(const Listening& listening) {
    // A copy, so that the known keys are gathered afresh each time. With children a and b it gets
    // "known": ["a", "b"]; a listener without children sends no such list.
    Json question = listening.question;
    for (const auto& [key, child] : listening.children)
        question["known"].push_back(key);
    Write("listen", question, {});
}

int RealtimeDatabase::Add(Json question, Listener listener) {
    const int id = ++lastId;
    question["client"] = clientInstanceId;
    question["id"] = id;
    // Without a connection it is just stored, and "ready" sends it. This must come before the next
    // line, which moves the question away.
    if (isConnected) Write("listen", question, {});
    listeners.emplace(id, Listening{std::move(question), std::move(listener)});
    return id;
}

int RealtimeDatabase::Listen(const std::string& path, Listener listener) {
    return Add({{"path", path}, {"kind", "value"}}, std::move(listener));
}

int RealtimeDatabase::ListenToChildren(const std::string& path, std::uint32_t limit,
                                       std::optional<std::int64_t> fromSeconds, Listener listener) {
    Json question{{"path", path}, {"kind", "children"}, {"limit", limit}};
    if (fromSeconds) question["from"] = *fromSeconds;
    return Add(std::move(question), std::move(listener));
}

void RealtimeDatabase::Unlisten(int id) {
    if (listeners.erase(id) > 0 && isConnected) Write("unlisten", {{"client", clientInstanceId}, {"id", id}}, {});
}

void RealtimeDatabase::Ask(const std::string& operation, const Json& question,
                           std::function<void(bool, const Json&)> answered) {
    // Text that is not valid UTF-8 gets replacement characters; by default dump would throw.
    session.Post(addresses.database + "/" + operation, question.dump(-1, ' ', false, Json::error_handler_t::replace),
                 [this, operation, question, answered = std::move(answered),
                  connection = numConnections](const HttpReply& reply) {
                     const bool isDone = reply.status == 200;
                     if (!isDone) {
                         logger.Warn("RealtimeDatabase {0} failed: {1} {2}", operation, reply.status, reply.error);
                     }
                     // Status 0 and 500 upward count as no answer. A "set" with 503 is tried again
                     // a second later, with 403 it fails at once, and a "push" fails at once with
                     // both.
                     const bool hasAnswer = reply.status != 0 && reply.status < OWN_FAULT;
                     if (!hasAnswer && IsAskedAgain(operation)) {
                         const double later = clock.Seconds() + BETWEEN_QUESTIONS;
                         unanswered.push_back({operation, question, answered, connection, later});
                     } else if (answered) {
                         answered(isDone, ReadJson(reply.body));
                     }
                 });
}

/// When all friends come back to a host at once, it cannot hear everybody.
void RealtimeDatabase::AskAgain() {
    // The list is emptied first, because the loop itself puts questions back that are not due yet.
    for (Unanswered& each : std::exchange(unanswered, {})) {
        if (!isConnected || each.connection != numConnections) {
            // The connection they were meant for is gone, so the caller is told of the failure.
            // Listeners need nothing more, as "ready" sends them anew.
            Guard(logger, "RealtimeDatabase.AskAgain", [&] { each.answered(false, {}); });
        } else if (clock.Seconds() < each.askedAgainAt) {
            unanswered.push_back(std::move(each));
        } else if (each.operation != "listen") {
            // Gets a new time and the current connection if it fails again, so it is repeated for
            // as long as the connection lasts.
            Ask(each.operation, each.question, each.answered);
        } else if (const auto listening = listeners.find(each.question["id"]); listening != listeners.end()) {
            // Built anew from the listener, since more children may be known by now. One that has
            // ended meanwhile is not found and not sent.
            SendListen(listening->second);
        }
    }
}

void RealtimeDatabase::Write(const std::string& operation, const Json& question, Written written) {
    Ask(operation, question, [written = std::move(written)](bool isDone, const Json&) {
        if (written) written(isDone);
    });
}

void RealtimeDatabase::Set(const std::string& path, const Json& value, Written written) {
    WriteInTurn("set", {{"path", path}, {"value", value}}, std::move(written));
}

void RealtimeDatabase::Update(const std::string& path, const Json& children, Written written) {
    WriteInTurn("update", {{"path", path}, {"children", children}}, std::move(written));
}

// Lets one write per path run at a time, so that a repeated older one cannot overwrite a newer
// one. Paths are compared as text: "a" and "a/b" do not wait for each other.
void RealtimeDatabase::WriteInTurn(const std::string& operation, const Json& question, Written written) {
    const std::string path = question["path"];
    const auto send = [=, this, written = std::move(written)] {
        Write(operation, question, [this, path, written](bool isWritten) {
            // Comes before the callback, so a write that the callback makes to this path lines up
            // behind those already waiting.
            SendNextWrite(path);
            if (written) written(isWritten);
        });
    };
    // The entry marks the path as busy, even with an empty queue. Of writes 1, 2 and 3, the first
    // is sent and the others queue; each answer sends the next, and the third one's removes the
    // entry.
    const auto [waiting, isFirst] = waitingWrites.try_emplace(path);
    isFirst ? send() : waiting->second.push_back(send);
}

void RealtimeDatabase::SendNextWrite(const std::string& path) {
    const auto waiting = waitingWrites.find(path);
    if (waiting == waitingWrites.end()) return;
    if (waiting->second.empty()) {
        waitingWrites.erase(waiting);
        return;
    }
    // Taken out of the queue before it runs, as the call may change waitingWrites.
    const std::function<void()> next = std::move(waiting->second.front());
    waiting->second.pop_front();
    next();
}

void RealtimeDatabase::Remove(const std::string& path, Written written) {
    WriteInTurn("remove", {{"path", path}}, std::move(written));
}

void RealtimeDatabase::Push(const std::string& path, const Json& value,
                            std::function<void(const std::string&)> pushed) {
    Ask("push", {{"path", path}, {"value", value}}, [pushed = std::move(pushed)](bool isDone, const Json& answer) {
        const bool hasKey = isDone && answer.is_object() && answer.contains("key") && answer["key"].is_string();
        // An empty key means that the push failed or that the answer held no usable key.
        if (pushed) pushed(hasKey ? answer["key"].get<std::string>() : "");
    });
}

void RealtimeDatabase::RemoveOnDisconnect(const std::string& path, Written written) {
    Write("onDisconnect", {{"client", clientInstanceId}, {"path", path}}, std::move(written));
}

void RealtimeDatabase::CancelOnDisconnect(const std::string& path, Written written) {
    // The same operation as for setting it up, with a flag added, so it is repeated under the same
    // conditions. Neither waits in waitingWrites.
    Write("onDisconnect", {{"client", clientInstanceId}, {"path", path}, {"cancel", true}}, std::move(written));
}

}  // namespace zandrel
