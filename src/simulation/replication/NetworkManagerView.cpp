// Whose surroundings an update shows, and what of them that player sees.

#include <algorithm>

#include "core/LoggerBase.h"
#include "core/Names.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/configuration/PhysicsMaskBits.h"
#include "rules/match/SharedGameManager.h"
#include "rules/physics/KessWorld.h"
#include "rules/physics/KessamarManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "schema/Names.h"
#include "simulation/match/ServerTeamManagerV2.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/NetworkManager.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

// What the steps of one update share. The receiving player supplies the id and the size of the
// view, the followed one the position, the team and the sight; both are the same object when a
// player sees for itself. The leader is null when there is none or when it is not in play. It
// holds references and lives no longer than one call of FillObjectStatesAndInformPlayerOfEvents.
struct NetworkManager::View {
    PlayerComponent& player;
    PlayerComponent& followed;
    PlayerComponent* leader;
    std::uint16_t teamID;
    bool hasPoisonSight;
};

namespace {

// In any other state, CHOOSING_SPAWN among them, a player sees its own surroundings.
bool IsWatchingOthers(PlayerState state) {
    return state == PlayerState::FOLLOW_PLAYER || state == PlayerState::SPECTATING || state == PlayerState::DEMO_MODE ||
           state == PlayerState::WAITING_RESPAWN;
}

/// These lie open in the grass.
bool IsNeverHiddenByGrass(ObjectType type, const GameData& data) {
    switch (type) {
        case ObjectType::CASTLE_FLOOR:
        case ObjectType::TALL_GRASS:
        case ObjectType::WATER:
        case ObjectType::POISON_CLOUD:
            return true;
        default:
            // Whole groups of types, as the game data sorts them, are left open too.
            return data.IsTrap(type) || data.IsDroppedItem(type) || data.IsInGameChest(type);
    }
}

/// By either of the ways in which poison works.
bool IsPoisoned(const SharedAbilityHandler& numbers) {
    return numbers.GetStatisticValueIfExists(StatisticType::POISON_TIME_REMAINING, 0) > 0 ||
           numbers.GetMaxStatusEffectTicksLeftFor(StatusEffectType::POISON) > 0;
}

}  // namespace

// Itself when there is nobody to watch: it is told of the match all the same.
PlayerComponent& NetworkManager::ChooseFollowedPlayer(PlayerComponent& player) {
    const PlayerState state = player.sharedPlayerComponent->playerState;
    if (!IsWatchingOthers(state)) return player;
    PlayerComponent* followed = zandrelManager.GetPlayerComponent(player.followPlayerID);
    if (followed) {
        const SharedPlayerComponent& target = *followed->sharedPlayerComponent;
        // Someone who is still choosing a spawn can be watched by spectators, but not by those in
        // the other watching states.
        if (target.IsAliveOrSpawnOrRespawn() ||
            (state == PlayerState::SPECTATING && target.playerState == PlayerState::CHOOSING_SPAWN)) {
            return *followed;
        }
    }

    // The call below may change followPlayerID, and 0 afterwards means that it found nobody. The
    // old id is kept to be put back in that case. A new choice stays in the player, so the next
    // update starts from it.
    const int previous = player.followPlayerID;
    player.EnsureFollowLiveTeammateKillerOrValidPlayer();
    const bool livesNobody = player.followPlayerID == 0;
    if (livesNobody) {
        player.followPlayerID = previous;
        player.WarnOnce(
            "NetworkManager FillObjectStatesAndInformPlayerOfEvents could not find alive player. Following the who we "
            "previously followed player for the update.");
    }
    // Looked up again, because the id may be a new one or the restored old one. A restored target
    // may be dead, which is accepted here and left to ReportWatchingTheDead.
    followed = zandrelManager.GetPlayerComponent(player.followPlayerID);
    if (followed) return *followed;
    if (livesNobody) {
        player.WarnOnce(
            "NetworkManager FillObjectStatesAndInformPlayerOfEvents could not even follow the receiving player. "
            "Bailing out.");
    } else {
        player.WarnOnce(
            "NetworkManager FillObjectStatesAndInformPlayerOfEvents successfully found replacement alive player {0}, "
            "but no player component for it!",
            player.followPlayerID);
    }
    // The result is a reference and has to name somebody, so the last resort is the receiving
    // player.
    return player;
}

// Only writes to the log and changes nothing about who is followed.
void NetworkManager::ReportWatchingTheDead(const PlayerComponent& player, const PlayerComponent& followed) const {
    const SharedPlayerComponent& target = *followed.sharedPlayerComponent;
    if (&followed == &player || target.IsAliveOrSpawningOrChoosingSpawnOrRespawning()) return;
    // The list is gathered only after the cheap tests have passed, as this runs for each update.
    const std::vector<int> live = zandrelManager.GetIdsOfAliveOrSpawningOrChoosingSpawnOrRespawningPlayers();
    if (live.empty()) return;
    zandrelManager.Log().Error(
        "NetworkManager FillObjectStatesAndInformPlayerOfEvents invalid followActorPlayer player id: {0} is following "
        "player id: {1} whose state is not alive!, it is : {2} numAlivePlayers: {3} needNewFollowCandidate was: true",
        player.actorNumber, followed.actorNumber, NameOf(target.playerState), live.size());
    for (const int id : live) {
        zandrelManager.Log().Error("NetworkManager FillObjectStatesAndInformPlayerOfEvents potential ID is: {0}", id);
    }
}

// True for an AZTEC and for everybody who has one in the team. It is asked for the followed
// player, so whoever watches sees with that player's sight.
bool NetworkManager::HasPoisonSight(const ObjectNetworkHandler& handler) const {
    if (handler.gameObject->objectType == ObjectType::AZTEC) return true;
    // Neither of these two ids stands for a team whose members could share their sight.
    if (handler.teamID == SharedGameManager::NO_TEAM_ID || handler.teamID == 0) return false;
    const auto* team = zandrelManager.serverTeamManager->GetTeam(handler.teamID);
    return team && std::any_of(team->PlayerComponents().begin(), team->PlayerComponents().end(),
                               [](const PlayerComponent* teammate) {
                                   return teammate->gameObject->objectType == ObjectType::AZTEC;
                               });
}

// The common way into the list of states, which accepts a null handler. An object can be reached
// in several ways, for instance as always informed and as visible, but is listed once, at the
// place where it came first. The order of the calls thus decides the order of the states.
void NetworkManager::AddCandidate(ObjectNetworkHandler* handler, std::uint16_t playerID) {
    if (!handler) return;
    const ObjectState* state = handler->InformPlayerIfNecessary(playerID, false);
    // Without a state there is nothing to list for this player.
    if (!state) return;
    const bool isListed = std::any_of(reusableObjectStatesToSend.begin(), reusableObjectStatesToSend.end(),
                                      [&](const ObjectState& listed) { return listed.serverID == state->serverID; });
    if (!isListed) reusableObjectStatesToSend.push_back(*state);
}

// Takes the states straight from the player components, without asking the network handlers, and
// is not held to the size limit of ordinary updates.
ServerUpdate NetworkManager::BuildServerUpdateIncludingOnlyPlayers(int /*actorNumber*/) const {
    ServerUpdate update;
    update.serverTime = zandrelManager.serverTime;
    for (const auto& [actorNumber, player] : zandrelManager.playerComponents)
        update.objectStates.push_back(player->GetObjectState());
    return update;
}

void NetworkManager::AddObjectStatesAndInformPlayerOfTypes(std::vector<ObjectState>& states,
                                                           std::span<KessBody* const> bodies,
                                                           const std::function<bool(ObjectType)>& isWanted,
                                                           int actorNumber) {
    for (const KessBody* body : bodies) {
        const PhysicsComponent* physics = PhysicsComponent::Of(body);
        // The player's own object is recognised by a server id equal to its actor number.
        if (!physics || !physics->objectNetworkHandler || physics->GetServerID() == actorNumber) continue;
        // Tested before the handler is asked, so that the player is not informed of types that are
        // not wanted.
        if (!isWanted(physics->GetObjectType())) continue;
        const auto playerID = static_cast<std::uint16_t>(actorNumber);
        const ObjectState* state = physics->objectNetworkHandler->InformPlayerIfNecessary(playerID, false);
        // Unlike AddCandidate this does not look for duplicates; each body in the span may add a
        // state.
        if (state) states.push_back(*state);
    }
}

// Fills the view fields of the update and gathers the states, most important first. It returns
// false when the followed player has no network handler or no body, and then the caller sends no
// update at all.
bool NetworkManager::FillObjectStatesAndInformPlayerOfEvents(PlayerComponent& player, PlayerComponent* leader) {
    PlayerComponent& followed = ChooseFollowedPlayer(player);
    ReportWatchingTheDead(player, followed);
    const auto playerID = static_cast<std::uint16_t>(player.actorNumber);
    PhysicsComponent* physics = followed.physicsComponent;
    if (!followed.objectNetworkHandler) {
        zandrelManager.Log().Error(
            "NetworkManager FillObjectStatesAndInformPlayerOfEvents why does followActorNumber {0} not have an ONH?",
            followed.actorNumber);
        return false;
    }
    if (!physics || !physics->body) {
        zandrelManager.Log().Error(
            "NetworkManager FillObjectStatesAndInformPlayerOfEvents body of followed player is null. "
            "followedActorNumber: {0}",
            followed.actorNumber);
        return false;
    }

    ServerUpdate& update = reusableServerUpdate;
    // The velocity is that of the receiving player, even while it watches somebody else. Without a
    // body the fields stay as the reset left them.
    if (player.physicsComponent && player.physicsComponent->body) {
        const KessVec2 velocity = player.physicsComponent->body->LinearVelocity();
        update.playerXVelocity = velocity.x;
        update.playerYVelocity = velocity.y;
    }
    update.playerIDToFollow = static_cast<std::uint16_t>(followed.actorNumber);
    // Set before the leader may be replaced by null below, so the update names the leader even
    // when its state is not specially added. 0 means that there is none.
    update.leaderID = leader ? leader->gameObject->serverObjectID : std::uint16_t{0};
    // The flag is cleared only when a player reads its own. A watcher just looks at it, or the
    // followed player's own update would miss it.
    update.serverControllingPosition = &followed == &player ? player.GetAndResetDidServerControlPosition()
                                                            : followed.didServerControlPositionSinceLastUpdate;
    update.movementLimitedFlags = player.GetAndResetMovementLimitedFlags();

    ObjectNetworkHandler& handler = *followed.objectNetworkHandler;
    // A leader who still chooses where to start is shown like anybody else.
    if (leader && !leader->sharedPlayerComponent->IsAliveOrSpawnOrRespawn()) leader = nullptr;
    // Built after the leader is settled, since the later steps compare players with view.leader.
    const View view{player, followed, leader, handler.teamID, HasPoisonSight(handler)};
    // Has to come first: the packing sends the first state ahead of everything else and leaves it
    // out of the sorting.
    AddCandidate(&handler, playerID);
    if (leader && leader != &followed) AddCandidate(leader->objectNetworkHandler, playerID);
    // The count covers all bodies found, also those not shown, and serves only the warning below.
    const std::size_t numBodies = CollectVisibleBodies(view);
    // Has to follow CollectVisibleBodies, which empties the list that this adds to.
    CollectTeammates(view);
    for (const ZandrelObject* object :
         zandrelManager.GetNonBodiedObjectsInView(physics->GetPosition(), player.playerAABBViewExtents))
        AddCandidate(object->networkHandler, playerID);
    AddObjectsAlwaysInformed(playerID);
    // Visible bodies come last, so they are the first to be left over when the update is full.
    // Those left over move forward in the next one.
    AddVisibleObjects(view);
    // While the game changes state an empty list is no cause for a warning.
    if (reusableObjectStatesToSend.empty() && !zandrelManager.changingState) {
        zandrelManager.Log().Warn(
            "NetworkManager currentServerStateForPlayer.objectStates.Length is < 1 bodies.Count: {0} "
            "reusableVisibleBodies.Count: {1}",
            numBodies, reusableVisibleBodies.size());
    }
    return true;
}

void NetworkManager::AddObjectsAlwaysInformed(std::uint16_t playerID) {
    // Forgets objects that no longer exist. The list is shared by all players and has no other
    // place where single ids are removed, so without this it would keep growing during a match.
    std::erase_if(objectsToAlwaysInformPlayers,
                  [this](std::uint16_t id) { return !zandrelManager.GetServerObject(id); });
    for (const std::uint16_t id : objectsToAlwaysInformPlayers) {
        AddCandidate(zandrelManager.GetObjectNetworkHandlerForObjectID(id), playerID);
    }
}

/// What stands in the grass stays among the news: who saw it a moment ago learns of its changes.
bool NetworkManager::IsMereScenery(const PhysicsComponent& physics) const {
    // Only things known from the map that stand outside the grass count; a client can show those
    // without being told.
    return physics.objectNetworkHandler && physics.objectNetworkHandler->IsKnownFromMap() &&
           !zandrelManager.sharedGameManager->IsPositionInGrass(physics.GetPosition());
}

// What was seen a moment ago stays in view, so that nothing flickers at the edge of the grass.
std::size_t NetworkManager::CollectVisibleBodies(const View& view) {
    // The list is reused for each player, so what the last one saw has to go first.
    reusableVisibleBodies.clear();
    KessWorld& world = *zandrelManager.sharedGameManager->kessamarManager->world;
    const KessAABB box(view.followed.physicsComponent->GetPosition(), view.player.playerAABBViewExtents);
    // The mask limits the query to bodies that carry the NEWSWORTHY flag, which keeps settled
    // scenery out of the loop.
    const KessBodyList bodies = world.QueryAABB(box, {}, PhysicsMaskBits::NEWSWORTHY);
    for (KessBody* body : bodies) {
        PhysicsComponent* physics = PhysicsComponent::Of(body);
        if (!physics || physics->gameObject->markedForDeletion || IsPlayerOutOfPlay(view, *physics)) continue;
        if (IsMereScenery(*physics)) {
            // The flag belongs to the body and not to the viewer, so the body drops out of the
            // queries for all players.
            physics->SetFlag(PhysicsMaskBits::NEWSWORTHY, false);  // until it changes
            continue;
        }
        if (IsBodyVisible(view, *physics)) {
            // The memory is kept by the followed player, so its watchers share it. A body shown
            // from memory does not renew it, and so it vanishes once HasSeenThingRecently no
            // longer holds.
            view.followed.SetJustSeenThing(*body);
        } else if (!view.followed.HasSeenThingRecently(*body)) {
            continue;
        }
        reusableVisibleBodies.push_back(body);
    }
    return bodies.size();
}

/// The dead are not shown, and the leader is listed already.
bool NetworkManager::IsPlayerOutOfPlay(const View& view, const PhysicsComponent& physics) const {
    // Null for anything that is not a player, and such things are never out of play. A null leader
    // therefore matches nobody.
    const PlayerComponent* other = physics.playerComponent;
    return other &&
           (other == view.leader || !other->sharedPlayerComponent->IsAliveOrSpawningOrChoosingSpawnOrRespawning());
}

bool NetworkManager::IsBodyVisible(const View& view, const PhysicsComponent& physics) const {
    const ObjectNetworkHandler* handler = physics.objectNetworkHandler;
    // Without the test for NO_TEAM_ID, all who have no team would count as friends of each other.
    const bool isFriend = handler && view.teamID != SharedGameManager::NO_TEAM_ID && view.teamID == handler->teamID;
    if (isFriend && physics.playerComponent) return true;
    const SharedGameManager& shared = *zandrelManager.sharedGameManager;
    // Whatever is not hidden from the followed player is visible at once; the tests below deal
    // with hidden bodies alone.
    if (!shared.IsPositionHiddenByGrassFromPlayer(physics.GetPosition(),
                                                  view.followed.physicsComponent->GetPosition())) {
        return true;
    }
    if (!handler) return false;
    // One reason is enough to show a hidden body. A friend can only be a thing of the team here,
    // as teammates have returned above. The poison test comes last and is made only for those who
    // have the sight.
    return isFriend || handler->ownerID == view.followed.actorNumber ||
           IsNeverHiddenByGrass(physics.GetObjectType(), *shared.gameData) || handler->WasVisibleRecently() ||
           (view.hasPoisonSight && IsPoisoned(*handler->sharedAbilityHandler));
}

// A player knows where its team is, however far away.
void NetworkManager::CollectTeammates(const View& view) {
    // Only for a player who sees for itself: a watcher is not shown the distant teammates of the
    // one it follows.
    if (zandrelManager.sharedGameManager->teamSize <= 1 || &view.followed != &view.player ||
        view.teamID == SharedGameManager::NO_TEAM_ID) {
        return;
    }
    const auto* team = zandrelManager.serverTeamManager->GetTeam(view.teamID);
    if (!team) return;
    for (const PlayerComponent* teammate : team->PlayerComponents()) {
        KessBody* body = teammate->physicsComponent ? teammate->physicsComponent->body : nullptr;
        // Stricter than the test for bodies in view: a teammate who is still spawning or choosing
        // a spawn is not added from afar.
        if (teammate == &view.player || !body || teammate->sharedPlayerComponent->playerState != PlayerState::ALIVE) {
            continue;
        }
        const bool isInView =
            std::find(reusableVisibleBodies.begin(), reusableVisibleBodies.end(), body) != reusableVisibleBodies.end();
        // Added without any test of distance or grass. Those in view are listed already and would
        // otherwise be handled twice.
        if (!isInView) reusableVisibleBodies.push_back(body);
    }
}

void NetworkManager::AddVisibleObjects(const View& view) {
    // The receiving player's id, not that of the followed one, since it is the receiver who is
    // informed.
    const auto playerID = static_cast<std::uint16_t>(view.player.actorNumber);
    for (const KessBody* body : reusableVisibleBodies) {
        const PhysicsComponent* physics = PhysicsComponent::Of(body);
        // Both were offered at the start of the gathering, so their handlers need not be asked
        // again.
        if (physics->playerComponent &&
            (physics->playerComponent == &view.followed || physics->playerComponent == view.leader)) {
            continue;
        }
        AddCandidate(physics->gameObject->networkHandler, playerID);
    }
}

}  // namespace zandrel
