/*
 * Loads the real art and makes sure that the sprite named for each of the four resources is among
 * the loaded ones.
 */
#include <gtest/gtest.h>

#include "client/TestClient.h"
#include "client/hud/ResourceUI.h"
#include "schema/Names.h"

namespace zandrel {
namespace {

TEST(ResourceUITest, WhateverCanBeSpentHasAPicture) {
    using enum StatisticType;
    TestClient client(TestClient::Art::LOADED);
    for (const StatisticType resource : {WOOD, STONE, MANA, GOLD})
        EXPECT_TRUE(client.scene.sprites.Has(GetSpriteForResourceType(resource))) << NameOf(resource);
}

}  // namespace
}  // namespace zandrel
