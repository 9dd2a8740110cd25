/*
 * Lays the shop out as one horizontal road of shelves and keeps the buttons above it in step with
 * the scrolling. Events only leave a mark, and OnLateFrame acts on it: it asks the backend for the
 * deals, rebuilds the road when its height no longer fits, or follows the scrolling. ShowShopItems
 * throws all cards away and builds them again from the list of OffersManager, where an empty id
 * ends a shelf. The index of a shelf, its button, its name in TAB_NAMES and its value in Category
 * are the same number, so their orders must agree.
 */
#include "client/shop/ShopController.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "Configuration.pb.h"
#include "Shop.pb.h"

#include "accounts/DrovanBackendService.h"
#include "client/adverts/Adverts.h"
#include "client/adverts/RewardedAdManager.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/app/ScreenManager.h"
#include "client/app/TimeManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/NewTagsManager.h"
#include "client/shop/FirstPurchaseBonusInfo.h"
#include "client/shop/OffersManager.h"
#include "client/shop/ShopItemBehavior.h"
#include "client/shop/ShopManager.h"
#include "client/shop/Trade.h"
#include "client/ui/BasicButton.h"
#include "client/ui/ChoiceButtons.h"
#include "client/ui/Closeable.h"
#include "client/ui/Countdown.h"
#include "client/ui/CurrencyChip.h"
#include "client/ui/DialogManager.h"
#include "client/ui/PanelPage.h"
#include "engine/scene/Template.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

// The road begins 102 below the top of the page, which is the sum of these two.
constexpr float AWNING = 40;
constexpr float TABS = 62;
constexpr float GAP = 12;
// How cards are cut for a kind of screen. The height is not here, since it follows from the road.
struct CardSizes {
    float special;  // their widths
    float usual;
    bool hasTwoRows;
};
constexpr CardSizes USUAL_SIZES{262, 214, true};
// One row only: a card of half height gets the full height here but keeps the narrower width.
constexpr CardSizes SIZES_ON_PHONES{244, 204, false};
// In the order of ShopUIModel::Category, because the code casts between the two. The number of
// names also limits how many shelves are opened.
constexpr std::array TAB_NAMES{"Shop/Category/Specials", "Shop/Category/DailyDeals", "Shop/Category/Skins",
                               "Shop/Category/Chests", "Shop/Category/Resources"};

}  // namespace

const Template ShopController::LOOK{"Shop", [](SceneObject& panel) { panel.Add<ShopController>(); }};

ShopController::ShopController() {
    // The road and the buttons exist from here on, and the other methods use them without asking.
    Build();
}

void ShopController::Build() {
    const PanelPage page = AddPanelPage(object, "Lobby/Menu/Shop");
    AddCurrencyChip(page.corner, MetaID::COINS);
    AddCurrencyChip(page.corner, MetaID::GEMS);
    AddWayToSettings(page);
    SceneObject& awning = page.room.Child("Awning");
    awning.Rect().SetAnchors({0, 1}, {1, 1});
    awning.Rect().SetPivot({0.5F, 1});
    // The anchors span the page, so this adds BEYOND_SAFE_AREA on each side. Of the 64 in height
    // the tabs cover the lower 24, as they begin at 40.
    awning.Rect().SetSizeDelta({2 * BEYOND_SAFE_AREA, 64});
    AddPattern(awning, "patterns/awning");
    SceneObject& row = page.room.Child("Tabs");
    row.Rect().SetAnchors({0, 1}, {1, 1});
    row.Rect().SetPivot({0.5F, 1});
    row.Rect().SetSizeDelta({-40, TABS});
    row.Rect().SetAnchoredPosition({0, -AWNING});
    row.Add<RowLayout>(10);
    tabs = &row.Add<ChoiceButtons>();
    for (std::size_t index = 0; index < TAB_NAMES.size(); ++index) {
        BasicButton& tab = tabs->AddChoice(row, "");
        tab.object.Get<LayoutSize>().preferredHeight = 48;
        tab.label.object.Add<LumoLocalizedText>(TAB_NAMES[index]);
    }
    // A button pressed by the player moves the road; FollowRoad does the reverse.
    tabs->Changed.Add([this](std::size_t index) { ShowCategory(static_cast<ShopUIModel::Category>(index)); });
    SceneObject& place = page.room.Child("Road");
    place.Rect().Stretch(14, 14, 0, AWNING + TABS);
    road = &AddRoad(place);
    road->content->Get<RowLayout>().spacing = GAP;
}

void ShopController::OnCreated() {
    // Only a mark, so several signals within one frame lead to a single request.
    news.push_back(
        gameManager.trade->offersManager->NewOffersAvailable.Subscribe([this] { shouldRefreshShopItems = true; }));
    // A refill says how many keys it brings.
    news.push_back(
        gameManager.metagameManager->KeysChangedEvent.Subscribe([this](const KeyInventory&) { shownHeight = 0; }));
}

/// Once for all that has changed. The cards are as high as there is room.
void ShopController::OnLateFrame() {
    // Comes first, because the answer builds the shelves again and work on the old ones would be
    // lost.
    if (shouldRefreshShopItems) return RefreshShopItems();
    // There is nothing to measure or follow before the first answer.
    if (shelves.empty()) return;
    // The heights of the cards are fixed when they are made, so another height means new cards.
    // Comparing for equality is enough, as shownHeight is a copy of the same value.
    if (road->object.Rect().Height() != shownHeight) return ShowShopItems();
    FollowRoad();
}

/// The button of a shelf shows that the player has scrolled there. At both ends of the road all of them have had their
/// turn.
void ShopController::FollowRoad() {
    constexpr float NOWHERE = 0.001F;
    // Kept within 0 and 1, in case the road is pulled beyond its ends.
    const float place = std::clamp(road->Position().x, 0.0F, 1.0F);
    // A road that has not moved keeps the button it has. So a shelf chosen by ShowCategory stays
    // chosen, even if the road could not scroll far enough to bring it to the front.
    if (std::abs(place - placeOnRoad) < NOWHERE) return;
    placeOnRoad = place;
    const auto seen = road->object.Rect().WorldCorners();
    // The point looked at wanders from the left edge to the right as the road goes from start to
    // end. With edges at 0 and 1000, a place of 0.5 looks at 500, and a place of 1 at 1000, where
    // even a short last shelf has begun.
    const float looksAt = std::lerp(seen[0].x, seen[2].x, place);
    for (std::size_t index = 0; index < shelves.size(); ++index) {
        const bool hasBegun = shelves[index]->FindRect()->WorldCorners()[0].x <= looksAt;
        // The loop goes on, so the last shelf that has begun wins. With shelves beginning at -300,
        // 200 and 700 and a look at 500, it is the second.
        if (shelves[index]->IsActive() && hasBegun) tabs->Choose(index);
    }
}

void ShopController::SetModel(std::shared_ptr<UIModel> newModel) {
    UIController::SetModel(std::move(newModel));
    const auto* asked = ModelAs<ShopUIModel>();
    // Opened without a wish of its own, the shop begins with the specials.
    wished = asked ? asked->category : ShopUIModel::Category::SPECIALS;
    // While hidden, the wish waits for Show.
    if (IsActive()) ShowWished();
}

void ShopController::Show() {
    UIController::Show();
    // Both ways come to ShowWished, the first through ShowShopItems once the answer is there.
    shouldRefreshShopItems ? RefreshShopItems() : ShowWished();
}

/// Once: who comes back from a chest finds the shop as they left it.
void ShopController::ShowWished() {
    // Without shelves the wish is kept, and ShowShopItems tries again when it has built them.
    if (!wished || shelves.empty()) return;
    ShowCategory(*std::exchange(wished, std::nullopt));
}

void ShopController::Hide() {
    RemoveNewTags();
    UIController::Hide();
}

/// The backend makes the deals of the day when the player asks for them.
void ShopController::RefreshShopItems() {
    // Cleared before the call, or each late frame until the answer would send another request.
    shouldRefreshShopItems = false;
    Closeable& spinner = gameManager.dialogManager->ShowLoadingSpinner();
    gameManager.backendService->CallFunction(
        "RefreshDailyDealShopItemDatas", DataWrapper::Json::object(),
        [this, spinner = Ref<Closeable>(&spinner), shown = Ref<SceneObject>(&object)](const DataWrapper&) {
            // The spinner goes first, whether or not the shop still exists; both may have been
            // destroyed while the answer was on its way.
            if (spinner) spinner->Close();
            if (!shown) return;
            // A signal for new offers that came while waiting is dropped here. If the shop is
            // hidden by now, the mark is set again, so that the next Show asks anew.
            shouldRefreshShopItems = !IsActive();  // the deals have come with this answer
            if (IsActive()) ShowShopItems();
        });
}

// --- The shelves -----------------------------------------------------------------------------------------------------

void ShopController::ShowShopItems() {
    // Read before the cards go, so that the player finds the same place after the rebuilding.
    const float place = road->Position().x;
    OffersManager& offers = *gameManager.trade->offersManager;
    road->content->DestroyChildren();
    shelves.clear();
    // All buttons start hidden; AddItem brings back those whose shelf gets a card.
    for (std::size_t index = 0; index < TAB_NAMES.size(); ++index)
        tabs->At(index).object.SetActive(false);
    shownHeight = road->object.Rect().Height();
    // An empty id ends a shelf rather than beginning one, so the first must be open before the
    // loop.
    AddShelf(ShopUIModel::Category::SPECIALS);
    if (FirstPurchaseBonusInfo::IsOffered(gameManager)) AddBonusInfo();
    for (const std::string& id : offers.GetCategorizedActiveShopItems()) {
        if (!id.empty()) {
            const auto* offer = offers.FindOffer(id);
            if (offer && IsOffered(*offer)) AddItem(*offer);
        } else if (shelves.size() < TAB_NAMES.size()) {
            // The ids a, b, empty, empty, c, empty put a and b on shelf 0, nothing on 1 and c on
            // 2, and open shelf 3. The empty id that ends the last shelf opens nothing more.
            AddShelf(static_cast<ShopUIModel::Category>(shelves.size()));
        }
    }
    // Must come before the scrolling, since ShowCategory measures widths and corners that are
    // right only after the layout.
    LayoutGroup::Arrange(road->object);
    road->SetHorizontalPosition(place);
    // The restored place is no scrolling by the player, so FollowRoad shall not react to it.
    placeOnRoad = place;
    ShowWished();
}

/// Its name stands upright before its cards. It is not seen, nor its button, while it has none.
void ShopController::AddShelf(ShopUIModel::Category category) {
    constexpr float WIDTH = 46;
    // A column with one free half must not take the first card of the next shelf.
    halves = nullptr;
    SceneObject& sign = road->content->Child("Shelf");
    sign.Add<LayoutSize>(WIDTH, std::nullopt);
    sign.Add<Image>("interface/tab").color = style::GLASS;
    Text& name = AddTitle(sign, "", 22);
    name.object.transform.SetLocalRotation(90);
    name.object.Add<LumoLocalizedText>(TAB_NAMES[static_cast<std::size_t>(category)]);
    sign.SetActive(false);
    shelves.push_back(&sign);
    // These two get a countdown at the foot of their sign.
    const bool changesEachDay =
        category == ShopUIModel::Category::DAILY_DEALS || category == ShopUIModel::Category::SKINS;
    if (!changesEachDay) return;
    SceneObject& until = AddRectangle(sign, "Until", {WIDTH, 30});
    until.Rect().SetPlace({0.5F, 0}, {0, 20});
    Text& time = AddLabel(until, "", style::SMALL_SIZE);
    time.color = style::MARK;
    time.object.Add<Countdown>().SetEndTime(gameManager.timeManager->UtcTommorow());
}

void ShopController::AddBonusInfo() {
    constexpr float WIDTH = 200;
    SceneObject& place = road->content->Child("Bonus");
    place.Add<LayoutSize>(WIDTH, std::nullopt);
    place.Add<FirstPurchaseBonusInfo>();
}

/// What is had for an advert needs somebody who shows one.
bool ShopController::IsOffered(const ::Shop::ShopItemData& offer) const {
    const std::string& advert = offer.rewardedadid();
    const RewardedAdManager& adverts = *gameManager.adverts->rewardedAdManager;
    // Adverts for currency have a switch of their own; the others follow the general one. An offer
    // without an advert is let through before either is asked.
    const bool isForMoney = advert == "coins" || advert == "gems";
    return advert.empty() || (isForMoney ? adverts.MoreRewardedAdsEnabled() : adverts.IsEnabled());
}

/// Two of half the height stand above each other where there is room.
void ShopController::AddItem(const ::Shop::ShopItemData& offer) {
    // The first card brings out the sign and the button; for later cards this changes nothing.
    shelves.back()->SetActive(true);
    tabs->At(shelves.size() - 1).object.SetActive(true);
    const CardSizes& sizes = gameManager.screenManager->IsScreenSmall() ? SIZES_ON_PHONES : USUAL_SIZES;
    const float height = road->object.Rect().Height() - 4;
    const bool isFull = ShopItemBehavior::HeightOf(offer) == ShopItemBehavior::HeightType::FULL;
    const bool isAlone = isFull || !sizes.hasTwoRows;
    // On a road of 500 a full card is 496 high and a half one 242, so two halves and the gap of 12
    // fill the column exactly.
    const Vector2 size{isFull ? sizes.special : sizes.usual, isAlone ? height : (height - GAP) / 2};
    SceneObject* column = isAlone ? nullptr : halves;
    if (!column) {
        column = &road->content->Child("Column");
        column->Add<LayoutSize>(size.x, std::nullopt);
        column->Add<ColumnLayout>(GAP).align = LayoutAlign::FILL;
    }
    SceneObject& card = column->Child("Offer");
    card.Add<LayoutSize>(size.x, size.y);
    card.Add<ShopItemBehavior>(offer, size);
    // The column stays open only after its first half. A full card closes an open one, so half,
    // full, half make three columns and the order of the offers is kept.
    halves = isAlone || column->NumChildren() == 2 ? nullptr : column;
}

/// In place of an empty shelf, the next one that has something.
void ShopController::ShowCategory(ShopUIModel::Category category) {
    // A negative value counts as the first shelf.
    auto index = static_cast<std::size_t>(std::max(0, static_cast<int>(category)));
    // Stops at the last shelf even if it is empty. With cards on 0 and 3 only, a wish for 1 ends
    // at 3, and a wish for 4 stays at 4.
    while (index + 1 < shelves.size() && !shelves[index]->IsActive())
        ++index;
    tabs->Choose(index);
    if (index >= shelves.size()) return;
    const float hidden = road->content->Rect().Width() - road->object.Rect().Width();
    // Everything fits, so there is nothing to scroll, and the division below would have no
    // meaning.
    if (hidden <= 0) return;
    const float start = shelves[index]->FindRect()->WorldCorners()[0].x;
    const float begin = road->content->Rect().WorldCorners()[0].x;
    const float scale = road->content->transform.Scale().x;
    const bool isFirst = std::none_of(shelves.begin(), shelves.begin() + static_cast<std::ptrdiff_t>(index),
                                      [](const SceneObject* shelf) { return shelf->IsActive(); });
    // A road still rolling would carry the shelf away again.
    road->Stop();
    // The gift for a first purchase is announced before it.
    placeOnRoad = isFirst ? 0 : std::clamp((start - begin) / scale / hidden, 0.0F, 1.0F);
    road->SetHorizontalPosition(placeOnRoad);
}

/// The player has seen what is there. The deals of the day are new until the backend has heard of it.
void ShopController::RemoveNewTags() {
    const Trade& trade = *gameManager.trade;
    for (const auto& [id, offer] : Shared().configurationManager->Configuration().shopitemdatas()) {
        // An offer that the restrictions keep from the player has not been seen, so its tag stays
        // for the day it appears.
        if (trade.shopManager->CheckRestrictions(offer)) gameManager.newTagsManager->RemoveAccountTag(id);
    }
    // Once after the loop and not for each tag.
    gameManager.backendService->SavePlayerDataIfNecessary();
    trade.offersManager->MarkDealsViewed();
}

}  // namespace zandrel
