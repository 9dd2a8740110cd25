/*
 * Keeps optional features of match and lobby on two separate ladders and takes them away when the
 * machine gets slow or short of memory. Frame rate reports arrive in OnFrameRate, which after
 * enough slow ones in a row relieves the ladder of the place where the player is. The minimap is
 * the exception among the match features: its choice lives in PlayerPrefsManager, so the ladders'
 * resets pass it by, yet a change of it raises the same signal as the others.
 */
#include "client/app/PerformanceManager.h"

#include <malloc.h>
#include <utility>

#include "client/app/FPSCalculator.h"
#include "client/app/PlayerPrefsManager.h"
#include "core/LoggerBase.h"
#include "engine/scene/Scene.h"

namespace zandrel {

namespace {

// As the choices are stored.
constexpr std::string_view IN_GAME_NAMES[] = {"None",
                                              "",  // ALWAYS_DISPLAY_MINIMAP
                                              "BulletParticleTrails",
                                              "Sparkles",
                                              "PoisonFogParticles",
                                              "EnvironmentAnimations",
                                              "GroundDecals"};
constexpr std::string_view LOBBY_NAMES[] = {"None", "HiResSprites", "GuardianAnimations", "DialogAnimations"};
// The value of a feature is its index into the names, so a feature added before END without a name
// stops the build. Only the number is checked: the order has to be kept by hand.
static_assert(std::size(IN_GAME_NAMES) == static_cast<std::size_t>(InGameFeature::END));
static_assert(std::size(LOBBY_NAMES) == static_cast<std::size_t>(LobbyFeature::END));

}  // namespace

// The subscription is the last member declared and so is built last. Its handler uses the place,
// the ladders and the count of slow seconds, all of which exist by then.
PerformanceManager::PerformanceManager(FPSCalculator& fpsCalculator, PlayerPrefsManager& settings,
                                       std::function<Place()> placeOfPlayer)
    : prefs(settings),
      place(std::move(placeOfPlayer)),
      inGame(settings.prefs, "inGameFeature", IN_GAME_NAMES),
      lobby(settings.prefs, "lobbyFeature", LOBBY_NAMES),
      frameRate(fpsCalculator.InformOfFrameRateEvent.Subscribe([this](int, int average) { OnFrameRate(average); })) {}

void PerformanceManager::OnCreated() {
    Start(EnableAtFirstStart());
}

Routine PerformanceManager::EnableAtFirstStart() {
    co_await NextUpdate();
    // A choice on either ladder shows that this is not the first start, and then only new features
    // are enabled. Otherwise everything is switched on, the minimap included, whose default in the
    // preferences is 0.
    if (inGame.HasChoices() || lobby.HasChoices()) {
        inGame.EnableNewFeatures();
        lobby.EnableNewFeatures();
    } else {
        SetAllFeaturesEnabled(true);
    }
}

bool PerformanceManager::IsInGameFeatureEnabled(InGameFeature feature) const {
    // A player who wants the map all the time needs it to play.
    if (feature == InGameFeature::MINIMAP) return prefs.GetPrefInt(PlayerPrefKey::ALWAYS_DISPLAY_MINIMAP) != 0;
    return inGame.IsEnabled(static_cast<int>(feature));
}

bool PerformanceManager::IsLobbyFeatureEnabled(LobbyFeature feature) const {
    return lobby.IsEnabled(static_cast<int>(feature));
}

void PerformanceManager::SetInGameFeatureEnabled(InGameFeature feature, bool enabled, bool raiseEvent) {
    if (feature == InGameFeature::MINIMAP) {
        // An unchanged minimap is neither written nor announced, in line with the ladder branch,
        // which also returns when SetEnabled gives false.
        if (IsInGameFeatureEnabled(feature) == enabled) return;
        prefs.SetPrefInt(PlayerPrefKey::ALWAYS_DISPLAY_MINIMAP, enabled ? 1 : 0);
    } else if (!inGame.SetEnabled(static_cast<int>(feature), enabled)) {
        return;
    }
    if (raiseEvent) inGame.Changed.Raise();
}

void PerformanceManager::SetLobbyFeatureEnabled(LobbyFeature feature, bool enabled, bool raiseEvent) {
    // SetEnabled has to stand first: with the operands exchanged, a false raiseEvent would skip
    // the setting itself and not just the signal.
    if (lobby.SetEnabled(static_cast<int>(feature), enabled) && raiseEvent) lobby.Changed.Raise();
}

void PerformanceManager::SetAllFeaturesEnabled(bool enabled) {
    // Set without a signal, because the raise below covers it. Both raises come after both ladders
    // are set, so a listener that asks about either place sees the final choices.
    SetInGameFeatureEnabled(InGameFeature::MINIMAP, enabled, false);
    inGame.SetAllEnabled(enabled);
    lobby.SetAllEnabled(enabled);
    inGame.Changed.Raise();
    lobby.Changed.Raise();
}

void PerformanceManager::ResetPreferences() {
    inGame.ForgetChoices();
    lobby.ForgetChoices();
}

void PerformanceManager::ToggleQualitySetting() {
    // Both ladders are reset wherever the player is, but only that of the current place steps up;
    // ELSEWHERE leaves it at the reset.
    ResetPreferences();
    if (place() == Place::MATCH) inGame.StepUp();
    if (place() == Place::LOBBY) lobby.StepUp();
}

void PerformanceManager::OnFrameRate(int average) {
    const Place now = place();
    // Counts slow reports in a row. Averages of 28, 25, 29, 27 and 22 reach 5 and act on the last;
    // a 30 among them, or a report from ELSEWHERE, starts again at 0.
    slowSeconds = now != Place::ELSEWHERE && average < SLOW_FPS ? slowSeconds + 1 : 0;
    if (slowSeconds < PATIENCE_SECONDS) return;
    // The next feature gets a full five reports of its own, time enough for this relief to show in
    // the average.
    slowSeconds = 0;
    // ELSEWHERE has just set the count to 0 and returned above, so what is not MATCH here is
    // LOBBY. Both calls pass the feature with value 2, the one that follows the minimap or the
    // fine pictures.
    const bool hasRelieved = now == Place::MATCH
                                 ? inGame.Relieve(static_cast<int>(InGameFeature::BULLET_PARTICLE_TRAILS))
                                 : lobby.Relieve(static_cast<int>(LobbyFeature::GUARDIAN_ANIMATIONS));
    if (hasRelieved) scene.logger.Info("{0} frames a second: an optional feature was switched off", average);
}

void PerformanceManager::OnLowMemory() {
    // uordblks is the number of bytes that malloc has handed out and not got back.
    scene.logger.Warn("PerfomanceManager.OnLowMemory: bytes allocated in managed memory {0}", mallinfo2().uordblks);
    // Set before the signal, so that listeners who ask already see it. Nothing in this class takes
    // it back.
    lowMemoryWarning = true;
    try {
        LowMemoryEvent.Raise();
        inGame.Forget();
        lobby.Forget();
    } catch (const std::exception& error) {
        scene.logger.Error("PerfomanceManager.OnLowMemory: crash: {0}", error.what());
    }
}

}  // namespace zandrel
