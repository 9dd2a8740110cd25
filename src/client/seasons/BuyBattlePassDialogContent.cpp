/*
 * Builds and runs the dialog that sells the second track of a season, in a plain form and an
 * upsell form that share one class and differ by isUpsell. A template builds the frame and sets
 * that flag and the highlights row; Initialize must follow, as it stores the event, fills the row
 * with rewards the player lacks and adds the buttons. The plain form either sells the track
 * directly or leads on to the upsell form, which offers the track and the bundle side by side.
 * ShowBattlePassMarketingDialog is the way in from outside and also records when the dialog was
 * shown.
 */
#include "client/seasons/BuyBattlePassDialogContent.h"

#include <algorithm>
#include <array>
#include <functional>
#include <utility>

#include "ConfigData.pb.h"
#include "EventData.pb.h"
#include "Shop.pb.h"

#include "accounts/CustomMetricsManager.h"
#include "client/account/NicknameFirst.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/app/TimeManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/seasons/BattlePassController.h"
#include "client/shop/ShopCost.h"
#include "client/shop/ShopManager.h"
#include "client/shop/Trade.h"
#include "client/ui/AddressableCharacterAnimation.h"
#include "client/ui/BasicButton.h"
#include "client/ui/BulletedDialogContent.h"
#include "client/ui/DialogLooks.h"
#include "client/ui/DialogManager.h"
#include "client/ui/ItemCard.h"
#include "client/ui/MetaIDItem.h"
#include "core/LoggerBase.h"
#include "engine/figures/FigureImage.h"
#include "engine/scene/Template.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

constexpr Vector2 REWARD_CARD{176, 156};
constexpr float LINE = 22;  // above and below it
constexpr std::size_t MOST_HIGHLIGHTS = 4;

// Equality leaves out the tier, so an item that comes in several tiers counts as one highlight.
struct TierReward {
    MetaID item;
    int tier;
    bool operator==(const TierReward& other) const { return item == other.item; }
};

// A look is owned per character, so it is asked for by character and skin, everything else by its
// own ID. Reading the skin data before the check is harmless, as protobuf returns a default
// message for an unset field.
bool HasAlready(const MetagameManager& metagame, const ::ConfigData::ConfigData& item) {
    const auto& skin = item.characterskindata();
    return item.has_characterskindata() ? metagame.IsSkinUnlockedForCharacter(skin.charactermetaid(), skin.skinid())
                                        : metagame.IsOwned(item.metaid());
}

/// The best of the second track that the player lacks: guardians and looks first, then abilities.
std::vector<TierReward> HighlightsOf(const ::EventData::EventData& event, const ConfigurationManager& configuration,
                                     const MetagameManager& metagame) {
    // One list for each rank: guardians and looks, then abilities, then chests. Within the first
    // two the order of the tiers is kept.
    std::array<std::vector<TierReward>, 3> byWorth;
    int tier = -1;
    for (const auto& node : event.progressioneventdata().nodes()) {
        // Counts every node from 0, also those without a paid reward, so that the number matches
        // the node's index.
        ++tier;
        for (const auto& credit : node.paidcredit()) {
            const auto item = static_cast<MetaID>(credit.metaid());
            const ::ConfigData::ConfigData& entry = configuration.GetConfigData(item);
            if (HasAlready(metagame, entry)) continue;
            // The tests do not exclude each other. An item that lands in two lists is dropped the
            // second time when the best are picked.
            if (configuration.IsCharacter(item) || entry.has_characterskindata()) byWorth[0].push_back({item, tier});
            if (entry.has_abilitydata()) byWorth[1].push_back({item, tier});
            if (entry.has_chestdata()) byWorth[2].push_back({item, tier});
        }
    }
    // A higher ID comes first. The sort is stable, so of equal chests the one from the earliest
    // tier is in front and is the one that stays.
    std::ranges::stable_sort(byWorth[2], std::greater(), &TierReward::item);  // the rarest
    std::vector<TierReward> best;
    for (const std::vector<TierReward>& rewards : byWorth) {
        for (const TierReward& reward : rewards) {
            // Fills up from the highest rank. One look, two abilities and three different chests
            // give the look, both abilities and the chest with the highest ID.
            if (best.size() < MOST_HIGHLIGHTS && std::ranges::count(best, reward) == 0) best.push_back(reward);
        }
    }
    return best;
}

/// What is new about it, the thing itself, and when it comes.
void AddTierReward(SceneObject& row, const TierReward& reward, const ConfigurationManager& configuration) {
    const ::ConfigData::ConfigData& entry = configuration.GetConfigData(reward.item);
    // The look is tested first, so an entry with skin data is named as one whatever else it holds.
    // A chest gets no words.
    const char* kind = entry.has_characterskindata()            ? "Shop/NewSkin"
                       : configuration.IsCharacter(reward.item) ? "Shop/NewGuardian"
                       : entry.has_abilitydata()                ? "Shop/NewAbility"
                                                                : nullptr;
    SceneObject& column = row.Child("Reward");
    column.Add<ColumnLayout>(4);
    const auto add = [&column](const std::string& words, const Color& color) {
        Text& line = AddLabel(column, words, style::SMALL_SIZE);
        line.color = color;
        line.object.Add<LayoutSize>(REWARD_CARD.x, LINE);
    };
    // The line is added even when empty, so that all cards in the row stand at the same height.
    add(kind ? Translate(row, kind) : "", style::MARK);
    const ItemCard card = AddItemCard(column, reward.item, REWARD_CARD);
    // Only cards that show a figure have something to animate; for others the search finds
    // nothing.
    auto* somebody = card.item.object.FindBelow<FigureImage>(SceneObject::Finding::ALL);
    if (somebody) somebody->object.Add<AddressableCharacterAnimation>();
    add(Translate(row, "BattlePass/Progression/TierName", {{"tierName", std::to_string(reward.tier)}}),
        style::FAINT_TEXT);
}

// Runs before Initialize, which needs the flag and the highlights row that are set here.
void BuildDialog(SceneObject& content, bool isUpsell) {
    auto& dialog = content.Add<BuyBattlePassDialogContent>();
    dialog.isUpsell = isUpsell;
    AddDialogColumn(content, 800);
    AddDialogText(content).SetText(Translate(
        content, isUpsell ? "BattlePass/UpsellDialog/BundleBullet1" : "BattlePass/MarketingDialog/Explanation"));
    dialog.highlights = &content.Child("Highlights");
    // 156 for the card, 22 for each of the two lines and 20 to spare make 220. The height is
    // reserved even when there are no highlights.
    dialog.highlights->Add<LayoutSize>(std::nullopt, REWARD_CARD.y + 2 * LINE + 20);
    dialog.highlights->Add<RowLayout>(style::GAP).spread = LayoutAlign::MIDDLE;
}

/// Of two prices that stand beside each other, and beside a button that says what it is.
void AddCaptions(SceneObject& content) {
    SceneObject& row = content.Child("Captions");
    row.Add<RowLayout>(style::GAP);
    for (const char* text : {"", "BattlePass/PaidTrack", "BattlePass/MarketingDialog/WithTiers"}) {
        Text& caption = AddLabel(row, *text ? Translate(content, text) : "");
        // No width of their own and equal growth give the three captions a third of the row each.
        // The first is empty because the help button needs none.
        caption.object.Add<LayoutSize>(0, std::nullopt).widthGrowth = 1;
    }
}

void LogMarketing(GameManager& hub, const char* what, const std::string& id, const std::string& source) {
    EventParameters parameters;
    parameters.Add("shop_item_id", id);
    // The source is left out of the event when it is empty, as it is when a dialog closes.
    if (!source.empty()) parameters.Add("source", source);
    hub.customMetricsManager->LogEvent(std::string("marketing/") + what, parameters);
}

}  // namespace

// Both templates use the same builder and differ only in the flag.
const Template BuyBattlePassDialogContent::LOOK{"BuyBattlePass",
                                                [](SceneObject& content) { BuildDialog(content, false); }};
const Template BuyBattlePassDialogContent::UPSELL{"BuyBattlePassAndTiers",
                                                  [](SceneObject& content) { BuildDialog(content, true); }};

void BuyBattlePassDialogContent::Initialize(const ::EventData::EventData& event) {
    // Only the address is kept, and the buttons use it later, so the event has to outlive the
    // dialog.
    eventData = &event;
    const ConfigurationManager& configuration = *Shared().configurationManager;
    for (const TierReward& reward : HighlightsOf(event, configuration, *gameManager.metagameManager))
        AddTierReward(*highlights, reward, configuration);
    AddButtons();
}

// The upsell form has help and two offers. The plain form has help and one button, which buys at
// once or opens the upsell form.
void BuyBattlePassDialogContent::AddButtons() {
    const std::string help = Translate(object, "Settings/Help");
    if (isUpsell) {
        AddCaptions(object);
        const auto buttons = AddDialogButtons(object, {{help}, {"", style::BUTTON}, {"", style::MAIN_BUTTON}});
        buttons[0]->SetClickCallback([this] { OnPaidTrackInfoButtonClicked(); });
        SetOffer(*buttons[1], BattlePassController::PAID_TRACK_OFFER);
        return SetOffer(*buttons[2], BattlePassController::BUNDLE_OFFER);
    }
    const auto buttons = AddDialogButtons(object, {{help}, {"", style::MAIN_BUTTON}});
    buttons[0]->SetClickCallback([this] { BattlePassController::ShowInformationAbout(gameManager, *eventData); });
    // Tiers are only offered to who has not passed them.
    MetagameManager& metagame = *gameManager.metagameManager;
    // With a limit of 10, a player at index 9 is led to the choice, while one at index 10 sees
    // just the price of the track.
    const bool hasMore = metagame.GetBattlePassCurrentNodeIndex() < metagame.GetBundleTierLimit(*eventData);
    if (!hasMore) return SetOffer(*buttons[1], BattlePassController::PAID_TRACK_OFFER);
    buttons[1]->SetText(Translate(object, "BattlePass/GetIt"));
    buttons[1]->SetClickCallback([this] { ShowUpsellDialog(); });
}

void BuyBattlePassDialogContent::OnPaidTrackInfoButtonClicked() {
    BattlePassController::ShowInformationAbout(gameManager, *eventData)
        .AddBullet(Translate(object, "BattlePass/UpsellDialog/BundleBullet1"));
}

// The button keeps the bare pointer to the ID for its click, so the string must last as long as
// the button. An unknown ID adds no price.
void BuyBattlePassDialogContent::SetOffer(BasicButton& button, const char* id) {
    if (const auto* offer = Shared().configurationManager->GetShopItemData(id)) AddShopCost(button.object, *offer);
    // The source tells the two forms apart and is worked out at the click.
    button.SetClickCallback(
        [this, id] { Buy(id, isUpsell ? "BattlePass_UpsellDialog" : "BattlePass_MarketingDialog"); });
}

void BuyBattlePassDialogContent::Buy(const char* offer, const char* source) {
    // The purchase may have to wait for a nickname, by which time the dialog is closed. The
    // callback therefore holds the hub and a copy of the season's ID, and nothing of the dialog.
    WithNickname(gameManager, [&hub = gameManager, offer, source, season = eventData->id()] {
        ShopManager& shop = *hub.trade->shopManager;
        // Set first, so that it is in place when the purchase starts.
        shop.Source = source;
        shop.StartPurchase(offer, true, season);
    });
    Close();
}

void BuyBattlePassDialogContent::ShowUpsellDialog() {
    // The suffix keeps the two forms apart in the statistics. OnClose builds the same ID, so that
    // shown and closed can be matched.
    LogMarketing(gameManager, "shown", eventData->id() + "_upsell", "marketing_dialog");
    const ::EventData::EventData& event = *eventData;
    DialogManager& dialogs = *gameManager.dialogManager;
    Close();
    dialogs.ShowFramed<BuyBattlePassDialogContent>(UPSELL, Translate(object, "BattlePass/MarketingDialog/WithTiers"))
        .Initialize(event);
}

// Only a cancel is logged, and only if Initialize has run, since the ID comes from the event.
void BuyBattlePassDialogContent::OnClose(bool isCancel) {
    if (isCancel && eventData) LogMarketing(gameManager, "closed", eventData->id() + (isUpsell ? "_upsell" : ""), "");
}

// Without a dialog address nothing is shown or recorded, but the callback still runs.
void ShowBattlePassMarketingDialog(GameManager& hub, const ::EventData::EventData& event, const std::string& source,
                                   std::function<void()> closed) {
    if (event.battlepassdisplay().marketingdialogaddress().empty()) {
        hub.Log().Warn("ShowBattlePassMarketingDialog MarketingDialogAddress missing for {0}", event.id());
        if (closed) closed();  // other questions wait for it
        return;
    }
    LogMarketing(hub, "shown", event.id(), source);
    const std::int64_t now = hub.timeManager->UtcNow();
    // Players without a record for this season have only the local note below. The check in the
    // lobby takes the later of the two times.
    if (UserEventData* state = hub.metagameManager->FindUserEventData(event.id())) state->MarketingLastShownTime = now;
    // The account forgets it at the next load.
    hub.playerPrefsManager->prefs.SetString("marketing/" + event.id(), std::to_string(now));
    std::function<void(BuyBattlePassDialogContent&)> whenClosed;
    // Wrapped only if there is something to call, because calling an empty std::function throws.
    if (closed) whenClosed = [closed = std::move(closed)](BuyBattlePassDialogContent&) { closed(); };
    hub.dialogManager
        ->ShowFramed<BuyBattlePassDialogContent>(Translate(hub.object, event.battlepassdisplay().titleprefixlocid()),
                                                 true, std::move(whenClosed))
        .Initialize(event);
}

}  // namespace zandrel
