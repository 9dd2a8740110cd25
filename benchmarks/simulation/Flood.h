#pragma once

#include <cstddef>
#include <vector>

#include "rules/map/PathManager.h"
#include "rules/math/Vector2i.h"

namespace zandrel {

/// The plainest search there is, as a yardstick: over the free cells of a map, ring after ring, in four directions.
class Flood {
public:
    Flood(PathManager& paths, int width, int height) : stride(width + 2), isFree(Place({width, height + 1}) + 1) {
        for (int y = 0; y < height; ++y) {
            for (int x = 0; x < width; ++x)
                isFree[Place({x, y})] = !paths.GetNode(x, y)->isBlocked;
        }
    }

    /// 0 when there is no way.
    int CountSteps(Vector2i from, Vector2i to) {
        Run(from, Place(to));
        return steps[Place(to)];
    }
    std::size_t CountReachedCells(Vector2i from) {
        Run(from, 0);
        return reached.size();
    }

private:
    /// The map has a blocked border, which spares the search a look at its edges.
    std::size_t Place(Vector2i cell) const { return static_cast<std::size_t>((cell.y + 1) * stride + cell.x + 1); }

    void Run(Vector2i from, std::size_t goal) {
        steps.assign(isFree.size(), 0);
        reached.assign(1, Place(from));
        steps[Place(from)] = 1;
        const auto row = static_cast<std::size_t>(stride);
        for (std::size_t next = 0; next < reached.size() && steps[goal] == 0; ++next) {
            const std::size_t cell = reached[next];
            for (const std::size_t neighbour : {cell - 1, cell + 1, cell - row, cell + row}) {
                if (!isFree[neighbour] || steps[neighbour] != 0) continue;
                steps[neighbour] = steps[cell] + 1;
                reached.push_back(neighbour);
            }
        }
    }

    int stride;
    std::vector<char> isFree;
    std::vector<int> steps;
    std::vector<std::size_t> reached;
};

}  // namespace zandrel
