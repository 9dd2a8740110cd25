/*
 * Tests friends lists and alliances as their members see them, with two players, Mira and Sven,
 * who are signed in for each test. Try sends a request and returns the reason for a refusal, and
 * Group, Status and Invitations then ask what one particular player can see, since much depends on
 * who is told what. Some tests write to accounts, to the store or to the clock directly, to make a
 * state that would take long to reach by playing. The steps within a test build on each other, and
 * often the clock moves a little between them so that the order of events is clear.
 */
#include <gtest/gtest.h>

#include "MoveHands.h"
#include "TestOffice.h"
#include "backend/Times.h"
#include "backend/live/Inbox.h"
#include "backend/teams/Groups.h"

namespace zandrel {
namespace {

constexpr double DAY = 24 * 3600;

struct GroupsTest : testing::Test {
    // The token signs requests, the uid names the player to others, and the refresh token gets a
    // new token when days have passed.
    struct Player {
        std::string token;
        std::string uid;
        std::string refreshToken;
    };
    // The name is saved at once, because invitations look players up by name.
    Player New(const std::string& name) {
        const Json session = office.SignIn("signInAnonymously");
        Player player{session["idToken"], session["user"]["userID"], session["refreshToken"]};
        office.Call("SaveUserData", {{"userName", name}, {"age", 20}}, player.token);
        return player;
    }
    void LetDaysPass(int days) {
        office.PassDays(days);
        // Only the fixture's own two players get new tokens. A Player that a test made with New
        // keeps the token from before.
        for (Player* player : {&mira, &sven})
            player->token = office.SignIn("refresh", {{"refreshToken", player->refreshToken}})["idToken"];
    }
    /// What the player was refused; empty for what was done.
    std::string Try(const Player& player, const std::string& function, const Json& data) {
        const Json result = office.Call(function, data, player.token);
        // A reply with a "status" is no ordinary answer of a function and need not have a
        // "result", so it is returned whole and will show up in the failed comparison.
        if (result.contains("status")) return result.dump();
        // Cuts off the eight characters of "Backend/", so "Backend/NotNow" becomes "NotNow".
        return result["result"] == "success" ? "" : result["error"]["message"].get<std::string>().substr(8);
    }
    Json Group(const Player& player, int type) {
        return office.Call("AllianceGetMyData", {{"allianceType", type}}, player.token).at("data");
    }
    /// How one sees the other in the group's document: -1 for not at all.
    int Status(const Player& reader, const Player& member, int type) {
        const Json document = Group(reader, type)["allianceDoc"];
        // Having no group at all and not being listed in it both give -1; tests that must tell
        // them apart look at Group themselves.
        if (document.is_null()) return -1;
        for (const Json& entry : document["members"]) {
            if (entry["playerId"] == member.uid) return entry["memberStatus"];
        }
        return -1;
    }
    std::size_t Invitations(const Player& player, int type) { return Group(player, type)["allianceInvites"].size(); }
    /// Against bots, which counts as well.
    void Win(const Player& player) {
        // Rank 1 of ten is a victory.
        const Json won{{"isOffline", "true"}, {"modeID", 6}, {"rank", 1}, {"numPlayers", 10}};
        EXPECT_EQ(office.Post("/GameFunction/PlayerMatchResult", won, player.token).status, 200);
    }
    std::string Found(const Player& player, const char* name = "Owls") {
        office.office.Do([&] {
            Account account = office.office.accounts.Load(player.uid);
            // Founding costs 300 coins. The balance is set and not added to, so exactly 700 are
            // left afterwards.
            account.SetBalance(MetaID::COINS, 1000);
            office.office.accounts.Save(account);
        });
        Try(player, "AllianceCreate", {{"allianceType", 2}, {"allianceName", name}, {"allianceDescription", ""}});
        // Had the founding been refused, there would be no document here and turning the missing
        // id into a text would throw, so the result of Try needs no check.
        return Group(player, ALLIANCE)["allianceDoc"]["allianceId"];
    }

    // Must stay above the players, whose initialisers already sign in at this office.
    TestOffice office;
    Player mira = New("Mira");
    Player sven = New("Sven");
};

// --- Friends ---------------------------------------------------------------------------------------------------------

TEST_F(GroupsTest, ARequestBecomesAFriendshipThatEitherCanEnd) {
    // Written in small letters on purpose: names are found whatever their case.
    EXPECT_EQ(Try(mira, "AllianceInvite", {{"allianceType", 1}, {"playerName", "sven"}}), "");
    EXPECT_EQ(Status(mira, sven, FRIENDS_LIST), INVITED);
    // Until Sven agrees, Mira's list shows him as invited while his own list does not show her; he
    // has only the invitation.
    EXPECT_EQ(Status(sven, mira, FRIENDS_LIST), -1);
    ASSERT_EQ(Invitations(sven, FRIENDS_LIST), 1U);
    EXPECT_EQ(Group(sven, FRIENDS_LIST)["allianceInvites"][0]["allianceOwnerName"], "Mira");

    EXPECT_EQ(Try(sven, "FriendsAdd", {{"friendPlayerId", mira.uid}}), "");
    EXPECT_EQ(Status(mira, sven, FRIENDS_LIST), MEMBER);
    EXPECT_EQ(Status(sven, mira, FRIENDS_LIST), MEMBER);
    EXPECT_EQ(Invitations(sven, FRIENDS_LIST), 0U);

    // One of them ends it, and it is gone from the other's list as well.
    EXPECT_EQ(Try(mira, "FriendsRemove", {{"friendPlayerId", sven.uid}}), "");
    EXPECT_EQ(Status(sven, mira, FRIENDS_LIST), -1);
}

TEST_F(GroupsTest, WhoAskEachOtherAreFriendsAtOnce) {
    Try(mira, "AllianceInvite", {{"allianceType", 1}, {"playerName", "Sven"}});
    // Sven never accepts anything here. His own request meets hers, and that is enough.
    Try(sven, "AllianceInvite", {{"allianceType", 1}, {"playerName", "Mira"}});
    EXPECT_EQ(Status(mira, sven, FRIENDS_LIST), MEMBER);
}

TEST_F(GroupsTest, WhoWasDeclinedIsNotToldAndCannotAskAgainForAWhile) {
    const Json request{{"allianceType", 1}, {"playerName", "Sven"}};
    Try(mira, "AllianceInvite", request);
    Try(sven, "AllianceRemoveInvite", {{"allianceType", 1}, {"allianceId", mira.uid}});
    // Mira still sees her request as open, so she cannot tell that it was declined.
    EXPECT_EQ(Status(mira, sven, FRIENDS_LIST), INVITED);
    Try(mira, "FriendsRemove", {{"friendPlayerId", sven.uid}});
    EXPECT_EQ(Status(mira, sven, FRIENDS_LIST), -1);
    // The new request seems to succeed, but Sven is not shown it. An error here would tell Mira
    // what the list has kept from her.
    EXPECT_EQ(Try(mira, "AllianceInvite", request), "");
    EXPECT_EQ(Invitations(sven, FRIENDS_LIST), 0U);
    // She cannot accept in Sven's place, for he has asked nothing of her.
    EXPECT_EQ(Try(mira, "FriendsAdd", {{"friendPlayerId", sven.uid}}), "NotFound");

    // After a month the refusal no longer holds and the same request reaches him.
    LetDaysPass(31);
    Try(mira, "AllianceInvite", request);
    EXPECT_EQ(Invitations(sven, FRIENDS_LIST), 1U);
}

TEST_F(GroupsTest, OnlyRequestsThatThePlayerSeesCountForTheLimit) {
    const auto ask = [this](int number) {
        const std::string name = "Friend" + std::to_string(number);
        const Player asked = New(name);
        office.clock.Advance(60);
        return std::pair(asked, Try(mira, "AllianceInvite", {{"allianceType", 1}, {"playerName", name}}));
    };
    for (int number = 0; number < 20; ++number) {
        const auto [asked, refusal] = ask(number);
        ASSERT_EQ(refusal, "") << number;
        Try(asked, "AllianceRemoveInvite", {{"allianceType", 1}, {"allianceId", mira.uid}});
        // All twenty decline, and Mira takes back the first ten requests. The other ten she still
        // sees as open.
        if (number < 10) Try(mira, "FriendsRemove", {{"friendPlayerId", asked.uid}});
    }
    // With these ten she sees twenty open requests, which is the limit, so the next one is
    // refused. Had the ten withdrawn ones counted, she would have been stopped earlier; had the
    // declined ones she still sees not counted, she would get further and learn that they were
    // declined.
    for (int number = 20; number < 30; ++number)
        ASSERT_EQ(ask(number).second, "") << number;
    EXPECT_EQ(ask(30).second, "Full");
}

TEST_F(GroupsTest, HoweverManyAskTheListAndTheInboxStayShort) {
    std::vector<Player> askers;
    for (int number = 0; number < 120; ++number) {
        askers.push_back(New("Fan" + std::to_string(number)));
        // One second apart, so that it is clear which requests are the newest.
        office.clock.Advance(1);
        Try(askers.back(), "AllianceInvite", {{"allianceType", 1}, {"playerName", "Mira"}});
    }
    const Json requests = Group(mira, FRIENDS_LIST)["allianceInvites"];
    ASSERT_EQ(requests.size(), 100U);
    // Of 120 requests the newest hundred are shown, from number 20 to number 119.
    EXPECT_EQ(requests.front()["owner"], askers[20].uid);
    EXPECT_EQ(requests.back()["owner"], askers.back().uid);
    Try(mira, "FriendsAdd", {{"friendPlayerId", askers[50].uid}});
    // Accepting number 50 leaves 99, and number 19, which was kept all the while, takes the free
    // place at the old end.
    EXPECT_EQ(Group(mira, FRIENDS_LIST)["allianceInvites"].front()["owner"], askers[19].uid) << "moves up";
    // Fan0 lies beyond the hundred that Mira sees, but his request still stands. Asking him in
    // turn therefore makes them friends at once.
    Try(mira, "AllianceInvite", {{"allianceType", 1}, {"playerName", "Fan0"}});
    EXPECT_EQ(Status(mira, askers[0], FRIENDS_LIST), MEMBER) << "though she was not told";

    office.office.Do([this] { office.office.live.Push(mira.uid, "News", Json::object()); });
    office.office.Do([this] { RenewInbox(office.office, mira.uid); });
    const Json inbox = office.office.live.Read("messages/" + mira.uid);
    // One message with the present state of her friends list replaces those for the single
    // requests, and the unrelated "News" stays as it was.
    ASSERT_EQ(inbox.size(), 2U) << "all those about her friends say the same";
    EXPECT_EQ(inbox.front()["data"]["alliances"]["1"]["allianceInvites"].size(), 100U);
    EXPECT_EQ(inbox.back()["messageID"], "News");
}

TEST_F(GroupsTest, AMutedPlayerAsksInSilence) {
    office.Call("SaveUserData", {{"mutedPlayerIds", {mira.uid}}}, sven.token);
    // Mira gets the same answer and the same entry in her list as with anyone else, so she does
    // not learn that she is muted.
    EXPECT_EQ(Try(mira, "AllianceInvite", {{"allianceType", 1}, {"playerName", "Sven"}}), "");
    EXPECT_EQ(Status(mira, sven, FRIENDS_LIST), INVITED);
    EXPECT_EQ(Invitations(sven, FRIENDS_LIST), 0U);
}

TEST_F(GroupsTest, FriendsOfADeletedAccountLoseIt) {
    Try(mira, "AllianceInvite", {{"allianceType", 1}, {"playerName", "Sven"}});
    Try(sven, "FriendsAdd", {{"friendPlayerId", mira.uid}});
    office.Call("DeleteCurrentUserData", Json::object(), sven.token);
    // The one who is left is Mira, as owners are listed among the members of their own list.
    EXPECT_EQ(Group(mira, FRIENDS_LIST)["allianceDoc"]["members"].size(), 1U);
}

// --- Alliances -------------------------------------------------------------------------------------------------------

TEST_F(GroupsTest, AnAllianceCostsCoinsAndHasANameOfItsOwn) {
    const auto found = [&](const Player& player, const char* name) {
        return Try(player, "AllianceCreate",
                   {{"allianceType", 2}, {"allianceName", name}, {"allianceDescription", "We play after supper."}});
    };
    EXPECT_EQ(found(sven, "Owls"), "NotEnough");
    EXPECT_EQ(Group(sven, ALLIANCE)["allianceDoc"], nullptr);
    Found(mira);
    EXPECT_EQ(office.Call("LoadUserData", {{"isInitial", false}}, mira.token)["data"]["coins"], 700);
    EXPECT_EQ(found(mira, "Others"), "NotNow");
    // Sven still has too few coins, as the first attempt showed, yet he hears about the name: it
    // is looked at before the price.
    EXPECT_EQ(found(sven, "oWLS"), "NameTaken");
    EXPECT_EQ(found(sven, "Оwls"), "NameTaken") << "with a Cyrillic О";
    EXPECT_EQ(found(sven, "O w l s"), "NameNotAllowed");
    EXPECT_EQ(found(sven, "Ow"), "NameNotAllowed");
    EXPECT_EQ(found(sven, "DieNutten"), "NameNotAllowed") << "also for who speaks another language";
}

TEST_F(GroupsTest, OnlyTheOwnerLetsPeopleIn) {
    const std::string id = Found(mira);
    const Player yara = New("Yara");
    // An alliance cannot be entered by its id alone, and the answer is the same as if there were
    // none.
    EXPECT_EQ(Try(sven, "AllianceJoin", {{"allianceType", 2}, {"allianceId", id}}), "NotFound");
    EXPECT_EQ(Try(sven, "AllianceRequestMembership", {{"allianceType", 2}, {"allianceId", id}}), "");
    EXPECT_EQ(Status(mira, sven, ALLIANCE), REQUESTED);
    // The type goes as a text and the status as a number here, while a removal below sends "-1" as
    // a text. Both forms must be understood.
    const Json admits{{"allianceType", "2"}, {"memberStatus", 1}, {"userIdToModify", sven.uid}};
    EXPECT_EQ(Try(sven, "AllianceChangeMember", admits), "NotAllowed");
    EXPECT_EQ(Try(mira, "AllianceChangeMember", admits), "");
    EXPECT_EQ(Status(sven, sven, ALLIANCE), MEMBER);

    // Makes Sven a member for longer than Yara, which decides who inherits at the end.
    office.clock.Advance(1);
    EXPECT_EQ(Try(sven, "AllianceInvite", {{"allianceType", 2}, {"playerName", "Yara"}}), "NotAllowed");
    EXPECT_EQ(Try(mira, "AllianceInvite", {{"allianceType", 2}, {"playerName", "Yara"}}), "");
    ASSERT_EQ(Invitations(yara, ALLIANCE), 1U);
    EXPECT_EQ(Try(yara, "AllianceJoin", {{"allianceType", 2}, {"allianceId", id}}), "");

    // The status -1 removes somebody from the alliance, which a mere member may not do to another.
    EXPECT_EQ(Try(sven, "AllianceChangeMember",
                  {{"allianceType", "2"}, {"memberStatus", "-1"}, {"userIdToModify", yara.uid}}),
              "NotAllowed");
    Try(mira, "AllianceQuit", {{"allianceType", 2}});
    EXPECT_EQ(Status(yara, sven, ALLIANCE), OWNER) << "who has been there for longest inherits it";
}

TEST_F(GroupsTest, OwnersHearWhenSomebodyDecidedOtherwise) {
    const std::string owls = Found(mira);
    const Player yara = New("Yara");
    const std::string foxes = Found(yara, "Foxes");
    const auto seenBy = [this](const Player& owner, const Player& guest) {
        // Reads what was pushed to the owner instead of asking with Group, because this is about
        // being told without asking. The newest message comes last and must hold the whole
        // alliance.
        const Json inbox = office.office.live.Read("messages/" + owner.uid);
        const Json news = inbox.back().at("data");
        for (const Json& member : news.at("allianceDoc").at("members")) {
            if (member["playerId"] == guest.uid) return member["memberStatus"].get<int>();
        }
        return -1;
    };
    Try(sven, "AllianceRequestMembership", {{"allianceType", 2}, {"allianceId", owls}});
    EXPECT_EQ(seenBy(mira, sven), REQUESTED);
    // Somebody can ask only one alliance at a time, so the second request takes back the first,
    // and the owner of the first has to hear of it.
    Try(sven, "AllianceRequestMembership", {{"allianceType", 2}, {"allianceId", foxes}});
    EXPECT_EQ(seenBy(mira, sven), -1) << "asks elsewhere now";
    EXPECT_EQ(seenBy(yara, sven), REQUESTED);

    Try(mira, "AllianceInvite", {{"allianceType", 2}, {"playerName", "Sven"}});
    // Joining Yara's alliance also ends Mira's invitation from the line before.
    Try(yara, "AllianceChangeMember", {{"allianceType", "2"}, {"memberStatus", 1}, {"userIdToModify", sven.uid}});
    EXPECT_EQ(seenBy(mira, sven), -1) << "has joined others";
}

TEST_F(GroupsTest, AnAllianceIsLedByWhoStillPlays) {
    const std::string id = Found(mira);
    // Yara comes first, so by length of membership she would inherit before Sven.
    for (const Player& member : {New("Yara"), sven}) {
        office.clock.Advance(1);
        Try(member, "AllianceRequestMembership", {{"allianceType", 2}, {"allianceId", id}});
        Try(mira, "AllianceChangeMember", {{"allianceType", "2"}, {"memberStatus", 1}, {"userIdToModify", member.uid}});
    }
    const auto play = [this](const Player& player) { office.Call("LoadUserData", Json::object(), player.token); };
    // After twenty days without playing Mira still leads. LetDaysPass signs her in again, which
    // does not count as playing.
    LetDaysPass(20);
    play(sven);
    EXPECT_EQ(Status(sven, mira, ALLIANCE), OWNER);
    // Now Mira and Yara have been away for 32 days, but Sven for only 12, so it passes to him.
    LetDaysPass(12);
    EXPECT_EQ(Status(sven, mira, ALLIANCE), MEMBER);
    EXPECT_EQ(Status(sven, sven, ALLIANCE), OWNER) << "Yara was there before, but does not play either";
    play(mira);
    LetDaysPass(1);
    EXPECT_EQ(Status(sven, sven, ALLIANCE), OWNER) << "whoever comes back is a member like others";
}

TEST_F(GroupsTest, OfManyAlliancesEachIsLedByWhoStillPlays) {
    constexpr int ALLIANCES = 250;
    office.office.Do([this] {
        // Written straight into the store: each alliance is led by somebody without an account and
        // has Mira as its only other member.
        for (int number = 0; number < ALLIANCES; ++number)
            office.office.store.Run("INSERT INTO members VALUES (?1, 'nobody', 3, 0), (?1, ?2, 1, 0)",
                                    "alliance" + std::to_string(number), mira.uid);
    });
    // Three turns, a minute apart, have to be enough for all 250.
    for (int minute = 0; minute < 3; ++minute) {
        office.clock.Advance(60);
        office.office.DoOncePerSecond();
    }
    const auto led = office.office.store.Run("SELECT COUNT(*) FROM members WHERE uid = ?1 AND status = 3", mira.uid);
    EXPECT_EQ(led[0].Number(0), ALLIANCES);
}

TEST_F(GroupsTest, HoweverManyAlliancesInviteThePlayerReadsTheNewest) {
    for (int number = 0; number < 25; ++number) {
        const std::string name = "Owls" + std::to_string(number);
        const Player owner = New("Owner" + std::to_string(number));
        Found(owner, name.c_str());
        // Gives each invitation a time of its own, so that the newest twenty are well defined:
        // Owls5 to Owls24.
        office.clock.Advance(1);
        EXPECT_EQ(Try(owner, "AllianceInvite", {{"allianceType", 2}, {"playerName", "Sven"}}), "");
    }
    const Json invitations = Group(sven, ALLIANCE)["allianceInvites"];
    ASSERT_EQ(invitations.size(), 20U);
    EXPECT_EQ(invitations.back()["allianceName"], "Owls24");
    // Declining the newest makes room, and Owls4, which had been left out, appears at the old end.
    Try(sven, "AllianceRemoveInvite", {{"allianceType", 2}, {"allianceId", invitations.back()["allianceId"]}});
    EXPECT_EQ(Group(sven, ALLIANCE)["allianceInvites"].front()["allianceName"], "Owls4") << "moves up";
}

TEST_F(GroupsTest, OfTwoAnswersTheNewerOneCanBeTold) {
    std::int64_t last = 0;
    for (int time = 0; time < 3; ++time) {
        // The edition must rise from answer to answer even when nothing has changed and whichever
        // kind of group was asked for, so that a client can drop an answer that arrives late.
        for (const int type : {TEAM, FRIENDS_LIST, ALLIANCE}) {
            const std::int64_t edition = Group(mira, type)["edition"];
            EXPECT_GT(edition, last);
            last = edition;
        }
        Try(sven, "AllianceInvite", {{"allianceType", 1}, {"playerName", "Mira"}});
        const Json inbox = office.office.live.Read("messages/" + mira.uid);
        // Only Sven's first request is sure to bring Mira a new message, which must then be newer
        // than the answers before it. When he asks again, it is enough that the last message has
        // an edition.
        EXPECT_GT(inbox.back()["data"]["alliances"]["1"]["edition"], time == 0 ? last : 0);
    }
}

TEST_F(GroupsTest, WhoseRequestWasDismissedAsksInSilence) {
    const std::string id = Found(mira);
    const Json request{{"allianceType", 2}, {"allianceId", id}};
    const auto hasAsked = [&](const Player& player) {
        const Json reply = office.Call("AllianceListAlliances", {{"allianceType", 2}}, player.token);
        return reply.at("data").at("allianceList").at(0).at("hasAsked") == true;
    };
    EXPECT_FALSE(hasAsked(sven));
    Try(sven, "AllianceRequestMembership", request);
    EXPECT_TRUE(hasAsked(sven));
    Try(mira, "AllianceChangeMember", {{"allianceType", "2"}, {"memberStatus", "-1"}, {"userIdToModify", sven.uid}});
    // Sven's view does not change when Mira dismisses him, and his next request is answered like a
    // first one, but Mira no longer sees it.
    EXPECT_TRUE(hasAsked(sven)) << "as if there were no answer yet";
    EXPECT_EQ(Try(sven, "AllianceRequestMembership", request), "");
    EXPECT_EQ(Status(mira, sven, ALLIANCE), -1);
    // Nor can he use the id to get in by himself after that.
    Try(sven, "AllianceJoin", request);
    EXPECT_EQ(Status(sven, sven, ALLIANCE), -1);

    EXPECT_EQ(Try(mira, "AllianceInvite", {{"allianceType", 2}, {"playerName", "Sven"}}), "");
    EXPECT_EQ(Invitations(sven, ALLIANCE), 1U) << "an owner may think better of it";

    const Player yara = New("Yara");
    office.Call("SaveUserData", {{"mutedPlayerIds", {yara.uid}}}, mira.token);
    EXPECT_EQ(Try(yara, "AllianceRequestMembership", request), "");
    EXPECT_EQ(Status(mira, yara, ALLIANCE), -1);
}

TEST_F(GroupsTest, AMereInvitationTellsNothingOfWhenSomebodyPlays) {
    Found(mira);
    Try(mira, "AllianceInvite", {{"allianceType", 1}, {"playerName", "Sven"}});
    Try(mira, "AllianceInvite", {{"allianceType", 2}, {"playerName", "Sven"}});
    office.clock.Advance(60);
    Win(sven);
    for (const int type : {FRIENDS_LIST, ALLIANCE}) {
        // Makes sure that Sven is listed at all; without his entry the loop below would prove
        // nothing about him.
        ASSERT_EQ(Status(mira, sven, type), INVITED);
        const Json members = Group(mira, type)["allianceDoc"]["members"];
        for (const Json& member : members)
            EXPECT_EQ(member["timeWonToday"], 0) << type;
    }
}

TEST_F(GroupsTest, OwnersTakeADeclinedInvitationBackLikeAnyOther) {
    const std::string id = Found(mira);
    const Json invites{{"allianceType", 2}, {"playerName", "Sven"}};
    const Json takesBack{{"allianceType", "2"}, {"memberStatus", "-1"}, {"userIdToModify", sven.uid}};
    Try(mira, "AllianceInvite", invites);
    Try(sven, "AllianceRemoveInvite", {{"allianceType", 2}, {"allianceId", id}});
    EXPECT_EQ(Status(mira, sven, ALLIANCE), INVITED) << "declining is told to nobody";
    EXPECT_EQ(Try(mira, "AllianceChangeMember", takesBack), "");
    EXPECT_EQ(Status(mira, sven, ALLIANCE), -1);
    // The second invitation looks to Mira like any other, though Sven, who declined the first, is
    // not shown it.
    EXPECT_EQ(Try(mira, "AllianceInvite", invites), "");
    EXPECT_EQ(Status(mira, sven, ALLIANCE), INVITED);
    EXPECT_EQ(Invitations(sven, ALLIANCE), 0U);

    Try(mira, "AllianceChangeMember", takesBack);
    EXPECT_EQ(Try(sven, "AllianceJoin", {{"allianceType", 2}, {"allianceId", id}}), "NotFound");
    // Declining binds the owner's invitations and not Sven himself: he may still ask to join, and
    // Mira sees that.
    Try(sven, "AllianceRequestMembership", {{"allianceType", 2}, {"allianceId", id}});
    EXPECT_EQ(Status(mira, sven, ALLIANCE), REQUESTED);
}

TEST_F(GroupsTest, WinsOfYesterdayPayOnceADayAndNotToNewcomers) {
    const std::string id = Found(mira);
    const Json collect{{"allianceType", 2}};
    Win(mira);
    // A victory pays on the day after it, so there is nothing to collect yet.
    EXPECT_EQ(Try(mira, "AllianceCollectReward", collect), "NotNow");
    LetDaysPass(1);
    // Sven joins only today and so had no part in yesterday, although the alliance did.
    Try(sven, "AllianceRequestMembership", {{"allianceType", 2}, {"allianceId", id}});
    Try(mira, "AllianceChangeMember", {{"allianceType", "2"}, {"memberStatus", 1}, {"userIdToModify", sven.uid}});
    EXPECT_EQ(Try(sven, "AllianceCollectReward", collect), "NotNow");
    // Midnight of the present day in seconds: the division drops the part of the day that has
    // passed, and a day has MS_PER_DAY / 1000 = 86400 seconds.
    const std::int64_t today = office.clock.UtcMilliseconds() / MS_PER_DAY * (MS_PER_DAY / 1000);
    // A collect time of today or later tells the client that today's reward is gone, so it shows
    // Sven nothing that would then be refused.
    EXPECT_GE(Group(sven, ALLIANCE)["allianceData"]["allianceCollectTime"], today) << "and nothing is offered to him";
    EXPECT_LT(Group(mira, ALLIANCE)["allianceData"]["allianceCollectTime"], today);
    const Json reply = office.Call("AllianceCollectReward", collect, mira.token);
    ASSERT_EQ(reply["result"], "success");
    EXPECT_EQ(reply["data"]["serverResponses"]["responses"].size(), 1U);
    EXPECT_EQ(Try(mira, "AllianceCollectReward", collect), "NotNow");
}

TEST_F(GroupsTest, AClockThatWasAYearAheadClosesNoAlliance) {
    constexpr std::int64_t YEAR = 365 * MS_PER_DAY;
    LetDaysPass(10);  // and the seasons have begun: a clock from before them corrects nothing
    Found(mira);
    office.office.Do([&] {
        Account account = office.office.accounts.Load(mira.uid);
        account.notes["allianceCollectTime"] = (office.clock.UtcMilliseconds() + YEAR) / 1000;
        office.office.accounts.Save(account);
        // A negative age moves the day of joining a year into the future. Together with the
        // collect time above, which is kept in seconds, this is what a clock a year ahead would
        // have left behind.
        office.office.alliances.LetMembershipAge(mira.uid, -YEAR);
    });
    LetDaysPass(1);
    // One load with the right clock has to mend both times. After that a victory and a night are
    // enough to collect, as for anybody else.
    office.Call("LoadUserData", Json::object(), mira.token);
    Win(mira);
    LetDaysPass(1);
    EXPECT_EQ(Try(mira, "AllianceCollectReward", {{"allianceType", ALLIANCE}}), "");
}

TEST_F(GroupsTest, AWrongClockPassesNoAllianceOnAndCostsNoReward) {
    LetDaysPass(10);
    const std::string id = Found(mira);
    Try(sven, "AllianceRequestMembership", {{"allianceType", 2}, {"allianceId", id}});
    Try(mira, "AllianceChangeMember", {{"allianceType", "2"}, {"memberStatus", 1}, {"userIdToModify", sven.uid}});
    LetDaysPass(5);
    const auto play = [this](const Player& player) { office.Call("LoadUserData", Json::object(), player.token); };
    play(mira);
    Win(mira);
    LetDaysPass(1);
    // Three days back, and forty days and eleven years ahead. Forty days are more than the absence
    // that costs an owner the alliance in AnAllianceIsLedByWhoStillPlays.
    for (const double days : {-3.0, 40.0, 4000.0}) {
        MoveHands(office.clock, days);
        office.office.DoOncePerSecond();
        // Sven is the first to play under the wrong clock, so Mira looks as if she had been away
        // for long while he is there. This is the moment at which the alliance could pass to him.
        play(sven);
        office.office.DoOncePerSecond();
        EXPECT_EQ(Status(sven, mira, ALLIANCE), OWNER) << days;
        play(mira);
        // Won on a day that is not the real one, so it must not count when the clock is right
        // again.
        Win(sven);
        MoveHands(office.clock, -days);
        office.office.DoOncePerSecond();
    }
    play(mira);
    // Five keys for each member who won yesterday, and that was Mira alone.
    EXPECT_EQ(office.Call("AllianceCollectReward", {{"allianceType", 2}}, mira.token)["data"]["keysGained"], 5);
}

TEST_F(GroupsTest, DevelopersCollectOnTheirFirstDay) {
    const Json ours{{"allianceType", ALLIANCE}};
    Found(mira);
    EXPECT_EQ(Try(mira, "AllianceCollectReward", ours), "NotNow");
    office.office.isForDevelopers = true;
    // After this the reward can be collected on the day of founding, which was refused just
    // before.
    EXPECT_EQ(Try(mira, "AllianceCheat", ours), "");
    EXPECT_EQ(Try(mira, "AllianceCollectReward", ours), "");
}

TEST_F(GroupsTest, WhoeverWonYesterdayCountsOnceHoweverOften) {
    const std::string id = Found(mira);
    Try(sven, "AllianceRequestMembership", {{"allianceType", 2}, {"allianceId", id}});
    Try(mira, "AllianceChangeMember", {{"allianceType", "2"}, {"memberStatus", 1}, {"userIdToModify", sven.uid}});
    // Mira wins twice and Sven once, which makes two winners of five keys each: 10 and not 15.
    for (const Player* winner : {&mira, &mira, &sven}) {
        office.clock.Advance(100);
        Win(*winner);
    }
    LetDaysPass(1);
    Win(mira);  // which is for tomorrow
    EXPECT_EQ(office.Call("AllianceCollectReward", {{"allianceType", 2}}, mira.token)["data"]["keysGained"], 10);
}

TEST_F(GroupsTest, MembersAreAskedToEarnRewardsTogether) {
    constexpr const char* QUEST = "fire1Paid10";
    const auto questsOf = [this](const Player& player) {
        // The function returns a copy, since auto drops the reference into the reply, which is
        // gone after this line.
        return office.Call("LoadUserData", Json::object(), player.token)["data"]["questGroups"]["fire1Paid"];
    };
    const auto isEverAsked = [&](const Player& player) {
        for (int deal = 0; deal < 50; ++deal) {
            office.office.Do([&] {
                Account account = office.office.accounts.Load(player.uid);
                // Without the record of rounds the next load deals new quests, so fifty different
                // days need not pass.
                account.notes["questRounds"] = Json::object();
                office.office.accounts.Save(account);
            });
            // Stops as soon as the quest is dealt and so leaves it active, which the end of the
            // test relies on.
            if (questsOf(player)["activeQuests"].contains(QUEST)) return true;
        }
        return false;
    };
    Found(mira);
    LetDaysPass(7);
    // Sven is in no alliance and could never fulfil it, so it must not turn up in fifty deals.
    EXPECT_FALSE(isEverAsked(sven));
    ASSERT_TRUE(isEverAsked(mira));
    Win(mira);
    LetDaysPass(1);
    // The quest counts collecting and not winning: the victory of the day before only makes this
    // possible.
    EXPECT_EQ(Try(mira, "AllianceCollectReward", {{"allianceType", ALLIANCE}}), "");
    EXPECT_EQ(questsOf(mira)["activeQuests"][QUEST]["progressValue"], 1);
}

}  // namespace
}  // namespace zandrel
