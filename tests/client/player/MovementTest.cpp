/*
 * Plays matches in which client and server share the process and talk over a simulated line, and
 * checks what the player gets to see. In each frame the keys or shots come first, then the client
 * runs, and only then are shown positions and the last correction of the prediction read.
 * RestlessHand and Pushers supply the disturbance, and PlayingClient sets up the match and the
 * line. Several tests also demand a least distance, correction or number of pushes, so that they
 * cannot pass because nothing happened.
 */
#include <algorithm>
#include <gtest/gtest.h>
#include <iterator>
#include <map>
#include <utility>

#include "client/objects/KessExtensions.h"
#include "client/player/PlayerNews.h"
#include "client/player/PlayingClient.h"
#include "core/Random.h"
#include "hosting/HostedMatch.h"
#include "rules/map/PathManager.h"
#include "rules/match/SharedGameManager.h"
#include "schema/Names.h"

namespace zandrel {
namespace {

constexpr PlayingClient::Line ROUGH{.delay = 0.075, .jitter = 0.02, .loss = 0.05F};
// Thirty seconds of play at PlayingClient::FRAME, which is a sixtieth of a second.
constexpr int NUM_FRAMES = 30 * 60;
/// Who comes back to life, or into view, is put somewhere else at first.
constexpr int FRAMES_TO_SETTLE = 30;

/// Presses and releases keys of the game in no order, as fast as a hand can.
struct RestlessHand {
    // The seed has a fixed default, so each guardian on each line gets the same sequence of keys,
    // and a failure can be repeated.
    explicit RestlessHand(PlayingClient& played, std::uint64_t seed = 7) : client(played), chance(seed) {}

    void Move() {
        // Acts on frames 0, 12, 24 and so on, which is five times a second. The count goes on in
        // the frames that return here.
        if (frame++ % 12 != 0) return;
        // This relies on Int leaving out its upper bound: with six keys the index has to be from 0
        // to 5.
        const auto chosen = static_cast<std::size_t>(chance.Int(0, static_cast<int>(std::size(KEYS))));
        // A key stays down until it is chosen again, so several can be held at once, even opposite
        // ones.
        held[chosen] = !held[chosen];
        held[chosen] ? client.Press(KEYS[chosen]) : client.LetGo(KEYS[chosen]);
    }

private:
    static constexpr Key KEYS[] = {Key::W, Key::A, Key::S, Key::D, Key::LEFT_SHIFT, Key::SPACE};
    PlayingClient& client;
    Random chance;
    bool held[std::size(KEYS)] = {};
    int frame = 0;
};

TEST(MovementTest, ServerAndPredictionAgreeToTheBitWhateverThePlayerDoes) {
    for (const ObjectType guardian : {ObjectType::WIZARD, ObjectType::ARCHER, ObjectType::REAPER, ObjectType::ROGUE,
                                      ObjectType::RAMMER, ObjectType::SHIELD_MAIDEN, ObjectType::DIGGER}) {
        for (const bool isRough : {false, true}) {
            SCOPED_TRACE(std::string(NameOf(guardian)) + (isRough ? ", rough line" : ""));
            PlayingClient client(guardian, isRough ? ROUGH : PlayingClient::Line{});
            RestlessHand hand(client);
            int numFramesAlive = 0;
            float way = 0;
            float worst = 0;
            for (int frame = 0; frame < NUM_FRAMES; ++frame) {
                hand.Move();
                const Vector2 before = client.Seen();
                client.Frame();
                way += Distance(before, client.Seen());
                // A death sets the count back to 0, so corrections count again only from the 31st
                // frame of the new life.
                numFramesAlive = client.IsAlive() ? numFramesAlive + 1 : 0;
                if (numFramesAlive > FRAMES_TO_SETTLE) worst = std::max(worst, client.Prediction().LastCorrection());
            }
            // The comparison is exact on purpose: a tolerance would hide a server and a prediction
            // that calculate in slightly different ways.
            EXPECT_EQ(worst, 0);
            // A figure that never moves would need no correction either, so the distance walked
            // has to show that there was something to predict.
            EXPECT_GT(way, 10);
        }
    }
}

TEST(MovementTest, EverybodyWalksAsFastAsTheModeSays) {
    constexpr float SPEED = 1.95F;
    constexpr int FRAMES = 12;
    for (const ObjectType guardian : {ObjectType::ROGUE, ObjectType::WARRIOR, ObjectType::WIZARD}) {
        PlayingClient client(guardian, {});
        // The constructor has already joined a match in another mode, which has to be left before
        // this one can be measured.
        client.hub->LeaveGame();
        ASSERT_TRUE(client.TestClient::Play(NetworkRoomMode::HOLD_THE_GOLD));
        const auto isPlaying = [&] {
            // The old pointer belongs to the match that was left. It is renewed on each try and
            // tested for null before IsAlive follows it.
            client.player = client.hub->localPlayer;
            return client.hub->gameState == GameState::OFFLINE_PLAYING && client.player && client.IsAlive();
        };
        ASSERT_TRUE(client.RunUntil(isPlaying, 100));
        float farthest = 0;
        for (const Key key : {Key::W, Key::D, Key::S, Key::A}) {  // something may stand in one way
            client.Press(key);
            // Each key is held for four stretches of 0.2 seconds and the longest of all is kept,
            // so a stretch spent getting up to speed or against an obstacle does not spoil the
            // result.
            for (int step = 0; step < 4; ++step) {
                const Vector2 start = client.Seen();
                client.Frames(FRAMES, PlayingClient::FRAME);
                farthest = std::max(farthest, Distance(start, client.Seen()));
            }
            client.LetGo(key);
        }
        // At full speed a stretch covers 0.39 units, and 0.39 / 0.2 is 1.95. The tolerance of 0.1
        // allows 0.02 units more or less in a stretch.
        EXPECT_NEAR(farthest / (FRAMES * PlayingClient::FRAME), SPEED, 0.1) << NameOf(guardian);
        EXPECT_EQ(client.logger.Text().find("cheating"), std::string::npos) << NameOf(guardian);
    }
}

/// Others whose shots push, and who shoot at nobody else. The player goes to the nearest.
struct Pushers {
    // The others are added straight to the match on the server, with no client behind them, so
    // they do nothing but what Act makes them do.
    explicit Pushers(PlayingClient& played) : client(played) {
        for (int actor = FIRST; actor <= LAST; ++actor) {
            client.hub->localServerManager->Match().AddPlayer(
                {.actorNumber = actor, .loadout = {.selectedCharacter = ObjectType::ICE_PRINCESS}});
        }
    }

    void Act() {
        const PlayerHandler* nearest = nullptr;
        for (int actor = FIRST; actor <= LAST; ++actor) {
            PlayerHandler* pusher = client.hub->GetPlayer(actor);
            // Somebody the client has no handler for at the moment is passed over in this frame
            // and tried again in the next.
            if (!pusher) continue;
            pusher->ShootOrUseAbilityTowardsLocation(client.Seen(), false);
            if (!nearest || WayTo(*pusher).Length() < WayTo(*nearest).Length()) nearest = pusher;
        }
        // The way is chosen anew every twelfth frame, and in between the keys stay as they are.
        // While nobody is near, the counter stands still, so the first pusher to appear is
        // followed at once.
        if (nearest && frame++ % 12 == 0) WalkTo(*nearest);
    }

private:
    static constexpr int FIRST = 2;
    static constexpr int LAST = 8;

    Vector2 WayTo(const PlayerHandler& pusher) const { return pusher.Position() - client.Seen(); }
    void WalkTo(const PlayerHandler& pusher) {
        constexpr float THERE = 0.3F;
        bool isTooFar = false;
        const auto path = client.hub->sharedGameManager->pathManager->FindPath(
            ToKess(client.Seen()), ToKess(pusher.Position()), 10'000, isTooFar);
        Vector2 step;
        // Points of the path nearer than 0.3 are passed over, since they could not press a key on
        // either axis. The first one farther off gives the direction. With no path the step stays
        // zero and the calls below let go of all four keys.
        for (std::size_t next = 0; path && next < path->size() && step.Length() < THERE; ++next)
            step = ToEngine((*path)[next]) - client.Seen();
        // Each axis is decided alone: a step of (0.5, -0.2) holds D only, and one of (0.5, -0.4)
        // holds D and S.
        Hold(Key::A, step.x < -THERE);
        Hold(Key::D, step.x > THERE);
        Hold(Key::S, step.y < -THERE);
        Hold(Key::W, step.y > THERE);
    }
    void Hold(Key key, bool isWanted) {
        // The new wish is stored and compared with the old one, so only changes reach the client.
        // A key not yet in the map counts as up, and letting go of it sends nothing.
        if (std::exchange(held[key], isWanted) == isWanted) return;
        isWanted ? client.Press(key) : client.LetGo(key);
    }

    PlayingClient& client;
    std::map<Key, bool> held;
    int frame = 0;
};

// The server tells of a push when it has walked on already, and cannot see it in the commands that follow.
TEST(MovementTest, ServerAndPredictionAgreeAlsoWhenThePlayerIsPushed) {
    constexpr int FRAMES_OF_A_PUSH = 40;
    constexpr int ENOUGH = 5;
    for (const bool isRough : {false, true}) {
        SCOPED_TRACE(isRough ? "rough line" : "perfect line");
        PlayingClient client(ObjectType::WIZARD, isRough ? ROUGH : PlayingClient::Line{});
        Pushers pushers(client);
        int numPushes = 0;
        // Starts at the limit so that the first push counts: one frame later it is 41, which is
        // more than 40.
        int numFramesSince = FRAMES_OF_A_PUSH;
        for (int frame = 0; frame < 2 * NUM_FRAMES && numPushes < ENOUGH; ++frame) {
            pushers.Act();
            client.Frame();
            ++numFramesSince;
            // News that comes within 40 frames of the last belongs to the same push. It starts the
            // time of watching again but does not raise the number.
            if (!client.hub->unappliedVelocityEvents.empty()) {
                numPushes += numFramesSince > FRAMES_OF_A_PUSH ? 1 : 0;
                numFramesSince = 0;
            }
            if (numFramesSince < FRAMES_OF_A_PUSH && client.IsAlive()) {
                EXPECT_EQ(client.Prediction().LastCorrection(), 0) << "frame " << frame;
            }
        }
        // The loop also ends after a minute of play, so this tells five pushes that were checked
        // from a match in which too few came.
        EXPECT_EQ(numPushes, ENOUGH);
    }
}

TEST(MovementTest, TheFigureSetsOffInTheFrameOfTheKey) {
    PlayingClient client(ObjectType::WIZARD, ROUGH);
    for (int phase = 0; phase < 12; ++phase) {
        // The wait grows from 0.5 to 0.544 seconds in steps of 4 milliseconds, so the key does not
        // meet the server at the same moment each time.
        client.Run(0.5 + phase * 0.004);
        const Vector2 before = client.Seen();
        const Key key = phase % 2 == 0 ? Key::D : Key::A;
        client.Press(key);
        client.Frame();
        // The line takes 75 milliseconds in one direction and the frame lasts about 17, so no
        // answer can have come yet: only the prediction can have moved the figure.
        EXPECT_GT(Distance(before, client.Seen()), 0.01F) << phase;
        client.Run(0.2);
        client.LetGo(key);
    }
}

TEST(MovementTest, OnARoughLineNobodyIsSeenToJump) {
    // The fastest dash, and a little more to catch up.
    constexpr float LONGEST_STRIDE = 7.5F * 1.3F / 60;
    PlayingClient client(ObjectType::ARCHER, ROUGH);
    RestlessHand hand(client);
    std::map<int, Vector2> before;
    std::map<int, int> framesInView;
    int numFramesAlive = 0;
    for (int frame = 0; frame < NUM_FRAMES; ++frame) {
        hand.Move();
        client.Frame();
        numFramesAlive = client.IsAlive() ? numFramesAlive + 1 : 0;
        for (const auto& [id, player] : client.hub->allPlayersObjectIds) {
            const auto& handler = player->PositionHandler();
            const bool isSeen =
                handler.outOfViewCount == 0 && player->sharedPlayerComponent->playerState == PlayerState::ALIVE;
            framesInView[id] = isSeen ? framesInView[id] + 1 : 0;
            // Both counts must have passed the limit, because a return of the player unsettles the
            // view of everybody, and a return of another only that figure.
            if (std::min(framesInView[id], numFramesAlive) > FRAMES_TO_SETTLE) {
                EXPECT_LT(Distance(before[id], handler.ShownPosition()), LONGEST_STRIDE) << id << ", frame " << frame;
            }
            // Kept for hidden figures as well, so that the first comparison after the settling
            // time is with the frame just before.
            before[id] = handler.ShownPosition();
        }
    }
}

TEST(MovementTest, TheSignOfABadLineGoesWhenThePlayerIsOut) {
    PlayingClient client(ObjectType::WIZARD, {});
    bool isShown = false;
    const Subscription sign =
        client.hub->playerNews->ConnectionStalled.Subscribe([&isShown](bool isStalled) { isShown = isStalled; });
    // The line is cut only now, because the match could not have been joined over one that loses
    // everything.
    client.hub->localServerManager->line.loss = 1;
    client.Run(5);
    EXPECT_TRUE(isShown);
    // Set by hand in the client's own state, since no news of a death could come over the dead
    // line.
    client.player->sharedPlayerComponent->playerState = PlayerState::DEAD;
    client.Frame();
    EXPECT_FALSE(isShown);
}

/// Nobody can know of a wall before the news of it comes, whoever has built it: the figure is taken back, and gently.
TEST(MovementTest, WhoRunsIntoAWallThatHasJustRisenGlidesBack) {
    constexpr float LONGEST_GLIDE = 0.18F;  // in a frame
    float worstCorrection = 0;
    for (int phase = 0; phase < 8; ++phase) {
        PlayingClient client(ObjectType::WIZARD, ROUGH);
        // Nobody can build at once, or where the sides start.
        const Key inwards = client.Seen().y > 0 ? Key::S : Key::W;
        client.Press(inwards);
        client.Run(5);
        client.LetGo(inwards);
        client.Run(1);
        client.Press(Key::D);
        // The walk lasts from 0.6 to 0.81 seconds, so the wall rises at eight different moments of
        // it. D is never let go, and the figure keeps running towards the place 1.4 units ahead.
        client.Run(0.6 + phase * 0.03);
        ASSERT_TRUE(client.player->UseAbilityAtPlace(AbilityType::WALL, client.Seen() + Vector2{1.4F, 0}, false));
        for (int frame = 0; frame < 60 && client.IsAlive(); ++frame) {
            const Vector2 before = client.Seen();
            client.Frame();
            // The limit holds for the run up to the wall and for the way back alike.
            EXPECT_LT(Distance(before, client.Seen()), LONGEST_GLIDE) << phase << ", frame " << frame;
            worstCorrection = std::max(worstCorrection, client.Prediction().LastCorrection());
        }
    }
    // At least one run must have gone clearly too far. The error is larger than the 0.18 allowed
    // in a frame, so it cannot have been made good in a single one.
    EXPECT_GT(worstCorrection, 0.3F);
}

}  // namespace
}  // namespace zandrel
