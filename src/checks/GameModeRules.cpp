/*
 * Checks that the game modes can be played as configured. `CheckGameModes` first looks for
 * repeated records, then follows the fixed list of room modes to their items, components and
 * states, and finally checks the teams of the objects that modes use. For a state, the object it
 * refers to is copied and changed as the state demands, and `StateCheck` judges the result.
 * Problems go to the view, and checking continues.
 */
#include <map>
#include <set>
#include <stdexcept>

#include "Configuration.pb.h"

#include "checks/ConfigurationView.h"
#include "checks/Rules.h"
#include "checks/StateCheck.h"
#include "core/Format.h"
#include "core/Names.h"
#include "rules/match/ModeRules.h"
#include "rules/match/RoomModes.h"
#include "rules/match/SharedGameManager.h"
#include "schema/ElementPath.h"
#include "schema/Names.h"
#include "schema/ProtobufReplace.h"

namespace zandrel {
namespace {

using Mode = ::ComponentData::GameModeComponentData;
using Object = ConfigurationView::Defined<::ObjectData::ObjectData>;

constexpr std::uint32_t LUMA = SharedGameManager::LUMA_TEAM_ID;
constexpr std::uint32_t SOLA = SharedGameManager::SOLA_TEAM_ID;

/// The sides that bots ask for by name.
const std::map<ObjectType, std::map<std::string, std::uint32_t>> SIDES{
    {ObjectType::MODE_RED_VERSUS_BLUE, {{"LUMA", LUMA}, {"SOLA", SOLA}}},
    {ObjectType::MODE_DEFENSE, {{"LUMA", LUMA}}},
};

void CheckState(const ConfigurationView& view, const std::string& path, NetworkGameMode gameMode,
                const Mode::GameModeState& state) {
    const auto object = view.objects.find(state.objecttype());
    if (object == view.objects.end()) {
        return view.Broken(path, "the object " + Declared(state.objecttype()) + " is not defined");
    }
    ::ObjectData::ObjectData changed = *object->second.data;
    for (const auto& change : state.objectdataoverrides()) {
        try {
            // The callback throws to leave `Replace` at the first reason, and the handler below
            // turns that into a report. The remaining changes are still tried, each on top of
            // those before it.
            ProtobufReplace::Replace(changed, change.path(), change.json(),
                                     [](const std::string& reason) { throw std::invalid_argument(reason); });
        } catch (const std::exception& error) {
            view.Broken(path, "the change of " + change.path() + " fails: " + error.what());
        }
    }
    StateCheck(view, path, gameMode, state.gamestate(), changed).Check();
}

void CheckStates(const ConfigurationView& view, const std::string& path, NetworkGameMode gameMode, const Mode& mode) {
    if (mode.gamemode() != gameMode) view.Broken(path, "the component switches to " + Declared(gameMode));
    // States are struck off as they are found. With `WAITING_FOR_PLAYERS`, `PLAYING`, `PLAYING`
    // and `SHUTDOWN`, the second `PLAYING` is reported because nothing is left to erase, and
    // `ENDING_SCREEN` remains and is reported after the loop.
    std::set<NetworkGameState> missing{NetworkGameState::WAITING_FOR_PLAYERS, NetworkGameState::PLAYING,
                                       NetworkGameState::ENDING_SCREEN, NetworkGameState::SHUTDOWN};
    for (int i = 0; i < mode.gamemodestates_size(); ++i) {
        const auto& state = mode.gamemodestates(i);
        const std::string statePath = ElementPath(path + "/gameModeStates", i);
        // Only the first place is fixed; the order of the other states is not checked.
        if (i == 0 && state.gamestate() != NetworkGameState::WAITING_FOR_PLAYERS) {
            view.Broken(statePath, "a mode begins with WAITING_FOR_PLAYERS");
        }
        if (missing.erase(state.gamestate()) == 0) {
            view.Broken(statePath, "a mode has each of its four states once");
        } else {
            // A repeated or foreign state is not looked into any further.
            CheckState(view, statePath, gameMode, state);
        }
    }
    for (const NetworkGameState state : missing)
        view.Broken(path, "the mode lacks the state " + Declared(state));
}

void CheckRoomMode(const ConfigurationView& view, const RoomMode& roomMode) {
    const auto item = view.items.find(roomMode.item);
    if (item == view.items.end()) {
        const std::string name(NameOf(roomMode.mode));
        const auto& offered = view.configuration.permanentmodes();
        for (int i = 0; i < offered.size(); ++i) {
            // A missing item matters only if the configuration offers this mode permanently; then
            // the report points to the offer, as there is no item to point to.
            if (offered[i].roommode() != name) continue;
            view.Broken(ElementPath("permanentModes", i),
                        "a room of " + name + " needs the item " + Declared(roomMode.item));
        }
        return;
    }
    const auto& data = *item->second.data;
    const std::string& path = item->second.path;
    if (data.gamemodedata().gamemode() != roomMode.gameMode) {
        view.Broken(path, "the item has gameModeData of " + Declared(roomMode.gameMode));
    }
    // Where the item has no `objectData`, protobuf gives default values, so that case ends in this
    // report, too.
    if (data.objectdata().objecttype() != roomMode.object || !data.objectdata().isgamemode()) {
        view.Broken(path, "the item has the objectData of " + Declared(roomMode.object) + " with isGameMode");
    }
    int modes = 0;
    for (int i = 0; i < data.objectdata().components_size(); ++i) {
        const auto& component = data.objectdata().components(i);
        if (!component.has_gamemodecomponent()) continue;
        ++modes;
        CheckStates(view, ElementPath(path + "/objectData/components", i) + "/gameModeComponent", roomMode.gameMode,
                    component.gamemodecomponent());
    }
    // Catches none as well as several. In the second case, the states of each have been checked
    // already.
    if (modes != 1) view.Broken(path, "a room mode has one gameModeComponent");
}

void CheckTeams(const ConfigurationView& view, const Object& object) {
    int choosers = 0;
    std::map<std::string, std::uint32_t> teams;
    for (const auto& component : object.data->components()) {
        // Counts components of either sort, so one static and one dynamic chooser together are one
        // too many.
        choosers += component.has_staticteamchoosercomponent() || component.has_dynamicteamchoosercomponent();
        for (const auto& team : component.staticteamchoosercomponent().teams())
            teams[team.teamname()] = team.teamid();
    }
    if (choosers != 1) view.Broken(object.path, "a game mode has one team chooser");
    const auto sides = SIDES.find(object.data->objecttype());
    // The maps must be equal: a missing side, an additional one or another number breaks the rule.
    // Modes that are not in `SIDES` may name their teams freely.
    if (sides != SIDES.end() && teams != sides->second) {
        view.Broken(object.path,
                    Format("the mode has the team LUMA {0} and, when two teams fight, SOLA {1}", LUMA, SOLA));
    }
}

void CheckRecords(const ConfigurationView& view) {
    std::map<int, std::string> records;
    for (const auto& [id, item] : view.items) {
        if (!item.data->has_gamemodedata()) continue;
        const std::string path = item.path + "/gameModeData";
        // `emplace` keeps the first path for a mode, so a third record is reported against the
        // first and not against the second. First means by the order of item ids, not by the place
        // in the file.
        const auto [first, isNew] = records.emplace(item.data->gamemodedata().gamemode(), path);
        if (isNew) continue;
        view.Broken(path, "a game mode has one gameModeData, and that is at " + view.PlaceOf(first->second).ToString());
    }
}

}  // namespace

void CheckGameModes(const ConfigurationView& view) {
    CheckRecords(view);
    // A set, because an object may be named both by the rules of a mode and by a room mode, and
    // its teams are then checked once.
    std::set<ObjectType> modeObjects;
    for (int mode = 0; mode <= ::NetworkGameMode::NetworkGameMode_MAX; ++mode)
        modeObjects.insert(RulesOf(static_cast<NetworkGameMode>(mode)).modeObject);
    for (const RoomMode& roomMode : ROOM_MODES) {
        // Room modes without an item have nothing in the catalogue to check.
        if (roomMode.item == MetaID::UNINITIALIZED) continue;
        CheckRoomMode(view, roomMode);
        modeObjects.insert(roomMode.object);
    }
    for (const ObjectType type : modeObjects) {
        const auto object = view.objects.find(type);
        // An object that is not defined is no problem here; `CheckRoomMode` has looked at those
        // that rooms need.
        if (object != view.objects.end()) CheckTeams(view, object->second);
    }
}

}  // namespace zandrel
