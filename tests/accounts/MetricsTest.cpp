/*
 * Checks when events are told, to which receiver, and where configuration values come from. Events
 * go two ways: to an analytics service, replaced here by a list of strings, and in batches to the
 * send function of a client. SignIn installs that client, and before it events only wait. Time is
 * a manual clock, while batches that are not forced need Deliver to be called until they show up.
 */
#include <gtest/gtest.h>

#include "RecordingLogger.h"
#include "TestServer.h"
#include "WaitUntil.h"
#include "accounts/ABConfigManager.h"
#include "accounts/CustomMetricsManager.h"
#include "accounts/DeepLinkManager.h"
#include "accounts/ServerResponseHandler.h"
#include "accounts/ServiceAddresses.h"
#include "accounts/UserStateManager.h"
#include "core/Clock.h"

namespace zandrel {
namespace {

// Notes an event as its name and the number of its parameters, such as "play 4", and a property as
// "name=value".
struct Service : IAnalyticsService {
    void LogEvent(const std::string& name, const Parameters& parameters) override {
        events.push_back(name + " " + std::to_string(parameters.size()));
    }
    void SetUserProperty(const std::string& name, const std::string& value) override {
        events.push_back(name + "=" + value);
    }
    std::vector<std::string> events;
};

struct MetricsTest : testing::Test {
    // The service is declared before the metrics and so outlives them, which a plain pointer
    // needs.
    MetricsTest() { metrics.analytics.service = &service; }

    // The functions refer to the fixture and are asked anew each time, so a test can change
    // isLoaded later.
    void SignIn() {
        metrics.SetClient(CustomMetricsManager::Client{.isSignedIn = [] { return true; },
                                                       .isAccountLoaded = [this] { return isLoaded; },
                                                       .send = [this](const auto& events) { sent.push_back(events); },
                                                       .uiState = [] { return "LOBBY"; }});
    }

    RecordingLogger logger;
    Arrivals arrivals{logger};
    HttpClient http{arrivals};
    ManualClock clock;
    ServiceAddresses addresses;  // nobody tells the country
    Service service;
    CustomMetricsManager metrics{http, addresses, clock, logger, {.model = "Test", .operatingSystem = "Test"}};
    bool isLoaded = true;
    std::vector<CustomMetricsManager::Json> sent;
};

TEST_F(MetricsTest, EventsWaitForAnAccountAndLeaveTogether) {
    for (int number = 0; number < 11; ++number)
        metrics.LogEvent("loading/step", EventParameters().Add("number", std::int64_t{number}), true);
    EXPECT_TRUE(service.events.empty()) << "nobody is signed in";
    SignIn();
    metrics.AttemptSendEvents(false);
    // Without force the batch does not leave at once, so arrivals are delivered until it is there.
    ASSERT_TRUE(WaitUntil([&] { return !sent.empty(); }, [&] { arrivals.Deliver(); }));
    // A session_start is put in front of the 11 events, which makes 12. The last one, with number
    // 10, is therefore at index 11.
    ASSERT_EQ(sent[0].size(), 12u);
    EXPECT_EQ(sent[0][0]["eventName"], "session_start");
    EXPECT_EQ(sent[0][11]["eventParameters"]["number"], 10);
    EXPECT_TRUE(sent[0][11]["eventParameters"].contains("loading_id"));

    metrics.LogEvent("ping", {}, true);
    // The list holds nothing else, so the events that had waited were not told to this service
    // afterwards.
    EXPECT_EQ(service.events, std::vector<std::string>{"ping 0"});
    metrics.LogEvent("play", EventParameters().Add("mode", "WAR").Add("ui_state", "of the caller"), true);
    EXPECT_EQ(service.events.back(), "play 4") << "with what is common to all";
    // Both new events have reached the analytics service at once, but for the client they wait
    // until sending is forced.
    EXPECT_EQ(sent.size(), 1u);
    metrics.AttemptSendEvents(true);
    EXPECT_EQ(sent.size(), 2u) << "the game may end at any moment";
    metrics.SetClient({});
    // Nothing is expected here but to get through: without a client there are no functions to
    // call.
    metrics.AttemptSendEvents(true);
}

TEST_F(MetricsTest, WhatRepeatsIsToldOnceInItsTime) {
    SignIn();
    // The calls come at 0, 10 and 31 seconds. With a limit of 30,000 ms the second is dropped and
    // the third is told again, which makes 2.
    for (const double pause : {0.0, 10.0, 21.0}) {
        clock.Advance(pause);
        metrics.LogEvent("limited", {}, true, 30'000);
    }
    EXPECT_EQ(service.events.size(), 2u);
    // Without a name for its source this one is not told, so the count rises only from 2 to 3. The
    // negative amount after it becomes a spending event.
    metrics.analytics.SendVirtualCurrencyEvent("", "COINS", 5);
    metrics.analytics.SendVirtualCurrencyEvent("chest", "COINS", -50);
    EXPECT_EQ(service.events.back(), "spend_virtual_currency 3");
    EXPECT_EQ(service.events.size(), 3u);
}

TEST_F(MetricsTest, TestersBringTheirOwnValues) {
    UserStateManager state(logger);
    ServerResponseHandler responses(state, logger);
    DeepLinkManager links;
    links.OnDeepLinkActivated("zandrel://play?ab-config=size:3,odd");
    // The link has brought a value, but without release-test it is ignored and the default 1 comes
    // back.
    EXPECT_EQ(ABConfigManager(responses, links, logger).GetInt("size", 1), 1) << "players cannot";
    links.OnDeepLinkActivated("zandrel://play?release-test");
    const ABConfigManager values(responses, links, logger);
    // "odd" has no colon and hence no value, which is logged while "size:3" beside it still
    // counts.
    EXPECT_TRUE(logger.Contains("odd"));
    // The server's 5 does not replace the tester's 3. "other" comes from the server too, but "x"
    // is no number, so GetInt falls back to 7.
    responses.ABConfigChanged.Raise({{"size", "5"}, {"other", "x"}});
    EXPECT_EQ(values.GetInt("size", 1), 3);
    EXPECT_EQ(values.GetSource("size"), ABConfigManager::ConfigSource::OVERRIDE);
    EXPECT_EQ(values.GetSource("other"), ABConfigManager::ConfigSource::SERVER);
    EXPECT_EQ(values.GetInt("other", 7), 7);
}

}  // namespace
}  // namespace zandrel
