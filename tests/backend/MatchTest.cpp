/*
 * Drives a backend and simulated players through finding, entering, playing and leaving matches.
 * Most tests have real sockets but a clock moved by hand: `AskForRoom` stores the reply in
 * `player.room`, `Join` merely starts a connection from it, and `Play` then moves the clock, steps
 * the backend and polls the sockets until a condition holds. The callbacks that run while polling
 * fill the fields which conditions and expectations read. HTTP calls wait by themselves and
 * neither move the clock nor step the backend. Where no line is needed, a test asks the office or
 * its rooms directly.
 */
#include <algorithm>
#include <deque>
#include <gtest/gtest.h>
#include <map>
#include <vector>

#include "TestOffice.h"
#include "TestPlayer.h"
#include "backend/Backend.h"
#include "core/Clock.h"
#include "system/net/OwnAddresses.h"

namespace zandrel {
namespace {

/// A whole backend with its sockets, for which time passes in `Play` alone.
struct TestBackend : BackendCaller {
    // The address can be asked for here because the body runs after `backend` is built. Players
    // need it for their first request, so they have to be created after this object.
    explicit TestBackend(bool opensForDevelopers = false) : isForDevelopers(opensForDevelopers) {
        address = backend.Address();
    }

    // Stands before `backend`, as does the clock, because members are initialised in the order of
    // their declaration and the initialiser of `backend` reads both.
    const bool isForDevelopers;
    ManualClock clock;
    Backend backend{
        {.resources = content, .port = 0, .takesFreePorts = true, .isForDevelopers = isForDevelopers}, clock, logger};
};

/// Lets time pass until the condition holds. While somebody comes in, it passes no faster than outside, or the match
/// could be over before their line is open.
template <class Condition>
bool Play(TestBackend& backend, const std::vector<TestPlayer*>& players, Condition condition) {
    // True from `Join`, which sets the request and clears the other two, until an answer or the
    // end of the connection arrives. A player who never joined has an empty request and does not
    // slow the clock.
    const auto comesIn = [](const TestPlayer* player) {
        return !player->request.empty() && !player->response && !player->isGone;
    };
    return WaitUntil(condition, [&] {
        constexpr double OUTSIDE = 0.0002;  // what each step takes at least
        // One player still coming in is enough for the slow pace: a second of the match then takes
        // 5000 steps instead of 20.
        backend.clock.Advance(std::ranges::any_of(players, comesIn) ? OUTSIDE : 0.05);
        backend.backend.Step();
        // Players left out of the list are not polled, so they notice neither messages nor the end
        // of their connection. Tests use this to hold somebody back.
        for (TestPlayer* player : players) {
            player->udp.Poll();
            player->web.Poll();
        }
    });
}

TEST(MatchTest, TwoPlayersMeetOverBothTransports) {
    TestBackend backend;
    TestPlayer one(backend);
    TestPlayer other(backend);
    EXPECT_EQ(one.AskForRoom()["status"], 200) << one.room;
    EXPECT_EQ(other.AskForRoom()["roomID"], one.room["roomID"]);
    one.Join(Transport::UDP);
    other.Join(Transport::WEB);
    // More than 20 updates on each side show that the exchange goes on after the first message,
    // with `Receive` answering each update.
    ASSERT_TRUE(Play(backend, {&one, &other}, [&] { return one.numUpdates > 20 && other.numUpdates > 20; }))
        << backend.logger.Text();
    EXPECT_EQ(one.response->error, "");
    EXPECT_NE(one.response->playerID, other.response->playerID);

    // Asks but never joins, since the room it is given already tells whether modes are kept apart.
    TestPlayer stranger(backend);
    stranger.wish.properties.mode = NetworkRoomMode::HOLD_THE_GOLD;
    EXPECT_NE(stranger.AskForRoom()["roomID"], one.room["roomID"]) << "another mode";
}

TEST(MatchTest, ATeamPlaysTogether) {
    TestBackend backend;
    TestPlayer owner(backend);
    TestPlayer guest(backend);
    TestPlayer stranger(backend);
    const auto call = [&](const TestPlayer& player, const std::string& function, Json data) {
        // Adds the fields that are the same for each of these calls, so callers pass just what
        // differs.
        data.update({{"allianceType", 0}, {"memberInformation", Json::object()}, {"lobby", Json::object()}});
        return backend.Post("/GameFunction/" + function, {{"data", data}}, player.token)["result"]["data"];
    };
    const std::string code = call(owner, "AllianceCreate", Json::object())["allianceDoc"]["allianceName"];
    call(guest, "AllianceJoin", {{"allianceName", code}});
    // The three send the same team name and team size. The stranger differs solely in never having
    // called `AllianceJoin`, so a different team must come from that.
    for (TestPlayer* player : {&owner, &guest, &stranger}) {
        player->wish.properties.teamSize = 2;
        player->wish.numJoining = 2;
        player->teamName = code;
        player->AskForRoom();
        EXPECT_EQ(player->room["roomID"], owner.room["roomID"]) << player->room;
        player->Join();
        ASSERT_TRUE(Play(backend, {&owner, &guest, &stranger}, [&] { return player->numUpdates > 0; }));
    }
    // `operator[]` gives 0 for an object not heard of yet, so 0 means that the player does not
    // know its team so far.
    const auto teamOf = [](TestPlayer& player) { return player.teams[player.response->playerID]; };
    // Without this wait two unknown teams would compare equal as 0 and 0.
    ASSERT_TRUE(Play(backend, {&owner, &guest, &stranger},
                     [&] { return teamOf(owner) != 0 && teamOf(guest) != 0 && teamOf(stranger) != 0; }));
    EXPECT_EQ(teamOf(owner), teamOf(guest));
    EXPECT_NE(teamOf(owner), teamOf(stranger)) << "knowing the code of a team makes nobody a member";
}

TEST(MatchTest, WhoComesAloneToAPrivateRoomHasAPartner) {
    TestBackend backend;
    // A deque leaves its elements in place when it grows. The pointers in `players` and the
    // callbacks that hold `this` need that; a vector would move the players.
    std::deque<TestPlayer> friends;
    std::vector<TestPlayer*> players;
    for (int number = 0; number < 6; ++number) {
        TestPlayer& player = friends.emplace_back(backend);
        players.push_back(&player);
        player.wish.properties.teamSize = 2;
        player.wish.roomID = "us004711";
        // The first player creates the room and then looks for it like the others, so its `room`
        // comes from the second reply.
        if (number == 0) player.AskForRoom("CreateRoom");
        player.AskForRoom();
        player.Join();
        ASSERT_TRUE(Play(backend, players, [&] { return player.numUpdates > 0; })) << backend.logger.Text();
    }
    // Counts the players for each team as they know it themselves. Teams 1, 1, 2, 2, 3, 3 give {2,
    // 2, 2}; a player who has not heard of its team yet counts for team 0. The sizes come in the
    // order of the team numbers.
    const auto sizesOfTeams = [&] {
        std::map<int, int> sizes;
        for (TestPlayer& player : friends)
            ++sizes[player.teams[player.response->playerID]];
        std::vector<int> sorted;
        for (const auto& [team, size] : sizes)
            sorted.push_back(size);
        return sorted;
    };
    EXPECT_TRUE(Play(backend, players, [&] { return sizesOfTeams() == std::vector{2, 2, 2}; }));
}

TEST(MatchTest, WhoPlaysWithWhatOthersOwnIsSentAway) {
    TestBackend backend;
    TestPlayer player(backend);
    // Goes out as `desiredPlayerSkin` of an account that was made a moment ago.
    player.skin = 1;
    player.AskForRoom();
    player.Join();
    EXPECT_TRUE(Play(backend, {&player}, [&] { return player.isGone; }));
    // Set from a `DisconnectPlayerEvent` within an update, so the player gets an answer and game
    // data before the line closes.
    EXPECT_EQ(player.reason, DisconnectReason::UnownedMetaItem);
}

TEST(MatchTest, TicketsAdmitOnePlayerOnce) {
    TestBackend backend;
    TestPlayer player(backend);
    player.AskForRoom();
    const std::string ticket = player.room["ticket"];
    player.Join();
    ASSERT_TRUE(Play(backend, {&player}, [&] { return player.numUpdates > 0; })) << backend.logger.Text();

    TestPlayer thief(backend);
    // Has an account of its own but the other's room, so that the shown ticket decides.
    thief.room = player.room;
    // Passes the ticket on word for word, even an empty one; just "-" would stand for the ticket
    // in `room`. `Join` clears the previous answer, so each call reports its own.
    const auto join = [&](const std::string& shown) {
        thief.Join(Transport::UDP, shown);
        EXPECT_TRUE(Play(backend, {&thief}, [&] { return thief.isGone; }));
        return thief.response ? thief.response->error : "no answer";
    };
    EXPECT_EQ(join(ticket), "ticket") << "used already";
    EXPECT_EQ(join("made up"), "ticket");
    thief.wish.properties.mode = NetworkRoomMode::HOLD_THE_GOLD;
    const std::string elsewhere = thief.AskForRoom()["ticket"];
    // `AskForRoom` has replaced `room` by that of the other mode. Putting the first one back makes
    // ticket and room disagree.
    thief.room = player.room;
    EXPECT_EQ(join(elsewhere), "ticket") << "of another room";
    // With the first wish again, ticket and room both come from the same reply, which leaves the
    // age of 61 seconds as the reason for refusal.
    thief.wish = player.wish;
    const std::string old = thief.AskForRoom()["ticket"];
    backend.clock.Advance(61);
    EXPECT_EQ(join(old), "ticket") << "run out";
}

TEST(MatchTest, OnlyDevelopersMakeRoomsByJoining) {
    for (const bool isForDevelopers : {false, true}) {
        TestBackend backend(isForDevelopers);
        TestPlayer player(backend);
        player.AskForRoom();
        // This id was never given out, and the empty ticket below keeps `Join` from showing the
        // one that was.
        player.room["roomID"] = "a room of my own";
        player.Join(Transport::UDP, "");
        // Waits for either outcome, so that the refused case ends as well as the admitted one.
        EXPECT_TRUE(Play(backend, {&player}, [&] { return player.isGone || player.numUpdates > 0; }));
        EXPECT_EQ(player.numUpdates > 0, isForDevelopers);
    }
}

TEST(MatchTest, APrivateRoomIsPlayedTwiceAndBookedForBoth) {
    TestBackend backend;
    TestPlayer creator(backend);
    TestPlayer guest(backend);
    creator.wish.roomID = "us004711";
    creator.wish.properties.bots = true;
    EXPECT_EQ(creator.AskForRoom("CreateRoom")["roomID"], "us004711") << creator.room;
    EXPECT_EQ(backend.Post("/Function/GetRoomData", {{"roomID", "us004711"}}, guest.token)["status"], 200);
    EXPECT_EQ(backend.Post("/Function/GetRoomData", {{"roomID", "us000000"}}, guest.token)["status"], 404);

    guest.wish.roomID = "us004711";
    // Despite its name it holds the creation time of the current round once that round has been
    // checked. The 0 lets the first round pass the same comparison.
    std::int64_t firstCreation = 0;
    for (const int round : {1, 2}) {
        // `Join` does not reset these. An old PLAYING would satisfy the wait for the start at
        // once, and an old `lastEvent` would acknowledge events of the new match that never
        // arrived.
        creator.state = guest.state = NetworkGameState::UNINITIALIZED;
        creator.lastEvent = guest.lastEvent = 0;
        for (TestPlayer* player : {&creator, &guest}) {
            player->AskForRoom();
            player->Join();
            ASSERT_TRUE(Play(backend, {&creator, &guest}, [&] { return player->numUpdates > 0; }))
                << backend.logger.Text();
        }
        EXPECT_GT(creator.room["creationTime"], firstCreation) << "a match of its own";
        firstCreation = creator.room["creationTime"];
        guest.wishToStart = true;
        // `until` is computed once, when the lambda is made, so this lets three seconds pass. The
        // result does not matter; the guest's wish just gets time to have an effect.
        Play(backend, {&creator, &guest},
             [&, until = backend.clock.Seconds() + 3] { return backend.clock.Seconds() > until; });
        EXPECT_NE(guest.state, NetworkGameState::PLAYING) << "only the creator starts it";
        guest.wishToStart = false;
        creator.wishToStart = true;
        // Looks at the guest's state, which shows that the creator's start has reached the other
        // player too.
        ASSERT_TRUE(Play(backend, {&creator, &guest}, [&] { return guest.state == NetworkGameState::PLAYING; }));
        creator.wishToStart = false;

        for (TestPlayer* player : {&guest, &creator}) {
            player->udp.Disconnect();
            ASSERT_TRUE(Play(backend, {&creator, &guest}, [&] { return player->isGone; }));
        }
        // Nobody is polled here; the backend runs alone for two seconds after both have left.
        Play(backend, {}, [&, until = backend.clock.Seconds() + 2] { return backend.clock.Seconds() > until; });
        for (TestPlayer* player : {&creator, &guest}) {
            // Asks again after each step until the booking of this very round is there, since in
            // round two the account still shows round one at first. Creation times are in
            // milliseconds and `unixStartTime` in seconds: 1700000000123 is compared as
            // 1700000000.
            Play(backend, {}, [&] {
                Json booked = player->Account();
                return booked.contains("lastMatchData") &&
                       booked["lastMatchResult"]["unixStartTime"] == firstCreation / 1000;
            });
            const Json account = player->Account();
            ASSERT_TRUE(account.contains("lastMatchResult")) << "round " << round << backend.logger.Text();
            EXPECT_EQ(account["lastMatchResult"]["photonGameID"], "us004711");
            EXPECT_EQ(account["lastMatchResult"]["unixStartTime"], firstCreation / 1000);
            EXPECT_EQ(account["lastMatchData"]["playerIds"].size(), 2);
            EXPECT_EQ(account["usageStats"]["roundsPlayed"]["TOTAL"], 0) << "private matches do not count";
        }
    }
}

TEST(MatchTest, WhoComesJustAsTheMatchBeforeEndsIsPaidForBoth) {
    TestBackend backend;
    TestPlayer creator(backend);
    TestPlayer guest(backend);
    creator.wish.roomID = guest.wish.roomID = "us004711";
    creator.wish.properties.bots = true;
    creator.AskForRoom("CreateRoom");
    creator.wishToStart = true;
    // A failed assertion returns from this lambda alone, not from the test. The disconnection is
    // merely begun here; somebody has to poll the player afterwards to complete it.
    const auto leave = [&](TestPlayer& player) {
        ASSERT_TRUE(Play(backend, {&creator, &guest}, [&] { return player.state == NetworkGameState::PLAYING; }));
        player.udp.Disconnect();
    };
    for (TestPlayer* player : {&guest, &creator}) {
        player->AskForRoom();
        player->Join();
        ASSERT_TRUE(Play(backend, {&creator, &guest}, [&] { return player->numUpdates > 0; }));
    }
    const std::int64_t first = creator.room["creationTime"];
    leave(creator);
    ASSERT_TRUE(Play(backend, {&creator, &guest}, [&] { return creator.isGone; }));
    // Otherwise the PLAYING of the first match would let the second `leave` go on before the next
    // match has started.
    creator.state = NetworkGameState::UNINITIALIZED;
    creator.lastEvent = 0;
    creator.AskForRoom();
    creator.Join();
    // Its wish to come in is read in the step in which the other's leaving ends the match.
    ASSERT_TRUE(Play(backend, {&guest}, [&] {
        // The creator is polled here instead of by `Play`, so that waiting stops as soon as it is
        // connected. That poll also sends its request, and the backend does not step again before
        // the guest disconnects below.
        creator.udp.Poll();
        return creator.udp.IsConnected();
    }));
    guest.udp.Disconnect();
    guest.udp.Poll();
    ASSERT_TRUE(Play(backend, {&creator, &guest}, [&] {
        // Both orders are allowed: if the request was turned down, the creator asks for a new
        // ticket and tries again.
        if (creator.isGone) {  // the answer was there before the end
            creator.AskForRoom();
            creator.Join();
        }
        return creator.numUpdates > 0;
    })) << backend.logger.Text();
    leave(creator);
    // Compares whole seconds, so it holds once a match that began in a later second than the first
    // is booked.
    EXPECT_TRUE(Play(backend, {&creator, &guest}, [&] {
        return creator.Account()["lastMatchResult"]["unixStartTime"] > first / 1000;
    })) << "a match of its own";
}

TEST(MatchTest, WhoGetsASeatWhileAMatchEndsPlaysTheNextOne) {
    TestOffice test;
    Rooms& rooms = test.office.rooms;
    ConnectionProperties wish;
    wish.properties.privateRoom = true;
    wish.roomID = rooms.CreatePrivate("ann", wish);
    const auto ask = [&] { return rooms.GiveTicket("ann", rooms.Find("ann", {}, wish)); };
    const Room first = rooms.Enter(wish.roomID, ask()).room;
    // Given while ann still sits in the first match, but shown after that match has ended.
    const std::string ticket = ask();
    rooms.Leave(wish.roomID, "ann");
    rooms.End(wish.roomID);
    // The test never moves the clock, so `matchTime` has to differ between two matches even at the
    // same moment.
    EXPECT_GT(rooms.Enter(wish.roomID, ticket).room.matchTime, first.matchTime) << "a match of its own";
    // `first` is a copy from the match before the last, so this ticket is for a seat in a match
    // that is long over.
    const std::string late = rooms.GiveTicket("ann", first);
    rooms.End(wish.roomID);
    EXPECT_THROW(rooms.Enter(wish.roomID, late), JoinRefusal) << "nobody has a seat there";
}

TEST(MatchTest, WithoutATicketNobodyLearnsWhichPrivateRoomsThereAre) {
    TestOffice test;
    Rooms& rooms = test.office.rooms;
    ConnectionProperties wish;
    wish.roomID = "us004711";
    wish.properties.privateRoom = true;
    rooms.CreatePrivate("ann", wish);
    rooms.Enter("us004711", rooms.GiveTicket("ann", rooms.Find("ann", {}, wish)));
    // The first code belongs to a room with somebody in it, the second to none. Both must give the
    // same reason, or the answer would tell them apart.
    for (const char* code : {"us004711", "us004712"}) {
        try {
            rooms.Enter(code, "");
            ADD_FAILURE() << code << " is open";
        } catch (const JoinRefusal& reason) {
            EXPECT_STREQ(reason.what(), "roomClosed") << code;
        }
    }
}

TEST(MatchTest, PlayersAreSentToTheAddressThatAnswersThem) {
    TestOffice backend;
    const auto placeFor = [&](const std::string& typed) {
        const Reply reply = backend.office.Answer(
            {.path = "/Function/GetServers", .body = "{}", .sender = "127.0.0.2", .host = typed, .isLocal = false});
        return Json::parse(reply.body)["servers"][0]["address"];
    };
    EXPECT_EQ(placeFor("games.example"), "games.example");
    // An address of this machine is replaced by the one that faces the sender, while the name
    // above comes back as typed.
    for (const std::string& other : OwnAddresses())
        EXPECT_EQ(placeFor(other), "127.0.0.1") << "from where the system sends to 127.0.0.2";
}

TEST(MatchTest, OldClientsLearnWhatTheyNeed) {
    TestBackend backend;
    TestPlayer player(backend);
    player.AskForRoom();
    player.Join();
    // `Join` has only begun to connect. The request goes out when a poll within `Play` reports the
    // connection, so it can still be changed here.
    Json request = Json::parse(player.request);
    request["playerProperties"]["gameVersion"] = 100;
    player.request = request.dump();
    ASSERT_TRUE(Play(backend, {&player}, [&] { return player.isGone; }));
    EXPECT_EQ(player.response->error, "gameVersion " + std::to_string(GAME_VERSION));
}

}  // namespace
}  // namespace zandrel
