/*
 * Plays tweens and calls at set times on one clock. Sequence is a handle whose copies share one
 * SequenceState, which the scene's TweenList moves on through MoveTo. The adding methods work out
 * a start from `length` and `lastAppended`, and Add sorts the step in; MoveTo then begins what is
 * due and moves the tweens begun so far. Setting and adding need a sequence made for an object or
 * a scene, since a default one has no state.
 */
#include "engine/animation/Sequence.h"

#include <algorithm>

#include "engine/animation/SequenceState.h"
#include "engine/animation/TweenList.h"
#include "engine/animation/TweenState.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

Sequence::Sequence(SceneObject& owner) : Sequence(owner.scene) {
    state->Aim(owner);
}

Sequence::Sequence(Scene& scene) : state(std::make_shared<SequenceState>()) {
    scene.tweens.Add(state, scene.time.frame);
}

Sequence& Sequence::SetDelay(float seconds) {
    state->delay = std::max(seconds, 0.0F);
    return *this;
}

Sequence& Sequence::Append(const Tween& tween) {
    state->lastAppended = state->length;
    return Join(tween);
}

Sequence& Sequence::Join(const Tween& tween) {
    state->Add({state->lastAppended, tween.state, nullptr});
    return *this;
}

Sequence& Sequence::Insert(float seconds, const Tween& tween) {
    state->Add({seconds, tween.state, nullptr});
    return *this;
}

Sequence& Sequence::Wait(float seconds) {
    // A Join after this begins together with the pause. After 0.2 seconds of tweens, Wait(0.5F)
    // lets a Join start at 0.2 and an Append at 0.7.
    state->lastAppended = state->length;
    state->length += std::max(seconds, 0.0F);
    return *this;
}

Sequence& Sequence::Call(std::function<void()> step) {
    state->lastAppended = state->length;
    state->Add({state->length, nullptr, std::move(step)});
    return *this;
}

Sequence& Sequence::InsertCall(float seconds, std::function<void()> step) {
    state->Add({seconds, nullptr, std::move(step)});
    return *this;
}

Sequence& Sequence::OnComplete(std::function<void()> callback) {
    state->onComplete = std::move(callback);
    return *this;
}

float Sequence::Length() const {
    return state ? static_cast<float>(state->length) : 0;
}

bool Sequence::IsPlaying() const {
    return state && state->IsPlaying();
}

void Sequence::Kill() {
    if (state) state->Kill();
}

void Sequence::Complete() {
    // The copy keeps the state alive while callbacks run, even if one of them drops this sequence.
    if (const auto kept = state; kept && kept->IsPlaying()) kept->Complete();
}

RoutineWait Sequence::operator co_await() const {
    return Until([kept = state] { return !kept || !kept->IsPlaying(); });
}

void SequenceState::Add(Step step) {
    // The TweenList lets go of a tween marked so, which leaves the sequence alone to move it.
    if (step.tween) step.tween->inSequence = true;
    length = std::max(length, step.start + (step.tween ? step.tween->Length() : 0));
    // What comes too late for its time is done next.
    const auto place = std::upper_bound(steps.begin() + static_cast<std::ptrdiff_t>(next), steps.end(), step.start,
                                        [](double start, const Step& other) { return start < other.start; });
    steps.insert(place, std::move(step));
}

// With tweens at 0 and 0.2 and a call at 0.5, a single frame from 0.1 to 1 moves the tweens to
// 0.2, then to 0.5, makes the call, and moves them on to 1.
void SequenceState::MoveTo(double seconds) {
    const double goal = seconds - delay;
    if (goal < 0) return;
    // From one beginning to the next, so that everything happens in its order however long a frame takes.
    while (IsPlaying() && next < steps.size() && steps[next].start <= goal) {
        const std::size_t begun = next++;
        // A step added late may start before `now`; taking the greater keeps the other tweens from
        // running backwards.
        MoveTweens(std::max(now, steps[begun].start));
        // Copied, because the call may add steps and so move the contents of `steps`.
        const auto call = steps[begun].call;
        if (call && IsPlaying()) call();
    }
    MoveTweens(goal);
    // Asked only after the move, as callbacks may have killed the sequence or added to it.
    if (!IsPlaying() || next < steps.size() || goal < length) return;
    KillTweens();  // those without an end
    End();
}

void SequenceState::MoveTweens(double seconds) {
    now = seconds;
    for (std::size_t place = 0; place < next && IsPlaying(); ++place) {
        const std::shared_ptr<TweenState> tween = steps[place].tween;
        if (tween && tween->IsPlaying()) tween->MoveTo(seconds - steps[place].start);
    }
}

void SequenceState::Complete() {
    // Steps may add further ones.
    while (IsPlaying())
        MoveTo(length + delay);
}

void SequenceState::Kill() {
    Playback::Kill();
    KillTweens();
}

void SequenceState::KillTweens() {
    for (const Step& step : steps) {
        if (step.tween) step.tween->Kill();
    }
}

void SequenceState::EndFor(const Referable& target, bool complete) {
    Playback::EndFor(target, complete);
    for (std::size_t place = 0; place < steps.size() && IsPlaying(); ++place) {
        const std::shared_ptr<TweenState> tween = steps[place].tween;
        if (tween) tween->EndFor(target, complete);
    }
}

}  // namespace zandrel
