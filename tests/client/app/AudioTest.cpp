/*
 * Tests the AudioManager by what the sound system is playing after a number of frames. The fixture
 * provides silent clips under the addresses of real ones, sets the volumes in the preferences and
 * builds the manager on top; Heard turns the playing clips into a text to compare. The last test
 * leaves these clips aside and checks the game's own content and tables for completeness.
 */
#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>
#include <set>

#include "TemporaryFolder.h"
#include "client/app/AssetBundleManager.h"
#include "client/app/AssetLoader.h"
#include "client/app/AudioManager.h"
#include "client/app/AudioSet.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/app/ScreenManager.h"
#include "client/objects/ObjectSounds.h"
#include "core/Names.h"
#include "engine/TestScene.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/Sound.h"
#include "engine/content/Content.h"
#include "engine/platform/Device.h"

namespace zandrel {

namespace {

struct AudioTest : testing::Test, TestScene {
    AudioTest() {
        for (const auto& [name, seconds] : {std::pair("effects/click", 1.0),
                                            {"effects/harvest-wood", 1.0},
                                            {"effects/round-win", 3.0},
                                            {"abilities/fire-ball", 1.0},
                                            {"music/lobby", 60.0},
                                            {"music/match", 60.0},
                                            {"music/maps/oasis", 60.0}}) {
            const std::string address = std::string("Sounds/") + name;
            // The clip's name is the address without the 7 characters of "Sounds/", such as
            // "effects/click".
            content.Provide(address, std::make_shared<const AudioClip>(AudioClip{address.substr(7), seconds, {}}));
        }
        // Music at half and effects at full volume: a lobby tune is heard as 50, and effects keep
        // the volume of their own entry.
        prefs.SetPrefFloat(PlayerPrefKey::MUSIC_VOLUME, 0.5F);
        prefs.SetPrefFloat(PlayerPrefKey::SFX_VOLUME, 1);
        loader.Open(content, http, "");
        loader.InitAddressables(1);
        Begin();
    }
    // Apart from the constructor, so that a test can destroy the manager and start another on the
    // same preferences and content. Player and map are passed as functions, so later changes to
    // these fields reach the manager.
    void Begin() {
        const auto listener = [this] { return player; };
        audio = &scene.Create("audio").Add<AudioManager>(
            AudioManager::Surroundings{content, prefs, screen, loader, bundles, listener, [this] { return map; }});
        Frames(3, 1);
    }
    /// All that sounds, with its volume in hundredths.
    std::string Heard() const {
        std::string heard;
        for (const Sound::Playing& playing : sound.NowPlaying()) {
            // Only the part after the last slash is kept: "effects/harvest-wood" at 0.7 becomes
            // "harvest-wood 70 ".
            const std::string& name = playing.clip->name;
            heard += name.substr(name.rfind('/') + 1) + ' ' + std::to_string(std::lround(playing.volume * 100)) + ' ';
        }
        return heard;
    }

    // The order of these members matters: each is built from those above it, as `content` is from
    // `folder` and `http`.
    TemporaryFolder folder;
    HttpClient http{arrivals};
    Content content{arrivals, http, logger, folder.Path(), folder / "downloads", Content::Loading::AT_ONCE};
    Settings settings{logger};
    PlayerPrefsManager prefs{settings, logger};
    Device device;
    AssetLoader& loader = scene.System<AssetLoader>();
    Sound& sound = scene.System<Sound>();
    ScreenManager& screen = scene.Create("screen").Add<ScreenManager>();
    AssetBundleManager& bundles = scene.Create("bundles").Add<AssetBundleManager>(loader, content, device);
    // Empty when there is nobody to measure distances from; sounds then have full volume.
    std::optional<Vector2> player;
    std::string map = "delta";
    AudioManager* audio = nullptr;
};

TEST_F(AudioTest, SoundsGetSofterWithTheDistance) {
    screen.screenExtents = {20, 7};
    player = {1, 0};
    const struct {
        Vector2 place;
        float volume;
    } cases[] = {{{6, 0}, 1}, {{9, 0}, 0.65F}, {{11, 0}, 0.3F}, {{11.5F, 0}, 0}, {{1, 7.5F}, 0}, {{0, 0}, 1}};
    for (const auto& [place, volume] : cases)
        EXPECT_NEAR(audio->GetVolumeLevelToPlayer(place), volume, 1e-5) << place.x << ' ' << place.y;
    player.reset();
    EXPECT_EQ(audio->GetVolumeLevelToPlayer({90, 0}), 1);
}

TEST_F(AudioTest, ManyWhoDoTheSameSoundLikeOne) {
    audio->PlaySound(SoundType::HARVEST_WOOD);
    audio->PlaySound(SoundType::HARVEST_WOOD);
    audio->PlaySound(SoundType::CLICK);
    audio->PlaySound(SoundType::CLICK);
    audio->PlaySound(SoundType::DOOR_OPEN);  // has no clip
    // The second harvest at the same moment is dropped, while clicks may pile up. After 0.2
    // seconds another harvest is let through, although the first still sounds.
    EXPECT_EQ(Heard(), "harvest-wood 70 click 60 click 60 ");
    Frames(1, 0.2);
    audio->PlaySound(SoundType::HARVEST_WOOD);
    EXPECT_EQ(Heard(), "harvest-wood 70 click 60 click 60 harvest-wood 70 ");

    Frames(1, 2);
    screen.screenExtents = {20, 7};
    player = {1, 0};
    // The first is 14 away and silent. It must not count as the recent one, or the harvest 1 away
    // would be dropped.
    audio->PlaySound(SoundType::HARVEST_WOOD, {15, 0});
    audio->PlaySound(SoundType::HARVEST_WOOD, {2, 0});
    EXPECT_EQ(Heard(), "harvest-wood 70 ") << "the one nearby";
}

TEST_F(AudioTest, ALoopFadesOutAndCanBeginAgainMeanwhile) {
    auto& source = scene.Create("mill").Add<AudioSource>();
    audio->PlaySound(SoundType::HARVEST_WOOD, {}, &source, true);
    audio->FadeOutAndStopSound(source, 1);
    // Half of the one-second fade has passed, so 0.7 has sunk to 0.35.
    Frames(10, 0.05);
    EXPECT_EQ(Heard(), "harvest-wood 35 ");
    // Starting again has to cancel the fade, or the loop would fall silent within the next frames.
    audio->PlaySound(SoundType::HARVEST_WOOD, {}, &source, true);
    Frames(30);
    EXPECT_EQ(Heard(), "harvest-wood 70 ");
    audio->FadeOutAndStopSound(source, 1);
    Frames(30);
    EXPECT_EQ(Heard(), "");
    // The source gets its volume back after the fade and does not stay at 0.
    EXPECT_FLOAT_EQ(source.Volume(), 0.7F);

    audio->PlaySound(SoundType::HARVEST_WOOD, {}, &source, true);
    audio->PlaySound(SoundType::CLICK, {}, &source);
    Frames(30, 0.1);
    EXPECT_EQ(Heard(), "") << "a single sound ends the loop";
}

TEST_F(AudioTest, MusicChangesSoftlyAndTheLastWishCounts) {
    audio->SwitchMusic(MusicType::LOBBY);
    Frames(60);
    EXPECT_EQ(Heard(), "lobby 50 ");
    audio->SwitchMusic(MusicType::IN_GAME);
    // Soon after the switch the old and the new music sound together.
    Frames(18);
    EXPECT_EQ(sound.NowPlaying().size(), 2U) << Heard();
    Frames(40);
    EXPECT_EQ(Heard(), "match 50 ");

    // This map has music of its own; "delta" has none and got "match".
    map = "oasis";
    audio->SwitchMusic(MusicType::LOBBY);
    audio->SwitchMusic(MusicType::IN_GAME);  // the lobby's music is still on its way
    Frames(60);
    EXPECT_EQ(Heard(), "oasis 50 ");

    audio->PlaySound(SoundType::ROUND_WIN);
    EXPECT_EQ(Heard(), "oasis 50 round-win 50 ");
    EXPECT_FALSE(logger.Contains("WARN"));
    // A type without music ends what is playing and leaves a message in the log.
    audio->SwitchMusic(MusicType::WAITING_FOR_PLAYERS);
    Frames(80);
    EXPECT_EQ(Heard(), "");
    EXPECT_TRUE(logger.Contains("No match for MusicType WAITING_FOR_PLAYERS"));

    audio->SwitchMusic(MusicType::LOBBY);
    // The lobby music was only just asked for, and the round's sound takes precedence over it.
    audio->PlaySound(SoundType::ROUND_WIN);
    Frames(20);
    EXPECT_EQ(Heard(), "round-win 50 ") << "music that comes later must not end it";
}

TEST_F(AudioTest, SettingsAreHeardAtOnceAndKeptWhenThePlayerSaysSo) {
    audio->SwitchMusic(MusicType::LOBBY);
    Frames(60);
    audio->SetOptionInformation();
    audio->OnMusicSliderChanged(1);
    EXPECT_EQ(Heard(), "lobby 100 ");
    // Closing with false discards the slider's change, so the stored 0.5 returns.
    audio->OnOptionDialogHidden(false);
    EXPECT_EQ(Heard(), "lobby 50 ");

    std::optional<bool> isMuted;
    audio->MuteStateChangedEvent.Add([&](bool muted) { isMuted = muted; });
    audio->OnLobbyMuteButton();
    EXPECT_EQ(isMuted, true);
    audio->PlaySound(SoundType::CLICK);
    audio->PlaySound(SoundType::ROUND_WIN);
    EXPECT_EQ(Heard(), "");
    EXPECT_EQ(prefs.GetPrefInt(PlayerPrefKey::SOUND_MUSIC_ENABLED), 0);

    audio->object.DestroyNow();
    Begin();
    // The new manager reads the stored mute and stays silent, but remembers the wish: unmuting
    // starts the lobby music without another switch.
    audio->SwitchMusic(MusicType::LOBBY);
    Frames(5);
    EXPECT_EQ(Heard(), "");
    audio->OnLobbyMuteButton();
    Frames(60);
    EXPECT_EQ(Heard(), "lobby 50 ");
}

TEST_F(AudioTest, MoreSoundsComeFromAHost) {
    folder.Write("new/Audio/EffectSet1.json",
                 R"({"sounds": {"CLICK": {"clip": "Sounds/music/lobby"}, "NO_SUCH_SOUND": {"clip": "x"},)"
                 R"("NONE": {"clip": "Sounds/effects/click"},)"
                 R"("KEY": {"clip": "Sounds/effects/click", "volume": 0.5},)"
                 R"("ROUND_LOSS": {"clip": "Sounds/effects/round-win", "volume": 1.5}},)"
                 R"("abilities": {"UNINITIALIZED": {"clip": "Sounds/effects/click"}}})");
    // Provided before the manager is built anew, so that the new one starts with this set.
    content.Provide("Audio/EffectSet1", AudioSet::Read({"", ContentKind::DATA, folder / "new/Audio/EffectSet1.json"}));
    audio->object.DestroyNow();
    Begin();
    for (const SoundType each : {SoundType::NONE, SoundType::KEY, SoundType::CLICK, SoundType::ROUND_LOSS})
        audio->PlaySound(each);
    audio->PlayAbilitySound(AbilityType::UNINITIALIZED, {});
    // KEY is added at 50. CLICK keeps its own clip and its 60, the entries for NONE and
    // UNINITIALIZED stay silent, and the 1.5 of ROUND_LOSS is heard as 50, not 75.
    EXPECT_EQ(Heard(), "click 50 click 60 round-win 50 ");
}

/// On the game's own content.
TEST_F(AudioTest, EverySoundHasAClipAndEveryGuardianWinsWithHisOwn) {
    const Content game{
        arrivals, http, logger, BUILD_FOLDER "/data/Resources", folder / "other", Content::Loading::AT_ONCE};
    const AudioSet set = AudioSet::BuiltIn(game);
    // Stops at the first number without a name, so a gap in the enumeration would leave the sounds
    // after it unchecked.
    for (int number = 1; !NameOf(static_cast<SoundType>(number)).empty(); ++number) {
        const auto type = static_cast<SoundType>(number);
        EXPECT_TRUE(std::ranges::any_of(set.soundEffectSets, [type](const auto& entry) { return entry.first == type; }))
            << NameOf(type);
    }
    std::set<SoundType> wins;
    std::size_t numGuardians = 0;
    for (const auto& [type, sounds] : object_sounds::ROWS) {
        // Rows without a win sound are not counted as guardians.
        if (sounds.win == SoundType{}) continue;
        ++numGuardians;
        wins.insert(sounds.win);
    }
    EXPECT_EQ(numGuardians, 20U);
    // The set drops duplicates, so equal sizes mean that no two guardians share a sound.
    EXPECT_EQ(wins.size(), numGuardians);
}

}  // namespace

}  // namespace zandrel
