/*
 * Lays out walls, walkers and query places on distinct cells of a grid around the origin, and
 * computes the circling velocity of a walker. The fixed seed gives each scene the same layout, so
 * both engines get the same work.
 */
#include "PhysicsScene.h"

#include "core/Random.h"
#include "rules/math/KessMath.h"

namespace zandrel {

PhysicsScene::PhysicsScene() {
    constexpr std::size_t QUESTIONS = 1024;
    constexpr float SHOT = 0.75F;
    constexpr float SIGHT = 9;

    std::vector<KessVec2> cells;
    for (int x = -WIDTH / 2; x <= WIDTH / 2; ++x) {
        for (int y = -HEIGHT / 2; y <= HEIGHT / 2; ++y)
            cells.push_back({static_cast<float>(x), static_cast<float>(y)});
    }
    Random random(2);
    random.Shuffle(cells);
    // The shuffled cells are dealt out in turn: 2,000 walls, 200 walkers, then 1,024 places,
    // together 3,224 of 121 * 101 = 12,221.
    const auto firstFree = cells.begin() + WALLS;
    walls.assign(cells.begin(), firstFree);
    for (std::size_t i = 0; i < WALKERS; ++i) {
        const float direction = random.Float(0, KessMath::TWO_PI);
        walkers.push_back({firstFree[static_cast<std::ptrdiff_t>(i)], direction});
    }
    for (std::size_t i = 0; i < QUESTIONS; ++i) {
        const KessVec2 place = firstFree[static_cast<std::ptrdiff_t>(WALKERS + i)];
        const KessVec2 direction = KessMath::Polar(random.Float(0, KessMath::TWO_PI));
        places.push_back(place);
        shots.push_back({place, place + direction * SHOT});
        sights.push_back({place, place + direction * SIGHT});
    }
}

KessVec2 PhysicsScene::Velocity(const Walker& walker, int step) {
    // Equal turns over 125 steps add up to a full circle, so without walls the movements cancel
    // out.
    const float turned = KessMath::TWO_PI * static_cast<float>(step) / STEPS_OF_A_ROUND;
    return KessMath::Polar(walker.direction + turned) * WALKING_SPEED;
}

}  // namespace zandrel
