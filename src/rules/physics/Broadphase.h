#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <vector>

#include "rules/math/KessAABB.h"

namespace zandrel {

class KessBody;

/// Finds the bodies near a place. It sorts them by their centres into a square of cells that repeats itself across the
/// world, so that a map may have any size; the few large bodies are looked at each time.
class Broadphase {
public:
    Broadphase() { cells.fill(NONE); }

    void AddBody(KessBody& body);
    void RemoveBody(KessBody& body);
    /// Must follow every change of the body's box or categories.
    void UpdateBody(KessBody& body);

    /// Visits the bodies whose box passes the test. No box that does may lie outside of the region. With categories
    /// given, bodies that have none of them are passed over without being looked at.
    template <class Test, class Visit>
    void Query(const KessAABB& region, std::uint16_t categories, const Test& test, const Visit& visit) const {
        VisitCell(LARGE_BODIES, categories, test, visit);
        const Range columns(region.left, region.right);
        const Range rows(region.bottom, region.top);
        for (int column = columns.first; column <= columns.last; ++column) {
            for (int row = rows.first; row <= rows.last; ++row)
                VisitCell(CellAt(column, row), categories, test, visit);
        }
    }

private:
    static constexpr int NONE = -1;
    static constexpr int SIDE = 32;         // cells
    static constexpr float CELL_WIDTH = 4;  // units
    static constexpr float LARGE = 2.25F;   // units; wider or higher bodies are not sorted
    static constexpr float REACH = 1.25F;   // how far the others may reach out of their cell, and a little more
    static constexpr std::size_t LARGE_BODIES = static_cast<std::size_t>(SIDE) * SIDE;

    struct Entry {
        KessAABB box;
        KessBody* body;
        int next;  // of the same cell
        std::int16_t cell;
        std::uint16_t categories;
    };

    /// The columns or rows that a stretch of the world can have to do with, each once.
    struct Range {
        Range(float from, float to) : first(NumberOf(from - REACH)), last(NumberOf(to + REACH)) {
            if (last - first >= SIDE) last = first + SIDE - 1;
        }
        int first;
        int last;
    };

    /// Numbers grow with the position and are never negative; what lies far out, or nowhere, gets the outermost ones.
    static int NumberOf(float position) {
        constexpr float FARTHEST = 32768;
        const float cell = position * (1 / CELL_WIDTH) + FARTHEST;
        if (!(cell > 0)) return 0;
        return static_cast<int>(cell < 2 * FARTHEST ? cell : 2 * FARTHEST);
    }
    static std::size_t CellAt(int column, int row) {
        return static_cast<std::size_t>(column % SIDE * SIDE + row % SIDE);
    }
    static std::size_t CellOf(const KessAABB& box);

    template <class Test, class Visit>
    void VisitCell(std::size_t cell, std::uint16_t categories, const Test& test, const Visit& visit) const {
        for (int id = cells[cell]; id != NONE;) {
            const Entry& entry = entries[static_cast<std::size_t>(id)];
            const bool isWanted = categories == 0 || (entry.categories & categories) != 0;
            if (isWanted && test(entry.box)) visit(*entry.body);
            id = entry.next;
        }
    }
    void Link(int id, std::size_t cell);
    void Unlink(int id);

    std::array<int, LARGE_BODIES + 1> cells;  // the first entry of each
    std::vector<Entry> entries;
    int firstFree = NONE;
};

}  // namespace zandrel
