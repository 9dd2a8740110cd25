/*
 * Builds what the later rooms of the client lean on: settings, texts, time, screen, quality,
 * content and audio. The order in ComposeApp matters, since steps take what earlier ones have put
 * into the hub: texts, quality and audio need the prefs, and audio also needs the screen manager
 * and both asset managers. Texts and content ask the shared rules for a flag and a version, so
 * these must be loaded before. Afterwards the screen light and the music follow
 * GameStateChangedEvent, and a shortage of memory makes the content release what is unused.
 */
#include "Configuration.pb.h"

#include "client/app/AssetBundleManager.h"
#include "client/app/AssetLoader.h"
#include "client/app/AudioManager.h"
#include "client/app/ClientServices.h"
#include "client/app/Compose.h"
#include "client/app/FPSCalculator.h"
#include "client/app/GameManager.h"
#include "client/app/LocalizationManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/PerformanceManager.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/app/ScreenManager.h"
#include "client/app/StringFormatManager.h"
#include "client/app/TimeManager.h"
#include "client/objects/ClientPrefabManager.h"
#include "client/objects/Scaveno.h"
#include "client/player/PlayerHandler.h"
#include "engine/content/Content.h"
#include "engine/draw/ScreenLight.h"
#include "engine/platform/Application.h"
#include "engine/scene/Scene.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

/// The player's choice, or the language of the device, which is the choice from then on. Where there is nothing to
/// choose it is always that of the device.
void InitializeLanguage(LumoLocalization& localization, PlayerPrefsManager& prefs, const ConfigurationManager& rules) {
    // Returns before the prefs are touched: a language chosen earlier stays stored, but is not
    // applied while the flag is off.
    if (!rules.IsFlagEnabled(ConfigurationManager::Flag::ENABLE_LOCALIZATION)) return;
    const std::string chosen = prefs.GetPrefString(PlayerPrefKey::LANGUAGE);
    if (chosen.empty()) {
        prefs.SetPrefString(PlayerPrefKey::LANGUAGE, localization.CurrentLanguage());
    } else {
        localization.SetCurrentLanguage(chosen);
    }
}

void ComposeTexts(GameManager& hub) {
    auto& localization = hub.lumoLocalization;
    // Open comes first, because InitializeLanguage asks the localization for its current language
    // or sets another.
    localization.Open(hub.services.resources, hub.services.device);
    InitializeLanguage(localization, *hub.playerPrefsManager, *hub.sharedGameManager->configurationManager);
    hub.localizationManager = hub.Make<LocalizationManager>(hub.Log());
    hub.stringFormatManager = hub.Make<StringFormatManager>(localization);
}

/// Who watches a match may touch nothing for a long time.
void ComposeScreen(GameManager& hub) {
    hub.screenManager = &hub.object.Add<ScreenManager>();
    auto& light = hub.scene.System<ScreenLight>();
    // The light belongs to the scene, which can outlive a client, so a value left by a former one
    // is reset here.
    light.staysOn = false;
    hub.GameStateChangedEvent.Add(
        [&light](GameState state) { light.staysOn = IsMatch(state) || state == GameState::DEATH; });
}

void ComposeQuality(GameManager& hub) {
    using Place = PerformanceManager::Place;
    Application* application = hub.services.application;
    // Worked out anew on each call. Focus counts before the state: a match in a window without
    // focus is ELSEWHERE. Without an application there is no focus to lose, and the state alone
    // decides.
    const auto place = [&hub, application] {
        if (application && !application->HasFocus()) return Place::ELSEWHERE;
        if (hub.gameState == GameState::LOBBY) return Place::LOBBY;
        return IsMatch(hub.gameState) ? Place::MATCH : Place::ELSEWHERE;
    };
    hub.fpsCalculator = &hub.object.Add<FPSCalculator>();
    hub.performanceManager = &hub.object.Add<PerformanceManager>(*hub.fpsCalculator, *hub.playerPrefsManager, place);
    // Reads scaveno from the hub when the event comes, not when the handler is added.
    hub.performanceManager->LowMemoryEvent.Add([&hub] {
        hub.services.content.ReleaseUnused();
        hub.scaveno->ForceCullOfExcessObjectsNow();
    });
    if (application) {
        // The Subscription is made through the hub and not kept in a local, which would be gone as
        // soon as this function returns.
        hub.Make<Subscription>(application->LowMemory.Subscribe([&hub] { hub.performanceManager->OnLowMemory(); }));
    }
}

void ComposeContent(GameManager& hub) {
    auto& loader = hub.assetLoader;
    loader.Open(hub.services.content, hub.services.http, hub.services.contentHost);
    loader.InitAddressables(hub.sharedGameManager->configurationManager->Configuration().bundlesversion());
    hub.assetBundleManager = &hub.object.Add<AssetBundleManager>(loader, hub.services.content, hub.services.device);
}

/// The match whose start is announced begins with its own music; what is played to the end ends with silence.
MusicType MusicOf(GameState state) {
    switch (state) {
        case GameState::LOBBY:
        case GameState::FAILED_TO_CONNECT:
            return MusicType::LOBBY;
        case GameState::OFFLINE_WAITING_FOR_PLAYERS:
        case GameState::ONLINE_WAITING_FOR_PLAYERS:
            return MusicType::WAITING_FOR_PLAYERS;
        case GameState::OFFLINE_PLAYING:
        case GameState::ONLINE_PLAYING:
            return MusicType::IN_GAME;
        // DEATH and the connecting states would end up here too and fall silent, but ComposeAudio
        // holds them back before it asks.
        default:
            return MusicType::NONE;
    }
}

void ComposeAudio(GameManager& hub) {
    // Looks up the watched player on each call, as it may be another one by then. Only x and y
    // count for the distance.
    const auto listener = [&hub]() -> std::optional<Vector2> {
        const PlayerHandler* player = hub.GetPlayerBeingWatched();
        if (!player) return std::nullopt;
        const Vector3 position = player->transform.Position();
        return Vector2{position.x, position.y};
    };
    hub.audioManager = &hub.object.Child("Audio").Add<AudioManager>(
        AudioManager::Surroundings{hub.services.content, *hub.playerPrefsManager, *hub.screenManager, hub.assetLoader,
                                   *hub.assetBundleManager, listener, [&hub] { return hub.GetMapID(); }});
    // Set directly, since the handler below acts only when the state changes.
    hub.audioManager->SwitchMusic(MusicType::LOBBY);
    hub.GameStateChangedEvent.Add([&hub](GameState state) {
        // The hub can be in ONLINE_PLAYING while the shared state is not yet PLAYING. The handler
        // then switches nothing and the music before goes on; once the shared state is PLAYING,
        // the same hub state gives IN_GAME. The shared state is read at the moment of the event.
        const bool isYetToBegin =
            IsPlaying(state) && hub.sharedGameManager->currentGameState != NetworkGameState::PLAYING;
        const bool goesOn = state == GameState::OFFLINE_CONNECTING || state == GameState::ONLINE_CONNECTING ||
                            state == GameState::DEATH || isYetToBegin;
        if (!goesOn) hub.audioManager->SwitchMusic(MusicOf(state));
    });
}

}  // namespace

void ComposeApp(GameManager& hub) {
    hub.playerPrefsManager = hub.Make<PlayerPrefsManager>(hub.services.settings, hub.Log());
    const int prefabSet = hub.playerPrefsManager->GetPrefInt(PlayerPrefKey::SELECTED_PREFAB_SET);
    // Zero leaves the prefab set as it is; 3 asks for the set named "3". The prefabManager must
    // exist by now, which the order of the Compose functions has to ensure.
    if (prefabSet != 0) hub.prefabManager->ChangePrefabSet(std::to_string(prefabSet));
    ComposeTexts(hub);
    hub.timeManager = &hub.object.Add<TimeManager>();
    ComposeScreen(hub);
    ComposeQuality(hub);
    ComposeContent(hub);
    ComposeAudio(hub);
}

}  // namespace zandrel
