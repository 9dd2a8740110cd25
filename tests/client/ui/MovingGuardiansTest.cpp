/*
 * Checks how views of guardians share filmed models, the camera and its textures. Show puts views
 * on the panel layer, and the helper is looked up with the same 256 pixels that those views are
 * made with. Each test then shows, pauses or destroys views, runs the client where loading and
 * filming need frames, and compares the loaded models and the camera's target with what the views
 * display.
 */
#include <algorithm>
#include <gtest/gtest.h>

#include "client/TestClient.h"
#include "client/ui/AddressableCharacterAnimation.h"
#include "client/ui/GuardianRenderTextureHelper.h"
#include "client/ui/UIManager.h"
#include "engine/draw/Camera.h"
#include "engine/ui/RawImage.h"

namespace zandrel {
namespace {

struct MovingGuardiansTest : ::testing::Test {
    using View = AddressableCharacterAnimation;

    View& Show(ObjectType guardian) {
        constexpr int PIXELS = 256;
        View& view = client.hub->uiManager->Layer(ScreenLayer::PANELS).Child("View").Add<View>(PIXELS);
        view.Show(guardian, 0);
        return view;
    }
    GuardianRenderTextureHelper& Helper() const { return GetGuardianRenderTextureHelper(*client.hub, 256); }
    int Loaded() const {
        return static_cast<int>(std::ranges::count_if(Helper().object.Children(),
                                                      [](const auto& child) { return child->name == "Guardian"; }));
    }
    /// What the camera draws into; none while it rests.
    const Texture* Filmed() const {
        const auto* camera = Helper().object.FindBelow<Camera>();
        return camera ? camera->target.get() : nullptr;
    }
    static const RawImage& Film(const View& view) {
        // Finding::ALL lets the search reach an image that is switched off, which is the very
        // state some tests ask about. The result is dereferenced unchecked, so the view must have
        // been shown before.
        return *view.object.FindBelow<RawImage>(SceneObject::Finding::ALL);
    }

    TestClient client;
};

TEST_F(MovingGuardiansTest, WhoeverShowsTheSameOneSharesItAndTheLastOneLetsItGo) {
    View& first = Show(ObjectType::WIZARD);
    View& second = Show(ObjectType::WIZARD);
    client.Run(0.1);
    EXPECT_EQ(Loaded(), 1);
    EXPECT_EQ(Helper().NumTextures(), 1);
    EXPECT_TRUE(Film(first).IsEnabled() && Film(second).IsEnabled());
    EXPECT_EQ(Film(first).texture.get(), Filmed());

    first.object.Destroy();
    client.Run(0.1);
    EXPECT_EQ(Loaded(), 1);
    // A screen that is put together anew.
    second.object.Destroy();
    // The new view asks for the wizard before another frame has run since the second was
    // destroyed, so the count must still be one after the run.
    View& third = Show(ObjectType::WIZARD);
    client.Run(0.1);
    EXPECT_EQ(Loaded(), 1);
    third.object.Destroy();
    client.Run(0.1);
    EXPECT_EQ(Loaded(), 0);
    EXPECT_EQ(Filmed(), nullptr);
    Show(ObjectType::ARCHER);
    client.Run(0.1);
    EXPECT_EQ(Helper().NumTextures(), 1) << "the old one serves again";
}

TEST_F(MovingGuardiansTest, OneMovesAndTheOthersKeepTheirLastPicture) {
    View& wizard = Show(ObjectType::WIZARD);
    View& archer = Show(ObjectType::ARCHER);
    archer.SetAnimationPaused(true);
    client.Run(0.1);
    EXPECT_EQ(Filmed(), Film(wizard).texture.get());
    EXPECT_FALSE(Film(archer).IsEnabled()) << "nobody has filmed her yet";
    wizard.SetAnimationPaused(true);
    // No frame runs between these calls and checks, so pausing and resuming must move the camera
    // to the other guardian at once.
    EXPECT_EQ(Filmed(), nullptr);
    archer.SetAnimationPaused(false);
    EXPECT_EQ(Filmed(), Film(archer).texture.get());
    EXPECT_TRUE(Film(wizard).IsEnabled());
}

TEST_F(MovingGuardiansTest, WhoMovesForNoFrameKeepsTheStillPicture) {
    View& wizard = Show(ObjectType::WIZARD);
    wizard.SetAnimationPaused(true);
    client.Run(0.1);
    wizard.SetAnimationPaused(false);
    // Resuming switches the film on before a frame has been drawn. The pause that follows in the
    // same frame must switch it off again, as there is no picture to keep.
    EXPECT_TRUE(Film(wizard).IsEnabled());
    wizard.SetAnimationPaused(true);
    EXPECT_FALSE(Film(wizard).IsEnabled());
}

TEST_F(MovingGuardiansTest, WhatComesTooLateIsNotMade) {
    // The view goes before the first frame, so loading that was asked for must end without leaving
    // a model or a camera at work.
    Show(ObjectType::WIZARD).object.Destroy();
    client.Run(0.2);
    EXPECT_EQ(Loaded(), 0);
    EXPECT_EQ(Filmed(), nullptr);
}

}  // namespace
}  // namespace zandrel
