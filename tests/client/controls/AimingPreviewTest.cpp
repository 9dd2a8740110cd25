/*
 * Checks what a player is shown while aiming: the shape and reach of the preview, the place where
 * a held attack will land, and whether an own wall is picked as the target. The first tests ask
 * the preview manager for its parameters directly, guardian by guardian, without playing them. The
 * later ones play a guardian, set objects beside it with AddObject and send keys, mouse or finger
 * through the input, then read what the preview manager shows or has found.
 */
#include <gtest/gtest.h>

#include "client/arena/ClientCameraManager.h"
#include "client/controls/AbilityPreviewManager.h"
#include "client/controls/InputManager.h"
#include "client/objects/ClientObjectNetworkHandler.h"
#include "client/objects/NewObject.h"
#include "client/player/PlayingClient.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/draw/SpriteRenderer.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "schema/Names.h"

namespace zandrel {
namespace {

using Shape = AbilityPreviewManager::PreviewType;

struct AimingPreviewTest : testing::Test {
    void SetUp() override { ASSERT_TRUE(client.Play()); }

    // Combines the local player with the attack of any guardian, so one match is enough to look at
    // them all.
    AbilityPreviewManager::PreviewParameters Of(ObjectType guardian) const {
        const GameData& data = *client.hub->sharedGameManager->gameData;
        return client.hub->abilityPreviewManager->ParametersOf(*client.hub->localPlayer,
                                                               data.GetAttackAbilityForOwner(guardian));
    }

    TestClient client;
};

TEST_F(AimingPreviewTest, WhoeverAimsSeesTheReachOfTheAttack) {
    const GameData& data = *client.hub->sharedGameManager->gameData;
    for (const auto& [guardian, definition] : data.characters) {
        SCOPED_TRACE(NameOf(guardian));
        const auto preview = Of(guardian);
        EXPECT_GT(preview.range, 1);
        // A cone is as wide as its angle, the other shapes as their radius, so just the one that
        // matters is checked. Either being 0 would leave nothing to draw.
        EXPECT_GT(preview.previewType == Shape::CONE ? preview.coneAngle : preview.radius, 0) << "nothing to be seen";
    }
}

TEST_F(AimingPreviewTest, TheShapeIsThatOfTheAttack) {
    const struct {
        ObjectType guardian;
        Shape shape;
        float range;
    } cases[] = {{ObjectType::WARRIOR, Shape::CONE, 1.6F},
                 {ObjectType::SMITER, Shape::CONE, 1.6F},  // whose blows help the team
                 {ObjectType::NINJA, Shape::CONE, 4.5F},
                 {ObjectType::ALCHEMIST, Shape::LINE_AIM_LIMITED, 4.5F},
                 {ObjectType::FALCONER, Shape::LINE_AIM_LIMITED, 5.5F}};
    for (const auto& expected : cases) {
        SCOPED_TRACE(NameOf(expected.guardian));
        EXPECT_EQ(Of(expected.guardian).previewType, expected.shape);
        EXPECT_FLOAT_EQ(Of(expected.guardian).range, expected.range);
    }
}

TEST(HeldAttackTest, WhereItWillGoIsShownForTheKeyAndForTheMouse) {
    PlayingClient client(ObjectType::ROCK_THROWER, {});
    ASSERT_TRUE(client.RunUntil([&client] { return client.IsAlive(); }));
    const Vector2 place = client.player->Position();
    AddObject(*client.hub, place + Vector2{3, 0}, {.serverObjectID = 60000, .objectType = ObjectType::TURRET});
    // Gives how far the mark is to the right of the player, negative to the left. Without a mark
    // it gives 0, which fails both comparisons below.
    const auto shownAt = [&] {
        client.Run(0.5);
        const auto* mark = client.hub->abilityPreviewManager->object.FindBelow<SpriteRenderer>();
        return mark ? mark->transform.Position().x - place.x : 0;
    };
    // The turret is 3 to the right and the pointer 3 to the left, so the sign alone tells which of
    // them is followed: the key goes for the turret, the mouse for its pointer.
    const Vector2 left = client.hub->cameraManager->mainCamera->WorldToScreen(place - Vector2{3, 0});
    client.scene.input.Add({.kind = InputEvent::Kind::MOUSE_MOVE, .position = left});
    client.Press(Key::SPACE);
    EXPECT_GT(shownAt(), 0);
    client.LetGo(Key::SPACE);
    client.Run(3);
    client.scene.input.Add({.kind = InputEvent::Kind::MOUSE_DOWN, .position = left});
    EXPECT_LT(shownAt(), 0);
}

/// Two cells to the right of the player stands an own wall that was hit.
TEST(AimAtWallTest, ItIsRepairedOnlyWhenItIsMeant) {
    const struct {
        const char* name;
        ObjectType guardian;
        bool hasChestBefore;
        float drawn;  // share of the stick
        bool isRepaired;
    } cases[] = {{"a blow", ObjectType::WARRIOR, false, 1, true},
                 {"a blow at what stands before it", ObjectType::WARRIOR, true, 1, false},
                 {"a shot at what stands before it", ObjectType::ARCHER, true, 1, false},
                 {"a throw over it", ObjectType::ALCHEMIST, false, 1, false},
                 {"a throw at it", ObjectType::ALCHEMIST, false, 0.4F, true}};
    // The alchemist reaches 4.5, as listed above. Drawn fully, the throw goes well beyond the wall
    // at 1.8; drawn to 0.4 it lands at 0.4 * 4.5 = 1.8, right on it. The chest at 0.9 stands
    // halfway and takes the blow or shot that would otherwise meet the wall.
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.name);
        PlayingClient client(expected.guardian, {});
        ASSERT_TRUE(client.RunUntil([&client] { return client.IsAlive(); }));
        // Objects are put to the right of the player and in the player's team. What makes the wall
        // the player's own is the owner, which is 0 for the chest.
        const auto put = [&client](std::uint16_t id, ObjectType type, float distance, int owner) {
            AddObject(*client.hub, client.player->Position() + Vector2{distance, 0},
                      {.serverObjectID = id,
                       .objectType = type,
                       .teamID = static_cast<std::uint16_t>(client.player->NetworkHandler().teamID),
                       .ownerID = static_cast<std::uint16_t>(owner)});
        };
        put(60000, ObjectType::WALL, 1.8F, client.player->ServerObjectID());
        if (expected.hasChestBefore) put(60001, ObjectType::INGAME_CHEST_COMMON, 0.9F, 0);
        const Camera& camera = *client.hub->cameraManager->mainCamera;
        const auto touch = [&](InputEvent::Kind kind, float way) {
            const Vector2 start = client.scene.screen.Size() * Vector2{0.7F, 0.8F};
            // Pixels in one unit of the world. Taking the difference of two points removes the
            // camera's position, which would otherwise be part of the result.
            const float pixels = (camera.WorldToScreen({1, 0}) - camera.WorldToScreen({0, 0})).x;
            client.scene.input.Add({.kind = kind, .position = start + Vector2{way * pixels, 0}, .finger = 1});
            client.Frame();
        };
        touch(InputEvent::Kind::FINGER_DOWN, 0);
        // The length of the stick is in units of the world; touch turns it into pixels.
        touch(InputEvent::Kind::FINGER_MOVE, expected.drawn * client.hub->inputManager->FullStickLength());
        client.Frame();
        EXPECT_EQ(client.hub->abilityPreviewManager->UsefulThing() != nullptr, expected.isRepaired);
    }
}

}  // namespace
}  // namespace zandrel
