/*
 * Gives interface tests a canvas, an input script and helpers that act as a user would. The
 * helpers turn an object into a place on the screen, queue events for it and let frames pass until
 * these have been dealt with, so a test can check the result right after the call.
 */
#pragma once

#include <gtest/gtest.h>
#include <string>
#include <vector>

#include "engine/TestScene.h"
#include "engine/input/InputScript.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Looks.h"

namespace zandrel {

/// An interface without a window, on a screen of 1280 × 720 pixels whose middle is (0, 0).
struct InterfaceTest : testing::Test, TestScene {
    // The order matters: root is taken from canvas, and both exist before a derived fixture starts
    // to build.
    Canvas& canvas = scene.Create("canvas").Add<Canvas>();
    SceneObject& root = canvas.object;
    Interface& interface = scene.System<Interface>();
    InputScript script{scene.input};

    // One step in each frame, then one more frame so that the last event takes effect, too.
    void Play() {
        while (!script.IsDone()) {
            script.Step();
            Frames(1, 1.0 / 60);
        }
        Frames(1, 1.0 / 60);
    }
    // A share of (0, 0) is the lower left corner and (1, 1) the upper right one; beyond that the
    // place lies outside of the object.
    static Vector2 PlaceOf(const SceneObject& object, Vector2 share = {0.5F, 0.5F}) {
        const Rectangle area = object.FindRect()->Area();
        return CanvasOf(object)->WorldToScreen(object.transform.ToWorld(area.Min() + area.Size() * share));
    }
    void Click(const SceneObject& object) {
        script.Click(PlaceOf(object));
        Play();
    }
    void Tap(const SceneObject& object) {
        script.Tap(PlaceOf(object));
        Play();
    }
    /// All down together, then up again.
    void Press(const std::vector<Key>& keys) {
        // Keys go down in the order given, so a modifier such as Shift has to come first.
        for (const auto kind : {InputEvent::Kind::KEY_DOWN, InputEvent::Kind::KEY_UP}) {
            for (const Key key : keys)
                scene.input.Add({.kind = kind, .key = key});
            Frames(1, 1.0 / 60);
        }
    }
    void Type(std::string_view text) {
        script.Type(text);
        Play();
    }

    /// A plain rectangle with its middle there.
    SceneObject& AddBox(SceneObject& parent, Vector2 middle, Vector2 size = {100, 100}) {
        SceneObject& box = AddRectangle(parent, "box", size);
        box.Rect().SetAnchoredPosition(middle);
        box.Add<Image>();
        return box;
    }
};

}  // namespace zandrel
