/*
 * Shows one guardian or ability in full: its texts, cost, stats, level and the button to take it
 * into a match. Show sets metaID, guardian and skinId first, and each part is then drawn from
 * them; guardian stays UNINITIALIZED for an ability, and IsGuardian chooses between the two
 * layouts. An upgrade takes two presses and an answer from the backend, while a look is tried on
 * locally and stored only when it is selected. What can be done with the item comes down to one of
 * four controls, chosen in RefreshSelectButton.
 */
#include "client/collection/GuardianAbilityDetailUI.h"

#include <cmath>
#include <memory>
#include <utility>

#include "Configuration.pb.h"
#include "Shop.pb.h"

#include "accounts/CustomMetricsManager.h"
#include "accounts/DrovanBackendService.h"
#include "accounts/NoAnswer.h"
#include "client/account/NicknameFirst.h"
#include "client/adverts/AdvertButtons.h"
#include "client/app/AudioManager.h"
#include "client/app/GameManager.h"
#include "client/app/LocalizationManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/app/ScreenManager.h"
#include "client/app/StringFormatManager.h"
#include "client/collection/ItemStats.h"
#include "client/collection/SkinsPanelUI.h"
#include "client/collection/UnlockOverrides.h"
#include "client/collection/Upgrades.h"
#include "client/hud/ResourceUI.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/quests/QuestsButton.h"
#include "client/rewards/RankBadgeUI_NEW.h"
#include "client/shop/ShopCost.h"
#include "client/shop/ShopManager.h"
#include "client/shop/Trade.h"
#include "client/ui/AddressableCharacterAnimation.h"
#include "client/ui/BasicButton.h"
#include "client/ui/DialogManager.h"
#include "client/ui/MetaIDItem.h"
#include "core/LoggerBase.h"
#include "engine/animation/Tweens.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/GridLayout.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

constexpr Color READY = Hsv(style::GREEN, 0.8, 0.75);
constexpr Color AGREED = Hsv(style::GREEN, 0.5, 1);

}  // namespace

GuardianAbilityDetailUI::GuardianAbilityDetailUI() {
    Build();
}

void GuardianAbilityDetailUI::OnCreated() {
    purchases = gameManager.trade->shopManager->PurchaseSucceeded.Subscribe([this](const ::Shop::ShopItemData&) {
        // Only guardians have looks to buy. Drawing the panel and the button again turns the offer
        // for a look into the button that selects it.
        if (!IsActive() || !IsGuardian()) return;
        skinsPanel->ShowSkinsForCharacter(guardian, skinId);
        RefreshSelectButton();
    });
}

void GuardianAbilityDetailUI::Show(MetaID shown, bool isLocked, std::function<void()> selected) {
    const ConfigurationManager& configuration = *Shared().configurationManager;
    // Showing the same item again, as CollectionUI does after an upgrade, keeps the look that is
    // being tried on. Only another item starts from the saved one.
    const bool isOther = std::exchange(metaID, shown) != shown;
    isSelectable = !isLocked;
    isUpgradeConfirmed = false;
    selectCallback = std::move(selected);
    guardian = configuration.IsCharacter(metaID) ? configuration.GetObjectType(metaID) : ObjectType::UNINITIALIZED;
    if (isOther) skinId = IsGuardian() ? gameManager.metagameManager->GetSkinSelectedForCharacter(guardian) : 0;
    // HasSkin reads metaID, guardian and skinId, so it can only be asked once all three are set. A
    // saved look that is not unlocked falls back to look 0.
    if (isOther && !HasSkin()) skinId = 0;

    item->Set(metaID);
    figure->object.SetActive(IsGuardian());
    abilityPicture->SetActive(!IsGuardian());
    rankBadgeUI->object.Parent()->SetActive(IsGuardian() && isSelectable);
    skinsPanel->object.SetActive(IsGuardian());
    if (IsGuardian()) {
        rankBadgeUI->Show(gameManager.metagameManager->GetMedalsForCharacterObjectType(guardian));
        skinsPanel->ShowSkinsForCharacter(guardian, skinId);
    }
    ShowTexts();
    ShowCost();
    ShowStats();
    ShowUpgrade();
    RefreshSelectButton();
    questButton->SetMetaID(metaID);
    // Cleared after the stats and the level have read it, so an upgrade is celebrated once and not
    // at each later refresh.
    animatesUpgrade = false;
}

void GuardianAbilityDetailUI::ShowTexts() {
    using Ids = LocalizationManager;
    const auto show = [this](Text* label, const std::string& id) { label->SetText(Translate(object, id)); };
    if (!IsGuardian()) {
        const AbilityType ability = Shared().configurationManager->GetAbilityType(metaID);
        title->SetTranslation(Ids::MakeAbilityNameLocId(ability));
        show(className, Ids::MakeAbilityTypeLocId(ability));
        show(description, Ids::MakeAbilityCapabilitiesLocId(ability));
        return show(flavorText, Ids::MakeAbilityBackstoryLocId(ability));
    }
    // The figure is changed together with the texts, which is why OnSkinSelected needs no call of
    // its own for it.
    figure->Show(guardian, skinId);
    title->SetTranslation(Ids::MakeCharacterNameLocId(guardian, skinId));
    if (skinId == 0) {
        show(className, Ids::MakeCharacterRoleLocId(guardian, 0));
    } else {  // the title names the look
        className->SetText(Translate(object, Ids::MakeCharacterNameLocId(guardian, 0)) + " " +
                           Translate(object, "Generic/Skin"));
    }
    // Description, capabilities and backstory belong to the guardian and not to the look, hence
    // look 0 in each of them.
    description->SetText(Translate(object, Ids::MakeCharacterDescriptionLocId(guardian, 0)) + " " +
                         Translate(object, Ids::MakeCharacterCapabilitiesLocId(guardian, 0)));
    show(flavorText, Ids::MakeCharacterBackstoryLocId(guardian, 0));
}

void GuardianAbilityDetailUI::ShowCost() {
    itemCost->DestroyChildren();
    const auto* costs =
        IsGuardian() ? nullptr
                     : Shared().gameData->abilityCosts.Find(Shared().configurationManager->GetAbilityType(metaID));
    // The row is hidden for guardians, for abilities without an entry and for an empty list of
    // costs alike.
    itemCost->SetActive(costs && !costs->empty());
    if (!costs) return;
    for (const StatisticValue& cost : *costs)
        ResourceUI::Add(*itemCost, cost.statisticType, 30).SetValue(static_cast<int>(cost.value));
}

/// On a small screen two of them stand beside each other where there is room for their names.
void GuardianAbilityDetailUI::ShowStats() {
    constexpr float GAP = 6;
    constexpr float ROOM_FOR_TWO = 1160;
    const bool isSmall = gameManager.screenManager->IsScreenSmall();
    auto& grid = statList->Get<GridLayout>();
    const bool isWide = object.Rect().Size().x > ROOM_FOR_TWO;
    // A small screen 1200 wide gets two columns and keeps the backstory, while one 1000 wide gets
    // a single column and drops it. A large screen has one column and the backstory at any width.
    grid.columns = isSmall && isWide ? 2 : 1;
    flavorText->object.SetActive(!isSmall || isWide);
    grid.cell = {0, isSmall ? 34.0F : 42.0F};
    grid.spacing = {GAP, GAP};
    statList->DestroyChildren();
    const int level = gameManager.metagameManager->GetMetaLevelForMetaID(metaID);
    for (const ItemStat& stat : StatsOfItem(gameManager, metaID, level)) {
        Text& amount = AddStat(stat, grid.columns == 2);
        // Only the stats that have a gain to show jump after an upgrade.
        if (animatesUpgrade && !stat.gain.empty()) PunchScale(amount.object, {0.3F, 0.3F}, 0.8F, 1, 0);
    }
}

// --- Levels ----------------------------------------------------------------------------------------------------------

void GuardianAbilityDetailUI::ShowUpgrade() {
    const GameData& rules = *Shared().gameData;
    const int level = gameManager.metagameManager->GetMetaLevelForMetaID(metaID);
    const bool isAtTop = level >= rules.maxUpgradeLevel;
    const bool isKnown =
        gameManager.backendService->IsAuthenticatedForMeta() && gameManager.metagameManager->IsInventoryLoaded();
    upgradeRow->SetActive(isSelectable && isKnown);
    pointsForAdvert->Offer(metaID, isSelectable && isKnown && !isAtTop);
    // Takes away what an earlier press or state has left, before the cases below decide whether a
    // new text is due.
    HideUpgradeText();
    if (!isSelectable) return;
    // Levels come with the account's inventory. Until that is loaded the row stays hidden and a
    // hint to sign in stands there instead.
    if (!isKnown) return ShowUpgradeText("Upgrade/SignIn", style::FAINT_TEXT);
    currentLevelText->SetText(std::to_string(level));
    nextLevelText->SetText(std::to_string(level + 1));
    for (SceneObject* part : {nextLevelObject, &levelBadgeUI->object, &upgradeButton->object})
        part->SetActive(!isAtTop);
    if (animatesUpgrade) {
        PunchScale(*currentLevelText->object.Parent(), {0.4F, 0.4F}, 0.8F, 1, 0);
        PunchScale(IsGuardian() ? figure->object : *abilityPicture, {0.1F, 0.1F}, 0.8F, 1, 0);
    }
    if (isAtTop) return;
    levelBadgeUI->Show(metaID, animatesUpgrade);
    // OnUpgradeButtonClicked disables the button while it waits, so it has to be made usable again
    // here.
    upgradeButton->button.interactable = true;
    upgradeButton->SetColor(CanUpgrade(gameManager, metaID) ? READY : style::BUTTON * Color{0.6F, 0.6F, 0.6F});
    // The price is that of the level to be reached: at level 3 it is the number of coins for level
    // 4.
    upgradeButton->SetText(
        gameManager.stringFormatManager->FormatInt(rules.GetNumberRequiredUpgradeCoinsForLevel(level + 1)));
}

void GuardianAbilityDetailUI::ShowUpgradeText(const char* id, const Color& color) {
    upgradeText->SetText(Translate(object, id));
    upgradeText->color = color;
    upgradeText->object.SetActive(true);
    FitFacts();
}

void GuardianAbilityDetailUI::HideUpgradeText() {
    upgradeText->object.SetActive(false);
    FitFacts();
}

/// The first press tells what it takes; the second one does it.
void GuardianAbilityDetailUI::OnUpgradeButtonClicked() {
    const auto points = gameManager.metagameManager->GetMetaUpgradePointInformationForMetaID(metaID);
    // Points are checked before coins, so a player who lacks both is told about the points first.
    if (points.unspentPoints < points.pointsForNextLevel) {
        return ShowUpgradeText("Upgrade/NotEnoughScrolls", style::CLOSE);
    }
    // There are enough points by now, so whatever CanUpgrade still refuses is told as a lack of
    // coins.
    if (!CanUpgrade(gameManager, metaID)) return ShowUpgradeText("Upgrade/NotEnoughCoins", style::CLOSE);
    // The exchange returns what was there before: false on the first press, which only asks, and
    // true on the second, which goes on. Show and a failed upgrade both set it back, so the player
    // is asked again.
    if (!std::exchange(isUpgradeConfirmed, true)) {
        upgradeButton->SetColor(style::MAIN_BUTTON);
        return ShowUpgradeText("Upgrade/ConfirmMobile", AGREED);
    }
    ShowUpgradeText("Generic/PleaseWaitDotDotDot", AGREED);
    // Without this, another press during the wait would send a second upgrade.
    upgradeButton->button.interactable = false;
    upgradeButton->SetText("…");
    // The new level may be there before the answer is.
    animatesUpgrade = true;
    gameManager.backendService->UpgradeObject(metaID,
                                              WhileOpen([this](const DataWrapper& reply) { OnUpgraded(reply); }));
}

void GuardianAbilityDetailUI::OnUpgraded(const DataWrapper& reply) {
    HideUpgradeText();
    if (!DrovanBackendService::IsSuccess(reply)) {
        // The upgrade has to be confirmed anew and must not be celebrated. ShowUpgrade then brings
        // back the price and a button that can be pressed.
        animatesUpgrade = isUpgradeConfirmed = false;
        ShowUpgrade();
        const std::string reason = DrovanBackendService::GetErrorMessage(reply);
        // No answer is not a refusal, so this case gets the shop's own notice instead of the
        // dialog about an error.
        if (reason == NO_ANSWER) return gameManager.trade->shopManager->ShowUncertain();
        gameManager.dialogManager->ShowOneButton(
            Translate(object, "Shop/Dialog/PurchaseErrorTitle"),
            Translate(object, "Shop/Dialog/PurchaseErrorMessage") + "\n" + Translate(object, reason),
            Translate(object, "Generic/OK"));
        return;
    }
    const auto points = reply.GetChildData("pointData");
    if (!points) {
        Log().Error("GuardianAbilityDetailUI UpgradeObject missing pointData");
        return;
    }
    // Points arrive as fractions and are rounded to whole ones, so 11.9999 counts as 12 and
    // compares well with what is known.
    const InventoryItem upgraded{.metaID = static_cast<MetaID>(points->GetNumber("metaID")),
                                 .unspent = std::round(points->GetFloat("unspent")),
                                 .spent = std::round(points->GetFloat("spent"))};
    const InventoryItem* known = gameManager.metagameManager->GetInventoryItem(upgraded.metaID);
    // The inventory may have been updated before this answer came. If 50 points are known as spent
    // and the reply says 50 too, there is nothing left to change.
    if (!known || known->GetSpentPoints() != upgraded.GetSpentPoints()) {
        gameManager.metagameManager->UpdateInventoryItem(upgraded);
    }
    // Read after the update, so that the event reports the level just reached.
    const int level = gameManager.metagameManager->GetMetaLevelForMetaID(upgraded.metaID);
    gameManager.customMetricsManager->LogEvent(
        "level_up", EventParameters().Add("character", NameOf(upgraded.metaID)).Add("level", std::int64_t{level}),
        true);
}

// --- Looks -----------------------------------------------------------------------------------------------------------

bool GuardianAbilityDetailUI::HasSkin() const {
    return !IsGuardian() || IsSkinUnlocked(gameManager, metaID, skinId);
}

void GuardianAbilityDetailUI::OnSkinSelected(int skin) {
    // Nothing is stored here. The look becomes the player's choice only in OnSelectButtonClicked.
    skinId = skin;
    ShowTexts();
    skinsPanel->ShowSkinsForCharacter(guardian, skinId);
    RefreshSelectButton();
}

// --- Into the next match ---------------------------------------------------------------------------------------------

/// It comes to everybody who plays on a phone, and from nowhere else.
bool GuardianAbilityDetailUI::IsGiftForPhones() const {
    const ConfigurationManager& configuration = *Shared().configurationManager;
    return configuration.IsFlagEnabled(ConfigurationManager::Flag::MOBILE_IS_AVAILABLE) &&
           configuration.Configuration().mobileloginrewardunlock() == metaID;
}

void GuardianAbilityDetailUI::RefreshSelectButton() {
    const bool lacksSkin = !HasSkin();
    const bool waitsOnPhones = !isSelectable && IsGiftForPhones();
    const auto* offer = isSelectable && lacksSkin ? FindOfferOfSkin(gameManager, metaID, skinId) : nullptr;
    // Exactly one of the four is shown: select for an unlocked item whose look is unlocked,
    // purchase for a missing look on offer, the hint about phones for a locked gift, and the text
    // for all that remains.
    selectButton->object.SetActive(isSelectable && !lacksSkin);
    purchaseButton->object.SetActive(offer != nullptr);
    downloadOnMobile->object.SetActive(waitsOnPhones);
    lockedText->object.SetActive(!offer && !waitsOnPhones && (!isSelectable || lacksSkin));
    if (offer) {
        // The button is kept from one offer to the next, so the former cost has to go before a new
        // one is added.
        if (SceneObject* old = purchaseButton->object.FindChild("Cost")) old->Destroy();
        AddShopCost(purchaseButton->object, *offer);
    } else if (lockedText->object.IsActive()) {
        // For a locked guardian the text tells how to get the guardian itself, whichever look is
        // being tried on. A missing look is explained only once its guardian is unlocked.
        const std::string how = HowToUnlock(gameManager, metaID, isSelectable ? skinId : 0);
        lockedText->SetText(how.empty() ? Translate(object, "Generic/ComingSoon") : how);
    }
}

/// To the service for analytics.
void GuardianAbilityDetailUI::ReportChoice(const char* kind, const std::string& name) const {
    FirebaseAnalyticsManager& analytics = gameManager.customMetricsManager->analytics;
    // Parameters are set one by one on the shared analytics object, so both have to be there
    // before the event is sent.
    analytics.SetEventParameter("content_type", std::string(kind));
    analytics.SetEventParameter("item_id", name);
    analytics.SendEventWithParameters("select_content");
}

void GuardianAbilityDetailUI::OnSelectButtonClicked() {
    LobbyUIManager& lobby = *gameManager.lobbyUIManager;
    if (IsGuardian()) {
        // Saved before the lobby is told, so that whoever hears of the change finds the new look.
        gameManager.metagameManager->SetSkinSelectedForCharacter(metaID, skinId, true);
        // Choosing the guardian who is already set changes at most the look, so the lobby gets
        // only the signal and no new type.
        if (gameManager.desiredPlayerType == guardian) {
            lobby.ChoiceChanged.Raise();  // of the look
        } else {
            lobby.SetDesiredCharacterType(guardian);
        }
        ReportChoice("character", NameOf(guardian));
        ReportChoice("character_skin", std::to_string(skinId));
    } else {
        lobby.SetDesiredAbilityType(Shared().configurationManager->GetAbilityType(metaID));
        ReportChoice("ability", NameOf(metaID));
    }
    gameManager.customMetricsManager->LogEvent(IsGuardian() ? "metagame/select_character" : "metagame/select_ability",
                                               EventParameters().Add("meta_id", NameOf(metaID)), true);
    // Comes last, because the callback from CollectionUI leaves the details and closes the panel.
    if (selectCallback) selectCallback();
}

void GuardianAbilityDetailUI::OnPurchaseButtonPressed() {
    const auto buy = [this] {
        // Looked up again when the purchase really starts, since the step for the nickname lies
        // between the press and this point. If the offer is gone by then, nothing is bought.
        const auto* offer = FindOfferOfSkin(gameManager, metaID, skinId);
        if (!offer) return;
        ShopManager& shop = *gameManager.trade->shopManager;
        // Set before the purchase starts. It ends in the guardian's name and the number of the
        // look, such as 2 for look 2.
        shop.Source = "ShopItemSkin_" + NameOf(guardian) + std::to_string(skinId);
        shop.StartPurchase(offer->id());
    };
    WithNickname(gameManager, WhileOpen(buy));
}

}  // namespace zandrel
