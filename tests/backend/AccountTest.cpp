/*
 * Puts the backend through the requests of a client: signing in, saving and loading an account,
 * names, reports and the results of matches. A test usually makes a TestOffice, takes a token from
 * NewUser or SignIn, changes something with Call and reads it back with LoadUserData, because a
 * reply alone does not show what was kept. Where time matters, the test moves backend.clock
 * itself. Where no request shows the outcome, it looks into the store with SQL.
 */
#include <gmock/gmock.h>
#include <unicode/locid.h>

#include "MoveHands.h"
#include "TemporaryFolder.h"
#include "TestOffice.h"
#include "schema/DateText.h"

namespace zandrel {
namespace {

using testing::HasSubstr;

// Only for refused calls: at() throws if the reply has no error, while an error without a message
// gives "".
std::string MessageOf(const Json& reply) {
    return reply.at("error").value("message", "");
}

TEST(AccountTest, ANewPlayerOwnsWhatTheLobbyNeeds) {
    TestOffice backend;
    const Json reply = backend.Call("LoadUserData", {{"isInitial", true}}, backend.NewUser());
    const Json& document = reply.at("data");
    EXPECT_EQ(document["coins"], 200);
    EXPECT_EQ(document["unlockedCharacters"].size(), 3);
    EXPECT_GE(document["upgradePoints"].size(), 13) << "with ten abilities";
    EXPECT_FALSE(document.contains("userName"));
    // Each response is an object whose first key names the change. Counting by that key leaves
    // their order open, and a change that did not come counts as 0.
    std::map<std::string, int> changes;
    for (const Json& response : document["serverResponses"]["responses"])
        ++changes[response.begin().key()];
    EXPECT_EQ(changes["updateUserState"], 1);
    EXPECT_EQ(changes["updateABConfig"], 1);
    EXPECT_GE(changes["updateCurrency"], 4);
}

TEST(AccountTest, TheSameAccountComesBackWithItsToken) {
    // Declared before both backends, so that the folder outlasts them.
    const TemporaryFolder folder;
    Json session;
    {
        // The inner block ends the first backend before the second opens the same tables, as a
        // restart would.
        TestOffice backend(folder / "tables");
        session = backend.SignIn("signInAnonymously");
        backend.Call("SaveUserData", {{"userName", "Alva"}, {"flags", {"hasSeenGuardiansList"}}}, session["idToken"]);
    }
    TestOffice backend(folder / "tables");
    // The idToken does not outlast the restart but the refreshToken does, so a client gets back in
    // without signing in anew.
    EXPECT_EQ(backend.Call("LoadUserData", {{"isInitial", true}}, session["idToken"])["status"], 401);
    const Json renewed = backend.SignIn("refresh", {{"refreshToken", session["refreshToken"]}});
    EXPECT_EQ(renewed["user"], session["user"]);
    const Json document = backend.Call("LoadUserData", {{"isInitial", true}}, renewed["idToken"])["data"];
    EXPECT_EQ(document["userName"], "Alva");
    EXPECT_EQ(document["flags"], Json{"hasSeenGuardiansList"});
}

TEST(AccountTest, OnlyDevelopersMakeMoney) {
    TestOffice backend;
    const std::string token = backend.NewUser();
    // Both are functions so that the same request can be sent before and after the switch;
    // isForDevelopers is then the one difference between the two answers.
    const auto ask = [&] { return backend.Call("AdminSetCurrency", {{"coins", 5000}}, token); };
    const auto coins = [&] { return backend.Call("LoadUserData", {{"isInitial", false}}, token)["data"]["coins"]; };
    EXPECT_EQ(MessageOf(ask()), "Backend/NotAllowed");
    EXPECT_EQ(coins(), 200);
    backend.office.isForDevelopers = true;
    ask();
    EXPECT_EQ(coins(), 5000);
}

TEST(AccountTest, DevelopersOnThisMachineChangeAllAccounts) {
    TestOffice backend;
    backend.office.isForDevelopers = true;
    const std::string token = backend.NewUser();
    const Json other = backend.SignIn("signInAnonymously");
    const Json uid = other["user"]["userID"];
    const auto load = [&] { return backend.Call("LoadUserData", {{"isInitial", false}}, other["idToken"])["data"]; };
    backend.Call("SaveUserData", {{"userName", "Bruno"}}, other["idToken"]);
    backend.Call("SaveUserData", {{"userName", "Alva"}}, token);

    backend.Call("AdminSetCurrency", {{"coins", 77}}, token);
    backend.Call("TestAddMetaXP", {{"experience", 5000}}, token);
    // Copies from the caller to the account named. Coins and experience go over, but the name
    // stays Bruno, since a name belongs to one account at a time.
    EXPECT_EQ(backend.Call("AdminCopyUser", {{"userIDTo", uid}}, token)["result"], "success");
    EXPECT_EQ(load()["coins"], 77);
    EXPECT_EQ(load()["metaXP"], 5000);
    EXPECT_EQ(load()["userName"], "Bruno");
    EXPECT_EQ(MessageOf(backend.Call("AdminDeleteUser", {{"userId", "nobody"}}, token)), "Backend/NotFound");
    backend.Call("AdminDeleteUser", {{"userId", uid}}, token);
    // The account's token was good until now; with the account gone, the answer is 401.
    EXPECT_EQ(backend.Call("LoadUserData", {{"isInitial", false}}, other["idToken"])["status"], 401);

    // Whoever is in the same network is no developer.
    const Json body{{"data", {{"coins", 5}}}};
    // Goes past Call to set the sender. The token is the same and isForDevelopers is still on, so
    // the refusal comes from isLocal alone.
    const Reply reply = backend.office.Answer({.path = "/GameFunction/AdminSetCurrency",
                                               .body = body.dump(),
                                               .idToken = token,
                                               .sender = "192.168.1.7",
                                               .isLocal = false});
    EXPECT_EQ(MessageOf(Json::parse(reply.body).at("result")), "Backend/NotAllowed");
}

TEST(AccountTest, RegistrationKeepsTheProgress) {
    TestOffice backend;
    const Json anonymous = backend.SignIn("signInAnonymously");
    backend.Call("SaveUserData", {{"userName", "Alva"}}, anonymous["idToken"]);
    const Json login{{"email", "alva@example.org"}, {"password", "correct horse"}};
    // The token says which account gets the address and password. The userID has to stay the same,
    // because the progress hangs on it.
    const Json linked = backend.SignIn("link", login, anonymous["idToken"]);
    EXPECT_EQ(linked["user"]["userID"], anonymous["user"]["userID"]);
    EXPECT_EQ(linked["user"]["isAnonymous"], false);

    // Written with other capitals than at registration: case does not matter in an address.
    const Json again = backend.SignIn("signIn", {{"email", "Alva@Example.org"}, {"password", "correct horse"}});
    EXPECT_EQ(backend.Call("LoadUserData", {{"isInitial", false}}, again["idToken"])["data"]["userName"], "Alva");
    EXPECT_FALSE(backend.logger.Contains("correct horse"));
}

TEST(AccountTest, SignInSaysWhatIsWrong) {
    TestOffice backend;
    backend.SignIn("createUser", {{"email", "alva@example.org"}, {"password", "correct horse"}});
    // Each reason has its own code: 4 for a wrong password, 3 for an unknown address, 8 for one
    // already taken, 1 for something that is no address, 2 for a password that is too short, 5 for
    // an unknown refreshToken. The password слово has 5 letters but 10 bytes, so letters are what
    // counts. A password reset is answered with 9 even for an address that exists.
    const struct {
        const char* operation;
        Json body;
        int code;
    } cases[] = {
        {"signIn", {{"email", "alva@example.org"}, {"password", "wrong horse"}}, 4},
        {"signIn", {{"email", "nobody@example.org"}, {"password", "correct horse"}}, 3},
        {"createUser", {{"email", "ALVA@example.org"}, {"password", "correct horse"}}, 8},
        {"createUser", {{"email", "no address"}, {"password", "correct horse"}}, 1},
        {"createUser", {{"email", "new@example.org"}, {"password", "short"}}, 2},
        {"createUser", {{"email", "new@example.org"}, {"password", "слово"}}, 2},
        {"refresh", {{"refreshToken", "anything"}}, 5},
        {"sendPasswordReset", {{"email", "alva@example.org"}}, 9},
    };
    for (const auto& [operation, body, code] : cases)
        EXPECT_EQ(backend.SignIn(operation, body)["error"]["code"], code) << operation << body;
}

TEST(AccountTest, TokensRunOut) {
    TestOffice backend;
    const Json session = backend.SignIn("signInAnonymously");
    // An hour and a second: the idToken has run out by then, but the refreshToken still brings a
    // new one.
    backend.clock.Advance(3601);
    EXPECT_EQ(backend.Call("LoadUserData", {{"isInitial", false}}, session["idToken"])["status"], 401);
    EXPECT_TRUE(backend.SignIn("refresh", {{"refreshToken", session["refreshToken"]}}).contains("idToken"));
}

TEST(AccountTest, SessionsOfMembersEndByDaysOnWhichTheBackendRan) {
    TestOffice backend;
    const Json member = backend.SignIn("createUser", {{"email", "alva@example.org"}, {"password", "correct horse"}});
    const Json guest = backend.SignIn("signInAnonymously");
    // Asking is not without effect: a successful refresh counts as use and starts the member's
    // days anew. That is why 87 and then 89 days pass, although they make 176 together.
    const auto isKnown = [&](const Json& session) {
        return backend.SignIn("refresh", {{"refreshToken", session["refreshToken"]}}).contains("idToken");
    };
    // Advances in steps and lets the backend do its regular work after each, as the days are
    // counted there and not from the difference of two dates.
    const auto run = [&](int times, double days) {
        for (int time = 0; time < times; ++time) {
            backend.clock.Advance(days * 86400);
            backend.office.DoOncePerSecond();
        }
    };
    // The clock leaps 4000 days ahead and back, as a wrongly set one does. Even if each leap
    // counts as a day, 2 + 87 = 89 stays below the 90 that end a session.
    run(1, 4000);
    run(1, -4000);
    run(87, 1);
    EXPECT_TRUE(isKnown(member)) << "which counts as using it";
    run(89, 1);
    EXPECT_TRUE(isKnown(member));
    run(90, 1);
    EXPECT_FALSE(isKnown(member));
    // The guest has not come back in all these 268 steps. Without a password there is no other way
    // into that account, so its session must not end.
    EXPECT_TRUE(isKnown(guest));
}

TEST(AccountTest, WhoHasAnAddressIsFoundByNameToo) {
    TestOffice backend;
    const Json login{{"email", "alva@example.org"}, {"password", "correct horse"}};
    const Json member = backend.SignIn("createUser", login);
    backend.Call("SaveUserData", {{"userName", "Alva"}}, member["idToken"]);
    backend.Call("SaveUserData", {{"userName", "Mira"}}, backend.NewUser());
    // A name takes the place of the address by standing in front of @players.invalid. The ending
    // .invalid is reserved, so it never meets a real address.
    const auto signIn = [&](const char* name) {
        return backend.SignIn("signIn",
                              {{"email", std::string(name) + "@players.invalid"}, {"password", "correct horse"}});
    };
    EXPECT_EQ(signIn("alva")["user"]["userID"], member["user"]["userID"]);
    EXPECT_EQ(signIn("Mira")["error"]["code"], 3) << "a guest, who has no password";
}

TEST(AccountTest, SignOutAndDeletionDoWhatTheySay) {
    TestOffice backend;
    const Json session = backend.SignIn("signInAnonymously");
    const std::string token = session["idToken"];
    backend.Call("SaveUserData", {{"userName", "Alva"}}, token);
    // Empties the account but keeps it: the token still works and the name is gone. Only
    // deleteUser below ends both the idToken and the refreshToken.
    backend.Call("DeleteCurrentUserData", Json::object(), token);
    EXPECT_FALSE(backend.Call("LoadUserData", {{"isInitial", false}}, token)["data"].contains("userName"));
    backend.SignIn("deleteUser", Json::object(), token);
    EXPECT_EQ(backend.Call("LoadUserData", {{"isInitial", false}}, token)["status"], 401);
    EXPECT_EQ(backend.SignIn("refresh", {{"refreshToken", session["refreshToken"]}})["error"]["code"], 5);
}

TEST(AccountTest, NamesAreUniqueAndPlain) {
    TestOffice backend;
    const std::string first = backend.NewUser();
    const std::string second = backend.NewUser();
    ASSERT_EQ(backend.Call("SaveUserData", {{"userName", "Łucja7"}}, first)["result"], "success");
    // łucja7 shows that capitals are matched beyond ASCII too. The others are refused for
    // themselves: one letter, 19 letters, a blank, angle brackets, reserved or rude words, and
    // U+3164, a letter that is shown as a blank.
    const struct {
        const char* name;
        const char* message;
    } cases[] = {{"łucja7", "Backend/NameTaken"},           {"demomode", "Backend/NameNotAllowed"},
                 {"A", "Backend/NameNotAllowed"},           {"with space", "Backend/NameNotAllowed"},
                 {"a<b>", "Backend/NameNotAllowed"},        {"abcdefghijklmnopqrs", "Backend/NameNotAllowed"},
                 {"BigArse99", "Backend/NameNotAllowed"},   {"DieNutte", "Backend/NameNotAllowed"},
                 {"moderator", "Backend/NameNotAllowed"},   {"Luc\u3164ja", "Backend/NameNotAllowed"},
                 {"\u3164\u3164", "Backend/NameNotAllowed"}};
    for (const auto& [name, message] : cases)
        EXPECT_EQ(MessageOf(backend.Call("SaveUserData", {{"userName", name}}, second)), message) << name;
    // The same name in other capitals is not taken when its owner asks for it.
    EXPECT_EQ(backend.Call("SaveUserData", {{"userName", "ŁUCJA7"}}, first)["result"], "success");
    const Json suggested = backend.Call("SuggestUserName", {{"userName", "ŁUCJA7"}}, second)["data"];
    // A suggestion is worth something only if it would be accepted, so each goes through the check
    // itself, which needs no token.
    for (const Json& name : suggested["suggestedUserNames"])
        EXPECT_EQ(backend.Call("ValidateUserName", {{"userName", name}}, "")["result"], "success") << name;
    const Json forAdmin = backend.Call("SuggestUserName", {{"userName", "Admin"}}, second)["data"];
    EXPECT_EQ(forAdmin["suggestedUserNames"][0], "Player1") << "nobody is told to look like an administrator";
}

TEST(AccountTest, NobodyPassesForSomebodyElseByLettersThatLookAlike) {
    TestOffice backend;
    // One name in Latin and one in Cyrillic letters, so that likeness is tried in both directions.
    // The third account does the asking and has no name until the last try.
    const std::string mira = backend.NewUser();
    const std::string sara = backend.NewUser();
    const std::string other = backend.NewUser();
    backend.Call("SaveUserData", {{"userName", "Mira"}}, mira);
    backend.Call("SaveUserData", {{"userName", "Сара"}}, sara);  // in Cyrillic letters
    // Returns "" on success, so that one comparison covers both outcomes.
    const auto take = [&](const char* name) {
        const Json reply = backend.Call("SaveUserData", {{"userName", name}}, other);
        return reply["result"] == "success" ? "" : MessageOf(reply);
    };
    backend.Call("SaveUserData", {{"userName", "Alva"}}, backend.NewUser());
    backend.Call("SaveUserData", {{"userName", "Ilse"}}, backend.NewUser());
    EXPECT_EQ(take("AIva"), "Backend/NameTaken") << "with a capital I";
    EXPECT_EQ(take("llse"), "Backend/NameTaken") << "with a small L";
    EXPECT_EQ(take("ZandreI"), "Backend/NameNotAllowed") << "with a capital I";
    EXPECT_EQ(take("Mirа"), "Backend/NameTaken") << "with a Cyrillic а";
    EXPECT_EQ(take("Capa"), "Backend/NameTaken") << "in Latin letters";
    EXPECT_EQ(take("Аdmin"), "Backend/NameNotAllowed") << "with a Cyrillic А";
    EXPECT_EQ(take("\uFF21\uFF24\uFF2D\uFF29\uFF2E"), "Backend/NameNotAllowed") << "ADMIN in wide letters";
    EXPECT_EQ(take("ADMlN"), "Backend/NameNotAllowed") << "with a small L";
    EXPECT_EQ(take("BigΑrse99"), "Backend/NameNotAllowed") << "with a Greek Α";
    EXPECT_EQ(take("BigАrse99"), "Backend/NameNotAllowed") << "with a Cyrillic А";
    // И and i do not look alike, so this Cyrillic name is free although it sounds like Mira: looks
    // are compared, not sounds.
    EXPECT_EQ(take("Мира"), "") << "reads otherwise";
}

TEST(AccountTest, OnATurkishHostNobodyPassesForTheAdministratorEither) {
    const icu::Locale before;
    UErrorCode status = U_ZERO_ERROR;
    icu::Locale::setDefault(icu::Locale("tr"), status);
    TestOffice backend;
    const Json reply = backend.Call("SaveUserData", {{"userName", "ADMlN"}}, backend.NewUser());
    // The default locale holds for the whole process, so it is set back before anything is checked
    // and later tests do not run in Turkish.
    icu::Locale::setDefault(before, status);
    EXPECT_EQ(MessageOf(reply), "Backend/NameNotAllowed") << "with a small L";
}

TEST(AccountTest, DigitsAndMarksHideNoWord) {
    TestOffice backend;
    const std::string token = backend.NewUser();
    const auto take = [&](const char* name) {
        const Json reply = backend.Call("SaveUserData", {{"userName", name}}, token);
        return reply["result"] == "success" ? "" : MessageOf(reply);
    };
    // Digits and marks are read as the letters they resemble, such as 1 for i, 4 for a, 5 for s
    // and 3 for the Cyrillic з, also in the middle of a longer name.
    for (const char* name : {"Adm1n", "AdmÏn", "4dmin", "5hit", "ƒuck", "Big5hit", "N4z1", "пи3дец"})
        EXPECT_EQ(take(name), "Backend/NameNotAllowed") << name;
    // The other side of the rule: accents and digits remain allowed. Max455 passes although its
    // digits could be read as letters too.
    for (const char* name : {"Max455", "René", "Jürgen5", "Łucja7", "4ever", "Алёна3"})
        EXPECT_EQ(take(name), "") << name;
}

TEST(AccountTest, NamesFromBeforeLooksWereKeptHaveNoTwinsEither) {
    const TemporaryFolder folder;
    {
        TestOffice backend(folder / "tables");
        backend.Call("SaveUserData", {{"userName", "Alva"}}, backend.NewUser());
        // Leaves the tables as they were when only names were stored. The backend started next has
        // to cope without the stored looks, or AIva would be free beside Alva.
        backend.office.store.Run("DELETE FROM looks");
    }
    TestOffice backend(folder / "tables");
    const Json reply = backend.Call("SaveUserData", {{"userName", "AIva"}}, backend.NewUser());
    EXPECT_EQ(MessageOf(reply), "Backend/NameTaken") << "with a capital I";
}

TEST(AccountTest, GuestsAreCalledNothingThatANameCouldNotBe) {
    TestOffice backend;
    const std::string token = backend.NewUser();
    backend.Call("SaveUserData", {{"userName", "Mila"}}, token);
    const auto nameFor = [&](const std::string& wish) { return backend.office.accounts.NameToShow("guest", wish); };
    // These are shown as they are. VigorousWarrior1000 has 19 characters, a length at which a
    // chosen name is refused above, so wishes of guests are judged a little more mildly.
    for (const char* harmless : {"VigorousWarrior1000", "Part-TimeWiz7"})
        EXPECT_EQ(nameFor(harmless), harmless);
    // U+202E turns the direction of writing, so arim would be read as mira. Only the first five
    // letters of the substitute are compared; what follows Guest is left open.
    for (const char* wish :
         {"", "Mila", "MiIa", "BigArse99", "DemoMode", "<size=900%>X", "a name with blanks", "\u202Earim"})
        EXPECT_EQ(nameFor(wish).substr(0, 5), "Guest") << wish;
}

TEST(AccountTest, GuestsAreFoundByTheNameThatOthersRead) {
    TestOffice backend;
    const Json session = backend.SignIn("signInAnonymously");
    backend.Call("LoadUserData", {{"isInitial", true}}, session["idToken"]);
    const std::string uid = session["user"]["userID"];
    Accounts& accounts = backend.office.accounts;
    // The name is kept for the guest's account without SaveUserData, and from then on it can be
    // looked up in any case and is shown to others.
    accounts.KeepGuestName(uid, "Part-TimeWiz7");
    EXPECT_EQ(accounts.FindByName("part-timewiz7"), uid);
    EXPECT_EQ(accounts.DescribeMember(uid, 0)["playerName"], "Part-TimeWiz7");
}

TEST(AccountTest, PlayersGrowUpByTimeAlone) {
    TestOffice backend;
    backend.clock.Advance(30 * 86400);
    const Json session = backend.SignIn("signInAnonymously");
    // Says an age and returns the one that the backend holds afterwards, which need not be the
    // same.
    const auto ageAfter = [&](int said) {
        backend.Call("SaveUserData", {{"age", said}, {"email", "parent@example.org"}}, session["idToken"]);
        return backend.Call("LoadUserData", {{"isInitial", false}}, session["idToken"])["data"]["age"].get<int>();
    };
    EXPECT_EQ(ageAfter(12), 12);
    EXPECT_EQ(ageAfter(30), 12) << "each device asks anew, and children are no fools";
    // A lower age is believed at once, a higher one is not: after 12, the answer 30 changed
    // nothing, but 11 does.
    EXPECT_EQ(ageAfter(11), 11);
    // The address was sent along with each age, so its absence from the notes means that it was
    // dropped and not just never given.
    const auto kept = backend.office.store.Run("SELECT notes FROM accounts");
    EXPECT_EQ(kept.at(0).Text(0).find("parent"), std::string::npos) << "nobody writes to children";
    // Moves the clock by some days, lets a minute pass and claims to be 40. Whatever age comes
    // back has thus been reached by time and not by the claim.
    const auto ageIn = [&](double days) {
        MoveHands(backend.clock, days);
        backend.clock.Advance(60);
        return ageAfter(40);
    };
    // 4 x 80 = 320 days are less than a year, the fifth step makes 400, and so the birthday falls
    // in between.
    for (int season = 0; season < 4; ++season)
        EXPECT_EQ(ageIn(80), 11);
    EXPECT_EQ(ageIn(80), 12);
    EXPECT_EQ(ageIn(20'000), 12) << "the clock is ahead, or was behind until now";
    // Five leaps of 40'000 days back and forth must not add up to years either; otherwise a clock
    // that is reset again and again would make children adults.
    for (int start = 0; start < 5; ++start) {
        EXPECT_EQ(ageIn(-40'000), 12) << "the battery is empty";
        EXPECT_EQ(ageIn(40'000), 12);
    }
}

TEST(AccountTest, ReportsReachWhoeverRunsTheBackendAndNobodyElse) {
    TestOffice backend;
    const std::string token = backend.NewUser();
    const std::string other = backend.NewUser();
    backend.Call("SaveUserData", {{"userName", "Mira"}}, token);
    backend.Call("SaveUserData", {{"userName", "Kofi"}}, other);
    const auto report = [&](const char* name, const char* category) {
        const Json data{{"userName", name}, {"category", category}, {"text", "He said something rude."}};
        return backend.Call("ReportPlayer", data, token);
    };
    EXPECT_EQ(report("kofi", "insult")["result"], "success");
    EXPECT_EQ(MessageOf(report("Nobody", "insult")), "Backend/NoSuchPlayer");
    EXPECT_EQ(MessageOf(report("Mira", "insult")), "Backend/NotAllowed");
    EXPECT_EQ(report("Kofi", "boring")["status"], 400);
    // With the first report on kofi these make 20, and the next is too many. The three refused in
    // between did not count towards the limit.
    for (int number = 1; number < 20; ++number)
        report("Kofi", "other");
    EXPECT_EQ(MessageOf(report("Kofi", "other")), "Backend/TooOften");
    // Feedback still goes through after the limit for reports is reached, and is stored with them:
    // 20 + 1 = 21 rows.
    EXPECT_EQ(
        backend.Call("FeedbackRecommend", {{"recommendValue", -1}, {"feedbackText", "More maps"}}, token)["result"],
        "success");
    EXPECT_EQ(backend.office.store.Run("SELECT 1 FROM reports").size(), 21u);
    EXPECT_EQ(backend.logger.Text().find("rude"), std::string::npos);
}

TEST(AccountTest, ManyReportersLeaveRoomForOtherReports) {
    TestOffice backend;
    const std::string mira = backend.NewUser();
    backend.Call("FeedbackRecommend", {{"recommendValue", 1}, {"feedbackText", "More maps"}}, mira);
    int number = 0;
    // 15 guests with 20 reports each make 300, and a running number tells them apart afterwards.
    for (int guest = 0; guest < 15; ++guest) {
        const std::string token = backend.NewUser();
        for (int report = 0; report < 20; ++report)
            backend.Call("ErrorReport", {{"stackTrace", std::to_string(++number)}}, token);
    }
    const auto kept = backend.office.store.Run("SELECT kind, content FROM reports");
    // Of the 300 error reports 200 are left. The feedback is older than all of them and remains,
    // so room is counted for each kind separately.
    ASSERT_EQ(kept.size(), 201U);
    EXPECT_EQ(kept.front().Text(0), "feedback");
    EXPECT_NE(kept.back().Text(1).find("300"), std::string::npos) << "the oldest went";
}

TEST(AccountTest, ManyGuestsPushOutNobodysReport) {
    TestOffice backend;
    const auto report = [&](const std::string& token, const std::string& text) {
        backend.Call("ErrorReport", {{"stackTrace", text}}, token);
    };
    // The oldest report and the only one of its sender. If simply the oldest had to go, the 400
    // that follow would push it out.
    report(backend.NewUser(), "Mira");
    for (int guest = 0; guest < 20; ++guest) {
        const std::string token = backend.NewUser();
        for (int number = 0; number < 20; ++number)
            report(token, "noise");
    }
    report(backend.NewUser(), "Sven");
    for (const char* name : {"Mira", "Sven"}) {
        // The name is bound as ?1 and searched for within the content, as the report is stored
        // with other text around it.
        const auto kept =
            backend.office.store.Run("SELECT 1 FROM reports WHERE content LIKE '%' || ?1 || '%'", std::string(name));
        EXPECT_EQ(kept.size(), 1U) << name;
    }
}

TEST(AccountTest, ListsHoldEachEntryOnceAndNoneThatIsLongerThanItLooks) {
    TestOffice backend;
    const std::string token = backend.NewUser();
    const std::string longest(64, 'x');
    const std::string longer(20, '\x01');  // which takes six bytes for each
    // A list of 500 equal entries, followed by one of just 64 letters, one whose 20 signs take 120
    // bytes in JSON, one of 65 letters and a short one. The first, the 64 letters and the short
    // one remain: repetitions and refused entries neither use up the room nor end the reading.
    Json flags(500, "again");
    for (const std::string& flag : {longest, longer, longest + "x", std::string("last")})
        flags.push_back(flag);
    ASSERT_EQ(backend.Call("SaveUserData", {{"flags", flags}}, token)["result"], "success");
    EXPECT_EQ(backend.Call("LoadUserData", Json::object(), token)["data"]["flags"], Json({"again", longest, "last"}));
}

TEST(AccountTest, ClientsCannotGiveThemselvesAnything) {
    TestOffice backend;
    const std::string token = backend.NewUser();
    // The amount of coins and the reward are not the client's to set. They are sent beside a name
    // that may be saved, and the document below still has its old values for both.
    backend.Call("SaveUserData", {{"coins", 99999}, {"receivedRegistrationReward", true}, {"userName", "Alva"}}, token);
    // Each asks for something the account does not own or the game does not have, or names a wrong
    // configuration.
    const Json refused[] = {
        backend.Call("SetEquippedTombstone", {{"guardianMetaId", 8}, {"tombstoneMetaId", 9999}}, token),
        backend.Call("SetProfileSettings", {{"settings", {{"skinSelection", {{"character", 8}, {"skin", 1}}}}}}, token),
        backend.Call("PurchaseShopItem", {{"shopItemID", "x"}, {"configurationVersion", 0}, {"configurationHash", 0}},
                     token),
    };
    for (const Json& reply : refused)
        EXPECT_EQ(reply["result"], "ERROR") << reply;
    const Json document = backend.Call("LoadUserData", {{"isInitial", false}}, token)["data"];
    EXPECT_EQ(document["coins"], 200);
    EXPECT_EQ(document["receivedRegistrationReward"], false);
    EXPECT_TRUE(document["characterLoadout"].empty()) << "a refused function leaves nothing behind";
}

TEST(AccountTest, WhatIsWornIsKept) {
    TestOffice backend;
    const std::string token = backend.NewUser();
    // One request fills two places: the player's emotes are kept under "player" for all guardians,
    // the guardian's under its number.
    Json emotes{{"guardianMetaId", 8}, {"playerEmotes", {287, 0}}, {"guardianEmotes", {290}}};
    ASSERT_EQ(backend.Call("SetEquippedEmotes", emotes, token)["result"], "success");
    // A guardian that the player does not have yet is accepted, but an item that is no guardian,
    // like COINS, is refused.
    emotes["guardianMetaId"] = MetaID::OBJECT_DURGA;
    EXPECT_EQ(backend.Call("SetEquippedEmotes", emotes, token)["result"], "success") << "for when they have her";
    emotes["guardianMetaId"] = MetaID::COINS;
    EXPECT_EQ(MessageOf(backend.Call("SetEquippedEmotes", emotes, token)), "Backend/NotAllowed");
    const Json loadout = backend.Call("LoadUserData", {{"isInitial", false}}, token)["data"]["characterLoadout"];
    EXPECT_EQ(loadout["player"]["equippedEmotes"], Json({287, 0}));
    EXPECT_EQ(loadout["8"]["equippedEmotes"], Json({290}));
}

TEST(AccountTest, MatchesPayOutOfAPoolThatFillsWithTime) {
    TestOffice backend;
    const Json session = backend.SignIn("signInAnonymously");
    // The match is sent with Post and without the wrapping "data" that function calls have;
    // isOffline is a text here, not a truth value.
    const Json won{{"password", "x"}, {"isOffline", "true"}, {"characterType", ObjectType::WIZARD},
                   {"modeID", 1},     {"rank", 1},           {"numPlayers", 10}};
    const auto play = [&] { return backend.Post("/GameFunction/PlayerMatchResult", won, session["idToken"]); };
    const Json result = Json::parse(play().body)["result"]["lastMatchResult"];
    // A win takes 15 keys out of a pool of 100, which leaves 85.
    EXPECT_EQ(result["numChestKeysGranted"], 15);
    EXPECT_EQ(result["unearnedChestKeys"], 85);
    EXPECT_EQ(result["medalsAdded"], 30);
    for (int match = 1; match < 5; ++match)
        EXPECT_EQ(play().status, 200) << "whoever is out early plays again at once";

    // Five wins have taken 75 keys, so 25 were left. After 25 hours the pool is full again and
    // stops at 100. The idToken has run out by then, hence the refresh.
    backend.clock.Advance(25 * 3600);
    const Json renewed = backend.SignIn("refresh", {{"refreshToken", session["refreshToken"]}});
    const Json document = backend.Call("LoadUserData", {{"isInitial", false}}, renewed["idToken"])["data"];
    EXPECT_EQ(document["chestsAndKeys"]["unearnedChestKeys"], 100);
    EXPECT_EQ(document["earnedChestKeys"], 5 * 15);
    EXPECT_EQ(document["totalMedals"], 5 * 30);
    // Loading on a later day is enough to count it; no match was played on the second.
    EXPECT_EQ(document["daysPlayedEver"], 2);
}

TEST(AccountTest, AResultThatComesAgainIsPaidOnce) {
    TestOffice backend;
    const std::string token = backend.NewUser();
    Json won{
        {"isOffline", "true"}, {"characterType", ObjectType::WIZARD}, {"modeID", 1}, {"rank", 1}, {"numPlayers", 10}};
    // The result "one" arrives three times, even after another came in between. Each answer names
    // the 30 medals, so a client that repeats its request sees the same outcome, but the account
    // gets 2 x 30 and not 4 x 30.
    for (const char* resultID : {"one", "one", "two", "one"}) {
        won["resultID"] = resultID;
        const Reply reply = backend.Post("/GameFunction/PlayerMatchResult", won, token);
        EXPECT_EQ(Json::parse(reply.body)["result"]["lastMatchResult"]["medalsAdded"], 30);
    }
    EXPECT_EQ(backend.Call("LoadUserData", {{"isInitial", false}}, token)["data"]["totalMedals"], 2 * 30);
}

TEST(AccountTest, FromOtherMachinesOnlyTheFirstMatchAloneIsPaid) {
    TestOffice backend;
    const std::string token = backend.NewUser();
    // The same kind of result as above, but sent with isLocal off, as from another machine. The
    // stage fields matter for DEFENSE.
    const auto play = [&](NetworkGameMode mode) {
        const Json won{{"isOffline", "true"}, {"characterType", ObjectType::WIZARD},
                       {"modeID", mode},      {"rank", 1},
                       {"numPlayers", 10},    {"stageID", "easy"},
                       {"endRound", 3},       {"endRoundCompletion", 1}};
        const Reply reply = backend.office.Answer({.path = "/GameFunction/PlayerMatchResult",
                                                   .body = won.dump(),
                                                   .idToken = token,
                                                   .sender = "192.168.0.7",
                                                   .isLocal = false});
        return Json::parse(reply.body)["result"]["lastMatchResult"]["metaXPAdded"].get<int>();
    };
    EXPECT_EQ(play(NetworkGameMode::ROYALE_MODE), 50);
    EXPECT_EQ(play(NetworkGameMode::ROYALE_MODE), 0);
    // An unpaid result does not move the player on either: nextStageId is still easy below,
    // although the stage was reported as finished.
    EXPECT_EQ(play(NetworkGameMode::DEFENSE), 0);
    const Json document = backend.Call("LoadUserData", {{"isInitial", false}}, token)["data"];
    EXPECT_EQ(document["totalMedals"], 30);
    EXPECT_EQ(document["defenseMetaData"]["nextStageId"], "easy");
}

TEST(AccountTest, TheConfigurationIsDescribed) {
    TestOffice backend;
    const std::string token = backend.NewUser();
    // A client that already has the current configuration gets no update; with the wrong version
    // and hash further down it is told to fetch one.
    const Json mine{{"configurationVersion", backend.office.rules.ConfigurationVersion()},
                    {"configurationHash", backend.office.rules.ConfigurationHash()}};
    const Json config = backend.Call("GetConfigData", mine, token)["data"];
    EXPECT_FALSE(config.contains("serverResponses"));
    EXPECT_GT(config["rankingConfig"]["endTime"], backend.clock.UtcMilliseconds());
    EXPECT_EQ(config["defenseConfig"]["stageSequence"], Json({"easy", "valley", "three", "extreme"}));
    const Json old = backend.Call("GetConfigData", {{"configurationVersion", 0}, {"configurationHash", 1}}, token);
    EXPECT_THAT(old["data"]["serverResponses"].dump(), HasSubstr("updateConfiguration"));
}

TEST(AccountTest, HolidaysComeEveryYear) {
    TestOffice backend;
    const Json mine{{"configurationVersion", 0}, {"configurationHash", 1}};
    // The times lie just before and after each change. Halloween lasts from 24 October to 1
    // November, and Christmas goes on over New Year to 1 January. The rows are in order of time,
    // as the clock is moved on from one to the next, and the last one shows that the year does not
    // matter.
    const std::pair<const char*, const char*> days[] = {
        {"2029-10-23 23:59:59", ""},          {"2029-10-24 00:00:01", "halloween"},
        {"2029-11-01 23:59:59", "halloween"}, {"2029-11-02 00:00:01", ""},
        {"2029-12-24", "christmas"},          {"2029-12-31 23:59:59", "christmas"},
        {"2030-01-01 12:00:00", "christmas"}, {"2030-01-02 00:00:01", ""},
        {"2030-10-31", "halloween"},
    };
    for (const auto& [day, holiday] : days) {
        const std::int64_t wait = *FromDateText(day) - backend.clock.UtcMilliseconds();
        backend.clock.Advance(static_cast<double>(wait) / 1000);
        // Uses a new account for each day, because a token from the row before has run out long
        // ago.
        const Json config = backend.Call("GetConfigData", mine, backend.NewUser())["data"];
        EXPECT_EQ(config["featureConfig"]["holiday"], holiday) << day;
    }
}

TEST(AccountTest, FunctionsAreFoundUnderTheNameOfTheProject) {
    TestOffice backend;
    // Only the end of the path decides; the project and region in front of GameFunction are passed
    // over.
    const std::string path = "/zandrel-staging/us-central1/GameFunction/ValidateUserName";
    EXPECT_EQ(backend.Post(path, {{"data", {{"userName", "Alva"}}}}).status, 200);
}

TEST(AccountTest, WhatIsNoRequestIsRefused) {
    TestOffice backend;
    const std::string token = backend.NewUser();
    // Sixty lists within one another are proper JSON, but still refused with 400.
    const std::string deep = std::string(60, '[') + std::string(60, ']');
    // The 300'000 blanks are no JSON either, but get 413 and not 400: the size is judged before
    // the content. An unknown path gives 404 even with a proper body.
    const struct {
        std::string path;
        std::string body;
        int status;
    } cases[] = {
        {"/GameFunction/SaveUserData", "no JSON", 400},
        {"/GameFunction/SaveUserData", "[]", 400},
        {"/GameFunction/SaveUserData", R"({"data":{"flags":)" + deep + "}}", 400},
        {"/GameFunction/SaveUserData", R"({"data":{"age":"old"}})", 400},
        {"/GameFunction/SaveUserData", std::string(300'000, ' '), 413},
        {"/auth/signIn", "{}", 400},
        {"/elsewhere", "{}", 404},
    };
    for (const auto& [path, body, status] : cases) {
        // The message shows just the beginning of the body, since one of them has 300'000
        // characters.
        EXPECT_EQ(backend.office.Answer({.path = path, .body = body, .idToken = token}).status, status)
            << path << body.substr(0, 50);
    }
}

}  // namespace
}  // namespace zandrel
