#include "client/collection/GuardianAbilityDetailUI.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include <utility>

#include "ConfigData.pb.h"
#include "Configuration.pb.h"
#include "Shop.pb.h"

#include "accounts/CustomMetricsManager.h"
#include "accounts/DrovanBackendService.h"
#include "client/account/NicknameFirst.h"
#include "client/adverts/AdvertButtons.h"
#include "client/app/AudioManager.h"
#include "client/app/GameManager.h"
#include "client/app/LocalizationManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/StringFormatManager.h"
#include "client/collection/ItemStats.h"
#include "client/collection/Upgrades.h"
#include "client/hud/ResourceUI.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/objects/PictureName.h"
#include "client/quests/QuestsController.h"
#include "client/rewards/RankBadgeUI_NEW.h"
#include "client/shop/OffersManager.h"
#include "client/shop/ShopCost.h"
#include "client/shop/ShopManager.h"
#include "client/shop/Trade.h"
#include "client/ui/AddressableCharacterAnimation.h"
#include "client/ui/BasicButton.h"
#include "client/ui/DialogManager.h"
#include "client/ui/ItemPictures.h"
#include "client/ui/MetaIDItem.h"
#include "core/LoggerBase.h"
#include "engine/animation/Tweens.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"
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
    purchases = Trade::Of(gameManager).shopManager->PurchaseSucceeded.Subscribe([this](const ::Shop::ShopItemData&) {
        if (!IsActive() || !IsGuardian()) return;
        ShowSkins();
        RefreshSelectButton();
    });
}

void GuardianAbilityDetailUI::Show(MetaID shown, bool isLocked, std::function<void()> selected) {
    const ConfigurationManager& configuration = *Shared().configurationManager;
    const bool isOther = std::exchange(metaID, shown) != shown;
    isSelectable = !isLocked;
    isUpgradeConfirmed = false;
    selectCallback = std::move(selected);
    guardian = configuration.IsCharacter(metaID) ? configuration.GetObjectType(metaID) : ObjectType::UNINITIALIZED;
    if (isOther) skinId = IsGuardian() ? gameManager.metagameManager->GetSkinSelectedForCharacter(guardian) : 0;
    if (!IsSkinUnlocked(skinId) && isOther) skinId = 0;

    item->Set(metaID);
    figure->object.SetActive(IsGuardian());
    abilityPicture->SetActive(!IsGuardian());
    rankBadgeUI->object.Parent()->SetActive(IsGuardian() && isSelectable);
    skinRoad->object.SetActive(IsGuardian());
    if (IsGuardian()) {
        const int medals = gameManager.metagameManager->GetMedalsForCharacterObjectType(guardian);
        rankBadgeUI->Show(static_cast<float>(medals), false);
        ShowSkins();
    }
    ShowTexts();
    ShowCost();
    ShowStats();
    ShowUpgrade();
    RefreshSelectButton();
    questButton->object.SetActive(gameManager.metagameManager->FindActiveQuests(metaID) != nullptr &&
                                  gameManager.lobbyUIManager->HasPanel(OverlayState::QUESTS));
    animatesUpgrade = false;
}

void GuardianAbilityDetailUI::ShowTexts() {
    if (!IsGuardian()) {
        const AbilityType ability = Shared().configurationManager->GetAbilityType(metaID);
        itemName->SetText(Translate(object, LocalizationManager::MakeAbilityNameLocId(ability)));
        description->SetText(Translate(object, LocalizationManager::MakeAbilityCapabilitiesLocId(ability)));
        return;
    }
    figure->Show(guardian, skinId);
    itemName->SetText(Translate(object, LocalizationManager::MakeCharacterNameLocId(guardian, skinId)));
    description->SetText(Translate(object, LocalizationManager::MakeCharacterCapabilitiesLocId(guardian, 0)));
}

void GuardianAbilityDetailUI::ShowCost() {
    itemCost->DestroyChildren();
    const auto* costs =
        IsGuardian() ? nullptr
                     : Shared().gameData->abilityCosts.Find(Shared().configurationManager->GetAbilityType(metaID));
    itemCost->SetActive(costs && !costs->empty());
    if (!costs) return;
    for (const StatisticValue& cost : *costs)
        ResourceUI::Add(*itemCost, cost.statisticType, 30).SetValue(static_cast<int>(cost.value));
}

void GuardianAbilityDetailUI::ShowStats() {
    statList->DestroyChildren();
    const int level = gameManager.metagameManager->GetMetaLevelForMetaID(metaID);
    for (const ItemStat& stat : StatsOfItem(gameManager, metaID, level)) {
        Text& amount = AddStat(stat);
        if (animatesUpgrade && !stat.gain.empty()) PunchScale(amount.object, {0.3F, 0.3F}, 0.8F, 1, 0);
    }
}

// --- Levels ----------------------------------------------------------------------------------------------------------

void GuardianAbilityDetailUI::ShowUpgrade() {
    const GameData& rules = *Shared().gameData;
    const int level = gameManager.metagameManager->GetMetaLevelForMetaID(metaID);
    const bool isAtTop = level >= rules.maxUpgradeLevel;
    upgradeRow->SetActive(isSelectable);
    pointsForAdvert->Offer(metaID, isSelectable && !isAtTop);
    upgradeText->SetText("");
    upgradeText->object.SetActive(isSelectable && !isAtTop);
    if (!isSelectable) return;
    currentLevelText->SetText(std::to_string(level));
    nextLevelText->SetText(std::to_string(level + 1));
    for (SceneObject* part : {nextLevelObject, &upgradeButton->object})
        part->SetActive(!isAtTop);
    levelBadgeUI->Show(metaID, animatesUpgrade);
    if (animatesUpgrade) {
        PunchScale(*currentLevelText->object.Parent(), {0.4F, 0.4F}, 0.8F, 1, 0);
        PunchScale(IsGuardian() ? figure->object : *abilityPicture, {0.1F, 0.1F}, 0.8F, 1, 0);
    }
    if (isAtTop) return;
    upgradeButton->button.interactable = true;
    upgradeButton->SetColor(CanUpgrade(gameManager, metaID) ? READY : style::BUTTON * Color{0.6F, 0.6F, 0.6F});
    upgradeButton->SetText(
        gameManager.stringFormatManager->FormatInt(rules.GetNumberRequiredUpgradeCoinsForLevel(level + 1)));
}

void GuardianAbilityDetailUI::ShowUpgradeText(const char* id, const Color& color) {
    upgradeText->SetText(Translate(object, id));
    upgradeText->color = color;
}

/// The first press tells what it takes; the second one does it.
void GuardianAbilityDetailUI::OnUpgradeButtonClicked() {
    const auto points = gameManager.metagameManager->GetMetaUpgradePointInformationForMetaID(metaID);
    if (points.unspentPoints < points.pointsForNextLevel) {
        return ShowUpgradeText("Upgrade/NotEnoughScrolls", style::CLOSE);
    }
    if (!CanUpgrade(gameManager, metaID)) return ShowUpgradeText("Upgrade/NotEnoughCoins", style::CLOSE);
    if (!std::exchange(isUpgradeConfirmed, true)) {
        upgradeButton->SetColor(style::MAIN_BUTTON);
        return ShowUpgradeText("Upgrade/ConfirmMobile", AGREED);
    }
    ShowUpgradeText("Generic/PleaseWaitDotDotDot", AGREED);
    upgradeButton->button.interactable = false;
    upgradeButton->SetText("…");
    // The new level may be there before the answer is.
    animatesUpgrade = true;
    gameManager.backendService->CallFunction("UpgradeObject", {{"MetaID", static_cast<int>(metaID)}},
                                             [this, alive = Ref<SceneObject>(&object)](const DataWrapper& reply) {
                                                 if (alive) OnUpgraded(reply);
                                             });
}

void GuardianAbilityDetailUI::OnUpgraded(const DataWrapper& reply) {
    upgradeText->SetText("");
    if (!DrovanBackendService::IsSuccess(reply)) {
        animatesUpgrade = isUpgradeConfirmed = false;
        ShowUpgrade();
        gameManager.dialogManager->ShowOneButton(
            Translate(object, "Shop/Dialog/PurchaseErrorTitle"),
            Translate(object, "Shop/Dialog/PurchaseErrorMessage") + "\n" + DrovanBackendService::GetErrorMessage(reply),
            Translate(object, "Generic/OK"));
        return;
    }
    const auto points = reply.GetChildData("pointData");
    if (!points) {
        Log().Error("GuardianAbilityDetailUI UpgradeObject missing pointData");
        return;
    }
    const InventoryItem upgraded{.metaID = static_cast<MetaID>(points->GetNumber("metaID")),
                                 .unspent = std::round(points->GetFloat("unspent")),
                                 .spent = std::round(points->GetFloat("spent"))};
    const InventoryItem* known = gameManager.metagameManager->GetInventoryItem(upgraded.metaID);
    if (!known || known->GetSpentPoints() != upgraded.GetSpentPoints()) {
        gameManager.metagameManager->UpdateInventoryItem(upgraded);
    }
    const int level = gameManager.metagameManager->GetMetaLevelForMetaID(upgraded.metaID);
    gameManager.customMetricsManager->LogEvent(
        "level_up", EventParameters().Add("character", NameOf(upgraded.metaID)).Add("level", std::int64_t{level}),
        true);
}

// --- Looks -----------------------------------------------------------------------------------------------------------

bool GuardianAbilityDetailUI::IsSkinUnlocked(int skin) const {
    return gameManager.metagameManager->IsSkinUnlockedForCharacter(metaID, skin);
}

/// The usual one, and those that somebody has drawn or the player owns.
std::vector<int> GuardianAbilityDetailUI::Skins() const {
    std::vector<int> skins{0};
    const std::string usual = GuardianDrawing(scene.sprites, guardian, 0);
    for (const auto& entry : Shared().configurationManager->Configuration().configdatas()) {
        if (!entry.has_characterskindata() || entry.characterskindata().charactermetaid() != metaID) continue;
        const int skin = entry.characterskindata().skinid();
        if (GuardianDrawing(scene.sprites, guardian, skin) != usual || IsSkinUnlocked(skin)) skins.push_back(skin);
    }
    std::ranges::sort(skins);
    return skins;
}

void GuardianAbilityDetailUI::ShowSkins() {
    skinRoad->content->DestroyChildren();
    const std::vector<int> skins = Skins();
    skinRoad->object.SetActive(skins.size() > 1);
    for (const int skin : skins)
        AddSkin(skin);
}

void GuardianAbilityDetailUI::OnSkinSelected(int skin) {
    skinId = skin;
    ShowTexts();
    ShowSkins();
    RefreshSelectButton();
}

const ::Shop::ShopItemData* GuardianAbilityDetailUI::FindOfferOfSkin() const {
    const MetaID skin = Shared().configurationManager->GetMetaIDForSkin(metaID, skinId);
    OffersManager& offers = *Trade::Of(gameManager).offersManager;
    for (const std::string& id : offers.GetCategorizedActiveShopItems()) {
        const ::Shop::ShopItemData* offer = id.empty() ? nullptr : offers.FindOffer(id);
        if (!offer) continue;
        const auto& goods = offer->credittradeitems();
        if (std::ranges::any_of(goods, [skin](const auto& item) { return item.metaid() == skin; })) return offer;
    }
    return nullptr;
}

// --- Into the next match ---------------------------------------------------------------------------------------------

void GuardianAbilityDetailUI::RefreshSelectButton() {
    const bool lacksSkin = IsGuardian() && !IsSkinUnlocked(skinId);
    const ::Shop::ShopItemData* offer = isSelectable && lacksSkin ? FindOfferOfSkin() : nullptr;
    selectButton->object.SetActive(isSelectable && !lacksSkin);
    purchaseButton->object.SetActive(offer != nullptr);
    lockedText->object.SetActive(!offer && (!isSelectable || lacksSkin));
    if (offer) {
        if (SceneObject* old = purchaseButton->object.FindChild("Cost")) old->Destroy();
        AddShopCost(purchaseButton->object, *offer);
    } else if (lockedText->object.IsActive()) {
        const std::string how = HowToUnlock(gameManager, metaID, isSelectable ? skinId : 0);
        lockedText->SetText(how.empty() ? Translate(object, "Generic/ComingSoon") : how);
    }
}

void GuardianAbilityDetailUI::OnSelectButtonClicked() {
    LobbyUIManager& lobby = *gameManager.lobbyUIManager;
    if (IsGuardian()) {
        gameManager.metagameManager->SetSkinSelectedForCharacter(metaID, skinId, true);
        if (gameManager.desiredPlayerType == guardian) {
            lobby.ChoiceChanged.Raise();  // of the look
        } else {
            lobby.SetDesiredCharacterType(guardian);
        }
    } else {
        lobby.SetDesiredAbilityType(Shared().configurationManager->GetAbilityType(metaID));
    }
    gameManager.customMetricsManager->LogEvent(IsGuardian() ? "metagame/select_character" : "metagame/select_ability",
                                               EventParameters().Add("meta_id", NameOf(metaID)), true);
    if (selectCallback) selectCallback();
}

void GuardianAbilityDetailUI::OnPurchaseButtonPressed() {
    WithNickname(gameManager, [this, alive = Ref<SceneObject>(&object)] {
        const ::Shop::ShopItemData* offer = alive ? FindOfferOfSkin() : nullptr;
        if (!offer) return;
        ShopManager& shop = *Trade::Of(gameManager).shopManager;
        shop.Source = "ShopItemSkin_" + NameOf(guardian) + std::to_string(skinId);
        shop.StartPurchase(offer->id());
    });
}

void GuardianAbilityDetailUI::OnQuestButtonClicked() {
    const auto* quests = gameManager.metagameManager->FindActiveQuests(metaID);
    if (!quests || quests->empty()) return;
    gameManager.lobbyUIManager->PushUI(OverlayState::QUESTS, std::make_shared<QuestsDataModel>(quests->front()));
}

}  // namespace zandrel
