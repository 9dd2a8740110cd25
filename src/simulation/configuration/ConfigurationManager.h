#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "schema/Types.h"

namespace AbilityData {
class AbilityData;
}
namespace ComponentData {
class ComponentData;
class GameModeComponentData_GameModeState;
}  // namespace ComponentData
namespace ConfigData {
class ConfigData;
}
namespace Configuration {
class Configuration;
}
namespace EventData {
class EventData;
}
namespace FlagData {
class FlagData;
}
namespace MapSetData {
class MapSetData;
}
namespace ObjectData {
class ObjectData;
}
namespace Shop {
class ShopItemData;
}

namespace zandrel {

class LoggerBase;

/// The parsed configuration with its look-up tables. It never changes after loading, so that client and in-process
/// server share one. A look-up that misses answers an empty record, whose fields read as their defaults.
class ConfigurationManager {
public:
    /// Names as in the configuration's `flagDatas`.
    enum class Flag : std::uint8_t {
        UNINITIALIZED,
        ENABLE_GOLD_DROPIN,
        ENABLE_GOLD_MINES,
        ENABLE_QUICK_DASH,
        USE_PHOTON_SERVERS_V2,
        ENABLE_CHAT,
        POISON_AS_STATUS_EFFECT,
        ENABLE_LOCALIZATION,
        ENABLE_LARGE_MAP,
        ENABLE_PRIVATE_ROOMS,
        ENABLE_HTG_MICRO_MAP,
        ENABLE_AIRDROP,
        ENABLE_MEDAL_ROAD,
        ENABLE_MODE_ROTATION,
        SILENCE_MINIONS,
        ENABLE_BATTLE_PASS,
        ENABLE_SEND_EMOTE_IN_CHAT_EVENT,
        USE_CUSTOM_GAME_SERVERS,
        MOBILE_IS_AVAILABLE,
        SIMPLE_HAS_DASH,
        ENABLE_REALTIMEDB_CHAT,
        ENABLE_FEATURED_TWITCH_STREAMS,
        ENABLE_FEATURED_YOUTUBE_VIDEOS,
        USE_NEW_GAME_ID_FOR_CHAT,
    };
    using Entries = std::vector<const ::ConfigData::ConfigData*>;

    /// Throws when the bytes are no configuration or a key stands in it twice.
    ConfigurationManager(std::string_view bytes, LoggerBase& logger);
    ~ConfigurationManager();

    const ::Configuration::Configuration& Configuration() const { return *configuration; }

    const ::ConfigData::ConfigData& GetConfigData(MetaID id) const;
    const ::ConfigData::ConfigData& GetConfigData(ObjectType type) const;
    const ::ConfigData::ConfigData& GetConfigData(AbilityType type) const;
    const ::ObjectData::ObjectData& GetObjectData(ObjectType type) const;
    const ::AbilityData::AbilityData& GetAbilityData(AbilityType type) const;
    /// Tells "not defined" apart from "defined with all defaults".
    const ::ObjectData::ObjectData* FindObjectData(ObjectType type) const;
    const ::AbilityData::AbilityData* FindAbilityData(AbilityType type) const;
    /// The definition's first component of the oneof case; none when it has none.
    static const ::ComponentData::ComponentData* GetComponentData(const ::ObjectData::ObjectData& definition,
                                                                  int componentCase);
    /// Throws for an unknown id.
    const ::EventData::EventData& GetEventData(const std::string& id) const;
    const ::Shop::ShopItemData* GetShopItemData(const std::string& id) const;
    const ::Shop::ShopItemData* GetShopItemDataFromProductId(const std::string& productID) const;

    MetaID GetMetaID(ObjectType type) const;
    MetaID GetMetaID(AbilityType type) const;
    ObjectType GetObjectType(MetaID id) const;
    AbilityType GetAbilityType(MetaID id) const;
    /// The ability that creates or summons objects of the type.
    AbilityType GetAbilityTypeForObjectType(ObjectType type) const;
    bool IsMark(MetaID id) const;
    bool IsEmote(MetaID id) const;
    bool IsTombstone(MetaID id) const;
    bool IsAbility(MetaID id) const;
    bool IsCharacter(MetaID id) const;
    float GetMaxStatValueForObjectType(ObjectType type, StatisticType statistic) const;
    float GetMaxStatValueForDashAttack(AbilityType type, StatisticType statistic) const;

    bool IsSkinValid(ObjectType character, int skinID) const;
    MetaID GetMetaIDForSkin(MetaID character, int skinID) const;

    /// Groups by character; those of no particular character stand under `MetaID::UNINITIALIZED`.
    const Entries& GetDefaultEmotes() const { return defaultEmotes; }
    const Entries& GetPlayerEmotes() const;
    const Entries* TryGetGuardianEmotes(MetaID guardian) const;
    Entries GetGuardianAndDefaultEmotes(MetaID guardian) const;
    const Entries& GetPlayerMarks() const;
    const Entries* TryGetCharacterMarks(MetaID character) const;
    const Entries* TryGetPlayerMarks() const;
    Entries GetTombstones(MetaID guardian) const;

    bool IsFlagEnabled(Flag flag) const;
    bool IsEnabled(MetaID id) const;
    bool IsEnabled(const ::FlagData::FlagData* enableData) const;
    bool IsRewardedAdsEnabled() const;

    const std::string* GetMapFilenameByID(const std::string& id) const;
    const ::MapSetData::MapSetData* GetMapSetDataByFilename(const std::string& filename) const;
    const std::string* GetMapNameLocIDByFilename(const std::string& filename) const;

    /// What the game-mode object is in that state: the shared definition, or a copy with the state's overrides.
    std::shared_ptr<const ::ObjectData::ObjectData> GetGameModeStateObjectData(
        const ::ComponentData::GameModeComponentData_GameModeState& state) const;

private:
    struct Tables;

    void BuildTables();
    void BuildGroups();

    LoggerBase& logger;
    std::unique_ptr<const ::Configuration::Configuration> configuration;
    std::unique_ptr<Tables> tables;
    Entries defaultEmotes;
};

}  // namespace zandrel
