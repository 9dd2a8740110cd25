/*
 * Tests rewarded adverts in a whole client whose advert provider is a fake that counts requests.
 * The fixture plugs the fake into the client's services, switches adverts on in the configuration
 * and makes the manager under test. Watch starts an advert and its callback fills `ended`; the
 * tests then let time pass, raise OnComplete or use the dialogs to bring about an outcome.
 */
#include <gtest/gtest.h>

#include "Configuration.pb.h"

#include "client/TestClient.h"
#include "client/adverts/AdvertButtons.h"
#include "client/adverts/AdvertDialogs.h"
#include "client/adverts/Adverts.h"
#include "client/adverts/IAdImplementation.h"
#include "client/adverts/RewardedAdManager.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/app/TimeManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/ui/BasicButton.h"
#include "client/ui/DialogManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {
namespace {

struct Films final : IAdImplementation {
    void Init() override {}
    void CleanUp() override {}
    // Refuses until the call numbered `readyAfter`: with 5, four calls fail and the fifth
    // succeeds.
    bool ServeAd() override {
        ++asked;
        return asked >= readyAfter;
    }

    int readyAfter = 1;
    int asked = 0;
};

/// A client on a machine that shows adverts.
struct AdvertsTest : ::testing::Test {
    AdvertsTest() {
        client.services.adverts = &films;
        auto& configuration = const_cast<::Configuration::Configuration&>(
            client.hub->sharedGameManager->configurationManager->Configuration());
        configuration.mutable_globaldata()->mutable_rewardedadvalues()->set_rewardedadvisibility(::GlobalData::ON);
        // The explanation counts as seen, so Watch goes straight to the film.
        client.hub->playerPrefsManager->SetPrefInt(PlayerPrefKey::HAS_SEEN_REWARDED_AD_WARNING, 1);
        adverts = client.hub->Make<RewardedAdManager>(*client.hub);
    }
    void Watch() {
        adverts->ShowRewardedAd("test", {}, [this](bool isWatched) { ended = isWatched; });
    }

    // Declared before the client and so destroyed after it, because the client's services hold its
    // address.
    Films films;
    TestClient client;
    RewardedAdManager* adverts = nullptr;
    // Empty while the outcome is open, then true for a watched film and false for none.
    std::optional<bool> ended;
};

TEST_F(AdvertsTest, SomeAreLeftForTodayAndAllAgainTomorrow) {
    const int today = client.hub->timeManager->UtcNowDays();
    const auto tell = [&](int watched, int resetDay) {
        client.hub->userStateManager->UpdateUserState(
            "rewardedAdState", R"({"watchCounts": {"keys": )" + std::to_string(watched) +
                                   R"(}, "resetDays": {"keys": )" + std::to_string(resetDay) + "}}");
        return adverts->GetUsesRemainingTodayForAd("keys");
    };
    // Two watched leave one of three. Once the reset day has come the old count no longer matters,
    // and a count of 7 gives 0, not less.
    EXPECT_EQ(tell(2, today + 1), 1u);
    EXPECT_EQ(tell(2, today), 3u);
    EXPECT_EQ(tell(7, today + 1), 0u) << "after the limit was lowered";
    EXPECT_FALSE(adverts->IsAdAvailable("nobody knows it"));
}

TEST_F(AdvertsTest, KeysOfAMatchAreOfferedWithinLimits) {
    auto& values = const_cast<::GlobalData::RewardedAdValues&>(adverts->Values());
    auto& offer = client.hub->object.Child("Offer").Add<KeysRewardedAd>();
    const auto offered = [&](int least, int most, int keys) {
        values.set_minkeysforrewardedad(least);
        values.set_maxkeysforrewardedad(most);
        offer.Offer(keys);
        return offer.object.FindBelow<BasicButton>()->label.GetText();
    };
    // The reward is kept between least and most: 1 becomes 3, 7 stays and 25 becomes 10. Where
    // least exceeds most, as with 10 and 5, most wins.
    EXPECT_EQ(offered(3, 10, 1), "+3");
    EXPECT_EQ(offered(3, 10, 7), "+7");
    EXPECT_EQ(offered(3, 10, 25), "+10");
    EXPECT_EQ(offered(10, 5, 20), "+5");
    // The count changes after the offer was made, so the click itself has to check the limit
    // again.
    client.hub->userStateManager->UpdateUserState("rewardedAdState",
                                                  R"({"watchCounts": {"keys": 9}, "resetDays": {"keys": 99999}})");
    offer.object.FindBelow<Button>()->Click();
    EXPECT_EQ(films.asked, 0) << "the last one was watched on another machine";
}

TEST_F(AdvertsTest, OneThatIsNotReadyAtOnceIsAwaited) {
    films.readyAfter = 5;
    Watch();
    client.Run(2);
    EXPECT_EQ(films.asked, 5);
    // This asks whether the optional is empty, not whether it holds false.
    EXPECT_FALSE(ended);
    films.OnComplete.Raise(true);
    EXPECT_EQ(ended, true);
}

TEST_F(AdvertsTest, NobodyWaitsForEverAndNothingIsWonWithoutAFilm) {
    films.readyAfter = 1000;
    Watch();
    client.Run(7);
    // Still waiting after 7 seconds and given up after 9, so the limit lies between them.
    EXPECT_FALSE(ended);
    client.Run(2);
    EXPECT_EQ(ended, false);
    EXPECT_TRUE(client.hub->dialogManager->IsDialogShowing());
}

TEST_F(AdvertsTest, TheFirstOfAllIsExplained) {
    client.hub->playerPrefsManager->SetPrefInt(PlayerPrefKey::HAS_SEEN_REWARDED_AD_WARNING, 0);
    Watch();
    EXPECT_EQ(films.asked, 0);
    client.Run(1);
    client.hub->dialogManager->OnScrimClicked();
    client.Run(1);
    EXPECT_TRUE(client.hub->dialogManager->IsDialogShowing()) << "a touch beside it is no answer";
    client.hub->dialogManager->OnEscape();
    client.Run(1);
    EXPECT_EQ(ended, false);
    // Leaving the explanation ended the first attempt with false, yet it is not shown again: this
    // attempt asks for a film at once.
    Watch();
    EXPECT_EQ(films.asked, 1);
}

}  // namespace
}  // namespace zandrel
