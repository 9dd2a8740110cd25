/*
 * Sets how opaque the image is from the player's health. Each health signal picks a band, and a
 * change of band notes the time and the strength until then. Strength works out flicker, fade and
 * breathing from these notes alone, so OnFrame has nothing to count.
 */
#include "client/hud/DamageVignette.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "client/app/GameManager.h"
#include "client/player/PlayerNews.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"

namespace zandrel {

namespace {

constexpr float FADE_SECONDS = 0.5F;
constexpr float FLICKER_SECONDS = 0.2F;

/// From which health on, and how strong it is then.
struct Band {
    float health;
    float strength;
};
// Has to run from high to low health, as BandOf stops at the first limit that is exceeded.
constexpr std::array<Band, 3> BANDS{{{0.5F, 0.4F}, {0.3F, 0.7F}, {0.15F, 1}}};

// Gives -1 above all limits: 0.6 gives -1, 0.4 gives 0 and 0.1 gives 2. Exactly 0.5 already
// belongs to band 0.
int BandOf(float health) {
    const auto isAbove = [health](const Band& band) { return health > band.health; };
    return static_cast<int>(std::ranges::find_if(BANDS, isAbove) - BANDS.begin()) - 1;
}

/// Twice on and off, then on.
float Flicker(float share) {
    // Zero at a quarter and three quarters of the way, and 1 at the end, where Breathe takes over
    // at 1 without a jump.
    return std::abs(std::cos(share * 2 * 3.14159265F));
}

/// To 60 % and back.
float Breathe(float seconds) {
    constexpr float SECONDS_ONE_WAY = 0.8F;
    // Runs from 0 to 2 and starts again: 0.4 seconds give 0.5 and a strength of 0.8, 0.8 seconds
    // give 1 and 0.6.
    const float way = std::fmod(seconds / SECONDS_ONE_WAY, 2.0F);
    return 1 - 0.4F * (way < 1 ? way : 2 - way);
}

}  // namespace

void DamageVignette::OnCreated() {
    Build();
    gameManager.playerNews->HealthChanged.Add([this](float health) { OnLocalPlayerHealthChanged(health); });
}

bool DamageVignette::IsShownIn(UIState state) const {
    return state == UIState::PLAYING || state == UIState::DEATH || state == UIState::WAITING_AREA;
}

void DamageVignette::OnDisabled() {
    band = -1;
    strengthBefore = 0;
    diedAt = -1;
}

void DamageVignette::OnLocalPlayerHealthChanged(float healthPercent) {
    if (!object.IsActiveInHierarchy()) return;
    if (healthPercent > 0) {
        diedAt = -1;
    } else if (diedAt < 0) {
        // Only the first signal without health counts, so later ones don't put off the fading.
        diedAt = scene.time.now;
    }
    const int newBand = BandOf(healthPercent);
    if (newBand == band) return;
    // Has to be read before the three fields below change, so that a fade starts from what is seen
    // now.
    strengthBefore = Strength();
    gotWorse = newBand > band;
    band = newBand;
    changedAt = scene.time.now;
}

float DamageVignette::Strength() const {
    constexpr float SECONDS_AFTER_DEATH = 1;
    const auto passed = static_cast<float>(scene.time.now - changedAt);
    const float full = band < 0 ? 0 : BANDS[static_cast<std::size_t>(band)].strength;
    float strength = 0;
    if (gotWorse && passed < FLICKER_SECONDS) {
        strength = full * Flicker(passed / FLICKER_SECONDS);
    } else if (!gotWorse && passed < FADE_SECONDS) {
        strength = std::lerp(strengthBefore, full, passed / FADE_SECONDS);
    } else {
        strength = full * Breathe(passed - (gotWorse ? FLICKER_SECONDS : FADE_SECONDS));
    }
    if (diedAt < 0) return strength;
    // Negative in the first second, which the clamp turns into full strength. After a death at 20
    // it is halved at 21.25 and gone at 21.5.
    const auto dead = static_cast<float>(scene.time.now - diedAt) - SECONDS_AFTER_DEATH;
    return strength * std::clamp(1 - dead / FADE_SECONDS, 0.0F, 1.0F);
}

void DamageVignette::OnFrame() {
    image->color.a = Strength();
}

}  // namespace zandrel
