/*
 * Formats countdowns, shows them in labels that pulse when their text changes, and fades tooltips
 * out. The text that a label already shows decides whether a second is new, so the countdown
 * functions can be called in every frame without repeating the pulse or the sound.
 */
#include "client/ui/UIUtility.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdio>

#include "client/app/AudioManager.h"
#include "client/app/GameManager.h"
#include "client/app/SoundType.h"
#include "engine/animation/Tweens.h"
#include "engine/ui/ElementGroup.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

std::string TwoDigits(int number) {
    std::array<char, 16> digits{};
    std::snprintf(digits.data(), digits.size(), "%02d", number);
    return digits.data();
}

void Pulse(Text& label) {
    constexpr float STRENGTH = 0.15F;
    KillTweens(label.object);
    // A pulse that was cut short leaves the label at some other size, so the next one starts again
    // from 1.
    label.transform.SetLocalScale(1);
    PunchScale(label.object, {STRENGTH, STRENGTH}, 0.4F, 1, 0.1F);
}

/// False when it reads so already.
bool ShowNew(Text& label, const std::string& text) {
    label.object.SetActive(true);
    if (label.GetText() == text) return false;
    label.SetText(text);
    Pulse(label);
    return true;
}

}  // namespace

std::string UIUtility::FormatCountDownTimerText(std::string_view preamble, float timeLeftInSeconds) {
    // Rounded up, so 0.2 s still reads "01" and "00" comes only at zero; 59.3 s becomes 60 and
    // reads "01:00".
    const int seconds = std::max(0, static_cast<int>(std::ceil(timeLeftInSeconds)));
    std::string text(preamble);
    if (seconds >= 60) text += TwoDigits(seconds / 60) + ":";
    return text + TwoDigits(seconds % 60);
}

void UIUtility::UpdateCountDownTimer(std::string_view preamble, Text& label, float timeLeftInSeconds) {
    ShowNew(label, FormatCountDownTimerText(preamble, timeLeftInSeconds));
}

void UIUtility::ShowCountdownTimer(Text& label, int seconds) {
    if (!ShowNew(label, TwoDigits(seconds))) return;
    GameManager::Of(label.scene).audioManager->PlaySound(SoundType::COUNTDOWN);
}

void UIUtility::DisplayAndFadeTooltip(SceneObject& tooltip) {
    constexpr float READING_SECONDS = 2;
    constexpr float FADING_SECONDS = 0.5F;
    ElementGroup* group = tooltip.Find<ElementGroup>();
    if (!group) group = &tooltip.Add<ElementGroup>();
    // An earlier fade would go on lowering the alpha and at its end hide the tooltip, so it is
    // ended before the alpha returns to 1.
    KillTweens(tooltip);
    group->alpha = 1;
    tooltip.SetActive(true);
    Change(tooltip, 1, 0, FADING_SECONDS, [group](float alpha) { group->alpha = alpha; })
        .SetDelay(READING_SECONDS)
        .OnComplete([&tooltip] { tooltip.SetActive(false); });
}

}  // namespace zandrel
