/*
 * Lets three clients do random things with teams, rooms, matches and bad connections, and checks
 * that none of them ends up with a wrong team, an unwanted match or a wrong account. One test
 * draws deeds from a table and checks all players after each; the other repeats private matches
 * and lets everybody go on in their own way. Both keep a story of what was done and attach it to
 * failures. The choices come from one seeded Random, so adding, removing or reordering a draw
 * changes what a given seed plays.
 */
#include <algorithm>
#include <cstdlib>
#include <gtest/gtest.h>
#include <set>

#include "client/Friends.h"
#include "client/connection/GameServerManager.h"
#include "client/lobby/LobbyModes.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/people/AllianceManager.h"
#include "client/people/People.h"
#include "client/people/TeamStart.h"
#include "client/ui/UIManager.h"
#include "core/Format.h"
#include "core/Names.h"
#include "core/Random.h"

namespace zandrel {
namespace {

constexpr auto TEAM = AllianceType::TEAM;

int NumberFromEnvironment(const char* name, int usual) {
    const char* text = std::getenv(name);
    // A value that is not a number counts as 0, and with 0 steps neither test performs any.
    return text ? std::atoi(text) : usual;
}

/// Friends who do whatever people do of an evening, in any order. EVENING_STEPS makes it longer, EVENING_SEED another
/// one.
struct RestlessEveningTest : testing::Test {
    RestlessEveningTest() {
        // Soon it is midnight, wherever everybody is then.
        const double hour = 24 * 3600 - random.Int(10, 100);
        // The upper bound of Int is excluded, so 10 to 99 seconds are left of the day. The shared
        // clock and those of the players move by the same amount and stay in agreement.
        friends.clock.Advance(hour);
        for (Guest* guest : guests)
            guest->clock.Advance(hour);
    }

    struct Guest : Friends::Friend {
        using Friends::Friend::Friend;
        bool hasPressed = false;  // since they were at home
        // Never set back, not even when the game starts anew, since the account keeps its matches
        // as well.
        int presses = 0;          // each of which can lead into one match

        void Press() {
            hasPressed = true;
            ++presses;
        }
        AllianceManager& Alliances() const { return *hub->people->allianceManager; }
        // Null without a team. Ask again after anything has run, as the document may have changed.
        const AllianceDoc* Team() const { return Alliances().GetAllianceDoc(TEAM); }
        bool IsReady() const { return hub->people->teamStart->GetPlayReadyState() == PlayReadyState::READY; }
        bool IsHome() const { return hub->gameState == GameState::LOBBY; }
        // The condition for most deeds that change team, mode, room or account. Where it does not
        // hold, the deed simply does nothing.
        bool IsFree() const { return IsHome() && !IsReady() && hub->backendService->IsUserDataLoaded(); }
        /// Whoever is at home may still be ready there, and then the team takes them along.
        void ForgetPress() {
            // Away from home the press still explains why the player is in a match, so it is kept.
            if (IsHome()) hasPressed = IsReady();
        }
    };
    struct Deed {
        const char* name;
        std::function<void(Guest&)> doIt;
    };

    // The excluded upper bound makes the size a valid limit. The player who acts can be picked
    // too, which some deeds have to rule out.
    Guest& Pick() { return *guests[static_cast<std::size_t>(random.Int(0, static_cast<int>(guests.size())))]; }
    void JoinSomebody(Guest& guest) {
        const Guest& host = Pick();
        if (!guest.IsFree() || &host == &guest || !host.Team()) return;
        guest.Alliances().JoinInvitedAlliance("", host.Team()->allianceName, TEAM, [](const DataWrapper&) {});
    }
    void LeaveSomebodyOut(Guest& guest) {
        const Guest& other = Pick();
        // Whether the other one is in the team at all is not asked, so removing a stranger is
        // tried as well.
        if (&other == &guest || !guest.Alliances().IsOwner(TEAM)) return;
        guest.Alliances().RemoveAllianceMember(TEAM, other.hub->backendService->GetPlayerID());
    }
    void ChooseMode(Guest& guest) {
        static const ModeInformation MODES[] = {{NetworkRoomMode::ROYALE_MODE, 1, ""},
                                                {NetworkRoomMode::ROYALE_MODE, 2, ""},
                                                {NetworkRoomMode::ROYALE_MODE, 3, ""},
                                                {NetworkRoomMode::HOLD_THE_GOLD, 2, ""}};
        // In a team the choice belongs to its owner; whoever is alone chooses freely.
        const bool mayChoose = !guest.Team() || guest.Alliances().IsOwner(TEAM);
        if (guest.IsFree() && mayChoose) guest.hub->lobbyUIManager->SetDesiredMode(MODES[random.Int(0, 4)]);
    }
    void OpenRoom(Guest& guest) {
        if (!guest.IsFree() || (guest.Team() && !guest.Alliances().IsOwner(TEAM))) return;
        guest.hub->gameServerManager->CreatePrivateRoom(random.Int(0, 2) == 0, {}, "", [](bool) {});
    }
    void EnterRoomOfSomebody(Guest& guest) {
        const std::string& code = Pick().hub->desiredPrivateRoomCode;
        // An empty code means that the picked player has no private room.
        if (guest.IsFree() && !guest.Team() && !code.empty())
            guest.hub->gameServerManager->JoinPrivateRoom(code, [](const auto&) {});
    }
    static void PressPlay(Guest& guest) {
        if (!guest.IsHome() || !guest.hub->backendService->IsUserDataLoaded()) return;
        // Counted before the button is hit, so a match that follows at once is already accounted
        // for. Somebody who is ready may press again, which makes the count an upper limit and not
        // a number of matches.
        guest.Press();
        guest.hub->lobbyUIManager->OnPlayReadyButtonHit();
    }
    static void PlayAgain(Guest& guest) {
        // Possible anywhere but at home, so also in the middle of a match and not just below the
        // results.
        if (guest.IsHome()) return;
        guest.Press();
        guest.hub->lobby->modes->PlayAgain();
    }
    void GoHome(Guest& guest) {
        guest.hub->LeaveGame();
        const UIManager& screen = *guest.hub->uiManager;
        EXPECT_TRUE(friends.Until(
            [&] {
                // The state alone is not enough: the lobby must be on the screen and the loading
                // overlay gone before the next deed can rely on it.
                return guest.IsHome() && screen.uiState == UIState::LOBBY &&
                       screen.overlayState != OverlayState::LOADING;
            },
            10));
        guest.ForgetPress();
    }
    static void SignOut(Guest& guest) {
        if (guest.IsFree()) guest.hub->backendService->LogOut();
    }
    void StartAnew(Guest& guest) const {
        guest.hub->LeaveGame();
        // The old client is replaced, so pointers and references into it must not be kept across
        // deeds. The helpers here reach everything through guest.hub for that reason.
        guest.hub = &StartClient(guest.scene, guest.services);
        guest.hasPressed = false;
    }
    void SpoilLine(Guest& guest) const {
        // Blocks about three of ten updates in each direction.
        guest.hub->gameServerManager->SetBlockServerUpdateChance(0.3F);
        guest.hub->gameServerManager->SetBlockClientUpdateChance(0.3F);
    }

    void CloseLid(Guest& guest) {
        // One time in three the sleep is long enough for the match to give the player up. Only
        // then do the others have to see them as away.
        const bool isLong = random.Int(0, 3) == 0;
        const double longer = 65;  // than a match waits for anybody
        friends.Sleep(guest, isLong ? longer : 15);
        if (isLong) CheckIsSeenAway(guest.hub->backendService->GetPlayerID());
        guest.ForgetPress();
    }
    /// Its lines are still open.
    void CheckIsSeenAway(const std::string& sleeper) const {
        for (const Guest* guest : guests) {
            const bool isSleeper = guest->hub->backendService->GetPlayerID() == sleeper;
            // Looks only at others who have the sleeper in their team; for anybody else there is
            // nothing to see.
            const bool sees = !isSleeper && SeenTeam(*guest).contains(sleeper);
            EXPECT_FALSE(sees && guest->Alliances().IsOnline(sleeper));
        }
    }

    // --- What must hold after each deed -----------------------------------------------------------------------------

    /// Who is in the player's team: as their screen has it, and as the backend does.
    static std::set<std::string> SeenTeam(const Guest& guest) {
        // Without a team the set is empty, which equals the backend's answer when it has no
        // document.
        std::set<std::string> ids;
        if (guest.Team()) {
            for (const AllianceMember& member : guest.Team()->members)
                ids.insert(member.playerId);
        }
        return ids;
    }
    std::set<std::string> TrueTeam(const Guest& guest) {
        std::set<std::string> ids;
        bool isAnswered = false;
        // Asks the backend directly, so the answer does not depend on what the client has stored.
        // The reply is written into locals of this call, hence the wait before they are returned.
        guest.hub->backendService->CallFunction("AllianceGetMyData", {{"allianceType", 0}},
                                                [&](const DataWrapper& reply) {
                                                    isAnswered = true;
                                                    const auto doc = reply.GetChildData("allianceDoc");
                                                    // No document is an answer too: the player has no
                                                    // team.
                                                    if (!doc) return;
                                                    for (const DataWrapper& member : doc->GetChildDataList("members"))
                                                        ids.insert(member.GetString("playerId").value_or(""));
                                                });
        EXPECT_TRUE(friends.Until([&] { return isAnswered; }, 20));
        return ids;
    }
    static std::set<std::string> SeenQuests(const Guest& guest) {
        std::set<std::string> quests;
        for (const auto& [groupID, group] : guest.hub->metagameManager->UserQuestGroupDatas()) {
            // Id and progress are joined, so comparing the sets notices a missing quest as well as
            // one that went from 3 to 4.
            for (const auto& [questID, quest] : group.Quests)
                quests.insert(questID + ": " + std::to_string(quest.progressValue));
        }
        return quests;
    }
    void Check(Guest& guest) {
        // Comes first, so that a press from before the player came home cannot excuse a later
        // match.
        guest.ForgetPress();
        EXPECT_TRUE(guest.IsHome() || guest.hasPressed) << "nobody lands in a match unasked";
        // After signing out there may be no account yet whose team could be compared.
        if (!guest.hub->backendService->IsUserDataLoaded()) return;
        const std::set<std::string> truth = TrueTeam(guest);
        // The backend is asked once, and the screen then gets up to 10 seconds to catch up with
        // it.
        EXPECT_TRUE(friends.Until([&] { return SeenTeam(guest) == truth; }, 10))
            << "the screen shows " << SeenTeam(guest).size() << " in the team, the backend has " << truth.size();
    }

    // --- Match after match in a private room ------------------------------------------------------------------------

    template <class Condition>
    bool AwaitAll(Condition condition, double longest) {
        return friends.Until([&] { return std::ranges::all_of(guests, condition); }, longest);
    }
    Guest& Leader() const {
        // Needs a team whose owner is among the guests, and is therefore used only after FormTeam.
        return **std::ranges::find_if(guests, [](const Guest* guest) { return guest->Alliances().IsOwner(TEAM); });
    }
    void FormTeam() {
        mira.Alliances().AllianceCreateTeam({});
        // The others join by the team's name, so Mira's document has to be there first.
        ASSERT_TRUE(friends.Until([&] { return mira.Team() != nullptr; }));
        for (Guest* guest : {&sven, &tara})
            guest->Alliances().JoinInvitedAlliance("", mira.Team()->allianceName, TEAM, [](const DataWrapper&) {});
        // Waits until each of the three sees all three, not just until the backend does.
        ASSERT_TRUE(AwaitAll([](const Guest* guest) { return SeenTeam(*guest).size() == 3; }, 60));
        mira.hub->lobbyUIManager->SetDesiredMode({NetworkRoomMode::ROYALE_MODE, 3, ""});
    }
    /// Everybody waits for the same match.
    bool Meet(double longest) {
        const GameServerManager& place = *mira.hub->gameServerManager;
        const auto isThere = [&](const Guest* guest) {
            const GameServerManager& own = *guest->hub->gameServerManager;
            // Comparing the creation time as well keeps two matches apart that have the same room
            // id. Mira is the measure, so for her only the state matters.
            return guest->hub->gameState == GameState::ONLINE_WAITING_FOR_PLAYERS && own.RoomID() == place.RoomID() &&
                   own.CreationTime() == place.CreationTime();
        };
        return AwaitAll(isThere, longest);
    }
    std::string WhereTheyAre() const {
        std::string places;
        for (const Guest* guest : guests) {
            places += Format("{0}: {1}, {2}, {3}\n", NameOf(*guest), zandrel::NameOf(guest->hub->gameState),
                             guest->IsReady() ? "ready" : "not ready", guest->hub->gameServerManager->RoomID());
        }
        return places;
    }
    void GatherInRoom() {
        Guest& leader = Leader();
        // From the second match on the room is usually still there. A new one is opened only if
        // there is none yet or the leader gave it up.
        if (leader.hub->desiredPrivateRoomCode.empty()) {
            leader.hub->gameServerManager->CreatePrivateRoom(false, {}, "", [](bool) {});
            ASSERT_TRUE(friends.Until([&] { return !leader.hub->desiredPrivateRoomCode.empty(); }));
        }
        // Gives the others time to hear of the room before anybody presses play.
        friends.Run(1);
        for (Guest* guest : guests)
            PressPlay(*guest);
        ASSERT_TRUE(Meet(60));
    }
    /// Which is short: they are one side, and there is no other.
    void PlayMatchOfRoom() {
        for (const Guest* guest : guests) {
            const GameServerManager& place = *guest->hub->gameServerManager;
            // Each client is asked whether its own player may start, and only that one cuts the
            // waiting short.
            if (place.WhoMayStartPrivateMatch() == place.LocalPlayerID()) guest->hub->SkipWaitingTime();
        }
        const auto readsResults = [](const Guest* guest) { return guest->hub->gameState == GameState::ENDING_SCREEN; };
        ASSERT_TRUE(AwaitAll(readsResults, 120));
    }
    /// By the button below the results, or from home, where a leader may give the room up.
    std::string GoOn(Guest& guest) {
        std::string way = " plays again\n";
        // Two times in three the player stays for another match. Of the leaders who go home, half
        // give the room up, and then the team has to find together without it.
        if (random.Int(0, 3) != 0) {
            PlayAgain(guest);
        } else {
            way = " goes home and presses play\n";
            GoHome(guest);
            if (guest.Alliances().IsOwner(TEAM) && random.Int(0, 2) == 0) {
                way = " goes home, gives the room up and presses play\n";
                guest.hub->gameServerManager->ClearPrivateRoom();
            }
            friends.Run(random.Int(0, 3));
            // During the pause the team may already have taken the player along as ready, and then
            // another press is not needed.
            if (!guest.IsReady()) PressPlay(guest);
        }
        return way;
    }
    const char* NameOf(const Guest& guest) const {
        return &guest == &mira ? "Mira" : &guest == &sven ? "Sven" : "Tara";
    }

    // The order of these members matters. The constructor draws from random and moves the clocks,
    // the players are built with friends, and guests points to the players.
    const int steps = NumberFromEnvironment("EVENING_STEPS", 40);
    Random random{static_cast<std::uint64_t>(NumberFromEnvironment("EVENING_SEED", 1))};
    Friends friends;
    Guest mira{friends};
    Guest sven{friends};
    Guest tara{friends};
    std::vector<Guest*> guests{&mira, &sven, &tara};
    // An entry that stands here more than once is drawn more often: three of 20 press play, two go
    // home. Number and order also decide what a seed leads to.
    const std::vector<Deed> deeds{
        {"forms a team",
         [](Guest& guest) {
             if (guest.IsFree() && !guest.Team()) guest.Alliances().AllianceCreateTeam({});
         }},
        {"joins somebody", [this](Guest& guest) { JoinSomebody(guest); }},
        {"joins somebody", [this](Guest& guest) { JoinSomebody(guest); }},
        {"leaves the team",
         [](Guest& guest) {
             if (guest.Team() && guest.IsFree()) guest.Alliances().AllianceQuitWithoutConfirmation(TEAM);
         }},
        {"leaves somebody out", [this](Guest& guest) { LeaveSomebodyOut(guest); }},
        {"chooses a mode", [this](Guest& guest) { ChooseMode(guest); }},
        {"opens a room", [this](Guest& guest) { OpenRoom(guest); }},
        {"enters a room", [this](Guest& guest) { EnterRoomOfSomebody(guest); }},
        {"leaves the room",
         [](Guest& guest) {
             if (guest.IsFree()) guest.hub->gameServerManager->ClearPrivateRoom();
         }},
        {"presses play", PressPlay},
        {"presses play", PressPlay},
        {"presses play", PressPlay},
        {"plays again", PlayAgain},
        {"goes home", [this](Guest& guest) { GoHome(guest); }},
        {"goes home", [this](Guest& guest) { GoHome(guest); }},
        {"signs out", SignOut},
        {"starts the game anew", [this](Guest& guest) { StartAnew(guest); }},
        {"has a bad line", [this](Guest& guest) { SpoilLine(guest); }},
        {"closes the lid for a while", [this](Guest& guest) { CloseLid(guest); }},
        {"hears that the backend starts anew", [this](Guest&) { friends.RestartBackend(random.Int(0, 15)); }},
    };
};

TEST_F(RestlessEveningTest, LeavesNobodyBehind) {
    std::string story;
    // Ends at the first failure, so the last line of the story names the deed after which
    // something was wrong.
    for (int step = 0; step < steps && !HasFailure(); ++step) {
        const Deed& deed = deeds[static_cast<std::size_t>(random.Int(0, static_cast<int>(deeds.size())))];
        Guest& guest = Pick();
        story += NameOf(guest) + (" " + std::string(deed.name)) + "\n";
        // Placed before the deed, so that failures inside it carry the story too.
        SCOPED_TRACE(story);
        deed.doIt(guest);
        // Usually the next deed comes after a second, in the midst of whatever this one began; one
        // time in three there are eight seconds to finish it.
        friends.Run(random.Int(0, 3) == 0 ? 8 : 1);
        // Everybody is checked, because the deed of one can change the team or the match of
        // another.
        for (Guest* each : guests)
            Check(*each);
    }
    for (Guest* guest : guests) {
        SCOPED_TRACE(story);
        GoHome(*guest);
        friends.Run(3);  // until the last match is booked
        const MetagameManager& metagame = *guest->hub->metagameManager;
        // Noted before the account is asked for. If the client's numbers differ afterwards, the
        // screen had been showing something wrong.
        const int shown = metagame.GetRawCurrencyValue(MetaID::COINS);
        // A negative count is taken as 0, to match the 0 that is used when the account has no
        // total.
        const int played = std::max(0, metagame.NumRoundsPlayed());
        const std::set<std::string> quests = SeenQuests(*guest);
        const DataWrapper account = guest->Account(friends);
        EXPECT_EQ(SeenQuests(*guest), quests);
        EXPECT_EQ(metagame.GetRawCurrencyValue(MetaID::COINS), shown);
        const DataWrapper rounds = *account.GetChildData("usageStats")->GetChildData("roundsPlayed");
        const int booked = static_cast<int>(rounds.GetNumberOrDefault("TOTAL", 0));
        // A press may lead to no match at all, but not to two: three presses allow three bookings,
        // and a fourth would be one too many.
        EXPECT_LE(booked, guest->presses) << "a match was booked twice";
        EXPECT_EQ(played, booked) << "a match was counted otherwise than it was booked";
    }
}

TEST_F(RestlessEveningTest, LeavesNobodyAloneWhoGoesOnAfterAPrivateMatch) {
    // Turns the steps into rounds: the usual 40 give two, and fewer than 20 give none.
    constexpr int STEPS_IN_A_MATCH = 20;
    FormTeam();
    // An ASSERT in a helper only leaves that helper, so the test has to ask whether it may go on.
    if (HasFatalFailure()) return;
    for (int match = 0; match < steps / STEPS_IN_A_MATCH && !HasFailure(); ++match) {
        GatherInRoom();
        PlayMatchOfRoom();
        if (HasFatalFailure()) return;
        std::string story;
        // A copy is shuffled, so guests itself keeps its order.
        std::vector<Guest*> order = guests;
        random.Shuffle(order);
        // Draws 0 to 5 for three places, so in half of the rounds nobody sleeps.
        const int sleeper = random.Int(0, 6);  // or nobody
        for (int index = 0; index < std::ssize(order); ++index) {
            Guest& guest = *order[static_cast<std::size_t>(index)];
            if (index == sleeper) {
                story += NameOf(guest) + std::string(" sleeps\n");
                friends.Sleep(guest, random.Int(0, 2) == 0 ? 65 : 15);
                friends.Run(0.5);  // until the machine is awake
            }
            story += NameOf(guest) + GoOn(guest);
            // Half of the time the next one follows almost at once, otherwise after up to nine
            // seconds, so that the others arrive at different stages of the new match.
            friends.Run(random.Int(0, 2) == 0 ? 0.5 : random.Int(0, 10));
        }
        SCOPED_TRACE(story);
        // However each of them went on, all three must end up waiting in one match, counted from
        // the last one's decision.
        EXPECT_TRUE(Meet(60)) << WhereTheyAre();
        // The next round begins with pressing play, which works only from home.
        for (Guest* guest : guests)
            GoHome(*guest);
    }
}

}  // namespace
}  // namespace zandrel
