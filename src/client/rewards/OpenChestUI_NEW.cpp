/*
 * Leads the player through a list of chests, reward by reward, and ends with a summary of
 * everything. Each chest goes from its contents, which are requested if unknown, to opening, then
 * through AnimateReward, FinishReward and Continue for one reward after another. `openChestIndex`
 * and `rewardBeingShown` say where the player is, and SetUIState derives from them and the state
 * what can be seen and pressed. Balances already include the rewards, so ShowBalances holds back
 * what has not yet been shown. Indices therefore have to be moved before the balances or the state
 * are refreshed.
 */
#include "client/rewards/OpenChestUI_NEW.h"

#include <algorithm>
#include <cmath>

#include "ConfigData.pb.h"

#include "accounts/CustomMetricsManager.h"
#include "accounts/DrovanBackendService.h"
#include "accounts/NoAnswer.h"
#include "client/app/AudioManager.h"
#include "client/app/GameManager.h"
#include "client/app/LocalizationManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/app/ScreenManager.h"
#include "client/controls/AbilityButtonUIManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/rewards/ChestSummaryCard.h"
#include "client/rewards/Doobers.h"
#include "client/rewards/LevelProgressController.h"
#include "client/shop/ShopManager.h"
#include "client/shop/Trade.h"
#include "client/ui/CurrencyChip.h"
#include "client/ui/DialogFrame.h"
#include "client/ui/DialogManager.h"
#include "client/ui/ItemPictures.h"
#include "client/ui/MetaIDWidgets.h"
#include "core/LoggerBase.h"
#include "engine/animation/Tweens.h"
#include "engine/audio/AudioSource.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/Scene.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/ElementGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"
#include "schema/MetaIDType.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

// A new item begins its rise here when it comes out of a chest.
constexpr Vector2 CHEST_PLACE{0, -226};

// These two shake for a shorter time and less strongly in OpenChest.
bool IsSimple(MetaID chest) {
    return chest == MetaID::CHEST_COMMON || chest == MetaID::CHEST_FREE;
}

/// As `treasury/chest` is called in its colours.
std::string LookOf(MetaID chest) {
    // The suffix is added to the names of both the closed and the open picture, so a new one needs
    // a sprite for each. A common chest has none and uses the plain names.
    switch (chest) {
        case MetaID::CHEST_FREE:
            return "-free";
        case MetaID::CHEST_RARE:
            return "-rare";
        case MetaID::CHEST_EPIC:
            return "-epic";
        case MetaID::CHEST_LEGENDARY:
            return "-legendary";
        default:
            return "";
    }
}

Color LightOf(MetaID chest) {
    switch (chest) {
        case MetaID::CHEST_RARE:
            return Hsv(style::GREEN, 0.55, 0.9);
        case MetaID::CHEST_EPIC:
            return Hsv(210, 0.6, 1);
        case MetaID::CHEST_LEGENDARY:
            return Hsv(style::VIOLET, 0.55, 1);
        default:
            return Hsv(style::TEAL, 0.6, 0.9);
    }
}

/// What the backend calls the two kinds that players earn.
int EarnedKindOf(MetaID chest) {
    // 0 stands for a chest that cannot be requested; RequestOpenChest then shows an error without
    // asking the backend.
    switch (chest) {
        case MetaID::CHEST_FREE:
        case MetaID::CHEST_COMMON:
            return 1;
        case MetaID::CHEST_RARE:
        case MetaID::CHEST_EPIC:
        case MetaID::CHEST_LEGENDARY:
            return 2;
        default:
            return 0;
    }
}

/// Of the dialog that has this content.
void KeepTitleInTwoLines(const SceneObject& content) {
    constexpr float LEAST = 12;
    auto& frame = *content.FindInParents<DialogFrame>();
    // The frame gets its size first, because the width decides where the title breaks. Each pass
    // then measures the lines again with a smaller font: a title of size 14 can shrink twice, to
    // 12, and stays there even if it still needs three lines.
    frame.ResizeToContents();
    Text& title = *frame.titleText;
    while (title.Layout().Lines().size() > 2 && title.style.size > LEAST)
        title.style.size -= 1;
}

SoundType SoundOf(MetaID item) {
    switch (item) {
        case MetaID::GEMS:
            return SoundType::COLLECT_GEM;
        case MetaID::COINS:
            return SoundType::COLLECT_GOLD;
        case MetaID::CURRENCY_KEY_DOUBLERS:
            return SoundType::KEY;
        default:
            return SoundType::COLLECT_SCROLL;
    }
}

}  // namespace

OpenChestUI_NEW::OpenChestUI_NEW() {
    Build();
}

/// Others may come while some are open; what those hold is the player's already.
void OpenChestUI_NEW::SetModel(std::shared_ptr<UIModel> newModel) {
    // `openChestModel` is set only between Show and Hide, so it tells whether the panel is open.
    // Hiding first runs the old model's close callback before the new model takes its place.
    const bool isOpen = openChestModel != nullptr;
    if (isOpen) Hide();
    UIController::SetModel(std::move(newModel));
    if (isOpen) Show();
}

void OpenChestUI_NEW::Show() {
    UIController::Show();
    openChestModel = ModelAs<OpenChestModel>();
    openChestIndex = 0;
    // A missing or empty list leads straight to the summary state, from which StepBack does not
    // hold the player back.
    if (!openChestModel || openChestModel->openChestDatas.empty()) {
        Log().Error("OpenChestUINEW.Show: expected chests");
        return SetUIState(OpenChestUIState::SHOW_SUMMARY);
    }
    LogRegistration("start");
    StartOpenChestContents();
}

void OpenChestUI_NEW::Hide() {
    StopCurrentAnimation();
    if (spinner) spinner->Close();
    loop->Stop();
    // The figures held back by ShowBalances make sense only while chests are being opened, so they
    // are withdrawn here.
    for (const auto& [currency, chip] : balances)
        chip->SetOverride({});
    UIController::Hide();
    if (!openChestModel) return;
    LogRegistration("close");
    // The callback is taken out and the model dropped before the call. Whatever the callback does,
    // even showing this panel again, then meets a closed panel and is not undone by the rest of
    // this method.
    const auto closed = std::move(openChestModel->closeCallback);
    openChestModel = nullptr;
    if (closed) closed();
}

/// Nobody leaves without having seen what is theirs now.
bool OpenChestUI_NEW::StepBack() {
    // The comparison relies on the order of the enum: states before CHEST_CLOSED have no contents
    // to show yet. Returning false leaves the step back to the caller, true means that it was used
    // up here to go to the summary.
    if (!openChestModel || openChestUIState < OpenChestUIState::CHEST_CLOSED ||
        openChestUIState == OpenChestUIState::SHOW_SUMMARY) {
        return false;
    }
    StopCurrentAnimation();
    loop->Stop();
    // The last chest with an index past its last reward means that nothing is still to come, so
    // PrepareSummary shows the full balances. The contents of that chest must be known, as they
    // are dereferenced here.
    openChestIndex = openChestModel->openChestDatas.size() - 1;
    SelectReward(Chest().rewardList->size());
    PrepareSummary();
    return true;
}

// Needs a model, which is why Hide calls it before dropping `openChestModel`.
void OpenChestUI_NEW::LogRegistration(const char* step) const {
    if (!openChestModel->isRegistrationReward) return;
    gameManager.customMetricsManager->LogEvent(
        std::string("metagame/registration_chest_") + step,
        EventParameters().Add("stack_contents", gameManager.lobbyUIManager->UIStackContents()));
}

// --- Chest by chest --------------------------------------------------------------------------------------------------

void OpenChestUI_NEW::StartOpenChestContents() {
    // Selecting the first reward comes before the balances, which would otherwise be reckoned with
    // the position in the previous chest.
    SelectReward(0);
    ShowBalances();
    if (!hasShownFirstPurchaseDialog && std::ranges::count(Chest().tags, "firstPurchase") > 0) {
        // Set before the dialog opens, because its button calls this method again and must then
        // get past this branch.
        hasShownFirstPurchaseDialog = true;
        SetUIState(OpenChestUIState::UNINITIALIZED);
        ShowLight(LightOf(Chest().chestType));
        // Has to follow SetUIState, which shows the stage in every state but the summary.
        stage->SetActive(false);
        const auto open = WhileOpen([this] { StartOpenChestContents(); });
        KeepTitleInTwoLines(gameManager.dialogManager->ShowOneButton(
            Translate(object, "Shop/FirstPurchaseBonus/Name"), Translate(object, "Shop/FirstPurchaseBonus/Dialog/Body"),
            Translate(object, "Generic/OK"), open, {}, false));
        return;
    }
    stage->SetActive(true);
    chest->object.SetActive(HasChest());
    chest->sprite = scene.sprites.Find("treasure/chest" + LookOf(Chest().chestType));
    ShowLight(LightOf(Chest().chestType));
    if (HasChest()) PlayLoop(SoundType::CHEST_GLOW_LOOP);
    // Chests from a claim or purchase bring their contents along; an earned chest has to ask for
    // them first.
    Chest().rewardList ? StartRewardAnimation() : RequestOpenChest();
}

void OpenChestUI_NEW::RequestOpenChest() {
    SetUIState(OpenChestUIState::LOADING);
    const int kind = EarnedKindOf(Chest().chestType);
    if (kind == 0) {
        Log().Error("OpenChestUINEW.RequestOpenChest: unrecognized chest type {0}", NameOf(Chest().chestType));
        return ShowError("Lobby/Dialog/ErrorOpeningChestUnrecognizedMessage");
    }
    // The answer may come after the panel is gone, shows another model or another player has
    // signed in. Hence the handler holds the panel and the model without owning them, and
    // remembers who asked. A reply for another player is not parsed at all, and the panel closes
    // if it was still waiting.
    const auto answered = [&hub = gameManager, panel = Ref<OpenChestUI_NEW>(this),
                           asked = std::weak_ptr<UIModel>(model), source = NameOf(Chest().chestType),
                           owner = gameManager.backendService->GetPlayerID()](const DataWrapper& reply) {
        const bool isAwaited = panel && panel->openChestModel && asked.lock() == panel->model;
        if (owner != hub.backendService->GetPlayerID()) {
            if (isAwaited) panel->Close();
            return;
        }
        // The answer counts, whether or not the player has waited for it.
        hub.metagameManager->ParseCurrencyAndChestData(reply, source);
        // Both parsers run before the panel goes on, since OnChestOpened reads the contents and
        // the balances from MetagameManager rather than from the reply.
        hub.metagameManager->ParseMetaGameInventory(reply);
        if (isAwaited) panel->OnChestOpened(reply);
    };
    gameManager.backendService->RequestOpenChest(kind, answered);
}

void OpenChestUI_NEW::OnChestOpened(const DataWrapper& reply) {
    const std::vector<InventoryItem>& contents = gameManager.metagameManager->lastChestContents;
    if (DrovanBackendService::IsError(reply) || contents.empty()) {
        Log().Error("OpenChestUINEW Show.RequestOpenChest: {0}",
                    DrovanBackendService::IsError(reply) ? "error: " + DrovanBackendService::GetErrorMessage(reply)
                                                         : "got null or empty rewardList");
        // A lost answer keeps its own message, by which ShowError picks a different dialog: the
        // chest may have been opened all the same.
        const bool isLost = DrovanBackendService::GetErrorMessage(reply) == NO_ANSWER;
        return ShowError(isLost ? NO_ANSWER : "Lobby/Dialog/ErrorOpeningChestNoDataMessage");
    }
    Chest().rewardList = contents;
    // Selected a second time because there was no reward list at the first, which left
    // `amountLeft` at 0. Without this, the balance would show the first reward before it has
    // flown.
    SelectReward(0);
    ShowBalances();
    StartRewardAnimation();
}

// The state stays as it is, so the spinner has to be closed here and not by SetUIState. Either
// dialog ends by closing the panel.
void OpenChestUI_NEW::ShowError(const std::string& message) {
    if (spinner) spinner->Close();
    const auto close = WhileOpen([this] { Close(); });
    if (message == NO_ANSWER) return gameManager.trade->shopManager->ShowUncertain(close);
    gameManager.dialogManager->Tell("Lobby/Dialog/ErrorOpeningChestTitle", message, {}, close);
}

// With a chest this waits for a click on it; without one there is nothing to open and the first
// reward comes at once.
void OpenChestUI_NEW::StartRewardAnimation() {
    LogRegistration("animation_start");
    SetUIState(OpenChestUIState::CHEST_CLOSED);
    if (!HasChest()) AnimateReward();
}

/// It shakes, the harder the rarer it is, and flies open.
void OpenChestUI_NEW::OpenChest() {
    SetUIState(OpenChestUIState::CHEST_OPENING);
    gameManager.audioManager->PlaySound(SoundType::CHEST_OPENING_SHAKE);
    const float seconds = IsSimple(Chest().chestType) ? 0.7F : 1.1F;
    const float strength = IsSimple(Chest().chestType) ? 9 : 16;
    RectTransform& place = chest->object.Rect();
    reveal = Sequence(chest->object);
    // Squashing and shaking run side by side for the same time, and the contents are revealed once
    // both have ended. The shake moves only the shift, not the anchored position, so the chest's
    // real place is kept and RevealContents can simply clear the shift.
    reveal.Append(ScaleTo(chest->object, {1.12F, 0.88F}, seconds).SetEase(Ease::IN_QUAD))
        .Join(Shake(chest->object, {strength, strength / 3, 0}, seconds, 18, 40, false,
                    [&place](Vector3 by) {
                        place.SetShift({by.x, by.y});
                    }))
        .Call([this] { RevealContents(); });
}

void OpenChestUI_NEW::RevealContents() {
    chest->sprite = scene.sprites.Find("treasure/chest-open" + LookOf(Chest().chestType));
    chest->object.Rect().SetShift({});
    // From the flat shape in which the shaking ended, the chest jumps to a tall one and springs
    // back to its normal size.
    chest->object.transform.SetLocalScale({0.85F, 1.2F});
    ScaleTo(chest->object, 1, 0.5F).SetEase(Ease::OUT_ELASTIC);
    glow->color.a = 1;
    FadeTo(*glow, 0.45F, 0.8F);
    gameManager.audioManager->PlaySound(SoundType::CHEST_OPENING_MAGIC);
    PlayLoop(SoundType::CHEST_SPARKLE_LOOP);
    gameManager.audioManager->FadeOutAndStopSound(*loop, 2, 1);
    AnimateReward();
}

// --- Reward by reward ------------------------------------------------------------------------------------------------

void OpenChestUI_NEW::SelectReward(std::size_t index) {
    // An index past the end is allowed and means that this chest has nothing more to show; both
    // counters are then 0. For 8 points 8 pictures are awaited, for 120 only 50, and this number
    // has to match what ShowDoobers sends, as the last arrival finishes the reward.
    rewardBeingShown = index;
    const InventoryItem* selected = CurrentReward();
    amountLeft = selected ? std::max(0, selected->GetUnspentPoints()) : 0;
    rewardItemsLeft = std::min(amountLeft, MOST_DOOBERS);
}

// Null while the contents are unknown or once they have all been shown. The pointer leads into the
// list itself, so it must not be kept when the list is replaced.
const InventoryItem* OpenChestUI_NEW::CurrentReward() const {
    const auto& rewards = Chest().rewardList;
    return rewards && rewardBeingShown < rewards->size() ? &(*rewards)[rewardBeingShown] : nullptr;
}

// Adds up what the balance already has but the player has not seen: the rest of the current
// reward, the later rewards of this chest and all of the following chests. Those with unknown
// contents are skipped. The sum is rounded up, so a fraction is held back as a whole unit.
int OpenChestUI_NEW::StillToCome(MetaID currency) const {
    float sum = 0;
    for (std::size_t index = openChestIndex; index < openChestModel->openChestDatas.size(); ++index) {
        const auto& rewards = openChestModel->openChestDatas[index].rewardList;
        if (!rewards) continue;
        const std::size_t shown = index == openChestIndex ? rewardBeingShown + 1 : 0;
        for (std::size_t number = shown; number < rewards->size(); ++number) {
            if ((*rewards)[number].metaID == currency) sum += (*rewards)[number].unspent;
        }
    }
    const InventoryItem* current = CurrentReward();
    if (current && current->metaID == currency) sum += static_cast<float>(amountLeft);
    return static_cast<int>(std::ceil(sum));
}

void OpenChestUI_NEW::ShowBalances() {
    // With a balance of 500, 30 coins still flying and 100 in the next chest, the chip shows 370.
    // The lower limit of 0 covers a balance that does not include the rewards yet.
    for (const auto& [currency, chip] : balances)
        chip->SetOverride(
            std::max(0, gameManager.metagameManager->GetCurrencyBalance(currency) - StillToCome(currency)));
}

void OpenChestUI_NEW::AnimateReward() {
    const InventoryItem* shown = CurrentReward();
    // An empty chest is passed over this way, on to the next one or the summary.
    if (!shown) return Continue();
    SetUIState(OpenChestUIState::ANIMATING_REWARD);
    gameManager.audioManager->PlaySound(SoundType::CHEST_CONTENT_WOOSH);
    reward->SetActive(true);
    rewardItem->Set(shown->metaID);
    nameText->SetTranslation(LocalizationManager::MakeMetaNameLocID(shown->metaID, *Shared().configurationManager));
    const std::string subtitle = SubtitleOf(shown->metaID);
    // An empty answer of SubtitleOf hides the line.
    subtitleText->object.SetActive(!subtitle.empty());
    subtitleText->SetTranslation(subtitle);
    const bool isNew = IsNew(*shown, *Shared().configurationManager);
    newSign->SetActive(isNew);
    amountText->object.SetActive(!isNew);
    amountText->SetText("+" + std::to_string(shown->GetUnspentPoints()));
    isNew ? RevealNewItem(*shown) : AnimateAmount(*shown);
}

/// How rare it is and what, or whose.
std::string OpenChestUI_NEW::SubtitleOf(MetaID item) const {
    const ConfigurationManager& configuration = *Shared().configurationManager;
    const ::ConfigData::ConfigData& entry = configuration.GetConfigData(item);
    const std::string rarity = NameOf(entry.raritydata().raritytype());
    switch (GetMetaIDType(entry)) {
        case MetaIDType::CHARACTER:
            return "Shop/Character/" + rarity;
        case MetaIDType::ABILITY:
            return "Shop/Ability/" + rarity;
        default:
            break;
    }
    // A mark with a name of its own answers with that; one without falls through to the character
    // it belongs to. The result is a translation key, not the text, and is empty where no owner is
    // known.
    if (entry.has_markdata() && !entry.metadata().namelocid().empty()) return entry.metadata().namelocid();
    MetaID owner = MetaID::UNINITIALIZED;
    if (entry.has_characterskindata()) owner = entry.characterskindata().charactermetaid();
    if (entry.has_emotedata()) owner = entry.emotedata().charactermetaid();
    if (entry.has_markdata()) owner = entry.markdata().charactermetaid();
    if (entry.has_tombstonedata()) owner = entry.tombstonedata().charactermetaid();
    return owner == MetaID::UNINITIALIZED ? "" : LocalizationManager::MakeMetaNameLocID(owner, configuration);
}

void OpenChestUI_NEW::AnimateAmount(const InventoryItem& shown) {
    reward->Rect().SetAnchoredPosition(REWARD_PLACE);
    reward->transform.SetLocalScale(0.3F);
    ScaleTo(*reward, 1, 0.3F).SetEase(Ease::OUT_BACK);
    infoPanel->alpha = 1;
    // Comes before the pictures start, since each arrival adds to the amount from which the bar
    // begins here.
    PrepareProgress(shown);

    const ItemLook look = LookOfItem(scene.sprites, *Shared().configurationManager, shown.metaID);
    const auto chip = balances.find(shown.metaID);
    // Currencies with a chip fly to it, other things to the progress bar. The answered object is
    // kept so that StopCurrentAnimation can end the flight, after which no picture calls back any
    // more.
    doobers = ShowDoobers({
        .picture = look.isFigure ? "items/currency-character-scrolls" : look.name,
        .count = shown.GetUnspentPoints(),
        .source = HasChest() ? chest->object : *outOfChest,
        .destination = chip != balances.end() ? chip->second->object : progressBar->object,
        .gathering = outOfChest,
        .rises = HasChest(),
        .sound = SoundOf(shown.metaID),
        .arrived = [this](float progress) { OnRewardItemArrived(progress); },
    });
}

/// The player owns it already: the bar begins where it stood before.
void OpenChestUI_NEW::PrepareProgress(const InventoryItem& shown) {
    const MetagameManager& metagame = *gameManager.metagameManager;
    const int points = shown.GetUnspentPoints();
    if (shown.metaID == MetaID::CURRENCY_KEY_DOUBLERS) {
        // With 12 keys of which 5 are from this reward, the number runs from 7 to 12. If the
        // balance says 3, it cannot include them yet, so the number runs from 0 to 5 instead of
        // starting below zero.
        progressAmountEnd = std::max(metagame.GetCurrencyBalance(shown.metaID), points);
        return progressBar->SetSolidNumber(progressAmountEnd - points);
    }
    if (!IsAbilityOrCharacter(Shared().configurationManager->GetConfigData(shown.metaID))) return progressBar->Hide();
    const auto upgrade = metagame.GetMetaUpgradePointInformationForMetaID(shown.metaID);
    const bool isCounted = upgrade.unspentPoints >= points;  // the inventory may come later
    // For 15 points, an inventory of 40 is taken to include them and the bar goes from 25 to 40.
    // One of 10 cannot include them, so it goes from 10 to 25.
    const int before = isCounted ? upgrade.unspentPoints - points : upgrade.unspentPoints;
    progressAmountEnd = before + points;
    // The level is set before the amount, because SetAmount keeps the bounds and draws with them.
    progressBar->SetLevelAndNextXP(upgrade.currentLevel, upgrade.pointsForNextLevel, 0);
    progressBar->SetAmount(static_cast<float>(before));
}

/// It rises out of the chest as a shadow, and comes to light.
void OpenChestUI_NEW::RevealNewItem(const InventoryItem& shown) {
    progressBar->Hide();
    infoPanel->alpha = 0;
    auto& picture = reward->Get<MetaIDImage>();
    const auto light = [&picture](float share) { picture.SetColor({share, share, share}); };
    // Black makes the picture a mere outline; raising the share to 1 later gives it back its own
    // colours.
    light(0);
    const Color rarity = AbilityButtonUIManager::GetRarityColor(
        Shared().configurationManager->GetConfigData(shown.metaID).raritydata().raritytype());

    reveal = Sequence(*reward);
    // Out of a chest the item rises 60 above its place, then settles while it grows, and lights up
    // last: 0.45, 0.4 and 0.33 seconds, 1.18 in all. Without a chest it grows on the spot and
    // takes 0.73.
    if (HasChest()) {
        reward->Rect().SetAnchoredPosition(CHEST_PLACE);
        reward->transform.SetLocalScale(0.2F);
        reveal.Append(MoveAnchoredTo(*reward, REWARD_PLACE + Vector2{0, 60}, 0.45F).SetEase(Ease::OUT_CUBIC))
            .Append(MoveAnchoredTo(*reward, REWARD_PLACE, 0.4F).SetEase(Ease::IN_OUT_SINE))
            .Join(ScaleTo(*reward, 1.25F, 0.4F).SetEase(Ease::OUT_BACK));
    } else {
        reward->Rect().SetAnchoredPosition(REWARD_PLACE);
        reward->transform.SetLocalScale(0.4F);
        reveal.Append(ScaleTo(*reward, 1.25F, 0.4F).SetEase(Ease::OUT_BACK));
    }
    reveal
        .Call([this, rarity] {
            ShowLight(rarity);
            innerRays->object.SetActive(true);
        })
        .Append(Change(*reward, 0, 1, 0.33F, light))
        .Join(FadeTo(*infoPanel, 1, 0.33F))
        .Call([this] { FinishReward(); });
    // Done while the reveal is only starting, so that the tag is stored even if a click cuts the
    // reveal short.
    gameManager.backendService->userAccountData.AddNewTag(NameOf(shown.metaID));
    gameManager.backendService->SavePlayerDataIfNecessary();
}

void OpenChestUI_NEW::OnRewardItemArrived(float progress) {
    // The cast drops fractions: if 50 pictures stood for 2.4 each of 120, they would take off 100
    // and leave 20, which FinishReward clears. The bar gets the unrounded share.
    amountLeft -= static_cast<int>(progress);  // what is left of each comes with the last
    if (progressBar->object.IsActive()) progressBar->Add(progress);
    ShowBalances();
    // Pictures are counted instead of the amount, as the rounded amount may not reach 0 by itself.
    if (--rewardItemsLeft == 0) FinishReward();
}

/// At once, wherever its parts still were.
void OpenChestUI_NEW::FinishReward() {
    // Reached from the last arrival, the end of a reveal or a click in between. The animations are
    // stopped without being completed, so everything below sets the final values itself, and none
    // of it may depend on how far they had got.
    StopCurrentAnimation();
    amountLeft = 0;
    ShowBalances();
    const InventoryItem* shown = CurrentReward();
    if (shown && !IsNew(*shown, *Shared().configurationManager)) {
        // Sets the exact end, which makes up for pictures that were still under way and for
        // rounding on the way.
        if (progressBar->object.IsActive()) progressBar->SetAmount(static_cast<float>(progressAmountEnd));
    } else if (shown) {
        reward->Rect().SetAnchoredPosition(REWARD_PLACE);
        reward->transform.SetLocalScale(1.25F);
        reward->Get<MetaIDImage>().SetColor(WHITE);
        infoPanel->alpha = 1;
        innerRays->object.SetActive(true);
        gameManager.audioManager->PlaySound(SoundType::ABILITY_UNLOCKED);
    }
    // Comes last because SetUIState puts out the inner rays in every state but this one, where it
    // leaves them as they are.
    SetUIState(OpenChestUIState::SHOWING_REWARD);
}

void OpenChestUI_NEW::StopCurrentAnimation() {
    reveal.Kill();
    // Some tweens, such as the growing in AnimateAmount, are not part of `reveal` and have to be
    // stopped separately. Otherwise they would go on changing the next reward.
    KillTweens(*reward);
    KillTweens(*infoPanel);
    if (doobers) doobers->Destroy();
    doobers = {};
}

void OpenChestUI_NEW::Continue() {
    SelectReward(rewardBeingShown + 1);
    if (CurrentReward()) return AnimateReward();
    reward->SetActive(false);
    // The index stays on the last chest instead of going past it, so Chest() can still be used
    // while the summary is shown.
    if (openChestIndex + 1 >= openChestModel->openChestDatas.size()) return PrepareSummary();
    ++openChestIndex;
    StartOpenChestContents();
}

void OpenChestUI_NEW::PrepareSummary() {
    constexpr float STEP = 0.3F;
    ShowBalances();
    SetUIState(OpenChestUIState::SHOW_SUMMARY);
    cards->DestroyChildren();  // of chests that were opened before these came
    float delay = 0;
    for (const OpenChestModel::OpenChestData& opened : openChestModel->openChestDatas) {
        // Every chest must have its contents by now, since the list is dereferenced without a
        // check. The cards follow each other across chests, so the third appears after 0.6 seconds
        // whichever chest it came from.
        for (const InventoryItem& item : *opened.rewardList) {
            AddChestSummaryCard(*cards, item).Appear(delay);
            delay += STEP;
        }
    }
    FitSummary(cards->Children().size());
}

// --- What the player does --------------------------------------------------------------------------------------------

void OpenChestUI_NEW::OnContinueClicked() {
    // Clicks in states not named here do nothing, so a chest that is loading or already shaking
    // cannot be opened twice.
    switch (openChestUIState) {
        case OpenChestUIState::CHEST_CLOSED:
            return OpenChest();
        case OpenChestUIState::SHOWING_REWARD:
            return Continue();
        case OpenChestUIState::ANIMATING_REWARD: {
            // Asked before FinishReward and kept, because it decides whether one click both ends
            // the flight and moves on. A new item needs a second click.
            const bool isAmount = CurrentReward() && CurrentReward()->GetUnspentPoints() > 0;
            FinishReward();
            // Something new deserves another look.
            if (isAmount) Continue();
            return;
        }
        default:
            return;
    }
}

void OpenChestUI_NEW::OnSkipClicked() {
    StopCurrentAnimation();
    // An index past the last reward counts this whole chest as shown, so its amounts are no longer
    // held back. The chests after it are still opened one by one.
    SelectReward(Chest().rewardList->size());
    OnContinueClicked();
}

// What is visible is worked out afresh from the state and the selected reward, so callers select
// the reward first. Anything they want shown differently has to be set after this call.
void OpenChestUI_NEW::SetUIState(OpenChestUIState newState) {
    openChestUIState = newState;
    if (newState == OpenChestUIState::LOADING) {
        spinner = &gameManager.dialogManager->ShowLoadingSpinner();
    } else if (spinner) {
        spinner->Close();
        spinner = {};
    }
    const auto is = [newState](auto... states) { return ((newState == states) || ...); };
    // Show comes here even without a model or chests, so both are checked before Chest() is used.
    const std::size_t rewards = openChestModel && !openChestModel->openChestDatas.empty() && Chest().rewardList
                                    ? Chest().rewardList->size()
                                    : 0;
    const bool hasSummary = is(OpenChestUIState::SHOW_SUMMARY);
    summary->SetActive(hasSummary);
    stage->SetActive(!hasSummary);
    const bool hasCorner = !hasSummary || !gameManager.screenManager->IsScreenSmall();  // where the ribbon reaches
    balances.at(MetaID::COINS)->object.Parent()->SetActive(hasCorner);
    // The state is tested first, so that CurrentReward is not asked in the summary state, where
    // there may be no chest at all.
    const bool hasReward = is(OpenChestUIState::ANIMATING_REWARD, OpenChestUIState::SHOWING_REWARD) && CurrentReward();
    reward->SetActive(hasReward);
    infoPanel->object.SetActive(hasReward);
    if (!hasReward) progressBar->Hide();
    if (!is(OpenChestUIState::SHOWING_REWARD)) innerRays->object.SetActive(false);
    // Offered only if another reward follows in this chest: of three, it is there for the first
    // two and gone for the last.
    skipButton->SetActive(hasReward && rewardBeingShown + 1 < rewards);
    sideButton->SetActive(is(OpenChestUIState::CHEST_CLOSED, OpenChestUIState::SHOWING_REWARD));
    sideButtonText->SetTranslation(is(OpenChestUIState::CHEST_CLOSED) ? "OpenChest/Open" : "OpenChest/Next");
}

void OpenChestUI_NEW::ShowLight(const Color& color) {
    constexpr float SECONDS = 0.4F;
    // The ground takes a fifth of the light, but more of its blue and a little extra, so it stays
    // bluish under any colour: white gives 0.2, 0.2 and 0.36.
    const Color dark{color.r * 0.2F, color.g * 0.2F, color.b * 0.3F + 0.06F};
    ColorTo(*ground, dark, SECONDS);
    ColorTo(*rays, color.WithAlpha(0.38F), SECONDS);
}

// Both loops share one source, so a single Stop in Hide or StepBack ends whichever is playing.
void OpenChestUI_NEW::PlayLoop(SoundType sound) {
    gameManager.audioManager->PlaySound(sound, {}, loop, true);
}

}  // namespace zandrel
