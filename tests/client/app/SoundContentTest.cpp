/*
 * Checks that the sounds named in code exist as content and that a running match plays them. The
 * first test walks the sound types, the abilities and the music, and looks each of them up. The
 * second plays a match and asks the sound system what can be heard.
 */
#include <algorithm>
#include <gtest/gtest.h>
#include <set>

#include "client/TestClient.h"
#include "client/app/AudioSet.h"
#include "core/Names.h"
#include "engine/audio/Sound.h"
#include "schema/AbilitySounds.h"
#include "schema/Names.h"

namespace zandrel {
namespace {

TEST(SoundContentTest, EverythingThatCanSoundHasAClip) {
    const TestClient client;
    const AudioSet set = AudioSet::BuiltIn(client.content);
    std::set<SoundType> sounds;
    for (const auto& [type, entry] : set.soundEffectSets)
        sounds.insert(type);
    // Starts at 1 and ends at the first number without a name, so it relies on the sound types
    // being numbered without gaps.
    for (int number = 1; !NameOf(static_cast<SoundType>(number)).empty(); ++number)
        EXPECT_TRUE(sounds.contains(static_cast<SoundType>(number))) << NameOf(static_cast<SoundType>(number));

    const auto& abilities = *google::protobuf::GetEnumDescriptor<AbilityType>();
    for (int place = 0; place < abilities.value_count(); ++place) {
        // The descriptor is indexed by position, and the number of a value may differ from its
        // position.
        const std::string clip(ClipOf(static_cast<AbilityType>(abilities.value(place)->number())));
        // An ability may have no clip; only a clip that is named has to exist.
        EXPECT_TRUE(clip.empty() || client.content.Has("Sounds/abilities/" + clip)) << clip;
    }
    for (const char* music : {"lobby", "waiting-area", "match"})
        EXPECT_TRUE(client.content.Has(std::string("Sounds/music/") + music)) << music;
}

TEST(SoundContentTest, AMatchIsHeard) {
    TestClient client;
    ASSERT_TRUE(client.Play());
    // No KEY_UP follows, so the key stays down for the rest of the test.
    client.scene.input.Add({.kind = InputEvent::Kind::KEY_DOWN, .key = Key::SPACE});  // attacks as long as it can
    // These are waited for in turn, and a short sound may be over before its turn comes. That is
    // why the one for entering the game stands first.
    for (const char* folder :
         {"Sounds/effects/enter-game", "Sounds/music/match", "Sounds/abilities/", "Sounds/effects/"}) {
        const auto isHeard = [&] {
            const auto playing = client.scene.System<Sound>().NowPlaying();
            return std::ranges::any_of(playing, [folder](const Sound::Playing& sound) {
                // A clip at volume 0 is playing but isn't heard, so it doesn't count.
                return sound.volume > 0 && sound.clip->name.starts_with(folder);
            });
        };
        EXPECT_TRUE(client.RunUntil(isHeard, 200)) << folder;
    }
}

}  // namespace
}  // namespace zandrel
