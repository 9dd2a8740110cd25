/*
 * Builds the season page once, from the controller's constructor: the title bar with the keys, the
 * road, the track signs to its left and the footer. Build, BuildTracks and BuildFooter store
 * pointers to the widgets in the controller, and its Refresh later fills and toggles them without
 * checking for null, so they must be set here. No event is known at this point, hence the clicks
 * that need one test eventData themselves.
 */
#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/app/ScreenManager.h"
#include "client/seasons/BattlePassController.h"
#include "client/seasons/BattlePassKeySlider.h"
#include "client/seasons/BuyBattlePassDialogContent.h"
#include "client/shop/ShopCost.h"
#include "client/ui/AddressableImage.h"
#include "client/ui/BasicButton.h"
#include "client/ui/CountBadge.h"
#include "client/ui/Countdown.h"
#include "client/ui/CurrencyChip.h"
#include "client/ui/PanelPage.h"
#include "engine/scene/Template.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

const Template BattlePassController::LOOK{"BattlePass", [](SceneObject& panel) { panel.Add<BattlePassController>(); }};

namespace {

// Build keeps this much of the room free below and beside the road, and BuildTracks and
// BuildFooter fill the same strips, so both sides go by these two numbers.
constexpr float FOOTER = 76;
constexpr float TRACKS = 168;  // the signs to the left of the road

/// A place of the same height as the others, in a row.
BasicButton& AddFooterButton(SceneObject& row, const char* text, float width, const Color& color) {
    BasicButton& button = AddBasicButton(row, "", color);
    button.object.Add<LayoutSize>(width, 56);
    button.label.style.size = 21;
    button.label.style.smallestSize = 12;
    // Null is for a button whose content the caller adds; it keeps the given width instead of
    // fitting it to words.
    if (text) button.label.object.Add<LumoLocalizedText>(text);
    if (text) FitWidthToLabel(button.object, button.label);
    return button;
}

}  // namespace

void BattlePassController::Build() {
    const PanelPage page = AddPanelPage(object, "BattlePass/Title", "patterns/season", Color::Hex(0x472072));
    title = &page.title.object.Get<LumoLocalizedText>();
    coins = &AddCurrencyChip(page.corner, MetaID::COINS, 132);
    gems = &AddCurrencyChip(page.corner, MetaID::GEMS, 112);
    AddWayToSettings(page);
    constexpr float KEYS_BEGIN = 388;  // so that a phone has room for the balances beside them
    constexpr Vector2 KEYS{224, 56};
    // Anchored to the left edge over the full height, so the right offset counts from that edge
    // and the title ends one gap before the keys.
    page.title.rect.SetAnchors({0, 0}, {0, 1});
    page.title.rect.SetOffsetMax({KEYS_BEGIN - style::GAP, -8});
    SceneObject& bar = *page.corner.Parent();
    SceneObject& behindTitle = bar.Child("Banner");
    // Goes in just before the title among the children, so that the title is drawn over it.
    behindTitle.SetSiblingIndex(page.title.object.SiblingIndex());
    behindTitle.Rect().SetAnchors({0, 0}, {0, 1});
    behindTitle.Rect().SetOffsetMin({style::MARGIN, 4});
    behindTitle.Rect().SetOffsetMax({KEYS_BEGIN - style::GAP, 0});
    banner = &AddressableImage::AddTo(behindTitle);
    SceneObject& slider = AddAt(bar, "Keys", {0, 0.5F}, {KEYS_BEGIN, 0}, KEYS);
    keySlider = &slider.Add<BattlePassKeySlider>(KEYS);

    SceneObject& place = page.room.Child("Road");
    place.Rect().Stretch(TRACKS, FOOTER, 0, 0);
    road = &AddRoad(place);
    road->object.Rect().Stretch();  // to the edge of the screen
    // Each column already includes its gap in its width, so spacing here would tear the way
    // between tiers apart.
    road->content->Get<RowLayout>().spacing = 0;
    BuildTracks(page.room);
    constexpr float ABOVE_THE_CARDS = 262;
    BuildNavigation(place, ABOVE_THE_CARDS);
    BuildFooter(page.room);
}

void BattlePassController::BuildTracks(SceneObject& room) {
    SceneObject& tracks = room.Child("Tracks");
    tracks.Rect().SetAnchors({0, 0}, {0, 1});
    tracks.Rect().SetPivot({0, 0.5F});
    tracks.Rect().SetOffsetMin({20, FOOTER + 14});
    tracks.Rect().SetOffsetMax({TRACKS - 2, -14});
    auto& column = tracks.Add<ColumnLayout>(56);
    column.align = column.spread = LayoutAlign::FILL;

    constexpr float ABOVE = 72;  // the words
    const auto addPicture = [](SceneObject& sign, const char* picture) {
        AddImage(sign, "Picture", picture, {0.5F, 1}, {0, -ABOVE / 2 - 8}, {62, 62}).catchesPointer = false;
    };
    BasicButton& buy = AddBasicButton(tracks, "", style::MAIN_BUTTON);
    buyPaidTrackButton = &buy.object;
    // Height 0 with a growth of 1 makes the visible signs share the column equally. Refresh shows
    // either this button or the paid sign, so two remain, one for each track.
    buy.object.Add<LayoutSize>(std::nullopt, 0).heightGrowth = 1;
    buy.label.style.size = 22;
    // Leaves the top ABOVE units to the crown, which hangs from the upper edge.
    buy.label.rect.Stretch(16, 12, 16, ABOVE);
    addPicture(buy.object, "icons/crown");
    buy.label.style.smallestSize = 12;
    buy.label.object.Add<LumoLocalizedText>("BattlePass/GetIt");
    buy.SetClickCallback([this] {
        if (eventData) ShowBattlePassMarketingDialog(gameManager, *eventData, "battle_pass_button");
    });
    const auto addSign = [&](const char* text, const char* picture, const Color& color) {
        SceneObject& sign = tracks.Child("Sign");
        sign.Add<LayoutSize>(std::nullopt, 0).heightGrowth = 1;
        sign.Add<Image>("interface/button").color = color;
        Text& words = AddLabel(sign, "", 20);
        words.style.smallestSize = 12;
        words.rect.Stretch(10, 12, 10, ABOVE);
        words.object.Add<LumoLocalizedText>(text);
        addPicture(sign, picture);
        return &sign;
    };
    // Only this sign is kept, because the free one never changes.
    paidTrackSign = addSign("BattlePass/PaidTrack", "icons/crown", Hsv(style::GOLD, 0.7, 0.6));
    addSign("BattlePass/FreeTrack", "icons/players", Hsv(style::TEAL, 0.5, 0.42));
}

void BattlePassController::BuildFooter(SceneObject& room) {
    SceneObject& footer = room.Child("Footer");
    footer.Rect().SetAnchors({0, 0}, {1, 0});
    footer.Rect().SetPivot({0.5F, 0});
    // The background runs past the safe area on both sides; the row is inset by the same amount
    // and 22 more, so its buttons stay inside.
    footer.Rect().SetSizeDelta({2 * BEYOND_SAFE_AREA, FOOTER});
    footer.Add<Image>().color = style::EDGE.WithAlpha(0.6F);
    SceneObject& row = footer.Child("Row");
    row.Rect().Stretch(BEYOND_SAFE_AREA + 22, 4, BEYOND_SAFE_AREA + 22, 4);
    row.Add<RowLayout>(16);

    SceneObject& about = row.Child("Season");
    // Starts from 0 and takes whatever width is left, which pushes the buttons to the right end.
    about.Add<LayoutSize>(0, std::nullopt).widthGrowth = 1;
    about.Add<RowLayout>(14);
    // This key holds the label only until Refresh sets the season's own.
    seasonText = &AddLabel(about, "", 21).object.Add<LumoLocalizedText>("BattlePass/Title");
    Text& time = AddLabel(about, "", style::TEXT_SIZE);
    time.color = style::FAINT_TEXT;
    endsIn = &time.object.Add<Countdown>();
    endsIn->SetLocalizationID("Lobby/Dialog/EndsIn", "timeLeft");

    BasicButton& previous = AddFooterButton(row, "BattlePass/LastSeason", 210, style::BUTTON);
    previousChestsButton = &previous.object;
    AddCountBadge(previous.object, previousCount).SetActive(true);  // it comes and goes with its button
    previous.SetClickCallback([this] { OnPreviousChestsButtonClicked(); });
    tierText = &AddLabel(row, "", style::TEXT_SIZE).object.Add<LumoLocalizedText>("BattlePass/Title");
    BasicButton& tier = AddFooterButton(row, nullptr, 130, style::MAIN_BUTTON);
    buyTierButton = &tier.object;
    // Without an entry for the offer in the configuration the button stays without a cost.
    if (const auto* offer = Shared().configurationManager->GetShopItemData(TIER_OFFER)) {
        AddShopCost(tier.object, *offer);
    }
    tier.SetClickCallback([this] { OnUnlockTierButtonClicked(); });
    AddFooterButton(row, "Settings/Help", 120, style::BUTTON).SetClickCallback([this] {
        if (eventData) ShowInformationAbout(gameManager, *eventData);
    });
}

}  // namespace zandrel
