/*
 * Shows one season as a road of tiers and keeps it up to date. SetModel picks the season, either
 * the one in the model or the active one, and SetEvent makes it current; ShowNodes lays out the
 * columns, and Refresh sets the buttons, texts and lights that depend on claims, time and
 * purchases. A new day or a purchase of a season offer leads back through SetEvent. isPrevious is
 * set in ShowNodes and read in Refresh and OnDayChanged, so the road must be laid out before
 * either relies on it.
 */
#include "client/seasons/BattlePassController.h"

#include <algorithm>
#include <utility>

#include "ConfigData.pb.h"
#include "EventData.pb.h"
#include "Shop.pb.h"

#include "client/app/GameManager.h"
#include "client/app/LocalizationManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/app/ScreenManager.h"
#include "client/app/TimeManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/seasons/BattlePassKeySlider.h"
#include "client/seasons/BuyBattlePassDialogContent.h"
#include "client/seasons/EventDataModel.h"
#include "client/seasons/RoadLooks.h"
#include "client/shop/ShopManager.h"
#include "client/shop/Trade.h"
#include "client/ui/AddressableImage.h"
#include "client/ui/BulletedDialogContent.h"
#include "client/ui/CountBadge.h"
#include "client/ui/Countdown.h"
#include "client/ui/DialogManager.h"
#include "core/LoggerBase.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

BattlePassController::BattlePassController() {
    Build();
}

void BattlePassController::OnCreated() {
    ProgressionController::OnCreated();
    changes.push_back(gameManager.timeManager->DayChanged.Subscribe([this] { OnDayChanged(); }));
    changes.push_back(
        gameManager.trade->shopManager->PurchaseSucceeded.Subscribe([this](const ::Shop::ShopItemData& bought) {
            if (SellsSeason(bought.id()) && IsActive()) SetEvent(eventData);
        }));
}

bool BattlePassController::SellsSeason(const std::string& offerID) {
    return offerID == PAID_TRACK_OFFER || offerID == TIER_OFFER || offerID == BUNDLE_OFFER;
}

void BattlePassController::SetModel(std::shared_ptr<UIModel> newModel) {
    ProgressionController::SetModel(std::move(newModel));
    // A model without event data means the active season. That can be null as well, so the display
    // check tests the pointer first.
    const auto* asked = ModelAs<EventDataModel>();
    const auto* event = asked ? &asked->eventData : gameManager.metagameManager->GetActiveBattlePassEvent();
    ChooseEvent(event, event && event->has_battlepassdisplay(), "BattlePassController", "BattlePassDisplay");
    if (IsActive() && eventData) SetEvent(eventData);
}

/// A new season replaces the old one, unless that is what the player looks at.
void BattlePassController::OnDayChanged() {
    if (!IsActive() || isPrevious) return;
    const auto* now = gameManager.metagameManager->GetActiveBattlePassEvent();
    if (!now) {
        Log().Error(
            "BattlePassController.OnDayChanged: no newEventData, returning to lobby (something wrong with config)?");
        return Close();
    }
    if (now != eventData) SetEvent(now);
}

int BattlePassController::GetProgressValue() const {
    return gameManager.metagameManager->GetCurrentProgressionValue(*eventData);
}

// --- The road --------------------------------------------------------------------------------------------------------

Vector2 BattlePassController::CardSize() const {
    return gameManager.screenManager->IsScreenSmall() ? Vector2{148, 130} : Vector2{172, 186};
}

void BattlePassController::ShowNodes() {
    isPrevious = eventData == gameManager.metagameManager->GetPreviousBattlePassEvent();
    banner->ShowIfThere(eventData->battlepassdisplay().bannerimageaddress());
    // The entries refer to milestones and rewards of the road that is being replaced, so they go
    // before new ones are added.
    tierNumbers.clear();
    // The last node is the repeatable one and gets its own column. With 31 nodes, indices 0 to 29
    // become tiers and 30 the final one; with none, tiers is -1 and nothing is added.
    const int tiers = Progression().nodes_size() - 1;
    for (int index = 0; index < tiers; ++index)
        AddTier(index);
    if (tiers >= 0) AddFinalTier();
}

// Needs a node after this one, whose counter ends the stretch of way; ShowNodes guarantees it by
// stopping short of the last.
void BattlePassController::AddTier(int index) {
    constexpr float GAP = 20;
    constexpr float MILESTONE = 58;
    const Vector2 size = CardSize();
    const auto& node = Progression().nodes(index);
    const int value = GetProgressValue();
    SceneObject& column = road->content->Child("Tier");
    column.Add<LayoutSize>(size.x + GAP, std::nullopt);
    AddWay(column, {.length = size.x + GAP,
                    .share = ShareOfWay(node.counterminimum(), Progression().nodes(index + 1).counterminimum(), value),
                    .color = Hsv(style::PINK, 0.4, 1)});
    SceneObject& milestone = AddMilestone(column, 0, MILESTONE, false);
    AddMilestoneNumber(milestone, std::to_string(index));
    const NodeBehavior* reward = nullptr;
    // The order matters: the free track comes second, so where a tier has both, its state decides
    // whether the number is lit.
    for (const auto track : {MetagameManager::PAID_TRACK, MetagameManager::FREE_TRACK}) {
        if (!ProgressionNodeHasTrackIndex(node, track)) continue;
        const float side = track == MetagameManager::PAID_TRACK ? 1.0F : -1.0F;
        SceneObject& place = AddRectangle(column, "Reward", size);
        // Half a card, half a milestone and 4 to spare: 93 + 29 + 4 = 126 from the middle with the
        // usual cards, 65 + 29 + 4 = 98 on small screens, to opposite sides for the two tracks.
        place.Rect().SetAnchoredPosition({0, side * (size.y / 2 + MILESTONE / 2 + 4)});
        auto& made = place.Add<NodeBehavior>(NodeBehavior::Place{node, index, track, false, true}, size);
        AddNode(made);
        reward = &made;  // the free one, where there is one
    }
    // A tier without a reward on either track has no state to follow, so its number stays unlit.
    if (reward) tierNumbers.push_back({milestone, *reward});
}

/// It comes again and again.
void BattlePassController::AddFinalTier() {
    const int index = Progression().nodes_size() - 1;
    const auto& node = Progression().nodes(index);
    const Vector2 size = CardSize();
    SceneObject& column = road->content->Child("FinalTier");
    // Room for the card and for the words beside it: with cards 172 wide the column is 394, and
    // the words take 208 to 370.
    column.Add<LayoutSize>(size.x * 2 + 50, std::nullopt);
    SceneObject& place = AddRectangle(column, "Reward", size);
    place.Rect().SetPlace({0, 0.5F}, {size.x / 2 + 20, 0});
    AddNode(place.Add<NodeBehavior>(NodeBehavior::Place{node, index, MetagameManager::FREE_TRACK, true, true}, size));

    const UserEventData* state = gameManager.metagameManager->FindUserEventData(eventData->id());
    const int claims =
        state ? state->TimesClaimed(MetagameManager::NodeAndTrackToClaimID(node.id(), MetagameManager::FREE_TRACK)) : 0;
    constexpr float MILESTONE = 50;
    // This milestone is not in tierNumbers, so its light is settled here, by the progress alone.
    SceneObject& pointer = AddMilestone(column, 0, MILESTONE, GetProgressValue() >= node.counterminimum());
    pointer.Rect().SetPlace({0, 0.5F}, {size.x / 2 + 20, size.y / 2 + 16});
    // Each claim moves the number on: at index 30 with 2 claims it reads 32. Without a state for
    // this event there are no claims.
    AddMilestoneNumber(pointer, std::to_string(index + claims));

    Text& words = AddLabel(column, "");
    words.style.align = TextAlign::START;
    words.rect.SetAnchors({0, 0.5F});
    words.rect.SetPivot({0, 0.5F});
    words.rect.SetSize({size.x - 10, 160});
    words.rect.SetAnchoredPosition({size.x + 36, 0});
    const MetaID reward = node.freecredit().empty() ? MetaID::CHEST_COMMON : node.freecredit(0).metaid();
    // The text names the step from the tier before: 3000 after 2900 gives 100. A lone node counts
    // from 0.
    const int before = index > 0 ? Progression().nodes(index - 1).counterminimum() : 0;
    words.SetText(Translate(object, "BattlePass/Progression/LastNode",
                            {{"deltaKeys", std::to_string(node.counterminimum() - before)},
                             {"lastTier", std::to_string(index - 1)},
                             {"metaName", Translate(object, LocalizationManager::MakeMetaNameLocID(
                                                                reward, *Shared().configurationManager))}}));
}

// --- Around it -------------------------------------------------------------------------------------------------------

/// The first tier that the player has not reached; -1 beyond the last.
int BattlePassController::NextTier() const {
    // Nodes are added in the order of the tiers, so the first hit is the lowest. Arriving at the
    // repeatable node also gives -1, which hides the purchase of a tier in Refresh.
    const auto next = std::ranges::find(nodes, NodeBehavior::NodeState::UNCLAIMABLE, &NodeBehavior::State);
    return next == nodes.end() || (*next)->GetPlace().isRepeatable ? -1 : (*next)->GetPlace().index;
}

const ::EventData::EventData* BattlePassController::PreviousWithRewards() const {
    MetagameManager& metagame = *gameManager.metagameManager;
    const auto* previous = metagame.GetPreviousBattlePassEvent();
    const UserEventData* state = previous ? metagame.FindUserEventData(previous->id()) : nullptr;
    // The season on display is left out, so that the button does not lead back to it. Null stands
    // for nothing to collect, which both callers test.
    const bool hasRewards =
        previous != eventData && state && state->HasTakenPart() && metagame.GetClaimableCount(previous->id()) > 0;
    return hasRewards ? previous : nullptr;
}

void BattlePassController::Refresh() {
    MetagameManager& metagame = *gameManager.metagameManager;
    const bool isPaid = metagame.IsEventPaidTrackUnlocked(eventData->id());
    // The two conditions are exact opposites, so either the button or the sign is shown; a past
    // season shows the sign even if the track was never bought.
    buyPaidTrackButton->SetActive(!isPaid && !isPrevious);
    paidTrackSign->SetActive(isPaid || isPrevious);
    keySlider->SetEventData(eventData, isPrevious);
    for (const auto& [milestone, reward] : tierNumbers) {
        using enum NodeBehavior::NodeState;
        LightMilestone(milestone, reward.State() == CLAIMABLE || reward.State() == CLAIMED);
    }

    const auto& display = eventData->battlepassdisplay();
    seasonText->SetTranslation(display.titleprefixlocid());
    title->SetTranslation(display.titlelocid());
    const auto end = TimeManager::FromDateText(eventData->enddate());
    // A missing end date hides the countdown, as does one in the past.
    endsIn->object.SetActive(end && *end > gameManager.timeManager->UtcNow());
    if (end) endsIn->SetEndTime(*end);

    const int next = NextTier();
    buyTierButton->SetActive(isPaid && !isPrevious && next >= 0);
    tierText->object.SetActive(buyTierButton->IsActive());
    // With no tier left this writes -1, but the text is hidden by then.
    tierText->SetTranslation("BattlePass/TierAtOnce", {{"tierName", std::to_string(next)}});
    const auto* previous = PreviousWithRewards();
    previousChestsButton->SetActive(previous != nullptr);
    if (previous) previousCount->SetText(CountText(metagame.GetClaimableCount(previous->id())));
}

void BattlePassController::OnUnlockTierButtonClicked() {
    if (!eventData) return;
    ShopManager& shop = *gameManager.trade->shopManager;
    shop.Source = "BattlePass_TierUnlockButton";
    shop.StartPurchase(TIER_OFFER, true, eventData->id());
}

void BattlePassController::OnPreviousChestsButtonClicked() {
    // Checks again at the click, as the rewards may have been collected since the last Refresh.
    if (const auto* previous = PreviousWithRewards()) SetEvent(previous);
}

// Searches only the paid credits, in the order of the nodes, and keeps the first ability, the
// first guardian and the first look. The names come in that order of kinds, whichever was met
// first, and a kind that never occurs is left out.
BulletedDialogContent& BattlePassController::ShowInformationAbout(GameManager& hub,
                                                                  const ::EventData::EventData& event) {
    const SceneObject& object = hub.object;
    const ConfigurationManager& configuration = *hub.sharedGameManager->configurationManager;
    std::array<MetaID, 3> found{};  // an ability, a guardian, a look
    for (const auto& node : event.progressioneventdata().nodes()) {
        for (const auto& credit : node.paidcredit()) {
            const ::ConfigData::ConfigData& entry = configuration.GetConfigData(credit.metaid());
            // An entry of none of these kinds gets 3, one past the array, and the check below
            // drops it.
            const std::size_t kind = entry.has_abilitydata()                      ? 0
                                     : configuration.IsCharacter(credit.metaid()) ? 1
                                     : entry.has_characterskindata()              ? 2
                                                                                  : found.size();
            if (kind < found.size() && found[kind] == MetaID::UNINITIALIZED) found[kind] = credit.metaid();
        }
    }
    std::string names;
    for (const MetaID item : found) {
        if (item == MetaID::UNINITIALIZED) continue;
        names += (names.empty() ? "" : ", ") +
                 Translate(object, LocalizationManager::MakeMetaNameLocID(item, configuration));
    }
    auto& dialog =
        hub.dialogManager->ShowFramed<BulletedDialogContent>(Translate(object, "BattlePass/InfoDialog/Title"));
    dialog.Initialize(Translate(object, "BattlePass/InfoDialog/MessageV2", {{"names", names}}),
                      {{Translate(object, "Generic/OK"), {}}});
    return dialog;
}

}  // namespace zandrel
