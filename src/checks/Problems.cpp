/*
 * Turns the gathered problems into lines; the set sorts them by place, then text, and drops exact
 * repeats.
 */
#include "checks/Problems.h"

#include <set>

namespace zandrel {

std::string Place::ToString() const {
    return line > 0 ? file + ":" + std::to_string(line) : file;
}

std::vector<std::string> Problems::Lines() const {
    std::vector<std::string> lines;
    for (const auto& [place, text] : std::set(list.begin(), list.end()))
        lines.push_back(place.ToString() + ": " + text);
    return lines;
}

}  // namespace zandrel
