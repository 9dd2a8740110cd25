/*
 * Plays hosted matches in one process, with a test client that is at once the host the match calls
 * and the player it serves. Run moves the timer on by one period at a time, the match answers
 * through BroadcastEvent, and the client keeps what it hears in its fields, where the tests look.
 * Updates go back as bytes through Send, so both directions pass through the real protocol. Start
 * must come before Run, which does nothing while no timer is set.
 */
#include <gtest/gtest.h>
#include <map>

#include "RecordingLogger.h"
#include "core/Clock.h"
#include "hosting/ContentHost.h"
#include "hosting/HostedMatch.h"
#include "hosting/MatchTimer.h"
#include "protocol/ByteBuffer.h"
#include "protocol/ClientUpdate.h"
#include "protocol/RoomProperties.h"
#include "protocol/ServerUpdate.h"
#include "protocol/events/PlayerCommandEvent.h"
#include "protocol/events/PlayerMatchResult.h"
#include "protocol/events/SetGameModeAndGameStateEvent.h"
#include "protocol/events/SharedPlayerDataEvent.h"
#include "rules/players/SharedPlayerData.h"

namespace zandrel {
namespace {

/// A player's program that plays offline: it hosts the match and hears of it by updates alone.
class OfflineClient : public ContentHost {
public:
    static constexpr int OWN_ID = 1;

    OfflineClient() : ContentHost(ResourceFolder(BUILD_FOLDER "/data/Resources")) {}

    void Start(NetworkRoomMode mode) {
        RoomProperties room;
        room.mode = mode;
        room.bots = true;
        match.StartGame("offline", 1'767'225'600, room);
        HostedPlayer me{.actorNumber = OWN_ID, .userID = "me", .nickName = "Guest"};
        me.loadout.selectedCharacter = ObjectType::WIZARD;
        ASSERT_TRUE(match.AddPlayer(me));
    }

    // Time moves by one period in each round. A step that paused is then finished with advances of
    // 0, so pauses cost no match time, and each of them is counted. The client's update comes in
    // before that, possibly in the middle of a step.
    void Run(double seconds) {
        for (const double end = GetClock().Seconds() + seconds; GetClock().Seconds() < end && isRunning;) {
            timer.Advance(match, MatchTimer::PERIOD, endOfPart);
            Send({});
            for (; match.IsInStep(); ++numPauses)
                timer.Advance(match, 0, endOfPart);
        }
    }

    void Walk(float x, float y) {
        UpdateEvent command = PlayerCommandEvent{50, x, y, ++lastCommand, latest.serverTime};
        // Each command needs an event number of its own; the first gets 1001.
        command.eventID = 1000 + lastCommand;
        Send({command});
    }

    void Send(std::vector<UpdateEvent> events) {
        ClientUpdate update;
        // Tells the match the highest event number heard so far, even when there is nothing else
        // to send.
        update.ackServerToClientEventIndex = lastEvent;
        update.updateEvents = std::move(events);
        ByteBuffer buffer = ByteBuffer::Allocate(1024);
        update.WriteTo(buffer, GAME_VERSION);
        match.ReceiveUpdate(OWN_ID, buffer.Written());
    }

    LoggerBase& Log() override { return log; }
    const Clock& GetClock() override { return timer.GetClock(); }
    // The same seed for each client, without which two matches could not be compared byte by byte.
    std::uint64_t GetUnsynchronisedSeed() override { return 7; }
    int CreateTimer(std::function<void()> callback, int /*periodMilliseconds*/) override {
        timer.Set(std::move(callback));
        isRunning = true;
        return 1;
    }
    void StopTimer(int /*handle*/) override {
        timer.Set(nullptr);
        isRunning = false;
    }

    // Keeps the raw bytes for comparison and then reads them. The latest update replaces the one
    // before, while places and accounts gather, so an object that an update leaves out keeps its
    // last known place.
    void BroadcastEvent(std::span<const int> /*actors*/, std::span<const std::uint8_t> bytes) override {
        heard.append(bytes.begin(), bytes.end());
        ByteBuffer buffer = ByteBuffer::Wrap(bytes);
        latest = ServerUpdate::ReadFrom(buffer, GAME_VERSION);
        // In this loop the name stands for an object; below it, it is the match's state again.
        for (const ObjectState& state : latest.objectStates)
            places[state.serverID] = {state.xPosition, state.yPosition};
        for (const UpdateEvent& event : latest.updateEvents) {
            // The number never goes back, even if an older event is heard once more.
            lastEvent = std::max(lastEvent, event.eventID);
            if (const auto* change = event.As<SetGameModeAndGameStateEvent>()) state = change->networkGameState;
            if (const auto* data = event.As<SharedPlayerDataEvent>()) accounts[data->serverObjectID] = data->userName;
        }
    }
    // Answers at once, while the match is still asking. The first answer bears a wrong user ID and
    // must be ignored; the second gives the account that the first test expects as "Anna".
    void StartGetPlayerDetailsForPlayer(int actorNumber, const std::string& userID) override {
        SharedPlayerData account;
        account.userName = "Anna";
        account.metagameInventory = {{MetaID::OBJECT_WIZARD, 0, 0}};
        match.StorePlayerDetails(actorNumber, "somebody else", {});
        match.StorePlayerDetails(actorNumber, userID, account);
    }
    void SendPlayerMatchResult(const PlayerMatchResult& result) override {
        results.push_back(result);
        // Confirms the result within the call that delivers it, so the match has to bear being
        // called back at this point.
        match.NotifyOfPlayerMatchResult(OWN_ID, result.userID, true, "{}");
    }

    RecordingLogger log;
    MatchTimer timer{1'767'225'600'000, 10};
    bool isRunning = false;
    // The moment at which a step pauses: the latest one there is means never, the earliest means
    // at each opportunity.
    PausableMatch::Moment endOfPart = PausableMatch::Moment::max();
    int numPauses = 0;
    std::string heard;
    ServerUpdate latest;
    NetworkGameState state = NetworkGameState::UNINITIALIZED;
    std::map<int, KessVec2> places;
    std::map<int, std::string> accounts;
    std::vector<PlayerMatchResult> results;
    std::uint32_t lastEvent = 0;
    std::uint32_t lastCommand = 0;
    // Declared last, so that the fields its calls reach are there before it and outlive it.
    HostedMatch match{*this, "LocalServer", HostedMatch::Place::CLIENT};
};

TEST(HostedMatchTest, APersonWalksAmongBots) {
    OfflineClient client;
    client.Start(NetworkRoomMode::ROYALE_TRAINING);
    client.Run(1);
    EXPECT_EQ(client.state, NetworkGameState::WAITING_FOR_PLAYERS);
    EXPECT_EQ(client.accounts[OfflineClient::OWN_ID], "Anna");
    const KessVec2 start = client.places[OfflineClient::OWN_ID];
    for (int step = 0; step < 20; ++step) {
        client.Walk(1, 0);
        client.Run(0.05);
    }
    // Twenty commands with 0.05 seconds each make one second of walking, which covers a distance
    // of about 1.
    EXPECT_NEAR(client.places[OfflineClient::OWN_ID].x - start.x, 1, 0.1);
    // The match names the last command it has carried out, here the twentieth.
    EXPECT_EQ(client.latest.lastIndex, client.lastCommand);
    EXPECT_GT(client.accounts.size(), 1U);
}

// Two clients play the same match, one with whole steps and one that pauses wherever it can. Both
// must hear the same bytes, so a pause may never show in what is sent.
TEST(HostedMatchTest, NobodyHearsWhereItsStepsPause) {
    OfflineClient whole;
    OfflineClient inParts;
    inParts.endOfPart = PausableMatch::Moment::min();
    for (OfflineClient* client : {&whole, &inParts}) {
        client->match.SetLongestWait(2);
        client->Start(NetworkRoomMode::ROYALE_MODE);
        client->Run(20);
        EXPECT_EQ(client->state, NetworkGameState::PLAYING);
    }
    EXPECT_GT(inParts.numPauses, 5000);
    EXPECT_EQ(whole.numPauses, 0);
    EXPECT_TRUE(whole.heard == inParts.heard) << whole.heard.size() << " and " << inParts.heard.size() << " bytes";

    // Leaves a step unfinished on purpose. The question for the actors below has to finish it
    // before it is answered.
    inParts.timer.Advance(inParts.match, MatchTimer::PERIOD, inParts.endOfPart);
    ASSERT_TRUE(inParts.match.IsInStep());
    EXPECT_GT(inParts.match.ActorNumbers().size(), 1U);
    EXPECT_FALSE(inParts.match.IsInStep()) << "who asks something is told what is so after the step";

    // The match ends within a step that pauses as well. Its result is out already, though the step
    // isn't done, and the next match is started right on top of it.
    inParts.match.BeginStep([&inParts] { inParts.match.EndGame(); }, inParts.endOfPart);
    EXPECT_TRUE(inParts.match.IsInStep());
    EXPECT_EQ(inParts.results.size(), 1U);
    inParts.Start(NetworkRoomMode::HOLD_THE_GOLD);
    inParts.Run(1);
    EXPECT_EQ(inParts.state, NetworkGameState::WAITING_FOR_PLAYERS) << "the next match waits for the end of the last";
}

TEST(HostedMatchTest, AMatchThatIsLeftBooksItsResultAndMakesRoomForTheNext) {
    OfflineClient client;
    for (const NetworkRoomMode mode : {NetworkRoomMode::ROYALE_TRAINING, NetworkRoomMode::HOLD_THE_GOLD}) {
        // The client is used again for the second mode, so what the first one left must go: an old
        // result would spoil the count.
        client.results.clear();
        client.Start(mode);
        for (int second = 0; second < 100 && client.state != NetworkGameState::PLAYING; ++second)
            client.Run(1);
        ASSERT_EQ(client.state, NetworkGameState::PLAYING);
        client.Run(1);
        client.match.EndGame();
        ASSERT_EQ(client.results.size(), 1U);
        EXPECT_EQ(client.results[0].userID, "me");
        EXPECT_FALSE(client.isRunning);
        // Nobody is there any more.
        client.match.NotifyOfPlayerMatchResult(OfflineClient::OWN_ID, "me", true, "{}");
        // Answers and commands that come too late must be passed over without an error in the log,
        // which is looked at after both matches.
        client.match.StorePlayerDetails(OfflineClient::OWN_ID, "me", {});
        client.Walk(1, 0);
        // Were it still PLAYING, the loop that waits for the next match would end before it began.
        client.state = NetworkGameState::UNINITIALIZED;
    }
    EXPECT_FALSE(client.log.Contains("ERROR")) << client.log.Text();
}

}  // namespace
}  // namespace zandrel
