/*
 * Follows a path step by step down the tree and stops at the last part that was found, so that a
 * problem with something unwritten still gets a place.
 */
#include "checks/PlaceTree.h"

#include <cstdlib>

namespace zandrel {

const Place& PlaceTree::Find(std::string_view path) const {
    const PlaceTree* tree = this;
    while (!path.empty()) {
        const std::string step(path.substr(0, path.find('/')));
        path.remove_prefix(std::min(path.size(), step.size() + 1));

        // The whole step is tried first, as map entries are stored with their brackets; only then
        // is "stats[2]" split into "stats" and index 2.
        auto found = tree->parts.find(step);
        std::size_t index = 0;
        if (const std::size_t bracket = step.find('['); found == tree->parts.end() && bracket != std::string::npos) {
            found = tree->parts.find(step.substr(0, bracket));
            index = std::strtoul(step.c_str() + bracket + 1, nullptr, 10);
        }
        if (found == tree->parts.end() || index >= found->second.size()) break;
        tree = &found->second[index];
    }
    return tree->place;
}

}  // namespace zandrel
