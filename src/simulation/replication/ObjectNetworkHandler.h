#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <unordered_map>
#include <vector>

#include "core/Signal.h"
#include "protocol/ObjectState.h"
#include "protocol/UpdateEvent.h"
#include "protocol/events/CreateObjectEvent.h"
#include "protocol/events/StatisticsEvent.h"
#include "rules/abilities/IAbilityOwner.h"
#include "schema/Types.h"
#include "simulation/runtime/IOComponent.h"

namespace zandrel {

class AIComponent;
class PhysicsComponent;
class PlayerComponent;
class ServerNetworkHandler;
class SharedAbilityHandler;
struct AbilityInformation;

/// Makes an object known to players. It holds the object's statistics and abilities, who owns it, and how much of it
/// each player has been told; the replication asks it for every object in a player's view.
class ObjectNetworkHandler : public IOComponent, public IAbilityOwner {
public:
    ObjectNetworkHandler();
    ~ObjectNetworkHandler() override;

    void OnSpawn() override;
    void OnAddedToScene() override;
    void OnDespawn() override;
    void HalfSecondUpdate() override;
    void Awake() override;
    void OnSpawnOld() override;

    const SharedPlayerComponent* GetSharedPlayer() const override;
    void OnStatisticsChanged() override;
    void OnHealed(const StatusEffectInformation& effect, float health) override;

    /// Queues what the player does not know yet and gives the object's state; none for objects without one.
    const ObjectState* InformPlayerIfNecessary(std::uint16_t playerID, bool forceReliableStatisticsEvent);
    struct StatisticsChange {
        bool reliable = false;
        std::optional<StatisticsEvent> event;
    };
    StatisticsChange GetCurrentStatisticsEvent(std::uint16_t playerID);
    const ObjectState* GetObjectStateForPlayerOrAI(float serverTime);
    bool WasVisibleRecently() const;
    /// The map tells every client all of the object until its first change.
    bool IsKnownFromMap() const;
    void CheckForCastingAbilityCompletion();

    void SetCreationEvent(const CreateObjectEvent& event, bool sendCreationEventImmediately);
    void SendCreationEvent();
    void SendDeletionEvent(const UpdateEvent& deletionEvent);
    void SetLastChangeIndexAndClearNetworkData(std::uint32_t index);
    /// Players have the object from their own copy of the map.
    void SetCreatedFromMapTemplate();
    void ModifyTeamIDOfCreationEvent(std::uint16_t newTeamID);
    /// Forgets what a player who left was told, so that a new one under the same id learns everything.
    void ForgetPlayer(std::uint16_t playerID);

    void SetMetaLevel(int level);
    int GetMetaLevel() const;
    void UpdateMetaLevelIfNecessary(int numPowerOrbs);
    std::vector<StatisticValue> GetStatisticsValues();
    void PayCosts(const std::vector<StatisticValue>& costs);
    /// The owner's next statistics carry mana and attack charge even when they look unchanged.
    void OverrideSendManaNextUpdate() { sendManaNextUpdate = true; }
    void ResetStateForContinuedPlayOrStateChange(const std::vector<StatisticValue>& playerStats,
                                                 bool shouldResetAbilities);

    std::unique_ptr<CreateObjectEvent> creationEvent;
    /// Made with the handler and kept for all its lives.
    std::unique_ptr<SharedAbilityHandler> sharedAbilityHandler;
    std::uint16_t ownerID = 0;
    std::uint16_t teamID = 65535;
    AbilityType sourceAbility = AbilityType::UNINITIALIZED;
    bool createdFromMapTemplate = false;

    PhysicsComponent* physicsComponent = nullptr;
    PlayerComponent* playerComponent = nullptr;
    AIComponent* aiComponent = nullptr;

private:
    void EnsureAbilityHandler();
    void ResetState();
    const ObjectState* InformOfCreation(std::uint16_t playerID);
    void InformOfChanges(std::uint16_t playerID, std::uint32_t knownIndex, bool forceReliable);
    void InformOfStatusEffects(ServerNetworkHandler& queues, std::uint32_t knownIndex) const;
    void UpdateStatisticsForHalfSecond();
    void UpdateHiddenState();
    void TakePoisonDamage();
    void CheckForDoomAboutToGoOff();
    void ExecuteEquipEffects(const AbilityInformation& ability, bool added);

    std::unordered_map<std::uint16_t, std::uint32_t> playerInformationStates;
    std::unordered_map<std::uint16_t, std::vector<StatisticValue>> previouslySentStatistics;
    ObjectState objectState;
    bool hasObjectState = false;
    float timeLastObjectStateReturned = 0;
    int baseMetaLevel = 1;
    bool sendManaNextUpdate = false;
    Subscription abilityAdded;
    Subscription abilityRemoved;
};

}  // namespace zandrel
