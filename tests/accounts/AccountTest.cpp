/*
 * Plays whole sessions of one or more clients against a backend that runs inside the test, and
 * checks what an account keeps through sign-in, registration, sign-out, late or lost answers and
 * restarts. A client finds its identity in its folder: the same folder brings the same player
 * back, a new folder a new guest. Callbacks report later, so a test starts something, waits with
 * Until for the condition the callback fulfils, and then checks. Where timing matters, a Road
 * stands between client and backend and holds or drops chosen requests.
 */
#include <gtest/gtest.h>

#include "Road.h"
#include "SharedRecordingLogger.h"
#include "TemporaryFolder.h"
#include "accounts/TestPlayer.h"
#include "backend/Backend.h"
#include "core/Files.h"

namespace zandrel {
namespace {

/// A real backend on this machine, and the players who come to it.
struct AccountTest : testing::Test {
    // Joins result and message, so that one literal checks both: "success" with an empty message
    // gives "success", while "ERROR" with "Backend/NameTaken" gives "ERRORBackend/NameTaken". An
    // empty string means that no answer has come yet. The password is fixed here, and later
    // sign-ins must use the same one.
    std::string Register(TestPlayer& player, const std::string& name, const std::string& email) {
        std::string answer;
        player.service.RegisterPlayerWithUserNameAndPassword(
            "secret!", email, {.userName = name, .age = 30},
            [&](const std::string& result, const std::string& message) { answer = result + message; });
        player.Until([&] { return !answer.empty(); });
        return answer;
    }

    std::string SignInByEmail(TestPlayer& player, const std::string& name, const std::string& password) {
        std::string answer = "waiting";
        player.service.SignInWithEmail(name + "@example.org", password, [&](const std::string& m) { answer = m; });
        player.Until([&] { return answer != "waiting"; });
        return answer;
    }

    const TemporaryFolder folder;
    const std::filesystem::path resources = std::filesystem::path(BUILD_FOLDER) / "data/Resources";
    SharedRecordingLogger logger;
    const SystemClock clock;
    // Declared last because its initializer uses resources, clock and logger, which must exist by
    // then. It is also destroyed first, while they are still there. Tests ask Address() where it
    // listens instead of assuming a port.
    Backend backend{{.resources = resources, .port = 0, .takesFreePorts = true}, clock, logger};
};

// The inner block ends the first client before a second one opens the same folder, so what the
// second one knows comes from the folder and the backend, not from memory they share.
TEST_F(AccountTest, WhoComesAgainIsTheSame) {
    std::string id;
    {
        TestPlayer player(backend.Address(), folder / "one");
        int coins = 0;
        // Must be added before SignIn to hear what signing in reports. It keeps the highest
        // balance of any currency, so a later notice with a smaller number, such as 0, cannot hide
        // an earlier one.
        player.responses.CurrencyChanged.Add(
            [&](MetaID, int balance, const std::string&) { coins = std::max(coins, balance); });
        player.SignIn();
        id = player.service.GetPlayerID();
        EXPECT_EQ(id.size(), 28U);
        EXPECT_EQ(player.service.ConnectionState(), GameConnectionState::DEVICEAUTH_AUTHENTICATED);
        EXPECT_GT(coins, 0) << "what comes with the account is applied";
        player.service.userAccountData.SetFlag("hasSeenGuardiansList");
        bool isSaved = false;
        player.service.SavePlayerDataIfNecessary([&] { isSaved = true; });
        player.Until([&] { return isSaved; });
        EXPECT_FALSE(player.service.userAccountData.isDirty);
    }
    const std::vector<std::filesystem::path> kept = FilesBelow(folder / "one", ".json");
    // An assertion, not an expectation, because kept[0] is read next and must exist.
    ASSERT_EQ(kept.size(), 1U);
    // Masks out the owner's bits and expects nothing to remain: mode 0600 passes, while 0640 would
    // leave the group's read bit and fail.
    EXPECT_EQ(std::filesystem::status(kept[0]).permissions() &
                  (std::filesystem::perms::group_all | std::filesystem::perms::others_all),
              std::filesystem::perms::none);

    TestPlayer again(backend.Address(), folder / "one");
    again.SignIn();
    EXPECT_EQ(again.service.GetPlayerID(), id);
    EXPECT_TRUE(again.service.userAccountData.IsFlagSet("hasSeenGuardiansList"));

    TestPlayer other(backend.Address(), folder / "two");
    other.SignIn();
    EXPECT_NE(other.service.GetPlayerID(), id);
}

// The flag is set after the reading was asked for and before its answer is handled. That answer
// may describe the account as it was earlier, and must not wipe out the newer change. The first
// round leaves the change in memory only, the second also sends a save while the reading is still
// open.
TEST_F(AccountTest, WhatChangesWhileTheAccountIsReadStays) {
    TestPlayer player(backend.Address(), folder / "one");
    player.SignIn();
    for (const bool isSavedAtOnce : {false, true}) {
        const std::string flag = isSavedAtOnce ? "saved" : "unsaved";
        bool isRead = false;
        player.service.LoadUserData([&](const DataWrapper&) { isRead = true; });
        player.service.userAccountData.SetFlag(flag);
        if (isSavedAtOnce) player.service.SavePlayerData();
        ASSERT_TRUE(player.Until([&] { return isRead; }));
        EXPECT_TRUE(player.service.userAccountData.IsFlagSet(flag)) << flag;
    }
    // What another device has done comes with the next reading.
    bool isSaved = false;
    // Waits for the save to end, so that the second device starts from an account that already has
    // both flags.
    player.service.SavePlayerData([&] { isSaved = true; });
    ASSERT_TRUE(player.Until([&] { return isSaved; }));
    // A copy of the folder carries the identity along, which makes the twin a second device of the
    // same account.
    std::filesystem::copy(folder / "one", folder / "two", std::filesystem::copy_options::recursive);
    TestPlayer twin(backend.Address(), folder / "two");
    twin.SignIn();
    twin.service.userAccountData.SetFlag("elsewhere");
    isSaved = false;
    twin.service.SavePlayerData([&] { isSaved = true; });
    ASSERT_TRUE(twin.Until([&] { return isSaved; }));
    bool isRead = false;
    player.service.LoadUserData([&](const DataWrapper&) { isRead = true; });
    ASSERT_TRUE(player.Until([&] { return isRead; }));
    EXPECT_TRUE(player.service.userAccountData.IsFlagSet("elsewhere"));
    // This flag was set before the twin's save and before the last reading, and must have survived
    // both.
    EXPECT_TRUE(player.service.userAccountData.IsFlagSet("unsaved"));
}

// A guest who registers keeps ID and progress. A second device then starts as another guest, fails
// to register or sign in in several ways without losing its own account, and at last reaches the
// first one with the right password.
TEST_F(AccountTest, RegisteringKeepsTheAccountAndFindsItElsewhere) {
    TestPlayer player(backend.Address(), folder / "one");
    player.SignIn();
    const std::string id = player.service.GetPlayerID();
    player.service.userAccountData.SetFlag("hasSeenGuardiansList");
    ASSERT_EQ(Register(player, "Mira", "Mira@example.org"), "success");
    // A successful answer alone is not taken to mean that the name and the account's data are
    // there, so the checks below wait for both.
    player.Until([&] { return player.service.GetUserName() == "Mira" && player.service.IsUserDataLoaded(); });
    EXPECT_EQ(player.service.GetPlayerID(), id);
    EXPECT_TRUE(player.service.userAccountData.IsFlagSet("hasSeenGuardiansList")) << "though it was not saved yet";
    EXPECT_TRUE(player.service.IsAuthenticatedWithRegisteredAccount());

    TestPlayer elsewhere(backend.Address(), folder / "two");
    elsewhere.SignIn();
    const std::string guest = elsewhere.service.GetPlayerID();
    // Two things are wrong here: the name is empty and the address differs from a registered one
    // only in its capital letter. The answer must be about the name.
    EXPECT_EQ(Register(elsewhere, "", "mira@example.org"), "ERRORLoginRegister/Error/MustProvideUsername")
        << "nobody is asked about the address";
    // The address is new, so the refusal comes from the name: "mira" counts as the taken "Mira",
    // whatever the case.
    EXPECT_EQ(Register(elsewhere, "mira", "other@example.org"), "ERRORBackend/NameTaken");
    EXPECT_EQ(SignInByEmail(elsewhere, "Mira", "wrong!!"), "Invalid password");
    EXPECT_EQ(elsewhere.service.GetPlayerID(), guest) << "whoever mistypes stays who they are";
    EXPECT_EQ(elsewhere.service.ConnectionState(), GameConnectionState::DEVICEAUTH_AUTHENTICATED);
    EXPECT_EQ(SignInByEmail(elsewhere, "Mira", "secret!"), "");
    EXPECT_EQ(elsewhere.service.GetPlayerID(), id);
    // Signing in to the account one already has must succeed too, and not leave the player signed
    // out.
    EXPECT_EQ(SignInByEmail(elsewhere, "Mira", "secret!"), "") << "once more";
    EXPECT_EQ(elsewhere.service.ConnectionState(), GameConnectionState::AUTHENTICATED);

    elsewhere.service.LogOut();
    // The ID may be empty between the two accounts, so both conditions are needed: an empty ID
    // also differs from the old one and would end the wait too early.
    EXPECT_TRUE(elsewhere.Until([&] {
        const std::string now = elsewhere.service.GetPlayerID();
        return !now.empty() && now != id;
    })) << "whoever signs out plays on as a guest";
    // This client has sent the password in registrations and sign-ins, so its log has had every
    // chance to pick it up.
    EXPECT_EQ(elsewhere.logger.Text().find("secret!"), std::string::npos);
}

// Keeps a save and an inbox request on the road while their player signs out, lets them go once a
// new guest is there, and checks that their callers are still answered but nothing reaches the
// guest's account.
TEST_F(AccountTest, WhoeverComesNextGetsNothingThatWasUnderWay) {
    std::atomic<bool> isHeld = false;
    // The loop waits while the test goes on and later clears the flag, so it runs on another
    // thread and the flag has to be atomic. Other functions pass at once, which lets the
    // registration below succeed while these two are held.
    const Road road(backend.Address(), [&](const std::string& function) {
        while (isHeld && (function == "SaveUserData" || function == "LoadUserRewardsInbox"))
            usleep(1000);
        return true;
    });
    TestPlayer player(road.Url(), folder / "one");
    player.SignIn();
    isHeld = true;
    std::string answer;
    player.service.CallFunction("LoadUserRewardsInbox", {}, [&](const DataWrapper& reply) {
        answer = DrovanBackendService::GetErrorMessage(reply);
    });
    EXPECT_EQ(Register(player, "Mira", "mira@example.org"), "success");
    const std::string id = player.service.GetPlayerID();
    bool isSaveOver = false;
    player.service.SavePlayerData([&] { isSaveOver = true; });
    player.service.LogOut();
    // The new account must be fully read before anything is released, or the late answers would
    // not meet somebody else. The outcome is only stored here and asserted after the release.
    const bool isSomebodyElse = player.Until([&] {
        const std::string now = player.service.GetPlayerID();
        return !now.empty() && now != id && player.service.IsUserDataLoaded();
    });
    // Comes before the assertion, because a failing ASSERT leaves the test at once and would leave
    // the loops on the road waiting for a flag that nobody clears.
    isHeld = false;
    ASSERT_TRUE(isSomebodyElse);
    // Nobody may be left without an answer: the inbox request ends with an error of its own, and
    // the save calls back although its player has gone.
    EXPECT_TRUE(player.Until([&] { return !answer.empty() && isSaveOver; }));
    EXPECT_EQ(answer, "Backend/NoAnswer");
    EXPECT_FALSE(player.service.userAccountData.isDirty) << "they have changed nothing themselves";
    EXPECT_EQ(player.service.GetUserName(), "");
    EXPECT_EQ(player.shown, "") << "their registration is not saved for somebody else";
}

// The first request of each round is held until the second one is answered, so the second can only
// get through if the client stops waiting for the first. Behind a reading this must take less than
// a second, behind another change less than four.
TEST_F(AccountTest, NoChangeWaitsForAReadingNorLongForAnotherChange) {
    std::atomic<const char*> held = "";
    const Road road(backend.Address(), [&](const std::string& function) {
        // Compares the text with the literal that held points to, not addresses. Literals live as
        // long as the program, so swapping the pointer between threads leaves nothing dangling.
        while (function == held.load())
            usleep(1000);
        return true;
    });
    TestPlayer player(road.Url(), folder / "one");
    player.SignIn();
    const struct {
        const char* first;
        double longest;  // seconds, until the second one is answered
    } cases[] = {{"LoadUserData", 1}, {"GetMobileLoginReward", 4}};
    for (const auto& each : cases) {
        held = each.first;
        // Compares pointers, which works because each refers into cases: the first round finds the
        // very same pointer and uses the service's own method, the second calls the function by
        // name.
        each.first == cases[0].first ? player.service.LoadUserData({}) : player.service.CallFunction(each.first, {});
        const double before = clock.Seconds();
        bool isAnswered = false;
        player.service.CallFunction("ClaimBonusKeys", {}, [&](const DataWrapper&) { isAnswered = true; });
        EXPECT_TRUE(player.Until([&] { return isAnswered; }));
        EXPECT_LT(clock.Seconds() - before, each.longest) << "behind " << each.first;
        held = "";
    }
}

// A later change is answered while an earlier one is still held. When the earlier answer comes
// after all, the account has to be read again, and since that reading fails, the client must
// report a doubt.
TEST_F(AccountTest, AnOvertakenAnswerLeavesADoubtWhenTheAccountDoesNotCome) {
    std::atomic<bool> isHeld = true;
    const Road road(backend.Address(), [&](const std::string& function) {
        while (isHeld && function == "GetMobileLoginReward")
            usleep(1000);
        // Lets everything through while the flag is set, so signing in can read the account. Once
        // the flag is cleared, LoadUserData is the one function that fails.
        return isHeld || function != "LoadUserData";
    });
    TestPlayer player(road.Url(), folder / "one");
    player.SignIn();
    int doubts = 0;
    const Subscription doubted = player.service.AccountDoubted.Subscribe([&] { ++doubts; });
    player.service.CallFunction("GetMobileLoginReward", {});
    bool isAnswered = false;
    player.service.CallFunction("ClaimBonusKeys", {}, [&](const DataWrapper&) { isAnswered = true; });
    EXPECT_TRUE(player.Until([&] { return isAnswered; }));
    // Being overtaken is no doubt yet; it arises only after the late answer and the failed
    // reading.
    EXPECT_EQ(doubts, 0);
    isHeld = false;
    EXPECT_TRUE(player.Until([&] { return doubts == 1; }));
}

// Database requests are lost in three rounds: those from signing in and a first write, then an
// update, then a write on a road that breaks for good. The first two must be repeated until they
// arrive, the last must end with a refusal to its caller.
TEST_F(AccountTest, WhoeverIsNotHeardAtFirstAsksAgain) {
    Road road(backend.Address(), [](const std::string&) { return true; });
    road.unheard = "POST /database/";
    TestPlayer player(road.Url(), folder / "one");
    player.SignIn();
    DatabaseChannels& channels = player.firebase.Channels();
    const std::string place = "connection_status/" + player.service.GetPlayerID();
    // The log proves that a first attempt was really lost. Opening the road earlier could let that
    // attempt through, and no repetition would be tested.
    ASSERT_TRUE(player.Until([&] { return player.logger.Contains("onDisconnect failed"); }));
    std::string status;
    std::string answers;
    // Adds a word for each answer, so an answer that came twice would show in the exact comparison
    // at the end.
    const auto write = [&](const char* activity) {
        channels.DatabaseSet(place + "/activity", activity,
                             [&](bool isWritten) { answers += isWritten ? "written " : "given up "; });
    };
    channels.AddDatabaseUpdateListener(place, [&](const auto&, const std::string& now) { status = now; });
    write("StatusActivity/Playing");
    ASSERT_TRUE(player.Until([&] { return player.logger.Contains("set failed"); }));
    road.unheard = "";
    const auto says = [&](const char* word) { return status.find(word) != std::string::npos; };
    EXPECT_TRUE(player.Until([&] { return says("online") && !answers.empty(); })) << status << answers;

    // A narrower prefix, which loses updates but lets other database requests pass.
    road.unheard = "POST /database/update";
    channels.SetOnlineStatusActivity(StatusActivity::InMenus);
    ASSERT_TRUE(player.Until([&] { return player.logger.Contains("update failed"); }));
    road.unheard = "";
    EXPECT_TRUE(player.Until([&] { return says("InMenus"); })) << status;

    road.unheard = "POST /database/";
    write("StatusActivity/Loading");
    // The log still holds "set failed" from the first round, which would satisfy the next wait at
    // once.
    player.logger.Clear();
    ASSERT_TRUE(player.Until([&] { return player.logger.Contains("set failed"); }));
    road.isBroken = true;
    // Also proves that the first write was answered once and never again, since its single
    // "written" must still stand alone in front.
    EXPECT_TRUE(player.Until([&] { return answers == "written given up "; })) << answers;
}

// The write that shows the player as online has failed and is due to be repeated when the player
// leaves. A repetition that arrived after the departure would show them as online again.
TEST_F(AccountTest, WhoeverHasGoneIsNotShownAgainByWhatIsAskedAgain) {
    Road road(backend.Address(), [](const std::string&) { return true; });
    road.unheard = "POST /database/set";
    TestPlayer player(road.Url(), folder / "one");
    player.SignIn();
    DatabaseChannels& channels = player.firebase.Channels();
    std::string status;
    channels.AddDatabaseUpdateListener("connection_status/" + player.service.GetPlayerID(),
                                       [&](const auto&, const std::string& now) { status = now; });
    ASSERT_TRUE(player.Until([&] { return player.logger.Contains("set failed"); }));
    road.unheard = "";
    bool hasGone = false;
    channels.Unregister([&] { hasGone = true; });
    ASSERT_TRUE(player.Until([&] { return hasGone; }));
    // Runs the client for another one and a half seconds, time enough for a pending repetition to
    // do its harm. The end is computed once, when the lambda is made, and not anew at each check.
    player.Until([&, until = clock.Seconds() + 1.5] { return clock.Seconds() > until; });
    // "offline" does not contain "online", so both an offline status and an empty one pass.
    EXPECT_TRUE(player.Until([&] { return status.find("online") == std::string::npos; })) << status;
}

// One player watches the status of another in the same alliance, who leaves the account either by
// signing out or by signing in to a different one. In both cases the watcher must be told quickly.
// Each round has folders of its own and so starts with new guests.
TEST_F(AccountTest, FriendsSeeAtOnceWhoGoes) {
    TestPlayer owner(backend.Address(), folder / "owner");
    owner.SignIn();
    ASSERT_EQ(Register(owner, "Tara", "Tara@example.org"), "success");
    for (const bool signsOut : {true, false}) {
        const std::string round = signsOut ? "signs out" : "signs in to another account";
        TestPlayer mira(backend.Address(), folder / round / "mira");
        TestPlayer sven(backend.Address(), folder / round / "sven");
        mira.SignIn();
        sven.SignIn();
        // The empty lobby is written as object(), because bare braces would become null in the
        // JSON.
        const DataWrapper::Json team{
            {"allianceType", 0}, {"memberInformation", {{"readyState", 1}}}, {"lobby", DataWrapper::Json::object()}};
        bool isJoined = false;
        // The join is asked for inside the first answer, because the alliance's name is known only
        // from there.
        mira.service.CallFunction("AllianceCreate", team, [&](const DataWrapper& reply) {
            DataWrapper::Json request = team;
            request["allianceName"] = reply.GetChildData("allianceDoc")->GetString("allianceName").value();
            sven.service.CallFunction("AllianceJoin", request, [&](const DataWrapper&) { isJoined = true; });
        });
        // Until looks after one client only, so the other one's arrivals are delivered each time
        // the condition is checked. Without this, sven would never get an answer or see a status.
        const auto wait = [&](auto&& condition) {
            return mira.Until([&] {
                sven.arrivals.Deliver();
                return condition();
            });
        };
        ASSERT_TRUE(wait([&] { return isJoined; }));
        std::string status;
        const auto says = [&](const char* word) { return status.find(word) != std::string::npos; };
        sven.firebase.Channels().AddDatabaseUpdateListener("connection_status/" + mira.service.GetPlayerID(),
                                                           [&](const auto&, const auto& now) { status = now; });
        ASSERT_TRUE(wait([&] { return says("online"); })) << status;
        if (!signsOut) {
            EXPECT_EQ(SignInByEmail(mira, "Tara", "wrong!!"), "Invalid password");
            EXPECT_TRUE(wait([&] { return says("online"); })) << "they are still who they were: " << status;
        }
        // The time runs from the departure until sven sees it. Four seconds is well below the ten
        // after which silence alone would count, so passing means that the departure was
        // announced.
        const double before = clock.Seconds();
        signsOut ? mira.service.LogOut() : mira.service.SignInWithEmail("Tara@example.org", "secret!", [](auto&) {});
        EXPECT_TRUE(wait([&] { return says("offline"); })) << round << status;
        EXPECT_LT(clock.Seconds() - before, 4) << round << ": a program that falls silent is there for ten seconds";
    }
}

// The backend stops and starts again, first with the same data folder, then with an empty one. The
// player keeps the old ID in the first case and must get a new one in the second, and can save
// again in both.
TEST_F(AccountTest, PlayersGoOnWithABackendThatBeganAnew) {
    for (const bool keepsAccounts : {true, false}) {
        // Declared before the backend and the player, so it outlives both, and each round starts
        // with no accounts.
        const TemporaryFolder data;
        const auto start = [&](const char* name) {
            std::filesystem::create_directories(data / name);
            return std::make_unique<Backend>(
                BackendSettings{.folder = data / name, .resources = resources, .port = 0, .takesFreePorts = true},
                clock, logger);
        };
        auto running = start("first");
        TestPlayer player(running->Address(), data / "player");
        bool isConnected = false;
        // Subscribed before signing in, so that the first connection is not missed.
        const Subscription connection =
            player.firebase.Channels().OnDatabaseConnectionChanged.Subscribe([&](bool isNow) { isConnected = isNow; });
        player.SignIn();
        ASSERT_TRUE(player.Until([&] { return isConnected; }));
        const std::string id = player.service.GetPlayerID();

        running.reset();
        // Without this wait, isConnected could still be true from the old backend and the wait for
        // the new connection would end at once.
        ASSERT_TRUE(player.Until([&] { return !isConnected; }));
        running = start(keepsAccounts ? "first" : "second");
        // The new backend may listen somewhere else, so the running client has to be told its
        // address.
        player.addresses = ServiceAddresses::OnOneServer(running->Address(), "zandrel-staging");
        EXPECT_TRUE(player.Until([&] { return isConnected; })) << player.logger.Text();
        EXPECT_EQ(player.service.GetPlayerID() == id, keepsAccounts);
        bool isSaved = false;
        // A connection alone does not show that the session is accepted; a change that the backend
        // confirms does.
        player.service.SetUserName("Mira",
                                   [&](const DataWrapper& reply) { isSaved = DrovanBackendService::IsSuccess(reply); });
        EXPECT_TRUE(player.Until([&] { return isSaved; })) << player.logger.Text();
    }
}

// After a restart the client listens to the same chat channel again, where the first message is
// still stored. The listener must not hear it a second time.
TEST_F(AccountTest, WhatWasReadBeforeABreakComesOnce) {
    const auto start = [&] {
        return std::make_unique<Backend>(
            BackendSettings{.folder = folder / "data", .resources = resources, .port = 0, .takesFreePorts = true},
            clock, logger);
    };
    std::filesystem::create_directories(folder / "data");
    auto running = start();
    TestPlayer player(running->Address(), folder / "one");
    player.SignIn();
    ASSERT_EQ(Register(player, "Mira", "mira@example.org"), "success");
    ASSERT_TRUE(player.Until([&] { return player.service.GetUserName() == "Mira"; }));
    std::string channel;
    player.service.CallFunction(
        "AllianceCreate",
        {{"allianceType", 0}, {"memberInformation", {{"readyState", 1}}}, {"lobby", DataWrapper::Json::object()}},
        [&](const DataWrapper& reply) {
            channel = "chat/Team/" + reply.GetChildData("allianceDoc")->GetString("allianceId").value();
        });
    ASSERT_TRUE(player.Until([&] { return !channel.empty(); }));

    DatabaseChannels& channels = player.firebase.Channels();
    std::string heard;
    // Joins the texts as they come, so order and repetitions both show. A record without a text
    // would appear as "?".
    channels.AddChatListeners(
        channel, 50, true,
        [&](const std::string&, const DataWrapper& record) { heard += record.GetString("message").value_or("?"); }, {});
    // Returns only after the push is answered, so one message is settled before the next is sent.
    const auto say = [&](const char* word) {
        std::string key = "waiting";
        channels.PushChatMessage(channel, {{"message", word}, {"messageType", "Text"}},
                                 [&](const std::string& answer) { key = answer; });
        player.Until([&] { return key != "waiting"; });
    };
    say("one");
    EXPECT_TRUE(player.Until([&] { return heard == "one"; })) << heard;
    // Stopped before the next one starts: assigning alone would build the new backend while the
    // old one still used the same folder.
    running.reset();
    running = start();
    player.addresses = ServiceAddresses::OnOneServer(running->Address(), "zandrel-staging");
    say("two");
    // Six letters are "one" and "two" together. A repeated "one" would also end the wait, with
    // "oneone", and then fail the comparison.
    EXPECT_TRUE(player.Until([&] { return heard.size() >= 6; }));
    EXPECT_EQ(heard, "onetwo");
}

TEST_F(AccountTest, TheBackendSetsTheSeasonAndTheStages) {
    TestPlayer player(backend.Address(), folder / "one");
    player.SignIn();
    DrovanGameConfig config;
    player.service.GetConfigData([&](const DrovanGameConfig& read, const DataWrapper&) { config = read; });
    // The config starts out empty, so stages in it show that the answer has come and that the
    // backend supplied some.
    ASSERT_TRUE(player.Until([&] { return !config.defenseStages.empty(); }));
    const std::string first = config.GetDefenseStageIdForIndex(0);
    EXPECT_EQ(config.FindDefenseIndexForId(first), 0);
    // An index as far out as 1000 is still answered with a stage, the first one, and not with an
    // empty ID.
    EXPECT_EQ(config.GetDefenseStageIdForIndex(1000), first);
    EXPECT_TRUE(config.GetRewardsForDefenseWave(first, 0).has_value());
    EXPECT_TRUE(config.currentRankingPeriodEndTime.has_value());
    EXPECT_FALSE(config.visibleSkins.empty());
}

}  // namespace
}  // namespace zandrel
