/*
 * Plays chat through the requests a game sends: players push messages to a channel's path, listen
 * to a window of its last lines and read the news that arrives. The fixture shares one backend and
 * clock between Mira and Sven. Befriend opens their channel and sets the path, so it comes before
 * anything is said there, unless a test sets the path of a match itself. From there the tests look
 * at who may write and read, what is kept of a message and for how long, and how bans and reports
 * work, also when the clock was wrong.
 */
#include <gtest/gtest.h>

#include "LiveClient.h"
#include "MoveHands.h"
#include "backend/Times.h"
#include "backend/live/Chat.h"
#include "backend/matches/MatchBooks.h"

namespace zandrel {
namespace {

/// Who writes and listens in the chat.
struct Talker : LiveClient {
    // An age of 0 is not saved at all, which leaves a player whose age the backend does not know.
    Talker(TestOffice& theBackend, const std::string& name, int age = 20) : LiveClient(theBackend, name) {
        if (age > 0) backend.Call("SaveUserData", {{"age", age}}, token);
    }
    Reply Say(const std::string& path, const std::string& message) {
        // Time and sender are false on purpose: the backend has to put its own in their place, or
        // anybody could write as somebody else.
        const Json forged{{"message", message},
                          {"messageType", "Text"},
                          {"timestamp", 1},
                          {"senderId", "somebody"},
                          {"senderUsername", "King"}};
        return backend.Post("/database/push", {{"path", path}, {"value", forged}}, token);
    }
    // The known keys are the records the game still has from before. Those inside the window are
    // not sent again, and those that have left it are reported as removed.
    void ListenToChat(int id, const std::string& path, int limit, const Json& known = Json::array()) {
        EXPECT_EQ(Post("listen", {{"client", "client"},
                                  {"id", id},
                                  {"path", path},
                                  {"kind", "children"},
                                  {"limit", limit},
                                  {"known", known}}),
                  200);
    }
    /// What was said, with a "-" before what has left the window; "refused" for a closed door.
    std::string Heard() {
        std::string heard;
        for (const Json& news : News()) {
            if (news["event"] == "added") heard += news["value"]["message"].get<std::string>() + ' ';
            if (news["event"] == "removed") heard += "- ";
            if (news["event"] == "refused") heard += "refused ";
        }
        return heard;
    }
};

struct BackendChatTest : testing::Test {
    // Sets the path as well. The messages that the new friendship caused are taken away, so that a
    // test sees only what comes later.
    void Befriend(Talker& one, Talker& other) {
        backend.office.Do([&] {
            backend.office.friendships.Ask(one.uid, other.uid);
            backend.office.friendships.Accept(other.uid, one.uid);
        });
        for (Talker* friendly : {&one, &other})
            friendly->TakeMessages();
        // The smaller id goes first, so both friends arrive at the same channel whoever is named
        // first.
        const auto [first, second] = std::minmax(one.uid, other.uid);
        path = "chat/Friend/" + first.substr(0, 15) + "_" + second.substr(0, 15);
    }

    // Tokens do not last for days, so both get new ones. Other talkers that a test makes are not
    // renewed here.
    void PassDays(int days) {
        backend.PassDays(days);
        mira.RenewToken();
        sven.RenewToken();
    }

    // Stands before the talkers because members are built in this order and both sign in to it
    // while they are built.
    TestOffice backend;
    Talker mira{backend, "Mira"};
    Talker sven{backend, "Sven"};
    std::string path;
};

TEST_F(BackendChatTest, FriendsReadEachOtherAndWhoWroteIsTrue) {
    Befriend(mira, sven);
    sven.ListenToChat(1, path, 2);
    EXPECT_EQ(mira.Say(path, " one\n\ttwo ").status, 200);
    const std::vector<Json> news = sven.News();
    ASSERT_EQ(news.size(), 1U);
    const Json record = news[0]["value"];
    // The line break and the tab each become a blank, hence two in the middle, and the blanks at
    // both ends are cut off.
    EXPECT_EQ(record["message"], "one  two");
    EXPECT_EQ(record["senderId"], mira.uid);
    EXPECT_EQ(record["senderUsername"], "Mira");
    EXPECT_EQ(record["timestamp"], backend.clock.GetUnixTime());

    mira.Say(path, "2");
    mira.Say(path, "3");
    // "2" still fits beside the first line; "3" is added and pushes the first one out, which gives
    // the single "-".
    EXPECT_EQ(sven.Heard(), "2 3 - ") << "the window has two lines";
    // After a break, with one line that is known and one that is gone.
    const Json channel = backend.office.live.Read(path);
    // The keys sort in the order of writing, so these are the first two records. The first has
    // left the window and is removed, the second is known and stays silent, and only "3" is new.
    sven.ListenToChat(1, path, 2, {channel.begin().key(), std::next(channel.begin()).key()});
    EXPECT_EQ(sven.Heard(), "3 - ");

    // The end of a friendship closes the channel for writing as well as for new listeners, though
    // its records are still there.
    backend.office.Do([&] { backend.office.friendships.Remove(mira.uid, sven.uid); });
    EXPECT_EQ(mira.Say(path, "Still there?").status, 403);
    sven.ListenToChat(2, path, 2);
    EXPECT_EQ(sven.Heard(), "refused ");
}

TEST_F(BackendChatTest, IsClosedToWhoDoesNotBelongThere) {
    // Each of these lacks just one thing: the years, a known age, a name, or the admission to the
    // match. So each refusal has its own cause.
    Talker child(backend, "Kim", 12);
    Talker ageless(backend, "Ono", 0);
    Talker nameless(backend, "");
    Talker stranger(backend, "Eve");
    const Room room{.id = "room", .creationTime = 1234};
    // Made of the room's id and its creation time, as in the room above.
    path = "chat/Game/room-1234";
    for (const Talker* player : {&mira, &child, &ageless, &nameless})
        backend.office.Do([&] { AdmitToMatchChat(backend.office, player->uid, room); });
    for (Talker* player : {&child, &ageless, &nameless, &stranger}) {
        EXPECT_EQ(player->Say(path, "Hello").status, 403);
        player->ListenToChat(1, path, 50);
        EXPECT_EQ(player->Heard(), "refused ");
    }
    EXPECT_EQ(mira.Say(path, "Hello").status, 200);
    // The refusal was already read above. A new message in the channel must not repeat it.
    EXPECT_EQ(nameless.Heard(), "") << "told once";
    nameless.Call("SaveUserData", {{"userName", "Noor"}});
    EXPECT_EQ(mira.Say(path, "Again").status, 200);
    // Listening that was refused is not lost: once there is a name, the window opens without a new
    // request and also brings the "Hello" from before.
    EXPECT_EQ(nameless.Heard(), "Hello Again ");
    // No creation time, no channel, an empty name, an unknown kind, and a path below a channel.
    for (const char* wrong : {"chat/Game/room", "chat/Game", "chat/Team/", "chat/None/x", "chat/Game/room-1234/x"})
        EXPECT_NE(mira.Say(wrong, "Hello").status, 200) << wrong;
    // Records come into being by push alone, where the sender is filled in; a plain set would get
    // round that.
    EXPECT_EQ(mira.Post("set", {{"path", path + "/key"}, {"value", {{"message", "forged"}}}}), 403);

    PassDays(2);
    EXPECT_EQ(mira.Say(path, "Hello").status, 403);
    // The records of the match are deleted too, not merely closed.
    EXPECT_TRUE(backend.office.live.Read(path).is_null());
}

TEST_F(BackendChatTest, HoldsBackWhoWritesTooMuchAndForgets) {
    Befriend(mira, sven);
    int written = 0;
    // The clock stands still meanwhile, so all ten fall into the same moment and only five get
    // through.
    for (int number = 0; number < 10; ++number)
        written += mira.Say(path, "Buy this!").status == 200 ? 1 : 0;
    EXPECT_EQ(written, 5);
    for (int number = 0; number < 510; ++number) {
        // One message a second is slow enough to pass each time.
        backend.clock.Advance(1);
        EXPECT_EQ(mira.Say(path, std::to_string(number)).status, 200);
    }
    // 5 and 510 make 515 messages, of which the oldest 15 have gone.
    EXPECT_EQ(backend.office.live.Read(path).size(), 500U);
    PassDays(31);
    EXPECT_TRUE(backend.office.live.Read(path).is_null());

    sven.Say(path, "Mine");
    mira.Say(path, "Yours");
    // Her messages go with her account, while those of the other stay in the same channel.
    mira.Call("DeleteCurrentUserData", Json::object());
    const Json left = backend.office.live.Read(path);
    ASSERT_EQ(left.size(), 1U);
    EXPECT_EQ(left.begin().value()["senderId"], sven.uid);
}

TEST_F(BackendChatTest, NobodyShortensTheirBanOrBansOthers) {
    Befriend(mira, sven);
    // It is always Mira who asks, whoever is named. A duration of 0 asks for the ban to be lifted.
    const auto ban = [&](const std::string& name, int days) {
        return mira.Call("SetUserChatBan", {{"durationSeconds", days * 86'400}, {"userName", name}, {"reason", ""}});
    };
    EXPECT_EQ(ban("Sven", 1)["result"], "ERROR");
    const std::int64_t now = backend.clock.GetUnixTime();
    // The lower-case name still finds herself. Of the 30 days asked for, 7 remain, as the end of
    // the ban below shows.
    const Json reply = ban("mira", 30);
    const Json state = reply["data"]["serverResponses"]["responses"][0]["updateUserState"];
    EXPECT_EQ(state["path"], "banState");
    // The value is JSON inside a string and has to be parsed once more.
    EXPECT_EQ(Json::parse(state["value"].get<std::string>())["chatBanExpirationSeconds"], now + 7 * 86'400);
    // Would end the ban if players could shorten their own; the refusal below shows that it did
    // not.
    ban("Mira", 0);
    EXPECT_EQ(mira.Say(path, "Free?").status, 403);
    // The ban must also reach the details with which a player enters a match, not only the
    // channels here.
    const auto isMute = [&](const Talker& player) {
        return backend.office.Do([&] { return IdentifyForMatch(backend.office, player.uid, {}).details.chatBan; });
    };
    EXPECT_TRUE(isMute(mira));
    EXPECT_FALSE(isMute(sven));
    PassDays(7);
    EXPECT_EQ(mira.Say(path, "Free!").status, 200);

    // From here on Mira may ban others and lift their bans again.
    backend.office.isForDevelopers = true;
    sven.TakeMessages();  // one came each midnight
    EXPECT_EQ(ban("Sven", 1)["result"], "success");
    EXPECT_EQ(sven.TakeMessages(), std::vector<std::string>{"UpdateUserState"});
    EXPECT_EQ(sven.Say(path, "Free?").status, 403);
    ban("Sven", 0);
    EXPECT_EQ(sven.Say(path, "Free!").status, 200);
}

TEST_F(BackendChatTest, ABanThatBeganWhileTheClockWasAheadLastsNoLonger) {
    Befriend(mira, sven);
    PassDays(10);  // and the seasons have begun
    MoveHands(backend.clock, 400);
    mira.Call("SetUserChatBan", {{"durationSeconds", 86'400}, {"userName", "Mira"}, {"reason", ""}});
    MoveHands(backend.clock, -400);
    // The ban was set to end 401 days from now. The backend moves that end once the clock is right
    // and has to tell the game, which was given the old one.
    const Json news = mira.Call("LoadUserData", {{"isInitial", false}})["data"]["serverResponses"]["responses"];
    const auto told = std::ranges::find_if(news, [](const Json& change) { return change.contains("updateUserState"); });
    ASSERT_NE(told, news.end()) << "her game still believes in the old ban";
    EXPECT_EQ(mira.Say(path, "Free?").status, 403);
    PassDays(1);
    // One day after the correction the ban is over, as long as was asked for.
    EXPECT_EQ(mira.Say(path, "Free!").status, 200);
}

// With the clock 400 days ahead "before" looks older than the channel keeps anything, yet it must
// survive. What was written then must neither stay behind "after" nor carry a time that is still
// to come.
TEST_F(BackendChatTest, AClockThatWasFarAheadTakesNothingAwayAndPutsNothingLast) {
    Befriend(mira, sven);
    PassDays(5);
    mira.Say(path, "before");
    for (const char* words : {"ahead", "far ahead"}) {
        MoveHands(backend.clock, 400);
        backend.clock.Advance(60);
        // Lets the backend do its regular work while the clock is wrong, which is when it could
        // delete too much.
        backend.office.DoOncePerSecond();
        sven.Say(path, words);
        MoveHands(backend.clock, -400);
        backend.clock.Advance(60);
        backend.office.DoOncePerSecond();
    }
    mira.Say(path, "after");
    std::vector<std::string> said;
    // Goes through the records by key, so this also checks that the keys sort in the order of
    // speaking.
    for (const Json& record : backend.office.live.Read(path)) {
        said.push_back(record["message"]);
        EXPECT_LE(record["timestamp"], backend.clock.GetUnixTime());
    }
    EXPECT_EQ(said, (std::vector<std::string>{"before", "ahead", "far ahead", "after"}));
}

TEST_F(BackendChatTest, ReportsKeepWhatWasSaidBefore) {
    Befriend(mira, sven);
    for (int number = 0; number < 12; ++number) {
        mira.Say(path, std::to_string(number));
        // Keeps the twelve messages below the limit on writing too much.
        backend.clock.Advance(1);
    }
    // The reply to a push names the key of the new record, by which a report refers to it.
    const std::string key = Json::parse(mira.Say(path, "Rude").body)["key"];
    const auto report = [&](Talker& reporter, const std::string& channel, const std::string& record) {
        return reporter.Call("ReportChatMessage",
                             {{"chatDatas", {{{"chatPath", channel}, {"key", record}}}}})["result"];
    };
    Talker stranger(backend, "Eve");
    EXPECT_EQ(report(stranger, path, key), "ERROR");
    EXPECT_EQ(report(mira, path, key), "ERROR") << "oneself";
    EXPECT_EQ(report(sven, path, "x"), "ERROR");
    EXPECT_EQ(report(sven, path, key), "success");
    const auto reports = backend.office.store.Run("SELECT content FROM reports");
    // The three refused reports have left nothing in the store.
    ASSERT_EQ(reports.size(), 1U);
    const Json quote = Json::parse(reports[0].Text(0))[0];
    EXPECT_EQ(quote["reported"], mira.uid);
    // The reported record and the ten before it: of "0" to "11" and "Rude" that is "2" to "11" and
    // then "Rude".
    ASSERT_EQ(quote["records"].size(), 11U);
    EXPECT_EQ(quote["records"][0]["message"], "2");
    EXPECT_EQ(quote["records"][10]["message"], "Rude");

    Json all = Json::array();
    const Json channel = backend.office.live.Read(path);
    for (const auto& [record, value] : channel.items())
        all.push_back({{"chatPath", path}, {"key", record}});
    EXPECT_EQ(sven.Call("ReportChatMessage", {{"chatDatas", all}})["result"], "success") << "also who never stops";
}

// What turns the direction of writing or cannot be seen is dropped, and of six marks piled on one
// letter three stay. The joiner between two emoji is invisible too but remains, since it makes one
// picture of them.
TEST_F(BackendChatTest, NothingHidesInWhatIsSaid) {
    Befriend(mira, sven);
    const struct {
        const char* said;
        const char* kept;
    } cases[] = {{"one\ntwo", "one two"},
                 {"a\u202Edcb\u200B\u00ADe", "adcbe"},
                 {"Z\u0300\u0301\u0302\u0303\u0304\u0305", "Z\u0300\u0301\u0302"},
                 {"\U0001F469\u200D\U0001F33E", "\U0001F469\u200D\U0001F33E"}};
    for (const auto& [said, kept] : cases) {
        const std::string key = Json::parse(mira.Say(path, said).body)["key"];
        EXPECT_EQ(backend.office.live.Read(path + "/" + key)["message"], kept);
    }
}

TEST_F(BackendChatTest, ViewTimesAreThoseOfOwnChannelsAndNeverAhead) {
    Befriend(mira, sven);
    const std::int64_t now = backend.clock.GetUnixTime();
    const auto save = [&](const Json& times, const Json& gone) {
        mira.Call("UpdateChatViewTimes", {{"newChatViewTimes", times}, {"chatViewTimePathsToRemove", gone}});
        return mira.Call("LoadUserData", {{"isInitial", false}})["data"]["chatViewTimes"];
    };
    // A time 100 seconds ahead is cut to now, and the team's channel, to which she does not
    // belong, is left out.
    EXPECT_EQ(save({{path, now + 100}, {"chat/Team/other", 5}}, Json::array()), (Json{{path, now}}));
    EXPECT_EQ(save(Json::object(), {path}), Json::object());
}

}  // namespace
}  // namespace zandrel
