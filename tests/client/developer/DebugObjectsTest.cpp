/*
 * Checks two helpers for developers: an object that moves to and fro by a fixed step per frame,
 * and a frame that removes trial content while keeping what is listed as fixed.
 */
#include <gtest/gtest.h>

#include "client/developer/DialogFrameTester.h"
#include "client/developer/DummyObject.h"
#include "engine/TestScene.h"

namespace zandrel {
namespace {

TEST(DebugObjectsTest, TheDummyGoesToAndFroByFrames) {
    TestScene test;
    SceneObject& dummy = test.scene.Create("Dummy");
    dummy.Add<DummyObject>();
    const auto place = [&](int frames) {
        test.Frames(frames);
        return dummy.transform.Position().x;
    };
    EXPECT_FLOAT_EQ(place(1), 0.03F);
    // After 99 frames of 0.03 the dummy is at about 2.97, just before it turns.
    float before = place(98);
    for (float now = place(1); now != before; now = place(1))
        before = now;  // until it stands still for the frame in which it turns
    // The tolerance is a little more than one step, as the sums of floats may turn a frame early
    // or late.
    EXPECT_NEAR(before, 3, 0.031);
    EXPECT_FLOAT_EQ(place(1), before - 0.03F);
}

TEST(DebugObjectsTest, AFrameForTrialsKeepsWhatIsItsOwn) {
    TestScene test;
    SceneObject& content = test.scene.Create("Content");
    SceneObject& title = content.Child("Title");
    content.Child("Trial");
    content.Child("Trial");
    auto& tester = test.scene.Create("Frame").Add<DialogFrameTester>();
    tester.contentTransform = &content;
    // Only the title is listed, so both trials go and it stays.
    tester.fixedContentTransforms = {&title};
    tester.RemoveTestContent();
    ASSERT_EQ(content.NumChildren(), 1U);
    EXPECT_EQ(&content.ChildAt(0), &title);
    tester.ResizeToContents();  // without a frame nothing happens
}

}  // namespace
}  // namespace zandrel
