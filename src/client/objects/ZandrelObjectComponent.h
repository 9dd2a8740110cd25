#pragma once

#include <cstdint>
#include <optional>

#include "client/app/ClientManager.h"
#include "protocol/events/CreateObjectEvent.h"
#include "schema/Messages.h"
#include "schema/Types.h"

namespace zandrel {

/// Who an object of the match is, as the server said when it appeared.
class ZandrelObjectComponent final : public ClientManagerBehaviour {
public:
    static constexpr std::uint16_t INVALID_SERVER_OBJECT_ID = 65535;
    static constexpr std::uint16_t NO_TEAM_ID = 65535;

    /// Before the object is spawned.
    void Initialize(const CreateObjectEvent& event);

    /// To whom the player watches; everything is friendly when nobody is watched.
    bool IsFriendly() const;
    bool IsLocalPlayer() const;
    /// Seconds since it came into the world; the player may meet it only much later. 0 between two uses.
    float Age() const;
    /// The player sees and hears it being made, and does not merely meet it.
    bool IsNew() const;

    /// None for a type that the configuration does not describe.
    const ::ObjectData::ObjectData* objectData = nullptr;
    /// None between two uses.
    std::optional<CreateObjectEvent> creationEvent;
    ObjectType objectType = ObjectType::UNINITIALIZED;
    std::uint16_t serverObjectID = INVALID_SERVER_OBJECT_ID;
    std::uint16_t ownerID = 0;
    std::uint16_t teamID = 0;
    std::uint8_t metaLevel = 0;

    void OnCreated() override;

private:
    void OnSpawned();
    void OnAddedToScene();
    void OnDespawned();
};

}  // namespace zandrel
