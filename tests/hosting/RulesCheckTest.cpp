/*
 * Takes the end date from each season in the real rules, so that they overlap, and expects the
 * check to find no fault.
 */
#include <gtest/gtest.h>

#include "Configuration.pb.h"

#include "hosting/ResourceFolder.h"
#include "hosting/RulesCheck.h"

namespace zandrel {
namespace {

TEST(RulesCheckTest, SeasonsThatOverlapCanBePlayed) {
    const ResourceFolder resources(BUILD_FOLDER "/data/Resources");
    ::Configuration::Configuration rules;
    ASSERT_TRUE(rules.ParseFromString(resources.ReadConfiguration().value()));
    int numSeasons = 0;
    for (auto& event : *rules.mutable_eventdatas()) {
        if (!event.has_battlepassdisplay()) continue;
        event.clear_enddate();
        ++numSeasons;
    }
    // With a single season nothing could overlap, and the test would prove nothing.
    ASSERT_GT(numSeasons, 1);
    EXPECT_EQ(FindFaultOfRules(rules.SerializeAsString(), resources), "");
}

}  // namespace
}  // namespace zandrel
