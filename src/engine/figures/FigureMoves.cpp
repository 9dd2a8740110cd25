/*
 * Turns a time into a Pose for each thing a figure can do, and packs these functions into sets of
 * clips that differ in the attack alone. Each movement starts from a fresh Pose, so a limb it
 * doesn't mention is at rest, and it keeps nothing between calls. A clip brings its seconds to the
 * range from 0 to 1 and writes the result over the figure's whole pose. The sets are built once
 * and shared afterwards.
 */
#include "engine/figures/FigureMoves.h"

#include <algorithm>
#include <cmath>
#include <initializer_list>
#include <numbers>

#include "engine/figures/Figure.h"
#include "engine/scene/SceneObject.h"

// Each movement is a function of its own time, from 0 to 1.

namespace zandrel {

namespace {

using enum FigurePart;

constexpr float TURN = 2 * std::numbers::pi_v<float>;

struct Key {
    float time;
    float value;
};

/// From key to key, each time starting and ending softly.
float At(std::initializer_list<Key> keys, float time) {
    // The list needs at least one key, the times have to rise, and the first must not lie after
    // the time asked for, or before and key are the same and the share divides by zero.
    const Key* before = keys.begin();
    for (const Key& key : keys) {
        if (time < key.time) {
            const float share = (time - before->time) / (key.time - before->time);
            // The curve is level at both ends. From {0, 0} to {0.06, 9} at 0.03 the share is 0.5,
            // its weight 0.25 * 2 = 0.5 and the value 4.5.
            return before->value + (key.value - before->value) * share * share * (3 - 2 * share);
        }
        before = &key;
    }
    return before->value;
}

// Each sine runs through one full turn, so the end meets the start when the clip loops. The body
// gets narrower as it gets taller.
Pose Idle(float time) {
    Pose pose;
    const float breath = std::sin(time * TURN);
    pose[BODY].scale = {1 - 0.015F * breath, 1 + 0.03F * breath};
    pose[HEAD].shift = {0, 0.015F * breath};
    // The hands follow the breath by 0.6 and 0.9 radians, about 0.15 and 0.23 seconds in a clip of
    // 1.6.
    pose[HAND].shift = {0, 0.02F * std::sin(time * TURN - 0.6F)};
    pose[OFF_HAND].shift = {0, 0.02F * std::sin(time * TURN - 0.9F)};
    return pose;
}

/// The body rises with each step, or it would hide the feet.
Pose Walk(float time) {
    Pose pose;
    // The feet are half a cycle apart, so their sines have opposite signs and one is on the ground
    // while the other is lifted.
    const auto step = [&](FigurePart foot, float phase) {
        const float angle = (time + phase) * TURN;
        pose[foot].shift = {0.15F * std::cos(angle), std::max(0.0F, 0.12F * std::sin(angle))};
        pose[foot].turn = -24 * std::max(0.0F, std::sin(angle));
    };
    step(FOOT_NEAR, 0);
    step(FOOT_FAR, 0.5F);
    // The absolute value gives two rises in a cycle, one for each foot.
    const float bob = std::abs(std::sin(time * TURN));
    const float sway = std::sin(time * TURN);
    pose[BODY].shift = {0, 0.045F + 0.05F * bob};
    pose[BODY].turn = 4 * sway;
    pose[HEAD].shift = {0.02F, 0.045F + 0.07F * bob};
    pose[HEAD].turn = -4 * sway - 4;
    pose[HAND].shift = {-0.08F * std::cos(time * TURN), 0.045F + 0.05F * bob};
    pose[HAND].turn = 8 + 9 * std::cos(time * TURN);
    pose[OFF_HAND].shift = {0.07F * std::cos(time * TURN), 0.045F + 0.05F * bob};
    return pose;
}

// Walk is the same at 0 and at 1, so the cycle loops backwards as well.
Pose ReverseWalk(float time) {
    return Walk(1 - time);
}

/// The damage is there at once, so the blade must be, too.
Pose Slash(float time) {
    constexpr float RAISED = 0.06F;
    constexpr float STRUCK = 0.2F;
    constexpr float HELD = 0.6F;
    Pose pose;
    const float lean = At({{0, 0}, {RAISED, 9}, {STRUCK, -16}, {HELD, -10}, {1, 0}}, time);
    const float step = At({{0, 0}, {RAISED, -0.08F}, {STRUCK, 0.2F}, {HELD, 0.16F}, {1, 0}}, time);
    pose[BODY].turn = lean * 0.7F;
    pose[BODY].shift = {step * 0.6F, 0};
    pose[HEAD].turn = lean * 0.6F;
    pose[HEAD].shift = {step, -0.02F};
    pose[FOOT_FAR].shift = {At({{0, 0}, {RAISED, 0}, {STRUCK, 0.16F}, {HELD, 0.16F}, {1, 0}}, time), 0};
    pose[OFF_HAND].shift = {At({{0, 0}, {RAISED, 0.08F}, {STRUCK, -0.12F}, {HELD, -0.1F}, {1, 0}}, time), 0};
    // The blade has an angle of its own, whatever the arm does.
    const float blade = At({{0, 0}, {RAISED, 50}, {STRUCK, -95}, {HELD, -120}, {1, 0}}, time);
    pose[HAND].swing = At({{0, 0}, {RAISED, -40}, {STRUCK, 125}, {HELD, 110}, {1, 0}}, time);
    // The turn takes back what the swing adds, so that both together give the angle of the blade:
    // at STRUCK, 125 of swing and -220 of turn make -95.
    pose[HAND].turn = blade - pose[HAND].swing;
    pose[HAND].shift = {step, 0.03F};
    constexpr float SEEN_UNTIL = 0.45F;
    // Outside this span slash stays 0. Halfway, at 0.255, it is 0.195 / 0.39 = 0.5.
    if (time > RAISED && time < SEEN_UNTIL) pose.slash = (time - RAISED) / (SEEN_UNTIL - RAISED);
    return pose;
}

Pose Shoot(float time) {
    Pose pose;
    // The pull grows until 0.45, is let go within 0.05 and swings on to -0.3 as a recoil.
    const float pull = At({{0, 0}, {0.45F, 1}, {0.5F, 0}, {0.56F, -0.3F}, {1, 0}}, time);
    pose[BODY].turn = 5 * pull;
    pose[HEAD].turn = 4 * pull;
    pose[HEAD].shift = {-0.04F * pull, 0};
    pose[HAND].shift = {0.08F + 0.05F * pull, 0.06F};
    // The off hand comes back from 0.42 to 0.08 at full pull. The recoil is cut off here, or it
    // would push the hand beyond 0.42.
    pose[OFF_HAND].shift = {0.42F - 0.34F * std::max(0.0F, pull), 0.06F};
    return pose;
}

Pose Cast(float time) {
    Pose pose;
    // Above 0 the hands are lifted, below 0 the hand is flung forward: at -0.6 it is 0.3 ahead and
    // turned by -36 degrees.
    const float up = At({{0, 0}, {0.35F, 1}, {0.5F, -0.6F}, {0.7F, -0.5F}, {1, 0}}, time);
    pose[BODY].turn = 6 * up;
    pose[HEAD].turn = 8 * up;
    pose[HEAD].shift = {-0.05F * up, 0.03F * up};
    pose[HAND].shift = {std::max(0.0F, -up) * 0.5F, 0.22F * std::abs(up)};
    pose[HAND].turn = up > 0 ? 18 * up : 60 * up;
    pose[OFF_HAND].shift = {0.08F * up, 0.2F * std::max(0.0F, up)};
    return pose;
}

/// Bends down and reaches out.
Pose Collect(float time) {
    Pose pose;
    // Two keys with the value 1 keep the figure down from 0.35 to 0.6.
    const float down = At({{0, 0}, {0.35F, 1}, {0.6F, 1}, {1, 0}}, time);
    pose[BODY].turn = -14 * down;
    pose[BODY].scale = {1 + 0.05F * down, 1 - 0.08F * down};
    pose[HEAD].shift = {0.12F * down, -0.12F * down};
    pose[HEAD].turn = -12 * down;
    pose[HAND].shift = {0.3F * down, -0.14F * down};
    pose[HAND].turn = -50 * down;
    pose[OFF_HAND].shift = {0.12F * down, -0.12F * down};
    return pose;
}

/// Two strokes of a hammer.
Pose Build(float time) {
    Pose pose;
    const float blow = At({{0, 0}, {0.2F, -1}, {0.35F, 1}, {0.6F, -1}, {0.75F, 1}, {1, 0}}, time);
    pose[BODY].turn = -5 * blow;
    pose[HEAD].turn = -6 * blow;
    // The offsets of swing and turn cancel each other at both ends, 20 - 20. At a blow of 1, a
    // swing of 55 and a turn of -80 leave -25.
    pose[HAND].swing = 35 * blow + 20;
    pose[HAND].turn = -60 * blow - 20;
    return pose;
}

Pose Win(float time) {
    Pose pose;
    // Two hops in a cycle, with the feet on the ground at both ends, so that it loops.
    const float up = std::abs(std::sin(time * TURN));
    pose.whole.shift = {0, 0.35F * up};
    pose.whole.scale = {1 - 0.06F * up, 1 + 0.06F * up};
    pose[HAND].shift = {0, 0.3F};
    pose[HAND].turn = -12;
    pose[OFF_HAND].shift = {0.04F, 0.2F};
    return pose;
}

Pose Death(float time) {
    Pose pose;
    // Falls, bounces back to 80 degrees and comes to rest. The values at time 1 are those in which
    // the body stays lying.
    pose.whole.turn = At({{0, 0}, {0.5F, 88}, {0.62F, 80}, {0.75F, 88}, {1, 88}}, time);
    pose.whole.shift = {At({{0, 0}, {0.5F, 0.25F}, {1, 0.25F}}, time),
                        At({{0, 0}, {0.25F, 0.3F}, {0.5F, 0.14F}, {1, 0.14F}}, time)};
    pose[HAND].shift = {At({{0, 0}, {0.6F, -0.25F}, {1, -0.25F}}, time), 0};
    pose[HAND].turn = At({{0, 0}, {0.6F, 140}, {1, 140}}, time);
    return pose;
}

Pose Grown(float size) {
    Pose pose;
    pose.whole.scale = {size, size};
    return pose;
}

/// Comes out of nothing, a little too large at first.
Pose Appear(float time) {
    return Grown(At({{0, 0}, {0.7F, 1.12F}, {1, 1}}, time));
}

Pose Vanish(float time) {
    // Slow at first, then faster: after half the time 0.75 of the size is left.
    return Grown(1 - time * time);
}

Pose Gone(float /*time*/) {
    return Grown(0);
}

// What may interrupt what: everybody finishes what he does, unless he dies or the match is won.
constexpr int AT_ANY_TIME = 0;
constexpr int WORK = 1;
constexpr int DYING = 2;
constexpr int WINNING = 3;

// The figure is looked up in each call, so a clip is tied to no object and can be shared. Past the
// end the time stays at 1; nothing here starts it again, so for a loop the caller's time has to go
// back. The seconds must not be 0.
AnimationClip Clip(std::string name, float seconds, Pose (*move)(float), int weight, bool loops = false) {
    return {.name = std::move(name),
            .loops = loops,
            .pose = [move, seconds](SceneObject& object,
                                    float now) { object.Get<Figure>().pose = move(std::min(1.0F, now / seconds)); },
            .seconds = seconds,
            .weight = weight};
}

// The attack has to come with the name "Attack", as the rest is the same in each set. Throw uses
// the movement for casting whatever the attack is, and Summon looks like Appear.
std::shared_ptr<const AnimationSet> MakeMoves(std::string name, const AnimationClip& attack) {
    return std::make_shared<const AnimationSet>(AnimationSet{
        std::move(name),
        {Clip("Idle", 1.6F, Idle, AT_ANY_TIME, true), Clip("Walk", 0.5F, Walk, AT_ANY_TIME, true),
         Clip("ReverseWalk", 0.5F, ReverseWalk, AT_ANY_TIME, true), attack, Clip("Collect", 0.5F, Collect, WORK),
         Clip("Build", 0.5F, Build, WORK), Clip("Win", 1, Win, WINNING, true), Clip("Death", 0.8F, Death, DYING),
         Clip("Summon", 0.4F, Appear, WORK), Clip("Vanish", 0.4F, Vanish, WORK), Clip("Appear", 0.4F, Appear, WORK),
         Clip("Gone", 1, Gone, AT_ANY_TIME), Clip("Throw", 0.6F, Cast, WORK)}});
}

}  // namespace

// The first call builds all three sets, later ones only copy a pointer. SLASH leaves the switch
// for the last return, which also serves a value outside the enum.
std::shared_ptr<const AnimationSet> FigureMoves(Fighting fighting) {
    static const auto slashing = MakeMoves("Slashing", Clip("Attack", 0.5F, Slash, WORK));
    static const auto shooting = MakeMoves("Shooting", Clip("Attack", 0.6F, Shoot, WORK));
    static const auto casting = MakeMoves("Casting", Clip("Attack", 0.6F, Cast, WORK));
    switch (fighting) {
        case Fighting::SHOOT:
            return shooting;
        case Fighting::CAST:
            return casting;
        case Fighting::SLASH:
            break;
    }
    return slashing;
}

}  // namespace zandrel
