/*
 * Feeds a playback buffer with timed positions that come late, unevenly, in gaps or not at all,
 * and looks at what it shows frame by frame. Updates are added before the frame is played, and
 * Play gets the current time and the length of the frame. It may have nothing to show yet, and
 * such frames are skipped where strides are measured. The tests judge two things: how far the
 * figure moves in a frame, and how much delay is left after a disturbance.
 */
#include <algorithm>
#include <cmath>
#include <deque>
#include <gtest/gtest.h>

#include "client/objects/PlaybackBuffer.h"
#include "core/Random.h"

namespace zandrel {
namespace {

constexpr float SPEED = 3;
constexpr double BETWEEN_UPDATES = 0.05;

/// Somebody who walks at a steady pace, as seen over a line.
struct Walk {
    const char* name;
    double framesPerSecond;
    double loss;
    double jitter;

    /// How far the figure went in each frame, as a share of what it should have been, from the fifth second on.
    std::vector<double> Strides() const {
        // The fixed seed gives the same losses and delays in each run.
        Random chance(1);
        PlaybackBuffer buffer;
        std::deque<std::pair<double, ObjectState>> line;  // by arrival
        std::vector<double> strides;
        double nextSent = 0;
        float before = 0;
        for (double now = 0; now < 60; now += 1 / framesPerSecond) {
            // Sends whatever has fallen due since the last frame: at 60 frames a second that is an
            // update in about every third frame.
            for (; nextSent <= now; nextSent += BETWEEN_UPDATES) {
                const auto time = static_cast<float>(nextSent);
                const ObjectState state{SPEED * time, 0, 1, time};
                if (!chance.Chance(static_cast<float>(loss))) {
                    // With a jitter of 0.03 an update arrives 75 to 105 milliseconds after it was
                    // sent. The jitter has to stay below the 50 milliseconds between updates, or
                    // the queue would no longer be in order of arrival.
                    line.emplace_back(nextSent + 0.075 + jitter * chance.Double(), state);
                }
            }
            // No more than one update is taken in a frame, and others that have arrived wait for
            // the next.
            if (!line.empty() && line.front().first <= now) {
                buffer.Add(line.front().second);
                line.pop_front();
            }
            // The usual delay is taken off the clock: what was sent at 2.0 arrives at 2.075 on a
            // steady line, just when Play is asked for 2.0.
            const auto seen = buffer.Play(static_cast<float>(now - 0.075), static_cast<float>(1 / framesPerSecond));
            if (!seen) continue;
            // The result is 1 at the right pace, 0 for a halt and negative for a step back. At 60
            // frames a second a move of 0.05 gives 0.05 * 60 / 3 = 1.
            if (now > 5) strides.push_back((seen->x - before) * framesPerSecond / SPEED);
            before = seen->x;
        }
        return strides;
    }
};

TEST(PlaybackBufferTest, WhoWalksIsSeenToGlideWhateverTheLineLoses) {
    const Walk walks[] = {
        {"steady", 60, 0, 0},          {"uneven", 60, 0, 0.03},
        {"5 % lost", 60, 0.05, 0.02},  {"5 % lost on a slow machine", 30, 0.05, 0.02},
        {"20 % lost", 144, 0.2, 0.04},
    };
    for (const Walk& walk : walks) {
        const std::vector<double> strides = walk.Strides();
        ASSERT_FALSE(strides.empty());
        // Catching up may make the figure at most a quarter too fast. It may not walk backwards
        // beyond a trace of rounding, and fewer than 2 in 100 frames may fall below half the pace.
        EXPECT_LT(*std::max_element(strides.begin(), strides.end()), 1.25) << walk.name;
        EXPECT_GE(*std::min_element(strides.begin(), strides.end()), -0.01) << walk.name;
        const auto numHalting = std::count_if(strides.begin(), strides.end(), [](double way) { return way < 0.5; });
        EXPECT_LT(static_cast<double>(numHalting) / static_cast<double>(strides.size()), 0.02) << walk.name;
    }
}

TEST(PlaybackBufferTest, AfterAnOutageTheFigureCatchesUpWithoutAJump) {
    PlaybackBuffer buffer;
    float before = 0;
    float longestStride = 0;
    for (int frame = 0; frame < 600; ++frame) {
        const float now = static_cast<float>(frame) / 60;
        // The last update before the outage is that of frame 300 and the next that of frame 360,
        // so the figure is suddenly a second, or 3 units, behind.
        const bool isLineDead = frame > 300 && frame < 360;
        if (frame % 3 == 0 && !isLineDead) buffer.Add({SPEED * now, 0, 1, now});
        const auto seen = buffer.Play(now, 1.F / 60);
        if (!seen) continue;
        longestStride = std::max(longestStride, seen->x - before);
        before = seen->x;
    }
    // A normal stride is 0.05 and the limit 0.105, so the figure may run at about double speed. It
    // has the remaining four seconds to bring the delay down.
    EXPECT_LT(longestStride, 2.1F * SPEED / 60);
    EXPECT_LT(buffer.Delay(), 0.15F);
}

/// The server goes on to tell where somebody stands who is dead or chooses a start, but by the time of their last step.
TEST(PlaybackBufferTest, WhoHasPausedIsSoonSeenOnTimeAgain) {
    for (const bool isToldOfMeanwhile : {false, true}) {
        PlaybackBuffer buffer;
        for (int frame = 0; frame < 540; ++frame) {
            const float now = static_cast<float>(frame) / 60;
            const bool isPausing = frame > 300 && frame < 480;
            const bool isStillTold = isToldOfMeanwhile || frame > 470;
            // During the pause the time stays at 5, that of frame 300. In the silent case only
            // frames 471, 474 and 477 repeat it before the clock goes on at 8. Neither the repeats
            // nor the gap may be taken for a slow line.
            if (frame % 3 == 0 && (!isPausing || isStillTold)) buffer.Add({0, 0, 1, isPausing ? 5 : now});
            buffer.Play(now, 1.F / 60);
        }
        EXPECT_LT(buffer.Delay(), 0.1F);
    }
}

/// Only the oldest of the updates that came meanwhile is taken in the frame itself.
TEST(PlaybackBufferTest, AfterALongFrameNobodyIsShownLate) {
    PlaybackBuffer buffer;
    for (int update = 0; update < 70; ++update) {
        const float now = static_cast<float>(update) * 0.05F;
        if (update > 50 && update < 60) continue;  // the frame lasts
        // Update 60 comes at 3.0 but carries the time 2.55, that of update 51, the first one
        // missed. Taken for the delay of the line, those 0.45 seconds would keep the figure late.
        const float told = update == 60 ? now - 0.45F : now;
        buffer.Add({SPEED * told, 0, 1, told});
        buffer.Play(now, update == 60 ? 0.5F : 0.05F);
    }
    EXPECT_LT(buffer.Delay(), 0.1F);
}

TEST(PlaybackBufferTest, WhoWasMovedByTheServerDoesNotGlideThere) {
    PlaybackBuffer buffer;
    for (int update = 0; update < 10; ++update) {
        const float now = static_cast<float>(update) * 0.05F;
        buffer.Add({update < 9 ? 0.F : 20.F, 0, 1, now});
    }
    // Has to come before Play, which must then show 20 at once and no point on the way from 0.
    buffer.MoveAllToNewest();
    EXPECT_EQ(buffer.Play(0.45F, 0.016F), (Vector2{20, 0}));
}

}  // namespace
}  // namespace zandrel
