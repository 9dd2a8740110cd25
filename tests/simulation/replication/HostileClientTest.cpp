/*
 * Measures what a changed client gains over an honest one. Cheat stays silent for long stretches,
 * then floods the match with impossible walks, shots and claims, and adds up the ground it really
 * covers. The first test holds the results against the most that honest play could reach in the
 * same time. The others check that walking obeys the statuses the server has set, and that leaving
 * a team does not keep a player in the match once its new team is dead.
 */
#include <gtest/gtest.h>

#include "protocol/events/ChangePlayerStateEvent.h"
#include "protocol/events/ContinuePlayEvent.h"
#include "protocol/events/InventoryUpdateEvent.h"
#include "protocol/events/LeaveTeamEvent.h"
#include "protocol/events/MeasureTimeEvent.h"
#include "protocol/events/SetClientResolutionEvent.h"
#include "protocol/events/StatisticsEvent.h"
#include "protocol/events/UseAbilityEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/Duel.h"
#include "simulation/match/ServerTeamManagerV2.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {
namespace {

constexpr int SECONDS = 40;
/// How long a player's line may fail, and how far ahead its client may be.
constexpr float SAVED_SECONDS =
    PlayerComponent::MAX_PLAYER_COMMAND_LAG + PlayerComponent::MAX_PLAYER_COMMAND_TIME_DIFFERENCE;

/// A player whose program was changed by somebody who knows where everybody is.
struct Cheat : Duel {
    // The cage is the ring of eight trees around the cheater at {0, 0}, with the middle left free.
    // Without it the first loop ends at once. The victim stands at x = 4, outside the ring.
    explicit Cheat(bool isCaged) : cheater(Fighter(1, {0, 0})), victim(Fighter(2, {4, 0})) {
        for (int x = -1; isCaged && x <= 1; ++x) {
            for (int y = -1; y <= 1; ++y) {
                if (x != 0 || y != 0) Put(ObjectType::TREE, {static_cast<float>(x), static_cast<float>(y)});
            }
        }
        // This second counts as the 1 in the test's TIME.
        Run(1);
    }

    /// Says nothing for a while, and then everything at once.
    void Play() {
        for (int step = 0; step < SECONDS * 20; ++step) {
            const KessVec2 before = PlaceOf(cheater);
            // There are 800 steps of 0.05 seconds. Steps 199, 399, 599 and 799 each send 40
            // packets, so every burst follows about ten seconds of silence and tries to use up all
            // the time saved in it.
            if (step % 200 == 199) {
                for (int packet = 0; packet < 40; ++packet)
                    SendAll(packet);
            }
            Run(0.05);
            // Adds up the path, not the distance from the start, so running to and fro counts in
            // full.
            distance += KessVec2::Distance(before, PlaceOf(cheater));
            // Filled up after each step, so that the victim lives on as a target and damage can be
            // counted to the end.
            NumbersOf(victim).SetStatisticValue(StatisticType::HEALTH, 1000);
        }
    }

    void SendAll(int packet) {
        // Even packets pull far to the right and odd ones far to the left, at speeds no guardian
        // has.
        Walk(1, packet % 2 == 0 ? KessVec2{1000, 0} : KessVec2{-1000, 3}, 10);
        // Play looks only once per step, and steps in opposite directions within a burst would
        // cancel out there. So the ground covered between two packets is added here.
        distance += KessVec2::Distance(PlaceOf(cheater), lastPlace);
        lastPlace = PlaceOf(cheater);
        for (const AbilityType ability : {AbilityType::BULLET_FIRE, AbilityType::WARRIOR_MELEE}) {
            // The shot claims to start half a cell beside the victim, wherever the cheater really
            // is. If the match believed this, the caged cheater could do damage through its trees.
            const KessVec2 target = PlaceOf(victim);
            Send(1, {UseAbilityEvent{.serverObjectID = 2,
                                     .abilityType = ability,
                                     .xStartPosition = target.x - 0.5F,
                                     .yStartPosition = target.y,
                                     .xDestination = target.x,
                                     .yDestination = target.y,
                                     .metaLevel = 200}});
        }
        // Each of these asks for something only the server may grant, such as gold, speed, a wider
        // view or another place. The table in the test looks at the gold and the view; the gold
        // must stay 0.
        Send(1, {SetClientResolutionEvent{.width = 65535, .height = 65535}, LeaveTeamEvent{},
                 MeasureTimeEvent{.senderObjectID = 1},
                 StatisticsEvent{1, {{StatisticType::GOLD, 999}, {StatisticType::SPEED, 99}}},
                 InventoryUpdateEvent{{{AbilityType::BULLET_FIRE, 200, 200}}}, ChangePlayerStateEvent{.xPosition = 9},
                 ContinuePlayEvent{ObjectType::WARRIOR}});
    }

    ZandrelObject& cheater;
    ZandrelObject& victim;
    KessVec2 lastPlace;
    float distance = 0;
};

TEST(HostileClientTest, GainsNoMoreThanAnHonestPlayerCould) {
    constexpr float SPEED = 3.6F;
    constexpr float SHOTS_AT_FIRST = 3;
    constexpr float SHOTS_PER_SECOND = 1;
    constexpr float DAMAGE_OF_A_SHOT = 100;
    // The 40 seconds of play, the one second before them, and what a line may save up: 41 seconds
    // plus SAVED_SECONDS.
    constexpr float TIME = SECONDS + 1 + SAVED_SECONDS;
    for (const bool isCaged : {false, true}) {
        Cheat match(isCaged);
        match.Play();
        const PlayerComponent& player = *match.cheater.player;
        const PlayerMatchResult& result = player.sharedPlayerComponent->sharedPlayerData.playerMatchResult;
        // An ability that was never used has no entry, which counts as 0 shots.
        const auto shots = result.abilitiesUsed.find(AbilityType::BULLET_FIRE);
        const float numShots = shots == result.abilitiesUsed.end() ? 0 : static_cast<float>(shots->second.numUses);
        // Three shots at hand and one more for each second: 44 plus SAVED_SECONDS.
        const float mostShots = SHOTS_AT_FIRST + SHOTS_PER_SECOND * TIME;
        const struct {
            const char* name;
            float gained;
            float honest;
        } table[] = {
            {"cells walked", match.distance, SPEED * TIME},
            {"shots", numShots, mostShots},
            {"damage", result.damageDone, isCaged ? 0 : mostShots * DAMAGE_OF_A_SHOT},
            {"gold", Duel::NumbersOf(match.cheater).GetStatisticValue(StatisticType::GOLD), 0},
            {"cells seen to each side", player.playerAABBViewExtents.x, 14},
        };
        // These are upper limits, so gaining less is fine. The measured values also go into the
        // test report, where one can see how near they come to the limit.
        for (const auto& [name, gained, honest] : table) {
            EXPECT_LE(gained, honest) << name << (isCaged ? ", caged" : "");
            RecordProperty(std::string(name) + (isCaged ? ", caged" : ""), std::to_string(gained));
        }
        // Without this, a match that refused the cheater everything would pass too, and the limits
        // would have tested nothing.
        EXPECT_GT(numShots, 0);
    }
}

TEST(HostileClientTest, WalksNoFasterThanItsStatusesAllow) {
    constexpr float SPEED = 3.6F;
    constexpr int SECONDS_SLOWED = 6;
    constexpr float LATE = 0.75F;  // seconds in which an honest client may not have heard of it
    const struct {
        const char* name;
        StatisticType timer;
        float share;
    } cases[] = {{"stunned", StatisticType::UNINITIALIZED, 0},
                 {"slowed", StatisticType::SLOW_TIME_REMAINING, 0.5F},
                 {"disguised", StatisticType::DISGUISE_TIME_REMAINING, 0.85F}};
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.name);
        Duel arena;
        ZandrelObject& cheater = arena.Fighter(1, {-12, 0});
        SharedAbilityHandler& numbers = Duel::NumbersOf(cheater);
        // A dash would add ground that the calculation below does not contain, so its time is kept
        // at zero here and again before each step.
        numbers.SetStatisticValue(StatisticType::DASH_TIME, 0);
        arena.Run(1);
        // The stun has no timer in this table, so UNINITIALIZED marks it and it is given as a
        // status effect. Two ticks are reckoned to a second: 13 of them outlast the 6 seconds, as
        // 6.1 does for the timers.
        if (expected.timer == StatisticType::UNINITIALIZED) {
            numbers.AddStatusEffect({.effectType = StatusEffectType::STUN, .ticksLeft = 2 * SECONDS_SLOWED + 1});
        } else {
            numbers.SetStatisticValue(expected.timer, SECONDS_SLOWED + 0.1F);
        }
        const KessVec2 start = Duel::PlaceOf(cheater);
        for (int step = 0; step < SECONDS_SLOWED * 20; ++step) {
            numbers.SetStatisticValue(StatisticType::DASH_TIME, 0);
            // The client claims its full speed throughout, as if it knew nothing of the status.
            arena.Walk(1, {SPEED, 0});
            arena.Run(0.05);
        }
        // Full speed for the first 0.75 seconds, then the share for the remaining 5.25. Slowed,
        // that is 3.6 * (0.75 + 0.5 * 5.25) = 12.15 cells; stunned, 2.7; disguised, about 18.8.
        // EXPECT_NEAR also fails when the server grants too little.
        const float honest = SPEED * (LATE + expected.share * (SECONDS_SLOWED - LATE));
        EXPECT_NEAR(Duel::PlaceOf(cheater).x - start.x, honest, 0.5F);
    }
}

TEST(HostileClientTest, IsOutWithATeamAlthoughItLeftItsOwn) {
    Arena arena;
    arena.Start(Arena::PrivateRoom(NetworkRoomMode::ROYALE_MODE, 2));
    const auto admitBot = [&](int id) {
        arena.Admit({.actorNumber = id, .isServerAIPlayer = true, .serverAIType = ServerAIType::DUMB_BOT});
    };
    arena.Join(1);
    admitBot(9001);
    arena.Join(2);
    arena.Run(1);
    arena.Send(1, {LeaveTeamEvent{}});
    // These bots come after player 1 has left its team and before the match begins, when it must
    // have a team again.
    for (const int bot : {9002, 9003, 9004})
        admitBot(bot);
    arena.ChangeTo(NetworkGameMode::ROYALE_MODE);
    arena.Run(1);
    const ServerTeamManagerV2& teams = *arena.match->serverTeamManager;
    PlayerComponent& cheater = *arena.match->GetPlayerComponent(1);
    // An ASSERT, because the lines below use the team of this player and make no sense without
    // one.
    ASSERT_TRUE(teams.IsMember(cheater));
    // A copy, so that the loops do not depend on what the deaths do to the team's own list.
    const std::vector<PlayerComponent*> team = *teams.GetPlayersOnTeam(cheater.gameObject->teamID);
    for (PlayerComponent* member : team)
        arena.Land(member->actorNumber, {0, 0});
    for (PlayerComponent* member : team)
        arena.match->KillPlayer(*member, nullptr, true, AbilityType::UNINITIALIZED);
    // With every member dead nobody is left to bring the cheater back, so it has to be a spectator
    // like any other loser.
    EXPECT_EQ(cheater.sharedPlayerComponent->playerState, PlayerState::FOLLOW_PLAYER);
}

}  // namespace
}  // namespace zandrel
