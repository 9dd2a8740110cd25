#include <cmath>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "authoring/Tune.h"

namespace zandrel {
namespace {

constexpr std::size_t HEADER = 44;

std::vector<int> SamplesOf(const std::string& text) {
    Problems problems;
    const std::string wav = Tune::Read("a.tune", text, problems).ToWav();
    EXPECT_TRUE(problems.Empty());
    std::vector<int> samples;
    for (std::size_t at = HEADER; at < wav.size(); at += 2) {
        const auto low = static_cast<unsigned char>(wav[at]);
        samples.push_back(static_cast<signed char>(wav[at + 1]) * 256 + low);
    }
    return samples;
}

/// How often the sound swings up in its first second.
int PitchOf(const std::vector<int>& samples) {
    int swings = 0;
    for (std::size_t place = 1; place < 44100; ++place)
        swings += samples[place - 1] < 0 && samples[place] >= 0;
    return swings;
}

TEST(TuneTest, NotesHaveTheirPitchAndTheirLength) {
    EXPECT_NEAR(PitchOf(SamplesOf("tempo 60\nvoice sine 0.5 9\nA4*1.5")), 440, 1);
    EXPECT_NEAR(PitchOf(SamplesOf("tempo 60\nvoice triangle 0.5 9\nC5")), 523, 1);
    EXPECT_NEAR(PitchOf(SamplesOf("tempo 60\nvoice square 0.5 9\nF#3")), 185, 1);
    EXPECT_EQ(SamplesOf("tempo 120\nvoice sine 0.5 9\nA4 - // both\nA4*2").size(), 2U * 44100);
}

TEST(TuneTest, VoicesSoundTogetherAndNeverTooLoud) {
    const std::vector<int> both = SamplesOf("voice square 1 9\nA3*4\nvoice square 1 9\nA3");
    EXPECT_EQ(both.size(), 2U * 44100);
    EXPECT_EQ(std::abs(both[1000]), 32767);
    EXPECT_LT(std::abs(both[60000]), 32767);
}

TEST(TuneTest, WhatIsNoNoteIsNamedWithItsLine) {
    Problems problems;
    Tune::Read("a.tune", "C4\ntempo fast\nvoice flute 1 1\nvoice sine 1 1\nC4 H4\nC4*0\nC9\nC4", problems);
    const std::string what = ": this is no tempo, no voice and no notes that follow a voice";
    EXPECT_THAT(problems.Lines(), testing::ElementsAre("a.tune:1" + what, "a.tune:2" + what, "a.tune:3" + what,
                                                       "a.tune:5" + what, "a.tune:6" + what, "a.tune:7" + what));
}

}  // namespace
}  // namespace zandrel
