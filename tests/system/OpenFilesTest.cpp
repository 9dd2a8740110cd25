/*
 * Lowers the soft descriptor limit, calls AllowManyOpenFiles and expects 16,384, or the hard limit
 * if that is smaller.
 */
#include <algorithm>
#include <gtest/gtest.h>
#include <sys/resource.h>

#include "system/OpenFiles.h"

namespace zandrel {
namespace {

TEST(OpenFilesTest, AServerHasManyMoreThanTheUsualThousand) {
    rlimit before{};
    getrlimit(RLIMIT_NOFILE, &before);
    const rlimit usual{std::min<rlim_t>(before.rlim_max, 1024), before.rlim_max};
    setrlimit(RLIMIT_NOFILE, &usual);
    AllowManyOpenFiles();
    rlimit after{};
    getrlimit(RLIMIT_NOFILE, &after);
    // Put back before the check, so other tests in this process keep their limit.
    setrlimit(RLIMIT_NOFILE, &before);
    EXPECT_EQ(after.rlim_cur, std::min<rlim_t>(before.rlim_max, 16'384));
}

}  // namespace
}  // namespace zandrel
