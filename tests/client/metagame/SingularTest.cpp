/*
 * Gives the client an attribution service that only records what it is told, then stores ages and
 * reports a match result. The two recorded lists show what would have left the client and in which
 * order.
 */
#include <gtest/gtest.h>

#include "client/TestClient.h"
#include "client/account/AgeSliderUI.h"
#include "client/account/SingularManager.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/metagame/PlayerMatchResultManager.h"

namespace zandrel {
namespace {

struct Service final : IAttributionService {
    void Start(const std::string&) override {}
    void LimitDataSharing(bool isLimited) override { limits.push_back(isLimited); }
    void LogEvent(const std::string& name, const Attributes& attributes) override {
        // An event must carry an integer as its first attribute: at(0) throws if there is none,
        // and std::get throws if it holds another type.
        events.push_back(name + " " + std::to_string(std::get<std::int64_t>(attributes.at(0).second)));
    }

    std::vector<bool> limits;
    std::vector<std::string> events;
};

TEST(SingularTest, MatchesAreCountedAndNothingIsSharedAboutChildren) {
    Service service;
    TestClient client;
    client.services.attribution = &service;
    const auto& manager = *client.hub->singularManager;
    manager.UpdateTrackingForAge();
    EXPECT_TRUE(service.limits.empty()) << "no age is known";
    for (const int age : {12, 13}) {
        client.hub->playerPrefsManager->prefs.SetInt(AgeSliderUI::KeyOfAge(*client.hub), age);
        manager.UpdateTrackingForAge();
    }
    // Age 12 limits sharing and 13 lifts the limit, so the border lies between them. Exactly two
    // entries also show that the earlier call without an age passed nothing on.
    EXPECT_EQ(service.limits, (std::vector{true, false}));
    client.hub->playerMatchResultManager->OnPMRReceived({});
    EXPECT_EQ(service.events, (std::vector<std::string>{"games_played/match_end 1"}));
}

}  // namespace
}  // namespace zandrel
