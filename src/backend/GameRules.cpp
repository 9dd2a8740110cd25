/*
 * Loads the backend's numbers and the game's configuration once, and answers questions about both.
 * The constructor walks the configuration to gather guardians, abilities, currencies, the items of
 * the medal road and the largest team. The other methods read these or search the configuration
 * anew, for instance to check what a client or a room asks for.
 */
#include "backend/GameRules.h"

#include <algorithm>
#include <stdexcept>

#include "Configuration.pb.h"

#include "backend/matches/DefenseSequence.h"
#include "core/Names.h"
#include "hosting/ResourceFolder.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/ModeRules.h"
#include "rules/match/RoomModes.h"

namespace zandrel {

namespace {

std::string Require(std::optional<std::string> bytes) {
    if (!bytes) throw std::runtime_error("The game's content is missing: the build puts it beside the programs");
    // Moved, since returning what the optional holds would otherwise copy all the bytes.
    return std::move(*bytes);
}

}  // namespace

// configurationBytes has to be declared above configuration, which is made from it.
GameRules::GameRules(const ResourceFolder& resources)
    : numbers(Json::parse(Require(resources.Read("Backend/rules.json")))),
      configurationBytes(Require(resources.ReadConfiguration())),
      configuration(std::make_unique<ConfigurationManager>(configurationBytes)) {
    for (const auto& item : configuration->Configuration().configdatas()) {
        // Guardians and abilities are listed only if enabled; currencies are taken in either case.
        const bool isOffered = configuration->IsEnabled(item.metaid());
        if (item.has_currencydata()) currencies.push_back(item.metaid());
        if (isOffered && item.objectdata().isplayer()) guardians.push_back(item.metaid());
        if (isOffered && item.has_abilitydata()) abilities.push_back(item.metaid());
    }
    for (const auto& event : configuration->Configuration().eventdatas()) {
        if (!event.has_medalroaddisplay()) continue;
        // Only the free credits of a node count, and an item that several nodes give is held once.
        for (const auto& node : event.progressioneventdata().nodes()) {
            for (const auto& credit : node.freecredit())
                itemsOfMedalRoad.insert(credit.metaid());
        }
    }
    for (const auto& mode : configuration->Configuration().permanentmodes())
        largestTeam = std::max(largestTeam, static_cast<int>(mode.teamsize()));
}

GameRules::~GameRules() = default;

int GameRules::ConfigurationVersion() const {
    return configuration->Configuration().version();
}
std::uint32_t GameRules::ConfigurationHash() const {
    return configuration->Configuration().hash32();
}
int GameRules::RequiredGameVersion() const {
    return configuration->Configuration().requiredgameversion();
}

void GameRules::CheckVersion(const Json& request) const {
    // Both must match, so the same version number with another hash is refused, too. The bounds
    // are those of the types, so that no real version or hash falls outside.
    const bool isSame = NumberOf(request, "configurationVersion", INT32_MIN, INT32_MAX) == ConfigurationVersion() &&
                        NumberOf(request, "configurationHash", 0, UINT32_MAX) == ConfigurationHash();
    if (!isSame) throw Refusal("NotNow");
}

MetaID GameRules::ItemNamed(const std::string& name) {
    MetaID item{};
    if (!::MetaID::MetaID_Parse(name, &item)) throw std::runtime_error("rules.json: there is no item " + name);
    return item;
}

std::vector<int> GameRules::SkinsOf(MetaID guardian) const {
    std::vector<int> skins;
    for (const auto& item : configuration->Configuration().configdatas()) {
        const auto& skin = item.characterskindata();
        // An item without skin data yields protobuf's default message, whose unset skin ID of 0
        // fails the check for more than 0.
        if (skin.charactermetaid() == guardian && skin.skinid() > 0 && configuration->IsEnabled(item.metaid())) {
            skins.push_back(skin.skinid());
        }
    }
    return skins;
}

bool GameRules::IsOffered(const RoomProperties& room) const {
    const std::vector<std::string> stages = DefenseStages();
    const bool isKnownStage = std::find(stages.begin(), stages.end(), room.stageID) != stages.end();
    // A defense needs a stage that is known; in other modes a room that names a stage at all is
    // turned down.
    if (room.mode == NetworkRoomMode::DEFENSE ? !isKnownStage : !room.stageID.empty()) return false;
    const auto& modes = configuration->Configuration().permanentmodes();
    // Outside of a defense, a team size of 3 passes only where a permanent mode of the same name
    // has 3.
    return std::any_of(modes.begin(), modes.end(), [&](const auto& mode) {
        // In a defense all are one team, however many they are.
        const bool fits = room.mode == NetworkRoomMode::DEFENSE || static_cast<int>(mode.teamsize()) == room.teamSize;
        return mode.roommode() == NameOf(room.mode) && fits;
    });
}

bool GameRules::IsMapOf(NetworkRoomMode mode, const std::string& filename) const {
    const ::MapSetData::MapSetData* map = configuration->GetMapSetDataByFilename(filename);
    if (!map || !configuration->IsEnabled(map->has_enabledata() ? &map->enabledata() : nullptr)) return false;
    const auto& modes = map->gamemodes();
    // The rules of a mode say whose maps it uses, so the map's list is searched for mapsOf rather
    // than for the mode itself.
    return std::find(modes.begin(), modes.end(), RulesOf(RoomModeOf(mode).gameMode).mapsOf) != modes.end();
}

std::vector<std::string> GameRules::DefenseStages() const {
    std::vector<std::string> ids;
    for (const DefenseStage& stage : DefenseStagesInPlayOrder())
        ids.push_back(stage.id);
    return ids;
}

}  // namespace zandrel
