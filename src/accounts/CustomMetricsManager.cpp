/*
 * Turns what happens in the client into JSON events, queues them in memory and hands them over in
 * batches. LogEvent dates the event, adds the common context, queues it and lets AttemptSendEvents
 * decide whether the queue may go. That takes a client with a loaded account, enough events and an
 * answer about the country, which is asked for once over HTTP; the reply, even a failed one, tries
 * the queue again. Forwarding to analytics goes another way: it needs a signed-in client at that
 * moment and does not wait.
 */
#include "accounts/CustomMetricsManager.h"

#include <ctime>
#include <utility>
#include <variant>

#include "accounts/DeepLinkManager.h"
#include "accounts/ServiceAddresses.h"
#include "core/Clock.h"
#include "core/LoggerBase.h"
#include "core/Text.h"
#include "system/Secure.h"

namespace zandrel {

namespace {

constexpr std::size_t BATCH = 5;
constexpr std::size_t MAX_STACK_TRACE_SIZE = 1024;

/// "20261223" by the clock on the player's wall.
std::string LocalDate(std::int64_t utcMilliseconds) {
    // The time zone of the machine decides the day, so it can differ from the one in UTC: at 23:30
    // UTC on 23 December, one hour further east, the text ends in "1224".
    const std::time_t seconds = utcMilliseconds / 1000;
    std::tm local{};
    localtime_r(&seconds, &local);
    char text[16];
    return {text, std::strftime(text, sizeof text, "%Y%m%d", &local)};
}

}  // namespace

CustomMetricsManager::CustomMetricsManager(HttpClient& http, const ServiceAddresses& addressesToUse,
                                           const Clock& clockToUse, LoggerBase& log, Device deviceToUse)
    : calls(http),
      addresses(addressesToUse),
      clock(clockToUse),
      logger(log),
      device(std::move(deviceToUse)),
      startTime(clock.UtcMilliseconds()),
      loadingId(NewGuid()),
      clientTime(startTime) {
    // Every member has its value by now, which LogEvent relies on. There is no client yet, so the
    // event waits in the queue, but it may already start the search for the country.
    LogEvent("session_start");
}

void CustomMetricsManager::SetClient(std::optional<Client> newClient) {
    client = std::move(newClient);
    clientTime = clock.UtcMilliseconds();
}

void CustomMetricsManager::SetSessionCount(int count) {
    // Stored before the signal is raised, so a listener that calls SessionCount gets the new
    // value.
    const int before = std::exchange(sessionCount, count);
    if (before != count) SessionCountChanged.Raise(before, count);
}

void CustomMetricsManager::LogEvent(const std::string& eventName, const EventParameters& parameters,
                                    bool forwardToFirebase, int debounceMilliseconds) {
    const std::int64_t now = overrideNow.value_or(clock.UtcMilliseconds());
    // Only an event that is let through moves the time, so a steady stream is thinned out, not
    // silenced: with 1000 ms and calls at 0, 600 and 1200, the first and the last are recorded.
    if (debounceMilliseconds > 0) {
        const auto last = lastLogged.find(eventName);
        if (last != lastLogged.end() && now - last->second < debounceMilliseconds) return;
        lastLogged[eventName] = now;
    }
    const Json context = Context(eventName, parameters, now);
    Json event{{"eventName", eventName},
               {"eventParameters", context},
               {"eventDate", LocalDate(now)},
               {"eventTimestamp", now},
               {"device", {{"mobile_model_name", device.model}, {"operating_system", device.operatingSystem}}}};
    if (!country.value_or("").empty()) event["geo"] = {{"country", *country}};
    if (!device.gameVersion.empty()) event["app_info"] = {{"version", device.gameVersion}};
    if (links && links->Parameters().contains("log-metrics")) Print(event);
    queue.push_back(std::move(event));
    AttemptSendEvents(false);
    if (!forwardToFirebase || !client || !client->isSignedIn()) return;
    // An event that has nothing to say for itself goes without what is common to all.
    Forward(eventName, parameters.GetDictionary().Empty() ? Json::object() : context);
}

void CustomMetricsManager::Forward(const std::string& eventName, const Json& parameters) {
    for (const auto& [name, value] : parameters.items()) {
        if (value.is_string()) {
            analytics.SetEventParameter(name, value.get<std::string>());
        } else if (value.is_number_float()) {
            analytics.SetEventParameter(name, value.get<double>());
        } else {
            // Both branches of the choice end up as std::int64_t, so true goes out as 1 and false
            // as 0.
            analytics.SetEventParameter(name, value.is_boolean() ? value.get<bool>() : value.get<std::int64_t>());
        }
    }
    analytics.SendEventWithParameters(eventName);
}

void CustomMetricsManager::Print(const Json& event) const {
    std::string text = "--LogEvent Metric--\n";
    for (const auto& [name, value] : event.items()) {
        if (!value.is_object()) {
            text += name + ": " + value.dump() + "\n";
            continue;
        }
        for (const auto& [part, partValue] : value.items())
            text += name + "." + part + ": " + partValue.dump() + "\n";
    }
    for (const auto& [name, value] : userProperties)
        text += "user." + name + ": " + value + "\n";
    logger.Info("{0}", text);
}

void CustomMetricsManager::ReportError(const std::string& message, const std::string& stackTrace) {
    if (!client) return;
    LogEvent("error", EventParameters()
                          .Add("log_type", "Error")
                          .Add("error_message", message)
                          .Add("stack_trace", CutText(stackTrace, MAX_STACK_TRACE_SIZE)));
}

CustomMetricsManager::Json CustomMetricsManager::Context(const std::string& eventName,
                                                         const EventParameters& parameters, std::int64_t now) const {
    Json context = Json::object();
    for (const auto& [name, value] : parameters.GetDictionary())
        std::visit([&context, &name = name](const auto& each) { context[name] = each; }, value);
    // The common fields come after the event's own and replace those of the same name.
    context["seconds_since_start"] = static_cast<double>(now - startTime) / 1000;
    if (client) context["ui_state"] = client->uiState();
    context["time_since_level_load"] = static_cast<double>(now - clientTime) / 1000;
    if (eventName.starts_with("loading")) {
        context["loading_id"] = loadingId;
        context["first_load"] = device.isFirstLoad;
    }
    return context;
}

void CustomMetricsManager::AttemptSendEvents(bool force) {
    // Forced, a single event is enough, but an empty queue is not sent even then.
    const bool isDue = client && client->isAccountLoaded() && queue.size() >= (force ? 1 : BATCH);
    if (!country && (isDue || !addresses.trace.empty())) FindCountry();
    if (!isDue || !country) return;
    // The queue is emptied before the client gets the events, so one that is logged during the
    // call lands in the new queue and is neither lost nor sent twice.
    client->send(Json(std::exchange(queue, {})));
}

void CustomMetricsManager::FindCountry() {
    if (std::exchange(isFindingCountry, true)) return;
    calls.Send({.url = addresses.trace, .timeLimitSeconds = HttpCalls::LONGEST_SECONDS},
               [this](const HttpReply& reply) { TakeCountry(reply); });
}

void CustomMetricsManager::TakeCountry(const HttpReply& reply) {
    constexpr std::string_view LINE = "loc=";
    // Empty is an answer too, unlike no value: after a failed request the events go out without a
    // country instead of waiting on.
    country = "";
    for (const std::string_view line : Split(reply.body, '\n')) {
        if (!reply.Succeeded() || !line.starts_with(LINE)) continue;
        // "loc=DE" gives "DE"; "loc=D" gives a single letter, which is logged and emptied below.
        country = std::string(line.substr(LINE.size(), 2));
        break;
    }
    if (country->size() != 2) {
        logger.Error("Invalid country code: {0}", *country);
        country = "";
    }
    AttemptSendEvents(false);
}

}  // namespace zandrel
