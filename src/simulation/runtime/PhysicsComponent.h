#pragma once

#include <cstdint>
#include <vector>

#include "core/Ref.h"
#include "rules/physics/IKessamarPhysicsComponent.h"
#include "rules/physics/KessBody.h"
#include "simulation/runtime/IOComponent.h"

namespace zandrel {

class ObjectNetworkHandler;
class PlayerComponent;
class SensorComponent;

/// Gives an object its body and tells sensors when it comes and goes.
class PhysicsComponent : public IOComponent, public IKessamarPhysicsComponent {
public:
    PhysicsComponent();
    ~PhysicsComponent() override;

    /// Whose body that is; none for no body and for the walls around the map. The bodies of a match have no other
    /// owners.
    static PhysicsComponent* Of(const KessBody* body) {
        return body ? static_cast<PhysicsComponent*>(body->userData) : nullptr;
    }

    void UseComponentData(const ::ComponentData::ComponentData& data) override;
    void OnAddedToScene() override;
    void OnDespawn() override;
    void FixedUpdate() override;
    void HalfSecondUpdate() override;
    void Awake() override;
    void OnSpawnOld() override;

    void SetLinearVelocity(KessVec2 velocity) override;
    int GetServerID() const override;
    ObjectType GetObjectType() const override;
    KessVec2 GetPosition() const override;
    float GetRotation() const override;
    float GetLastSimulationTime() const override;
    bool IsPlayerType() const override;
    bool IsBulletType() const override;
    bool IsTerrainTileType() const override;
    bool IsBulletObstacleType() const override;
    bool IsBulletPassThroughType() const override;
    bool IsRepairableType() const override;
    bool IsAIOpponentType() const override;
    bool IsInGameChestType() const override;
    int GetTeamID() const override;
    int GetOwnerTeamID() const override;
    int GetOwnerServerID() const override;
    PlayerState GetPlayerState() const override;
    KessBody* GetKessBody() const override { return body; }
    SharedAbilityHandler* GetSharedAbilityHandler() const override;
    int GetOwnerID() const override;
    float GetSensorRadius() const override;
    bool IsChasedByAnotherThan(const KessBody* hunter) const override;

    bool IsDamageableType() const;
    bool IsMeleeDamageableType() const;
    bool IsAIObjectType() const;
    bool IsDroppedItemType() const;
    bool IsResourceType() const;
    bool IsChestType() const { return IsInGameChestType(); }
    bool GetFlag(std::uint16_t categories) const;
    void SetFlag(std::uint16_t category, bool value);
    void CalculateFilterParameters();
    /// Ends whatever has changed how the body moves and what meets it, be it a dash, a push or a burrow.
    void RestoreBody();

    void SetTransform(KessVec2 position, float rotation);
    void AddSquareBody(KessVec2 position, float rotation);
    void AddDynamicSquareTrigger(KessVec2 position, float rotation);
    void AddRoundBody(KessVec2 position, float rotation, float radius, float maxSpeed, float height);
    void AddBulletBody(KessVec2 position, float radius, float maxSpeed, float rotation);
    void AddRectangleBody(KessVec2 position, KessVec2 size, float rotation);
    void RemoveBody();

    void InformSensorTriggersIfNecessary();
    /// As if the object had gone away.
    void LeaveSensors();

    KessBody* body = nullptr;
    PlayerComponent* playerComponent = nullptr;
    SensorComponent* sensorComponent = nullptr;
    ObjectNetworkHandler* objectNetworkHandler = nullptr;
    bool isHidden = false;
    /// The creature that chases this object, so that others pick other prey.
    Ref<KessBody> beingChasedBy;

private:
    struct SensorData {
        Ref<SensorComponent> sensor;
        bool inSensor = false;
    };

    bool CheckCanAddBody();
    /// False for the dead, and for players who still choose where to start.
    bool TouchesGround() const;
    void MoveAsUsual();

    std::vector<SensorData> sensorDatas;
    float usualMaxSpeed = -1;  // of round bodies
};

}  // namespace zandrel
