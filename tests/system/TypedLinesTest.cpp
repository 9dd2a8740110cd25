/*
 * Follows whole lines from a pipe to a listener. TypedLines reads an open descriptor, HandedLines
 * a named pipe that HandOver writes to, and both pass through Arrivals, whose Deliver the tests
 * call again and again while they wait.
 */
#include <fcntl.h>
#include <gtest/gtest.h>
#include <string>
#include <sys/stat.h>
#include <unistd.h>

#include "RecordingLogger.h"
#include "TemporaryFolder.h"
#include "core/Arrivals.h"
#include "system/HandedLines.h"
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
        // The inner scope ends the reader before the descriptor it reads from is closed.
        const TypedLines lines(
            arrivals, [&](const std::string& line) { heard += line + "|"; }, ends[0]);
        const auto type = [&](const std::string& text) {
            ASSERT_EQ(write(ends[1], text.data(), text.size()), static_cast<ssize_t>(text.size()));
        };
        const auto waitFor = [&](const std::string& wanted) {
            // At most 500 rounds of 10 milliseconds, so about five seconds before the comparison
            // fails.
            for (int attempt = 0; attempt < 500 && heard != wanted; ++attempt) {
                usleep(10'000);
                arrivals.Deliver();
            }
            EXPECT_EQ(heard, wanted);
        };
        // The empty line counts as a line, hence the second bar; "SetB" is held back until "ots 3"
        // and its line end complete it.
        type("PlayRoyale 8\n\nSetB");
        waitFor("PlayRoyale 8||");
        type("ots 3\n");
        waitFor("PlayRoyale 8||SetBots 3|");
    }
    close(ends[0]);
    close(ends[1]);
}

TEST(HandedLinesTest, AnotherProgramHandsOverWhatItWasGivenWhileSomebodyListens) {
    RecordingLogger logger;
    Arrivals arrivals(logger);
    const TemporaryFolder folder;
    const std::filesystem::path pipe = folder / "links";
    std::string heard;
    EXPECT_FALSE(HandedLines::HandOver(pipe, "zandrel://none"));
    // The second round uses the same path, so a listener that has gone must not keep the next one
    // from listening.
    for (const std::string link : {"zandrel://one", "zandrel://two"}) {
        {
            const HandedLines lines(
                arrivals, [&](const std::string& line) { heard = line; }, pipe);
            EXPECT_TRUE(HandedLines::HandOver(pipe, link));
            for (int attempt = 0; attempt < 500 && heard != link; ++attempt) {
                usleep(10'000);
                arrivals.Deliver();
            }
        }
        EXPECT_EQ(heard, link);
        EXPECT_FALSE(HandedLines::HandOver(pipe, "nobody is there any more"));
    }
}

TEST(HandedLinesTest, AProgramThatStandsStillGetsNothing) {
    const TemporaryFolder folder;
    const std::string pipe = folder / "links";
    ASSERT_EQ(mkfifo(pipe.c_str(), S_IRUSR | S_IWUSR), 0);
    // Opened for both directions, the pipe has a reader, yet nobody ever takes anything out of it.
    const int frozen = open(pipe.c_str(), O_RDWR | O_NONBLOCK);
    EXPECT_FALSE(HandedLines::HandOver(pipe, "zandrel://one"));
    char left;
    // An empty pipe that still has a writer gives -1 here; a 1 would mean that the refused link
    // had stayed in it.
    EXPECT_EQ(read(frozen, &left, 1), -1) << "it would be opened twice, and late";
    close(frozen);
}

}  // namespace
}  // namespace zandrel
