/*
 * Checks how the query of a link is split into names and values.
 */
#include <gtest/gtest.h>

#include "accounts/DeepLinkManager.h"

namespace zandrel {
namespace {

TEST(DeepLinkTest, WordsOfALinkAreKept) {
    using Values = std::map<std::string, DeepLinkManager::Value>;
    // A name without "=" has no value, while "b=" has an empty one. In "a=1=2" the value ends at
    // the second "=", "=3" has no name and is dropped, and "#" ends the query.
    const struct {
        const char* link;
        Values found;
    } cases[] = {
        {"zandrel://play?room=us004711&log-metrics", {{"room", "us004711"}, {"log-metrics", std::nullopt}}},
        {"https://example.org/?a=1=2&=3&b=#c=4", {{"a", "1"}, {"b", ""}}},
        {"https://example.org/play", {}},
    };
    for (const auto& [link, found] : cases) {
        DeepLinkManager links;
        EXPECT_TRUE(links.OnDeepLinkActivated(link));
        EXPECT_EQ(links.Parameters(), found) << link;
    }
    EXPECT_FALSE(DeepLinkManager().OnDeepLinkActivated("us004711"));
}

}  // namespace
}  // namespace zandrel
