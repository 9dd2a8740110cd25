// The texts that come with the program: what a mode changes in the tuning values, and which build this is.

#include <algorithm>
#include <cctype>
#include <google/protobuf/struct.pb.h>
#include <google/protobuf/util/json_util.h>

#include "core/LoggerBase.h"
#include "rules/configuration/BuildVersion.h"
#include "rules/configuration/GameData.h"
#include "rules/match/IGameManager.h"
#include "rules/match/SharedGameManager.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

// This goes to LoadResourceTextFile as it stands and is not joined with gameDataFolderPath.
constexpr const char* BUILD_VERSION_PATH = "GameData/BuildVersion.txt";

std::string LowerCase(std::string text) {
    // The letter is taken as unsigned char because std::tolower is undefined for negative values,
    // which a plain char can hold for bytes beyond ASCII.
    std::transform(text.begin(), text.end(), text.begin(),
                   [](unsigned char letter) { return static_cast<char>(std::tolower(letter)); });
    return text;
}

}  // namespace

void SharedGameManager::LoadGameDataFromFolder(const std::string& folder) {
    // The folder is remembered before the load, so it is kept even if the mode has no file in it.
    gameDataFolderPath = folder;
    // The file follows the current mode, so currentGameMode must be set first. A mode that NameOf
    // spells DEFENSE, in a folder called Data, gives Data/defense.txt.
    const std::string path = folder + "/" + LowerCase(NameOf(currentGameMode)) + ".txt";
    // A missing file is no error: the mode simply gets no patch data from here, and nothing is
    // logged.
    if (auto text = platformGameManager.LoadResourceTextFile(path)) {
        gameData->SetModePatchData(currentGameMode, std::move(*text));
    }
}

void SharedGameManager::LoadHardCodedData() {
    // The patch is filed under ROYALE_MODE whatever the current mode is. The pieces below join
    // into one string, so each needs its own line break at the end, or two settings would run
    // together.
    gameData->SetModePatchData(NetworkGameMode::ROYALE_MODE,
                               "allStartStats.WALL.HEALTH = 1200\n"
                               "stateDurationTimes.PLAYING = 1200\n"
                               "resourceCollectionAmount = 3\n"
                               "abilityCoolDownTimes.FIRE_ELEMENTAL = 5\n"
                               "abilityCoolDownTimes.EARTH_ELEMENTAL = 7\n"
                               "abilityCoolDownTimes.HIDDEN_MINE = 3\n"
                               "abilityCoolDownTimes.THROWABLE_BOMB = 3\n"
                               "abilityCoolDownTimes.BARRACKS = 7\n"
                               "abilityCoolDownTimes.PORTAL = 3\n"
                               "abilityCoolDownTimes.BULLET_ARROW_POISON = 3\n"
                               "abilityCoolDownTimes.BULLET_LONG_SHOT = 3\n"
                               "abilityCoolDownTimes.PHASE = 10\n"
                               "buildableObjectLimits.TURRET = 1\n"
                               "buildableObjectLimits.CATAPULT = 1\n"
                               "buildableObjectLimits.RETRACTABLE_TURRET = 1\n");
}

void SharedGameManager::LoadBuildVersion() {
    const auto text = platformGameManager.LoadResourceTextFile(BUILD_VERSION_PATH);
    if (!text) {
        // Unlike a missing mode file this is logged, and buildVersion keeps its former value.
        Log().Error("SharedGameManager LoadBuildVersionFromFolder no jsonData found in resource {0}",
                    BUILD_VERSION_PATH);
        return;
    }
    google::protobuf::Struct record;
    // Parsing into a Struct demands a JSON object at the top level, so a bare list or number ends
    // here as well as broken text.
    if (!google::protobuf::util::JsonStringToMessage(*text, &record).ok()) return;
    // The values gather in a local record first, and buildVersion is overwritten only after all
    // three were found. A half-filled version therefore never shows.
    BuildVersion version;
    // Each name is paired with the address of the field it fills. Only the first pair spells out
    // its type, and the others follow it.
    for (const auto& [name, target] : {std::pair<const char*, std::string*>{"GitHash", &version.GitHash},
                                       {"DateTime", &version.DateTime},
                                       {"Branch", &version.Branch}}) {
        const auto member = record.fields().find(name);
        // A number or null under one of these names counts as missing, since only strings are
        // accepted.
        if (member == record.fields().end() || !member->second.has_string_value()) return;
        *target = member->second.string_value();
    }
    *buildVersion = version;
}

}  // namespace zandrel
