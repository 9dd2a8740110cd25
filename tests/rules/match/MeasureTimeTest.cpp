#include <gtest/gtest.h>

#include "Side.h"
#include "protocol/events/MeasureTimeEvent.h"
#include "rules/match/SharedMeasureTimeManager.h"

namespace zandrel {
namespace {

TEST(MeasureTimeTest, KnowsHowLongAPlayersAnswerTakes) {
    constexpr std::uint16_t PLAYER = 7;
    Side side;
    SharedMeasureTimeManager& times = *side.shared.sharedMeasureTimeManager;
    times.SetServerObjectID(0);
    times.AddServerObjectIDToMeasure(PLAYER);
    MeasureTimeEvent probe;
    for (std::uint32_t second = 0; second < 12; ++second) {
        side.serverTime = static_cast<float>(second);
        times.OneSecondUpdate();
        side.serverTime += second % 2 == 0 ? 0.1F : 0.2F;
        probe.index = second;
        times.ReceiveEvent(PLAYER, probe);
    }
    EXPECT_NEAR(times.GetAverageTimeForID(PLAYER), 0.15, 0.01);
    side.log.Clear();

    probe.index = 5000;
    times.ReceiveEvent(PLAYER, probe);
    EXPECT_TRUE(side.log.Contains("received response for unsent MTE"));
    EXPECT_FLOAT_EQ(times.GetAverageTimeForID(8), 0) << "nobody asked";
    side.serverTime = 30;  // all answers are too old
    times.OneSecondUpdate();
    EXPECT_FLOAT_EQ(times.GetAverageTimeForID(PLAYER), 0);
}

}  // namespace
}  // namespace zandrel
