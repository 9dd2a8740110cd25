/*
 * Tests the chest screen and when the coins from a chest begin to count on display. OpenChestTest
 * passes a made-up reply straight to the screen, which suits tests of its steps: the closed chest,
 * one content after another, then the summary. ChestTest lets a buyer deal with a backend and
 * compares the balance that the client holds with the texts on the chest screen and at home. The
 * two may differ on purpose, because coins in a chest belong to the player before they have been
 * seen.
 */
#include <gtest/gtest.h>

#include "../Friends.h"
#include "client/hud/HudTest.h"
#include "client/lobby/LobbyUIController_NEW.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/rewards/OpenChestModel.h"
#include "client/rewards/OpenChestUI_NEW.h"
#include "client/shop/PurchaseDialogs.h"
#include "client/shop/ShopManager.h"
#include "client/shop/Trade.h"
#include "client/ui/CurrencyChip.h"
#include "client/ui/UIManager.h"
#include "engine/audio/AudioSource.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"

namespace zandrel {
namespace {

// Clicks the button around the first active text that matches exactly, and returns at once so that
// only one is pressed. The text has to lie within a button. If nothing matches, FAIL leaves only
// this function and the test itself runs on.
void ClickOn(const GameManager& hub, std::string_view words) {
    for (const Text* text : hub.uiManager->object.FindAllBelow<Text>(SceneObject::Finding::ACTIVE)) {
        if (text->GetText() == words) return text->object.FindInParents<Button>()->Click();
    }
    FAIL() << "nothing says " << words;
}

struct ChestTest : ::testing::Test {
    // The balance itself, which can be ahead of what the two functions below read from the
    // screens.
    int Coins() const { return buyer.hub->metagameManager->GetCurrencyBalance(MetaID::COINS); }
    /// As the chest screen shows them by now.
    std::string ShownCoins() const {
        auto* screen = buyer.hub->lobbyUIManager->GetUIController<OpenChestUI_NEW>();
        // Gives an empty text while no chest screen is open, so a comparison fails instead of
        // following a null pointer.
        return screen ? screen->object.FindBelow<CurrencyChip>()->object.FindBelow<Text>()->GetText() : "";
    }

    std::string ShownAtHome() const {
        const auto* home = buyer.hub->uiManager->object.FindBelow<LobbyUIController_NEW>();
        return home->object.FindBelow<CurrencyChip>()->object.FindBelow<Text>()->GetText();
    }

    Friends friends;
    // Built from friends, so it has to be declared after it, and is destroyed before it.
    Friends::Friend buyer{friends};
};

/// Somebody opens a chest with what a test has put into it.
struct OpenChestTest : HudTest {
    // The contents are JSON objects separated by commas, without the brackets of the list. With
    // unlocks set to false the chest stays closed on the screen.
    void Open(const char* contents, bool unlocks = true) {
        hub->uiManager->ChangeUIState(UIState::LOBBY);
        const auto reply = DataWrapper::Json::parse(
            std::string(R"({"chestsContents": [{"chestType": 33, "tags": [], "chestContents": [)") + contents + "]}]}");
        hub->lobbyUIManager->PushUI(OverlayState::OPEN_CHEST, std::make_shared<OpenChestModel>(DataWrapper(reply)));
        if (unlocks) Click("Open");
        Run(1);
    }
    void Click(std::string_view words) { ClickOn(*hub, words); }
};

TEST_F(OpenChestTest, ACurrencyIsNeverNewHoweverLittleItIs) {
    Open(R"({"metaID": 1, "spent": 0, "unspent": 0})");
    Run(5);
    // The amount is zero on purpose: whether something is called new must not follow from how many
    // there are.
    EXPECT_TRUE(Sees("+0"));
    EXPECT_FALSE(Sees("New!"));
    EXPECT_FALSE(Sees("Next")) << "it waits for a touch";
    hub->uiManager->object.FindBelow<OpenChestUI_NEW>()->object.FindBelow<Button>()->Click();  // anywhere
    Click("Next");
    EXPECT_TRUE(Sees("All yours"));
    EXPECT_TRUE(Sees("+0"));
    EXPECT_FALSE(Sees("New!"));
}

TEST_F(OpenChestTest, WhoSkipsTheRestStillSeesTheEmptyChest) {
    Open(R"({"metaID": 1, "spent": 0, "unspent": 150}, {"metaID": 17, "spent": 0, "unspent": 8})");
    Click("Skip");
    // Skipping passes over the single contents but does not jump to the summary. The empty chest
    // comes first, and only "Next" leads on.
    EXPECT_FALSE(Sees("+150"));
    EXPECT_FALSE(Sees("All yours"));
    Click("Next");
    EXPECT_TRUE(Sees("All yours"));
}

TEST_F(OpenChestTest, WhoStepsBackSeesWhatIsTheirs) {
    Open(R"({"metaID": 1, "spent": 0, "unspent": 150}, {"metaID": 17, "spent": 0, "unspent": 8})");
    // Stepping back from an unfinished chest shows the summary instead of closing the screen. The
    // second PopUI then closes it.
    hub->lobbyUIManager->PopUI();
    Run(1);
    EXPECT_TRUE(Sees("All yours"));
    EXPECT_TRUE(Sees("+150"));
    hub->lobbyUIManager->PopUI();
    EXPECT_FALSE(hub->lobbyUIManager->IsPanelOpen());
}

TEST_F(OpenChestTest, AClosedChestIsSilentOnceItsContentsAreSeen) {
    Run(0.5);  // until the sounds are there
    Open(R"({"metaID": 1, "spent": 0, "unspent": 150})", false);
    const auto* glow = hub->uiManager->object.FindBelow<OpenChestUI_NEW>()->object.FindBelow<AudioSource>();
    EXPECT_TRUE(glow->IsPlaying());
    // As in the test before, one step back leads to the contents and not out of the screen, so the
    // glow found above can still be asked.
    hub->lobbyUIManager->PopUI();
    EXPECT_FALSE(glow->IsPlaying());
}

TEST_F(OpenChestTest, PointsThatTheInventoryLacksYetAreAddedToWhatIsThere) {
    DataWrapper::Json items;
    // The list starts as a JSON null, which the first push_back turns into an array.
    for (const int item : {85, 2, 3})
        items.push_back({{"metaID", item}, {"spent", 0}, {"unspent", 1}});
    hub->metagameManager->ParseMetaGameInventory(DataWrapper(DataWrapper::Json{{"upgradePoints", items}}));
    Open(R"({"metaID": 85, "spent": 0, "unspent": 4})");
    EXPECT_TRUE(SeesPart("1/"));
    // The count starts at the 1 from the inventory and ends at 1 + 4 = 5 once the points have been
    // added.
    Run(6);
    EXPECT_TRUE(SeesPart("5/"));
}

TEST_F(ChestTest, ABoughtChestIsPaidAndOpensBeforeItsCoinsCount) {
    buyer.hub->backendService->CallFunction("AdminSetCurrency", {{"coins", 150}});
    // The client must know of the money before it buys, since a purchase that it cannot pay is not
    // started.
    ASSERT_TRUE(friends.Until([&] { return Coins() == 150; }));
    ShopManager& shop = *buyer.hub->trade->shopManager;
    shop.StartPurchase("ShopItemChestCommon");
    // Without a second argument StartPurchase asks first, and nothing is bought until the question
    // is confirmed.
    auto* question = buyer.hub->uiManager->Layer(ScreenLayer::DIALOGS).FindBelow<PurchaseConfirmationDialogContent>();
    ASSERT_TRUE(question);
    question->Confirm();
    ASSERT_TRUE(friends.Until([&] { return buyer.hub->lobbyUIManager->IsPanelOpen(); }));
    // The chest costs 100, so 150 - 100 = 50 are left. The display keeps to that number while the
    // balance already includes the contents.
    EXPECT_EQ(ShownCoins(), "50") << "from the beginning";
    friends.Run(1);
    EXPECT_GT(Coins(), 50);  // what was in it is the player's already
    EXPECT_EQ(ShownCoins(), "50");
}

TEST_F(ChestTest, CoinsOfAGiftCountWhenTheyAreSeen) {
    bool isRegistered = false;
    friends.Run(1);
    const std::string before = ShownAtHome();
    buyer.hub->backendService->RegisterPlayerWithUserNameAndPassword(
        "secret!", "mira@example.org", {.userName = "Mira", .age = 30},
        [&](const std::string&, const std::string&) { isRegistered = true; });
    // Read before friends runs again, so the reward for registering is not in it yet.
    const int coins = Coins();
    ASSERT_TRUE(friends.Until([&] { return isRegistered && Coins() > coins; }, 20)) << "for who has registered";
    friends.Run(2);
    EXPECT_EQ(ShownAtHome(), before) << "they lie in a chest";
    // Closing the message brings up the chest, whose screen still starts from the old number.
    ClickOn(*buyer.hub, "OK");
    friends.Run(2);
    EXPECT_EQ(ShownCoins(), before);
}

TEST_F(ChestTest, WithoutTheMoneyNothingIsAskedOfTheBackend) {
    const int before = Coins();
    buyer.hub->trade->shopManager->StartPurchase("ShopItemChestLegendary", false);
    friends.Run(1);
    EXPECT_FALSE(buyer.hub->lobbyUIManager->IsPanelOpen());
    EXPECT_EQ(Coins(), before);
}

}  // namespace
}  // namespace zandrel
