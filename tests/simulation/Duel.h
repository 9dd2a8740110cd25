#pragma once

#include "protocol/events/AbilityAction.h"
#include "simulation/Arena.h"

namespace zandrel {

class KessBody;
class SharedAbilityHandler;
class ZandrelObject;
struct Hit;

/// A match in full swing, without bots and poison, where nothing happens that the test doesn't do.
class Duel : public Arena {
public:
    explicit Duel(const ::Configuration::Configuration& configuration = SmallConfiguration(), int teamSize = 1);

    /// Alive at that place, and seen by everybody there.
    ZandrelObject& Fighter(int actorNumber, KessVec2 position, ObjectType guardian = ObjectType::WIZARD);
    /// The same for anybody whom a host can let in, bots too.
    ZandrelObject& Enter(const PlayerAdmission& admission, KessVec2 position, ObjectType guardian);
    ZandrelObject& Player(int actorNumber) const;
    /// Belongs to that player and its team; to nobody for 0.
    ZandrelObject& Put(ObjectType type, KessVec2 position, int owner = 0);
    /// It is gone when this returns.
    void Remove(ZandrelObject& object);
    /// A bullet of that player.
    ZandrelObject& Shoot(ObjectType bullet, int owner, KessVec2 from, KessVec2 to,
                         AbilityType ability = AbilityType::BULLET_FIRE);
    /// As the client of that player would.
    void Use(int actorNumber, AbilityType ability, KessVec2 target, AbilityAction action = AbilityAction::USE);
    /// One command for each step of 0.05 s, all in one update; the velocity is in cells a second.
    void Walk(int actorNumber, KessVec2 velocity, int steps = 1);
    bool Strike(ZandrelObject& victim, const Hit& hit);

    static SharedAbilityHandler& NumbersOf(const ZandrelObject& object);
    static float HealthOf(const ZandrelObject& object);
    static KessVec2 PlaceOf(const ZandrelObject& object);
};

}  // namespace zandrel
