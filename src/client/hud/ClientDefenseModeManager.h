#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "client/app/ClientManager.h"
#include "client/app/FrameOrder.h"
#include "client/hud/EdgeArrows.h"
#include "core/Signal.h"
#include "protocol/events/DefenseModeStatusEvent.h"
#include "protocol/events/SetDefenseModeStateEvent.h"
#include "rules/configuration/DefenseStage.h"

namespace zandrel {

class SceneObject;

/// Follows the waves of the defense mode for the panels that show them, announces what comes, and points to where it
/// comes from.
class ClientDefenseModeManager final : public ClientManagerBehaviour {
public:
    static constexpr int PRIORITY = frame_order::SCREENS;

    /// All creeps of one kind that are still to be beaten.
    struct Enemy {
        ObjectType type = ObjectType::UNINITIALIZED;
        int level = 0;
        int count = 0;
        friend bool operator==(const Enemy& a, const Enemy& b) = default;
    };

    ClientDefenseModeManager();

    void ConsumeSetDefenseModeStateEvent(const SetDefenseModeStateEvent& event);
    void ConsumeDefenseModeStatusEvent(const DefenseModeStatusEvent& event);
    void ResetState();

    /// The phase with its wave and its times, as the server has told it last.
    const SetDefenseModeStateEvent& Phase() const { return phase; }
    /// None for a stage that this client does not know.
    const DefenseStage* Stage() const;
    /// "Wave 2/5", or that it is the last one.
    std::string WaveTitle() const;
    const std::vector<Enemy>& Enemies() const { return enemies; }
    const std::vector<float>& CrystalHealth() const { return lastStatus.crystalHPs; }
    float OriginalCrystalHealth() const;
    /// The side on which each stands, seen from the others, as ids of texts in the same order. None before the arena is
    /// there.
    std::vector<const char*> CrystalNames() const;

    Signal<> PhaseChanged;
    Signal<> StatusChanged;

    void OnFrame() override;

private:
    void Announce() const;
    void LogWaveEvent() const;
    void CountEnemies();

    SetDefenseModeStateEvent phase;
    DefenseModeStatusEvent lastStatus;
    std::optional<DefenseWave> wave;  // what is left of it
    std::vector<Enemy> enemies;
    EdgeArrows spawnerArrows;
    struct Spawner {
        const SceneObject* object;
        Vector2 place;
    };
    std::vector<Spawner> spawners;
    std::map<int, Vector2> crystals;  // places by ids, also of those that are broken
    Subscription events;
    Subscription states;
    Subscription trackingStarted;
    Subscription trackingStopped;
};

}  // namespace zandrel
