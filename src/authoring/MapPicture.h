#pragma once

#include "authoring/Picture.h"

namespace zandrel {

struct CastleTemplate;

/// The map from above, with room for a key to its right.
class MapPicture {
public:
    // In pixels.
    static constexpr int CELL = 16;
    static constexpr int MARGIN = 40;

    MapPicture(const CastleTemplate& map, int keyWidth, int keyHeight);

    /// Where a place of the map lies; whole numbers are the middle of a cell.
    Picture::Point PlaceOf(double x, double y) const;

    Picture picture;

private:
    double middleX;
    double middleY;
};

/// For those who make maps: with numbered cells, and a key that names and counts what stands on the map.
Picture DrawMap(const CastleTemplate& map);

}  // namespace zandrel
