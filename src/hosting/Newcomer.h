#pragma once

#include <cstdint>
#include <vector>

#include "core/Random.h"
#include "rules/math/KessVec2.h"

namespace zandrel {

class PlayerComponent;
class ZandrelManager;

/// Plays as somebody might who has never done so: walks about, shoots at whoever is near, late and not quite at the
/// right place, and uses nothing else. The match takes it for a person.
class Newcomer {
public:
    static constexpr int ACTOR_NUMBER = 1;

    Newcomer(ZandrelManager& match, std::uint64_t seed);

    /// What it does in one fixed step.
    void Play();

private:
    void LookAround(const PlayerComponent& player);
    void ChooseWay(KessVec2 from, KessVec2 to);
    KessVec2 NextStep(KessVec2 from);
    void Shoot(PlayerComponent& player);

    ZandrelManager& match;
    Random chance;
    int opponentID = 0;
    std::vector<KessVec2> way;
    int steps = 0;
    int stepsUntilShot = 0;
};

}  // namespace zandrel
