#pragma once

#include <vector>

#include "client/arena/CornerPictures.h"
#include "client/arena/TerrainSkin.h"

namespace zandrel {

/// All that the ground of one land is drawn with.
struct LandPictures {
    LandPictures(SpriteIndex& sprites, TerrainSkin land);

    TerrainSkin skin;
    CornerPictures shore;  // the land itself, and how it ends at the water
    CornerPictures patch;  // the same, where it ends in another land
    CornerPictures road;
    CornerPictures tallGrass;
    CornerPictures forest;
    SpritePtr floor;
    SpritePtr tree;
    /// What lies about on open ground, the commonest first.
    std::vector<SpritePtr> details;
};

}  // namespace zandrel
