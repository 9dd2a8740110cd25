/*
 * Plays a wizard by feeding the match the same ClientUpdate that a client would send. Each Play
 * sends one movement command, and a shot in a second update when the countdown is over. Every
 * twentieth step LookAround chooses the opponent and, if needed, a new way, which NextStep then
 * turns into a direction. The way, the opponent and the counters last from call to call, and an
 * opponentID of 0 means that nobody is in sight.
 */
#include "hosting/Newcomer.h"

#include <algorithm>

#include "protocol/ClientUpdate.h"
#include "protocol/GameVersion.h"
#include "protocol/events/PlayerCommandEvent.h"
#include "protocol/events/UseAbilityEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/map/MapPoisonManager.h"
#include "rules/map/PathManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/physics/KessBody.h"
#include "rules/physics/KessamarManager.h"
#include "rules/players/PlayerLoadout.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/replication/ServerNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ServerObjectManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

constexpr int STEPS_BETWEEN_THOUGHTS = 20;  // a second
constexpr int STEPS_BETWEEN_SHOTS = 20;
constexpr float SIGHT = 5;
constexpr float STROLL = 8;
constexpr float LARGEST_ERROR = 1.2F;  // in cells, beside the target

}  // namespace

Newcomer::Newcomer(ZandrelManager& firstMatch, std::uint64_t seed) : match(firstMatch), chance(seed) {
    PlayerAdmission admission;
    admission.actorNumber = ACTOR_NUMBER;
    admission.nickName = "Newcomer";
    admission.clientGameVersion = GAME_VERSION;
    PlayerLoadout loadout;
    loadout.selectedCharacter = ObjectType::WIZARD;
    // The player is not kept: Play looks it up anew each time, since it may be gone by then.
    match.objectManager->CreatePlayerObject(admission, loadout);
}

void Newcomer::Play() {
    PlayerComponent* player = match.GetPlayerComponent(ACTOR_NUMBER);
    const bool canAct =
        player && player->physicsComponent->body && player->sharedPlayerComponent->IsAliveOrSpawnOrRespawn();
    if (!canAct) {
        // Forgetting the opponent also brings back the delay before the first shot, once it can
        // act again.
        opponentID = 0;
        return way.clear();
    }
    // Counts up before LookAround runs, which therefore sees 1, 21, 41 and so on.
    if (steps++ % STEPS_BETWEEN_THOUGHTS == 0) LookAround(*player);
    const float speed = player->objectNetworkHandler->sharedAbilityHandler->GetStatisticValue(StatisticType::SPEED);
    // The direction has length 1, or 0 without a way; then the command is still sent and makes it
    // stand.
    const KessVec2 velocity = NextStep(player->physicsComponent->GetPosition()) * speed;
    PlayerCommandEvent command;
    command.index = player->lastConsumedCommandIndex + 1;
    command.simulationTime = match.serverTime;
    command.xDirection = velocity.x;
    command.yDirection = velocity.y;
    ClientUpdate update;
    // No events are really received here, so the acknowledged index is just repeated, while the
    // new event takes the next free one.
    update.ackServerToClientEventIndex = player->serverNetworkHandler->lastAcknowledgedServerToClientIndex;
    update.updateEvents.emplace_back(command);
    update.updateEvents.back().eventID = player->serverNetworkHandler->lastAcknowledgedClientToServerIndex + 1;
    player->ConsumeClientUpdate(update);
    // The countdown runs only while there is an opponent. The shot comes after the movement has
    // been consumed and reads the event index afresh.
    if (opponentID != 0 && --stepsUntilShot <= 0) Shoot(*player);
}

void Newcomer::LookAround(const PlayerComponent& player) {
    SharedGameManager& shared = *match.sharedGameManager;
    const KessVec2 own = player.physicsComponent->GetPosition();
    const KessBody* seen = shared.FindNearestOpponentToPositionInRange(*player.physicsComponent, SIGHT,
                                                                       &KessamarManager::OpponentBodyFilterDual);
    // Only for somebody new after nobody; a change from one opponent to another keeps the
    // countdown.
    if (seen && opponentID == 0) stepsUntilShot = STEPS_BETWEEN_THOUGHTS;  // it has to notice first
    opponentID = seen && seen->userData ? seen->userData->GetServerID() : 0;
    const MapPoisonManager::Bounds& safe = shared.mapPoisonManager->GetSafestBoundsKnown();
    // Getting back inside the bounds comes before everything else and replaces a way it already
    // has.
    if (!safe.Contains(own)) return ChooseWay(own, safe.center);
    // A way that is not finished is kept for eight thoughts: the remainder by 160 is 1 at steps 1,
    // 161, 321.
    if (!way.empty() && steps % (STEPS_BETWEEN_THOUGHTS * 8) != 1) return;
    const float farthest = opponentID != 0 ? 2 : STROLL;
    const KessVec2 away{chance.Float(-farthest, farthest), chance.Float(-farthest, farthest)};
    // Clamped, so that a stroll near the edge does not lead out of the bounds.
    ChooseWay(own, safe.ClampPosition(own + away));
}

void Newcomer::ChooseWay(KessVec2 from, KessVec2 to) {
    constexpr int MOST_EXPANSIONS = 300;
    bool isCut = false;
    // When no path is found the way is empty, so it stands still and chooses again at the next
    // thought.
    way = match.sharedGameManager->pathManager->FindPath(from, to, MOST_EXPANSIONS, isCut)
              .value_or(std::vector<KessVec2>());
    // Reversed so that pop_back can take off the places as they are reached: A, B, C is stored as
    // C, B, A.
    std::reverse(way.begin(), way.end());
}

/// The last place of the way is the next.
KessVec2 Newcomer::NextStep(KessVec2 from) {
    constexpr float REACHED = 0.2F;
    // Drops several close places at once. What remains is at least 0.2 away, so the difference
    // normalized below is never zero.
    while (!way.empty() && KessVec2::Distance(from, way.back()) < REACHED)
        way.pop_back();
    return way.empty() ? KessVec2{} : (way.back() - from).normalized();
}

void Newcomer::Shoot(PlayerComponent& player) {
    const SharedGameManager& shared = *match.sharedGameManager;
    const KessBody* opponent = shared.kessamarManager->GetBodyByServerID(opponentID);
    // The countdown is not renewed here, so it tries again at each step until LookAround chooses
    // anew.
    if (!opponent) return;
    stepsUntilShot = STEPS_BETWEEN_SHOTS;
    const AbilityType attack = shared.gameData->GetAttackAbilityForOwner(player.gameObject->objectType);
    const KessVec2 own = player.physicsComponent->GetPosition();
    const KessVec2 aim = opponent->Position() + KessVec2{chance.Float(-LARGEST_ERROR, LARGEST_ERROR),
                                                         chance.Float(-LARGEST_ERROR, LARGEST_ERROR)};
    // Only the direction of the aim counts. With a range of 6, an aim 3 to the right gives an end
    // 6 to the right.
    const KessVec2 end = own + (aim - own).normalized() * shared.gameData->GetRangeLimitForAbility(attack);
    ClientUpdate update;
    update.ackServerToClientEventIndex = player.serverNetworkHandler->lastAcknowledgedServerToClientIndex;
    update.updateEvents.emplace_back(UseAbilityEvent{.serverObjectID = ACTOR_NUMBER,
                                                     .abilityType = attack,
                                                     .xStartPosition = own.x,
                                                     .yStartPosition = own.y,
                                                     .xDestination = end.x,
                                                     .yDestination = end.y});
    update.updateEvents.back().eventID = player.serverNetworkHandler->lastAcknowledgedClientToServerIndex + 1;
    player.ConsumeClientUpdate(update);
}

}  // namespace zandrel
