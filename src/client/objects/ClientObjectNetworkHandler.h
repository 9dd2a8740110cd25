#pragma once

#include <memory>
#include <vector>

#include "client/objects/ObjectPart.h"
#include "core/Signal.h"
#include "protocol/events/StatisticValue.h"
#include "rules/abilities/IAbilityOwner.h"
#include "schema/Types.h"

namespace zandrel {

class BuildableBehavior;
class SharedAbilityHandler;
struct StatisticsEvent;

/// What the rules know of an object: its statistics, abilities and status effects, and what they change of its look.
class ClientObjectNetworkHandler final : public ObjectPart, public IAbilityOwner {
public:
    static constexpr int NO_TEAM_ID = 65535;

    ClientObjectNetworkHandler();
    ~ClientObjectNetworkHandler() override;

    void ConsumeStatisticsUpdateEvent(const StatisticsEvent& event);
    /// After effects were added, changed or ended.
    void HandleStatusEffectsChanged();
    /// What grows back by itself, for as much time as the player's commands of this frame cover.
    void UpdateStatistics(float seconds);
    void SetTeamIDAndUpdateVisualsIfNecessary(int newTeamID);
    /// Friend or foe, for whom the player watches now.
    void UpdateTeamDisplay();
    void SetMetaLevel(int level);
    int GetMetaLevel() const;
    void SetStatsUpdating();
    void ResetStateForContinuedPlay(bool shouldResetAbilities);

    /// 0 for a statistic that the object lacks.
    float GetStatistic(StatisticType type) const;

    /// The object is ready to be shown.
    Signal<> SpawnInitCompleted;
    /// For the name above a player's head.
    Signal<> TeamChanged;

    /// Kept over all uses of the object; none until one of them needed it.
    std::unique_ptr<SharedAbilityHandler> sharedAbilityHandler;
    ObjectType objectType = ObjectType::UNINITIALIZED;
    int serverObjectID = 0;
    int ownerID = 0;
    int teamID = 0;
    int metaLevel = 1;
    AbilityType sourceAbility = AbilityType::UNINITIALIZED;
    bool updatesEnabled = true;

    const SharedPlayerComponent* GetSharedPlayer() const override;

    void OnCreated() override;
    void OnFixedStep() override;

private:
    void OnSpawned();
    void OnSpawnedLast();
    void OnAddedToSceneLast();
    void OnDespawned();
    void SetInitialStatisticsAndAbilities();
    void EnsureAbilityHandler();
    bool IsLocalPlayersObject() const;
    void ShowDoom();
    void ResetStatisticsForContinuedPlay(bool shouldResetAbilities);

    BuildableBehavior* buildableBehavior = nullptr;
    bool updatingStats = false;
    float timeOfLastHalfSecUpdate = 0;
};

}  // namespace zandrel
