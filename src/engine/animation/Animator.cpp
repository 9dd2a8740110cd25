/*
 * Plays one clip at a time on an object. `Play` chooses the clip and sets the time to 0,
 * `OnAnimate` moves the time on, `Show` turns it into a picture or pose, and `NoticeEnd` compares
 * the times before and after to raise `Ended`. `current` points into the clips of the shared set,
 * so it is valid only as long as `set` keeps that set alive.
 */
#include "engine/animation/Animator.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/draw/SpriteHolder.h"
#include "engine/scene/Scene.h"

namespace zandrel {

const AnimationClip* AnimationSet::Find(std::string_view clip) const {
    const auto place = std::find_if(clips.begin(), clips.end(), [&](const AnimationClip& c) { return c.name == clip; });
    return place == clips.end() ? nullptr : &*place;
}

void Animator::OnCreated() {
    // A clip chosen before this call is kept, with its time, instead of the first one.
    if (current) {
        Show();
    } else if (set && !set->clips.empty()) {
        Play(set->clips.front().name);
    }
}

void Animator::SetSet(std::shared_ptr<const AnimationSet> newSet) {
    set = std::move(newSet);
    // It points into the old set, which may be gone by now.
    current = nullptr;
    trigger.clear();
    if (set && !set->clips.empty()) Play(set->clips.front().name);
}

bool Animator::Play(std::string_view clip) {
    const AnimationClip* found = set ? set->Find(clip) : nullptr;
    // An unknown name leaves the current clip playing.
    if (!found) return false;
    current = found;
    time = 0;
    hasEnded = false;
    Show();
    return true;
}

bool Animator::TryPlay(std::string_view clip) {
    return !Refuses(clip) && Play(clip);
}

bool Animator::Refuses(std::string_view clip) const {
    const AnimationClip* found = set ? set->Find(clip) : nullptr;
    // While a clip of weight 2 is held, another of 2 is refused and one of 3 is not. An unknown
    // name weighs 0.
    return IsHeld() && (found ? found->weight : 0) <= current->weight;
}

void Animator::ResetTrigger(std::string_view clip) {
    if (trigger == clip) trigger.clear();
}

float Animator::NormalizedTime() const {
    return current ? static_cast<float>(time / current->Length()) : 0;
}

void Animator::SetNormalizedTime(float newTime) {
    if (!current) return;
    // Moves only the time: `hasEnded` stays, and `Ended` is not raised.
    time = newTime * current->Length();
    Show();
}

void Animator::OnAnimate() {
    // The trigger is emptied before it is tried, so an unknown name is dropped and the current
    // clip goes on in this same call.
    if (!trigger.empty() && Play(std::exchange(trigger, {}))) return;
    if (!current || speed == 0) return;
    const double before = std::exchange(time, time + scene.time.delta * speed);
    Show();
    NoticeEnd(before);
}

// Whoever hears of it may play something else at once.
void Animator::NoticeEnd(double before) {
    // Keeps the divisions below from dividing by 0.
    const double length = std::max(current->Length(), 1e-3F);
    const bool isForward = speed > 0;
    // With a length of 2, going from 1.9 to 2.1 takes the floor from 0 to 1: a pass is over.
    // Backwards, 0.1 to -0.1 takes the ceiling from 1 to 0. A step across several passes still
    // raises `Ended` once.
    const bool isLoopOver = isForward ? std::floor(time / length) > std::floor(before / length)
                                      : std::ceil(time / length) < std::ceil(before / length);
    const bool isOver = current->loops ? isLoopOver : !hasEnded && (isForward ? time >= length : time <= 0);
    if (!isOver) return;
    // Set before the raise, so that a listener's `TryPlay` is not held back and the reset in
    // `Play` is not overwritten.
    hasEnded = true;
    Ended.Raise();
}

SpriteHolder* Animator::FindHolder() {
    // While none is found, each call searches again, so a holder added later is noticed.
    if (!holderItself) {
        holder = object.Find<SpriteHolder>();
        holderItself = dynamic_cast<Component*>(holder);
    }
    return holder;
}

void Animator::Show() {
    const float length = std::max(current->Length(), 1e-3F);
    float shown = static_cast<float>(current->loops ? std::fmod(time, length) : std::clamp<double>(time, 0, length));
    // `fmod` keeps the sign: -0.5 in a clip of length 2 becomes 1.5.
    if (shown < 0) shown += length;  // backwards
    if (SpriteHolder* shownBy = current->frames.empty() ? nullptr : FindHolder()) {
        const auto frame = static_cast<std::size_t>(shown * current->framesPerSecond);
        // A clip at its very end would give one index too many: 0.5 seconds at 12 per second is 6,
        // but six frames end at 5.
        shownBy->ShowSprite(current->frames[std::min(frame, current->frames.size() - 1)]);
    }
    if (current->pose) current->pose(object, shown);
}

}  // namespace zandrel
