// What the player seems to have. The backend knows better.

#include <limits>

#include "Configuration.pb.h"

#include "client/app/GameManager.h"
#include "client/collection/UnlockOverrides.h"
#include "client/connection/GameServerManager.h"
#include "client/developer/CommandTable.h"
#include "client/developer/DebugCommands.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/ModeRotationManager.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

// Goes through the whole configuration and unlocks by character and skin number, so new looks in
// it are taken along without a change here.
void UnlockAllSkins(GameManager& hub) {
    for (const auto& entry : hub.sharedGameManager->configurationManager->Configuration().configdatas()) {
        // For an entry without a skin the getters below would still answer, with default values,
        // and a skin of those numbers would be unlocked.
        if (!entry.has_characterskindata()) continue;
        hub.metagameManager->UnlockSkin(entry.characterskindata().charactermetaid(),
                                        entry.characterskindata().skinid());
    }
    // Raised once after the loop, so that listeners hear of it once and not for each skin.
    hub.metagameManager->InventoryChangedEvent.Raise();
}

void UnlockAllStages(const GameManager& hub) {
    // No stage can have a number above the largest int, so none lies beyond this one.
    hub.metagameManager->SetDefenseInformation("", std::numeric_limits<int>::max());
}

void UnlockAllModes(const GameManager& hub) {
    // Set before the event, so that whoever asks during it finds the modes open.
    hub.modeRotationManager->debugEnableAllModes = true;
    hub.ModesEnabledChangedEvent.Raise();
}

}  // namespace

void DebugCommands::AddUnlockCommands(CommandTable& commands) {
    GameManager& hub = gameManager;
    // Fills in the empty list of arguments, which these commands share.
    const auto add = [&](const char* name, const char* help, auto action) { commands.Add(name, {}, help, action); };
    add("UnlockAllAbilities", "The collection shows all abilities as yours.",
        [&hub] { UnlockOverrides::UnlockAllAbilities(hub); });
    add("UnlockAllGuardians", "The collection shows all guardians as yours.",
        [&hub] { UnlockOverrides::UnlockAllGuardians(hub); });
    add("UnlockAllSkins", "All looks seem to be yours.", [&hub] { UnlockAllSkins(hub); });
    add("UnlockAllStages", "All stages of the defense can be played.", [&hub] { UnlockAllStages(hub); });
    add("UnlockAllModes", "Modes of other days can be played.", [&hub] { UnlockAllModes(hub); });
    add("UnlockAll", "All of these together.", [&hub] {
        UnlockOverrides::UnlockAllAbilities(hub);
        UnlockOverrides::UnlockAllGuardians(hub);
        UnlockAllSkins(hub);
        UnlockAllStages(hub);
        UnlockAllModes(hub);
    });
    // Skins, stages and modes are left as they are, unlike in UnlockAll; the server is changed
    // last.
    add("ArtTestMode", "Everything that can be seen, on this machine.", [&hub] {
        UnlockOverrides::UnlockAllGuardians(hub);
        UnlockOverrides::UnlockAllAbilities(hub);
        hub.gameServerManager->SetServer(GameServerName::OFFLINE);
    });
}

}  // namespace zandrel
