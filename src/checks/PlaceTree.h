#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "checks/Problems.h"

namespace zandrel {

/// Where a message and each part of it is written.
struct PlaceTree {
    Place place;

    /// By field name. A list has one tree an element, an entry of a map goes by "name[key]".
    std::map<std::string, std::vector<PlaceTree>> parts;

    /// The place of a part such as "configDatas[3]/objectData/stats[2]" or, when that is not written, of the nearest
    /// one around it.
    const Place& Find(std::string_view path) const;
};

}  // namespace zandrel
