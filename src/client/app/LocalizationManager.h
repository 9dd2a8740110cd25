#pragma once

#include <string>

#include "client/app/AllianceType.h"
#include "protocol/NetworkRoomMode.h"
#include "schema/Types.h"

namespace zandrel {

class ConfigurationManager;
class LoggerBase;
struct ModeInformation;

/// Under which ids `LumoLocalization` holds what things are called. An empty id stands for what has no name.
class LocalizationManager {
public:
    explicit LocalizationManager(LoggerBase& log) : logger(log) {}

    std::string MakeModeNameLocId(NetworkRoomMode mode, int teamSize) const;
    std::string MakeModeNameLocId(const ModeInformation& mode) const;
    std::string MakeStageNameLocId(const std::string& stageId) const;

    /// What the ids of all its texts begin with.
    static std::string MakeCharacterLocId(ObjectType type, int skinID);
    static std::string MakeCharacterNameLocId(ObjectType type, int skinID);
    static std::string MakeCharacterRoleLocId(ObjectType type, int skinID);
    static std::string MakeCharacterDescriptionLocId(ObjectType type, int skinID);
    static std::string MakeCharacterCapabilitiesLocId(ObjectType type, int skinID);
    static std::string MakeCharacterBackstoryLocId(ObjectType type, int skinID);

    static std::string MakeAbilityLocId(AbilityType type);
    static std::string MakeAbilityNameLocId(AbilityType type);
    static std::string MakeAbilityTypeLocId(AbilityType type);
    static std::string MakeAbilityCapabilitiesLocId(AbilityType type);
    static std::string MakeAbilityBackstoryLocId(AbilityType type);

    static std::string MakeMetaNameLocID(MetaID id, const ConfigurationManager& configuration);
    /// Of characters and abilities alone.
    static std::string MakeObjectNameLocId(MetaID id, const ConfigurationManager& configuration);
    /// Of what an ability summons.
    static std::string MakeSpawnedObjectLocId(ObjectType type);
    static std::string MakeAllianceTypeLocId(AllianceType type);

private:
    std::string TeamSizeHelper(int teamSize) const;

    LoggerBase& logger;
};

}  // namespace zandrel
