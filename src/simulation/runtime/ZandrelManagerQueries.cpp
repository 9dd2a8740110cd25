// Questions about the objects and players of a match, and the few things that reach all players at once.

#include <algorithm>

#include "core/Clock.h"
#include "core/LoggerBase.h"
#include "protocol/events/ChatEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/map/SharedLightingManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"
#include "rules/math/KessAABB.h"
#include "rules/physics/KessWorld.h"
#include "rules/physics/KessamarManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/match/MatchReports.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/NetworkManager.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

// Find yields a pointer to the stored pointer, hence the double indirection. Unknown IDs give
// null, and callers such as KillPlayer use that to learn whether an ID belongs to a player.
PlayerComponent* ZandrelManager::GetPlayerComponent(int actorNumber) const {
    PlayerComponent* const* player = playerComponents.Find(actorNumber);
    return player ? *player : nullptr;
}

// Null can mean three things: the ID was 0, which stands for no object, the object doesn't exist,
// or it has no network handler. The range searches below rely on this to drop bodies without an
// ID.
ObjectNetworkHandler* ZandrelManager::GetObjectNetworkHandlerForObjectID(std::uint16_t serverObjectID) const {
    const ZandrelObject* object = serverObjectID != 0 ? GetServerObject(serverObjectID) : nullptr;
    return object ? object->networkHandler : nullptr;
}

float ZandrelManager::GetLastSimulationTimeForObject(int actorNumber) const {
    const PlayerComponent* player = GetPlayerComponent(actorNumber);
    // An unknown player gives 0, which callers can't tell apart from a player whose time is 0.
    return player ? player->lastConsumedSimulationTime : 0;
}

float ZandrelManager::FindChargeTimeForAbility(AbilityType ability, std::uint16_t casterID) const {
    constexpr float HOOK_CHARGE_TIME = 3;
    const GameData& data = *sharedGameManager->gameData;
    // The hook is tested first because its charge time is fixed and needs neither the caster nor
    // IsChargeAbility. With the setting off, the hook goes through the general test like other
    // abilities.
    if (ability == AbilityType::BULLET_HOOK && data.hookIsAChargedShot) return HOOK_CHARGE_TIME;
    if (!data.IsChargeAbility(ability)) return 0;
    if (const ObjectNetworkHandler* caster = GetObjectNetworkHandlerForObjectID(casterID)) {
        // The charge time is a statistic of the caster, so it can differ between casters; one
        // without that statistic gets 0.
        return caster->sharedAbilityHandler->GetStatisticValueIfExists(StatisticType::CHARGING, 0);
    }
    Log().Warn("ZandrelManager FindChargeTimeForAbility chargeshot can't find serverObject for id {0}", casterID);
    return 0;
}

// --- The nearest, the weakest ----------------------------------------------------------------------------------------

namespace {

KessBody* BodyOf(const ZandrelObject& object) {
    return object.physics ? object.physics->body : nullptr;
}

// The network handler's team takes precedence, and the object's own teamID serves only when there
// is no handler.
std::uint16_t TeamOf(const ZandrelObject& object) {
    return object.networkHandler ? object.networkHandler->teamID : object.teamID;
}

}  // namespace

// closerThan is compared with squared distances, so a caller who wants a reach of 10 units must
// pass 100. Objects of team notInTeam are passed over, and null comes back when nothing qualifies.
KessBody* ZandrelManager::FindNearestBodyWithObjectType(KessVec2 origin, float closerThan, ObjectType type,
                                                        std::uint16_t notInTeam) const {
    KessBody* nearest = nullptr;
    for (const auto& [id, object] : serverObjects) {
        if (object->objectType != type || TeamOf(*object) == notInTeam) continue;
        const float squared = KessVec2::SqrDistance(object->transform.position, origin);
        if (squared >= closerThan) continue;
        // The limit shrinks with each hit. Starting from 100, squared distances of 49, 81 and 16
        // are accepted, refused and accepted, so the last one wins. On a tie the earlier object
        // stays.
        closerThan = squared;
        nearest = BodyOf(*object);
    }
    return nearest;
}

// As in the general search, closerThan is a squared distance here and in FindNearestMainTower.
KessBody* ZandrelManager::FindNearestMapCrystal(KessVec2 origin, float closerThan, std::uint16_t notInTeam) const {
    return FindNearestBodyWithObjectType(origin, closerThan, ObjectType::DEFENSE_CRYSTAL, notInTeam);
}

KessBody* ZandrelManager::FindNearestMainTower(KessVec2 origin, float closerThan, std::uint16_t notInTeam) const {
    return FindNearestBodyWithObjectType(origin, closerThan, ObjectType::MAIN_TOWER, notInTeam);
}

// The object type comes from the caller, so the search isn't bound to MAIN_TOWER. Objects without
// a network handler are skipped, since health is read through it.
KessBody* ZandrelManager::FindMainTowerWithLowestHealth(ObjectType type, std::uint16_t notInTeam) const {
    KessBody* weakest = nullptr;
    float lowest = 0;
    for (const auto& [id, object] : serverObjects) {
        if (object->objectType != type || TeamOf(*object) == notInTeam || !object->networkHandler) continue;
        const float health = object->networkHandler->sharedAbilityHandler->GetStatisticValue(StatisticType::HEALTH);
        // The first candidate gets in whatever its health, because lowest has no meaning until
        // then. Healths of 300, 120 and 200 leave the object with 120; equal health keeps the
        // earlier one.
        if (weakest && health >= lowest) continue;
        lowest = health;
        weakest = BodyOf(*object);
    }
    return weakest;
}

// Looks for a tower of the attacker's own team around the hit, within distanceForDefendingBonus.
// The physics filter narrows the query first, then the type and team are confirmed from each
// body's user data. No tower in range gives false.
bool ZandrelManager::IsThereMainTowerNearHitEnemy(const PlayerComponent& attacker, KessVec2 positionOfHit) const {
    const KessamarManager& physics = *sharedGameManager->kessamarManager;
    const auto isTower = [&](const KessBody& body) { return physics.MainTowerBodyFilter(body); };
    const KessBodyList towers =
        physics.world->QueryCircle(positionOfHit, sharedGameManager->gameData->distanceForDefendingBonus, isTower);
    return std::any_of(towers.begin(), towers.end(), [&](const KessBody* body) {
        return body->userData && body->userData->GetObjectType() == ObjectType::MAIN_TOWER &&
               body->userData->GetTeamID() == attacker.objectNetworkHandler->teamID;
    });
}

// --- Players and areas ---------------------------------------------------------------------------------------------

std::vector<ObjectNetworkHandler*> ZandrelManager::FindAllLiveDemoAndFollowPlayersWithinViewOfPosition(
    KessVec2 position, bool includeDemoOrFollowMode) const {
    std::vector<ObjectNetworkHandler*> viewers;
    for (const auto& [actorNumber, player] : playerComponents) {
        // Players without a network handler are left out, so callers can use the returned pointers
        // without a null test.
        if (!player->sharedPlayerComponent->DoesStateReceiveUpdates(includeDemoOrFollowMode) ||
            !player->objectNetworkHandler) {
            continue;
        }
        // Each player is tested with a box around their own position and of their own view
        // extents, so two players at the same spot can get different answers.
        const KessAABB view(player->gameObject->transform.position, player->playerAABBViewExtents);
        if (view.QueryPoint(position)) viewers.push_back(player->objectNetworkHandler);
    }
    return viewers;
}

std::vector<ObjectNetworkHandler*> ZandrelManager::FindAllEnemyProjectilesInRange(PhysicsComponent& owner, float range,
                                                                                  KessVec2 centerOffset) {
    const KessamarManager& physics = *sharedGameManager->kessamarManager;
    // The filter receives the owner's body along with the candidate, so it can judge each
    // projectile in relation to the owner.
    const auto isProjectile = [&](const KessBody& body) { return physics.ProjectilesFilterDual(owner.body, body); };
    std::vector<ObjectNetworkHandler*> projectiles;
    // The circle is centred on the owner's position plus the offset, not on the owner itself.
    for (const KessBody* body : physics.world->QueryCircle(owner.GetPosition() + centerOffset, range, isProjectile)) {
        const PhysicsComponent* found = PhysicsComponent::Of(body);
        if (found && found->objectNetworkHandler) projectiles.push_back(found->objectNetworkHandler);
    }
    return projectiles;
}

namespace {

// Checks the type alone. Ownership isn't tested here; the caller combines this with IsTeammate.
bool IsOwnWallOrBarrel(const ObjectNetworkHandler& handler) {
    return handler.gameObject->objectType == ObjectType::WALL ||
           handler.gameObject->objectType == ObjectType::EXPLODING_BARREL;
}

// Two objects that both have NO_TEAM_ID aren't teammates, so players without a team remain
// opponents of each other.
bool IsTeammate(const ObjectNetworkHandler& handler, std::uint16_t teamID) {
    return teamID != SharedGameManager::NO_TEAM_ID && handler.teamID == teamID;
}

}  // namespace

std::vector<ObjectNetworkHandler*> ZandrelManager::FindAllObjectNetworkHandlersInRange(PhysicsComponent& owner,
                                                                                       std::uint16_t ownerID,
                                                                                       std::uint16_t teamID,
                                                                                       float range, bool opponentsOnly,
                                                                                       bool isPlayerMelee) {
    std::vector<ObjectNetworkHandler*> handlers;
    // The shared manager makes the first selection by range and filter; the loop then turns bodies
    // into handlers and applies the owner and team rules.
    for (const KessBody* body : sharedGameManager->FindAllKessBodiesInRangeOfPosition(
             owner.GetPosition(), range, owner.body, opponentsOnly, isPlayerMelee)) {
        const int id = body->userData ? body->userData->GetServerID() : 0;
        // ownerID and teamID matter only when opponentsOnly is set. Without it, bodies with ID 0
        // still drop out, because the handler lookup returns null for them.
        if (opponentsOnly && (id == 0 || id == ownerID)) continue;
        ObjectNetworkHandler* handler = GetObjectNetworkHandlerForObjectID(static_cast<std::uint16_t>(id));
        // Walls and exploding barrels of the own team stay in the result even for opponentsOnly,
        // while other teammates are removed.
        if (!handler || (opponentsOnly && IsTeammate(*handler, teamID) && !IsOwnWallOrBarrel(*handler))) continue;
        handlers.push_back(handler);
    }
    return handlers;
}

std::vector<ObjectNetworkHandler*> ZandrelManager::FindAllObjectNetworkHandlersInRangeOfPosition(
    KessVec2 position, std::uint16_t ownerID, std::uint16_t teamID, float range, PhysicsComponent* owner,
    bool opponentsOnly, bool isPlayerMelee) {
    const KessamarManager& physics = *sharedGameManager->kessamarManager;
    // The search may run without an owner, in which case the filters get a null body for it.
    const KessBody* ownBody = owner ? owner->body : nullptr;
    const auto isWanted = [&](const KessBody& body) {
        // Melee picks its own filter ahead of opponentsOnly, but the owner and team tests in the
        // loop still follow opponentsOnly.
        if (isPlayerMelee) return physics.PlayerMeleeAttackFilterDual(ownBody, body);
        return opponentsOnly ? physics.NonFriendlyFilterDual(ownBody, body) : physics.DamageableBodyFilter(body);
    };
    // The box comes from the game data and not from range, so it caps the search: a range reaching
    // beyond the box finds nothing more.
    const KessAABB view(position, sharedGameManager->gameData->aiAABBViewExtents);
    std::vector<ObjectNetworkHandler*> handlers;
    for (const KessBody* body : physics.world->QueryAABB(view, isWanted)) {
        // Cuts the box down to a circle. The body's position is measured, not its edge, and a body
        // exactly at range is out.
        if (KessVec2::Distance(body->Position(), position) >= range) continue;
        const int id = body->userData ? body->userData->GetServerID() : 0;
        if (opponentsOnly && (id == 0 || id == ownerID)) continue;
        ObjectNetworkHandler* handler = GetObjectNetworkHandlerForObjectID(static_cast<std::uint16_t>(id));
        // Unlike the search around an owner, this one has no exception for walls and barrels: with
        // opponentsOnly, those of the own team are left out too.
        if (handler && !(opponentsOnly && IsTeammate(*handler, teamID))) handlers.push_back(handler);
    }
    return handlers;
}

// --- All players at once -------------------------------------------------------------------------------------------

void ZandrelManager::SetLightingOpacityForAllPlayersAtPosition(KessVec2 worldPosition, bool opaque) {
    // The match-wide flag saves the loop over all players when none of them uses lighting.
    if (!sharedGameManager->hasPlayersWithLighting) return;
    for (const auto& [actorNumber, player] : playerComponents) {
        const SharedPlayerComponent& shared = *player->sharedPlayerComponent;
        // The lighting manager is dereferenced only for players who require lighting.
        if (shared.requiresLighting) shared.sharedLightingManager->SetOpacityAtWorldPosition(worldPosition, opaque);
    }
}

void ZandrelManager::SetShowFogForAllPlayersAtPosition(KessVec2 worldPosition, bool showFog) {
    if (!sharedGameManager->hasPlayersWithLighting) return;
    for (const auto& [actorNumber, player] : playerComponents) {
        const SharedPlayerComponent& shared = *player->sharedPlayerComponent;
        // Fog is kept per player, so the change is written to each lighting manager in turn.
        if (shared.requiresLighting) shared.sharedLightingManager->SetShowFogAtWorldPosition(worldPosition, showFog);
    }
}

void ZandrelManager::EmitAndLogChatEvent(const ChatEvent& event) {
    const PlayerComponent* sender = GetPlayerComponent(event.serverObjectID);
    // A message is dropped before both sending and logging if its sender isn't a current player or
    // has a chat ban, so the chat log holds only messages that were sent out.
    if (!sender || sender->sharedPlayerComponent->sharedPlayerData.chatBan) return;
    networkManager->SendEventToAllPlayers(event);
    const SharedPlayerData& data = sender->sharedPlayerComponent->sharedPlayerData;
    matchReports->matchData.chatLog.push_back(
        {data.userID, data.userName, event.freeChatMessage, GetClock().GetUnixTime()});
}

void ZandrelManager::RefreshPlayersTeamLeaderboard() {
    // With fewer than two players to a team there is no team ranking to send.
    if (sharedGameManager->teamSize < 2) return;
    const auto event = sharedGameManager->sharedLeaderBoardManager->GenerateServerToClientTeamLeaderBoardEvent();
    // The leaderboard may produce no event, and then nothing is sent.
    if (event) networkManager->SendEventToAllPlayers(*event);
}

}  // namespace zandrel
