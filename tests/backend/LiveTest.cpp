/*
 * Checks what connected clients are told and who counts as online, from single messages to teams
 * that start together. A test changes something through a client's request or inside office.Do,
 * lets time pass where it matters, and then looks at News, at TakeMessages or at the stored value
 * itself. PassTime gives the backend the chance to notice that time has gone by, while
 * clock.Advance alone leaves its work of each second undone. Tests with a TemporaryFolder reopen
 * or lock the tables to see what lasts.
 */
#include <gtest/gtest.h>
#include <optional>

#include "LiveClient.h"
#include "TemporaryFolder.h"
#include "backend/accounts/Changes.h"

namespace zandrel {
namespace {

TEST(LiveTest, MessagesArriveAndAreTakenOnce) {
    TestOffice backend;
    LiveClient client(backend);
    client.Listen(7, "messages/" + client.uid);
    EXPECT_EQ(client.News(), (std::vector<Json>{{{"id", 7}, {"event", "value"}, {"value", nullptr}}}));
    backend.office.Do([&] { backend.office.live.Push(client.uid, "First", {{"a", 1}}); });
    backend.office.Do([&] { backend.office.live.Push(client.uid, "Second", Json::object()); });
    const std::vector<Json> news = client.News();
    ASSERT_EQ(news.size(), 2);
    // An event carries the whole inbox and not just what is new, so the second one holds both
    // messages.
    ASSERT_EQ(news[1]["value"].size(), 2);
    EXPECT_EQ(news[1]["value"].begin().value(), Json({{"messageID", "First"}, {"data", {{"a", 1}}}}));
    EXPECT_EQ(client.TakeMessages(), (std::vector<std::string>{"First", "Second"}));
    // Deleting the last message empties the path, and an empty path is told as null.
    EXPECT_EQ(client.News().back()["value"], nullptr);
}

TEST(LiveTest, WhatCameInALongAbsenceIsTakenAtOnce) {
    TestOffice backend;
    LiveClient client(backend);
    // Nobody listens to the inbox here. The messages pile up, and a single update then has to
    // delete all 200.
    for (int number = 0; number < 200; ++number)
        backend.office.Do([&] { backend.office.live.Push(client.uid, "News", Json::object()); });
    EXPECT_EQ(client.TakeMessages().size(), 200U);
    EXPECT_EQ(backend.office.live.Read("messages/" + client.uid), nullptr);
}

TEST(LiveTest, WaitingMessagesTellNoOldBalances) {
    TestOffice backend;
    LiveClient mira(backend);
    backend.office.Do([&] {
        Account account = backend.office.accounts.Load(mira.uid);
        Changes changes;
        changes.Currency(account, MetaID::COINS, "reward_match");
        backend.office.live.Push(mira.uid, "PlayerMatchResult", {{"serverResponses", changes.ToJson()}});
        // The balance changes after the push, so the waiting message was made with an older one.
        // Whoever listens later must be told 777, or the client would show coins that the account
        // no longer holds.
        account.SetBalance(MetaID::COINS, 777);
        backend.office.accounts.Save(account);
    });
    mira.News();
    mira.Listen(1, "messages/" + mira.uid);
    const std::vector<Json> news = mira.News();
    ASSERT_EQ(news.size(), 1U);
    const Json& message = news[0]["value"].front();
    EXPECT_EQ(message["data"]["serverResponses"]["responses"][0]["updateCurrency"]["value"], 777) << message;
}

TEST(LiveTest, WhatSomebodyDoesInOneGameTheirOtherOneHears) {
    TestOffice backend;
    LiveClient mira(backend);
    const auto tells = [&](const char* function, const Json& data) {
        backend.Call(function, data, mira.token);
        // Taking the messages also empties the inbox, so each call of tells sees just what its own
        // request caused.
        return !mira.TakeMessages().empty();
    };
    EXPECT_FALSE(tells("SaveUserData", {{"age", 30}})) << "there is no other one";
    // Nothing is read from the second stream. That it is open is enough to make the user somebody
    // with two games.
    const auto second = OpenEventStream(backend.office, {.idToken = mira.token}, "second");
    EXPECT_TRUE(tells("SaveUserData", {{"age", 20}}));
    EXPECT_FALSE(tells("SaveUserData", {{"age", 20}})) << "nothing has changed";
    backend.clock.Advance(3 * 86'400);
    // Three days outlast the token, and without a new one the call would be turned away before it
    // could show anything.
    mira.RenewToken();
    EXPECT_FALSE(tells("LoadUserData", Json::object())) << "they would ask each other for ever";
}

TEST(LiveTest, AtMidnightWhoIsOnlineHearsOfTheNewDay) {
    TestOffice backend;
    LiveClient mira(backend);
    PassTime(backend, 60);
    EXPECT_TRUE(mira.TakeMessages().empty());
    // A leap of exactly one day reaches the next date whatever the hour was. The minute that
    // follows lets the work of each second notice it, and 60 turns must still bring a single
    // message.
    backend.clock.Advance(86'400);
    PassTime(backend, 60);
    // The token is from yesterday, and TakeMessages needs a valid one to delete what it has read.
    mira.RenewToken();
    EXPECT_EQ(mira.TakeMessages(), std::vector<std::string>{"AccountChanged"});
}

TEST(LiveTest, WhenAllPlacesAreTakenTheAddressWithMostGivesOneUp) {
    TestOffice backend;
    std::map<std::string, std::vector<std::shared_ptr<EventStream>>> streams;
    std::string token;
    const auto open = [&](const std::string& address, int number) {
        // A new user for every four streams, so that no account holds many and the address is what
        // counts.
        if (number % 4 == 0) token = backend.NewUser();
        const Request request{.idToken = token, .sender = address};
        streams[address].push_back(OpenEventStream(backend.office, request, std::to_string(number)));
    };
    const auto numOpen = [&](const std::string& address) {
        // The map keeps streams that were closed by the backend, so they can still be asked
        // whether they are open.
        return std::ranges::count_if(streams[address],
                                     [](const auto& stream) { return stream->Take(std::chrono::seconds(0)).isOpen; });
    };
    for (int number = 0; number < 20; ++number)
        open("friends", number);
    // Twelve addresses with 40 streams each, which together with the 20 friends makes 500.
    for (int number = 0; number < 480; ++number)
        open("stranger " + std::to_string(number / 40), number);
    for (int number = 0; number < 19; ++number)
        open("newcomers", number);
    EXPECT_EQ(numOpen("newcomers"), 19);
    EXPECT_EQ(numOpen("friends"), 20) << "though their accounts may be younger";
    // The first 12 newcomers bring the twelve addresses from 40 down to 39, and the other 7 bring
    // seven of them to 38. The friends, with 20, are never the address with most.
    EXPECT_EQ(numOpen("stranger 0"), 38) << "each gives up a few";
    EXPECT_THROW(
        {
            for (int number = 0; number < 40; ++number)
                open("stranger 0", number);
        },
        RequestError)
        << "nobody takes from others who have no more";
}

TEST(LiveTest, WhatIsTakenBackIsToldNobody) {
    TestOffice backend;
    LiveClient client(backend);
    client.Listen(1, "messages/" + client.uid);
    // Clears away the first event, the empty inbox, so that the last check sees just what came
    // after it.
    client.News();
    const auto fail = [&] {
        backend.office.live.Push(client.uid, "Never", Json::object());
        throw Refusal("NotNow");
    };
    EXPECT_THROW(backend.office.Do(fail), Refusal);
    // A further piece of work that succeeds would send whatever the failed one had left waiting.
    backend.office.Do([] {});
    EXPECT_TRUE(client.News().empty());
}

TEST(LiveTest, FriendsSeeWhoIsOnline) {
    TestOffice backend;
    LiveClient one(backend, "Alva");
    LiveClient other(backend, "Bo");
    const std::string status = "connection_status/" + other.uid;
    one.Listen(1, status);
    // The request itself succeeds, as Listen expects. The refusal comes as an event under the same
    // id.
    EXPECT_EQ(one.News().at(0)["event"], "refused") << "not yet";
    backend.office.Do([&] {
        backend.office.friendships.Ask(one.uid, other.uid);
        backend.office.friendships.Accept(other.uid, one.uid);
    });
    // The refused id was not taken, so it can be used again.
    one.Listen(1, status);
    const Json online = one.News().at(0)["value"];
    EXPECT_EQ(online["state"], "online");
    // Friends get the state without the list of clients behind it.
    EXPECT_FALSE(online.contains("instances"));
    other.Post("update", {{"path", status}, {"children", {{"activity", "StatusActivity/Lobby"}}}});
    EXPECT_EQ(one.News().at(0)["value"]["activity"], "StatusActivity/Lobby");
    // Friends see this text on their screens, so a status with markup and an invitation in it is
    // refused.
    const Json shout{{"activity", "StatusActivity/<color=red>Visit evil.example"}};
    EXPECT_EQ(other.Post("update", {{"path", status}, {"children", shout}}), 403);

    backend.office.Do([&] { backend.office.live.Closed(*other.stream); });
    PassTime(backend, 5);
    EXPECT_TRUE(one.News().empty()) << "a short break is none";
    other.Connect();
    // Longer than the 12 seconds that are enough to go offline below. If the first break were
    // still being counted after the return, it would show here.
    PassTime(backend, 20);
    EXPECT_TRUE(one.News().empty());
    backend.office.Do([&] { backend.office.live.Closed(*other.stream); });
    PassTime(backend, 12);
    EXPECT_EQ(one.News().back()["value"]["state"], "offline");
}

TEST(LiveTest, WhatManyHearIsReadOnceAndNobodyAsksForItAgainAndAgain) {
    TestOffice backend;
    LiveClient client(backend);
    const std::string inbox = "messages/" + client.uid;
    int numListeners = 0;
    for (int id = 1; id < 10; ++id) {
        // Posted directly, because Listen expects success and some of these must fail. The clock
        // stands between them, and of nine requests for the same path four are accepted.
        const Json question{{"client", "client"}, {"id", id}, {"path", inbox}};
        numListeners += client.Post("listen", question) == 200 ? 1 : 0;
    }
    EXPECT_EQ(numListeners, 4);
    client.News();
    backend.office.Do([&] { backend.office.live.Push(client.uid, "News", Json::object()); });
    const std::vector<Json> news = client.News();
    // One push gives one event for each accepted listener, all with the same content.
    ASSERT_EQ(news.size(), 4U);
    for (const Json& heard : news)
        EXPECT_EQ(heard["value"].front()["messageID"], "News") << heard;
}

TEST(LiveTest, AProgramThatStandsStillIsAwayThoughItsConnectionIsOpen) {
    TestOffice backend;
    LiveClient player(backend);
    const auto isOnline = [&] { return backend.office.live.IsOnline(player.uid); };
    PassTime(backend, 60);
    EXPECT_TRUE(isOnline()) << "it has never said that it gives signs";
    // Six signs, ten seconds apart, keep the player online for a minute. The first of them also
    // makes the backend expect more.
    for (int sign = 0; sign < 6; ++sign) {
        player.Post("here", {{"client", "client"}});
        PassTime(backend, 10);
        EXPECT_TRUE(isOnline());
    }
    // With the ten seconds of the last turn this makes 16 since the last sign. Ten were still
    // fine, so the limit lies between.
    PassTime(backend, 6);
    EXPECT_FALSE(isOnline());
    EXPECT_FALSE(player.stream->Take(std::chrono::milliseconds(0)).isOpen) << "or it would never come back";
    player.Connect();
    EXPECT_TRUE(isOnline());
}

TEST(LiveTest, WhenSomebodyWasSeenLastOutlivesTheProgram) {
    const TemporaryFolder folder;
    std::int64_t lastSeen = 0;
    std::string uid;
    {
        TestOffice backend(folder / "tables");
        const LiveClient player(backend);
        uid = player.uid;
        PassTime(backend, 3600);
        lastSeen = backend.clock.UtcMilliseconds();
        EXPECT_TRUE(backend.office.live.IsOnline(uid));
    }
    TestOffice backend(folder / "tables");
    EXPECT_FALSE(backend.office.live.IsOnline(uid));
    // The stored time may lag behind by a minute, so it need not be written every second.
    EXPECT_NEAR(static_cast<double>(backend.office.live.LastChange(uid)), static_cast<double>(lastSeen), 60'000);
}

TEST(LiveTest, WhoGoesWhileTheTablesCannotBeWrittenIsOfflineAfterwards) {
    const TemporaryFolder folder;
    TestOffice backend(folder / "tables");
    const LiveClient player(backend);
    backend.office.Do([&] { backend.office.live.Closed(*player.stream); });
    // Only the clock moves, so the player is due to go offline but nothing has been done about it
    // yet.
    backend.clock.Advance(12);
    {
        Store other(backend.logger, folder / "tables");
        // The open transaction with a write in it keeps the tables locked until the block ends.
        // Which rows it deletes does not matter.
        const Store::Transaction writing(other);
        other.Run("DELETE FROM reports");
        EXPECT_THROW(backend.office.DoOncePerSecond(), std::runtime_error);
        // What is in memory must not run ahead of the tables. Were the player offline here
        // already, the next turn would have nothing left to do and the tables would never hear of
        // it.
        EXPECT_TRUE(backend.office.live.IsOnline(player.uid));
    }
    backend.office.DoOncePerSecond();
    EXPECT_FALSE(backend.office.live.IsOnline(player.uid));
    PassTime(backend, 1);
    EXPECT_FALSE(backend.office.live.HasClient(player.uid, "client"));
}

TEST(LiveTest, NobodyStaysOnlineWithoutAClient) {
    TestOffice backend;
    LiveClient player(backend);
    const std::string instances = "connection_status/" + player.uid + "/instances/";
    // A status needs an open stream of the same name, or anybody could be shown online by a client
    // that does not exist.
    EXPECT_EQ(player.Post("set", {{"path", instances + "made up"}, {"value", {{"timestamp", 0}}}}), 403);
    const auto second = OpenEventStream(backend.office, {.idToken = player.token}, "0");
    EXPECT_EQ(player.Post("set", {{"path", instances + "0"}, {"value", {{"timestamp", 0}}}}), 200);
    EXPECT_TRUE(backend.office.live.IsOnline(player.uid));
    // Withdraws the request to remove the first client's status, and the second client never made
    // one. Both must go all the same when their streams close, so being offline does not depend on
    // what clients ask for.
    player.Post("onDisconnect", {{"client", "client"}, {"path", instances + "client"}, {"cancel", true}});
    backend.office.Do([&] {
        backend.office.live.Closed(*player.stream);
        backend.office.live.Closed(*second);
    });
    PassTime(backend, 12);
    EXPECT_FALSE(backend.office.live.IsOnline(player.uid));
}

TEST(LiveTest, NobodyIsPesteredWithInvitations) {
    TestOffice backend;
    LiveClient owner(backend, "Alva");
    LiveClient guest(backend, "Bo");
    owner.Call("AllianceCreate", {{"memberInformation", MEMBER}, {"lobby", "{}"}});
    for (int time = 0; time < 20; ++time)
        owner.Call("AllianceInvite", {{"playerName", "Bo"}});
    // The clock stands still through all 20 invitations, and the guest finds five.
    EXPECT_EQ(guest.TakeMessages().size(), 5U);
}

TEST(LiveTest, WhoComesBackLaterIsNotCalledToAnOldTeam) {
    TestOffice backend;
    LiveClient owner(backend, "Alva");
    LiveClient guest(backend, "Bo");
    const auto waiting = [&] {
        // Listening is what a returning client does, and the same id each time takes the place of
        // the earlier question.
        guest.Listen(1, "messages/" + guest.uid);
        return backend.office.live.Read("messages/" + guest.uid).size();
    };
    owner.Call("AllianceCreate", {{"memberInformation", MEMBER}, {"lobby", "{}"}});
    owner.Call("AllianceInvite", {{"playerName", "Bo"}});
    backend.clock.Advance(60);
    EXPECT_EQ(waiting(), 1U);
    // No work of each second runs in between, so the old invitation must go when the guest asks.
    // After 60 seconds it was still there, after 660 it is not.
    backend.clock.Advance(600);
    EXPECT_EQ(waiting(), 0U);
    owner.Call("AllianceInvite", {{"playerName", "Bo"}});
    // Fresh this time, so its age cannot be the reason why it goes: the team ended with its only
    // member.
    owner.Call("AllianceQuit", {});
    EXPECT_EQ(waiting(), 0U) << "there is no such team any more";
}

TEST(LiveTest, NobodyReachesWhatIsSomebodyElses) {
    TestOffice backend;
    LiveClient owner(backend, "Alva");
    LiveClient stranger(backend);
    const Json team = owner.Call("AllianceCreate", {{"memberInformation", MEMBER}, {"lobby", "{}"}});
    const std::string lobby = "team_lobby_data/" + team["data"]["allianceDoc"]["allianceId"].get<std::string>();
    const std::string paths[] = {"messages/" + owner.uid,
                                 "messages/" + owner.uid + "/key",
                                 "connection_status/" + owner.uid + "/instances/client",
                                 "connection_status/" + owner.uid + "/activity",
                                 lobby + "/lobby",
                                 lobby + "/member_info/" + owner.uid,
                                 lobby,
                                 "accounts/" + owner.uid,
                                 "messages"};
    int id = 0;
    for (const std::string& path : paths) {
        backend.clock.Advance(1);  // or it would be too often
        // Null would delete the place, the text is one that an activity accepts, and the object
        // resembles a lobby. A refusal must come from whose place it is, not from the shape of the
        // value.
        for (const Json& value : {Json(), Json("StatusActivity/Lobby"), Json{{"roomMode", 1}}}) {
            EXPECT_EQ(stranger.Post("set", {{"path", path}, {"value", value}}), 403) << path << value;
        }
        stranger.Listen(++id, path);
        const std::vector<Json> news = stranger.News();
        ASSERT_EQ(news.size(), 1) << path;
        EXPECT_EQ(news[0]["event"], "refused") << path;
    }
    // An empty part makes the path itself invalid, which is answered differently from a place that
    // belongs to another.
    EXPECT_EQ(stranger.Post("set", {{"path", "messages//x"}, {"value", nullptr}}), 400);
    const Json kept = backend.office.live.Read(lobby + "/member_info/" + owner.uid);
    EXPECT_EQ(kept["gsPlayerId"], owner.uid) << "set from the account";
    EXPECT_EQ(kept["playerName"], "Alva");
    Json impostor = MEMBER;
    // The same name but for its case. The stranger has not named their account, so others are
    // shown a guest name whatever the request says.
    impostor["playerName"] = "ALVA";
    const Json own = stranger.Call("AllianceCreate", {{"memberInformation", impostor}, {"lobby", "{}"}});
    const std::string place = "team_lobby_data/" + own["data"]["allianceDoc"]["allianceId"].get<std::string>();
    const Json shown = backend.office.live.Read(place + "/member_info/" + stranger.uid);
    EXPECT_TRUE(shown["playerName"].get<std::string>().starts_with("Guest")) << shown;
}

TEST(LiveTest, ATeamStartsWhenAllAreReady) {
    TestOffice backend;
    LiveClient owner(backend, "Alva");
    LiveClient guest(backend, "Bo");
    // Here the member comes as a text with JSON in it, elsewhere as an object. Both forms must be
    // understood.
    const Json created = owner.Call("AllianceCreate", {{"memberInformation", MEMBER.dump()}, {"lobby", "{}"}})["data"];
    const std::string id = created["allianceDoc"]["allianceId"];
    const std::string code = created["allianceDoc"]["allianceName"];
    EXPECT_EQ(code.size(), 6);
    const Json joined = guest.Call("AllianceJoin", {{"allianceName", code}, {"memberInformation", MEMBER.dump()}});
    EXPECT_EQ(joined["data"]["allianceDoc"]["numMembers"], 2);
    // Tells the owner of the new member. The guest hears nothing of their own arrival, or it would
    // turn up before the start further down.
    EXPECT_EQ(owner.TakeMessages(), (std::vector<std::string>{"AllianceUpdateMemberInformationMessage"}));

    owner.SetReady(id, 2);
    EXPECT_TRUE(owner.TakeMessages().empty());
    guest.SetReady(id, 2);
    EXPECT_EQ(owner.TakeMessages(), std::vector<std::string>{"start"});
    EXPECT_EQ(guest.TakeMessages(), std::vector<std::string>{"start"});
    // Saying the same again is no change. To start once more somebody must first take it back, as
    // the next two lines do.
    guest.SetReady(id, 2);
    EXPECT_TRUE(guest.TakeMessages().empty()) << "only once";
    guest.SetReady(id, 1);
    guest.SetReady(id, 2);
    EXPECT_EQ(guest.TakeMessages(), std::vector<std::string>{"start"});
}

/// Two who have formed a team for a mode of so many.
struct Pair {
    explicit Pair(int places) {
        const Json lobby{{"teamSize", places}};
        const Json doc = owner.Call("AllianceCreate", {{"memberInformation", MEMBER}, {"lobby", lobby}})["data"];
        id = doc["allianceDoc"]["allianceId"];
        code = doc["allianceDoc"]["allianceName"];
        Join(guest);
    }
    // Clears the two inboxes afterwards, so that tests see just what follows the joining. The
    // inbox of a third client is left as it is.
    void Join(LiveClient& client) {
        client.Call("AllianceJoin", {{"allianceName", code}, {"memberInformation", MEMBER}});
        owner.TakeMessages();
        guest.TakeMessages();
    }
    bool IsReady(const LiveClient& client) {
        return backend.office.live.Read("team_lobby_data/" + id + "/member_info/" + client.uid)["readyState"] == 2;
    }

    // Declared before the clients, which refer to it: it is made first and destroyed last.
    TestOffice backend;
    LiveClient owner{backend, "Alva"};
    LiveClient guest{backend, "Bo"};
    std::string id;
    std::string code;
};

TEST(LiveTest, ATeamThatHasOutgrownItsModeStartsNobody) {
    Pair team(2);
    LiveClient third(team.backend, "Cleo");
    // Ready before the third arrives. Joining must undo this, or the owner would be held to a
    // consent given to a team of two.
    team.owner.SetReady(team.id, 2);
    team.Join(third);
    EXPECT_FALSE(team.IsReady(team.owner)) << "it is another team now";
    for (LiveClient* client : {&team.owner, &team.guest, &third})
        client->SetReady(team.id, 2);
    const Json inbox = team.backend.office.live.Read("messages/" + third.uid);
    // The last of the three to be ready completes the team, but 3 members do not fit 2 places.
    // They are told so instead of starting, and have to be ready anew.
    EXPECT_TRUE(inbox.begin().value()["data"].contains("teamTooLarge")) << inbox;
    EXPECT_FALSE(team.IsReady(team.owner));
    EXPECT_FALSE(team.IsReady(third));
}

TEST(LiveTest, WhoIsAwayIsNotWaitedForAndLeadsNoMore) {
    Pair team(2);
    LiveClient third(team.backend, "Cleo");
    team.Join(third);
    team.backend.office.Do([&] { team.backend.office.live.Closed(*team.owner.stream); });
    // Long enough for the owner to be offline and no longer counted. Three belong to the team, but
    // the two who are left fit its 2 places and can start.
    PassTime(team.backend, 21);
    team.guest.SetReady(team.id, 2);
    EXPECT_TRUE(third.TakeMessages().empty());
    third.SetReady(team.id, 2);
    EXPECT_EQ(third.TakeMessages().back(), "start");
    EXPECT_EQ(team.guest.TakeMessages().back(), "start");
    EXPECT_NE(third.Call("AllianceGetMyData", Json::object())["data"]["allianceDoc"]["owner"], team.owner.uid);
}

TEST(LiveTest, WhoIsBackFirstAfterANewStartWaitsForWhoWasThereJustBefore) {
    const struct {
        double secondsAway;
        bool isOtherComing;
    } cases[] = {{0, true}, {0, false}, {86'400, false}};
    for (const auto& [secondsAway, isOtherComing] : cases) {
        const TemporaryFolder folder;
        std::optional<TestOffice> backend(std::in_place, folder / "tables");
        // Sets the first backend back by a day in the last case, so that the tables say the guest
        // was there yesterday. The second backend begins with a clock of its own.
        backend->clock.Advance(-secondsAway);
        LiveClient owner(*backend, "Alva");
        LiveClient guest(*backend, "Bo");
        const Json created = owner.Call("AllianceCreate", {{"memberInformation", MEMBER}, {"lobby", "{}"}})["data"];
        const Json& team = created["allianceDoc"];
        guest.Call("AllianceJoin", {{"allianceName", team["allianceName"]}, {"memberInformation", MEMBER}});
        owner.SetReady(team["allianceId"], 2);
        owner.TakeMessages();

        // emplace ends the old backend before it makes the new one, so the tables are never open
        // twice. The new one stands in the same place, which keeps the references of the two
        // clients valid.
        backend.emplace(folder / "tables");
        owner.RenewToken();
        guest.RenewToken();
        owner.Connect();
        if (secondsAway > 0) {
            EXPECT_EQ(owner.TakeMessages(), std::vector<std::string>{"start"}) << "the other was there yesterday";
            continue;
        }
        // The owner is ready and alone, but the guest was there just before and may be on the way
        // back. After 15 seconds the owner still waits, and after 30 it starts without the guest.
        PassTime(*backend, 15);
        EXPECT_TRUE(owner.TakeMessages().empty());
        if (isOtherComing) {
            guest.SetReady(team["allianceId"], 2);  // said while the line was cut
            // Being ready is not enough while the guest has no stream, since a start now would not
            // reach them in time.
            EXPECT_TRUE(owner.TakeMessages().empty());
            guest.Connect();
            EXPECT_EQ(guest.TakeMessages(), std::vector<std::string>{"start"});
        } else {
            PassTime(*backend, 15);
        }
        EXPECT_EQ(owner.TakeMessages(), std::vector<std::string>{"start"}) << isOtherComing;
    }
}

TEST(LiveTest, WhoeverGoesIsNotReadyAnyMoreEachTime) {
    Pair team(2);
    const auto leave = [&](LiveClient& client) {
        client.SetReady(team.id, 2);
        team.backend.office.Do([&] { team.backend.office.live.Closed(*client.stream); });
        // Still ready after 35 seconds, and no longer after 45. The limit is thus well beyond the
        // moment of going offline, and a short break costs nobody their readiness.
        PassTime(team.backend, 35);  // of which it is online for 10
        EXPECT_TRUE(team.IsReady(client));
        PassTime(team.backend, 10);
        EXPECT_FALSE(team.IsReady(client));
    };
    leave(team.guest);
    PassTime(team.backend, 100);
    team.guest.Connect();
    // Leaves time for anything still pending from the first departure. The second must be counted
    // from its own start, neither sooner than the first nor not at all.
    PassTime(team.backend, 45);
    leave(team.guest);
    // The owner was never ready, so the guest's readiness must not have started a game.
    EXPECT_TRUE(team.owner.TakeMessages().empty());
}

TEST(LiveTest, DesertedTeamsEndHoweverManyThereAre) {
    constexpr int TEAMS = 500;
    TestOffice backend;
    LiveClient player(backend);
    const Json data{{"allianceType", 0}, {"memberInformation", MEMBER}, {"lobby", "{}"}};
    player.Call("AllianceCreate", data);
    // These users have no stream, so their teams are deserted from the start. The player's own
    // team is the one more.
    for (int number = 0; number < TEAMS; ++number)
        backend.Call("AllianceCreate", data, backend.NewUser());
    const auto numTeams = [&] { return backend.office.store.Run("SELECT * FROM groupings").size(); };
    PassTime(backend, 590);
    EXPECT_EQ(numTeams(), TEAMS + 1);
    // From 590 to 620 seconds all 500 must go, so ending them cannot be so slow that some are left
    // over.
    PassTime(backend, 30);
    EXPECT_EQ(numTeams(), 1U) << "of who is still there";
}

TEST(LiveTest, WhoJoinsATeamBeforeTheyAreOnlineStaysInIt) {
    TestOffice backend;
    const std::string owner = backend.NewUser();
    const std::string guest = backend.NewUser();
    // Half an hour is longer than the time after which a deserted team ends. Joining must count as
    // a sign of life, or the guest would be removed before their stream opens.
    backend.clock.Advance(1800);  // that they were not seen for
    Json data{{"allianceType", 0}, {"memberInformation", MEMBER}, {"lobby", "{}"}};
    data["allianceName"] = backend.Call("AllianceCreate", data, owner)["data"]["allianceDoc"]["allianceName"];
    backend.Call("AllianceJoin", data, guest);
    PassTime(backend, 60);
    EXPECT_EQ(backend.Call("AllianceGetMyData", data, guest)["data"]["allianceDoc"]["numMembers"], 2);
}

TEST(LiveTest, TeamsOutliveTheirOwnersAndForgetWhoIsGone) {
    TestOffice backend;
    LiveClient owner(backend, "Alva");
    LiveClient guest(backend, "Bo");
    LiveClient third(backend, "Cleo");
    owner.Call("AllianceCreate", {{"memberInformation", MEMBER}, {"lobby", "{}"}});
    // An unknown name is an error that the caller can show, not a silent success.
    EXPECT_EQ(owner.Call("AllianceInvite", {{"playerName", "Nobody"}})["error"]["message"], "Backend/NoSuchPlayer");
    // Written in small letters on purpose: the player is called Bo and must be found all the same.
    owner.Call("AllianceInvite", {{"playerName", "bo"}});
    const Json inbox = backend.office.live.Read("messages/" + guest.uid);
    const Json& invitation = inbox.begin().value();
    EXPECT_EQ(invitation["messageID"], "AllianceNotifyInviteMessage");
    const Json doc = invitation["data"]["allianceDoc"];
    // With an empty name the team is sought by its id. Unlike the code, the id lets in just those
    // who were invited, as the next two calls show.
    const Json byId{{"allianceId", doc["allianceId"]}, {"allianceName", ""}, {"memberInformation", MEMBER}};
    EXPECT_EQ(third.Call("AllianceJoin", byId)["result"], "ERROR") << "not invited";
    EXPECT_EQ(guest.Call("AllianceJoin", byId)["result"], "success");
    // The guest is a member but not the owner, so they cannot remove anybody.
    EXPECT_EQ(guest.Call("AllianceChangeMember", {{"memberStatus", "-1"}, {"userIdToModify", owner.uid}})["result"],
              "ERROR");
    EXPECT_EQ(owner.Call("AllianceQuit", Json::object())["data"]["allianceDoc"], nullptr);
    // The team goes on without its founder, and whoever is left becomes the owner.
    EXPECT_EQ(guest.Call("AllianceGetMyData", Json::object())["data"]["allianceDoc"]["owner"], guest.uid);

    backend.office.Do([&] { backend.office.live.Closed(*guest.stream); });
    // Longer than the ten minutes or so that a deserted team lasts. Both the team and its lobby
    // data must be gone, or abandoned lobbies would pile up.
    PassTime(backend, 700);
    EXPECT_EQ(backend.office.Do([&] { return backend.office.teams.DocumentFor(guest.uid); }), Json());
    EXPECT_EQ(backend.office.live.Read("team_lobby_data"), Json()) << "an empty team leaves nothing";
}

}  // namespace
}  // namespace zandrel
