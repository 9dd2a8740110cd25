#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "schema/Flags.h"
#include "schema/Messages.h"
#include "schema/Types.h"

namespace zandrel {

/// The parsed configuration with its look-up tables. It never changes after loading. A look-up that misses answers an
/// empty record, whose fields read as their defaults.
class ConfigurationManager {
public:
    using Flag = FeatureFlag;
    using Entries = std::vector<const ::ConfigData::ConfigData*>;

    /// Throws when the bytes are no configuration or a key stands in it twice.
    explicit ConfigurationManager(std::string_view bytes);
    ~ConfigurationManager();

    const ::Configuration::Configuration& Configuration() const { return *configuration; }

    /// Definitions by the number of their item, object or ability.
    template <class Definition>
    using View = std::unordered_map<int, const Definition*>;
    const View<::ConfigData::ConfigData>& metaIDToConfigDatas() const;
    const View<::ObjectData::ObjectData>& objectTypeToObjectDatas() const;
    const View<::AbilityData::AbilityData>& abilityTypeToAbilityDatas() const;

    const ::ConfigData::ConfigData& GetConfigData(MetaID id) const;
    const ::ConfigData::ConfigData& GetConfigData(ObjectType type) const;
    const ::ConfigData::ConfigData& GetConfigData(AbilityType type) const;
    const ::ObjectData::ObjectData& GetObjectData(ObjectType type) const;
    const ::AbilityData::AbilityData& GetAbilityData(AbilityType type) const;
    /// These tell "not defined" apart from "defined with all defaults".
    const ::ConfigData::ConfigData* FindConfigData(MetaID id) const;
    const ::ObjectData::ObjectData* FindObjectData(ObjectType type) const;
    const ::AbilityData::AbilityData* FindAbilityData(AbilityType type) const;
    /// The definition's first component of the oneof case; none when it has none.
    static const ::ComponentData::ComponentData* GetComponentData(const ::ObjectData::ObjectData& definition,
                                                                  int componentCase);
    /// Throws for an unknown id.
    const ::EventData::EventData& GetEventData(const std::string& id) const;
    const ::Shop::ShopItemData* GetShopItemData(const std::string& id) const;
    /// By the name under which a store sells it; the first one when there are several.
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
    const Entries* TryGetCharacterMarks(MetaID character) const;
    /// Throws where there are none.
    const Entries& GetPlayerMarks() const;
    const Entries* TryGetPlayerMarks() const;
    Entries GetTombstones(MetaID guardian) const;

    bool IsFlagEnabled(Flag flag) const;
    bool IsEnabled(MetaID id) const;
    bool IsEnabled(const ::FlagData::FlagData* enableData) const;
    bool IsRewardedAdsEnabled() const;

    std::vector<const ::MapSetData::MapSetData*> GetMapSetDatas() const;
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

    std::unique_ptr<const ::Configuration::Configuration> configuration;
    std::unique_ptr<Tables> tables;
    Entries defaultEmotes;
};

}  // namespace zandrel
