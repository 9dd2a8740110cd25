/*
 * Points the variables for the user's folders at a temporary home and compares the paths that come
 * back.
 */
#include <filesystem>
#include <gtest/gtest.h>

#include "Environment.h"
#include "TemporaryFolder.h"
#include "system/Folders.h"

namespace zandrel {
namespace {

TEST(FoldersTest, FollowTheDesktopAndBelongToThePlayerAlone) {
    const TemporaryFolder home;
    const Environment user("HOME", home.Path());
    const Environment data("XDG_DATA_HOME", "relative/is/ignored");
    const Environment cache("XDG_CACHE_HOME", home / "elsewhere");
    EXPECT_EQ(DataFolder(), home / ".local/share/zandrel");
    EXPECT_EQ(CacheFolder(), home / "elsewhere/zandrel");
    // The home starts empty, so this also shows that asking for the data folder creates it.
    EXPECT_EQ(std::filesystem::status(DataFolder()).permissions(), std::filesystem::perms::owner_all);
    EXPECT_TRUE(std::filesystem::exists(ProgramFolder() / "system-tests"));
}

}  // namespace
}  // namespace zandrel
