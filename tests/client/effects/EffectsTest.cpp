/*
 * Checks what players see and hear of a fight: pictures, blows, lasting effects, marks on the
 * ground and sounds. Most tests put objects on a Stage, tell them what a server would, let a
 * little time pass and then look into the scene for named children, sprites or playing clips. The
 * lengths of time matter, since many checks lie just before or just after the moment when
 * something ends. The last test plays a real match with a client instead.
 */
#include <algorithm>
#include <gtest/gtest.h>

#include "client/app/PerformanceManager.h"
#include "client/effects/AttackEffect.h"
#include "client/effects/BulletInfo.h"
#include "client/effects/ChainLightningHandler.h"
#include "client/effects/DecalManager.h"
#include "client/effects/PolishManager.h"
#include "client/effects/VisualEffectManager.h"
#include "client/objects/GraphicsHandler.h"
#include "client/objects/PictureName.h"
#include "client/objects/Stage.h"
#include "client/player/PlayerHandler.h"
#include "client/player/PlayerNews.h"
#include "engine/audio/Sound.h"
#include "engine/draw/SpriteRenderer.h"
#include "protocol/events/DeleteAbilityEvent.h"
#include "protocol/events/UseAbilityEvent.h"
#include "rules/configuration/GameData.h"

namespace zandrel {
namespace {

TEST(EffectsTest, EverythingThatFliesBurstsAndStaysHasAPicture) {
    Stage stage(TestClient::Art::LOADED);
    SpriteIndex& sprites = stage.scene.sprites;
    const auto& types = *google::protobuf::GetEnumDescriptor<ObjectType>();
    // Goes by place and not by number, because the numbers of a protobuf enum may have gaps. A new
    // bullet type is thereby covered without a change here.
    for (int place = 0; place < types.value_count(); ++place) {
        const auto type = static_cast<ObjectType>(types.value(place)->number());
        if (!stage.hub->sharedGameManager->gameData->IsBulletType(type)) continue;
        EXPECT_TRUE(sprites.Has("projectiles/" + PictureName(type))) << NameOf(type);
        for (const DecalInfo& mark : FindBulletInfo(type).decalInfos)
            EXPECT_TRUE(sprites.Has(mark.sprite)) << mark.sprite;
    }

    // Whatever has no picture is logged.
    PolishManager& polish = *stage.hub->polishManager;
    const Vector2 here{2, 3};
    polish.SpawnDeathEffect(here, MetaID::UNINITIALIZED, true, true);
    for (const MetaID tombstone : {MetaID::TOMBSTONE_WARRIOR_0, MetaID::TOMBSTONE_NINJA_0, MetaID::TOMBSTONE_ARCHER_0,
                                   MetaID::TOMBSTONE_ICE_PRINCESS_0, MetaID::TOMBSTONE_AZTEC_0}) {
        polish.SpawnDeathEffect(here, tombstone, true, false);
    }
    polish.SpawnExplosion(here, ObjectType::THROWABLE_BOMB, 2);
    polish.SpawnSummonCircle(here, true);
    polish.SpawnDragonReadyEffect(here);
    polish.SpawnPortalEffect(here, 1);
    polish.AddDugGroundEffect(1, here);
    polish.CreateLifeDrainEffect(here, {4, 3});
    UseAbilityEvent event{.xStartPosition = 2, .yStartPosition = 3, .xDestination = 5, .yDestination = 3};
    // Once with nobody struck, and below with two, as the lightning has to cope with both.
    polish.CreateChainLightningEffect(event);
    event.objectsAffected = {1, 2};
    polish.CreateChainLightningEffect(event);
    for (const AbilityType ability : {AbilityType::PHASE, AbilityType::THUNDERCLAP, AbilityType::SMITER_HEAL}) {
        event.abilityType = ability;
        stage.hub->visualEffectManager->SpawnEffectForAbility(event);
    }
    // Gives effects that run on for a while the time to ask for their pictures before the log is
    // read.
    stage.Run(2);
    EXPECT_FALSE(stage.logger.Contains("there is no picture")) << stage.logger.Text();
}

TEST(EffectsTest, ABlowIsSeenAsWideAsItStrikes) {
    const struct {
        float angle;
        int numSteps;
        float initialAngle;
    } cases[] = {{50, 0, 0}, {90, 0, 0}, {120, 1, 15}, {180, 4, 45}, {360, 12, 135}};
    for (const auto& each : cases) {
        const AttackEffect::Spread spread(each.angle);
        EXPECT_EQ(spread.numSteps, each.numSteps) << each.angle;
        EXPECT_EQ(spread.initialAngle, each.initialAngle) << each.angle;
    }

    Stage stage(TestClient::Art::LOADED);
    SceneObject& warrior = stage.Put(ObjectType::WARRIOR);
    warrior.Get<GraphicsHandler>().SetBaseAlpha(1);
    warrior.Get<PlayerHandler>().PlayAttackAnimation({0, 1}, AbilityType::WARRIOR_MELEE);
    stage.Run(0.1);
    const SceneObject* blow = warrior.FindChild("Blow");
    ASSERT_TRUE(blow && blow->Get<SpriteRenderer>().IsEnabled());
    // Even a narrow blow need not point exactly along {0, 1}, so some degrees on either side are
    // allowed.
    EXPECT_NEAR(blow->transform.Rotation(), 90, 16) << "upwards";
    stage.Run(0.3);
    // The child stays when the blow is over and only its renderer is switched off, so the pointer
    // from above still holds.
    EXPECT_FALSE(blow->Get<SpriteRenderer>().IsEnabled());
}

TEST(EffectsTest, OnlyABlowSweepsThroughTheAir) {
    const struct {
        ObjectType attacker;
        AbilityType ability;
        bool sweeps;
    } cases[] = {{ObjectType::WARRIOR, AbilityType::WARRIOR_MELEE, true},
                 {ObjectType::WARRIOR, AbilityType::BULLET_ARROW_POISON, false},
                 {ObjectType::HOOKSHOT, AbilityType::HOOKSHOT_MELEE, true},
                 {ObjectType::HOOKSHOT, AbilityType::BULLET_HOOK, false},
                 {ObjectType::RAMMER, AbilityType::RAMMER_MELEE, true},
                 {ObjectType::RAMMER, AbilityType::RAM_CHARGE, false}};
    for (const auto& each : cases) {
        // The mere presence of the child is checked below, and it outlives its blow. Each case
        // therefore needs a player who has not struck before.
        Stage stage(TestClient::Art::LOADED);
        SceneObject& attacker = stage.Put(each.attacker);
        attacker.Get<GraphicsHandler>().SetBaseAlpha(1);
        attacker.Get<PlayerHandler>().PlayAttackAnimation({0, 1}, each.ability);
        stage.Run(0.1);
        EXPECT_EQ(attacker.FindChild("Blow") != nullptr, each.sweeps) << NameOf(each.ability);
    }
}

TEST(EffectsTest, ABlowIsHeardAndAHealedPlayerShinesForASecond) {
    Stage stage;
    SceneObject& warrior = stage.Put(ObjectType::WARRIOR);
    warrior.Get<GraphicsHandler>().SetBaseAlpha(1);
    stage.Run(0.5);  // until the sounds are there
    // Only a change can be heard: this first value is the one from which 800 is a loss of 200.
    stage.Tell(StatisticType::HEALTH, 1000);
    stage.Tell(StatisticType::HEALTH, 800);
    const auto playing = stage.scene.System<Sound>().NowPlaying();
    EXPECT_TRUE(std::ranges::any_of(
        playing, [](const Sound::Playing& sound) { return sound.clip->name.ends_with("effects/hit"); }));
    // Looks the child up anew each time, since it need not exist before the first effect.
    const auto shines = [&] {
        const SceneObject* stars = warrior.FindChild("Effect");
        return stars && stars->IsActive();
    };
    EXPECT_FALSE(shines());
    // 100 more than before counts as healing. The stars are still there 0.8 s later and gone after
    // 1.2 s.
    stage.Tell(StatisticType::HEALTH, 900);
    stage.Tell(StatisticType::MANA, 5);  // other news do not end it
    stage.Run(0.8);
    EXPECT_TRUE(shines());
    stage.Run(0.4);
    EXPECT_FALSE(shines());
}

TEST(EffectsTest, WhoIsHiddenIsNotBetrayedByWhatTheySuffer) {
    Stage stage;
    SceneObject& poisoned = stage.Put(ObjectType::WARRIOR);
    auto& graphics = poisoned.Get<GraphicsHandler>();
    graphics.SetBaseAlpha(1);
    // No time passes in this test, so the five seconds cannot run out; whatever switches the
    // bubbles off is the hiding.
    graphics.EnablePoisonEffect(5);
    const SceneObject* bubbles = poisoned.FindChild("Effect");
    ASSERT_TRUE(bubbles && bubbles->IsActive());
    graphics.SetBaseAlpha(0);
    EXPECT_FALSE(bubbles->IsActive());
    graphics.SetBaseAlpha(1);
    EXPECT_TRUE(bubbles->IsActive());
    graphics.DisableGraphics();
    EXPECT_FALSE(bubbles->IsActive()) << "out of view";
    // Hiding only suspends the effect. The same child comes back without a second call for the
    // poison.
    graphics.EnableGraphics();
    EXPECT_TRUE(bubbles->IsActive()) << "the poison has not passed";
}

TEST(EffectsTest, WhatBegunInHidingIsSeenAfterwards) {
    Stage stage;
    SceneObject& turret = stage.Put(ObjectType::WARRIOR);
    auto& graphics = turret.Get<GraphicsHandler>();
    graphics.SetBaseAlpha(0);
    graphics.EnableLevelUpEffectIfDesired();
    // The child has to be made even while its owner is hidden, merely inactive: the last check
    // uses this very pointer and would fail on null.
    const SceneObject* stars = turret.FindChild("Effect");
    EXPECT_FALSE(stars && stars->IsActive());
    graphics.SetBaseAlpha(1);
    EXPECT_TRUE(stars && stars->IsActive());
}

TEST(EffectsTest, EachDiggerLeavesAMoundWhereverTheyGetOn) {
    Stage stage;
    const auto countMounds = [&] {
        // A mound is an active root with this picture. The word template is needed because the
        // type of root depends on the lambda's parameter.
        return std::ranges::count_if(stage.scene.Roots(), [](const auto& root) {
            const auto* picture = root->template Find<SpriteRenderer>();
            return root->IsActive() && picture && picture->sprite && picture->sprite->name == "effects/dug-ground";
        });
    };
    for (const float way : {0.0F, 0.1F, 0.2F, 1.0F}) {
        stage.hub->polishManager->AddDugGroundEffect(1, Vector2{way, 0});
        stage.hub->polishManager->AddDugGroundEffect(2, Vector2{way, 4});
    }
    // Eight calls give two mounds for each digger, as the steps of 0.1 are too short for a new
    // one. Were one last place kept for both, the calls would jump 4 units each time and leave
    // eight.
    EXPECT_EQ(countMounds(), 4);
}

TEST(EffectsTest, MarksFadeInTheirOwnTimeAndThereAreNeverMany) {
    Stage stage;
    stage.hub->performanceManager->SetInGameFeatureEnabled(InGameFeature::GROUND_DECALS, true);
    DecalManager& marks = *stage.hub->decalManager;
    marks.SpawnNewDecal("effects/decal-crack", {2, 2}, false, 1, 1);
    marks.SpawnNewDecal("effects/decal-crack", {3, 2}, false, 5, 1);
    // The first mark is still there after 1.4 s and gone after 1.6 s, so it outlasts its 1 by a
    // short while. The second, with 5, stays.
    stage.Run(1.4);
    EXPECT_EQ(marks.NumActive(), 2U);
    stage.Run(0.2);
    EXPECT_EQ(marks.NumActive(), 1U);
    // Runs once more than the limit allows, beside the mark that is still left, so the oldest or
    // the newest have to give way.
    for (std::size_t number = 0; number <= DecalManager::MAX_ACTIVE_DECALS; ++number)
        marks.SpawnNewDecal("effects/decal-crack", {2, 2}, false, 5, 1);
    EXPECT_EQ(marks.NumActive(), DecalManager::MAX_ACTIVE_DECALS);
    marks.ResetState();
    EXPECT_EQ(marks.NumActive(), 0U);
}

/// Of the mark that an arrow leaves which flies to the right and ends there.
std::string MarkOfArrow(ObjectType obstacle) {
    Stage stage;
    stage.hub->performanceManager->SetInGameFeatureEnabled(InGameFeature::GROUND_DECALS, true);
    // The obstacle stands where the arrow is headed; UNINITIALIZED leaves the ground bare.
    if (obstacle != ObjectType::UNINITIALIZED) stage.Put(obstacle, {5, 0});
    CreateObjectEvent arrow;
    arrow.serverObjectID = 60000;
    arrow.objectType = ObjectType::BULLET_ARROW;
    arrow.xDestination = 5;
    stage.hub->objectManager->CreateObjectFromEvent(arrow);
    stage.Run(0.6);
    // The server ends the flight at 4.5, just short of the obstacle's middle at 5.
    stage.hub->objectManager->DeleteBulletFromEvent({60000, 4.5F, 0}, false);
    stage.Run(0.3);
    // Takes the first active root that has a picture of its own. The tree's case finds none, so
    // neither the obstacle nor the spent arrow is mistaken for a mark. The name is copied out
    // before the stage goes.
    for (const auto& root : stage.scene.Roots()) {
        const auto* picture = root->Find<SpriteRenderer>();
        if (root->IsActive() && picture && picture->sprite) return picture->sprite->name;
    }
    return "";
}

TEST(EffectsTest, ArrowsStickInTheGroundAndInStrongWallsOnly) {
    EXPECT_EQ(MarkOfArrow(ObjectType::UNINITIALIZED), "effects/decal-arrow");
    EXPECT_EQ(MarkOfArrow(ObjectType::STRONG_WALL), "effects/decal-arrow-right");
    EXPECT_EQ(MarkOfArrow(ObjectType::TREE), "");
}

TEST(EffectsTest, ARockIsHeardWhereItLandsAlsoWhenItIsThereBeforeTheNews) {
    // The news of the landing comes early in the flight in one case and long after its start in
    // the other. A stage for each keeps the first sound from counting for the second.
    for (const double flown : {0.1, 1.5}) {
        SCOPED_TRACE(flown);
        Stage stage;
        CreateObjectEvent rock;
        rock.serverObjectID = 60000;
        rock.objectType = ObjectType::BULLET_ROCK;
        rock.xDestination = 3;
        stage.hub->objectManager->CreateObjectFromEvent(rock);
        stage.Run(flown);
        stage.hub->objectManager->DeleteBulletFromEvent({60000, 3, 0}, false);
        stage.Run(0.05);
        const auto playing = stage.scene.System<Sound>().NowPlaying();
        EXPECT_TRUE(std::ranges::any_of(
            playing, [](const Sound::Playing& sound) { return sound.clip->name.ends_with("bullet-rock-land"); }));
    }
}

TEST(EffectsTest, ThatTwoAreLeftIsToldOnceInAMatch) {
    TestClient client;
    ASSERT_TRUE(client.Play());
    int told = 0;
    // The subscription is held until the end of the test, and the counter it writes to is declared
    // before it and so outlives it.
    const Subscription listening = client.hub->playerNews->AnnouncementShown.Subscribe(
        [&told](const std::string&, const std::string&) { ++told; });
    PolishManager& polish = *client.hub->polishManager;
    polish.ShowTwoRemainIfNecessary();
    polish.ShowTwoRemainIfNecessary();
    EXPECT_EQ(told, 1);
    // Makes the announcement possible again, as a new match has to.
    polish.ResetShownWinner();
    polish.ShowTwoRemainIfNecessary();
    EXPECT_EQ(told, 2);
}

}  // namespace
}  // namespace zandrel
