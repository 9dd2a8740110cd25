/*
 * Shows one kind of key on a chest button: the progress towards the next chest, how many chests
 * are ready, and newly earned keys flying in. ShowKeys compares the account's count with the one
 * it last took over and either animates the difference or sets it at once. Both ways end in
 * UpdateDisplayedValue, which alone turns a count into text, bar, badge and ground. A click opens
 * a chest or explains how many keys it takes.
 */
#include "client/lobby/ChestButtonUI_NEW.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "accounts/DrovanBackendService.h"
#include "client/app/ButtonSound.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/StringFormatManager.h"
#include "client/lobby/KeyFlight.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/people/People.h"
#include "client/people/TeamStart.h"
#include "client/rewards/Doobers.h"
#include "client/ui/CountBadge.h"
#include "client/ui/Tip.h"
#include "engine/animation/Sequence.h"
#include "engine/animation/Tweens.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ProgressBar.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

constexpr float KEY_SIZE = 38;

const char* PictureOfKey(KeyType keyType) {
    return keyType == KeyType::VICTORY ? "items/victory-keys" : "items/regular-keys";
}

}  // namespace

// Only the ground's color is settled here; its sprite changes with the number of chests in
// UpdateDisplayedValue.
ChestButtonUI_NEW::ChestButtonUI_NEW(KeyType kind) : keyType(kind) {
    const bool isVictory = keyType == KeyType::VICTORY;
    ground = &object.Add<Image>("interface/tab");
    ground->color = isVictory ? Hsv(style::VIOLET, 0.7, 0.46) : Hsv(style::TEAL, 0.7, 0.46);
    const char* chest = isVictory ? "items/chest-epic" : "items/chest-common";
    AddImage(object, "Chest", chest, {0.5F, 0.5F}, {0, 14}, {84, 84}).catchesPointer = false;
    bar = &AddProgressBar(object, {82, 24}, style::MARK);
    bar->rect.SetPlace({0.5F, 0}, {12, 26});
    keysText = &AddLabel(bar->object, "", style::SMALL_SIZE);
    keysText->outline = style::OUTLINE;
    keysText->rect.SetAnchoredPosition({4, 0});
    key = &AddRectangle(object, "Key", {KEY_SIZE, KEY_SIZE});
    // ThrowKey starts its keys from the same 26, 26, so they seem to leave this one. Change both
    // together.
    key->Rect().SetPlace({0, 0}, {26, 26});
    key->Add<Image>(PictureOfKey(keyType)).catchesPointer = false;
    AddCountBadge(object, badge);
    tip = &AddTip(object, {260, 64});
    object.Add<Button>().Clicked.Add([this] { OnChestButtonClicked(); });
    object.Add<ButtonSound>(*gameManager.audioManager);
}

void ChestButtonUI_NEW::OnCreated() {
    changes = gameManager.metagameManager->KeysChangedEvent.Subscribe([this](const KeyInventory& changed) {
        // A hidden button ignores the change and keeps its old count. When it is enabled again
        // ShowKeys finds the difference, and the keys fly then.
        if (changed.keyType == keyType && IsActive()) ShowKeys();
    });
    accounts = gameManager.backendService->UserDataLoaded.Subscribe([this](const DataWrapper&) {
        if (IsActive()) ShowKeys();
    });
}

void ChestButtonUI_NEW::ShowKeys() {
    if (!gameManager.backendService->IsUserDataLoaded()) {
        lastEarnedInUI = -1;  // somebody else may come
        // This also writes a number into the text, so the dash has to be set after it.
        UpdateDisplayedValue(0);
        return keysText->SetText("-");
    }
    const int earned = gameManager.metagameManager->GetKeyInventory(keyType).earnedKeys;
    // With 3 shown and 5 earned, two keys are animated. A first count, or a lower one after a
    // chest was opened, is set at once, and an equal one leaves a running animation alone.
    if (lastEarnedInUI >= 0 && earned > lastEarnedInUI) {
        AnimateEarningKeys(lastEarnedInUI, earned);
    } else if (lastEarnedInUI != earned) {
        // A count still running would otherwise overwrite the new value in its next step.
        KillTweens(*bar);
        UpdateDisplayedValue(earned);
    }
    lastEarnedInUI = earned;
}

void ChestButtonUI_NEW::UpdateDisplayedValue(int count) {
    // It divides below, so it must not be 0. With 10 needed, a count of 23 shows 3 out of 10, a
    // bar filled to 0.3 and 2 on the badge.
    const int needed = gameManager.metagameManager->GetKeyInventory(keyType).keysForChest;
    const int chests = count / needed;
    const StringFormatManager& formats = *gameManager.stringFormatManager;
    keysText->SetText(formats.FormatInt(count % needed) + Translate(object, "Generic/OutOf") +
                      formats.FormatInt(needed));
    bar->SetFilled(static_cast<float>(count % needed) / static_cast<float>(needed));
    badge->SetText(std::to_string(chests));
    // It looks like a button only while there is something to be opened.
    badge->object.Parent()->SetActive(chests > 0);
    ground->sprite = scene.sprites.Find(chests > 0 ? "interface/button" : "interface/tab");
}

void ChestButtonUI_NEW::AnimateEarningKeys(int from, int to) {
    constexpr float DELAY = 1;
    // With a source set, the doobers bring the keys and none is thrown from the button.
    if (keySource) return TakeFromSource(from, to);
    const KeyFlight flight(to - from);
    for (int index = 0; index < flight.count; ++index)
        ThrowKey(flight.step * static_cast<float>(index));
    // The number starts to rise after DELAY and finishes with the flight: one of 3 seconds leaves
    // 2 for counting. The lower limit keeps the time positive for a short flight.
    const float counting = std::max(flight.Seconds() - DELAY, 0.1F);
    KillTweens(*bar);
    // The old count has to stand there during the delay, before the first step of the tween.
    UpdateDisplayedValue(from);
    Change(bar->object, static_cast<float>(from), static_cast<float>(to), counting, [this](float count) {
        UpdateDisplayedValue(static_cast<int>(count));
    }).SetDelay(DELAY);
}

void ChestButtonUI_NEW::TakeFromSource(int from, int to) {
    KillTweens(*bar);
    UpdateDisplayedValue(from);
    // The lambda keeps its own running sum, as an arrival may bring a fraction of a key. Going
    // from 3 with 0.5 each time shows 4, 4, 5, 5; rounding also keeps a sum just below a whole
    // number from showing one key too few.
    const auto count = [this, shown = static_cast<float>(from)](float amount) mutable {
        shown += amount;
        UpdateDisplayedValue(static_cast<int>(std::lround(shown)));
    };
    ShowDoobers({.picture = PictureOfKey(keyType),
                 .count = to - from,
                 .source = *keySource,
                 .destination = object,
                 .arrived = count});
}

/// From their place on the button to somewhere beside it, where each waits for its turn, and into the chest.
void ChestButtonUI_NEW::ThrowKey(float turn) {
    constexpr Vector2 START{26, 26};
    constexpr float REACH = 37;
    SceneObject& thrown = AddRectangle(object, "Thrown", {KEY_SIZE, KEY_SIZE});
    thrown.Rect().SetPlace({0, 0}, START);
    thrown.Add<Image>(PictureOfKey(keyType)).catchesPointer = false;
    // Measured from the corner, like START, this is the middle of the chest's picture, which sits
    // 14 off the button's center.
    const Vector2 chest{object.Rect().Width() / 2, object.Rect().Height() / 2 + 14};
    const float angle = scene.random.Float(0, 2 * std::numbers::pi_v<float>);
    // The root spreads the keys evenly over the circle; without it they would crowd around its
    // middle.
    const Vector2 aside = Vector2{std::cos(angle), std::sin(angle)} * (REACH * std::sqrt(scene.random.Float()));
    // A key with turn 2 starts after 0.1 seconds, lies aside at 0.3, leaves at 2.3, reaches the
    // chest at 3.3 and is gone at 3.4. Destroying it must remain the last step, since all the
    // others move the same object.
    Sequence(thrown)
        .SetDelay(turn / 20)
        .Append(ScaleTo(thrown, 1.5F, 0.1F).SetEase(Ease::OUT_QUAD))
        .Append(MoveAnchoredTo(thrown, START + aside, 0.1F).SetEase(Ease::OUT_QUAD))
        .Wait(turn)
        .Append(MoveAnchoredTo(thrown, chest, 1).SetEase(Ease::IN_CUBIC))
        .Append(ScaleTo(thrown, 0.1F, 0.1F).SetEase(Ease::IN_QUAD))
        .Call([&thrown] { thrown.Destroy(); });
}

void ChestButtonUI_NEW::OnChestButtonClicked() {
    // When this warns, the click ends here: no chest, no tip, and ButtonClickedEvent isn't raised.
    if (gameManager.people->teamStart->WarnAboutReadyState()) return;
    const KeyInventory& keys = gameManager.metagameManager->GetKeyInventory(keyType);
    if (keys.IsChestRedeemable()) {
        gameManager.lobbyUIManager->OnChestReadyToOpenClicked(keyType == KeyType::VICTORY ? MetaID::CHEST_RARE
                                                                                          : MetaID::CHEST_COMMON);
    } else {
        ShowTip(*tip, Translate(object, "Lobby/KeysForChestTip", {{"count", std::to_string(keys.keysForChest)}}));
    }
    ButtonClickedEvent.Raise();
}

}  // namespace zandrel
