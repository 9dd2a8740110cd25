/*
 * Places diamonds in a ring and lets a light run around it once a second. A single clock, set back
 * whenever the object is enabled, drives both the fading in of the whole and the brightness of
 * each diamond. AddSpinner has to fill the array before the first frame, because OnFrame uses each
 * entry without a check.
 */
#include "client/ui/LoadingSpinner.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "client/app/LumoLocalizedBehaviour.h"
#include "client/ui/Closeable.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/ui/ElementGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

void LoadingSpinner::OnEnabled() {
    shownFor = 0;
    group.alpha = 0;
}

void LoadingSpinner::OnFrame() {
    constexpr float FADE_SECONDS = 0.2F;
    constexpr float DARKEST = 0.18F;
    shownFor += scene.time.delta;
    // Invisible until 0.3 seconds, half there at 0.4 and complete from 0.5 on.
    group.alpha = std::clamp((shownFor - HIDDEN_SECONDS) / FADE_SECONDS, 0.0F, 1.0F);
    for (std::size_t index = 0; index < diamonds.size(); ++index) {
        // Each diamond lags an eighth of a round behind the one before it. For the third at 0.1
        // seconds this is -0.15; taking off the floor of -1 gives an age of 0.85, so ages stay
        // from 0 to below 1 even before the first round is over.
        const float behind = shownFor - static_cast<float>(index) / static_cast<float>(diamonds.size());
        const float age = behind - std::floor(behind);  // in rounds since the light was here
        // The square makes the light drop fast at first: full at age 0, about 0.39 at half a
        // round, and never under DARKEST.
        diamonds[index]->color.a = DARKEST + (1 - DARKEST) * (1 - age) * (1 - age);
    }
}

LoadingSpinner& AddSpinner(SceneObject& parent, float radius) {
    SceneObject& object = AddRectangle(parent, "Spinner", {2 * radius, 2 * radius});
    auto& group = object.Add<ElementGroup>();
    auto& spinner = object.Add<LoadingSpinner>(group);
    for (std::size_t index = 0; index < spinner.diamonds.size(); ++index) {
        SceneObject& diamond = AddRectangle(object, "Diamond", {radius * 0.75F, radius * 0.75F});
        const float turn = static_cast<float>(index) * std::numbers::pi_v<float> / 4;
        // Sine for x and cosine for y put the first diamond at the top and the third on the right,
        // so the light runs clockwise.
        diamond.Rect().SetAnchoredPosition(Vector2{std::sin(turn), std::cos(turn)} * radius);
        spinner.diamonds[index] = &diamond.Add<Image>("interface/diamond");
        spinner.diamonds[index]->color = style::MARK;
    }
    return spinner;
}

const Template LoadingSpinner::DIALOG{"LoadingSpinner", [](SceneObject& dialog) {
                                          dialog.Add<Closeable>();
                                          LoadingSpinner& spinner = AddSpinner(dialog, 62);
                                          Text& text = AddTitle(spinner.object, "");
                                          text.object.Add<LumoLocalizedText>("Generic/OneMoment");
                                          text.rect.SetSize({600, 44});
                                          text.rect.SetAnchoredPosition({0, -112});
                                      }};

}  // namespace zandrel
