// What belongs to the game rather than to a player.

#include <chrono>

#include "backend/GameRules.h"
#include "backend/Office.h"
#include "backend/economy/Rankings.h"
#include "backend/functions/GameFunctions.h"
#include "core/Clock.h"
#include "core/Format.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/DefenseStage.h"

namespace zandrel {

namespace {

// --- GetConfigData -------------------------------------------------------------------------------------------------

Json DescribeDefense() {
    Json sequence = Json::array();
    Json stages = Json::object();
    for (const DefenseStage& stage : BuiltInDefenseStages()) {
        Json waves = Json::array();
        for (const DefenseWave& wave : stage.waves) {
            waves.push_back({{"rewardSet",
                              {{"victoryKeys", wave.rewardPerPlayer.victoryKeys},
                               {"regularKeys", wave.rewardPerPlayer.regularKeys}}}});
        }
        sequence.push_back(stage.id);
        stages[stage.id] = {{"waves", waves}};
    }
    return {{"stageSequence", sequence}, {"stages", stages}};
}

Json DescribeGuardians(const GameRules& rules) {
    Json guardians = Json::array();
    for (const MetaID guardian : rules.Guardians()) {
        Json skins{0};
        for (const int skin : rules.SkinsOf(guardian))
            skins.push_back(skin);
        guardians.push_back({{"characterID", rules.Configuration().GetObjectType(guardian)}, {"skins", skins}});
    }
    return guardians;
}

Json GetConfigData(FunctionCall& call) {
    const GameRules& rules = call.office.rules;
    const bool isSame =
        NumberOf(call.data, "configurationVersion", INT32_MIN, INT32_MAX) == rules.ConfigurationVersion() &&
        NumberOf(call.data, "configurationHash", 0, UINT32_MAX) == rules.ConfigurationHash();
    if (!isSame) call.changes.Configuration(rules.ConfigurationVersion(), rules.ConfigurationHash());
    return {{"version", rules.ConfigurationVersion()},
            {"defenseConfig", DescribeDefense()},
            {"rankingConfig", DescribeRanking(call.office)},
            {"priceConfig", rules.Numbers().at("prices")},
            {"featureConfig", rules.Numbers().at("features")},
            {"characterConfig", DescribeGuardians(rules)}};
}

// --- Notes and wishes ----------------------------------------------------------------------------------------------

Json SetNotificationSetting(FunctionCall& call) {
    constexpr std::size_t MOST_SETTINGS = 50;
    Json& settings = call.OwnAccount().document["notificationSettings"];
    settings[TextOf(call.data, "settingName", 64)] = FlagOf(call.data, "value");
    if (settings.size() > MOST_SETTINGS) throw Refusal("Full");
    return Json::object();
}

void KeepReport(FunctionCall& call, const char* kind, const Json& content) {
    constexpr std::int64_t MOST_REPORTS = 1000;
    Store& store = call.office.store;
    store.Run("INSERT INTO reports (time, uid, kind, content) VALUES (?1, ?2, ?3, ?4)",
              call.office.clock.UtcMilliseconds(), call.uid, kind, content.dump());
    store.Run("DELETE FROM reports WHERE id <= (SELECT MAX(id) FROM reports) - ?1", MOST_REPORTS);
}

Json ErrorReport(FunctionCall& call) {
    KeepReport(call, "error", {{"stackTrace", OptionalText(call.data, "stackTrace", 16384)}});
    return Json::object();
}

Json FeedbackRecommend(FunctionCall& call) {
    KeepReport(call, "feedback",
               {{"recommendValue", NumberOf(call.data, "recommendValue", 0, 100)},
                {"feedbackText", OptionalText(call.data, "feedbackText", 4096)},
                {"email", OptionalText(call.data, "email")}});
    return Json::object();
}

/// Metrics go nowhere, and nothing is sent to devices.
Json Accept(FunctionCall&) {
    return Json::object();
}
Json GiveNoVideos(FunctionCall&) {
    return {{"videos", Json::array()}};
}
Json GiveNoStreams(FunctionCall&) {
    return {{"streams", Json::array()}};
}

constexpr GameFunction FUNCTIONS[] = {
    {"GetConfigData", GetConfigData},
    {"SetNotificationSetting", SetNotificationSetting},
    {"ErrorReport", ErrorReport},
    {"FeedbackRecommend", FeedbackRecommend},
    {"LogEvents", Accept},
    {"SubscribeDevice", Accept},
    {"UnsubscribeDevice", Accept},
    {"GetYoutubeVideos", GiveNoVideos},
    {"GetTwitchStreams", GiveNoStreams},
};

}  // namespace

std::span<const GameFunction> ServiceFunctions() {
    return FUNCTIONS;
}

}  // namespace zandrel
