/*
 * Puts single objects on a Stage, tells them statistics as a server would, and checks what then
 * shows in their physics, pictures and children. Stage::Tell and Stage::Delete reach whatever was
 * put last, so the order of the Put calls decides which object a later line changes. Tests that
 * look at sprites, bounds or shards load the art, while those about bodies and explosions do
 * without it. Where several cases share one stage, most delete their object at the end of a round
 * so that the next starts on free ground.
 */
#include <gtest/gtest.h>

#include "Stage.h"
#include "client/arena/TerrainManager.h"
#include "client/objects/BuildableBehavior.h"
#include "client/objects/ClientObjectNetworkHandler.h"
#include "client/objects/ClientPhysicsComponent.h"
#include "client/objects/GraphicsHandler.h"
#include "client/objects/PictureName.h"
#include "client/player/PlayerHandler.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/figures/Figure.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "schema/Names.h"

namespace zandrel {
namespace {

using enum ::Statistics::StatisticType;

// Each object hears its solid value, then its passable one, then the solid one again. A common
// chest goes 200, 0, 200 and stops shots once more, while breakable decoration goes 1, 0, 1 and
// stays open to them, because what is broken does not mend.
TEST(BuildablesTest, WhatOpensOrBreaksLetsShotsPassUntilItIsWholeAgain) {
    const struct {
        ObjectType type;
        StatisticType statistic;
        // Which end of the scale is passable depends on the statistic: a door lets shots through
        // at 1, the others at 0.
        float passable;
        float solid;
        bool canBeWholeAgain;
    } cases[] = {
        {ObjectType::DOOR_BLOCKER, DOOR_IS_OPEN, 1, 0, true},
        {ObjectType::INGAME_CHEST_COMMON, HEALTH, 0, 200, true},
        {ObjectType::DECORATION_BREAKABLE, HEALTH, 0, 1, false},
        {ObjectType::RETRACTABLE_TURRET, TRAP_VISIBLE, 0, 1, true},
    };
    Stage stage;
    for (const auto& each : cases) {
        SCOPED_TRACE(NameOf(each.type));
        const auto& physics = stage.Put(each.type).Get<ClientPhysicsComponent>();
        stage.Tell(each.statistic, each.solid);
        EXPECT_FALSE(physics.IsBulletPassThroughType());
        stage.Tell(each.statistic, each.passable);
        EXPECT_TRUE(physics.IsBulletPassThroughType());
        stage.Tell(each.statistic, each.solid);
        EXPECT_EQ(physics.IsBulletPassThroughType(), !each.canBeWholeAgain);
        stage.Delete();
    }
}

TEST(BuildablesTest, AMainTowerStaysOnItsGroundWhateverHappens) {
    Stage stage(TestClient::Art::LOADED);
    // Both sides of the middle are tried, as a picture that is turned round could shift to the
    // other side of its position.
    for (const float x : {-4.0F, 4.0F}) {  // from where it looks towards the middle
        const SceneObject& tower = stage.Put(ObjectType::MAIN_TOWER, {x, 3});
        const float whole = tower.Get<BuildableBehavior>().MaxHealth();
        // Shares of the full health, from unhurt to nearly destroyed, so that the tower is
        // measured in different states of damage.
        for (const float share : {1.0F, 0.5F, 0.1F}) {
            stage.Tell(HEALTH, whole * share);
            stage.Run(0.5);
            // The middle of the drawn picture has to lie half a unit to the right of the position:
            // at -3.5 for the tower at -4, and at 4.5 for the one at 4. The tolerance of 0.02
            // leaves no room for a picture that jumps when it changes.
            const float middle = tower.Get<SpriteRenderer>().Bounds().Centre().x;
            EXPECT_NEAR(middle, tower.transform.Position().x + 0.5F, 0.02F) << share;
        }
        stage.Delete();
    }
}

// Both pots break in the same way, but only the watched one has lived through a second of frames
// before. The other loses its health straight after it was put there, so no shards may appear,
// though shots pass through it just the same.
TEST(BuildablesTest, OnlyWhatBreaksInViewIsSeenToBurst) {
    Stage stage(TestClient::Art::LOADED);
    for (const bool isWatched : {false, true}) {
        const SceneObject& pot = stage.Put(ObjectType::DECORATION_BREAKABLE);
        if (isWatched) stage.Run(1);
        stage.Tell(HEALTH, 0);
        EXPECT_EQ(pot.FindChild("Shards") != nullptr, isWatched);
        EXPECT_TRUE(pot.Get<ClientPhysicsComponent>().IsBulletPassThroughType());
        stage.Delete();
    }
}

// Every type is deleted twice, first without a countdown and then after COUNTING_DOWN was told.
// The first object is gone at once and in silence. The second explodes, loses its body immediately
// and stays a little longer as something to look at.
TEST(BuildablesTest, OnlyWhatCountedDownBlowsUpAndIsInNobodysWayMeanwhile) {
    for (const ObjectType type : {ObjectType::EXPLODING_BARREL, ObjectType::HIDDEN_MINE, ObjectType::MAIN_TOWER}) {
        SCOPED_TRACE(NameOf(type));
        Stage stage;
        // Declared before the subscription, whose callback holds a reference to it, so that it
        // outlives the callback.
        int explosions = 0;
        const Subscription listening =
            stage.hub->objectManager->Exploded.Subscribe([&](Vector2, ObjectType, float) { ++explosions; });
        stage.Put(type);
        stage.Delete();
        EXPECT_FALSE(stage.IsThere());
        EXPECT_EQ(explosions, 0);

        // The reference is still good after the deletion below because a counted-down object
        // lingers. It must not be used once the 0.6 seconds have run.
        const auto& physics = stage.Put(type).Get<ClientPhysicsComponent>();
        stage.Tell(COUNTING_DOWN, 1);
        stage.Delete();
        EXPECT_EQ(explosions, 1);
        // The body goes before the object does, so nobody is held up by something that has already
        // exploded.
        EXPECT_FALSE(physics.body);
        stage.Run(0.6);
        EXPECT_FALSE(stage.IsThere());
    }
}

TEST(BuildablesTest, TheMoreAWallHasLostTheWorseItLooks) {
    Stage stage(TestClient::Art::LOADED);
    const auto& picture = stage.Put(ObjectType::WALL).Get<SpriteRenderer>();
    const float whole = stage.hub->sharedGameManager->gameData->GetStartHealthForObjectType(ObjectType::WALL, 1);
    // The last row returns to full health after 0.1, which shows that the look follows the present
    // health and not the worst so far. At 0.97 the first damage is already visible.
    const std::pair<float, const char*> looks[] = {{0.97F, "objects/wall-hurt"},
                                                   {0.7F, "objects/wall-hurt-2"},
                                                   {0.1F, "objects/wall-hurt-3"},
                                                   {1, "objects/wall"}};
    for (const auto& [share, look] : looks) {
        stage.Tell(HEALTH, whole * share);
        EXPECT_EQ(picture.sprite->name, look);
    }
}

// The tree was told nothing and takes the snow picture. The door has to keep its open picture, as
// falling back to the closed one while adopting the land would contradict what shots can do there.
TEST(BuildablesTest, WhatStandsTakesTheColoursOfAnotherLandWhateverStateItIsIn) {
    Stage stage(TestClient::Art::LOADED);
    SceneObject& tree = stage.Put(ObjectType::TREE);
    SceneObject& door = stage.Put(ObjectType::DOOR_BLOCKER, {4, 3});
    // Reaches the door alone, since it was put last.
    stage.Tell(DOOR_IS_OPEN, 1);
    stage.hub->terrainManager->SetTerrainSkin(TerrainSkin::SNOW);
    // Both stood there before the land changed, so they are told to adopt it.
    for (SceneObject* thing : {&tree, &door})
        thing->Get<BuildableBehavior>().AdoptLand();
    EXPECT_EQ(tree.Get<SpriteRenderer>().sprite->name, "objects/tree-snow");
    EXPECT_EQ(door.Get<SpriteRenderer>().sprite->name, "objects/door-blocker-open");
}

// Switches the watched player from one team to the other and back. Each time the tower of the
// watched team must lose its enemy look and the other tower must gain it, without either
// forgetting its damage.
TEST(BuildablesTest, WhoeverIsWatchedSeesTheirOwnTowerInBlue) {
    Stage stage(TestClient::Art::LOADED);
    std::vector<std::pair<PlayerHandler*, const SpriteRenderer*>> camps;
    for (const std::uint16_t team : {SharedGameManager::LUMA_TEAM_ID, SharedGameManager::SOLA_TEAM_ID}) {
        SceneObject& player = stage.Put(ObjectType::WIZARD);
        SceneObject& tower = stage.Put(ObjectType::MAIN_TOWER);
        for (SceneObject* member : {&player, &tower})
            member->Get<ClientObjectNetworkHandler>().SetTeamIDAndUpdateVisualsIfNecessary(team);
        camps.emplace_back(&player.Get<PlayerHandler>(), &tower.Get<SpriteRenderer>());
    }
    // Only the second team's tower is hurt, because it was the last object put. That is why the
    // ending is checked on camps[1] whoever is watched.
    stage.Tell(HEALTH, 1);
    for (const int watched : {0, 1, 0}) {
        stage.hub->ChangeFollowedPlayer(camps[watched].first);
        EXPECT_EQ(camps[watched].second->sprite->name.find("enemy"), std::string::npos) << watched;
        // With two camps, 1 - watched is the other one: 0 gives 1 and 1 gives 0.
        EXPECT_TRUE(camps[1 - watched].second->sprite->name.starts_with("objects/main-tower-enemy")) << watched;
        EXPECT_TRUE(camps[1].second->sprite->name.ends_with("-hurt-2")) << "it stays so";
    }
}

// The three calls hide the chest, enable its graphics and fade it to full alpha, which would be
// enough to show an ordinary object. The chest still has to stay out of sight until its arrival.
TEST(BuildablesTest, AChestFromTheSkyIsNotSeenBeforeItArrivesWhateverTheLightSays) {
    Stage stage(TestClient::Art::LOADED);
    SceneObject& chest = stage.Put(ObjectType::INGAME_CHEST_AIRDROP);
    auto& graphics = chest.Get<GraphicsHandler>();
    graphics.HideObjectAtStart();
    graphics.EnableGraphics();
    graphics.SetBaseAlphaSmooth(1, 1);
    const auto& picture = chest.Get<SpriteRenderer>();
    // Empty bounds mean that nothing is drawn, whatever alpha the graphics have been given.
    EXPECT_TRUE(picture.Bounds().Empty());
    stage.Run(6);
    EXPECT_FALSE(picture.Bounds().Empty());
}

TEST(BuildablesTest, EveryChestShowsThatItWasOpened) {
    using enum ObjectType;
    Stage stage(TestClient::Art::LOADED);
    for (const ObjectType type : {INGAME_CHEST_COMMON, INGAME_CHEST_RARE, INGAME_CHEST_EPIC, INGAME_CHEST_LEGENDARY,
                                  INGAME_CHEST_MYTHIC, INGAME_CHEST_AIRDROP}) {
        const auto& picture = stage.Put(type).Get<SpriteRenderer>();
        stage.Run(6);  // one of them comes from the sky
        stage.Tell(HEALTH, 0);
        EXPECT_EQ(picture.sprite->name, "objects/" + PictureName(type) + "-open");
        stage.Delete();
    }
}

// Three gold look like plain loot, 7 take the picture for 5 and 12 the one for 10. In the last
// case wood decides the look in spite of 7 gold, and a stone count of zero has no say.
TEST(BuildablesTest, LootLooksLikeWhatItHolds) {
    const struct {
        std::vector<StatisticValue> held;
        const char* look;
    } cases[] = {{{{GOLD, 3}}, "objects/loot"},
                 {{{GOLD, 7}}, "objects/loot-gold-5"},
                 {{{GOLD, 12}}, "objects/loot-gold-10"},
                 {{{GOLD, 7}, {WOOD, 3}, {STONE, 0}}, "objects/loot-wood"}};
    Stage stage(TestClient::Art::LOADED);
    for (const auto& [held, look] : cases) {
        EXPECT_EQ(stage.Put(ObjectType::LOOT, {2, 3}, held).Get<SpriteRenderer>().sprite->name, look);
        stage.Delete();
    }
}

TEST(BuildablesTest, WhatWasDroppedLiesInTheColourOfItsRarity) {
    Stage stage(TestClient::Art::LOADED);
    const auto& rules = *stage.hub->sharedGameManager;
    for (const MetaID item : {MetaID::ABILITY_THROWABLE_BOMB, MetaID::ABILITY_HEALING_TOTEM, MetaID::ABILITY_PHASE}) {
        // Stage::Put takes no sub-items, so the event is built here. The ID is raised by hand to
        // keep it unique, as the earlier items stay on the ground.
        const SceneObject& dropped =
            AddObject(*stage.hub, {},
                      {.serverObjectID = ++stage.lastID, .objectType = ObjectType::DROPPED_ITEM, .subItems = {item}});
        // The expected picture comes from the same rules the client holds, so the test survives a
        // change in an item's rarity.
        const ObjectType coloured = GameData::GetDroppedItemTypeForRarity(rules.gameData->GetRarityType(item));
        EXPECT_EQ(dropped.Get<SpriteRenderer>().sprite->name, "objects/" + PictureName(coloured)) << NameOf(item);
    }
}

// Goes through three disguises of one enemy: with nothing else about, with one kind of decoration
// on the map, and with two. The disguise is a child object that is switched on while the figure is
// switched off, and the other way round.
TEST(BuildablesTest, AnEnemyInDisguiseIsATreeOnTheGrid) {
    Stage stage(TestClient::Art::LOADED);
    SceneObject& enemy = stage.Put(ObjectType::WARRIOR, {2.4F, 3.3F});
    auto& graphics = enemy.Get<GraphicsHandler>();
    graphics.SetTeamIndicatorColor(false);
    graphics.SetDisguised(true);
    // Looked up once and used to the end, so later disguises have to reuse the same child and not
    // make another.
    const SceneObject* tree = enemy.FindChild("Disguise");
    ASSERT_TRUE(tree && tree->IsActive());
    EXPECT_FALSE(graphics.figure->IsEnabled());
    // The enemy stands at 2.4, 3.3, but a real tree stands on whole cells, so the disguise is
    // drawn at 2, 3.
    EXPECT_EQ(tree->transform.Position().Flat(), Vector2(2, 3));
    graphics.SetDisguised(false);
    EXPECT_FALSE(tree->IsActive());
    EXPECT_TRUE(graphics.figure->IsEnabled());

    constexpr std::uint16_t STRAW = 3;
    // The IDs 20000 and 20001 lie far above those the stage hands out from 10001 on, so they
    // cannot meet.
    stage.hub->objectManager->CreateObjectFromEvent(
        {.serverObjectID = 20000, .objectType = ObjectType::DECORATION_TILE_BLOCKER, .extraBits = STRAW});
    graphics.SetDisguised(true);
    EXPECT_EQ(tree->Get<SpriteRenderer>().sprite->name, "decorations/straw") << "as something that stands about here";

    stage.hub->objectManager->CreateObjectFromEvent(
        {.serverObjectID = 20001, .objectType = ObjectType::DECORATION_TILE_BLOCKER, .extraBits = STRAW + 1});
    graphics.SetDisguised(false);
    // The statistic belongs to the enemy and steers which of the two kinds it takes. It is set
    // between two disguises, as the look is chosen when one is put on.
    enemy.Get<ClientObjectNetworkHandler>().sharedAbilityHandler->SetStatisticValue(DECORATION, 7.5F);
    graphics.SetDisguised(true);
    EXPECT_NE(tree->Get<SpriteRenderer>().sprite->name, "decorations/straw") << "not everybody as the same";
}

}  // namespace
}  // namespace zandrel
