/*
 * Fills the two lists of an AudioSet, one for sound effects and one for abilities, in either of
 * two ways. BuiltIn walks through the kinds, works out a clip address for each and keeps those
 * that the content holds, mixed by the tables here. Read takes the JSON of a host instead, where
 * each entry brings its own mix and the tables play no part. Either way a set may lack kinds, so
 * its users cannot count on an entry for each.
 */
#include "client/app/AudioSet.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "core/KindTable.h"
#include "core/Names.h"
#include "core/Text.h"
#include "engine/content/Content.h"
#include "schema/AbilitySounds.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

/// How sounds are mixed that are not simply played as they are.
struct SoundMix {
    bool oneAtATime = false;
    // A fraction in spite of its name: 0.6 where a percentage would be 60.
    float volumePercent = 1;
};
// A field that a row leaves out keeps its default from SoundMix: CLICK has oneAtATime false, and
// EXPLOSION has volumePercent 1.
constexpr KindRow<SoundType, SoundMix> MIXED[] = {
    {SoundType::CLICK, {.volumePercent = 0.6F}},
    {SoundType::CLICK_LARGE, {.volumePercent = 0.6F}},
    {SoundType::ENTER_GAME, {.oneAtATime = true, .volumePercent = 0.6F}},
    {SoundType::UI_BACK_BUTTON, {.volumePercent = 0.5F}},
    {SoundType::UI_CONFIRM_BUTTON, {.volumePercent = 0.5F}},
    {SoundType::UI_HOME_BUTTON, {.volumePercent = 0.5F}},
    {SoundType::UI_NEWS_BUTTON, {.volumePercent = 0.5F}},
    {SoundType::ERROR, {.oneAtATime = true, .volumePercent = 0.5F}},
    {SoundType::NEW_CHAT_MESSAGE, {.oneAtATime = true, .volumePercent = 0.5F}},
    {SoundType::PROGRESS_BAR_FILL, {.oneAtATime = true, .volumePercent = 0.5F}},
    {SoundType::HARVEST_WOOD, {.oneAtATime = true, .volumePercent = 0.7F}},
    {SoundType::HARVEST_STONE, {.oneAtATime = true, .volumePercent = 0.7F}},
    {SoundType::HARVEST_GENERIC, {.oneAtATime = true, .volumePercent = 0.5F}},
    {SoundType::COLLECT_GOLD, {.oneAtATime = true, .volumePercent = 0.7F}},
    {SoundType::COLLECT_GEM, {.oneAtATime = true, .volumePercent = 0.7F}},
    {SoundType::KEY, {.oneAtATime = true, .volumePercent = 0.7F}},
    {SoundType::COLLECT_MEDAL, {.oneAtATime = true, .volumePercent = 0.7F}},
    {SoundType::COLLECT_SCROLL, {.oneAtATime = true, .volumePercent = 0.7F}},
    {SoundType::HIT, {.oneAtATime = true, .volumePercent = 0.7F}},
    {SoundType::HURT, {.oneAtATime = true, .volumePercent = 0.8F}},
    {SoundType::ANNOUNCEMENT, {.oneAtATime = true, .volumePercent = 0.6F}},
    {SoundType::ZONE_SHRINKS, {.oneAtATime = true, .volumePercent = 0.6F}},
    {SoundType::WALL_DAMAGE, {.oneAtATime = true, .volumePercent = 0.5F}},
    {SoundType::INGAMECHEST_DAMAGE, {.oneAtATime = true, .volumePercent = 0.6F}},
    {SoundType::REPAIR, {.oneAtATime = true, .volumePercent = 0.6F}},
    {SoundType::REPAIR_MAGICAL, {.oneAtATime = true, .volumePercent = 0.6F}},
    {SoundType::TRAP_ACTIVATED, {.oneAtATime = true, .volumePercent = 0.8F}},
    {SoundType::DOOR_OPEN, {.oneAtATime = true, .volumePercent = 0.5F}},
    {SoundType::DOOR_CLOSE, {.oneAtATime = true, .volumePercent = 0.5F}},
    {SoundType::PLAYER_SPAWN, {.oneAtATime = true, .volumePercent = 0.6F}},
    {SoundType::EXPLOSION, {.oneAtATime = true}},
    {SoundType::CHEST_OPENING_MAGIC, {.volumePercent = 0.6F}},
    {SoundType::CHEST_CONTENT_WOOSH, {.volumePercent = 0.6F}},
    {SoundType::CHEST_GLOW_LOOP, {.volumePercent = 0.3F}},
    {SoundType::CHEST_SPARKLE_LOOP, {.volumePercent = 0.3F}},
    {SoundType::NINJA_RUN_LOOP, {.volumePercent = 0.4F}},
    {SoundType::DIGGER_RUN_LOOP, {.volumePercent = 0.5F}},
    {SoundType::ROCKTHROWER_CHARGE_LOOP, {.volumePercent = 0.5F}},
    {SoundType::RAMMER_CHARGE_LOOP, {.volumePercent = 0.5F}},
    {SoundType::SHIELD_MAIDEN_BLOCK_LOOP, {.volumePercent = 0.3F}},
};
/// Attacks are heard all the time, and twenty arrows sound like one.
constexpr SoundMix MIX_OF_ABILITIES{.oneAtATime = true, .volumePercent = 0.6F};
constexpr KindTable<MIXED> MIX;

/// HARVEST_WOOD lies in the file "harvest-wood".
std::string ClipOf(SoundType type) {
    // The address follows from the name alone, so whoever renames a SoundType must rename its file
    // too, or BuiltIn leaves the sound out without a word.
    std::string name = FoldCase(NameOf(type));
    std::ranges::replace(name, '_', '-');
    return "Sounds/effects/" + name;
}

AudioSet::Entry ReadEntry(const nlohmann::json& entry) {
    return {entry.at("clip").get<std::string>(), entry.value("oneAtATime", false), entry.value("volume", 1.0F)};
}

}  // namespace

std::shared_ptr<const AudioSet> AudioSet::Read(const ContentFile& file) {
    const nlohmann::json written = nlohmann::json::parse(file.Bytes());
    auto set = std::make_shared<AudioSet>();
    // Has a name of its own because items() only refers to the object it is called on; a temporary
    // in the head of the loop could be gone before the first turn.
    const nlohmann::json sounds = written.value("sounds", nlohmann::json::object());
    for (const auto& [name, entry] : sounds.items()) {
        const auto type = FromName<SoundType>(name);
        // ReadEntry runs for known kinds only: a faulty entry of an unknown kind is passed over,
        // one of a known kind ends the whole Read with an exception.
        if (type && type != SoundType::NONE) set->soundEffectSets.emplace_back(*type, ReadEntry(entry));
    }
    const nlohmann::json abilities = written.value("abilities", nlohmann::json::object());
    for (const auto& [name, entry] : abilities.items()) {
        ::AbilityType::AbilityType type{};
        // Leaves type as it is when no value has exactly this name, so isKnown must be looked at
        // as well. The value zero gets no entry even when it is named.
        const bool isKnown = ::AbilityType::AbilityType_Parse(name, &type);
        if (isKnown && type != AbilityType{}) set->abilityAudioSets.emplace_back(type, ReadEntry(entry));
    }
    return set;
}

AudioSet AudioSet::BuiltIn(const Content& content) {
    AudioSet set;
    // Ends at the first number without a name, so the numbers must follow each other without a
    // gap: were 7 unnamed, 8 and all above it would get no entry.
    for (int number = 1; !NameOf(static_cast<SoundType>(number)).empty(); ++number) {
        const auto type = static_cast<SoundType>(number);
        const std::string clip = ClipOf(type);
        const SoundMix& mix = MIX[type];
        if (content.Has(clip)) set.soundEffectSets.push_back({type, {clip, mix.oneAtATime, mix.volumePercent}});
    }
    const auto& abilities = *google::protobuf::GetEnumDescriptor<AbilityType>();
    // Goes by place in the descriptor and not by number, so gaps between the numbers of abilities
    // do not matter here.
    for (int place = 0; place < abilities.value_count(); ++place) {
        const auto type = static_cast<AbilityType>(abilities.value(place)->number());
        const std::string clip = "Sounds/abilities/" + std::string(ClipOf(type));
        if (content.Has(clip))
            set.abilityAudioSets.push_back({type, {clip, MIX_OF_ABILITIES.oneAtATime, MIX_OF_ABILITIES.volumePercent}});
    }
    return set;
}

}  // namespace zandrel
