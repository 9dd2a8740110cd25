#include <gtest/gtest.h>
#include <string>
#include <unistd.h>

#include "RecordingLogger.h"
#include "core/Arrivals.h"
#include "system/TypedLines.h"

namespace zandrel {
namespace {

TEST(TypedLinesTest, WholeLinesArriveOneByOne) {
    RecordingLogger logger;
    Arrivals arrivals(logger);
    int ends[2];
    ASSERT_EQ(pipe(ends), 0);
    std::string heard;
    {
        const TypedLines lines(
            arrivals, [&](const std::string& line) { heard += line + "|"; }, ends[0]);
        const auto type = [&](const std::string& text) {
            ASSERT_EQ(write(ends[1], text.data(), text.size()), static_cast<ssize_t>(text.size()));
        };
        const auto waitFor = [&](const std::string& wanted) {
            for (int attempt = 0; attempt < 500 && heard != wanted; ++attempt) {
                usleep(10'000);
                arrivals.Deliver();
            }
            EXPECT_EQ(heard, wanted);
        };
        type("PlayRoyale 8\n\nSetB");
        waitFor("PlayRoyale 8||");
        type("ots 3\n");
        waitFor("PlayRoyale 8||SetBots 3|");
    }
    close(ends[0]);
    close(ends[1]);
}

}  // namespace
}  // namespace zandrel
