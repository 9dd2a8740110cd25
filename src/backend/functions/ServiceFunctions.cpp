// What belongs to the game rather than to a player.

#include <algorithm>
#include <chrono>
#include <string_view>

#include "backend/GameRules.h"
#include "backend/Office.h"
#include "backend/Times.h"
#include "backend/economy/Rankings.h"
#include "backend/functions/GameFunctions.h"
#include "backend/live/Chat.h"
#include "backend/matches/DefenseSequence.h"
#include "core/Clock.h"
#include "core/Format.h"
#include "core/LoggerBase.h"
#include "rules/configuration/ConfigurationManager.h"
#include "schema/DateText.h"

namespace zandrel {

namespace {

// --- GetConfigData -------------------------------------------------------------------------------------------------

Json DescribeDefense() {
    // The order of play is kept in an array of its own, because the members of a JSON object have
    // no order to rely on.
    Json sequence = Json::array();
    Json stages = Json::object();
    for (const DefenseStage& stage : DefenseStagesInPlayOrder()) {
        Json waves = Json::array();
        for (const DefenseWave& wave : stage.waves) {
            waves.push_back({{"rewardSet",
                              {{"victoryKeys", wave.rewardPerPlayer.victoryKeys},
                               {"regularKeys", wave.rewardPerPlayer.regularKeys}}}});
        }
        sequence.push_back(stage.id);
        // Stored under the same id that was added to the sequence, which is how the two are
        // joined.
        stages[stage.id] = {{"waves", waves}};
    }
    return {{"stageSequence", sequence}, {"stages", stages}};
}

Json DescribeGuardians(const GameRules& rules) {
    Json guardians = Json::array();
    for (const MetaID guardian : rules.Guardians()) {
        // The braces make an array that holds 0, not a number, so skins can be appended. Skin 0 is
        // thus listed for each guardian, ahead of those from the rules.
        Json skins{0};
        for (const int skin : rules.SkinsOf(guardian))
            skins.push_back(skin);
        guardians.push_back({{"characterID", rules.Configuration().GetObjectType(guardian)}, {"skins", skins}});
    }
    return guardians;
}

/// Holidays come again every year: their dates are written without one.
std::string RunningHoliday(const GameRules& rules, std::int64_t now) {
    constexpr std::size_t YEAR = std::string_view("2026-").size();
    // Cuts off the first five characters, the year and its dash. What remains starts with month
    // and day, so comparing it as text also compares it by time.
    const std::string today = ToDateText(now).substr(YEAR);
    for (const auto& [holiday, span] : rules.Numbers().at("holidays").items()) {
        const auto start = span.at("startDate").get<std::string>();
        const auto end = span.at("endDate").get<std::string>();
        const bool hasBegun = start <= today;
        const bool isOver = end <= today;
        // From "12-20" to "01-05", the end is less than the start. On "12-28" it has begun, on
        // "01-03" it is not over, and either is enough. On "03-01" neither holds. A span within
        // one year needs both. The end itself no longer belongs to the holiday.
        const bool spansNewYear = end < start;
        if (spansNewYear ? hasBegun || !isOver : hasBegun && !isOver) return holiday;
    }
    return "";
}

Json DescribeFeatures(const FunctionCall& call) {
    // A copy, so that adding the holiday leaves the shared rules as they are.
    Json features = call.office.rules.Numbers().at("features");
    features["holiday"] = RunningHoliday(call.office.rules, call.office.clock.UtcMilliseconds());
    return features;
}

Json GetConfigData(FunctionCall& call) {
    const GameRules& rules = call.office.rules;
    // Version and hash both have to match what the client holds. Otherwise the current pair is
    // noted as a change, which Run sends in "serverResponses"; the rest of the reply is the same
    // in both cases.
    const bool isSame =
        NumberOf(call.data, "configurationVersion", INT32_MIN, INT32_MAX) == rules.ConfigurationVersion() &&
        NumberOf(call.data, "configurationHash", 0, UINT32_MAX) == rules.ConfigurationHash();
    if (!isSame) call.changes.Configuration(rules.ConfigurationVersion(), rules.ConfigurationHash());
    return {{"version", rules.ConfigurationVersion()},       {"defenseConfig", DescribeDefense()},
            {"rankingConfig", DescribeRanking(call.office)}, {"priceConfig", rules.Numbers().at("prices")},
            {"featureConfig", DescribeFeatures(call)},       {"characterConfig", DescribeGuardians(rules)}};
}

// --- Notes and wishes ----------------------------------------------------------------------------------------------

Json SetNotificationSetting(FunctionCall& call) {
    constexpr std::size_t MOST_SETTINGS = 50;
    Json& settings = call.OwnAccount().document["notificationSettings"];
    settings[TextOf(call.data, "settingName", 64)] = FlagOf(call.data, "value");
    // Checked after writing, so that changing one of 50 existing settings still works. A 51st
    // makes the size 51, and the refusal leaves before Run saves the account.
    if (settings.size() > MOST_SETTINGS) throw Refusal("Full");
    return Json::object();
}

/// For whoever runs the backend. The log never holds what players write.
void KeepReport(FunctionCall& call, const char* kind, const Json& content) {
    constexpr std::int64_t MOST_A_DAY = 20;       // of one player
    constexpr std::int64_t MOST_OF_A_KIND = 200;  // of all together, however many guests a stranger makes
    constexpr std::int64_t DAYS_KEPT = 90;
    Store& store = call.office.store;
    const std::int64_t now = call.office.clock.UtcMilliseconds();
    // Old reports are cleared whenever a new one arrives.
    store.Run("DELETE FROM reports WHERE time <= ?1", call.office.calendar.Now().earliest - DAYS_KEPT * MS_PER_DAY);
    // Counts the last 24 hours rather than a calendar day, and each kind by itself. With 19
    // reports of a kind the next is kept; with 20 it is refused.
    const auto today = store.Run("SELECT COUNT(*) FROM reports WHERE uid = ?1 AND kind = ?2 AND time > ?3", call.uid,
                                 kind, now - MS_PER_DAY);
    if (today[0].Number(0) >= MOST_A_DAY) throw Refusal("TooOften");
    // Inserted before the trimming below, so the new report counts as well. With 201 of a kind,
    // 120 from one player and 81 from another, the oldest of the 120 goes. One comes and at most
    // one goes, so the number does not grow past 200.
    store.Run("INSERT INTO reports (time, uid, kind, content) VALUES (?1, ?2, ?3, ?4)", now, call.uid, kind,
              content.dump());
    // Whoever sends most makes room, so that nobody can push out what others have to say.
    store.Run(
        "DELETE FROM reports WHERE (SELECT COUNT(*) FROM reports WHERE kind = ?1) > ?2 AND id = "
        "(SELECT MIN(id) FROM reports WHERE kind = ?1 GROUP BY uid ORDER BY COUNT(*) DESC, MIN(id) LIMIT 1)",
        kind, MOST_OF_A_KIND);
    call.office.logger.Info("a report: {0}", kind);
}

Json ErrorReport(FunctionCall& call) {
    // The text is limited to 16384, as the report is stored whole.
    KeepReport(call, "error", {{"stackTrace", OptionalText(call.data, "stackTrace", 16384)}});
    return Json::object();
}

Json FeedbackRecommend(FunctionCall& call) {
    KeepReport(call, "feedback",
               {{"recommendValue", NumberOf(call.data, "recommendValue", -1, 1)},
                {"feedbackText", OptionalText(call.data, "feedbackText", 4096)},
                {"email", call.OwnAccount().IsChild() ? "" : OptionalText(call.data, "email")}});
    return Json::object();
}

/// Who has no name of their own is known by the one of the last match.
std::string FindReported(FunctionCall& call, const std::string& name) {
    // The last match is searched first, so a name seen there wins over an account of the same
    // name. Players without an id are passed over, since a report needs somebody to point to.
    const Json& document = call.OwnAccount().document;
    if (document.contains("lastMatchData")) {
        for (const Json& player : document["lastMatchData"]["playerData"]) {
            const std::string id = player["id"];
            if (player["userName"] == name && !id.empty()) return id;
        }
    }
    const auto reported = call.office.accounts.FindByName(name);
    if (!reported) throw Refusal("NoSuchPlayer");
    return *reported;
}

Json ReportPlayer(FunctionCall& call) {
    static constexpr std::string_view CATEGORIES[] = {"insult", "cheating", "name", "teaming", "left", "other"};
    const std::string category = TextOf(call.data, "category", 64);
    // The category has to be one from the list; anything else counts as a malformed request rather
    // than a refusal.
    if (std::ranges::find(CATEGORIES, category) == std::end(CATEGORIES)) {
        throw RequestError(400, "Backend/Malformed");
    }
    const std::string reported = FindReported(call, TextOf(call.data, "userName"));
    // Compared by uid and only after the search, because the name alone does not show that it
    // leads back to the caller.
    if (reported == call.uid) throw Refusal("NotAllowed");
    KeepReport(call, "player",
               {{"reported", reported},
                {"category", category},
                {"text", OptionalText(call.data, "text", 1000)},
                {"match", OptionalText(call.data, "photonGameID", 64)}});
    return Json::object();
}

/// With what was said before, since the channel forgets it.
Json ReportChatMessage(FunctionCall& call) {
    constexpr std::size_t MOST_MESSAGES = 50;  // as many as clients show
    constexpr std::int64_t BEFORE = 10;
    Json quotes = Json::array();
    for (const Json& named : ListOf(call.data, "chatDatas", MOST_MESSAGES)) {
        const std::string path = TextOf(named, "chatPath");
        // Checked for each message before it is quoted, so a report reaches no further than the
        // chats its sender may read.
        if (!MayReadChat(call.office, call.uid, path)) throw Refusal("NotAllowed");
        // Only the first message brings up to 10 earlier ones along. For three messages, the
        // numbers asked for are 10, 0 and 0, which keeps the report from repeating the same lines.
        const Json quote = QuoteChat(call.office, path, TextOf(named, "key"), quotes.empty() ? BEFORE : 0);
        if (quote.empty()) throw Refusal("NotFound");
        // The last record of a quote is the reported message itself, and those before it are
        // context. Its sender must not be the caller.
        if (quote.back()["senderId"] == call.uid) throw Refusal("NotAllowed");
        quotes.push_back({{"chatPath", path}, {"records", quote}, {"reported", quote.back()["senderId"]}});
    }
    // An empty list skips the loop with all its checks and would otherwise be stored as a report
    // without content.
    if (quotes.empty()) throw Refusal("NotFound");
    // All messages make one report and count once toward the daily limit. Nothing is stored before
    // the loop ends, so one bad message refuses them all.
    KeepReport(call, "chat", quotes);
    return Json::object();
}

/// Metrics go nowhere, and nothing is sent to devices.
Json Accept(FunctionCall&) {
    return Json::object();
}

// What the host wants to show, as it stands in rules.json.
Json GetVideos(FunctionCall& call) {
    return {{"videos", call.office.rules.Numbers().at("featured").at("videos")}};
}
Json GetStreams(FunctionCall& call) {
    return {{"streams", call.office.rules.Numbers().at("featured").at("streams")}};
}

// No entry names a Caller, so Run admits the signed in alone. KeepReport needs that, as it counts
// reports by uid.
constexpr GameFunction SERVICE_FUNCTIONS[] = {
    {"GetConfigData", GetConfigData},
    {"SetNotificationSetting", SetNotificationSetting},
    {"ErrorReport", ErrorReport},
    {"FeedbackRecommend", FeedbackRecommend},
    {"ReportPlayer", ReportPlayer},
    {"ReportChatMessage", ReportChatMessage},
    {"LogEvents", Accept},
    {"SubscribeDevice", Accept},
    {"UnsubscribeDevice", Accept},
    {"GetYoutubeVideos", GetVideos},
    {"GetTwitchStreams", GetStreams},
};

}  // namespace

std::span<const GameFunction> ServiceFunctions() {
    return SERVICE_FUNCTIONS;
}

}  // namespace zandrel
