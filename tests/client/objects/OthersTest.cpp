/*
 * Checks how a client shows other players and what they make: animations, sounds, lightning,
 * fades, dash shadows and orbs. Most tests use either a bare Stage or a Company, which adds a
 * local player and somebody else whose creations can be given an age. Time moves only when a test
 * runs frames, so the checks between two runs see a state exactly as the last call or frame left
 * it. The last test needs a real match, since its player has to die and come back.
 */
#include <algorithm>
#include <gtest/gtest.h>

#include "client/app/SoundType.h"
#include "client/effects/PolishManager.h"
#include "client/objects/AnimationHandler.h"
#include "client/objects/ClientNetworkPositionHandler.h"
#include "client/objects/GraphicsHandler.h"
#include "client/objects/Stage.h"
#include "client/player/PlayingClient.h"
#include "engine/audio/AudioSource.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/figures/Figure.h"
#include "hosting/HostedMatch.h"
#include "protocol/events/UseAbilityEvent.h"

namespace zandrel {
namespace {

/// The player, and somebody else.
struct Company : Stage {
    explicit Company(Art art = Art::NONE) : Stage(art) {
        // Put raises the number before using it, so the wizard becomes 1 and the ninja 2.
        // Afterwards the count returns to 10000 and things made later start at 10001, away from
        // the players.
        lastID = 0;
        Put(ObjectType::WIZARD);
        other = &Put(ObjectType::NINJA, {4, 3}).Get<PlayerHandler>();
        lastID = 10000;
    }
    /// By the other one, so many seconds ago.
    SceneObject& Make(ObjectType type, float age = 0) {
        return AddObject(*hub, {5, 5},
                         {.serverObjectID = ++lastID,
                          .objectType = type,
                          .startSimulationTime = hub->GetServerTime() - age,
                          .ownerID = static_cast<std::uint16_t>(other->ServerObjectID())});
    }

    PlayerHandler* other = nullptr;
};

AnimationState StateOf(const SceneObject& object) {
    return object.Get<GraphicsHandler>().GetAnimationHandler()->animationState;
}

// A new creature is seen being summoned and its maker is seen at work, both of which end within a
// second. With an age of 30 both are idle from the first moment, though the client hears of them
// in just the same way.
TEST(OthersTest, WhatIsMetLaterIsNotSeenToBeMade) {
    for (const bool isNew : {true, false}) {
        SCOPED_TRACE(isNew);
        // A fresh company for each round, so that the ninja does not bring an animation along from
        // the one before.
        Company company;
        ASSERT_TRUE(company.hub->localPlayer);
        const SceneObject& creature = company.Make(ObjectType::WATER_ELEMENTAL, isNew ? 0 : 30);
        EXPECT_EQ(StateOf(creature), isNew ? AnimationState::SUMMON : AnimationState::IDLE);
        company.Make(ObjectType::WALL, isNew ? 0 : 30);
        EXPECT_EQ(StateOf(company.other->object), isNew ? AnimationState::COLLECT : AnimationState::IDLE);
        company.Run(1);
        EXPECT_EQ(StateOf(creature), AnimationState::IDLE);
    }
}

// The sound lives on being renewed: as long as the run is reported before each frame, it plays.
// Nobody says that the ninja has stopped, so two frames without a report must be enough to end it.
TEST(OthersTest, SomebodyWhoLeavesTheViewIsHeardNoMore) {
    Company company;
    company.Run(0.5);  // until the sounds are there
    const auto run = [&](bool isDashing) { company.other->SetAnimationForPlayer({1, 0}, {1, 0}, isDashing); };
    run(true);
    const auto& source = company.other->object.Get<AudioSource>();
    for (int frame = 0; frame < 3; ++frame) {
        EXPECT_TRUE(source.IsPlaying());
        run(true);
        company.Frames(1, 0.02);
    }
    company.Frames(2, 0.02);
    EXPECT_FALSE(source.IsPlaying());
}

TEST(OthersTest, LightningDoesNotReachForWhoIsOutOfView) {
    for (const bool isInView : {true, false}) {
        Company company;
        // The state update is what brings the ninja into view. Without it the object exists and
        // can be named as a target, but the client has no present place for it.
        if (isInView) company.other->PositionHandler().ConsumeObjectStateUpdate({4, 3, 2, 0}, 0, 0, 0);
        UseAbilityEvent event{.xStartPosition = 2, .yStartPosition = 3, .xDestination = 3, .yDestination = 3};
        event.objectsAffected = {static_cast<std::uint16_t>(company.other->ServerObjectID())};
        company.hub->polishManager->CreateChainLightningEffect(event);
        company.Run(0.2);
        const auto numBolts = std::ranges::count_if(company.scene.Roots(), [](const auto& root) {
            // The word template is required because the type of root is only known when the lambda
            // is called. Without it the < would be read as a comparison.
            const auto* picture = root->template Find<SpriteRenderer>();
            return root->IsActive() && picture && picture->sprite && picture->sprite->name == "effects/lightning-bolt";
        });
        // One bolt goes from 2, 3 to 3, 3 in both cases. The second leads on to the ninja and is
        // drawn only if that one is in view.
        EXPECT_EQ(numBolts, isInView ? 2 : 1);
    }
}

// The first look comes 0.5 seconds after the blow and the second at 1.1, on either side of the
// second for which a turn is held. In the first row the blow turned nobody, so the warrior may
// flee to the left at once. In the second it keeps looking left at 0.5 although it runs right, and
// turns at 1.1.
TEST(OthersTest, OnlyWhomABlowHasTurnedLooksThereForASecond) {
    const struct {
        const char* course;
        Vector2 before;
        Vector2 blow;
        Vector2 after;
        bool looksLeftAtOnce;
        bool looksLeftLater;
    } cases[] = {{"runs right, strikes right, flees", {1, 0}, {1, 0}, {-1, 0}, true, true},
                 {"runs right, strikes left, runs on", {1, 0}, {-1, 0}, {1, 0}, true, false},
                 {"ran left, strikes right, stands", {-1, 0}, {1, 0}, {}, false, true}};
    for (const auto& each : cases) {
        SCOPED_TRACE(each.course);
        Stage stage;
        const auto& graphics = stage.Put(ObjectType::WARRIOR).Get<GraphicsHandler>();
        AnimationHandler& animation = *graphics.GetAnimationHandler();
        const auto right = [](Vector2 way) { return way.x > 0 ? AnimationDirection::RIGHT : AnimationDirection::LEFT; };
        animation.SetFacingDirection(each.before);
        animation.ChangeAnimationDirection(right(each.blow), true);
        stage.Run(0.5);
        animation.SetFacingDirection(each.after);
        EXPECT_EQ(graphics.figure->facesLeft, each.looksLeftAtOnce);
        stage.Run(0.6);
        animation.SetFacingDirection(each.after);
        EXPECT_EQ(graphics.figure->facesLeft, each.looksLeftLater);
    }
}

// The two directions are not mirror images. Coming from 0, the ring starts at 0.2 and grows to 1,
// while going from 1 it drops to 0 at once, so that nothing lingers to betray where somebody hid.
TEST(OthersTest, WhoWasHiddenFadesInAndWhatHidesIsNotSeenToFadeOut) {
    for (const float before : {0.0F, 1.0F}) {
        SCOPED_TRACE(before);
        Stage stage;
        auto& graphics = stage.Put(ObjectType::WARRIOR).Get<GraphicsHandler>();
        const SpriteRenderer& ring = *graphics.teamIndicatorSpriteRenderer;
        graphics.ResetState();
        graphics.SetBaseAlpha(before);
        graphics.SetBaseAlphaSmooth(1 - before, GraphicsHandler::DEFAULT_ALPHA_FADE_STEP);
        EXPECT_NEAR(ring.color.a, before == 0 ? 0.2F : 0, 0.01F);
        stage.Run(0.4);
        EXPECT_EQ(ring.color.a, 1 - before);
    }
}

// Four jumps of 1.6 make a way of 6.4, longer than the five cells that get shadows, so the upper
// bound really tests the limit. The jumps are far apart, so the lower bound fails if shadows
// appear only where the ninja was in a frame.
TEST(OthersTest, ADashIsSeenAlongItsWholeWay) {
    Company company(TestClient::Art::LOADED);
    company.other->object.Get<GraphicsHandler>().SetBaseAlpha(1);
    const auto countShadows = [&] {
        return std::ranges::count_if(company.scene.Roots(),
                                     [](const auto& root) { return root->IsActive() && root->name == "DashShadow"; });
    };
    const Vector2 start = company.other->transform.Position().Flat();
    company.hub->polishManager->SpawnShadowTrailEffect(*company.other);
    for (int step = 1; step <= 4; ++step) {
        // Counted from the start and not from the present place, so anything else that moves the
        // ninja between frames does not add up.
        company.other->transform.SetPosition(start + Vector2{1.6F * static_cast<float>(step), 0});
        company.Frames(1, 0.03);
    }
    EXPECT_GE(countShadows(), 9) << "also after the command has ended";
    EXPECT_LE(countShadows(), 11) << "five cells at most";
}

TEST(OthersTest, OrbsShowAsFarAsTheirOwner) {
    Company company;
    const SceneObject& orb = company.Make(ObjectType::ORB_DAMAGE);
    for (const float alpha : {0.0F, 1.0F}) {
        company.other->object.Get<GraphicsHandler>().SetBaseAlpha(alpha);
        // The orb takes over its owner's alpha during a frame, not at the moment it is set.
        company.Frames(1, 0.02);
        EXPECT_EQ(orb.Get<SpriteRenderer>().color.a, alpha);
    }
}

TEST(OthersTest, WhoComesBackShinesInTheNewPlace) {
    PlayingClient client(ObjectType::WIZARD, {});
    ASSERT_TRUE(client.RunUntil([&] { return client.IsAlive(); }));
    // The walk leads away from the first place, so that where the player died and where it returns
    // can be told apart.
    client.Press(Key::D);
    client.Run(3);
    client.LetGo(Key::D);
    client.hub->localServerManager->KillSelf();
    // Reads the player through the client each time it is asked, so it always sees the current
    // state.
    const auto isBack = [&] { return client.player->sharedPlayerComponent->playerState == PlayerState::RESPAWNING; };
    ASSERT_TRUE(client.RunUntil(isBack));
    client.Run(0.1);
    const SceneObject* stars = client.hub->polishManager->object.FindChild("effects/star");
    EXPECT_LT(Distance(stars->transform.Position().Flat(), client.Seen()), 1);
}

}  // namespace
}  // namespace zandrel
