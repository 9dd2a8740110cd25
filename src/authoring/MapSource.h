#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "schema/Types.h"

namespace zandrel {

class MapLegend;
class Problems;
struct CastleTemplate;

/// One thing on a map. The centre cell is (0, 0), x grows to the east and y to the north.
struct MapObject {
    int x = 0;
    int y = 0;
    ObjectType objectType{};
    std::uint16_t decoration = 0;
    int line = 0;  // of the map's file
};

/// A map as its file describes it, with the mirrored parts filled in.
struct MapSource {
    static constexpr int MOST_CELLS = 1023;  // a side

    std::string name;
    std::string file;
    int width = 0;  // cells
    int height = 0;
    std::vector<MapObject> objects;  // row by row from the north-west, ground first

    static MapSource Read(const std::string& file, const std::string& text, MapLegend legend, Problems& problems);

    CastleTemplate ToTemplate() const;
};

}  // namespace zandrel
