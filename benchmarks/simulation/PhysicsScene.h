#pragma once

#include <cstddef>
#include <vector>

#include "rules/math/KessVec2.h"

namespace zandrel {

/// A crowded map of 121 × 101 cells, described for any physics engine: 2,000 walls of one cell each, and 200 guardians
/// who walk in circles between them.
struct PhysicsScene {
    static constexpr int WIDTH = 121;
    static constexpr int HEIGHT = 101;
    static constexpr std::size_t WALLS = 2000;
    static constexpr std::size_t WALKERS = 200;
    static constexpr float WALKER_RADIUS = 0.4F;
    static constexpr float WALKING_SPEED = 5;     // cells a second
    static constexpr int STEPS_OF_A_ROUND = 125;  // then everybody is back at the start

    struct Walker {
        KessVec2 start;
        float direction;  // of the first step, in radians
    };
    struct Way {
        KessVec2 from;
        KessVec2 to;
    };

    PhysicsScene();
    static KessVec2 Velocity(const Walker& walker, int step);

    std::vector<KessVec2> walls;
    std::vector<Walker> walkers;
    std::vector<KessVec2> places;  // where queries look
    std::vector<Way> shots;        // as far as a projectile flies in one step
    std::vector<Way> sights;       // as far as a player sees
};

}  // namespace zandrel
