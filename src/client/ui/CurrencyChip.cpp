/*
 * Shows one currency as an icon and a number that counts to its new value. The constructor builds
 * the looks, OnCreated listens for changed balances, and both that signal and OnEnabled lead to
 * Refresh, which picks the number and hands it to Show, at once or step by step in a tween.
 * `shownAmount` links the two: it is the number on view, and while it is empty the next number
 * stands without counting.
 */
#include "client/ui/CurrencyChip.h"

#include <cmath>

#include "accounts/DrovanBackendService.h"
#include "client/app/ButtonSound.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/StringFormatManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/ui/ItemPictures.h"
#include "client/ui/Tip.h"
#include "engine/animation/Tweens.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/platform/ShortNumber.h"
#include "engine/scene/Scene.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

constexpr float CHIP_HEIGHT = 40;

/// None for what players know from elsewhere.
const char* WhatItBuys(MetaID currency) {
    return currency == MetaID::COINS ? "Currency/CoinsTip" : currency == MetaID::GEMS ? "Currency/GemsTip" : nullptr;
}

}  // namespace

CurrencyChip::CurrencyChip(MetaID shown) : currency(shown) {
    object.Add<Image>("interface/tab").color = style::GLASS;
    AddImage(object, "Icon", LookOfItem(scene.sprites, *Shared().configurationManager, currency).name, {0, 0.5F},
             {CHIP_HEIGHT / 2 - 2, 0}, {CHIP_HEIGHT + 4, CHIP_HEIGHT + 4});
    amount = &AddLabel(object, "", 20);
    amount->style.align = TextAlign::RIGHT;
    amount->style.smallestSize = 12;
    amount->style.wraps = false;
    amount->rect.Stretch(CHIP_HEIGHT + 2, 2, 14, 2);
}

/// It hangs from the chip's right end, since chips stand in the upper right corner of a screen.
void CurrencyChip::AddToolTip() {
    const char* textId = WhatItBuys(currency);
    // A currency without a text stays as it is, with neither button nor sound.
    if (!textId) return;
    Text& tip = AddTip(object, {390, 62});
    SceneObject& sheet = *tip.object.Parent();
    sheet.Add<Canvas>();  // in front of what stands below the chip
    // The sheet's upper right corner is tied to the chip's lower right corner, 8 units below it.
    sheet.Rect().SetAnchors({1, 0});
    sheet.Rect().SetPivot({1, 1});
    sheet.Rect().SetAnchoredPosition({0, -8});
    object.Add<Button>().Clicked.Add([this, &tip, textId] { ShowTip(tip, Translate(object, textId)); });
    object.Add<ButtonSound>(*gameManager.audioManager);
}

void CurrencyChip::OnCreated() {
    changes = gameManager.metagameManager->CurrencyChangedEvent.Subscribe([this] { Refresh(); });
}

void CurrencyChip::SetOverride(std::optional<int> number) {
    // Only the change from no override to one forgets the old number: after 50 and then 80, 50
    // stands at once and 80 is counted up from 50. Taking the override away keeps `shownAmount`,
    // so the chip counts on to the real balance.
    if (!override && number) shownAmount.reset();
    override = number;
    // While inactive the number is just kept; OnEnabled refreshes later.
    if (IsActive()) Refresh();
}

/// Counts there while the player watches.
void CurrencyChip::Refresh() {
    const int balance = override.value_or(gameManager.metagameManager->GetCurrencyBalance(currency));
    // Ends a count that still runs, which would otherwise go on writing its own numbers over the
    // new one.
    KillTweens(object);
    if (!gameManager.backendService->IsUserDataLoaded()) {
        Show(balance);
        shownAmount.reset();  // nothing is gained when the account comes
        return;
    }
    // Show keeps `shownAmount` up to date during a count, so one that is cut short goes on from
    // the number last seen.
    if (!shownAmount || !IsActive() || shownAmount == balance) return Show(balance);
    constexpr float SECONDS = 0.6F;
    const double before = *shownAmount;
    Change(object, 0, 1, SECONDS, [this, before, balance](float share) {
        // From 100 to 150, a share of 0.5 shows 125. The difference is taken in double, so it
        // cannot overflow an int.
        Show(static_cast<int>(std::lround(before + (balance - before) * share)));
    }).SetEase(Ease::OUT_QUAD);
}

/// To the last coin, where there is room for it.
void CurrencyChip::Show(int number) {
    shownAmount = number;
    amount->SetText(gameManager.stringFormatManager->FormatInt(number));
    // The full number has to be set first, since its width is known only from its layout.
    if (amount->Layout().Bounds().width <= amount->rect.Width()) return;
    amount->SetText(ShortNumber(scene.System<LumoLocalization>().CurrentCulture().Name(), number));
}

CurrencyChip& AddCurrencyChip(SceneObject& parent, MetaID currency, float width) {
    CurrencyChip& chip = AddSilentCurrencyChip(parent, currency, width);
    chip.AddToolTip();
    return chip;
}

CurrencyChip& AddSilentCurrencyChip(SceneObject& parent, MetaID currency, float width) {
    SceneObject& chip = AddRectangle(parent, "Currency", {width, CHIP_HEIGHT});
    chip.Add<LayoutSize>(width, CHIP_HEIGHT);
    return chip.Add<CurrencyChip>(currency);
}

}  // namespace zandrel
