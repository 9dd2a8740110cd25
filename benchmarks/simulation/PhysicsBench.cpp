#include "Box2dPhysics.h"
#include "Measure.h"
#include "OwnPhysics.h"
#include "PhysicsScene.h"

// What a match asks of its physics world, beside Box2D with the same bodies and questions.

namespace zandrel {
namespace {

template <class List>
const auto& Pick(const List& list, std::size_t number) {
    return list[number % list.size()];
}

/// One fixed step of the match for 200 walkers. How far the walls have led them astray after a round, on average, tells
/// whether both engines do the same work.
template <class Physics>
void Step(benchmark::State& state) {
    const PhysicsScene scene;
    Physics physics(scene);
    std::vector<std::vector<KessVec2>> velocities(PhysicsScene::STEPS_OF_A_ROUND);
    for (int step = 0; step < PhysicsScene::STEPS_OF_A_ROUND; ++step) {
        for (const PhysicsScene::Walker& walker : scene.walkers)
            velocities[static_cast<std::size_t>(step)].push_back(PhysicsScene::Velocity(walker, step));
    }
    const auto walk = [&](std::size_t number) {
        const std::size_t step = number % velocities.size();
        if (step == 0) {
            for (std::size_t i = 0; i < scene.walkers.size(); ++i)
                physics.Place(i, scene.walkers[i].start);
        }
        physics.Step(velocities[step]);
        return 0;
    };
    Measure(state, walk);

    for (std::size_t step = 0; step < velocities.size(); ++step)
        walk(step);
    double astray = 0;
    for (std::size_t i = 0; i < scene.walkers.size(); ++i)
        astray += KessVec2::Distance(physics.PositionOf(i), scene.walkers[i].start);
    state.counters["found"] = astray / static_cast<double>(scene.walkers.size());
}

/// What an area effect strikes.
template <class Physics>
void CircleQuery(benchmark::State& state) {
    const PhysicsScene scene;
    Physics physics(scene);
    Measure(state, [&](std::size_t number) { return physics.CountInCircle(Pick(scene.places, number), 2.5F); });
}

/// What a player sees.
template <class Physics>
void BoxQuery(benchmark::State& state) {
    const PhysicsScene scene;
    Physics physics(scene);
    Measure(state, [&](std::size_t number) { return physics.CountInBox(Pick(scene.places, number), {14, 9}); });
}

/// A projectile's way in one step.
template <class Physics>
void ShotCast(benchmark::State& state) {
    const PhysicsScene scene;
    Physics physics(scene);
    Measure(state, [&](std::size_t number) { return physics.Cast(Pick(scene.shots, number), 0.2F); });
}

/// A line of fire.
template <class Physics>
void SightCast(benchmark::State& state) {
    const PhysicsScene scene;
    Physics physics(scene);
    Measure(state, [&](std::size_t number) { return physics.Cast(Pick(scene.sights, number), 0.2F); });
}

/// The same without width.
template <class Physics>
void LineCast(benchmark::State& state) {
    const PhysicsScene scene;
    Physics physics(scene);
    Measure(state, [&](std::size_t number) { return physics.Cast(Pick(scene.sights, number)); });
}

BENCHMARK(Step<OwnPhysics>)->Unit(benchmark::kMicrosecond);
BENCHMARK(Step<Box2dPhysics>)->Unit(benchmark::kMicrosecond);
BENCHMARK(CircleQuery<OwnPhysics>);
BENCHMARK(CircleQuery<Box2dPhysics>);
BENCHMARK(BoxQuery<OwnPhysics>);
BENCHMARK(BoxQuery<Box2dPhysics>);
BENCHMARK(ShotCast<OwnPhysics>);
BENCHMARK(ShotCast<Box2dPhysics>);
BENCHMARK(SightCast<OwnPhysics>);
BENCHMARK(SightCast<Box2dPhysics>);
BENCHMARK(LineCast<OwnPhysics>);
BENCHMARK(LineCast<Box2dPhysics>);

}  // namespace
}  // namespace zandrel
