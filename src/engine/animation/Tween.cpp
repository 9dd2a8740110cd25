/*
 * Moves up to four numbers from where they are to a goal. Tween is a handle that fills in a shared
 * TweenState and enters it in the scene's TweenList, or leaves it to a Sequence. MoveTo waits for
 * the delay, lets Begin read the start once, and turns the time into a pass and a share of it;
 * Show makes the values from these and writes them. Settings therefore belong before the
 * beginning.
 */
#include "engine/animation/Tween.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/TweenList.h"
#include "engine/animation/TweenState.h"
#include "engine/scene/Scene.h"

namespace zandrel {

Tween::Tween(Scene& scene, std::function<Values()> get, std::function<void(const Values&)> set, Values to,
             float seconds)
    : state(std::make_shared<TweenState>()) {
    state->get = std::move(get);
    state->set = std::move(set);
    state->to = to;
    state->duration = std::max(seconds, 0.0F);
    scene.tweens.Add(state, scene.time.frame);
}

Tween& Tween::SetDelay(float seconds) {
    state->delay = std::max(seconds, 0.0F);
    return *this;
}

Tween& Tween::SetEase(Ease ease, float overshoot) {
    state->ease = ease;
    state->overshoot = overshoot;
    return *this;
}

Tween& Tween::SetLoops(int times, Loop loop) {
    state->loops = times;
    state->loop = loop;
    return *this;
}

Tween& Tween::SetRelative() {
    state->relative = true;
    return *this;
}

Tween& Tween::SetPath(Path path) {
    state->path = std::move(path);
    return *this;
}

Tween& Tween::OnStep(std::function<void()> callback) {
    state->onStep = std::move(callback);
    return *this;
}

Tween& Tween::OnComplete(std::function<void()> callback) {
    state->onComplete = std::move(callback);
    return *this;
}

Tween& Tween::SetTarget(SceneObject& target) {
    state->Aim(target);
    return *this;
}

Tween& Tween::SetTarget(Component& target) {
    state->Aim(target);
    return *this;
}

bool Tween::IsPlaying() const {
    return state && state->IsPlaying();
}

void Tween::Kill() {
    if (state) state->Kill();
}

void Tween::Complete() {
    if (const auto kept = state; kept && kept->IsPlaying()) kept->Complete();
}

RoutineWait Tween::operator co_await() const {
    return Until([kept = state] { return !kept || !kept->IsPlaying(); });
}

double TweenState::Length() const {
    // With a delay of 0.5, a duration of 2 and 3 loops this is 6.5. ENDLESS is -1 and counts as
    // one pass, so 2.5.
    return delay + static_cast<double>(duration) * std::abs(loops);
}

void TweenState::Begin() {
    begun = true;
    from = get();
    for (std::size_t place = 0; relative && place < to.size(); ++place)
        to[place] += from[place];
}

void TweenState::MoveTo(double seconds) {
    if (seconds < delay) return;
    if (!begun) Begin();
    // Goes through Complete, so that the exact end is shown even when a frame jumps past it.
    if (loops >= 0 && seconds >= Length()) return Complete();
    // Without a delay, 5 seconds at a duration of 2 are 2.5 passes: pass 2, half done. A duration
    // of 0 would divide by zero.
    const double passes = duration > 0 ? (seconds - delay) / duration : 0;
    const double pass = std::floor(passes);
    // The limit keeps the number within an int.
    Show(static_cast<int>(std::min(pass, 1e9)), static_cast<float>(passes - pass));
}

void TweenState::Complete() {
    if (loops < 0) return Kill();
    if (!begun) Begin();
    // Shows the end of the last pass, which for two passes of BACK_AND_FORTH is the start value.
    // With no loops nothing is written, but the callback still comes.
    if (loops > 0) Show(loops - 1, 1);
    if (IsPlaying()) End();
}

void TweenState::Show(int pass, float t) {
    if (loop == Loop::BACK_AND_FORTH && pass % 2 != 0) t = 1 - t;
    Tween::Values values;
    if (path) {
        values = path(from, to, t);
    } else {
        const float share = ApplyEase(ease, t, overshoot);
        for (std::size_t place = 0; place < to.size(); ++place) {
            values[place] = share == 1 ? to[place] : from[place] + (to[place] - from[place]) * share;
        }
    }
    if (loop == Loop::INCREMENTAL) {
        for (std::size_t place = 0; place < to.size(); ++place) {
            // From 0 to 10, pass 2 adds 20, so that half a linear pass gives 25.
            values[place] += (to[place] - from[place]) * static_cast<float>(pass);
        }
    }
    set(values);
    if (onStep && IsPlaying()) onStep();
}

}  // namespace zandrel
