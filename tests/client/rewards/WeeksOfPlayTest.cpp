/*
 * Plays ninety days of matches with a client and a backend in one process, and compares after each
 * step what the client has added up with what a fresh reading of the account says. Time is moved
 * by hand: Pass jumps both clocks without running anything, and Until runs backend and client
 * frame by frame until something is true. PlayMatch, TakeRewards and purchases change the account,
 * and ExpectNoDifference checks the sums. Folder and port outlive a backend, so it can be replaced
 * while the client goes on.
 */
#include <algorithm>
#include <gtest/gtest.h>
#include <optional>

#include "Configuration.pb.h"

#include "SharedRecordingLogger.h"
#include "TemporaryFolder.h"
#include "WaitUntil.h"
#include "accounts/DataWrapper.h"
#include "accounts/DrovanBackendService.h"
#include "backend/Backend.h"
#include "client/Shown.h"
#include "client/TestClient.h"
#include "client/connection/LocalServerManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/PlayerMatchResultManager.h"
#include "client/seasons/NodeBehavior.h"
#include "client/shop/ShopManager.h"
#include "client/shop/Trade.h"
#include "client/startup/ClientConfigManager.h"
#include "core/Ref.h"
#include "protocol/Json.h"
#include "protocol/events/PlayerMatchResult.h"

namespace zandrel {
namespace {

constexpr double DAY = 24.0 * 3600;

/// Somebody plays for weeks at a backend that is switched off now and then.
struct WeeksOfPlayTest : ::testing::Test {
    WeeksOfPlayTest() {
        Pass(DAY);
        // Port 0 leaves the choice to the system, so the address is known once the backend runs,
        // and the client gets it afterwards.
        SwitchOn(0);
        client.services.addresses = ServiceAddresses::OnOneServer(backend->Address(), "zandrel-staging");
        Until([&] { return hub.backendService->IsUserDataLoaded(); });
    }

    void SwitchOn(std::uint16_t port) {
        // Old and new backend use the same folder, and often the same port, so the old one has to
        // be gone before its successor opens them.
        backend.reset();
        backend.emplace(BackendSettings{.folder = folder.Path(),
                                        .resources = BUILD_FOLDER "/data/Resources",
                                        .port = port,
                                        .takesFreePorts = true},
                        clock, logger);
    }
    void SwitchOffAndOn() {
        const std::string address = backend->Address();
        // The client goes on using the address it got at the start, so the port has to stay: an
        // address ending in ":40123" gives 40123. The last colon is looked for because the scheme
        // may bring one too.
        SwitchOn(static_cast<std::uint16_t>(std::stoi(address.substr(address.rfind(':') + 1))));
        ASSERT_EQ(backend->Address(), address);
    }
    void Pass(double seconds) {
        clock.Advance(seconds);
        client.clock.Advance(seconds);
    }
    // The condition is asked once more after the waiting, so the result tells whether it holds
    // now. One that counts down, such as --frames == 0, is at -1 by then and gives false, which is
    // why those callers ignore the result.
    template <class Condition>
    bool Until(Condition condition) {
        WaitUntil(condition, [&] {
            constexpr double FRAME = 1.0 / 60;
            clock.Advance(FRAME);
            // While the backend is switched off, the client's frames go on without it.
            if (backend) backend->Step();
            client.Frames(1, FRAME);
        });
        return condition();
    }

    Shown Look() const { return Shown(hub); }
    void ReadAccount() {
        bool isLoaded = false;
        hub.backendService->LoadUserData([&](const DataWrapper&) { isLoaded = true; });
        ASSERT_TRUE(Until([&] { return isLoaded; })) << client.logger.Text();
    }
    /// What the client has added up is what the backend keeps.
    void ExpectNoDifference(const std::string& after) {
        // The client's own sums have to be kept first, since reading the account replaces them.
        const Shown before = Look();
        ReadAccount();
        EXPECT_EQ(before, Look()) << after;
    }

    void PlayMatch(int number) {
        constexpr double LENGTH = 120;
        Pass(LENGTH);
        PlayerMatchResult result;
        result.characterType = ObjectType::WIZARD;
        result.modeID = NetworkGameMode::ROYALE_MODE;
        result.numPlayers = 10;
        // Ranks go round from 1 to 7 (match 8 gives 8 % 7 + 1 = 2) and kills from 0 to 3, so the
        // results vary in a way that can be repeated.
        result.displayRank = number % 7 + 1;
        result.rank = static_cast<float>(result.displayRank);
        result.numKills = number % 4;
        result.damageDone = 1500;
        result.numItemsBuilt = 5;
        result.isOffline = true;
        result.numGoldCollected = 20;
        // Of the 45 matches, numbers 10, 21, 32 and 43 are left early.
        result.leftMatchEarly = number % 11 == 10 ? 1 : 0;
        result.userID = hub.backendService->GetPlayerID();
        ReadAccount();  // whatever was under way has come
        bool isBooked = false;
        std::optional<Shown> added;
        // True for matches 8, 17, 26, 35 and 44. The address is read before the reset because
        // there is no backend to ask for it afterwards.
        const bool isBackendAway = number % 9 == 8;
        const std::string address = backend->Address();
        if (isBackendAway) backend.reset();
        // An answer other than PAID leaves isBooked false, and the waiting goes on. Once paid, the
        // result as the backend has booked it is added to the client's account, and the sums are
        // kept at once, before another reading could replace them.
        hub.localServerManager->results.Send(result, [&](OfflineResults::Answer answer, const DataWrapper& reply) {
            isBooked = answer == OfflineResults::Answer::PAID;
            if (!isBooked) return;
            const std::string booked = reply.GetChildData("lastMatchResult")->AsJSONString();
            hub.playerMatchResultManager->AddToAccount(FromJson<PlayerMatchResult>(booked));
            added = Look();
        });
        if (isBackendAway) {
            // Sixty frames of 1/60 s are one second in which nobody can receive the result, before
            // the backend returns at the same port.
            int frames = 60;
            Until([&frames] { return --frames == 0; });
            SwitchOn(static_cast<std::uint16_t>(std::stoi(address.substr(address.rfind(':') + 1))));
        }
        ASSERT_TRUE(Until([&] { return isBooked; })) << "match " << number << logger.Text();
        ReadAccount();
        EXPECT_EQ(added, Look()) << "match " << number;
    }
    /// All that can be taken on one of the roads.
    int TakeRewards(OverlayState road) {
        int taken = 0;
        // One node is claimed per round; then the panels are closed and the road is opened again,
        // so that the next search sees what the claim has changed. A round without a claimable
        // node ends the loop with the road still open, hence the PopUI after it.
        while (true) {
            hub.lobbyUIManager->PushUI(road);
            client.Run(0.1);
            NodeBehavior* next = nullptr;
            for (const auto& root : client.scene.Roots()) {
                root->ForEachBelow<NodeBehavior>(SceneObject::Finding::ACTIVE, [&next](NodeBehavior& node) {
                    if (node.State() == NodeBehavior::NodeState::CLAIMABLE) next = &node;
                });
            }
            if (!next) break;
            next->ClaimStarted.Raise(*next);
            // The node may vanish together with its object while the claim is under way, so this
            // reference is asked before next is touched.
            const Ref<SceneObject> reward(&next->object);
            Until([&] { return !reward || next->State() == NodeBehavior::NodeState::CLAIMED; });
            ++taken;
            while (hub.lobbyUIManager->IsPanelOpen())
                hub.lobbyUIManager->PopUI();
        }
        hub.lobbyUIManager->PopUI();
        return taken;
    }

    // Members are destroyed in reverse order: the subscription goes before the client it listens
    // to, and the backend before the logger, clock and folder it was given.
    TemporaryFolder folder;
    ManualClock clock;
    SharedRecordingLogger logger;
    std::optional<Backend> backend;
    TestClient client;
    GameManager& hub = *client.hub;
    int accountsRead = 0;
    Subscription reads =
        hub.backendService->onAccountDetailsReceived.Subscribe([this](const DataWrapper&) { ++accountsRead; });
};

TEST_F(WeeksOfPlayTest, ClientAndBackendAgreeAtEachStep) {
    constexpr int MATCHES = 45;  // one each second day, for ninety days
    int rewards = 0;
    int chests = 0;
    // Ends at the first difference, since later ones might merely follow from it.
    for (int match = 0; match < MATCHES && !HasFailure(); ++match) {
        PlayMatch(match);
        // A failed ASSERT inside PlayMatch leaves just PlayMatch, so the test has to stop by
        // itself.
        if (HasFatalFailure()) return;
        ExpectNoDifference("match " + std::to_string(match));
        rewards += TakeRewards(OverlayState::BATTLE_PASS) + TakeRewards(OverlayState::MEDAL_ROAD);
        ExpectNoDifference("rewards after match " + std::to_string(match));
        if (Look().coins >= 100) {
            const int coins = Look().coins;
            hub.trade->shopManager->StartPurchase("ShopItemChestCommon", false);
            ASSERT_TRUE(Until([&] { return Look().coins != coins; }));
            ++chests;
            ExpectNoDifference("a chest after match " + std::to_string(match));
        }
        Pass(2 * DAY);
        // Restarts come after matches 7, 15, 23, 31 and 39.
        if (match % 8 == 7) SwitchOffAndOn();
        // ReadAccount is not called here, so the count grows only if the client itself notices the
        // new day, even right after a restart.
        const int numRead = accountsRead;
        ASSERT_TRUE(Until([&] { return accountsRead > numRead; })) << "the new day was not asked for";
    }
    const Shown end = Look();
    while (hub.lobbyUIManager->IsPanelOpen())
        hub.lobbyUIManager->PopUI();
    EXPECT_EQ(hub.metagameManager->QueuedBattlePassKeys, 0) << "home has not shown them";
    // Lower bounds, so that the test cannot pass because nothing was earned or bought.
    EXPECT_GE(rewards, 15);
    EXPECT_GE(chests, 5);
    EXPECT_GT(end.level, 3);
    EXPECT_GT(end.points.size(), 20u);
}

TEST_F(WeeksOfPlayTest, ANewDayIsAskedForOnce) {
    const auto settle = [this] {
        // 300 frames of 1/60 s are five seconds for requests under way to be answered and counted.
        int frames = 300;
        Until([&frames] { return --frames == 0; });
    };
    settle();  // gifts are asked for on arrival
    const int before = accountsRead;
    Pass(DAY);
    ASSERT_TRUE(Until([&] { return accountsRead > before; }));
    // A client that asked again would do so in this time, and settle lets the answer arrive before
    // the count is compared.
    client.Run(60, 1);
    settle();
    EXPECT_EQ(accountsRead, before + 1);
}

TEST_F(WeeksOfPlayTest, WhoStaysAtHomeSeesTheNextRankingsBegin) {
    Pass(60 * DAY);
    // A reference, so that the condition sees the new end once the configuration has changed; a
    // copy would keep the old one.
    const auto& end = hub.configManager->gameConfig.currentRankingPeriodEndTime;
    EXPECT_TRUE(Until([&] { return end && *end > clock.UtcMilliseconds(); }));
}

/// News of the match have made the client read its account before the answer with the result arrives.
TEST_F(WeeksOfPlayTest, AResultThatComesAfterItsAccountIsCountedOnce) {
    PlayerMatchResult result;
    result.unixStartTime = 1'000;
    result.characterType = ObjectType::WIZARD;
    result.modeID = NetworkGameMode::ROYALE_MODE;
    result.numPlayers = 10;
    result.displayRank = 1;
    result.rank = 1;
    result.isOffline = true;
    std::string booked;
    // Sent straight through the service, so the answer is just stored here and not yet added to
    // the client's account.
    hub.backendService->SendPlayerMatchResultForOfflineMatch(ToJson(result), [&](const DataWrapper& reply) {
        booked = reply.GetChildData("lastMatchResult")->AsJSONString();
    });
    ASSERT_TRUE(Until([&] { return !booked.empty(); })) << logger.Text();
    ReadAccount();
    const Shown truth = Look();
    // If the match had brought no experience, the comparison below would prove little.
    ASSERT_GT(truth.experience, 0);
    // The account read above already holds this match, so adding the late answer must change
    // neither the sums nor the one round played.
    hub.playerMatchResultManager->AddToAccount(FromJson<PlayerMatchResult>(booked));
    EXPECT_EQ(Look(), truth);
    EXPECT_EQ(hub.metagameManager->NumRoundsPlayed(), 1);
}

}  // namespace
}  // namespace zandrel
