/*
 * Shows how far the player's keys have come between two season tiers, with a bar between two
 * numbered diamonds and a badge that counts rewards to claim. Refresh picks the event, fills the
 * badge and hands the key total to SetKeys, which turns it into bar, labels and tier numbers.
 * RefreshTiers finds the bounds of the tier, and they stay cached until a total falls outside
 * them. Gains run as the sequence newTotal, which calls SetKeys at each step; while it plays,
 * Refresh leaves the numbers alone, and its last step reads the totals afresh.
 */
#include "client/seasons/BattlePassKeySlider.h"

#include <algorithm>
#include <cmath>

#include "EventData.pb.h"

#include "client/app/AudioManager.h"
#include "client/app/GameManager.h"
#include "client/app/StringFormatManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/rewards/Doobers.h"
#include "client/ui/CountBadge.h"
#include "core/LoggerBase.h"
#include "engine/animation/Tweens.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ProgressBar.h"
#include "engine/ui/Text.h"

namespace zandrel {

BattlePassKeySlider::BattlePassKeySlider(Vector2 size) {
    // All parts scale with the height. At 260 × 56 a diamond is 58.8 wide and the bar gets 260 -
    // 58.8 * 1.7, about 160.
    const float diamond = size.y * 1.05F;
    object.Add<Image>("interface/button").color = Hsv(style::VIOLET, 0.75, 0.75);
    bar = &AddProgressBar(object, {size.x - diamond * 1.7F, size.y * 0.46F}, Hsv(style::PINK, 0.4, 1));
    keysText = &AddLabel(bar->object, "", size.y * 0.31F);
    keysText->outline = style::OUTLINE;
    keysText->rect.Stretch();
    key = &AddRectangle(bar->object, "Key", {size.y * 0.62F, size.y * 0.62F});
    key->Rect().SetPlace({0, 0.5F}, {size.y * 0.3F, 0});
    key->Add<Image>("items/regular-keys").catchesPointer = false;
    // Anchor 0 is the left end and 1 the right one. The offset moves the diamond inwards from
    // either: at a width of 58.8 it is +26.46 on the left and -26.46 on the right.
    const auto addTier = [&](float anchor) {
        Image& ground = AddImage(object, "Tier", "interface/diamond", {anchor, 0.5F},
                                 {(0.5F - anchor) * diamond * 0.9F, 0}, {diamond, diamond});
        ground.color = anchor == 0 ? style::MARK : Hsv(style::VIOLET, 0.5, 0.95);
        ground.catchesPointer = false;
        Text& number = AddTitle(ground.object, "", size.y * 0.4F);
        number.rect.Stretch(0, 3, 0, 0);
        return &number;
    };
    currentTierText = addTier(0);
    nextTierText = addTier(1);
    claimBadge = &AddCountBadge(object, claimBadgeText);
}

void BattlePassKeySlider::OnCreated() {
    MetagameManager& metagame = *gameManager.metagameManager;
    // A hidden slider ignores news, because OnEnabled refreshes it anyway when it is shown again.
    const auto refresh = [this] {
        if (IsActive()) Refresh();
    };
    news.push_back(metagame.PlayerMetaInformationChangedEvent.Subscribe(refresh));
    // The eventID compared here is the one of the latest Refresh. With countsLastSeason the badge
    // depends on a second event, so a change of any event refreshes it.
    news.push_back(metagame.EventChanged.Subscribe([this, refresh](const std::string& changed) {
        if (changed == eventID || countsLastSeason) refresh();
    }));
}

// Stops a gain halfway without finishing it; the Refresh in OnEnabled later puts the right numbers
// in.
void BattlePassKeySlider::OnDisabled() {
    newTotal.Kill();
    transform.SetLocalScale(1);
}

// The given event lasts only if isPreviousEvent is true. Otherwise the next Refresh replaces it
// with the active season.
void BattlePassKeySlider::SetEventData(const ::EventData::EventData* event, bool isPreviousEvent) {
    eventData = event;
    isPrevious = isPreviousEvent;
    if (IsActive()) Refresh();
}

void BattlePassKeySlider::Refresh() {
    MetagameManager& metagame = *gameManager.metagameManager;
    if (!isPrevious) eventData = metagame.GetActiveBattlePassEvent();
    if (!eventData) return;
    // Set before the return below, so that the filter on EventChanged follows the event even while
    // a gain plays.
    eventID = eventData->id();
    if (newTotal.IsPlaying()) return;  // it ends with what there is
    ShowClaimable(CountClaimable());
    // With -1 as the upper bound SetKeys must look up the tier again. Without this, a claim that
    // changes repetitions but not the keys would go unnoticed.
    nextTierKeys = -1;
    SetKeys(metagame.GetCurrentProgressionValue(*eventData), false);
}

// Last season's rewards are added only when countsLastSeason is set, such a season exists and the
// player has taken part in it.
int BattlePassKeySlider::CountClaimable() const {
    MetagameManager& metagame = *gameManager.metagameManager;
    const int claimable = metagame.GetClaimableCount(eventID);
    const auto* last = countsLastSeason ? metagame.GetPreviousBattlePassEvent() : nullptr;
    const UserEventData* state = last ? metagame.FindUserEventData(last->id()) : nullptr;
    return claimable + (state && state->HasTakenPart() ? metagame.GetClaimableCount(last->id()) : 0);
}

void BattlePassKeySlider::ShowClaimable(int claimable) {
    claimBadge->SetActive(claimable > 0);
    claimBadgeText->SetText(std::to_string(claimable));
}

// --- The tier --------------------------------------------------------------------------------------------------------

void BattlePassKeySlider::SetKeys(int keys, bool isAnimating) {
    if (!eventData) return;
    // While the keys stay within the cached bounds the tier is kept. Beyond the last tier they are
    // outside at every call, so the claims are read again each time.
    if (keys < currentTierKeys || keys >= nextTierKeys) {
        // Must be worked out before RefreshTiers overwrites the old bounds. The test of the bar
        // keeps the sound from repeating at each step once the last tier is full.
        const bool isReached =
            isAnimating && keys >= nextTierKeys && nextTierKeys >= 0 && repetitions == 0 && bar->Filled() < 1;
        if (isReached) gameManager.audioManager->PlaySound(SoundType::PROGRESS_BAR_FILL);
        RefreshTiers(keys);
    }
    // At least 1, as the bar divides by it and nextTierKeys can be -1. Example: the last tiers lie
    // at 900 and 1000, and the last was claimed 3 times. 1250 keys then give 1250 - 900 - 300,
    // shown as 50/100, and both tier numbers rise by 3.
    const int span = std::max(1, nextTierKeys - currentTierKeys);
    const int inTier = std::max(0, keys - currentTierKeys - repetitions * span);
    const StringFormatManager& formats = *gameManager.stringFormatManager;
    keysText->SetText(formats.FormatInt(inTier) + "/" + std::to_string(span));
    currentTierText->SetText(std::to_string(currentTierIndex + repetitions));
    nextTierText->SetText(nextTierIndex < 0 ? "" : std::to_string(nextTierIndex + repetitions));
    bar->SetFilled(static_cast<float>(inTier) / static_cast<float>(span));
}

// Takes the first node that needs more than these keys as the next tier, which relies on ascending
// minimums. With 0, 10 and 25, 12 keys lie between index 1 and index 2.
void BattlePassKeySlider::RefreshTiers(int keys) {
    currentTierKeys = currentTierIndex = repetitions = 0;
    nextTierKeys = nextTierIndex = -1;
    const auto& nodes = eventData->progressioneventdata().nodes();
    for (int index = 0; index < nodes.size(); ++index) {
        if (keys < nodes[index].counterminimum()) {
            nextTierIndex = index;
            nextTierKeys = nodes[index].counterminimum();
            return;
        }
        currentTierIndex = index;
        currentTierKeys = nodes[index].counterminimum();
    }
    // A single node has no stretch to repeat, so the next tier stays unknown and its label empty.
    if (nodes.size() < 2) return;
    currentTierIndex = nodes.size() - 2;
    nextTierIndex = nodes.size() - 1;
    currentTierKeys = nodes[currentTierIndex].counterminimum();
    nextTierKeys = nodes[nextTierIndex].counterminimum();
    // Each claim of the last node's free reward moves the repeated stretch on by one. Until it is
    // claimed the bar stays full.
    if (const UserEventData* state = gameManager.metagameManager->FindUserEventData(eventID)) {
        repetitions = state->TimesClaimed(
            MetagameManager::NodeAndTrackToClaimID(nodes[nextTierIndex].id(), MetagameManager::FREE_TRACK));
    }
}

// --- Gains -----------------------------------------------------------------------------------------------------------

void BattlePassKeySlider::AnimateDelta(int delta, float delay) {
    if (!eventData) {
        Log().Error("BattlePassKeySlider.AnimateDelta eventData is null");
        return;
    }
    // The metagame's total must already include the delta, since the start is found by subtracting
    // it.
    const int target = gameManager.metagameManager->GetCurrentProgressionValue(*eventData);
    AnimateNewTotal(target - delta, target, delay);
}

void BattlePassKeySlider::AnimatePartialDelta(int delta, float delay) {
    if (!eventData) return;
    const MetagameManager& metagame = *gameManager.metagameManager;
    // The queue must still hold this delta when it is read here. With a total of 120, 20 queued
    // and a delta of 5, the bar runs from 100 to 105.
    const int start = metagame.GetCurrentProgressionValue(*eventData) - metagame.QueuedBattlePassKeys;
    AnimateNewTotal(start, start + delta, delay);
}

void BattlePassKeySlider::AnimateNewTotal(int startKeys, int targetKeys, float delay) {
    constexpr float FLIGHT = 1.25F;
    // The old sequence goes first, or both would write the same labels. The bar then waits at the
    // start value through the delay and the flight.
    newTotal.Kill();
    SetKeys(startKeys, false);
    newTotal = Sequence(object);
    if (delay > 0) newTotal.SetDelay(delay);
    if (dooberSource) {
        newTotal
            .Call([this, count = targetKeys - startKeys] {
                // Asked again because the source may have been taken away during the delay.
                if (!dooberSource) return;
                ShowDoobers({.picture = "items/regular-keys",
                             .count = count,
                             .source = *dooberSource,
                             .destination = *key,
                             .gatheredAt = 0.75F,
                             .rises = false,
                             .endsWithDestination = true,
                             .sound = SoundType::KEY});
            })
            .Wait(FLIGHT);
    }
    constexpr float LONGEST = 1;
    // 10 keys take 0.6 seconds; from 24 on the limit of one second holds.
    const float seconds = std::min(LONGEST, 0.3F + 0.03F * static_cast<float>(targetKeys - startKeys));
    newTotal.Append(Change(object, static_cast<float>(startKeys), static_cast<float>(targetKeys), seconds,
                           [this](float keys) { SetKeys(static_cast<int>(std::ceil(keys)), true); }));
    // Totals may have changed while Refresh was held off, so they are read again here. Keys still
    // queued stay hidden until their own turn.
    newTotal.Wait(0.2F).Call([this] {
        if (!eventData) return;
        const MetagameManager& metagame = *gameManager.metagameManager;
        const int stillToCome = std::max(0, metagame.QueuedBattlePassKeys);
        SetKeys(metagame.GetCurrentProgressionValue(*eventData) - stillToCome, false);
        ShowClaimable(CountClaimable());
        if (claimBadge->IsActive()) PunchScale(*claimBadge, {0.4F, 0.4F}, 0.5F, 1);
    });
}

void BattlePassKeySlider::CompleteAnimation() {
    newTotal.Complete();
    // Shows the whole total, queued keys included, so it has to come after the sequence, whose
    // last step leaves those out.
    if (eventData) SetKeys(gameManager.metagameManager->GetCurrentProgressionValue(*eventData), false);
}

}  // namespace zandrel
