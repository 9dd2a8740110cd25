#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "core/Signal.h"
#include "engine/animation/AnimationSet.h"
#include "engine/scene/Component.h"

namespace zandrel {

class SpriteHolder;

/// Plays the clips of a set on its object, whose `SpriteRenderer` or image shows their frames.
class Animator final : public Component {
public:
    explicit Animator(std::shared_ptr<const AnimationSet> ownSet = nullptr) : set(std::move(ownSet)) {}

    const std::shared_ptr<const AnimationSet>& Set() const { return set; }
    /// Plays its first clip. None leaves everything as it is.
    void SetSet(std::shared_ptr<const AnimationSet> newSet);

    bool Has(std::string_view clip) const { return set && set->Find(clip); }
    /// From its beginning, also when it is playing already. False when the set has none of that name.
    bool Play(std::string_view clip);
    /// The same, unless what is playing has to come to its end first.
    bool TryPlay(std::string_view clip);
    /// Whether a clip would be refused now.
    bool Refuses(std::string_view clip) const;
    /// What is playing has a weight and its first pass is not over.
    bool IsHeld() const { return current && current->weight > 0 && !hasEnded; }
    /// A pass of the current clip is over: the only one, or one of a loop. A clip that another one cuts short has no
    /// end.
    Signal<> Ended;
    /// Goes on with it when it is playing already.
    bool KeepPlaying(std::string_view clip) { return (current && current->name == clip) || Play(clip); }
    /// In the next frame, unless it is taken back before.
    void SetTrigger(std::string clip) { trigger = std::move(clip); }
    void ResetTrigger(std::string_view clip);
    bool IsInTransition() const { return !trigger.empty(); }

    /// None before anything was played.
    const AnimationClip* Current() const { return current; }
    /// In lengths of the clip: 1 after the first pass, and on from there while it loops.
    float NormalizedTime() const;
    void SetNormalizedTime(float time);

    /// 0 stops, and below 0 it plays backwards.
    float speed = 1;

    void OnCreated() override;
    void OnAnimate() override;

private:
    void Show();
    void NoticeEnd(double before);
    /// What shows the frames; none when the object has no such component.
    SpriteHolder* FindHolder();

    std::shared_ptr<const AnimationSet> set;
    const AnimationClip* current = nullptr;
    std::string trigger;
    SpriteHolder* holder = nullptr;
    Ref<Component> holderItself;  // the same; it may go, and another one come
    double time = 0;
    bool hasEnded = false;  // the first pass of the current clip is over
};

}  // namespace zandrel
