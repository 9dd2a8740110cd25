#pragma once

namespace zandrel {

class Scene;

/// A wish that the window follows: `scene.System<ScreenLight>()`.
struct ScreenLight {
    explicit ScreenLight(Scene& /*scene*/) {}

    /// The screen does not go dark while nobody touches anything.
    bool staysOn = false;
};

}  // namespace zandrel
