/*
 * Checks the settings of a configuration: its flags, its rotation of modes and its map sets.
 * CheckSettings runs the three checks in turn, and each reports through view.Broken with a path to
 * the entry, without returning early after a report. They share no state, so their order decides
 * nothing but the order of the reports. The names of the maps come from the caller and are passed
 * down to the check of each map set.
 */
#include <algorithm>
#include <set>

#include "Configuration.pb.h"

#include "checks/ConfigurationView.h"
#include "checks/Rules.h"
#include "core/Format.h"
#include "core/Names.h"
#include "protocol/NetworkRoomMode.h"
#include "rules/match/ModeRules.h"
#include "schema/ElementPath.h"
#include "schema/Flags.h"

namespace zandrel {
namespace {

void CheckFlags(const ConfigurationView& view) {
    const auto& flags = view.configuration.flagdatas();
    for (const auto& [name, flag] : flags) {
        // An unknown name and the name UNINITIALIZED both end up as UNINITIALIZED here, so the
        // placeholder is refused as a flag too.
        const bool isKnown =
            FromName<FeatureFlag>(name).value_or(FeatureFlag::UNINITIALIZED) != FeatureFlag::UNINITIALIZED;
        if (!isKnown) view.Broken("flagDatas[" + name + "]", "the game asks for no flag " + name);
    }
    // Walks the enum upwards from 1 and stops at the first number without a name, so the flags
    // have to be numbered without a gap: those behind one would not be asked for.
    for (int number = 1; !NameOf(FeatureFlag(number)).empty(); ++number) {
        const std::string name(NameOf(FeatureFlag(number)));
        if (!flags.contains(name))
            view.Broken("flagDatas", "the flag " + name + " is missing; a game without it logs every question");
    }
}

void CheckRotation(const ConfigurationView& view) {
    const auto check = [&](const auto& mode, const std::string& path) {
        const auto known = FromName<NetworkRoomMode>(mode.roommode());
        // The placeholder has a name as well, so finding the name is not enough.
        if (known && *known != NetworkRoomMode::UNINITIALIZED) return;
        view.Broken(path, "there is no room mode '" + mode.roommode() + "'");
    };
    for (int i = 0; i < view.configuration.permanentmodes_size(); ++i) {
        check(view.configuration.permanentmodes(i), ElementPath("permanentModes", i));
    }
    for (const auto& [day, mode] : view.configuration.moderotationdatas()) {
        check(mode, "modeRotationDatas[" + day + "]");
    }
}

void CheckMapSet(const ConfigurationView& view, const ::MapSetData::MapSetData& set, const std::string& path,
                 const std::set<std::string>& maps) {
    if (!maps.contains(set.filename())) view.Broken(path + "/filename", "there is no map '" + set.filename() + "'");
    if (!set.has_enabledata()) view.Broken(path, "a map set is never chosen without enableData");
    // Without enableData this reads protobuf's default message, so the check can go on after the
    // report above.
    if (set.enabledata().requiredversion() > view.configuration.requiredgameversion()) {
        view.Broken(path + "/enableData", "requiredGameVersion is at least as high as every requiredVersion");
    }
    // Equal values pass: a set may have the same target and maximum.
    if (set.targetplayers() > set.maxplayers() || set.minimumtimeformap() > set.maximumtimeformap()) {
        view.Broken(path, "the players and the time of a map set rise from the target or minimum to the maximum");
    }
    const float end = RulesOf(NetworkGameMode::ROYALE_MODE).playingSeconds;
    // The sum has to stay below the end, not just reach it. Were the end 600 seconds, 60 + 540
    // would be reported and 60 + 539 would pass.
    if (set.spawnduration() + set.maximumtimeformap() >= end) {
        view.Broken(path, Format("the zone closes before the game ends a match, after {0} seconds", end));
    }
}

void CheckMapSets(const ConfigurationView& view, const std::set<std::string>& maps) {
    std::set<std::string> ids;
    bool hasRoyale = false;
    for (int i = 0; i < view.configuration.mapsetdatas_size(); ++i) {
        const auto& set = view.configuration.mapsetdatas(i);
        const std::string path = ElementPath("mapSetDatas", i);
        // The insert fails for an id that is there already. The set is still checked like the
        // others.
        if (!ids.insert(set.id()).second) view.Broken(path + "/id", "there is already a map set " + set.id());
        CheckMapSet(view, set, path, maps);
        const auto& modes = set.gamemodes();
        hasRoyale |= std::find(modes.begin(), modes.end(), ::NetworkGameMode::ROYALE_MODE) != modes.end();
    }
    if (!hasRoyale) view.Broken("mapSetDatas", "a royale match needs a map set with the game mode ROYALE_MODE");
    // Asked after the loop, since ids is complete only then.
    for (const char* id : {"waitingArea", "royaleMicro"}) {
        if (!ids.contains(id)) view.Broken("mapSetDatas", std::string("players wait on the map set ") + id);
    }
}

}  // namespace

void CheckSettings(const ConfigurationView& view, const std::set<std::string>& maps) {
    CheckFlags(view);
    CheckRotation(view);
    CheckMapSets(view, maps);
}

}  // namespace zandrel
