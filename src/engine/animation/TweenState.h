#pragma once

#include <functional>

#include "engine/animation/Playback.h"
#include "engine/animation/Tween.h"

namespace zandrel {

/// What all copies of a tween share.
class TweenState final : public Playback {
public:
    void MoveTo(double seconds) override;
    void Complete() override;
    /// In seconds; of one without an end, its first pass.
    double Length() const;

    std::function<Tween::Values()> get;
    std::function<void(const Tween::Values&)> set;
    Tween::Path path;
    std::function<void()> onStep;
    Tween::Values from{};
    Tween::Values to{};
    float delay = 0;
    float duration = 0;
    float overshoot = 0;
    Ease ease = Ease::OUT_QUAD;
    Loop loop = Loop::RESTART;
    int loops = 1;
    bool relative = false;
    bool begun = false;

private:
    void Begin();
    void Show(int pass, float t);
};

}  // namespace zandrel
