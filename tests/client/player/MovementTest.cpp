#include <gtest/gtest.h>

#include <algorithm>
#include <iterator>

#include "client/player/PlayingClient.h"
#include "core/Random.h"
#include "client/objects/ClientPhysicsComponent.h"
#include "rules/physics/KessBody.h"
#include "schema/Names.h"

namespace zandrel {
namespace {

constexpr PlayingClient::Line ROUGH{.delay = 0.075, .jitter = 0.02, .loss = 0.05F};

/// Presses and releases keys of the game in no order, as fast as a hand can.
struct RestlessHand {
    explicit RestlessHand(PlayingClient& played) : client(played) {}

    void Move() {
        if (frame++ % 12 != 0) return;
        const auto chosen = static_cast<std::size_t>(chance.Int(0, static_cast<int>(std::size(KEYS))));
        held[chosen] = !held[chosen];
        held[chosen] ? client.Press(KEYS[chosen]) : client.LetGo(KEYS[chosen]);
    }

private:
    static constexpr Key KEYS[] = {Key::W, Key::A, Key::S, Key::D, Key::LEFT_SHIFT, Key::SPACE};
    PlayingClient& client;
    Random chance{7};
    bool held[std::size(KEYS)] = {};
    int frame = 0;
};

std::string Near(PlayingClient& c) {
    std::string t;
    for (auto& [id, x] : c.hub->clientPhysicsComponents) if (x->body && id != 1 && (x->body->Position() - c.player->PhysicsComponent()->body->Position()).magnitude() < 1.5F) t += " " + std::string(NameOf(x->objectType)) + (x->body->IsStatic() ? "!" : "");
    return t;
}
TEST(MovementTest, ServerAndPredictionAgreeToTheBitWhateverThePlayerDoes) {
    const struct { const char* name; PlayingClient::Line line; } lines[] = {{"lossless", {}}, {"rough", ROUGH}};
    for (const ObjectType guardian : {ObjectType::WIZARD, ObjectType::ARCHER, ObjectType::REAPER, ObjectType::ROGUE,
                                      ObjectType::RAMMER, ObjectType::SHIELD_MAIDEN, ObjectType::DIGGER}) {
        for (const auto& [name, line] : lines) {
            PlayingClient client(guardian, line);
            RestlessHand hand(client);
            int numFramesAlive = 0;
            float way = 0;
            int numWrong = 0; float worst = 0, lastC = 0;
            for (int frame = 0; frame < 30 * 60; ++frame) {
                hand.Move();
                const Vector2 before = client.Seen();
                client.Frame();
                numFramesAlive = client.IsAlive() ? numFramesAlive + 1 : 0;
                way += Distance(before, client.Seen());
                // Who comes back to life is put somewhere else.
                if (numFramesAlive > 30 && client.Prediction().LastCorrection() != 0) { if (numWrong < 40 && client.Prediction().LastCorrection() != lastC) printf("  %.3f frame %d at %.3f %.3f wish %.2f %.2f dash %d remaining %d executed %d dashtime %.1f charging %.2f blocking %.2f%s\n", client.Prediction().LastCorrection(), frame, client.Seen().x, client.Seen().y, client.player->commandVelocity.x, client.player->commandVelocity.y, client.player->usingDashAbility, client.player->sharedPlayerComponent->numDashPlayerCommandsRemainingThisAttack, client.player->sharedPlayerComponent->numDashPlayerCommandsExecuted, client.player->Abilities().GetStatisticValueIfExists(StatisticType::DASH_TIME, 0), client.player->Abilities().GetStatisticValueIfExists(StatisticType::CHARGING, 0), client.player->Abilities().GetStatisticValueIfExists(StatisticType::BLOCKING, 0), Near(client).c_str()); lastC = client.Prediction().LastCorrection(); ++numWrong; worst = std::max(worst, client.Prediction().LastCorrection()); }
            }
            EXPECT_EQ(numWrong, 0) << NameOf(guardian) << ", " << name << " worst " << worst;
            EXPECT_GT(way, 10) << NameOf(guardian) << ", " << name;
            printf("%s %s way %.1f\n", std::string(NameOf(guardian)).c_str(), name, way);
        }
    }
}

TEST(MovementTest, TheFigureSetsOffInTheFrameOfTheKey) {
    PlayingClient client(ObjectType::WIZARD, ROUGH);
    for (int phase = 0; phase < 12; ++phase) {
        client.Run(0.5 + phase * 0.004);
        const Vector2 before = client.Seen();
        const Key key = phase % 2 == 0 ? Key::D : Key::A;
        client.Press(key);
        client.Frame();
        EXPECT_GT(Distance(before, client.Seen()), 0.01F) << phase;
        client.Run(0.2);
        client.LetGo(key);
    }
}

TEST(MovementTest, OnARoughLineNobodyIsSeenToJump) {
    PlayingClient client(ObjectType::ARCHER, ROUGH);
    RestlessHand hand(client);
    // The fastest dash, and a little more to catch up.
    constexpr float LONGEST_STRIDE = 7.5F * 1.3F / 60;
    std::map<int, Vector2> before;
    std::map<int, int> framesInView; int ownAlive = 0;
    float longestOwn = 0, longestOther = 0; int strides = 0, jumps = 0;
    for (int frame = 0; frame < 30 * 60; ++frame) {
        hand.Move();
        client.Frame();
        ownAlive = client.IsAlive() ? ownAlive + 1 : 0;
        for (auto& [id, player] : client.hub->allPlayersObjectIds) {
            const auto& handler = player->PositionHandler();
            const bool isSeen = handler.outOfViewCount == 0 && player->sharedPlayerComponent->playerState == PlayerState::ALIVE;
            framesInView[id] = isSeen ? framesInView[id] + 1 : 0;
            if (framesInView[id] > 30 && ownAlive > 30) {
                const float stride = Distance(before[id], handler.ShownPosition());
                float& longest = player == client.player ? longestOwn : longestOther;
                longest = std::max(longest, stride); ++strides; if (stride > LONGEST_STRIDE) { ++jumps; if (jumps < 20) printf("jump %d %s %.3f frame %d\n", id, std::string(NameOf(player->Type())).c_str(), stride, frame); }
            }
            before[id] = handler.ShownPosition();
        }
    }
    EXPECT_LT(longestOwn, LONGEST_STRIDE);
    EXPECT_LT(longestOther, LONGEST_STRIDE);
    printf("own %.3f others %.3f of %d strides %d jumps\n", longestOwn, longestOther, strides, jumps);
}

}  // namespace
}  // namespace zandrel
