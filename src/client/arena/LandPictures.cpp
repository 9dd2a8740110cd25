/*
 * Looks up by name, once at construction, the pictures that one land's ground is drawn with.
 */
#include "client/arena/LandPictures.h"

#include "client/arena/TerrainPictures.h"

namespace zandrel {

LandPictures::LandPictures(SpriteIndex& sprites, TerrainSkin land)
    : skin(land),
      shore(sprites, TerrainPicture(land, "grass")),
      patch(sprites, TerrainPicture(land, "patch"), TerrainPicture(land, "grass")),
      road(sprites, TerrainPicture(land, "road")),
      tallGrass(sprites, TerrainPicture(land, "tall-grass")),
      forest(sprites, TerrainPicture(land, "forest")),
      floor(sprites.Find(TerrainPicture(land, "floor"))),
      tree(FindInLand(sprites, "objects/tree", land)) {
    // The numbers must run on from 1 without a gap: given detail-1, detail-2 and detail-4, the
    // search ends at 3 and detail-4 is left out.
    for (int number = 1;; ++number) {
        const std::string picture = TerrainPicture(land, "detail-" + std::to_string(number));
        if (!sprites.Has(picture)) break;
        details.push_back(sprites.Find(picture));
    }
}

}  // namespace zandrel
