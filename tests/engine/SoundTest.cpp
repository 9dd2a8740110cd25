/*
 * Checks sound on two levels. The first tests use silent clips and the scene's clock: sources
 * start, change and stop sounds, and Heard puts into text what the Sound system believes is
 * playing. A small SoundOutput then notes which calls the system passes on. The last tests run the
 * real SoundMixer against SDL's disk driver, which writes the mixed samples to a file, and measure
 * their height there.
 */
#include <chrono>
#include <cmath>
#include <gtest/gtest.h>
#include <limits>
#include <numbers>
#include <string>
#include <unistd.h>

#include "Environment.h"
#include "RecordingLogger.h"
#include "TemporaryFolder.h"
#include "TestScene.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/Sound.h"
#include "engine/audio/SoundMixer.h"

namespace zandrel {
namespace {

// Name and length are all that the tests by the clock need, so there is no sound data.
std::shared_ptr<const AudioClip> MakeClip(const std::string& name, double seconds) {
    return std::make_shared<const AudioClip>(AudioClip{name, seconds, {}});
}

// Members are set up in the order they are declared: the source needs the object. The clips have
// different lengths, 1 and 2 seconds, so their ends can be told apart.
struct SoundTest : testing::Test, TestScene {
    /// One letter and the volume in tenths for each sound, such as "w8 h4".
    std::string Heard() const {
        std::string heard;
        for (const Sound::Playing& playing : sound.NowPlaying()) {
            heard += (heard.empty() ? "" : " ") + playing.clip->name + std::to_string(std::lround(playing.volume * 10));
        }
        return heard;
    }

    Sound& sound = scene.System<Sound>();
    SceneObject& object = scene.Create("Object");
    AudioSource& source = object.Add<AudioSource>();
    std::shared_ptr<const AudioClip> wood = MakeClip("w", 1);
    std::shared_ptr<const AudioClip> hum = MakeClip("h", 2);
};

TEST_F(SoundTest, OneShotsOverlapAndEndByTheClock) {
    source.SetVolume(0.8F);
    source.PlayOneShot(wood);
    source.PlayOneShot(wood, 0.5F);
    Frames(1, 0.5);
    source.PlayOneShot(hum);
    // Each sound has the source's volume times its own: 0.8 for the first and 0.8 * 0.5 = 0.4 for
    // the second. The hum starts at 0.5 and so ends at 2.5.
    EXPECT_EQ(Heard(), "w8 w4 h8");
    EXPECT_EQ(sound.NowPlaying()[2].endsAt, 2.5);
    // Also reaches sounds that are already playing, and keeps their proportions.
    source.SetVolume(0.4F);
    EXPECT_EQ(Heard(), "w4 w2 h4");
    clock.Advance(0.5);
    EXPECT_EQ(Heard(), "h4");  // also before the next frame
    EXPECT_TRUE(source.IsPlaying());
    Frames(1, 1.5);
    EXPECT_FALSE(source.IsPlaying());
}

TEST_F(SoundTest, ALoopLastsUntilItIsStoppedOrLoopsNoLonger) {
    source.SetClip(hum);
    source.SetLoops(true);
    source.Play();
    source.PlayOneShot(wood);
    Frames(1, 7);
    EXPECT_EQ(Heard(), "h10");
    EXPECT_EQ(sound.NowPlaying()[0].endsAt, std::numeric_limits<double>::infinity());
    source.SetLoops(false);
    // The hum began at 0 and lasts 2 seconds, so the round that is on at 7 ends at 8. It is played
    // to its end and not cut off.
    EXPECT_EQ(sound.NowPlaying()[0].endsAt, 8);
    Frames(1, 1);
    EXPECT_FALSE(source.IsPlaying());

    source.Play();
    source.PlayOneShot(wood);
    source.Play();  // begins anew
    // The second Play replaces the source's own sound, which moves behind the one-shot. One-shots
    // are left alone, by Play as well as by a change of clip.
    EXPECT_EQ(Heard(), "w10 h10");
    source.SetClip(wood);
    EXPECT_EQ(Heard(), "w10");
    source.SetClip(nullptr);
    // Without a clip there is nothing to play, and the call does nothing.
    source.Play();
    EXPECT_EQ(Heard(), "w10");
}

TEST_F(SoundTest, AnObjectFallsSilentWithItsActivityAndItsEnd) {
    SceneObject& other = scene.Create("Other");
    auto& hummer = other.Add<AudioSource>();
    hummer.SetClip(hum);
    hummer.SetLoops(true);
    hummer.Play();
    hummer.PlayOneShot(wood);
    source.PlayOneShot(wood);
    other.SetActive(false);
    // Calls on an inactive object are dropped and not saved up, as the unchanged list after
    // reactivation shows.
    hummer.Play();
    hummer.PlayOneShot(wood);
    EXPECT_EQ(Heard(), "w10");
    other.SetActive(true);
    EXPECT_EQ(Heard(), "w10");  // a pooled object comes back silent
    hummer.Play();
    EXPECT_EQ(Heard(), "w10 h10");
    other.Destroy();
    // No frame has passed, so the silence comes with Destroy itself.
    EXPECT_EQ(Heard(), "w10");
}

TEST_F(SoundTest, AVolumeCanWaitFadeAndSayWhenItIsThere) {
    source.SetClip(hum);
    source.SetLoops(true);
    source.SetVolume(0.8F);
    source.Play();
    // The volume stays at 0.8 for one second and then falls for two: 0.4 at second 2 and 0 at
    // second 3. Only the Stop on completion makes the list empty; without it the loop would go on
    // as "h0".
    VolumeTo(source, 0, 2).SetDelay(1).OnComplete([this] { source.Stop(); });
    Frames(1, 1);
    EXPECT_EQ(Heard(), "h8");
    Frames(1, 1);
    EXPECT_EQ(Heard(), "h4");
    Frames(1, 1);
    EXPECT_EQ(Heard(), "");
}

/// Notes what it is told.
struct Listener final : SoundOutput {
    explicit Listener(std::string& noted) : notes(noted) {}
    Voice Start(const std::shared_ptr<const AudioClip>& clip, float volume, bool loop) override {
        notes += clip->name + std::to_string(std::lround(volume * 10)) + (loop ? "... " : " ");
        // Numbers begin at 1, because 0 stands for no voice and is passed over by the other two
        // methods.
        return ++last;
    }
    void SetVolume(Voice voice, float volume) override {
        if (voice != 0) notes += std::to_string(voice) + ":" + std::to_string(std::lround(volume * 10)) + " ";
    }
    void Stop(Voice voice) override {
        if (voice != 0) notes += "-" + std::to_string(voice) + " ";
    }

    std::string& notes;
    Voice last = 0;
};

TEST_F(SoundTest, AnOutputHearsWhatGoesOnAndWhatComes) {
    source.SetClip(hum);
    source.SetLoops(true);
    source.Play();
    source.PlayOneShot(wood);
    std::string notes;
    sound.SetOutput(std::make_unique<Listener>(notes));
    source.PlayOneShot(wood, 0.5F);
    source.PlayOneShot(wood, 0);  // too far away to be heard
    source.SetVolume(0.4F);
    Frames(1);
    // The new output is given the loop that is on, but not the one-shot that began before it. The
    // sound of volume 0 never reaches it. After the change to 0.4, voice 1 has 0.4 and voice 2 has
    // 0.5 * 0.4 = 0.2.
    EXPECT_EQ(notes, "h10... w5 1:4 2:2 ");
    notes.clear();
    source.Stop();
    // Stop ends the one-shots of the source too, unlike Play.
    EXPECT_EQ(notes, "-1 -2 ");
}

/// A tone of half the full height, as a file.
std::shared_ptr<const AudioClip> WriteTone(const TemporaryFolder& folder, const std::string& name, int seconds,
                                           int pitch = 441) {
    constexpr int RATE = 44'100;
    std::string samples;
    for (int index = 0; index < RATE * seconds; ++index) {
        // With the usual pitch of 441, one wave is exactly 100 samples long, so a repeated clip
        // joins without a click.
        const double height = 0.5 * std::sin(2 * std::numbers::pi * pitch * index / RATE);
        const auto sample = static_cast<std::int16_t>(std::lround(height * 32767));
        samples.append(reinterpret_cast<const char*>(&sample), sizeof sample);
    }
    // Takes the lowest bytes first, as WAV files want them; this relies on a little-endian
    // machine.
    const auto number = [](std::uint32_t value, std::size_t bytes) {
        return std::string(reinterpret_cast<const char*>(&value), bytes);
    };
    const auto size = static_cast<std::uint32_t>(samples.size());
    // The first size counts everything behind itself: 36 bytes of header and the samples. One
    // second of 16-bit mono has 88,200 bytes of samples, which gives 88,236.
    folder.Write(name + ".wav", "RIFF" + number(36 + size, 4) + "WAVEfmt " + number(16, 4) + number(1, 2) +
                                    number(1, 2) + number(RATE, 4) + number(RATE * 2, 4) + number(2, 2) +
                                    number(16, 2) + "data" + number(size, 4) + samples);
    return AudioClip::Read({name, ContentKind::SOUND, folder / (name + ".wav")});
}

/// Lets the mixer play into a file, much faster than anybody could listen.
class LoudspeakerTest : public testing::Test {
protected:
    /// The greatest height that the mixer gives out from now on, as a share of the full one.
    double Height() const {
        const auto size = [this] { return std::filesystem::file_size(folder / "heard"); };
        // The first 40,000 bytes from now on are skipped, since they may have been mixed before
        // the latest change took effect.
        const std::uintmax_t start = size() + 40'000;  // what was mixed already
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
        // Waits for more bytes than the 16,000 read below. The time limit keeps a mixer that has
        // stopped from hanging the test.
        while (size() < start + 20'000 && std::chrono::steady_clock::now() < end)
            usleep(500);
        std::ifstream file(folder / "heard", std::ios::binary);
        // Rounded down to a multiple of 4, so reading can't begin in the middle of a 16-bit
        // sample; 40,003 becomes 40,000.
        file.seekg(static_cast<std::streamoff>(start / 4 * 4));
        int highest = 0;
        std::int16_t sample = 0;
        for (int count = 0; count < 8000 && file.read(reinterpret_cast<char*>(&sample), sizeof sample); ++count) {
            // Widened to int first, because the lowest 16-bit value has no positive counterpart of
            // the same size.
            highest = std::max(highest, std::abs(static_cast<int>(sample)));
        }
        return highest / 32767.0;
    }

    // Declared before the variables, as the path of the output file is made from it. The variables
    // must be set before a test creates its mixer, which is when SDL chooses its driver.
    TemporaryFolder folder;
    Environment driver{"SDL_AUDIODRIVER", "disk"};
    Environment file{"SDL_DISKAUDIOFILE", folder / "heard"};
    Environment delay{"SDL_DISKAUDIODELAY", "1"};
    RecordingLogger logger;
};

TEST_F(LoudspeakerTest, SoundsComeOutAsLoudAsTheyShould) {
    const auto effect = WriteTone(folder, "effect", 1);
    const auto music = WriteTone(folder, "music", 20);
    const auto otherMusic = WriteTone(folder, "other-music", 20, 637);  // equal tones can silence each other
    EXPECT_EQ(effect->seconds, 1);
    SoundMixer mixer(logger);
    ASSERT_EQ(logger.Text(), "");
    EXPECT_NEAR(Height(), 0, 0.01);

    const SoundOutput::Voice loop = mixer.Start(effect, 0.5F, true);
    // The tone itself has half the full height, so volume 0.5 gives 0.25. The clip lasts one
    // second but loops, so it can't run out during the measurement.
    EXPECT_NEAR(Height(), 0.25, 0.01);
    mixer.SetVolume(loop, 1);
    EXPECT_NEAR(Height(), 0.5, 0.01);
    mixer.Stop(loop);
    EXPECT_NEAR(Height(), 0, 0.01);

    const SoundOutput::Voice song = mixer.Start(music, 0.2F, true);
    EXPECT_NEAR(Height(), 0.1, 0.01);
    const SoundOutput::Voice second = mixer.Start(otherMusic, 0.3F, true);  // while the first is still on
    // The second song alone would reach 0.3 * 0.5 = 0.15. A greater height shows that both are
    // heard together.
    EXPECT_GT(Height(), 0.15);
    mixer.Stop(song);
    EXPECT_NEAR(Height(), 0.15, 0.01);
    // The number of a stopped voice must be ignored, as callers may still hold it.
    mixer.SetVolume(song, 1);  // long gone
    mixer.Stop(second);
    EXPECT_NEAR(Height(), 0, 0.01);

    int heard = 0;
    for (int count = 0; count < 70; ++count)
        heard += mixer.Start(effect, 0.1F, true) != 0;
    // Of 70 requests 64 get a voice; the others get 0, which is no error.
    EXPECT_EQ(heard, 64);
}

TEST_F(LoudspeakerTest, AMachineWithoutASoundCardStaysSilent) {
    const Environment none("SDL_AUDIODRIVER", "none such");
    SoundMixer mixer(logger);
    EXPECT_TRUE(logger.Contains("There is no sound"));
    // Without a device the mixer can still be called like any other, so its callers need no case
    // of their own for silence.
    const SoundOutput::Voice voice = mixer.Start(MakeClip("x", 1), 1, false);
    mixer.SetVolume(voice, 0.5F);
    mixer.Stop(voice);
    folder.Write("text.ogg", "no sound at all");
    // A file that can't be decoded is reported when it is read, not when it is first played.
    EXPECT_THROW(AudioClip::Read({"text", ContentKind::SOUND, folder / "text.ogg"}), std::runtime_error);
}

TEST_F(LoudspeakerTest, ASoundCardThatIsPluggedInLaterPlaysTheMusicThatIsOn) {
    // Points the search for sound servers at the empty folder, so that one running on this machine
    // isn't found.
    const Environment servers("XDG_RUNTIME_DIR", folder / "");
    TestScene test;
    {
        // Holds only while the mixer is made and the music begins. After this block the fixture's
        // disk driver applies again, which plays the part of the new sound card.
        const Environment none("SDL_AUDIODRIVER", "none such");
        test.scene.System<Sound>().SetOutput(std::make_unique<SoundMixer>(logger));
        auto& source = test.scene.Create("Music").Add<AudioSource>();
        source.SetClip(WriteTone(folder, "music", 20));
        source.SetLoops(true);
        source.Play();
        test.Frames(1);
    }
    // The appearance of a sound server's socket name is what makes the mixer try again; an empty
    // file is enough.
    folder.Write("pipewire-0", "");
    const auto isHeard = [this] { return std::filesystem::exists(folder / "heard"); };
    // The mixer gets its chances through the frames, so they go on while waiting, for about five
    // seconds at most.
    for (int tries = 0; tries < 500 && !isHeard(); ++tries) {
        usleep(10'000);
        test.Frames(1);
    }
    ASSERT_TRUE(isHeard());
    // Nobody called Play again, so the loop that was already on has been handed to the new device,
    // at full volume: 1 * 0.5.
    EXPECT_NEAR(Height(), 0.5, 0.01);
}

}  // namespace
}  // namespace zandrel
