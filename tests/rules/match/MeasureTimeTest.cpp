/*
 * Checks how the round trip to a player is measured. OneSecondUpdate sends a numbered question,
 * ReceiveEvent takes the answer with the same number, and the average comes from the time between
 * the two on the clock of the side. The tests move that clock by hand, so the order of setting the
 * time, asking and answering is what they really test.
 */
#include <gtest/gtest.h>
#include <map>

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
        // Questions are numbered from 0 by each OneSecondUpdate, so the number equals the second
        // in which it was asked.
        probe.index = second;
        times.ReceiveEvent(PLAYER, probe);
    }
    // Answers take 0.1 and 0.2 s in turn, which makes 0.15 on average.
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

TEST(MeasureTimeTest, AnAnswerBeforeItsQuestionCountsAsNoTime) {
    constexpr std::uint16_t PLAYER = 7;
    for (const float usual : {0.2F, 1.5F}) {
        Side side;
        SharedMeasureTimeManager& times = *side.shared.sharedMeasureTimeManager;
        times.SetServerObjectID(0);
        times.AddServerObjectIDToMeasure(PLAYER);
        for (std::uint32_t number = 0; number < 4; ++number) {
            side.serverTime = 5;
            times.OneSecondUpdate();
            // The first answer comes at 4.5 to a question asked at 5. It counts as 0 and not as
            // -0.5, so the mean of four is 3/4 of the usual time: 0.15 for 0.2 and 1.125 for 1.5.
            side.serverTime += number == 0 ? -0.5F : usual;
            MeasureTimeEvent answer;
            answer.index = number;
            times.ReceiveEvent(PLAYER, answer);
        }
        side.serverTime = 7;
        times.OneSecondUpdate();
        EXPECT_NEAR(times.GetAverageTimeForID(PLAYER), usual * 3 / 4, 0.01);
    }
}

TEST(MeasureTimeTest, ACutIsForgottenAtOnceButALongLineStaysLong) {
    constexpr std::uint16_t PLAYER = 7;
    const struct {
        const char* line;
        float usual;  // round trip
        int cutFrom;
        int cutUntil;  // when all answers come together
        float measured;
    } cases[] = {{"a cut of 8 s", 0.1F, 4, 12, 0.1F}, {"always slow", 1.5F, 0, 0, 1.5F}};
    for (const auto& each : cases) {
        Side side;
        SharedMeasureTimeManager& times = *side.shared.sharedMeasureTimeManager;
        times.SetServerObjectID(0);
        times.AddServerObjectIDToMeasure(PLAYER);
        // A multimap, because after the cut eight answers share the same moment.
        std::multimap<float, std::uint32_t> answers;  // by when they come
        for (int tenth = 0; tenth <= 130; ++tenth) {
            const float now = side.serverTime = static_cast<float>(tenth) / 10;
            // Answers that are due come in before the next question is asked in the same tenth.
            for (; !answers.empty() && answers.begin()->first <= now; answers.erase(answers.begin())) {
                MeasureTimeEvent answer;
                answer.index = answers.begin()->second;
                times.ReceiveEvent(PLAYER, answer);
            }
            if (tenth % 10 != 0) continue;
            times.OneSecondUpdate();
            const int second = tenth / 10;
            const bool isCut = second >= each.cutFrom && second < each.cutUntil;
            // Questions 4 to 11 are all answered at 12, which takes them 8 s down to 1 s.
            answers.emplace(isCut ? static_cast<float>(each.cutUntil) : now + each.usual, second);
        }
        // A plain mean of the 13 answers would be 36.5 / 13, about 2.8 s. One second after the cut
        // the result must be near 0.1 again, yet a line that is always slow must keep its 1.5.
        EXPECT_NEAR(times.GetAverageTimeForID(PLAYER), each.measured, 0.3) << each.line;
    }
}

}  // namespace
}  // namespace zandrel
