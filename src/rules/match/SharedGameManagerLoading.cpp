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

constexpr const char* BUILD_VERSION_PATH = "GameData/BuildVersion.txt";

std::string LowerCase(std::string text) {
    std::transform(text.begin(), text.end(), text.begin(),
                   [](unsigned char letter) { return static_cast<char>(std::tolower(letter)); });
    return text;
}

}  // namespace

void SharedGameManager::LoadGameDataFromFolder(const std::string& folder) {
    gameDataFolderPath = folder;
    const std::string path = folder + "/" + LowerCase(NameOf(currentGameMode)) + ".txt";
    if (auto text = platformGameManager.LoadResourceTextFile(path)) {
        gameData->SetModePatchData(currentGameMode, std::move(*text));
    }
}

void SharedGameManager::LoadBuildVersion() {
    const auto text = platformGameManager.LoadResourceTextFile(BUILD_VERSION_PATH);
    if (!text) {
        Log().Error("SharedGameManager LoadBuildVersionFromFolder no jsonData found in resource {0}",
                    BUILD_VERSION_PATH);
        return;
    }
    google::protobuf::Struct record;
    if (!google::protobuf::util::JsonStringToMessage(*text, &record).ok()) return;
    BuildVersion version;
    for (const auto& [name, target] : {std::pair<const char*, std::string*>{"GitHash", &version.GitHash},
                                       {"DateTime", &version.DateTime},
                                       {"Branch", &version.Branch}}) {
        const auto member = record.fields().find(name);
        if (member == record.fields().end() || !member->second.has_string_value()) return;
        *target = member->second.string_value();
    }
    *buildVersion = version;
}

}  // namespace zandrel
