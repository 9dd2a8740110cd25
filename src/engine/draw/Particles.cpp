/*
 * Moves, makes and draws short-lived sprites. Each OnAnimate first ages the particles and removes
 * those whose time is up, then moves the rest, and only then emits, so new ones are first moved a
 * frame later. When nothing lives and nothing more is to come, it raises Ended once. Positions are
 * kept in the world or in the object's space, depending on `staysInWorld`, which MakeOne, Bounds
 * and Draw have to read alike.
 */
#include "engine/draw/Particles.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "engine/draw/QuadList.h"
#include "engine/draw/SpriteDrawing.h"
#include "engine/scene/Scene.h"

namespace zandrel {

// Nothing is made here: clearing `begun` makes the burst due in the next OnAnimate.
void Particles::Play() {
    emits = true;
    hasBegun = true;
    begun = false;
    playedFor = 0;
    owed = 0;
}

void Particles::Emit(int number) {
    for (int made = 0; made < number; ++made)
        MakeOne();
}

void Particles::OnAnimate() {
    const float seconds = scene.time.delta * playbackSpeed;
    std::erase_if(living, [seconds](Particle& particle) { return (particle.age += seconds) >= particle.lifetime; });
    for (Particle& particle : living) {
        particle.velocity += acceleration * seconds;
        particle.position += particle.velocity * seconds;
        particle.rotation += particle.spin * seconds;
    }
    if (emits) EmitOverTime(seconds);
    if (!hasBegun || IsAlive()) return;
    // Cleared before the signal, so that a handler that calls Play begins a run whose own end is
    // told again.
    hasBegun = false;
    Ended.Raise();
    if (endsObject) object.Destroy();
}

void Particles::EmitOverTime(float seconds) {
    // Counts as begun even while closed, so a burst that falls into that time is left out and not
    // made up for on opening.
    const bool begins = !std::exchange(begun, true);
    if (isOpen) {
        if (begins) Emit(burst);
        // At a rate of 10 and frames of 0.016 seconds, 0.16 is added each time, and the first
        // particle comes in the seventh frame, with 0.12 left over. The limit keeps a very long
        // frame from running the loop more often than particles may live.
        owed = std::min(owed + rate * seconds, static_cast<float>(most));
        for (; owed >= 1; --owed)
            MakeOne();
    }
    playedFor += seconds;
    if (playedFor < duration) return;
    playedFor = 0;
    // A looping run gives its burst again in the next frame.
    begun = false;
    emits = loops;
}

float Particles::Choose(const Span& span) const {
    return span.from == span.to ? span.from : scene.random.Float(span.from, span.to);
}

void Particles::MakeOne() {
    if (living.size() >= most) return;
    Vector2 place;
    float angle = Choose(direction);
    if (shape == Shape::BOX) {
        place.x = scene.random.Float(-0.5F, 0.5F) * shapeSize.x;
        place.y = scene.random.Float(-0.5F, 0.5F) * shapeSize.y;
    }
    Vector2 way{std::cos(angle * std::numbers::pi_v<float> / 180), std::sin(angle * std::numbers::pi_v<float> / 180)};
    if (shape == Shape::CIRCLE) {
        // The root spreads them evenly over the disc.
        place = way * shapeSize * (std::sqrt(scene.random.Float()) / 2);
    }
    Particle particle{};
    particle.size = Choose(size);
    if (staysInWorld) {
        const Placement& world = transform.World();
        place = world * place;
        // Normalizing takes the object's scale out of the direction, so the speed stays in world
        // units.
        way = world.Direction(way).Normalized();
        particle.size *= std::abs(transform.Scale().x);
    }
    particle.position = place;
    particle.velocity = way * Choose(speed);
    particle.rotation = Choose(rotation);
    particle.spin = Choose(spin);
    particle.lifetime = Choose(lifetime);
    particle.color = color;
    living.push_back(particle);
    // Set here too, so that particles made by Emit without Play also lead to Ended.
    hasBegun = true;
}

Rectangle Particles::Bounds() const {
    if (living.empty() || !sprite) return {};
    Vector2 low = living.front().position;
    Vector2 high = low;
    float largest = 0;
    for (const Particle& particle : living) {
        low = {std::min(low.x, particle.position.x), std::min(low.y, particle.position.y)};
        high = {std::max(high.x, particle.position.x), std::max(high.y, particle.position.y)};
        largest = std::max(largest, particle.size);
    }
    const Rectangle around = Rectangle::Between(low, high).Grown(largest);
    return staysInWorld ? around : transform.World().Bounds(around);
}

void Particles::Draw(QuadList& quads) const {
    for (const Particle& particle : living) {
        const float t = particle.age / particle.lifetime;
        const float shown = particle.size * sizeOverLife.At(t);
        Pigment tint = particle.color * colorOverLife.At(t);
        if (glows) tint.a = 0;
        const Placement own = Placement::Of(particle.position, particle.rotation, {shown, shown});
        // Bounds is empty without a sprite and the Painter leaves out what has empty bounds, so
        // there is a sprite to draw here.
        DrawSprite(quads, staysInWorld ? own : transform.World() * own, {-0.5F, -0.5F, 1, 1}, *sprite, tint);
    }
}

}  // namespace zandrel
