#pragma once

#include <cstdint>

#include "client/objects/ObjectPart.h"
#include "engine/scene/Vector2.h"
#include "rules/physics/IKessamarPhysicsComponent.h"

namespace zandrel {

struct PlayerCommandEvent;

/// The body of an object in the client's own physics.
class ClientPhysicsComponent final : public ObjectPart, public IKessamarPhysicsComponent {
public:
    void SetLinearVelocity(KessVec2 velocity) override;
    int GetServerID() const override { return serverID; }
    ObjectType GetObjectType() const override { return objectType; }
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
    int GetOwnerID() const override;
    PlayerState GetPlayerState() const override;
    KessBody* GetKessBody() const override { return body; }
    SharedAbilityHandler* GetSharedAbilityHandler() const override;

    /// One of `PhysicsMaskBits`.
    bool GetFlag(std::uint16_t flag) const;
    void SetFlag(std::uint16_t flag, bool value);

    // These make the body anew, also for a building that changes its shape. Rotations are in radians.
    void SetDynamicSquareTriggerBody(Vector2 position, float rotation, int newServerID, ObjectType newObjectType);
    void SetSquareBody(Vector2 position, float rotation, int newServerID, ObjectType newObjectType);
    void SetCircleBody(Vector2 position, float rotation, int newServerID, ObjectType newObjectType, float radius,
                       float maxSpeed, float height);
    void SetBulletBody(Vector2 position, float radius, float speed, float rotation, int newServerID,
                       ObjectType newObjectType);
    void SetRectangleBody(Vector2 position, Vector2 size, float rotation, int newServerID, ObjectType newObjectType);
    void RemoveBody();

    /// Lifts the body and what is seen of it off the ground.
    void SetHeight(float newHeight);
    void SetPositionAndRotation(KessVec2 position, float rotation);
    void StepPhysicsBody();
    /// One fixed step, as the player wants to go.
    void ApplyCommand(const PlayerCommandEvent& command);
    /// Shows the object where its body is.
    void SetTransformFromPhysicsBody();

    KessBody* body = nullptr;
    int serverID = 0;
    ObjectType objectType = ObjectType::UNINITIALIZED;
    bool isObscuredByLighting = false;

    using ObjectPart::clientObjectNetworkHandler;
    using ObjectPart::graphicsHandler;
    using ObjectPart::playerHandler;

    void OnCreated() override;
    void OnDestroyed() override;

private:
    void OnSpawned();
    void OnDespawned();
    void MakeBody();
    template <class Add>
    void ReplaceBody(int newServerID, ObjectType newObjectType, const Add& add);
};

}  // namespace zandrel
