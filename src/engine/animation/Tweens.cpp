/*
 * Makes the ready tweens for objects: each gives Tween one function that reads a start and one
 * that writes the values of a frame. Move does this for properties of an object, Change for a free
 * number. Punch and Shake leave start and goal at zero and let a path work out an offset from
 * rest, which their `show` receives. Those made for an object aim at it, which is also how the
 * functions at the end find them.
 */
#include "engine/animation/Tweens.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "engine/animation/TweenList.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Scene.h"

namespace zandrel {
namespace {

using Values = Tween::Values;

constexpr float PI = std::numbers::pi_v<float>;

// The fourth number stays 0 in both start and goal, so it takes no part.
Values ValuesOf(Vector3 v) {
    return {v.x, v.y, v.z};
}
Values ValuesOf(Vector2 v) {
    return {v.x, v.y};
}
Vector3 PlaceOf(const Values& values) {
    return {values[0], values[1], values[2]};
}

/// Reads and writes something of the object.
template <class Get, class Set>
Tween Move(SceneObject& object, const Values& to, float seconds, Get get, Set set) {
    // Both functions hold the object by reference. They rely on the target set below, which stops
    // the tween once the object is gone.
    Tween tween(
        object.scene, [&object, get] { return get(object); }, [&object, set](const Values& now) { set(object, now); },
        to, seconds);
    return tween.SetTarget(object);
}

/// A number between -1 and 1 that looks random, always the same for the same seed.
float Noise(std::uint64_t seed) {
    // A new generator for each call, so the result depends on the seed alone and not on earlier
    // calls.
    return Random(seed).Float(-1, 1);
}

/// The direction of a jerk: back and forth along a line that wanders.
Vector2 JerkOf(std::uint64_t seed, int number, float randomness) {
    // Adds up all turns from the first jerk on, so that a number gives the same direction in every
    // frame. Each turn is half a circle, give or take `randomness` degrees: with 0 the jerks stay
    // on one line, with 90 a turn lies between 90 and 270 degrees.
    float angle = Noise(seed) * PI;
    for (int jerk = 1; jerk <= number; ++jerk) {
        angle += PI + Noise(seed + static_cast<std::uint64_t>(jerk)) * randomness * PI / 180;
    }
    return {std::cos(angle), std::sin(angle)};
}

}  // namespace

Tween MoveTo(SceneObject& object, Vector3 position, float seconds) {
    return Move(
        object, ValuesOf(position), seconds, [](const SceneObject& o) { return ValuesOf(o.transform.Position()); },
        [](SceneObject& o, const Values& now) { o.transform.SetPosition(PlaceOf(now)); });
}

Tween MoveLocalTo(SceneObject& object, Vector3 position, float seconds) {
    return Move(
        object, ValuesOf(position), seconds, [](const SceneObject& o) { return ValuesOf(o.transform.LocalPosition()); },
        [](SceneObject& o, const Values& now) { o.transform.SetLocalPosition(PlaceOf(now)); });
}

Tween MoveLocalXTo(SceneObject& object, float x, float seconds) {
    return Move(
        object, {x}, seconds, [](const SceneObject& o) { return Values{o.transform.LocalPosition().x}; },
        [](SceneObject& o, const Values& now) {
            // Read anew in every frame, so that only x is overwritten. A tween of y can run at the
            // same time.
            Vector3 place = o.transform.LocalPosition();
            place.x = now[0];
            o.transform.SetLocalPosition(place);
        });
}

Tween MoveLocalYTo(SceneObject& object, float y, float seconds) {
    return Move(
        object, {y}, seconds, [](const SceneObject& o) { return Values{o.transform.LocalPosition().y}; },
        [](SceneObject& o, const Values& now) {
            Vector3 place = o.transform.LocalPosition();
            place.y = now[0];
            o.transform.SetLocalPosition(place);
        });
}

Tween MoveAnchoredTo(SceneObject& object, Vector2 position, float seconds) {
    return Move(
        object, ValuesOf(position), seconds, [](SceneObject& o) { return ValuesOf(o.Rect().AnchoredPosition()); },
        [](SceneObject& o, const Values& now) {
            o.Rect().SetAnchoredPosition({now[0], now[1]});
        });
}

Tween MoveAnchoredXTo(SceneObject& object, float x, float seconds) {
    return Move(
        object, {x}, seconds, [](SceneObject& o) { return Values{o.Rect().AnchoredPosition().x}; },
        [](SceneObject& o, const Values& now) {
            // Takes the present y along, so that other changes to it survive.
            o.Rect().SetAnchoredPosition({now[0], o.Rect().AnchoredPosition().y});
        });
}

Tween MoveAnchoredYTo(SceneObject& object, float y, float seconds) {
    return Move(
        object, {y}, seconds, [](SceneObject& o) { return Values{o.Rect().AnchoredPosition().y}; },
        [](SceneObject& o, const Values& now) {
            o.Rect().SetAnchoredPosition({o.Rect().AnchoredPosition().x, now[0]});
        });
}

Tween ScaleTo(SceneObject& object, Vector2 scale, float seconds) {
    return Move(
        object, ValuesOf(scale), seconds, [](const SceneObject& o) { return ValuesOf(o.transform.LocalScale()); },
        [](SceneObject& o, const Values& now) {
            o.transform.SetLocalScale({now[0], now[1]});
        });
}

Tween ScaleTo(SceneObject& object, float scale, float seconds) {
    // The braces make a Vector2, which chooses the overload above and not this one again.
    return ScaleTo(object, {scale, scale}, seconds);
}

Tween RotateTo(SceneObject& object, float degrees, float seconds) {
    // The angle is mixed as a plain number and does not look for the shorter way: from 350 to 10
    // it turns back by 340 degrees, and from 0 to 720 it turns twice.
    return Move(
        object, {degrees}, seconds, [](const SceneObject& o) { return Values{o.transform.LocalRotation()}; },
        [](SceneObject& o, const Values& now) { o.transform.SetLocalRotation(now[0]); });
}

Tween Change(Scene& scene, float from, float to, float seconds, std::function<void(float)> show) {
    // The start is the given number, so nothing is read from outside. No target is set here, so
    // whatever `show` uses must last until the tween ends.
    return Tween(
        scene, [from] { return Values{from}; }, [show = std::move(show)](const Values& now) { show(now[0]); }, {to},
        seconds);
}

Tween Change(SceneObject& owner, float from, float to, float seconds, std::function<void(float)> show) {
    // The target makes it end with the owner, unlike the version for a scene.
    return Change(owner.scene, from, to, seconds, std::move(show)).SetTarget(owner);
}

Tween Punch(SceneObject& owner, Vector3 strength, float seconds, int vibrato, float elasticity,
            std::function<void(Vector3)> show) {
    // Start and goal are both zero, so the path below alone decides what is shown.
    Tween tween(
        owner.scene, [] { return Values{}; }, [show = std::move(show)](const Values& now) { show(PlaceOf(now)); }, {},
        seconds);
    tween.SetPath([strength, vibrato, elasticity](const Values&, const Values&, float t) {
        if (t >= 1) return Values{};
        // One thrust, then one swing for each vibration, ever weaker.
        const float wave = std::sin(PI * t * static_cast<float>(1 + std::max(vibrato, 0)));
        // With a `vibrato` of 3 there are four half waves, each a quarter of the time. At 0.125
        // the wave is 1 and 0.875 of the strength is left; at 0.375 it is -1, and an `elasticity`
        // of 0.5 makes that -0.3125.
        return ValuesOf(strength * (wave * (1 - t) * (wave < 0 ? elasticity : 1)));
    });
    return tween.SetTarget(owner);
}

Tween PunchPosition(SceneObject& object, Vector3 strength, float seconds, int vibrato, float elasticity) {
    // Only what the last frame added is taken back, so that the object can move meanwhile.
    return Punch(object, strength, seconds, vibrato, elasticity, [&object, added = Vector3()](Vector3 now) mutable {
        object.transform.SetLocalPosition(object.transform.LocalPosition() + (now - added));
        // Remembered for the next frame: after an offset of 2, one of 3 adds only 1. The closing
        // zero takes the rest back, while a kill on the way leaves the last offset in place.
        added = now;
    });
}

Tween PunchScale(SceneObject& object, Vector2 strength, float seconds, int vibrato, float elasticity) {
    return Punch(object, strength, seconds, vibrato, elasticity, [&object, added = Vector2()](Vector3 now) mutable {
        // Adds just the change since the last frame, as PunchPosition does, so that another tween
        // may scale the object meanwhile.
        object.transform.SetLocalScale(object.transform.LocalScale() + (now.Flat() - added));
        added = now.Flat();
    });
}

Tween Shake(SceneObject& owner, Vector3 strength, float seconds, int vibrato, float randomness, bool fadesOut,
            std::function<void(Vector3)> show) {
    Tween tween(
        owner.scene, [] { return Values{}; }, [show = std::move(show)](const Values& now) { show(PlaceOf(now)); }, {},
        seconds);
    // Drawn once and copied into the path, so that every frame of this shake works with the same
    // row of jerks.
    const std::uint64_t seed = owner.scene.random.Bits();
    tween.SetPath([=](const Values&, const Values&, float t) {
        // Without this, a shake that does not fade would stop away from its resting place.
        if (t >= 1) return Values{};
        // With a `vibrato` of 10, a `t` of 0.25 gives 2.5: half of the way from jerk 1 to jerk 2.
        // At least one jerk is made, even for 0 or less.
        const float jerks = t * static_cast<float>(std::max(vibrato, 1));
        const auto number = static_cast<int>(jerks);
        // From one jerk to the next; the first one starts from rest.
        const Vector2 before = number == 0 ? Vector2() : JerkOf(seed, number - 1, randomness);
        const Vector2 direction = before + (JerkOf(seed, number, randomness) - before) * (jerks - std::floor(jerks));
        const float left = fadesOut ? 1 - t : 1;
        // A direction has two parts only, so z swings in step with x, by its own strength.
        return Values{direction.x * strength.x * left, direction.y * strength.y * left,
                      direction.x * strength.z * left};
    });
    return tween.SetTarget(owner);
}

void KillTweens(const SceneObject& object) {
    // Reaches the tweens of its components too, because aiming at a component also aims at its
    // object. Callbacks for completion are not called.
    object.scene.tweens.EndFor(object, false);
}

void CompleteTweens(const SceneObject& object) {
    // Jumps to the end values and calls the callbacks; what has no end merely stops.
    object.scene.tweens.EndFor(object, true);
}

void KillTweens(const Component& component) {
    // Leaves alone what aims at the object itself or at its other components.
    component.scene.tweens.EndFor(component, false);
}

void CompleteTweens(const Component& component) {
    component.scene.tweens.EndFor(component, true);
}

}  // namespace zandrel
