/*
 * Runs tweens and sequences on one object and checks where it is after frames of a chosen length.
 * The clock moves only through Frames, so positions can be compared exactly. Callbacks append
 * letters to a shared trace, which shows what was called and in which order. The tests start a
 * tween, let frames pass, then kill, complete or outlast it and look at both position and trace.
 */
#include <gtest/gtest.h>
#include <string>
#include <vector>

#include "TestScene.h"
#include "engine/animation/Sequence.h"
#include "engine/animation/Tweens.h"
#include "engine/draw/SpriteRenderer.h"

namespace zandrel {
namespace {

struct TweenTest : testing::Test, TestScene {
    // Members are made before this body runs, so the object is already there in this first frame,
    // and tweens start in a scene that is running.
    TweenTest() { scene.Frame(); }

    SceneObject& object = scene.Create("object");
    std::string trace;

    float X() const { return object.transform.LocalPosition().x; }
    // A position is taken after each frame, so the first value is that after one step and not the
    // start.
    std::vector<float> Course(int frames, double seconds = 0.25) {
        std::vector<float> course;
        for (int frame = 0; frame < frames; ++frame) {
            Frames(1, seconds);
            course.push_back(X());
        }
        return course;
    }
    // Linear over one second, so a way of 4 gives 1 for each quarter of a second.
    Tween Line(float x) { return MoveLocalXTo(object, x, 1).SetEase(Ease::LINEAR); }
    std::function<void()> Say(char letter) {
        return [this, letter] { trace += letter; };
    }
};

TEST_F(TweenTest, EachLoopRunsItsOwnCourse) {
    // Quarters are exact in binary, so the courses can be compared without tolerance. A restarted
    // loop shows 0 and not 4 at the full second, because the next loop has begun. The slow start
    // gives 4 * 0.25² = 0.25 and 4 * 0.75² = 2.25.
    const struct {
        const char* name;
        std::function<void(Tween&)> change;
        std::vector<float> course;  // at every quarter of a second
    } cases[] = {
        {"once", [](Tween&) {}, {1, 2, 3, 4, 4, 4}},
        {"delayed", [](Tween& tween) { tween.SetDelay(0.5F); }, {0, 0, 1, 2, 3, 4}},
        {"restarted", [](Tween& tween) { tween.SetLoops(2); }, {1, 2, 3, 0, 1, 2, 3, 4, 4}},
        {"back and forth", [](Tween& tween) { tween.SetLoops(2, Loop::BACK_AND_FORTH); }, {1, 2, 3, 4, 3, 2, 1, 0, 0}},
        {"without an end", [](Tween& tween) { tween.SetLoops(Tween::ENDLESS, Loop::INCREMENTAL); }, {1, 2, 3, 4, 5, 6}},
        {"slow start", [](Tween& tween) { tween.SetEase(Ease::IN_QUAD); }, {0.25F, 1, 2.25F, 4}},
    };
    for (const auto& [name, change, course] : cases) {
        SCOPED_TRACE(name);
        object.transform.SetLocalPosition({0, 0});
        Tween tween = Line(4);
        change(tween);
        EXPECT_EQ(Course(static_cast<int>(course.size())), course);
        // The endless one would otherwise go on moving the object during the next case.
        tween.Kill();
    }
}

TEST_F(TweenTest, MovesOfTwoAxesAddUpAndRelativeOnesStartWhereTheyBegin) {
    Line(4).SetRelative().SetDelay(0.5F);
    MoveLocalYTo(object, 2, 0.5F).SetRelative();
    // Moved after both tweens were made but before either began. They must take their start from
    // here: 10 + 4 and 10 + 2.
    object.transform.SetLocalPosition({10, 10});
    Frames(6, 0.25);
    EXPECT_EQ(object.transform.LocalPosition(), Vector3(14, 12));
}

TEST_F(TweenTest, KillingCallsNothingAndCompletingFinishesAtOnce) {
    Tween killed = Line(4).OnComplete(Say('k'));
    Frames(1, 0.25);
    killed.Kill();
    Frames(8, 0.25);
    EXPECT_EQ(X(), 1);
    Tween completed = Line(4).OnComplete(Say('c'));
    completed.Complete();
    EXPECT_EQ(X(), 4);
    // Completing a second time does nothing, so the trace holds one letter.
    completed.Complete();
    EXPECT_EQ(trace, "c");

    // By target: the object's own, and those of one component.
    auto& sprite = object.Add<SpriteRenderer>();
    const Tween fading = FadeTo(sprite, 0, 1);
    const Tween moving = Line(0);
    // Takes the tween of this component and leaves the one of its object running.
    KillTweens(sprite);
    EXPECT_FALSE(fading.IsPlaying());
    EXPECT_TRUE(moving.IsPlaying());
    CompleteTweens(object);
    EXPECT_EQ(X(), 0);
}

TEST_F(TweenTest, ATweenEndsSilentlyWithItsTargetButOutlivesItsActivity) {
    Change(object, 0, 1, 0.5F, [this](float) { trace += '.'; }).OnComplete(Say('e'));
    // An inactive object's tween still takes its step, hence one dot. After Destroy there is
    // neither a further dot nor the letter of completion.
    object.SetActive(false);
    Frames(1, 0.25);
    EXPECT_EQ(trace, ".");
    object.Destroy();
    Frames(4, 0.25);
    EXPECT_EQ(trace, ".");
}

TEST_F(TweenTest, ASequencePlaysItsStepsInOrderHoweverLongAFrameIs) {
    // The last frame is longer than the whole sequence, so all callbacks fall into one frame and
    // their order must come from their times: j at 0.5, i at 0.75, a and b at 1, c and e at 2.5.
    for (const double frame : {0.25, 0.3, 10.0}) {
        SCOPED_TRACE(frame);
        trace.clear();
        object.transform.SetLocalPosition({0, 0});
        Sequence sequence(object);
        sequence.Append(Line(4).OnComplete(Say('a')))
            .Join(RotateTo(object, 90, 0.5F).OnComplete(Say('j')))
            .Call(Say('b'))
            .Wait(0.5F)
            .Append(Line(0).OnComplete(Say('c')))
            .InsertCall(0.75F, Say('i'))
            .OnComplete(Say('e'));
        EXPECT_FLOAT_EQ(sequence.Length(), 2.5F);
        Frames(static_cast<int>(3 / frame) + 1, frame);
        EXPECT_EQ(trace, "jiabce");
        EXPECT_EQ(X(), 0);
        EXPECT_EQ(object.transform.LocalRotation(), 90);
    }
}

TEST_F(TweenTest, ASequenceTakesFurtherStepsWhileItPlaysAndCompletesThemAll) {
    Sequence sequence(object);
    // The callback adds steps while Complete is running through the sequence, and these must be
    // finished too. It holds the sequence by reference, which therefore has to outlive it.
    sequence.Append(Line(4)).Call([&] { sequence.Append(Line(8)).Call(Say('x')); });
    Frames(2, 0.25);
    sequence.Complete();
    EXPECT_EQ(X(), 8);
    EXPECT_EQ(trace, "x");

    Sequence killed(object);
    killed.Append(Line(0)).Call(Say('n')).OnComplete(Say('n'));
    Frames(2, 0.25);
    killed.Kill();
    Frames(8, 0.25);
    // Halfway from 8 to 0 when killed.
    EXPECT_EQ(X(), 4);
    EXPECT_EQ(trace, "x");
}

TEST_F(TweenTest, PunchesAndShakesEndWhereTheyBegan) {
    object.transform.SetLocalPosition({1, 2});
    PunchPosition(object, {1, 0}, 0.5F, 1, 1);
    PunchScale(object, {0.2F, 0.2F}, 0.5F, 0, 0);
    Vector3 jerk;
    Shake(object, {1, 1}, 0.5F, 10, 90, true, [&](Vector3 offset) { jerk = offset; });
    Frames(1, 0.125);
    EXPECT_GT(X(), 1.5F);
    EXPECT_GT(object.transform.LocalScale().x, 1.1F);
    EXPECT_NE(jerk, Vector3());
    Frames(2, 0.125);
    // At 0.375 of 0.5 seconds the punch has swung past its start to the other side.
    EXPECT_LT(X(), 1);
    Frames(2, 0.125);
    EXPECT_NEAR(X(), 1, 1e-5);
    EXPECT_NEAR(object.transform.LocalScale().x, 1, 1e-5);
    EXPECT_EQ(jerk, Vector3());
}

TEST(EaseTest, EveryEaseLeadsFromTheStartToTheEnd) {
    // Goes up to IN_OUT_ELASTIC, so an ease added after that one would not be checked.
    for (int number = 0; number <= static_cast<int>(Ease::IN_OUT_ELASTIC); ++number) {
        SCOPED_TRACE(number);
        const auto ease = static_cast<Ease>(number);
        EXPECT_NEAR(ApplyEase(ease, 0), 0, 1e-3);
        EXPECT_NEAR(ApplyEase(ease, 1), 1, 1e-3);
        // Eases made of two halves change over here and must not jump.
        EXPECT_NEAR(ApplyEase(ease, 0.4999F), ApplyEase(ease, 0.5001F), 0.01);
    }
    EXPECT_GT(ApplyEase(Ease::OUT_BACK, 0.8F), 1.02F);
    EXPECT_LT(ApplyEase(Ease::IN_QUINT, 0.5F), 0.04F);
}

}  // namespace
}  // namespace zandrel
