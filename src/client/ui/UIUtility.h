#pragma once

#include <string>
#include <string_view>

namespace zandrel {

class SceneObject;
class Text;

/// What several screens do alike.
namespace UIUtility {

/// "08" for 7.2 s, "01:16" for 75.2 s; never below 0.
std::string FormatCountDownTimerText(std::string_view preamble, float timeLeftInSeconds);
/// Shows it, and pulses whenever it changes.
void UpdateCountDownTimer(std::string_view preamble, Text& label, float timeLeftInSeconds);
/// For the last seconds before something: each of them can be heard.
void ShowCountdownTimer(Text& label, int seconds);
/// Shows a hint for two seconds and lets it fade. One that is still fading begins anew.
void DisplayAndFadeTooltip(SceneObject& tooltip);

}  // namespace UIUtility

}  // namespace zandrel
