#pragma once

#include <functional>

#include "engine/animation/Tween.h"
#include "engine/draw/Color.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

// Each lets something move by itself, such as
//
//     MoveTo(door, {3, 4}, 0.5F).SetEase(Ease::OUT_BACK).OnComplete([this] { Open(); });

/// In the world.
Tween MoveTo(SceneObject& object, Vector3 position, float seconds);
/// Within its parent.
Tween MoveLocalTo(SceneObject& object, Vector3 position, float seconds);
Tween MoveLocalXTo(SceneObject& object, float x, float seconds);
Tween MoveLocalYTo(SceneObject& object, float y, float seconds);
/// An interface element, by its anchored position.
Tween MoveAnchoredTo(SceneObject& object, Vector2 position, float seconds);
Tween MoveAnchoredXTo(SceneObject& object, float x, float seconds);
Tween MoveAnchoredYTo(SceneObject& object, float y, float seconds);
Tween ScaleTo(SceneObject& object, Vector2 scale, float seconds);
Tween ScaleTo(SceneObject& object, float scale, float seconds);
/// Within its parent, anticlockwise; the goal may lie any number of turns away.
Tween RotateTo(SceneObject& object, float degrees, float seconds);

/// Any number, such as one that counts up in a text. `show` is called with it in every frame.
Tween Change(SceneObject& owner, float from, float to, float seconds, std::function<void(float)> show);
Tween Change(Scene& scene, float from, float to, float seconds, std::function<void(float)> show);

/// Thrusts in a direction and swings back, `vibrato` times over, the more to the other side the higher `elasticity`
/// is (up to 1). Ends where it began. `show` gets the distance from there.
Tween Punch(SceneObject& owner, Vector3 strength, float seconds, int vibrato, float elasticity,
            std::function<void(Vector3)> show);
Tween PunchPosition(SceneObject& object, Vector3 strength, float seconds, int vibrato = 10, float elasticity = 1);
Tween PunchScale(SceneObject& object, Vector2 strength, float seconds, int vibrato = 10, float elasticity = 1);

/// Jerks about, `vibrato` times. `randomness` is by how many degrees each jerk may leave the line of the one before.
Tween Shake(SceneObject& owner, Vector3 strength, float seconds, int vibrato, float randomness, bool fadesOut,
            std::function<void(Vector3)> show);

namespace tweens {

/// The colour of a component, which has either a field or a pair of functions for it.
template <class Component>
Color ColorOf(const Component& component) {
    if constexpr (requires { component.color; }) {
        return component.color;
    } else {
        return component.GetColor();
    }
}

template <class Component>
void Paint(Component& component, const Color& color) {
    if constexpr (requires { component.color = color; }) {
        component.color = color;
    } else {
        component.SetColor(color);
    }
}

template <class Component>
float AlphaOf(const Component& component) {
    if constexpr (requires { component.alpha; }) {
        return component.alpha;
    } else {
        return ColorOf(component).a;
    }
}

template <class Component>
void SetAlpha(Component& component, float alpha) {
    if constexpr (requires { component.alpha = alpha; }) {
        component.alpha = alpha;
    } else {
        Paint(component, ColorOf(component).WithAlpha(alpha));
    }
}

}  // namespace tweens

template <class Component>
Tween ColorTo(Component& component, const Color& color, float seconds) {
    Tween tween(
        component.scene,
        [&component] {
            const Color now = tweens::ColorOf(component);
            return Tween::Values{now.r, now.g, now.b, now.a};
        },
        [&component](const Tween::Values& now) {
            tweens::Paint(component, Color{now[0], now[1], now[2], now[3]});
        },
        {color.r, color.g, color.b, color.a}, seconds);
    return tween.SetTarget(component);
}

/// Only its opacity, whatever its colour becomes meanwhile. An `ElementGroup` fades with all that lies below it.
template <class Component>
Tween FadeTo(Component& component, float alpha, float seconds) {
    Tween tween(
        component.scene, [&component] { return Tween::Values{tweens::AlphaOf(component)}; },
        [&component](const Tween::Values& now) { tweens::SetAlpha(component, now[0]); }, {alpha}, seconds);
    return tween.SetTarget(component);
}

/// Lets a sprite or figure light up, and fade back to its own colours.
template <class Component>
Tween Flash(Component& component, const Color& color, float seconds) {
    component.flash = color;
    Tween tween(
        component.scene, [color] { return Tween::Values{color.a}; },
        [&component, color](const Tween::Values& now) { component.flash = color.WithAlpha(now[0]); }, {0}, seconds);
    return tween.SetTarget(component);
}

// All tweens that move this object or one of its components, also those within sequences, and all sequences that were
// made for it.

void KillTweens(const SceneObject& object);
void CompleteTweens(const SceneObject& object);
void KillTweens(const Component& component);
void CompleteTweens(const Component& component);

}  // namespace zandrel
