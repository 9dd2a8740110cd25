/*
 * Fills a gallery page with six cards, and sets up on the stage of each an effect made of
 * particles, partly with sprites as scenery. Every Show function takes its emitters from
 * AddParticles and then writes just the fields its effect needs, leaving the others at their
 * defaults. Two numbers in braces are the bounds of a range, and the lists over life pair a share
 * of the lifetime, from 0 to 1, with a value. Once the page is built, the one piece of code here
 * that still runs is the callback that moves the comet.
 */
#include <cmath>
#include <numbers>

#include "Cards.h"
#include "Pages.h"
#include "engine/animation/Tweens.h"
#include "engine/draw/Particles.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Scene.h"

namespace zandrel {
namespace {

// The emitter gets a child object of its own, so that it can be placed, and in ShowTrail moved,
// without touching the stage. The reference leads to the component on that child, and the callers
// finish the setup through it.
Particles& AddParticles(SceneObject& stage, std::string_view picture, Vector2 position) {
    SceneObject& made = stage.Child("Particles");
    made.transform.SetLocalPosition(position);
    auto& particles = made.Add<Particles>();
    particles.sprite = stage.scene.sprites.Find(picture);
    particles.SetLayer("Exhibits");
    return particles;
}

void ShowFire(SceneObject& stage) {
    AddSprite(stage, "world/campfire", {0, -1});
    Particles& smoke = AddParticles(stage, "effects/puff", {0, 0});
    // Angles are degrees, anticlockwise from the right: 80 to 100 is a narrow cone around straight
    // up, and the 250 to 290 of the leaves is one around straight down.
    smoke.direction = {80, 100};
    smoke.lifetime = {1, 1.3F};
    smoke.rate = 5;
    smoke.size = {0.4F, 0.6F};
    smoke.sizeOverLife = {{0, 0.5F}, {1, 1.6F}};
    // Alpha starts and ends at 0, so a puff neither pops up nor vanishes at a stroke. It is
    // densest after a fifth of its life.
    smoke.colorOverLife = {
        {0, Color::Hex(0x404858, 0)}, {0.2F, Color::Hex(0x404858, 0.6F)}, {1, Color::Hex(0x404858, 0)}};

    Particles& flames = AddParticles(stage, "effects/glow", {0, -0.8F});
    flames.shape = Particles::Shape::BOX;
    flames.shapeSize = {0.6F, 0.1F};
    flames.direction = {80, 100};
    flames.speed = {0.9F, 1.5F};
    flames.lifetime = {0.5F, 0.9F};
    flames.rate = 45;
    flames.size = {0.5F, 0.8F};
    flames.sizeOverLife = {{0, 1}, {1, 0.2F}};
    flames.colorOverLife = {
        {0, Color::Hex(0xFFA030, 0.7F)}, {0.5F, Color::Hex(0xFF5A1C, 0.7F)}, {1, Color::Hex(0x801010, 0)}};
    flames.glows = true;
}

/// Out of the whole width of the sky, and each turning in its own way.
void ShowLeaves(SceneObject& stage) {
    AddSprite(stage, "world/tree", {-1, -1.1F});
    AddSprite(stage, "world/tree", {1.2F, -0.8F});
    Particles& leaves = AddParticles(stage, "effects/leaf", {0, 1.4F});
    leaves.shape = Particles::Shape::BOX;
    leaves.shapeSize = {5, 0.1F};
    leaves.direction = {250, 290};
    leaves.speed = {0.6F, 1};
    leaves.spin = {-180, 180};
    leaves.rotation = {0, 360};
    // Sets how far the leaves get: at a speed of 0.6 to 1 they fall between 1.6 and 2.6 units from
    // their start at 1.4, which takes them past the crowns of the trees.
    leaves.lifetime = 2.6F;
    leaves.size = {0.2F, 0.32F};
    leaves.rate = 7;
    leaves.colorOverLife = {{0, Color::Hex(0xFFB030, 0)},
                            {0.1F, Color::Hex(0xFFB030)},
                            {0.8F, Color::Hex(0xF06A30)},
                            {1, Color::Hex(0xF06A30, 0)}};
}

/// Away from the middle of a circle.
void ShowHealing(SceneObject& stage) {
    AddSprite(stage, "world/knight", {0, -0.5F});
    Particles& sparks = AddParticles(stage, "effects/spark", {0, -0.4F});
    sparks.shape = Particles::Shape::CIRCLE;
    sparks.shapeSize = {1.6F, 0.8F};
    sparks.speed = {0.1F, 0.3F};
    // The push upwards soon outweighs the slow start. After 0.8 seconds it has added 0.96 to a
    // speed of at most 0.3, so sparks that set out downwards rise as well.
    sparks.acceleration = {0, 1.2F};
    sparks.lifetime = {0.8F, 1.4F};
    sparks.size = {0.2F, 0.4F};
    sparks.sizeOverLife = {{0, 0}, {0.3F, 1}, {1, 0}};
    sparks.color = Color::Hex(0xB8FF6A);
    sparks.rate = 24;
}

void ShowBurst(SceneObject& stage) {
    AddSprite(stage, "world/chest-open", {0, -0.8F});
    Particles& coins = AddParticles(stage, "world/coin", {0, -0.2F});
    // No steady stream: coins come in bursts of 14 alone. The duration of 1.5 is longer than the
    // longest life of 1, so the coins of one burst are gone before another begins.
    coins.rate = 0;
    coins.burst = 14;
    coins.duration = 1.5F;
    coins.direction = {60, 120};
    coins.speed = {2.5F, 4};
    // Strong enough that each coin is seen falling: the fastest one, at 4 straight up, turns after
    // 4 / 7 = 0.57 seconds, and the shortest life is 0.7.
    coins.acceleration = {0, -7};
    coins.lifetime = {0.7F, 1};
    coins.spin = {-360, 360};
    coins.size = {0.3F, 0.45F};
    // Coins stay opaque until four fifths of their life are over, then fade. Without the second
    // key they would disappear in full colour.
    coins.colorOverLife = {{0.8F, WHITE}, {1, WHITE.WithAlpha(0)}};
}

void ShowPoison(SceneObject& stage) {
    for (const float x : {-1.6F, 0.0F, 1.6F})
        AddSprite(stage, "world/pine", {x, -1});
    Particles& fog = AddParticles(stage, "effects/puff", {0, -0.4F});
    // Puts the fog in front of the pines instead of leaving that to the heights at which they
    // stand.
    fog.SetOrder(1);
    fog.shape = Particles::Shape::BOX;
    fog.shapeSize = {4, 1.8F};
    // Sideways, to the right. At no more than 0.3 for 3 seconds a puff drifts less than one unit,
    // so the fog stays about where its box is.
    fog.direction = 0;
    fog.speed = {0.1F, 0.3F};
    fog.spin = {-20, 20};
    fog.rotation = {0, 360};
    fog.lifetime = {2, 3};
    fog.size = {1, 1.8F};
    fog.rate = 14;
    fog.colorOverLife = {
        {0, Color::Hex(0x9A4FD0, 0)}, {0.5F, Color::Hex(0x9A4FD0, 0.35F)}, {1, Color::Hex(0x6A3FB0, 0)}};
}

/// They stay in the world while their object moves on.
void ShowTrail(SceneObject& stage) {
    Particles& trail = AddParticles(stage, "effects/star", {0, 0});
    trail.speed = {0, 0.3F};
    trail.lifetime = {0.7F, 1};
    trail.rotation = {0, 360};
    trail.size = {0.25F, 0.5F};
    trail.sizeOverLife = {{0, 1}, {1, 0}};
    trail.colorOverLife = {{0, Color::Hex(0xFFD765, 0.6F)}, {0.4F, Color::Hex(0xFFB030)}, {1, Color::Hex(0xE8483F)}};
    trail.rate = 60;
    trail.glows = true;
    SceneObject& comet = trail.object;
    // A figure of eight lying on its side: angle 0 gives (2, 0), a quarter turn (0, 0), a half
    // turn (-2, 0), and three quarters cross the middle again. The full turn ends where it began,
    // so with an even pace the endless repeat shows no seam.
    Change(comet, 0, 2 * std::numbers::pi_v<float>, 3,
           [&comet](float angle) {
               comet.transform.SetLocalPosition({2 * std::cos(angle), std::sin(2 * angle)});
           })
        .SetEase(Ease::LINEAR)
        .SetLoops(Tween::ENDLESS);
}

}  // namespace

const Template PARTICLES_PAGE("Particles", [](SceneObject& page) {
    SceneObject& cards = AddCards(page, {400, 296});
    ShowFire(AddStage(AddCard(cards, "Fire that glows, and smoke"), NIGHT));
    ShowLeaves(AddStage(AddCard(cards, "Leaves out of a box")));
    ShowHealing(AddStage(AddCard(cards, "Sparks out of a circle"), NIGHT));
    ShowBurst(AddStage(AddCard(cards, "Bursts with weight")));
    ShowPoison(AddStage(AddCard(cards, "Fog that fades in and out")));
    ShowTrail(AddStage(AddCard(cards, "A trail that stays behind"), NIGHT));
});

}  // namespace zandrel
