#include "client/seasons/MedalSlider.h"

#include <algorithm>
#include <cmath>

#include "Configuration.pb.h"

#include "client/app/GameManager.h"
#include "client/app/StringFormatManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/rewards/Doobers.h"
#include "client/ui/CountBadge.h"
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
    medal = &AddRectangle(bar->object, "Medal", {size.y * 1.5F, size.y * 1.5F});
    medal->Rect().SetAnchors({0, 0.5F});
    medal->Add<Image>("icons/medal").catchesPointer = false;
    claimBadge = &AddCountBadge(bar->object, claimBadgeText);
}

void MedalSlider::OnCreated() {
    MetagameManager& metagame = *gameManager.metagameManager;
    const auto refresh = [this] {
        if (IsActive()) Refresh();
    };
    news.push_back(metagame.PlayerMetaInformationChangedEvent.Subscribe(refresh));
    news.push_back(metagame.EventChanged.Subscribe([refresh](const std::string& changed) {
        if (changed == MetagameManager::MEDAL_ROAD) refresh();
    }));
}

void MedalSlider::OnDisabled() {
    newTotal.Kill();
    SetPulseAnimationEnabled(false);
}

void MedalSlider::SetPulseAnimationEnabled(bool enabled) {
    constexpr float SCALE = 1.2F;
    constexpr float SECONDS = 1;
    if (enabled && pulse.IsPlaying()) return;
    pulse.Kill();
    transform.SetLocalScale(1);
    if (enabled) pulse = ScaleTo(object, SCALE, SECONDS).SetLoops(Tween::ENDLESS, Loop::BACK_AND_FORTH);
}

void MedalSlider::Refresh() {
    MetagameManager& metagame = *gameManager.metagameManager;
    const int best = metagame.MaxTotalMedals();
    if (gameManager.gameState == GameState::LOBBY && metagame.QueuedMedals > 0) {
        newTotal.Kill();
        newTotal = Sequence(object);
        Animate(best - metagame.QueuedMedals, best, newTotal);
        metagame.QueuedMedals = 0;
        return;
    }
    bar->SetFilled(ShareOf(best));
    SetMedals(metagame.GetTotalMedals());
    ShowClaimable();
}

float MedalSlider::ShareOf(int medals) const {
    int before = 0;
    for (const auto& event : Shared().configurationManager->Configuration().eventdatas()) {
        if (event.id() != MetagameManager::MEDAL_ROAD) continue;
        for (const auto& step : event.progressioneventdata().nodes()) {
            if (medals < step.counterminimum()) {
                return static_cast<float>(medals - before) / static_cast<float>(step.counterminimum() - before);
            }
            before = step.counterminimum();
        }
    }
    return 0;
}

void MedalSlider::SetMedals(int medals) {
    totalMedalsText->SetText(gameManager.stringFormatManager->FormatInt(medals));
}

void MedalSlider::ShowClaimable() {
    const int claimable = gameManager.metagameManager->GetClaimableCount(MetagameManager::MEDAL_ROAD);
    claimBadge->SetActive(claimable > 0);
    claimBadgeText->SetText(std::to_string(claimable));
    SetPulseAnimationEnabled(claimable > 0);
}

void MedalSlider::AnimateDelta(int delta, Sequence& sequence) {
    const int best = gameManager.metagameManager->MaxTotalMedals();
    Animate(best - delta, best, sequence);
}

void MedalSlider::Animate(int startMedals, int targetMedals, Sequence& sequence) {
    constexpr float FLIGHT = 1.25F;
    SetPulseAnimationEnabled(false);
    const float from = ShareOf(startMedals);
    const float to = ShareOf(targetMedals);
    bar->SetFilled(from);
    SetMedals(startMedals);
    if (dooberSource) {
        sequence
            .Call([this, count = targetMedals - startMedals] {
                if (!dooberSource) return;
                ShowDoobers({.picture = "icons/medal",
                             .count = count,
                             .source = *dooberSource,
                             .destination = *medal,
                             .gatheredAt = 0.75F,
                             .rises = false,
                             .sound = SoundType::COLLECT_MEDAL});
            })
            .Wait(FLIGHT);
    }
    const auto way = static_cast<float>(targetMedals - startMedals);
    sequence
        .Append(Change(object, 0, 1, std::clamp(to - from, 0.0F, 1.0F),
                       [this, from, to, startMedals, way](float share) {
                           bar->SetFilled(from + (to - from) * share);
                           SetMedals(startMedals + static_cast<int>(std::ceil(way * share)));
                       }))
        .Call([this] {
            ShowClaimable();
            if (claimBadge->IsActive()) PunchScale(*claimBadge, {0.4F, 0.4F}, 0.5F, 1);
        });
}

}  // namespace zandrel
