/*
 * Parses the serialized configuration once, then answers look-ups from tables and lists that point
 * into the parsed message instead of copying its records. The constructor fixes the order: parse,
 * reject repeated keys, fill the tables by number, then gather emotes, marks and tombstones by
 * character. Look-ups by number share one path: a miss gives a null pointer, which the reference
 * getters turn into protobuf's default instance. Questions without a table, such as those about
 * skins and map sets, scan the message's own lists. Pointers into the configuration are good only
 * while the manager lives.
 */
#include "rules/configuration/ConfigurationManager.h"

#include <cstdio>
#include <stdexcept>

#include "AbilityData.pb.h"
#include "Configuration.pb.h"
#include "ObjectData.pb.h"

#include "core/Names.h"
#include "schema/AbilityEffects.h"
#include "schema/Names.h"
#include "schema/ProtobufReplace.h"
#include "schema/Repetitions.h"

namespace zandrel {

namespace {

using ConfigEntry = ::ConfigData::ConfigData;
using ObjectDefinition = ::ObjectData::ObjectData;
using AbilityDefinition = ::AbilityData::AbilityData;

// A miss gives a value-initialized result: null for the tables of pointers, the enumerator
// numbered 0 for the table of ability types. It uses `find` because `operator[]` would insert the
// key and does not work on a const map.
template <class Map, class Key>
auto FindIn(const Map& map, const Key& key) -> typename Map::mapped_type {
    const auto entry = map.find(key);
    return entry == map.end() ? typename Map::mapped_type{} : entry->second;
}

/// What a look-up answers that finds nothing.
template <class Record>
const Record& OrEmpty(const Record* record) {
    // The default instance is a static object of the message type, so the returned reference does
    // not dangle when nothing was found.
    return record ? *record : Record::default_instance();
}

}  // namespace

// The tables hold raw pointers into the message that `configuration` owns. They stay valid because
// that message sits at a fixed heap address and is const once stored; replacing it would mean
// rebuilding all of them.
struct ConfigurationManager::Tables {
    using Groups = std::unordered_map<int, Entries>;

    // Null means that there is no group. A group comes into being with its first entry, so one
    // that is found is never empty.
    static const Entries* Find(const Groups& groups, MetaID character) {
        const auto group = groups.find(character);
        return group == groups.end() ? nullptr : &group->second;
    }

    View<ConfigEntry> metaIDToConfigDatas;
    View<ConfigEntry> objectTypeToConfigDatas;
    View<ConfigEntry> abilityTypeToConfigDatas;
    // This table also takes in definitions that no config entry embeds, so a type can be found
    // here and still be missing from `objectTypeToConfigDatas`.
    View<ObjectDefinition> objectTypeToObjectDatas;
    View<AbilityDefinition> abilityTypeToAbilityDatas;
    // Holds one ability for each object type. When several abilities create the same type, the
    // last one in configuration order stays.
    std::unordered_map<int, AbilityType> objectTypeToAbilityType;
    std::unordered_map<std::string, const ::EventData::EventData*> eventDatas;

    Groups characterEmotes;
    Groups characterTombstones;
    // A tombstone stands either here or in `characterTombstones`, never in both.
    Groups defaultTombstones;
    Groups characterMarks;
};

ConfigurationManager::ConfigurationManager(std::string_view bytes) : tables(std::make_unique<Tables>()) {
    // The message is parsed through a pointer to non-const, as the member gives only const access.
    // Moving the pointer into the member does not move the message itself.
    auto parsed = std::make_unique<::Configuration::Configuration>();
    if (!parsed->ParseFromArray(bytes.data(), static_cast<int>(bytes.size()))) {
        throw std::invalid_argument("the bytes are no configuration");
    }
    configuration = std::move(parsed);
    // The repetition check in this step comes before any grouping. If it throws, construction
    // fails and the members built so far are freed.
    BuildTables();
    BuildGroups();
}

// The destructor is defined here because `unique_ptr` needs the complete `Tables` to delete it,
// and the header only declares that type.
ConfigurationManager::~ConfigurationManager() = default;

// --- Tables --------------------------------------------------------------------------------------------------------

void ConfigurationManager::BuildTables() {
    // The check has to come before the fills: assigning to a table would silently let the later of
    // two records with the same key replace the earlier one.
    const std::vector<Repetition> repetitions = FindRepetitions(*configuration);
    if (!repetitions.empty()) {
        const Repetition& first = repetitions.front();
        throw std::invalid_argument("the configuration breaks a rule at " + first.path + ": " + first.rule);
    }
    Tables& t = *tables;
    // The loop variable must stay a reference, since its address goes into the tables; a copy
    // would leave them pointing at a dead local.
    for (const ConfigEntry& entry : configuration->configdatas()) {
        t.metaIDToConfigDatas[entry.metaid()] = &entry;
        // Without this test, entries that carry no object would be filed under the default object
        // type, because an unset sub-message reads as its defaults.
        if (entry.has_objectdata()) {
            t.objectTypeToConfigDatas[entry.objectdata().objecttype()] = &entry;
            t.objectTypeToObjectDatas[entry.objectdata().objecttype()] = &entry.objectdata();
        }
        if (!entry.has_abilitydata()) continue;
        const AbilityDefinition& ability = entry.abilitydata();
        t.abilityTypeToConfigDatas[ability.abilitytype()] = &entry;
        t.abilityTypeToAbilityDatas[ability.abilitytype()] = &ability;
        for (const auto& effect : ability.useeffects()) {
            // Effects that create nothing have no value here and leave the table alone.
            const std::optional<ObjectType> created = FactsOf(effect).created;
            if (created) t.objectTypeToAbilityType[*created] = ability.abilitytype();
        }
    }
    // These stand-alone definitions come second, so one of them would replace an embedded
    // definition of the same type. They have no config entry, hence no meta ID of their own.
    for (const ObjectDefinition& definition : configuration->objectdatas()) {
        t.objectTypeToObjectDatas[definition.objecttype()] = &definition;
    }
    for (const auto& event : configuration->eventdatas()) {
        t.eventDatas[event.id()] = &event;
    }
}

void ConfigurationManager::BuildGroups() {
    Tables& t = *tables;
    for (const ConfigEntry& entry : configuration->configdatas()) {
        if (entry.has_emotedata()) {
            // A default emote goes into both places: the list of defaults and the group of its
            // character.
            if (entry.emotedata().isdefaultemote()) defaultEmotes.push_back(&entry);
            t.characterEmotes[entry.emotedata().charactermetaid()].push_back(&entry);
        }
        if (entry.has_tombstonedata()) {
            auto& groups = entry.tombstonedata().isdefaulttombstone() ? t.defaultTombstones : t.characterTombstones;
            groups[entry.tombstonedata().charactermetaid()].push_back(&entry);
        }
        if (entry.has_markdata()) t.characterMarks[entry.markdata().charactermetaid()].push_back(&entry);
    }
}

// --- The catalogue -------------------------------------------------------------------------------------------------

const ConfigurationManager::View<ConfigEntry>& ConfigurationManager::metaIDToConfigDatas() const {
    return tables->metaIDToConfigDatas;
}
const ConfigurationManager::View<ObjectDefinition>& ConfigurationManager::objectTypeToObjectDatas() const {
    return tables->objectTypeToObjectDatas;
}
const ConfigurationManager::View<AbilityDefinition>& ConfigurationManager::abilityTypeToAbilityDatas() const {
    return tables->abilityTypeToAbilityDatas;
}

const ConfigEntry* ConfigurationManager::FindConfigData(MetaID id) const {
    return FindIn(tables->metaIDToConfigDatas, id);
}
const ConfigEntry& ConfigurationManager::GetConfigData(MetaID id) const {
    return OrEmpty(FindConfigData(id));
}
// Reaches only objects embedded in a config entry. For a type defined only in the stand-alone list
// this answers the empty record, while `GetObjectData` finds its definition.
const ConfigEntry& ConfigurationManager::GetConfigData(ObjectType type) const {
    return OrEmpty(FindIn(tables->objectTypeToConfigDatas, type));
}
const ConfigEntry& ConfigurationManager::GetConfigData(AbilityType type) const {
    return OrEmpty(FindIn(tables->abilityTypeToConfigDatas, type));
}
const ObjectDefinition* ConfigurationManager::FindObjectData(ObjectType type) const {
    return FindIn(tables->objectTypeToObjectDatas, type);
}
const AbilityDefinition* ConfigurationManager::FindAbilityData(AbilityType type) const {
    return FindIn(tables->abilityTypeToAbilityDatas, type);
}
const ObjectDefinition& ConfigurationManager::GetObjectData(ObjectType type) const {
    return OrEmpty(FindObjectData(type));
}
const AbilityDefinition& ConfigurationManager::GetAbilityData(AbilityType type) const {
    return OrEmpty(FindAbilityData(type));
}

const ::ComponentData::ComponentData* ConfigurationManager::GetComponentData(const ObjectDefinition& definition,
                                                                             int componentCase) {
    // The first match in definition order wins, so a second component of the same case is not
    // reachable this way.
    for (const auto& component : definition.components()) {
        if (component.componentData_case() == componentCase) return &component;
    }
    return nullptr;
}

const ::EventData::EventData& ConfigurationManager::GetEventData(const std::string& id) const {
    // `at` throws `std::out_of_range` for an unknown id, unlike the look-ups by number, which
    // answer an empty record.
    return *tables->eventDatas.at(id);
}

const ::Shop::ShopItemData* ConfigurationManager::GetShopItemData(const std::string& id) const {
    const auto item = configuration->shopitemdatas().find(id);
    return item == configuration->shopitemdatas().end() ? nullptr : &item->second;
}

const ::Shop::ShopItemData* ConfigurationManager::GetShopItemDataFromProductId(const std::string& productID) const {
    // The field is keyed by item id, not by product id, so this look-up has to walk the items.
    for (const auto& [id, item] : configuration->shopitemdatas()) {
        if (item.productid() == productID) return &item;
    }
    return nullptr;
}

// An unknown type passes through the empty record, so the answer is the default value of its
// `metaid` field.
MetaID ConfigurationManager::GetMetaID(ObjectType type) const {
    return GetConfigData(type).metaid();
}
MetaID ConfigurationManager::GetMetaID(AbilityType type) const {
    return GetConfigData(type).metaid();
}
// An unknown id and an entry without object data give the same answer, the default object type,
// because reading an unset sub-message yields its defaults.
ObjectType ConfigurationManager::GetObjectType(MetaID id) const {
    return GetConfigData(id).objectdata().objecttype();
}
AbilityType ConfigurationManager::GetAbilityType(MetaID id) const {
    return GetConfigData(id).abilitydata().abilitytype();
}
AbilityType ConfigurationManager::GetAbilityTypeForObjectType(ObjectType type) const {
    return FindIn(tables->objectTypeToAbilityType, type);
}

// An unknown id answers false here and in the similar tests below, since the empty record has no
// sub-message set.
bool ConfigurationManager::IsMark(MetaID id) const {
    return GetConfigData(id).has_markdata();
}
bool ConfigurationManager::IsEmote(MetaID id) const {
    return GetConfigData(id).has_emotedata();
}
bool ConfigurationManager::IsTombstone(MetaID id) const {
    return GetConfigData(id).has_tombstonedata();
}
bool ConfigurationManager::IsAbility(MetaID id) const {
    return GetConfigData(id).has_abilitydata();
}
bool ConfigurationManager::IsCharacter(MetaID id) const {
    return GetConfigData(id).objectdata().isplayer();
}

// The answer 0 can mean a listed maximum of 0, a statistic that is not listed, or an unknown type;
// callers cannot tell these apart.
float ConfigurationManager::GetMaxStatValueForObjectType(ObjectType type, StatisticType statistic) const {
    for (const auto& entry : GetObjectData(type).maxstats()) {
        if (entry.type() == statistic) return entry.value();
    }
    return 0;
}

float ConfigurationManager::GetMaxStatValueForDashAttack(AbilityType type, StatisticType statistic) const {
    for (const auto& effect : GetAbilityData(type).useeffects()) {
        // Only the first dash attack among the effects counts. Once it is reached the method
        // returns, even for a statistic it does not cover, which gives 0.
        if (!effect.has_dashattack()) continue;
        if (statistic == StatisticType::DAMAGE) return effect.dashattack().maxdamage();
        if (statistic == StatisticType::DASH_TIME) return static_cast<float>(effect.dashattack().maxdashcommands());
        return 0;
    }
    return 0;
}

// Both the character and the skin number must match, as the number alone does not say whose skin
// is meant.
MetaID ConfigurationManager::GetMetaIDForSkin(MetaID character, int skinID) const {
    for (const ConfigEntry& entry : configuration->configdatas()) {
        if (entry.has_characterskindata() && entry.characterskindata().charactermetaid() == character &&
            entry.characterskindata().skinid() == skinID) {
            return entry.metaid();
        }
    }
    return MetaID::UNINITIALIZED;
}

bool ConfigurationManager::IsSkinValid(ObjectType character, int skinID) const {
    const MetaID skin = GetMetaIDForSkin(GetMetaID(character), skinID);
    // The first test keeps a missing skin from reaching `IsEnabled`, which would judge the empty
    // record instead of a skin.
    return skin != MetaID::UNINITIALIZED && IsEnabled(skin);
}

// --- Emotes, marks, tombstones -------------------------------------------------------------------------------------

namespace {

// A null group adds nothing, so results of `Tables::Find` can be passed in without a test.
void Append(ConfigurationManager::Entries& list, const ConfigurationManager::Entries* group) {
    if (group) list.insert(list.end(), group->begin(), group->end());
}

}  // namespace

// Throws `std::out_of_range` when no emote stands under `UNINITIALIZED`; `TryGetGuardianEmotes`
// with that id answers null instead.
const ConfigurationManager::Entries& ConfigurationManager::GetPlayerEmotes() const {
    return tables->characterEmotes.at(MetaID::UNINITIALIZED);
}
const ConfigurationManager::Entries* ConfigurationManager::TryGetGuardianEmotes(MetaID guardian) const {
    return Tables::Find(tables->characterEmotes, guardian);
}
const ConfigurationManager::Entries* ConfigurationManager::TryGetCharacterMarks(MetaID character) const {
    return Tables::Find(tables->characterMarks, character);
}
const ConfigurationManager::Entries& ConfigurationManager::GetPlayerMarks() const {
    return tables->characterMarks.at(MetaID::UNINITIALIZED);
}
const ConfigurationManager::Entries* ConfigurationManager::TryGetPlayerMarks() const {
    return TryGetCharacterMarks(MetaID::UNINITIALIZED);
}

ConfigurationManager::Entries ConfigurationManager::GetGuardianAndDefaultEmotes(MetaID guardian) const {
    // This works on a copy, so appending leaves the shared list of defaults unchanged. The
    // defaults come first, and an emote that is in both lists appears twice.
    Entries emotes = defaultEmotes;
    Append(emotes, TryGetGuardianEmotes(guardian));
    return emotes;
}

ConfigurationManager::Entries ConfigurationManager::GetTombstones(MetaID guardian) const {
    Entries tombstones;
    // The guardian's own tombstones precede those of no particular character, and within each the
    // ordinary ones precede the defaults. With 2 ordinary and 1 default for the guardian and 3
    // ordinary for no character, the list has 2 + 1 + 3 = 6 entries.
    for (const MetaID character : {guardian, MetaID::UNINITIALIZED}) {
        Append(tombstones, Tables::Find(tables->characterTombstones, character));
        Append(tombstones, Tables::Find(tables->defaultTombstones, character));
    }
    return tombstones;
}

// --- Flags and conditions ------------------------------------------------------------------------------------------

bool ConfigurationManager::IsFlagEnabled(Flag flag) const {
    // The configuration keys its flags by text, so the name from `NameOf` has to match the key
    // exactly. A flag without an entry counts as off.
    const std::string name(NameOf(flag));
    const auto entry = configuration->flagdatas().find(name);
    if (entry == configuration->flagdatas().end()) {
        // It belongs to no match, and so has no log.
        std::puts(("ConfigurationManager IsFlagEnabled " + name + ": not found; False").c_str());
        return false;
    }
    return IsOn(entry->second);
}

bool ConfigurationManager::IsEnabled(MetaID id) const {
    const ConfigEntry& entry = GetConfigData(id);
    // Null tells `IsOffered` that the entry has no enable data, which is different from enable
    // data whose fields are all defaults.
    return IsEnabled(entry.has_enabledata() ? &entry.enabledata() : nullptr);
}

bool ConfigurationManager::IsEnabled(const ::FlagData::FlagData* enableData) const {
    return IsOffered(enableData, configuration->requiredgameversion());
}

bool ConfigurationManager::IsRewardedAdsEnabled() const {
    // Any visibility other than `OFF` counts as enabled.
    return configuration->globaldata().rewardedadvalues().rewardedadvisibility() != ::GlobalData::OFF;
}

// --- Maps and states -----------------------------------------------------------------------------------------------

std::vector<const ::MapSetData::MapSetData*> ConfigurationManager::GetMapSetDatas() const {
    // The pointer iterators yield the addresses of the messages, so the caller owns the vector but
    // not the map sets in it.
    return {configuration->mapsetdatas().pointer_begin(), configuration->mapsetdatas().pointer_end()};
}

const std::string* ConfigurationManager::GetMapFilenameByID(const std::string& id) const {
    for (const auto& map : configuration->mapsetdatas()) {
        if (map.id() == id) return &map.filename();
    }
    return nullptr;
}

const ::MapSetData::MapSetData* ConfigurationManager::GetMapSetDataByFilename(const std::string& filename) const {
    for (const auto& map : configuration->mapsetdatas()) {
        if (map.filename() == filename) return &map;
    }
    return nullptr;
}

const std::string* ConfigurationManager::GetMapNameLocIDByFilename(const std::string& filename) const {
    const auto* map = GetMapSetDataByFilename(filename);
    return map ? &map->namelocid() : nullptr;
}

std::shared_ptr<const ObjectDefinition> ConfigurationManager::GetGameModeStateObjectData(
    const ::ComponentData::GameModeComponentData_GameModeState& state) const {
    const ObjectDefinition* definition = FindObjectData(state.objecttype());
    if (!definition) {
        throw std::invalid_argument("ObjectType : " + NameOf(state.objecttype()) + " did not have an ObjectData");
    }
    // With no overrides the result shares the definition without owning it: built on an empty
    // `shared_ptr`, it never deletes the object and does not keep it alive. Such a result must not
    // outlive the manager.
    if (state.objectdataoverrides().empty()) return {std::shared_ptr<void>(), definition};
    // Overrides go into a private copy, since other callers read the shared definition. Each call
    // with overrides makes a new copy.
    auto changed = std::make_shared<ObjectDefinition>(*definition);
    // The overrides apply in order to the same copy, so a later one works on what the earlier ones
    // left. The callback throws, which drops the half-changed copy.
    for (const auto& change : state.objectdataoverrides()) {
        ProtobufReplace::Replace(*changed, change.path(), change.json(), [&](const std::string& reason) {
            throw std::logic_error("GameState: " + NameOf(state.gamestate()) + " Error: " + reason);
        });
    }
    return changed;
}

}  // namespace zandrel
