/*
 * Measures how long single requests, and what the backend does by itself, occupy it when 100,000
 * players are stored. The first benchmark builds the Crowd, partly through requests and mostly by
 * the SQL of CROWD, and the others share it, so each one finds what those before it have changed.
 * An entry of WORKS makes one benchmark, and its index also decides which players act. HoldOffice
 * runs the entry for five of them and reports the longest run, in processor time of its own
 * thread.
 */
#include <algorithm>
#include <benchmark/benchmark.h>
#include <ctime>
#include <functional>
#include <iterator>

#include "backend/TestOffice.h"
#include "backend/live/LiveRequests.h"
#include "backend/matches/MatchBooks.h"
#include "core/Format.h"
#include "protocol/GameVersion.h"

namespace zandrel {
namespace {

constexpr double DAY = 24 * 3600;
// CROWD puts players 1 to 20000 into teams and 20001 to 80000 into alliances, so this one lies
// beyond both and meets them through the rows that name it as ?2.
constexpr int WANTED = 99'999;  // whom everybody asks and invites

// Has to give the same text as the printf in CROWD, or the works would name players who are not
// stored: 7 becomes 000000000000007-in-the-crowd.
std::string UidOf(int number) {
    return Format("{0:015}-in-the-crowd", number);
}
std::string NameOf(int number) {
    return "Player" + std::to_string(number);
}

// Of each player "n", by their number.
constexpr const char* CROWD[] = {
    "CREATE TEMP TABLE crowd AS WITH RECURSIVE numbers (n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM numbers "
    "WHERE n < 100000) SELECT n, printf('%015d-in-the-crowd', n) AS uid FROM numbers",
    "CREATE UNIQUE INDEX temp.crowdByNumber ON crowd (n)",
    "CREATE TEMP TABLE first AS SELECT document, state, notes FROM accounts",
    "INSERT INTO accounts SELECT uid, 'player' || n, json_set(document, '$.userName', 'Player' || n, '$.totalMedals', "
    "1 + n * 7919 % 20000), state, notes FROM crowd, first",
    "INSERT INTO people SELECT uid, 'Player' || n, '', 1 + n * 7919 % 20000, 0, 0 FROM crowd",
    "INSERT INTO looks SELECT uid, 'player' || n, 'PLAYER' || n, 'player' || n FROM crowd",
    "INSERT INTO signIns (uid) SELECT uid FROM crowd",
    "INSERT INTO sessions SELECT 'session' || n, uid, n % 200 FROM crowd",
    "UPDATE facts SET value = 200 WHERE name = 'daysRun'",
    "INSERT INTO nodes SELECT 'last_seen/' || uid, ?1 FROM crowd",
    "INSERT INTO nodes SELECT 'messages/' || uid || '/0', '{\"messageID\":\"News\",\"data\":{}}' FROM crowd",
    "INSERT INTO results SELECT 'room' || (n / 10), ?1 / 1000, uid, (SELECT document FROM first) FROM crowd",
    "INSERT INTO matchChats SELECT 'room' || (n / 10), uid, ?1 + 3600000 FROM crowd",
    "INSERT INTO nodes SELECT 'chat/Game/room' || (n / 10) || '/' || printf('%012x%012x', ?1, n), "
    "json_object('timestamp', ?1 / 1000, 'message', 'Hi', 'senderId', uid) FROM crowd",
    // Teams of two: 1 and 10001, 2 and 10002 …
    "INSERT INTO groupings SELECT 'team' || one.n, printf('T%05d', one.n), json_object('owner', one.uid, 'members', "
    "json_array(one.uid, other.uid), 'invited', json_object(?2, ?1)) "
    "FROM crowd AS one, crowd AS other WHERE other.n = one.n + 10000 AND one.n <= 10000",
    "INSERT INTO reviews SELECT uid, ?1 + 30000 FROM teamMembers",
    "INSERT INTO nodes SELECT 'team_lobby_data/team' || one.n || '/member_info/' || uid, '{\"readyState\":2}' "
    "FROM crowd AS one WHERE n <= 10000",
    // Alliances of five, beginning with player 20001; all of them want the same one, and another one besides.
    "INSERT INTO alliances SELECT 'alliance' || n, 'owls' || n, 'Owls' || n, 'We play after supper', 'owls' || n, "
    "'OWLS' || n, 'owls' || n "
    "FROM crowd WHERE n <= 10000",
    "INSERT INTO members SELECT 'alliance' || ((n - 20001) / 5 + 1), uid, IIF(n % 5 = 1, 3, 1), ?1 "
    "FROM crowd WHERE n BETWEEN 20001 AND 70000",
    "INSERT INTO members SELECT 'alliance' || (n - 70000), uid, 0, ?1 FROM crowd WHERE n BETWEEN 70001 AND 80000",
    "INSERT INTO members SELECT 'alliance' || n, ?2, 0, ?1 FROM crowd WHERE n <= 10000",
    "INSERT INTO friendships SELECT uid, ?2, 0, ?1 FROM crowd WHERE n <= 10000",
    "INSERT INTO friendships SELECT one.uid, other.uid, 1, ?1 FROM crowd AS one, crowd AS other "
    "WHERE other.n = one.n + 1 AND one.n <= 99000",
    "INSERT INTO privateRooms SELECT printf('us%06d', n), uid, settings, ?1 FROM crowd, privateRooms "
    "WHERE n <= 10000 AND code = 'us999999'"};

/// 100,000 players and 10,000 teams, alliances, invitations and rooms, as strangers could make them.
struct Crowd : TestOffice {
    // The order counts. One account and one room are made by ordinary requests, since the commands
    // copy the document of the one and the settings of the other to everybody else.
    Crowd() {
        constexpr double FIRST_DAY = 20'500.0 * DAY;  // 2026-02-16
        // Advance takes a difference in seconds, so what the clock already shows is subtracted;
        // afterwards it stands at 20,500 * 86,400 = 1,771,200,000.
        clock.Advance(FIRST_DAY - static_cast<double>(clock.UtcMilliseconds()) / 1000);
        const std::string token = NewUser();
        Call("SaveUserData", {{"userName", "First"}, {"age", 30}}, token);
        // The last command of CROWD looks for this code and copies the settings to the rooms
        // us000001 to us010000.
        Post("/Function/CreateRoom", RoomWish("us999999"), token);
        office.Do([&] {
            // In each command ?1 is the time in milliseconds and ?2 the uid of WANTED. Later
            // commands read the temporary tables of earlier ones, and "first" has to be filled
            // while there is just one account, or joining it with the crowd would yield each
            // player several times. The medals, 1 + n * 7919 % 20000, are 7920 for player 1 and
            // 15839 for player 2; as 7919 and 20000 have no common divisor, each value from 1 to
            // 20000 occurs five times.
            for (const char* command : CROWD)
                office.store.Run(command, clock.UtcMilliseconds(), UidOf(WANTED));
            ConnectionProperties played;
            played.properties = {.mode = NetworkRoomMode::ROYALE_MODE, .teamSize = 1};
            // Opens room1 to room10000, which the results and chats of CROWD name too: n / 10 is a
            // division of integers there, so players 10 to 19 belong to room1. The version differs
            // from room to room like the ID.
            for (played.appVersion = 1; played.appVersion <= 10'000; ++played.appVersion) {
                played.roomID = "room" + std::to_string(played.appVersion);
                office.rooms.OpenForGuests(played);
            }
        });
        // Called until it returns false, so that the change of season is over before a measurement
        // begins and does not fall into one.
        while (office.EndSeason()) {
        }
    }

    static Json RoomWish(const std::string& id = "") {
        return {{"roomID", id}, {"appVersion", GAME_VERSION}, {"properties", {{"mode", 1}, {"teamSize", 1}}}};
    }

    // The first call for a number begins a session and opens an event stream under the name
    // "client", which the listening work sends as well. Later calls find the token in the map.
    const std::string& TokenOf(int number) {
        std::string& token = tokens[number];
        if (token.empty()) {
            token = office.Do([&] { return office.signIns.BeginSession(UidOf(number)); }).at("idToken");
            OpenEventStream(office, {.idToken = token}, "client");
        }
        return token;
    }

    // A map leaves its elements in place when others are added, so the references that TokenOf
    // returns stay valid while more players sign in.
    std::map<int, std::string> tokens;
};

/// What somebody asks for, or what the backend does by itself.
struct Work {
    // Shown as the label, since the benchmark's own name carries just the index.
    const char* name;
    /// What the member of the crowd with this number does.
    std::function<void(Crowd&, int player)> run;
};

// For requests whose data is the same whoever asks. The lambda holds a copy of the data, because
// it is called long after this function has returned.
Work Asks(const char* name, const char* function, Json data) {
    return {name, [=](Crowd& crowd, int player) { crowd.Call(function, data, crowd.TokenOf(player)); }};
}

// The position of an entry is the argument of its benchmark and selects its players. Inserting one
// moves all that follow to other players, and those that advance the clock by a day or a month
// come last, so that the others do not find their sessions and rooms aged by it.
const Work WORKS[] = {
    // Rooms
    {"FindRoom",
     [](Crowd& crowd, int player) { crowd.Post("/Function/FindRoom", Crowd::RoomWish(), crowd.TokenOf(player)); }},
    {"CreateRoom",
     [](Crowd& crowd, int player) { crowd.Post("/Function/CreateRoom", Crowd::RoomWish(), crowd.TokenOf(player)); }},
    {"GetRoomData",
     [](Crowd& crowd, int player) {
         // CROWD gives this room to player 1, so those who ask here are not its owner.
         crowd.Post("/Function/GetRoomData", {{"roomID", "us000001"}}, crowd.TokenOf(player));
     }},
    {"sign in anew", [](Crowd& crowd, int) { crowd.NewUser(); }},
    Asks("LoadUserData", "LoadUserData", Json::object()),
    {"LoadUserData of who is wanted",
     [](Crowd& crowd, int) { crowd.Call("LoadUserData", Json::object(), crowd.TokenOf(WANTED)); }},
    {"SaveUserData with a name",
     [](Crowd& crowd, int player) {
         crowd.Call("SaveUserData", {{"userName", "New" + std::to_string(player)}}, crowd.TokenOf(player));
     }},
    Asks("SuggestUserName", "SuggestUserName", {{"userName", "Player"}}),
    {"DeleteCurrentUserData",
     [](Crowd& crowd, int player) { crowd.Call("DeleteCurrentUserData", Json::object(), crowd.TokenOf(player)); }},
    Asks("GetConfigData", "GetConfigData", {{"configurationVersion", 0}, {"configurationHash", 0}}),
    Asks("GetLeaderboardRanks", "GetLeaderboardRanks", {{"characterID", 0}}),
    Asks("ErrorReport", "ErrorReport", {{"stackTrace", "here"}}),
    {"PlayerMatchResult",
     [](Crowd& crowd, int player) {
         crowd.Post("/GameFunction/PlayerMatchResult",
                    {{"isOffline", "true"}, {"modeID", 6}, {"rank", 1}, {"numPlayers", 10}}, crowd.TokenOf(player));
     }},
    {"book a match",
     [](Crowd& crowd, int player) {
         // Goes to the office directly, without a request or a token, so the time is that of the
         // booking itself.
         PlayerMatchResult result;
         result.userID = UidOf(player);
         result.photonGameID = "new";
         // Five minutes ago by the clock of the crowd, not by the real one.
         result.unixStartTime = static_cast<std::int32_t>(crowd.clock.GetUnixTime() - 300);
         result.numPlayers = 50;
         crowd.office.Do([&] { BookMatchResult(crowd.office, result); });
     }},
    // Teams
    Asks("AllianceGetMyData of a team", "AllianceGetMyData", {{"allianceType", 0}}),
    Asks("AllianceCreate of a team", "AllianceCreate",
         {{"allianceType", 0}, {"memberInformation", Json::object()}, {"lobby", Json::object()}}),
    {"AllianceJoin of a team",
     [](Crowd& crowd, int player) {
         // The name follows printf('T%05d') in CROWD. The number lies between 5000 and 5999, so
         // the team exists and is another than the player's own: player 161 owns T00161 and asks
         // for T05161.
         crowd.Call("AllianceJoin",
                    {{"allianceType", 0},
                     {"allianceName", Format("T{0:05}", player % 1000 + 5000)},
                     {"memberInformation", Json::object()}},
                    crowd.TokenOf(player));
     }},
    Asks("AllianceInvite to a team", "AllianceInvite", {{"allianceType", 0}, {"playerName", NameOf(WANTED)}}),
    Asks("AllianceQuit of a team", "AllianceQuit", {{"allianceType", 0}}),
    // Friends
    Asks("AllianceGetMyData of friends", "AllianceGetMyData", {{"allianceType", 1}}),
    Asks("AllianceInvite of a friend", "AllianceInvite", {{"allianceType", 1}, {"playerName", NameOf(WANTED)}}),
    {"FriendsAdd",
     [](Crowd& crowd, int player) {
         // The token is that of WANTED, for whom CROWD has stored a friendship row with each of
         // the players 1 to 10000.
         crowd.Call("FriendsAdd", {{"friendPlayerId", UidOf(player)}}, crowd.TokenOf(WANTED));
     }},
    {"FriendsRemove",
     [](Crowd& crowd, int player) {
         // CROWD connects each player up to 99000 with the next one, so player 221 has 222 to
         // remove.
         crowd.Call("FriendsRemove", {{"friendPlayerId", UidOf(player + 1)}}, crowd.TokenOf(player));
     }},
    // Alliances, whose first owner is player 20001
    {"AllianceGetMyData of an alliance",
     [](Crowd& crowd, int player) {
         // Alliances are five players in a row, and steps of five lead from the first of one to
         // the first of the next: player 231 stands for 21156, who is in alliance232.
         crowd.Call("AllianceGetMyData", {{"allianceType", 2}}, crowd.TokenOf(20'001 + 5 * player));
     }},
    {"AllianceCreate of an alliance",
     [](Crowd& crowd, int player) {
         const std::string token = crowd.TokenOf(player);
         // Setting the balance belongs to the measured time, like the request after it.
         crowd.office.Do([&] {
             Account account = crowd.office.accounts.Load(UidOf(player));
             account.SetBalance(MetaID::COINS, 1000);
             crowd.office.accounts.Save(account);
         });
         crowd.Call("AllianceCreate", {{"allianceType", 2}, {"allianceName", "New" + std::to_string(player)}}, token);
     }},
    {"AllianceInvite to an alliance",
     [](Crowd& crowd, int player) {
         // Players above 80000 are not placed into an alliance of their own by CROWD: 251 invites
         // Player80251 in the name of player 21256.
         crowd.Call("AllianceInvite", {{"allianceType", 2}, {"playerName", NameOf(80'000 + player)}},
                    crowd.TokenOf(20'001 + 5 * player));
     }},
    Asks("AllianceRequestMembership", "AllianceRequestMembership", {{"allianceType", 2}, {"allianceId", "alliance77"}}),
    Asks("AllianceListAlliances", "AllianceListAlliances", {{"allianceType", 2}}),
    {"AllianceQuit of an alliance",
     [](Crowd& crowd, int player) {
         // The one who quits is the first of the five, whose row has a 3, while the four who
         // remain have a 1.
         crowd.Call("AllianceQuit", {{"allianceType", 2}}, crowd.TokenOf(20'001 + 5 * player));
     }},
    // What clients write and listen to
    {"set",
     [](Crowd& crowd, int player) {
         crowd.Post("/database/set",
                    {{"path", "connection_status/" + UidOf(player) + "/activity"}, {"value", "StatusActivity/Lobby"}},
                    crowd.TokenOf(player));
     }},
    {"listen to the inbox of who is wanted",
     [](Crowd& crowd, int) {
         // The client is named as in TokenOf, where the event stream of this token was opened.
         crowd.Post("/database/listen", {{"client", "client"}, {"id", 1}, {"path", "messages/" + UidOf(WANTED)}},
                    crowd.TokenOf(WANTED));
     }},
    {"push into a chat",
     [](Crowd& crowd, int player) {
         // Divides as CROWD does, so players 311 to 315 all write into room31, their own.
         crowd.Post("/database/push",
                    {{"path", "chat/Game/room" + std::to_string(player / 10)},
                     {"value", {{"message", "Hi"}, {"messageType", "Text"}}}},
                    crowd.TokenOf(player));
     }},
    // What nobody asks for
    {"each second", [](Crowd& crowd, int) { crowd.office.DoOncePerSecond(); }},
    {"each minute",
     [](Crowd& crowd, int) {
         // The office gets one call after the whole minute instead of sixty, so all that has
         // become due meets in it.
         crowd.clock.Advance(60);
         crowd.office.DoOncePerSecond();
     }},
    {"each day",
     [](Crowd& crowd, int) {
         crowd.clock.Advance(DAY);
         crowd.office.DoOncePerSecond();
     }},
    {"each month",
     [](Crowd& crowd, int) {
         // No month is longer than 31 days, so the date always falls into another month
         // afterwards.
         crowd.clock.Advance(31 * DAY);
         crowd.office.DoOncePerSecond();
     }},
};

// Processor time of the calling thread alone: time spent asleep or lost to other programs does not
// count, and neither would work done on another thread.
double SecondsOfThread() {
    timespec used{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &used);
    return static_cast<double>(used.tv_sec) + 1e-9 * static_cast<double>(used.tv_nsec);
}

/// Everybody else waits meanwhile.
void HoldOffice(benchmark::State& state) {
    // Made by the first benchmark that runs and kept until the program ends, as filling it for
    // each would take far longer than the works themselves.
    static Crowd crowd;
    const Work& work = WORKS[state.range(0)];
    state.SetLabel(work.name);
    // Leaves a gap of five between the players of two works: index 3 takes 31 to 35 and index 4
    // takes 41 to 45. The last ones are still far below 10000, so they all have the team and the
    // private room that CROWD gives to the first players.
    const int first = 1 + 10 * static_cast<int>(state.range(0));
    for (auto _ : state) {
        double longest = 0;
        for (int player = first; player < first + 5; ++player) {
            // Signs both in ahead of the measurement, whichever of them the work needs.
            for (const int one : {player, WANTED})
                crowd.TokenOf(one);
            crowd.clock.Advance(5);
            // The search for "refused" below must see the messages of this run alone, not those of
            // signing in or of the player before.
            crowd.logger.Clear();
            const double start = SecondsOfThread();
            work.run(crowd, player);
            longest = std::max(longest, SecondsOfThread() - start);
            // A refused request ends early and would pass for a quick one, so the benchmark
            // reports an error with the log instead.
            if (crowd.logger.Contains("refused")) state.SkipWithError(crowd.logger.Text().c_str());
        }
        state.SetIterationTime(longest);
    }
}
// DenseRange includes both ends, hence the - 1. A second iteration would find the crowd changed by
// the first, so there is one, and its time is what SetIterationTime was given.
BENCHMARK(HoldOffice)
    ->DenseRange(0, static_cast<int>(std::size(WORKS)) - 1)
    ->Iterations(1)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace zandrel
