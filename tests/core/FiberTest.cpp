/*
 * Runs work that pauses in the midst of its own calls, and checks that it goes on there with its
 * call stack intact. Start and Continue hand control over until the work pauses or ends, so one
 * trace shows both sides in order.
 */
#include <gtest/gtest.h>
#include <stdexcept>
#include <string>

#include "core/Fiber.h"

namespace zandrel {
namespace {

TEST(FiberTest, WorkGoesOnWhereItPaused) {
    Fiber fiber;
    std::string trace;
    const auto countDown = [&](const auto& self, int number) -> void {
        trace += std::to_string(number);
        fiber.Pause();
        if (number > 0) self(self, number - 1);
        trace += std::to_string(number);
    };
    for (int time = 0; time < 2; ++time) {
        fiber.Start([&] { countDown(countDown, 2); });
        while (fiber.IsPaused()) {
            trace += ' ';
            fiber.Continue();
        }
        trace += '|';
    }
    // The pauses come at 2, 1 and 0, each a call deeper; the last Continue then unwinds all three
    // calls and adds "012".
    EXPECT_EQ(trace, "2 1 0 012|2 1 0 012|");
}

TEST(FiberTest, ErrorsComeOut) {
    Fiber fiber;
    fiber.Start([&] {
        fiber.Pause();
        throw std::runtime_error("in the middle");
    });
    try {
        throw std::runtime_error("meanwhile");
    } catch (const std::runtime_error&) {
        // The fiber throws its own exception while the caller is still handling another one.
        EXPECT_THROW(fiber.Continue(), std::runtime_error);
    }
    EXPECT_FALSE(fiber.IsPaused());
    fiber.Start([] {});
    EXPECT_FALSE(fiber.IsPaused());
}

}  // namespace
}  // namespace zandrel
