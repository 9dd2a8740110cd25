#pragma once

#include <functional>

#include "client/app/FeatureLadder.h"
#include "engine/scene/Component.h"

namespace zandrel {

class Application;
class FPSCalculator;
class PlayerPrefsManager;

/// What a match can do without, in the order in which it is given up last.
enum class InGameFeature {
    NONE = 0,
    MINIMAP = 1,  // shown all the time
    BULLET_PARTICLE_TRAILS = 2,
    SPARKLES = 3,
    POISON_FOG_PARTICLES = 4,
    ENVIRONMENT_ANIMATIONS = 5,
    GROUND_DECALS = 6,
    END = 7,
};

/// The same for the lobby. Fine pictures are all there are: that choice is stored, and changes nothing.
enum class LobbyFeature { NONE = 0, HI_RES_SPRITES = 1, GUARDIAN_ANIMATIONS = 2, DIALOG_ANIMATIONS = 3, END = 4 };

/// Decides which optional features are shown: those that the player has chosen, as long as the machine is fast enough
/// and has memory left. Whoever shows one asks again at each change.
class PerformanceManager final : public Component {
public:
    enum class Place { ELSEWHERE, LOBBY, MATCH };

    /// Below so many frames a second, for so many seconds, the dearest feature goes.
    static constexpr int SLOW_FPS = 30;
    static constexpr int PATIENCE_SECONDS = 5;

    /// `placeOfPlayer` says which features count right now; ELSEWHERE while nobody looks.
    PerformanceManager(FPSCalculator& fpsCalculator, PlayerPrefsManager& settings,
                       std::function<Place()> placeOfPlayer);

    bool IsInGameFeatureEnabled(InGameFeature feature) const;
    bool IsLobbyFeatureEnabled(LobbyFeature feature) const;
    void SetInGameFeatureEnabled(InGameFeature feature, bool enabled, bool raiseEvent = true);
    void SetLobbyFeatureEnabled(LobbyFeature feature, bool enabled, bool raiseEvent = true);
    void SetAllFeaturesEnabled(bool enabled);
    /// For this run: the stored choices come back with the next one.
    void ResetPreferences();
    /// For developers: goes through the levels of where the player is.
    void ToggleQualitySetting();

    /// Gives up all that can be made again, and every optional feature but the minimap for the rest of the run.
    void OnLowMemory();
    bool LowMemoryWarning() const { return lowMemoryWarning; }
    Signal<> LowMemoryEvent;

    Signal<>& InGameFeatureChangedEvent() { return inGame.Changed; }
    Signal<>& LobbyFeatureChangedEvent() { return lobby.Changed; }

    void OnCreated() override;

private:
    Routine EnableAtFirstStart();
    void OnFrameRate(int average);

    PlayerPrefsManager& prefs;
    std::function<Place()> place;
    FeatureLadder inGame;
    FeatureLadder lobby;
    bool lowMemoryWarning = false;
    int slowSeconds = 0;
    Subscription frameRate;
};

}  // namespace zandrel
