/*
 * Newcomers wait apart until a walk starts and are then merged into the sorted entries; an entry
 * whose ticket no longer matches its component's counts as gone.
 */
#include "engine/scene/CallList.h"

#include <algorithm>

namespace zandrel {

void CallList::DropGone() {
    const auto gone = [](const Entry& entry) { return !entry.Runs(); };
    std::erase_if(entries, gone);
    std::erase_if(joined, gone);
}

void CallList::Settle() {
    if (joined.empty()) return;
    DropGone();
    std::sort(joined.begin(), joined.end());
    // Merged from the back, so that no further memory is needed.
    std::size_t left = entries.size();
    entries.resize(left + joined.size());
    // Entries 1 and 4 with newcomer 3: 4 moves to the last place, 3 goes before it, and 1 stays.
    for (std::size_t place = entries.size(); !joined.empty(); --place) {
        if (left > 0 && joined.back() < entries[left - 1]) {
            entries[place - 1] = entries[--left];
        } else {
            entries[place - 1] = joined.back();
            joined.pop_back();
        }
    }
}

}  // namespace zandrel
