/*
 * Shows the player's medals on a bar with a medal at its left end and a badge that counts waiting
 * rewards. Each refresh reads its figures anew from the metagame manager; medals queued there are
 * counted up once, in the lobby. The bar follows the best total while the number follows the
 * present one, so the two can differ. A gain runs in a sequence, either the slider's own or one
 * that a screen hands over, and at its end comes the highlight of what can be claimed.
 */
#include "client/seasons/MedalSlider.h"

#include <algorithm>
#include <cmath>

#include "Configuration.pb.h"

#include "client/app/GameManager.h"
#include "client/app/StringFormatManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/rewards/Doobers.h"
#include "client/ui/CountBadge.h"
#include "client/ui/UIManager.h"
#include "engine/animation/Tweens.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ProgressBar.h"
#include "engine/ui/Text.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

MedalSlider::MedalSlider(Vector2 size) {
    bar = &AddProgressBar(object, size, Hsv(style::BLUE, 0.8, 0.95));
    totalMedalsText = &AddLabel(bar->object, "", size.y * 0.55F);
    totalMedalsText->outline = style::OUTLINE;
    totalMedalsText->rect.Stretch();
    SceneObject& light = AddRectangle(bar->object, "Glow", Vector2{size.y, size.y} * 3);
    light.Rect().SetAnchors({0, 0.5F});
    glow = &light.Add<Image>("effects/glow");
    glow->catchesPointer = false;
    // Transparent until a highlight fades it in.
    glow->color = style::MARK.WithAlpha(0);
    medal = &AddRectangle(bar->object, "Medal", {size.y * 1.5F, size.y * 1.5F});
    medal->Rect().SetAnchors({0, 0.5F});
    medal->Add<Image>("icons/medal").catchesPointer = false;
    claimBadge = &AddCountBadge(bar->object, claimBadgeText);
}

void MedalSlider::OnCreated() {
    MetagameManager& metagame = *gameManager.metagameManager;
    // While hidden it ignores the news; OnEnabled reads everything again when it is shown.
    const auto refresh = [this] {
        if (IsActive()) Refresh();
    };
    news.push_back(metagame.PlayerMetaInformationChangedEvent.Subscribe(refresh));
    news.push_back(metagame.EventChanged.Subscribe([refresh](const std::string& changed) {
        if (changed == MetagameManager::MEDAL_ROAD) refresh();
    }));
}

void MedalSlider::OnDisabled() {
    // The queue was emptied when the count began, so after a break here the next refresh shows the
    // final total and does not count again.
    newTotal.Kill();
    StopHighlight();
}

void MedalSlider::SetPulseAnimationEnabled(bool enabled) {
    constexpr float SCALE = 1.2F;
    constexpr float SECONDS = 1;
    // A running pulse is left alone, or each refresh would throw it back to its start.
    if (enabled && pulse.IsPlaying()) return;
    pulse.Kill();
    transform.SetLocalScale(1);
    if (enabled) pulse = ScaleTo(object, SCALE, SECONDS).SetLoops(Tween::ENDLESS, Loop::BACK_AND_FORTH);
}

void MedalSlider::StopHighlight() {
    SetPulseAnimationEnabled(false);
    highlight.Kill();
    // A killed sequence can stop halfway, so size and glow are put back by hand.
    medal->transform.SetLocalScale(1);
    glow->color.a = 0;
}

void MedalSlider::Refresh() {
    MetagameManager& metagame = *gameManager.metagameManager;
    // The client is still on its way home when this is shown there.
    const bool isHome = gameManager.uiManager->uiState == UIState::LOBBY;
    if (isHome && metagame.QueuedMedals > 0) {
        const int best = metagame.MaxTotalMedals();
        newTotal.Kill();
        newTotal = Sequence(object);
        Animate(best - metagame.QueuedMedals, best, newTotal);
        // Emptied at once, so that the next refresh does not count the same medals again.
        metagame.QueuedMedals = 0;
        return;
    }
    if (newTotal.IsPlaying()) return;  // it ends with what there is
    ShowTotal();
    ShowClaimable();
    SetPulseAnimationEnabled(claimBadge->IsActive());
}

void MedalSlider::ShowTotal() {
    const MetagameManager& metagame = *gameManager.metagameManager;
    SetFilled(static_cast<float>(metagame.MaxTotalMedals()));
    SetMedals(metagame.GetTotalMedals());
}

float MedalSlider::PlaceOf(float medals) const {
    float passed = 0;
    float before = 0;
    for (const auto& event : Shared().configurationManager->Configuration().eventdatas()) {
        if (event.id() != MetagameManager::MEDAL_ROAD) continue;
        for (const auto& step : event.progressioneventdata().nodes()) {
            const auto goal = static_cast<float>(step.counterminimum());
            // With goals 10 and 30, 20 medals have passed one step and done half of the next: 1 +
            // (20 - 10) / (30 - 10) = 1.5. Beyond the last goal the number of steps is returned,
            // without a fraction.
            if (medals < goal) return passed + (medals - before) / (goal - before);
            before = goal;
            ++passed;
        }
    }
    return passed;
}

void MedalSlider::SetFilled(float medals) {
    const float place = PlaceOf(medals);
    // Only the fraction counts: a place of 1.5 fills half of the bar, and a goal just reached
    // starts it from empty.
    bar->SetFilled(place - std::floor(place));
}

void MedalSlider::SetMedals(int medals) {
    totalMedalsText->SetText(gameManager.stringFormatManager->FormatInt(medals));
}

void MedalSlider::ShowClaimable() {
    const int claimable = gameManager.metagameManager->GetClaimableCount(MetagameManager::MEDAL_ROAD);
    claimBadge->SetActive(claimable > 0);
    claimBadgeText->SetText(std::to_string(claimable));
}

void MedalSlider::AnimateDelta(int delta, Sequence& sequence) {
    const int best = gameManager.metagameManager->MaxTotalMedals();
    Animate(best - delta, best, sequence);
}

void MedalSlider::Animate(int startMedals, int targetMedals, Sequence& sequence) {
    constexpr float FLIGHT = 1.25F;
    StopHighlight();
    const auto start = static_cast<float>(startMedals);
    const auto target = static_cast<float>(targetMedals);
    const int way = targetMedals - startMedals;
    const int total = gameManager.metagameManager->GetTotalMedals();  // the bar tells the best there was
    SetFilled(start);
    // Both start values are set before the sequence runs, so the old state is seen until then.
    // With a total of 97, a best of 100 and a gain of 8, the bar starts at 92 and the number at
    // 89.
    SetMedals(total - way);
    if (dooberSource) {
        sequence
            .Call([this, way] {
                // Asked again, because the source can be gone by the time the sequence gets here;
                // the wait stays in any case.
                if (!dooberSource) return;
                ShowDoobers({.picture = "icons/medal",
                             .count = way,
                             .source = *dooberSource,
                             .destination = *medal,
                             .gatheredAt = 0.75F,
                             .rises = false,
                             .endsWithDestination = true,
                             .sound = SoundType::COLLECT_MEDAL});
            })
            .Wait(FLIGHT);
    }
    // The seconds are the steps on the way, at most one: from place 1.2 to 1.7 takes half a
    // second, from 1.2 to 3.4 a whole one.
    sequence
        .Append(Change(object, 0, 1, std::clamp(PlaceOf(target) - PlaceOf(start), 0.0F, 1.0F),
                       [this, target, total, way](float share) {
                           const float stillToCome = static_cast<float>(way) * (1 - share);
                           // The bar moves smoothly while the number jumps by whole medals: with
                           // 5.6 still to come, the bar stands 5.6 below its target and the number
                           // 5 below the total.
                           SetFilled(target - stillToCome);
                           SetMedals(total - static_cast<int>(stillToCome));
                       }))
        .Call([this] { HighlightClaimable(); });
}

/// By itself, so that a screen goes on with what else there is to show.
void MedalSlider::HighlightClaimable() {
    constexpr float STEP = 0.3F;
    // Read afresh, since the totals may have changed while the medals were counted.
    ShowTotal();
    ShowClaimable();
    if (!claimBadge->IsActive()) return;
    PunchScale(*claimBadge, {0.4F, 0.4F}, 0.5F, 1);
    // Kept as a member, so that StopHighlight can end it before the endless pulse begins.
    highlight = Sequence(object);
    highlight.Wait(0.5F)
        .Append(FadeTo(*glow, 1, STEP).SetLoops(2, Loop::BACK_AND_FORTH))
        .Join(ScaleTo(*medal, 1.15F, STEP).SetLoops(2, Loop::BACK_AND_FORTH))
        .Wait(1)
        .Call([this] { SetPulseAnimationEnabled(true); });
}

}  // namespace zandrel
