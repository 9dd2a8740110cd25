// The rules that are loaded, who the client says it is, and what it remembers.

#include "Configuration.pb.h"
#include "UserState.pb.h"

#include "accounts/ABConfigManager.h"
#include "accounts/CustomMetricsManager.h"
#include "accounts/DrovanBackendService.h"
#include "accounts/UserStateManager.h"
#include "client/account/ProgramNews.h"
#include "client/app/GameManager.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/developer/ClientDebugManager.h"
#include "client/developer/CommandTable.h"
#include "client/developer/DebugCommands.h"
#include "client/metagame/MetagameManager.h"
#include "client/shop/OffersManager.h"
#include "client/shop/Trade.h"
#include "client/startup/ClientConfigManager.h"
#include "client/startup/ConfigurationDownloadManager.h"
#include "core/LoggerBase.h"
#include "engine/scene/Scene.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

/// Nothing but its version and hash ever changes in a loaded configuration: no table follows from them.
::Configuration::Configuration& Rules(const GameManager& hub) {
    // This is the loaded configuration itself and no copy: whoever reads it through the manager
    // afterwards sees what a command has set. Read any field through it, but write only the
    // version and the hash.
    return const_cast<::Configuration::Configuration&>(hub.sharedGameManager->configurationManager->Configuration());
}

void SetConfigurationHash(GameManager& hub, const std::string& hashText) {
    // The hash comes as a text and is parsed here as an unsigned number: 4000000000 fits into 32
    // bits without a sign, but not into an int argument. What cannot be parsed is logged, and the
    // old hash stays.
    const auto hash = ParseNumber<std::uint32_t>(hashText);
    if (!hash) return hub.Log().Error("Could not convert: {0} to uint.", hashText);
    Rules(hub).set_hash32(*hash);
}

void PrintABConfig(GameManager& hub, const std::string& key) {
    const ABConfigManager& values = *hub.abConfigManager;
    // This is no Misuse, so CommandTable::Run passes it on as it is and the console reports it as
    // a failed command, not as a mistyped one.
    if (!values.IsLoaded()) throw std::runtime_error("ABConfigManager.GetString() called before it was loaded.");
    hub.Log().Info("Key: {0} Value: {1} Source: {2}", key, values.GetString(key, ""),
                   ProgramName(NameOf(values.GetSource(key))));
}

void PrintMatchmakingInfo(GameManager& hub) {
    // ShortDebugString keeps the state on a single line. The console splits messages at line
    // breaks, so this one appears there as three lines.
    hub.Log().Warn("matchmaking tier {0}\nmatchmakingState: {1}\ninitialNumBotMatches: {2}\n", hub.GetMatchmakingTier(),
                   hub.userStateManager->State().matchmakingstate().ShortDebugString(), hub.GetInitialNumBotMatches());
}

}  // namespace

// The functions outlive this call. They capture the GameManager behind `hub`, not the local
// reference, so the hub must live as long as the table. They reach its managers when a command
// runs, so a manager may be made after its commands were added.
void DebugCommands::AddConfigurationCommands(CommandTable& commands) {
    GameManager& hub = gameManager;

    // Rules
    commands.Add("GetConfigurationVersion", {}, "Which version of the rules is loaded.",
                 [&hub] { hub.Log().Info("Configuration Version: {0}", Rules(hub).version()); });
    // No rules are loaded by this; the tables stay those of the version that was there before.
    commands.Add("SetConfigurationVersion", {"version"}, "Claims to have that version of the rules.",
                 [&hub](int version) { Rules(hub).set_version(version); });
    // Reads the stored field and adds nothing up, so after SetConfigurationHash it shows the
    // claimed value.
    commands.Add("GetConfigurationHash", {}, "What the loaded rules add up to.",
                 [&hub] { hub.Log().Info("Configuration Hash: {0}", Rules(hub).hash32()); });
    commands.Add("SetConfigurationHash", {"hashText"}, "Claims that the rules add up to that.",
                 [&hub](const std::string& hash) { SetConfigurationHash(hub, hash); });
    commands.Add("GetConfigurationSource", {}, "Whether the rules came with the game or were downloaded.", [&hub] {
        const auto source = hub.configurationDownloadManager.Source();
        hub.Log().Info("Configuration source: {0}", ProgramName(NameOf(source)));
    });
    // DebugString writes one field to a line. The console keeps a limited number of lines, so
    // large rules push older messages out, and their own beginning as well.
    commands.Add("PrintConfigurationContents", {}, "Writes all the rules into the log.", [&hub] {
        hub.Log().Warn("Version {0}Hash {1}: {2}", Rules(hub).version(), Rules(hub).hash32(), Rules(hub).DebugString());
    });
    commands.Add("RefreshGameData", {}, "Reads the tuning of the current mode again.",
                 [&hub] { hub.sharedGameManager->ReloadGameData(); });

    // What the backend lets some players try
    commands.Add("GetABConfig", {"key"}, "What this player is given to try.",
                 [&hub](const std::string& key) { PrintABConfig(hub, key); });
    // The value comes last and is a text, so it may hold blanks, while the key may not:
    // "SetABConfig color dark blue" sets "color" to "dark blue".
    commands.Add("SetABConfig", {"key", "value"}, "Tries something else, until the game ends.",
                 [&hub](const std::string& key, const std::string& value) {
                     hub.abConfigManager->SetOverrideString(key, value);
                 });

    // What others are told
    commands.Add("OverrideGameVersion", {"version"}, "Joins matches as a game of that version.",
                 [&hub](int version) { hub.clientDebugManager->gameVersion = version; });
    // The delta has a field of its own beside gameVersion, so setting either leaves the other as
    // it was. A delta of 0 is the state at the start.
    commands.Add("SetDebugVersionDelta", {"delta"}, "Joins matches as a game of so many versions later.",
                 [&hub](int delta) { hub.clientDebugManager->debugVersionDelta = delta; });
    // Changes only the client's own copy in gameConfig. The code is taken as typed, and nothing
    // here checks that such a period exists.
    commands.Add("SetRankingConfigPeriod", {"periodCode"}, "Takes that period for the one whose ranking runs.",
                 [&hub](const std::string& period) { hub.configManager->gameConfig.currentRankingPeriod = period; });
    // As an int the time ends at 2147483647, which is in January 2038. It is handed to the metrics
    // alone; the scene's clock is not touched here.
    commands.Add("OverrideNow", {"overrideNow"}, "Reports events as of that time, in seconds since 1970.",
                 [&hub](int now) { hub.customMetricsManager->SetOverrideNow(now); });
    commands.Add(
        "SetDeepLinkParameter", {"key", "value"}, "As if the game had been opened with that in its link.",
        [&hub](const std::string& key, const std::string& value) { hub.programNews.links.SetParameter(key, value); });

    // Settings
    commands.Add("SetPlayerPref", {"key", "value"}, "Stores a text among the settings.",
                 [&hub](const std::string& key, const std::string& value) {
                     hub.playerPrefsManager->prefs.SetString(key, value);
                 });
    // Takes effect at once and without a question, and covers every stored setting, not just those
    // that came from SetPlayerPref.
    commands.Add("ClearPlayerPrefs", {}, "Forgets all settings.",
                 [&hub] { hub.playerPrefsManager->prefs.DeleteAll(); });

    // What the backend has for the player
    commands.Add("PrintMatchmakingInfo", {}, "With whom the player is brought together.",
                 [&hub] { PrintMatchmakingInfo(hub); });
    commands.Add("RefreshRewardsInbox", {}, "Asks for rewards that wait.", [&hub] {
        // The reply goes to the inner function, which may run after the command has returned. It
        // holds the hub by reference, so the hub has to be there until the reply has come.
        hub.backendService->CallFunction("LoadUserRewardsInbox", {}, [&hub](const DataWrapper& reply) {
            hub.metagameManager->ParseRewardsInbox(reply);
        });
    });
    commands.Add("RefreshOffers", {}, "Puts the offers of the shop together again.",
                 [&hub] { hub.trade->offersManager->Refresh(); });
}

}  // namespace zandrel
