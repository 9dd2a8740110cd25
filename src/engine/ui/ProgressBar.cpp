/*
 * Shows a share from 0 to 1 by the width of two images. A set share stretches both at once; growth
 * stretches the lower at once and lets a tween pull the upper after it.
 */
#include "engine/ui/ProgressBar.h"

#include <algorithm>

#include "engine/animation/Tweens.h"
#include "engine/ui/Image.h"

namespace zandrel {
namespace {

constexpr float GROW_SECONDS = 0.5F;
constexpr float FLASH_SECONDS = 0.15F;

void Stretch(Image& part, float share) {
    part.rect.SetAnchors({0, 0}, {share, 1});
    part.SetEnabled(share > 0);
}

}  // namespace

void ProgressBar::SetFilled(float share) {
    KillTweens(*this);
    // What is no number is taken for nothing.
    filled = share > 0 ? std::min(share, 1.0F) : 0;
    Stretch(fill, filled);
    Stretch(gain, filled);
}

void ProgressBar::GrowTo(float share) {
    const float before = filled;
    SetFilled(share);
    if (filled <= before) return;
    // SetFilled has moved both already. From 0.2 to 0.6, the upper goes back to 0.2 and the lower
    // shows between.
    Stretch(fill, before);
    const bool becomesFull = filled >= 1;
    Change(object, before, filled, GROW_SECONDS, [this](float now) { Stretch(fill, now); })
        .SetTarget(*this)
        .OnComplete([this, becomesFull] {
            if (becomesFull) Flash();
        });
}

void ProgressBar::Flash() const {
    KillTweens(fill);
    const Color usual = fill.color;
    fill.color = WHITE;
    ColorTo(fill, usual, FLASH_SECONDS);
}

}  // namespace zandrel
