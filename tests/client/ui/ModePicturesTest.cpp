/*
 * Boots a client with its art loaded and checks that the scene holds a sprite for the sign of each
 * entry in MODE_PICTURES.
 */
#include <gtest/gtest.h>

#include "client/TestClient.h"
#include "client/ui/ModePictures.h"
#include "engine/draw/SpriteIndex.h"

namespace zandrel {
namespace {

TEST(ModePicturesTest, TheSignOfEachModeIsDrawn) {
    TestClient client(TestClient::Art::LOADED);
    for (const ModePicture& mode : MODE_PICTURES)
        EXPECT_TRUE(client.scene.sprites.Has(mode.sign)) << mode.sign;
}

}  // namespace
}  // namespace zandrel
