/*
 * Steps a test scene by frames of a chosen length and checks what animations, particles and lines
 * have become. Clips are told apart by the names of their sprites, particles by their number and
 * bounds, lines by the quads they draw. Ends are noted by listeners on Ended, so their order and
 * number can be compared. Most numbers follow from rate, speed or length times the seconds that
 * have passed.
 */
#include <gtest/gtest.h>
#include <string>

#include "TestScene.h"
#include "engine/animation/Animator.h"
#include "engine/draw/Line.h"
#include "engine/draw/Particles.h"
#include "engine/draw/QuadList.h"
#include "engine/draw/SpriteRenderer.h"

namespace zandrel {
namespace {

// The name is what the tests look at; the texture of one pixel only makes the sprite complete.
SpritePtr Named(const std::string& name) {
    Sprite sprite;
    sprite.name = name;
    sprite.texture = Texture::Make(1, 1);
    return std::make_shared<const Sprite>(std::move(sprite));
}

struct AnimationTest : testing::Test, TestScene {
    SceneObject& object = scene.Create("object");
};

TEST_F(AnimationTest, ClipsShowTheirFramesByNameSpeedAndDirection) {
    const auto figure = std::make_shared<const AnimationSet>(AnimationSet{
        "wizard",
        {{.name = "Idle", .frames = {Named("i")}},
         {.name = "Walk", .frames = {Named("0"), Named("1"), Named("2"), Named("3")}, .framesPerSecond = 10},
         {.name = "Die", .frames = {Named("d"), Named("e")}, .framesPerSecond = 10, .loops = false},
         {.name = "Swell", .pose = [](SceneObject& o, float t) { o.transform.SetLocalScale(1 + t); }}}});
    auto& sprite = object.Add<SpriteRenderer>();
    auto& animator = object.Add<Animator>(figure);
    // Gives the name shown now, then one more for each frame, so the result has frames + 1 letters
    // when the names have one.
    const auto course = [&](int frames) {
        std::string names = sprite.sprite->name;
        for (int frame = 0; frame < frames; ++frame) {
            // A little more than the 0.1 seconds of a picture at 10 per second, so that rounding
            // cannot leave the time just short of the next one.
            Frames(1, 0.101);
            names += sprite.sprite->name;
        }
        return names;
    };
    EXPECT_EQ(course(0), "i");
    EXPECT_FALSE(animator.Play("Fly"));
    animator.Play("Walk");
    EXPECT_EQ(course(5), "012301");
    // Five steps make 0.505 seconds, and the clip lasts 0.4: 0.505 / 0.4 = 1.26. The whole part
    // counts the passes.
    EXPECT_NEAR(animator.NormalizedTime(), 1.26, 0.01);
    animator.speed = -1;
    // Backwards from 0.505 the time goes to 0.404, which is picture 0 of the second pass, and to
    // 0.303, which is picture 3 of the first.
    EXPECT_EQ(course(2), "103");
    animator.speed = 0;
    EXPECT_EQ(course(1), "33");
    animator.speed = 1;
    animator.SetTrigger("Die");
    // The trigger waits for the next frame, which shows the clip's first picture. As the clip does
    // not loop, it then stays on its last.
    EXPECT_EQ(course(4), "3deee");
    animator.SetTrigger("Walk");
    // Taken back before a frame has passed, the trigger has no effect.
    animator.ResetTrigger("Walk");
    EXPECT_EQ(course(1), "ee");
    sprite.Destroy();
    // The animator has to find the new renderer, as the one it has used so far is destroyed.
    object.Add<SpriteRenderer>();
    animator.Play("Walk");
    EXPECT_EQ(object.Get<SpriteRenderer>().sprite->name, "0");
    animator.Play("Swell");
    Frames(1, 0.5);
    EXPECT_FLOAT_EQ(object.transform.LocalScale().x, 1.5F);
    animator.SetSet(nullptr);
    EXPECT_FALSE(animator.Has("Walk"));
    Frames(1);
}

TEST_F(AnimationTest, AClipTellsItsEndAndUntilThenRefusesWhatIsNotHeavier) {
    const auto figure = std::make_shared<const AnimationSet>(
        AnimationSet{"knight",
                     {{.name = "Idle", .seconds = 1},
                      {.name = "Attack", .loops = false, .seconds = 0.5F, .weight = 1},
                      {.name = "Win", .seconds = 0.5F, .weight = 2}}});
    auto& animator = object.Add<Animator>(figure);
    std::string ends;
    animator.Ended.Add([&] { ends += animator.Current()->name[0]; });
    // 2.1 seconds instead of 2, so that the second end is surely passed although 0.1 is not exact.
    Frames(21, 0.1);
    EXPECT_EQ(ends, "II") << "each pass of a loop has an end";
    EXPECT_TRUE(animator.TryPlay("Attack"));
    Frames(2, 0.1);
    // The attack is still running and weighs 1. Idle is lighter and a second attack weighs the
    // same; both are refused.
    EXPECT_FALSE(animator.TryPlay("Idle") || animator.TryPlay("Attack"));
    EXPECT_EQ(animator.Current()->name, "Attack");
    EXPECT_TRUE(animator.TryPlay("Win"));
    EXPECT_FALSE(animator.TryPlay("Attack"));
    Frames(6, 0.1);
    EXPECT_EQ(ends, "IIW") << "an attack that was cut short has no end";
    // Win has reached an end by now, and with that its weight no longer keeps the lighter attack
    // out.
    EXPECT_TRUE(animator.TryPlay("Attack"));
    Frames(20, 0.1);
    EXPECT_EQ(ends, "IIWA") << "once";
    EXPECT_TRUE(animator.TryPlay("Idle"));

    animator.Play("Attack");
    // Starts at the end of the clip, so that 0.6 seconds backwards pass its beginning, which
    // counts as the end here.
    animator.SetNormalizedTime(1);
    animator.speed = -1;
    Frames(6, 0.1);
    EXPECT_EQ(ends, "IIWAA") << "backwards";
}

TEST_F(AnimationTest, FewParticlesComeOverSeveralPasses) {
    auto& drops = object.Add<Particles>();
    drops.rate = 0.5F;
    drops.duration = 1;
    drops.lifetime = 100;
    Frames(90, 0.1);
    // One pass of a second brings half a particle. Over 9 seconds that makes 4.5, of which 4 are
    // out, so the fraction has to be carried from pass to pass.
    EXPECT_EQ(drops.NumLiving(), 4U);
}

TEST_F(AnimationTest, ParticlesTellTheirEndOnceAndTakeTheirObjectAlong) {
    // Sits on a child object, because the blast later takes its object along and the fixture's own
    // has to remain.
    auto& blast = object.Child("blast").Add<Particles>();
    blast.Stop();
    Frames(1);
    int ends = 0;
    blast.Ended.Add([&] { ++ends; });
    blast.lifetime = 0.01F;  // less than a frame
    Frames(3, 0.1);
    EXPECT_EQ(ends, 0) << "nothing has begun";
    blast.Emit(5);
    Frames(3, 0.1);
    EXPECT_EQ(ends, 1);
    blast.endsObject = true;
    // A Ref can be asked whether its object still exists; the plain reference to the blast must
    // not be used after that.
    const Ref<SceneObject> itself(&blast.object);
    blast.Emit(5);
    Frames(3, 0.1);
    EXPECT_EQ(ends, 2);
    EXPECT_FALSE(itself);
}

TEST_F(AnimationTest, ParticlesComeLiveAndGo) {
    auto& smoke = object.Add<Particles>();
    smoke.sprite = Named("smoke");
    smoke.rate = 20;
    smoke.lifetime = 0.5F;
    smoke.speed = 2;
    smoke.direction = 90;
    smoke.burst = 3;
    smoke.duration = 100;
    object.transform.SetPosition({5, 0});
    Frames(1, 0.25);
    // The burst of 3 and 20 per second for 0.25 seconds: 3 + 5 = 8.
    EXPECT_EQ(smoke.NumLiving(), 8U);
    smoke.Stop();
    Frames(1, 0.25);
    EXPECT_EQ(smoke.NumLiving(), 8U);
    // All eight came out in the same frame and have moved for 0.25 seconds at speed 2, straight up
    // at 90 degrees, which makes 0.5.
    EXPECT_NEAR(smoke.Bounds().Centre().y, 0.5, 1e-4);
    EXPECT_NEAR(smoke.Bounds().Centre().x, 5, 1e-4);
    // At speed 0 they do not age. The 0.3 seconds afterwards bring them from 0.25 to 0.55, past
    // their lifetime of 0.5.
    smoke.playbackSpeed = 0;
    Frames(1, 0.3);
    EXPECT_TRUE(smoke.IsAlive());
    smoke.playbackSpeed = 1;
    Frames(1, 0.3);
    EXPECT_FALSE(smoke.IsAlive());

    smoke.most = 10;
    smoke.Emit(100);
    EXPECT_EQ(smoke.NumLiving(), 10U);
    smoke.Clear();
    smoke.loops = false;
    smoke.duration = 0.1F;
    smoke.Play();
    Frames(1, 0.2);
    // The time for new ones is over, but those already out live on; being alive and emitting are
    // two questions.
    EXPECT_TRUE(smoke.IsAlive());
    EXPECT_FALSE(smoke.Emits());

    // Closed, it lets no new ones out, but its time goes on.
    smoke.Clear();
    smoke.duration = 0.5F;
    smoke.isOpen = false;
    smoke.Play();
    Frames(1, 0.25);
    EXPECT_EQ(smoke.NumLiving(), 0U);
    smoke.isOpen = true;
    Frames(2, 0.25);
    // Only the second quarter of a second counts: 20 * 0.25 = 5.
    EXPECT_EQ(smoke.NumLiving(), 5U);  // no late burst, and none after its time

    // Taken from a pool again, it plays like a new one.
    object.SetActive(false);
    EXPECT_EQ(smoke.NumLiving(), 0U);
    object.SetActive(true);
    Frames(1, 0.25);
    EXPECT_EQ(smoke.NumLiving(), 8U);
}

TEST_F(AnimationTest, LinesNarrowFadeAndCarryTheirPicture) {
    auto& line = object.Add<Line>();
    line.points = {{0, 0}, {4, 0}};
    line.startWidth = 1;
    line.endWidth = 0;
    line.colors = {{0, WHITE}, {0.5F, WHITE}, {1, CLEAR}};
    line.sprite = Named("rope");
    line.pictureLength = 2;
    line.pictureOffset = 0.5F;
    QuadList quads;
    line.Draw(quads);
    ASSERT_EQ(quads.Quads().size(), 2U);
    const Quad& first = quads.Quads()[0];
    const Quad& second = quads.Quads()[1];
    EXPECT_EQ(first[1].position, Vector2(0, 0.5F));
    // The color key at 0.5 splits the line at x = 2. The width there is halfway from 1 to 0, and
    // half of that lies on each side: 0.25.
    EXPECT_EQ(first[2].position, Vector2(2, 0.25F));
    EXPECT_EQ(first[2].tint, WHITE);
    EXPECT_EQ(second[2].tint, CLEAR);
    // The picture repeats every 2 units and is shifted by 0.5: 0 / 2 - 0.5 = -0.5 at the start, 4
    // / 2 - 0.5 = 1.5 at the end.
    EXPECT_EQ(first[1].texture, Vector2(-0.5F, 1));
    EXPECT_EQ(second[2].texture, Vector2(1.5F, 1));
    line.points.pop_back();
    // A single point makes no line.
    EXPECT_TRUE(line.Bounds().Empty());
}

}  // namespace
}  // namespace zandrel
