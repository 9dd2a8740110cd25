/*
 * Maintains the linked lists that queries walk. Entries live in a pool, and a body's proxyId is
 * its index there; next chains an entry to others of its cell or, once freed, to the free ones. A
 * body must be added before it is updated or removed.
 */
#include "rules/physics/Broadphase.h"

#include "rules/physics/KessBody.h"

namespace zandrel {

std::size_t Broadphase::CellOf(const KessAABB& box) {
    // Written as a negation so that a size that is not a number also counts as large.
    if (!(box.Width() <= LARGE && box.Height() <= LARGE)) return LARGE_BODIES;
    const KessVec2 center = box.Center();
    return CellAt(NumberOf(center.x), NumberOf(center.y));
}

void Broadphase::AddBody(KessBody& body) {
    int id = firstFree;
    if (id == NONE) {
        id = static_cast<int>(entries.size());
        entries.emplace_back();
    } else {
        firstFree = entries[static_cast<std::size_t>(id)].next;
    }
    // Taken only now, because growing the vector may move its entries.
    Entry& entry = entries[static_cast<std::size_t>(id)];
    entry.box = body.AABB();
    entry.categories = body.queryFilterBits;
    entry.body = &body;
    body.proxyId = id;
    Link(id, CellOf(entry.box));
}

void Broadphase::RemoveBody(KessBody& body) {
    // Has to come first: Unlink still needs the next that the free list then overwrites.
    Unlink(body.proxyId);
    entries[static_cast<std::size_t>(body.proxyId)].next = firstFree;
    firstFree = body.proxyId;
    body.proxyId = NONE;
}

void Broadphase::UpdateBody(KessBody& body) {
    Entry& entry = entries[static_cast<std::size_t>(body.proxyId)];
    entry.box = body.AABB();
    entry.categories = body.queryFilterBits;
    const std::size_t cell = CellOf(entry.box);
    // Also true after a move of exactly 128 units along an axis, as the 32 cells of 4 units
    // repeat.
    if (cell == static_cast<std::size_t>(entry.cell)) return;
    Unlink(body.proxyId);
    Link(body.proxyId, cell);
}

void Broadphase::Link(int id, std::size_t cell) {
    Entry& entry = entries[static_cast<std::size_t>(id)];
    entry.cell = static_cast<std::int16_t>(cell);
    entry.next = cells[cell];
    cells[cell] = id;
}

void Broadphase::Unlink(int id) {
    const Entry& entry = entries[static_cast<std::size_t>(id)];
    // Points at whichever number names the entry, the cell's first or a predecessor's next, so
    // both cases are removed alike. The entry must be in that list, or the walk runs past its end.
    int* link = &cells[static_cast<std::size_t>(entry.cell)];
    while (*link != id)
        link = &entries[static_cast<std::size_t>(*link)].next;
    *link = entry.next;
}

}  // namespace zandrel
