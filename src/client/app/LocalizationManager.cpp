/*
 * Joins prefixes, names and suffixes into the ids of texts and looks up no text itself. Mode and
 * stage ids are put together here, with a warning logged for input that has no proper id, so those
 * methods need an object with its logger. Ids of characters, abilities and items are left to free
 * functions that get a type or a config entry, so their methods are static.
 */
#include "client/app/LocalizationManager.h"

#include "ConfigData.pb.h"

#include "client/metagame/ModeInformation.h"
#include "client/ui/ModePictures.h"
#include "core/LoggerBase.h"
#include "rules/configuration/ConfigurationManager.h"
#include "schema/TextIds.h"

namespace zandrel {

std::string LocalizationManager::MakeModeNameLocId(NetworkRoomMode mode, int teamSize) const {
    // The row holds the first part of the id, and an empty name there marks a mode without one. A
    // row that names the team size gets it as a suffix, so a team of 3 adds "Trio".
    const ModePicture& row = PICTURES_OF_MODES[mode];
    if (*row.name) return row.name + (row.namesTeamSize ? TeamSizeHelper(teamSize) : "");
    if (mode == NetworkRoomMode::UNINITIALIZED) {
        logger.Warn("LocalizationManager MakeModeNameLocId() called with NetworkRoomMode Uninitialized");
    } else {
        logger.Warn("LocalizationManager Unknown NetworkRoomMode");
    }
    // The bare group comes back here, not an empty id, so a caller cannot detect an unknown mode
    // by testing for empty.
    return "Generic/Mode/";
}

std::string LocalizationManager::MakeModeNameLocId(const ModeInformation& mode) const {
    return MakeModeNameLocId(mode.roomMode, mode.teamSize);
}

// Sizes up to 1 and the single team of 40 add nothing and log nothing; a size of 4 also adds
// nothing but leaves a warning.
std::string LocalizationManager::TeamSizeHelper(int teamSize) const {
    constexpr int ALL_IN_ONE_TEAM = 40;
    if (teamSize == 2) return "Duo";
    if (teamSize == 3) return "Trio";
    if (teamSize > 3 && teamSize != ALL_IN_ONE_TEAM) logger.Warn("LocalizationManager Unknown team size");
    return {};
}

// For example, "forest" becomes "StageName/Forest". Only a first letter from a to z is raised;
// anything else is kept as it is.
std::string LocalizationManager::MakeStageNameLocId(const std::string& stageId) const {
    if (stageId.size() < 2) {
        logger.Warn("LocalizationManager Defense StageId empty or too short? stageId{0}", stageId);
        return {};
    }
    std::string name = stageId;
    if (name[0] >= 'a' && name[0] <= 'z') name[0] = static_cast<char>(name[0] - 'a' + 'A');
    return "StageName/" + name;
}

std::string LocalizationManager::MakeCharacterLocId(ObjectType type, int skinID) {
    return CharacterTextId(type, skinID, "");
}
std::string LocalizationManager::MakeCharacterNameLocId(ObjectType type, int skinID) {
    return CharacterTextId(type, skinID, "Name");
}
std::string LocalizationManager::MakeCharacterRoleLocId(ObjectType type, int skinID) {
    return CharacterTextId(type, skinID, "Role");
}
// The suffix is "ShortDescription", so a text filed under "Description" would not be found.
std::string LocalizationManager::MakeCharacterDescriptionLocId(ObjectType type, int skinID) {
    return CharacterTextId(type, skinID, "ShortDescription");
}
std::string LocalizationManager::MakeCharacterCapabilitiesLocId(ObjectType type, int skinID) {
    return CharacterTextId(type, skinID, "Capabilities");
}
std::string LocalizationManager::MakeCharacterBackstoryLocId(ObjectType type, int skinID) {
    return CharacterTextId(type, skinID, "Backstory");
}

std::string LocalizationManager::MakeAbilityLocId(AbilityType type) {
    return AbilityTextId(type, "");
}
std::string LocalizationManager::MakeAbilityNameLocId(AbilityType type) {
    return AbilityTextId(type, "Name");
}
std::string LocalizationManager::MakeAbilityTypeLocId(AbilityType type) {
    return AbilityTextId(type, "Type");
}
std::string LocalizationManager::MakeAbilityCapabilitiesLocId(AbilityType type) {
    return AbilityTextId(type, "Capabilities");
}
std::string LocalizationManager::MakeAbilityBackstoryLocId(AbilityType type) {
    return AbilityTextId(type, "Backstory");
}

std::string LocalizationManager::MakeMetaNameLocID(MetaID id, const ConfigurationManager& configuration) {
    return ItemNameTextId(id, configuration.GetConfigData(id));
}

// An entry with neither object data nor ability data gives an empty id, where MakeMetaNameLocID
// would still ask for a name.
std::string LocalizationManager::MakeObjectNameLocId(MetaID id, const ConfigurationManager& configuration) {
    const auto& entry = configuration.GetConfigData(id);
    return entry.has_objectdata() || entry.has_abilitydata() ? ItemNameTextId(id, entry) : std::string();
}

std::string LocalizationManager::MakeSpawnedObjectLocId(ObjectType type) {
    switch (type) {
        case ObjectType::RAT:
            return "Rat";
        case ObjectType::PIKEMAN:
            return "Pikeman";
        case ObjectType::SPIDER:
            return "Spider";
        case ObjectType::BIRD_FALCON:
            return "Falcon";
        default:
            return {};
    }
}

// Other types yield the group alone, which is not empty.
std::string LocalizationManager::MakeAllianceTypeLocId(AllianceType type) {
    const std::string group = "Social/AllianceType/";
    switch (type) {
        case AllianceType::TEAM:
            return group + "Team";
        case AllianceType::FRIENDS_LIST:
            return group + "FriendList";
        case AllianceType::ALLIANCE:
            return group + "Alliance";
        default:
            return group;
    }
}

}  // namespace zandrel
