#pragma once

#include <cstdint>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "client/app/ClientManager.h"
#include "core/Ref.h"
#include "core/Routine.h"
#include "core/Signal.h"
#include "engine/scene/Component.h"
#include "engine/scene/Vector2.h"
#include "protocol/events/PlayerState.h"
#include "protocol/events/StatisticValue.h"
#include "rules/configuration/TerrainType.h"
#include "rules/match/IPlatformObjectManager.h"
#include "rules/math/KessVec2.h"
#include "schema/Types.h"

namespace zandrel {

class AudioHandler;
class BuildableBehavior;
class GraphicsHandler;
class SceneObject;
class Template;
struct CreateObjectEvent;
struct DeleteAbilityEvent;
struct DeleteObjectEvent;

/// Makes the objects of the match that the server announces or the map holds, and takes them away again.
class ClientObjectManager final : public ClientManager, public IPlatformObjectManager {
public:
    using ClientManager::ClientManager;

    std::uint16_t CreateServerBuildableObject(CreateObjectEvent& event) override;
    void CreateObjectFromEvent(const CreateObjectEvent& event);
    void DeleteObjectFromEvent(const DeleteObjectEvent& event);
    void DeleteBulletFromEvent(const DeleteAbilityEvent& event, bool deleteImmediatelyForCleanup);
    /// For objects that end themselves.
    void RemoveNonPlayerObject(int serverID);

    void DeleteKnownObjects(bool deletePlayers);
    /// The same over many frames, for a map that nobody sees any more. Players stay until the end: they still confirm
    /// what the server says.
    void StartPreDeleteKnownObjects();
    void StopPreDeleteKnownObjects();
    void CleanUp();

    /// Where the object is, or was when it went; zero for one that was never seen.
    KessVec2 GetLastPositionByServerID(int serverID) const;
    void AddNonPlayerObject(SceneObject& object);

    /// Whether the local player sees through the cell.
    void SetOpaque(KessVec2 position, bool isOpaque) const;

    void AddNonBlockingGraphics(GraphicsHandler& graphics);
    void RemoveNonBlockingGraphics(GraphicsHandler& graphics);
    const std::vector<GraphicsHandler*>& GetNonBlockingGraphics() const { return nonBlockingGraphics; }

    void UpdateSpectatorCount(int serverID, PlayerState state);
    int GetNumSpectators() const { return static_cast<int>(spectatorIDs.size()); }
    bool IsSpectatorID(int serverID) const;
    void ClearSpectators() { spectatorIDs.clear(); }
    /// Somebody whom this client has met was still in the fight when they left.
    bool HasLeftAlive(int serverID) const { return leftAlive.contains(serverID); }

    // For the small map, the ability bar and whoever else keeps an eye on the match.

    Signal<const CreateObjectEvent&> ObjectCreated;
    /// Of a type that the player may own only so many of: one more, or one less.
    Signal<ObjectType, int> OwnedObjectCountChanged;
    Signal<int> SpectatorCountUpdatedEvent;
    /// An object is ready to be marked and followed on the small map, or there is nothing more to be marked: it has
    /// gone, or is empty or broken.
    Signal<SceneObject&, ObjectType> TrackingStarted;
    Signal<SceneObject&> TrackingStopped;
    /// Where, the kind whose blast it is, and how far it reaches.
    Signal<Vector2, ObjectType, float> Exploded;
    /// A team's tower has lost health: where, and whether it is a friendly one.
    Signal<Vector2, bool> TowerAttacked;
    /// Health, level or effects of something that stands.
    Signal<BuildableBehavior&> BuildingChanged;
    /// Of the local player: those that have changed.
    Signal<const std::vector<StatisticValue>&> OwnStatisticsChanged;
    /// The local player begins anew as that character, of that level.
    Signal<ObjectType, int> OwnAbilitiesReset;

private:
    void CreateBulletFromEvent(const CreateObjectEvent& event);
    void CreateMovingObjectFromEvent(const CreateObjectEvent& event);
    void CreateStandingObjectFromEvent(const CreateObjectEvent& event);
    void CreateTile(const CreateObjectEvent& event, TerrainType terrain);
    void CreateLater(const CreateObjectEvent& event);
    SceneObject& Spawn(const Template& model, const CreateObjectEvent& event);
    void ShowBuilder(const CreateObjectEvent& event) const;
    void Sound(const SceneObject& object, void (AudioHandler::*sound)()) const;

    void LeaveGrid(const SceneObject& gone, int id, ObjectType type, KessVec2 position);
    void ForgetMovingObject(int serverID);
    void RemoveObject(int serverID);
    void PlayDeathAnimationAndRemove(SceneObject& gone);
    std::vector<int> GetKnownObjectsToDelete() const;
    void DeleteKnownObject(int serverID, bool deletePlayers);
    Routine PreDeleteKnownObjects();
    void WarnOfRemains() const;
    void SavePosition(int serverID);

    std::unordered_map<int, KessVec2> lastObjectPositionByID;
    std::vector<Ref<SceneObject>> dyingObjects;
    std::vector<Ref<SceneObject>> nonPlayerObjects;
    std::vector<GraphicsHandler*> nonBlockingGraphics;
    std::vector<int> spectatorIDs;
    std::unordered_set<int> leftAlive;
    bool isDeletingKnownObjects = false;
    RoutineHandle preDeletion;
};

}  // namespace zandrel
