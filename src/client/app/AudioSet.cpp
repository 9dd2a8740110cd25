#include "client/app/AudioSet.h"

#include <nlohmann/json.hpp>

#include "core/KindTable.h"
#include "core/Names.h"
#include "engine/content/Content.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

/// How sounds are mixed that are not simply played as they are.
struct Mix {
    bool oneAtATime = false;
    float volumePercent = 1;
};
constexpr KindRow<SoundType, Mix> MIXED[] = {
    {SoundType::CLICK, {.volumePercent = 0.6F}},
    {SoundType::CLICK_LARGE, {.volumePercent = 0.8F}},
    {SoundType::HARVEST_WOOD, {.oneAtATime = true, .volumePercent = 0.7F}},
    {SoundType::HARVEST_STONE, {.oneAtATime = true, .volumePercent = 0.7F}},
    {SoundType::HARVEST_GENERIC, {.oneAtATime = true, .volumePercent = 0.7F}},
    {SoundType::COLLECT_GOLD, {.oneAtATime = true}},
    {SoundType::COLLECT_GEM, {.oneAtATime = true}},
    {SoundType::WALL_DAMAGE, {.oneAtATime = true, .volumePercent = 0.6F}},
    {SoundType::INGAMECHEST_DAMAGE, {.oneAtATime = true, .volumePercent = 0.7F}},
    {SoundType::EXPLOSION, {.oneAtATime = true}},
    {SoundType::REPAIR, {.oneAtATime = true, .volumePercent = 0.7F}},
    {SoundType::TRAP_ACTIVATED, {.oneAtATime = true}},
};
constexpr KindTable<MIXED> MIX;

/// HARVEST_WOOD lies in the file "harvest-wood".
std::string ClipName(const char* folder, std::string_view declaredName) {
    std::string name = folder;
    for (const char letter : declaredName)
        name += letter == '_' ? '-' : letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter - 'A' + 'a') : letter;
    return name;
}

AudioSet::Entry ReadEntry(const nlohmann::json& entry) {
    return {entry.at("clip").get<std::string>(), entry.value("oneAtATime", false), entry.value("volume", 1.0F)};
}

}  // namespace

std::shared_ptr<const AudioSet> AudioSet::Read(const ContentFile& file) {
    const nlohmann::json written = nlohmann::json::parse(file.Bytes());
    auto set = std::make_shared<AudioSet>();
    const nlohmann::json sounds = written.value("sounds", nlohmann::json::object());
    for (const auto& [name, entry] : sounds.items()) {
        if (const auto type = FromName<SoundType>(name)) set->soundEffectSets.emplace_back(*type, ReadEntry(entry));
    }
    const nlohmann::json abilities = written.value("abilities", nlohmann::json::object());
    for (const auto& [name, entry] : abilities.items()) {
        ::AbilityType::AbilityType type{};
        if (::AbilityType::AbilityType_Parse(name, &type)) set->abilityAudioSets.emplace_back(type, ReadEntry(entry));
    }
    return set;
}

AudioSet AudioSet::BuiltIn(const Content& content) {
    AudioSet set;
    for (int number = 1; !NameOf(static_cast<SoundType>(number)).empty(); ++number) {
        const auto type = static_cast<SoundType>(number);
        const std::string clip = ClipName("Sounds/effects/", NameOf(type));
        const Mix& mix = MIX[type];
        if (content.Has(clip)) set.soundEffectSets.push_back({type, {clip, mix.oneAtATime, mix.volumePercent}});
    }
    const auto& abilities = *google::protobuf::GetEnumDescriptor<AbilityType>();
    for (int place = 0; place < abilities.value_count(); ++place) {
        const auto type = static_cast<AbilityType>(abilities.value(place)->number());
        const std::string clip = ClipName("Sounds/abilities/", Declared(type));
        if (content.Has(clip)) set.abilityAudioSets.push_back({type, {clip}});
    }
    return set;
}

}  // namespace zandrel
