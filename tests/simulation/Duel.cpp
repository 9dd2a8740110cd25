/*
 * Lets a test steer a small match by hand. The constructor starts a private room, switches its
 * mode and clears the log; Fighter and Enter then bring players in through the arena's admission,
 * while Put and Shoot create objects directly in the object manager. Use and Walk take the longer
 * way and send events on behalf of a player. A player has to be in before Player, Shoot, Use or
 * Walk is called for it, because these follow its component without a check.
 */
#include "simulation/Duel.h"

#include <stdexcept>
#include <utility>

#include "protocol/events/CreateObjectEvent.h"
#include "protocol/events/PlayerCommandEvent.h"
#include "protocol/events/UseAbilityEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/match/SharedGameManager.h"
#include "simulation/combat/ServerDamageManager.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

/// Wounds stay, so that they can be counted.
::Configuration::Configuration WithoutHealing(::Configuration::Configuration configuration) {
    // The parameter is a copy, so the caller's configuration keeps its regeneration. The entry is
    // set to 0 rather than taken out.
    for (auto& entry : *configuration.mutable_configdatas()) {
        if (!entry.has_objectdata()) continue;
        for (auto& start : *entry.mutable_objectdata()->mutable_stats()) {
            if (start.type() == StatisticType::HEALTH_REGEN) start.set_value(0);
        }
    }
    return configuration;
}

}  // namespace

Duel::Duel(const ::Configuration::Configuration& configuration, int teamSize) : Arena(WithoutHealing(configuration)) {
    Start(PrivateRoom(NetworkRoomMode::HOLD_THE_GOLD, teamSize));
    ChangeTo(NetworkGameMode::WAITING_KILLS);
    // Comes last, so that what the start and the change of mode have logged isn't taken for
    // something the test caused.
    log.Clear();
}

ZandrelObject& Duel::Fighter(int actorNumber, KessVec2 position, ObjectType guardian) {
    return Enter({.actorNumber = actorNumber}, position, guardian);
}

ZandrelObject& Duel::Enter(const PlayerAdmission& admission, KessVec2 position, ObjectType guardian) {
    // Nobody may join while the others play.
    NetworkGameState& state = match->sharedGameManager->currentGameState;
    // The old state is kept, because admission needs a match that still waits for players.
    const NetworkGameState playing = std::exchange(state, NetworkGameState::WAITING_FOR_PLAYERS);
    const bool isIn = Admit(admission, guardian);
    // Put back before the result is looked at, so that a refusal, which throws, leaves the match
    // playing as before.
    state = playing;
    if (!isIn) throw std::runtime_error("not let in");
    return *Land(admission.actorNumber, position).gameObject;
}

ZandrelObject& Duel::Player(int actorNumber) const {
    return *match->GetPlayerComponent(actorNumber)->gameObject;
}

ZandrelObject& Duel::Put(ObjectType type, KessVec2 position, int owner) {
    // A player's object is looked up by its actor number. An owner without an object, such as 0,
    // gives no team instead of failing.
    const ZandrelObject* player = match->GetServerObject(static_cast<std::uint16_t>(owner));
    const std::uint16_t team = player ? player->teamID : SharedGameManager::NO_TEAM_ID;
    ZandrelObject* object =
        match->objectManager->CreateObject(type, static_cast<std::uint16_t>(owner), team, position, 1);
    if (!object) throw std::runtime_error("no such object");
    return *object;
}

void Duel::Remove(ZandrelObject& object) {
    match->objectManager->RemoveObjectFromScene(object);
    // Two steps of 0.05 s carry the removal through. The caller's reference is of no use
    // afterwards.
    Run(0.1);
}

ZandrelObject& Duel::Shoot(ObjectType bullet, int owner, KessVec2 from, KessVec2 to, AbilityType ability) {
    CreateObjectEvent event;
    event.objectType = bullet;
    event.ownerID = static_cast<std::uint16_t>(owner);
    event.teamID = Player(owner).teamID;
    event.metaLevel = 1;
    event.sourceAbility = ability;
    event.xStartPosition = from.x;
    event.yStartPosition = from.y;
    event.xDestination = to.x;
    event.yDestination = to.y;
    return *match->objectManager->CreateObject(event);
}

void Duel::Use(int actorNumber, AbilityType ability, KessVec2 target, AbilityAction action) {
    const KessVec2 from = PlaceOf(Player(actorNumber));
    Send(actorNumber, {UseAbilityEvent{.abilityType = ability,
                                       .action = action,
                                       .xStartPosition = from.x,
                                       .yStartPosition = from.y,
                                       .xDestination = target.x,
                                       .yDestination = target.y}});
}

void Duel::Walk(int actorNumber, KessVec2 velocity, int steps) {
    // Numbering goes on from the last command the server consumed, not the last one sent: after 7,
    // three steps get 8, 9 and 10.
    std::uint32_t index = match->GetPlayerComponent(actorNumber)->lastConsumedCommandIndex;
    std::vector<UpdateEvent> commands;
    for (; steps > 0; --steps) {
        PlayerCommandEvent command;
        command.index = ++index;
        command.simulationTime = match->serverTime;
        command.xDirection = velocity.x;
        command.yDirection = velocity.y;
        commands.emplace_back(command);
    }
    Send(actorNumber, std::move(commands));
}

bool Duel::Strike(ZandrelObject& victim, const Hit& hit) {
    return match->damageManager->DoDamageIfNecessary(*victim.physics->body, hit);
}

SharedAbilityHandler& Duel::NumbersOf(const ZandrelObject& object) {
    return *object.networkHandler->sharedAbilityHandler;
}

float Duel::HealthOf(const ZandrelObject& object) {
    // An object without health gives -1, which can't be confused with the 0 of one that has lost
    // all of it.
    return NumbersOf(object).GetStatisticValueIfExists(StatisticType::HEALTH, -1);
}

KessVec2 Duel::PlaceOf(const ZandrelObject& object) {
    return object.physics->GetPosition();
}

}  // namespace zandrel
