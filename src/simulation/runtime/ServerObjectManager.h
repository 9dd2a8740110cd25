#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "core/OrderedMap.h"
#include "core/Routine.h"
#include "protocol/events/CreateObjectEvent.h"
#include "protocol/events/DisconnectPlayerEvent.h"
#include "protocol/events/SharedPlayerDataEvent.h"
#include "rules/match/IPlatformObjectManager.h"
#include "rules/math/KessVec2.h"
#include "schema/Messages.h"
#include "schema/Types.h"
#include "simulation/bots/ServerAIType.h"
#include "simulation/runtime/ServerManager.h"

namespace zandrel {

class IOComponent;
class PlayerComponent;
class ZandrelObject;
struct PlayerLoadout;

/// What a player brings along. The host has verified the user id; it is empty when nobody vouches for it.
struct PlayerAdmission {
    int actorNumber = 0;
    std::string userID;
    std::string nickName;
    std::string teamName;
    bool isServerAIPlayer = false;
    int metaLevel = 1;
    int clientGameVersion = 0;
    ServerAIType serverAIType = ServerAIType::UNINITIALIZED;
    bool forceSpectateMode = false;
};

/// Builds every object of a match from its definition, and lets players in and out.
class ServerObjectManager : public ServerManager, public IPlatformObjectManager {
public:
    using ServerManager::ServerManager;

    /// The object is not in the scene yet. None when neither the type nor an override has a definition.
    ZandrelObject* CreateGameObjectFromData(std::uint16_t id, ObjectType type, std::uint16_t teamID, KessVec2 position,
                                            float rotation, const CreateObjectEvent& creationEvent,
                                            ZandrelObject* parent = nullptr,
                                            const ::ObjectData::ObjectData* overrideDefinition = nullptr);
    IOComponent* AddComponentFromComponentData(ZandrelObject& object, const ::ComponentData::ComponentData& data);

    /// Creates what the event describes, writes its new id into the event, and adds it to the scene.
    ZandrelObject* CreateObject(CreateObjectEvent& event);
    ZandrelObject* CreateObject(ObjectType type, std::uint16_t ownerID, std::uint16_t teamID, KessVec2 position,
                                int metaLevel);
    std::uint16_t CreateServerBuildableObject(CreateObjectEvent& event) override;

    void CreateLoot(const std::vector<StatisticValue>& statistics, KessVec2 position);
    void CreateCopiesOfLoot(const std::vector<StatisticValue>& statistics, KessVec2 position, int copies);
    void CreateTridentPickup(KessVec2 position, std::uint16_t ownerID);
    void CreateDroppedItem(MetaID item, KessVec2 position, KessVec2 positionAdjustment, int metaLevel,
                           int usesRemaining, std::uint16_t previousOwner = 0);
    void RemoveObjectFromScene(ZandrelObject& object);

    bool CreatePlayerObject(const PlayerAdmission& admission, const PlayerLoadout& loadout);
    void RemovePlayerObject(int actorNumber, bool shouldNotAddOrRemoveServerAIPlayers);
    void DisconnectPlayer(std::uint16_t playerID, const std::string& reason);
    Routine DisconnectPlayerCoroutine(PlayerComponent& player, DisconnectReason reason, std::string reasonText);

private:
    bool IsSamePerson(const PlayerComponent& player, const PlayerAdmission& admission) const;
    bool IsRoomFullFor(const PlayerAdmission& admission) const;
    bool IsActorNumberFree(const PlayerAdmission& admission) const;
    bool CanAdmit(const PlayerAdmission& admission, ObjectType character);
    /// None when the player cannot be placed on the team that it asks for.
    std::optional<std::uint16_t> ChooseTeamFor(const PlayerAdmission& admission);
    void DisconnectDuplicatesOf(const PlayerAdmission& admission);
    ZandrelObject* BuildPlayerObject(const PlayerAdmission& admission, ObjectType character, std::uint16_t teamID);
    void Register(PlayerComponent& player, const PlayerAdmission& admission);
    void EnterMatch(PlayerComponent& player, const PlayerAdmission& admission);
    void SendPresentState(PlayerComponent& player, bool forceSpectateMode);
    void IntroducePlayer(PlayerComponent& player);
    void IntroduceThoseWhoLeft(PlayerComponent& player);

    void AddComponentsFromObjectData(ZandrelObject& object, const ::ObjectData::ObjectData& definition);
    void AddChildrenFromObjectData(ZandrelObject& object, const ::ObjectData::ObjectData& definition);

    OrderedMap<int, SharedPlayerDataEvent> thoseWhoLeft;  // as they were known last; some still have a place
};

}  // namespace zandrel
