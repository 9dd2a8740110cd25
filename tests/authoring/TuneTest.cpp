/*
 * Checks tunes by measuring their sound instead of comparing it with stored files. A text is read,
 * played, made into a WAV and taken apart again into 44100 numbers for each second. Pitch is then
 * counted from the swings through zero, and loudness comes from the mean of the squares. Mistakes
 * in the text are checked by their line alone.
 */
#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>

#include "authoring/SoundMaster.h"
#include "authoring/Tune.h"

namespace zandrel {
namespace {

// The bytes ahead of the first sample: 12 for RIFF, 24 for the format and 8 for the head of the
// data.
constexpr std::size_t HEADER = 44;

std::vector<int> SamplesOf(const std::string& text) {
    Problems problems;
    const std::string wav = sound_master::ToWav(Tune::Read("a.tune", text, problems).Play());
    EXPECT_TRUE(problems.Empty());
    std::vector<int> samples;
    for (std::size_t at = HEADER; at < wav.size(); at += 2) {
        const auto low = static_cast<unsigned char>(wav[at]);
        // A sample has 16 bits, low byte first, and only the high byte has a sign: 0xFE 0xFF
        // becomes -1 * 256 + 254 = -2.
        samples.push_back(static_cast<signed char>(wav[at + 1]) * 256 + low);
    }
    return samples;
}

/// How often the sound swings up in the second that begins there.
int PitchOf(const std::vector<int>& samples, std::size_t first = 0) {
    // Each full swing goes from below zero to zero or above once, so the count over one second is
    // the pitch in hertz. There must be 44100 samples from first on.
    int swings = 0;
    for (std::size_t place = first + 1; place < first + 44100; ++place)
        swings += samples[place - 1] < 0 && samples[place] >= 0;
    return swings;
}

TEST(TuneTest, NotesHaveTheirPitchAndTheirLength) {
    // At tempo 60 a beat lasts a second, so there is enough to count. One swing more or less is
    // allowed, as the second may begin or end within one.
    EXPECT_NEAR(PitchOf(SamplesOf("tempo 60\nvoice sine 0.5 9\nA4*1.5")), 440, 1);
    EXPECT_NEAR(PitchOf(SamplesOf("tempo 60\nvoice triangle 0.5 9\nC5")), 523, 1);
    EXPECT_NEAR(PitchOf(SamplesOf("tempo 60\nvoice square 0.5 9\nF#3")), 185, 1);
    // At tempo 120 a beat is half a second: 1 + 1 + 2 beats make 2 seconds. The rest counts, the
    // comment does not.
    EXPECT_EQ(SamplesOf("tempo 120\nvoice sine 0.5 9\nA4 - // both\nA4*2").size(), 2U * 44100);
}

TEST(TuneTest, PhrasesAreRepeatedAndMoved) {
    const std::vector<int> song = SamplesOf("tempo 60\nphrase one A3\nvoice sine 0.5 9\none one+12 - one-12");
    ASSERT_EQ(song.size(), 4U * 44100);
    // A3 has 220 Hz, 12 semitones up double it and 12 down halve it; the rest has no swings.
    const int expected[] = {220, 440, 0, 110};
    for (std::size_t second = 0; second < 4; ++second)
        EXPECT_NEAR(PitchOf(song, second * 44100), expected[second], 1) << second;
}

TEST(TuneTest, PitchSlidesAndNotesRingOn) {
    const std::vector<int> sound = SamplesOf("tempo 60\nvoice sine 0.5 60 slide 12 0.1 ring 1\nA3*2");
    // Two beats and one second of ringing. The slide of 12 semitones is over by the second second,
    // hence 440 Hz; a tenth of a second after the note ends there must still be sound.
    ASSERT_EQ(sound.size(), 3U * 44100);
    EXPECT_NEAR(PitchOf(sound, 44100), 440, 1);
    EXPECT_GT(std::abs(sound[2 * 44100 + 4410]), 100);
}

/// The loudest of a fifth of a second, as a share of the loudest possible.
double LoudnessOf(const std::vector<int>& samples, std::size_t first = 0) {
    double power = 0;
    for (std::size_t place = first; place < std::min(first + 8820, samples.size()); ++place)
        power += std::pow(samples[place] / 32768.0, 2);
    // Always divides by the full 8820, so a sound shorter than a fifth of a second counts as if
    // silence followed.
    return std::sqrt(power / 8820);
}

TEST(TuneTest, AllSoundsAreEquallyLoudAndNoneIsCutOff) {
    for (const char* text : {"voice sine 0.01 9\nA5", "voice square 1 9\nA5*4\nvoice horn 1 9\nA4C5E5",
                             "voice noise 1 9\nC8", "tempo 600\nvoice wood 1 0.02\nA5"}) {
        const std::vector<int> sound = SamplesOf(text);
        EXPECT_NEAR(LoudnessOf(sound, 0), 0.125, 0.03) << text;
        // Compares by size without sign. Staying below 32767, the largest sample, shows that no
        // peak was cut.
        EXPECT_LT(std::abs(*std::ranges::max_element(sound, {}, [](int value) { return std::abs(value); })), 32767);
        EXPECT_LT(std::abs(sound.back()), 100) << text << " ends with a click";
    }
}

TEST(TuneTest, ALoopHasNoSeam) {
    const std::vector<int> loop = SamplesOf("tempo 60\nloop\nroom 1 0.5\nvoice sine 0.5 9 attack 0.5 ring 0.5\nA3 A3");
    // Two beats of one second: what rings on does not make a loop longer.
    ASSERT_EQ(loop.size(), 2U * 44100);
    // What rings on is heard at the beginning, and the sound goes on there without a step.
    EXPECT_GT(LoudnessOf(loop), 0.03);
    EXPECT_LT(std::abs(loop.front() - loop.back()), 600);
}

TEST(TuneTest, WhatIsNoNoteIsNamedWithItsLine) {
    Problems problems;
    Tune::Read("a.tune",
               "C4\ntempo fast\nvoice tuba 1 1\nvoice sine 1 1\nC4 H4\nC4*0\nC9\nC4\nroom 1\nvoice sine 1 1 slide 3\n"
               "verse",
               problems);
    const std::string what = ": this is no tempo, room or voice, and no notes that follow a voice";
    std::vector<std::string> expected;
    for (const char* line : {"1", "2", "3", "5", "6", "7", "9", "10", "11"})
        expected.push_back(std::string("a.tune:") + line + what);
    EXPECT_EQ(problems.Lines(), expected);
}

}  // namespace
}  // namespace zandrel
