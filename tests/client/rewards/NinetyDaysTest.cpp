// Somebody lives with the game: opens it in the evening, plays, takes what there is and closes it, while the clock of
// their machine is wrong now and then. DAYS=90 makes it longer, HABITS chooses another player, such as HABITS=Rich.

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <gtest/gtest.h>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string_view>
#include <utility>

#include "Configuration.pb.h"
#include "EventData.pb.h"
#include "Shop.pb.h"

#include "MoveHands.h"
#include "SharedRecordingLogger.h"
#include "TemporaryFolder.h"
#include "WaitUntil.h"
#include "accounts/DataWrapper.h"
#include "accounts/DrovanBackendService.h"
#include "backend/Backend.h"
#include "client/TestMachine.h"
#include "client/app/Client.h"
#include "client/app/GameManager.h"
#include "client/app/ServerRequests.h"
#include "client/connection/LocalServerManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/PlayerMatchResultManager.h"
#include "client/shop/OffersManager.h"
#include "client/shop/Trade.h"
#include "client/ui/DialogManager.h"
#include "protocol/Json.h"
#include "protocol/events/PlayerMatchResult.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {
namespace {

using Json = DataWrapper::Json;

/// The game with the backend that it brings along, on the files of the days before.
struct OpenGame : TestMachine {
    static constexpr const char* OWNER_KEY = "of this machine";

    // Settings, backend and profile each have their place in the same folder, so the next OpenGame
    // on that folder carries on with the same account.
    OpenGame(const std::filesystem::path& folder, double day)
        : kept(logger, folder / "settings"), services{content, http, kept, device, resources, [] { return 7; }} {
        std::filesystem::create_directories(folder / "backend");
        // Comes before the backend and the client are built, so both start on the given day. They
        // share this one clock: when it is wrong, it is wrong for both.
        MoveHands(clock, day);
        backend = std::make_unique<Backend>(BackendSettings{.folder = folder / "backend",
                                                            .resources = BUILD_FOLDER "/data/Resources",
                                                            .port = 0,
                                                            .takesFreePorts = true,
                                                            .isForDevelopers = true,
                                                            .ownerKey = OWNER_KEY},
                                            clock, backendLogger);
        services.profileFolder = folder / "profile";
        // The backend takes a free port, so its address is known only after it has been built.
        services.addresses = ServiceAddresses::OnOneServer(backend->Address(), "zandrel-staging");
        services.addresses.ownerKey = OWNER_KEY;
        hub = &StartClient(scene, services);
        EXPECT_TRUE(Until([this] { return hub->backendService->IsUserDataLoaded(); })) << logger.Text();
    }
    // The client goes first, while the backend and the services that it uses are still alive. The
    // members are destroyed only after this body.
    ~OpenGame() { hub->object.DestroyNow(); }

    // Each round is one client frame of a sixtieth of a second and one step of the backend. The
    // condition is asked once more for the return value, so it should bear being called again
    // after it was true.
    template <class Condition>
    bool Until(Condition condition) {
        WaitUntil(condition, [&] {
            Frames(1, 1.0 / 60);
            backend->Step();
        });
        return condition();
    }
    void Run(int frames) {
        // With 2 frames the condition sees 2, 1 and 0 and then stops. The extra call at the end of
        // Until sees -1 and says false, which is why the result is ignored here.
        Until([&frames] { return frames-- == 0; });
    }
    /// The reply; none for a refusal.
    std::optional<Json> Call(const std::string& function, const Json& data = Json::object()) {
        std::optional<Json> answer;
        // Kept apart from the answer, because a refusal also ends the waiting but leaves the
        // answer empty.
        bool isDone = false;
        const Json versioned = AddConfigurationVersion(*hub, data);
        hub->backendService->CallFunction(function, versioned, [&](const DataWrapper& reply) {
            isDone = true;
            if (DrovanBackendService::IsSuccess(reply)) answer = reply.BaseData();
        });
        EXPECT_TRUE(Until([&] { return isDone; })) << function;
        return answer;
    }
    Json Account() {
        bool isRead = false;
        // Loads the account from the backend again, so callers compare with what is stored and not
        // with what the client remembered.
        hub->backendService->LoadUserData([&](const DataWrapper&) { isRead = true; });
        EXPECT_TRUE(Until([&] { return isRead; }));
        return hub->backendService->accountDetailsScriptData.BaseData();
    }

    // The order of these members counts: services is built with kept, and the backend with
    // backendLogger.
    Settings kept;
    ClientServices services;
    SharedRecordingLogger backendLogger;
    std::unique_ptr<Backend> backend;
    GameManager* hub = nullptr;
};

struct Habits {
    const char* name;
    NetworkGameMode mode = NetworkGameMode::ROYALE_MODE;
    int age = 0;  // 0: a guest
    bool isRich = false;
};

constexpr Habits HABITS[] = {{"Guest"},
                             {.name = "Member", .age = 30},
                             {.name = "Child", .age = 9},
                             {.name = "Rich", .isRich = true},
                             {.name = "Defender", .mode = NetworkGameMode::DEFENSE}};

const Habits& ChosenHabits() {
    const char* wish = std::getenv("HABITS");
    // The name must match exactly. Without HABITS, or with a name that is not in the list, the
    // first entry is taken, which is the guest.
    const auto chosen = std::ranges::find_if(
        HABITS, [wish](const Habits& habits) { return wish && std::string_view(habits.name) == wish; });
    return chosen == std::end(HABITS) ? HABITS[0] : *chosen;
}

// Keeps its own books on coins, gems, experience, rounds and days while the player takes rewards,
// and Check compares them with the account and the client. The books outlive each OpenGame, just
// as the folder does.
struct NinetyDaysTest : testing::Test {
    void Open(int date) {
        constexpr double EVENING = 0.7;
        game = std::make_unique<OpenGame>(folder.Path(), date + EVENING);
        // Each change of date counts as a day, also a step back. From day 10 to a visit on day 31
        // and back to day 11, the count goes 1, 2, 3.
        if (lastDate && lastDate != date) ++days;
        // An empty lastDate marks the very first visit, so Begin runs before it is set. Check
        // reads it and therefore comes after.
        if (!lastDate) Begin();
        lastDate = date;
        FollowSeason();
        Check("opened");
        TakeGifts();
        Check("gifts");
    }
    void Begin() {
        DrovanBackendService& backend = *game->hub->backendService;
        if (habits.isRich) game->Call("AdminSetCurrency", {{"coins", 2'000'000'000}, {"gems", 2'000'000'000}});
        // Guests skip this. Below 13 there is another registration, which here gets no mail
        // address: the child of 9 takes it, the member of 30 does not.
        if (habits.age > 0) {
            bool isDone = false;
            const FirebaseManager::PostRegistrationInfo info{.userName = habits.name, .age = habits.age};
            const auto registered = [&isDone](const auto&...) { isDone = true; };
            habits.age < 13
                ? backend.RegisterUnder13PlayerWithUserNameAndPassword("a long word", "", info, registered)
                : backend.RegisterPlayerWithUserNameAndPassword("a long word", "mira@example.org", info, registered);
            EXPECT_TRUE(game->Until([&] { return isDone; }));
        }
        TakeGifts();
        // Overwrites the sums with the account's, so the books start from the real balance and
        // nobody has to reckon what a new player receives. TakeGifts still had to run, to remember
        // the ids of the first gifts.
        Adopt();
    }
    /// What was left of a season comes by itself when the next one has ended.
    void FollowSeason() {
        const auto* event = game->hub->metagameManager->GetActiveBattlePassEvent();
        if (!event || event->id() == season) return;
        // No reply tells what an ended season paid out, so the new balance is taken as it is. On
        // the first visit there is no season yet, and Begin has already done the same.
        if (!season.empty()) Adopt();
        season = event->id();
    }
    void Adopt() {
        // Only coins and gems are taken over. Experience, rounds and days always remain the test's
        // own count.
        const Json account = game->Account();
        coins = account["coins"];
        gems = account["gems"];
    }

    /// They wait behind the dialogs that tell of them.
    void TakeGifts() {
        const Json before = game->Account()["rewardInbox"];
        GameManager& hub = *game->hub;
        // Ends after three passes without a dialog, or two after the last one, because the counter
        // goes up right after it was set to 0. The 20 frames in each pass give a waiting dialog
        // time to appear.
        for (int quiet = 0; quiet < 3; ++quiet) {
            hub.lobbyUIManager->PopAllUI();
            if (hub.dialogManager->IsDialogShowing()) quiet = 0;
            hub.dialogManager->TestCloseDialog();
            game->Run(20);
        }
        const Json left = game->Account()["rewardInbox"];
        for (const Json& gift : before) {
            // A gift counts as taken if it was in the inbox before and is no longer there. One
            // that is still waiting is left for a later visit.
            if (std::ranges::count(left, gift) > 0) continue;
            coins += gift.value("coins", 0);
            gems += gift.value("gems", 0);
            // The set lasts through all visits, so a gift that is handed out a second time fails
            // here, even weeks later.
            EXPECT_TRUE(gifts.insert(gift["id"]).second) << gift.dump();
        }
    }
    /// All that a player is told to have won.
    void Count(const std::optional<Json>& reply) {
        // A refusal or a reply without chests changes nothing. Otherwise only coins and gems are
        // added, since the books hold no other goods.
        if (!reply || !reply->contains("chestsContents")) return;
        for (const Json& chest : (*reply)["chestsContents"]) {
            for (const Json& content : chest["chestContents"]) {
                if (content["metaID"] == MetaID::COINS) coins += content["unspent"].get<int>();
                if (content["metaID"] == MetaID::GEMS) gems += content["unspent"].get<int>();
            }
        }
    }
    bool TakeFreeDeal() {
        game->Call("RefreshDailyDealShopItemDatas");
        // This is a copy of the list, so whatever the purchase does to the offers cannot change
        // what is added up below.
        const auto goods = game->hub->trade->offersManager->FindOffer("ShopItemDailyDeal0")->credittradeitems();
        const auto reply = game->Call("PurchaseShopItem", {{"shopItemID", "ShopItemDailyDeal0"}});
        Count(reply);
        for (const auto& credit : goods) {
            // What the offer credits directly comes on top of the chests that Count has added.
            // Without a reply nothing is added, as with the second attempt of an evening.
            if (reply && credit.metaid() == MetaID::COINS) coins += credit.count();
            if (reply && credit.metaid() == MetaID::GEMS) gems += credit.count();
        }
        return reply.has_value();
    }
    // Plays no match but sends the finished result the way an offline match would, and waits until
    // it is paid.
    void Play(int rank) {
        PlayerMatchResult result;
        result.characterType = ObjectType::WIZARD;
        result.modeID = habits.mode;
        result.stageID = game->hub->metagameManager->GetNextDefenseStageId();
        result.numPlayers = 10;
        result.displayRank = rank;
        result.rank = static_cast<float>(rank);
        result.endRound = 3;
        result.endRoundCompletion = rank == 1 ? 1 : 0.5F;
        result.damageDone = 1500;
        result.isOffline = true;
        result.userID = game->hub->backendService->GetPlayerID();
        bool isPaid = false;
        game->hub->localServerManager->results.Send(result, [&](OfflineResults::Answer answer, const DataWrapper&) {
            isPaid = answer == OfflineResults::Answer::PAID;
        });
        // A failed ASSERT leaves only this function, before the round is counted. The loop of the
        // test looks for it and stops there.
        ASSERT_TRUE(game->Until([&] { return isPaid; })) << game->logger.Text();
        ++rounds;
        // First place gives 10 + 40 = 50 points. Fourth of ten gives 10 + 40 * 6 / 9, rounded to
        // 37. In defense the place does not matter and each match gives 10.
        const double place = habits.mode == NetworkGameMode::DEFENSE ? 0 : (10.0 - rank) / 9;
        experience += static_cast<int>(std::lround(10 + 40 * place));
    }
    void TakeSteps() {
        const Json account = game->Account();
        for (const auto& event : game->hub->sharedGameManager->configurationManager->Configuration().eventdatas()) {
            const bool isSeason = event.id() == season;
            if (!isSeason && event.id() != MetagameManager::MEDAL_ROAD) continue;
            // The season goes by its keys and the medal road by the most medals ever held. The
            // account is read once, so whatever a claim adds to them is noticed on the next
            // evening.
            const int reached = isSeason ? account["events"][season]["keys"] : account["maxTotalMedals"];
            for (const auto& node : event.progressioneventdata().nodes()) {
                // Steps are remembered together with their event, so a new season starts with none
                // taken even if its nodes have the same ids.
                if (node.counterminimum() > reached || steps.contains({event.id(), node.id()})) continue;
                const Json step{{"eventID", event.id()}, {"nodeID", node.id()}, {"trackID", 0}};
                const auto reply = game->Call("ClaimProgressionNode", step);
                EXPECT_TRUE(reply) << event.id() << " " << node.id();
                Count(reply);
                steps.insert({event.id(), node.id()});
            }
        }
    }

    void Check(const char* when) {
        const Json account = game->Account();
        const MetagameManager& shown = *game->hub->metagameManager;
        SCOPED_TRACE(std::string(habits.name) + ", day " + std::to_string(*lastDate) + ", " + when);
        EXPECT_EQ(account["coins"], coins);
        EXPECT_EQ(account["gems"], gems);
        // The account was loaded just above, so the client has to show the same balance as the
        // backend.
        EXPECT_EQ(shown.GetCurrencyBalance(MetaID::COINS), coins);
        EXPECT_EQ(shown.GetCurrencyBalance(MetaID::GEMS), gems);
        EXPECT_EQ(account["metaXP"], experience);
        EXPECT_EQ(account["usageStats"]["roundsPlayed"]["TOTAL"], rounds);
        EXPECT_EQ(account["daysPlayedEver"], days);
        // A guest's account may have no age; it then reads as 0, which is also what the habits
        // say.
        EXPECT_EQ(account.value("age", 0), habits.age);
        Adopt();  // what differs is told once
    }

    void LiveEvening(int day) {
        Open(day);
        EXPECT_TRUE(TakeFreeDeal()) << "day " << day;
        EXPECT_FALSE(TakeFreeDeal()) << "day " << day;
        Play(1);
        Play(4);
        Check("played");
        TakeGifts();
        TakeSteps();
        Check("steps");
        // The old game must be gone before the next Open, which builds the new one before it
        // replaces the pointer. Otherwise two would work on the same folder.
        game.reset();
    }
    /// The clock is wrong for one visit.
    void BeElsewhere(int date) {
        // Gifts are taken on such a visit too, but there is no free deal and no match. The date
        // changes twice, on the way there and on the way back.
        Open(date);
        Check("elsewhere");
        game.reset();
    }

    const Habits& habits = ChosenHabits();
    // Declared before game, so it outlives the game that keeps its files there.
    TemporaryFolder folder;
    std::unique_ptr<OpenGame> game;
    std::optional<int> lastDate;  // days since 2026 began
    std::string season;
    // The first visit is already a day; Open adds only the later ones.
    int days = 1;
    int rounds = 0;
    int experience = 0;
    // Wider than int, because the rich player starts with 2,000,000,000, not far below the
    // 2,147,483,647 that an int of 32 bits can hold.
    std::int64_t coins = 0;
    std::int64_t gems = 0;
    std::set<std::string> gifts;
    std::set<std::pair<std::string, std::string>> steps;
};

TEST_F(NinetyDaysTest, BringWhatTheRulesPromiseWhateverTheClockSays) {
    constexpr int FIRST = 10;
    const char* wish = std::getenv("DAYS");
    // Without DAYS the evenings go from 10 to 14, which includes both visits with a wrong clock.
    const int end = FIRST + (wish ? std::atoi(wish) : 5);
    for (int day = FIRST; day < end; ++day) {
        // On day 11 the clock first shows day 31, and on day 13 a day in 1971. Each time the real
        // evening follows, so the account has to cope with the way back as well. Day 17 is left
        // out.
        if (day % 10 == 1) BeElsewhere(day + 20);
        if (day % 10 == 3) BeElsewhere(-20'000);
        if (day % 10 == 7) continue;  // other things to do
        LiveEvening(day);
        if (HasFatalFailure()) return;
    }
}

}  // namespace
}  // namespace zandrel
