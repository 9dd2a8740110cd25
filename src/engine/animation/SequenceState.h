#pragma once

#include <cstddef>
#include <functional>
#include <memory>
#include <vector>

#include "engine/animation/Playback.h"

namespace zandrel {

class TweenState;

/// What all copies of a sequence share.
class SequenceState final : public Playback {
public:
    void MoveTo(double seconds) override;
    void Complete() override;
    void Kill() override;
    void EndFor(const Referable& target, bool complete) override;

    /// A tween or a call.
    struct Step {
        double start;
        std::shared_ptr<TweenState> tween;
        std::function<void()> call;
    };
    void Add(Step step);

    double delay = 0;
    double length = 0;
    double lastAppended = 0;  // when it begins

private:
    void MoveTweens(double seconds);
    void KillTweens();

    std::vector<Step> steps;  // by their start
    std::size_t next = 0;     // the first one that has not begun
    double now = 0;
};

}  // namespace zandrel
