#include <gtest/gtest.h>

#include "client/TestClient.h"
#include "client/controls/AbilityPreviewManager.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "schema/Names.h"

namespace zandrel {
namespace {

using Shape = AbilityPreviewManager::PreviewType;

struct AimingPreviewTest : testing::Test {
    void SetUp() override { ASSERT_TRUE(client.Play()); }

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

}  // namespace
}  // namespace zandrel
