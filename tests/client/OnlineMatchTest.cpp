/*
 * Lets one or two clients meet a backend over real connections and follows them from finding a
 * room to the end of a match, through chat, silent lines, refusals and the choice of a server. One
 * loop steps the backend and gives frames to the clients it is handed, either at the pace of our
 * own time or as fast as the machine can. A client left out of that list stands still, which the
 * tests use to make it miss time. Before a match a client must have its account loaded, and a
 * private room must be joined before connecting.
 */
#include <algorithm>
#include <gtest/gtest.h>

#include "TestServer.h"
#include "WaitUntil.h"
#include "accounts/DrovanBackendService.h"
#include "accounts/FirebaseManager.h"
#include "backend/Backend.h"
#include "client/TestClient.h"
#include "client/account/AgeSliderUI.h"
#include "client/account/ProgramNews.h"
#include "client/app/LumoLocalization.h"
#include "client/app/PlayerPrefs.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/connection/GameServerManager.h"
#include "client/hud/MovingObjectUI.h"
#include "client/hud/OverheadPanels.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/PlayerMatchResultManager.h"
#include "client/people/InGameChatManager.h"
#include "client/people/People.h"
#include "client/player/PlayerHandler.h"
#include "client/ui/DialogManager.h"
#include "core/Format.h"
#include "engine/ui/Text.h"
#include "protocol/ConnectionProperties.h"
#include "protocol/GameVersion.h"
#include "protocol/JoinRoomResponse.h"
#include "protocol/Json.h"
#include "protocol/SpectateOption.h"
#include "protocol/events/SharedPlayerDataEvent.h"
#include "system/net/UdpServer.h"

namespace zandrel {
namespace {

/// A backend on this machine, and clients that really come to it, so time passes for them as it does for us.
struct OnlineMatchTest : testing::Test {
    // A client that knows the backend's address from the start. It gets no time by itself: whoever
    // waits has to name it in the list given to `Until` or `Hurry`.
    struct Friend : TestClient {
        explicit Friend(const Backend& backend) {
            services.addresses = ServiceAddresses::OnOneServer(backend.Address(), "zandrel-staging");
            hub->offlineMode = false;
            hub->teamName = "friends";  // alone, somebody new would play against bots
        }
        /// Also those who are out of sight.
        int NumPlayers() const { return hub->metagameManager->GetNumberOfPlayers(); }
    };

    template <class Condition>
    bool Until(Condition condition, std::initializer_list<Friend*> friends) {
        // Follows our own time. The backend is stepped on every turn, the clients only once a
        // sixtieth of a second has gone by.
        const SystemClock real;
        double last = real.Seconds();
        return WaitUntil(condition, [&] {
            backend.Step();
            const double passed = real.Seconds() - last;
            if (passed < 1.0 / 60) return;
            // Adds just what was measured, so no time gets lost between two frames. On a slow
            // machine the frames grow longer instead of falling behind.
            last += passed;
            clock.Advance(passed);
            for (Friend* each : friends)
                each->Frames(1, passed);
        });
    }
    /// The same as fast as this machine can, which is no matter on a line that takes no time.
    template <class Condition>
    bool Hurry(double longest, Condition condition, std::initializer_list<Friend*> friends) {
        // Passes time in fixed steps without waiting for our own; 1200 seconds are about 24,000
        // frames. A condition that holds already passes no time, and it is asked once more at the
        // end.
        constexpr double FRAME = 0.05;
        for (double passed = 0; passed < longest && !condition(); passed += FRAME) {
            clock.Advance(FRAME);
            backend.Step();
            for (Friend* each : friends)
                each->Frames(1, FRAME);
        }
        return condition();
    }

    /// Two people in the waiting area of a private room, which the first of them has opened.
    bool Meet(Friend& host, Friend& guest, int numBots) {
        // Each step needs the one before: both accounts loaded, then a room made by the host, then
        // both let in by its code, and only then the connections. False means that one of these
        // steps did not come about in time.
        const auto isSignedIn = [](const Friend& one) { return one.hub->backendService->IsUserDataLoaded(); };
        if (!Until([&] { return isSignedIn(host) && isSignedIn(guest); }, {&host, &guest})) return false;
        ConnectionProperties wish;
        wish.appVersion = GAME_VERSION;
        wish.maxPlayers = 50;
        wish.properties = {.mode = NetworkRoomMode::ROYALE_MODE, .privateRoom = true, .bots = numBots > 0};
        wish.properties.numBots = static_cast<std::uint16_t>(numBots);
        int numReady = 0;
        // Counts only those who were let in without a problem. If one is refused, the number never
        // reaches two and the wait below runs out.
        const auto join = [&numReady](const Friend& one, const std::string& code) {
            one.hub->gameServerManager->JoinPrivateRoom(
                code, [&numReady](const std::string& problem) { numReady += problem.empty(); });
        };
        // The code is known only from the reply, so both join from within this callback. It uses
        // variables of this function and runs while the wait below steps the clients.
        host.hub->firebaseManager->CallRoomFunction("CreateRoom", ToJson(wish), [&](const HttpReply& reply) {
            const std::string code = FromJson<RoomData>(reply.body).roomID;
            join(host, code);
            join(guest, code);
        });
        if (!Until([&] { return numReady == 2; }, {&host, &guest})) return false;
        host.hub->ConnectForPlay();
        guest.hub->ConnectForPlay();
        return Until([&] { return host.hub->localPlayer && guest.hub->localPlayer; }, {&host, &guest});
    }

    RecordingLogger logger;
    // Starts at the present time instead of zero and then moves on only as the loops advance it.
    // The backend below holds on to this clock and the logger, so both must be declared before it.
    ManualClock clock{SystemClock().UtcMilliseconds()};
    Backend backend{{.resources = BUILD_FOLDER "/data/Resources", .port = 0, .takesFreePorts = true}, clock, logger};
};

TEST_F(OnlineMatchTest, TwoFriendsMeetInAPrivateRoom) {
    Friend mira(backend);
    Friend sven(backend);
    ASSERT_TRUE(Until(
        [&] { return mira.hub->backendService->IsUserDataLoaded() && sven.hub->backendService->IsUserDataLoaded(); },
        {&mira, &sven}));
    // Collects each answer in the order it comes, so that one comparison at the end proves both
    // what was said and that nothing was said twice.
    std::string answers;
    const auto note = [&](const std::string& problem) { answers += problem.empty() ? "found " : problem + " "; };
    mira.hub->gameServerManager->CreatePrivateRoom(false, SpectateOption::EVERYONE, "",
                                                   [&](bool isMade) { answers += isMade ? "made " : "not made "; });
    ASSERT_TRUE(Until([&] { return !answers.empty(); }, {&mira, &sven}));
    const std::string code = mira.hub->desiredPrivateRoomCode;
    // A code of the right form for a room that does not exist, to see the problem named.
    sven.hub->gameServerManager->JoinPrivateRoom("xx 000000", note);
    ASSERT_TRUE(Until([&] { return answers.ends_with("DoesNotExist "); }, {&mira, &sven}));
    // With blanks before and within it, as somebody may type it: "us123456" would become " us
    // 123456". It has to be found all the same.
    sven.hub->gameServerManager->JoinPrivateRoom(" " + code.substr(0, 2) + " " + code.substr(2), note);
    ASSERT_TRUE(Until([&] { return answers.ends_with("found "); }, {&mira, &sven}));
    sven.hub->gameServerManager->JoinPrivateRoom(code.substr(2), note);  // as it was read out
    // Waits for two in a row, since the text already ends with one "found " from the attempt
    // before.
    ASSERT_TRUE(Until([&] { return answers.ends_with("found found "); }, {&mira, &sven}));
    EXPECT_EQ(answers, "made Lobby/Dialog/ErrorPrivateRoomDoesNotExist found found ");

    mira.hub->ConnectForPlay();
    sven.hub->ConnectForPlay();
    // Knowing of two players and having one's own object are different things and may come at
    // different times, so both are awaited on both sides.
    ASSERT_TRUE(Until(
        [&] {
            return mira.NumPlayers() == 2 && sven.NumPlayers() == 2 && mira.hub->localPlayer && sven.hub->localPlayer;
        },
        {&mira, &sven}))
        << mira.logger.Text() << sven.logger.Text() << logger.Text();
    EXPECT_EQ(mira.hub->gameState, GameState::ONLINE_WAITING_FOR_PLAYERS);
    EXPECT_NE(mira.hub->localPlayer->ServerObjectID(), sven.hub->localPlayer->ServerObjectID());

    mira.hub->LeaveGame();
    // Sven has to notice the farewell while still waiting; without it his count would stay at two.
    EXPECT_TRUE(Until([&] { return sven.NumPlayers() == 1; }, {&mira, &sven}));
    EXPECT_EQ(mira.hub->gameState, GameState::LOBBY);
}

TEST_F(OnlineMatchTest, WhatAPlayerSaysIsReadByThoseWhoMayReadIt) {
    Friend mira(backend);
    Friend sven(backend);
    for (Friend* each : {&mira, &sven}) {
        each->hub->playerPrefsManager->prefs.SetInt(AgeSliderUI::KeyOfAge(*each->hub), 30);
        int answers = 0;
        // Takes whatever arguments it is given, since the two calls answer in different ways. The
        // next friend's turn begins only when both have answered.
        const auto count = [&](const auto&...) { ++answers; };
        ASSERT_TRUE(Until([&] { return each->hub->backendService->IsUserDataLoaded(); }, {&mira, &sven}));
        each->hub->firebaseManager->SetUserAge(30, count);
        each->hub->backendService->SetUserName(each == &mira ? "Mira" : "Sven", count);
        ASSERT_TRUE(Until([&] { return answers == 2; }, {&mira, &sven}));
    }
    ASSERT_TRUE(Meet(mira, sven, 0));
    // The phrase is sent as a number of a kind and put into words where it is read, so it appears
    // in this language. Typed words stay as they are, apart from those that are masked.
    mira.scene.System<LumoLocalization>().SetCurrentLanguage("German");
    // Everybody sees their own bubble.
    const int speaker = mira.hub->localPlayer->ServerObjectID();
    const auto readsNow = [&] {
        // The panel may not be there yet; that counts as no words at all.
        const MovingObjectUI* panel = mira.hub->overheadPanels->FindPanel(speaker);
        return panel ? panel->chatMessageText->GetText() : "";
    };
    InGameChatManager& chat = *mira.hub->people->inGameChatManager;
    // Who speaks too soon after the last words is not heard.
    const auto repeat = [&](int times, const auto& say, const std::string& words) {
        // Says it again until the words appear, with up to two seconds of waiting each time. It
        // returns what is read at the end, so a failure shows the words that stood there instead.
        for (int time = 0; time < times && readsNow() != words; ++time) {
            say();
            Hurry(2, [&] { return readsNow() == words; }, {&mira, &sven});
        }
        return readsNow();
    };
    EXPECT_EQ(repeat(
                  50, [&] { chat.SendPhrase(ChatType::WATCH_OUT); }, "Pass auf!"),
              "Pass auf!");
    const auto swear = [&] { chat.SendChatMessage("Was ein Arschloch"); };
    EXPECT_EQ(repeat(50, swear, "Was ein ***"), "Was ein ***");
    const std::vector<ChatMessage>& heard = sven.hub->people->inGameChatManager->ChatMessagesThisGame;
    // Sven hears it over the line and so perhaps later than Mira sees her own bubble.
    ASSERT_TRUE(Until([&] { return !heard.empty(); }, {&mira, &sven}));
    EXPECT_EQ(heard[0].senderUsername, "Mira");
    // From now on the speaker is nine years old. What she types must not appear: after five
    // attempts, up to ten seconds, the bubble still holds the words from before.
    mira.hub->playerPrefsManager->prefs.SetInt(AgeSliderUI::KeyOfAge(*mira.hub), 9);
    const auto ask = [&] { chat.SendChatMessage("Are you a child?"); };
    EXPECT_EQ(repeat(5, ask, "Are you a child?"), "Was ein ***");
}

/// The farewell of the old line and whatever still comes over it must not end the new attempt.
TEST_F(OnlineMatchTest, WhoLeavesCanPlayAgainAtOnceFromEveryStep) {
    Friend mira(backend);
    ASSERT_TRUE(Until([&] { return mira.hub->backendService->IsUserDataLoaded(); }, {&mira}));
    const auto isWaiting = [&] { return mira.hub->gameState == GameState::ONLINE_WAITING_FOR_PLAYERS; };
    const auto plays = [&] { return isWaiting() && mira.hub->localPlayer; };
    int numFrames = 0;
    // Makes a condition that counts how often it is asked, which is once for each turn of the
    // loop. With 0 it holds at the first question, with 3 at the fourth. The count is shared and
    // so has to be set back before each use.
    const auto passed = [&](int frames) { return [&numFrames, frames] { return ++numFrames > frames; }; };

    // The small numbers leave at different steps of connecting. With 1000 the player usually
    // stands in the waiting area first, which ends the wait sooner.
    for (const int framesBeforeLeaving : {0, 1, 2, 3, 5, 8, 12, 1000}) {
        SCOPED_TRACE(framesBeforeLeaving);
        mira.hub->ConnectForPlay();
        numFrames = 0;
        const auto hasTried = passed(framesBeforeLeaving);
        // `hasTried` stands first so that it is asked, and counts, on every turn.
        ASSERT_TRUE(Until([&] { return hasTried() || plays(); }, {&mira}));
        // No time passes between leaving and connecting, so the old line is still being closed
        // when the new attempt begins.
        mira.hub->LeaveGame();
        mira.hub->ConnectForPlay();
        // Failure ends the wait as well, so that a broken attempt is seen at once and not only
        // after the time has run out.
        ASSERT_TRUE(Until([&] { return plays() || mira.hub->gameState == GameState::FAILED_TO_CONNECT; }, {&mira}));
        ASSERT_TRUE(plays()) << mira.logger.Text();
        mira.hub->LeaveGame();
    }
}

TEST_F(OnlineMatchTest, TwoPeopleAnd48BotsPlayAWholeMatch) {
    constexpr double LONGEST_MATCH = 1200;
    Friend mira(backend);
    Friend sven(backend);
    // Two people and 48 bots fill the 50 places that `Meet` asks for.
    ASSERT_TRUE(Meet(mira, sven, 48)) << mira.logger.Text() << sven.logger.Text() << logger.Text();
    mira.hub->SkipWaitingTime();
    int mostPlayers = 0;
    const auto hasEnded = [&] {
        // Keeps the highest number seen during the match, so it does not matter what the client
        // holds at the end.
        mostPlayers = std::max(mostPlayers, sven.hub->numPlayersAtStartOfPlayingState);
        return mira.hub->gameState == GameState::ENDING_SCREEN && sven.hub->gameState == GameState::ENDING_SCREEN;
    };
    // Up to 20 minutes of match time, passed as fast as the machine can.
    EXPECT_TRUE(Hurry(LONGEST_MATCH, hasEnded, {&mira, &sven}));
    EXPECT_EQ(mostPlayers, 50);
    for (const Friend* each : {&mira, &sven}) {
        EXPECT_TRUE(each->hub->playerMatchResultManager->rewardsPMRForLastMatch);
        EXPECT_EQ(each->logger.Text().find("ERROR"), std::string::npos) << each->logger.Text();
    }
}

TEST_F(OnlineMatchTest, ALineThatFailsForSecondsIsForgottenAndOneThatIsLostHasAClearEnd) {
    Friend mira(backend);
    Friend sven(backend);
    ASSERT_TRUE(Meet(mira, sven, 0));
    const auto waits = [&] { return mira.hub->gameState == GameState::ONLINE_WAITING_FOR_PLAYERS; };
    // Gives frames to Mira alone. The backend is not stepped and its clock stands still, so for
    // her the line is dead while her own time goes on.
    const auto hearsNothing = [&](double seconds) { mira.Run(seconds); };
    // Eight seconds are still borne without giving up.
    hearsNothing(8);
    EXPECT_TRUE(waits());
    // That the state is unchanged does not prove that the line works again. Server time has to
    // move on by more than a second, which it does only if messages arrive.
    const float before = mira.hub->lastReceivedServerTime;
    EXPECT_TRUE(Hurry(5, [&] { return mira.hub->lastReceivedServerTime > before + 1; }, {&mira, &sven}));
    EXPECT_TRUE(waits());

    // Eleven seconds are too many: the client gives up, lets go of its player and can then connect
    // anew.
    hearsNothing(11);
    EXPECT_EQ(mira.hub->gameState, GameState::FAILED_TO_CONNECT);
    EXPECT_EQ(mira.hub->localPlayer, nullptr);
    mira.hub->ConnectForPlay();
    EXPECT_TRUE(Until([&] { return waits() && mira.hub->localPlayer; }, {&mira, &sven}));
}

TEST_F(OnlineMatchTest, AfterALongFrameTheClocksAreRightAtOnce) {
    Friend mira(backend);
    Friend sven(backend);
    ASSERT_TRUE(Meet(mira, sven, 0));
    const auto never = [] { return false; };
    // Two seconds together, so that both clocks have settled before their distance is measured.
    Hurry(2, never, {&mira, &sven});
    const float apart = mira.hub->smoothLocalServerTime - sven.hub->smoothLocalServerTime;
    // Each call makes just one frame, so the ten make half a second. A single call for 0.5 could
    // make an eleventh frame, because the sum of the steps is rounded.
    for (int step = 0; step < 10; ++step)
        Hurry(0.05, never, {&sven});
    // Mira makes up the same half second in one frame. The distance must be the old one right
    // after it, without frames in which her clock slowly catches up.
    mira.Frames(1, 0.5);
    EXPECT_NEAR(mira.hub->smoothLocalServerTime - sven.hub->smoothLocalServerTime, apart, 0.02);
}

TEST_F(OnlineMatchTest, TheNearestRegionIsFoundAndThePlayerMayChooseAnother) {
    Friend mira(backend);
    GameServerManager& servers = *mira.hub->gameServerManager;
    ASSERT_TRUE(Until(
        [&] {
            // An entry alone is not enough; only a value of at least zero counts as measured.
            const auto pings = servers.RegionPings();
            return pings.contains("us") && pings.at("us") >= 0;
        },
        {&mira}))
        << mira.logger.Text() << logger.Text();
    EXPECT_LT(servers.RegionPings().at("us"), 1000);
    EXPECT_EQ(servers.GetRegion(), "us");
    // With `true` the choice is the player's own and goes before the nearest region. An empty
    // region with `false` leaves that choice alone, while with `true` it gives the choice up, and
    // the nearest one counts again.
    servers.SetRegion("eu", true);
    EXPECT_EQ(servers.GetRegion(), "eu");
    servers.SetRegion("", false);
    EXPECT_EQ(servers.GetRegion(), "eu");
    servers.SetRegion("", true);
    EXPECT_EQ(servers.GetRegion(), "us");
}

TEST_F(OnlineMatchTest, WhereNoDatagramsPassTheMatchGoesOverAWebSocket) {
    Friend mira(backend);
    mira.scene.System<ProgramNews>().transport = GameTransport::WEB_SOCKET;
    // The transport is set after the client was first made, so the client is started again in the
    // same scene. This gives another hub, and what the constructor of `Friend` had set on the
    // first one must be set again.
    mira.hub = &StartClient(mira.scene, mira.services);
    mira.hub->offlineMode = false;
    mira.hub->teamName = "friends";
    Friend sven(backend);
    ASSERT_TRUE(Meet(mira, sven, 3)) << mira.logger.Text() << logger.Text();
    mira.hub->SkipWaitingTime();
    const auto plays = [&] { return mira.hub->gameState == GameState::ONLINE_PLAYING; };
    EXPECT_TRUE(Hurry(60, plays, {&mira, &sven}));
    // Two people and three bots. Sven keeps to the usual transport, so both kinds of line lead
    // into the same match.
    EXPECT_EQ(sven.hub->numPlayersAtStartOfPlayingState, 5);
    const float before = mira.hub->lastReceivedServerTime;
    // Within 30 seconds the server's time has to move on by more than 20, so the line must keep
    // carrying the match and not just its start.
    EXPECT_TRUE(Hurry(30, [&] { return mira.hub->lastReceivedServerTime > before + 20; }, {&mira, &sven}));
    EXPECT_TRUE(plays());
}

/// A game server that says to everybody the same, or nothing.
struct StubbornServer {
    // Stands in for both the service that hands out rooms and the game server it points to. The
    // datagrams are handled only when a test calls `Poll`, and the reply lies ready until it is
    // flushed.
    explicit StubbornServer(std::string answerToUse) : answer(std::move(answerToUse)) {
        udp.Received.Add([this](UdpServer::ClientId from, std::span<const std::uint8_t>) {
            ++numRequests;
            // Silent, but the request has been counted, so a test can tell that the client did
            // arrive.
            if (answer.empty()) return;
            const std::string json = ToJson(JoinRoomResponse{.playerID = 0, .error = answer});
            udp.SendReliably(from, {reinterpret_cast<const std::uint8_t*>(json.data()), json.size()});
        });
    }
    std::string answer;
    int numRequests = 0;
    // Must come before `rooms`, whose replies name the port that this socket got.
    UdpServer udp{0, 4, Reach::THIS_MACHINE};
    TestServer rooms{[this](int socket, const std::string&) {
        // Whatever is asked for, the reply is this room, so the client goes on to the server
        // above.
        const std::string room =
            ToJson(RoomData{.roomID = "us000001", .address = "localhost:" + std::to_string(udp.Port())});
        TestServer::Write(socket, Format("HTTP/1.1 200 OK\r\nContent-Length: {0}\r\n\r\n{1}", room.size(), room));
    }};
};

TEST_F(OnlineMatchTest, FewServersAreAskedHoweverManyAHostNames) {
    std::string list = R"({"servers":[)";
    for (int region = 0; region < 2000; ++region)
        list += Format(R"({{"region":"r{0}","address":"127.0.0.1:1"}},)", region);
    // Turns the comma after the last entry into the closing bracket, without which the list would
    // not be valid JSON.
    list.back() = ']';
    list += "}";
    const TestServer rooms([&](int socket, const std::string&) {
        TestServer::Write(socket, Format("HTTP/1.1 200 OK\r\nContent-Length: {0}\r\n\r\n{1}", list.size(), list));
    });
    Friend mira(backend);
    // Only the address for rooms is changed; the account still comes from the real backend.
    mira.services.addresses.rooms = rooms.Url("");
    mira.hub->gameServerManager->GetAndPingGameServers();
    EXPECT_TRUE(Until([&] { return !mira.hub->gameServerManager->RegionPings().empty(); }, {&mira}));
    // Of 2000 regions at most 20 may be tried.
    EXPECT_LE(mira.hub->gameServerManager->RegionPings().size(), 20U) << "each takes a socket";
}

TEST_F(OnlineMatchTest, WhoIsRefusedLearnsWhy) {
    // What the last words of the refusal become on the screen.
    const std::pair<const char*, const char*> cases[] = {
        {"gameVersion 99999", "99999"}, {"configurationHash 4711", "4711"}, {"roomClosed", ""}, {"", ""}};
    // A new client and a new server for each case, so that dialogs and requests of the case before
    // are not counted again.
    for (const auto& [refusal, shown] : cases) {
        SCOPED_TRACE(refusal);
        Friend mira(backend);
        ASSERT_TRUE(Until([&] { return mira.hub->backendService->IsUserDataLoaded(); }, {&mira}));
        StubbornServer server(refusal);
        mira.services.addresses.rooms = server.rooms.Url("");
        mira.hub->ConnectForPlay();
        ASSERT_TRUE(Until(
            [&] {
                // The loop in `Until` steps only the backend, so this server has to be polled here
                // or it would never see the request.
                server.udp.Poll();
                return server.numRequests > 0;
            },
            {&mira}));
        if (*refusal) server.udp.Flush();
        const auto hasFailed = [&] { return mira.hub->gameState == GameState::FAILED_TO_CONNECT; };
        if (!*refusal) mira.Run(11);  // nobody waits longer for a word
        EXPECT_TRUE(Until(hasFailed, {&mira}));
        std::string words;
        // Gathers everything that the dialogs say, as the reason may stand in any of their texts.
        for (const Text* text : mira.hub->dialogManager->object.FindAllBelow<Text>())
            words += text->GetText() + "\n";
        EXPECT_NE(words.find(shown), std::string::npos) << words;
        // A refusal and the end of the line may both be reported, yet the player must have only
        // one dialog to close.
        EXPECT_EQ(mira.hub->dialogManager->CloseablesCount(), 1) << "once";
    }
}

TEST_F(OnlineMatchTest, DevelopersChooseTheServer) {
    Friend mira(backend);
    GameServerManager& servers = *mira.hub->gameServerManager;
    // The addresses are put together from the name of the server and this domain; the local server
    // does without it.
    mira.scene.System<ProgramNews>().gameServerDomain = "play.example.org";
    for (const auto& [server, address, isOffline] :
         {std::tuple{GameServerName::STAGING02, "staging02.play.example.org", false},
          {GameServerName::LOCAL, "localhost", false},
          {GameServerName::OFFLINE, "", true},
          {GameServerName::AUTO, "", false}}) {
        servers.SetServer(server);
        EXPECT_EQ(servers.GetSelectedServerAddress(), address);
        EXPECT_EQ(mira.hub->offlineMode, isOffline);
    }
    // Training makes the client offline for its own duration. The choice made during it is newer
    // than the one from before, so leaving must not bring back the earlier state, in which the
    // client was online.
    mira.hub->TrainingMatch();  // always on this machine
    servers.SetServer(GameServerName::OFFLINE);
    mira.hub->LeaveGame();
    EXPECT_TRUE(mira.hub->offlineMode) << "what was chosen meanwhile stays";
}

TEST_F(OnlineMatchTest, WithoutARoomThePlayerIsToldAndCanTryAgain) {
    Friend mira(backend);
    // Nothing is expected to answer at this port. Signing in does not need it, so only the search
    // for a room fails.
    mira.services.addresses.rooms = "http://localhost:1/Function";
    ASSERT_TRUE(Until([&] { return mira.hub->backendService->IsUserDataLoaded(); }, {&mira}));
    MetagameManager& roster = *mira.hub->metagameManager;
    // Put in by hand as somebody met in an earlier match.
    roster.SetSharedPlayerData(7, {.userName = "Sven", .userID = "sven"});
    mira.hub->ConnectForPlay();
    EXPECT_TRUE(Until([&] { return mira.hub->gameState == GameState::FAILED_TO_CONNECT; }, {&mira}));
    // The failed attempt must not clear the list; only a match that is really entered begins a new
    // one, as the end of this test shows.
    EXPECT_EQ(roster.GetRecentlyMetPlayerNameList().size(), 1U) << "can still be reported";
    mira.services.addresses = ServiceAddresses::OnOneServer(backend.Address(), "zandrel-staging");
    // The same client tries again without being restarted, now with an address that works.
    mira.hub->ConnectForPlay();
    EXPECT_TRUE(Until([&] { return mira.hub->localPlayer != nullptr; }, {&mira}));
    const auto isSven = [](const auto& met) { return met.id == "sven"; };
    EXPECT_TRUE(std::ranges::none_of(roster.GetRecentlyMetPlayerNameList(), isSven)) << "now others are";
}

}  // namespace
}  // namespace zandrel
