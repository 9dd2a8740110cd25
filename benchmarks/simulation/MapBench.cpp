#include <algorithm>
#include <cstdlib>
#include <limits>

#include "Flood.h"
#include "Measure.h"
#include "RunningMatch.h"
#include "core/Random.h"
#include "rules/configuration/GameData.h"
#include "rules/map/DistanceGrid.h"
#include "rules/map/GridManager.h"
#include "rules/map/SharedLightingManager.h"
#include "rules/match/SharedGameManager.h"
#include "simulation/runtime/ZandrelManager.h"

// What a match asks of its map, beside the plainest way to an answer.

namespace zandrel {
namespace {

constexpr std::size_t QUESTIONS = 250;

/// The map as it stands in a running match, and what is asked of it.
struct Map {
    struct Way {
        Vector2i from;
        Vector2i to;
    };

    Map() {
        Random random(5);
        const auto somewhere = [&](int left) {
            const int x = left + random.Int(0, width / 5);
            return Vector2i{x, random.Int(0, height)};
        };
        while (across.size() < QUESTIONS) {
            const Vector2i from = somewhere(0);
            const Vector2i to = somewhere(width - width / 5);
            const bool areFree = !paths.GetNode(from.x, from.y)->isBlocked && !paths.GetNode(to.x, to.y)->isBlocked;
            if (areFree && flood.CountSteps(from, to) != 0) across.push_back({from, to});
        }
    }

    KessVec2 PlaceOf(Vector2i cell) const { return grids.currentGrid.GetWorldPositionFromArrayPosition(cell); }

    SharedGameManager& shared = *RunningMatch::Get().match.sharedGameManager;
    GridManager& grids = *shared.gridManager;
    PathManager& paths = *shared.pathManager;
    const int width = grids.GetGridWidth();
    const int height = grids.GetGridHeight();
    Flood flood{paths, width, height};
    std::vector<Way> across;
};

/// Found: the length of the way.
void Path(benchmark::State& state) {
    Map map;
    Measure(state, [&](std::size_t number) {
        const auto [from, to] = map.across[number % QUESTIONS];
        bool isCutShort = false;
        KessVec2 place = map.PlaceOf(from);
        const auto way = map.paths.FindPath(place, map.PlaceOf(to), std::numeric_limits<int>::max(), isCutShort);
        float length = 0;
        for (const KessVec2 corner : *way) {
            length += KessVec2::Distance(place, corner);
            place = corner;
        }
        return static_cast<std::size_t>(length);
    });
}

void PathByFlood(benchmark::State& state) {
    Map map;
    Measure(state, [&](std::size_t number) {
        const auto [from, to] = map.across[number % QUESTIONS];
        return static_cast<std::size_t>(map.flood.CountSteps(from, to));
    });
}

/// What each cell costs a creep on its way to the crystal. Found: the cells from which there is a way.
void DefenseCosts(benchmark::State& state) {
    constexpr int ROAD = 1;
    constexpr int OPEN_GROUND = 100;
    Map map;
    DistanceGrid costs(map.shared);
    costs.Initialize(map.width, map.height);
    for (int y = 0; y < map.height; ++y) {
        for (int x = 0; x < map.width; ++x) {
            const auto terrain =
                static_cast<TerrainType>(map.grids.terrainGrid.GetValueUsingArrayPosition(x, y) & 0xFFU);
            const int cost = terrain == TerrainType::ROAD || terrain == TerrainType::CASTLE_FLOOR ? ROAD : OPEN_GROUND;
            costs.SetPositionCost(x, y, map.paths.GetNode(x, y)->isBlocked ? DistanceGrid::IMPASSABLE : cost);
        }
    }
    Measure(state, [&](std::size_t number) {
        costs.SetGoalPositions({map.across[number % QUESTIONS].from});
        costs.RefreshGrid();
        return std::size_t{0};
    });
    std::size_t reached = 0;
    for (int y = 0; y < map.height; ++y) {
        for (int x = 0; x < map.width; ++x)
            reached += costs.GetCostFrom(x, y) < DistanceGrid::UNREACHABLE ? 1 : 0;
    }
    state.counters["found"] = static_cast<double>(reached);
}

void DefenseCostsByFlood(benchmark::State& state) {
    Map map;
    Measure(state,
            [&](std::size_t number) { return map.flood.CountReachedCells(map.across[number % QUESTIONS].from); });
}

/// What a player sees in each frame of the client.
struct Viewer {
    Viewer() { lights.ResetState(true); }

    /// How many cells around a place pass a test, which is told where they are.
    template <class Test>
    std::size_t CountAround(Vector2i center, const Test& test) {
        std::size_t count = 0;
        for (int x = center.x - range; x <= center.x + range; ++x) {
            for (int y = center.y - range; y <= center.y + range; ++y)
                count += lights.Fetch(x, y) && test(Vector2i{x, y}) ? 1 : 0;
        }
        return count;
    }

    Map map;
    SharedLightingManager lights{map.shared, map.grids, nullptr};
    const int range = map.shared.gameData->clientSideLightingRange;
};

/// Walls cast soft shadows. Found: the cells that are more in the light than not.
void Light(benchmark::State& state) {
    Viewer viewer;
    Measure(state, [&](std::size_t number) {
        const Vector2i center = viewer.map.across[number % QUESTIONS].from;
        viewer.lights.ClearGrid(viewer.map.PlaceOf(center), viewer.range);
        viewer.lights.AddShadowLight(viewer.map.PlaceOf(center), viewer.range, {1, 1, 1, 1});
        return viewer.CountAround(center, [&](Vector2i cell) {
            return viewer.lights.Fetch(cell.x, cell.y)->occlusion < LightGridData::EVERSEEN_OCCLUSION;
        });
    });
}

/// A straight line to each cell, up to the first wall: either light or dark.
void LightByRays(benchmark::State& state) {
    Viewer viewer;
    Measure(state, [&](std::size_t number) {
        const Vector2i center = viewer.map.across[number % QUESTIONS].from;
        return viewer.CountAround(center, [&](Vector2i cell) {
            const Vector2i way = cell - center;
            const int steps = std::max(std::abs(way.x), std::abs(way.y));
            for (int step = 1; step <= steps; ++step) {
                const Vector2i passed = center + Vector2i{way.x * step / steps, way.y * step / steps};
                if (viewer.lights.Fetch(passed.x, passed.y)->opaque) return false;
            }
            return true;
        });
    });
}

BENCHMARK(Path)->Unit(benchmark::kMicrosecond);
BENCHMARK(PathByFlood)->Unit(benchmark::kMicrosecond);
BENCHMARK(DefenseCosts)->Unit(benchmark::kMicrosecond);
BENCHMARK(DefenseCostsByFlood)->Unit(benchmark::kMicrosecond);
BENCHMARK(Light)->Unit(benchmark::kMicrosecond);
BENCHMARK(LightByRays)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace zandrel
